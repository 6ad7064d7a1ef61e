/**
 * UML diagrams for tests and pictures, in Node and in a page: make elements, give them views, and show those.
 *   const order = node(make('UMLClass', { name: 'Order' }), 100, 80)
 *   const sheet = show(order, edge(associate(order.model, order.model), order, order))
 */
import type { Diagram, Element, View } from 'tessaly/core/core.js'
import { Writer } from 'tessaly/core/files/writer.js'
import { Project } from 'tessaly/core/model.js'

type Fields = Record<string, any>

/** Makes an element with the given fields; what it owns knows its owner. */
export function make(kind: string, fields: Fields = {}): any {
  const element = Object.assign(new type[kind](), fields)
  for (const child of element.getChildren()) child._parent = element
  return element
}

export const relate = (kind: string, source: Element, target: Element, fields?: Fields) =>
  make(kind, { source, target, ...fields })

/** The ends take their fields; they go from the first element to the second one. */
export function associate(from: Element, to: Element, fields?: Fields, end1?: Fields, end2?: Fields): any {
  const association = make('UMLAssociation', fields)
  Object.assign(association.end1, { reference: from, ...end1 })
  Object.assign(association.end2, { reference: to, ...end2 })
  for (const end of [association.end1, association.end2]) {
    for (const child of end.getChildren()) child._parent = end
  }
  return association
}

/** The view of an element at a place; without an element, one of the class that the fields name as `kind`. */
export function node(model: any, left: number, top: number, { kind, ...fields }: Fields = {}): any {
  const view = new type[(kind as string) ?? meta[model.getClassName()].view]()
  return Object.assign(view, { model, left, top, ...fields })
}

export function edge(model: any, tail: View, head: View, { kind, ...fields }: Fields = {}): any {
  const view = new type[(kind as string) ?? meta[model.getClassName()].view]()
  Object.assign(view, { model, tail, head, ...fields })
  view.initialize(null, 0, 0, 0, 0)
  return view
}

/** Opens a project with a diagram of these views. Take a present view from it by `live`. */
export function show(...views: View[]): Diagram {
  app.repository.clear()
  return app.repository.readObject(write(...views)).ownedElements.at(-1)
}

/** The written form of a project with a diagram of these views, its last element. */
export const write = (...views: View[]): any => writeOn('UMLClassDiagram', ...views)

/** The same with a diagram of another class. */
export function writeOn(kind: string, ...views: View[]): any {
  const project = new Project()
  const diagram = new type[kind]()
  diagram._parent = project
  for (const view of views) diagram.addOwnedView(view)
  const models = new Set<any>(views.flatMap(({ model }) => (model ? [outermost(model)] : [])))
  for (const model of models) model._parent = project
  project.ownedElements = [...models, diagram]
  const writer = new Writer()
  project.save(writer)
  return writer.current
}

export const live = (element: Element): any => app.repository.get(element._id)

function outermost(element: Element): Element {
  return element._parent ? outermost(element._parent) : element
}
