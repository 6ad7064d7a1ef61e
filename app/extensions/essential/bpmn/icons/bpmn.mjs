/*
 * Builds the icons of BPMN elements, relationships, diagrams and tools as strings of SVG markup
 * with the helpers from shapes.mjs. Because the parts are strings, + lays them over each other,
 * the later ones on top. Shared parts such as the card and the diamond come first, and the
 * exported tables combine them with further signs. The coordinates written here fit a square of 16
 * by 16 with its middle at 8, 8.
 */
import * as s from 'tessaly/static/icons/shapes.mjs'

const { circle, dashed, data, dot, faint, filled, line, path, plus, round } = s

/**
 * A finished shape that can be joined to others with +. In contrast, data.rounded yields mere path
 * data, which has to go through path, faint or dashed.
 */
const card = round(1.5, 3.5, 13, 9, 2)
/**
 * The outline is faint, so that the sign of the kind of task stands out, and from 2.5 to 13.5 it
 * is higher than the card.
 */
const inCard = drawing => faint(data.rounded(1.5, 2.5, 13, 11, 2)) + drawing
const ring = circle(8, 8, 6)
/**
 * The inner circle leaves a radius of 4 for a sign, where the single ring leaves 6.
 */
const rings = ring + circle(8, 8, 4)
/**
 * The corners lie 6.5 from the middle at 8, 8, so the signs of gateways are drawn around that
 * point.
 */
const diamond = path('M8 1.5L14.5 8L8 14.5L1.5 8z')
const envelope = path('M4.5 5.5h7v5h-7zM4.5 5.5L8 8.500l3.5-3')
const page = path('M3.5 1.5h6l3.5 3.5v9.5h-9.5zM9.5 1.500v3.500h3.5')
/**
 * Bare path data rather than markup, because the call conversation puts it into an element with a
 * heavier stroke.
 */
const hexagon = 'M4.5 3.5h7L14.5 8l-3 4.500h-7L1.5 8z'
const small = path('M5.5 9.500h5v4h-5zM8 10.500v2M7 11.500h2')
const person = circle(8, 6, 1.5) + path('M5.5 11c0-4 5-4 5 0z')
/**
 * The eight teeth end about 2.5 from the middle and the hub has a radius of 2, which leaves a
 * small gap between them.
 */
const gear =
  circle(8, 8, 2) +
  path(
    'M8 4v1.500M8 10.500V12M4 8h1.500M10.5 8H12M5.2 5.200l1 1M9.8 9.800l1 1M10.8 5.200l-1 1M6.2 9.800l-1 1',
  )
/**
 * The line at 4.5 cuts off the strip for the name. The line of a lane starts there, so it doesn't
 * cross the strip.
 */
const pool = path('M1.5 3.5h13v9h-13zM4.5 3.500v9')
/**
 * The pool turned upright: the strip is at the top, and the line of a lane runs down from 4.5.
 */
const upright = path('M3.5 1.500h9v13h-9zM3.5 4.500h9')
/**
 * On the card, which reaches from 3.5 to 12.5, these leave a band of 2.5 at the top and at the
 * bottom and 4 between them.
 */
const bands = path('M1.5 6h13M1.5 10h13')

/** The signs of event definitions, in the middle. */
const signs = {
  Compensate: path('M4.5 8L7.5 5.500v5zM8 8l3-2.500v5z'),
  Cancel: path('M5.5 5.500l5 5M10.5 5.500l-5 5'),
  Error: path('M5 10.500L7 5.500l2 3l2-3'),
  Link: path('M4.5 8h6M8.5 6l2 2l-2 2'),
  Signal: path('M8 5l3 5H5z'),
  Timer: circle(8, 8, 3) + path('M8 6.200V8h1.5'),
  Escalation: path('M8 4.800l2.5 5.700L8 8.500l-2.5 2z'),
  Message: envelope,
  Terminate: dot(8, 8, 3),
  Conditional: path('M5.5 5h5v6h-5zM6.5 7h3M6.5 9h3'),
}
/**
 * Timer, for example, becomes BPMNTimerEventDefinition with its sign in the ring. The result is
 * spread into two tables, so a new sign appears in both the elements and the tools.
 */
