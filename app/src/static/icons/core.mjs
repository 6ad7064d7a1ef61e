// Icons of the classes that every notation shares.
import { box, data, dot, faint, line, path, stick } from './shapes.mjs'

export const project = {
  Project: 'briefcase-2',
}

/**
 * A key can list several classes, separated by spaces, that share one icon. Values are drawn
 * shapes or, as for `Tag`, plain names.
 */
export const element = {
  'Element Model ExtensibleModel': box(2.5, 2.5, 11, 11),
  Tag: 'tag',
  Hyperlink: 'link',
}

/**
 * All begin with the same line; what is appended tells them apart.
 */
export const relationship = {
  'Relationship UndirectedRelationship': line,
  DirectedRelationship: line + stick,
  RelationshipEnd: line + dot(13.5, 2.5, 1.5),
}

export const diagram = {
  Diagram: faint(data.rounded(0.5, 1.5, 15, 13, 2)) + path('M3.5 4.5h4v3h-4zM8.5 8.5h4v3h-4zM5.5 7.5V10h3'),
}
