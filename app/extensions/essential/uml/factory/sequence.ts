/*
 * Draws messages, state invariants and combined fragments on sequence diagrams, and turns dropped
 * models into views. Message arrows are attached to the line part of a lifeline, not to the
 * lifeline's view, so the ends of a gesture are mapped to lines first and the lifeline models are
 * read back from there. Creation checks its ends or its parent, builds model and view, and inserts
 * them last. Drops reuse the model they are given and look up where its neighbours are already
 * shown.
 */
import { type EdgeView, type Element, isA } from 'tessaly/core/core.js'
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
  insertModel,
  insertView,
  makeNamedModel,
  placeView,
} from 'tessaly/notation/creation-steps.js'
import { dropOn, showDropped } from 'tessaly/notation/drops.js'
import { dropAsLifeline, makeArrow, makeMessage, requireInteraction } from './participants.js'

/** What a message joins at a view: of a lifeline the line, also where a bar lies over it. */
function endAt(view: any): any {
  if (isA(view, 'UMLSeqLifelineView')) return view.linePart
  // The parent of an activation is an edge, and the head of that edge is the end to use. Other
  // views, and undefined, come back unchanged, so callers have to check the result.
  return isA(view, 'UMLActivationView') ? (view._parent as EdgeView).head : view
}

/** A new line has yet to learn whose it is. */
const participantAt = (end: any) => (isA(end, 'UMLLinePartView') ? end._parent : end).model

export const sequenceMessageFn: ModelAndViewFunction = (interaction, diagram, options) => {
  const [tailView, headView] = [endAt(options.tailView), endAt(options.headView)]
  const isEnd = (view: unknown) => isA(view, 'UMLLinePartView', 'UMLMessageEndpointView')
  // The check runs on the mapped ends, so a gesture that starts on an activation can pass.
  // Endpoint views are accepted beside lines, and participantAt takes their model directly.
  if (!isEnd(tailView) || !isEnd(headView)) throw invalidLink('UMLMessage')
  const message = makeMessage(interaction, participantAt(tailView), participantAt(headView), options)
  // The mapped ends are spread after the options and replace the views that the gesture hit.
  // Without that the arrow would join the lifeline's view instead of its line.
  const arrow = makeArrow('UMLSeqMessageView', message, diagram, { ...options, tailView, headView })
  return addDrawn(message, arrow, 'messages')
}

/** A message that comes from nowhere, or goes there. */
const looseMessageFn =
  (kind: string, isFound: boolean): ModelAndViewFunction =>
  (interaction, diagram, options) => {
    requireInteraction(interaction, kind)
    // Only one end has to hit a lifeline: the head for a found message, the tail for a lost one.
    const line = endAt(isFound ? options.headView : options.tailView)
    if (!isA(line, 'UMLLinePartView')) throw invalidLink(kind)
    const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = options
    const endpoint = makeNamedModel(interaction, 'participants', { modelType: 'UMLEndpoint' })
    const endpointView = Object.assign(new type.UMLEndpointView(), { model: endpoint, _parent: diagram })
    // The endpoint sits at the free end of the gesture. For a drag from 10, 80 to 200, 80 that is
    // 10, 80 for a found message and 200, 80 for a lost one.
    const [x, y] = isFound ? [x1, y1] : [x2, y2]
    placeView(endpointView, { x1: x, y1: y, x2: x, y2: y })
    const participants = [endpoint, participantAt(line)]
    // The endpoint is listed first, which is the direction of a found message; a lost one runs the
    // other way. reverse changes the array itself, but nothing reads it afterwards.
    const [source, target] = isFound ? participants : participants.reverse()
    const message = makeMessage(interaction, source, target, options)
    const ends = isFound
      ? { tailView: endpointView, headView: line }
      : { tailView: line, headView: endpointView }
    const arrow = makeArrow('UMLSeqMessageView', message, diagram, { ...options, ...ends })
    app.engine.edit('add element', builder => {
      // Message and arrow refer to the endpoint and its view, so those two go in first.
      insertModel(builder, endpoint, 'participants')
      insertView(builder, endpointView)
      insertModel(builder, message, 'messages')
      insertView(builder, arrow)
    })
    return app.factory.triggerElementCreated(message, arrow)
  }

export const foundMessageFn = looseMessageFn('UMLFoundMessage', true)
export const lostMessageFn = looseMessageFn('UMLLostMessage', false)

