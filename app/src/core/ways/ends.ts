import { distance, equalRect, grown, junction, lineInRect, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { endAtShape, endBefore, roomForMark } from '../views/line-ends.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { captionBelow } from './detours.js'
import { LEAST_STEP } from './measures.js'
import { type Site, simpleWays } from './simple-ways.js'

/** What each flaw costs, in pixels that the line would rather run farther. */
const FLAW = 350

/** What it costs to begin below the name of a symbol. It is as good as a way that is a little longer. */
const BELOW_NAME = 55

/** How much a line rather leaves from the middle of a side, for each pixel beside that. */
const ASIDE_PIXEL = 1.5

/** So far beside a tip or a middle one sees it. */
const SEEN = 3
const SEEN_IN_LINE = 1

/** A symbol that is no larger has no sides to speak of. */
const SMALL = 48

interface End extends Site {
  middle: Point
  /** Where lines don't lead to all of its shape. */
  shape: Point[] | null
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
    const cost = FLAW * this.#countFlaws(way) + BELOW_NAME * this.#countBelowNames(way)
    return this.#isSquare ? cost + ASIDE_PIXEL * this.#farAside(way) : cost
  }

  hasFlaw(way: Point[]): boolean {
    return this.#countFlaws(way) > 0
  }

  /** Whether it begins and ends where one would lead it first. */
  isPlain(way: Point[]): boolean {
    return this.#countBelowNames(way) === 0 && (!this.#isSquare || this.#farAside(way) === 0)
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

  #countAt({ box, middle, shape, caption, hasTips, room }: End, way: Point[]): number {
    const [place, next] = way
    const start = caption ? endBefore(caption, place, next) : place
    let flaws = 0
    const least = this.#isSquare ? Math.max(room, LEAST_STEP) : room
    if (way.length > 2 && distance(start, next) < least) flaws++
    if (caption && comesBack(way, caption)) flaws += 2
    if (!this.#isSquare) return flaws
    if (hasTips && awayFrom(middle, way) > Math.max(SEEN, this.#outOfLine(way))) flaws++
    if (comesBack(way, box)) flaws++
    if (shape && !ptInRect2(endAtShape(shape, place, next), grown(box, SEEN_IN_LINE))) flaws++
    return flaws
  }

  /** By how much a straight line has to miss one of two tips. */
  #outOfLine([from, to, ...more]: Point[]): number {
    const [tail, head] = this.#ends
    if (more.length > 0 || !tail?.hasTips || !head?.hasTips) return 0
    const across = from.x === to.x ? 'x' : 'y'
    const away = Math.abs(tail.middle[across] - head.middle[across])
    return away < LEAST_STEP ? away : 0
  }

  #countBelowNames(way: Point[]): number {
    const isBelow = (end: End | null, [place, next]: Point[]) =>
      !!end?.caption && endBefore(end.caption, place, next) !== place
    return Number(isBelow(this.#ends[0], way)) + Number(isBelow(this.#ends[1], way.toReversed()))
  }

  #farAside(way: Point[]): number {
    const [tail, head] = this.#ends
    return (tail ? asideAt(tail, way) : 0) + (head ? asideAt(head, way.toReversed()) : 0)
  }
}

/** How far beside the middle of a side a way at right angles leaves it. */
const awayFrom = (middle: Point, [place, next]: Point[]): number =>
  place.x === next.x ? Math.abs(place.x - middle.x) : Math.abs(place.y - middle.y)

/** So much of that counts: a straight line may leave anywhere in the inner half of a side. */
function asideAt({ box, middle }: End, way: Point[]): number {
  const away = awayFrom(middle, way)
  if (way.length > 2) return away
  const side = way[0].x === way[1].x ? box.getWidth() : box.getHeight()
  return Math.max(0, away - side / 4)
}

const countSteps = (way: Point[]): number =>
  way.reduce(
    (sum, p, i) => (i > 1 && i < way.length - 1 && distance(way[i - 1], p) < LEAST_STEP ? sum + 1 : sum),
    0,
  )

function endAt(view: View | null, style: number, boxOf: (node: NodeView) => Rect): End | null {
  if (!(view instanceof NodeView)) return null
  const [whole, now, core, caption] = [boxOf(view), view.getBoundingBox(), view.getCore(), captionBelow(view)]
  const isWhole = equalRect(core, now) || !view.getOutline()
  const [dx, dy] = [whole.x1 - now.x1, whole.y1 - now.y1]
  const moved = ({ x1, y1, x2, y2 }: Rect) => new Rect(x1 + dx, y1 + dy, x2 + dx, y2 + dy)
  const box = isWhole ? whole : moved(core)
  return {
    box,
    middle: box.getCenter(),
    shape: isWhole ? null : view.getOutline()!.map(({ x, y }) => new Point(x + dx, y + dy)),
    caption: caption && moved(caption),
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

/** Whether a way turns in an area where it begins, or runs through that later. */
function comesBack(way: Point[], { x1, y1, x2, y2 }: Rect): boolean {
  const inner = new Rect(x1 + 1, y1 + 1, x2 - 1, y2 - 1)
  if (inner.x1 >= inner.x2 || inner.y1 >= inner.y2) return false
  return way.some((p, i) => i > 1 && (ptInRect2(way[i - 1], inner) || lineInRect(way[i - 1], p, inner)))
}
