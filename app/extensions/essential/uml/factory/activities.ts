// What is drawn on activity diagrams belongs to lists of their activity.
import { isA, Point, type View } from 'tessaly/core/core.js'
import { distance, ptInRect2 } from 'tessaly/core/graphics/coord.js'
import { endBefore } from 'tessaly/core/views/line-ends.js'
import {
  type CreationOptions,
  invalidLink,
  invalidParent,
  joinsAny,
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
} from 'tessaly/notation/creation-steps.js'
import type { Creations } from 'tessaly/notation/creations.js'
import { dropOn, refuse, showDropped } from 'tessaly/notation/drops.js'
import { PIN_MINWIDTH } from '../views/constants.js'

/** Nodes that only an element of a class can own, in one of its lists. */
export const ownedBy =
  (kind: string, field: string, always: CreationOptions = {}) =>
  (id: string): [string, CreationOptions] => [
    id,
    {
      field,
      // As always is spread last, a field or precondition given there replaces the one set here.
      precondition({ parent }) {
        if (!isA(parent, kind)) throw invalidParent(id)
      },
      ...always,
    },
  ]

/**
 * Input and output expansion nodes share this model type and view type. Only the list that holds a
 * node, inputs or outputs, tells the two apart.
 */
const expansionNode = {
  modelType: 'UMLExpansionNode',
  viewType: 'UMLExpansionNodeView',
  modelInitializer: (node: any) => (node.name = ''),
}

/**
 * ownedBy answers a function of the id, so one rule can be mapped over a whole list of kinds.
 */
const nodes = [
  ...[
    ...['UMLAction', 'UMLObjectNode', 'UMLCentralBufferNode', 'UMLDataStoreNode', 'UMLActivityParameterNode'],
    ...['UMLInitialNode', 'UMLActivityFinalNode', 'UMLFlowFinalNode', 'UMLForkNode', 'UMLJoinNode'],
    ...['UMLMergeNode', 'UMLDecisionNode', 'UMLStructuredActivityNode', 'UMLExpansionRegion'],
  ].map(ownedBy('UMLActivity', 'nodes')),
  ownedBy('UMLActivity', 'nodes', { modelInitializer: node => (node.name = 'A') })(
    'UMLActivityEdgeConnector',
  ),
  ...['UMLActivityPartition', 'UMLInterruptibleActivityRegion'].map(ownedBy('UMLActivity', 'groups')),
  ownedBy('UMLAction', 'inputs')('UMLInputPin'),
  ownedBy('UMLAction', 'outputs')('UMLOutputPin'),
  ownedBy('UMLAction', 'inputs', expansionNode)('UMLInputExpansionNode'),
  ownedBy('UMLAction', 'outputs', expansionNode)('UMLOutputExpansionNode'),
]

/** The flow and its view, not yet in the project. */
function makeFlow(kind: string, activity: any, diagram: any, options: CreationOptions): [any, any] {
  // The caller does the inserting, so it may still change the ends: object flows and exception
  // handlers put pins in place of the actions set here.
  const { tailModel: source, headModel: target } = options
  const flow = Object.assign(new type[kind](), { _parent: activity, source, target })
  const view = Object.assign(new type[`${kind}View`](), { model: flow, _parent: diagram })
  connectView(view, options)
  return [completeModel(flow, options), completeView(view, options)]
}

function requireNodes(kind: string, options: CreationOptions): void {
  const isNode = (model: unknown) => isA(model, 'UMLPin', 'UMLActivityNode')
  if (!isNode(options.tailModel) || !isNode(options.headModel)) throw invalidLink(kind)
}

const flowFn =
  (kind: string): ModelAndViewFunction =>
  (activity, diagram, options) => {
    // Checked before anything is made, so a refused link leaves the project as it was.
    requireNodes(kind, options)
    return addDrawn(...makeFlow(kind, activity, diagram, options), 'edges')
  }

/** What new pins on one side of an action leave to each other. */
const PIN_STEP = PIN_MINWIDTH + 4

/** So many steps along its side from where an action is left on the way from one place to another. */
function pinPlace(home: View, from: Point, to: Point, step: number): Point {
  // The steps run along the side that the line crosses. With a box from (0, 0) to (100, 50), a
  // line that leaves at (100, 25) has step 1 at (100, 25 + PIN_STEP); one that leaves through the
  // top at (60, 0) has it at (60 + PIN_STEP, 0). Step 0 is the crossing itself.
  const box = home.getBoundingBox()
  const { x, y } = endBefore(box, from, to)
  const isBeside = x <= box.x1 || x >= box.x2
  return isBeside ? new Point(x, y + step * PIN_STEP) : new Point(x + step * PIN_STEP, y)
}

/** The place where no pin lies yet, nearest to the one so many steps away. */
function freeStep(home: View, from: Point, to: Point, wanted = 0, others: Point[] = []): number {
  // The others are places already chosen for pins that the action doesn't contain yet.
  const pins = [...others, ...home.containedViews.map(pin => pin.getBoundingBox().getCenter())]
  // The sort is stable, so of two steps equally far from the wanted one, the earlier in the list
  // wins. Wanted 0 keeps the order as written; wanted 1 gives 1, 0, 2, -1, 3, -2, -3.
  const steps = [0, 1, -1, 2, -2, 3, -3].toSorted((a, b) => Math.abs(a - wanted) - Math.abs(b - wanted))
  const isFree = (step: number) => {
    const place = pinPlace(home, from, to, step)
    // A step can run past the corner of a small action, so the place must also lie in its box.
    return ptInRect2(place, home.getBoundingBox()) && pins.every(pin => distance(pin, place) >= PIN_MINWIDTH)
  }
  // Step 0 is a valid find, which is why this tests with ?? and not ||. When all seven steps are
  // taken, the pin goes to step 0 and may cover another.
  return steps.find(isFree) ?? 0
}

