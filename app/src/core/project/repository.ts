import type { Element } from '../element.js'
import { buildTree, type ElementTree, parseForm, renewIdentifiers } from '../files/element-tree.js'
import { repairTree } from '../files/repairs.js'
import { type ElementForm, Writer } from '../files/writer.js'
import { IdGenerator } from '../id-generator.js'
import { type Operation, OperationBuilder } from './operation-builder.js'
import { OperationRun } from './operation-run.js'
import { Queries } from './queries.js'
import { connect, type Finder } from './reference-index.js'

const MAX_STACK_SIZE = 100

/** Keeps the newest items; the oldest gives way when there are too many. */
export class Stack<Item> {
  maxSize: number
  items: Item[] = []

  constructor(maxSize: number) {
    this.maxSize = maxSize
  }

  push(item: Item): void {
    this.items.push(item)
    if (this.items.length > this.maxSize) this.items.shift()
  }

  pop(): Item | undefined {
    return this.items.pop()
  }

  size(): number {
    return this.items.length
  }

  clear(): void {
    this.items = []
  }
}

/**
 * The elements of the open project. Every change is an operation: it is carried out here, announced, and can be
 * undone. Each insert, undo and redo puts new objects under the same identifiers, so take elements from `get`.
 */
export class Repository extends Queries {
  _modified = false
  _undoStack = new Stack<Operation>(MAX_STACK_SIZE)
  _redoStack = new Stack<Operation>(MAX_STACK_SIZE)
  operationBuilder = new OperationBuilder()
  /** Sees each edit before it is carried out, and answers what adds to it afterwards. One left without steps is none. */
  follow: ((operation: Operation) => (() => void) | null) | null = null
  /** The edit that is being added to. What views complete meanwhile is part of it, and goes and comes with it. */
  #followed: Operation | null = null

  /** Records an operation and carries it out. When recording throws, nothing remains of it. */
  perform<Result>(name: string, record: (builder: OperationBuilder) => Result, bypass = false): Result {
    const builder = this.operationBuilder
    builder.begin(name, bypass)
    try {
      const result = record(builder)
      builder.end()
      this.doOperation(builder.getOperation())
      return result
    } catch (error) {
      builder.discard()
      throw error
    }
  }

  doOperation(operation: Operation | null): void {
    if (!operation?.ops.length) return
    guard(() => {
      this.emit('beforeExecuteOperation', operation)
      const meant = new Set(operation.ops)
      const finish = operation.bypass ? null : this.follow?.(operation)
      const run = new OperationRun(this, operation)
      if (finish) {
        this.#followed = operation
        guard(finish)
        this.#followed = null
        if (operation.ops.length === 0) return
        for (const step of operation.ops) {
          if (meant.has(step)) continue
          step.follows = true
          const element = this.get(step.arg._id)
          if (element) run.updated.push(element)
        }
      }
      if (!operation.bypass) {
        this._undoStack.push(operation)
        this._redoStack.clear()
      } else if (this.#followed) {
        for (const step of operation.ops) this.#followed.ops.push(step)
      }
      this.#announceChanges(run, operation)
      if (!operation.bypass) this.emit('operationExecuted', operation)
    })
  }

  undo(): void {
    this.#step('beforeUndo', 'undo', this._undoStack, this._redoStack, true)
  }

  redo(): void {
    this.#step('beforeRedo', 'redo', this._redoStack, this._undoStack, false)
  }

  getOperationBuilder(): OperationBuilder {
    return this.operationBuilder
  }

  /** For views that complete themselves while they are drawn: indexed like any change, but no edit of the user. */
  bypassInsert(owner: Element, field: string, element: Element): void {
    const record = (builder: OperationBuilder) => {
      builder.insert(element)
      builder.fieldInsert(owner, field, element)
    }
    this.perform('bypassInsert', record, true)
  }