const definitions = Object.fromEntries(
  Object.entries(signs).map(([name, sign]) => [`BPMN${name}EventDefinition`, ring + sign]),
)

/**
 * A key may hold several names separated by blanks, which share one picture. The end event and the
 * call conversation are written as raw elements, for their stroke width of 2.4.
 */
export const element = {
  'BPMNBaseElement BPMNRootElement BPMNFlowElement BPMNActivity BPMNTask': card,
  'BPMNCollaboration BPMNGlobalConversation':
    path('M1.5 2.500h13v4h-13zM1.5 9.500h13v4h-13z') + dashed('M8 6.500v3'),
  'BPMNChoreography BPMNChoreographyActivity BPMNChoreographyTask': card + bands,
  BPMNSubChoreography: card + path('M1.5 6h13') + path('M8 8v3M6.5 9.500h3'),
  BPMNCallChoreography: path(data.rounded(1.5, 3.5, 13, 9, 2) + data.rounded(2.5, 4.5, 11, 7, 1)) + bands,
  BPMNProcess: path('M1.5 6h4v4h-4zM10.5 6h4v4h-4zM5.5 8h5M9 6.500L10.5 8L9 9.5'),
  BPMNEventDefinition: circle(8, 8, 3.5),
  ...definitions,
  BPMNMessage: path('M1.5 3.500h13v9h-13zM1.5 3.500L8 9l6.5-5.5'),
  BPMNParticipant: pool,
  BPMNParticipantVert: upright,
  BPMNLane: pool + path('M4.5 8h10'),
  BPMNLaneVert: upright + path('M8 4.500v10'),
  BPMNCallActivity: path(data.rounded(1.5, 3.5, 13, 9, 2) + data.rounded(2.5, 4.5, 11, 7, 1)),
  BPMNSendTask: inCard(filled('M4.5 5.500h7L8 8.200zM4.5 6.500L8 9.200l3.5-2.700v4h-7z')),
  BPMNReceiveTask: inCard(envelope),
  BPMNServiceTask: inCard(gear),
  BPMNUserTask: inCard(person),
  BPMNManualTask: inCard(path('M4.5 7l2-2h5M6.5 7h5M7 9h4.500M4.5 9.500l2 1.500h4')),
  BPMNBusinessRuleTask: inCard(path('M4.5 5h7v6h-7zM4.5 7h7M6.5 7v4')),
  BPMNScriptTask: inCard(path('M6 5h5.500l-1.5 2l1.5 2l-1.5 2H4.500L6 9L4.5 7z')),
  BPMNSubProcess: card + small,
  BPMNAdHocSubProcess: card + path('M5 9c1-1.5 2-1.5 3 0s2 1.5 3 0'),
  BPMNTransaction:
    path(data.rounded(1.5, 3.5, 13, 9, 2) + data.rounded(3, 5, 10, 6, 1)) + path('M8 6.500v3M6.5 8h3'),
  'BPMNEvent BPMNCatchEvent BPMNStartEvent': ring,
  'BPMNThrowEvent BPMNImplicitThrowEvent BPMNIntermediateThrowEvent': rings + filled('M8 6l2 3.500H6z'),
  'BPMNIntermediateEvent BPMNIntermediateCatchEvent': rings,
  BPMNBoundaryEvent: faint('M1.5 1.500h13v7') + circle(8, 9.5, 4) + circle(8, 9.5, 2.2),
  BPMNEndEvent: `<circle cx='8' cy='8' r='5.5' stroke-width='2.4'/>`,
  'BPMNGateway BPMNExclusiveGateway': diamond,
  BPMNInclusiveGateway: diamond + circle(8, 8, 2.5),
  BPMNParallelGateway: diamond + path('M8 5v6M5 8h6'),
  BPMNComplexGateway: diamond + path('M8 5v6M5 8h6M6 6l4 4M10 6l-4 4'),
  BPMNEventBasedGateway: diamond + circle(8, 8, 3) + path('M8 6.500l1.5 1.200l-.6 1.600h-1.800l-.6-1.600z'),
  'BPMNItemAwareElement BPMNDataObject': page,
  BPMNDataStore: 'database',
  BPMNDataInput: page + path('M5 8h4M7.5 6.500L9 8L7.5 9.5'),
  BPMNDataOutput: page + filled('M5 7.500h2.500V6L10 8L7.5 10V8.500H5z'),
  'BPMNConversationNode BPMNConversation': path(hexagon),
  BPMNSubConversation: path(hexagon) + path('M8 6v4M6 8h4'),
  BPMNCallConversation: `<path d='${hexagon}' stroke-width='2.4'/>`,
  'BPMNArtifact BPMNTextAnnotation': path('M6.5 2.500h-3v11h3') + faint('M7 6h6M7 9h4'),
  BPMNGroup: dashed(data.rounded(1.5, 2.5, 13, 11, 2)),
}

