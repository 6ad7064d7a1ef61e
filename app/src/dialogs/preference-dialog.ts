/*
 * Builds the preferences dialog from the registered schemas, with a list of schemas and a table of
 * controls for the chosen one. renderSchema looks up a renderer by each item's type, and that
 * renderer reads the stored value into its control and writes it back on change. The controls read
 * the store only when they are made, so restoring the defaults shows up only after renderSchema
 * has run again. makeRow joins each control with its label.
 */
import type { PreferenceItem } from '../core/preference-manager.js'
import { find, make } from '../ui/dom.js'
import { cleanFontFace, fontFaces } from '../ui/fonts.js'
import { renderFragment } from '../ui/fragments.js'
import { addChoices, type Choice, fillDropdown } from '../ui/widgets/choices.js'
import { ColorBox } from '../ui/widgets/color-picker.js'
import { List } from '../ui/widgets/list.js'
import type { Dialog } from './dialog.js'

/** Shows every registered preference. Each change is stored at once. */
export function showDialog(preferenceId?: string): Dialog {
  const dialog = app.dialogs.showModalDialogUsingTemplate(renderFragment('preference-dialog'))
  const table = find(dialog.getElement(), '.preference-table')
  const list = new List<string>(find(dialog.getElement(), '.preference-schemas'), {
    label: 'Preferences',
    text: id => app.preferences.getSchemaName(id),
    selected: id => renderSchema(table, id),
  })
  const ids = app.preferences.getSchemaIds()
  // An id that is missing or unknown gives -1, which Math.max turns into 0, the first schema.
  const first = Math.max(0, ids.indexOf(preferenceId ?? ''))
  list.items = ids
  list.select(first)
  if (ids[first]) renderSchema(table, ids[first])
  return dialog
}

function renderSchema(table: HTMLElement, id: string): void {
  const rows = Object.entries(app.preferences.getSchema(id)).flatMap(([key, item]) => {
    // A type without a renderer gives an empty array, which flatMap drops, so the item gets no
    // row.
    const render = renderers[item.type]
    return render ? [render(key, item)] : []
  })
  table.replaceChildren(...rows, renderRestoreDefaultSettings(table, id))
  table.scrollTop = 0
}

type Renderer = (key: string, item: PreferenceItem) => HTMLElement

const renderers: Record<string, Renderer> = {
  section: renderSection,
  string: renderStringItem,
  check: renderCheckItem,
  number: renderNumberItem,
  combo: renderComboItem,
  dropdown: renderDropdownItem,
  color: renderColorItem,
  font: renderFontItem,
}

function renderSection(_key: string, item: PreferenceItem): HTMLElement {
  return make('h2', 'preference-section', item.text)
}

function renderStringItem(key: string, item: PreferenceItem): HTMLElement {
  const field = makeField(key)
  // A text field sends change when the edit is committed, not at each key, so half-typed texts
  // aren't stored.
  field.addEventListener('change', () => app.preferences.set(key, field.value))
  return makeRow(item, field)
}

function renderCheckItem(key: string, item: PreferenceItem): HTMLElement {
  const box = make('input')
  box.type = 'checkbox'
  box.role = 'switch'
  box.checked = app.preferences.get(key) === true
  box.addEventListener('change', () => app.preferences.set(key, box.checked))
  return makeRow(item, box)
}

function renderNumberItem(key: string, item: PreferenceItem): HTMLElement {
  const field = makeField(key)
  field.style.width = item.width ?? '4em'
  field.addEventListener('change', () => storeNumber(field, key, Number.NEGATIVE_INFINITY))
  return makeRow(item, field)
}

/** The numbers that a combo offers are sizes and distances, so they are at least 1. */
function renderComboItem(key: string, item: PreferenceItem): HTMLElement {
  const field = makeField(key)
  field.addEventListener('change', () => {
    // The type of the default decides the type that is stored: with a default of 12 a typed 14 is
    // stored as a number, with a text as default it stays text.
    if (typeof item.default === 'number') storeNumber(field, key, 1)
    else app.preferences.set(key, field.value)
  })
  return makeComboRow(item, field, optionsOf(item))
}

