import { distance, rectInRect, wayInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { halfOfMark, roomForMark } from '../views/line-ends.js'
import { ALIKE } from './measures.js'

/** Lines that look for a way keep a little farther away from others than one needs to tell them apart. */
export const ROOM = ALIKE + 3

/** On so short a stretch nobody mistakes them. */
export const SHORT = 16

/** Lines that part by a larger angle only cross; this is its sine. */
export const SAME_WAY = 0.2

/** So near to a mark no other line runs, and no other mark begins. */
const BESIDE_MARK = 5
const BETWEEN_MARKS = 3

/** From where to where on a line, counted along that. */
export type Stretch = [from: number, to: number]

/** A straight part of a line, with its direction and the box around it. */
export interface Part {
  from: Point
  to: Point
  length: number
  right: number
  down: number
  box: Rect
}

/** What stands at the end of a line, such as an arrowhead, told by the stretch that it takes. */
export interface Mark extends Part {
  /** How far it reaches to the sides. */
  half: number
}

/** How a line runs beside another one. */
interface Company {
  /** In the middle of the longest stretch on which they can't be told apart; none when that is short. */
  place: Point | null
  crossings: number
}

/** What a line is drawn along, and the box around it. */
export class Track {
  readonly points: Point[]
  readonly box: Rect
  #parts: Part[] | null = null

  constructor(
    course: Point[],
    readonly marks: Mark[] = [],
  ) {
    const points = course.length > 4 ? course.filter(isSeen) : course
    const [{ x, y }] = points
    this.points = points
    this.box = new Rect(x, y, x, y)
    for (const p of points) cover(this.box, p)
    this.box.expand(ROOM)
  }

  meets(areas: Rect[]): boolean {
    return areas.some(area => rectInRect(area, this.box) && wayInRect(this.points, area))
  }

  /** Where it runs together with one of the others for so long that they look like one. */
  findShared(others: Iterable<Track>): Point | null {
    for (const other of others) {
      const { place } = this.compare(other, ALIKE)
      if (place) return place
    }
    return null
  }

  /** Whether it runs through a mark, or has one that touches that. */
  isIn(mark: Mark): boolean {
    return (
      rectInRect(mark.box, this.box) &&
      (this.getParts().some(part => isInMark(part, mark)) || this.marks.some(each => areTouching(each, mark)))
    )
  }

  /** Whether one can't tell which of the two leads where: they look like one, or one runs through a mark of the other. */
  isMixedUpWith(other: Track): boolean {
    return (
      this.findShared([other]) !== null ||
      other.marks.some(mark => this.isIn(mark)) ||
      this.marks.some(mark => other.isIn(mark))
    )
  }

  compare(other: Track, apart = ROOM): Company {
    const company: Company = { place: null, crossings: 0 }
    if (!rectInRect(this.box, other.box)) return company
    const stretches: Stretch[] = []
    let passed = 0
    for (const part of this.getParts()) {
      if (rectInRect(part.box, other.box)) {
        for (const each of other.getParts()) {
          if (!rectInRect(part.box, each.box)) continue
          const near = nearStretch(part, each, apart)
          if (!near) continue
          if (areAlongside(part, each)) stretches.push([passed + near[0], passed + near[1]])
          if (areCrossing(part, each)) company.crossings++
        }
      }
      passed += part.length
    }
    const longest = longestOf(stretches)
    if (longest && longest[1] - longest[0] > SHORT)
      company.place = this.#pointAt((longest[0] + longest[1]) / 2)
    return company
  }

  getParts(): Part[] {
    this.#parts ??= this.points.slice(1).flatMap((to, i) => {
      return partBetween(this.points[i], to) ?? []
    })
    return this.#parts
  }

  #pointAt(along: number): Point {
    let rest = along
    for (const { from, length, right, down } of this.getParts()) {
      if (rest <= length) return new Point(from.x + rest * right, from.y + rest * down)
      rest -= length
    }
    return this.points.at(-1)!
  }
}

