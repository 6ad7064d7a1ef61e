import { grown, ptInRect2 } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { LINE_GAP } from '../views/free-labels.js'
import { type EdgeLabelView, EdgeParasiticView, findAnchor } from '../views/parasitic-views.js'
import { nowhere } from '../views/reaches.js'
import { MISREAD } from './surroundings.js'

const END_GAP = 8

/** How far a text gives way along its line. */
const FARTHEST = 120

/** How far it gives way to the side, at first and then. */
const NEAR_BY = 24
const FARTHEST_AWAY = 80

/** How a text gives way: a little away from its line, on one side and then the other, or closer to it. */
const detours = [
  ...detoursOn([1], 4, steps(NEAR_BY, 4)),
  ...detoursOn([-1], 8, steps(NEAR_BY, 8)),
  ...detoursOn([1, -1], 8, [-5]),
]

/** The same when there is no room so near. */
const longDetours = [
  ...detoursOn([1], 24, steps(FARTHEST_AWAY, 8)),
  ...detoursOn([-1], 24, steps(FARTHEST_AWAY, 8)),
]

/** Whether a text would be misread there, by place along the line, side and way. Used again for each text. */
const isHopeless = new Uint8Array(4 * (FARTHEST + 1))

interface Detour {
  /** 1 is the text's own one. */
  side: number
  along: number
  away: number
}

/** The nearest ones first. */
function detoursOn(sides: number[], step: number, distances: number[]): Detour[] {
  return steps(FARTHEST, step)
    .flatMap(along => distances.flatMap(away => sides.map(side => ({ side, along, away }))))
    .toSorted((a, b) => a.along + 1.5 * a.away - (b.along + 1.5 * b.away))
}

/** From 0 on. */
export function steps(end: number, step: number): number[] {
  return Array.from({ length: end / step + 1 }, (_, i) => step * i)
}

/** Some places, the better ones first, and an area that holds all that may speak against them. */
export interface Choice<Place = Rect> {
  reach: Rect
  /** Has them rated, until nothing speaks against one. */
  offer(rate: (place: Place) => number): void
}

export const choiceOf = <Place>(places: Place[], reach: Rect): Choice<Place> => ({
  reach,
  offer: rate => void places.some(place => rate(place) === 0),
})

/** Where a text may stand beside the end or the middle of its line; each choice counts when the last one has failed. */
export function* placesBesideLine(edge: EdgeView, text: EdgeLabelView): Generator<Choice> {
  const line = new OwnLine(edge, text)
  const usual = line.place(line.ownSide, line.startOn(line.ownSide))
  const near = Math.max(text.width, text.height) / 2 + edge.getMarkWidth(text) + 2 * LINE_GAP
  if (line.takes(line.ownSide)) yield choiceOf([usual], grown(usual, near))
  yield* placesToGiveWay(line, usual, near)
}

function* placesToGiveWay(line: OwnLine, usual: Rect, near: number): Generator<Choice> {
  const { course, from, towards, isMiddle, half, ownHalf, ownSide } = line
  const { width, height } = line.text
  const ways = isMiddle ? [1, -1] : [1]
  const [ownStart, otherStart] = [line.startOn(ownSide), line.startOn(-ownSide)]
  const place = (side: number, along: number, away: number) =>
    line.place(ownSide * side, (side > 0 ? ownStart : otherStart) + along, away)
  const sides = [1, -1].filter(side => line.takes(side * ownSide))
  const isPast = (side: number, along: number) =>
    isMiddle
      ? along > half
      : !sides.includes(side) || (along > 0 && (side > 0 ? ownStart : otherStart) + along > ownHalf)
  const giveWay = (detours: Detour[]) => (rate: (place: Rect) => number) => {
    isHopeless.fill(0)
    for (const { side, along, away } of detours) {
      if (isPast(side, along)) continue
      for (const way of ways) {
        // Where another line is nearer to a text, it is so farther out, too.
        const spot = 4 * along + (side > 0 ? 2 : 0) + (way > 0 ? 1 : 0)
        if (away > 0 && isHopeless[spot]) continue
        const cost = rate(place(side, way * along, away))
        if (cost === 0) return
        if (cost >= MISREAD) isHopeless[spot] = 1
      }
    }
  }
  if (isMiddle && course.includes(from)) {
    // From a bend also beside the parts of the line, first that with more room.
    const parts = [towards, course[course.indexOf(towards) - 2]].map(({ x, y }, i) => {
      const [right, down] = [Math.abs(x - from.x), Math.abs(y - from.y)]
      const middle = Math.hypot(right, down) / 2
      return { middle: i === 0 ? middle : -middle, room: middle ** 2 / (right * width + down * height) }
    })
    const places = parts.sort((a, b) => b.room - a.room).map(({ middle }) => line.place(ownSide, middle))
    for (const each of places) yield choiceOf([each], grown(each, near))
  }
  const stops = steps(FARTHEST, isMiddle ? FARTHEST / 4 : FARTHEST) // the way from an end is straight
  /** Covers all places that are so near to the line, and what is as near to these. */
  const reachOf = (away: number) => {
    const area = usual.copy()
    for (const along of stops) {
      for (const way of ways) {
        for (const side of [1, -1]) area.union(place(side, way * along, away))
      }
    }
    return grown(area, near + away)
  }
  yield { offer: giveWay(detours), reach: reachOf(NEAR_BY) }
  if (isMiddle) {
    // A line with many bends near one end has its middle elsewhere, or most room beside its longest part.
    const before = lengthOf(line.behind)
    for (const middle of [half, middleOfLongest(partsOf(course))]) {
      const spots = steps(FARTHEST / 2, 12).flatMap(along => [middle + along, middle - along])
      const places = spots
        .filter(spot => 0 <= spot && spot <= 2 * half)
        .flatMap(spot => [ownSide, -ownSide].map(side => line.place(side, spot - before)))
      const reach = nowhere()
      for (const each of places) reach.union(each)
      yield choiceOf(places, grown(reach, near))
    }
  }
  yield { offer: giveWay(longDetours), reach: reachOf(FARTHEST_AWAY) }
}

