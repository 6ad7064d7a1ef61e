import { lineInRect, ptInRect2 } from './graphics/coord.js'
import { Point } from './graphics/point.js'
import { Points } from './graphics/points.js'
import { Rect } from './graphics/rect.js'

/** A line rather goes so much farther than around one more corner. */
const CORNER = 60

/** Lines don't leave a box so close to its corners. */
const INSET = 8

const directions = [1, -1].flatMap(step => [
  [step, 0],
  [0, step],
])

/** A place on the way, reached along one of the two axes. */
interface Step {
  column: number
  row: number
  isLevel: boolean
  cost: number
  before?: Step
}

/**
 * The best way at right angles from one box to another around some areas: a short one with few corners. It leaves and
 * arrives anywhere on their sides.
 */
export function squareWay(from: Rect, to: Rect, areas: Rect[]): Point[] | null {
  const ends = [inner(from), inner(to)]
  const [columns, rows] = (['x', 'y'] as const).map(axis => tracks(axis, ends, areas))
  const at = (column: number, row: number) => new Point(columns[column], rows[row])
  const isInEnd = (p: Point) => ends.some(end => ptInRect2(p, end))
  const [start, goal] = ends.map(end => end.getCenter())

  const best = new Map<string, number>()
  const ahead: Step[] = [true, false].map(isLevel => ({
    column: columns.indexOf(start.x),
    row: rows.indexOf(start.y),
    isLevel,
    cost: 0,
  }))
  while (ahead.length > 0) {
    const next = ahead.reduce((least, step) => (step.cost < least.cost ? step : least))
    ahead.splice(ahead.indexOf(next), 1)
    const { column, row, isLevel, cost } = next
    const p = at(column, row)
    if (p.x === goal.x && p.y === goal.y) return wayTo(next, at, ends)
    for (const [right, down] of directions) {
      const step = { column: column + right, row: row + down, isLevel: right !== 0 }
      if (!(step.column in columns) || !(step.row in rows)) continue
      const q = at(step.column, step.row)
      if (areas.some(area => lineInRect(p, q, area))) continue
      // What lies within the boxes isn't drawn.
      const length = isInEnd(p) && isInEnd(q) ? 0 : Math.abs(q.x - p.x) + Math.abs(q.y - p.y)
      const total = cost + length + (step.isLevel === isLevel || isInEnd(p) ? 0 : CORNER)
      const key = `${step.column} ${step.row} ${step.isLevel}`
      if (total >= (best.get(key) ?? Infinity)) continue
      best.set(key, total)
      ahead.push({ ...step, cost: total, before: next })
    }
  }
  return null
}

/** Where a way may run: through the middles, and past the areas. */
function tracks(axis: 'x' | 'y', ends: Rect[], areas: Rect[]): number[] {
  const sides = ({ x1, y1, x2, y2 }: Rect) => (axis === 'x' ? [x1, x2] : [y1, y2])
  const middles = ends.map(end => end.getCenter()[axis])
  const [[a1, a2], [b1, b2]] = ends.map(sides)
  const between = Math.floor((Math.max(a1, b1) + Math.min(a2, b2)) / 2)
  const beside = areas.map(sides).flatMap(([start, end]) => [start - 1, end + 1])
  return [...new Set([...middles, between, ...beside])].sort((a, b) => a - b)
}

function inner({ x1, y1, x2, y2 }: Rect): Rect {
  const [dx, dy] = [Math.min(INSET, (x2 - x1) / 4), Math.min(INSET, (y2 - y1) / 4)]
  return new Rect(x1 + dx, y1 + dy, x2 - dx, y2 - dy)
}

/** From the last place within the first box to the first one within the other, with the corners between. */
function wayTo(goal: Step, at: (column: number, row: number) => Point, [from, to]: Rect[]): Point[] {
  const way: Point[] = []
  for (let step: Step | undefined = goal; step; step = step.before) way.unshift(at(step.column, step.row))
  const start = way.findLastIndex(p => ptInRect2(p, from))
  const end = way.findIndex((p, i) => i > start && ptInRect2(p, to))
  const points = Object.assign(new Points(), { points: way.slice(start, end + 1) })
  points.reduceOrthoLine()
  return points.points
}
