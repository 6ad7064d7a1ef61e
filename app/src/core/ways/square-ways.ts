import { grown, lineInRect, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Points } from '../graphics/points.js'
import { Rect } from '../graphics/rect.js'
import { Heap } from './heap.js'
import { ASIDE, INSET } from './measures.js'
import { EDGE } from './sheet.js'

/** A line rather goes so much farther than around one more corner. */
const CORNER = 60

/** And so many times farther than right beside another line. */
const COMPANY = 3

/** What a line runs hidden in the boxes at its ends costs more: it rather meets their middles, first that of the smaller. */
const HIDDEN = [1.2, 1.1]

/** How far from a box a line may go around it. */
const CLEARANCE = 32

/** How far from each other lines run that pass the same area. */
const LANE = 12

/** How near to another line a way runs along it. */
const ALONG = 10

/** Where a way might run through a maze that large, nobody could follow it. */
const MOST_CROSSINGS = 12000

const directions = [1, -1].flatMap(step => [
  [step, 0],
  [0, step],
])

/** A place on the way, reached along one of the two axes. */
interface Place {
  column: number
  row: number
  isLevel: boolean
}

interface Step extends Place {
  cost: number
  /** What a way through here costs at least. */
  least: number
  before?: Step
}

/**
 * The best way at right angles from one box to another around some areas: a short one with few corners. It leaves and
 * arrives anywhere on their sides, and rather doesn't run along the given parts of other lines.
 */
export function squareWay(from: Rect, to: Rect, areas: Rect[], lines: Rect[] = []): Point[] | null {
  const ends = [inner(from), inner(to)]
  const [columns, rows] = (['x', 'y'] as const).map(axis => tracks(axis, ends, areas))
  if (columns.length * rows.length > MOST_CROSSINGS) return null
  const at = (column: number, row: number) => new Point(columns[column], rows[row])
  const ground = new Rect(columns[0], rows[0], columns.at(-1)!, rows.at(-1)!)
  const near = lines.filter(each => rectInRect(each, ground))
  const isInEnd = (p: Point) => ends.some(end => ptInRect2(p, end))
  // Beside a side, a line that turns seems to run along it, and such a bend is taken for a part of the box.
  const besides = [from, to].flatMap(end => (end.x1 < end.x2 ? grown(end, INSET) : []))
  const mayTurn = (p: Point) => isInEnd(p) || !besides.some(each => ptInRect2(p, each))
  const bySize = [...ends].sort((a, b) => sizeOf(a) - sizeOf(b))
  const [start, goal] = ends.map(end => end.getCenter())

  const keyOf = ({ column, row, isLevel }: Place) => 2 * (column * rows.length + row) + Number(isLevel)
  const costs = new Map<number, number>()
  const ahead = new Heap<Step>(step => step.least)
  const reach = (place: Place, cost: number, before?: Step) => {
    const key = keyOf(place)
    if (cost >= (costs.get(key) ?? Infinity)) return
    const { x, y } = at(place.column, place.row)
    costs.set(key, cost)
    ahead.push({ ...place, cost, least: cost + Math.abs(goal.x - x) + Math.abs(goal.y - y), before })
  }
  for (const isLevel of [true, false]) {
    reach({ column: columns.indexOf(start.x), row: rows.indexOf(start.y), isLevel }, 0)
  }
  for (let next = ahead.pop(); next; next = ahead.pop()) {
    const { column, row, isLevel, cost } = next
    if (cost > costs.get(keyOf(next))!) continue // reached at less cost since
    const p = at(column, row)
    if (p.x === goal.x && p.y === goal.y) return wayTo(next, at, ends)
    for (const [right, down] of directions) {
      const place = { column: column + right, row: row + down, isLevel: right !== 0 }
      if (!(place.column in columns) || !(place.row in rows)) continue
      if (place.isLevel !== isLevel && !mayTurn(p)) continue
      const q = at(place.column, place.row)
      if (areas.some(area => lineInRect(p, q, area)) || besides.some(end => skirts(p, q, end))) continue
      const hidden = bySize.findIndex(end => ptInRect2(p, end) && ptInRect2(q, end))
      const isHidden = hidden >= 0
      const length = (HIDDEN[hidden] ?? 1) * (Math.abs(q.x - p.x) + Math.abs(q.y - p.y))
      const bend = place.isLevel === isLevel || isInEnd(p) ? 0 : CORNER
      const company = !isHidden && near.some(each => runsAlong(p, q, each)) ? COMPANY * length : 0
      reach(place, cost + length + bend + company, next)
    }
  }
  return null
}

