import { IdGenerator } from 'tessaly/core/id-generator.js'
import type { Form, OldElement } from './old-file.js'
import {
  objectReaders,
  readAttr,
  readEnum,
  readObj,
  readObjArray,
  readRef,
  readRefArray,
  refTo,
} from './reader.js'

/** Finds a field's value; undefined leaves it as the base has found it. */
type Field = (element: OldElement, form: Form) => unknown

/**
 * How objects of an older type are read: as those of its base, and then the fields of its own, each a value or the way
 * to find it. "_type" is the class that they become where that has another name. A list goes on where the base's ends.
 *
 * What the file leaves out stays out, for the metamodel's defaults are mostly the older ones; where not, the field
 * names its own.
 */
export type Rows = Record<string, string | [base: string, fields: { [field: string]: unknown }]>

export function register(rows: Rows): void {
  for (const [name, row] of Object.entries(rows)) {
    const [base, fields] = typeof row === 'string' ? [row, {}] : row
    const entries = Object.entries(fields)
    objectReaders.set(name, element => {
      const form = objectReaders.get(base)?.(element) ?? ({} as Form)
      for (const [field, value] of entries) {
        const found = typeof value === 'function' ? (value as Field)(element, form) : value
        if (Array.isArray(found) && form[field]) form[field] = form[field].concat(found)
        else if (Array.isArray(found) ? found.length > 0 : found !== undefined) form[field] = found
      }
      return form
    })
  }
}

export const attr =
  (name: string, usual?: unknown): Field =>
  element =>
    readAttr(element, name, usual)

export const literal =
  (name: string, usual?: unknown): Field =>
  element =>
    readEnum(element, name, usual)

/** Whether an attribute has this literal, by the number that stands for it. */
export const isLiteral =
  (name: string, value: number, usual?: boolean): Field =>
  element => {
    const found = readEnum(element, name)
    return found === undefined ? usual : found === value
  }

export const ref =
  (name: string): Field =>
  element =>
    readRef(element, name)

export const refs =
  (name: string): Field =>
  element =>
    readRefArray(element, name)

export const objects =
  (...lists: string[]): Field =>
  element =>
    lists.flatMap(list => readObjArray(element, list))

/** Something that the file doesn't have. */
export const make = (type: string, owner: string, fields: object): Form => ({
  _type: type,
  _id: IdGenerator.generateGuid(),
  _parent: refTo(owner),
  ...fields,
})

/** Keeps attributes that have no field any more as hidden tags: "IsDynamic" as "_isDynamic". */
export const tag =
  (...names: string[]): Field =>
  element =>
    names.flatMap(name =>
      hiddenTag(element, `_${name[0].toLowerCase()}${name.slice(1)}`, readAttr(element, name)),
    )

export const hiddenTag = ({ guid }: OldElement, name: string, value: unknown): Form[] =>
  value === undefined ? [] : [make('Tag', guid, { name, value, hidden: true })]

/** A sub-view. Without it in the file the view keeps the one that it makes itself. */
export const part =
  (name: string): Field =>
  (element, form) => {
    const view = readObj(element, name)
    return view && attach(form, view)
  }

export function attach(form: Form, view: Form): { $ref: string } {
  form.subViews ??= []
  form.subViews.push(view)
  return refTo(view._id)
}

/** The sub-view that a field refers to. */
export const partOf = (form: Form, field: string): Form | undefined =>
  form[field] && form.subViews?.find((each: Form) => each._id === form[field].$ref)

/** The two ends of a line; it has none if the list holds another number of them. */
export const ends =
  (list: string): Field =>
  (element, form) => {
    const [end1, end2, ...more] = readObjArray(element, list)
    if (form.end1 || !end2 || more.length > 0) return
    // Ends of older files are navigable unless they say otherwise, yet a line has no arrows when both are.
    if (end1.navigable === 'navigable' && end2.navigable === 'navigable') {
      end1.navigable = 'unspecified'
      end2.navigable = 'unspecified'
    }
    form.end2 = end2
    return end1
  }
