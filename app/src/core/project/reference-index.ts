import { Element } from '../element.js'
import type { Placeholder } from '../files/reader.js'
import { perClass, written } from '../per-class.js'

/** The names of a class's fields that hold elements. */
export interface ElementFields {
  /** One element or null: "ref" and "obj". */
  single: string[]
  /** "refs" and "objs". */
  lists: string[]
  /** A plain value or an element. */
  variants: string[]
  /** Those of `single` that refer beyond the element's owner and its own parts. */
  references: string[]
  /** Those of `lists` that own nothing. */
  referenceLists: string[]
}

export const elementFieldsOf = perClass((attributes): ElementFields => {
  const named = (...kinds: string[]) =>
    attributes.filter(each => kinds.includes(each.kind)).map(each => each.name)
  return {
    single: named('ref', 'obj'),
    lists: named('refs', 'objs'),
    variants: named('var'),
    references: attributes
      .filter(({ name, kind, embedded }) => kind === 'ref' && !embedded && name !== '_parent')
      .map(({ name }) => name),
    referenceLists: named('refs'),
  }
})

/** Looks up what a field of an element refers to. */
export type Finder = (identifier: string, referrer: Element, field: string) => Element | undefined

/**
 * Who refers to whom: for each referenced element the referring ones, in the order in which they came to refer to
 * it, each with the number of its references. An owner and its parts know each other: they are not counted.
 */
export class ReferenceIndex extends Map<string, Map<string, number>> {
  /** Who has come to hold an element in a field that takes plain values, too; some may hold something else by now. */
  readonly #holders = new Map<string, Set<string>>()

  count(referrer: Element, target: Element): void {
    let referrers = this.get(target._id)
    if (!referrers) this.set(target._id, (referrers = new Map()))
    referrers.set(referrer._id, (referrers.get(referrer._id) ?? 0) + 1)
  }

  uncount(referrer: Element, target: Element): void {
    const referrers = this.get(target._id)
    const count = referrers?.get(referrer._id)
    if (!referrers || !count) return
    if (count > 1) referrers.set(referrer._id, count - 1)
    else referrers.delete(referrer._id)
    if (referrers.size === 0) this.delete(target._id)
  }

  noteHolder(holder: Element, value: Element): void {
    const holders = this.#holders.get(value._id)
    if (holders) holders.add(holder._id)
    else this.#holders.set(value._id, new Set([holder._id]))
  }

  /** Visits all that refer to an element and whoever may hold it where a plain value can stand, some of them twice. */
  forEachNaming(identifier: string, visit: (identifier: string) => void): void {
    for (const referrer of this.get(identifier)?.keys() ?? []) visit(referrer)
    for (const holder of this.#holders.get(identifier) ?? []) visit(holder)
  }

  countAll(element: any): void {
    forEachReference(element, target => this.count(element, target))
    for (const field of elementFieldsOf(element).variants) {
      const value = element[field]
      if (value instanceof Element) this.noteHolder(element, value)
    }
  }

  uncountAll(element: any): void {
    forEachReference(element, target => this.uncount(element, target))
  }
}

/**
 * Puts elements in the place of placeholders, as far as `find` knows them, and sees to it that parts know their owner.
 * What an element owns has to be connected before it.
 */
export function connect(element: Element, find: Finder): void {
  connectionOf(element)(element, find, steps)
}

/** What to do with a field that holds something. */
const steps = {
  refer(element: any, value: any, field: string, find: Finder) {
    if (!isPlaceholder(value)) return
    // Labels lie beside their owner, and nothing is found sooner.
    const owner = element._parent
    element[field] = (value.$ref === owner?._id ? owner : find(value.$ref, element, field)) ?? null
  },
  referToAll(element: any, values: any[], field: string, find: Finder) {
    if (!isPlaceholder(values[0])) return
    element[field] = values.flatMap((each: Placeholder) => find(each.$ref, element, field) ?? [])
  },
  own: claim,
  ownAll(element: Element, parts: Element[]) {
    for (let i = 0; i < parts.length; i++) claim(element, parts[i])
  },
}

const stepFor: Record<string, keyof typeof steps | undefined> = {
  ref: 'refer',
  var: 'refer',
  refs: 'referToAll',
  obj: 'own',
  objs: 'ownAll',
}

const connectionOf = perClass(attributes =>
  written<(element: Element, find: Finder, all: typeof steps) => void>('element, find, steps', [
    'let value',
    ...attributes
      .filter(({ kind }) => stepFor[kind])
      .map(({ name, kind }) => {
        const field = JSON.stringify(name)
        const test = kind.endsWith('s') ? 'value?.length' : 'value'
        return `value = element[${field}]; if (${test}) steps.${stepFor[kind]}(element, value, ${field}, find)`
      }),
  ]),
)

export function isPlaceholder(value: unknown): value is Placeholder {
  return typeof value === 'object' && value !== null && !(value instanceof Element)
}

/**
 * A file may name another owner than the element that holds the part, or none. Owners in a circle would have no end, and
 * nobody could delete what has none. Only views without an owner stay as they are: they aren't on their diagram any more.
 */
function claim(owner: Element, part: Element): void {
  if (part._parent !== owner && (part._parent || !(owner instanceof type.Diagram))) part._parent = owner
}

export function forEachReference(element: any, visit: (target: Element) => void): void {
  const { references, referenceLists } = elementFieldsOf(element)
  for (const field of references) {
    const target = element[field]
    if (target) visit(target)
  }
  for (const field of referenceLists) {
    const targets = element[field]
    if (targets?.length) for (const target of targets) visit(target)
  }
}
