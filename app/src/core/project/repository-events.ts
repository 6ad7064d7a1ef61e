/*
 * Ties each event name to the tuple of values that its listeners receive.
 */
import type { Element } from '../element.js'
import type { Operation } from './operation-builder.js'

/** What a repository announces. Undo and redo announce `operationExecuted`, too. */
export interface RepositoryEvents {
  beforeExecuteOperation: [operation: Operation]
  beforeUndo: [operation: Operation]
  beforeRedo: [operation: Operation]
  reordered: [element: Element]
  /**
   * When undone, the owners swap: `from` is where the edit had put the element.
   */
  relocated: [element: Element, field: string, from: Element | null, to: Element]
  created: [elements: Element[]]
  deleted: [elements: Element[]]
  updated: [elements: Element[]]
  modified: []
  undo: [operation: Operation]
  redo: [operation: Operation]
  /**
   * Comes last, and not for bypass operations, though `beforeExecuteOperation` announces those
   * too.
   */
  operationExecuted: [operation: Operation]
}
