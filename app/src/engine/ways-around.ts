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
 * meanwhile. Answers whether there was anything to do.
 */
export function leadAroundBoxes(
  courses: ReadonlyMap<EdgeView, Point[]>,
  past: Past,
  finder: WayFinder,
): boolean {
  if (finder.diagram.ownedViews.length > MANY_VIEWS) return false
  const [free, onLines] = [false, true].map(is => [...courses].filter(([edge]) => isOnLine(edge) === is))
  const stretched = free.filter(([edge, before]) => isStretched(edge, before))
  if (stretched.length > MOST) return false
  const lead = ([edge, before]: [EdgeView, Point[]]) => leadAround(edge, before, past, finder)
  const led = stretched.filter(lead)
  for (const [edge] of onLines) edge.recalcPoints(null) // these follow the others
  const ledToo = onLines.filter(([edge, before]) => isStretched(edge, before)).filter(lead)
  return led.length + ledToo.length > 0
}

function leadAround(edge: EdgeView, before: Point[], past: Past, finder: WayFinder): boolean {
  const way = edge.points.__write()
  const present = bendsIn(edge.points.points)
  const last = detours.get(edge._id)
  const wasLed = last?.bends === bendsIn(before)
  if (!wasLed && last?.bends === present) return false // by this very edit
  if (wasLed) {
    const { points } = edge.points
    edge.points.points = [points[0], ...copies(last!.own), points.at(-1)!]
    edge.recalcPoints(null)
  }
  if (wasLed ? finder.isUnclear(edge) : finder.hasBecomeUnclear(edge, past)) {
    const own = copies(edge.points.points.slice(1, -1))
    const without = bendsIn(edge.points.points)
    finder.leadClearly(edge)
    const bends = bendsIn(edge.points.points)
    // A way without bends can't be told from the one that the line had before.
    if (bends === without || !bends) detours.delete(edge._id)
    else detours.set(edge._id, { bends, own })
  }
  return edge.points.__write() !== way
}

/** Whether it ends in the middle of another line, and so follows that. */
const isOnLine = ({ tail, head }: EdgeView): boolean => tail instanceof EdgeView || head instanceof EdgeView

const copies = (points: Point[]): Point[] => points.map(({ x, y }) => new Point(x, y))

const bendsIn = (points: Point[]): string =>
  points
    .slice(1, -1)
    .map(({ x, y }) => `${x}:${y}`)
    .join(';')

/** Whether its ends haven't moved by the same way. Either may have slid along its box a little. */
function isStretched({ points: { points } }: EdgeView, before: Point[]): boolean {
  const [from, to, first, last] = [points[0], points.at(-1)!, before[0], before.at(-1)!]
  return Math.max(Math.abs(to.x - from.x - last.x + first.x), Math.abs(to.y - from.y - last.y + first.y)) > 2
}
