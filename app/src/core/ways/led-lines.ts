// The program leads a line until somebody bends it. A file doesn't tell whose its bends are, so after opening all count as
// somebody's. What the program has made since is known here, also after an undo.
import type { Difference, Memento } from '../element.js'
import { Point } from '../graphics/point.js'
import { Points } from '../graphics/points.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import type { NodeView } from '../views/node-view.js'
import { forgetFormer, rememberFormer } from './former-ways.js'
import type { WayFinder } from './way-finder.js'

/** By lines, and by the bends that the program has given them: those that they had of their own. */
const ways = new Map<string, Map<string, Point[]>>()

/** The bends that a line had before the program made its way; nothing when it is somebody's. */
export function bendsBehind({ _id }: EdgeView, points: Point[]): Point[] | undefined {
  return points.length > 2 ? ways.get(_id)?.get(bendsIn(points)) : []
}

/** Some lines run straight always, or as their diagram has it. */
export const findsWay = ({ tail, head, lineStyle, givesWay }: EdgeView): boolean =>
  Boolean(tail && head) && lineStyle !== type.EdgeView.LS_DIRECT && givesWay

/** Whether a line finds its way itself, and nobody has bent it. */
export const isLed = (edge: EdgeView): boolean =>
  findsWay(edge) && bendsBehind(edge, edge.points.points)?.length === 0

/** The way that a line has is the program's, unless it has nothing but the line's own bends. */
export function rememberWay(edge: EdgeView, own: Point[] = []): void {
  if (bendsIn(edge.points.points) === textOf(own)) return
  const known = ways.get(edge._id) ?? new Map<string, Point[]>()
  ways.set(edge._id, known.set(bendsIn(edge.points.points), own))
}

/** Somebody has bent a line, perhaps to a way that it had before. */
export function forgetWay(edge: EdgeView): void {
  ways.get(edge._id)?.delete(bendsIn(edge.points.points))
  forgetFormer(edge)
}

/** Lets a line run between its ends as if it were new, by no more than its own bends. */
export function straighten(edge: EdgeView, own: Point[] = []): void {
  edge.initialize(null, 0, 0, 0, 0)
  const { points } = edge.points
  if (own.length > 0) edge.points.points = [points[0], ...own.map(each => each.copy()), points.at(-1)!]
  edge.recalcPoints(null)
}

/** Finds new ways for lines that nobody has bent. */
export function leadAnew(edges: EdgeView[], finder: WayFinder): void {
  for (const edge of edges) straighten(edge)
  finder.leadAll(edges)
  for (const edge of edges) {
    finder.aim(edge)
    rememberWay(edge)
  }
}

/** A way of the program's that follows what it leads to stays so. One that an edit gives must have moved as a whole. */
export function keepWays(
  differences: Difference[],
  isGiven: (edge: EdgeView) => boolean,
  boxBefore: (node: NodeView) => Rect,
): void {
  for (const { elem, f, o } of differences) {
    if (f !== 'points' || !(elem instanceof type.EdgeView)) continue
    const edge = elem as EdgeView
    const [before, now] = [pointsOf({ points: o }), edge.points.points]
    const own = bendsBehind(edge, before)
    if (own?.length === 0 && !isGiven(edge)) rememberFormer(edge, before, boxBefore)
    if (!own || bendsBehind(edge, now)) continue
    const [dx, dy] = [now[0].x - before[0].x, now[0].y - before[0].y]
    const isMoved = now.every(({ x, y }, i) => x - before[i]?.x === dx && y - before[i].y === dy)
    if (isMoved)
      rememberWay(
        edge,
        own.map(({ x, y }) => new Point(x + dx, y + dy)),
      )
    else if (!isGiven(edge)) rememberWay(edge, own)
  }
}

export function pointsOf({ points }: Memento): Point[] {
  const read = new Points()
  read.__read(String(points))
  return read.points
}

const bendsIn = (points: Point[]): string => textOf(points.slice(1, -1))

const textOf = (bends: Point[]): string => bends.map(({ x, y }) => `${x}:${y}`).join(';')
