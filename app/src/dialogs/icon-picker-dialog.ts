import { files, join } from '../platform/files.js'
import { find, make } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import type { Dialog } from './dialog.js'

/** Lets the user choose a picture from one of the program's asset folders. */
export class IconPickerDialog {
  /** The name of the chosen file; a later search that hides it doesn't change it. */
  selected: string | null = null
  #list: HTMLElement

  showDialog(baseDir: string): Dialog<string | null> {
    this.selected = null
    const dialog = app.dialogs.showModalDialogUsingTemplate(
      renderFragment('icon-picker-dialog'),
      true,
      (_element, result) => {
        result.returnValue = this.selected
      },
    )
    const element = dialog.getElement()
    this.#list = find(element, '.icon-list')
    addScrollerShadow(this.#list, null, true)
    const folder = join(app.getAppPath(), 'resources/assets', baseDir)
    const names = files.list(folder)
    this.updateDataSource(folder, names)
    const search = find<HTMLInputElement>(element, 'input[type="search"]')
    search.addEventListener('input', () => this.updateDataSource(folder, names, search.value))
    search.focus()
    return dialog
  }

  /** Lists the files whose names contain a text, as they are or as they are shown. */
  updateDataSource(basePath: string, names: string[], filter = ''): void {
    const wanted = filter.trim().toLowerCase()
    const shown = names.filter(name => [name, textOf(name)].some(text => text.toLowerCase().includes(wanted)))
    this.#list.replaceChildren(...shown.map(name => this.#makeEntry(basePath, name)))
    this.#list.dispatchEvent(new Event('contentChanged'))
  }

  #makeEntry(basePath: string, name: string): HTMLElement {
    const button = make('input')
    button.type = 'radio'
    button.name = 'icon'
    button.checked = name === this.selected
    button.addEventListener('change', () => (this.selected = name))
    const picture = make('img')
    picture.loading = 'lazy'
    picture.alt = ''
    picture.src = files.address(join(basePath, name))
    return make('label', 'icon-entry', button, picture, make('span', '', textOf(name)))
  }
}

const textOf = (name: string) => name.replaceAll('.svg', '').replace(/[-_]/g, ' ')
