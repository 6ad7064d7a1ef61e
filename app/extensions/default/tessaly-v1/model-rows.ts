/*
 * Describes, type by type, how an object of an older file becomes the form of an element in the
 * project. The parser has each object read as soon as it ends, so inner objects are forms already
 * when the row of their owner is used. Some rows therefore take over fields from an inner form and
 * leave the form itself behind. Others keep interim values, such as numbers or fields with two
 * leading underscores, which the post-processors use once the whole file has been read.
 */
import type { Form, OldElement } from './old-file.js'
import { readAttr, readObj, readObjArray, readRef, readRefArray } from './reader.js'
import {
  attr,
  ends,
  hiddenTag,
  isLiteral,
  literal,
  make,
  objects,
  type Rows,
  ref,
  refs,
  tag,
} from './rows.js'

/**
 * A reference in Type_ comes first. The text of TypeExpression is used only where `readRef`
 * answers null or undefined, so the type of an attribute or a parameter can be a reference or
 * plain text.
 */
const typeOf = (element: OldElement) => readRef(element, 'Type_') ?? readAttr(element, 'TypeExpression')

/** Relationships that lead from each element of some lists to the one that names them. */
const relationships =
  (type: string, ...lists: string[]) =>
  (element: OldElement) => {
    // The lists are joined in the order of the arguments, so deployed components come before
    // deployed artifacts. Empty lists add no relationships.
    const sources = lists.flatMap(list => readRefArray(element, list))
    // The element that names the others owns the new relationships and is the target of each. A
    // node with two DeployedComponents and one DeployedArtifacts gets three UMLDeployment forms,
    // whose sources are these three and whose target is the node.
    return sources.map(source => make(type, element.guid, { source, target: { $ref: element.guid } }))
  }

/**
 * An empty text becomes undefined here, so that `hiddenTag` can't tell it from an attribute that
 * is missing.
 */
const attachments = (element: OldElement) =>
  hiddenTag(element, 'attachments', readAttr(element, 'Attachments') || undefined)

/**
 * The forms read here come from the TaggedValue row and serve only as a source for the tags. The
 * parts 'P', 'S' and 'N' give a tag named 'P.S.N'. The tag keeps the `_id` of the tagged value, by
 * which `missing` in load-file.ts later looks it up in the repository; with a new one, the value
 * would count as left out.
 */
const taggedValues = (element: OldElement) =>
  readObjArray(element, 'TaggedValues').map(
    ({ _id, profileName, tagDefinitionSetName, name, dataValue: value }) =>
      make('Tag', element.guid, { _id, name: `${profileName}.${tagDefinitionSetName}.${name}`, value }),
  )

/** A message is what its action makes of it. */
function messageSort(element: OldElement, form: Form): string | undefined {
  // The form of the action was made by one of the action rows, which set `messageSort` and
  // `signature`. The message takes over these two fields, and nothing else of the action. A
  // field's function answers one value only, so the signature is written straight into the form.
  // For a UMLCallAction whose IsAsynchronous is true, the message gets 'asynchCall' and the
  // reference from Operation. Without an action both are undefined.
  const action = readObj(element, 'Action')
  form.signature = action?.signature
  return action?.messageSort
}

/**
 * For the actions whose type alone doesn't settle the sort: calls, terminations and uninterpreted
 * ones. Any falsy answer of `readAttr` counts as a synchronous call.
 */
const callSort = (element: OldElement) => (readAttr(element, 'IsAsynchronous') ? 'asynchCall' : 'synchCall')

/**
 * A row is the name of its base alone, or that name with fields of its own. A field is a constant
 * or a function that gets the old element and the form made so far. `_type` gives the result
 * another type than the row's name: UMLPrimitive becomes UMLPrimitiveType. The numbers given to
 * `isLiteral` are those of enumerations.ts, so both must change together: `isStatic` asks for 1 at
 * OwnerScope, which is skClassifier there.
 */
