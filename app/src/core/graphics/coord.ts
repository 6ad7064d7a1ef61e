import type { GridFactor, ZoomFactor } from './factors.js'
import { Point } from './point.js'
import { Rect } from './rect.js'

/** How near, in diagram pixels, counts as "on" a point or a line. */
const TOLERANCE = 5

export const valueTransform = (zoom: ZoomFactor, value: number): number => value * zoom.getScale()

/** Negative values snap towards zero too. */
const snap = (value: number, grid: number) => value - (value % grid)

/** Takes a diagram point to the canvas, in place. It snaps after adding the origin. */
export function coordTransform(origin: Point, zoom: ZoomFactor, grid: GridFactor, p: Point): void {
  const scale = zoom.getScale()
  p.setPoint(snap(p.x + origin.x, grid.width) * scale, snap(p.y + origin.y, grid.height) * scale)
}

export function coordTransform2(origin: Point, zoom: ZoomFactor, grid: GridFactor, r: Rect): void {
  const [p1, p2] = [new Point(r.x1, r.y1), new Point(r.x2, r.y2)]
  coordTransform(origin, zoom, grid, p1)
  coordTransform(origin, zoom, grid, p2)
  r.setRect3(p1, p2)
}

/** Takes a canvas point to the diagram, in place. It snaps after subtracting the origin. */
export function coordRevTransform(origin: Point, zoom: ZoomFactor, grid: GridFactor, p: Point): void {
  const scale = zoom.getScale()
  p.setPoint(snap(p.x / scale - origin.x, grid.width), snap(p.y / scale - origin.y, grid.height))
}

/** The rectangle given stays normalised. */
export function ptInRect(x: number, y: number, rect: Rect): boolean {
  normalizeRect(rect)
  return rect.x1 <= x && x <= rect.x2 && rect.y1 <= y && y <= rect.y2
}

export const ptInRect2 = (p: Point, rect: Rect): boolean => ptInRect(p.x, p.y, rect)

/** Whether p lies in the band around a line; the band reaches beyond both ends. */
export function ptInLine(line: Rect, p: Point): boolean {
  const box = line.copy()
  normalizeRect(box)
  box.expand(TOLERANCE)
  if (!ptInRect2(p, box)) return false
  const a = line.x2 - line.x1
  const b = line.y2 - line.y1
  const length = Math.sqrt(a * a + b * b + 0.000001)
  const x = p.x - line.x1
  const y = p.y - line.y1
  const across = (b * x - a * y) / length
  const along = (a * x + b * y) / length
  return Math.abs(across) <= TOLERANCE && -TOLERANCE <= along && along <= length + TOLERANCE
}

/** Whether a point lies in the figure with these corners. */
export function ptInPolygon({ x, y }: Point, corners: Point[]): boolean {
  const sidesOnTheRight = corners.filter((a, i) => {
    const b = corners.at(i - 1)!
    return a.y > y !== b.y > y && x < a.x + ((y - a.y) * (b.x - a.x)) / (b.y - a.y)
  })
  return sidesOnTheRight.length % 2 === 1
}

/** Whether three points lie nearly in one line. */
export function ptsInLine(p1: Point, p2: Point, p3: Point): boolean {
  const near = (a: Point, b: Point, p: Point) => ptInLine(new Rect(a.x, a.y, b.x, b.y), p)
  return near(p1, p3, p2) || near(p1, p2, p3) || near(p2, p3, p1)
}

/** Whether two normalised rectangles overlap or touch. */
export function rectInRect(r1: Rect, r2: Rect): boolean {
  return !(r1.x1 > r2.x2 || r2.x1 > r1.x2 || r1.y1 > r2.y2 || r2.y1 > r1.y2)
}

/** What two normalised rectangles cover both. */
export function sharedArea(a: Rect, b: Rect): number {
  const width = Math.min(a.x2, b.x2) - Math.max(a.x1, b.x1)
  const height = Math.min(a.y2, b.y2) - Math.max(a.y1, b.y1)
  return width > 0 && height > 0 ? width * height : 0
}

