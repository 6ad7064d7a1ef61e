/*
 * Adds a command that draws a UML class with one of three stereotypes, shown as the stereotype's
 * icon. The id in the options picks the name, and an id that `names` lacks does nothing. `create`
 * looks for the stereotype in the project and offers to apply the profile if there is none; `draw`
 * then makes model and view.
 */
import { Element, type Model } from 'tessaly/core/core.js'
import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { placeView } from 'tessaly/notation/creation-steps.js'

/** What each tool's classes are called; their stereotypes have the same name in small letters. */
const names: Record<string, string> = { UMLBoundary: 'Boundary', UMLEntity: 'Entity', UMLControl: 'Control' }

export function init(): void {
  app.commands.register('robustness:create', create)
}

/** Draws a class in the form of its stereotype, which comes from the UML standard profile. */
function create(options: CreationOptions): void {
  const name = names[options.id!]
  if (!name) return
  try {
    const stereotype = findStereotype(name)
    // After the profile is applied the stereotype is looked up anew, and `draw` takes null as
    // well. If the user declines, nothing is drawn.
    if (stereotype) draw(name, stereotype, options)
    else if (askForProfile(name)) draw(name, findStereotype(name), options)
  } catch (error) {
    if (typeof error === 'string') app.dialogs.showAlertDialog(error)
    else console.error(error)
  }
}

const findStereotype = (name: string): Element | null =>
  app.repository.lookupAndFind(app.project.getProject(), name.toLowerCase(), type.UMLStereotype)

function askForProfile(name: string): boolean {
  const question = `${name} requires UML Standard Profile. Do you want to apply?`
  if (app.dialogs.showConfirmDialog(question) !== 'ok') return false
  app.commands.execute('uml:apply-profile.uml-standard')
  return true
}

function draw(name: string, stereotype: Element | null, options: CreationOptions): void {
  const diagram = options.diagram!
  // The class becomes a sibling of the diagram, owned by the diagram's parent.
  const owner = diagram._parent as Model
  const model = new type.UMLClass()
  Object.assign(model, { name: Element.getNewName(owner.ownedElements, name), stereotype })
  const view = new type.UMLClassView()
  Object.assign(view, { suppressAttributes: true, suppressOperations: true, stereotypeDisplay: 'icon' })
  placeView(view, options)
  app.engine.addModelAndView(diagram, model, view, owner, 'ownedElements')
}
