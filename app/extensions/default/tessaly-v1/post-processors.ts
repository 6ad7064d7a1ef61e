import type { Form } from './old-file.js'
import { get, postprocessors, refTo } from './reader.js'
import { attach, make, partOf } from './rows.js'

/**
 * What the older model holds in another way than ours. The order counts: lifelines show the roles that objects have
 * become, activities take over the region of their top state, and views follow their elements.
 */
export function registerPostprocessors(): void {
  postprocessors.push(
    ['Diagram', placeViews],
    ['UMLInterfaceRealization', becomeComponentRealization],
    ['UMLInterfaceRealizationView', followComponentRealization],
    ['UMLExtendView', turnExtend],
    ['UMLObject', becomeRole],
    ['UMLLink', becomeConnector],
    ['UMLLinkView', followConnector],
    ['UMLCollaboration', moveRoles],
    ['UMLColObjectView', decideObjectView],
    ['UMLPartView', ownPart],
    ['UMLSeqLifelineView', addLifeline],
    ['UMLCommLifelineView', addLifeline],
    ['UMLInteraction', joinLifelines],
    ['UMLStateMachine', addRegionOfMachine],
    ['UMLState', addRegionOfState],
    ['UMLTransition', countAtEnds],
    ['UMLPseudostate', decideSynchronization],
    ['UMLActivity', fillActivity],
    ['UMLPseudostate', decideDecision],
    ['UMLPseudostateView', followControlNode],
    ['UMLTransitionView', followFlow],
    ['UMLControlFlowView', decideFlow],
    ['Diagram', completeViews],
    ['UMLStateView', moveIntoRegion],
    ['UMLPseudostateView', moveIntoRegion],
    ['UMLFinalStateView', moveIntoRegion],
  )
}

/** Nothing for what the file doesn't hold. */
const find = (reference?: { $ref: string } | null) => (reference ? get(reference.$ref) : undefined)

const isKind = (form: Form | undefined, kind: string) => !!form && app.metamodels.isKindOf(form._type, kind)

/** Adds forms to a list of another one, which owns them from now on. */
function give(owner: Form, list: string, forms: Form[]): void {
  for (const form of forms) form._parent = refTo(owner._id)
  owner[list] = [...(owner[list] ?? []), ...forms]
}

/**
 * Diagrams own the views that others contain, too. Each follows its container, which would hide it otherwise, and lines
 * follow what they join. System boundaries lie behind the views beside them.
 */
function placeViews(diagram: Form): void {
  const views: Form[] = []
  const place = (siblings: Form[], container?: Form) => {
    for (const view of siblings.toSorted((a, b) => Number(!!b.isBoundary) - Number(!!a.isBoundary))) {
      const contents: Form[] = view.containedViews ?? []
      view.containerView = container && refTo(container._id)
      view.containedViews = contents.map(each => refTo(each._id))
      views.push(view)
      place(contents, view)
    }
  }
  place(diagram.ownedViews ?? [])
  const places = new Map(views.map(({ _id }, place) => [_id, place]))
  const isEarly = ({ head, tail }: Form, place: number) =>
    [head, tail].some(end => places.get(end?.$ref)! > place)
  diagram.ownedViews = []
  give(diagram, 'ownedViews', [
    ...views.filter((view, place) => !isEarly(view, place)),
    ...views.filter(isEarly),
  ])
}

function becomeComponentRealization(realization: Form): void {
  if (isKind(find(realization.target), 'UMLComponent')) realization._type = 'UMLComponentRealization'
}

function followComponentRealization(view: Form): void {
  if (find(view.model)?._type === 'UMLComponentRealization') view._type = 'UMLComponentRealizationView'
}

/** It leads from the use case at the tail of its view. */
function turnExtend(view: Form): void {
  const extend = find(view.model)
  if (!extend || find(view.tail)?.model?.$ref !== extend.target?.$ref) return
  ;[extend.source, extend.target] = [extend.target, extend.source]
}

const isInCollaboration = (form: Form) => find(form._parent)?._type === 'UMLCollaboration'

function becomeRole(object: Form): void {
  if (!isInCollaboration(object)) return
  object._type = 'UMLAttribute'
  object.type = object.classifier
  if (object.isMultiInstance) object.multiplicity = '0..*'
}

function becomeConnector(link: Form): void {
  if (!isInCollaboration(link)) return
  link._type = 'UMLConnector'
  for (const end of [link.end1, link.end2]) {
    if (end) Object.assign(end, { _type: 'UMLConnectorEnd', reference: end.instance })
  }
}

function followConnector(view: Form): void {
  if (find(view.model)?._type === 'UMLConnector') view._type = 'UMLConnectorView'
}

function moveRoles(collaboration: Form): void {
  const isRole = (each: Form) => each._type === 'UMLAttribute'
  const owned: Form[] = collaboration.ownedElements ?? []
  give(collaboration, 'attributes', owned.filter(isRole))
  collaboration.ownedElements = owned.filter(each => !isRole(each))
}

function decideObjectView(view: Form): void {
  if (find(view._parent)?._type === 'UMLCommunicationDiagram') view._type = 'UMLCommLifelineView'
  else view._type = find(view.model)?._type === 'UMLAttribute' ? 'UMLPartView' : 'UMLObjectView'
}

/** Parts were solid boxes, as only those are now that belong to their whole. */
function ownPart(view: Form): void {
  const part = find(view.model)
  if (part) part.aggregation = 'composite'
}

