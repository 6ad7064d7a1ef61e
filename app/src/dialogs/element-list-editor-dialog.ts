/*
 * Lets the user add, remove and reorder what a field of an element refers to. Each button goes
 * through the engine to change the field, then the list is filled again from it. The list is made
 * in `showDialog`, so `updateDataSource` can't be called before that, and a second call of
 * `showDialog` makes the object work on the newer list.
 */
import type { Model } from '../core/model.js'
import { Strings } from '../strings.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import type { List } from '../ui/widgets/list.js'
import type { Dialog } from './dialog.js'
import { makeElementList } from './element-list.js'

/** Edits a field that refers to several elements. Every change is in the project at once. */
export class ElementListEditorDialog {
  #list: List<Model>

  showDialog(elem: Model, field: string): Dialog {
    const title = `${elem.name || elem.getNodeText()}.${field}`
    const dialog = app.dialogs.showModalDialogUsingTemplate(
      renderFragment('element-list-editor-dialog', { title }),
    )
    const element = dialog.getElement()
    this.#list = makeElementList(find(element, '.element-list'))
    this.updateDataSource(elem, field)
    const on = (button: string, action: () => void) =>
      find(element, `.${button}`).addEventListener('click', action)
    on('add', () => this.#add(elem, field))
    on('remove', () => this.#remove(elem, field))
    on('up', () => this.#move(elem, field, -1))
    on('down', () => this.#move(elem, field, 1))
    return dialog
  }

  updateDataSource(elem: Model, field: string): void {
    const items = (elem as any)[field]
    // The list gets a copy, so it doesn't follow the field by itself: each change has to be
    // followed by this call.
    this.#list.items = Array.isArray(items) ? [...items] : []
  }

  async #add(elem: Model, field: string): Promise<void> {
    const { buttonId, returnValue } = await app.elementPickerDialog.showDialog(Strings.SELECT_ELEMENT_TO_ADD)
    if (buttonId !== 'ok' || !returnValue) return
    app.engine.addItem(elem, field, returnValue)
    this.updateDataSource(elem, field)
    this.#list.select(this.#list.items.length - 1)
  }

  #remove(elem: Model, field: string): void {
    const { selected } = this.#list
    // Does nothing without a selection, or when the repository no longer finds the element by its
    // id.
    if (!selected || !app.repository.get(selected._id)) return
    app.engine.removeItem(elem, field, selected)
    this.updateDataSource(elem, field)
  }

  /** Changes places with the neighbour in the list as it is shown, which is the order of the field. */
  #move(elem: Model, field: string, direction: -1 | 1): void {
    const { selected, selectedIndex, items } = this.#list
    const place = selectedIndex + direction
    // There is no neighbour beyond the ends: the first gives place -1 and the last of three gives
    // 3, and neither holds an item.
    if (!selected || !items[place] || !app.repository.get(selected._id)) return
    app.engine.edit(direction < 0 ? 'move up' : 'move down', builder => {
      // `place` needs no correction for the removal: moving A down in A, B, C leaves B, C, and
      // inserting at 1 gives B, A, C.
      builder.fieldRemoveAt(elem, field, selected, selectedIndex)
      builder.fieldInsertAt(elem, field, selected, place)
    })
    this.updateDataSource(elem, field)
    this.#list.select(place)
  }
}
