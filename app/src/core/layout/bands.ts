import type { Link } from '../views/nesting.js'
import type { Bands, NodeView } from '../views/node-view.js'
import type { Place, Ranks } from './ranks.js'

/** What stays free between neighbours in a row, and between rows. */
const GAP = 20
const ROW_GAP = 30

type Axis = 'x' | 'y'
type Side = 'width' | 'height'

/**
 * Spreads laid out contents over the bands that they belong to; what belongs to none comes behind the last one. Gives the
 * bands their size, and answers that of all.
 */
export function spread(
  { views, areUpright, header, bandHeader, title = 0 }: Bands,
  found: Ranks,
  links: Link[],
  bandOf: Map<NodeView, NodeView>,
  padding: number,
): { width: number; height: number } {
  const [across, breadth, least] = areUpright
    ? (['x', 'width', 'minWidth'] as const)
    : (['y', 'height', 'minHeight'] as const)
  const [along, length] = areUpright ? (['y', 'height'] as const) : (['x', 'width'] as const)
  const inset = header + bandHeader + padding
  for (const place of found.places.values()) place[along] += inset
  found.courses.clear() // lines find their own ways between the rows

  const size = { width: 0, height: 0 }
  size[length] = inset + found[length] + padding
  size[breadth] = title
  for (const band of [...views, undefined]) {
    const places = new Map(
      [...found.places].filter(([node]) => bandOf.get(node) === band && !views.includes(node)),
    )
    const needed =
      places.size > 0 ? arrangeInRows(places, links, along, length, across, breadth) + 2 * padding : 0
    const room = Math.max(needed || (band?.[breadth] ?? 0), band?.[least] ?? 0)
    const start = size[breadth] + (room - needed) / 2 + padding
    for (const place of places.values()) place[across] += start
    if (band) {
      widen(band, breadth, room)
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

/** The name of a band is as long as that is broad, and so far lines have to know where it is. */
export function widen(view: NodeView, side: Side, size: number, but: NodeView[] = []): void {
  const more = size - view[side]
  view.traverse(part => {
    if (!but.includes(part)) part[side] += more
  })
}

/** Lets what follows from each other stand in a row where there is room, and answers how much all rows need. */
function arrangeInRows(
  places: Map<NodeView, Place>,
  links: Link[],
  along: Axis,
  length: Side,
  across: Axis,
  breadth: Side,
): number {
  const rows: Place[][] = []
  const rowOf = new Map<NodeView, number>()
  const sorted = [...places].sort(([, a], [, b]) => a[along] - b[along] || a[across] - b[across])
  for (const [node, place] of sorted) {
    const neighbours = links.flatMap(({ from, to }) => (from === node ? to : to === node ? from : []))
    let row = rowOf.get(neighbours.find(each => rowOf.has(each))!) ?? 0
    const isTaken = (other: Place) =>
      Math.abs(other[along] - place[along]) < (other[length] + place[length]) / 2 + GAP
    while (rows[row]?.some(isTaken)) row++
    while (rows.length <= row) rows.push([])
    rows[row].push(place)
    rowOf.set(node, row)
  }
  let total = 0
  for (const row of rows) {
    const height = Math.max(0, ...row.map(place => place[breadth]))
    for (const place of row) place[across] = total + height / 2
    total += height + ROW_GAP
  }
  return total - ROW_GAP
}
