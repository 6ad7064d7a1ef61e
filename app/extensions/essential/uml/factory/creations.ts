/*
 * Declares what can be created on the general diagrams of structure and use cases: where each
 * diagram may be placed, which elements are nodes, which kinds a link may join, and which things
 * need a function of their own. Those functions come from the neighbouring modules. One list of
 * nodes serves both models and drawn nodes, so a kind added there is offered in both ways.
 */
import type { Creations, DiagramPlace } from 'tessaly/notation/creations.js'
import { connectorFn, containmentFn, interfaceRealizationFn } from './connections.js'
import { viewForGeneralDiagramFn } from './drops.js'
import { partFn, portFn } from './parts-and-ports.js'
import { associationClassFn, linkObjectFn } from './relationship-nodes.js'

/**
 * Shared by several diagrams below, so a change here moves the places of all of them.
 */
const inModel: DiagramPlace[] = [{ for: 'Project', inside: ['UMLModel'] }, { for: 'Element' }]

/**
 * The keys are read again for the drops at the end: a diagram added here gets
 * viewForGeneralDiagramFn without a further entry.
 */
const diagrams: Record<string, DiagramPlace[]> = {
  UMLClassDiagram: inModel,
  UMLCompositeStructureDiagram: [
    { for: 'UMLClassifier' },
    {
      for: 'Element',
      inside: ['UMLCollaboration'],
      names: { UMLCompositeStructureDiagram: 'Composite Structures' },
    },
  ],
  UMLPackageDiagram: inModel,
  UMLObjectDiagram: inModel,
  UMLComponentDiagram: inModel,
  UMLDeploymentDiagram: inModel,
  UMLProfileDiagram: [{ for: 'UMLProfile' }, { for: 'Element', inside: ['UMLProfile'], countsInside: true }],
  UMLUseCaseDiagram: inModel,
  UMLInformationFlowDiagram: inModel,
}

/** Drawn on diagrams as well as added by menus. */
const nodes = [
  'UMLClass',
  'UMLInterface',
  'UMLSignal',
  'UMLDataType',
  'UMLPrimitiveType',
  'UMLEnumeration',
  'UMLModel',
  'UMLPackage',
  'UMLSubsystem',
  'UMLCollaboration',
  'UMLArtifact',
  'UMLComponent',
  'UMLNode',
  'UMLObject',
  'UMLArtifactInstance',
  'UMLComponentInstance',
  'UMLNodeInstance',
  'UMLUseCase',
  'UMLActor',
  'UMLInformationItem',
  'UMLProfile',
  'UMLStereotype',
]

/**
 * In links, a kind on its own stands for both ends, and a pair names tail and head in that order.
 * UMLDeployment has two such pairs, one for classifiers and one for instances. Parameters, slots
 * and the like appear only under models, as they aren't drawn as nodes.
 */
export const creations: Creations = {
  diagrams,
  models: [
    ...nodes,
    'UMLTemplateParameter',
    'UMLTemplateParameterSubstitution',
    'UMLParameter',
    'UMLEnumerationLiteral',
    'UMLAttribute',
    'UMLPort',
    'UMLOperation',
    'UMLReception',
    'UMLExtensionPoint',
    'UMLSlot',
    'UMLOpaqueBehavior',
    'UMLConstraint',
  ],
  nodes: [
    ...nodes,
    'UMLNaryAssociationNode',
    'UMLCollaborationUse',
    'UMLUseCaseSubject',
    ['UMLMetaClass', { modelInitializer: metaclass => (metaclass.name = 'UMLClass') }],
  ],
  links: {
    UMLAssociation: ['UMLClassifier'],
    UMLDependency: ['UMLModelElement'],
    UMLGeneralization: ['UMLClassifier'],
    UMLTemplateBinding: ['UMLModelElement'],
    UMLRoleBinding: [['UMLCollaborationUse', 'UMLAttribute']],
    UMLRealization: ['UMLModelElement'],
    UMLComponentRealization: [['UMLClassifier', 'UMLComponent']],
    UMLDeployment: [
      ['UMLClassifier', 'UMLNode'],
      ['UMLInstance', 'UMLNodeInstance'],
    ],
    UMLCommunicationPath: ['UMLNode'],
    UMLLink: ['UMLInstance'],
    UMLInclude: ['UMLUseCase'],
    UMLExtend: ['UMLUseCase'],
    UMLInformationFlow: ['UMLModelElement'],
    UMLExtension: [['UMLStereotype', 'UMLMetaClass']],
  },
  drawings: { UMLFrame: 'UMLFrameView' },
  functions: {
    UMLAssociationClass: associationClassFn,
    UMLInterfaceRealization: interfaceRealizationFn,
    UMLContainment: containmentFn,
    UMLPort: portFn,
    UMLPart: partFn,
    UMLConnector: connectorFn,
    UMLLinkObject: linkObjectFn,
  },
  drops: Object.fromEntries(Object.keys(diagrams).map(id => [id, viewForGeneralDiagramFn])),
}
