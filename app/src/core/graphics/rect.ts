import { Point } from './point.js'

/** A rectangle given by two opposite corners; normalised when the first is the upper left one. */
export class Rect {
  /** See `Point`. */
  protected static readonly first = new Rect(0.5, 0.5, 0.5, 0.5)

  constructor(
    public x1: number,
    public y1: number,
    public x2: number,
    public y2: number,
  ) {}

  copy(): Rect {
    return new Rect(this.x1, this.y1, this.x2, this.y2)
  }

  add(p: Point): void {
    this.setRect(this.x1 + p.x, this.y1 + p.y, this.x2 + p.x, this.y2 + p.y)
  }

  subtract(p: Point): void {
    this.setRect(this.x1 - p.x, this.y1 - p.y, this.x2 - p.x, this.y2 - p.y)
  }

  setRect(x1: number, y1: number, x2: number, y2: number): void {
    this.x1 = x1
    this.y1 = y1
    this.x2 = x2
    this.y2 = y2
  }

  setRect2(r: Rect): void {
    this.setRect(r.x1, r.y1, r.x2, r.y2)
  }

  setRect3(p1: Point, p2: Point): void {
    this.setRect(p1.x, p1.y, p2.x, p2.y)
  }

  expand(delta: number): void {
    this.setRect(this.x1 - delta, this.y1 - delta, this.x2 + delta, this.y2 + delta)
  }

  /** Grows to cover the other rectangle; both are normalised. */
  union(r: Rect): void {
    this.setRect(
      Math.min(this.x1, r.x1),
      Math.min(this.y1, r.y1),
      Math.max(this.x2, r.x2),
      Math.max(this.y2, r.y2),
    )
  }

  /** Keeps what it shares with the other rectangle; both are normalised. */
  intersect(r: Rect): void {
    this.setRect(
      Math.max(this.x1, r.x1),
      Math.max(this.y1, r.y1),
      Math.min(this.x2, r.x2),
      Math.min(this.y2, r.y2),
    )
  }

  /** Whole numbers, rounded down. */
  getCenter(): Point {
    return new Point(Math.floor((this.x1 + this.x2) / 2), Math.floor((this.y1 + this.y2) / 2))
  }

  getWidth(): number {
    return Math.abs(this.x2 - this.x1)
  }

  getHeight(): number {
    return Math.abs(this.y2 - this.y1)
  }

  getRatioPercent(): number {
    return (this.getWidth() * 100) / this.getHeight()
  }

  /** Rounds to whole numbers, halves upwards. */
  quantize(): void {
    this.setRect(Math.round(this.x1), Math.round(this.y1), Math.round(this.x2), Math.round(this.y2))
  }
}
