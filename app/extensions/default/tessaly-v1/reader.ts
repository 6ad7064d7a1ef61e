import type { Form, OldElement } from './old-file.js'

/** By the types of the older format. */
export const objectReaders = new Map<string, (element: OldElement) => Form>()
/** By the types of the older format, and then by their literals. */
export const enumerations = new Map<string, Map<string, string | number>>()
/** The steps that follow in this order when all is read. Each changes the forms of a class and those derived from it. */
export const postprocessors: [type: string, change: (form: Form) => void][] = []

const idMap = new Map<string, Form>()

/** Every form read from the file by its identifier, each after those that it holds. */
export const getIdMap = () => idMap
export const get = (identifier: string) => idMap.get(identifier)
export const clear = () => idMap.clear()

export function postprocess(): void {
  const groups = new Map<string, Form[]>()
  const add = (form: Form) => {
    const group = groups.get(form._type)
    if (group) group.push(form)
    else groups.set(form._type, [form])
  }
  for (const form of idMap.values()) add(form)
  for (const [wanted, change] of postprocessors) {
    for (const [type, forms] of [...groups]) {
      if (type !== wanted && !app.metamodels.isKindOf(type, wanted)) continue
      for (const form of forms) {
        if (form._type !== type) continue // another step has changed it
        change(form)
        if (form._type !== type) add(form)
      }
    }
  }
}

export const refTo = (identifier: string) => ({ $ref: identifier })

/** An empty text is a text. Any other value that is empty or can't be read counts as absent. */
const conversions = new Map<string, (text: string) => string | number | boolean | undefined>([
  ['string', text => text],
  ['integer', text => finite(Number.parseInt(text, 10))],
  ['real', text => finite(Number.parseFloat(text))],
  ['boolean', text => (text ? text.toLowerCase() === 'true' : undefined)],
  ['Points', text => text.replaceAll(',', ':') || undefined],
])

const finite = (value: number) => (Number.isFinite(value) ? value : undefined)

export function readAttr(element: OldElement, name: string, usual?: unknown): any {
  for (const { type, text } of element.ATTR?.get(name) ?? []) {
    const value = conversions.get(type)?.(text)
    if (value !== undefined) return value
  }
  return usual
}

export function readEnum(element: OldElement, name: string, usual?: unknown): any {
  for (const { type, text } of element.ATTR?.get(name) ?? []) {
    const value = enumerations.get(type)?.get(text)
    if (value !== undefined) return value
  }
  return usual
}

export function readRef(element: OldElement, name: string, usual?: unknown): any {
  const text = element.REF?.get(name)?.[0].text
  return text ? refTo(text) : usual
}

/** Completes what an object has become. One of an unknown type is left out, with all that it holds. */
export function readObj(element: OldElement, name: string): Form | undefined {
  for (const { type, guid, form } of element.OBJ?.get(name) ?? []) {
    if (!form) continue
    form._type ??= type
    form._id = guid
    form._parent = refTo(element.guid)
    idMap.set(guid, form)
    return form
  }
}

export const readObjArray = (element: OldElement, name: string) => readItems(element, 'OBJ', name, readObj)
export const readRefArray = (element: OldElement, name: string) => readItems(element, 'REF', name, readRef)

/** The count may be of any size: only items that are there are looked for. */
function readItems<Item>(
  element: OldElement,
  kind: 'OBJ' | 'REF',
  name: string,
  read: (element: OldElement, name: string) => Item | undefined,
): Item[] {
  const count = readAttr(element, `#${name}`, 0)
  if (!(count > 0)) return []
  const indexOf = (item: string) => Number(item.slice(name.length + 1, -1))
  return [...(element[kind]?.keys() ?? [])]
    .filter(item => item.startsWith(`${name}[`) && indexOf(item) < count)
    .sort((a, b) => indexOf(a) - indexOf(b))
    .flatMap(item => read(element, item) ?? [])
}

/** "#" and six digits; the file has blue first, and names for some colours. */
export function readColor(element: OldElement, name: string, usual?: unknown): any {
  for (const { text } of element.ATTR?.get(name) ?? []) {
    const [, blue, green, red] = (colors.get(text) ?? text).match(/^\$..(\w\w)(\w\w)(\w\w)$/) ?? []
    if (red) return `#${red}${green}${blue}`
  }
  return usual
}

const colors = new Map(
  Object.entries({
    clNone: '$1FFFFFFF',
    clAqua: '$00FFFF00',
    clBlack: '$00000000',
    clBlue: '$00FF0000',
    clCream: '$00F0FBFF',
    clDkGray: '$00808080',
    clFuchsia: '$00FF00FF',
    clGray: '$00808080',
    clGreen: '$00008000',
    clLime: '$0000FF00',
    clLtGray: '$00C0C0C0',
    clMaroon: '$00000080',
    clMedGray: '$00A4A0A0',
    clMoneyGreen: '$00C0DCC0',
    clNavy: '$00800000',
    clOlive: '$00008080',
    clPurple: '$00800080',
    clRed: '$000000FF',
    clSilver: '$00C0C0C0',
    clSkyBlue: '$00F0CAA6',
    clTeal: '$00808000',
    clWhite: '$00FFFFFF',
    clYellow: '$0000FFFF',
  }),
)
