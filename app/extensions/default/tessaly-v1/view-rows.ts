/*
 * Describes how views of the older format are read, as a table from each older type to its base
 * and its own fields. Once registered, a row becomes a reader that lets the base's reader build
 * the form and then sets its own fields on it, in the order written. Most fields copy an
 * attribute, a reference or a sub-view; the helpers here work out colours, fonts, hidden
 * compartments and a compartment that older files lack. Some of them look at what the form already
 * holds, so the order of fields within a row counts.
 */
import type { Form, OldElement } from './old-file.js'
import { readAttr, readColor } from './reader.js'
import { attach, attr, isLiteral, literal, make, objects, part, partOf, type Rows, ref } from './rows.js'

/**
 * Goes through readColor, which turns the file's order round: clMaroon stands for $00000080, whose
 * last pair is red, and becomes #800000. A colour that can't be read gives undefined, and the
 * field stays out of the form.
 */
const color = (name: string) => (element: OldElement) => readColor(element, name)

/** The size is in points, and the style's lowest bits are those of ours. */
function font(element: OldElement): string {
  // Dividing by 0.75 turns points into pixels at 96 to the inch: the usual 8 gives 10.67 and so
  // 11, and 12 gives 16. With no font attributes at all the result is "Arial;11;0". The mask keeps
  // the two lowest bits of the style, so 5 becomes 1.
  const size = Math.round(readAttr(element, 'FontSize', 8) / 0.75)
  return `${readAttr(element, 'FontFace', 'Arial')};${size};${readAttr(element, 'FontStyle', 0) & 3}`
}

/** Whether a compartment was hidden; `otherwise` answers for one that isn't in the file. */
const isHidden =
  (compartment: string, otherwise = true) =>
  (_element: OldElement, form: Form) => {
    // Follows the reference in the form to a view among its sub-views, so the compartment's own
    // field must have been read before, by the base or further up in the same row. Placed above
    // it, this would find nothing and give the answer for a missing compartment. A compartment
    // whose visibility the file leaves out counts as shown, since only an explicit false hides it.
    const view = partOf(form, compartment)
    return view ? view.visible === false : otherwise
  }

/**
 * Spread into the rows of views that carry these three labels themselves. Each function attaches
 * the label to the sub-views of the form at hand and returns a reference to it; nothing is kept
 * between calls, so the rows can share them.
 */
const labels = {
  stereotypeLabel: part('StereotypeLabel'),
  nameLabel: part('NameLabel'),
  propertyLabel: part('PropertyLabel'),
}
/**
 * Writes false when the attribute is absent, instead of leaving the choice to the metamodel's
 * default.
 */
const showProperty = attr('ShowProperty', false)

/** Older fragments have none: it lies and looks as the fragment does. */
const operandCompartment = ({ guid }: OldElement, form: Form) => {
  // These three must not come along: make spreads the given fields over the type, identifier and
  // parent that it has just set, and would lose its own values to them.
  const { _type, _id, _parent, ...look } = form
  // The copy is shallow, so the lists need replacing. With the fragment's own array of sub-views,
  // attach would push the compartment into a list that it holds itself, and the tree would contain
  // a loop.
  const own = { ...look, containedViews: [], subViews: [] }
  // The fragment's identifier is passed as the owner, while the compartment gets a newly generated
  // one. Neither make nor attach enters it in the reader's identifier map; it is reached through
  // the fragment's sub-views.
  return attach(form, make('UMLInteractionOperandCompartmentView', guid, own))
}

/**
 * Shared with UMLEnumerationView, which builds on UMLGeneralNodeView and so doesn't inherit them
 * from UMLClassifierView. A missing signature flag is left out, whereas missing visibility is
 * written as true.
 */
const classifierFlags = {
  showOperationSignature: attr('ShowOperationSignature'),
  showVisibility: attr('ShowCompartmentVisibility', true),
}

/**
 * A base is looked up only when an object is read, so rows may stand in any order, and View can
 * build on Element, which has no row here. A "_type" is inherited like any other field:
 * UMLSubactivityStateView becomes a UMLActionView through UMLActionStateView. Where no row in the
 * chain sets one, readObj fills in the older type. Within a row the order does matter: the
 * suppress fields follow the compartments they ask about. An enumeration without a literal
 * compartment still shows its literals, while other missing compartments count as suppressed.
 */
