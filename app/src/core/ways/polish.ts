import { distance, grown, junction, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import type { View } from '../views/view.js'
import { tight, towards } from './detours.js'
import { Track } from './tracks.js'

/** What speaks against a way, in pixels that the line would rather run farther. */
const STRUCK = 5000
/** The same left of zero or above it, where nobody could scroll: rather through everything. */
const OUTSIDE = 100 * STRUCK
const SHARED = 150
const SHARED_PIXEL = 4
const CROSSING = 40
const BEND = 25
const TURN_BACK = 120

/** So much better a way has to be. */
const GAIN = 10

/** How far a bend is moved to see whether it is better there, and a part of a line at right angles. */
const STEPS = [12, 32].flatMap(step => [step, -step])
const SHIFTS = [8, 16, 32].flatMap(step => [step, -step])

/** How far from its end a line may get another bend. */
const NEAR_END = 24

/** So near to an end no slanted line turns: it would seem to end elsewhere, or even within the box. */
const AT_END = 8

/** How far before a bend a curve leaves it, at most. */
const ROUNDING = 10

/** So often a line is made better. */
const MOST_STEPS = 10

/** Moves the bends of a line, step by step, as long as less speaks against its way. Answers whether it found a better one. */
export function polish(edge: EdgeView, obstacles: Rect[], others: Track[]): boolean {
  const before = edge.points.points
  const first = bendsOf(edge)
  let way = first
  let cost = costOfWay(way, isCurve(edge), obstacles, others, Infinity)
  const ends = [edge.tail, edge.head].flatMap(end =>
    end instanceof EdgeView || !end ? [] : grown(end.getBoundingBox(), AT_END),
  )
  const turnsAtEnd = (way: Point[]) => way.slice(1, -1).some(p => ends.some(end => ptInRect2(p, end)))
  for (let step = 0; step < MOST_STEPS; step++) {
    const from = way
    for (const next of edge.isRectilinear() ? shiftsOf(from, edge) : changesOf(from, edge)) {
      if (!edge.isRectilinear() && turnsAtEnd(next)) continue
      const limit = from === way ? cost - GAIN : cost
      const found = costOfWay(next, isCurve(edge), obstacles, others, limit)
      if (found < limit) [way, cost] = [next, found]
    }
    if (way === from) break
  }
  if (way === first) {
    edge.points.points = before
    return false
  }
  const [start, end] = [way[0], way.at(-1)!]
  edge.points.points = [start, ...tight(edge, way.slice(1, -1), start, end), end]
  edge.recalcPoints(null)
  return true
}

/** What speaks against the way that a line has. */
export const costOf = (edge: EdgeView, obstacles: Rect[], others: Track[]): number =>
  costOfWay(bendsOf(edge), isCurve(edge), obstacles, others, Infinity)

/** The ends of a line with the bends that one sees between them. */
function bendsOf({ points }: EdgeView): Point[] {
  const seen = points.copy()
  seen.reduceLine()
  return seen.points
}

/** Whatever is too much is the limit. */
function costOfWay(
  way: Point[],
  isCurve: boolean,
  obstacles: Rect[],
  others: Track[],
  limit: number,
): number {
  let cost = 0
  for (const [i, p] of way.entries()) {
    const [last, next] = [way[i - 1], way[i + 1]]
    if (last) cost += distance(last, p)
    if (p.x < 0 || p.y < 0) cost += OUTSIDE
    if (last && next) cost += BEND + TURN_BACK * sharpness(last, p, next)
  }
  if (cost >= limit) return limit
  const track = new Track(isCurve ? rounded(way) : way)
  for (const each of obstacles) if (track.meets([each])) cost += STRUCK
  for (const other of others) {
    if (cost >= limit) return limit
    if (!rectInRect(track.box, other.box)) continue
    const { length, crossings } = track.compare(other)
    cost += CROSSING * crossings + (length > 0 ? SHARED + SHARED_PIXEL * length : 0)
  }
  return Math.min(cost, limit)
}

const isCurve = ({ lineStyle }: EdgeView): boolean => lineStyle === EdgeView.LS_CURVE

/** The same way as a curve takes it, nearly. */
function rounded(way: Point[]): Point[] {
  return way.flatMap((p, i) => {
    const [last, next] = [way[i - 1], way[i + 1]]
    return last && next ? [towards(p, last, ROUNDING), towards(p, next, ROUNDING)] : p
  })
}

/** From 0 for straight on and 0.25 for a right angle up to 1 for the way back. */
function sharpness(a: Point, b: Point, c: Point): number {
  const product = (b.x - a.x) * (c.x - b.x) + (b.y - a.y) * (c.y - b.y)
  return ((1 - product / (distance(a, b) * distance(b, c) || 1)) / 2) ** 2
}

/** The same way with one bend less, with one or two in another place, or with one more. */
function* changesOf(way: Point[], { tail, head }: EdgeView): Generator<Point[]> {
  const last = way.length - 1
  const ended = (change: Point[]) => {
    change[0] = borderOf(tail, change[1]) ?? change[0]
    change[change.length - 1] = borderOf(head, change.at(-2)!) ?? change.at(-1)!
    return change
  }
  for (let i = 1; i < last; i++) {
    yield ended(way.toSpliced(i, 1))
    for (const [x, y] of moves) yield ended(way.with(i, new Point(way[i].x + x, way[i].y + y)))
  }
  for (let i = 1; i <= last; i++) {
    const [from, to] = [way[i - 1], way[i]]
    const length = distance(from, to)
    const [right, down] = [(to.x - from.x) / length, (to.y - from.y) / length]
    for (const away of STEPS) {
      const [x, y] = [away * down, -away * right]
      if (i > 1 && i < last) {
        yield ended(way.map((p, j) => (j === i || j === i - 1 ? new Point(p.x + x, p.y + y) : p)))
      }
      for (const along of length < 2 * NEAR_END ? [] : [NEAR_END, length / 2, length - NEAR_END]) {
        yield ended(way.toSpliced(i, 0, new Point(from.x + along * right + x, from.y + along * down + y)))
      }
    }
  }
}

const moves = [0, ...STEPS]
  .flatMap(x => [0, ...STEPS].map(y => [x, y]))
  .filter(([x, y]) => Math.abs(x) === Math.abs(y) || !x !== !y)
  .slice(1)

const borderOf = (end: View | null, towards: Point): Point | null =>
  end && !(end instanceof EdgeView) ? junction(end.getBoundingBox(), towards) : null

/** The same way at right angles, with one part beside its place, as far as the boxes at its ends let it be there. */
function* shiftsOf(way: Point[], edge: EdgeView): Generator<Point[]> {
  for (let i = 1; i < way.length; i++) {
    const isLevel = way[i - 1].y === way[i].y
    for (const step of SHIFTS) {
      const moved = (p: Point) => (isLevel ? new Point(p.x, p.y + step) : new Point(p.x + step, p.y))
      edge.points.points = way.map((p, j) => (j === i || j === i - 1 ? moved(p) : p.copy()))
      edge.recalcPoints(null)
      yield edge.points.points
    }
  }
}
