import { distance, junction, lineInRect, ptInRect2, rectInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { endBefore, roomForMark } from '../views/line-ends.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { captionBelow } from './detours.js'
import { LEAST_STEP } from './measures.js'
import { type Site, simpleWays } from './simple-ways.js'

/** What each flaw costs, in pixels that the line would rather run farther. */
const FLAW = 350

/** How much a line rather leaves from the middle of a side, for each pixel beside that. */
const ASIDE_PIXEL = 0.25

/** So far beside a tip or a middle one sees it. */
const SEEN = 3
const SEEN_IN_LINE = 1

/** A symbol that is no larger has no sides to speak of. */
const SMALL = 48

interface End extends Site {
  middle: Point
  /** For its mark. */
  room: number
}

/**
 * What a reader would stumble over where a line ends: it misses a tip, runs through the name below its own symbol or back
 * through that, leaves its mark no room, or misses the middles of boxes in line. Whoever compares ways asks here.
 */
export class Ends {
  readonly #ends: (End | null)[]
  readonly #isSquare: boolean
  /** The axis across the way between two boxes in line. */
  readonly #inLine: 'x' | 'y' | null

  constructor(edge: EdgeView, isAlone: boolean, boxOf = (node: NodeView) => node.getBoundingBox()) {
    const { tail, head, tailEndStyle, headEndStyle } = edge
    this.#isSquare = edge.isRectilinear()
    this.#ends = [endAt(tail, tailEndStyle, boxOf), endAt(head, headEndStyle, boxOf)]
    this.#inLine = isAlone ? findLine(this.#ends) : null
  }

  costOf(way: Point[]): number {
    return FLAW * this.#countFlaws(way) + (this.#isSquare ? ASIDE_PIXEL * this.#farAside(way) : 0)
  }

  hasFlaw(way: Point[]): boolean {
    return this.#countFlaws(way) > 0
  }

  /** For a line between two nodes: a slanted one has only the way from middle to middle. */
  simpleWays(): Point[][] {
    const [tail, head] = this.#ends
    if (!tail || !head) return []
    return this.#isSquare
      ? simpleWays(tail, head)
      : [[junction(tail.box, head.middle), junction(head.box, tail.middle)]]
  }

  #countFlaws(way: Point[]): number {
    const [tail, head] = this.#ends
    let flaws = countSteps(way)
    if (tail) flaws += this.#countAt(tail, way)
    if (head) flaws += this.#countAt(head, way.toReversed())
    const axis = this.#inLine
    if (axis && way.some(p => Math.abs(p[axis] - tail!.middle[axis]) > SEEN_IN_LINE)) flaws++
    return flaws
  }

  #countAt({ box, middle, caption, hasTips, room }: End, way: Point[]): number {
    const [place, next] = way
    const start = caption ? endBefore(caption, place, next) : place
    let flaws = 0
    const least = this.#isSquare ? Math.max(room, LEAST_STEP) : room
    if (way.length > 2 && distance(start, next) < least) flaws++
    if (!this.#isSquare) return flaws
    if (hasTips && awayFrom(middle, place) > SEEN) flaws++
    if (start !== place) flaws++
    if (way.some((p, i) => i > 1 && isThrough(way[i - 1], p, box))) flaws++
    return flaws
  }

  #farAside(way: Point[]): number {
    const [tail, head] = this.#ends
    return (tail ? awayFrom(tail.middle, way[0]) : 0) + (head ? awayFrom(head.middle, way.at(-1)!) : 0)
  }
}

/** How far beside the middle of a side something lies on it. */
const awayFrom = (middle: Point, { x, y }: Point): number =>
  Math.min(Math.abs(x - middle.x), Math.abs(y - middle.y))

const countSteps = (way: Point[]): number =>
  way.reduce(
    (sum, p, i) => (i > 1 && i < way.length - 1 && distance(way[i - 1], p) < LEAST_STEP ? sum + 1 : sum),
    0,
  )

function endAt(view: View | null, style: number, boxOf: (node: NodeView) => Rect): End | null {
  if (!(view instanceof NodeView)) return null
  const [box, now, caption] = [boxOf(view), view.getBoundingBox(), captionBelow(view)]
  const [dx, dy] = [box.x1 - now.x1, box.y1 - now.y1]
  return {
    box,
    middle: box.getCenter(),
    caption: caption && new Rect(caption.x1 + dx, caption.y1 + dy, caption.x2 + dx, caption.y2 + dy),
    hasTips: hasTips(view),
    room: roomForMark(style),
  }
}

/** Whether lines at right angles belong to the middles of its sides: a diamond has nothing else there. */
function hasTips(node: NodeView): boolean {
  const outline = node.getOutline()
  if (!outline) return false
  const { x, y } = node.getCenter()
  const isTip = (p: Point) => Math.abs(p.x - x) <= 1 || Math.abs(p.y - y) <= 1
  return Math.max(node.width, node.height) <= SMALL || (outline.length === 4 && outline.every(isTip))
}

/** Across which axis two boxes lie in line, with nothing but their own width to see of that. */
function findLine([tail, head]: (End | null)[]): 'x' | 'y' | null {
  if (!tail || !head || rectInRect(tail.box, head.box)) return null
  if (Math.abs(tail.middle.x - head.middle.x) <= SEEN_IN_LINE) return 'x'
  return Math.abs(tail.middle.y - head.middle.y) <= SEEN_IN_LINE ? 'y' : null
}

function isThrough(from: Point, to: Point, { x1, y1, x2, y2 }: Rect): boolean {
  const inner = new Rect(x1 + 1, y1 + 1, x2 - 1, y2 - 1)
  return inner.x1 < inner.x2 && inner.y1 < inner.y2 && (ptInRect2(to, inner) || lineInRect(from, to, inner))
}
