// Where quick edits put what sits on the border of a node.
import { distance, isInside } from '../core/graphics/coord.js'
import { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import { textsIn } from '../core/views/written-texts.js'
import { groundIn } from '../engine/grounds.js'
import { sidePoint } from './border.js'
import { currentDiagram } from './picks.js'

/** As many points are tried. */
const TRIES = 24

/** So far from others, the name of a node on a border has some room, too. */
const FAR = 60

/** Half of a port. */
const HALF = 8

/**
 * A point in a view, left to chance. The way from there to the border ends far from what sits on that, from lines, and
 * from what stands beside the view, and rather where a small node covers none of the view's texts.
 */
export function pointWithin(view: NodeView): Point {
  const { left, top, width, height } = view
  const box = view.getBoundingBox()
  const diagram = currentDiagram()!
  const ends = diagram.edgesAt(view).map(({ tail, points }) => points.points.at(tail === view ? 0 : -1)!)
  const beside = diagram.ownedViews.filter(each => each instanceof NodeView && each.containerView !== view)
  const within = view.containedViews.map(each => each.getBoundingBox())
  const taken = [
    ...ends.map(({ x, y }) => new Rect(x, y, x, y)),
    ...within,
    ...beside.map(each => each.getBoundingBox()).filter(each => !isInside(box, each)),
  ]
  const texts = textsIn(view)
  const ground = groundIn(undefined, view)
  const roomAt = (point: Point) => {
    const end = sidePoint(box, point)
    const awayFrom = ({ x1, y1, x2, y2 }: Rect) =>
      distance(end, new Point(Math.max(x1, Math.min(end.x, x2)), Math.max(y1, Math.min(end.y, y2))))
    // Names stand outside. They are wide and low.
    const outside =
      end.x === box.x1 ? (end.x - ground.x1) / 2 : end.y === box.y1 ? 2 * (end.y - ground.y1) : FAR
    const covers = (places: Rect[]) => places.some(each => awayFrom(each) <= HALF)
    const room = Math.min(FAR, outside, ...taken.map(awayFrom))
    return room - (covers(within) ? FAR : covers(texts) ? FAR / 4 : 0)
  }
  const chance = (start: number, length: number) => start + Math.round(Math.random() * length)
  const points = Array.from({ length: TRIES }, () => new Point(chance(left, width), chance(top, height)))
  return points.reduce((best, each) => (roomAt(each) > roomAt(best) ? each : best))
}
