import type { Diagram } from '../core/diagram.js'
import type { Memento } from '../core/element.js'
import { distance } from '../core/graphics/coord.js'
import type { Point } from '../core/graphics/point.js'
import { Points } from '../core/graphics/points.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { View } from '../core/views/view.js'
import { WayFinder } from '../core/way-finder.js'

/** Beyond a right angle a line turns back; these are cosines. Corners drawn by hand are seldom exact. */
const BACK = -0.15

/** The same for a turn that takes some bends. */
const BACK_AROUND = -0.5

/** Points so near to each other make one bend: curves have some of these. */
const CLOSE = 40

/** One or more bends in a row. */
interface Turn {
  /** Tells it apart from the others of the line, also when the ends have moved. */
  id: string
  start: number
  end: number
  isBack: boolean
}

/**
 * When a box moves, its lines don't run past it and back: a bend at which one turns back only since then goes. What is left
 * of the line still runs around other boxes, and apart from other lines. Answers whether there were any.
 */
export function dropTurns(before: ReadonlyMap<View, Memento>, diagram: Diagram): boolean {
  const finder = new WayFinder(diagram)
  let wereAny = false
  for (const [view, memento] of before) {
    if (!(view instanceof type.EdgeView)) continue
    const edge = view as EdgeView
    const { tail, head, givesWay } = edge
    if (!givesWay || tail === head || ![tail, head].some(end => end && hasMoved(end, before.get(end))))
      continue
    if (dropTurnsOf(edge, pointsOf(memento), finder)) wereAny = true
  }
  return wereAny
}

function dropTurnsOf(edge: EdgeView, before: Point[], finder: WayFinder): boolean {
  const isSquare = edge.isRectilinear()
  const known = new Map(turnsOf(before, isSquare).map(({ id, isBack }) => [id, isBack]))
  const findTurn = () =>
    turnsOf(edge.points.points, isSquare).find(({ id, isBack }) => isBack && known.get(id) === false)
  let turn = findTurn()
  if (!turn) return false
  for (; turn; turn = findTurn()) {
    known.delete(turn.id)
    edge.points.points.splice(turn.start, turn.end - turn.start + 1)
    edge.recalcPoints(null)
  }
  finder.leadFreely(edge)
  return true
}

/** The short ones first. */
function turnsOf(points: Point[], isSquare: boolean): Turn[] {
  const turns: Turn[] = []
  for (let length = 0; length < points.length - 2; length++) {
    for (let start = 1; start + length < points.length - 1; start++) {
      const end = start + length
      const [first, last] = [points[start], points[end]]
      const limit = distance(first, last) <= CLOSE ? BACK : BACK_AROUND
      const isBack = cosine(points[start - 1], first, last, points[end + 1]) < limit
      turns.push({ id: idOf(points.slice(start, end + 1), isSquare), start, end, isBack })
    }
  }
  return turns
}

/** At right angles, the first and the last bend move with the ends, but what lies between them stays level. */
function idOf(bends: Point[], isSquare: boolean): string {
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

function hasMoved(view: View, before: Memento | undefined): boolean {
  return !!before && view.diff(before).some(({ f }) => places.has(f))
}

const places = new Set(['left', 'top', 'width', 'height', 'points'])

function pointsOf({ points }: Memento): Point[] {
  const read = new Points()
  read.__read(String(points))
  return read.points
}
