// What all diagrams of interactions share: who takes part, and what they say to each other.
import { isA } from 'tessaly/core/core.js'
import {
  type CreationOptions,
  invalidLink,
  invalidParent,
  type ModelAndViewFunction,
} from 'tessaly/notation/creation-options.js'
import {
  completeModel,
  completeView,
  connectView,
  insertModel,
  insertView,
  makeNamedModel,
  placeView,
} from 'tessaly/notation/creation-steps.js'
import { iconOfType } from '../views/lifelines.js'

/**
 * How lifelines are drawn in one kind of diagram. addLifeline treats a missing width or height as
 * 0, which means no lower limit.
 */
interface LifelineKind {
  view: string
  /** The least size of one that is drawn. */
  width?: number
  height?: number
  /**
   * When set, drawing has to start on a UMLTimingFrameView, which then becomes the container of
   * the lifeline's view.
   */
  isInFrame?: boolean
}

/** By the class of the diagram. */
const lifelines: Record<string, LifelineKind> = {
  UMLSequenceDiagram: { view: 'UMLSeqLifelineView', height: 200 },
  UMLCommunicationDiagram: { view: 'UMLCommLifelineView', width: 100, height: 30 },
  UMLTimingDiagram: { view: 'UMLTimingLifelineView', width: 200, isInFrame: true },
}

/**
 * The role is an attribute of the interaction's parent, not of the interaction, so that parent
 * must exist. Nothing is inserted here; addLifeline does that later. The given fields are assigned
 * last and win over what makeNamedModel has set.
 */
const newRole = (interaction: any, fields = {}) =>
  Object.assign(
    makeNamedModel(interaction._parent, 'attributes', {
      modelType: 'UMLAttribute',
      'generate-name': 'Role',
    }),
    fields,
  )

function newLifeline(interaction: any, role: any, options: CreationOptions): any {
  const lifeline = makeNamedModel(interaction, 'participants', { modelType: 'UMLLifeline' })
  return completeModel(Object.assign(lifeline, { represent: role }), options)
}

/** A drawn lifeline brings the role that it stands for. */
export const lifelineFn: ModelAndViewFunction = (interaction, diagram, options) => {
  // A diagram class that the table lacks gives undefined here and ends in the same error as a
  // wrong parent.
  const kind = lifelines[diagram.getClassName()]
  // The interaction's parent has to be a classifier because the new role goes into its attributes.
  const isAllowed = isA(interaction, 'UMLInteraction') && isA(interaction._parent, 'UMLClassifier')
  if (!kind || !isAllowed) throw invalidParent('UMLLifeline')
  const { tailView } = options
  if (kind.isInFrame && !isA(tailView, 'UMLTimingFrameView')) {
    throw 'UMLLifeline should be placed inside a frame in Timing Diagram'
  }
  const role = newRole(interaction)
  const lifeline = newLifeline(interaction, role, options)
  // Outside timing diagrams the container is reset to null, whatever the options carry.
  const containerView = kind.isInFrame ? tailView : null
  const view = addLifeline(diagram, role, lifeline, { ...options, containerView })
  return app.factory.triggerElementCreated(lifeline, view)
}

/** What is dropped takes part: a classifier in a new role, a role or a lifeline as it is. */
export function dropAsLifeline(dropped: any, diagram: any, options: CreationOptions): any {
  const { x = 0, y = 0, containerView = null } = options
  const interaction = diagram._parent
  const isLifeline = isA(dropped, 'UMLLifeline')
  const isRole = isA(dropped, 'UMLAttribute')
  // A dropped class gives a new role with that class as its type, and a dropped attribute is the
  // role itself. For a dropped lifeline the role stays null, and addLifeline then inserts none.
  const role = isLifeline ? null : isRole ? dropped : newRole(interaction, { type: dropped })
  const lifeline = isLifeline ? dropped : newLifeline(interaction, role, {})
  // Takes the place of the caller's viewInitializer and calls that one last, so the caller can
  // still change the icon display. A lifeline that represents nothing is left as it is.
  const showAsIcon = (view: any) => {
    if (iconOfType(lifeline.represent?.type)) view.stereotypeDisplay = 'icon'
    options.viewInitializer?.(view)
  }
  const place = { x1: x, y1: y, x2: x, y2: y, containerView, viewInitializer: showAsIcon }
  return app.factory.triggerElementCreated(null, addLifeline(diagram, role, lifeline, place))
}

function addLifeline(diagram: any, role: any, lifeline: any, options: CreationOptions): any {
  const { containerView = null } = options
  const { view: viewType, width = 0, height = 0 } = lifelines[diagram.getClassName()]
  const view = Object.assign(new type[viewType](), { model: lifeline, _parent: diagram, containerView })
  const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = options
  // A gesture below the least size is stretched from its start point. In a communication diagram,
  // a drag from 50, 50 to 90, 120 is 40 wide, less than 100, so x2 becomes 150; its height of 70
  // is over 30, so y2 stays 120. A drop has no extent and gets the least size.
  placeView(view, {
    ...options,
    x2: Math.abs(x2 - x1) < width ? x1 + width : x2,
    y2: Math.abs(y2 - y1) < height ? y1 + height : y2,
  })
  completeView(view, options)
  // Dropped roles and lifelines can be in the project already, and inserting them again must be
  // avoided. The repository is asked by _id; null counts as not new.
  const isNew = (model: any) => model && !app.repository.get(model._id)
  app.engine.edit('add element', builder => {
    // The role goes in before the lifeline, whose represent field points at it.
    if (isNew(role)) insertModel(builder, role, 'attributes')
    if (isNew(lifeline)) insertModel(builder, lifeline, 'participants')
    insertView(builder, view)
  })
  return view
}

/** A message between two elements, not yet in the project. */
export function makeMessage(interaction: any, source: any, target: any, options: CreationOptions): any {
  const message = makeNamedModel(interaction, 'messages', { modelType: 'UMLMessage' })
  const { connector = null } = options
  return completeModel(Object.assign(message, { source, target, connector }), options)
}

/** Its arrow between two views, which the options name. */
export function makeArrow(kind: string, message: any, diagram: any, options: CreationOptions): any {
  // The class is looked up by name in type, so kind must be the exact name of a view class. The
  // arrow is connected before completeView applies the options.
  const view = Object.assign(new type[kind](), { model: message, _parent: diagram })
  connectView(view, options)
  return completeView(view, options)
}

export function requireInteraction(parent: unknown, kind: string): void {
  if (!isA(parent, 'UMLInteraction')) throw invalidParent(kind)
}

/** Each kind of diagram has its own way; others refuse. */
export const byDiagram =
  (id: string, ways: Record<string, ModelAndViewFunction>): ModelAndViewFunction =>
  (parent, diagram, options) => {
    // The class name is read at each call, so one function can serve several kinds of diagram
    // under the same id.
    const way = ways[diagram.getClassName()]
    if (!way) throw invalidLink(id)
    return way(parent, diagram, options)
  }