/** Whether a normalised rectangle lies wholly in another one. */
export const isInside = (inner: Rect, outer: Rect): boolean =>
  outer.x1 <= inner.x1 && outer.y1 <= inner.y1 && inner.x2 <= outer.x2 && inner.y2 <= outer.y2

/**
 * Whether a line touches a normalised rectangle: their boxes meet, and not all corners lie on one side of the line. Every
 * pass asks often, so it makes no objects.
 */
export function lineInRect(a: Point, b: Point, { x1, y1, x2, y2 }: Rect): boolean {
  if ((a.x < x1 && b.x < x1) || (a.x > x2 && b.x > x2)) return false
  if ((a.y < y1 && b.y < y1) || (a.y > y2 && b.y > y2)) return false
  const dx = b.x - a.x
  const dy = b.y - a.y
  const left = dy * (x1 - a.x)
  const right = dy * (x2 - a.x)
  const top = dx * (y1 - a.y)
  const bottom = dx * (y2 - a.y)
  const first = top - left
  return first > 0
    ? !(top > right && bottom > left && bottom > right)
    : !(first < 0 && top < right && bottom < left && bottom < right)
}

/** Whether two lines cross, from end to end. */
export function linesCross(a: Point, b: Point, c: Point, d: Point): boolean {
  const side = (from: Point, to: Point, { x, y }: Point) =>
    Math.sign((to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x))
  return side(a, b, c) * side(a, b, d) < 0 && side(c, d, a) * side(c, d, b) < 0
}

/** Whether any part of a way from corner to corner touches a normalised rectangle. */
export function wayInRect(way: Point[], rect: Rect): boolean {
  for (let i = 1; i < way.length; i++) if (lineInRect(way[i - 1], way[i], rect)) return true
  return false
}

export const getCenter = (rect: Rect): Point => rect.getCenter()

export function equalRect(r1: Rect, r2: Rect): boolean {
  return r1.x1 === r2.x1 && r1.y1 === r2.y1 && r1.x2 === r2.x2 && r1.y2 === r2.y2
}

export const equalPt = (p1: Point, p2: Point): boolean => equalPt2(p1, p2, TOLERANCE)

export function equalPt2(p1: Point, p2: Point, d: number): boolean {
  return Math.abs(p2.x - p1.x) <= d && Math.abs(p2.y - p1.y) <= d
}

export function normalizeRect(r: Rect): void {
  if (r.x1 > r.x2) [r.x1, r.x2] = [r.x2, r.x1]
  if (r.y1 > r.y2) [r.y1, r.y2] = [r.y2, r.y1]
}

export function normalizeRect2(p1: Point, p2: Point): void {
  if (p1.x > p2.x) [p1.x, p2.x] = [p2.x, p1.x]
  if (p1.y > p2.y) [p1.y, p2.y] = [p2.y, p1.y]
}

export function unionRect(r1: Rect, r2: Rect): Rect {
  const union = r1.copy()
  union.union(r2)
  return union
}

/** The same rectangle with so much more on each side. */
export function grown(rect: Rect, by: number): Rect {
  const larger = rect.copy()
  larger.expand(by)
  return larger
}

/** Where the line from the rectangle's centre towards p leaves the rectangle; its centre for a p inside. */
export function junction(rect: Rect, p: Point): Point {
  const center = rect.getCenter()
  if (center.x === p.x || center.y === p.y) return orthoJunction(rect, p)
  const lean = (p.y - center.y) / (p.x - center.x)
  const between = new Rect(center.x, center.y, p.x, p.y)
  const candidates = [
    new Point(rect.x1, lean * (rect.x1 - center.x) + center.y),
    new Point(rect.x2, lean * (rect.x2 - center.x) + center.y),
    new Point((rect.y1 - center.y) / lean + center.x, rect.y1),
    new Point((rect.y2 - center.y) / lean + center.x, rect.y2),
  ]
  return candidates.find(each => ptInRect2(each, rect) && ptInRect2(each, between)) ?? center
}

