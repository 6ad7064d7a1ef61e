// What is drawn on statecharts belongs to the first region of their state machine.
import { type Diagram, isA } from 'tessaly/core/core.js'
import {
  type CreationOptions,
  invalidLink,
  invalidParent,
  joinsAny,
  type ModelAndViewFunction,
  type ModelFunction,
  requireModelAsParent,
  type ViewOfFunction,
} from 'tessaly/notation/creation-options.js'
import {
  addDrawn,
  completeModel,
  completeView,
  connectView,
  insertModel,
  insertView,
  makeNamedModel,
} from 'tessaly/notation/creation-steps.js'
import type { Creations } from 'tessaly/notation/creations.js'
import { dropOn, refuse, showDropped } from 'tessaly/notation/drops.js'

/** Without a region, nothing in a state machine can be drawn. */
export function addRegion(owner: any): any {
  // Pushes straight into the array without an edit, so it is meant for an owner that is not
  // inserted yet. It works for machines and states alike, and returns the owner so that calls can
  // be nested.
  owner.regions.push(Object.assign(new type.UMLRegion(), { _parent: owner }))
  return owner
}

export const stateMachineFn: ModelFunction = (parent, field, options) => {
  requireModelAsParent({ parent, modelType: 'StateMachine' })
  // The options are spread first, so they can't override the model type.
  const machine = addRegion(makeNamedModel(parent, field, { ...options, modelType: 'UMLStateMachine' }))
  const added = app.engine.addModel(parent, field, machine)
  app.factory.triggerElementCreated(added, null)
  return added
}

function regionOf(machine: any, kind: string): any {
  // Gives false for a parent that is no state machine and undefined for a machine without regions;
  // both end in the error below. The kind serves only as the name in that error.
  const region = isA(machine, 'UMLStateMachine') && machine.regions[0]
  if (!region) throw invalidParent(kind)
  return region
}

/** Makes a view at the gesture's rectangle, or as small as can be at its end. */
function viewAt(kind: string, model: any, diagram: Diagram, options: CreationOptions, isPoint: boolean): any {
  const { x1 = 0, y1 = 0, x2 = 0, y2 = 0, containerView = null } = options
  const view = Object.assign(new type[kind](), { model, _parent: diagram, containerView })
  // For a point the end is used twice: a drag from 10, 10 to 60, 40 starts the view at 60, 40 with
  // no extent. Otherwise the same drag gives the full rectangle from 10, 10 to 60, 40.
  view.initialize(null, ...(isPoint ? [x2, y2] : [x1, y1]), x2, y2)
  return completeView(view, options)
}

const stateFn: ModelAndViewFunction = (machine, diagram, options) => {
  const region = regionOf(machine, 'State')
  // These two options are not part of CreationOptions, hence the cast. The drop of a state machine
  // passes its submachine this way.
  const { regionCount = 0, submachine = null } = options as { regionCount?: number; submachine?: unknown }
  const state = makeNamedModel(region, 'vertices', { ...options, modelType: 'UMLState' })
  state.submachine = submachine
  // A regionCount of 2 gives the state two regions; with the default of 0 it gets none. They are
  // in place before the state is inserted.
  for (let i = 0; i < regionCount; i++) addRegion(state)
  return addDrawn(
    state,
    viewAt('UMLStateView', state, diagram, { ...options, containerView: null }, false),
    'vertices',
  )
}

/** Signs have no names. */
const vertexFn =
  (kind: string, begin?: (vertex: any, options: CreationOptions) => void): ModelAndViewFunction =>
  (machine, diagram, options) => {
    // Cuts the prefix off for the error text: UMLFinalState is reported as FinalState.
    const region = regionOf(machine, kind.slice('UML'.length))
    const vertex = Object.assign(new type[kind](), { _parent: region })
    // Runs before completeModel, so the vertex has its own fields by the time the options are
    // applied to it.
    begin?.(vertex, options)
    completeModel(vertex, options)
    // The view class is found by adding View to the kind, so UMLPseudostate needs a
    // UMLPseudostateView in type. The container is cleared, and only the end point of the gesture
    // counts.
    const view = viewAt(`${kind}View`, vertex, diagram, { ...options, containerView: null }, true)
    return addDrawn(vertex, view, 'vertices')
  }

