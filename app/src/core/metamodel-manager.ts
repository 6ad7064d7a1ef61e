/*
 * Metaclass descriptions go into the global `meta` table, which the lookups read by name.
 * `register` enters a file, checks it and reports what is wrong without throwing. The lookups then
 * follow `super` from class to class, and only the merged attribute lists are kept between calls.
 * Those lists and the `state` object are dropped together by `#forget`, on each registration and
 * whenever a watched attribute list changes. A class has to be in `meta` before its attributes or
 * view classes are asked for, since an unknown name throws there.
 */
import { type MetaAttribute, type Metaclass, makeMissingTypes } from './globals.js'

const ATTRIBUTE_KINDS = ['prim', 'enum', 'var', 'ref', 'refs', 'obj', 'objs', 'custom']
const PRIMITIVE_TYPES = ['Integer', 'String', 'Boolean', 'Real', 'Image']

/** Registers metamodel files in `meta` and answers what the metaclasses say, inheritance included. */
export class MetamodelManager {
  #attributes = new Map<string, readonly MetaAttribute[]>()
  readonly #watched = new WeakSet<Metaclass>()
  /** Another object whenever metaclasses or attributes have come: for whoever keeps what follows from them. */
  state = {}

  /** Enters all metaclasses first, so that a file may name its own in any order, and then checks them. */
  register(metamodel: Record<string, Metaclass>): void {
    this.#forget()
    for (const [name, description] of Object.entries(metamodel)) {
      description.name = name
      if (meta[name]) {
        // Taking the name out of the caller's object keeps the second loop from checking it. The
        // metaclass that came first stays in `meta`.
        delete metamodel[name]
        console.error(`[MetaModelManager] MetaType '${name}' is already exists.`)
      } else {
        meta[name] = description
      }
    }
    for (const [name, description] of Object.entries(metamodel)) {
      try {
        // A metaclass that fails its check is only reported. It stays in `meta`, and the remaining
        // ones are still checked.
        this.validateMetaType(name, description)
      } catch (error) {
        console.error((error as Error).message)
      }
    }
    makeMissingTypes()
  }

  validateMetaType(name: string, metaclass: Metaclass): void {
    if (typeof metaclass !== 'object' || metaclass === null) fail(`"${name}" should be an object`)
    if (!metaclass.name) fail(`"${metaclass.name}" requires field "name"`)
    if (metaclass.kind === 'enum') validateLiterals(metaclass)
    else if (metaclass.kind === 'class') this.#validateClass(metaclass)
    else fail(`"${metaclass.name}.kind" should be "enum" or "class"`)
  }

  #validateClass({ name, super: base, attributes }: Metaclass): void {
    // This has to come before `attributesOf`, which would throw on an unknown base with a message
    // that doesn't name this class.
    if (base && !meta[base]) fail(`"${base}" is not found specified in "${name}.super"`)
    if (!attributes) return
    if (!Array.isArray(attributes)) fail(`"${name}.attributes" should be "Array" type`)
    for (const attribute of attributes) {
      validateAttribute(name, attribute)
      // The list includes inherited attributes, so redeclaring one counts as a duplicate too. If a
      // base has `x` and this class adds `x`, two namesakes are found and the check fails.
      const namesakes = this.attributesOf(name).filter(each => each.name === attribute.name)
      if (namesakes.length !== 1) fail(`"${name}" has duplicated attribute "${attribute.name}"`)
    }
  }

  /** The inherited attributes from the root down, then the class's own. */
  getMetaAttributes(name: string): MetaAttribute[] {
    // A copy, so that callers may change it without spoiling the kept list.
    return [...this.attributesOf(name)]
  }

  /** The shared list behind `getMetaAttributes`, for loops that only read it. */
  attributesOf(name: string): readonly MetaAttribute[] {
    let attributes = this.#attributes.get(name)
    if (!attributes) {
      const metaclass = metaclassOf(name)
      const { super: base, attributes: own = [] } = metaclass
      // The recursion keeps and watches the base's list as well, so a later change to any ancestor
      // also drops the lists built upon it.
      attributes = base ? [...this.attributesOf(base), ...own] : [...own]
      this.#attributes.set(name, attributes)
      this.#watch(metaclass)
    }
    return attributes
  }

  #forget(): void {
    this.#attributes.clear()
    this.state = {}
  }

  /** Extensions may give any metaclass further attributes at any time. */
  #watch(metaclass: Metaclass): void {
    // Lists are dropped and rebuilt many times, but a metaclass is wrapped once. Otherwise each
    // rebuild would put another proxy around the last.
    if (this.#watched.has(metaclass)) return
    this.#watched.add(metaclass)
    // A `push` sets an index and then the length, so it comes through here twice. Forgetting more
    // than once does no harm.
    const change: ProxyHandler<MetaAttribute[]>['set'] = (list, place, value) => {
      this.#forget()
      return Reflect.set(list, place, value)
    }
    const watched = (list?: MetaAttribute[]) => list && new Proxy(list, { set: change })
    let attributes = watched(metaclass.attributes)
    // The accessor catches the assignment of a whole new list, which the proxy around the old one
    // can't see. The new list is wrapped in turn.
    Object.defineProperty(metaclass, 'attributes', {
      get: () => attributes,
      set: (list?: MetaAttribute[]) => {
        attributes = watched(list)
        this.#forget()
      },
      enumerable: true,
      configurable: true,
    })
  }

  /** The view classes that a diagram accepts, the inherited ones first. */
  getAvailableViewTypes(name: string): string[] {
    const { super: base, views = [] } = metaclassOf(name)
    return base ? [...this.getAvailableViewTypes(base), ...views] : [...views]
  }

  /**
   * Compares the metaclass objects up the `super` chain, so a class is a kind of itself. An
   * unregistered child or parent gives false.
   */
  isKindOf(child: string, parent: string): boolean {
    let metaclass: Metaclass | undefined = meta[child]
    while (metaclass && metaclass !== meta[parent])
      metaclass = metaclass.super ? meta[metaclass.super] : undefined
    return metaclass !== undefined
  }

  getViewTypeOf(name: string): string | null {
    // Unlike the lookups above, this doesn't ask the base and answers null for an unknown name.
    return meta[name]?.view ?? null
  }
}

function metaclassOf(name: string): Metaclass {
  return meta[name] ?? fail(`"${name}" is not registered`)
}

function validateLiterals({ name, literals }: Metaclass): void {
  if (!Array.isArray(literals) || literals.length === 0) {
    fail(`"${name}" should have at least one or more literals`)
  }
  const seen = new Set<string>()
  for (const literal of literals) {
    if (seen.has(literal)) fail(`"${name}" has duplicated literal "${literal}"`)
    seen.add(literal)
  }
}

function validateAttribute(owner: string, { name, kind, type }: MetaAttribute): void {
  if (!name) fail(`"${owner}" has unnamed attribute`)
  if (!ATTRIBUTE_KINDS.includes(kind)) {
    fail(`"${owner}.${name}.kind" should be "prim", "enum", "var", "ref", "refs", "obj", "objs", or "custom"`)
  }
  if (kind === 'prim') {
    if (!PRIMITIVE_TYPES.includes(type)) {
      fail(`"${owner}.${name}.type" should be "Integer", "String", "Boolean", "Real", or "Image"`)
    }
  } else if (kind !== 'custom' && !meta[type]) {
    fail(`"${type}" is not found specified in "${owner}.${name}.type"`)
  }
}

function fail(problem: string): never {
  throw new Error(`[MetaModelManager] ${problem}`)
}
