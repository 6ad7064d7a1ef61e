/*
 * Carries out the BPMN commands that add or assign elements around a given view, through a table
 * from command names to functions. Lanes and boundary events get a place computed from the views
 * already there, and addNode or addInside creates them. The choreography commands work on the
 * model instead: one creates a participant, the others let the user pick one in a dialog and store
 * it through the engine. Neighbours such as messages are only described as data, which
 * neighbourCommands turns into functions.
 */
import { EdgeView, type Element, isA, Point } from 'tessaly/core/core.js'
import { distance } from 'tessaly/core/graphics/coord.js'
import {
  addInside,
  addNode,
  type CommandTable,
  insertModel,
  type Neighbour,
  neighbourCommands,
  newFromTemplate,
} from 'tessaly/notation/notation.js'
import type { BPMNActivityView } from './views/activities.js'
import { EVENT_SIZE } from './views/events.js'
import type { BPMNPoolView } from './views/swimlanes.js'

/**
 * Both message commands share this description. The one below passes an initializer that fills the
 * message grey, the one above passes none.
 */
const message = (side: 'above' | 'below', viewInitializer?: (view: any) => void): Neighbour => ({
  node: 'BPMNMessage',
  side,
  edge: 'BPMNMessageLink',
  incoming: true,
  nodeOptions: { viewInitializer },
  edgeOptions: { viewInitializer: edge => (edge.lineStyle = EdgeView.LS_RECTILINEAR) },
})

/**
 * The neighbour commands are spread last, so they would win over an entry of the same name.
 */
export const commands: CommandTable = {
  'bpmn:new-from-template': newFromTemplate(new URL('.', import.meta.url)),
  'bpmn:add-lane': addLane,
  'bpmn:add-boundary-event': addBoundaryEvent,
  'bpmn:add-event-definition': ({ id, view, parent = view.model, field = 'eventDefinitions' }: any) =>
    app.factory.createModel({ id, parent, field }),
  'bpmn:create-choreography-participant': createParticipant,
  'bpmn:assign-choreography-participant': assignParticipant,
  'bpmn:assign-choreography-initiating-participant': assignInitiator,
  ...neighbourCommands({
    'bpmn:add-choreography-initiating-message': message('above'),
    'bpmn:add-choreography-return-message': message('below', view => (view.fillColor = '#c6c6c6')),
    'bpmn:add-text-annotation': {
      node: 'BPMNTextAnnotation',
      side: 'below',
      edge: 'BPMNAssociation',
      incoming: true,
      nodeOptions: { 'model-init': { text: 'Text annotation' } },
    },
  }),
}

/** The new lane begins beyond all others, and so becomes the last one. */
function addLane({ view }: { view: BPMNPoolView }): any {
  // The pool itself is in the list, so there is a corner even without lanes. With a pool ending at
  // 600, 300 and a lane ending at 600, 200, the new lane starts at 600, 300.
  const x1 = Math.max(...[view, ...view.lanes].map(each => each.right))
  const y1 = Math.max(...[view, ...view.lanes].map(each => each.bottom))
  return addNode('BPMNLane', { parent: view.model, containerView: view, x1, y1, x2: x1, y2: y1 })
}

/** Below, the event's own name has room, and at the corners it covers none of the activity's. */
function addBoundaryEvent({ view }: { view: BPMNActivityView }): any {
  // Tries the lower right, lower left and lower middle, then the same on the upper edge. For an
  // activity from 100, 50 to 180, 100 the first place is 180, 100 and the third 140, 100.
  const { left, top, right, bottom, containedViews } = view
  const middle = Math.round((left + right) / 2)
  const places = [bottom, top].flatMap(y => [right, left, middle].map(x => new Point(x, y)))
  const isFree = (place: Point) =>
    !containedViews.some(each => distance(each.getBoundingBox().getCenter(), place) < EVENT_SIZE)
  // A place is taken if the centre of any contained view is nearer than the size of an event. When
  // all six are taken, addInside gets no place at all.
  const place = places.find(isFree)
  if (!place) return addInside(view, 'BPMNBoundaryEvent')
  // The place is the centre of the event, so its corner lies half an event further left and up.
  const [x, y] = [place.x - EVENT_SIZE / 2, place.y - EVENT_SIZE / 2]
  return addInside(view, 'BPMNBoundaryEvent', { x1: x, y1: y, x2: x, y2: y })
}

function createParticipant({ view: { model }, field }: any): void {
  // The participant gets the parent of the activity and so becomes its sibling; the activity only
  // refers to it.
  const participant = Object.assign(new type.BPMNParticipant(), {
    name: 'Participant',
    _parent: model._parent,
  })
  // Both steps belong to one edit, so the participant and the reference to it enter the project
  // together.
  app.engine.edit('add participant', builder => {
    insertModel(builder, participant)
    builder.fieldInsert(model, field, participant)
  })
}

async function assignParticipant({ view: { model }, field }: any): Promise<void> {
  const participant = await pick(model, 'Assign a participant')
  if (participant) app.engine.addItem(model, field, participant)
}

async function assignInitiator({ view: { model } }: any): Promise<void> {
  const participant = await pick(model, 'Assign initiating participant', model.initiatingParticipant)
  // Only undefined stops here. A null from the dialog is stored and clears the initiator, whereas
  // assignParticipant adds nothing for it.
  if (participant !== undefined) app.engine.setProperty(model, 'initiatingParticipant', participant)
}

/** Undefined when the user has cancelled. */
async function pick(choreography: any, title: string, selected: Element | null = null): Promise<any> {
  // For any other model no dialog opens, and the callers see the same result as after cancelling.
  if (!isA(choreography, 'BPMNChoreographyActivity')) return undefined
  // Taken out of its object, the method would lose its this, which call gives back.
  const { showDialog } = app.elementPickerDialog
  const { buttonId, returnValue } = await showDialog.call(
    app.elementPickerDialog,
    title,
    selected,
    type.BPMNParticipant,
  )
  return buttonId === 'ok' ? returnValue : undefined
}