  /** The way back of `bypassInsert`. */
  bypassRemove(owner: Element, field: string, element: Element): void {
    const record = (builder: OperationBuilder) => {
      builder.fieldRemove(owner, field, element)
      builder.remove(element)
    }
    this.perform('bypassRemove', record, true)
  }

  bypassFieldAssign(element: Element, field: string, value: unknown): void {
    this.perform('bypassFieldAssign', builder => builder.fieldAssign(element, field, value), true)
  }

  isModified(): boolean {
    return this._modified
  }

  setModified(modified: boolean): void {
    this._modified = modified
    if (modified) this.announce('modified')
  }

  clear(): void {
    this._idMap.clear()
    this.forgetReferences()
    this._variantRefMap.clear()
    this._undoStack.clear()
    this._redoStack.clear()
    this._modified = false
  }

  generateGuid(): string {
    return IdGenerator.generateGuid()
  }

  /** Reads an element with all it owns from a file's text or parsed value; null when there is nothing to read. */
  readObject(data: unknown, replaceIdentifiers = false): any {
    if (!data) return null
    const tree = buildTree(parseForm(data))
    if (!tree.root) return null // the reader has reported why
    if (replaceIdentifiers) renewIdentifiers(tree)
    return this.enterTree(tree)
  }

  /**
   * Makes a tree built from a file part of the project, mends what can be mended in it, and answers its root. What that
   * costs joins what was skipped.
   */
  enterTree({ root, elements, skipped }: ElementTree): any {
    if (this._idMap.size === 0) this._idMap = elements
    else for (const [identifier, element] of elements) this._idMap.set(identifier, element)
    const find: Finder = (identifier, referrer, field) => {
      const found = this._idMap.get(identifier)
      // Owners are known without it, and a part of a view shows whatever its owner shows.
      if (!found && field !== '_parent' && !(field === 'model' && referrer instanceof type.View))
        skipped.add(field)
      return found
    }
    elements.forEach(element => {
      connect(element, find)
    })
    for (const each of this.countedReferences ? elements.values() : []) this._refMap.countAll(each)
    if (root?._parent && elements.has(root._parent._id)) root._parent = null // nothing owns its own owner
    repairTree(this, elements, skipped)
    return root
  }

  /** The text of a project or fragment file. */
  writeObject(element: Element): string {
    return JSON.stringify(this.formOf(element), null, '\t')
  }

  /** What such a text is made from. Later edits don't change it. */
  formOf(element: Element): ElementForm {
    const writer = new Writer(each => this._idMap.has(each._id))
    element.save(writer)
    return writer.current
  }

  /** The elements that the steps of an operation touched, as far as the project has them. */
  extractChanged(operation: Operation): any[] {
    const touched = new Set(operation.ops.map(({ arg }) => arg._id))
    return [...touched].flatMap(identifier => this.get(identifier) ?? [])
  }

  /** Takes the newest operation from one stack back or forth, and puts it on the other. */
  #step(
    before: 'beforeUndo' | 'beforeRedo',
    after: 'undo' | 'redo',
    from: Stack<Operation>,
    to: Stack<Operation>,
    backwards: boolean,
  ): void {
    const operation = from.pop()
    if (!operation) return
    guard(() => {
      let run: OperationRun
      try {
        this.emit(before, operation)
        run = new OperationRun(this, operation, backwards)
      } catch (error) {
        from.push(operation)
        throw error
      }
      to.push(operation)
      this.#announceChanges(run, operation)
      this.emit(after, operation)
      this.emit('operationExecuted', operation)
    })
  }

  #announceChanges(run: OperationRun, { bypass }: Operation): void {
    for (const [event, ...values] of run.moves) this.announce(event, ...(values as [any, any, any, any]))
    if (bypass) return
    for (const event of ['created', 'deleted', 'updated'] as const) {
      if (run[event].length > 0) this.announce(event, run[event])
    }
    this.setModified(true)
  }
}

/** What fails, a step or a listener, is reported, and the caller goes on. */
function guard(action: () => void): void {
  try {
    action()
  } catch (error) {
    console.error(error)
  }
}
