import type { Element } from './element.js'
import type { MetaAttribute } from './globals.js'

/**
 * For what follows from the attributes of an element's class: found once for each class, and anew when metamodels
 * change. Projects hold many elements.
 */
export function perClass<Result extends object>(
  find: (attributes: readonly MetaAttribute[], element: any) => Result,
): (element: Element) => Result {
  const known = new WeakMap<readonly MetaAttribute[], Result>()
  return element => {
    const attributes = app.metamodels.attributesOf(element.getClassName())
    let result = known.get(attributes)
    if (!result) known.set(attributes, (result = find(attributes, element)))
    return result
  }
}
