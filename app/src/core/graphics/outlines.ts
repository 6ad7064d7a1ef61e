import type { Pen } from './drawing-context.js'
import { Point } from './point.js'

/** Upper left, upper right, lower right, lower left. */
export type Radii = [number, number, number, number]

/** A letter and its numbers: M x y, L x y, C x1 y1 x2 y2 x y, Q x1 y1 x y, Z. */
export type PathCommand = [string, ...number[]]

const CORNER_RADIUS = 8
const CURVE_PARTS = 8
/** How far the control points of a quarter of an ellipse lie from its ends, as a part of the radius. */
const ELLIPSE_HANDLE = 0.5522848

export function roundRect(pen: Pen, x1: number, y1: number, x2: number, y2: number, radii: Radii): void {
  const [left, right] = [Math.min(x1, x2), Math.max(x1, x2)]
  const [top, bottom] = [Math.min(y1, y2), Math.max(y1, y2)]
  const [lt, rt, rb, lb] = radii
  pen.moveTo(left + lt, top)
  pen.lineTo(right - rt, top)
  pen.quadraticCurveTo(right, top, right, top + rt)
  pen.lineTo(right, bottom - rb)
  pen.quadraticCurveTo(right, bottom, right - rb, bottom)
  pen.lineTo(left + lb, bottom)
  pen.quadraticCurveTo(left, bottom, left, bottom - lb)
  pen.lineTo(left, top + lt)
  pen.quadraticCurveTo(left, top, left + lt, top)
  pen.closePath()
}

export function ellipse(pen: Pen, x1: number, y1: number, x2: number, y2: number): void {
  const [left, right] = [Math.min(x1, x2), Math.max(x1, x2)]
  const [top, bottom] = [Math.min(y1, y2), Math.max(y1, y2)]
  const x = (left + right) / 2
  const y = (top + bottom) / 2
  const dx = ((right - left) / 2) * ELLIPSE_HANDLE
  const dy = ((bottom - top) / 2) * ELLIPSE_HANDLE
  pen.moveTo(left, y)
  pen.bezierCurveTo(left, y - dy, x - dx, top, x, top)
  pen.bezierCurveTo(x + dx, top, right, y - dy, right, y)
  pen.bezierCurveTo(right, y + dy, x + dx, bottom, x, bottom)
  pen.bezierCurveTo(x - dx, bottom, left, y + dy, left, y)
  pen.closePath()
}

export function polyline(pen: Pen, points: Point[]): void {
  points.forEach(({ x, y }, i) => {
    if (i === 0) pen.moveTo(x, y)
    else pen.lineTo(x, y)
  })
}

export function polygon(pen: Pen, points: Point[]): void {
  polyline(pen, points)
  if (points.length > 0) pen.lineTo(points[0].x, points[0].y)
}

/** A rectilinear line whose corners are quarter circles. */
export function roundRectLine(pen: Pen, points: Point[]): void {
  if (points.length === 0) return
  pen.moveTo(points[0].x, points[0].y)
  for (let i = 1; i < points.length - 1; i++) {
    const { x, y } = points[i]
    const [inX, inY] = direction(points[i - 1], points[i])
    const [outX, outY] = direction(points[i], points[i + 1])
    const turn = inX * outY - inY * outX
    if (turn === 0) {
      pen.lineTo(x, y)
      continue
    }
    const startX = x - CORNER_RADIUS * inX
    const startY = y - CORNER_RADIUS * inY
    pen.lineTo(startX, startY)
    pen.arc(
      startX + CORNER_RADIUS * outX,
      startY + CORNER_RADIUS * outY,
      CORNER_RADIUS,
      Math.atan2(-outY, -outX),
      Math.atan2(inY, inX),
      turn < 0,
    )
  }
  const last = points[points.length - 1]
  pen.lineTo(last.x, last.y)
}

/** One step to the right, left, down or up. */
function direction(from: Point, to: Point): [number, number] {
  return from.x === to.x ? [0, Math.sign(to.y - from.y)] : [Math.sign(to.x - from.x), 0]
}

/** Passes through both ends and through the middles between the other points. */
export function curveLine(pen: Pick<Pen, 'moveTo' | 'lineTo' | 'quadraticCurveTo'>, points: Point[]): void {
  if (points.length < 2) return
  const last = points[points.length - 1]
  pen.moveTo(points[0].x, points[0].y)
  for (let i = 1; i < points.length - 2; i++) {
    const [p, next] = [points[i], points[i + 1]]
    pen.quadraticCurveTo(p.x, p.y, (p.x + next.x) / 2, (p.y + next.y) / 2)
  }
  if (points.length === 2) return void pen.lineTo(last.x, last.y)
  const control = points[points.length - 2]
  pen.quadraticCurveTo(control.x, control.y, last.x, last.y)
}

/** A curve through the points in short straight parts. */
export function flatten(points: Point[]): Point[] {
  const flat: Point[] = []
  const lineTo = (x: number, y: number) => flat.push(new Point(x, y))
  const quadraticCurveTo = (cx: number, cy: number, x: number, y: number) => {
    const { x: fromX, y: fromY } = flat.at(-1)!
    for (let i = 1; i <= CURVE_PARTS; i++) {
      const t = i / CURVE_PARTS
      const [a, b, c] = [(1 - t) ** 2, 2 * t * (1 - t), t ** 2]
      lineTo(a * fromX + b * cx + c * x, a * fromY + b * cy + c * y)
    }
  }
  curveLine({ moveTo: lineTo, lineTo, quadraticCurveTo }, points)
  return flat
}

/** Between which of the points, counted from the first two, such a short part lies. */
export const partOfCurve = (index: number): number => Math.floor(index / CURVE_PARTS + 0.5)

export function path(pen: Pen, commands: PathCommand[]): void {
  for (const [letter, a, b, c, d, e, f] of commands) {
    if (letter === 'M') pen.moveTo(a, b)
    else if (letter === 'L') pen.lineTo(a, b)
    else if (letter === 'C') pen.bezierCurveTo(a, b, c, d, e, f)
    else if (letter === 'Q') pen.quadraticCurveTo(a, b, c, d)
    else if (letter === 'Z') pen.closePath()
  }
}
