import type { Canvas } from '../graphics/canvas.js'
import { Color } from '../graphics/color.js'
import { distance, lineInRect, ptInPolygon, ptInRect2 } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from './edge-view.js'
import type { View } from './view.js'

/** A place near the end of a line: how far back along the line, and how far to its side. */
type Place = [back: number, aside: number]

/** The end being drawn. */
interface End {
  canvas: Canvas
  color: string
  at(place: Place): Point
}

type Shape = (end: End) => void

/** The places on both sides of a line that lie `length` away from a tip, 22.5 degrees apart from the line. */
const wings = (length: number, tip = 0): [Place, Place] => {
  const back = tip + length * Math.cos(Math.PI / 8)
  const aside = length * Math.sin(Math.PI / 8)
  return [
    [back, aside],
    [back, -aside],
  ]
}
const headed = (tip: Place, [left, right]: [Place, Place]): Place[] => [left, tip, right]

const arrow = headed([0, 0], wings(11))
const triangle = headed([0, 0], wings(22))
const diamond: Place[] = [...arrow, [22, 0]]
const arrowBehindDiamond = headed([22, 0], wings(11, 22))

const open =
  (...places: Place[]): Shape =>
  ({ canvas, at }) =>
    canvas.polyline(places.map(at))

const line =
  (from: Place, to: Place): Shape =>
  ({ canvas, at }) => {
    const [p1, p2] = [at(from), at(to)]
    canvas.line(p1.x, p1.y, p2.x, p2.y)
  }

const bar = (back: number) => line([back, 7], [back, -7])

const filled =
  (places: Place[]): Shape =>
  ({ canvas, color, at }) => {
    canvas.fillColor = color
    canvas.fillPolygon(places.map(at))
  }

const solid =
  (places: Place[]): Shape =>
  end => {
    filled(places)(end)
    end.canvas.polygon(places.map(end.at))
  }

const hollow =
  (places: Place[]): Shape =>
  end =>
    solid(places)({ ...end, color: Color.WHITE })

const circle =
  (back: number, radius: number): Shape =>
  ({ canvas, at }) => {
    const { x, y } = at([back, 0])
    canvas.fillColor = Color.WHITE
    canvas.fillEllipse(x - radius, y - radius, x + radius, y + radius)
    canvas.ellipse(x - radius, y - radius, x + radius, y + radius)
  }

const all =
  (...shapes: Shape[]): Shape =>
  end => {
    for (const shape of shapes) shape(end)
  }

/** A dot at the very end; the shape begins behind it. */
const dotted =
  (shape: Shape): Shape =>
  end => {
    shape({ ...end, at: ([back, aside]) => end.at([back + 6, aside]) })
    const { x, y } = end.at([3, 0])
    end.canvas.fillColor = end.color
    end.canvas.fillEllipse(x - 3, y - 3, x + 3, y + 3)
  }

const crowfoot = all(line([14, 0], [0, 7]), line([14, 0], [0, -7]))
const arm = 5 * Math.cos(Math.PI / 4)
const cross = all(line([7 - arm, -arm], [7 + arm, arm]), line([7 + arm, -arm], [7 - arm, arm]))

/** In the order of their values. */
const shapes: Record<Extract<keyof typeof EdgeView, `ES_${string}`>, Shape> = {
  ES_FLAT: all(),
  ES_STICK_ARROW: open(...arrow),
  ES_SOLID_ARROW: solid(arrow),
  ES_TRIANGLE: hollow(triangle),
  ES_FILLED_TRIANGLE: filled(triangle),
  ES_DIAMOND: hollow(diamond),
  ES_FILLED_DIAMOND: solid(diamond),
  ES_ARROW_DIAMOND: all(hollow(diamond), open(...arrowBehindDiamond)),
  ES_ARROW_FILLED_DIAMOND: all(solid(diamond), open(...arrowBehindDiamond)),
  ES_PLUS: bar(7),
  ES_CIRCLE: circle(7, 7),
  ES_CIRCLE_PLUS: all(circle(7, 7), line([14, 0], [0, 0]), bar(7)),
  ES_CROWFOOT_ONE: all(bar(7), bar(14)),
  ES_CROWFOOT_MANY: all(crowfoot, bar(14)),
  ES_CROWFOOT_ZERO_ONE: all(circle(22, 7), bar(7)),
  ES_CROWFOOT_ZERO_MANY: all(crowfoot, circle(22, 7)),
  ES_CROSS: cross,
  ES_DOT: dotted(all()),
  ES_DOT_STICK_ARROW: dotted(open(...arrow)),
  ES_DOT_DIAMOND: dotted(hollow(diamond)),
  ES_DOT_FILLED_DIAMOND: dotted(solid(diamond)),
  ES_DOT_ARROW_DIAMOND: dotted(all(hollow(diamond), open(...arrowBehindDiamond))),
  ES_DOT_ARROW_FILLED_DIAMOND: dotted(all(solid(diamond), open(...arrowBehindDiamond))),
  ES_DOT_CROSS: dotted(cross),
  ES_BLANK_ARROW: hollow(arrow),
  ES_SMALL_CIRCLE: circle(3, 3),
  ES_SLASH: line([7, 7], [14, -7]),
}
const byValue = Object.values(shapes)

