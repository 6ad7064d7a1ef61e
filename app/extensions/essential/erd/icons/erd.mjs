/*
 * Draws the icons of entities, columns and relationships by joining strings of small shapes.
 * Relationships are a line with a mark at each end, picked from one and many, so all of them share
 * the same marks. Some entries are a bare name, such as 'key', instead of a drawing.
 */
import { box, data, faint, path, plus } from 'tessaly/static/icons/shapes.mjs'

const line = path('M1.5 8h13')
/** The marks at an end, on the left and on the right. */
const one = { left: path('M3.5 5v6M5.5 5v6'), right: path('M12.5 5v6M10.5 5v6') }
/**
 * The right mark mirrors the left one on a width of 16: the foot opens at 1.5 on the left and at
 * 14.5 on the right. Change both together.
 */
const many = {
  left: path('M1.5 4.500L6 8L1.5 11.500M8.5 8a1.2 1.2 0 1 0-2.4 0a1.2 1.2 0 1 0 2.4 0'),
  right: path('M14.5 4.500L10 8L14.5 11.500M7.5 8a1.2 1.2 0 1 0 2.4 0a1.2 1.2 0 1 0-2.4 0'),
}
const entity = box(1.5, 2.5, 13, 11) + path('M1.5 6h13')
const column = path('M5.5 6v7.5')

/**
 * A key can hold two class names with a space between them, for one drawing that serves both.
 */
export const element = {
  'ERDElement ERDEntity': entity + column,
  ERDDataModel: 'database',
  ERDColumn: faint(data.rectangle(1.5, 2.5, 13, 11)) + path('M1.5 6.5h13M1.5 10h13M5.5 6.5V10'),
}

/**
 * The tail is on the left and the head on the right, so one to many has its foot at the right end.
 */
export const relationship = {
  'ERDRelationship ERDOneToOne': line + one.left + one.right,
  ERDOneToMany: line + one.left + many.right,
  ERDManyToMany: line + many.left + many.right,
  ERDRelationshipEnd: line + many.right,
}

export const diagram = {
  ERDDiagram: faint(data.rounded(0.5, 1.5, 15, 13, 2)) + path('M3 4.5h4v3H3zM9 8.5h4v3H9zM7 6h4v2.5'),
}

/**
 * A short line that leads to a box, with the given marks on it and a plus; only the marks differ
 * between the three tools that add a related entity.
 */
const related = marks => path('M1.5 6h8.500M10 3.500h4.500v5H10z') + marks + plus

export const tool = {
  'erd-column': path('M1.5 3.5h13v3.500h-13zM5.5 3.500v3.5') + plus,
  'erd-column-key': 'key',
  'erd-column-non-key': 'key-off',
  'erd-one-to-one': related(path('M3 4v4M8.5 4v4')),
  'erd-one-to-many': related(path('M3 4v4M7.5 6l2.5-2M7.5 6l2.5 2')),
  'erd-many-to-many': related(path('M1.5 4L4 6L1.5 8M7.5 6l2.5-2M7.5 6l2.5 2')),
  'erd-identifying': line,
  'erd-non-identifying': path('M2 8h1M5 8h1M8 8h1M11 8h1M14 8h.5'),
  'erd-zero-one': line + path('M12.5 5v6') + path('M7.5 8a1.7 1.7 0 1 0 3.4 0a1.7 1.7 0 1 0-3.4 0'),
  'erd-one': line + one.right,
  'erd-zero-many': line + many.right,
  'erd-many': line + path('M14.5 4.500L10 8L14.5 11.500M8.5 5v6'),
}
