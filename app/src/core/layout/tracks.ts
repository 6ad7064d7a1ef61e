import { lineInRect, rectInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { crosses } from './detours.js'

/** Lines that are nearer to each other for more than so long look like one, if one leans no more than so against the other. */
const APART = 5
const TOGETHER = 48
const LEAN = 0.2

/** What a line is drawn along, and the box around it. */
export class Track {
  readonly box: Rect

  constructor(readonly points: Point[]) {
    const [{ x, y }] = points
    this.box = new Rect(x, y, x, y)
    for (const p of points) this.box.setRect(...cover(this.box, p))
    this.box.expand(APART)
  }

  meets(areas: Rect[]): boolean {
    return areas.some(area => rectInRect(area, this.box) && crosses(this.points, area))
  }

  /** Where it has run together with one of the others for so long that they look like one. */
  findShared(others: Track[]): Point | null {
    for (const other of others) {
      const shared = meetingOf(this, other)
      if (shared) return shared
    }
    return null
  }
}

const cover = ({ x1, y1, x2, y2 }: Rect, { x, y }: Point) =>
  [Math.min(x1, x), Math.min(y1, y), Math.max(x2, x), Math.max(y2, y)] as const

function meetingOf(course: Track, line: Track): Point | null {
  if (!rectInRect(course.box, line.box)) return null
  let together = 0
  for (const [i, to] of course.points.entries()) {
    const from = course.points[i - 1]
    if (!from || !lineInRect(from, to, line.box)) continue
    for (const [j, end] of line.points.entries()) {
      if (j > 0) together += sharedLength(from, to, line.points[j - 1], end)
    }
    if (together > TOGETHER) return to
  }
  return null
}

/** How long the first of two straight parts has the other one right beside it. */
function sharedLength(from: Point, to: Point, start: Point, end: Point): number {
  const [right, down, dx, dy] = [to.x - from.x, to.y - from.y, end.x - start.x, end.y - start.y]
  const length = Math.hypot(right, down)
  const other = Math.hypot(dx, dy)
  if (!length || !other || Math.abs(right * dy - down * dx) > length * other * LEAN) return 0
  const along = (p: Point) => ((p.x - from.x) * right + (p.y - from.y) * down) / length
  const [first, last] = [along(start), along(end)].sort((a, b) => a - b)
  const [begin, stop] = [Math.max(first, 0), Math.min(last, length)]
  if (begin >= stop) return 0
  const middle = (begin + stop) / 2 / length
  const [x, y] = [from.x + middle * right - start.x, from.y + middle * down - start.y]
  return Math.abs(x * dy - y * dx) / other < APART ? stop - begin : 0
}
