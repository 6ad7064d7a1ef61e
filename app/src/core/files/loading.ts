// How elements take over what a file holds. Files have many elements: what follows from their classes is found once.
import type { Element } from '../element.js'
import type { MetaAttribute } from '../globals.js'
import { IdGenerator } from '../id-generator.js'
import { perClass, written } from '../per-class.js'
import type { Reader } from './reader.js'

/** Takes over the stored members; what the file leaves out takes the metamodel's default. */
export function loadElement(element: any, reader: Reader): void {
  const { prepare, stored, parts } = plansOf(element)
  const form = reader.current
  let hasParts = prepare(element)
  // Files hold few of the values that a class has, so it is their members that are gone through.
  for (const name in form) {
    if (name === '_type') continue
    const value = form[name]
    const field = stored.get(name)
    if (!field) reader.skip(name, value)
    else if (field.isPart) hasParts = true
    else if (
      (typeof value === field.usual && !Number.isNaN(value)) ||
      (field.kind === 'ref' && typeof value?.$ref === 'string')
    ) {
      element[name] = value
    } else {
      const read = field.isPlace ? numberFrom(value) : readValue(reader, field, element[name])
      if (read !== undefined) element[name] = read
    }
  }
  if (hasParts) for (let i = 0; i < parts.length; i++) loadPart(element, parts[i], reader)
}

interface StoredField extends Pick<MetaAttribute, 'name' | 'kind' | 'type'> {
  /** Holds what the element owns, or names one of its parts. */
  isPart: boolean
  /** Says where a view lies or how large it is. */
  isPlace: boolean
  /** What `typeof` says of a value that can be taken as it is. */
  usual?: string
}

const usualTypes: Record<string, string> = {
  String: 'string',
  Boolean: 'boolean',
  Integer: 'number',
  Real: 'number',
}

/** How the attributes of a class are gone through. */
const plansOf = perClass((attributes, first) => {
  admitFractions(first)
  const isView = first instanceof type.View
  const stored = attributes.map((attribute): StoredField => {
    const { name, kind, type, embedded } = attribute
    const isPart = kind === 'obj' || kind === 'objs' || !!embedded
    const isPlace = isView && /^(left|top|width|height)$/.test(name)
    return { name, kind, type, isPart, isPlace, usual: kind === 'prim' ? usualTypes[type] : undefined }
  })
  return {
    prepare: written<(element: Element) => boolean>('element', [
      'let hasParts = false',
      ...attributes.map(preparationOf),
      'return hasParts',
    ]),
    stored: new Map(stored.map(each => [each.name, each])),
    parts: attributes.filter((_, index) => stored[index].isPart),
  }
})

/**
 * Engines expect whole numbers where they have seen no others, and rebuild every object of the class once a fraction comes:
 * that took a sixth of the time until a diagram was shown. Something else than a number teaches them to expect anything.
 */
function admitFractions(first: any): void {
  for (const [field, value] of Object.entries(first)) {
    if (typeof value !== 'number') continue
    first[field] = null
    first[field] = value
  }
}

/** Sets a plain field to its default, makes a missing list of parts, and looks for parts that the constructor made. */
function preparationOf({ name, kind, default: usual, transient, embedded }: MetaAttribute): string {
  const field = `element[${JSON.stringify(name)}]`
  if (kind === 'objs') {
    return `if (!Array.isArray(${field})) ${field} = []; else if (${field}.length > 0) hasParts = true`
  }
  if (kind === 'obj' || embedded) return `if (${field}) hasParts = true`
  if ((kind !== 'prim' && kind !== 'enum') || usual === undefined || transient) return ''
  const value = JSON.stringify(usual)
  return `if (${field} !== ${value}) ${field} = ${value}`
}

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

/** Where a view lies and how large it is are always numbers: what is none leaves the default. */
function numberFrom(value: unknown): number | undefined {
  const number = Number.parseFloat(String(value))
  return Number.isFinite(number) ? number : undefined
}

/** Reads what an element owns, and the fields that name one of its parts. */
function loadPart(owner: any, attribute: MetaAttribute, reader: Reader): void {
  const { name, kind } = attribute
  const made = owner[name]
  if (kind === 'objs') {
    loadList(owner, attribute, reader)
  } else if (kind === 'obj') {
    const value = reader.readObj(name, made)
    if (value !== undefined) owner[name] = value
    else if (made) keepMade(made, reader)
  } else {
    const value = reader.readRef(name)
    const isFilled = made?._id && made._id === value?.$ref
    if (made && !isFilled) owner[name] = otherPart(owner, attribute, reader, value?.$ref)
    else if (!made && value !== undefined) owner[name] = value
  }
}

function loadList(owner: any, { name, type: kind }: MetaAttribute, reader: Reader): void {
  const made: Element[] = owner[name]
  const base = kind === 'View' ? type.View : type.Element
  if (made.length === 0) {
    owner[name] = reader.readObjArray(name, undefined, base) ?? made
    return
  }
  const owned = reader.readObjArray(name, partsToFill(owner, name, reader), base) ?? []
  const kept = made.filter(each => !owned.includes(each))
  kept.forEach(identify)
  owner[name] = kept.length > 0 ? kept.concat(owned) : owned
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
  let next = 0 // they usually come in order
  return (identifier: string): Element | undefined => {
    const index = identifiers[next] === identifier ? next : identifiers.lastIndexOf(identifier)
    if (index < 0) return
    next = index + 1
    identifiers[index] = '' // a damaged file may hold it twice
    return parts[index]
  }
}

/**
 * What an embedded field holds when it doesn't name the part that the constructor made for it: that part, unless another
 * one was stored instead.
 */
function otherPart(owner: any, attribute: MetaAttribute, reader: Reader, identifier?: string): Element {
  const made = owner[attribute.name]
  if (reader.idMap.get(made._id) === made) return made // it was filled, and renamed since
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
  identify(made)
  made.traverseDepthFirst(each => reader.idMap.set(each._id, each))
  return made
}

/** What is made for a file has no identifiers of its own until it turns out that it stays. */
function identify(made: Element): void {
  made.traverseDepthFirst(each => {
    each._id ||= IdGenerator.generateGuid()
  })
}