/**
 * The lines run from the lower left to the upper right, and the head is a string of its own joined
 * to them. The conversation link has two parallel lines, the second moved by 1.5 to the right and
 * down.
 */
export const relationship = {
  BPMNSequenceFlow: line + s.solidTriangle,
  BPMNMessageFlow: s.dashes + s.triangle,
  BPMNMessageLink: path('M2 14l.8-.8M5 11l.8-.8M8 8l.8-.8M11 5l.8-.8'),
  BPMNAssociation: path('M2 14l.8-.8M5 11l.8-.8M8 8l.8-.8M11 5l.8-.8') + s.stick,
  BPMNDataAssociation: s.dashes + s.stick,
  BPMNConversationLink: path('M2 12.500L12.5 2M3.5 14L14 3.5'),
}

export const diagram = {
  BPMNDiagram:
    faint(data.rounded(0.5, 1.5, 15, 13, 2)) + circle(4.5, 8, 1.5) + path('M6 8h2') + round(8, 6, 5, 4, 1),
}

/**
 * Ends at 10.5, so that the three strokes of a choice, from 12 to 15, stand beside it.
 */
const choreography = faint(data.rounded(1.5, 3.5, 9, 9, 2))
/**
 * Each line lies 3 units inside the card's edge, the upper one below 3.5 and the lower one above
 * 12.5.
 */
const band = { upper: path('M1.5 6.500h9'), lower: path('M1.5 9.500h9') }
const choose = path('M12 5.500h3M12 8h3M12 10.500h3')

/**
 * Unlike in the table of elements, each key here is a single name. Event definitions look the same
 * in both.
 */
export const tool = {
  BPMNLane: pool + path('M4.5 8h10'),
  BPMNBoundaryEvent: faint('M1.5 1.500h13v7') + circle(8, 9.5, 4) + circle(8, 9.5, 2.2),
  ...definitions,
  'bpmn-choreography-create-participant-upper': choreography + band.upper + plus,
  'bpmn-choreography-create-participant-lower': choreography + band.lower + plus,
  'bpmn-choreography-add-participant-upper': choreography + band.upper + choose,
  'bpmn-choreography-add-participant-lower': choreography + band.lower + choose,
  'bpmn-choreography-initiating-participant': choreography + filled('M2 4h8v2.500H2z') + choose,
  'bpmn-choreography-add-initiating-message':
    path('M4.5 1.500h7v5h-7zM4.5 1.500L8 4.500l3.5-3M8 6.500v3') + path('M2.5 9.500h11v4h-11z'),
  'bpmn-choreography-add-return-message':
    path('M2.5 2.500h11v4h-11zM8 6.500v3') + filled('M4.5 9.500h7v5h-7z'),
  'bpmn-add-annotation': path('M5.5 2.500H3v10h2.5') + faint('M6 5.500h6M6 8h4') + plus,
}
