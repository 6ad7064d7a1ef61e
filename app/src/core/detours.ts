import { distance, lineInRect, ptInRect2 } from './graphics/coord.js'
import { Point } from './graphics/point.js'
import type { Rect } from './graphics/rect.js'
import { EdgeView } from './views/edge-view.js'
import type { NodeView } from './views/node-view.js'
import { EdgeParasiticView, findAnchor } from './views/parasitic-views.js'
import type { View } from './views/view.js'

/** What lines keep free around the boxes that they pass; nodes side by side leave room for that. */
const MARGIN = 12

/** How far before and behind a bend a curve leaves the straight line. */
const BEND_RADIUS = 16

/** Lets an edge run by the points if it crosses nothing there, else around the obstacles. */
export function lead(edge: EdgeView, points: Point[], obstacles: Rect[]): void {
  const [from, to] = [middleOf(edge.tail!), middleOf(edge.head!)]
  edge.points.points = [from, ...points, to]
  const course = edge.getCourse()
  if (!obstacles.some(each => crosses(course, each))) return
  const bends = wayAround(from, to, obstacles)
  edge.points.points = [
    from,
    ...(edge.lineStyle === EdgeView.LS_CURVE ? rounded([from, ...bends, to]) : bends),
    to,
  ]
}

/** Where lines to a view lead. */
function middleOf(end: View): Point {
  if (!(end instanceof EdgeView)) return (end as NodeView).getCore().getCenter()
  const [from, towards] = findAnchor(end.points.points, EdgeParasiticView.EP_MIDDLE) ?? []
  return from && towards ? new Point((from.x + towards.x) / 2, (from.y + towards.y) / 2) : new Point(0, 0)
}

/** A curve keeps near a bend that has a point close before it and one behind it. */
function rounded(way: Point[]): Point[] {
  return way.slice(1, -1).flatMap((bend, i) => [towards(bend, way[i]), bend, towards(bend, way[i + 2])])
}

function towards(from: Point, to: Point): Point {
  const part = Math.min(BEND_RADIUS / distance(from, to), 0.5)
  return new Point(from.x + part * (to.x - from.x), from.y + part * (to.y - from.y))
}

/** The bends of the shortest way between two points around the boxes; none where no way is found. */
function wayAround(from: Point, to: Point, boxes: Rect[]): Point[] {
  const areas = boxes
    .filter(each => !ptInRect2(from, each) && !ptInRect2(to, each))
    .map(each => grown(each, MARGIN - 1))
  const inTheWay = new Set<Rect>()
  // Only boxes that a way meets add corners to go by, so most ways are found among a few.
  for (;;) {
    const way = shortest(from, to, [...inTheWay])
    if (!way) return []
    const met = areas.filter(area => !inTheWay.has(area) && crosses(way, area))
    if (met.length === 0) return way.slice(1, -1)
    for (const area of met) inTheWay.add(area)
  }
}

function shortest(from: Point, to: Point, areas: Rect[]): Point[] | null {
  const corners = areas
    .flatMap(area => cornersOf(grown(area, 1)))
    .filter(corner => !areas.some(area => ptInRect2(corner, area)))
  const ahead = new Set([from, to, ...corners])
  const lengths = new Map([[from, 0]])
  const before = new Map<Point, Point>()
  while (ahead.size > 0) {
    const reached = [...ahead].filter(each => lengths.has(each))
    if (reached.length === 0) return null
    const p = reached.reduce((best, each) => (lengths.get(each)! < lengths.get(best)! ? each : best))
    if (p === to) break
    ahead.delete(p)
    for (const next of ahead) {
      const length = lengths.get(p)! + distance(p, next)
      if (length >= (lengths.get(next) ?? Infinity) || areas.some(area => lineInRect(p, next, area))) continue
      lengths.set(next, length)
      before.set(next, p)
    }
  }
  const way = [to]
  for (let p = before.get(to); p; p = before.get(p)) way.unshift(p)
  return way
}

function grown(box: Rect, by: number): Rect {
  const area = box.copy()
  area.expand(by)
  return area
}

const crosses = (way: Point[], area: Rect) => way.some((p, i) => i > 0 && lineInRect(way[i - 1], p, area))

const cornersOf = ({ x1, y1, x2, y2 }: Rect) => [
  new Point(x1, y1),
  new Point(x2, y1),
  new Point(x2, y2),
  new Point(x1, y2),
]