function renderDropdownItem(key: string, item: PreferenceItem): HTMLElement {
  const dropdown = make('select')
  fillDropdown(dropdown, optionsOf(item), app.preferences.get(key))
  dropdown.addEventListener('change', () => {
    const { value } = dropdown
    // A select answers text, so '10' has to become 10 again where the default is a number.
    app.preferences.set(key, typeof item.default === 'number' ? Number.parseInt(value, 10) : value)
  })
  return makeRow(item, dropdown)
}

function renderColorItem(key: string, item: PreferenceItem): HTMLElement {
  const box = new ColorBox(item.text, color => app.preferences.set(key, color))
  box.color = app.preferences.get(key)
  const clear = item['default-button']
  // The label belongs to box.button, while box.element is what goes into the row.
  if (!clear) return makeRow(item, box.button, [box.element])
  const button = make('button', '', clear.text)
  button.addEventListener('click', () => {
    box.color = null
    app.preferences.set(key, null)
  })
  return makeRow(item, box.button, [button, box.element])
}

function renderFontItem(key: string, item: PreferenceItem): HTMLElement {
  const field = makeField(key)
  field.addEventListener('change', () => {
    // The cleaned name goes back into the field, so that it shows what is stored.
    field.value = cleanFontFace(field.value)
    app.preferences.set(key, field.value)
  })
  return makeComboRow(item, field, fontFaces())
}

function renderRestoreDefaultSettings(table: HTMLElement, id: string): HTMLElement {
  const button = make('button', '', 'Restore Default Settings')
  button.addEventListener('click', () => {
    for (const [key, item] of Object.entries(app.preferences.getSchema(id))) {
      // An item without a default keeps what is stored for it.
      if (item.default !== undefined) app.preferences.set(key, item.default)
    }
    // Drawing again replaces this very button too, so it waits until the click has been handled.
    setTimeout(() => renderSchema(table, id))
  })
  return make('div', 'preference-restore', button)
}

const optionsOf = (item: PreferenceItem) => (item.options ?? []) as Choice[]

function makeField(key: string): HTMLInputElement {
  const field = make('input')
  field.type = 'text'
  field.value = app.preferences.get(key) ?? ''
  return field
}

/** The control, and what stands with it, to the left of what it is about. */
function makeRow(
  { text, description }: PreferenceItem,
  control: HTMLElement,
  content: HTMLElement[] = [control],
): HTMLElement {
  const label = make('label', 'preference-text', make('span', 'preference-name', text))
  if (description) label.append(make('span', 'preference-description', description))
  // The label finds its control by this id. The counter never goes back, so rows made later, also
  // in another dialog, can't share an id with earlier ones.
  control.id = `preference-${++count}`
  label.htmlFor = control.id
  return make('div', 'preference', make('div', 'preference-control', ...content), label)
}

let count = 0

function makeComboRow(item: PreferenceItem, field: HTMLInputElement, choices: Choice[]): HTMLElement {
  // The 0 covers an empty list, where Math.max would give -Infinity. A longest text of 10
  // characters makes the field 12.5em wide.
  const longest = Math.max(0, ...choices.map(choice => choice.text.length))
  field.style.width = `${longest + 2.5}em`
  const row = makeRow(item, field)
  addChoices(field, choices)
  return row
}

/** A text that is no whole number, or too small a one, is marked and not stored. */
function storeNumber(field: HTMLInputElement, key: string, least: number): void {
  const number = Number.parseInt(field.value, 10)
  // NaN fails every such comparison, so the negated test refuses it, which number < least
  // wouldn't. With a least of 1, 'abc' and 0 are refused and 12 is stored.
  const isRefused = !(number >= least)
  field.ariaInvalid = String(isRefused)
  if (!isRefused) app.preferences.set(key, number)
}
