/*
 * Registers what a mind map can create, its commands and the visibility of its menu items. The two
 * add-node commands come from one recipe that differs only in the side. That recipe is a const
 * below init, so init can run only after the module has been evaluated.
 */
import { EdgeView, type NodeView } from 'tessaly/core/core.js'
import {
  type Neighbour,
  neighbourCommands,
  offersDiagrams,
  offersModels,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
  showWithEnds,
} from 'tessaly/notation/notation.js'
import { setName } from './naming.js'

export function init(): void {
  registerCreations({
    diagrams: {
      MMMindmapDiagram: [
        { for: 'MMMindmap' },
        { for: 'Element', inside: ['MMMindmap'], names: { MMMindmap: 'Mindmap' } },
      ],
    },
    models: ['MMMindmap'],
    nodes: ['MMNode'],
    links: { MMEdge: ['MMNode'] },
    drops: { MMMindmapDiagram: showWithEnds },
  })
  registerCommandTable({
    ...neighbourCommands({
      'mindmap:add-node-left': branch('left'),
      'mindmap:add-node-right': branch('right'),
    }),
    'mindmap:set-name': setName,
  })
  registerMenuStates({
    visible: [
      [offersDiagrams, ['mindmap.diagram']],
      [offersModels, ['mindmap.mindmap']],
    ],
  })
}

/** A map grows to both sides, each on its own. */
const branch = (side: 'left' | 'right'): Neighbour => ({
  node: 'MMNode',
  side,
  edge: 'MMEdge',
  incoming: true,
  inColumn: true,
  size: { width: 76, height: 25 },
  // Picks edges that lead into this idea from the same side. The < binds before ===: with this
  // idea at left 200 and a tail at 80, the test is true === true for 'left' and true === false for
  // 'right'.
  alike: ({ tail, head }, view) => head === view && tail.left < (view as NodeView).left === (side === 'left'),
  edgeOptions: { viewInitializer: edge => (edge.lineStyle = EdgeView.LS_OBLIQUE) },
})
