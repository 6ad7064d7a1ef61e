import { distance, lineInRect, normalizeRect, rectInRect, sharedArea, wayInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'

/** What stays free between a text and all that isn't its own line. */
const GAP = 2

/** What it costs when a line strikes a text through. What a box covers of it costs its area. */
const STRUCK = 200

/** The same when a border runs between a text and its line. */
const CUT_OFF = 50

/** The same when a text reaches beyond the upper or the left edge of the diagram, where nobody can scroll. */
const OUTSIDE = 1000

/** So much nearer to a text its own line should be than any other: readers don't measure. */
const LEAD = 2

/** What it costs when the lead is smaller, and when another line is nearer: a text rather touches something. */
const DOUBTFUL = 25
export const MISREAD = 10_000

/** Used again for each place: so many are looked at that making objects would take long. */
const middle = new Rect(0, 0, 0, 0)
const area = new Rect(0, 0, 0, 0)

/** What a text beside a line or a node has to get along with. Lines are given by their corners. */
export class Surroundings {
  /** So many lines pass by that hardly any place is free, and looking for one would take long. */
  isThicket = false
  /** The middle of the last place where a text would be misread, and how far around it that is certain, too. */
  #misread = { x: 0, y: 0, reach: 0 }

  constructor(
    /** The line that the text belongs to, if it does. */
    readonly own: Point[][],
    readonly others: Point[][],
    readonly borders: Point[][],
    readonly boxes: Rect[],
    /** To what readers take it to belong, and to what else they might. */
    readonly meant = own,
    readonly rivals = others,
  ) {}

  /** What speaks against a place for a text with a mark at its sides; 0 when nothing does. It may end at the limit. */
  costOf(place: Rect, markWidth: number, limit: number): number {
    const { x1, y1, x2, y2 } = place
    const x = (x1 + x2) / 2
    const y = (y1 + y2) / 2
    if (limit <= MISREAD && this.#isMisreadAt(x, y)) return MISREAD
    middle.setRect(x, y, x, y)
    let cost = (x1 < 0 || y1 < 0 ? OUTSIDE : 0) + this.#costOfReading(middle)
    if (cost >= limit) return cost
    const width = GAP + markWidth
    area.setRect(x1 - width, y1 - GAP, x2 + width, y2 + GAP)
    for (const lines of [this.others, this.own, this.borders]) {
      if (cost < limit) cost += this.#costOfLines(lines, area, limit - cost)
    }
    for (const box of this.boxes) if (cost < limit && rectInRect(box, area)) cost += 1 + sharedArea(box, area)
    if (cost < limit && this.#isCutOff(new Point(x, y))) cost += CUT_OFF
    return cost < limit ? cost + this.#costOfReading(place) : cost
  }

  /** A step changes how far a text is from either line by no more than its own length. */
  #isMisreadAt(x: number, y: number): boolean {
    const last = this.#misread
    return Math.abs(x - last.x) + Math.abs(y - last.y) < last.reach
  }

  /** Whether a border or a box lies between a text and its line. */
  #isCutOff(middle: Point): boolean {
    let least = Infinity
    let nearest = middle
    for (const line of this.own) {
      for (let i = 1; i < line.length; i++) {
        const found = nearestOn(middle, line[i - 1], line[i])
        const away = distance(middle, found)
        if (away < least) [least, nearest] = [away, found]
      }
    }
    if (this.boxes.some(box => lineInRect(middle, nearest, box))) return true
    const area = new Rect(middle.x, middle.y, nearest.x, nearest.y)
    normalizeRect(area)
    return this.borders.some(border => wayInRect(border, area))
  }

  #costOfLines(lines: Point[][], area: Rect, limit: number): number {
    let cost = 0
    for (let i = 0; i < lines.length && cost < limit; i++) {
      if (!wayInRect(lines[i], area)) continue
      cost += STRUCK
      putFirst(lines, i)
    }
    return cost
  }

  /** Whether readers take the text for that of another line, by its middle or by its sides. */
  #costOfReading(area: Rect): number {
    const { meant, rivals } = this
    if (meant.length === 0) return 0
    const away = distanceTo(meant, area)
    let least = away + LEAD
    for (let i = 0; i < rivals.length; i++) {
      least = distanceToLine(rivals[i], area, least)
      if (least >= away) continue
      putFirst(rivals, i)
      if (area === middle) this.#misread = { x: area.x1, y: area.y1, reach: (away - least) / 2 }
      return MISREAD
    }
    return least < away + LEAD ? DOUBTFUL : 0
  }
}

/** What speaks against one place often speaks against the next one, too, so it is looked at first. */
function putFirst(lines: Point[][], index: number): void {
  const line = lines[index]
  lines[index] = lines[0]
  lines[0] = line
}

/** How near lines come to an area, if they come nearer than the limit; else that. */
export function distanceTo(lines: Point[][], area: Rect, limit = Infinity): number {
  let least = limit
  for (const line of lines) least = distanceToLine(line, area, least)
  return least
}

function distanceToLine(line: Point[], area: Rect, limit: number): number {
  const { x1, y1, x2, y2 } = area
  let least = limit
  for (let i = 1; i < line.length; i++) {
    const a = line[i - 1]
    const b = line[i]
    if ((a.x <= x1 - least && b.x <= x1 - least) || (a.x >= x2 + least && b.x >= x2 + least)) continue
    if ((a.y <= y1 - least && b.y <= y1 - least) || (a.y >= y2 + least && b.y >= y2 + least)) continue
    least = Math.min(least, distanceToPart(a, b, area))
  }
  return least
}

function distanceToPart(a: Point, b: Point, area: Rect): number {
  if (lineInRect(a, b, area)) return 0
  const { x1, y1, x2, y2 } = area
  const ends = Math.min(toArea(a, area), toArea(b, area))
  if (x1 === x2 && y1 === y2) return Math.min(ends, toLine(x1, y1, a, b))
  return Math.min(
    ends,
    toLine(x1, y1, a, b),
    toLine(x2, y1, a, b),
    toLine(x2, y2, a, b),
    toLine(x1, y2, a, b),
  )
}

/** These make no objects, and do without the slow `hypot`: every pass asks often. */
function toArea({ x, y }: Point, { x1, y1, x2, y2 }: Rect): number {
  const dx = Math.max(x1 - x, 0, x - x2)
  const dy = Math.max(y1 - y, 0, y - y2)
  return Math.sqrt(dx * dx + dy * dy)
}

function toLine(x: number, y: number, from: Point, to: Point): number {
  const right = to.x - from.x
  const down = to.y - from.y
  const part = partAt(x, y, from, to)
  const dx = from.x + part * right - x
  const dy = from.y + part * down - y
  return Math.sqrt(dx * dx + dy * dy)
}

/** How far along a line, from 0 to 1, it is nearest to a point. */
function partAt(x: number, y: number, from: Point, to: Point): number {
  const right = to.x - from.x
  const down = to.y - from.y
  const along = ((x - from.x) * right + (y - from.y) * down) / (right * right + down * down || 1)
  return Math.min(Math.max(along, 0), 1)
}

function nearestOn({ x, y }: Point, from: Point, to: Point): Point {
  const part = partAt(x, y, from, to)
  return new Point(from.x + part * (to.x - from.x), from.y + part * (to.y - from.y))
}
