import { make } from '../dom.js'
import { Suggestions } from './suggestions.js'

export interface Choice {
  value: string | number
  text: string
}

/** Choices whose values are their texts. */
export const choicesOf = (texts: readonly string[]): Choice[] => texts.map(text => ({ value: text, text }))

/** Fills a drop-down list and chooses the entry of a value; none when no entry has it. */
export function fillDropdown(
  dropdown: HTMLSelectElement,
  choices: readonly Choice[],
  value?: string | number | null,
): void {
  const options = choices.map(({ value, text }) => {
    const option = make('option', '', text)
    option.value = String(value)
    return option
  })
  dropdown.replaceChildren(make('button', '', document.createElement('selectedcontent')), ...options)
  dropdown.selectedIndex = choices.findIndex(choice => String(choice.value) === String(value))
}

/**
 * Joins a drop-down list of choices to a text field that also takes other texts. A choice puts its value into the
 * field, which then reports a "change" as if it had been typed.
 */
export function addChoices(field: HTMLInputElement, choices: readonly Choice[]): void {
  const button = make('button', 'combo-button')
  button.tabIndex = -1
  button.ariaLabel = 'Show choices'
  const box = make('span', 'combo')
  field.replaceWith(box)
  box.append(field, button)
  const label = field.ariaLabel ?? field.labels?.[0]?.textContent ?? 'Choices'
  const list = new Suggestions<Choice>(field, { label, text: choice => choice.text }, choice => {
    field.value = String(choice.value)
    field.dispatchEvent(new Event('input', { bubbles: true }))
    field.dispatchEvent(new Event('change', { bubbles: true }))
  })
  const open = () => {
    const current = choices.findIndex(choice => String(choice.value) === field.value)
    list.show(choices, current)
  }
  button.addEventListener('mousedown', event => {
    event.preventDefault()
    field.focus()
    if (list.isOpen) list.close()
    else open()
  })
  field.addEventListener('keydown', event => {
    if (list.isOpen || !/^Arrow(Down|Up)$/.test(event.key)) return
    event.preventDefault()
    open()
  })
  field.addEventListener('input', () => list.close())
}
