import type { Element } from './element.js'
import { perClass } from './per-class.js'

interface Start {
  field: string
  value: unknown
  isList: boolean
}

/**
 * Fills the fields that no constructor has set yet: with the metaclass's default, an empty list or null. Called by
 * the base classes of a notation, it leaves to the others only what differs from that.
 */
export function setInitialValues(element: Element): void {
  const fields = element as any
  for (const start of startsOf(element)) {
    if (fields[start.field] === undefined) fields[start.field] = start.isList ? [] : start.value
  }
}

/** What the core's constructors always set need not be looked at again. */
const startsOf = perClass((attributes, first): Start[] =>
  attributes
    .filter(({ name }) => first[name] === undefined)
    .map(({ name, kind, default: value }) => ({
      field: name,
      value: value ?? null,
      isList: kind === 'refs' || kind === 'objs',
    })),
)
