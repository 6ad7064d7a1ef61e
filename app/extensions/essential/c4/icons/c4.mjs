/*
 * Draws the icons of the C4 notation by joining the strings of small shapes with +, in three
 * tables keyed by class name: elements, relationships and diagrams.
 */
import { box, circle, data, faint, line, path, round, solidTriangle } from 'tessaly/static/icons/shapes.mjs'

/**
 * Frame shared by four of the element icons; a change here shows in all of them.
 */
const card = round(1.5, 3.5, 13, 9, 2)

export const element = {
  C4Element: card + path('M4 10h5'),
  C4Model:
    round(1.5, 1.5, 13, 13, 2) + round(4.5, 4.5, 7, 3, 1) + path('M8 7.5v2') + round(4.5, 9.5, 7, 2.5, 1),
  C4Person: circle(8, 4, 2.5) + round(2.5, 7.5, 11, 6, 2),
  C4SoftwareSystem: card + path('M4.5 8h7'),
  C4Container: card + path('M1.5 6.5h13'),
  C4Component: card + box(5.5, 6.5, 5, 3),
}

export const relationship = { C4Relationship: line + solidTriangle }

export const diagram = {
  C4Diagram:
    faint(data.rounded(0.5, 1.5, 15, 13, 2)) +
    round(3, 4, 4.5, 3, 1) +
    round(8.5, 9, 4.5, 3, 1) +
    path('M7.5 7l1.5 2'),
}
