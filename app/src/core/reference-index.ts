import { Element } from './element.js'
import type { MetaAttribute } from './globals.js'
import type { Placeholder } from './reader.js'

/** The names of a class's fields that hold elements. */
export interface ElementFields {
  /** One element or null: "ref" and "obj". */
  single: string[]
  /** "refs" and "objs". */
  lists: string[]
  /** A plain value or an element. */
  variants: string[]
}

const fieldsByAttributes = new WeakMap<readonly MetaAttribute[], ElementFields>()

export function elementFieldsOf(element: Element): ElementFields {
  const attributes = app.metamodels.attributesOf(element.getClassName())
  let fields = fieldsByAttributes.get(attributes)
  if (!fields) {
    const named = (...kinds: string[]) =>
      attributes.filter(each => kinds.includes(each.kind)).map(each => each.name)
    fields = { single: named('ref', 'obj'), lists: named('refs', 'objs'), variants: named('var') }
    fieldsByAttributes.set(attributes, fields)
  }
  return fields
}

/**
 * Who refers to whom: for each referenced element the referring ones, in the order in which they came to refer to
 * it, each with the number of its references. Owners and what they own refer to each other.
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

  /** Puts elements in the place of placeholders, as far as `find` knows them, and counts what the fields hold. */
  connect(referrer: any, find: (identifier: string) => Element | undefined): void {
    const { single, lists, variants } = elementFieldsOf(referrer)
    for (const field of single) {
      if (!referrer[field]) continue
      if (isPlaceholder(referrer[field])) referrer[field] = find(referrer[field].$ref) ?? null
      if (referrer[field]) this.count(referrer, referrer[field])
    }
    for (const field of lists) {
      const items = referrer[field]
      if (!items?.length) continue
      if (isPlaceholder(items[0]))
        referrer[field] = items.flatMap((each: Placeholder) => find(each.$ref) ?? [])
      for (const target of referrer[field]) this.count(referrer, target)
    }
    for (const field of variants) {
      if (isPlaceholder(referrer[field])) referrer[field] = find(referrer[field].$ref) ?? null
    }
  }

  /** Counts what the element's fields hold, as far as the project has it. */
  countAll(referrer: Element, project: ReadonlyMap<string, Element>): void {
    forEachReference(referrer, target => {
      if (project.has(target._id)) this.count(referrer, target)
    })
  }

  uncountAll(referrer: Element): void {
    forEachReference(referrer, target => this.uncount(referrer, target))
  }
}

export function isPlaceholder(value: unknown): value is Placeholder {
  return typeof value === 'object' && value !== null && !(value instanceof Element)
}

function forEachReference(referrer: any, visit: (target: Element) => void): void {
  const { single, lists } = elementFieldsOf(referrer)
  for (const field of single) if (referrer[field]) visit(referrer[field])
  for (const field of lists) for (const target of referrer[field] ?? []) visit(target)
}
