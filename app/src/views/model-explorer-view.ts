import { type Element, sortByOrdering } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import type { Model } from '../core/model.js'
import type { PreferenceManager } from '../core/preference-manager.js'
import type { Repository } from '../core/project/repository.js'
import type { DiagramManager } from '../ui/diagram-manager.js'
import { find } from '../ui/dom.js'
import { buildFragment } from '../ui/fragments.js'
import { addScrollerShadow } from '../ui/view-utils.js'
import { suggestElements } from '../ui/widgets/element-suggestions.js'
import { Tree, type TreeItem } from '../ui/widgets/tree.js'

const SORT_BY = 'explorer.sortBy'
const SHOW_STEREOTYPE = 'explorer.showStereotype'
/** The most elements that the quick search lists. */
const MOST_FOUND = 100

/**
 * The tree of the project's elements. Announces `selected`, `doubleClicked` (element), `dragOver`, `drop`,
 * `dragOverDiagram` and `dropOnDiagram` (a record of what is dragged where; a listener sets its `accept`).
 */
export class ModelExplorerView extends EventEmitter {
  repository: Repository
  preferenceManager: PreferenceManager
  diagramManager: DiagramManager

  /** 'added' or 'name' */
  #sortBy: string
  #showStereotype: boolean
  #tree: Tree

