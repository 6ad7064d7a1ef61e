import { Point } from './point.js'
import type { Rect } from './rect.js'

/** How far from a corner things stay, where a side has room for that. */
const CORNER = 8

/** How often neighbours push each other away, at most. */
const MOST_TURNS = 30

/** Places on the border of a box, told by how far they lie from its upper left corner, clockwise. */
export class Perimeter {
  readonly length: number

  constructor(readonly box: Rect) {
    this.length = 2 * (box.getWidth() + box.getHeight())
  }

  /** Where a point on the border lies. */
  placeOf({ x, y }: Point): number {
    const { x1, y1, x2, y2 } = this.box
    const [width, height] = [x2 - x1, y2 - y1]
    const sides = [y - y1, x2 - x, y2 - y, x - x1].map(Math.abs)
    const side = sides.indexOf(Math.min(...sides))
    return [x - x1, width + y - y1, width + height + x2 - x, 2 * width + height + y2 - y][side]
  }

  pointAt(place: number): Point {
    const { x1, y1, x2, y2 } = this.box
    const [width, height] = [x2 - x1, y2 - y1]
    let rest = ((place % this.length) + this.length) % this.length
    const within = (length: number) => {
      const inset = Math.min(CORNER, length / 4)
      return Math.min(Math.max(rest, inset), length - inset)
    }
    if (rest <= width) return new Point(x1 + within(width), y1)
    rest -= width
    if (rest <= height) return new Point(x2, y1 + within(height))
    rest -= height
    if (rest <= width) return new Point(x2 - within(width), y2)
    rest -= width
    return new Point(x1, y2 - within(height))
  }

  /** The places with at least so much between neighbours, or as much as there is room for. Some may have to stay. */
  spread(places: number[], gap: number, stays: (index: number) => boolean = () => false): number[] {
    const spread = [...places]
    const order = places.map((_, i) => i).sort((a, b) => places[a] - places[b])
    const least = Math.min(gap, (0.8 * this.length) / places.length)
    for (let turn = 0, isTight = places.length > 1; isTight && turn < MOST_TURNS; turn++) {
      isTight = false
      for (const [i, each] of order.entries()) {
        const next = order[(i + 1) % order.length]
        const around = i + 1 === order.length ? this.length : 0
        const missing = least - (spread[next] + around - spread[each])
        if (missing < 0.5 || (stays(each) && stays(next))) continue
        const part = stays(each) ? 0 : stays(next) ? 1 : 0.5
        spread[each] -= part * missing
        spread[next] += (1 - part) * missing
        isTight = true
      }
    }
    return spread
  }
}
