import { grown, rectInRect } from '../graphics/coord.js'
import type { Rect } from '../graphics/rect.js'
import { isOwn } from '../own-classes.js'
import { EdgeView } from './edge-view.js'
import type { NodeView } from './node-view.js'
import { everywhere, reachOf } from './reaches.js'
import type { View } from './view.js'

/** So far beside it a view may still be taken, above all the short arrows of messages. */
const MARGIN = 20

/** How far a view reaches, and where it was then: a place of its own, for a line also its ends and their places. */
interface Spot {
  reach: Rect
  line: EdgeView | null
  ends: (View | null)[]
  places: number[]
}

/** Tells which views of a diagram may lie at a place: a press needn't ask the parts of thousands that are far away. */
export class Nearby {
  readonly #spots = new WeakMap<View, Spot>()

  /** The view is about to be arranged. */
  forget(view: View): void {
    this.#spots.delete(view)
  }

  /** Those of the views that may reach into the area, or so near to it that a press there takes them. */
  of(views: View[], place: Rect): View[] {
    const area = grown(place, MARGIN)
    return views.filter(view => {
      let spot = this.#spots.get(view)
      if (!spot || hasMoved(view, spot)) this.#spots.set(view, (spot = spotOf(view)))
      return rectInRect(spot.reach, area)
    })
  }
}

/** A line is drawn on to the figure of an actor or use case, far within their boxes. */
function spotOf(view: View): Spot {
  const reach = isOwn(view) ? reachOf(view) : everywhere()
  if (!(view instanceof EdgeView)) return { reach, line: null, ends: [], places: placeOf(view) }
  const ends = [view.getEnd(true), view.getEnd(false)]
  for (const end of ends) if (end) reach.union(end.getBoundingBox())
  const places = [...ends.flatMap(placeOf), ...view.points.points.flatMap(({ x, y }) => [x, y])]
  return { reach, line: view, ends, places }
}

function placeOf(view: View | null): number[] {
  const { left, top, width, height } = (view ?? {}) as NodeView
  return [left, top, width, height]
}

/** Plain comparisons: every press does thousands of them. */
function hasMoved(view: View, { line, ends, places }: Spot): boolean {
  if (!line) return !isAt(view, places, 0)
  for (let i = 0; i < 2; i++) {
    const end = line.getEnd(i === 0)
    if (end !== ends[i] || (end && !isAt(end, places, 4 * i))) return true
  }
  const { points } = line.points
  if (places.length !== 8 + 2 * points.length) return true
  for (let i = 0, at = 8; i < points.length; i++) {
    const { x, y } = points[i]
    if (x !== places[at++] || y !== places[at++]) return true
  }
  return false
}

function isAt(view: View, places: number[], at: number): boolean {
  const { left, top, width, height } = view as NodeView
  return (
    left === places[at] && top === places[at + 1] && width === places[at + 2] && height === places[at + 3]
  )
}
