import type { Element } from 'tessaly/core/element.js'
import { Project } from 'tessaly/core/model.js'
import { Writer } from 'tessaly/core/writer.js'
import './model.js'

/** Makes an element with the given fields; what it owns knows its owner. */
export function make(kind: string, fields: Record<string, unknown> = {}): any {
  const element = Object.assign(new type[kind](), fields)
  for (const child of element.getChildren()) child._parent = element
  return element
}

export const relate = (kind: string, source: Element, target: Element) => make(kind, { source, target })

export function associate(from: Element, to: Element, fields?: Record<string, unknown>): any {
  const association = make('UMLAssociation', fields)
  association.end1.reference = from
  association.end2.reference = to
  return association
}

/** Opens a project with these elements. They are read from their written form, so ask for them by name. */
export function openProject(...ownedElements: Element[]): (name: string) => any {
  const project = Object.assign(new Project(), { ownedElements })
  for (const each of ownedElements) each._parent = project
  const writer = new Writer()
  project.save(writer)
  app.repository.clear()
  app.repository.readObject(writer.current)
  return name => app.repository.find(each => each.name === name)
}