const names = Object.keys(shapes)

/** How far each mark is drawn along its line, and how far to its sides. */
const extents = byValue.map(shape => {
  const extent = new Point(0, 0)
  const touch = (x: number, y: number) =>
    extent.setPoint(Math.max(extent.x, x), Math.max(extent.y, Math.abs(y)))
  const join = (points: Point[]) => {
    for (const { x, y } of points) touch(x, y)
  }
  const span = (x1: number, y1: number, x2: number, y2: number) => {
    touch(x1, y1)
    touch(x2, y2)
  }
  const canvas: Partial<Canvas> = { polyline: join, polygon: join, fillPolygon: join }
  Object.assign(canvas, { line: span, ellipse: span, fillEllipse: span })
  shape({ canvas: canvas as Canvas, color: '', at: ([back, aside]) => new Point(back, aside) })
  return extent
})

/** About how far the mark of a style reaches along its line. */
export function lengthOfMark(style: number): number {
  if (!style) return 0
  return names[style]?.includes('CROWFOOT') ? 29 : 22
}

/** So much of a line is seen behind its mark at least. */
const SEEN_BEHIND = 3

/** How long the last part of a line has to be, so that one sees its mark and where the line goes on. */
export function roomForMark(style: number): number {
  const length = extents[style]?.x
  return length ? Math.ceil(length) + SEEN_BEHIND : 0
}

/** How far a mark reaches to either side of its line. */
export const halfOfMark = (style: number): number => extents[style]?.y ?? 0

/** Draws one end of a line, which comes from `next`; without a direction there is nothing to draw. */
export function drawLineEnd(canvas: Canvas, style: number, end: Point, next: Point, color: string): void {
  const length = distance(end, next)
  if (!style || !length) return
  const x = (next.x - end.x) / length
  const y = (next.y - end.y) / length
  canvas.color = color
  canvas.fillColor = Color.WHITE
  byValue[style]?.({
    canvas,
    color,
    at: ([back, aside]) => new Point(end.x + back * x + aside * y, end.y + back * y - aside * x),
  })
}

/** Where a line ends that comes from the next corner: before a text that stands in its way, else at its end. */
export function endBefore(text: Rect, end: Point, next: Point): Point {
  if (ptInRect2(next, text) || !lineInRect(next, end, text)) return end
  // How much of the way lies before the text's sides.
  const way = (from: number, to: number, ...sides: number[]) =>
    from === to ? 0 : Math.min(...sides.map(side => (side - from) / (to - from)))
  const part = Math.max(0, way(next.x, end.x, text.x1, text.x2), way(next.y, end.y, text.y1, text.y2))
  return new Point(next.x + part * (end.x - next.x), next.y + part * (end.y - next.y))
}

/** Whether a point lies on a node, or on the name below it, that a line only leads up to from its next corner. */
export function isAtEnd(p: Point, node: View, next: Point): boolean {
  const box = node.getBoundingBox()
  if (ptInRect2(next, box)) return false // the line runs within the node
  const [outline, caption] = [node.getOutline(), node.getCaption()]
  return (outline ? ptInPolygon(p, outline) : ptInRect2(p, box)) || (!!caption && ptInRect2(p, caption))
}

/** A line may end a little within a shape, as its points are whole numbers. */
const WITHIN = 3

/** Leads the end of a line on to the shape in a node's box; a line that would miss the shape ends at the box. */
export function endAtShape(corners: Point[], end: Point, next: Point): Point {
  const length = Math.hypot(end.x - next.x, end.y - next.y)
  if (length === 0) return end
  const [dx, dy] = [(end.x - next.x) / length, (end.y - next.y) / length]
  let nearest = Number.POSITIVE_INFINITY
  for (const [i, to] of corners.entries()) {
    const from = corners.at(i - 1)!
    const [sideX, sideY] = [to.x - from.x, to.y - from.y]
    const [x, y] = [from.x - end.x, from.y - end.y]
    const lean = dx * sideY - dy * sideX
    const along = (x * sideY - y * sideX) / lean
    const part = (x * dy - y * dx) / lean
    if (part >= 0 && part <= 1 && along >= -WITHIN) nearest = Math.min(nearest, along)
  }
  return Number.isFinite(nearest) ? new Point(end.x + nearest * dx, end.y + nearest * dy) : end
}