export const stateInvariantFn: ModelAndViewFunction = (_parent, _diagram, options) => {
  const { headView, x2: x = 0, y2: y = 0 } = options
  if (!isA(headView, 'UMLSeqLifelineView')) throw invalidParent('State Invariant')
  const lifeline = headView.model!
  // The owner comes from the lifeline that was hit, not from the parent passed in, so an invariant
  // and the lifeline it covers share one interaction.
  const interaction = lifeline._parent!
  const kind = { modelType: 'UMLStateInvariant' }
  const invariant = Object.assign(makeNamedModel(interaction, 'fragments', kind), { covered: lifeline })
  completeModel(invariant, options)
  // putOnLine reads x and y, not the corners, so the end point of the gesture is handed over under
  // those names.
  return putOnLine(invariant, headView, { ...options, x, y }, interaction)
}

/** Makes the invariant a part of the lifeline's view, and gives a new one to its interaction. */
function putOnLine(invariant: any, lifeline: any, options: CreationOptions, owner?: Element): any {
  const { x = 0, y = 0 } = options
  const view = Object.assign(new type.UMLStateInvariantView(), { model: invariant, _parent: lifeline })
  placeView(view, { x1: x, y1: y, x2: x, y2: y })
  completeView(view, options)
  app.engine.edit('add element', builder => {
    // An owner is passed only for a new invariant. A dropped one exists already, so it gets just a
    // view, and the event below carries no model.
    if (owner) insertModel(builder, invariant, 'fragments')
    builder.insert(view)
    // The parent of this view is the lifeline's view, so it is listed in subViews there and not
    // among the diagram's own views.
    builder.fieldInsert(lifeline, 'subViews', view)
  })
  return app.factory.triggerElementCreated(owner ? invariant : null, view)
}

/** It begins with one operand. */
export const combinedFragmentFn: ModelAndViewFunction = (interaction, diagram, options) => {
  requireInteraction(interaction, 'CombinedFragment')
  const fragment = makeNamedModel(interaction, 'fragments', { modelType: 'UMLCombinedFragment' })
  const kind = { modelType: 'UMLInteractionOperand', 'generate-name': 'Operand' }
  // The operand is put into the fragment before addDrawn inserts the fragment, and gets no insert
  // of its own.
  fragment.operands.push(makeNamedModel(fragment, 'operands', kind))
  completeModel(fragment, options)
  const view = Object.assign(new type.UMLCombinedFragmentView(), { model: fragment, _parent: diagram })
  placeView(view, options)
  return addDrawn(fragment, completeView(view, options), 'fragments')
}

export const dropOnSequence: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  const { x, y } = drop
  const place = { x1: x, y1: y, x2: x, y2: y }
  // A model can have several views on the diagram; the last one in ownedViews is used. The result
  // is undefined when it has none.
  const shownLast = (element: unknown) => diagram.ownedViews.findLast((view: any) => view.model === element)
  const add = (view: any) => {
    placeView(Object.assign(view, { model, _parent: diagram }), place)
    app.engine.addViews(diagram, [completeView(view, options)])
    return app.factory.triggerElementCreated(null, view)
  }

  if (isA(model, 'UMLClassifier', 'UMLAttribute', 'UMLLifeline')) {
    return dropAsLifeline(model, diagram, { ...drop, containerView: null })
  }
  if (isA(model, 'UMLInteraction')) {
    return app.factory.createModelAndView({
      ...{ id: 'UMLInteractionUse', parent: diagram._parent, diagram, editor: drop.editor },
      ...place,
      containerView: drop.containerView,
      // The factory creates the use by its id, and this callback is what ties it to the dropped
      // interaction.
      modelInitializer: use => (use.refersTo = model),
    })
  }
  if (isA(model, 'UMLGate', 'UMLEndpoint')) return add(new (model.getViewType())())
  if (isA(model, 'UMLStateInvariant')) {
    const lifeline = shownLast(model.covered)
    // An invariant whose lifeline is not shown here has no line to sit on, so nothing is drawn and
    // the result is null.
    return isA(lifeline, 'UMLSeqLifelineView') ? putOnLine(model, lifeline, drop) : null
  }
  if (isA(model, 'UMLMessage')) {
    const [tail, head] = [endAt(shownLast(model.source)), endAt(shownLast(model.target))]
    // Both participants must be on the diagram already. If the source is shown but the target is
    // not, head is undefined and no arrow is added.
    return tail && head ? add(Object.assign(new type.UMLSeqMessageView(), { tail, head })) : null
  }
  if (isA(model, 'Diagram')) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
  return showDropped(model, drop)
}
