import { equalPt, makeOrthoPt, ptsInLine } from './coord.js'
import { Point } from './point.js'
import { Rect } from './rect.js'

/** The course of an edge, from its tail to its head. Stored as text: "10:20;30:40". */
export class Points {
  points: Point[] = []

  clear(): void {
    this.points = []
  }

  copy(): Points {
    const copy = new Points()
    copy.assign(this)
    return copy
  }

  assign(other: Points): void {
    this.points = other.points.map(each => each.copy())
  }

  add(p: Point): void {
    this.points.push(p)
  }

  insert(index: number, p: Point): void {
    this.points.splice(index, 0, p)
  }

  remove(index: number): void {
    this.points.splice(index, 1)
  }

  setPoint(index: number, p: Point): void {
    this.points[index] = p
  }

  setPoint2(index: number, x: number, y: number): void {
    this.points[index].setPoint(x, y)
  }

  getPoint(index: number): Point {
    return this.points[index]
  }

  getXPoints(): number[] {
    return this.points.map(each => each.x)
  }

  getYPoints(): number[] {
    return this.points.map(each => each.y)
  }

  count(): number {
    return this.points.length
  }

  /** Removes the points that a rectilinear line doesn't need. */
  reduceOrthoLine(): void {
    reduce(
      this.points,
      (a, b) => a.x === b.x && a.y === b.y,
      (a, b, c) => (a.x === b.x && b.x === c.x) || (a.y === b.y && b.y === c.y),
    )
  }

  /** Removes the points that make no visible difference to a line at any angle. */
  reduceLine(): void {
    reduce(this.points, equalPt, ptsInLine)
  }

  isRectilinear(): boolean {
    return this.points.every((p, i, all) => i === 0 || p.x === all[i - 1].x || p.y === all[i - 1].y)
  }

  /** Puts a corner between every two neighbours. */
  convObliqueToRectilinear(): void {
    this.points = this.points.flatMap((p, i, all) => (i === 0 ? [p] : [makeOrthoPt(all[i - 1], p), p]))
  }

  getBoundingRect(): Rect {
    const box = new Rect(Infinity, Infinity, -Infinity, -Infinity)
    for (const { x, y } of this.points) {
      box.setRect(Math.min(box.x1, x), Math.min(box.y1, y), Math.max(box.x2, x), Math.max(box.y2, y))
    }
    box.x2++
    box.y2++
    return box
  }

  quantize(): void {
    for (const each of this.points) each.quantize()
  }

  __write(): string {
    return this.points.map(({ x, y }) => `${x}:${y}`).join(';')
  }

  /** What is no pair of numbers is left out. */
  __read(text: string): void {
    this.points = text
      .split(';')
      .map(pair => pair.split(':'))
      .filter(pair => pair.length === 2 && pair.every(each => each.trim() && Number.isFinite(Number(each))))
      .map(([x, y]) => new Point(Number(x), Number(y)))
  }
}

/** Drops a point that equals its successor, and the middle one of three in a line. */
function reduce(
  points: Point[],
  equal: (a: Point, b: Point) => boolean,
  inLine: (a: Point, b: Point, c: Point) => boolean,
): void {
  let i = 0
  while (i < points.length - 2) {
    const next = points[i + 1]
    if (equal(points[i], next)) points.splice(i, 1)
    else if (inLine(points[i], next, points[i + 2])) points.splice(i + 1, 1)
    else i++
  }
}
