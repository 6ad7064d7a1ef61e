import { loadElement } from './files/loading.js'
import type { Reader } from './files/reader.js'
import { saveElement } from './files/saving.js'
import { restoreFrom, textOf } from './files/value-texts.js'
import type { Writer } from './files/writer.js'
import type { MetaAttribute, Metaclass } from './globals.js'
import { newIdentifier } from './id-generator.js'
import type { Model } from './model.js'
import { perClass, written } from './per-class.js'

export type Visitor = (element: any) => void

/** Values of an element's plain fields by name, taken to restore or compare them later. */
export type Memento = Record<string, unknown>

/** A changed field: `n` is its present value, `o` the one in the memento. */
export interface Difference {
  elem: Element
  f: string
  n: unknown
  o: unknown
}

export interface NodeTextOptions {
  /** False leaves the stereotype out; it is shown otherwise. */
  showStereotype?: boolean
}

export interface Element extends Fields.Element {}

/**
 * The root of every model element, view and diagram. What an element stores, owns and refers to stands in its
 * metaclass; reading, writing, comparing and walking work from there.
 */
export class Element {
  static readonly AK_PRIM = 'prim'
  static readonly AK_ENUM = 'enum'
  static readonly AK_REF = 'ref'
  static readonly AK_REFS = 'refs'
  static readonly AK_OBJ = 'obj'
  static readonly AK_OBJS = 'objs'
  static readonly AK_VAR = 'var'
  static readonly AK_CUSTOM = 'custom'

  constructor() {
    this._id = newIdentifier()
    this._parent = null
  }

  getClassName(): string {
    return this.constructor.name
  }

  getClass(): any {
    return type[this.getClassName()]
  }

  getMetaClass(): Metaclass | undefined {
    return meta[this.getClassName()]
  }

  getMetaAttributes(): MetaAttribute[] {
    return app.metamodels.getMetaAttributes(this.getClassName())
  }

  getDisplayClassName(): string {
    return this.getClassName()
  }

  /** The field of the owner that holds this element. */
  getParentField(): string | null {
    const owner = this._parent as any
    if (!owner) return null
    for (const field of Object.keys(owner)) {
      const value = owner[field]
      if (value === this || (Array.isArray(value) && value.includes(this))) return field
    }
    return null
  }

  /** Everything that this element owns. */
  getChildren(): Element[] {
    return childrenOf(this)(this)
  }

  /** This element and everything below it, each after its owner. */
  getTree(): Set<Element> {
    const tree = new Set<Element>([this])
    for (const element of tree) for (const child of element.getChildren()) tree.add(child)
    return tree
  }

  /** The children that the explorer lists; sorted, the ones of a smaller metaclass ordering come first. */
  getChildNodes(sort = false): Model[] {
    const nodes = this.getChildren().filter((child): child is Model => child instanceof type.Model)
    return sort ? sortByOrdering(nodes) : nodes
  }

  getOrdering(index = 0): number {
    return (this.getMetaClass()?.ordering ?? 0) * 100_000 + index
  }

  traverse(visitor: Visitor): void {
    visitor(this)
    for (const child of this.getChildren()) child.traverse(visitor)
  }

  traverseDepthFirst(visitor: Visitor): void {
    for (const child of this.getChildren()) child.traverseDepthFirst(visitor)
    visitor(this)
  }

  /** Walks down one list field only, such as 'ownedElements'. */
  traverseField(field: string, visitor: Visitor): void {
    visitor(this)
    for (const each of (this as any)[field]) each.traverseField(field, visitor)
  }

  traverseFieldDepthFirst(field: string, visitor: Visitor): void {
    for (const each of (this as any)[field]) each.traverseFieldDepthFirst(field, visitor)
    visitor(this)
  }

  traverseUp(visitor: Visitor): void {
    visitor(this)
    this._parent?.traverseUp(visitor)
  }

  /** Takes over the stored members; what the file leaves out takes the metamodel's default. */
  load(reader: Reader): void {
    loadElement(this, reader)
  }

  /** Writes what differs from the metamodel's defaults. */
  save(writer: Writer): void {
    saveElement(this, writer)
  }

  /** Records the plain fields, those that neither own nor refer to elements. */
  assignTo(memento: Memento): void {
    plainFieldsOf(this).record(this, memento, textOf)
  }

  assignFrom(memento: Memento): void {
    const fields = this as any
    for (const { name, kind } of attributesOf(this)) {
      if (kind === 'prim' || kind === 'enum') fields[name] = memento[name]
      else if (kind === 'custom' && fields[name]) restoreFrom(memento[name], fields[name])
    }
  }

  diff(memento: Memento): Difference[] {
    const differences: Difference[] = []
    plainFieldsOf(this).compare(this, memento, differences, textOf)
    return differences
  }

  findByName(name: string): any {
    return Element.findByName(this.getChildren(), name)
  }

  /** Looks for a name among the children, then among those of each owner, up to the namespace. */
  lookup(name: string, typeFilter?: Function | null, namespace?: Element | null): any {
    const found = this.getChildren().find(
      child => (child as any).name === name && (!typeFilter || child instanceof typeFilter),
    )
    if (found) return found
    if (this === namespace || !this._parent) return null
    return this._parent.lookup(name, typeFilter, namespace)
  }