/** The new state runs a state machine of its own, beside the one that is drawn. */
const submachineStateFn: ModelAndViewFunction = (machine, diagram, options) => {
  // Checks the machine before its parent is used to hold the submachine.
  const region = regionOf(machine, 'State')
  const named = (parent: any, field: string, modelType: string) =>
    makeNamedModel(parent, field, { modelType })
  const submachine = addRegion(named(machine._parent, 'ownedElements', 'UMLStateMachine'))
  const state = completeModel(Object.assign(named(region, 'vertices', 'UMLState'), { submachine }), options)
  const view = viewAt('UMLStateView', state, diagram, options, false)
  app.engine.edit('Create SubmachineState', builder => {
    // The state refers to the submachine, so the submachine goes in first; one edit keeps the two
    // and the view together.
    insertModel(builder, submachine)
    insertModel(builder, state, 'vertices')
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(state, view)
}

const connectionPointReferenceFn: ModelAndViewFunction = (state, diagram, options) => {
  if (!isA(state, 'UMLState')) throw invalidParent('ConnectionPointReference')
  const point = completeModel(
    Object.assign(new type.UMLConnectionPointReference(), { _parent: state }),
    options,
  )
  // The options keep their containerView here, unlike for plain states and vertices, so a state
  // view that is given there stays the container of the point.
  return addDrawn(
    point,
    viewAt('UMLConnectionPointReferenceView', point, diagram, options, true),
    'connections',
  )
}

const transitionFn: ModelAndViewFunction = (machine, diagram, options) => {
  if (!joinsAny(['UMLVertex'], options)) throw invalidLink('Transition')
  // The transition goes into the first region of the drawn machine, also when the vertices it
  // joins lie in other regions.
  const region = regionOf(machine, 'Transition')
  const { tailModel: source, headModel: target } = options
  const transition = Object.assign(new type.UMLTransition(), { _parent: region, source, target })
  const view = Object.assign(new type.UMLTransitionView(), { model: transition, _parent: diagram })
  completeModel(transition, options)
  // Connecting the view needs the tail and head views from the options, and comes before
  // completeView and the insert.
  connectView(view, options)
  return addDrawn(transition, completeView(view, options), 'transitions')
}

const dropOnStatechart: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  const { containerView: home, x, y } = drop
  if (isA(model, 'UMLConnectionPointReference')) {
    // The view under the drop must show the very state that owns the reference; another state's
    // view is refused.
    const isOwner = isA(home, 'UMLStateView') && home.model === model._parent
    if (isOwner) return showDropped(model, drop, home)
    return refuse("ConnectionPointReference should be dropped on it's parent State")
  }
  if (!isA(model, 'UMLStateMachine')) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
  const place = { x1: x, y1: y, x2: x, y2: y }
  // A dropped machine is not drawn itself. The factory is asked for a new state at the drop point,
  // with the machine as its submachine.
  return app.factory.createModelAndView({
    id: 'UMLState',
    parent: diagram._parent,
    diagram,
    ...place,
    submachine: model,
  })
}

/**
 * The keys under functions are the ids that the factory is asked for, as UMLState is in the drop
 * above, so the two must be changed together.
 */
export const stateCreations: Creations = {
  diagrams: {
    UMLStatechartDiagram: [
      { for: 'UMLStateMachine' },
      {
        for: 'Element',
        inside: ['UMLStateMachine'],
        countsInside: true,
        begins: { UMLStateMachine: addRegion },
      },
    ],
  },
  models: [['UMLStateMachine', stateMachineFn], 'UMLState', 'UMLRegion', 'UMLEvent'],
  functions: {
    UMLState: stateFn,
    UMLSubmachineState: submachineStateFn,
    UMLPseudostate: vertexFn('UMLPseudostate', (vertex, { pseudostateKind = 'initial' }) => {
      // Without a pseudostateKind in the options the vertex becomes an initial one.
      vertex.kind = pseudostateKind
    }),
    UMLFinalState: vertexFn('UMLFinalState'),
    UMLConnectionPointReference: connectionPointReferenceFn,
    UMLTransition: transitionFn,
  },
  drops: { UMLStatechartDiagram: dropOnStatechart },
}