/** The longest of some stretches, where those that touch each other make one. */
export function longestOf(stretches: Stretch[]): Stretch | null {
  if (stretches.length > 1) stretches.sort(([a], [b]) => a - b)
  let longest: Stretch | null = null
  let [start, end] = [0, -1]
  for (const [from, to] of stretches) {
    if (from > end + 1) start = from
    end = Math.max(end, to)
    if (!longest || end - start > longest[1] - longest[0]) longest = [start, end]
  }
  return longest
}

export function partBetween(from: Point, to: Point): Part | null {
  const length = Math.sqrt((to.x - from.x) ** 2 + (to.y - from.y) ** 2)
  if (length === 0) return null
  const box = new Rect(from.x, from.y, from.x, from.y)
  cover(box, to)
  box.expand(ROOM / 2)
  return { from, to, length, right: (to.x - from.x) / length, down: (to.y - from.y) / length, box }
}

/** What stands at the ends of a line that takes this way. */
export const marksOn = (way: Point[], { tailEndStyle, headEndStyle }: EdgeView): Mark[] => [
  ...markAt(way[0], way[1], tailEndStyle),
  ...markAt(way[way.length - 1], way[way.length - 2], headEndStyle),
]

function markAt(end: Point, next: Point, style: number): Mark[] {
  const [room, length] = [roomForMark(style), distance(end, next)]
  if (room === 0 || length === 0) return []
  const part = Math.min(1, room / length)
  const area = partBetween(end, new Point(end.x + part * (next.x - end.x), end.y + part * (next.y - end.y)))
  if (!area) return []
  const half = halfOfMark(style)
  area.box.expand(half + BESIDE_MARK)
  return [{ ...area, half }]
}

/** Whether a part of a line runs through a mark. */
export const isInMark = (part: Part, mark: Mark): boolean => isWithin(part, mark, mark.half + BESIDE_MARK)

const areTouching = (a: Mark, b: Mark): boolean => isWithin(a, b, a.half + b.half + BETWEEN_MARKS)

function isWithin(part: Part, mark: Mark, apart: number): boolean {
  const near = rectInRect(part.box, mark.box) ? nearStretch(part, mark, apart, 0) : null
  return !!near && near[1] - near[0] > 1
}

/** Curves come in many short parts; few are enough to tell where they run. */
function isSeen(p: Point, i: number, course: Point[]): boolean {
  const [last, next] = [course[i - 1], course[i + 1]]
  if (!last || !next) return true
  const bent = Math.abs((p.x - last.x) * (next.y - p.y) - (p.y - last.y) * (next.x - p.x))
  return i % 2 === 0 || bent > distance(last, next)
}

function cover(box: Rect, { x, y }: Point): void {
  if (x < box.x1) box.x1 = x
  if (x > box.x2) box.x2 = x
  if (y < box.y1) box.y1 = y
  if (y > box.y2) box.y2 = y
}

/** From where to where a part has the other one right beside it. */
export function nearStretch(
  part: Part,
  { from, length, right, down }: Part,
  apart: number,
  beyond = apart,
): [from: number, to: number] | null {
  const [x, y] = [part.from.x - from.x, part.from.y - from.y]
  const away = within(x * down - y * right, part.right * down - part.down * right, -apart, apart)
  const along = within(x * right + y * down, part.right * right + part.down * down, -beyond, length + beyond)
  const start = Math.max(0, away[0], along[0])
  const end = Math.min(part.length, away[1], along[1])
  return start < end ? [start, end] : null
}

/** After how many steps a value lies in a range that begins here and changes so much with each step. */
function within(value: number, change: number, from: number, to: number): [first: number, last: number] {
  if (Math.abs(change) < 1e-9) return from <= value && value <= to ? [-Infinity, Infinity] : [1, 0]
  const [a, b] = [(from - value) / change, (to - value) / change]
  return a < b ? [a, b] : [b, a]
}

export const areAlongside = (a: Part, b: Part): boolean =>
  Math.abs(a.right * b.down - a.down * b.right) < SAME_WAY

export function areCrossing({ from: a, to: b }: Part, { from: c, to: d }: Part): boolean {
  const isLeft = (p: Point, q: Point, r: Point) => (q.x - p.x) * (r.y - p.y) > (q.y - p.y) * (r.x - p.x)
  return isLeft(a, b, c) !== isLeft(a, b, d) && isLeft(c, d, a) !== isLeft(c, d, b)
}
