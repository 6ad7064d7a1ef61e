import type { Model } from '../core/model.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { DIALOG_BTN_OK, type Dialog } from './dialog.js'
import { makeElementList } from './element-list.js'

/** Lets the user point at one of a few elements. */
export class ElementListPickerDialog {
  selectedElement: Model | null = null

  /** Answers the chosen element, or null for "Do not specify". It opens with what is chosen already. */
  showDialog(title: string, elems: Model[], selected: Model | null = null): Dialog<Model | null> {
    this.selectedElement = selected
    const dialog = app.dialogs.showModalDialogUsingTemplate(
      renderFragment('element-list-picker-dialog', { title }),
      true,
      (_element, result) => {
        result.returnValue = this.selectedElement
      },
    )
    const unspecified = find<HTMLInputElement>(dialog.getElement(), '.do-not-specify')
    unspecified.checked = !selected
    const list = makeElementList(find(dialog.getElement(), '.element-list'), {
      selected: elem => {
        this.selectedElement = app.repository.get(elem._id) ?? null
        unspecified.checked = this.selectedElement === null
      },
      activated: () => dialog._processButton(DIALOG_BTN_OK),
    })
    list.items = elems
    list.select(elems.findIndex(({ _id }) => _id === selected?._id))
    list.element.focus() // for the arrow keys
    unspecified.addEventListener('change', () => {
      if (!unspecified.checked) return
      this.selectedElement = null
      list.select(-1)
    })
    return dialog
  }
}
