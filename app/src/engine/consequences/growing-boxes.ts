// Boxes grow with their texts. None of those that commands have added disappears beneath another one then.
import type { Diagram } from '../../core/diagram.js'
import type { Difference } from '../../core/element.js'
import type { Canvas } from '../../core/graphics/canvas.js'
import { rectInRect } from '../../core/graphics/coord.js'
import { Rect } from '../../core/graphics/rect.js'
import { NodeView } from '../../core/views/node-view.js'
import { ParasiticView } from '../../core/views/parasitic-views.js'
import { outermost, type View } from '../../core/views/view.js'
import { addInnerEdges, move, sitsOnBorder, withContents } from '../affected-views.js'
import { groundIn, isLane, laneAround } from '../grounds.js'
import { getPlaced } from './additions.js'
import { renamedBy, type Watch } from './measurement.js'

/** What stays free beside a box that grows, and below and above it, where one wants to see lines. */
const GAP_BESIDE = 4
const GAP_BELOW = 30

/** The same beside it, where a line leads across that has marks at its ends. */
const GAP_FOR_LINES = 50

/** What boxes with an axis keep free between them. */
const GAP_BETWEEN_AXES = 20

/** How far a side of a box has moved outwards. */
type Step = [dx: number, dy: number]

const isBox = (view: View): view is NodeView =>
  view instanceof NodeView && !(view instanceof ParasiticView) && outermost(view) === view

const boxesAmong = (differences: Difference[]): NodeView[] =>
  [...new Set(differences.map(({ elem }) => elem as View))].filter(isBox)

/** A shape gets room for a new name that its outline would run through. Answers whether there was any. */
export function growForNames(differences: Difference[]): boolean {
  const small = [...renamedBy(differences)].filter((view): view is NodeView => {
    if (!(view instanceof NodeView)) return false
    const { width, height } = view
    const [wide, high] = view.getRoomForName() ?? [0, 0]
    Object.assign(view, { width: Math.max(width, wide), height: Math.max(height, high) })
    return view.width > width || view.height > height
  })
  return small.length > 0
}

/** Long Chinese words that have stayed whole break when their box is told to fit its text. Answers whether there were any. */
export function breakWords(differences: Difference[]): boolean {
  const told = differences.filter(({ f }) => f === 'wordWrap' || f === 'autoResize')
  const wide = boxesAmong(told).filter(box => box.autoResize && box.keepsWords)
  for (const box of wide) box.width = 0
  return wide.length > 0
}

/**
 * What was added at the left of a view or above it grows away from that, and what has an axis to both sides of it. Answers
 * whether there was any.
 */
export function growAway(watch: Watch, differences: Difference[], created: ReadonlySet<View>): boolean {
  const known = boxesAmong(differences).filter(box => !created.has(box))
  const growing = known.filter(box => {
    const { isLeft, isAbove } = getPlaced(box) ?? {}
    const before = watch.boxBefore(box)
    const [wider, higher] = [box.width - before.getWidth(), box.height - before.getHeight()]
    const { left, top } = box
    if (isLeft && wider > 0) box.left = Math.max(0, before.x1 - wider)
    else if (wider > 0 && box.width === box.minWidth) keepAxis(box, watch)
    if (isAbove && higher > 0) box.top = Math.max(0, before.y1 - higher)
    if (getPlaced(box) && (wider > 0 || higher > 0)) keepInLane(box, before)
    return box.left !== left || box.top !== top
  })
  return growing.length > 0
}

/** Unless it would cover what stays there. One with no room for its name begins in its lane. */
function keepInLane(box: NodeView, before: Rect): void {
  const lane = laneAround(box, before.getCenter())
  if (!lane) return
  const { x1, y1, x2, y2 } = groundIn(lane, box)
  const left = Math.max(x1, Math.min(box.left, x2 - box.width))
  const top = Math.max(y1, Math.min(box.top, y2 - box.height))
  const place = new Rect(left, top, left + box.width, top + box.height)
  const givesWay = (each: NodeView) => getPlaced(each) && (each.left >= before.x2 || each.top >= before.y2)
  const isCovered = (each: Rect) => rectInRect(each, place) && !rectInRect(each, before)
  const others = box.getDiagram()!.ownedViews.filter(isBox)
  const staying = others.filter(each => each !== box && !isLane(each) && !givesWay(each))
  if (!staying.some(each => isCovered(each.getBoundingBox()))) Object.assign(box, { left, top })
}

/** One that nothing ends on yet, or that a command has placed, rather goes aside than that its box covers another one. */
function keepAxis(box: NodeView, watch: Watch): void {
  const [axis, diagram] = [box.getAxis(), box.getDiagram()]
  if (!axis || !diagram) return
  const { x1 } = watch.boxBefore(box)
  const isLoose = getPlaced(box) || diagram.edgesAt(axis).length === 0
  const others = (isLoose ? diagram.ownedViews : []).filter(
    (each): each is NodeView => isBox(each) && each.getAxis() !== null && each.right <= x1,
  )
  const free = Math.min(x1, Math.max(0, ...others.map(each => each.right + GAP_BETWEEN_AXES)))
  box.left = Math.max(free, Math.ceil(watch.boxBefore(axis).x1 - (box.width + 1) / 2)) // where it is rounded to the same
}

/**
 * What sits on the border of a box stays at its place there when that gets another size, unless the edit has placed it, as a
 * layout does. Answers whether anything has moved.
 */