  /** Follows a path of names downwards. */
  lookdown(path: string[]): any {
    if (!path?.length) return null
    let found: any = this
    for (const name of path) found = found?.findByName(name)
    return found ?? null
  }

  /** Whether the element is an owner of this one, directly or further up. */
  isOneOfTheContainers(element: Element): boolean {
    for (let owner = this._parent; owner; owner = owner._parent) if (owner === element) return true
    return false
  }

  /** Whether this is the element itself or something that it owns. */
  isWithin(element: Element): boolean {
    return this === element || this.isOneOfTheContainers(element)
  }

  canContainKind(kind: string): boolean {
    return attributesOf(this).some(
      each => (each.kind === 'obj' || each.kind === 'objs') && app.metamodels.isKindOf(kind, each.type),
    )
  }

  canContain(element: Element | null): boolean {
    return !!element && this.canContainKind(element.getClassName()) && !this.isWithin(element)
  }

  canCopy(): boolean {
    return true
  }

  canDelete(): boolean {
    return true
  }

  /** Whether a view may be taken off a diagram without deleting what it shows. */
  canHide(): boolean {
    return false
  }

  /** Hook of reading: brings what older files hold into today's form. Answers whether an owner has changed. */
  modernize(): boolean {
    return false
  }

  canPaste(kind: string, copyContext: { field: string }): boolean {
    return this.canContainKind(kind) && (this as any)[copyContext.field] != null
  }

  getNodeText(_options?: NodeTextOptions): string {
    return (this as any).name || `(${this.getDisplayClassName()})`
  }

  getNodeIcon(): string {
    return `tessaly-icon icon-${this.getClassName()}`
  }

  static getSuperType(ofClass: { name: string } | null): any {
    if (!ofClass) return null
    const base = meta[ofClass.name]?.super
    return base ? type[base] : undefined
  }

  /** The most derived class that all elements share. */
  static getCommonType(elements: Element[] | null | undefined): any {
    if (!elements?.length) return null
    let common = elements[0].getClass()
    while (!elements.every(each => each instanceof common)) common = Element.getSuperType(common)
    return common
  }

  static findByName(elements: Element[] | null | undefined, name: string): any {
    return elements?.find(each => (each as any).name === name) ?? null
  }

  /** The prefix with the smallest number that makes it a free name. */
  static getNewName(elements: Element[] | null | undefined, prefix: string): string {
    const taken = new Set(elements?.map(each => (each as any).name))
    let number = 1
    while (taken.has(prefix + number)) number++
    return prefix + number
  }

  /** The value of a property when all elements that have it agree, else null. */
  static mergeProps(elements: object[] | null | undefined, property: string): any {
    let common: unknown
    for (const element of elements ?? []) {
      const value = (element as any)[property]
      if (common === undefined) common = value
      else if (value !== undefined && value !== common) return null
    }
    return common ?? null
  }
}

/** Elements of a smaller metaclass ordering come first; equal ones keep their order. */
export function sortByOrdering<E extends Element>(elements: readonly E[]): E[] {
  const keys = elements.map((element, index) => element.getOrdering(index))
  if (keys.every((key, index) => index === 0 || keys[index - 1]! <= key)) return [...elements]
  const order = elements.map((_, index) => index).sort((a, b) => keys[a]! - keys[b]!)
  return order.map(index => elements[index]!)
}

function attributesOf(element: Element): readonly MetaAttribute[] {
  return app.metamodels.attributesOf(element.getClassName())
}

const childrenOf = perClass(attributes =>
  written<(element: Element) => Element[]>('element', [
    'const children = []',
    'let value',
    ...attributes
      .filter(({ kind }) => kind === 'obj' || kind === 'objs')
      .flatMap(({ name }) => [
        `value = element[${JSON.stringify(name)}]`,
        'if (Array.isArray(value)) for (let i = 0; i < value.length; i++) children.push(value[i])',
        'else if (value) children.push(value)',
      ]),
    'return children',
  ]),
)

/** Edits record and compare all views that they may change. Empty fields and those that hold elements don't count. */
const plainFieldsOf = perClass(attributes => {
  const forEachValue = (step: string) => [
    'let value',
    ...attributes
      .filter(({ kind }) => kind === 'prim' || kind === 'enum' || kind === 'custom')
      .map(({ name, kind }) => {
        const field = JSON.stringify(name)
        const text = kind === 'custom' ? 'if (value) value = textOf(value); ' : ''
        return `value = element[${field}]; ${text}if (value !== undefined && value !== null) ${step.replaceAll('FIELD', field)}`
      }),
  ]
  return {
    record: written<(element: Element, memento: Memento, write: typeof textOf) => void>(
      'element, memento, textOf',
      forEachValue('memento[FIELD] = value'),
    ),
    compare: written<
      (element: Element, memento: Memento, differences: Difference[], write: typeof textOf) => void
    >(
      'element, memento, differences, textOf',
      forEachValue(
        'if (value !== memento[FIELD]) differences.push({ elem: element, f: FIELD, n: value, o: memento[FIELD] })',
      ),
    ),
  }
})
