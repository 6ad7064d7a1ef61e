import { grown, isInside, rectInRect, wayInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { formerWaysOf } from './former-ways.js'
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

/** So many lines may go back to former ways at once, which takes less than finding new ones. */
const MOST_RETURNING = 4 * MOST_LED

/** When both ends are back where they were, so is the line, unless so much more speaks against that. */
const CAME_BACK = -400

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

/** The lines led by the program that had other ways between the same places, near what an edit has changed. */
export function findReturning({ moved, gone, past }: Upheaval, finder: WayFinder): EdgeView[] {
  const places = [...moved].map(view => view.getBoundingBox())
  const grounds = [...places, ...leftBy(moved, past, 0), ...gone].map(each => grown(each, BESIDE))
  if (grounds.length === 0) return []
  const isNear = (way: Point[]) => grounds.some(each => wayInRect(way, each))
  const found = ledLines(finder).filter(edge => {
    const former = formerWaysOf(edge)
    return former.length > 0 && [edge.points.points, ...former].some(isNear)
  })
  return found.length > MOST_RETURNING ? [] : found
}

/**
 * Lets lines go back to ways that they had before, where these are better now, or their ends have gone back, too. Answers
 * those that do.
 */
export function comeBack(edges: EdgeView[], { moved }: Upheaval, finder: WayFinder): EdgeView[] {
  const before = edges.map(edge => edge.points.__write())
  const hasChanged = (edge: EdgeView, i: number) => edge.points.__write() !== before[i]
  for (let round = 0; round < 2; round++) {
    for (const edge of edges) {
      const handicap = moved.has(edge.tail!) || moved.has(edge.head!) ? CAME_BACK : 0
      const former = formerWaysOf(edge).filter(points => isFreeOn(points, edge, finder))
      const ways = former.map(points => ({ points, handicap }))
      finder.takeBest(edge, [{ points: edge.points.points, handicap: 0 }, ...ways])
    }
    if (!edges.some(hasChanged)) break // one that goes back makes room for others
  }
  return edges.filter(hasChanged)
}

/** The lines led by the program that are less clear since an edit, or needn't avoid any more what has left. */
export function findDisturbed({ moved, taken, gone, past }: Upheaval, finder: WayFinder): EdgeView[] {
  const free = [...gone, ...leftBy(moved, past, BESIDE)].map(each => grown(each, BESIDE))
  const boxesOf = (views: View[]) =>
    views.filter(view => view instanceof NodeView).map(view => view.getBoundingBox())
  const [boxes, nudged] = [boxesOf(taken), boxesOf([...moved])]
  const lines = taken.filter((view): view is EdgeView => view instanceof EdgeView)
  const courses = lines.filter(({ tail, head }) => tail !== head).map(line => line.getCourse()) // loops make way themselves
  const isAt = (areas: Rect[], ground: Rect) => areas.some(area => rectInRect(area, ground))
  const isBentForIt = (edge: EdgeView) => edge.points.count() > 2 && isPlainWayFree(edge, free, finder)
  const found = ledLines(finder).filter(edge => {
    if (isAt(free, edge.getBoundingBox()) && finder.hasFlaw(edge)) return true
    if (isBentForIt(edge)) return true
    if ((moved.has(edge.tail!) || moved.has(edge.head!)) && finder.hasFlaw(edge)) return true // its name may be longer
    const ground = grown(edge.getBoundingBox(), BESIDE)
    const isDisturbed =
      moved.has(edge) ||
      isAt(boxes, ground) ||
      (isAt(nudged, ground) && formerWaysOf(edge).length > 0) || // it has made way here
      courses.some(each => wayInRect(each, ground))
    return isDisturbed && (finder.hasBecomeUnclear(edge, past) || finder.hasNewFlaw(edge, past))
  })
  return found.length > MOST_LED ? [] : found
}

const ledLines = ({ diagram: { ownedViews } }: WayFinder): EdgeView[] =>
  ownedViews.length > MANY_VIEWS
    ? []
    : ownedViews.filter(
        (view): view is EdgeView => view instanceof EdgeView && view.tail !== view.head && isLed(view),
      )

/** Where views were before they moved away. What has grown is still there. */
function leftBy(moved: Iterable<View>, past: Past, margin: number): Rect[] {
  return [...moved].flatMap(view => {
    const before =
      view instanceof EdgeView ? new Track(past.courseOf(view)).box : past.boxOf(view as NodeView)
    return isInside(before, grown(view.getBoundingBox(), margin)) ? [] : [before]
  })
}

/** Whether the way that a line would have by itself leads through one of the areas, and through nothing else. */
function isPlainWayFree(edge: EdgeView, areas: Rect[], finder: WayFinder): boolean {
  if (areas.length === 0) return false
  const { points } = edge.points
  straighten(edge)
  const plain = edge.points.points
  edge.points.points = points
  return areas.some(area => wayInRect(plain, area)) && isFreeOn(plain, edge, finder)
}

function isFreeOn(way: Point[], edge: EdgeView, finder: WayFinder): boolean {
  const { points } = edge.points
  edge.points.points = way
  const isFree = finder.isFree(edge)
  edge.points.points = points
  return isFree
}

/** Gives lines that the program leads other ways where these are better. */
export function leadAgain(edges: EdgeView[], finder: WayFinder): void {
  for (const edge of edges) leadFrom([], edge, finder)
  finder.clear(edges)
  for (const edge of edges) rememberWay(edge)
}

/** Finds a way anew from the own bends of a line. The one that it has stays unless the new one is clearly better. */
function leadFrom(own: Point[], edge: EdgeView, finder: WayFinder): void {
  const { points } = edge.points
  straighten(edge, own)
  if (finder.isUnclear(edge)) finder.leadClearly(edge)
  if (own.length === 0) finder.aim(edge)
  const found = { points: edge.points.points, handicap: edge.isRectilinear() ? WAY_KEPT : 0 }
  finder.takeBest(edge, [found, { points, handicap: 0 }])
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
