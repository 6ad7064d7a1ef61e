import type { Diagram } from '../core/diagram.js'
import type { Difference, Element } from '../core/element.js'
import { type Operation, Operator } from '../core/operation-builder.js'
import type { Repository } from '../core/repository.js'
import type { View } from '../core/views/view.js'
import { affectedBy, withContents } from './affected-views.js'
import { settle, type ViewEditor, watch } from './measurement.js'

/**
 * Boxes grow with their texts, lines follow the boxes, and labels the lines. From now on, what an edit brings about in
 * this way on the shown diagram becomes part of it, so that undo restores it.
 */
export function recordConsequences(repository: Repository, editor: ViewEditor): void {
  const watched = new WeakMap<Operation, () => Difference[]>()
  repository.on('beforeExecuteOperation', (operation: Operation) => {
    const { diagram } = editor
    if (!diagram || operation.bypass) return
    const touched = repository.extractChanged(operation)
    watched.set(operation, watch(affectedBy(diagram, viewsOf(diagram, touched))))
  })
  repository.on('operationExecuted', (operation: Operation) => {
    const changes = watched.get(operation)
    if (!changes) return // undo and redo are announced, too
    watched.delete(operation)
    const changesOfNew = watch(withContents(newViews(repository, operation)))
    const recorded = new Set(operation.ops.map(({ arg }) => `${arg._id} ${arg.f}`))
    for (const { elem, f, n, o } of settle(editor, () => [...changes(), ...changesOfNew()])) {
      const { _id } = elem
      if (recorded.has(`${_id} ${f}`) || repository.get(_id) !== elem) continue
      operation.ops.push({ op: Operator.FIELD_ASSIGN, arg: { _id, f, n, o: o ?? null } })
    }
  })
}

/** The views on the diagram that are among the elements, or show one of them. */
function viewsOf(diagram: Diagram, elements: Element[]): View[] {
  const among = new Set<Element | null>(elements)
  return diagram.ownedViews.filter(each => each.find(view => among.has(view) || among.has(view.model)))
}

function newViews(repository: Repository, { ops }: Operation): View[] {
  const inserted = ops.filter(({ op }) => op === Operator.INSERT).map(({ arg }) => repository.get(arg._id))
  return inserted.filter(each => each instanceof type.View)
}
