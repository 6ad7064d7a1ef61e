/*
 * Tells the program what the data flow notation can create, and adds commands that put a connected
 * neighbour next to a node. init registers the creations, the commands and the menu rules, which
 * depend on the element they are given.
 */
import {
  isAny,
  type Neighbour,
  neighbourCommands,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
} from 'tessaly/notation/notation.js'

const holdsModels = isAny('Project', 'UMLPackage', 'UMLSubsystem')
const isPartOfModel = isAny('DFDElement')

export function init(): void {
  registerCreations({
    diagrams: { DFDDiagram: [{ for: 'DFDElement' }, { for: 'Element', inside: ['DFDDataFlowModel'] }] },
    models: ['DFDDataFlowModel', 'DFDExternalEntity', 'DFDProcess', 'DFDDataStore'],
    nodes: ['DFDExternalEntity', 'DFDProcess', 'DFDDataStore'],
    links: { DFDDataFlow: ['DFDElement'] },
  })
  // outgoing and incoming are constants from further down, so init may only run once the whole
  // module has been evaluated.
  registerCommandTable(
    neighbourCommands({
      'dfd:add-outgoing-process': outgoing('DFDProcess'),
      'dfd:add-outgoing-datastore': outgoing('DFDDataStore'),
      'dfd:add-incoming-external-entity': incoming('DFDExternalEntity'),
      'dfd:add-incoming-process': incoming('DFDProcess'),
    }),
  )
  // The diagram item also shows without an element; the other two rules need a fitting one.
  registerMenuStates({
    visible: [
      [element => element === null || holdsModels(element) || isPartOfModel(element), ['dfd.diagram']],
      [holdsModels, ['dfd.data-flow-model']],
      [isPartOfModel, ['dfd.external-entity', 'dfd.process', 'dfd.data-store']],
    ],
  })
}

/** Data flow downwards. */
const outgoing = (node: string): Neighbour => ({ node, side: 'below', edge: 'DFDDataFlow' })
/**
 * The counterpart for flows that arrive: sources go above, targets below, so the data still run
 * downwards.
 */
const incoming = (node: string): Neighbour => ({ node, side: 'above', edge: 'DFDDataFlow', incoming: true })
