import type { Model } from '../core/model.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import type { Dialog } from './dialog.js'
import { makeElementList } from './element-list.js'

/** Lets the user point at one of a few elements. */
export class ElementListPickerDialog {
  selectedElement: Model | null = null

  /** Answers the chosen element, or null for "Do not specify". */
  showDialog(title: string, elems: Model[]): Dialog<Model | null> {
    this.selectedElement = null
    const dialog = app.dialogs.showModalDialogUsingTemplate(
      renderFragment('element-list-picker-dialog', { title }),
      true,
      (_element, result) => {
        result.returnValue = this.selectedElement
      },
    )
    const unspecified = find<HTMLInputElement>(dialog.getElement(), '.do-not-specify')
    const list = makeElementList(find(dialog.getElement(), '.element-list'), elem => {
      this.selectedElement = app.repository.get(elem._id) ?? null
      unspecified.checked = this.selectedElement === null
    })
    list.items = elems
    unspecified.addEventListener('change', () => {
      if (!unspecified.checked) return
      this.selectedElement = null
      list.select(-1)
    })
    return dialog
  }
}
