import { findOrthoJunction, grown, junction, orthoJunction, ptInRect2 } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import type { Points } from '../graphics/points.js'
import { Rect } from '../graphics/rect.js'

/** How far a self edge rises above its node, and how far it reaches beyond the right side. */
const SELF_EDGE_VERTI_INTERVAL = 20
const SELF_EDGE_HORIZ_INTERVAL = 30

/** So near to a corner a line counts as leaving from it, and is moved so far into the side. */
const CORNER_WIDTH = 2
const CORNER_INSET = 8
/** How much farther from the corner a line arrives for each pixel that its last part is longer. */
const CORNER_SPREAD = 1 / 32

/** What a line meets at an end: the box of a node, or of the middle part of another line. */
export interface Meeting {
  box: Rect
  isLine: boolean
}

/** What a line meets that ends at a line with these points. */
export function meetingInMiddle(points: Point[]): Meeting | null {
  if (points.length < 2) return null
  const middle = Math.floor((points.length - 1) / 2)
  const { x: x1, y: y1 } = points[middle]
  const { x: x2, y: y2 } = points[middle + 1]
  return { box: new Rect(x1, y1, x2, y2), isLine: true }
}

/** Drops the points that lie inside the box of a node at an end, and those between them and that end. */
export function leaveBoxes(points: Point[], tail: Meeting | null, head: Meeting | null): void {
  const inside = (box: Rect) => (p: Point, i: number) => i > 0 && i < points.length - 1 && ptInRect2(p, box)
  if (tail && !tail.isLine) points.splice(1, Math.max(points.findLastIndex(inside(tail.box)), 0))
  const first = head && !head.isLine ? points.findIndex(inside(head.box)) : -1
  if (first > 0) points.splice(first, points.length - 1 - first)
}

/** Puts each end where `meet` finds the border of its node, seen from the next point; on a line, in its middle. */
export function attachEnds(
  points: Point[],
  tail: Meeting | null,
  head: Meeting | null,
  meet: (box: Rect, p: Point) => Point,
): void {
  leaveBoxes(points, tail, head)
  const last = points.length - 1
  if (tail) points[0] = tail.box.getCenter()
  if (head) points[last] = head.box.getCenter()
  if (tail && !tail.isLine) points[0] = meet(grown(tail.box, 1), points[1])
  if (head && !head.isLine) points[last] = meet(grown(head.box, 1), points[last - 1])
}

/** Where a line from p meets the border at a right angle, or else on its way to the center. */
export const straightJunction = (box: Rect, p: Point): Point => findOrthoJunction(box, p) ?? junction(box, p)

/** Lets a rectilinear line meet both borders at right angles. */
export function attachAtRightAngles(line: Points, tail: Meeting | null, head: Meeting | null): void {
  const [tailBox, headBox] = boxesToMeet(tail, head)
  const { points } = line
  const last = () => points.length - 1

  if (tailBox && headBox && points.length === 2) {
    const tailEnd = findOrthoJunction(tailBox, points[1])
    if (tailEnd) points[0] = tailEnd
    else points.unshift(orthoJunction(tailBox, points[0]))
    const headEnd = findOrthoJunction(headBox, points[last() - 1])
    if (headEnd) points[last()] = headEnd
    else points.push(orthoJunction(headBox, points[last()]))
  }
  if (tailBox) {
    pullInto(tailBox, points[1], points[2])
    points[0] = findOrthoJunction(tailBox, points[1]) ?? points[0]
  }
  if (headBox) {
    pullInto(headBox, points[last() - 1], points[last() - 2])
    points[last()] = findOrthoJunction(headBox, points[last() - 1]) ?? points[last()]
  }
  line.reduceOrthoLine()
  leaveBoxes(points, tail, head)
  if (tailBox) points[0] = findOrthoJunction(tailBox, points[1]) ?? points[0]
  if (headBox) points[last()] = findOrthoJunction(headBox, points[last() - 1]) ?? points[last()]
}

/** Moves both ends of a rectilinear line away from the corners of what it meets. */
export function leaveCorners(line: Points, tail: Meeting | null, head: Meeting | null): void {
  line.quantize()
  // What is done at one end may move the other, so each has its turn twice.
  for (let turn = 0, ends = boxesToMeet(tail, head); turn < 4; turn++, ends.reverse()) {
    line.reduceOrthoLine()
    if (ends[0]) leaveWithinSide(line.points, ends[0], ends[1])
    line.points.reverse()
  }
}

/**
 * From the middle of a box over its top and right side back to the middle; mirrored, over another corner. A wider loop
 * runs that much farther out, and a closer one leaves the sides so much nearer to the corner.
 */
