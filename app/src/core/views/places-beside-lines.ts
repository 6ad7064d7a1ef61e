import { distance, ptInRect2 } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from './edge-view.js'
import { type EdgeLabelView, EdgeParasiticView, findAnchor } from './parasitic-views.js'

/** What stays free between a text and its own line, and the box where the line ends. */
export const LINE_GAP = 8
const END_GAP = 8

/** How far a text gives way along its line. */
const FARTHEST = 120

/** How far it gives way to the side. */
const FARTHEST_AWAY = 80

/** How a text gives way: a little away from its line, on one side and then the other, else closer to it, or far away. */
const detours = [
  ...detoursOn([1], 4, steps(24, 4)),
  ...detoursOn([-1], 8, steps(24, 8)),
  ...detoursOn([1, -1], 8, [-5]),
  ...detoursOn([1], 24, steps(FARTHEST_AWAY, 8)),
  ...detoursOn([-1], 24, steps(FARTHEST_AWAY, 8)),
]

/** The nearest ones first. A side is the text's own one, or −1. */
function detoursOn(sides: number[], step: number, distances: number[]) {
  return steps(FARTHEST, step)
    .flatMap(along => distances.flatMap(away => sides.map(side => ({ side, along, away }))))
    .toSorted((a, b) => a.along + 1.5 * a.away - (b.along + 1.5 * b.away))
}

function steps(end: number, step: number): number[] {
  return Array.from({ length: end / step + 1 }, (_, i) => step * i)
}

export interface Places {
  /** Right there; from a bend in the middle also beside the parts of the line, first that with more room. */
  best: Rect[]
  /** The nearest ones first. */
  others: Iterable<Rect>
  /** Covers the others. */
  reach: Rect
}

/** Where a text may stand beside the end or the middle of its line. */
export function placesBeside(edge: EdgeView, text: EdgeLabelView): Places {
  const { edgePosition, width, height } = text
  const course = edge.getCourse()
  const [from, towards] = findAnchor(course, edgePosition) ?? [course[0], course[1]]
  const isMiddle = edgePosition === EdgeParasiticView.EP_MIDDLE
  const next = course.indexOf(towards)
  const ahead = isMiddle ? [from, ...course.slice(next)] : [from, towards]
  const behind = isMiddle ? [from, ...course.slice(0, next).reverse()] : []
  const place = (side: number, along: number, more: number) => {
    const { x, y, dx, dy } = along < 0 ? backwards(pointOn(behind, -along)) : pointOn(ahead, along)
    const [nx, ny] = [side * dy, -side * dx]
    const away = LINE_GAP + (width * Math.abs(nx) + height * Math.abs(ny)) / 2 + more
    const left = Math.round(x + away * nx - width / 2)
    const top = Math.round(y + away * ny - height / 2)
    return new Rect(left, top, left + width, top + height)
  }
  const end = edge.getEnd(edgePosition !== EdgeParasiticView.EP_HEAD)
  const hasBox = !isMiddle && end && !(end instanceof EdgeView) && !ptInRect2(towards, end.getBoundingBox())
  const { dx, dy } = pointOn(ahead, 0)
  const startOn = (side: number) => (hasBox ? wayOut(place(side, 0, 0), end.getBoundingBox(), dx, dy) : 0)

  const ownSide = Math.sin(text.alpha) < 0 ? -1 : 1
  const best = [place(ownSide, startOn(ownSide), 0)]
  if (isMiddle && course.includes(from)) {
    const parts = [towards, course[next - 2]].map(({ x, y }, i) => {
      const [right, down] = [Math.abs(x - from.x), Math.abs(y - from.y)]
      const middle = Math.hypot(right, down) / 2
      return { middle: i === 0 ? middle : -middle, room: middle ** 2 / (right * width + down * height) }
    })
    for (const { middle } of parts.sort((a, b) => b.room - a.room)) best.push(place(ownSide, middle, 0))
  }
  const reach = best[0].copy()
  reach.expand(FARTHEST + FARTHEST_AWAY + 2 * (width + height))
  return { best, others: placesAround(course, isMiddle, ownSide, startOn, place), reach }
}

function* placesAround(
  course: Point[],
  isMiddle: boolean,
  ownSide: number,
  startOn: (side: number) => number,
  place: (side: number, along: number, away: number) => Rect,
): Generator<Rect> {
  const half = course.reduce((sum, p, i) => (i > 0 ? sum + distance(course[i - 1], p) : 0), 0) / 2
  const ways = isMiddle ? [1, -1] : [1]
  const starts = { [ownSide]: startOn(ownSide), [-ownSide]: startOn(-ownSide) }
  for (const detour of detours) {
    if (isMiddle && detour.along > half) continue
    const side = ownSide * detour.side
    for (const way of ways) yield place(side, starts[side] + way * detour.along, detour.away)
  }
}

/** What lies so far along a line, around its bends, and which way the line runs there. */
function pointOn(line: Point[], along: number): { x: number; y: number; dx: number; dy: number } {
  let rest = along
  for (let i = 1; ; i++) {
    const [from, to] = [line[i - 1], line[i]]
    const length = distance(from, to)
    if (rest < length || i === line.length - 1) {
      const [dx, dy] = [(to.x - from.x) / (length || 1), (to.y - from.y) / (length || 1)]
      return { x: from.x + rest * dx, y: from.y + rest * dy, dx, dy }
    }
    rest -= length
  }
}

const backwards = ({ x, y, dx, dy }: ReturnType<typeof pointOn>) => ({ x, y, dx: -dx, dy: -dy })

/** How far a text has to go in a direction until it is clear of the node there. */
function wayOut(text: Rect, node: Rect, dx: number, dy: number): number {
  const across = dx < 0 ? text.x2 - node.x1 : node.x2 - text.x1
  const down = dy < 0 ? text.y2 - node.y1 : node.y2 - text.y1
  const nearer = Math.min(
    (across + END_GAP) / (Math.abs(dx) || 1e-9),
    (down + END_GAP) / (Math.abs(dy) || 1e-9),
  )
  return Math.max(0, nearer)
}
