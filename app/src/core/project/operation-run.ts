import { Element } from '../element.js'
import { buildTree, type ElementTree, writtenForm } from '../files/element-tree.js'
import { Tally } from '../files/tally.js'
import { restoreFrom, textOf } from '../files/value-texts.js'
import { type Operation, Operator, type Step } from './operation-builder.js'
import type { Queries } from './queries.js'
import { connect, elementFieldsOf, forEachReference, type ReferenceIndex } from './reference-index.js'
import type { RepositoryEvents } from './repository-events.js'

/** An element that an operation put elsewhere, as it is announced. */
type Move = ['reordered', ...RepositoryEvents['reordered']] | ['relocated', ...RepositoryEvents['relocated']]

/**
 * One pass over an operation's steps, forwards or back. Inserted elements are always new objects, built from the
 * written form in the step. When a step fails, everything that the steps before it did is taken back.
 */
export class OperationRun {
  readonly created: Element[] = []
  readonly deleted: Element[]
  readonly updated: Element[] = []
  /** What to announce about moved elements: the event and its values, in the order of the steps. */
  readonly moves: Move[] = []

  readonly #project: Queries
  /** Null while nobody has asked for references: assigning alone doesn't need them. */
  readonly #references: ReferenceIndex | null
  readonly #backwards: boolean
  /** Whether the steps were carried out before. */
  readonly #again: boolean
  /** The elements of which a step before has changed something. */
  readonly #changed = new Set<Element>()
  readonly #leaving: Step[] = []
  readonly #entering: ElementTree[] = []
  readonly #takeBack: (() => void)[] = []

  constructor(project: Queries, operation: Operation, backwards = false) {
    this.#project = project
    // Trees do, and this is the last moment to count them: the steps change what there is to count.
    this.#references = operation.ops.some(isTreeStep) ? project._refMap : project.countedReferences
    this.#backwards = backwards
    this.#again = operation.ops.some(step => '_elem' in step)
    this.deleted = treesOf(this.#leaving)
    const steps = backwards ? operation.ops.toReversed() : operation.ops
    try {
      // Every element has to be there before a field step looks for it.
      for (const step of steps) if (isTreeStep(step) && this.#enters(step)) this.#buildTree(step)
      if (this.#again && this.#entering.length > 0) this.#renewReferences()
      for (const step of steps) this.#perform(step)
    } catch (error) {
      for (const takeBack of this.#takeBack.reverse()) takeBack()
      project.forgetReferences()
      throw error
    }
  }

  #perform(step: Step): void {
    const { op } = step
    if (op === Operator.FIELD_ASSIGN) this.#assign(step)
    else if (op === Operator.FIELD_REORDER) this.#reorder(step)
    else if (op === Operator.FIELD_RELOCATE) this.#relocate(step)
    else if (!isTreeStep(step)) this.#changeList(step)
    else if (this.#enters(step)) this.#connectTree(step)
    else this.#dropTree(step)
  }

  /** Whether the step brings something in; a step taken back does the opposite. */
  #enters(step: Step): boolean {
    return (step.op === Operator.INSERT || step.op === Operator.FIELD_INSERT) !== this.#backwards
  }

  #buildTree(step: Step): void {
    const { _idMap, _refMap } = this.#project
    const tree = this.#cameWithOwner(step.arg._id) ?? buildTree(step.arg)
    holdTree(step, () => tree)
    const replaced: Element[] = []
    this.#takeBack.push(() => {
      for (const identifier of tree.elements.keys()) _idMap.delete(identifier)
      for (const element of replaced) _idMap.set(element._id, element)
    })
    for (const [identifier, element] of tree.elements) {
      const old = _idMap.get(identifier)
      if (old) {
        _refMap.uncountAll(old)
        replaced.push(old)
      }
      _idMap.set(identifier, element)
    }
    this.#entering.push(tree)
  }