/** Where a way may run: through the middles, and past the areas. */
function tracks(axis: 'x' | 'y', ends: Rect[], areas: Rect[]): number[] {
  const sides = ({ x1, y1, x2, y2 }: Rect) => (axis === 'x' ? [x1, x2] : [y1, y2])
  const middles = ends.flatMap(end => {
    const [start, stop] = sides(end)
    const [middle, aside] = [end.getCenter()[axis], Math.min(ASIDE, Math.floor((stop - start) / 2))]
    return [middle, middle + aside, middle - aside]
  })
  const [[a1, a2], [b1, b2]] = ends.map(sides)
  const between = Math.floor((Math.max(a1, b1) + Math.min(a2, b2)) / 2)
  const around = ends.map(sides).flatMap(([start, end]) => [start - CLEARANCE, end + CLEARANCE])
  const beside = areas
    .map(sides)
    .flatMap(([start, end]) => [start - 1 - LANE, start - 1, end + 1, end + 1 + LANE])
  const passing = [between, ...around, ...beside].filter(place => place >= EDGE)
  return [...new Set([...middles, ...passing])].sort((a, b) => a - b)
}

/** Whether a step leads along a part of a line that runs in the same direction. */
function runsAlong(p: Point, q: Point, { x1, y1, x2, y2 }: Rect): boolean {
  if (p.y === q.y && y1 === y2) return Math.abs(p.y - y1) < ALONG && overlap(p.x, q.x, x1, x2)
  return p.x === q.x && x1 === x2 && Math.abs(p.x - x1) < ALONG && overlap(p.y, q.y, y1, y2)
}

/** Whether a step crosses a box at an end near one of its sides, where that line would neither end nor pass. */
function skirts(p: Point, q: Point, { x1, y1, x2, y2 }: Rect): boolean {
  const width = 2 * INSET
  return p.y === q.y
    ? (isBetween(p.y, y1, y1 + width) || isBetween(p.y, y2 - width, y2)) &&
        overlap(p.x, q.x, x1 + width, x2 - width)
    : (isBetween(p.x, x1, x1 + width) || isBetween(p.x, x2 - width, x2)) &&
        overlap(p.y, q.y, y1 + width, y2 - width)
}

const isBetween = (at: number, from: number, to: number) => from < at && at < to

const sizeOf = (box: Rect) => box.getWidth() + box.getHeight()

const overlap = (a: number, b: number, from: number, to: number) =>
  Math.max(a, b) > from && Math.min(a, b) < to

function inner({ x1, y1, x2, y2 }: Rect): Rect {
  const [dx, dy] = [Math.min(INSET, (x2 - x1) / 4), Math.min(INSET, (y2 - y1) / 4)]
  return new Rect(x1 + dx, y1 + dy, x2 - dx, y2 - dy)
}

/** From the last place within the first box to the first one within the other; null when there are no two such. */
function wayTo(goal: Step, at: (column: number, row: number) => Point, [from, to]: Rect[]): Point[] | null {
  const way: Point[] = []
  for (let step: Step | undefined = goal; step; step = step.before) way.unshift(at(step.column, step.row))
  const start = way.findLastIndex(p => ptInRect2(p, from))
  const end = way.findIndex((p, i) => i > start && ptInRect2(p, to))
  if (start < 0 || end < 0) return null
  const points = Object.assign(new Points(), { points: way.slice(start, end + 1) })
  points.reduceOrthoLine()
  return points.points
}
