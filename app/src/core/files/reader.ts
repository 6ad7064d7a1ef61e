import { Element } from '../element.js'
import { IdGenerator, withoutIdentifiers } from '../id-generator.js'
import { Tally } from './tally.js'

/** The stack has no room for all that may lie one in the other. What is deeper is read, and written, after the rest. */
export const DEEPEST_LEVEL = 200

/** Stands in a field for an element until the whole tree is read and identifiers can be looked up. */
export interface Placeholder {
  $ref: string
}

/**
 * Turns the written form of an element tree into new elements. Elements read themselves: each asks for its
 * members by name, and `current` is the object they stand in. Malformed members are reported and count as missing.
 */
export class Reader {
  readonly data: any
  readonly ctors: Record<string, any>
  /** What was left out, by the names of unknown classes, and of members that are unknown or malformed. */
  readonly skipped = new Tally()
  current: any
  readonly #inOrder: Element[] = []
  readonly #idMap = new Map<string, Element>()
  /** How many of those in order are in the map. */
  #entered = 0
  /** By the class that all of them extend. */
  readonly #families = new Map<Function, Family>()
  /** The element that `current` is read into. */
  #owner: Element | null = null
  #level = 0
  readonly #postponed: [element: Element, form: unknown, owner: Element | null][] = []

  constructor(data: unknown, ctors: Record<string, any>) {
    if (isObject(data)) this.data = data
    else console.error("Reader constructor: 'data' parameter should be JSON object")
    this.ctors = ctors
    this.current = this.data
  }

  /**
   * Every element read by its identifier, each after what it owns, unless that lies very deep. They are entered all at once
   * when somebody asks: one by one, between the work of reading, takes half as long again.
   */
  get idMap(): Map<string, Element> {
    for (; this.#entered < this.#inOrder.length; this.#entered++) {
      const element = this.#inOrder[this.#entered]
      // Looking for a namesake first would take as long as entering the element.
      const { size } = this.#idMap
      this.#idMap.set(element._id, element)
      if (this.#idMap.size === size) this.#renameEarlier(element)
    }
    return this.#idMap
  }

  /** Counts a value that is left out: the elements in it, or itself. */
  skip(name: string, value: unknown): void {
    const elements = countElements(value)
    if (value !== null) this.skipped.add(name, elements || 1, elements)
  }

  read(name: string): string | number | boolean | null | undefined {
    const value = this.#member(name, 'read')
    if (value === undefined || isPrimitive(value)) return value
    this.#reject(
      'Reader.read(): type of data to be read should be one of number, string, boolean, or null.',
      name,
      value,
    )
  }

  /** An element of the same class that was just made may be given, to be filled instead of a new one. */
  readObj(name: string, made?: Element | null): any {
    const value = this.#member(name, 'readObj')
    if (value === undefined) return
    if (isObject(value)) return this.#readElement(value, 'readObj', this.#family(Element), made, `${name} =`)
    this.#reject('Reader.readObj(): type of data to be read should be an Object.', name, value)
  }

  /** `takeMade` may know an element to fill by the identifier of its written form. What is no `base` is left out. */
  readObjArray(
    name: string,
    takeMade?: (identifier: string) => Element | undefined,
    base: Function = Element,
  ): any[] | undefined {
    const value = this.#member(name, 'readObjArray')
    if (value === undefined) return
    if (!Array.isArray(value)) {
      this.#reject('Reader.readObjArray(): type of data to be read should be an array.', name, value)
      return
    }
    const family = this.#family(base)
    const elements: Element[] = value.slice() // which has no room for more, as one that grows would
    let count = 0
    for (const item of value) {
      if (isObject(item)) {
        const element = this.#readElement(item, 'readObjArray', family, takeMade?.((item as any)._id))
        if (element) elements[count++] = element
      } else {
        console.error('Reader.readObjArray(): one of array elements is not Object.', item)
        this.skip(name, item)
      }
    }
    elements.length = count
    return elements
  }

  readRef(name: string): Placeholder | null | undefined {
    const value = this.#member(name, 'readRef')
    if (value === undefined || !value || isPlaceholder(value)) return value
    this.#reject("Reader.readRef(): data is not a reference ('$ref' not found).", name, value)
  }

  readRefArray(name: string): Placeholder[] | undefined {
    const value = this.#member(name, 'readRefArray')
    if (value === undefined) return
    if (!Array.isArray(value)) {
      this.#reject('Reader.readRefArray(): type of data to be read should be an array.', name, value)
      return
    }
    return value.filter(item => {
      if (isPlaceholder(item)) return true
      if (isObject(item))
        console.error("Reader.readRefArray(): data is not a reference ('$ref' not found).", item)
      else console.error('Reader.readRefArray(): one of array elements is not Object.', item)
      this.skip(name, item)
      return false
    })
  }

