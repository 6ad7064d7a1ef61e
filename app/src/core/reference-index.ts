import { Element } from './element.js'
import type { MetaAttribute } from './globals.js'
import { perClass } from './per-class.js'
import type { Placeholder } from './reader.js'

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
  /** The other fields in which a reference can stand: the owner, parts, and variants. */
  ties: string[]
  /** Where the parts stand that an element owns: "obj" and "objs". */
  parts: string[]
  partLists: string[]
}

export const elementFieldsOf = perClass((attributes): ElementFields => {
  const named = (...kinds: string[]) =>
    attributes.filter(each => kinds.includes(each.kind)).map(each => each.name)
  return {
    single: named('ref', 'obj'),
    lists: named('refs', 'objs'),
    variants: named('var'),
    references: attributes.filter(isReference).map(each => each.name),
    referenceLists: named('refs'),
    ties: attributes
      .filter(each => each.kind === 'var' || (each.kind === 'ref' && !isReference(each)))
      .map(each => each.name),
    parts: named('obj'),
    partLists: named('objs'),
  }
})

function isReference({ name, kind, embedded }: MetaAttribute): boolean {
  return kind === 'ref' && !embedded && name !== '_parent'
}

/** Looks up what a field of an element refers to. */
export type Finder = (identifier: string, referrer: Element, field: string) => Element | undefined

/**
 * Who refers to whom: for each referenced element the referring ones, in the order in which they came to refer to
 * it, each with the number of its references. An owner and its parts know each other: they are not counted.
 */
export class ReferenceIndex extends Map<string, Map<string, number>> {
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

  /**
   * Puts elements in the place of placeholders, as far as `find` knows them, and counts the references. What an element
   * owns has to be connected before it.
   */
  connect(element: any, find: Finder): void {
    const { references, referenceLists, ties, parts, partLists } = elementFieldsOf(element)
    // Plain loops: this runs for every element of a file, and iterators would take more memory than all references.
    for (let i = 0; i < ties.length; i++) {
      const field = ties[i]
      const value = element[field]
      if (isPlaceholder(value)) element[field] = find(value.$ref, element, field) ?? null
    }
    for (let i = 0; i < references.length; i++) {
      const field = references[i]
      let target = element[field]
      if (isPlaceholder(target)) element[field] = target = find(target.$ref, element, field) ?? null
      if (target) this.count(element, target)
    }
    for (let i = 0; i < referenceLists.length; i++) {
      const field = referenceLists[i]
      let targets = element[field]
      if (!targets?.length) continue
      if (isPlaceholder(targets[0])) {
        element[field] = targets = targets.flatMap(
          (each: Placeholder) => find(each.$ref, element, field) ?? [],
        )
      }
      for (const target of targets) this.count(element, target)
    }
    for (let i = 0; i < parts.length; i++) if (element[parts[i]]) claim(element, element[parts[i]])
    for (let i = 0; i < partLists.length; i++) {
      const owned = element[partLists[i]]
      if (owned) for (let j = 0; j < owned.length; j++) claim(element, owned[j])
    }
  }

  countAll(element: any): void {
    forEachReference(element, target => this.count(element, target))
  }

  uncountAll(element: any): void {
    forEachReference(element, target => this.uncount(element, target))
  }
}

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
