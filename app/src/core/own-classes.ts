import './globals.js'

/** The classes that the program brings itself. Until somebody says which these are, all classes count. */
let own: Set<unknown> | null = null

/** Whatever is registered from now on belongs to extensions of the user. */
export function completeOwnClasses(): void {
  own ??= new Set(Object.values(type))
}

export function isOwn(element: object): boolean {
  return !own || own.has(element.constructor)
}

/** Whether an extension of the user has brought any class. */
export function hasStrangeClasses(): boolean {
  return !!own && Object.values(type).some(each => !own!.has(each))
}
