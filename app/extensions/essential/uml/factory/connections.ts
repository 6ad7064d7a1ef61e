import { isA } from 'tessaly/core/core.js'
import { invalidLink, joinsAny, type ModelAndViewFunction } from 'tessaly/notation/creation-options.js'
import { addEdge, joinViews } from 'tessaly/notation/creation-steps.js'
import {
  UMLClassifier,
  UMLContainmentView,
  UMLInterfaceRealization,
  UMLInterfaceRealizationView,
  UMLPort,
} from '../elements.js'
import { lifelineConnectorFn } from './communication.js'

/** What a port realizes, its type realizes: once, however many ports show it. */
export const interfaceRealizationFn: ModelAndViewFunction = (_parent, diagram, options) => {
  const { tailModel, headModel, tailView, headView } = options
  const isAllowed = joinsAny(
    [
      ['UMLClassifier', 'UMLInterface'],
      ['UMLPort', 'UMLInterface'],
    ],
    options,
  )
  if (!isAllowed) throw invalidLink('Interface Realization')
  const isPort = tailModel instanceof UMLPort
  const source = isPort ? tailModel.type : tailModel
  if (!(source instanceof UMLClassifier)) throw 'Port should have type to create Interface Realization'

  const present = isPort && realizationOf(source, headModel)
  if (present) return addEdge(new UMLInterfaceRealizationView(), present, options)
  const model = new UMLInterfaceRealization()
  Object.assign(model, { source, target: headModel })
  options.modelInitializer?.(model)
  const view = joinViews(new UMLInterfaceRealizationView(), model, diagram, tailView, headView)
  options.viewInitializer?.(view)
  app.engine.addModelAndView(diagram, model, view, source)
  return app.factory.triggerElementCreated(model, view)
}

function realizationOf(source: UMLClassifier, target: unknown): UMLInterfaceRealization | undefined {
  return app.repository
    .getRelationshipsOf(source)
    .find(each => each instanceof UMLInterfaceRealization && each.source === source && each.target === target)
}

/** Moves the element at the tail into the one at the head, if it isn't there yet, and draws a line that says so. */
export const containmentFn: ModelAndViewFunction = (_parent, _diagram, options) => {
  const { tailModel: inner, headModel: outer } = options
  const isAllowed = inner && outer && joinsAny(['UMLModelElement'], options) && !outer.isWithin(inner)
  if (!isAllowed) throw invalidLink('Containment')
  app.engine.relocate(inner, outer, 'ownedElements')
  return addEdge(new UMLContainmentView(), null, options)
}

/** The connector belongs to the given parent, not to the part at its tail. */
export const connectorFn: ModelAndViewFunction = (parent, diagram, options) => {
  if (isA(diagram, 'UMLCommunicationDiagram')) return lifelineConnectorFn(parent, diagram, options)
  if (!joinsAny(['UMLFeature'], options)) throw invalidLink(options.modelType)
  return app.factory.defaultUndirectedRelationshipFn(parent, diagram, options)
}
