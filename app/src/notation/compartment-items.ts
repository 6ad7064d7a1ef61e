import { Element } from '../core/element.js'
import { valueAt } from '../core/property-path.js'
import type { View } from '../core/views/view.js'
import type { CommandTable } from './command-table.js'
import { CompartmentView } from './compartments.js'
import { deleteModels } from './deletions.js'

/** What a quick edit says about the list that one of its buttons works on. Ways begin at these options. */
interface ItemOptions {
  view: any
  model: any
  /** The class of a new item, what its name begins with, and what else it starts with. */
  type?: string
  'name-prefix'?: string
  'model-init'?: object
  initializer?: (item: any) => void
  /** The way to the element that has the list, and its field; the owner of the edited item without one. */
  'parent-model'?: string
  field?: string
  /** The way to the view that shows the list, and its field for the compartment. */
  'parent-view'?: string
  compartment?: string
  /** The view's field that hides the compartment. */
  'suppress-property'?: string
}

/** Lists within nodes are filled and arranged from the keyboard, in all notations. */
export const compartmentItems: CommandTable = {
  'uml:add-compartment-item': add,
  'uml:delete-compartment-item': remove,
  'uml:move-up-compartment-item': options => move('moveUp', options),
  'uml:move-down-compartment-item': options => move('moveDown', options),
  'uml:open-up-compartment-item': ({ view }) => openNeighbour(view, -1),
  'uml:open-down-compartment-item': ({ view }) => openNeighbour(view, 1),
}

function add(options: ItemOptions): void {
  const owner = ownerIn(options)
  const { view, field = '', compartment = '', 'parent-view': path, 'suppress-property': hidden } = options
  const node = path ? valueAt(options, path) : view._parent
  if (hidden && node[hidden] === true) app.engine.setProperty(node, hidden, false)
  const item = new type[options.type!]()
  item.name = Element.getNewName(owner[field], options['name-prefix'] ?? '')
  options.initializer?.(item)
  Object.assign(item, options['model-init'])
  app.engine.addModel(owner, field, item)
  reopen(() => itemOf(live(node)?.[compartment], item))
}

const ownerIn = (options: ItemOptions) => {
  const path = options['parent-model']
  return path ? valueAt(options, path) : options.model._parent
}

/** The next item takes the place of the deleted one; after the last item comes the one before. */
function remove({ view, model }: ItemOptions): void {
  const compartment = view._parent
  const place = compartment.subViews.indexOf(view)
  deleteModels([model])
  reopen(() => {
    const items: View[] = live(compartment)?.subViews ?? []
    return items.slice(place).find(isVisible) ?? items.findLast(isVisible)
  })
}

function move(direction: 'moveUp' | 'moveDown', options: ItemOptions): void {
  const { view, model, field = '' } = options
  app.engine[direction](ownerIn(options), field, model)
  reopen(() => itemOf(live(view._parent), model))
}

const isVisible = ({ visible }: View) => visible

const live = (view: View): any => app.repository.get(view._id)

const itemOf = (compartment: any, model: Element): View | undefined =>
  compartment?.subViews.find((item: View) => item.model?._id === model._id)

/** Closes the quick edit, and opens the one of another item when the diagram shows the change. */
function reopen(find: () => View | undefined): void {
  app.quickedits.close()
  openLater(find)
}

/** When the present key is done, and before the next one: that belongs to the new field already. */
function openLater(find: () => View | undefined): void {
  queueMicrotask(() => {
    const view = find()
    if (view) app.quickedits.open(view)
  })
}

/** Goes to the next item that can be seen, from compartment to compartment. */
function openNeighbour(view: any, step: -1 | 1): void {
  const isItem = view._parent instanceof CompartmentView && !view._parent.standsForNode
  const node = isItem ? view._parent._parent : view
  const stops = stopsIn(node)
  const next = stops[stops.indexOf(view) + step]
  if (next) openLater(() => live(next))
}

/** The node, which its name stands for, and all its items, from the top down. */
function stopsIn(node: any): View[] {
  const compartments = node.subViews.filter((each: View) => each instanceof CompartmentView && each.visible)
  compartments.sort((a: CompartmentView, b: CompartmentView) => a.top - b.top)
  const stops = compartments.flatMap((each: CompartmentView) =>
    each.standsForNode ? [node] : each.subViews.filter(isVisible),
  )
  return stops.includes(node) ? stops : [node, ...stops]
}
