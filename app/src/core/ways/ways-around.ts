import { grown, isInside, rectInRect, wayInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { bendsBehind, isLed, rememberWay, straighten } from './led-lines.js'
import { MOST_LED } from './measures.js'
import type { Past } from './past.js'
import { Track } from './tracks.js'
import type { WayFinder } from './way-finder.js'

/** With more views on a diagram, lines keep their ways: finding others would take long. */
const MANY_VIEWS = 1000

/** Texts have fractions of pixels. */
const LEAST_SHIFT = 0.5

/** So near to what an edit has moved or added, lines may be disturbed by it. */
const BESIDE = 20

/** A new way at right angles, which may leave from other sides, has to be shorter by so much. */
const WAY_KEPT = 40

/**
 * Leads lines around what they run through, or apart from others beside them, where that is so only since one of their
 * ends has moved. A way that the program has made is found anew, from the bends that the line had without.
 */
export function leadAroundBoxes(edges: EdgeView[], past: Past, finder: WayFinder): void {
  if (finder.diagram.ownedViews.length > MANY_VIEWS) return
  const followers = edges.filter(isOnLine)
  leadStretched(
    edges.filter(edge => !isOnLine(edge)),
    past,
    finder,
  )
  for (const edge of followers) edge.recalcPoints(null)
  leadStretched(followers, past, finder)
}

function leadStretched(edges: EdgeView[], past: Past, finder: WayFinder): void {
  const stretched = edges.filter(edge => isStretched(edge, past))
  if (stretched.length > MOST_LED) return
  const led = new Map<EdgeView, Point[]>()
  for (const edge of stretched) {
    const before = past.courseOf(edge)
    const isStraight = before.length === 2 && edge.points.count() === 2
    const own = isStraight && !finder.hasNewFlaw(edge, past) ? undefined : bendsBehind(edge, before)
    const isNew = edge.points.count() > 2 && !haveSameBends(edge.points.points, before)
    if (isNew && bendsBehind(edge, edge.points.points) && !finder.isUnclear(edge)) continue // led by this very edit
    if (own) {
      leadFrom(own, edge, finder)
      continue
    }
    if (!finder.hasBecomeUnclear(edge, past)) continue
    led.set(
      edge,
      edge.points.points.slice(1, -1).map(each => each.copy()),
    )
    finder.leadClearly(edge)
  }
  finder.clear([...led.keys()])
  for (const [edge, own] of led) rememberWay(edge, own)
}

/** What an edit has done on a diagram, once everything has its place. */
export interface Upheaval {
  moved: ReadonlySet<View>
  /** What is new or larger, which lines make way for. Others may be on their way across these. */
  taken: View[]
  /** Where something was that has been removed. */
  gone: Rect[]
  past: Past
}

/** The lines led by the program that are less clear since an edit, or had to end in an odd way for what has left. */
export function findDisturbed({ moved, taken, gone, past }: Upheaval, finder: WayFinder): EdgeView[] {
  const views = finder.diagram.ownedViews
  if (views.length > MANY_VIEWS) return []
  const free = [...gone, ...[...moved].flatMap(view => leftBy(view, past))]
  const boxes = taken.filter(view => view instanceof NodeView).map(view => view.getBoundingBox())
  const courses = taken.filter(view => view instanceof EdgeView).map(view => view.getCourse())
  const isAt = (areas: Rect[], ground: Rect) => areas.some(area => rectInRect(area, ground))
  const found = views.filter((view): view is EdgeView => {
    if (!(view instanceof EdgeView) || view.tail === view.head || !isLed(view)) return false
    const ground = grown(view.getBoundingBox(), BESIDE)
    if (isAt(free, ground) && finder.hasFlaw(view)) return true
    const isDisturbed =
      moved.has(view) || isAt(boxes, ground) || courses.some(each => wayInRect(each, ground))
    return isDisturbed && (finder.hasBecomeUnclear(view, past) || finder.hasNewFlaw(view, past))
  })
  return found.length > MOST_LED ? [] : found
}

/** Where a view was before it moved away. One that has grown is still there. */
function leftBy(view: View, past: Past): Rect[] {
  const before = view instanceof EdgeView ? new Track(past.courseOf(view)).box : past.boxOf(view as NodeView)
  return isInside(before, grown(view.getBoundingBox(), BESIDE)) ? [] : [before]
}

/** Gives lines that the program leads other ways where these are better. */
export function leadAgain(edges: EdgeView[], finder: WayFinder): void {
  for (const edge of edges) leadFrom([], edge, finder)
  finder.clear(edges)
  for (const edge of edges) rememberWay(edge)
}

/** Finds a way anew from the own bends of a line. The one that it has stays unless the new one is clearly better. */
function leadFrom(own: Point[], edge: EdgeView, finder: WayFinder): void {
  const [{ points }, cost] = [edge.points, finder.costOf(edge)]
  straighten(edge, own)
  if (finder.isUnclear(edge)) finder.leadClearly(edge)
  if (own.length === 0) finder.aim(edge)
  if (finder.costOf(edge) + (edge.isRectilinear() ? WAY_KEPT : 0) > cost) finder.giveBack(edge, points)
  rememberWay(edge, own)
}

/** Whether it ends in the middle of another line, and so follows that. */
const isOnLine = ({ tail, head }: EdgeView): boolean => tail instanceof EdgeView || head instanceof EdgeView

const haveSameBends = (points: Point[], others: Point[]): boolean =>
  points.length === others.length &&
  points.slice(1, -1).every(({ x, y }, i) => x === others[i + 1].x && y === others[i + 1].y)

/** Whether what it joins hasn't moved by the same way, or has another size. */
function isStretched(edge: EdgeView, past: Past): boolean {
  const [{ points }, before] = [edge.points, past.courseOf(edge)]
  const shifts = [edge.tail, edge.head].map((end, i) => {
    const [from, to] =
      end instanceof NodeView
        ? [past.boxOf(end).getCenter(), end.getCenter()]
        : [before.at(-i)!, points.at(-i)!]
    return [to.x - from.x, to.y - from.y]
  })
  const [[x, y], [right, down]] = shifts
  return (
    Math.max(Math.abs(right - x), Math.abs(down - y)) > LEAST_SHIFT ||
    [edge.tail, edge.head].some(end => end instanceof NodeView && hasNewSize(end, past))
  )
}

function hasNewSize(node: NodeView, past: Past): boolean {
  const before = past.boxOf(node)
  return node.width !== before.getWidth() || node.height !== before.getHeight()
}
