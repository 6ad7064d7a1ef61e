// Icons of the UML classes and of the toolbox items that make them.
import * as s from 'tessaly/static/icons/shapes.mjs'

/**
 * box, round and circle give finished drawings, while the functions in data give only path data
 * that still has to be wrapped in path, dashed, faint or filled.
 */
const { box, circle, dashed, data, dot, faint, filled, letter, path, round } = s
/**
 * These return the bare outline, for shapes that are to be dashed, faint or filled, or that go on
 * with further strokes in the same path, as frame does. Mind the similar names: round is a
 * drawing, rounded is its data.
 */
const { rectangle, rounded, ellipse } = data

/**
 * Left, top, width and height of the usual outline, which therefore ends at 14.5 and 13.5. It is
 * spread into calls, and a corner radius may follow it, as in round(...whole, 3). Drawings that
 * add strokes up to this outline repeat its numbers, so a change here has to be carried over to
 * them.
 */
const whole = [1.5, 2.5, 13, 11]
const underline = path('M4.5 10.5h7')
/**
 * The outline of a sheet with its upper right corner cut off, between (9.5, 1.5) and (13, 5). The
 * closing z matters, because page continues the same string with another stroke.
 */
const pageData = 'M3.5 1.5h6l3.5 3.5v9.5h-9.5z'
/**
 * The added stroke goes down and then right by 3.5, so it starts and ends at the two points of the
 * cut corner and makes the fold.
 */
const page = path(`${pageData}M9.5 1.5v3.5h3.5`)
/**
 * Starts at the lower left and goes round clockwise: up to 2.5, along the tab to 7, down to 5.5,
 * along the body to 14.5 and down to 13.5. The bottom edge comes from z.
 */
const packageData = 'M1.5 13.5v-11h5.5v3h7.5v8z'
/**
 * The extra stroke runs from 1.5 to 7 at height 5.5 and so separates the tab from the body.
 * Models, subsystems and profiles put their marks on top of this, below that line.
 */
const packageShape = path(`${packageData}M1.5 5.5h5.5`)
/**
 * The left side of the body is drawn in three pieces, since two lugs from 2.5 to 6.5 lie across
 * it. A closed rectangle would run right through them.
 */
const component = path('M4.5 5v-2.5h10v11h-10v-2M4.5 9v-1.5M2.5 4.5h4v2.5h-4zM2.5 9h4v2.5h-4z')
/**
 * The front is 9.5 by 9, and the back edges are shifted by 3.5 to the right and 4 up. The last
 * stroke joins the front's upper right corner at (11, 5.5) to the rear one at (14.5, 1.5). All
 * three places use the same shift and must change together.
 */
const cube = path('M1.5 5.5h9.5v9h-9.5zM1.5 5.5l3.5-4h9.5v9l-3.5 4M11 5.5l3.5-4')
/**
 * The bar is 1 wide, from 7.5 to 8.5. Fork and join share it and differ only in the lines added,
 * which stop at 7.5 on the left and go on at 8.5 on the right: two in and one out for a join, one
 * in and two out for a fork.
 */
const bars = { fork: filled('M7.5 2h1v12h-1z') }
/**
 * Fills the square from 1.5 to 14.5, which leaves no room for lines beside it; the merge node
 * draws a smaller one of its own for that reason.
 */
const bigDiamond = path('M8 1.5L14.5 8L8 14.5L1.5 8z')
/**
 * The stroke after the rectangle is the label's corner: along 6.5 to the right, slanting up to (7,
 * 5) and then by 2.5 to the top edge at 2.5. It meets the outline only as long as whole keeps its
 * left and top.
 */
const frame = path(`${rectangle(...whole)}M1.5 6.5h4l1.5-1.5v-2.5`)
/**
 * A box whose right side is pushed out to a tip: the straight edges end at 11 and the slants meet
 * at (14.5, 8).
 */
