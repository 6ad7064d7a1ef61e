import { Element } from '../element.js'
import { EventEmitter } from '../event-emitter.js'
import { writtenForm } from '../files/element-tree.js'
import { textOf } from '../files/value-texts.js'
import { IdGenerator } from '../id-generator.js'

export const Operator = {
  INSERT: 'I',
  REMOVE: 'R',
  FIELD_ASSIGN: 'a',
  FIELD_INSERT: 'i',
  FIELD_REMOVE: 'r',
  FIELD_REORDER: 'o',
  FIELD_RELOCATE: 'l',
} as const

/** One small change that can be taken back. Elements are named by their identifiers or kept in written form. */
export interface Step {
  op: (typeof Operator)[keyof typeof Operator]
  arg: any
  /** Whether it was brought about by the others, as a box grows with its name. */
  follows?: boolean
  /** The tree built from the written form when the step was last carried out or taken back. */
  _elem?: Element
  _idMap?: Map<string, Element>
  /** What the removed tree still referred to although it had left the project before. */
  _shown?: Map<string, Element>
}

/** A named list of steps, done and undone as one. */
export interface Operation {
  id: string
  time: number
  name: string
  /** Applied without announcing changes and without entering the history. */
  bypass: boolean
  ops: Step[]
}

/**
 * Records operations: `begin`, the steps, `end`, and `getOperation` for the repository to carry it out.
 * Recording changes nothing yet.
 */
export class OperationBuilder extends EventEmitter {
  _currentOperation: Operation | null = null
  /** The touched list fields as they will be after the steps recorded so far. */
  _currentArray = new Map<string, WorkingList>()

  getTimestamp(): number {
    return Date.now()
  }

  begin(name: string, bypass?: boolean): void {
    this._currentOperation = {
      id: IdGenerator.generateGuid(),
      time: this.getTimestamp(),
      name,
      bypass: bypass === true,
      ops: [],
    }
  }

  end(): null {
    this._currentArray.clear()
    return null
  }

  discard(): void {
    this._currentOperation = null
    this._currentArray.clear()
  }

  getOperation(): Operation | null {
    return this._currentOperation
  }

  /** The element must know its owner already; `fieldInsert` then puts it into the owner's list. */
  insert(elem: Element): void {
    this.announce('insert', elem)
    this.#record(Operator.INSERT, writtenForm(elem))
  }

  remove(elem: Element): void {
    this.announce('remove', elem)
    this.#record(Operator.REMOVE, writtenForm(elem))
  }

  fieldAssign(elem: Element, field: string, value: unknown): void {
    this.announce('fieldAssign', elem, field, value)
    const old = (elem as any)[field]
    this.#record(Operator.FIELD_ASSIGN, {
      _id: elem._id,
      f: field,
      n: Number.isNaN(value) ? old : storable(elem, field, value),
      o: typeof old?.__write === 'function' ? textOf(old) : old,
    })
  }

  fieldInsert(elem: Element, field: string, value: Element): void {
    this.announce('fieldInsert', elem, field, value)
    this.#recordItem(Operator.FIELD_INSERT, elem, field, value, this.#workingList(elem, field).add(value))
  }

  fieldInsertAt(elem: Element, field: string, value: Element, position: number): void {
    this.announce('fieldInsertAt', elem, field, value, position)
    this.#recordItem(Operator.FIELD_INSERT, elem, field, value, position)
  }

  fieldRemove(elem: Element, field: string, value: Element): void {
    this.announce('fieldRemove', elem, field, value)
    this.#recordItem(Operator.FIELD_REMOVE, elem, field, value, this.#workingList(elem, field).remove(value))
  }

  fieldRemoveAt(elem: Element, field: string, value: Element, position: number): void {
    this.announce('fieldRemoveAt', elem, field, value, position)
    this.#recordItem(Operator.FIELD_REMOVE, elem, field, value, position)
  }

  /** The position counts in the list without the value. */
  fieldReorder(elem: Element, field: string, value: Element, position: number): void {
    this.announce('fieldReorder', elem, field, value, position)
    this.#recordItem(Operator.FIELD_REORDER, elem, field, value, position)
  }

  /** Nothing moves into itself or into what it owns: it would leave the project's tree. It stays where it is. */
  fieldRelocate(elem: Element, field: string, oldOwner: Element, newOwner: Element): void {
    if (newOwner.isWithin(elem)) return
    this.announce('fieldRelocate', elem, field, oldOwner, newOwner)
    this.#record(Operator.FIELD_RELOCATE, { _id: elem._id, f: field, op: oldOwner._id, np: newOwner._id })
  }

  #record(op: Step['op'], arg: unknown): void {
    this._currentOperation!.ops.push({ op, arg })
  }

  #recordItem(op: Step['op'], elem: Element, field: string, value: Element, position: number): void {
    this.#record(op, { _id: elem._id, f: field, e: value._id, i: position })
  }

  #workingList(elem: Element, field: string): WorkingList {
    const key = `${elem._id}.${field}`
    let list = this._currentArray.get(key)
    if (!list) this._currentArray.set(key, (list = new WorkingList((elem as any)[field] ?? [])))
    return list
  }
}

/** A copy of a list field that answers positions. Removing many items in their order takes one walk in all. */
class WorkingList {
  #items: Element[]
  #known: Set<Element>
  #distinct: boolean
  #lastRemoved = 0

  constructor(items: Element[]) {
    this.#items = [...items]
    this.#known = new Set(items)
    this.#distinct = this.#known.size === items.length
  }

  add(item: Element): number {
    this.#items.push(item)
    if (!this.#known.has(item)) {
      this.#known.add(item)
      return this.#items.length - 1
    }
    this.#distinct = false
    return this.#items.indexOf(item)
  }

  /** Answers where the item was, or -1. */
  remove(item: Element): number {
    const position = this.#find(item)
    if (position >= 0) {
      this.#items.splice(position, 1)
      this.#lastRemoved = position
    }
    return position
  }

  #find(item: Element): number {
    if (!this.#known.has(item)) return -1
    const ahead = this.#distinct ? this.#items.indexOf(item, this.#lastRemoved) : -1
    return ahead >= 0 ? ahead : this.#items.indexOf(item)
  }
}

/** A field for plain values, as the stereotype of a relationship's end is, keeps an element by its name. */
function storable(elem: Element, field: string, value: unknown): unknown {
  if (!(value instanceof Element)) return value
  const attribute = app.metamodels.attributesOf(elem.getClassName()).find(each => each.name === field)
  return attribute?.kind === 'prim' ? (value as any).name : value
}
