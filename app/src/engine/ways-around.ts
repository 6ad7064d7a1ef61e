import { Point } from '../core/graphics/point.js'
import type { Past, WayFinder } from '../core/layout/layout.js'
import { EdgeView } from '../core/views/edge-view.js'

/** When more lines follow what has moved, nobody looks at a single one, and finding all the ways would take long. */
const MOST = 50

/** The same with more views on the diagram. */
const MANY_VIEWS = 1000

/** A way around boxes that a line was given when something moved, and the bends that it had without. */
interface Detour {
  bends: string
  own: Point[]
}

/** By their lines. */
const detours = new Map<string, Detour>()

/**
 * Leads lines around what they run through, or apart from others beside them, where that is so only since one of their
 * ends has moved. Once nothing is in the way any more, such a line runs as it did before, unless its way was changed
 * meanwhile.
 */
export function leadAroundBoxes(edges: EdgeView[], past: Past, finder: WayFinder): void {
  if (finder.diagram.ownedViews.length > MANY_VIEWS) return
  const followers = edges.filter(isOnLine)
  leadAround(
    edges.filter(edge => !isOnLine(edge)),
    past,
    finder,
  )
  for (const edge of followers) edge.recalcPoints(null)
  leadAround(followers, past, finder)
}

function leadAround(edges: EdgeView[], past: Past, finder: WayFinder): void {
  const stretched = edges.filter(edge => isStretched(edge, past.courseOf(edge)))
  if (stretched.length > MOST) return
  const own = new Map<EdgeView, Point[]>()
  for (const edge of stretched) {
    const last = detours.get(edge._id)
    const wasLed = last?.bends === bendsIn(past.courseOf(edge))
    if (!wasLed && last?.bends === bendsIn(edge.points.points)) continue // by this very edit
    if (wasLed) {
      const { points } = edge.points
      edge.points.points = [points[0], ...copies(last!.own), points.at(-1)!]
      edge.recalcPoints(null)
    }
    if (wasLed ? !finder.isUnclear(edge) : !finder.hasBecomeUnclear(edge, past)) continue
    own.set(edge, copies(edge.points.points.slice(1, -1)))
    finder.leadClearly(edge)
  }
  finder.clear([...own.keys()])
  for (const [edge, bends] of own) {
    const present = bendsIn(edge.points.points)
    // A way without bends can't be told from the one that the line had before.
    if (!present || present === textOf(bends)) detours.delete(edge._id)
    else detours.set(edge._id, { bends: present, own: bends })
  }
}

/** Whether it ends in the middle of another line, and so follows that. */
const isOnLine = ({ tail, head }: EdgeView): boolean => tail instanceof EdgeView || head instanceof EdgeView

const copies = (points: Point[]): Point[] => points.map(({ x, y }) => new Point(x, y))

const bendsIn = (points: Point[]): string => textOf(points.slice(1, -1))

const textOf = (points: Point[]): string => points.map(({ x, y }) => `${x}:${y}`).join(';')

/** Whether its ends haven't moved by the same way. Either may have slid along its box a little. */
function isStretched({ points: { points } }: EdgeView, before: Point[]): boolean {
  const [from, to, first, last] = [points[0], points.at(-1)!, before[0], before.at(-1)!]
  return Math.max(Math.abs(to.x - from.x - last.x + first.x), Math.abs(to.y - from.y - last.y + first.y)) > 2
}
