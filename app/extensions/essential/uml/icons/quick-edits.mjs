// Icons of the buttons and choices beside an edited view: "icon-tool-" and the name.
import * as s from 'tessaly/static/icons/shapes.mjs'
import { element, relationship } from './uml.mjs'

/**
 * The module's own across and arrow stay behind the prefix s, because this file gives the name
 * across to a finished line further down. The drawings are strings, so parts are joined with +,
 * and a later part lies over an earlier one.
 */
const { box, circle, dashed, dot, faint, filled, path, plus, round } = s

/** The drawing of a UML class, for the button that adds one. */
function like(name) {
  // A key that stood in both tables would take the relationship's drawing, as the later spread
  // wins.
  const drawings = { ...element, ...relationship }
  // Keys may hold several names, so each is split and compared by whole names: 'UMLInitialNode'
  // finds 'UMLPseudostate UMLInitialState UMLInitialNode'. A plain substring search for
  // 'UMLMessage' would already stop at 'UMLMessageEndpoint UMLEndpoint'. The first key that
  // matches wins. For an unknown name the result is undefined without an error, so a name changed
  // in uml.mjs must be changed in the calls here too.
  return drawings[Object.keys(drawings).find(names => names.split(' ').includes(name))]
}

/**
 * Reaches from 1.5 down to 5.5, which is where the tip of upToAbove touches it.
 */
const above = box(4.5, 1.5, 7, 4)
/**
 * Its top edge at 10.5 is where the stem of upFromBelow ends.
 */
const below = box(4.5, 10.5, 7, 4)
/**
 * The triangle has its tip at 1.5 and its base at 5, and the stem runs on for 5.5 to 10.5.
 * Whatever is drawn below must begin there: the box does, and so does the circle of
 * 'subinterface', with centre 12.5 and radius 2.
 */
const upFromBelow = path('M8 1.5l-2.5 3.5h5zM8 5v5.5')
/**
 * The counterpart of upFromBelow, with the tip at 5.5 and the stem from 9 to 14.5. The circle of
 * 'superinterface' fits it as the box does, since 3.5 plus radius 2 is 5.5.
 */
const upToAbove = path('M8 5.5L5.5 9h5zM8 9v5.5')
/**
 * Its left edge at 9.5 is where the lines from the left must end: 1.5 plus 8 for a plain line, or
 * 6 plus 3.5 after a diamond.
 */
const right = box(9.5, 4.5, 5, 7)
/**
 * The second stroke stops at 8.5 while the first goes down to 13. That keeps the lower right
 * corner open, as in the outlines of 'create-type' and 'create-signal', to which plus is added as
 * well.
 */
const parentheses = path('M4 3c-2.5 3-2.5 7 0 10M8 3c1.5 2 2 4 1.5 5.5')
/**
 * A bare line from 1.5 to 14.5 at half height; what is added to it near the right end tells the
 * kinds of navigability apart.
 */
const across = path('M1.5 8h13')
/**
 * The centre is given, and the shape reaches 4.5 to either side and 2.5 up and down. So oval(10,
 * 8) begins at 5.5, where the line of 'associated-usecase' ends, and oval(8, 12) leaves the space
 * above 9.5 to the dashed arrows.
 */
const oval = (x, y) => circle(x, y, 4.5, 2.5)
/**
 * Only the middle is variable, the heights are fixed from the head at 2.5 to the feet at 13. The
 * arms take 2.5 to either side, so person(4) spans 1.5 to 6.5 and leaves room for the line that
 * starts at 7.5.
 */
const person = x => circle(x, 4, 1.5) + path(`M${x} 5.5v4M${x - 2.5} 7h5M${x} 9.5l-2.5 3.5M${x} 9.5l2.5 3.5`)
/**
 * Here x and y are the centre of the head, and the body ends at y + 3.5. The legs are left to the
 * caller and must start at that point: small(8, 9) goes with legs from 12.5, small(8, 2.5) with
 * legs from 6.
 */
const small = (x, y) => circle(x, y, 1) + path(`M${x} ${y + 1}v2.5M${x - 1.5} ${y + 2}h3`)

/**
 * The values are built once, when the module loads. Most are drawings, but a bare word such as
 * 'braces' or 'list-search' contains no shape, so it can't be joined with others by + and whoever
 * reads the table has to tell the two apart. Different names may share a drawing, as 'final-state'
 * and 'final-node' do.
 */