/**
 * Where a horizontal or vertical line from p meets the rectangle's border.
 * (−100, −100) when there is none; `findOrthoJunction` answers null for it.
 */
export function orthoJunction(rect: Rect, p: Point): Point {
  return findOrthoJunction(rect, p) ?? new Point(-100, -100)
}

export function findOrthoJunction({ x1, y1, x2, y2 }: Rect, { x, y }: Point): Point | null {
  const isAbove = x1 < x && x < x2
  const isBeside = y1 < y && y < y2
  if (isAbove || (!isBeside && (x === x1 || x === x2))) return new Point(x, y1 >= y ? y1 : y2)
  if (isBeside || y === y1 || y === y2) return new Point(x1 >= x ? x1 : x2, y)
  return null
}

/** The corner of a rectilinear way between two points; it lies level with the lower one. */
export function makeOrthoPt(p1: Point, p2: Point): Point {
  return p1.y >= p2.y ? new Point(p2.x, p1.y) : new Point(p1.x, p2.y)
}

/** The offset that leads `distance` away at the angle alpha, counter-clockwise from the line's direction. */
export function getPointAwayLine(tail: Point, head: Point, alpha: number, distance: number): Point {
  const a = tail.x - head.x
  const b = tail.y - head.y
  let direction = Math.atan(Math.abs(b) / (Math.abs(a) + 0.000001))
  if (a > 0) direction = b > 0 ? Math.PI - direction : direction + Math.PI
  else if (b < 0) direction = 2 * Math.PI - direction
  const x = distance * Math.cos(direction + alpha)
  const y = distance * Math.sin(direction + alpha)
  return new Point(Math.floor(x), Math.floor(-y))
}

/** Where p lies as seen from the line's start: the inverse of `getPointAwayLine`. */
export function getPolar(line: Rect, p: Point): { alpha: number; distance: number } {
  const directionTo = (x: number, y: number) => {
    const a = y - line.y1
    const b = x - line.x1 + 0.00001
    return Math.atan(a / b) + (b < 0 ? Math.PI : 0)
  }
  return {
    alpha: directionTo(line.x2, line.y2) - directionTo(p.x, p.y),
    distance: Math.hypot(p.x - line.x1, p.y - line.y1),
  }
}

/** The point of the segment from a to b that is nearest to p. */
export function projectPointOnLine(p: Point, a: Point, b: Point): Point {
  const dx = b.x - a.x
  const dy = b.y - a.y
  const along = ((p.x - a.x) * dx + (p.y - a.y) * dy) / (dx * dx + dy * dy || 1)
  const t = Math.min(Math.max(along, 0), 1)
  return new Point(a.x + dx * t, a.y + dy * t)
}

/** Asked so often that `Math.hypot` would be felt. */
export const distance = (p1: Point, p2: Point): number => Math.sqrt((p2.x - p1.x) ** 2 + (p2.y - p1.y) ** 2)

/** How far two normalised rectangles lie apart; nothing when they touch. */
export const gapBetween = (a: Rect, b: Rect): number =>
  Math.hypot(Math.max(0, a.x1 - b.x2, b.x1 - a.x2), Math.max(0, a.y1 - b.y2, b.y1 - a.y2))

export const distanceToLine = (p: Point, a: Point, b: Point): number =>
  distance(p, projectPointOnLine(p, a, b))

export const isHorz = (a: Point, b: Point): boolean => Math.abs(b.y - a.y) <= Math.abs(b.x - a.x)

/** In radians; positive angles turn clockwise on the screen. */
export const getAngle = (x1: number, y1: number, x2: number, y2: number): number =>
  Math.atan2(y2 - y1, x2 - x1)

export const toRadian = (degree: number): number => (degree * Math.PI) / 180

export const toDegree = (radian: number): number => (radian * 180) / Math.PI
