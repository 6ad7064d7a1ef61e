import { distance, junction, ptInRect2 } from '../graphics/coord.js'
import { Perimeter } from '../graphics/perimeter.js'
import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import { Track } from './tracks.js'

/** How far apart lines leave a box, and how far they then run straight on, where there is room. */
const GAP = 20
const STRAIGHT = [22, 16]

/** How far below a caption a line may turn. */
const CLEAR = 8

interface End {
  edge: EdgeView
  isTail: boolean
}

/** Lets the lines at each node leave it at places of their own; they keep clear of their obstacles. */
export function fanOut(obstaclesOf: Map<EdgeView, Rect[]>): void {
  const endsAt = new Map<NodeView, End[]>()
  for (const edge of obstaclesOf.keys()) {
    for (const [view, isTail] of [
      [edge.tail, true],
      [edge.head, false],
    ] as const) {
      if (view instanceof NodeView) endsAt.set(view, [...(endsAt.get(view) ?? []), { edge, isTail }])
    }
  }
  for (const [node, ends] of endsAt) {
    if (ends.length < 2) continue
    const core = node.getCore()
    const border = new Perimeter(core)
    const places = ends.map(({ edge, isTail }) =>
      border.placeOf(junction(core, edge.points.points.at(isTail ? 1 : -2)!)),
    )
    const gap = Math.min(GAP, core.getWidth() / 2, core.getHeight() / 2)
    for (const [i, place] of border.spread(places, gap, index => isLevel(ends[index].edge)).entries()) {
      if (Math.abs(place - places[i]) > 1)
        leaveAt(ends[i], node, border.pointAt(place), obstaclesOf.get(ends[i].edge)!)
    }
  }
}

/** Whether an edge runs straight across or down, which it should go on doing. */
function isLevel({ points: { points } }: EdgeView): boolean {
  const [from, to] = points
  return points.length === 2 && (Math.abs(from.x - to.x) < 1 || Math.abs(from.y - to.y) < 1)
}

/** Lines end where they would meet the middle of the box, so a bend before the box decides where that is. */
function leaveAt({ edge, isTail }: End, node: NodeView, place: Point, obstacles: Rect[]): void {
  const { points } = edge.points
  const middle = node.getCore().getCenter()
  const length = distance(middle, place)
  const caption = node.getCaption()
  caption?.expand(CLEAR)
  const before = [...points]
  const room = distance(place, points.at(isTail ? 1 : -2)!)
  for (const straight of STRAIGHT) {
    if (room < 2 * straight) continue
    let part = 1
    let bend = place
    do {
      part += straight / length
      bend = new Point(middle.x + part * (place.x - middle.x), middle.y + part * (place.y - middle.y))
    } while (caption && ptInRect2(bend, caption)) // the line begins below that
    edge.points.points = isTail
      ? [before[0], bend, ...before.slice(1)]
      : [...before.slice(0, -1), bend, before.at(-1)!]
    if (!new Track(edge.getCourse()).meets(obstacles)) return
  }
  edge.points.points = before
}
