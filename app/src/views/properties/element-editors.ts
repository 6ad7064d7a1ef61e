/*
 * Builds the rows whose values refer to elements: one reference, a list of them, or a reference
 * that may also be plain text. Each editor adds its controls to the row and returns a function
 * that shows the present value. Single references and mixed ones share pickElement, which passes
 * the choice to row.change, while lists are edited in a dialog of their own.
 */
import type { Element } from '../../core/element.js'
import { Model } from '../../core/model.js'
import { Strings } from '../../strings.js'
import { make } from '../../ui/dom.js'
import { suggestElements } from '../../ui/widgets/element-suggestions.js'
import { showElement } from '../../ui/widgets/list.js'
import { NOTHING, showTaken, showText } from '../text-field.js'
import { makeIconButton, makeValueButton } from './buttons.js'
import type { PropertyEditor, PropertyRow } from './property-row.js'

/** A reference to one element. */
export const defineRefProperty: PropertyEditor = row => {
  const value = makeValueButton(() => pickElement(row))
  row.addControl(value)
  // A disabled button takes no clicks and the icon button is left out, so neither way to
  // pickElement remains.
  if (row.attribute.readOnly === true) value.disabled = true
  else row.add(makeIconButton('choose', Strings.SELECT_ELEMENT, () => pickElement(row)))
  return merged => showModel(value, merged.value)
}

/** References to several elements. The dialog changes them by itself. */
export const defineRefListProperty: PropertyEditor = row => {
  const list = make('div', 'property-list')
  const edit = makeIconButton('edit', 'Edit List', async () => {
    await app.elementListEditorDialog.showDialog(row.elements[0] as Model, row.attribute.name)
    // The change does not pass through row.change here, so the row is told to show the list anew.
    row.refresh()
  })
  // makeIconButton takes its buttons out of the Tab order; this one is the row's only control, so
  // it goes back in.
  edit.tabIndex = 0
  row.add(list)
  row.addControl(edit)
  return () => {
    // The items come from the element itself, not from the merged value. With several elements the
    // list counts as empty and NOTHING is shown.
    const items: Model[] = row.elements.length === 1 ? (row.elements[0] as any)[row.attribute.name] : []
    list.replaceChildren(...items.map(item => showModel(make('div', 'property-item'), item)))
    if (items.length === 0) list.append(NOTHING)
  }
}

/** Either an element or a text. */
export const defineVarProperty: PropertyEditor = row => {
  const icon = make('i')
  const field = make('input')
  const wanted = type[row.attribute.type]
  row.add(icon)
  row.addControl(field)
  row.add(makeIconButton('choose', Strings.SELECT_ELEMENT, () => pickElement(row)))
  suggestElements(field, {
    keepsText: true,
    find: text => app.repository.search(text, wanted),
    chosen(element) {
      row.change(element)
      showTaken(field) // its name alone
    },
  })
  field.addEventListener('change', () => {
    if (field.value === field.defaultValue) return
    // A name that is found becomes a reference, and other text is kept as typed. An emptied field
    // finds no element and passes on ''.
    row.change(elementNamed(field.value, row) ?? field.value)
    showTaken(field)
  })
  return ({ value }) => {
    const isModel = value instanceof Model
    icon.className = isModel ? value.getNodeIcon() : ''
    showText(field, value === null ? null : isModel ? value.name : String(value))
  }
}

async function pickElement(row: PropertyRow): Promise<void> {
  // The elements are taken before the dialog opens, so the choice goes to them even if the row has
  // been given others by the time it closes.
  const { elements, attribute } = row
  const { value } = row.merged
  // A text and a mixed value both count as nothing selected, so confirming the dialog with null
  // leaves them as they are.
  const selected = value instanceof Model ? value : null
  const { buttonId, returnValue } = await app.elementPickerDialog.showDialog(
    Strings.SELECT_ELEMENT,
    selected,
    type[attribute.type],
  )
  if (buttonId === 'ok' && returnValue !== selected) row.change(returnValue, elements) // a look takes no text away
}

/** Looks around the edited element first, then everywhere. */
function elementNamed(name: string, { elements: [first], attribute }: PropertyRow): Element | null {
  // Without a parent there is no place to start looking from, so the text stays a text.
  if (!name || !first?._parent) return null
  return app.repository.lookupAndFind(first._parent, name, type[attribute.type])
}

function showModel(place: HTMLElement, element: unknown): HTMLElement {
  const text = element instanceof Model ? element.name || element.getNodeText() : NOTHING
  if (element instanceof Model) showElement(place, element.getNodeIcon(), text)
  else place.replaceChildren(text)
  place.title = text // there may be no room for all of it
  return place
}