export const tool = {
  // Quick edits of classes and packages
  public: path('M8 3.5v9M3.5 8h9'),
  protected: path('M6.5 3l-1.5 10M11 3L9.5 13M3.5 6h9.5M3 10h9.5'),
  private: path('M3.5 8h9'),
  package: path('M2.5 9.5c1.5-3 3.5-3 5.5-1.5s4 1.5 5.5-1.5'),
  note: like('UMLNote'),
  constraint: 'braces',
  subclass: below + upFromBelow,
  superclass: above + upToAbove,
  subinterface: circle(8, 12.5, 2) + upFromBelow,
  superinterface: circle(8, 3.5, 2) + upToAbove,
  'realizing-class': below + path('M8 1.5l-2.5 3.5h5z') + dashed('M8 5v5'),
  'provided-interface': circle(10.5, 8, 3.5) + path('M1.5 8H7'),
  'required-interface': path('M13 4.5a3.5 3.5 0 0 0 0 7M1.5 8h8'),
  'associated-class': right + path('M1.5 8h8'),
  'aggregated-class': right + path('M1 8l2.5-2L6 8l-2.5 2zM6 8h3.5'),
  'composited-class': right + filled('M1 8l2.5-2L6 8l-2.5 2z') + path('M6 8h3.5'),
  port: like('UMLPort'),
  part: like('UMLPart'),
  'connected-part': right + path('M1.5 8h8') + dot(2.5, 8, 1),
  'linked-object': right + path('M1.5 8h8M11 9.5h2'),
  attribute: like('UMLAttribute'),
  operation: like('UMLOperation'),
  reception: like('UMLReception'),
  literal: like('UMLEnumerationLiteral'),
  slot: like('UMLSlot'),
  'template-parameter': like('UMLTemplateParameter'),
  'template-parameter-substitution': like('UMLTemplateParameterSubstitution'),
  subpackage: path('M1.5 8.5V2.5h4v2h5v4zM8 8.5v3') + path('M5.5 14.5v-3h5v3z'),
  'dependant-package': path('M8.5 11.5v-7h2.5v2h3.5v5z') + path('M1 8h1.5M4 8h1.5M5 6L7 8L5 10'),
  'depending-package': path('M8.5 11.5v-7h2.5v2h3.5v5z') + path('M7 8H5.5M4 8H1M3 6L1 8l2 2'),
  'select-owner-attribute': 'list-search',
  'select-type': 'list-search',
  'select-signal': 'list-search',
  'select-operation': 'list-search',
  'create-type': faint('M1.5 2.5h11v5M1.5 2.5v9h6M1.5 6h11') + plus,
  'create-signal': faint('M1.5 3.5h8l3.5 4M1.5 3.5v7h6') + plus,
  'create-operation': parentheses + plus,

  // Quick edits of behaviour
  operand: like('UMLInteractionOperand'),
  region: like('UMLRegion'),
  event: like('UMLEvent'),
  'message-lifeline':
    s.across(1.5, 7) + path('M4.5 5.5L7 8l-2.5 2.5') + path('M8.5 2.5h6v3h-6z') + dashed('M11.5 6v9'),
  'create-message-lifeline':
    path('M1.5 8h1.5M4.5 8h2M4.5 5.5L7 8l-2.5 2.5') + path('M8.5 6.5h6v3h-6z') + dashed('M11.5 10v5'),
  'connected-lifeline': right + path('M1.5 8h8'),
  'self-message': like('UMLSelfMessage'),
  'found-message': like('UMLFoundMessage'),
  'lost-message': like('UMLLostMessage'),
  'message-from-gate': filled('M1.5 6.5h3v3h-3z') + s.across(4.5, 14.5) + s.arrow(),
  'message-to-gate': filled('M11.5 6.5h3v3h-3z') + s.across(1.5, 11) + s.arrow(11),
  'reply-message': like('UMLReplyMessage'),
  'forward-message': like('UMLForwardMessage'),
  'reverse-message': like('UMLReverseMessage'),
  'self-connector': like('UMLSelfConnector'),
  'create-state-condition': like('UMLTimingState'),
  'time-segment': like('UMLTimeSegment'),
  'synch-call': like('UMLMessage'),
  'asynch-call': like('UMLAsyncMessage'),
  'asynch-signal': like('UMLAsyncSignalMessage'),
  'create-message': like('UMLCreateMessage'),
  'delete-message': like('UMLDeleteMessage'),
  reply: like('UMLReplyMessage'),
  'initial-state': like('UMLInitialState'),
  'initial-node': like('UMLInitialNode'),
  'final-state': like('UMLFinalState'),
  'final-node': like('UMLFinalState'),
  choice: like('UMLChoice'),
  decision: like('UMLChoice'),
  merge: like('UMLMergeNode'),
  fork: like('UMLFork'),
  join: like('UMLJoin'),
  'entry-activity': path('M1.5 8h6M5 5.5L7.5 8L5 10.5') + round(8.5, 4.5, 6, 7, 2),
  'do-activity': round(2.5, 4.5, 11, 7, 3) + filled('M6.5 6l3.5 2l-3.5 2z'),
  'exit-activity': round(1.5, 4.5, 6, 7, 2) + path('M7.5 8h7M12 5.5l2.5 2.5l-2.5 2.5'),
  effect: s.across(1.5, 14.5, 11.5) + s.arrow(14.5, 11.5) + path('M4.5 3L2.5 7M8 2.5v4'),
  'internal-transition': faint('M1.5 1.5h13v13h-13z') + path('M4 8h7.5M9 5.5l2.5 2.5L9 10.5'),
  'connection-point-reference': like('UMLConnectionPointReference'),
  'incoming-transition': path('M1.5 8h6M5 5.5L7.5 8L5 10.5') + round(9.5, 4.5, 5, 7, 2),
  'outgoing-transition': round(1.5, 4.5, 5, 7, 2) + path('M6.5 8h8M12 5.5l2.5 2.5l-2.5 2.5'),
  'incoming-control-flow': path('M1.5 8h6M5 5.5L7.5 8L5 10.5') + round(8.5, 5.5, 6, 5, 2.5),
  'outgoing-control-flow': round(1.5, 5.5, 6, 5, 2.5) + path('M7.5 8h7M12 5.5l2.5 2.5l-2.5 2.5'),
  'incoming-object-flow': path('M1.5 8h6M5 5.5L7.5 8L5 10.5') + box(8.5, 5.5, 6, 5),
  'outgoing-object-flow': box(1.5, 5.5, 6, 5) + path('M7.5 8h7M12 5.5l2.5 2.5l-2.5 2.5'),
  'input-pin': like('UMLInputPin'),
  'output-pin': like('UMLOutputPin'),
  stereotype: like('UMLStereotype'),
  substereotype: path('M8 1.5l-2.5 3h5zM8 4.5v4M6.5 9.5L4 12l2.5 2.5M11.5 9.5L9 12l2.5 2.5'),
  superstereotype: path('M6.5 1.5L4 4l2.5 2.5M11.5 1.5L9 4l2.5 2.5M8 7.5L5.5 10.5h5zM8 10.5v4'),

  // Lines and their ends
  'end-order-hide': faint('M1.5 8h13') + path('M2 14L14 2'),
  'end-order-forward': path('M1.5 11.5h13') + filled('M6 3l5 3l-5 3z'),
  'end-order-backward': path('M1.5 11.5h13') + filled('M10 3l-5 3l5 3z'),
  'navigability-unspecified': across,
  navigable: across + path('M10.5 4l4 4l-4 4'),
  'not-navigable': across + path('M8.5 5l5 6M13.5 5l-5 6'),
  'aggregation-none': path('M1.5 8h4.5') + dashed('M6 8l4.2-3l4.3 3l-4.3 3z'),
  'aggregation-shared': path('M1.5 8h4.5M6 8l4.2-3l4.3 3l-4.3 3z'),
  'aggregation-composite': path('M1.5 8h4.5') + filled('M6 8l4.2-3l4.3 3l-4.3 3z'),
  qualifier: box(1.5, 4.5, 5, 7) + path('M6.5 8h8'),

  // Deployment
  'communicating-node': path('M1.5 8h5M6.5 6.5h6v6h-6zM6.5 6.5l2-3h6v6l-2 3M12.5 6.5l2-3'),
  'deployed-artifact': path('M4.5 7.5h4.5l2.5 2v5h-7z') + dashed('M8 7.5V2') + path('M5.5 4L8 1.5L10.5 4'),
  'deployed-component':
    path('M5.5 8.5v-1h7v7h-7v-1M4 8.5h3v1.5H4zM4 12h3v1.5H4z') +
    dashed('M8.5 7.5V2') +
    path('M6 4l2.5-2.5L11 4'),

  // Use cases
  'associated-actor': person(4) + path('M7.5 8h7'),
  'associated-usecase': path('M1.5 8h4') + oval(10, 8),
  'included-usecase': oval(8, 12) + dashed('M8 1.5v7') + path('M5.5 6L8 8.5L10.5 6'),
  'extended-usecase': oval(8, 12) + dashed('M8 9.5V2') + path('M5.5 4L8 1.5L10.5 4'),
  'extension-point': circle(8, 8, 6.5, 4.5) + path('M2.5 6h11') + dot(8, 9, 1),
  subactor: small(8, 9) + path('M8 12.5l-1.5 2M8 12.5l1.5 2') + path('M8 1.5L5.5 5h5zM8 5v2'),
  superactor: small(8, 2.5) + path('M8 6l-1.5 2M8 6l1.5 2') + path('M8 9L5.5 12h5zM8 12v3'),
}
