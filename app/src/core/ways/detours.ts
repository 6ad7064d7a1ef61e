import { distance, equalRect, ptInRect2, wayInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { roomForMark } from '../views/line-ends.js'
import { NodeView } from '../views/node-view.js'
import { stepInside, stepOutside, withinBorder } from '../views/on-border.js'
import { EdgeParasiticView, findAnchor } from '../views/parasitic-views.js'
import type { View } from '../views/view.js'
import { grownOnSheet } from './sheet.js'
import { slantedWay } from './slanted-ways.js'
import { squareWay } from './square-ways.js'

/** What lines keep free around the boxes that they pass; nodes side by side leave room for that. */
const MARGIN = 12

/** The same at right angles, where there is room: the last part of the line then holds the mark at its end. */
const SQUARE_MARGIN = 24

/** Between boxes that stand close. */
const LEAST_MARGIN = 6

/** For more room a way may be so much longer; one at right angles is longer than the straight one anyway. */
const DETOUR = 80
const FAR = Math.SQRT2

/** How far before and behind a bend a curve leaves the straight line. */
const BEND_RADIUS = 16

export interface Circumstances {
  /** Where the edge can't run either, without room around it. */
  areas?: Rect[]
  /** With more than this in its way, the edge goes straight. */
  most?: number
  /** Those of other edges: the edge turns a little farther out. */
  bends?: Point[]
  /** Level and upright parts of other edges: at right angles, the edge rather doesn't run along these. */
  lines?: Rect[]
  /** Places that it passes on its way. */
  stops?: Point[]
}

/** Lets an edge run around the obstacles, with as few bends as its style allows. Answers whether there is a way. */
export function leadAround(
  edge: EdgeView,
  obstacles: Rect[],
  { areas = [], most = Infinity, bends = [], lines = [], stops = [] }: Circumstances = {},
): boolean {
  const ends = [edge.tail!, edge.head!]
  const styles = [edge.tailEndStyle, edge.headEndStyle]
  const exits = ends.map((end, i) => exitOf(end, obstacles, roomForMark(styles[i])))
  const isLoop = exits.every(Boolean) && ends[0].containerView === ends[1].containerView
  const isSquare = edge.isRectilinear() || isLoop
  const names = ends.flatMap(end => captionBelow(end) ?? []).map(levelThrough) // lines may cross these, but not turn there

  function find(start: Rect, goal: Rect, margin: number): Point[] | null {
    const [from, to] = [start.getCenter(), goal.getCenter()]
    const isFree = (area: Rect) => !ptInRect2(from, area) && !ptInRect2(to, area)
    const inTheWay = obstacles.flatMap(each => [grownOnSheet(each, margin - 1), each].find(isFree) ?? [])
    return aroundSome([...inTheWay, ...areas.filter(isFree)], most, some =>
      isSquare ? squareWay(start, goal, some, [...lines, ...names]) : slantedWay(from, to, some, bends),
    )
  }

  /** Room beside boxes is worth a small detour, but no large one. */
  function findWithRoom(start: Rect, goal: Rect): Point[] | null {
    const near = FAR * distance(start.getCenter(), goal.getCenter()) + DETOUR
    let best: Point[] | null = null
    for (const margin of isSquare ? [SQUARE_MARGIN, MARGIN, LEAST_MARGIN] : [MARGIN, LEAST_MARGIN]) {
      const way = find(start, goal, margin)
      if (way && (!best || lengthOf(best) > lengthOf(way) + DETOUR)) best = way
      if (best && lengthOf(best) <= near) break
    }
    return best
  }

  const places = [exits[0] ?? boxOf(ends[0]), ...stops.map(around), exits[1] ?? boxOf(ends[1])]
  const parts = places.slice(1).map((goal, i) => findWithRoom(places[i], goal))
  const [start, end] = ends.map(middleOf)
  if (!parts.every(part => part !== null)) {
    edge.points.points = [start, ...stops, end]
    return false
  }
  const way = parts.flatMap(([from, ...bends], i) => {
    const to = bends.pop()!
    return [...(i === 0 ? [from] : []), ...tight(edge, bends, from, to), to]
  })
  edge.points.points = [...(exits[0] ? [start] : []), ...way, ...(exits[1] ? [end] : [])]
  return true
}

/**
 * What sits on the border of an obstacle lets its lines leave straight away from there, as far as to this place. They have
 * their marks there.
 */
function exitOf(end: View, obstacles: Rect[], roomForMark: number): Rect | null {
  const step = end instanceof NodeView ? (stepOutside(end) ?? stepInside(end)?.map(each => -each)) : null
  const border = end.containerView?.getBoundingBox()
  if (!step || !border || !obstacles.some(each => equalRect(each, withinBorder(border)))) return null
  const { x, y } = middleOf(end)
  const box = end.getBoundingBox()
  const away = Math.max(MARGIN, roomForMark + 2) + Math.ceil(Math.max(box.getWidth(), box.getHeight()) / 2)
  return around(new Point(x + away * step[0], y + away * step[1]))
}

/** Around a name that is part of its node, lines lead to the rest of that. */
export function captionBelow(node: View): Rect | null {
  const caption = node.getCaption()
  return caption && !ptInRect2(caption.getCenter(), node.getBoundingBox()) ? caption : null
}

function levelThrough({ x1, y1, x2, y2 }: Rect): Rect {
  const y = (y1 + y2) / 2
  return new Rect(x1, y, x2, y)
}

/** What lines to a view lead to; of an edge, its middle. */
function boxOf(end: View): Rect {
  if (!(end instanceof EdgeView)) return (end as NodeView).getCore()
  const [from, towards] = findAnchor(end.points.points, EdgeParasiticView.EP_MIDDLE) ?? []
  return around(
    from && towards ? new Point((from.x + towards.x) / 2, (from.y + towards.y) / 2) : new Point(0, 0),
  )
}

export const middleOf = (end: View): Point => boxOf(end).getCenter()

/** A place without size. It lies at whole numbers, as the middles of all areas do: there lines meet it. */
function around(p: Point): Rect {
  const [x, y] = [Math.floor(p.x), Math.floor(p.y)]
  return new Rect(x, y, x, y)
}

/** Lets an edge keep near its bends: a curve does so when each has a point close before it and one behind it. */
export function tight(
  edge: EdgeView,
  bends: Point[],
  from = middleOf(edge.tail!),
  to = middleOf(edge.head!),
): Point[] {
  if (edge.lineStyle !== EdgeView.LS_CURVE) return bends
  const way = [from, ...bends, to]
  return bends.flatMap((bend, i) => [towards(bend, way[i]), bend, towards(bend, way[i + 2])])
}

/** So far on the way from one point to another, but never more than half of it. */
export function towards(from: Point, to: Point, far = BEND_RADIUS): Point {
  const part = Math.min(far / distance(from, to), 0.5)
  return new Point(from.x + part * (to.x - from.x), from.y + part * (to.y - from.y))
}

/** Only areas that a way meets add places to go by, so most ways are found among a few. */
function aroundSome(areas: Rect[], most: number, find: (some: Rect[]) => Point[] | null): Point[] | null {
  const inTheWay = new Set<Rect>()
  for (;;) {
    const way = find([...inTheWay])
    const met = way ? areas.filter(area => !inTheWay.has(area) && wayInRect(way, area)) : []
    if (met.length === 0) return way
    for (const area of met) inTheWay.add(area)
    if (inTheWay.size > most) return null
  }
}

export const lengthOf = (way: Point[]) => way.slice(1).reduce((sum, p, i) => sum + distance(way[i], p), 0)
