import type { Model, Tag } from '../core/model.js'

/** What the user says about a tag. */
export interface TagValues {
  name: string
  kind: string
  value: string
  reference: Model | null
  checked: boolean
  number: number
  options: string
  hidden: boolean
}

export const emptyTag = (): TagValues => ({
  name: '',
  kind: 'string',
  value: '',
  reference: null,
  checked: false,
  number: 0,
  options: '',
  hidden: false,
})

export function valuesOf(tag: Tag): TagValues {
  const { name, kind, value, reference, checked, number, options, hidden } = tag
  return { name, kind, value, reference, checked, number, options, hidden }
}

const fieldsOfKind: Record<string, (keyof TagValues)[]> = {
  boolean: ['checked'],
  number: ['number'],
  reference: ['reference'],
  enum: ['value', 'options'],
}

/** Only what belongs to the kind is written, so a tag that changes its kind keeps the rest. */
export function getValidFields(values: TagValues): Partial<TagValues> {
  const fields: (keyof TagValues)[] = ['name', 'kind', ...(fieldsOfKind[values.kind] ?? ['value']), 'hidden']
  return Object.fromEntries(fields.map(field => [field, values[field]]))
}

/** What an attribute of a stereotype asks of the tag that fills it. */
export function valuesForSlot(attribute: Model & { type: unknown }): TagValues {
  const values = { ...emptyTag(), name: attribute.name }
  const wanted = attribute.type
  if (wanted instanceof type.UMLEnumeration) {
    const options = wanted.literals.map((literal: Model) => literal.name).join('\n')
    return { ...values, kind: 'enum', options }
  }
  if (wanted instanceof type.Model) return { ...values, kind: 'reference' }
  const kinds: Record<string, string> = { number: 'number', integer: 'number', boolean: 'boolean' }
  return { ...values, kind: kinds[String(wanted).toLowerCase()] ?? 'string' }
}
