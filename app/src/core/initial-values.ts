import type { Element } from './element.js'
import { perClass, written } from './per-class.js'

/**
 * Fills the fields that no constructor has set yet: with the metaclass's default, an empty list or null. Called by
 * the base classes of a notation, it leaves to the others only what differs from that.
 */
export function setInitialValues(element: Element): void {
  startOf(element)(element)
}

/** What the core's constructors always set need not be looked at again. */
const startOf = perClass((attributes, first) =>
  written<(element: Element) => void>(
    'element',
    attributes
      .filter(({ name }) => first[name] === undefined)
      .map(({ name, kind, default: value = null }) => {
        const field = `element[${JSON.stringify(name)}]`
        const start = kind === 'refs' || kind === 'objs' ? '[]' : JSON.stringify(value)
        return `if (${field} === undefined) ${field} = ${start}`
      }),
  ),
)
