import type { Element } from './element.js'
import type { MetaAttribute } from './globals.js'

interface Start {
  field: string
  value: unknown
  isList: boolean
}

const startsByAttributes = new WeakMap<readonly MetaAttribute[], Start[]>()

/**
 * Fills the fields that no constructor has set yet: with the metaclass's default, an empty list or null. Called by
 * the base classes of a notation, it leaves to the others only what differs from that.
 */
export function setInitialValues(element: Element): void {
  const fields = element as any
  const attributes = app.metamodels.attributesOf(element.getClassName())
  let starts = startsByAttributes.get(attributes)
  if (!starts) startsByAttributes.set(attributes, (starts = findStarts(fields, attributes)))
  for (const start of starts) {
    if (fields[start.field] === undefined) fields[start.field] = start.isList ? [] : start.value
  }
}

/** Projects hold many elements: what the core's constructors always set need not be looked at again. */
function findStarts(fields: any, attributes: readonly MetaAttribute[]): Start[] {
  return attributes
    .filter(({ name }) => fields[name] === undefined)
    .map(({ name, kind, default: value }) => ({
      field: name,
      value: value ?? null,
      isList: kind === 'refs' || kind === 'objs',
    }))
}
