/*
 * Creates connectors and messages between lifelines, and shows existing ones that are dropped on a
 * diagram. A connector refers to the features that its two lifelines represent, so lifelines
 * without such a role can't be joined. A message is drawn as an arrow hosted by a connector's
 * edge: creation either makes a connector along with it or uses one already drawn. Dropping builds
 * the same views for present models, and a message that has no connector is given one first.
 */
import { type EdgeView, isA } from 'tessaly/core/core.js'
import {
  type CreationOptions,
  invalidLink,
  invalidParent,
  type ModelAndViewFunction,
  type ViewOfFunction,
} from 'tessaly/notation/creation-options.js'
import {
  addDrawn,
  completeModel,
  completeView,
  connectView,
  insertModel,
  insertView,
  joinViews,
  placeView,
} from 'tessaly/notation/creation-steps.js'
import { dropOn, showDropped } from 'tessaly/notation/drops.js'
import { dropAsLifeline, makeMessage } from './participants.js'

/**
 * Answers null unless the lifeline represents a feature. Callers test for that before they make a
 * connector.
 */
const roleOf = (lifeline: any) => {
  const role = isA(lifeline, 'UMLLifeline') && lifeline.represent
  return isA(role, 'UMLFeature') ? role : null
}

/** Connectors join the roles that two lifelines stand for, and belong to that at the tail. */
function makeConnector(tail: any, head: any): any {
  const connector: any = new type.UMLConnector()
  const owner = roleOf(tail)
  connector.end1.reference = owner
  connector.end2.reference = roleOf(head)
  return Object.assign(connector, { _parent: owner })
}

export const lifelineConnectorFn: ModelAndViewFunction = (interaction, diagram, options) => {
  if (!isA(interaction?._parent, 'UMLCollaboration')) throw invalidParent('Connector')
  const { tailModel, headModel } = options
  // Without this check, makeConnector could build a connector with an empty end or without a
  // parent.
  if (!roleOf(tailModel) || !roleOf(headModel)) throw invalidLink('Connector')
  const connector = completeModel(makeConnector(tailModel, headModel), options)
  const view = Object.assign(new type.UMLConnectorView(), { model: connector, _parent: diagram })
  connectView(view, options)
  return addDrawn(connector, completeView(view, options))
}

/**
 * The arrow has no ends of its own: hostEdge ties it to the connector's line, and the coordinates
 * in the options only place it.
 */
function makeArrowBeside(message: any, hostEdge: any, diagram: any, options: CreationOptions): any {
  const view = Object.assign(new type.UMLCommMessageView(), { model: message, _parent: diagram, hostEdge })
  placeView(view, options)
  return completeView(view, options)
}

/** Between two lifelines, a message brings the connector on which it travels. */
export const communicationMessageFn: ModelAndViewFunction = (interaction, diagram, options) => {
  const { tailView, headView, direction = 'forward' } = options
  // Reverse swaps the ends of the message but not of the connector. A line drawn from A to B then
  // carries a message from B to A.
  const said = (tail: any, head: any, given: CreationOptions) =>
    direction === 'reverse'
      ? makeMessage(interaction, head, tail, given)
      : makeMessage(interaction, tail, head, given)

  if (isA(tailView, 'UMLCommLifelineView') && isA(headView, 'UMLCommLifelineView')) {
    const [tail, head] = [tailView.model, headView.model]
    if (!roleOf(tail) || !roleOf(head)) throw invalidLink('Message')
    const connector = makeConnector(tail, head)
    const edge = joinViews(new type.UMLConnectorView(), connector, diagram, tailView, headView) as EdgeView
    const message = said(tail, head, { ...options, connector })
    // The edge has to be joined first, as the arrow begins without extent at the first of its
    // points.
    const [{ x, y }] = edge.points.points
    const arrow = makeArrowBeside(message, edge, diagram, { ...options, x1: x, y1: y, x2: x, y2: y })
    app.engine.edit('add element', builder => {
      insertModel(builder, connector)
      insertView(builder, edge)
      insertModel(builder, message, 'messages')
      insertView(builder, arrow)
    })
    return app.factory.triggerElementCreated(message, arrow)
  }

  // The gesture may also end on an arrow already there. Its host edge is then used, so that
  // several messages share one connector.
  const edge = isA(headView, 'UMLCommMessageView') ? headView.hostEdge : headView
  if (!isA(edge, 'UMLConnectorView')) throw invalidLink('Message')
  // Sender and receiver come from the edge and not from the gesture, so the direction is relative
  // to the way the connector was drawn.
  const message = said(edge.tail!.model, edge.head!.model, { ...options, connector: edge.model })
  const { x2: x, y2: y } = options
  // The start is replaced by the end of the gesture, which is where the arrow goes.
  const arrow = makeArrowBeside(message, edge, diagram, { ...options, x1: x, y1: y })
  return addDrawn(message, arrow, 'messages')
}

export const dropOnCommunication: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  const { x, y } = drop
  const views: any[] = diagram.ownedViews
  const show = (view: any) => {
    app.engine.addViews(diagram, [completeView(view, options)])
    return app.factory.triggerElementCreated(null, view)
  }
  const join = (connector: any, tail: any, head: any) =>
    joinViews(new type.UMLConnectorView(), connector, diagram, tail, head)

  if (isA(model, 'UMLClassifier', 'UMLAttribute')) {
    return dropAsLifeline(model, diagram, { ...drop, containerView: null })
  }
  if (isA(model, 'UMLConnector')) {
    // Lifelines are found by the feature they represent. If either one isn't on the diagram,
    // nothing is drawn and the answer is null.
    const [tail, head] = [model.end1, model.end2].map(end =>
      views.find(
        view => isA(view, 'UMLCommLifelineView') && (view.model as any).represent === end!.reference,
      ),
    )
    return tail && head ? show(join(model, tail, head)) : null
  }
  if (isA(model, 'UMLMessage')) {
    const shows = (element: unknown) => (view: any) => view.model === element
    if (!model.connector) {
      const [tail, head] = [model.source, model.target].map(end => views.find(shows(end)))
      if (!roleOf(tail?.model) || !roleOf(head?.model)) return null
      const connector = makeConnector(tail.model, head.model)
      const owner = roleOf(head.model)
      app.engine.addModelAndView(diagram, connector, join(connector, tail, head), owner)
      app.engine.setProperty(model, 'connector', app.repository.get(connector._id))
    }
    // The list is read afresh because the edge may have been added just above. Of several edges
    // for one connector, the last hosts the arrow.
    const edge = diagram.ownedViews.findLast(shows(model.connector))
    return edge ? show(makeArrowBeside(model, edge, diagram, { x1: x, y1: y, x2: x, y2: y })) : null
  }
  if (isA(model, 'Diagram')) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
  return showDropped(model, drop)
}
