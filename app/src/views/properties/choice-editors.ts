/*
 * Each editor builds its control once, hands the user's choice to row.change and returns a
 * function that shows a merged value in the control.
 */
import { make } from '../../ui/dom.js'
import { choicesOf, fillDropdown } from '../../ui/widgets/choices.js'
import type { PropertyEditor } from './property-row.js'

export const defineCheckProperty: PropertyEditor = row => {
  const box = make('input')
  box.type = 'checkbox'
  row.addControl(box)
  box.addEventListener('change', () => row.change(box.checked))
  return ({ value, isMixed }) => {
    box.checked = value === true
    box.indeterminate = isMixed
  }
}

export const defineEnumProperty: PropertyEditor = row => {
  const list = make('select')
  const literals = meta[row.attribute.type]?.literals ?? []
  row.addControl(list)
  fillDropdown(list, choicesOf(literals))
  list.addEventListener('change', () => row.change(list.value))
  return ({ value }) => {
    // A null or unknown value gives -1, which leaves no literal selected.
    list.selectedIndex = literals.indexOf(value)
  }
}