const send = 'M1.5 3.5h9.5l3.5 4.5l-3.5 4.5h-9.5z'
/**
 * The reverse of the tip in send: the left side is bent inwards to (5, 8), and z draws the upper
 * half of that notch. Receptions and accepted signals both use it.
 */
const accept = 'M1.5 3.5h13v9h-13l3.5-4.5z'
/**
 * Given a single radius, it is a true circle from 1.5 to 14.5; the letter or star inside tells the
 * two kinds of history apart.
 */
const history = circle(8, 8, 6.5)
/**
 * Top, right and bottom of an owner whose left side would be at 8 but is left out. What sits on
 * that border is centred on 8, such as a port from 5.5 to 10.5, and so lies half inside and half
 * outside. Output expansion nodes draw the mirror image themselves, with the owner on the left.
 */
const borderLeft = faint('M8 1.5h6.5v13H8')
const bolt = path('M9 2.5L5 8.5h5.5L7 13.5')
/**
 * Lies between 6.5 and 9.5, so its middle is at the height 8 of the text line beside it.
 * Enumeration literals use a hollow box of the same place and size.
 */
const bullet = filled(rectangle(2.5, 6.5, 3, 3))

/**
 * A key lists the names that share one drawing, separated by single blanks, and a lookup by name
 * has to split it. A name should therefore stand in one key only. The names matter beyond this
 * table: the quick edits borrow drawings by them, and model classes build icon names such as
 * icon-UMLSwimlaneVert from them. Bare words like 'clock' or 'database' are not drawings.
 */
