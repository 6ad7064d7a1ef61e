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
  // Elements of one class often come one after the other.
  let lastClass: Function | undefined
  let lastResult: Result
  return element => {
    const { metamodels } = app
    if (state !== metamodels.state) {
      state = metamodels.state
      known = new Map()
      lastClass = undefined
    }
    const elementClass = element.constructor
    if (elementClass === lastClass) return lastResult
    let result = known.get(elementClass)
    if (!result) {
      result = find(metamodels.attributesOf(element.getClassName()), element)
      known.set(elementClass, result)
    }
    lastClass = elementClass
    lastResult = result
    return result
  }
}

/**
 * A function that goes through the fields of an element, written out field by field for each class. That is several times
 * as fast as a loop that asks for fields by their names, which counts where every element of a file passes.
 */
export function written<Result extends Function>(parameters: string, lines: string[]): Result {
  return new Function(parameters, lines.join('\n')) as Result
}
