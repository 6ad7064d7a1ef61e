/*
 * Opens a modal colour picker whose palette and transparent choice both set the colour of one
 * shared picker, which is also where the answer comes from.
 */
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { ColorPicker, makePalette } from '../ui/widgets/color-picker.js'
import type { Dialog } from './dialog.js'
import type { DialogManager } from './dialog-manager.js'

const TRANSPARENT = '#ffffff00'

export function openColorDialog(dialogs: DialogManager, color: string): Dialog<string> {
  const picker = new ColorPicker()
  picker.color = color
  const dialog = dialogs.showModalDialogUsingTemplate<string>(
    renderFragment('color-dialog'),
    true,
    (_element, result) => {
      // Read at closing, whichever button was pressed, so a cancelled dialog carries a colour,
      // too.
      result.returnValue = picker.color
    },
  )
  const pick = (chosen: string) => (picker.color = chosen)
  const element = dialog.getElement()
  find(element, '.color-dialog-picker').append(picker.element)
  find(element, '.color-dialog-palette').prepend(makePalette(pick))
  find(element, '.transparent-choice').addEventListener('click', () => pick(TRANSPARENT))
  return dialog
}
