import { distance } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { LEAST_STEP } from './measures.js'
import { Track } from './tracks.js'

/** Takes the smallest steps out of a line, as far as that leads it through nothing. */
export function takeOutSteps(edge: EdgeView, obstacles: Rect[]): void {
  if (edge.lineStyle === EdgeView.LS_CURVE) return // its corners have points beside them
  const isClear = () => !new Track(edge.getCourse()).meets(obstacles)
  for (let i = 1; i < edge.points.count(); i++) {
    const { points } = edge.points
    if (distance(points[i - 1], points[i]) >= LEAST_STEP) continue
    const isBetter = (way: Point[]) => {
      edge.points.points = way.map(each => each.copy())
      edge.recalcPoints(null)
      return edge.points.count() < points.length && isClear()
    }
    const ways = edge.isRectilinear() ? levelled(points, i) : withoutBend(points, i)
    if (ways.some(isBetter)) i = 0
    else edge.points.points = points
  }
}

const withoutBend = (points: Point[], i: number): Point[][] =>
  [i - 1, i].filter(bend => bend > 0 && bend < points.length - 1).map(bend => points.toSpliced(bend, 1))

/** The part before a step at its other end, or the one behind it at its beginning. */
function levelled(points: Point[], i: number): Point[][] {
  const [from, to] = [points[i - 1], points[i]]
  const across = from.x === to.x ? 'y' : 'x'
  const moved = (first: number, place: number) =>
    points.map((p, j) => (j === first || j === first + 1 ? Object.assign(p.copy(), { [across]: place }) : p))
  return [
    ...(i > 1 ? [moved(i - 2, to[across])] : []),
    ...(i < points.length - 1 ? [moved(i, from[across])] : []),
  ]
}
