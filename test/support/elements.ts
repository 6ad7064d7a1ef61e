import type { Element } from 'tessaly/core/element.js'
import { Writer } from 'tessaly/core/files/writer.js'
import { Project } from 'tessaly/core/model.js'
import './model.js'

export { associate, make, relate } from './sheet.js'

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
