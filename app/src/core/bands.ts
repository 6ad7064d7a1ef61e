import { Point } from './graphics/point.js'
import type { Course, Ranks } from './ranks.js'
import type { NodeView } from './views/node-view.js'

/** What divides the contents of a node, edge to edge, such as lanes. */
export interface Bands {
  views: NodeView[]
  /** They stand side by side, not above each other. */
  areUpright: boolean
  /** How much the node itself takes for its name, and how much each band does, where they begin. */
  header: number
  bandHeader: number
}

/** Spreads laid out contents over the bands that they belong to, and gives the bands and their node the size for them. */
export function spread(container: NodeView, bands: Bands, found: Ranks, padding: number): void {
  const { views, areUpright, header, bandHeader } = bands
  const [across, breadth, least] = areUpright
    ? (['x', 'width', 'minWidth'] as const)
    : (['y', 'height', 'minHeight'] as const)
  const [along, length] = areUpright ? (['y', 'height'] as const) : (['x', 'width'] as const)
  const inset = header + bandHeader + padding
  for (const point of found.middles.values()) point[along] += inset
  for (const course of found.courses.values()) shift(course, along, inset)

  container[length] = inset + found[length] + padding
  let end = 0
  for (const band of views) {
    const isIn = (view: unknown) => (view as NodeView).containerView === band
    const nodes = [...found.middles].filter(([node]) => isIn(node))
    const first = Math.min(...nodes.map(([node, middle]) => middle[across] - node[breadth] / 2))
    const last = Math.max(
      ...nodes.map(
        ([node, middle]) => middle[across] + node[breadth] / 2 + (areUpright ? 0 : captionOf(node)),
      ),
    )
    band[breadth] = Math.max(band[least], nodes.length > 0 ? last - first + 2 * padding : band[breadth])
    band[length] = container[length] - header
    const distance = end + (band[breadth] - first - last) / 2
    for (const [, middle] of nodes) middle[across] += distance
    for (const [edge, course] of found.courses) {
      if (isIn(edge.tail) && isIn(edge.head)) shift(course, across, distance)
      else if (isIn(edge.tail)) found.courses.delete(edge) // finds its own way to the other band
    }
    const middle = new Point(0, 0)
    middle[across] = end + band[breadth] / 2
    middle[along] = header + band[length] / 2
    found.middles.set(band, middle)
    end += band[breadth]
  }
  container[breadth] = end
}

/** The room that the node's texts take below it. */
const captionOf = ({ subViews, bottom }: NodeView) =>
  Math.max(0, ...subViews.filter(each => each.visible).map(each => each.getBoundingBox().y2 - bottom))

function shift({ points, room }: Course, axis: 'x' | 'y', distance: number): void {
  for (const point of points) point[axis] += distance
  room[`${axis}1`] += distance
  room[`${axis}2`] += distance
}