export function loop(box: Rect, wider = 0, mirrored = { x: 1, y: 1 }, closer = 0): Point[] {
  const [width, height] = [box.getWidth() / 2, box.getHeight() / 2]
  const [up, right] = [height + SELF_EDGE_VERTI_INTERVAL + wider, width + SELF_EDGE_HORIZ_INTERVAL + wider]
  const { x, y } = box.getCenter()
  const at = (dx: number, dy: number) =>
    new Point(Math.floor(x + mirrored.x * dx), Math.floor(y + mirrored.y * dy))
  const [back, down] = [width, height].map(half => Math.min(wider, half / 2) - Math.min(closer, half / 2))
  return [at(-back, 0), at(-back, -up), at(right, -up), at(right, down), at(0, down)]
}

/** What a rectilinear line is led to: the boxes of nodes, and the place in the middle of a line. */
function boxesToMeet(tail: Meeting | null, head: Meeting | null): [tail: Rect | null, head: Rect | null] {
  const [tailBox, headBox] = [tail, head].map(end => {
    if (!end?.isLine) return end?.box ?? null
    const { x, y } = end.box.getCenter()
    return new Rect(x, y, x, y)
  })
  return head?.isLine ? [tailBox && grown(tailBox, 1), headBox && grown(headBox, 1)] : [tailBox, headBox]
}

/** Moves the point next to an end level with the end's box, along the line's next part. */
function pullInto(box: Rect, p: Point, next: Point | undefined): void {
  if (!next || findOrthoJunction(box, p)) return
  const center = box.getCenter()
  if (p.y === next.y) p.x = center.x
  else p.y = center.y
}

/**
 * Lets a rectilinear line leave from within a side of the box where it begins: not from a corner, where it would run along
 * the border. `other` is the box at the line's other end.
 */
function leaveWithinSide(points: Point[], box: Rect, other: Rect | null): void {
  const [end, next] = points
  const after = points.at(2)
  const along = end.x === next.x ? 'y' : 'x'
  const across = along === 'x' ? 'y' : 'x'
  if (after && next[across] !== after[across] && isNear(next[along], box, along)) {
    points.splice(1, 1) // it only led around the corner
    end[along] = next[along]
    end[across] = after[across] < end[across] ? startOf(box, across) : endOf(box, across)
    leaveWithinSide(points, box, other)
    return
  }
  const level = end[across]
  const facing = after ? null : other
  if (isWithin(level, box, across) && (!facing || isWithin(level, facing, across))) return
  // Lines from one direction would all arrive at the same place: those with a longer way keep farther from the corner.
  const spread = after ? Math.round(CORNER_SPREAD * Math.abs(next[along] - end[along])) : 0
  const here = inside(level, box, across, spread)
  const both = facing ? inside(here, facing, across) : here
  if (!facing || isWithin(both, box, across)) {
    end[across] = next[across] = both
    return
  }
  // No straight line reaches both sides, so it takes a step halfway.
  const middle = { [along]: Math.round((end[along] + next[along]) / 2) }
  end[across] = here
  next[across] = inside(level, facing, across)
  points.splice(1, 0, Object.assign(end.copy(), middle), Object.assign(next.copy(), middle))
}

type Axis = 'x' | 'y'

/** Where the sides of a box that run along an axis begin and end. */
const startOf = (box: Rect, axis: Axis) => (axis === 'x' ? box.x1 : box.y1)
const endOf = (box: Rect, axis: Axis) => (axis === 'x' ? box.x2 : box.y2)

/** Whether a line at that place passes a side, or so close to its end that the way around the corner is a mere hook. */
const isNear = (at: number, box: Rect, axis: Axis) =>
  startOf(box, axis) - CORNER_INSET <= at && at <= endOf(box, axis) + CORNER_INSET

/** Whether a line at that place reaches a side, and not at its corner. */
function isWithin(at: number, box: Rect, axis: Axis): boolean {
  const width = Math.min(CORNER_WIDTH, (endOf(box, axis) - startOf(box, axis)) / 2)
  return startOf(box, axis) + width <= at && at <= endOf(box, axis) - width
}

/** The nearest place that keeps well away from the corners. */
function inside(at: number, box: Rect, axis: Axis, spread = 0): number {
  const inset = Math.min(CORNER_INSET + spread, Math.floor((endOf(box, axis) - startOf(box, axis)) / 2))
  return Math.min(Math.max(at, startOf(box, axis) + inset), endOf(box, axis) - inset)
}
