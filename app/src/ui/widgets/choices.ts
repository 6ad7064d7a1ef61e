import { controlsIn } from '../controls.js'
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
  dropdown.onkeydown = takeByTab
}

/** Tab takes what the arrow keys have reached in the open list, and goes on to the next control. */
function takeByTab({ key, target: option, currentTarget, shiftKey }: KeyboardEvent): void {
  if (key !== 'Tab' || !(option instanceof HTMLOptionElement)) return
  const dropdown = currentTarget as HTMLSelectElement
  if (!option.selected) {
    option.selected = true
    dropdown.dispatchEvent(new Event('change', { bubbles: true }))
  }
  const goOn = () => {
    const controls = controlsIn(dropdown.closest('dialog') ?? document)
    const next = controls[controls.indexOf(dropdown) + (shiftKey ? -1 : 1)]
    next?.focus()
    if (next instanceof HTMLInputElement) next.select()
  }
  dropdown.addEventListener('focus', goOn, { once: true }) // the key itself only closes the list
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
  const options = { label, text: (choice: Choice) => choice.text, keepsText: true }
  const list = new Suggestions<Choice>(field, options, choice => {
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
