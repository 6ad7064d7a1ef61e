import { distance, grown, junction, ptInRect2 } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { EdgeView } from '../views/edge-view.js'
import type { View } from '../views/view.js'
import { tight, towards } from './detours.js'
import type { Terrain } from './terrain.js'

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

/**
 * Finds a way against which less speaks: one of the simple ones, or by moving the bends, step by step.
 * Answers whether there is any.
 */
export function polish(edge: EdgeView, terrain: Terrain): boolean {
  const before = edge.points.points
  const isSquare = edge.isRectilinear()
  const first = bendsOf(edge)
  const judge = (way: Point[], limit?: number) => terrain.costOf(way, limit, courseOf(way, edge))
  let way = first
  let cost = judge(way)
  const consider = (next: Point[], gain = 0) => {
    const most = cost - gain
    if (judge(next, most) >= most) return false
    const drawn = meetEnds(edge, next)
    const found = judge(drawn, most)
    if (found >= most) return false
    ;[way, cost] = [drawn, found]
    return true
  }
  for (const next of terrain.ends.simpleWays()) consider(next, way === first ? GAIN : 0)
  const ends = [edge.tail, edge.head].flatMap(end =>
    end instanceof EdgeView || !end ? [] : grown(end.getBoundingBox(), AT_END),
  )
  const turnsAtEnd = (way: Point[]) => way.slice(1, -1).some(p => ends.some(end => ptInRect2(p, end)))
  for (let step = 0, isBetter = true; isBetter && step < MOST_STEPS; step++) {
    isBetter = false
    for (let i = 1; i < way.length; i++) {
      const from = way
      for (const next of isSquare ? shiftsOf(from, i, edge) : changesOf(from, i, edge)) {
        if (!isSquare && turnsAtEnd(next)) continue
        if (consider(next, from === way ? GAIN : 0)) isBetter = true
      }
    }
  }
  if (way === first) {
    edge.points.points = before
    return false
  }
  const [start, end] = [way[0], way.at(-1)!]
  edge.points.points = [start, ...tight(edge, way.slice(1, -1), start, end), end].map(each => each.copy())
  edge.recalcPoints(null)
  return true
}

/** What speaks against the way that a line has. */
export function costOf(edge: EdgeView, terrain: Terrain): number {
  const way = bendsOf(edge)
  return terrain.costOf(way, undefined, courseOf(way, edge))
}

/** The ends of a line with the bends that one sees between them. */
export function bendsOf(edge: EdgeView): Point[] {
  const seen = edge.points.copy()
  if (edge.isRectilinear()) seen.reduceOrthoLine()
  else seen.reduceLine()
  return seen.points
}

/** The same way as a curve takes it, nearly. */
function courseOf(way: Point[], { lineStyle }: EdgeView): Point[] {
  if (lineStyle !== EdgeView.LS_CURVE) return way
  return way.flatMap((p, i) => {
    const [last, next] = [way[i - 1], way[i + 1]]
    return last && next ? [towards(p, last, ROUNDING), towards(p, next, ROUNDING)] : p
  })
}

/** The same way without a bend, with that or the part before it in another place, or with one more bend there. */
function* changesOf(way: Point[], i: number, { tail, head }: EdgeView): Generator<Point[]> {
  const last = way.length - 1
  const ended = (change: Point[]) => {
    change[0] = borderOf(tail, change[1]) ?? change[0]
    change[change.length - 1] = borderOf(head, change.at(-2)!) ?? change.at(-1)!
    return change
  }
  if (i < last) {
    yield ended(way.toSpliced(i, 1))
    for (const [x, y] of moves) yield ended(way.with(i, new Point(way[i].x + x, way[i].y + y)))
  }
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

const moves = [0, ...STEPS]
  .flatMap(x => [0, ...STEPS].map(y => [x, y]))
  .filter(([x, y]) => Math.abs(x) === Math.abs(y) || !x !== !y)
  .slice(1)

const borderOf = (end: View | null, towards: Point): Point | null =>
  end && !(end instanceof EdgeView) ? junction(end.getBoundingBox(), towards) : null

/** The same way at right angles, with one part beside its place, as far as the boxes at its ends let it be there. */
function* shiftsOf(way: Point[], i: number, edge: EdgeView): Generator<Point[]> {
  const isLevel = way[i - 1].y === way[i].y
  for (const step of SHIFTS) {
    const moved = (p: Point) => (isLevel ? new Point(p.x, p.y + step) : new Point(p.x + step, p.y))
    yield meetEnds(
      edge,
      way.map((p, j) => (j === i || j === i - 1 ? moved(p) : p)),
    )
  }
}

/** What becomes of a way when its ends meet the boxes there. */
function meetEnds(edge: EdgeView, way: Point[]): Point[] {
  edge.points.points = way.map(each => each.copy())
  edge.recalcPoints(null)
  return bendsOf(edge)
}
