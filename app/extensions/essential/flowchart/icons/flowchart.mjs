/*
 * Draws the small icons of the flowchart extension as pieces of vector drawing that are joined
 * with +. Elements, the flow and the diagram are looked up by class name, the tools by a name of
 * their own. Outlines needed in several places are constants at the top, and the tool icons are
 * put together by small functions that set a step above or below an arrow.
 */
import * as s from 'tessaly/static/icons/shapes.mjs'

const { box, circle, data, faint, path, plus, round } = s

const diamond = path('M8 2.5L14.5 8L8 13.5L1.5 8z')
const step = box(1.5, 4.5, 13, 7)
/**
 * Bare path data, as is the drum below; it must go through path() before it can be joined to other
 * pieces, unlike diamond and step.
 */
const sheet = 'M1.5 3.5h13v9c-4-3-8 2-13-1z'
const drum = 'M3.5 3.5h9a2.5 4.5 0 0 1 0 9h-9a2.5 4.5 0 0 1 0-9z'
const chart = path('M5.5 1.500h5v3h-5zM8 4.500v2M8 6.500l3 2.500l-3 2.500l-3-2.500z')

/**
 * A key may name several classes, parted by a space, that share one icon.
 */
export const element = {
  'FCModelElement FCProcess': step,
  FCFlowchart: chart + path('M8 11.500v3'),
  FCTerminator: round(1.5, 4.5, 13, 7, 3.5),
  FCDecision: diamond,
  FCDelay: path('M1.5 4.5h9a3.5 3.5 0 0 1 0 7h-9z'),
  FCPredefinedProcess: step + path('M4 4.5v7M12 4.5v7'),
  FCAlternateProcess: round(1.5, 4.5, 13, 7, 2),
  FCData: path('M4.5 4.5h10l-3 7h-10z'),
  FCDocument: path(sheet),
  FCMultiDocument: path('M1.5 5.500h10v6.500c-3.5-2-6 1-10-.5zM3.5 5.500v-2h11v7.500h-3'),
  FCPreparation: path('M1.5 8l2.5-3.500h8L14.5 8L12 11.500H4z'),
  FCDisplay: path('M1.5 8l3-3.500h6.500q3.5 0 3.5 3.500q0 3.5-3.5 3.500H4.500z'),
  FCManualInput: path('M1.5 6.500l13-3v9h-13z'),
  FCManualOperation: path('M1.5 4.500h13l-2.5 7H4z'),
  FCCard: path('M4.5 3.500h10v9h-13v-6z'),
  FCPunchedTape: path('M1.5 4.500c4 3 9-2 13 0v7c-4-2-9 3-13 0z'),
  FCConnector: circle(8, 8, 5),
  FCOffPageConnector: path('M3.5 2.500h9v7L8 13.500L3.5 9.500z'),
  FCOr: circle(8, 8, 5.5) + path('M8 2.500v11M2.5 8h11'),
  FCSummingJunction: circle(8, 8, 5.5) + path('M4.1 4.100l7.8 7.800M11.9 4.100l-7.8 7.8'),
  FCCollate: path('M3.5 2.500h9l-9 11h9z'),
  FCSort: diamond + path('M1.5 8h13'),
  FCMerge: path('M2.5 3.500h11L8 13z'),
  FCExtract: path('M8 3l5.5 9.500h-11z'),
  FCStoredData: path('M3.5 4.500h11q-3 3.5 0 7h-11q-3-3.5 0-7z'),
  FCDatabase: path('M2.5 4.500a5.5 2 0 0 1 11 0v7a5.5 2 0 0 1-11 0zM2.5 4.500a5.5 2 0 0 0 11 0'),
  FCDirectAccessStorage: path(drum) + path('M12.5 3.500a2.5 4.5 0 0 0 0 9'),
  FCInternalStorage: box(1.5, 3.5, 13, 9) + path('M4.5 3.500v9M1.5 6.500h13'),
}

export const relationship = { FCFlow: s.line + s.solidTriangle }

export const diagram = {
  FCFlowchartDiagram:
    faint(data.rounded(0.5, 1.5, 15, 13, 2)) +
    path('M5.5 3.500h5v2.500h-5zM8 6v1.500l3 2.500l-3 2.500l-3-2.500l3-2.5'),
}

/** A step above or below, and the way of its flow. */
const below = shape => path('M6.5 1.500V6M4.5 4l2 2l2-2') + shape(8.5)
/**
 * The arrow points down here too, away from the step: the shape starts at 1.5 and the head ends at
 * 14.5, whereas below() puts the head at 6 and the shape at 8.5.
 */
const above = shape => shape(1.5) + path('M6.5 14.500V8M4.5 12.500l2 2l2-2')
const process = top => path(`M2.5 ${top}h8v4.500h-8z`)
/**
 * Takes the height of its top corner, as process does; both are centred on x = 6.5, where the
 * arrow runs.
 */
const decision = top => path(`M6.5 ${top}l4 2.500l-4 2.500l-4-2.500z`)

export const tool = {
  'fc-outgoing-process': below(process) + plus,
  'fc-incoming-process': above(process) + plus,
  'fc-outgoing-decision': below(decision) + plus,
  'fc-incoming-decision': above(decision) + plus,
}
