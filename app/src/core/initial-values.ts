import type { Element } from './element.js'

/**
 * Fills the fields that no constructor has set yet: with the metaclass's default, an empty list or null. Called by
 * the base classes of a notation, it leaves to the others only what differs from that.
 */
export function setInitialValues(element: Element): void {
  const fields = element as any
  for (const { name, kind, default: value } of app.metamodels.attributesOf(element.getClassName())) {
    if (fields[name] === undefined) fields[name] = kind === 'refs' || kind === 'objs' ? [] : (value ?? null)
  }
}
