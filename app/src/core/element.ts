import type { MetaAttribute, Metaclass } from './globals.js'
import { IdGenerator } from './id-generator.js'
import type { Model } from './model.js'
import { perClass } from './per-class.js'
import type { Reader } from './reader.js'
import type { Writer } from './writer.js'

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
    this._id = IdGenerator.generateGuid()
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
    const children: Element[] = []
    for (const name of ownedFieldsOf(this)) {
      const value = (this as any)[name]
      if (Array.isArray(value)) for (const each of value) children.push(each)
      else if (value) children.push(value)
    }
    return children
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
    const fields = this as any
    const { defaults, values, parts } = storedFieldsOf(this)
    // Plain loops: this runs for every element of a file, and iterators would be a tenth of its memory.
    for (let i = 0; i < defaults.length; i++) {
      const { name, usual } = defaults[i]
      if (fields[name] !== usual) fields[name] = usual
    }
    // Files hold few of the values that a class has, so it is their members that are gone through.
    for (const name in reader.current) {
      const field = values.get(name)
      if (field) {
        const value = readValue(reader, field, fields[name])
        if (value !== undefined) fields[name] = value
      } else if (field === undefined) {
        reader.skip(name, reader.current[name])
      }
    }
    for (let i = 0; i < parts.length; i++) loadPart(this, parts[i], reader)
  }

  /** Writes the class name and every attribute that differs from the metamodel's default. */
  save(writer: Writer): void {
    const fields = this as any
    writer.write('_type', this.getClassName())
    for (const attribute of attributesOf(this)) {
      const { name } = attribute
      const value = fields[name]
      if (value === undefined || attribute.transient || value === attribute.default) continue
      switch (attribute.kind) {
        case 'prim':
          if (attribute.type !== 'String' || (value !== '' && value !== null)) writer.write(name, value)
          break
        case 'enum':
          writer.write(name, value)
          break
        case 'ref':
          if (value !== null) writer.writeRef(name, value)
          break
        case 'refs':
          if (value?.length > 0) writer.writeRefArray(name, value)
          break
        case 'obj':
          if (value !== null) writer.writeObj(name, value)
          break
        case 'objs':
          if (value?.length > 0) writer.writeObjArray(name, value)
          break
        case 'var':
          if (value !== null) writer.writeVariant(name, value)
          break
        case 'custom':
          if (value !== null) writer.writeCustom(name, value)
          break
      }
    }
  }

  /** Records the plain fields, those that neither own nor refer to elements. */
  assignTo(memento: Memento): void {
    for (const { name, kind } of attributesOf(this)) {
      const value = plainValue((this as any)[name], kind)
      if (value !== undefined) memento[name] = value
    }
  }

  assignFrom(memento: Memento): void {
    const fields = this as any
    for (const { name, kind } of attributesOf(this)) {
      if (kind === 'prim' || kind === 'enum') fields[name] = memento[name]
      else if (kind === 'custom') fields[name]?.__read(memento[name])
    }
  }

  diff(memento: Memento): Difference[] {
    const differences: Difference[] = []
    for (const { name, kind } of attributesOf(this)) {
      const value = plainValue((this as any)[name], kind)
      if (value !== undefined && value !== memento[name]) {
        differences.push({ elem: this, f: name, n: value, o: memento[name] })
      }
    }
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
  static mergeProps(elements: Element[] | null | undefined, property: string): any {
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

const ownedFieldsOf = perClass(attributes =>
  attributes.filter(({ kind }) => kind === 'obj' || kind === 'objs').map(({ name }) => name),
)

/** The value as mementos keep it; nothing for an empty field and for one that holds elements. */
function plainValue(value: any, kind: MetaAttribute['kind']): unknown {
  if (value === null || value === undefined) return undefined
  if (kind === 'prim' || kind === 'enum') return value
  return kind === 'custom' ? value.__write() : undefined
}

type StoredField = Pick<MetaAttribute, 'name' | 'kind' | 'type'>

/** How `load` goes through the attributes of a class. */
const storedFieldsOf = perClass(attributes => {
  const isPart = ({ kind, embedded }: MetaAttribute) => kind === 'obj' || kind === 'objs' || !!embedded
  const isPlain = ({ kind }: MetaAttribute) => kind === 'prim' || kind === 'enum'
  return {
    defaults: attributes
      .filter(each => isPlain(each) && each.default !== undefined && !each.transient)
      .map(({ name, default: usual }) => ({ name, usual })),
    /** Null stands for members that are read elsewhere. */
    values: new Map<string, StoredField | null>([
      ['_type', null],
      ...attributes.map((each): [string, StoredField | null] => [each.name, isPart(each) ? null : each]),
    ]),
    parts: attributes.filter(isPart),
  }
})

function readValue(reader: Reader, { name, kind, type }: StoredField, present: unknown): unknown {
  switch (kind) {
    case 'ref':
      return reader.readRef(name)
    case 'refs':
      return reader.readRefArray(name)
    case 'var':
      return reader.readVariant(name)
    case 'custom':
      return reader.readCustom(type, name, present)
  }
  const value = reader.read(name)
  if (value === null) return type === 'Boolean' ? false : null
  // Other programs may write a name such as 2027 as a number.
  return value !== undefined && type === 'String' ? String(value) : value
}

/** Reads what an element owns, and the fields that name one of its parts. */
function loadPart(owner: any, attribute: MetaAttribute, reader: Reader): void {
  const { name, kind } = attribute
  const made = owner[name]
  if (kind === 'objs') {
    if (!Array.isArray(made)) owner[name] = []
    const hasParts = owner[name].length > 0
    const takeMade = hasParts ? partsToFill(owner, name, reader) : undefined
    const owned = reader.readObjArray(name, takeMade, attribute.type === 'View' ? type.View : Element)
    if (!owned) return
    const kept = hasParts ? owner[name].filter((each: Element) => !owned.includes(each)) : owner[name]
    owner[name] = kept.length > 0 ? kept.concat(owned) : owned
  } else if (kind === 'obj') {
    const value = reader.readObj(name, made)
    if (value !== undefined) owner[name] = value
    else if (made) keepMade(made, reader)
  } else {
    const value = reader.readRef(name)
    if (made) owner[name] = partFor(owner, attribute, reader, value?.$ref)
    else if (value !== undefined) owner[name] = value
  }
}

const embeddedAttributesOf = perClass(attributes => attributes.filter(each => each.embedded))

/**
 * Hands out the parts that the constructor put into a list, each once, by the identifiers that their stored forms have.
 * Those are read into them, which spares new objects and keeps what the owner set up on its parts without storing it.
 */
function partsToFill(owner: any, list: string, reader: Reader) {
  const identifiers: string[] = []
  const parts: Element[] = []
  for (const { name, embedded: home } of embeddedAttributesOf(owner)) {
    const identifier = home === list && reader.current[name]?.$ref
    if (!identifier || !owner[name]) continue
    identifiers.push(identifier)
    parts.push(owner[name])
  }
  return (identifier: string): Element | undefined => {
    const index = identifiers.lastIndexOf(identifier)
    if (index < 0) return
    identifiers[index] = '' // a damaged file may hold it twice
    return parts[index]
  }
}

/** What an embedded field holds: the part that the constructor made for it, unless another one was stored instead. */
function partFor(owner: any, attribute: MetaAttribute, reader: Reader, identifier?: string): Element {
  const made = owner[attribute.name]
  if (reader.idMap.get(made._id) === made) return made // it was filled
  const list: Element[] = owner[attribute.embedded!]
  const stored = list.find(each => each._id === identifier && each instanceof type[attribute.type])
  if (!stored) {
    if (identifier) reader.skip(attribute.name, identifier)
    return keepMade(made, reader)
  }
  owner[attribute.embedded!] = list.filter(each => each !== made)
  return stored
}

/** The file has no element to replace one that the constructor made: that one joins the elements read. */
function keepMade(made: Element, reader: Reader): Element {
  made.traverseDepthFirst(each => reader.idMap.set(each._id, each))
  return made
}
