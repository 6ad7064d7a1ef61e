/** Plain geometry of boxes and lines. It shares nothing with the program: a ruler mustn't bend with what it measures. */

export interface Spot {
  x: number
  y: number
}

/**
 * x1 and y1 are the low edges. Nothing here swaps edges that come the wrong way round.
 */
export interface Area {
  x1: number
  y1: number
  x2: number
  y2: number
}

/**
 * A negative number shrinks. An area 10 wide shrunk by 8 turns inside out, and stretchWithin then
 * finds nothing in it.
 */
export const grown = ({ x1, y1, x2, y2 }: Area, by: number): Area => ({
  ...{ x1: x1 - by, y1: y1 - by, x2: x2 + by, y2: y2 + by },
})

export const middleOf = ({ x1, y1, x2, y2 }: Area): Spot => ({ x: (x1 + x2) / 2, y: (y1 + y2) / 2 })

/**
 * Both directions must exceed the least, so areas that merely touch don't overlap, nor does a bare
 * point until it is grown.
 */
export const overlap = (a: Area, b: Area, least = 0): boolean =>
  Math.min(a.x2, b.x2) - Math.max(a.x1, b.x1) > least && Math.min(a.y2, b.y2) - Math.max(a.y1, b.y1) > least

/**
 * A negative margin asks for that much room inside instead of allowing as much outside.
 */
export const holds = (outer: Area, inner: Area, margin = 2): boolean =>
  inner.x1 >= outer.x1 - margin &&
  inner.y1 >= outer.y1 - margin &&
  inner.x2 <= outer.x2 + margin &&
  inner.y2 <= outer.y2 + margin

export const partsOf = (line: Spot[]): [Spot, Spot][] =>
  line.slice(1).map((spot, index) => [line[index], spot])

export const distance = (a: Spot, b: Spot) => Math.hypot(a.x - b.x, a.y - b.y)

export const lengthOf = (line: Spot[]) => partsOf(line).reduce((sum, [a, b]) => sum + distance(a, b), 0)

/** From which part to which part of a straight way it lies in an area, counted from 0 to 1. */
export function stretchWithin(a: Spot, b: Spot, { x1, y1, x2, y2 }: Area): [from: number, to: number] | null {
  if (x1 >= x2 || y1 >= y2) return null
  let [from, to] = [0, 1]
  // Each direction narrows the stretch. From (0, 0) to (10, 0) in an area with x from 4 to 20 and
  // y from -5 to 5, x leaves 0.4 to 1 and y changes nothing.
  for (const [start, way, least, most] of [
    [a.x, b.x - a.x, x1, x2],
    [a.y, b.y - a.y, y1, y2],
  ]) {
    // Dividing by this would fail. A part lying exactly on an edge counts as outside.
    if (way === 0) {
      if (start <= least || start >= most) return null
      continue
    }
    const [one, other] = [(least - start) / way, (most - start) / way]
    // Going backwards meets the high edge first, hence the sorting.
    from = Math.max(from, Math.min(one, other))
    to = Math.min(to, Math.max(one, other))
  }
  return to > from ? [from, to] : null
}

/** How much of a straight part lies in an area. */
export function lengthWithin(a: Spot, b: Spot, area: Area): number {
  const [from, to] = stretchWithin(a, b, area) ?? [0, 0]
  return (to - from) * distance(a, b)
}

export const lineWithin = (line: Spot[], area: Area) =>
  partsOf(line).reduce((sum, [a, b]) => sum + lengthWithin(a, b, area), 0)

function nearestOn(spot: Spot, a: Spot, b: Spot): Spot {
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  // For a part without length the divisor becomes 1 and the result is its own spot.
  const part = ((spot.x - a.x) * dx + (spot.y - a.y) * dy) / (dx * dx + dy * dy || 1)
  const along = Math.min(1, Math.max(0, part))
  return { x: a.x + along * dx, y: a.y + along * dy }
}

/** The point of a line that lies nearest to another one. */
export function nearestOnLine(spot: Spot, line: Spot[]): Spot {
  const spots = partsOf(line).map(([a, b]) => nearestOn(spot, a, b))
  return spots.reduce((best, each) => (distance(spot, each) < distance(spot, best) ? each : best), line[0])
}

const toArea = ({ x, y }: Spot, { x1, y1, x2, y2 }: Area) =>
  Math.hypot(Math.max(x1 - x, 0, x - x2), Math.max(y1 - y, 0, y - y2))

/**
 * Zero when they touch or overlap; 30 apart sideways and 40 downwards gives 50.
 */
export const betweenAreas = (a: Area, b: Area) =>
  Math.hypot(Math.max(a.x1 - b.x2, 0, b.x1 - a.x2), Math.max(a.y1 - b.y2, 0, b.y1 - a.y2))