export const modelRows: Rows = {
  Element: ['', { tags: tag('Tag') }],
  Model: [
    'Element',
    {
      name: attr('Name'),
      documentation: attr('Documentation'),
      ownedElements: objects('OwnedDiagrams'),
      tags: attachments,
    },
  ],
  Diagram: [
    'Model',
    {
      defaultDiagram: attr('DefaultDiagram'),
      // The older diagram holds its views in an object of its own, of which only the list is kept.
      // The views are still nested in their containers at this point; `placeViews` flattens them
      // later and treats a missing list as empty.
      ownedViews: (element: OldElement) => readObj(element, 'DiagramView')?.ownedViews,
    },
  ],
  ExtensibleModel: [
    'Model',
    { stereotype: attr('StereotypeName'), ownedElements: objects('Constraints'), tags: taggedValues },
  ],
  Constraint: ['Element', { _type: 'UMLConstraint', name: attr('Name'), specification: attr('Body') }],
  TaggedValue: [
    'Element',
    {
      profileName: attr('ProfileName', ''),
      tagDefinitionSetName: attr('TagDefinitionSetName', ''),
      name: attr('Name', ''),
      dataValue: attr('DataValue', ''),
    },
  ],
  UMLElement: 'ExtensibleModel',
  UMLModelElement: [
    'UMLElement',
    {
      visibility: literal('Visibility'),
      templateParameters: objects('TemplateParameters'),
      ownedElements: objects('Behaviors'),
    },
  ],
  UMLTemplateParameter: [
    'UMLModelElement',
    { parameterType: attr('ParameterType'), defaultValue: attr('DefaultValue') },
  ],
  UMLFeature: ['UMLModelElement', { isStatic: isLiteral('OwnerScope', 1) }],
  UMLStructuralFeature: [
    'UMLFeature',
    {
      multiplicity: attr('Multiplicity'),
      isReadOnly: isLiteral('Changeability', 1),
      isOrdered: isLiteral('Ordering', 1),
      type: typeOf,
    },
  ],
  UMLAttribute: ['UMLStructuralFeature', { defaultValue: attr('InitialValue') }],
  UMLParameter: [
    'UMLModelElement',
    { defaultValue: attr('DefaultValue'), direction: literal('DirectionKind'), type: typeOf },
  ],
  UMLBehavioralFeature: ['UMLFeature', { isQuery: attr('IsQuery'), raisedExceptions: refs('RaisedSignals') }],
  UMLOperation: [
    'UMLBehavioralFeature',
    {
      parameters: objects('Parameters'),
      concurrency: literal('Concurrency'),
      isLeaf: attr('IsLeaf'),
      isAbstract: attr('IsAbstract'),
      specification: attr('Specification'),
      ownedElements: objects('OwnedCollaborations', 'OwnedCollaborationInstanceSets'),
    },
  ],
  UMLGeneralizableElement: ['UMLModelElement', { isLeaf: attr('IsLeaf'), isAbstract: attr('IsAbstract') }],
  UMLNamespace: ['UMLGeneralizableElement', { ownedElements: objects('OwnedElements') }],
  UMLClassifier: [
    'UMLNamespace',
    {
      attributes: objects('Attributes', 'OwnedPorts'),
      operations: objects('Operations'),
      ownedElements: objects('OwnedCollaborations', 'OwnedCollaborationInstanceSets'),
    },
  ],
  UMLClass: ['UMLClassifier', { isActive: attr('IsActive') }],
  UMLInterface: 'UMLClassifier',
  UMLDataType: 'UMLClassifier',
  UMLPrimitive: ['UMLDataType', { _type: 'UMLPrimitiveType' }],
  UMLEnumeration: ['UMLDataType', { literals: objects('Literals') }],
  UMLEnumerationLiteral: 'UMLModelElement',
  UMLSignal: 'UMLClassifier',
  UMLException: ['UMLSignal', { _type: 'UMLSignal', stereotype: 'exception' }],
  UMLArtifact: 'UMLClassifier',
  UMLComponent: ['UMLClassifier', { ownedElements: relationships('UMLComponentRealization', 'Residents') }],
  UMLNode: [
    'UMLClassifier',
    { ownedElements: relationships('UMLDeployment', 'DeployedComponents', 'DeployedArtifacts') },
  ],
  UMLPort: ['UMLStructuralFeature', { isBehavior: attr('IsBehavior'), isService: attr('IsService') }],
  UMLConnectorEnd: [
    'UMLModelElement',
    {
      multiplicity: attr('Multiplicity'),
      isOrdered: attr('IsOrdered'),
      isUnique: attr('IsUnique'),
      reference: ref('Role'),
    },
  ],
  UMLConnector: ['UMLFeature', { end1: ends('Ends') }],
  UMLRelationship: 'UMLModelElement',
  UMLGeneralization: [
    'UMLRelationship',
    { source: ref('Child'), target: ref('Parent'), discriminator: attr('Discriminator') },
  ],
  UMLDependency: [
    'UMLRelationship',
    { source: ref('Client'), target: ref('Supplier'), mapping: attr('Mapping') },
  ],
  UMLRealization: ['UMLDependency', { _type: 'UMLInterfaceRealization' }],
  UMLAssociationEnd: [
    'UMLModelElement',
    {
      // The older truth value becomes one of two words. A false one gives 'unspecified', which
      // says less than that the end can't be navigated.
      navigable: (element: OldElement) =>
        readAttr(element, 'IsNavigable', true) ? 'navigable' : 'unspecified',
      isOrdered: isLiteral('Ordering', 1),
      isReadOnly: isLiteral('Changeability', 1),
      aggregation: literal('Aggregation'),
      multiplicity: attr('Multiplicity'),
      reference: ref('Participant'),
      qualifiers: objects('Qualifiers'),
    },
  ],
  UMLAssociation: ['UMLRelationship', { end1: ends('Connections') }],

  UMLDiagram: 'Diagram',
  UMLClassDiagram: 'UMLDiagram',
  UMLUseCaseDiagram: 'UMLDiagram',
  UMLComponentDiagram: 'UMLDiagram',
  UMLDeploymentDiagram: 'UMLDiagram',
  UMLCompositeStructureDiagram: 'UMLDiagram',
  UMLSequenceDiagram: [
    'UMLDiagram',
    {
      showSequenceNumber: attr('ShowSequenceNumber'),
      showSignature: isLiteral('MessageSignature', 3, false),
      showActivation: attr('ShowActivation'),
    },
  ],
  UMLSequenceRoleDiagram: ['UMLSequenceDiagram', { _type: 'UMLSequenceDiagram' }],
  UMLCollaborationDiagram: ['UMLDiagram', { _type: 'UMLCommunicationDiagram' }],
  UMLCollaborationRoleDiagram: ['UMLDiagram', { _type: 'UMLCommunicationDiagram' }],
  UMLStatechartDiagram: 'UMLDiagram',
  UMLActivityDiagram: 'UMLDiagram',

  // All kinds of actions have become one. Those of messages tell of which sort the message is.
  UMLAction: ['UMLModelElement', { _type: 'UMLOpaqueBehavior' }],
  UMLCreateAction: ['UMLAction', { messageSort: 'createMessage', signature: ref('Instantiation') }],
  UMLCallAction: ['UMLAction', { messageSort: callSort, signature: ref('Operation') }],
  UMLReturnAction: ['UMLAction', { messageSort: 'reply' }],
  UMLSendAction: ['UMLAction', { messageSort: 'asynchSignal', signature: ref('Signal') }],
  UMLTerminateAction: ['UMLAction', { messageSort: callSort }],
  UMLUninterpretedAction: ['UMLAction', { messageSort: callSort }],
  UMLDestroyAction: ['UMLAction', { messageSort: 'deleteMessage' }],
  UMLAttributeLink: [
    'UMLModelElement',
    { _type: 'UMLSlot', definingFeature: ref('Attribute'), value: attr('ValueExpression') },
  ],
  UMLInstance: ['UMLModelElement', { classifier: ref('Classifier'), slots: objects('Slots') }],
  UMLComponentInstance: 'UMLInstance',
  UMLNodeInstance: 'UMLInstance',

  UMLCollaboration: ['UMLNamespace', { ownedElements: objects('Interactions') }],
  UMLInteraction: ['UMLModelElement', { messages: objects('Messages'), fragments: objects('Fragments') }],
  UMLCollaborationInstanceSet: [
    'UMLModelElement',
    {
      _type: 'UMLCollaboration',
      attributes: objects('ParticipatingInstances'),
      ownedElements: objects('InteractionInstanceSets', 'ParticipatingLinks'),
    },
  ],
  UMLInteractionInstanceSet: [
    'UMLModelElement',
    {
      _type: 'UMLInteraction',
      messages: objects('ParticipatingStimuli'),
      fragments: objects('Fragments'),
    },
  ],
  UMLClassifierRole: [
    'UMLClassifier',
    { _type: 'UMLAttribute', multiplicity: attr('Multiplicity'), type: ref('Base') },
  ],
  UMLObject: ['UMLInstance', { isMultiInstance: attr('IsMultiInstance') }],
  UMLMessage: [
    'UMLModelElement',
    {
      arguments: attr('Arguments'),
      assignmentTarget: attr('Return'),
      source: ref('Sender'),
      target: ref('Receiver'),
      connector: ref('CommunicationConnection'),
      messageSort,
      tags: tag('Iteration', 'Branch'),
    },
  ],
  UMLStimulus: ['UMLMessage', { _type: 'UMLMessage', connector: ref('CommunicationLink') }],
  UMLInteractionFragment: 'UMLModelElement',
  UMLInteractionOperand: ['UMLInteractionFragment', { guard: attr('Guard') }],
  UMLCombinedFragment: [
    'UMLInteractionFragment',
    { interactionOperator: literal('InteractionOperator', 'seq'), operands: objects('Operands') },
  ],
  UMLAssociationEndRole: ['UMLAssociationEnd', { _type: 'UMLConnectorEnd' }],
  UMLAssociationRole: [
    'UMLAssociation',
    { _type: 'UMLConnector', tags: tag('Multiplicity'), type: ref('Base') },
  ],
  UMLLinkEnd: [
    'UMLConnectorEnd',
    {
      instance: ref('Instance'),
      // A reference that the form has already, from Role in the row of UMLConnectorEnd, goes
      // before the instance. `instance` is kept as a field besides, because `becomeConnector` sets
      // the reference from it when the link lies in a collaboration.
      reference: (element: OldElement, form: Form) => form.reference ?? readRef(element, 'Instance'),
    },
  ],
  UMLLink: ['UMLConnector', { end1: ends('Connections'), association: ref('Association') }],

  UMLUseCase: ['UMLClassifier', { extensionPoints: objects('ExtensionPoints') }],
  UMLActor: 'UMLClassifier',
  UMLExtensionPoint: ['UMLModelElement', { location: attr('Location') }],
  UMLInclude: ['UMLRelationship', { source: ref('Base'), target: ref('Addition') }],
  UMLExtend: ['UMLRelationship', { source: ref('Extension'), target: ref('Base') }],

  UMLEvent: 'UMLModelElement',
  UMLSignalEvent: ['UMLEvent', { _type: 'UMLEvent', kind: 'signal', targetSignal: ref('Signal') }],
  UMLCallEvent: ['UMLEvent', { _type: 'UMLEvent', kind: 'call', targetOperation: ref('Operation') }],
  UMLTimeEvent: ['UMLEvent', { _type: 'UMLEvent', kind: 'time', expression: attr('When') }],
  UMLChangeEvent: ['UMLEvent', { _type: 'UMLEvent', kind: 'change', expression: attr('ChangeExpression') }],
  UMLStateMachine: [
    'UMLModelElement',
    {
      // Kept as a whole form for the post-processors, since the machine has no field for a top
      // state. `addRegionOfMachine` moves its subvertices, with `__transitions`, into a new region
      // of the machine, and does nothing without a top state. For an activity, `fillActivity`
      // takes the vertices in the first region of the top state as nodes, so `addRegionOfState`
      // has to run before it.
      __top: (element: OldElement) => readObj(element, 'Top'),
      __transitions: objects('Transitions'),
    },
  ],
  UMLStateVertex: 'UMLModelElement',
  UMLPseudostate: ['UMLStateVertex', { kind: literal('PseudostateKind', 'initial') }],
  UMLSyncState: 'UMLStateVertex',
  UMLStubState: 'UMLStateVertex',
  UMLState: [
    'UMLStateVertex',
    {
      entryActivities: objects('EntryActions'),
      doActivities: objects('DoActivities'),
      exitActivities: objects('ExitActions'),
    },
  ],
  UMLCompositeState: [
    'UMLState',
    {
      _type: 'UMLState',
      isComposite: true,
      __subvertices: objects('Subvertices'),
      tags: tag('IsConcurrent'),
    },
  ],
  UMLSubmachineState: ['UMLCompositeState', { submachine: ref('Submachine') }],
  UMLSimpleState: ['UMLState', { _type: 'UMLState' }],
  UMLFinalState: 'UMLState',
  UMLFlowFinalState: ['UMLFinalState', { _type: 'UMLPseudostate', kind: 'terminate' }],
  UMLTransition: [
    'UMLModelElement',
    {
      source: ref('Source'),
      target: ref('Target'),
      guard: attr('GuardCondition'),
      effects: objects('Effects'),
      triggers: objects('Triggers'),
    },
  ],

  UMLActivityGraph: ['UMLStateMachine', { _type: 'UMLActivity', groups: objects('Partitions') }],
  UMLPartition: ['UMLModelElement', { _type: 'UMLActivityPartition' }],
  UMLActionState: [
    'UMLSimpleState',
    { _type: 'UMLAction', tags: tag('IsDynamic', 'DynamicArguments', 'DynamicMultiplicity') },
  ],
  UMLSubactivityState: [
    'UMLSubmachineState',
    {
      _type: 'UMLAction',
      subactivity: ref('Submachine'),
      tags: tag('IsDynamic', 'DynamicArguments', 'DynamicMultiplicity'),
    },
  ],
  UMLObjectFlowState: [
    'UMLSimpleState',
    { _type: 'UMLObjectNode', type: ref('Type_'), tags: tag('IsSynch') },
  ],
  UMLSignalSendState: ['UMLActionState', { kind: 'sendSignal' }],
  UMLSignalAcceptState: ['UMLActionState', { kind: 'acceptSignal' }],

  UMLPackage: 'UMLClassifier',
  UMLProject: [
    'UMLPackage',
    {
      _type: 'Project',
      name: attr('Title', ''),
      author: attr('Author'),
      company: attr('Company'),
      copyright: attr('Copyright'),
    },
  ],
  UMLModel: 'UMLPackage',
  UMLSubsystem: ['UMLPackage', { isIndirectlyInstantiated: attr('IsInstantiable') }],
}