/** A pin at the border of an action. */
function makePin(kind: 'UMLInputPin' | 'UMLOutputPin', home: any, diagram: any, { x, y }: Point): [any, any] {
  // The model belongs to the action, but the view belongs to the diagram and has the action's view
  // only as its container.
  const pin = Object.assign(new type[kind](), { _parent: home.model })
  const view = Object.assign(new type[`${kind}View`](), { model: pin, _parent: diagram, containerView: home })
  view.initialize(null, x, y, x, y)
  return [pin, view]
}

/** The places where a gesture began and ended; without one, the middles of what it would have joined. */
function endsOfGesture({ tailView, headView, x1, y1, x2, y2 }: CreationOptions): [Point, Point] {
  // Each end is decided by itself, and compared with undefined because 0 is a proper coordinate.
  const place = (view: any, x?: number, y?: number) =>
    x === undefined || y === undefined ? view.getCenter() : new Point(x, y)
  return [place(tailView, x1, y1), place(headView, x2, y2)]
}

/** Between two actions, objects flow from pin to pin. */
const objectFlowFn: ModelAndViewFunction = (activity, diagram, options) => {
  requireNodes('UMLObjectFlow', options)
  const [flow, view] = makeFlow('UMLObjectFlow', activity, diagram, options)
  const [start, end] = endsOfGesture(options)
  const [tailView, headView] = [options.tailView!, options.headView!]
  const step = freeStep(tailView, start, end)
  const from = pinPlace(tailView, start, end, step)
  // The head looks for its pin from the opposite direction and prefers the step taken at the tail.
  // The new output pin is passed along since no view contains it yet, which matters when a flow
  // leads from an action back to itself.
  const to = pinPlace(headView, end, start, freeStep(headView, end, start, step, [from]))
  const [output, outputView] = makePin('UMLOutputPin', tailView, diagram, from)
  const [input, inputView] = makePin('UMLInputPin', headView, diagram, to)
  // Places and pins are worked out in any case but used only between two actions. With another
  // node or a pin at an end, the flow keeps the ends that makeFlow gave it and the new pins are
  // dropped.
  const hasPins = joinsAny(['UMLAction'], options)
  if (hasPins) {
    Object.assign(flow, { source: output, target: input })
    Object.assign(view, { tail: outputView, head: inputView })
  }
  // Pins and flow go in with a single edit, the pins ahead of the flow that refers to them.
  app.engine.edit('Create ObjectFlow', builder => {
    if (hasPins) {
      insertModel(builder, output, 'outputs')
      insertModel(builder, input, 'inputs')
      insertView(builder, outputView)
      insertView(builder, inputView)
    }
    insertModel(builder, flow, 'edges')
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(flow, view)
}

/** The action that handles the exception takes it at a pin. */
const exceptionHandlerFn: ModelAndViewFunction = (activity, diagram, options) => {
  if (!joinsAny(['UMLAction'], options)) throw invalidLink('UMLExceptionHandler')
  const [headView, headModel] = [options.headView!, options.headModel]
  const [start, end] = endsOfGesture(options)
  // End and start are swapped, so the pin lies where the line enters the action at the head.
  const place = pinPlace(headView, end, start, freeStep(headView, end, start))
  const [pin, pinView] = makePin('UMLInputPin', headView, diagram, place)
  const [handler, view] = makeFlow('UMLExceptionHandler', activity, diagram, options)
  // makeFlow has set the action at the head as target. The pin takes that role, and the action is
  // kept as the body of the handler.
  Object.assign(handler, { target: pin, handlerBody: headModel })
  view.head = pinView
  app.engine.edit('Create ExceptionHandler', builder => {
    insertModel(builder, pin, 'inputs')
    insertView(builder, pinView)
    insertModel(builder, handler, 'edges')
    insertView(builder, view)
  })
  return app.factory.triggerElementCreated(handler, view)
}

/**
 * Pins are shown only on the action that owns them, activities turn into actions, and everything
 * else takes the default way.
 */
const dropOnActivity: ViewOfFunction = (model, diagram, options) => {
  const drop = dropOn(diagram, options)
  const { containerView: home, x, y } = drop
  if (isA(model, 'UMLInputPin', 'UMLOutputPin')) {
    if (isA(home, 'UMLActionView') && home.model === model._parent) return showDropped(model, drop, home)
    return refuse("Pin should be dropped on it's parent Action")
  }
  if (!isA(model, 'UMLActivity')) return app.factory.defaultViewOnDiagramFn(model, diagram, options)
  // The activity itself gets no view. A nameless action that refers to it is added to the
  // diagram's parent, and a second drop adds a second action.
  const action = Object.assign(new type.UMLAction(), {
    name: '',
    subactivity: model,
    _parent: diagram._parent,
  })
  const view = Object.assign(new type.UMLActionView(), { model: action, _parent: diagram })
  view.initialize(null, x, y, x, y)
  return addDrawn(action, completeView(view, options), 'nodes')
}

export const activityCreations: Creations = {
  diagrams: {
    UMLActivityDiagram: [
      { for: 'UMLActivity' },
      { for: 'Element', inside: ['UMLActivity'], countsInside: true },
    ],
  },
  models: ['UMLActivity', 'UMLAction', 'UMLInteraction'],
  nodes,
  functions: {
    UMLControlFlow: flowFn('UMLControlFlow'),
    UMLActivityInterrupt: flowFn('UMLActivityInterrupt'),
    UMLObjectFlow: objectFlowFn,
    UMLExceptionHandler: exceptionHandlerFn,
  },
  drops: { UMLActivityDiagram: dropOnActivity },
}