  htmlReady(): void {
    this.#sortBy = this.preferenceManager.get(SORT_BY, 'added')
    this.#showStereotype = this.preferenceManager.get(SHOW_STEREOTYPE, true)
    const panel = buildFragment('model-explorer')
    find(document, '#model-explorer').append(panel)
    this.#tree = new Tree(find(panel, '.view-content'), {
      label: 'Model Explorer',
      children: id => this.#childrenOf(id).map(child => this.#itemFor(child)),
      selected: id => this.emit('selected', this.repository.get(id)),
      activated: id => this.emit('doubleClicked', this.repository.get(id)),
      accepts: (source, target) => {
        const drag = { ...this.#dragOf(source, target), accept: false }
        this.emit('dragOver', drag)
        return drag.accept === true
      },
      dropped: (source, target) => this.emit('drop', this.#dragOf(source, target)),
    })
    this.#tree.element.addEventListener('keydown', ({ key }) => key === 'F2' && this.emit('renaming'))
    addScrollerShadow(find(panel, '.view-body'), this.#tree.element, true)
    find(panel, '.settings').addEventListener('click', () => app.contextMenu.popup('model-explorer-settings'))
    this.#registerCommands()
    this.#setupQuickSearch(find(panel, 'input'))
    this.#setupDropOnDiagram()
  }

  appReady(): void {
    this.#updateMenu()
  }

  /** Starts again from the open project, which is closed. */
  rebuild(): void {
    this.#tree.reload()
  }

  /** Shows a new or moved element at its sorted place. */
  add(elem: Element, expandAllParents?: boolean): void {
    this.addAll([elem], expandAllParents)
  }

  /** The same for many, which sorts each owner's children only once. */
  addAll(elems: readonly Element[], expandAllParents?: boolean): void {
    for (const owner of new Set(elems.map(each => each._parent))) {
      if (expandAllParents === true) this.expand(owner, true)
      const missing = new Set(elems.filter(each => each._parent === owner && !this.#tree.has(each._id)))
      if (missing.size === 0 || (owner && !this.#tree.has(owner._id))) continue
      const siblings = owner ? this.#sort([...new Set([...owner.getChildNodes(), ...missing])]) : [...missing]
      let next: string | null = null
      for (const each of siblings.reverse()) {
        if (missing.has(each)) this.#tree.insert(this.#itemFor(each), owner?._id ?? null, next)
        if (this.#tree.parentOf(each._id) === owner?._id) next = each._id // others may still have to move here
      }
    }
  }

  /** Shows an element's present text and icon; sorted by name, it moves to its new place. */
  update(elem: Element): void {
    const item = this.#tree.item(elem._id) as ElementItem | undefined
    if (!item) return
    if (this.#sortBy === 'name' && item.name !== (elem as Model).name) {
      this.move(elem)
    } else {
      this.#tree.update(this.#itemFor(elem))
    }
  }

  /** Takes an element to its present place. It comes back folded, but for what is selected in it. */
  move(elem: Element, expandAllParents?: boolean): void {
    const selected = this.repository.get(this.#tree.selected!)
    this.remove(elem)
    this.add(elem, expandAllParents)
    if (selected) this.#highlight(selected)
  }

  remove(elem: Pick<Element, '_id'>): void {
    this.#tree.remove(elem._id)
  }

  expand(elem: Element | null, expandAllParents?: boolean): void {
    if (!elem) return
    if (expandAllParents === true && elem._parent) this.expand(elem._parent, true)
    this.#tree.expand(elem._id)
  }

  collapse(elem: Element): void {
    this.#tree.collapse(elem._id)
  }

  /** Opens what the tree holds now; the levels that this brings in stay closed. */
  expandAll(): void {
    this.#tree.expandAll()
  }

  collapseAll(): void {
    this.#tree.collapseAll()
  }

  /** Selects an element, with everything above it open. Null only clears the selection. */
  select(elem: Element | null, scrollTo?: boolean): void {
    if (!elem) {
      this.deselect()
      return
    }
    this.#highlight(elem)
    if (!this.#tree.has(elem._id)) return
    if (scrollTo === true) this.#tree.scrollTo(elem._id)
    this.emit('selected', this.repository.get(elem._id))
  }

  /** Selects an element and scrolls to it, if there still is one of that identifier. */
  reveal(id: string | undefined): void {
    const element = id && this.repository.get(id)
    if (element) this.select(element, true)
  }

  /** Announces nothing. */
  deselect(): void {
    this.#tree.select(null)
  }

  #highlight(elem: Element): void {
    this.expand(elem._parent, true)
    if (this.#tree.has(elem._id)) this.#tree.select(elem._id)
  }

  #childrenOf(id: string | null): Model[] {
    if (id !== null) return this.#sort(this.repository.get(id)?.getChildNodes() ?? [])
    const project = app.project.getProject()
    return project ? [project] : []
  }

  /** The kinds of elements stay together; within a kind they stand as they were added, or by name. */
  #sort<E extends Element>(elements: E[]): E[] {
    if (this.#sortBy === 'name') return sortByOrdering(elements.toSorted(byName))
    return this.#sortBy === 'added' ? sortByOrdering(elements) : elements
  }

  #itemFor(elem: Element): TreeItem {
    return new ElementItem(elem, this.#showStereotype)
  }

  #dragOf(source: string, target: string) {
    return { source: this.repository.get(source), target: this.repository.get(target) }
  }

  #updateMenu(): void {
    app.menu.updateStates(null, null, {
      'explorer.sort-by-added': this.#sortBy === 'added',
      'explorer.sort-by-name': this.#sortBy === 'name',
      'explorer.show-stereotype-text': this.#showStereotype,
    })
  }

  #registerCommands(): void {
    const register = (id: string, action: () => void, name: string) =>
      app.commands.register(`explorer:${id}`, action, `Explorer: ${name}`)
    register('sort-by-added', () => this.#set({ sortBy: 'added' }), 'Sort By Added')
    register('sort-by-name', () => this.#set({ sortBy: 'name' }), 'Sort By Name')
    register(
      'show-stereotype-text',
      () => this.#set({ showStereotype: !this.#showStereotype }),
      'Show Stereotype Text',
    )
    register('expand-all', () => this.expandAll(), 'Expand All')
    register('collapse-all', () => this.collapseAll(), 'Collapse All')
  }

  /** Changes a setting for good and shows the tree anew, down to the element that was selected. */
  #set({ sortBy = this.#sortBy, showStereotype = this.#showStereotype }): void {
    const selected = this.#tree.selected
    this.#sortBy = sortBy
    this.#showStereotype = showStereotype
    this.preferenceManager.set(SORT_BY, sortBy)
    this.preferenceManager.set(SHOW_STEREOTYPE, showStereotype)
    this.#updateMenu()
    this.rebuild()
    if (selected) this.select(this.repository.get(selected), true)
    else this.expand(app.project.getProject())
  }

  #setupQuickSearch(field: HTMLInputElement): void {
    const textOf = (elem: Element) => new ElementItem(elem, this.#showStereotype).text
    suggestElements(field, {
      nothing: 'Nothing found',
      find: text => this.repository.search(text, undefined, MOST_FOUND),
      text: textOf,
      chosen: elem => {
        this.select(this.repository.get(elem._id), true)
        this.#tree.element.focus() // the next keys are about what was found
      },
    })
  }

  /** Lets the diagram that is shown take elements from the tree. */
  #setupDropOnDiagram(): void {
    const editor = this.diagramManager.getEditor()
    let accepted = false
    editor.element.addEventListener('dragover', event => {
      const { dragged } = this.#tree
      if (dragged === null) return // a file
      const drag = { source: this.repository.get(dragged), diagram: editor.diagram, accept: false }
      if (drag.diagram) this.emit('dragOverDiagram', drag)
      accepted = drag.accept === true
      event.dataTransfer!.dropEffect = accepted ? 'copy' : 'none'
      event.preventDefault()
    })
    editor.element.addEventListener('drop', ({ pageX: x, pageY: y }) => {
      const { dragged } = this.#tree
      if (dragged === null || !accepted) return
      this.emit('dropOnDiagram', { source: this.repository.get(dragged), diagram: editor.diagram, x, y })
    })
  }
}

/** An element as the tree shows it. Most are never in sight, so nothing is worked out before it is wanted. */
class ElementItem implements TreeItem {
  readonly name: string

  constructor(
    readonly element: Element,
    readonly showStereotype: boolean,
  ) {
    this.name = (element as Model).name
  }

  get id(): string {
    return this.element._id
  }

  get text(): string {
    return this.element.getNodeText({ showStereotype: this.showStereotype })
  }

  get icon(): string {
    return this.element.getNodeIcon()
  }

  get hasChildren(): boolean {
    return this.element.getChildNodes().length > 0
  }
}

/** Character by character: capitals first, and what has no name before them. */
function byName(a: Element, b: Element): number {
  const [first, second] = [(a as Model).name, (b as Model).name]
  return first < second ? -1 : first > second ? 1 : 0
}
