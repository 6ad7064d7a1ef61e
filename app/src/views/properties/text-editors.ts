/*
 * Builds the text fields of property rows, for plain, multiline, integer, real and combo
 * attributes. Each goes through editText, which puts the field into the row, passes a committed
 * text through `read` to row.change, and returns the function that the row calls to show its
 * merged value.
 */
import { tellTyped } from '../../platform/typing.js'
import { make, type TextField } from '../../ui/dom.js'
import { addChoices, choicesOf } from '../../ui/widgets/choices.js'
import type { MergedValue } from '../merged-value.js'
import { showTaken, showText } from '../text-field.js'
import type { PropertyEditor, PropertyRow } from './property-row.js'

export const defineTextProperty: PropertyEditor = row => editText(row, make('input'))

export const defineMultilineTextProperty: PropertyEditor = row => {
  const field = make('textarea')
  // The elements and the text are read whenever the function is called, so it follows the row when
  // that is given other elements.
  tellTyped(field, () =>
    row.elements.map(element => ({ element, field: row.attribute.name, text: field.value })),
  )
  return editText(row, field)
}

/** Whatever follows the number doesn't count. */
export const defineIntegerProperty: PropertyEditor = row =>
  // biome-ignore lint/correctness/useParseIntRadix: "0x1F" is a number, too
  editText(row, make('input'), text => numberOrNothing(Number.parseInt(text)))

export const defineRealProperty: PropertyEditor = row =>
  editText(row, make('input'), text => numberOrNothing(Number.parseFloat(text)))

export const defineComboProperty: PropertyEditor = row => {
  const field = make('input')
  const show = editText(row, field)
  addChoices(field, choicesOf(row.attribute.options!))
  return show
}

/** `read` answers nothing for a text that changes nothing. */
function editText(row: PropertyRow, field: TextField, read: (text: string) => unknown = text => text) {
  row.addControl(field)
  field.addEventListener('change', () => {
    // row.change refreshes the row before showTaken runs, so the field ends on the value as it
    // then stands. For "abc" row.change is skipped, and the text shown before comes back.
    const value = read(field.value)
    if (value !== undefined) row.change(value)
    showTaken(field) // "12abc" has become 12, and "abc" nothing
  })
  return ({ value }: MergedValue) => showText(field, value === null ? null : String(value))
}

/**
 * parseInt and parseFloat give NaN for a text without a leading number; undefined makes editText
 * skip the change, while 0 still counts as a value.
 */
const numberOrNothing = (value: number) => (Number.isFinite(value) ? value : undefined)
