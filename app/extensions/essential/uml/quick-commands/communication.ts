import type { CommandTable } from 'tessaly/notation/command-table.js'
import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { addLink, addNeighbour, addNode, isOutgoing, neighboursOf } from 'tessaly/notation/neighbours.js'
import { placeBeside } from 'tessaly/notation/places.js'
import { asReply } from './sequence.js'

/** What the buttons beside a lifeline and a connector of a communication diagram do. */
export const communication: CommandTable = {
  'uml:add-connected-lifeline': ({ view }) =>
    addNeighbour(view, {
      ...{ node: 'UMLLifeline', side: 'right', edge: 'UMLConnector' },
      alike: (edge, view) => isOutgoing(edge, view) && !isBelow(edge, view),
    }),
  'uml:add-self-connector': ({ view }) => addLink('UMLConnector', view, view),
  'uml:add-forward-message': ({ view }) => addWithLifeline(view, 'forward'),
  'uml:add-reverse-message': ({ view }) => addWithLifeline(view, 'reverse'),
  'uml:add-forward-message-comm': ({ view }) => addOn(view, 'forward'),
  'uml:add-reverse-message-comm': ({ view }) => addOn(view, 'reverse'),
}

/** Lifelines that came with a message stand in a row below, others in a column beside, lest lines run through them. */
const isBelow = (edge: any, view: any) => edge.tail === view && edge.head.top >= view.getBottom() + 70

function addWithLifeline(view: any, direction: string): any {
  const place = placeBeside(view, 'below', neighboursOf(view, 'UMLConnector', isBelow), {
    node: 'UMLLifeline',
  })
  return addOn(addLink('UMLConnector', view, addNode('UMLLifeline', { ...place })), direction)
}

/** Lets another message travel on a connector. */
function addOn(connector: any, direction: string, options?: CreationOptions): any {
  const [{ x, y }] = connector.points.points
  const place = { x1: x, y1: y, x2: x, y2: y }
  return addNode('UMLMessage', {
    ...{ direction, connector: connector.model, headView: connector, headModel: connector.model },
    ...place,
    ...options,
  })
}

/** An answer travels back on the same connector. */
export function replyInCommunication({ model, hostEdge }: any): any {
  return addOn(hostEdge, model.source === hostEdge.tail.model ? 'reverse' : 'forward', asReply)
}
