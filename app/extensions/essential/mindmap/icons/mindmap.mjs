// Icons of the mind map notation.
import { box, circle, data, faint, line, path, plus, round } from 'tessaly/static/icons/shapes.mjs'

const sheet = faint(data.rounded(0.5, 1.5, 15, 13, 2))
const branches = path('M6.5 8h3M8 4.5v7M8 4.5h1.5M8 11.5h1.5')

export const element = {
  'MMElement MMNode': round(1.5, 4.5, 13, 7, 3),
  MMMindmap: circle(3.5, 8, 2) + path('M5.5 8h5M5 6.5l5.5-3M5 9.5l5.5 3') + box(10.5, 2.5, 3, 2),
}

export const relationship = { MMEdge: line }

export const diagram = { MMMindmapDiagram: sheet + round(3, 6.5, 3.5, 3, 1) + branches }

/**
 * The left icon mirrors the right one about x = 8: the box from 1.5 to 6.5 becomes one from 9.5 to
 * 14.5, and the plus gets its own path at the lower left.
 */
export const tool = {
  MMAddNodeRight: round(1.5, 2.5, 5, 5, 2) + path('M6.5 5h7.500') + plus,
  MMAddNodeLeft: round(9.5, 2.5, 5, 5, 2) + path('M9.5 5h-7.500') + path('M3.5 9.5v6M0.5 12.5h6'),
}