export const element = {
  'UMLModelElement UMLFeature UMLClassifier': box(...whole),
  'UMLAttribute UMLStructuralFeature': bullet + path('M8 8h6'),
  'UMLOperation UMLBehavioralFeature': path('M5.5 3c-3 3-3 7 0 10M10.5 3c3 3 3 7 0 10'),
  UMLParameter: path('M5.5 3c-3 3-3 7 0 10M10.5 3c3 3 3 7 0 10') + dot(8, 8, 1),
  UMLReception: path(accept),
  UMLTemplateParameter: dashed(rectangle(...whole)) + letter.T,
  'UMLConstraint UMLIntervalConstraint': 'braces',
  UMLTimeConstraint: 'clock',
  UMLDurationConstraint: path('M2.5 3v10M13.5 3v10M2.5 8h11M5 5.5l-2.5 2.5l2.5 2.5M11 5.5l2.5 2.5l-2.5 2.5'),
  'UMLBehavior UMLOpaqueBehavior': 'code',
  UMLEvent: bolt,
  UMLPackage: packageShape,
  UMLModel: packageShape + path('M8 7.5l2.5 4h-5z'),
  UMLSubsystem: packageShape + path('M8 7.5v2M5.5 11.5v-2h5v2'),
  UMLProfile: packageShape + path('M7 8l-1.5 1.5L7 11M9.5 8l1.5 1.5L9.5 11'),
  UMLClass: box(...whole) + path('M1.5 6.5h13M1.5 10h13'),
  UMLInterface: circle(8, 5.5, 4) + path('M8 9.5v5'),
  UMLSignal: box(...whole) + path('M4.5 5.5h4.5l2.5 2.5l-2.5 2.5h-4.5z'),
  UMLDataType: box(...whole) + letter.D,
  UMLPrimitiveType: box(...whole) + letter.P,
  UMLEnumeration: box(...whole) + path('M4.5 5.5h1M7.5 5.5h4M4.5 8h1M7.5 8h4M4.5 10.5h1M7.5 10.5h4'),
  UMLEnumerationLiteral: box(2.5, 6.5, 3, 3) + path('M8 8h6'),
  UMLNaryAssociationNode: path('M8 4L14.5 8L8 12L1.5 8z'),
  UMLSlot: bullet + path('M8.5 6.5h5M8.5 9.5h5'),
  'UMLObject UMLInstance': box(...whole) + path('M5 6.5h6') + underline,
  UMLArtifact: page,
  UMLArtifactInstance: page + path('M5.5 11.5h5'),
  UMLComponent: component,
  UMLComponentInstance: component + path('M8.5 10.5h4'),
  UMLNode: cube,
  UMLNodeInstance: cube + path('M3.5 11.5h5'),
  UMLPort: borderLeft + filled(rectangle(5.5, 5.5, 5, 5)),
  UMLPart: faint(rectangle(1.5, 1.5, 13, 13)) + box(4.5, 5.5, 7, 5),
  UMLCollaboration: dashed(ellipse(8, 8, 6.5, 4.5)),
  UMLCollaborationUse: dashed(ellipse(8, 8, 6.5, 4.5)) + dot(8, 6.5, 0.4) + dot(8, 9.5, 0.4),
  UMLUseCase: circle(8, 8, 6.5, 4.5),
  UMLExtensionPoint: circle(8, 8, 6.5, 4.5) + path('M2.5 6h11'),
  UMLActor: circle(8, 3.5, 2) + path('M8 5.5v5M3.5 7.5h9M8 10.5l-3.5 4M8 10.5l3.5 4'),
  UMLUseCaseSubject: box(1.5, 1.5, 13, 13) + circle(8, 9, 4, 2.5),
  UMLStateMachine: round(1.5, 2.5, 13, 11) + dot(4.5, 8, 1) + round(8.5, 5.5, 4, 5, 1.5) + path('M5.5 8h3'),
  UMLRegion: dashed(rectangle(...whole)),
  UMLVertex: circle(8, 8, 4),
  UMLConnectionPointReference: borderLeft + circle(8, 8, 3),
  'UMLPseudostate UMLInitialState UMLInitialNode': dot(8, 8, 4),
  UMLDeepHistory: history + path('M4.5 5v6M8 5v6M4.5 8H8M11 5v3M9.7 5.800l2.6 1.5M12.3 5.800l-2.6 1.5'),
  UMLShallowHistory: history + letter.H,
  'UMLJoin UMLJoinNode': bars.fork + path('M1.5 4.5h6M1.5 11.5h6M8.5 8h6'),
  'UMLFork UMLForkNode': bars.fork + path('M1.5 8h6M8.5 4.5h6M8.5 11.5h6'),
  UMLJunction: dot(8, 8, 2.5) + path('M1.5 8h4M10.5 8h4'),
  'UMLChoice UMLDecisionNode': bigDiamond,
  UMLMergeNode: path('M10 3.5L14.5 8L10 12.5L5.5 8zM1.5 4.5l4.5 3M1.5 11.5l4.5-3'),
  UMLEntryPoint: borderLeft + circle(8, 8, 3.5),
  UMLExitPoint: borderLeft + circle(8, 8, 3.5) + path('M5.5 5.5l5 5M10.5 5.5l-5 5'),
  UMLTerminate: path('M3.5 3.5l9 9M12.5 3.5l-9 9'),
  UMLState: round(1.5, 3.5, 13, 9),
  UMLCompositeState: round(1.5, 1.5, 13, 13) + round(4.5, 6.5, 7, 5, 1.5),
  UMLSubmachineState:
    round(1.5, 2.5, 13, 11) + circle(6, 9.5, 1.2) + circle(11, 9.5, 1.2) + path('M7.2 9.5h2.6'),
  UMLOrthogonalState: round(1.5, 2.5, 13, 11) + dashed('M2 8h12'),
  'UMLFinalState UMLFinalNode UMLActivityFinalNode': circle(8, 8, 6) + dot(8, 8, 2.5),
  UMLActivity: round(1.5, 2.5, 13, 11) + path('M8 6v2M5 10.5v-2.5h6v2.5M8 8v2.5'),
  'UMLAction UMLActivityNode': round(1.5, 4.5, 13, 7, 3.5),
  UMLPin: borderLeft + box(5.5, 5.5, 5, 5),
  UMLInputPin: borderLeft + box(5.5, 5.5, 5, 5) + path('M1 8h3.5M3 6.5L4.5 8L3 9.5'),
  UMLOutputPin: borderLeft + box(5.5, 5.5, 5, 5) + path('M4.5 8H1M2.5 6.5L1 8l1.5 1.5'),
  'UMLExpansionNode UMLInputExpansionNode': borderLeft + box(5.5, 3.5, 5, 9) + path('M5.5 6.5h5M5.5 9.5h5'),
  UMLOutputExpansionNode: faint('M8 1.5H1.5v13H8') + box(5.5, 3.5, 5, 9) + path('M5.5 6.5h5M5.5 9.5h5'),
  UMLObjectNode: box(1.5, 4.5, 13, 7),
  UMLCentralBufferNode: box(1.5, 4.5, 13, 7) + path('M4.5 8h7'),
  UMLDataStoreNode: 'database',
  UMLActivityParameterNode: faint('M8 1.5h6.5v13H8') + box(3.5, 5.5, 9, 5),
  UMLControlNode: circle(8, 8, 4),
  UMLFlowFinalNode: circle(8, 8, 6) + path('M4 4l8 8M12 4l-8 8'),
  'UMLActivityPartition UMLSwimlaneVert': box(1.5, 1.5, 13, 13) + path('M8 1.5v13M1.5 5.5h13'),
  UMLSwimlaneHorz: box(1.5, 1.5, 13, 13) + path('M1.5 8h13M5.5 1.5v13'),
  UMLActivityGroup: dashed(rectangle(...whole)),
  UMLInterruptibleActivityRegion:
    dashed(rounded(1.5, 1.5, 13, 13, 2.5)) + path('M9 4.5L6.5 8.5h3.5L7.5 11.5'),
  UMLStructuredActivityNode: dashed(rounded(...whole, 2.5)),
  UMLExpansionRegion: dashed(rounded(...whole, 2.5)) + filled('M5.5 1.5h5v2h-5z'),
  UMLExceptionHandler: path('M2 12.5l6-3l-1-3.5l7-3.5M10 2.5h4v4'),
  UMLActivityEdgeConnector: circle(8, 8, 6) + letter.A,
  'UMLInteraction UMLInteractionFragment UMLFrame': frame,
  UMLStateInvariant: faint('M8 1v2.5M8 12.5V15') + round(3.5, 4.5, 9, 7, 3),
  UMLContinuation: round(1.5, 5.5, 13, 5, 2.5) + faint('M4.5 1v4M4.5 11v4M11.5 1v4M11.5 11v4'),
  UMLInteractionOperand: dashed('M1.5 8h13') + faint('M1.5 8v5.5h13V8'),
  UMLCombinedFragment: frame + dashed('M2 9.5h12'),
  UMLInteractionUse: frame + path('M8.5 9.5h3.5'),
  'UMLLifeline UMLTimingLifeline': box(3.5, 1.5, 9, 4) + dashed('M8 6v9'),
  'UMLMessageEndpoint UMLEndpoint': dot(8, 8, 2.5),
  UMLGate: borderLeft + filled(rectangle(6.5, 6.5, 3, 3)),
  UMLInformationItem: box(...whole) + filled('M6 5.5l4.5 2.5L6 10.5z'),
  UMLImage: 'photo',
  UMLStereotype: path('M7 3.5L2.5 8L7 12.5M13.5 3.5L9 8l4.5 4.5'),
  UMLMetaClass: box(...whole) + path('M1.5 6h13') + path('M5.5 11.5V8.5l2.5 2l2.5-2v3'),
  'UMLTimingState UMLStateCondition':
    path('M1.5 3.5h3M1.5 8h3M1.5 12.5h3') + faint('M6.5 3.5h8M6.5 8h8M6.5 12.5h8'),
  UMLTimeSegment: faint('M1.5 12.5h13') + path('M1.5 10.5h4v-6h5v6h4'),
  UMLTimeTick: path('M1.5 8h13M4.5 6v4M8 4.5v7M11.5 6v4'),
  UMLText: letter.T,
  UMLTextBox: box(...whole) + letter.T,
  UMLNote: path('M1.5 2.5h9.5l3.5 3.5v7.5h-13zM11 2.5v3.5h3.5'),
  Rectangle: box(...whole),
  RoundedRectangle: round(...whole, 3),
  Ellipse: circle(8, 8, 6.5, 5.5),
  Image: 'photo',
  UMLSendSignal: path(send),
  UMLAcceptSignal: path(accept),
  UMLAcceptTimeEvent: path('M3.5 1.5h9L3.5 14.5h9z'),
  UMLBoundary: circle(10, 8, 4.5) + path('M1.5 3.5v9M1.5 8h4'),
  UMLControl: circle(8, 9, 5) + path('M9.5 2L7 4l2.5 2'),
  UMLEntity: circle(8, 7, 5) + path('M3 13.5h10'),
}