  readVariant(name: string): string | number | boolean | Placeholder | null | undefined {
    const value = this.#member(name, 'readVariant')
    if (value === undefined || isPrimitive(value) || isPlaceholder(value)) return value
    this.#reject(
      'Reader.readVariant(): type of data to be read should be one of number, string, boolean, null, or reference.',
      name,
      value,
    )
  }

  /** A value object of the named class, filled from the stored text: the present one if it is of that class. */
  readCustom(typeName: string, name: string, present?: any): any {
    const stored = this.#member(name, 'readCustom')
    if (stored === undefined) return
    if (!this.ctors[typeName]) {
      this.#reject(`Reader.readCustom(): type.${typeName} is not registered.`, name, stored)
      return
    }
    const valueClass = this.ctors[typeName]
    const value = present?.constructor === valueClass ? present : new valueClass()
    if (!value.__read) {
      this.#reject(
        `Reader.readCustom(): Object of type.${typeName} should have '__read' function.`,
        name,
        stored,
      )
      return
    }
    try {
      value.__read(stored)
      return value
    } catch (error) {
      this.#reject(`Reader.readCustom(): data is not a ${typeName}.`, name, stored, error)
    }
  }

  #reject(message: string, name: string, value: unknown, ...details: unknown[]): void {
    console.error(message, `${name} =`, value, ...details)
    this.skip(name, value)
  }

  #member(name: string, operation: string): any {
    if (name) return this.current?.[name]
    console.error(`Reader.${operation}(): missing required parameters: name`)
  }

  #readElement(
    form: any,
    operation: string,
    family: Family,
    made?: Element | null,
    ...where: string[]
  ): Element | undefined {
    const name = form._type
    if (!name) {
      console.error(
        `Reader.${operation}(): '_type' field is not found to instantiate an Object.`,
        ...where,
        form,
      )
      this.skip('_type', form)
      return
    }
    const elementClass = family.find(name)
    if (!elementClass) {
      console.error(`Reader.${operation}(): type.${name} is not registered.`)
      this.skip(name, form)
      return
    }
    const element: Element =
      made && made.constructor === elementClass ? made : withoutIdentifiers(elementClass)
    // The parts of a view are asked for while it is read.
    if (this.#level < DEEPEST_LEVEL || element instanceof type.View) this.#fill(element, form, this.#owner)
    else this.#postponed.push([element, form, this.#owner])
    if (this.#level === 0)
      for (let next = this.#postponed.pop(); next; next = this.#postponed.pop()) this.#fill(...next)
    return element
  }

  #fill(element: Element, form: unknown, owner: Element | null): void {
    const outer = this.current
    const outerOwner = this.#owner
    this.current = form
    this.#owner = element
    this.#level++
    element.load(this)
    this.#level--
    this.current = outer
    this.#owner = outerOwner
    // Nearly every element names the one that holds it, which then needs no looking up.
    if (owner && (element._parent as any)?.$ref === owner._id) element._parent = owner
    element._id ||= IdGenerator.generateGuid()
    this.#inOrder.push(element)
  }

  #family(base: Function): Family {
    let family = this.#families.get(base)
    if (!family) this.#families.set(base, (family = new Family(base, this.ctors)))
    return family
  }

  /** Files that were merged by hand may hold an identifier twice. The earlier element goes on under a new one. */
  #renameEarlier({ _id }: Element): void {
    const element = this.#inOrder.findLast((each, index) => index < this.#entered && each._id === _id)!
    element._id = IdGenerator.generateGuid()
    for (const child of element.getChildren() as any[]) child._parent = { $ref: element._id }
    this.#idMap.set(element._id, element)
  }
}

/** A class and those that extend it, by their names in files. Files have many elements of few classes. */
class Family {
  readonly #known = new Map<string, any>()
  readonly #base: Function
  readonly #classes: Record<string, any>

  constructor(base: Function, classes: Record<string, any>) {
    this.#base = base
    this.#classes = classes
  }

  find(name: string): any {
    const known = this.#known.get(name)
    if (known) return known
    const found = Object.hasOwn(this.#classes, name) ? this.#classes[name] : undefined
    if (found !== this.#base && !(found?.prototype instanceof this.#base)) return undefined
    this.#known.set(name, found)
    return found
  }
}

function countElements(form: unknown): number {
  if (!isObject(form)) return 0
  return Object.values(form).reduce((sum, each) => sum + countElements(each), '_type' in form ? 1 : 0)
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null
}

function isPrimitive(value: unknown): boolean {
  return value === null || typeof value !== 'object'
}

function isPlaceholder(value: any): value is Placeholder {
  return typeof value?.$ref === 'string'
}
