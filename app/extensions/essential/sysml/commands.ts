/*
 * Maps SysML's command ids to their actions. Most entries come from shared helpers that are given
 * a class, a label or a description of the neighbour to add. Creating an item flow has steps of
 * its own: it checks the types at both ends of the connector, asks for the direction and then
 * creates the model. Format entries pair a label with a function, so the toggle runs when the
 * command does and not while the table is built.
 */
import { toggle } from 'tessaly/commands/format.js'
import { addInside, type CommandTable, isOutgoing, neighbourCommands } from 'tessaly/notation/notation.js'
import { UMLClassifier } from '../uml/elements.js'
import { typeMaker, typePicker } from '../uml/quick-commands/pickers.js'
import { SysMLBlock, SysMLConstraintBlock, SysMLValueType } from './elements.js'

export const commands: CommandTable = {
  ...neighbourCommands({
    'sysml:add-sub-requirement': {
      node: 'SysMLRequirement',
      side: 'below',
      edge: 'UMLContainment',
      incoming: true,
      inside: true,
    },
    'sysml:add-composited-block': {
      node: 'SysMLBlock',
      side: 'below',
      edge: 'UMLAssociation',
      edgeOptions: { 'model-init': { end1: { aggregation: 'composite' } } },
      // Matches the aggregation that edgeOptions gives a new association, so the two must change
      // together. A plain association from the same block doesn't count.
      alike: (edge, view) => isOutgoing(edge, view) && edge.model.end1.aggregation === 'composite',
    },
  }),
  'sysml:add-port': ({ view }) => addInside(view, 'SysMLPort'),
  'sysml:add-constraint-parameter': ({ view }) => addInside(view, 'SysMLConstraintParameter'),
  'sysml:select-block': typePicker('Select Block', SysMLBlock),
  'sysml:create-block': typeMaker('Enter name of Block to create', SysMLBlock, { edit: 'assign new block' }),
  'sysml:select-value-type': typePicker('Select ValueType', SysMLValueType),
  'sysml:create-value-type': typeMaker('Enter name of ValueType to create', SysMLValueType, {
    edit: 'assign new value type',
  }),
  'sysml:select-constraint-block': typePicker('Select ConstraintBlock', SysMLConstraintBlock),
  'sysml:create-constraint-block': typeMaker(
    'Enter name of a ConstraintBlock to create',
    SysMLConstraintBlock,
    { edit: 'assign new block', ownerOf: ({ _parent: block }) => block?._parent },
  ),
  'sysml:create-item-flow': createItemFlow,

  'format:suppress-property-values': [
    'SysML: Suppress Property Values',
    () => toggle('suppressPropertyValues'),
  ],
  'format:suppress-constraints': ['SysML: Suppress Constraints', () => toggle('suppressConstraints')],
  'format:suppress-parts': ['SysML: Suppress Parts', () => toggle('suppressParts')],
  'format:suppress-ports': ['SysML: Suppress Ports', () => toggle('suppressPorts')],
  'format:suppress-references': ['SysML: Suppress References', () => toggle('suppressReferences')],
  'format:suppress-values': ['SysML: Suppress Values', () => toggle('suppressValues')],
  'format:suppress-properties': ['SysML: Suppress Properties', () => toggle('suppressProperties')],
  'format:suppress-flow-properties': [
    'SysML: Suppress Flow Properties',
    () => toggle('suppressFlowProperties'),
  ],
}

/** Things flow along a connector between the types of what it joins. */
function createItemFlow({ model: connector }: any): Promise<void> {
  // An end that joins nothing yields undefined, which fails the instanceof test below just as a
  // type that isn't a classifier does.
  const [type1, type2] = [connector.end1, connector.end2].map(end => end.reference?.type)
  if (type1 instanceof UMLClassifier && type2 instanceof UMLClassifier)
    return askForFlow(connector, type1, type2)
  // Reaches the caller as a direct throw and not as a rejected promise, since this function isn't
  // async; no dialog has opened yet.
  throw 'Connected Parts (or Ports) should be typed'
}

async function askForFlow(connector: any, type1: UMLClassifier, type2: UMLClassifier): Promise<void> {
  const { buttonId, returnValue: end } = await app.dialogs.showSelectRadioDialog(
    'Select direction of ItemFlow',
    [
      { text: `From ${type2.name} To ${type1.name}`, value: 'end1' },
      { text: `From ${type1.name} To ${type2.name}`, value: 'end2' },
    ],
  )
  // Cancelling, or confirming without a choice, leaves the model untouched.
  if (buttonId !== 'ok' || !end) return
  // The value names the end that things flow to. With end1 typed Tank and end2 typed Pump, 'end1'
  // gives source Pump and target Tank, as its label says. SysMLConnector.getItemFlows('end1')
  // relies on this, since it compares a flow's target with the type at that end.
  const [source, target] = end === 'end1' ? [type2, type1] : [type1, type2]
  app.factory.createModel({
    id: 'SysMLItemFlow',
    parent: connector,
    // The connector appears twice: as parent it owns the flow, and here the flow refers back to
    // it.
    modelInitializer: flow => Object.assign(flow, { source, target, realizingConnectors: [connector] }),
  })
}