/** Every view has a lifeline of its own. */
function addLifeline(view: Form): void {
  const role = find(view.model)
  const interaction = find(find(view._parent)?._parent)
  if (!role || interaction?._type !== 'UMLInteraction') return
  const { name, stereotype, visibility } = role
  const represent = refTo(role._id)
  const lifeline = make('UMLLifeline', interaction._id, { name, stereotype, visibility, represent })
  give(interaction, 'participants', [lifeline])
  view.model = refTo(lifeline._id)
}

/** Messages of older files lead from one role to another. */
function joinLifelines({ messages = [], participants = [] }: Form): void {
  const lifelines = new Map(participants.map((each: Form) => [each.represent.$ref, refTo(each._id)]))
  for (const message of messages) {
    const [source, target] = [message.source, message.target].map(each => lifelines.get(each?.$ref))
    if (source && target) Object.assign(message, { source, target })
  }
}

/** The top state itself is gone. */
function addRegionOfMachine(machine: Form): void {
  if (machine.__top) addRegion(machine, machine.__top, machine.__transitions)
}

function addRegionOfState(state: Form): void {
  if (state.isComposite) addRegion(state, state)
}

function addRegion(owner: Form, state: Form, transitions: Form[] = []): void {
  const region = make('UMLRegion', owner._id, {})
  give(region, 'vertices', state.__subvertices ?? [])
  give(region, 'transitions', transitions)
  delete state.__subvertices
  give(owner, 'regions', [region])
}

/** `surplus` tells how many more transitions lead to a state than away from it. */
function countAtEnds({ source, target }: Form): void {
  for (const [end, by] of [
    [find(source), -1],
    [find(target), 1],
  ] as const) {
    if (end) end.surplus = (end.surplus ?? 0) + by
  }
}

function decideSynchronization(pseudostate: Form): void {
  if (pseudostate.kind === 0) pseudostate.kind = pseudostate.surplus > 0 ? 'join' : 'fork'
}

const controlNodes = new Map<unknown, string>([
  ['initial', 'UMLInitialNode'],
  ['join', 'UMLJoinNode'],
  ['fork', 'UMLForkNode'],
  ['terminate', 'UMLFlowFinalNode'],
  [1, 'UMLDecisionNode'],
])

function fillActivity(activity: Form): void {
  give(activity, 'nodes', activity.__top?.regions?.[0].vertices ?? [])
  give(activity, 'edges', activity.__transitions ?? [])
  for (const edge of activity.edges) edge._type = 'UMLControlFlow'
  for (const node of activity.nodes) {
    if (node._type === 'UMLPseudostate') node._type = controlNodes.get(node.kind) ?? node._type
    else if (node._type === 'UMLFinalState') node._type = 'UMLActivityFinalNode'
  }
}

function decideDecision(pseudostate: Form): void {
  if (pseudostate.kind === 1) pseudostate.kind = 'choice'
}

const isOfActivity = (view: Form) => find(view._parent)?._type === 'UMLActivityDiagram'

function followControlNode(view: Form): void {
  if (isOfActivity(view) && isKind(find(view.model), 'UMLControlNode')) view._type = 'UMLControlNodeView'
}

function followFlow(view: Form): void {
  if (isOfActivity(view)) view._type = 'UMLControlFlowView'
}

function decideFlow(view: Form): void {
  const flow = find(view.model)
  if (![flow?.source, flow?.target].some(each => isKind(find(each), 'UMLObjectNode'))) return
  view._type = 'UMLObjectFlowView'
  flow!._type = 'UMLObjectFlow'
}

/** What a view of a class is like where older files say nothing. */
interface Example {
  type: string
  values: [field: string, value: unknown][]
  parts: [field: string, part: Example][]
}

/** As in new views: the metamodel's defaults, which the reader takes, would change these. */
const completed = [
  'containerChangeable',
  'suppressAttributes',
  'edgePosition',
  'horizontalAlignment',
  'verticalAlignment',
]

function exampleOf(view: any): Example {
  const attributes = app.metamodels.attributesOf(view.getClassName())
  return {
    type: view.getClassName(),
    values: attributes
      .filter(each => completed.includes(each.name) && view[each.name] !== each.default)
      .map(({ name }) => [name, view[name]]),
    parts: attributes.filter(each => each.embedded).map(({ name }) => [name, exampleOf(view[name])]),
  }
}

function completeViews(diagram: Form): void {
  const examples = new Map<string, Example>()
  for (const view of diagram.ownedViews) {
    const { _type } = view
    if (type[_type] && !examples.has(_type)) examples.set(_type, exampleOf(new type[_type]()))
    if (examples.has(_type)) complete(view, examples.get(_type)!)
  }
}

/** The fields decide which parts there are, in which order and of which classes: labels were of other ones. */
function complete(view: Form, { type, values, parts }: Example): void {
  view._type = type
  for (const [field, value] of values) view[field] ??= value
  view.subViews = parts.map(([field, example]) => {
    const part = partOf(view, field) ?? make(example.type, view._id, {})
    view[field] = refTo(part._id)
    complete(part, example)
    return part
  })
}

/** What a composite state contains lies in the view of its region. */
function moveIntoRegion(view: Form): void {
  const container = find(view.containerView)
  const region = find(container?.model)?.regions?.[0]
  const compartment = container && partOf(container, 'decompositionCompartment')
  if (!region || !compartment) return
  if (compartment.subViews.length === 0) {
    const model = refTo(region._id)
    attach(compartment, make('UMLRegionView', compartment._id, { model, containedViews: [] }))
  }
  const [regionView] = compartment.subViews
  container.containedViews = container.containedViews.filter((each: any) => each.$ref !== view._id)
  regionView.containedViews.push(refTo(view._id))
  view.containerView = refTo(regionView._id)
}
