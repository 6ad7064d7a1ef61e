/** A place on a diagram, in logical pixels; y grows downwards. */
export class Point {
  /** Engines rebuild all objects of a class when the first fraction comes to a field: so it comes before them. */
  protected static readonly first = new Point(0.5, 0.5)

  constructor(
    public x: number,
    public y: number,
  ) {}

  copy(): Point {
    return new Point(this.x, this.y)
  }

  add(p: Point): void {
    this.x += p.x
    this.y += p.y
  }

  subtract(p: Point): void {
    this.x -= p.x
    this.y -= p.y
  }

  setPoint(x: number, y: number): void {
    this.x = x
    this.y = y
  }

  setPoint2(p: Point): void {
    this.setPoint(p.x, p.y)
  }

  /** Rounds to whole numbers, halves upwards. */
  quantize(): void {
    this.x = Math.round(this.x)
    this.y = Math.round(this.y)
  }
}