export function toLine(area: Area, line: Spot[]): number {
  if (lineWithin(line, area) > 0) return 0
  const { x1, y1, x2, y2 } = area
  const corners = [
    { x: x1, y: y1 },
    { x: x2, y: y1 },
    { x: x2, y: y2 },
    { x: x1, y: y2 },
  ]
  // When they don't cross, the shortest gap starts at a corner of the area or at a spot of the
  // line, so these suffice.
  const fromCorners = corners.map(corner => distance(corner, nearestOnLine(corner, line)))
  return Math.min(...fromCorners, ...line.map(spot => toArea(spot, area)))
}

/** How far two straight parts run on one another: nearly the same way, and less than 3 apart. */
export function sharedLength([a, b]: [Spot, Spot], [c, d]: [Spot, Spot]): number {
  const [one, other] = [distance(a, b), distance(c, d)]
  if (one === 0 || other === 0) return 0
  const [x, y] = [(b.x - a.x) / one, (b.y - a.y) / one]
  // This is the sine of the angle between them, about 7 degrees at most. Opposite directions pass,
  // too.
  if (Math.abs(x * (d.y - c.y) - y * (d.x - c.x)) / other > 0.12) return 0
  const along = (spot: Spot) => (spot.x - a.x) * x + (spot.y - a.y) * y
  const beside = (spot: Spot) => (spot.y - a.y) * x - (spot.x - a.x) * y
  const [first, last] = along(c) < along(d) ? [c, d] : [d, c]
  const [from, to] = [Math.max(0, along(first)), Math.min(one, along(last))]
  if (to <= from) return 0
  const slope = (beside(last) - beside(first)) / (along(last) - along(first))
  const awayAt = (place: number) => Math.abs(beside(first) + (place - along(first)) * slope)
  // The gap changes evenly, so its largest value is at one of the two ends. (0, 0) to (100, 0) and
  // (140, 2) to (40, 2) share 60.
  return Math.max(awayAt(from), awayAt(to)) < 3 ? to - from : 0
}

/** How long the shortest way at right angles is from one box to another, around all others and within the sheet. */
export function shortestWay(tail: Area, head: Area, others: Area[]): number {
  // Dijkstra's search on a grid whose lines pass 8 outside each box and through its middle.
  const room = 8
  const lines = (low: 'x1' | 'y1', high: 'x2' | 'y2') => {
    const all = [tail, head, ...others].flatMap(box => [
      box[low] - room,
      (box[low] + box[high]) / 2,
      box[high] + room,
    ])
    // Dropping doubles gives each place one index; dropping negative ones keeps the way on the
    // sheet.
    return [...new Set(all.filter(place => place >= 0))].sort((a, b) => a - b)
  }
  const [xs, ys] = [lines('x1', 'x2'), lines('y1', 'y2')]
  const spotOf = (index: number): Spot => ({ x: xs[index % xs.length], y: ys[Math.floor(index / xs.length)] })
  const costs = new Float64Array(xs.length * ys.length).fill(Number.POSITIVE_INFINITY)
  const start = middleOf(tail)
  const open: [cost: number, index: number][] = []
  const reach = (index: number, cost: number) => {
    if (cost >= costs[index]) return
    costs[index] = cost
    let place = open.length
    // Costs fall towards the end of the list, so that pop takes the cheapest.
    while (place > 0 && open[place - 1][0] < cost) place--
    open.splice(place, 0, [cost, index])
  }
  reach(ys.indexOf(start.y) * xs.length + xs.indexOf(start.x), 0)
  while (open.length > 0) {
    const [cost, index] = open.pop()!
    // A cheaper way was found after this entry was queued; reach leaves the old one in place.
    if (cost > costs[index]) continue
    const from = spotOf(index)
    if (toArea(from, head) === 0) return cost
    const column = index % xs.length
    // Without the checks on the column, a step sideways would wrap into the neighbouring row.
    for (const next of [
      column > 0 ? index - 1 : -1,
      column < xs.length - 1 ? index + 1 : -1,
      index - xs.length,
      index + xs.length,
    ]) {
      if (next < 0 || next >= costs.length) continue
      const to = spotOf(next)
      if (others.some(box => lengthWithin(from, to, box) > 0)) continue
      // Only what lies outside both boxes counts. They mustn't overlap, or a stretch would be
      // subtracted twice and a cost could fall.
      const hidden = lengthWithin(from, to, tail) + lengthWithin(from, to, head)
      reach(next, cost + distance(from, to) - hidden)
    }
  }
  // Nothing leads there. A caller that asks whether a line is longer than this gets no.
  return Number.POSITIVE_INFINITY
}
