import { type Ranks, shift } from './ranks.js'
import type { NodeView } from './views/node-view.js'

/** What divides the contents of a node or the ground of a diagram, edge to edge, such as lanes. */
export interface Bands {
  views: NodeView[]
  /** They stand side by side, not above each other. */
  areUpright: boolean
  /** How much the node itself takes for its name, and how much each band does, where they begin. */
  header: number
  bandHeader: number
  /** What the node keeps free before the first band. */
  title?: number
}

/**
 * Spreads laid out contents over the bands that they belong to; what belongs to none comes behind the last one. Gives the
 * bands their size, and answers that of all.
 */
export function spread(
  { views, areUpright, header, bandHeader, title = 0 }: Bands,
  found: Ranks,
  bandOf: Map<NodeView, NodeView>,
  padding: number,
): { width: number; height: number } {
  const [across, breadth, least] = areUpright
    ? (['x', 'width', 'minWidth'] as const)
    : (['y', 'height', 'minHeight'] as const)
  const [along, length] = areUpright ? (['y', 'height'] as const) : (['x', 'width'] as const)
  const inset = header + bandHeader + padding
  for (const place of found.places.values()) place[along] += inset
  for (const course of found.courses.values()) shift(course, { [along]: inset })

  const size = { width: 0, height: 0 }
  size[length] = inset + found[length] + padding
  size[breadth] = title
  for (const band of [...views, undefined]) {
    const isIn = (view: unknown) => bandOf.get(view as NodeView) === band
    const places = [...found.places].flatMap(([node, place]) =>
      isIn(node) && !views.includes(node) ? place : [],
    )
    const first = Math.min(...places.map(place => place[across] - place[breadth] / 2))
    const last = Math.max(...places.map(place => place[across] + place[breadth] / 2))
    const needed = places.length > 0 ? last - first + 2 * padding : (band?.[breadth] ?? 0)
    const room = Math.max(needed, band?.[least] ?? 0)
    const distance = size[breadth] + (room - first - last) / 2
    for (const place of places) place[across] += distance
    for (const [edge, course] of found.courses) {
      if (isIn(edge.tail) && isIn(edge.head)) shift(course, { [across]: distance })
      else if (isIn(edge.tail)) found.courses.delete(edge) // finds its own way to the other band
    }
    if (band) {
      band[breadth] = room
      band[length] = size[length] - header
      const place = { x: 0, y: 0, rank: 0, width: band.width, height: band.height }
      place[across] = size[breadth] + room / 2
      place[along] = header + band[length] / 2
      found.places.set(band, place)
    }
    size[breadth] += room
  }
  return size
}
