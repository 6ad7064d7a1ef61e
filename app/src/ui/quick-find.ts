/*
 * Looks up elements by name and lists each one, followed by a row for each of its views that
 * stands directly in a diagram. Rows are plain records that keep an `_id` instead of the object,
 * so naming and picking fetch the object from the repository again. What that lookup returns
 * decides whether a pick opens a diagram or selects a view.
 */
import { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { Model } from '../core/model.js'
import { View } from '../core/views/view.js'
import { make } from './dom.js'
import { SearchBox } from './search-box.js'

/** The most elements that are listed; each brings its views besides. */
const MOST_ELEMENTS = 100

/**
 * An empty `_namespace` or `_diagram` makes `fill` leave that detail out. A view's item has the
 * text and icon of its element, but the view's own `_id`.
 */
export interface FoundItem {
  _id: string
  text: string
  /** Style classes of the icon. */
  sprite: string
  /** The owner of an element. */
  _namespace: string
  /** The diagram that holds a view, and its icon. */
  _diagram: string
  _diagramSprite: string
}

/** Finds elements, their views and diagrams by name, and shows the one that the user picks. */
export class QuickFind extends SearchBox<FoundItem> {
  constructor() {
    super('quick-find', 10)
  }

  findElements(match: string): FoundItem[] {
    if (!match) return []
    // The limit counts elements, not rows: 100 elements with two such views each give 300 rows.
    const elements: Element[] = app.repository.search(match, undefined, MOST_ELEMENTS)
    // Views nested in other views are left out, as `foundView` takes the parent for the diagram.
    const viewsOf = (element: Element): View[] =>
      app.repository.getViewsOf(element).filter(view => view._parent instanceof Diagram)
    return elements.flatMap(element => [
      foundItem(element, { _namespace: element._parent ? nodeText(element._parent) : '' }),
      ...viewsOf(element).map(view => foundView(view, element)),
    ])
  }

  protected list(match: string): FoundItem[] {
    return this.findElements(match)
  }

  protected textOf(item: FoundItem): string {
    return item.text
  }

  protected nameOf({ _id }: FoundItem): string {
    const element = app.repository.get(_id)
    return element instanceof View ? (element.model as Model).name : element.name
  }

  protected fill(row: HTMLElement, item: FoundItem): void {
    row.replaceChildren(make('i', item.sprite), make('span', 'row-text', item.text))
    if (item._namespace) row.append(make('span', 'row-detail', `— ${item._namespace}`))
    if (item._diagram)
      row.append(make('span', 'row-detail', '— ', make('i', item._diagramSprite), item._diagram))
  }

  /**
   * An id that the repository no longer knows matches neither branch, so nothing happens.
   */
  protected pick({ _id }: FoundItem): void {
    const element = app.repository.get(_id)
    if (element instanceof Model) {
      app.modelExplorer.select(element, true)
      if (element instanceof Diagram) app.diagrams.setCurrentDiagram(element)
    } else if (element instanceof View) {
      app.modelExplorer.select(element.model, true)
      app.diagrams.selectInDiagram(element)
    }
  }
}

const nodeText = (element: Element) => element.getNodeText({ showStereotype: false })

const foundView = ({ _id, _parent }: View, element: Element) =>
  foundItem(element, { _id, _diagram: nodeText(_parent!), _diagramSprite: _parent!.getNodeIcon() })

/**
 * `more` is spread last, so a view's `_id` replaces that of the element.
 */
const foundItem = (element: Element, more: Partial<FoundItem>): FoundItem => ({
  _id: element._id,
  text: nodeText(element),
  sprite: element.getNodeIcon(),
  _namespace: '',
  _diagram: '',
  _diagramSprite: '',
  ...more,
})
