import type { Diagram } from '../diagram.js'
import type { Memento } from '../element.js'
import { distance } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { findsWay, pointsOf } from './led-lines.js'
import type { Past } from './past.js'
import { WayFinder } from './way-finder.js'
import { leadAroundBoxes } from './ways-around.js'

/** Beyond a right angle a line turns back; these are cosines. Corners drawn by hand are seldom exact. */
const BACK = -0.15

/** The same for a turn that takes some bends. */
const BACK_AROUND = -0.5

/** Points so near to each other make one bend: curves have some of these. */
const CLOSE = 40

/** One or more bends in a row. */
interface Turn {
  start: number
  end: number
  isBack: boolean
}

/**
 * Looks after the lines at boxes that have moved, so that they don't run past these and back, nor through other boxes, nor
 * on one another. Answers these lines.
 */
export function leadMovedLines(
  before: ReadonlyMap<View, Memento>,
  hasWay: (edge: EdgeView) => boolean,
  isPlaced: (node: View) => boolean,
  diagram: Diagram,
): Iterable<EdgeView> {
  const courses = new Map<EdgeView, Point[]>()
  const hasMoved = (end: View | null) => !!end && before.has(end) && isElsewhere(end, before.get(end)!)
  for (const [view, memento] of before) {
    if (!(view instanceof type.EdgeView)) continue
    const edge = view as EdgeView
    const { tail, head, givesWay } = edge
    if (givesWay && tail !== head && (hasMoved(tail) || hasMoved(head)) && !hasWay(edge)) {
      courses.set(edge, pointsOf(memento))
    }
  }
  if (courses.size === 0) return []
  for (const [edge, course] of courses)
    if (!isPlaced(edge.tail!) && !isPlaced(edge.head!)) goAlong(edge, course, before)
  const finder = new WayFinder(diagram)
  const bent = [...courses].filter(([edge, course]) => dropTurns(edge, course))
  for (const [edge] of bent) finder.leadFreely(edge)
  leadAroundBoxes([...courses.keys()], pastOf(before), finder)
  return courses.keys()
}

/** What shifts both ends of a line alike, as lanes do that change places, takes its bends along. */
function goAlong(edge: EdgeView, course: Point[], before: ReadonlyMap<View, Memento>): void {
  const { tail, head } = edge
  if (!findsWay(edge) || !(tail instanceof NodeView && head instanceof NodeView)) return
  const [[x, y], other] = [tail, head].map(end => {
    const { x1, y1 } = boxAmong(before, end)
    return [end.left - x1, end.top - y1]
  })
  if (x !== other[0] || y !== other[1]) return
  edge.points.points = course.map(p => new Point(p.x + x, p.y + y))
  edge.recalcPoints(null)
}

export function pastOf(before: ReadonlyMap<View, Memento>): Past {
  return {
    courseOf: edge => (before.has(edge) ? pointsOf(before.get(edge)!) : edge.points.points),
    boxOf: node => boxAmong(before, node),
  }
}

/** Where a node lay when it was noted, or lies if it wasn't. */
export function boxAmong(before: ReadonlyMap<View, Memento>, node: NodeView): Rect {
  const { left, top, width, height } = (before.get(node) ?? node) as NodeView
  return new Rect(left, top, left + width, top + height)
}

/** Takes away the bends at which a line turns back only since one of its ends has moved. */
function dropTurns(edge: EdgeView, before: Point[]): boolean {
  const isSquare = edge.isRectilinear()
  let known: Map<string, boolean> | null = null
  const isNew = (turn: Turn) => {
    known ??= new Map([...turnsIn(before)].map(each => [idOf(before, each, isSquare), each.isBack]))
    return known.get(idOf(edge.points.points, turn, isSquare)) === false
  }
  const findTurn = () => {
    for (const turn of turnsIn(edge.points.points)) if (turn.isBack && isNew(turn)) return turn
  }
  let turn = findTurn()
  const isBent = !!turn
  for (; turn; turn = findTurn()) {
    known!.delete(idOf(edge.points.points, turn, isSquare))
    edge.points.points.splice(turn.start, turn.end - turn.start + 1)
    edge.recalcPoints(null)
  }
  return isBent
}

/** The short ones first. */
function* turnsIn(points: Point[]): Generator<Turn> {
  for (let length = 0; length < points.length - 2; length++) {
    for (let start = 1; start + length < points.length - 1; start++) {
      const end = start + length
      const [first, last] = [points[start], points[end]]
      const limit = distance(first, last) <= CLOSE ? BACK : BACK_AROUND
      yield { start, end, isBack: cosine(points[start - 1], first, last, points[end + 1]) < limit }
    }
  }
}

/**
 * Tells bends apart from the others of a line, also when the ends have moved: at right angles, the first and the last bend
 * move with these, but what lies between them stays level.
 */
function idOf(points: Point[], { start, end }: Turn, isSquare: boolean): string {
  const bends = points.slice(start, end + 1)
  if (!isSquare) return bends.map(({ x, y }) => `${x}:${y}`).join(' ')
  return bends
    .slice(1)
    .map(({ x, y }, i) => (x === bends[i].x ? `x${x}` : `y${y}`))
    .join(' ')
}

/** Of the angle between the ways from a to b and from c to d. */
function cosine(a: Point, b: Point, c: Point, d: Point): number {
  const product = (b.x - a.x) * (d.x - c.x) + (b.y - a.y) * (d.y - c.y)
  return product / (distance(a, b) * distance(c, d) || 1)
}

const isElsewhere = (view: View, before: Memento): boolean => view.diff(before).some(({ f }) => places.has(f))

const places = new Set(['left', 'top', 'width', 'height', 'points'])