  /** An element that was removed without being taken from its owner, which went after it, is there again with that. */
  #cameWithOwner(identifier: string): ElementTree | undefined {
    const root = this.#project.get(identifier)
    const isNew = root && this.#entering.some(({ elements }) => elements.get(identifier) === root)
    return isNew ? { root, elements: new Map(), skipped: new Tally() } : undefined
  }

  #connectTree(step: Step): void {
    const { _idMap, _refMap } = this.#project
    const find = (identifier: string) => _idMap.get(identifier) ?? step._shown?.get(identifier)
    for (const element of step._idMap!.values()) {
      connect(element, find)
      _refMap.countAll(element)
    }
    this.created.push(step._elem!)
  }

  #dropTree(step: Step): void {
    const root: Element | undefined = this.#project.get(step.arg._id)
    step._shown = new Map()
    if (root) {
      const tree = root.getTree()
      // What steps before this one took out stays out, and what views and imports added past the history comes back.
      if (this.#again || [...tree].some(each => this.#changed.has(each))) step.arg = writtenForm(root)
      this.#drop(tree, step._shown)
    }
    const form = step.arg
    let copy: ElementTree | undefined
    holdTree(step, () => (copy ??= buildTree(form)))
    this.#leaving.push(step)
  }

  /** Takes an element's tree from the project. What it refers to and is gone already joins `shown`. */
  #drop(tree: Set<Element>, shown: Map<string, Element>): void {
    const { _idMap, _refMap, _variantRefMap } = this.#project
    const note = (value: Element) => {
      if (!tree.has(value) && !_idMap.has(value._id)) shown.set(value._id, value)
    }
    this.#takeBack.push(() => {
      for (const element of tree) _idMap.set(element._id, element)
    })
    for (const element of tree) {
      forEachReference(element, target => {
        _refMap.uncount(element, target)
        note(target)
      })
      for (const field of elementFieldsOf(element).variants) {
        const value = (element as any)[field]
        if (!(value instanceof Element)) continue
        _variantRefMap.uncount(element, value)
        note(value)
      }
      _idMap.delete(element._id)
    }
    for (const element of tree) if (_refMap.has(element._id)) this.#dropItems(element)
  }

  /** A compartment lists what its diagram showed when it was drawn last. What comes back is listed by the next drawing. */
  #dropItems(element: Element): void {
    for (const view of this.#project.getViewsOf(element)) {
      if (!(view._parent instanceof type.View) || view.isNeeded()) continue
      this.#project.noteFormerItem(view)
      this.#takeItem(view._parent, 'subViews', view)
      this.#drop(view.getTree(), new Map())
    }
  }

  #assign({ arg }: Step): void {
    const target = this.#project.get(arg._id)
    if (!target) return
    this.#changed.add(target)
    const value = this.#backwards ? arg.o : arg.n
    const old = target[arg.f]
    if (typeof old?.__read === 'function') {
      const text = textOf(old)
      this.#takeBack.push(() => restoreFrom(text, old))
      restoreFrom(value, old)
    } else {
      this.#setField(target, arg.f, this.#liveValue(value, target, arg.f))
    }
    this.updated.push(target)
  }

  /** A variant field goes on showing an element that was deleted; a reference becomes empty. */
  #liveValue(value: any, target: Element, field: string): unknown {
    if (typeof value?._id !== 'string') return value
    return this.#project.get(value._id) ?? (elementFieldsOf(target).variants.includes(field) ? value : null)
  }

  #setField(target: any, field: string, value: unknown): void {
    const index = this.#indexOf(target, field)
    const old = target[field]
    if (old instanceof Element) index?.uncount(target, old)
    if (value instanceof Element) {
      index?.count(target, value)
      if (index === this.#project._variantRefMap) this.#references?.noteHolder(target, value)
    }
    target[field] = value
    this.#takeBack.push(() => (target[field] = old))
  }

  /** The index that counts what the field holds; none does for owners and what they own. */
  #indexOf(target: Element, field: string): ReferenceIndex | undefined {
    const { references, referenceLists, variants } = elementFieldsOf(target)
    if (references.includes(field) || referenceLists.includes(field)) return this.#references ?? undefined
    return variants.includes(field) ? this.#project._variantRefMap : undefined
  }

  #changeList(step: Step): void {
    const { _id, f, e, i } = step.arg
    const target = this.#project.get(_id)
    const value = this.#project.get(e)
    if (target && value && this.#enters(step)) {
      this.#putItem(target, f, value, i)
    } else if (!this.#enters(step)) {
      const position = target && value ? this.#takeItem(target, f, value, i) : -1
      if (step.op === Operator.FIELD_REMOVE) step.arg.i = position // what wasn't taken doesn't come back
    }
    if (target) this.updated.push(target)
  }

  #reorder({ arg }: Step): void {
    const target = this.#project.get(arg._id)
    const value = this.#project.get(arg.e)
    if (!target || !value) return
    const position = this.#takeItem(target, arg.f, value)
    if (!this.#backwards) arg.oi = position
    if (position >= 0) this.#putItem(target, arg.f, value, this.#backwards ? arg.oi : arg.i)
    this.moves.push(['reordered', value])
  }

  #relocate({ arg }: Step): void {
    const value = this.#project.get(arg._id)
    if (!this.#backwards && value?._parent) arg.op = value._parent._id // a step before may have moved it
    const from = this.#project.get(this.#backwards ? arg.np : arg.op)
    const to = this.#project.get(this.#backwards ? arg.op : arg.np)
    if (!value || !from || !to) return
    const position = this.#takeItem(from, arg.f, value)
    if (!this.#backwards) arg.oi = position
    else if (position < 0) return // the element was gone when it should have moved
    this.#putItem(to, arg.f, value, this.#backwards ? arg.oi : to[arg.f].length)
    this.#setField(value, '_parent', to)
    this.moves.push(['relocated', value, arg.f, from, to])
  }

  #putItem(owner: any, field: string, value: Element, position: number): void {
    if (position < 0) return
    const list: Element[] = owner[field]
    list.splice(position, 0, value)
    this.#changed.add(owner)
    this.#indexOf(owner, field)?.count(owner, value)
    this.#takeBack.push(() => list.splice(position, 1))
  }

  /** Answers where the item was, or -1. The expected position spares a search. */
  #takeItem(owner: any, field: string, value: Element, expected = -1): number {
    const list: Element[] = owner[field]
    const position = list[expected] === value ? expected : list.indexOf(value)
    if (position < 0) return -1
    list.splice(position, 1)
    this.#changed.add(owner)
    this.#indexOf(owner, field)?.uncount(owner, value)
    this.#takeBack.push(() => list.splice(position, 0, value))
    return position
  }

  /** Fields that held deleted elements all the while, as after an import, lead to the restored objects again. */
  #renewReferences(): void {
    const { _idMap } = this.#project
    const live = (value: any) => (value instanceof Element && _idMap.get(value._id)) || value
    const renew = (element: any, fields: string[]) => {
      for (const field of fields) element[field] = live(element[field])
    }
    for (const { elements } of this.#entering) {
      for (const element of elements.values()) {
        this.#project.forEachNaming(element, naming => {
          const { references, variants, referenceLists } = elementFieldsOf(naming)
          renew(naming, references)
          renew(naming, variants)
          for (const field of referenceLists) naming[field] = naming[field]?.map(live)
        })
      }
    }
  }
}

/** Building a tree takes time, and few look at what has left: that is built when somebody asks for it. */
function holdTree(step: Step, tree: () => ElementTree): void {
  Object.defineProperties(step, {
    _elem: { get: () => tree().root, configurable: true },
    _idMap: { get: () => tree().elements, configurable: true },
  })
}

/** A list of the elements that the steps are about, which asks for each one only when it is read. */
const treesOf = (steps: Step[]): Element[] =>
  new Proxy<any>(steps, { get: (_, key) => (steps as any)[key]?._elem ?? Reflect.get(steps, key) })

function isTreeStep(step: Step): boolean {
  return step.op === Operator.INSERT || step.op === Operator.REMOVE
}
