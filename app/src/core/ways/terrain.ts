import { distance, grown, lineInRect, rectInRect, wayInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import type { Ends } from './ends.js'
import { TOUCHING } from './measures.js'
import {
  areAlongside,
  areCrossing,
  isInMark,
  longestOf,
  marksOn,
  nearStretch,
  partBetween,
  ROOM,
  SHORT,
  type Stretch,
  type Track,
} from './tracks.js'

/** What speaks against a way, in pixels that the line would rather run farther. */
const STRUCK = 5000
/** It runs so near to something that it seems to touch it. */
const TOUCHED = 600
/** The same left of zero or above it, where nobody could scroll: rather through everything. */
const OUTSIDE = 100 * STRUCK
/** The same where all is moved onto the sheet afterwards. */
const BEYOND = 300
const SHARED = 300
const SHARED_PIXEL = 4
/** Most of the line lies on another one: the two look like one. */
const UNSEEN = 1000
const MARKED = 250
const CROSSING = 40
const BEND = 25
const TURN_BACK = 120

/** What a straight part of a way meets. */
interface Encounter {
  from: Point
  to: Point
  length: number
  struck: Rect[]
  crossings: number
  marks: number
  beside: [other: Track, from: number, to: number][]
}

/**
 * What lies about where a line looks for its way. Most of its ways share most of their parts, so each part is looked at
 * once.
 */
export class Terrain {
  readonly #encounters = new Map<number, Encounter>()

  constructor(
    readonly edge: EdgeView,
    readonly ends: Ends,
    readonly obstacles: Rect[],
    readonly others: Track[],
    readonly mayLeaveSheet = false,
  ) {}

  /** What speaks against a way. Whatever is too much is the limit. `course` is what is drawn, where that differs. */
  costOf(way: Point[], limit = Infinity, course = way): number {
    let cost = 0
    for (let i = 0; i < way.length; i++) {
      const p = way[i]
      if (p.x < 0 || p.y < 0) cost += this.mayLeaveSheet ? BEYOND : OUTSIDE
      if (i === 0) continue
      const last = way[i - 1]
      cost += distance(last, p)
      if (i < way.length - 1) cost += BEND + TURN_BACK * sharpness(last, p, way[i + 1])
    }
    if (cost >= limit) return limit
    cost += this.ends.costOf(way)
    if (cost >= limit) return limit
    const struck = new Set<Rect>()
    const stretches = new Map<Track, Stretch[]>()
    let passed = 0
    for (let i = 1; i < course.length; i++) {
      const met = this.#meet(course[i - 1], course[i])
      cost += CROSSING * met.crossings + MARKED * met.marks
      for (const each of met.struck) {
        if (struck.has(each)) continue
        struck.add(each)
        cost += wayInRect(course, grown(each, -TOUCHING)) ? STRUCK : TOUCHED
      }
      if (cost >= limit) return limit
      for (const [other, from, to] of met.beside) {
        const known = stretches.get(other)
        if (known) known.push([passed + from, passed + to])
        else stretches.set(other, [[passed + from, passed + to]])
      }
      passed += met.length
    }
    for (const each of stretches.values()) {
      const [start, end] = longestOf(each)!
      const length = end - start
      if (length > SHORT) cost += SHARED + SHARED_PIXEL * length + (length > passed / 2 ? UNSEEN : 0)
    }
    for (const mark of marksOn(way, this.edge)) {
      for (const other of this.others) if (other.isIn(mark)) cost += MARKED
    }
    return Math.min(cost, limit)
  }

  #meet(from: Point, to: Point): Encounter {
    const key = ((from.x * 31 + from.y) * 31 + to.x) * 31 + to.y // a text would cost more than what it saves
    let met = this.#encounters.get(key)
    if (!met || !isSame(met.from, from) || !isSame(met.to, to)) {
      this.#encounters.set(key, (met = this.#lookAt(from, to)))
    }
    return met
  }

  #lookAt(from: Point, to: Point): Encounter {
    const met: Encounter = { from, to, length: 0, struck: [], crossings: 0, marks: 0, beside: [] }
    const part = partBetween(from, to)
    if (!part) return met
    met.length = part.length
    for (const each of this.obstacles) if (lineInRect(from, to, each)) met.struck.push(each)
    for (const other of this.others) {
      if (!rectInRect(part.box, other.box)) continue
      for (const each of other.getParts()) {
        if (!rectInRect(part.box, each.box)) continue
        const near = nearStretch(part, each, ROOM)
        if (!near) continue
        if (areAlongside(part, each)) met.beside.push([other, near[0], near[1]])
        if (areCrossing(part, each)) met.crossings++
      }
      for (const mark of other.marks) if (isInMark(part, mark)) met.marks++
    }
    return met
  }
}

const isSame = (p: Point, { x, y }: Point): boolean => p.x === x && p.y === y

/** From 0 for straight on and 0.25 for a right angle up to 1 for the way back. */
function sharpness(a: Point, b: Point, c: Point): number {
  const product = (b.x - a.x) * (c.x - b.x) + (b.y - a.y) * (c.y - b.y)
  return ((1 - product / (distance(a, b) * distance(b, c) || 1)) / 2) ** 2
}
