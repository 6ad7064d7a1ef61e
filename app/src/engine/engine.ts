/*
 * Checks the arguments of each request, then records the change through a builder inside `edit`,
 * which carries it out. A request that fails its checks returns before `edit`, so the project
 * stays as it was. New elements get their owner by plain assignment before recording starts, while
 * the lists that hold them change only through the builder. Deletion first collects what must go
 * and only then records it.
 */
import type { Diagram } from '../core/diagram.js'
import { type Element, sortByOrdering } from '../core/element.js'
import type { View } from '../core/views/view.js'
import { Deletion } from './deletion.js'
import { defined, given, hasField } from './edits.js'
import { ViewEdits } from './view-edits.js'

/** Undoable edits of the open project. Each call is one step of undo. */
export class Engine extends ViewEdits {
  /** Puts a new model into a list of its owner. Answers the element that the project now has. */
  addModel<NewModel extends Element>(parent: any, field: string, model: NewModel): NewModel | null {
    if (!given('addModel', 'parent, field, or model.', parent, field, model)) return null
    // An empty list passes, since only null and undefined count as not defined.
    if (!defined('addModel', field, 'parent', parent[field] != null)) return null
    model._parent = parent
    return this.edit('add model', builder => {
      builder.insert(model)
      builder.fieldInsert(parent, field, model)
      // `edit` swaps this for the element that the repository holds under the same `_id`, so
      // callers should go on with the answer and not with the model they passed in.
      return model
    })
  }

  addViews(diagram: Diagram, views: View[]): void {
    if (!given('addViews', 'diagram or views', diagram, views)) return
    // One `edit` around the whole loop lets a single undo take back all the views.
    this.edit('add views', builder => {
      for (const view of views) {
        view._parent = diagram
        builder.insert(view)
        builder.fieldInsert(diagram, 'ownedViews', view)
      }
    })
  }

  /** Adds a new model together with a view of it. Answers the view that the project now has. */
  addModelAndView<NewView extends View>(
    diagram: Diagram,
    model: Element,
    view: NewView,
    parent: any,
    parentField?: string | null,
    containerView?: View | null,
  ): NewView | null {
    // Null, undefined and an empty text all fall back to `ownedElements`.
    const field = parentField || 'ownedElements'
    if (!given('addModelAndView', 'diagram, model, view or parent', diagram, model, view, parent)) return null
    if (!defined('addModelAndView', field, 'parent', parent[field] != null)) return null
    model._parent = parent
    view.model = model
    view._parent = diagram
    // This is one half of a link with two ends: the container's `containedViews` gets the view
    // below, and both must name the same container.
    if (containerView) view.containerView = containerView
    return this.edit('add element', builder => {
      builder.insert(model)
      builder.fieldInsert(parent, field, model)
      builder.insert(view)
      builder.fieldInsert(diagram, 'ownedViews', view)
      if (containerView) builder.fieldInsert(containerView, 'containedViews', view)
      return view
    })
  }

  setProperty(elem: Element, field: string, value: unknown): void {
    // The value isn't checked, so null or an empty text can be assigned to clear a field.
    if (!given('setProperty', 'elem or field', elem, field)) return
    // A field still undefined on the element passes if its metaclass has that attribute.
    if (!defined('setProperty', field, 'elem', hasField(elem, field))) return
    this.edit('change property', builder => builder.fieldAssign(elem, field, value))
  }

  setProperties(elem: Element, fieldValueMap: Record<string, unknown>): void {
    if (!given('setProperties', 'elem or fieldValueMap', elem, fieldValueMap)) return
    // Field names go to the builder without a `hasField` check, so the caller must pass fields
    // that exist.
    this.edit('change properties', builder => {
      for (const [field, value] of Object.entries(fieldValueMap)) builder.fieldAssign(elem, field, value)
    })
  }

  /** Elements without the field are left alone. */
  setElemsProperty(elems: Element[], field: string, value: unknown): void {
    if (!given('setElemsProperty', 'elems or field', elems, field)) return
    this.edit('change property', builder => {
      for (const elem of elems) if (hasField(elem, field)) builder.fieldAssign(elem, field, value)
    })
  }

  /** Deletes the elements with everything that makes no sense without them. The project itself always stays. */
  deleteElements(models: Element[], views: View[]): void {
    if (!given('deleteElements', 'models or views', models, views)) return
    // Collected before the edit begins, while owners and referrers can still be followed from the
    // elements.
    const deletion = new Deletion(this.repository, models, views)
    this.edit('delete elements', builder => deletion.record(builder))
  }

  addItem(elem: any, field: string, value: Element): void {
    // A field that holds no list ends the call without a report.
    if (!given('addItem', 'elem or field', elem, field) || !Array.isArray(elem[field])) return
    this.edit('add item', builder => builder.fieldInsert(elem, field, value))
  }

  removeItem(elem: any, field: string, value: Element): void {
    if (!given('removeItem', 'elem or field', elem, field) || !Array.isArray(elem[field])) return
    this.edit('remove item', builder => builder.fieldRemove(elem, field, value))
  }

  moveUp(parent: Element, field: string, elem: Element): void {
    if (given('moveUp', 'parent or field', parent, field)) this.#move('move up', parent, field, elem, -1)
  }

  moveDown(parent: Element, field: string, elem: Element): void {
    if (given('moveDown', 'parent or field', parent, field)) this.#move('move down', parent, field, elem, 1)
  }

  /** Gives the element the place of its neighbour in the order of the explorer. */
  #move(name: string, parent: any, field: string, elem: Element, direction: number): void {
    const siblings: Element[] = parent[field]
    const ordered = sortByOrdering(siblings)
    const place = ordered.indexOf(elem)
    // An element missing from the list has place -1, and moving down would otherwise pick the
    // first entry. At either end the neighbour is undefined, so nothing is recorded.
    const neighbour = place < 0 ? undefined : ordered[place + direction]
    if (!neighbour) return
    // The target is the neighbour's index in the stored list, which may differ from the sorted
    // one. With A, B, C stored and C, A, B sorted, moving B up finds A as neighbour and sends B to
    // index 0.
    this.edit(name, builder => builder.fieldReorder(parent, field, elem, siblings.indexOf(neighbour)))
  }

  /** Moves an element to the end of the same list of another owner. */
  relocate(elem: Element, newOwner: any, field: string): void {
    if (!given('relocate', 'elem, newOwner or field', elem, newOwner, field)) return
    const oldOwner = elem._parent as any
    if (!oldOwner || oldOwner === newOwner || newOwner[field] == null) return
    // The owner may hold the element in another field, so it must really be in this list.
    if (!Array.isArray(oldOwner[field]) || !oldOwner[field].includes(elem)) return
    this.edit('relocate', builder => builder.fieldRelocate(elem, field, oldOwner, newOwner))
  }
}
