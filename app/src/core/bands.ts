import { Point } from './graphics/point.js'
import type { Course, Ranks } from './ranks.js'
import type { NodeView } from './views/node-view.js'

/** What divides the contents of a node or the ground of a diagram, edge to edge, such as lanes. */
export interface Bands {
  views: NodeView[]
  /** They stand side by side, not above each other. */
  areUpright: boolean
  /** How much the node itself takes for its name, and how much each band does, where they begin. */
  header: number
  bandHeader: number
}

/**
 * Spreads laid out contents over the bands that they belong to; what belongs to none comes behind the last one. Gives the
 * bands their size, and answers that of all.
 */
export function spread(
  { views, areUpright, header, bandHeader }: Bands,
  found: Ranks,
  bandOf: Map<NodeView, NodeView>,
  padding: number,
): { width: number; height: number } {
  const [across, breadth, least] = areUpright
    ? (['x', 'width', 'minWidth'] as const)
    : (['y', 'height', 'minHeight'] as const)
  const [along, length] = areUpright ? (['y', 'height'] as const) : (['x', 'width'] as const)
  const inset = header + bandHeader + padding
  for (const point of found.middles.values()) point[along] += inset
  for (const course of found.courses.values()) shift(course, along, inset)

  const size = { width: 0, height: 0 }
  size[length] = inset + found[length] + padding
  for (const band of [...views, undefined]) {
    const isIn = (view: unknown) => bandOf.get(view as NodeView) === band
    const nodes = [...found.middles].filter(([node]) => isIn(node) && !views.includes(node))
    const first = Math.min(...nodes.map(([node, middle]) => middle[across] - node[breadth] / 2))
    const last = Math.max(
      ...nodes.map(
        ([node, middle]) => middle[across] + node[breadth] / 2 + (areUpright ? 0 : textBelow(node)),
      ),
    )
    const needed = nodes.length > 0 ? last - first + 2 * padding : (band?.[breadth] ?? 0)
    const room = Math.max(needed, band?.[least] ?? 0)
    const distance = size[breadth] + (room - first - last) / 2
    for (const [, middle] of nodes) middle[across] += distance
    for (const [edge, course] of found.courses) {
      if (isIn(edge.tail) && isIn(edge.head)) shift(course, across, distance)
      else if (isIn(edge.tail)) found.courses.delete(edge) // finds its own way to the other band
    }
    if (band) {
      band[breadth] = room
      band[length] = size[length] - header
      const middle = new Point(0, 0)
      middle[across] = size[breadth] + room / 2
      middle[along] = header + band[length] / 2
      found.middles.set(band, middle)
    }
    size[breadth] += room
  }
  return size
}

/** The room that the node's texts take below it. */
const textBelow = ({ subViews, bottom }: NodeView) =>
  Math.max(0, ...subViews.filter(each => each.visible).map(each => each.getBoundingBox().y2 - bottom))

function shift({ points, room }: Course, axis: 'x' | 'y', distance: number): void {
  for (const point of points) point[axis] += distance
  room[`${axis}1`] += distance
  room[`${axis}2`] += distance
}
