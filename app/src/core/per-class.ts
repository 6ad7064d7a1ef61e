import type { Element } from './element.js'
import type { MetaAttribute } from './globals.js'

/**
 * For what follows from the attributes of an element's class: found once for each class, and anew when metamodels
 * change. Projects hold many elements.
 */
export function perClass<Result extends object>(
  find: (attributes: readonly MetaAttribute[], element: any) => Result,
): (element: Element) => Result {
  let known = new Map<Function, Result>()
  let state: object
  return element => {
    const { metamodels } = app
    if (state !== metamodels.state) {
      state = metamodels.state
      known = new Map()
    }
    let result = known.get(element.constructor)
    if (!result) {
      result = find(metamodels.attributesOf(element.getClassName()), element)
      known.set(element.constructor, result)
    }
    return result
  }
}
