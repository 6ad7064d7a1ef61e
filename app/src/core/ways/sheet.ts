// Nobody can scroll left of zero or above it, so nothing is led there.
import { grown } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'

/** So near to the edge a line can still be seen well. */
export const EDGE = 2

/** How much room a line needs between the edge and a box. */
const EDGE_ROOM = 6

export const isOnSheet = ({ x, y }: Point): boolean => x >= EDGE && y >= EDGE

/** An area with a margin around it, which is smaller where a line has to pass between it and the edge. */
export function grownOnSheet(area: Rect, by: number): Rect {
  const wide = grown(area, by)
  if (wide.x1 <= EDGE && area.x1 >= EDGE + EDGE_ROOM) wide.x1 = EDGE + 1
  if (wide.y1 <= EDGE && area.y1 >= EDGE + EDGE_ROOM) wide.y1 = EDGE + 1
  return wide
}
