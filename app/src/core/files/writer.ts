import { Element } from '../element.js'
import { DEEPEST_LEVEL } from './reader.js'
import { textOf } from './value-texts.js'

/** The written form of an element: "_type" first, then its attributes in metamodel order. */
export interface ElementForm {
  _type: string
  [member: string]: any
}

/**
 * Turns an element tree into its written form. Elements write themselves, one member after the other, into
 * `current`. Values that have no written form are reported and left out.
 */
export class Writer {
  current = {} as ElementForm
  readonly #exists: (element: Element) => boolean
  #level = 0
  readonly #postponed: [element: Element, form: ElementForm][] = []

  /**
   * A free value may still show an element that was deleted. Where that element can never come back, as in a file,
   * `exists` tells so, and its name is written instead of a reference to nothing.
   */
  constructor(exists: (element: Element) => boolean = () => true) {
    this.#exists = exists
  }

  write(name: string, value: unknown): void {
    if (!hasName(name, 'write')) return
    if (isPrimitive(value)) this.current[name] = value
    else
      report(
        "Writer.write(): type of 'value' parameter should be one of string, number or boolean.",
        name,
        value,
      )
  }

  writeObj(name: string, value: unknown): void {
    if (!hasName(name, 'writeObj')) return
    this.current[name] = value instanceof Element ? this.#formOf(value) : null
  }

  writeObjArray(name: string, value: unknown): void {
    if (!hasName(name, 'writeObjArray')) return
    const elements = elementsOf(name, value, 'writeObjArray')
    if (elements) this.current[name] = elements.map(each => this.#formOf(each))
  }

  writeRef(name: string, value: unknown): void {
    if (!hasName(name, 'writeRef')) return
    if (value instanceof Element) this.current[name] = { $ref: value._id }
    else if (!value) this.current[name] = null
    else report("Writer.writeRef(): 'value' parameter is not instanceof Element.", name, value)
  }

  writeRefArray(name: string, value: unknown): void {
    if (!hasName(name, 'writeRefArray')) return
    const elements = elementsOf(name, value, 'writeRefArray')
    if (elements) this.current[name] = elements.map(each => ({ $ref: each._id }))
  }

  writeVariant(name: string, value: unknown): void {
    if (!hasName(name, 'writeVariant')) return
    if (value instanceof Element) {
      this.current[name] = this.#exists(value) ? { $ref: value._id } : ((value as any).name ?? '')
    } else if (isPrimitive(value)) {
      this.current[name] = value
    } else {
      report('Writer.writeVariant(): invalid type of parameter: value.', name, value)
    }
  }

  writeCustom(name: string, value: any): void {
    if (!hasName(name, 'writeCustom')) return
    if (!value) console.error('Writer.writeCustom(): missing required parameters: value')
    else if (value.__write) {
      const text = textOf(value)
      if (text !== undefined) this.current[name] = text
    } else report("Writer.writeCustom(): the 'value' parameter should have '__write' function", name, value)
  }

  #formOf(element: Element): ElementForm {
    const form = {} as ElementForm
    if (this.#level < DEEPEST_LEVEL) this.#fill(element, form)
    else this.#postponed.push([element, form])
    if (this.#level === 0)
      for (let next = this.#postponed.pop(); next; next = this.#postponed.pop()) this.#fill(...next)
    return form
  }

  #fill(element: Element, form: ElementForm): void {
    const outer = this.current
    this.current = form
    this.#level++
    try {
      element.save(this)
    } catch (error) {
      console.error(`A ${element.getClassName()} can't be written as a whole.`, element, error)
    }
    this.#level--
    this.current = outer
  }
}

function hasName(name: string, operation: string): boolean {
  if (!name) console.error(`Writer.${operation}(): missing required parameters: name`)
  return !!name
}

/** Texts of files know no numbers beyond all others, nor what is none. */
function isPrimitive(value: unknown): boolean {
  return value === null || typeof value === 'string' || typeof value === 'boolean' || Number.isFinite(value)
}

function elementsOf(name: string, value: unknown, operation: string): Element[] | undefined {
  if (!Array.isArray(value)) {
    report(`Writer.${operation}(): type of 'value' parameter should be an array.`, name, value)
    return
  }
  return value.filter(each => {
    if (!(each instanceof Element)) {
      console.error(`Writer.${operation}(): one of 'value' array is not instanceof Element.`, each)
    }
    return each instanceof Element
  })
}

function report(message: string, name: string, value: unknown): void {
  console.error(message, `${name} =`, value)
}
