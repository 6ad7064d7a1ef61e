/*
 * Connects the flowchart extension to the application: what can be created, which commands add a
 * neighbouring step, and when the diagram's menu entry shows. The node classes come from the keys
 * of the table of shapes, so Process there becomes FCProcess here.
 */
import {
  type Neighbour,
  neighbourCommands,
  offersDiagrams,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
  showWithEnds,
} from 'tessaly/notation/notation.js'
import { shapes } from './shapes.js'

export function init(): void {
  registerCreations({
    diagrams: {
      FCFlowchartDiagram: [{ for: 'FCFlowchart' }, { for: 'Element', inside: ['FCFlowchart'] }],
    },
    nodes: Object.keys(shapes).map(kind => `FC${kind}`),
    links: { FCFlow: ['FCModelElement'] },
    drops: { FCFlowchartDiagram: showWithEnds },
  })
  registerCommandTable(
    neighbourCommands({
      'fc:add-outgoing-process': outgoing('FCProcess'),
      'fc:add-incoming-process': incoming('FCProcess'),
      'fc:add-outgoing-decision': outgoing('FCDecision'),
      'fc:add-incoming-decision': incoming('FCDecision'),
    }),
  )
  registerMenuStates({ visible: [[offersDiagrams, ['flowchart.diagram']]] })
}

const outgoing = (node: string): Neighbour => ({ node, side: 'below', edge: 'FCFlow' })
/**
 * The new node is the source of the flow and stands above, while outgoing() makes it the target
 * below.
 */
const incoming = (node: string): Neighbour => ({ node, side: 'above', edge: 'FCFlow', incoming: true })
