import type { Element } from '../core/element.js'
import { Strings } from '../strings.js'
import { find } from '../ui/dom.js'
import { renderFragment } from '../ui/fragments.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { suggestElements } from '../ui/widgets/element-suggestions.js'
import { Tree } from '../ui/widgets/tree.js'
import { format } from '../utils/string-utils.js'
import type { Dialog, DialogResult } from './dialog.js'

type ElementClass = abstract new (...values: any[]) => any

/** Lets the user point at any element of the project. */
export class ElementPickerDialog {
  _selectedElement: Element | null = null
  #tree: Tree
  #unspecified: HTMLInputElement

  /** Answers the chosen element, or null for "Do not specify". A choice of another class is refused. */
  showDialog(title: string, selected?: Element | null, wanted?: ElementClass | null): Dialog<Element | null> {
    const dialog = app.dialogs.showModalDialogUsingTemplate(
      renderFragment('element-picker-dialog', { title }),
      true,
      (_element, result) => this.#answer(result, wanted),
    )
    const element = dialog.getElement()
    this.#unspecified = find(element, '.do-not-specify')
    this.#unspecified.addEventListener('change', () => {
      if (this.#unspecified.checked) this.#choose(null)
    })
    this.#tree = new Tree(find(element, '.element-tree'), {
      label: 'Model',
      children: id => childrenOf(id).map(toTreeItem),
      selected: id => this.#choose(app.repository.get(id)),
    })
    addScrollerShadow(this.#tree.element, null, true)
    const project = app.project.getProject()
    if (project) this.expand(project)
    this.#choose(selected ?? null)
    this.#setupSearch(find(element, 'input[type="search"]'))
    return dialog
  }

  expand(elem: Element, expandAllParents = false): void {
    if (expandAllParents) for (const owner of ownersOf(elem)) this.#tree.expand(owner._id)
    this.#tree.expand(elem._id)
  }

  /** Marks an element in the tree, which opens down to it. */
  select(elem: Element | null, scrollTo = false): void {
    if (elem?._parent) this.expand(elem._parent, true)
    this.#tree.select(elem?._id ?? null)
    if (elem && scrollTo) this.#tree.scrollTo(elem._id)
  }

  /** Remembers a choice, however it was made, and shows it in the tree when it wasn't made there. */
  #choose(elem: Element | null | undefined): void {
    if (elem === undefined) return // it has vanished from the project
    this._selectedElement = elem
    this.#unspecified.checked = elem === null
    if (this.#tree.selected !== (elem?._id ?? null)) this.select(elem, true)
  }

  #setupSearch(field: HTMLInputElement): void {
    suggestElements(field, {
      find: text => app.repository.search(text),
      chosen: elem => {
        this.#choose(app.repository.get(elem._id))
        this.#tree.element.focus() // the next Enter says OK
      },
    })
    field.focus()
  }

  #answer(result: DialogResult, wanted?: ElementClass | null): void {
    const chosen = this._selectedElement
    result.returnValue = chosen
    if (result.buttonId !== 'ok' || !wanted || !chosen || chosen instanceof wanted) return
    result.buttonId = 'cancel'
    const { name } = chosen as { name?: string }
    const message = format(Strings.NOT_AN_INSTANCE, name, wanted.name)
    setTimeout(() => app.dialogs.showAlertDialog(message)) // once the dialog has left the page
  }
}

function childrenOf(id: string | null): Element[] {
  const project = app.project.getProject()
  if (id === null) return project ? [project] : []
  return app.repository.get(id)?.getChildNodes(true) ?? []
}

function toTreeItem(elem: Element) {
  return {
    id: elem._id,
    text: elem.getNodeText(),
    icon: elem.getNodeIcon(),
    hasChildren: elem.getChildNodes().length > 0,
  }
}

/** From the outermost one inwards. */
function ownersOf(elem: Element): Element[] {
  return elem._parent ? [...ownersOf(elem._parent), elem._parent] : []
}
