import type { Canvas } from '../core/graphics/canvas.js'
import { distance, orthoJunction, ptInRect2 } from '../core/graphics/coord.js'
import { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'

/** Where on a container's border a node sits: level with its own middle, seen from that of the container. */
export function borderPoint(r: Rect, p: Point): Point {
  const center = new Point((r.x1 + r.x2) / 2, (r.y1 + r.y2) / 2)
  if (p.x === center.x || p.y === center.y) return orthoJunction(r, p)
  const lean = (p.y - center.y) / (p.x - center.x)
  const yAt = (x: number) => Math.round(lean * (x - center.x) + center.y)
  const xAt = (y: number) => Math.round((y - center.y) / lean + center.x)
  const crossings = [
    new Point(r.x1, yAt(r.x1)),
    new Point(r.x2, yAt(r.x2)),
    new Point(xAt(r.y1), r.y1),
    new Point(xAt(r.y2), r.y2),
  ]
  if (ptInRect2(p, r)) {
    return crossings.reduce((best, each) => (distance(each, p) < distance(best, p) ? each : best))
  }
  const between = new Rect(center.x, center.y, p.x, p.y)
  return crossings.find(each => ptInRect2(each, r) && ptInRect2(each, between)) ?? center
}

/** The same, but from within and level with the middle it leads to the nearer side; `borderPoint` leads to the bottom. */
export function sidePoint(r: Rect, p: Point): Point {
  const center = r.getCenter()
  if (p.x === center.x) return new Point(p.x, p.y < center.y ? r.y1 : r.y2)
  if (p.y === center.y) return new Point(p.x < center.x ? r.x1 : r.x2, p.y)
  return borderPoint(r, p)
}

/** The nearest place on a border. */
export function straightPoint({ x1, y1, x2, y2 }: Rect, p: Point): Point {
  const [x, y] = [Math.min(Math.max(p.x, x1), x2), Math.min(Math.max(p.y, y1), y2)]
  const sides = [new Point(x, y1), new Point(x, y2), new Point(x1, y), new Point(x2, y)]
  return sides.reduce((best, each) => (distance(each, p) < distance(best, p) ? each : best))
}

/** Whether a box lies on the line around another one, and not only within or beside it. */
export function touchesBorder(outer: Rect, { x1, y1, x2, y2 }: Rect): boolean {
  const isWithin = x1 > outer.x1 && x2 < outer.x2 && y1 > outer.y1 && y2 < outer.y2
  return !isWithin && x1 <= outer.x2 && x2 >= outer.x1 && y1 <= outer.y2 && y2 >= outer.y1
}

/** How an arrow points. */
export type Way = 'up' | 'down' | 'left' | 'right'

export const oppositeWay: Record<Way, Way> = { up: 'down', down: 'up', left: 'right', right: 'left' }

/** What leads out of a container, by the side where a node sits on its border. */
export const wayOut: Partial<Record<string, Way>> = {
  left: 'left',
  right: 'right',
  top: 'up',
  bottom: 'down',
}

const steps: Record<Way, [x: number, y: number]> = { up: [0, -1], down: [0, 1], left: [-1, 0], right: [1, 0] }

/** Between an arrow and the box that it is drawn in, and the size of its head. */
const [GAP, HEAD] = [2, 3]

/** In a small box on a border, an arrow tells which way things go. */
export function drawArrowIn(canvas: Canvas, place: Rect, way: Way, headOnly = false): void {
  const { x, y } = place.getCenter()
  const ends: Record<Way, Point> = {
    up: new Point(x, place.y1 + GAP),
    down: new Point(x, place.y2 - GAP),
    left: new Point(place.x1 + GAP, y),
    right: new Point(place.x2 - GAP, y),
  }
  const [start, end] = [ends[oppositeWay[way]], ends[way]]
  const [dx, dy] = steps[way].map(step => HEAD * step)
  if (!headOnly) canvas.line(start.x, start.y, end.x, end.y)
  canvas.line(end.x, end.y, end.x - dx - dy, end.y - dy - dx)
  canvas.line(end.x, end.y, end.x - dx + dy, end.y - dy + dx)
}
