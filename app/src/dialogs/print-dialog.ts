/*
 * Asks for the print options, starting from those stored in the preferences. The names of the
 * form's controls are the keys of PrintOptions, so one loop fills the radio buttons and one
 * listener takes up the changes. The same options object is edited, stored and at last answered.
 */
import { pageSizes } from '../engine/export/page-sizes.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { fillDropdown } from '../ui/widgets/choices.js'
import type { Dialog } from './dialog.js'

export interface PrintOptions {
  range: 'all' | 'current'
  layout: 'landscape' | 'portrait'
  size: string
  showName: boolean
}

const KEY = 'print.options'
const defaults: PrintOptions = { range: 'all', layout: 'landscape', size: 'A4', showName: true }

const sizes = pageSizes.map(text => ({ value: text.toUpperCase(), text }))

/** Asks how to print. Every change is remembered at once, also when the dialog is then cancelled. */
export function showDialog(): Dialog<PrintOptions> {
  // A copy, because Object.assign below would otherwise write into the defaults.
  const options: PrintOptions = { ...(app.preferences.get(KEY) || defaults) }
  const dialog = app.dialogs.showModalDialogUsingTemplate(
    renderFragment('print-dialog'),
    true,
    (_element, result) => {
      result.returnValue = options
    },
  )
  const element: HTMLElement = dialog.getElement()
  for (const button of element.querySelectorAll<HTMLInputElement>('input[type="radio"]')) {
    button.checked = options[button.name as 'range' | 'layout'] === button.value
  }
  fillDropdown(find(element, '[name="size"]'), sizes, options.size)
  find<HTMLInputElement>(element, '[name="showName"]').checked = options.showName
  element.addEventListener('change', event => {
    // A radio button's change gives { range: 'current' }, say, and a checkbox gives its boolean,
    // since its value wouldn't tell.
    const { name, type: kind, checked, value } = event.target as HTMLInputElement
    Object.assign(options, { [name]: kind === 'checkbox' ? checked : value })
    app.preferences.set(KEY, options)
  })
  return dialog
}
