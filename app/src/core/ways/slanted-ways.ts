import { distance, grown, lineInRect, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { isOnSheet } from './sheet.js'

/** How far from each other lines go around a corner, and how far from the area there. */
const CORNER_LANE = 6
const lanes = [0, 1, 2].map(i => 1 + i * CORNER_LANE)
const FARTHEST = 1 + 3 * CORNER_LANE

/** The shortest way between two points around the areas. It turns a little farther out where others do. */
export function slantedWay(from: Point, to: Point, areas: Rect[], bends: Point[]): Point[] | null {
  const places = [from, to, ...cornersAround(areas, bends)]
  const toGoal = places.map(each => distance(each, to))
  const lengths = places.map(() => Infinity)
  const before = places.map(() => -1)
  const ahead = new Set(places.keys())
  let last: Rect | undefined // what was in the way of one part is often in that of the next one, too
  const isClosed = (a: Point, b: Point) => {
    if (last && lineInRect(a, b, last)) return true
    const met = areas.find(area => lineInRect(a, b, area))
    last = met ?? last
    return !!met
  }
  lengths[0] = 0
  for (;;) {
    let next = -1
    for (const i of ahead) {
      if (lengths[i] < Infinity && (next < 0 || lengths[i] + toGoal[i] < lengths[next] + toGoal[next]))
        next = i
    }
    if (next < 0) return null
    if (next === 1) break
    ahead.delete(next)
    const p = places[next]
    for (const i of ahead) {
      const length = lengths[next] + distance(p, places[i])
      if (length >= lengths[i] || length + toGoal[i] >= lengths[1]) continue
      if (isClosed(p, places[i])) continue
      lengths[i] = length
      before[i] = next
    }
  }
  const way = [to]
  for (let i = before[1]; i >= 0; i = before[i]) way.unshift(places[i])
  return way
}

function cornersAround(areas: Rect[], bends: Point[]): Point[] {
  const corners = areas.flatMap(area => {
    const ground = grown(area, FARTHEST)
    const beside = areas.filter(each => rectInRect(each, ground))
    const near = bends.filter(bend => ptInRect2(bend, ground))
    const isFree = (corner: Point) =>
      !beside.some(each => ptInRect2(corner, each)) &&
      !near.some(bend => distance(bend, corner) < CORNER_LANE)
    return cornersOf(grown(area, lanes[0])).flatMap((corner, i) => {
      const farther = () => lanes.slice(1).map(lane => cornersOf(grown(area, lane))[i])
      return isFree(corner) ? corner : (farther().find(isFree) ?? [])
    })
  })
  return corners.filter(isOnSheet)
}

const cornersOf = ({ x1, y1, x2, y2 }: Rect) => [
  new Point(x1, y1),
  new Point(x2, y1),
  new Point(x2, y2),
  new Point(x1, y2),
]
