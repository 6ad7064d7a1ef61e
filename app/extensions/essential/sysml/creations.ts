/*
 * Describes how SysML's diagrams, elements and relationships are created and what their diagrams
 * do with drops. Plain nodes are listed by name, while the roles of a property carry options that
 * name the list of the block they go into. Ports, constraint parameters and connectors have
 * functions that check the place first and throw a message for the user, then hand over to the
 * factory's defaults.
 */
import { type Element, isA } from 'tessaly/core/core.js'
import {
  beginWithFrame,
  type CreationOptions,
  type Creations,
  type DiagramPlace,
  type ModelAndViewFunction,
} from 'tessaly/notation/notation.js'
import { viewForGeneralDiagramFn } from '../uml/factory/drops.js'
import { viewForBlockDefinitionDiagramFn, viewForInternalBlockDiagramFn } from './drops.js'
import { SysMLBlock, SysMLConstraintBlock, SysMLInternalBlockDiagram, SysMLProperty } from './elements.js'

/**
 * The keys double as the list of diagrams that can be created, so an entry here also adds the
 * diagram to creations.diagrams.
 */
const drops = {
  SysMLRequirementDiagram: viewForGeneralDiagramFn,
  SysMLBlockDefinitionDiagram: viewForBlockDefinitionDiagramFn,
  SysMLInternalBlockDiagram: viewForInternalBlockDiagramFn,
  SysMLParametricDiagram: viewForInternalBlockDiagramFn,
}

const framed = (diagram: string): DiagramPlace[] => {
  const begins = { [diagram]: beginWithFrame }
  return [
    { for: 'Project', inside: ['UMLModel'], begins },
    { for: 'Element', begins },
  ]
}

const nodes = [
  'SysMLRequirement',
  'SysMLBlock',
  'SysMLValueType',
  'SysMLInterfaceBlock',
  'SysMLConstraintBlock',
]

/** A property of a block in one of its roles. */
const property = (field: string, name: string, view: string, aggregation = 'composite'): CreationOptions => ({
  // The lists that the field option names, such as parts or values, are those of a block, so any
  // other parent is refused.
  precondition: ({ parent, modelType }) => {
    if (!(parent instanceof SysMLBlock)) throw `${modelType} should be placed in a Block`
  },
  modelType: 'SysMLProperty',
  viewType: view,
  field,
  'generate-name': name,
  'model-init': { aggregation },
})

/** What lies on the border of a part belongs to its type, and on the frame to the block whose inside is shown. */
function onBorder(
  name: string,
  options: CreationOptions,
  Type: typeof Element,
  refusal: string,
): ModelAndViewFunction {
  return (parent, diagram, given) => {
    const isPart = parent instanceof SysMLProperty
    // An internal block diagram stands for the block that owns it, so the frame and the block
    // itself lead to the same owner.
    const block = parent instanceof SysMLInternalBlockDiagram ? parent._parent : parent
    if (!isPart && !(block instanceof SysMLBlock)) throw `${name} should be placed in a block or a part`
    // The required type depends on the element: a part typed with an ordinary block takes a port
    // but refuses a constraint parameter, which needs a SysMLConstraintBlock.
    if (isPart && !(parent.type instanceof Type)) throw refusal
    // A port put on a part typed Engine goes into Engine itself, so other parts of that type share
    // it.
    const owner = isPart ? parent.type : block
    // Writes into the caller's object, and the fixed options win over values of the same name
    // already given.
    return app.factory.defaultModelAndViewFn(owner, diagram, Object.assign(given, options))
  }
}

const connectorFn: ModelAndViewFunction = (parent, diagram, options) => {
  // Both ends are checked before anything is created, so a refused connector leaves nothing
  // behind.
  const ends = [options.tailModel, options.headModel]
  if (!ends.every(end => isA(end, 'SysMLProperty', 'SysMLPort')))
    throw 'Connector should connect between Parts or Ports'
  return app.factory.defaultUndirectedRelationshipFn(parent, diagram, options)
}

/**
 * Names without their prefix: 'Verify' becomes the SysMLVerify entry of links, which may join any
 * UMLModelElement.
 */
const relationships = 'Conform Expose Copy DeriveReqt Verify Satisfy Refine'.split(' ')

export const creations: Creations = {
  diagrams: Object.fromEntries(Object.keys(drops).map(id => [id, framed(id)])),
  models: [...nodes, 'SysMLProperty', 'SysMLFlowProperty', 'SysMLPort', 'SysMLItemFlow'],
  nodes: [
    ...nodes,
    'SysMLStakeholder',
    'SysMLView',
    'SysMLViewpoint',
    ['SysMLPart', property('parts', 'Part', 'SysMLPartView')],
    ['SysMLReference', property('references', 'Reference', 'SysMLPartView', 'none')],
    ['SysMLValue', property('values', 'Value', 'SysMLPartView')],
    ['SysMLConstraintProperty', property('constraints', 'Constraint', 'SysMLConstraintPropertyView')],
  ],
  links: Object.fromEntries(relationships.map(name => [`SysML${name}`, ['UMLModelElement']])),
  functions: {
    SysMLConnector: connectorFn,
    SysMLPort: onBorder(
      'Port',
      { field: 'ports', 'generate-name': 'Port' },
      SysMLBlock,
      'Port should be placed in a typed part',
    ),
    SysMLConstraintParameter: onBorder(
      'Constraint Parameter',
      property('parameters', 'Parameter', 'SysMLConstraintParameterView'),
      SysMLConstraintBlock,
      'Constraint Parameter should be placed in a ConstraintProperty (typed with ConstraintBlock)',
    ),
  },
  drops,
}