/** The line of a text as it runs from the end or the middle where the text belongs. */
class OwnLine {
  readonly course: Point[]
  readonly isMiddle: boolean
  readonly from: Point
  readonly towards: Point
  /** 1 on the right of the line, −1 on its left. */
  readonly ownSide: number
  readonly ahead: Part[]
  readonly behind: Part[]
  /** The node that the line leaves there. */
  readonly #node: Rect | null

  constructor(
    edge: EdgeView,
    readonly text: EdgeLabelView,
  ) {
    const { edgePosition, alpha } = text
    const course = edge.getCourse()
    const [from, towards] = findAnchor(course, edgePosition) ?? course
    this.course = course
    this.from = from
    this.towards = towards
    this.isMiddle = edgePosition === EdgeParasiticView.EP_MIDDLE
    this.ownSide = Math.sin(alpha) < 0 ? -1 : 1
    if (this.isMiddle) {
      const next = course.indexOf(towards)
      this.ahead = partsOf([from, ...course.slice(next)])
      this.behind = partsOf([from, ...course.slice(0, next).reverse()])
      this.#node = null
    } else {
      this.ahead = [partOf(from, towards)]
      this.behind = []
      const end = edge.getEnd(edgePosition !== EdgeParasiticView.EP_HEAD)
      const box = end && !(end instanceof EdgeView) ? end.getBoundingBox() : null
      this.#node = box && !ptInRect2(towards, box) ? box : null
    }
  }

  get half(): number {
    return lengthOf(partsOf(this.course)) / 2
  }

  /** How far from its end a text may stand: in the other half of the line it would be read as that of the other end. */
  get ownHalf(): number {
    return Math.min(this.half, this.ahead[0].length)
  }

  /** Whether a text may stand on that side: if there it would begin in the other half, only where both sides are like that. */
  takes(side: number): boolean {
    const hasRoomOn = (side: number) => this.isMiddle || this.startOn(side) <= this.ownHalf
    return hasRoomOn(side) || !hasRoomOn(-side)
  }

  /** How far from its end a text on that side is clear of the node there. */
  startOn(side: number): number {
    return this.#node ? wayOut(this.place(side, 0), this.#node, this.ahead[0]) : 0
  }

  /** On the right of the line or, with −1, on its left; so far along it, and farther away from it than usual. */
  place(side: number, along: number, more = 0): Rect {
    const parts = along < 0 ? this.behind : this.ahead
    let rest = Math.abs(along)
    let i = 0
    for (; i < parts.length - 1 && rest >= parts[i].length; i++) rest -= parts[i].length
    const { x, y, dx, dy } = parts[i]
    const nx = along < 0 ? -side * dy : side * dy
    const ny = along < 0 ? side * dx : -side * dx
    const { width, height } = this.text
    const away = LINE_GAP + (width * Math.abs(nx) + height * Math.abs(ny)) / 2 + more
    const left = Math.round(x + rest * dx + away * nx - width / 2)
    const top = Math.round(y + rest * dy + away * ny - height / 2)
    return new Rect(left, top, left + width, top + height)
  }
}

/** A straight part of a line, from its beginning. */
interface Part {
  x: number
  y: number
  dx: number
  dy: number
  length: number
}

const partsOf = (line: Point[]): Part[] => line.slice(1).map((to, i) => partOf(line[i], to))

function partOf({ x, y }: Point, to: Point): Part {
  const length = Math.hypot(to.x - x, to.y - y)
  return { x, y, dx: (to.x - x) / (length || 1), dy: (to.y - y) / (length || 1), length }
}

const lengthOf = (parts: Part[]) => parts.reduce((sum, { length }) => sum + length, 0)

/** How far from the beginning that lies. */
function middleOfLongest(parts: Part[]): number {
  const longest = Math.max(...parts.map(({ length }) => length))
  const before = parts.slice(
    0,
    parts.findIndex(({ length }) => length === longest),
  )
  return lengthOf(before) + longest / 2
}

/** How far a text has to go in a direction until it is clear of the node there. */
function wayOut(text: Rect, node: Rect, { dx, dy }: Part): number {
  const across = dx < 0 ? text.x2 - node.x1 : node.x2 - text.x1
  const down = dy < 0 ? text.y2 - node.y1 : node.y2 - text.y1
  const nearer = Math.min(
    (across + END_GAP) / (Math.abs(dx) || 1e-9),
    (down + END_GAP) / (Math.abs(dy) || 1e-9),
  )
  return Math.max(0, nearer)
}
