// What creation functions are made of. New elements are complete before they join the project: an edit writes them down.
import type { Diagram } from '../core/diagram.js'
import { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import { EdgeView } from '../core/views/edge-view.js'
import type { View } from '../core/views/view.js'
import { assignInitObject, type CreationOptions, invalidLink } from './creation-options.js'

export function makeNamedModel(parent: any, field: string, options: CreationOptions): any {
  const model = new type[options.modelType!]()
  const prefix = options['generate-name'] ?? model.getDisplayClassName()
  model.name = Element.getNewName(parent[field], prefix)
  model._parent = parent
  return completeModel(model, options)
}

export function completeModel(model: any, options: CreationOptions): any {
  assignInitObject(model, options['model-init'])
  options.modelInitializer?.(model)
  return model
}

/** Its usual size may follow from what it begins with and lies in. */
export function placeView(view: View, options: CreationOptions): void {
  const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = options
  assignInitObject(view, options['view-init'])
  view.initialize(null, x1, y1, x2, y2)
}

/** Lays an edge between the views of the gesture. Only free lines can do without them. */
export function connectView(view: any, options: CreationOptions): void {
  view.tail = options.tailView ?? null
  view.head = options.headView ?? null
  placeView(view, options)
  const isLoose = !view.tail || !view.head
  if (isLoose && view.points.count() < 2) throw invalidLink(options.modelType ?? options.viewType)
}

export function completeView<Made extends View>(view: Made, options: CreationOptions): Made {
  assignInitObject(view, options['view-init'])
  options.viewInitializer?.(view)
  return view
}

/** Lays an edge between two views of the diagram. */
export function joinViews(edge: any, model: any, diagram: Diagram, tail: any, head: any): View {
  Object.assign(edge, { model, _parent: diagram, tail, head })
  edge.initialize(null, tail.left, tail.top, head.left, head.top)
  return edge
}

/** Adds an edge between two views of the diagram for what is there already. Answers the one that the project now has. */
export function addEdge(
  edge: View,
  model: Element | null,
  { diagram, tailView, headView, viewInitializer }: CreationOptions,
): any {
  joinViews(edge, model, diagram!, tailView, headView)
  viewInitializer?.(edge)
  app.engine.addViews(diagram!, [edge])
  return app.factory.triggerElementCreated(null, edge)
}

function liesIn(outer: View, view: View): boolean {
  if (view instanceof EdgeView || !outer.goesBeneath(view)) return false
  const [area, box] = [outer.getBoundingBox(), view.getBoundingBox()]
  return box.x1 >= area.x1 && box.y1 >= area.y1 && box.x2 <= area.x2 && box.y2 <= area.y2
}

/** The frame of a diagram, not yet in it: a view that shows the diagram itself. */
export function makeFrame(diagram: Diagram, x1 = 8, y1 = 8, x2 = 700, y2 = 600): View {
  const frame = new type[app.metamodels.getViewTypeOf('Diagram')!]()
  Object.assign(frame, { model: diagram, _parent: diagram })
  frame.initialize(null, x1, y1, x2, y2)
  return frame
}

/** Adds an element to a list of the one that it names as its owner, and its view to the diagram, in one step. */
export function addDrawn(model: any, view: any, field?: string): any {
  app.engine.edit('add element', builder => {
    insertModel(builder, model, field)
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(model, view)
}

/** Adds a model to a list of the element that it names as its owner. */
export function insertModel(builder: OperationBuilder, model: any, field = 'ownedElements'): void {
  if (!model._parent[field]) throw new Error(`${model._parent.getClassName()} has no list "${field}".`)
  builder.insert(model)
  builder.fieldInsert(model._parent, field, model)
}

/**
 * Adds a view to the diagram that it names as its owner, and to its container. A container that is drawn around others
 * goes right beneath them, lest it hides them.
 */
export function insertView(builder: OperationBuilder, view: any): void {
  builder.insert(view)
  builder.fieldInsert(view._parent, 'ownedViews', view)
  const place = view._parent.ownedViews.findIndex((each: View) => liesIn(view, each))
  if (place >= 0) builder.fieldReorder(view._parent, 'ownedViews', view, place)
  if (view.containerView) builder.fieldInsert(view.containerView, 'containedViews', view)
}