export function keepOnBorder(
  watch: Watch,
  differences: Difference[],
  isPlaced: (view: NodeView) => boolean,
): boolean {
  const moved = boxesAmong(differences).flatMap(box => {
    const [before, now] = [watch.boxBefore(box), box.getBoundingBox()]
    if (now.getWidth() === before.getWidth() && now.getHeight() === before.getHeight()) return []
    return (box.containedViews as NodeView[]).filter(sitsOnBorder).filter(each => {
      if (isPlaced(each)) return false
      const { x1, y1, x2, y2 } = watch.boxBefore(each)
      const left = besideSides([x1, x2], [before.x1, before.x2], [now.x1, now.x2])
      const top = besideSides([y1, y2], [before.y1, before.y2], [now.y1, now.y2])
      if (Math.abs(each.left - left) <= 1 && Math.abs(each.top - top) <= 1) return false
      watch.add(withContents([each]))
      each.move(null, left - each.left, top - each.top)
      return true
    })
  })
  return moved.length > 0
}

type Span = [from: number, to: number]

/** Where something begins after both sides of its box have moved: it follows the one that it sits on, or keeps between. */
function besideSides([from, to]: Span, before: Span, now: Span): number {
  const [first, last] = [now[0] - before[0], now[1] - before[1]]
  if (to >= before[1]) return from + last
  if (from <= before[0]) return from + first
  const least = Math.max(Math.min(first, last), Math.min(Math.max(first, last), 0))
  return Math.max(now[0], Math.min(from + least, now[1] - (to - from)))
}

/**
 * What commands have put beside a box gives way when that grows over it: if it can, with all that lies further on, so
 * that rows and columns stay together. What the user has placed stays. Answers whether anything has moved.
 */
export function makeRoom(
  diagram: Diagram,
  canvas: Canvas,
  created: ReadonlySet<View>,
  watch: Watch,
  differences: Difference[],
  isHeld: (box: NodeView, holder: NodeView) => boolean,
): boolean {
  const growing = boxesAmong(differences).filter(box => !created.has(box))
  const steps = growing.flatMap(box => stepsOf(box, watch.boxBefore(box)).map(step => ({ box, step })))
  if (steps.length === 0 || !diagram.ownedViews.some(getPlaced)) return false
  const boxes = diagram.ownedViews.filter(isBox)
  const gaveWay = steps.filter(({ box, step }) => {
    const beside = boxes.filter(each => each.containerView === box.containerView && !isHeld(each, box))
    const moving = findMoving(box, step, beside, watch)
    if (moving.length === 0) return false
    const all = withContents(moving)
    addInnerEdges(diagram, all)
    watch.add(all)
    move(canvas, all, ...step)
    return true
  })
  return gaveWay.length > 0
}

function stepsOf(box: NodeView, before: Rect): Step[] {
  const { x1, y1, x2, y2 } = box.getBoundingBox()
  const isWider = x2 - x1 > before.getWidth()
  const isHigher = y2 - y1 > before.getHeight()
  const steps: Step[] = []
  if (isWider && x1 < before.x1) steps.push([x1 - before.x1, 0])
  if (isWider && x2 > before.x2) steps.push([x2 - before.x2, 0])
  if (isHigher && y1 < before.y1) steps.push([0, y1 - before.y1])
  if (isHigher && y2 > before.y2) steps.push([0, y2 - before.y2])
  return steps
}

function findMoving(box: NodeView, [dx, dy]: Step, beside: NodeView[], watch: Watch): NodeView[] {
  const before = watch.boxBefore(box)
  const isFurther = ({ left, top, right, bottom }: NodeView) =>
    dx ? (dx > 0 ? left >= before.x2 : right <= before.x1) : dy > 0 ? top >= before.y2 : bottom <= before.y1
  const further = beside.filter(
    each => each !== box && getPlaced(each) && canMove(each, dx !== 0) && isFurther(each),
  )
  const now = box.getBoundingBox()
  const isNearer = (each: NodeView) =>
    distance(now, each.getBoundingBox()) < distance(before, watch.boxBefore(each))
  const { x1, y1, x2, y2 } = now
  const [besideIt, belowIt] = dx ? [GAP_BESIDE, 0] : [0, GAP_BELOW]
  const area = new Rect(x1 - besideIt, y1 - belowIt, x2 + besideIt, y2 + belowIt)
  const lines = dx ? (box.getDiagram()?.edgesAt(box) ?? []) : []
  const joined = new Set(lines.flatMap(({ tail, head }) => [tail, head]))
  const areaForLines = new Rect(x1 - GAP_FOR_LINES, y1, x2 + GAP_FOR_LINES, y2)
  const isMet = (each: NodeView) =>
    rectInRect(each.getBoundingBox(), joined.has(each) ? areaForLines : area) && isNearer(each)
  const near = new Set(further.filter(isMet))
  if (near.size === 0) return []
  const shifted = ({ left, top, right, bottom }: NodeView) =>
    new Rect(left + dx, top + dy, right + dx, bottom + dy)
  for (const each of near)
    for (const next of further) if (rectInRect(shifted(each), next.getBoundingBox())) near.add(next)
  const areFree = (moving: NodeView[]) => {
    const staying = beside.filter(each => each !== box && !moving.includes(each))
    return moving.every(each => {
      const [from, to] = [each.getBoundingBox(), shifted(each)]
      const hits = (other: Rect) => rectInRect(to, other) && !rectInRect(from, other)
      return to.x1 >= 0 && to.y1 >= 0 && !staying.some(other => hits(other.getBoundingBox()))
    })
  }
  return [further, [...near]].find(areFree) ?? []
}

/** How far two boxes lie apart; below zero when one lies on the other. */
const distance = (a: Rect, b: Rect): number => Math.max(a.x1 - b.x2, b.x1 - a.x2, a.y1 - b.y2, b.y1 - a.y2)

const canMove = ({ movable }: NodeView, isSideways: boolean): boolean =>
  movable === NodeView.MM_FREE || movable === (isSideways ? NodeView.MM_HORZ : NodeView.MM_VERT)