/**
 * Here across and arrow are functions, called with no arguments for the full width or with where
 * to start and end, so that a line can stop before something else: a lost message ends at 10.5
 * because its dot starts at 11.5.
 */
const { line, dashes, stick, triangle, diamond, solidDiamond, across, arrow, solidArrow } = s

/**
 * Built from a line and what is put at its end. Diamonds and triangles go with lines of their own,
 * such as s.lineToDiamond, so exchange both parts together. The create message removes one dash
 * from s.dashedAcross by its exact text, as it would lie in the box that begins at 9.5. If that
 * text changed in the shapes, replace would find nothing and silently leave the dash there.
 */
export const relationship = {
  'UMLRelationshipEnd UMLAssociationEnd UMLLinkEnd UMLConnectorEnd': faint('M2 14L9 7') + circle(11, 5, 2.5),
  'UMLUndirectedRelationship UMLAssociation UMLLink UMLCommunicationPath FreeLine': line,
  'UMLDirectedRelationship UMLDirectedAssociation UMLDirectedLink': line + stick,
  UMLAggregation: s.lineToDiamond + diamond,
  UMLComposition: s.lineToDiamond + solidDiamond,
  'UMLDependency UMLAbstraction UMLTemplateBinding UMLRoleBinding UMLDeployment': dashes + stick,
  'UMLRealization UMLInterfaceRealization UMLComponentRealization': s.dashesToTriangle + triangle,
  UMLGeneralization: s.lineToTriangle + triangle,
  UMLExtension: s.lineToTriangle + s.solidTriangle,
  'UMLAssociationClassLink UMLAssociationClass': path('M1.5 4h13') + dashed('M8 4v4.5') + box(4.5, 8.5, 7, 5),
  UMLLinkObjectLink: path('M1.5 4h13') + dashed('M8 4v4.5') + box(4.5, 8.5, 7, 5) + path('M6.5 11.5h3'),
  UMLTemplateParameterSubstitution: path('M2.5 3h4M4.5 3v5M1.5 11.5h10M9 9l2.5 2.5L9 14'),
  UMLConnector: line + dot(2.5, 13.5, 1) + dot(13.5, 2.5, 1),
  UMLInclude: dashes + stick + path('M2 2v4'),
  UMLExtend: dashes + stick + path('M5 2H2v4h3M2 4h2.5'),
  UMLContainment: path('M2 14l6.8-6.8') + circle(11, 5, 3) + path('M8.9 7.100l4.2-4.200M8.9 2.900l4.2 4.2'),
  'UMLTransition UMLActivityEdge UMLControlFlow': across() + arrow(),
  UMLSelfTransition: path('M3.5 14.5v-10h9v7M9.5 8.5l3 3.5l3-3.5'),
  UMLObjectFlow: s.dashedAcross + path('M11.5 8h3') + arrow(),
  UMLActivityInterrupt: path('M1.5 10.5h6l1.5-5h5.5M11.5 2.5l3 3l-3 3'),
  'UMLMessage UMLForwardMessage': across(1.5, 10) + solidArrow(),
  UMLReverseMessage: across(6, 14.5) + filled('M6.5 5l-5 3l5 3z'),
  UMLSelfMessage: path('M2.5 4.5h9v7H7') + filled('M7 8.5l-4.5 3l4.5 3z'),
  UMLAsyncMessage: across() + arrow(),
  UMLReplyMessage: path('M14.5 8h-2.200M10.5 8H8.300M6.5 8H1.5') + path('M5.5 4.5L1.5 8l4 3.5'),
  UMLCreateMessage:
    s.dashedAcross.replace('M9.5 8h2.2', '') + path('M6 5.5l2.5 2.5L6 10.5') + box(9.5, 5.5, 5, 5),
  UMLDeleteMessage: across(1.5, 8) + path('M5.5 5.5L8 8l-2.5 2.5M10 5.5l4.5 5M14.5 5.5l-4.5 5'),
  UMLAsyncSignalMessage: across() + path('M10.5 4.5l4 3.5'),
  UMLFoundMessage: dot(3, 8, 1.5) + across(4.5, 14.5) + arrow(),
  UMLLostMessage: across(1.5, 10.5) + path('M7.5 5l3 3l-3 3') + dot(13, 8, 1.5),
  UMLSelfConnector: path('M3.5 14.5v-10h9v10'),
  UMLInformationFlow: dashes + s.smallTriangle,
  UMLNoteLink: dashes,
}