export const viewRows: Rows = {
  View: [
    'Element',
    {
      lineColor: color('LineColor'),
      fillColor: color('FillColor'),
      fontColor: color('FontColor'),
      font,
      visible: attr('Visible'),
      model: ref('Model'),
      containedViews: objects('ContainedViews'),
    },
  ],
  DiagramView: ['View', { ownedViews: objects('OwnedViews') }],
  NodeView: [
    'View',
    {
      left: attr('Left'),
      top: attr('Top'),
      width: attr('Width'),
      height: attr('Height'),
      autoResize: attr('AutoResize'),
    },
  ],
  EdgeView: [
    'View',
    { head: ref('Head'), tail: ref('Tail'), lineStyle: literal('LineStyle', 1), points: attr('Points') },
  ],
  LabelView: ['NodeView', { text: attr('Text') }],
  ParasiticView: ['NodeView', { alpha: attr('Alpha', 0), distance: attr('Distance', 0) }],
  NodeParasiticView: ['ParasiticView', { hostNode: ref('HostNode') }],
  EdgeParasiticView: [
    'ParasiticView',
    { hostEdge: ref('HostEdge'), edgePosition: literal('EdgePosition', 1) },
  ],
  NodeNodeView: 'NodeParasiticView',
  NodeLabelView: 'NodeParasiticView',
  EdgeNodeView: 'EdgeParasiticView',
  EdgeLabelView: 'EdgeParasiticView',

  UMLDiagramView: 'DiagramView',
  UMLClassDiagramView: 'UMLDiagramView',
  UMLUseCaseDiagramView: 'UMLDiagramView',
  UMLComponentDiagramView: 'UMLDiagramView',
  UMLDeploymentDiagramView: 'UMLDiagramView',
  UMLCompositeStructureDiagramView: 'UMLDiagramView',
  UMLSequenceDiagramView: 'UMLDiagramView',
  UMLSequenceRoleDiagramView: 'UMLDiagramView',
  UMLCollaborationDiagramView: 'UMLDiagramView',
  UMLCollaborationRoleDiagramView: 'UMLDiagramView',
  UMLStatechartDiagramView: 'UMLDiagramView',
  UMLActivityDiagramView: 'UMLDiagramView',

  UMLNameCompartmentView: ['NodeView', { ...labels, namespaceLabel: part('NamespaceLabel') }],
  UMLListCompartmentView: 'NodeView',
  UMLGeneralNodeView: [
    'NodeView',
    {
      stereotypeDisplay: literal('StereotypeDisplay'),
      showNamespace: attr('ShowParentName'),
      showProperty,
      nameCompartment: part('NameCompartment'),
    },
  ],
  UMLGeneralEdgeView: ['EdgeView', { showProperty, ...labels }],
  UMLAttributeCompartmentView: 'UMLListCompartmentView',
  UMLOperationCompartmentView: 'UMLListCompartmentView',
  UMLEnumerationLiteralCompartmentView: 'UMLListCompartmentView',
  UMLTemplateParameterCompartmentView: 'UMLListCompartmentView',
  UMLQualifierCompartmentView: 'UMLListCompartmentView',

  UMLClassifierView: [
    'UMLGeneralNodeView',
    {
      ...classifierFlags,
      attributeCompartment: part('AttributeCompartment'),
      operationCompartment: part('OperationCompartment'),
      templateParameterCompartment: part('TemplateParameterCompartment'),
      suppressAttributes: isHidden('attributeCompartment'),
      suppressOperations: isHidden('operationCompartment'),
    },
  ],
  UMLPackageView: 'UMLGeneralNodeView',
  UMLSubsystemView: 'UMLPackageView',
  UMLModelView: 'UMLPackageView',
  UMLClassView: 'UMLClassifierView',
  UMLInterfaceView: 'UMLClassifierView',
  UMLEnumerationView: [
    'UMLGeneralNodeView',
    {
      ...classifierFlags,
      templateParameterCompartment: part('TemplateParameterCompartment'),
      attributeCompartment: part('AttributeCompartment'),
      enumerationLiteralCompartment: part('EnumerationLiteralCompartment'),
      operationCompartment: part('OperationCompartment'),
      suppressLiterals: isHidden('enumerationLiteralCompartment', false),
      suppressOperations: isHidden('operationCompartment'),
    },
  ],
  UMLSignalView: 'UMLClassifierView',
  UMLExceptionView: ['UMLSignalView', { _type: 'UMLSignalView' }],
  UMLGeneralizationView: 'UMLGeneralEdgeView',
  UMLRealizationView: ['UMLGeneralEdgeView', { _type: 'UMLInterfaceRealizationView' }],
  UMLDependencyView: 'UMLGeneralEdgeView',
  UMLAssociationView: [
    'UMLGeneralEdgeView',
    {
      showVisibility: attr('ShowCompartmentVisibility', true),
      headRoleNameLabel: part('HeadRoleNameLabel'),
      tailRoleNameLabel: part('TailRoleNameLabel'),
      headMultiplicityLabel: part('HeadMultiplicityLabel'),
      tailMultiplicityLabel: part('TailMultiplicityLabel'),
      headPropertyLabel: part('HeadPropertyLabel'),
      tailPropertyLabel: part('TailPropertyLabel'),
      headQualifiersCompartment: part('HeadQualifierCompartment'),
      tailQualifiersCompartment: part('TailQualifierCompartment'),
    },
  ],
  UMLPortView: ['NodeView', { showProperty, ...labels }],
  UMLPartView: ['UMLGeneralNodeView', { showVisibility: false }],
  UMLConnectorView: [
    'UMLGeneralEdgeView',
    {
      headRoleNameLabel: part('HeadRoleNameLabel'),
      tailRoleNameLabel: part('TailRoleNameLabel'),
      headMultiplicityLabel: part('HeadMultiplicityLabel'),
      tailMultiplicityLabel: part('TailMultiplicityLabel'),
    },
  ],

  UMLCustomComponentView: 'UMLGeneralNodeView',
  UMLComponentView: 'UMLClassifierView',
  UMLComponentInstanceView: 'UMLCustomComponentView',
  UMLCustomNodeView: 'UMLGeneralNodeView',
  UMLNodeView: 'UMLClassifierView',
  UMLNodeInstanceView: 'UMLCustomNodeView',
  UMLArtifactView: 'UMLClassifierView',

  UMLActorView: 'UMLClassifierView',
  UMLExtensionPointCompartmentView: 'UMLListCompartmentView',
  UMLUseCaseView: ['UMLClassifierView', { extensionPointCompartment: part('ExtensionPointCompartment') }],
  UMLIncludeView: 'UMLGeneralEdgeView',
  UMLExtendView: 'UMLGeneralEdgeView',
  UMLSystemBoundaryView: ['NodeView', { _type: 'RectangleView', isBoundary: true }],

  UMLLifeLineView: ['NodeView', { _type: 'UMLLinePartView' }],
  UMLCustomSeqObjectView: ['UMLGeneralNodeView', { linePart: part('LifeLine') }],
  UMLSeqObjectView: ['UMLCustomSeqObjectView', { _type: 'UMLSeqLifelineView' }],
  UMLSeqClassifierRoleView: ['UMLCustomSeqObjectView', { _type: 'UMLSeqLifelineView' }],
  UMLActivationView: 'NodeView',
  UMLCustomSeqMessageView: ['EdgeView', { showProperty, ...labels, activation: part('Activation') }],
  UMLSeqMessageView: 'UMLCustomSeqMessageView',
  UMLSeqStimulusView: ['UMLCustomSeqMessageView', { _type: 'UMLSeqMessageView' }],
  UMLCustomFrameView: ['NodeView', { nameLabel: part('NameLabel'), frameTypeLabel: part('FrameTypeLabel') }],
  UMLCombinedFragmentView: ['UMLCustomFrameView', { operandCompartment }],

  UMLCustomColObjectView: 'UMLGeneralNodeView',
  UMLSlotCompartmentView: 'UMLListCompartmentView',
  UMLColObjectView: ['UMLCustomColObjectView', { slotCompartment: part('SlotCompartment') }],
  UMLColClassifierRoleView: ['UMLCustomColObjectView', { _type: 'UMLCommLifelineView' }],
  UMLAssociationRoleView: ['UMLAssociationView', { _type: 'UMLConnectorView' }],
  UMLLinkView: [
    'UMLGeneralEdgeView',
    { headRoleNameLabel: part('HeadEndLabel'), tailRoleNameLabel: part('TailEndLabel') },
  ],
  UMLCustomColMessageView: ['EdgeNodeView', { showProperty, ...labels }],
  UMLColMessageView: ['UMLCustomColMessageView', { _type: 'UMLCommMessageView' }],
  UMLColStimulusView: ['UMLCustomColMessageView', { _type: 'UMLCommMessageView' }],

  UMLInternalTransitionCompartmentView: [
    'UMLListCompartmentView',
    { _type: 'UMLInternalActivityCompartmentView' },
  ],
  UMLCustomStateView: [
    'UMLGeneralNodeView',
    {
      internalActivityCompartment: part('InternalTransitionCompartment'),
      decompositionCompartment: part('DecompositionCompartment'),
    },
  ],
  UMLStateView: 'UMLCustomStateView',
  UMLSubmachineStateView: ['UMLCustomStateView', { _type: 'UMLStateView' }],
  UMLPseudostateView: ['NodeView', labels],
  UMLFinalStateView: 'NodeView',
  UMLFlowFinalStateView: ['UMLPseudostateView', { _type: 'UMLPseudostateView' }],
  UMLTransitionView: 'UMLGeneralEdgeView',

  UMLActionStateView: ['UMLGeneralNodeView', { _type: 'UMLActionView' }],
  UMLSubactivityStateView: 'UMLActionStateView',
  UMLObjectFlowStateView: ['UMLGeneralNodeView', { _type: 'UMLObjectNodeView' }],
  UMLSignalAcceptStateView: 'UMLActionStateView',
  UMLSignalSendStateView: 'UMLActionStateView',
  UMLSwimlaneView: [
    'NodeView',
    {
      nameLabel: part('NameLabel'),
      isVertical: isLiteral('Direction', 0),
    },
  ],

  UMLCustomTextView: ['NodeView', { text: attr('Text') }],
  UMLTextView: 'UMLCustomTextView',
  UMLNoteView: 'UMLCustomTextView',
  UMLNoteLinkView: 'EdgeView',
  ShapeView: 'NodeView',
  RectangleView: 'ShapeView',
  RoundRectView: 'ShapeView',
  EllipseView: 'ShapeView',
}
