/*
 * Puts interactions and sequence diagrams into an interaction overview diagram, each as an action
 * whose target is the shown element. The two creation functions first make a fresh interaction as
 * a sibling of the outer one, while the drop function starts from an element that exists already;
 * they share one step that builds the action and its view. Models get their parent at once, but
 * reach the project only in the edit at the end, where what is referred to goes in before what
 * refers to it.
 */
import { isA } from 'tessaly/core/core.js'
import {
  type CreationOptions,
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

/** An action that runs another interaction, which a use names or a sequence diagram shows. */
function makeStep(activity: any, target: any, diagram: any, name: string, options: CreationOptions): any {
  const kind = { modelType: 'UMLAction', 'generate-name': name }
  const action = makeNamedModel(activity, 'nodes', kind)
  // Kind and target are set before completeModel, so the options are applied to an action that
  // already knows what it runs.
  completeModel(Object.assign(action, { kind: 'callBehavior', target }), options)
  const viewType = isA(target, 'UMLSequenceDiagram') ? 'UMLInteractionInlineView' : 'UMLInteractionUseView'
  const view = Object.assign(new type[viewType](), { model: action, _parent: diagram })
  placeView(view, options)
  completeView(view, options)
  return [action, view]
}

/** A new interaction goes beside the one that the diagram gives an overview of. */
function makeInteraction(activity: any, diagram: any, what: string): any {
  if (!isA(diagram, 'UMLInteractionOverviewDiagram'))
    throw `${what} should be placed in Interaction Overview Diagram`
  // Two levels are required: the activity must sit in an interaction, and that interaction needs a
  // parent of its own, because the new one joins the ownedElements there. An absent activity
  // leaves outer undefined instead of failing on the property access.
  const outer = activity?._parent
  if (!isA(outer, 'UMLInteraction') || !outer._parent) throw invalidParent(what)
  return makeNamedModel(outer._parent, 'ownedElements', { modelType: 'UMLInteraction' })
}

export const interactionUseInOverviewFn: ModelAndViewFunction = (activity, diagram, options) => {
  // This call also checks the diagram and the parents, so it has to come before activity._parent
  // is used as the owner of the use.
  const refersTo = makeInteraction(activity, diagram, 'InteractionUse')
  const use = makeNamedModel(activity._parent, 'fragments', { modelType: 'UMLInteractionUse' })
  Object.assign(use, { refersTo })
  const [action, view] = makeStep(activity, use, diagram, 'Action', options)
  app.engine.edit('add element', builder => {
    // The use refers to the interaction and the action targets the use, so they go in in that
    // order, with the view last.
    insertModel(builder, refersTo)
    insertModel(builder, use, 'fragments')
    insertModel(builder, action, 'nodes')
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(action, view)
}

export const interactionInOverviewFn: ModelAndViewFunction = (activity, diagram, options) => {
  const interaction = makeInteraction(activity, diagram, 'Interaction (inline)')
  const inner = makeNamedModel(interaction, 'ownedElements', { modelType: 'UMLSequenceDiagram' })
  // The sequence diagram gets no insert of its own below. It must hang in the interaction's
  // ownedElements before the interaction is inserted.
  interaction.ownedElements.push(inner)
  const [action, view] = makeStep(activity, inner, diagram, 'Actions', options)
  app.engine.edit('add element', builder => {
    insertModel(builder, interaction)
    insertModel(builder, action, 'nodes')
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(action, view)
}

export const dropOnOverview: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  const { x, y } = drop
  if (!isA(model, 'UMLInteractionUse', 'UMLInteraction', 'UMLSequenceDiagram')) {
    if (isA(model, 'Diagram')) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
    return showDropped(model, drop)
  }
  const activity = diagram._parent!
  const outer = activity._parent
  // A drop has one point, so both corners are the same: dropped at 40, 60, the place runs from 40,
  // 60 to 40, 60. Of the caller's options only the viewInitializer is kept.
  const place = { x1: x, y1: y, x2: x, y2: y, viewInitializer: options.viewInitializer }
  // A new use needs an interaction around the activity to hold it as a fragment. Without one, or
  // when a use or a sequence diagram is dropped, the action targets the dropped model directly.
  if (!isA(model, 'UMLInteraction') || !isA(outer, 'UMLInteraction')) {
    const [action, view] = makeStep(activity, model, diagram, 'Action', place)
    return addDrawn(action, view, 'nodes')
  }
  // Each drop wraps the interaction in a new use, so dropping the same interaction twice gives two
  // uses that refer to it.
  const use = Object.assign(new type.UMLInteractionUse(), { name: '', _parent: outer, refersTo: model })
  const [action, view] = makeStep(activity, use, diagram, 'Action', place)
  app.engine.edit('add element', builder => {
    insertModel(builder, use, 'fragments')
    insertModel(builder, action, 'nodes')
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(null, view)
}