// A diagram is a quiet frame around what it mostly shows.
const sheet = faint(rounded(0.5, 1.5, 15, 13, 2))

/**
 * The sheet reaches from 0.5 to 15.5 across and from 1.5 to 14.5 down, and the contents keep
 * between 3 and 13 across and 4 and 12.5 down so as not to touch it. Put the sheet first, so that
 * the contents lie over it.
 */
export const diagram = {
  'UMLDiagram UMLClassDiagram': sheet + box(3.5, 4.5, 4, 3) + box(8.5, 9.5, 4, 2) + path('M5.5 7.5v3h3'),
  UMLPackageDiagram: sheet + path('M3.5 12V4.5h3.5v2h5.5V12zM3.5 6.5h3.5'),
  UMLCompositeStructureDiagram:
    sheet + box(4.5, 4.5, 8, 7) + filled(rectangle(3.5, 7, 2, 2)) + path('M8 8h2.5'),
  UMLObjectDiagram: sheet + box(3.5, 4.5, 9, 7) + path('M5.5 9.5h5'),
  UMLComponentDiagram: sheet + path('M5.5 4.5h7v7h-7zM3.5 6h3M3.5 10h3'),
  UMLDeploymentDiagram: sheet + path('M3.5 7h6.5v5H3.5zM3.5 7l2-2.5h7v5L10 12M10 7l2.5-2.5'),
  UMLUseCaseDiagram: sheet + circle(8, 8, 4.5, 3),
  UMLStatechartDiagram: sheet + dot(4.5, 8, 1) + path('M5.5 8h2') + round(7.5, 5.5, 5, 5, 1.5),
  UMLActivityDiagram: sheet + round(3.5, 4.5, 9, 3, 1.5) + path('M8 7.5v1.5l2 1.5L8 12.5l-2-2L8 9'),
  UMLSequenceDiagram: sheet + path('M4.5 4v8.5M11.5 4v8.5M4.5 8h6M8.5 6l2.5 2l-2.5 2'),
  UMLCommunicationDiagram: sheet + circle(5, 10, 1.8) + circle(11, 6, 1.8) + path('M6.5 9l3-2'),
  UMLTimingDiagram: sheet + path('M3 10.5h2.5v-5h4v5H13'),
  UMLInteractionOverviewDiagram: sheet + path('M3.5 4.5h9v7h-9zM3.5 6.5h2.5l1-1v-1'),
  UMLInformationFlowDiagram: sheet + path('M3 8h1.5M6 8h1.5') + filled('M8.5 5.5L13 8l-4.5 2.5z'),
  UMLProfileDiagram: sheet + path('M7 5L4 8l3 3M12 5L9 8l3 3'),
}
