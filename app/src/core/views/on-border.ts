// Places on the border of a container, as ports and pins have them.
import { grown } from '../graphics/coord.js'
import type { Rect } from '../graphics/rect.js'
import type { NodeView } from './node-view.js'

/** What a node is for lines from something on its border: they may begin there. */
export const withinBorder = (box: Rect): Rect => grown(box, -2)

/** One step away from the container, for a node that sits on its border or leans on it from outside. */
export function stepOutside(node: NodeView): [x: number, y: number] | null {
  if (!node.containerView) return null
  const { x, y } = node.getCenter()
  const { x1, y1, x2, y2 } = node.getBoundingBox()
  const border = node.containerView.getBoundingBox()
  const isAt = (side: number, ...places: number[]) => places.some(each => Math.abs(each - side) <= 1)
  if (isAt(border.x1, x, x2)) return [-1, 0]
  if (isAt(border.x2, x, x1)) return [1, 0]
  if (isAt(border.y1, y, y2)) return [0, -1]
  return isAt(border.y2, y, y1) ? [0, 1] : null
}

/** One step towards the middle of the container, for a node that leans on its border from inside. */
export function stepInside(node: NodeView): [x: number, y: number] | null {
  if (!node.containerView) return null
  const { x1, y1, x2, y2 } = node.getBoundingBox()
  const border = node.containerView.getBoundingBox()
  const leans = (a: number, b: number) => Math.abs(a - b) <= 1
  const isAtSide = leans(x1, border.x1) || leans(x2, border.x2)
  if (!isAtSide && !leans(y1, border.y1) && !leans(y2, border.y2)) return null
  const middle = border.getCenter()
  return [x1 < middle.x ? 1 : -1, isAtSide ? 0 : y1 < middle.y ? 1 : -1]
}
