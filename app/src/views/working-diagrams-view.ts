/*
 * Keeps a list of rows in step with the diagram manager and the repository. A row carries its
 * diagram's identifier in its data and is found again by it, so the list in the page is the only
 * record of what is open and in which order. The manager's events add, remove, rename and mark
 * rows. A click only asks the manager for another current diagram; the mark moves when
 * `currentDiagramChanged` comes back. Both fields must be set before `htmlReady`, which makes the
 * list that the other methods read.
 */
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { Model } from '../core/model.js'
import type { Repository } from '../core/project/repository.js'
import type { DiagramManager } from '../ui/diagram-manager.js'
import { find, make } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { makeSortable } from '../ui/widgets/sortable.js'
import { guarded } from '../utils/guarded.js'

/** Lists the open diagrams in the order in which the user has put them. */
export class WorkingDiagramsView {
  diagramManager: DiagramManager
  repository: Repository

  #list: HTMLElement

  htmlReady(): void {
    const panel = buildFragment('working-diagrams')
    this.#list = find(panel, '[role="listbox"]')
    find(document, '#working-diagrams').append(panel)
    addScrollerShadow(find(panel, '.view-body'), this.#list, true)
    makeSortable(this.#list)
    // A list item gets no click from the keyboard by itself. Key events bubble, so this one
    // listener also serves rows that are added later.
    this.#list.addEventListener('keydown', ({ key, target }) => {
      if (key === 'Enter' || key === ' ') (target as HTMLElement).click()
    })
    const follow: DiagramManager['on'] = (event, listener) => this.diagramManager.on(event, guarded(listener))
    follow('workingDiagramsClear', () => this.clearWorkingDiagrams())
    follow('workingDiagramAdd', diagram => this.addWorkingDiagram(diagram))
    follow('workingDiagramRemove', diagram => this.removeWorkingDiagram(diagram))
    follow('workingDiagramUpdate', diagram => this.updateWorkingDiagram(diagram))
    follow('currentDiagramChanged', diagram => this.setCurrentDiagram(diagram))
    // The name of an owner stands in the rows too, and a change of it concerns another element
    // than the diagram.
    this.repository.on(
      'updated',
      guarded(elements => this.#updateOwners(elements)),
    )
  }

  addWorkingDiagram(diagram: Diagram | null): void {
    if (!diagram) return
    const close = make('button', 'icon-button close', make('i', 'tessaly-icon icon-tool-close'))
    close.title = 'Close'
    // The Tab key goes from row to row without stopping at each close button.
    close.tabIndex = -1
    const icon = make('i', `tessaly-icon icon-${diagram.getClassName()}`)
    const item = make('li', 'list-row', icon, make('span', 'row-text'), make('span', 'row-detail'), close)
    item.role = 'option'
    item.tabIndex = 0
    item.dataset.id = diagram._id
    const present = () => this.repository.get(diagram._id) // undo may have made a new object of it
    for (const event of ['click', 'contextmenu']) // the menu is about the current diagram
      item.addEventListener(event, () => this.diagramManager.setCurrentDiagram(present()))
    close.addEventListener('click', event => {
      // The click would otherwise go on to the row and make current the diagram that is being
      // closed.
      event.stopPropagation()
      this.diagramManager.closeDiagram(diagram)
    })
    this.#list.append(item)
    // Must follow the append: the row is looked up in the list, and one that isn't there yet would
    // stay without text.
    this.updateWorkingDiagram(diagram)
  }

  removeWorkingDiagram(diagram: Diagram): void {
    this.#itemOf(diagram)?.remove()
  }

  updateWorkingDiagram(diagram: Diagram): void {
    const item = this.#itemOf(diagram)
    if (!item) return
    const owner = diagram._parent as Model | null
    find(item, '.row-text').textContent = diagram.getNodeText()
    find(item, '.row-detail').textContent = owner?.name ? ` — ${owner.name}` : ''
    // Icon and close button hold no text, so a diagram "Main" owned by "Shop" gives "Main — Shop".
    item.ariaLabel = item.title = item.textContent!.trim()
  }

  clearWorkingDiagrams(): void {
    this.#list.replaceChildren()
  }

  /**
   * Null leaves the marks as they are; a diagram without a row takes the mark from all rows.
   */
  setCurrentDiagram(diagram: Diagram | null): void {
    if (!diagram) return
    const current = this.#itemOf(diagram)
    for (const item of this.#items) {
      item.classList.toggle('selected', item === current)
      item.ariaSelected = String(item === current)
    }
    current?.scrollIntoView({ block: 'nearest' })
  }

  /** In the order shown. */
  getIds(): string[] {
    return this.#items.map(item => item.dataset.id!)
  }

  /**
   * Read from the page at each call, so a new order needs no bookkeeping. The copy is an array, as
   * `children` has neither `find` nor `map`.
   */
  get #items(): HTMLElement[] {
    return [...this.#list.children] as HTMLElement[]
  }

  #itemOf({ _id }: Element): HTMLElement | undefined {
    return this.#items.find(item => item.dataset.id === _id)
  }

  /** Each item names the diagram's owner. */
  #updateOwners(elements: Element[]): void {
    const owners = new Set(elements.map(({ _id }) => _id))
    for (const id of this.getIds()) {
      const diagram = this.repository.get(id)
      // A row whose diagram is gone from the repository yields undefined here, which isn't among
      // the identifiers, and is passed over.
      if (owners.has(diagram?._parent?._id)) this.updateWorkingDiagram(diagram)
    }
  }
}
