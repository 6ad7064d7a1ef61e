// What lies in the frame of a diagram stays in it: the frame grows with what is added there, and with what gets larger.
import type { Diagram } from '../core/diagram.js'
import type { Difference } from '../core/element.js'
import { isInside } from '../core/graphics/coord.js'
import { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import { outermost } from './affected-views.js'
import type { Fields } from './consequences.js'

/** What stays free between a frame and what it has grown for. */
const MARGIN = 12

let origin: View | null = null

/** What a command adds meanwhile belongs to where this view lies, however far away it comes to stand. */
export function addingFrom(view: View, command: () => void): void {
  const before = origin
  origin = outermost(view)
  try {
    command()
  } finally {
    origin = before
  }
}

export const framesOf = ({ ownedViews }: Diagram): NodeView[] =>
  ownedViews.filter((view): view is NodeView => view.isAroundDiagram())

/**
 * Enlarges frames for what an edit has added or made larger in them, but not for what the user has put outside. Answers
 * whether there was anything to do.
 */
export function growFrames(
  diagram: Diagram,
  created: ReadonlySet<View>,
  differences: Difference[],
  given: Fields,
): boolean {
  const frames = framesOf(diagram)
  if (frames.length === 0) return false
  const before = new Map<View, Record<string, unknown>>()
  for (const { elem, f, o } of differences) {
    const view = elem as View
    const fields = before.get(view)
    if (fields) fields[f] = o
    else before.set(view, { [f]: o })
  }

  /** Where the user has put a view, or left it. */
  const intended = (view: NodeView): Rect => {
    const [left, top, width, height] = (['left', 'top', 'width', 'height'] as const).map(f =>
      Number(given.get(view._id)?.get(f)?.arg.n ?? before.get(view)?.[f] ?? view[f]),
    )
    return new Rect(left, top, left + width, top + height)
  }

  const liesIn = (frame: NodeView, view: View | null): boolean => {
    if (!view) return false
    const { tail, head, hostEdge } = view as any
    if (hostEdge) return liesIn(frame, outermost(hostEdge))
    if (!(view instanceof NodeView)) return [tail, head].every(end => end && liesIn(frame, outermost(end)))
    if (created.has(view) && origin) return liesIn(frame, origin)
    const box = created.has(view) ? new Rect(view.left, view.top, view.left, view.top) : intended(view)
    return isInside(box, intended(frame))
  }

  const changed = new Set([...created, ...before.keys()].map(outermost))
  const grown = frames.filter(frame => {
    const held = [...changed].filter(view => view !== frame && view.visible && liesIn(frame, view))
    return held.map(view => enclose(frame, view.getReach())).includes(true)
  })
  return grown.length > 0
}

function enclose(frame: NodeView, { x1, y1, x2, y2 }: Rect): boolean {
  const { left, top, right, bottom } = frame
  frame.reshape(
    x1 < left ? Math.max(0, x1 - MARGIN) : left, // nothing lies left of zero or above it
    y1 < top ? Math.max(0, y1 - MARGIN) : top,
    x2 > right ? x2 + MARGIN : right,
    y2 > bottom ? y2 + MARGIN : bottom,
  )
  return frame.left < left || frame.top < top || frame.right > right || frame.bottom > bottom
}
