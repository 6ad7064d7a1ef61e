import type { Canvas } from '../../core/graphics/canvas.js'
import {
  CT_LB,
  CT_LM,
  CT_LT,
  CT_MB,
  CT_MT,
  CT_RB,
  CT_RM,
  CT_RT,
  DEFAULT_HALF_HIGHLIGHTER_SIZE as HALF,
} from '../../core/graphics/graphic-utils.js'
import { NodeView } from '../../core/views/node-view.js'
import {
  CURSOR_EW_RESIZE,
  CURSOR_NESW_RESIZE,
  CURSOR_NS_RESIZE,
  CURSOR_NWSE_RESIZE,
  canvasRect,
} from '../mouse-handlers/gestures.js'

/** A place beside a node's box where its sides can be grabbed. */
export interface Handle {
  type: number
  /** The side that follows the pointer: −1 left or top, 1 right or bottom, 0 none. */
  x: -1 | 0 | 1
  y: -1 | 0 | 1
  cursor: string
}

const corners: Handle[] = [
  { type: CT_LT, x: -1, y: -1, cursor: CURSOR_NWSE_RESIZE },
  { type: CT_RT, x: 1, y: -1, cursor: CURSOR_NESW_RESIZE },
  { type: CT_LB, x: -1, y: 1, cursor: CURSOR_NESW_RESIZE },
  { type: CT_RB, x: 1, y: 1, cursor: CURSOR_NWSE_RESIZE },
]
const leftAndRight: Handle[] = [
  { type: CT_LM, x: -1, y: 0, cursor: CURSOR_EW_RESIZE },
  { type: CT_RM, x: 1, y: 0, cursor: CURSOR_EW_RESIZE },
]
const topAndBottom: Handle[] = [
  { type: CT_MT, x: 0, y: -1, cursor: CURSOR_NS_RESIZE },
  { type: CT_MB, x: 0, y: 1, cursor: CURSOR_NS_RESIZE },
]
const all = [...corners, ...leftAndRight, ...topAndBottom]

/** The handles that a selected node shows, by the way it can be resized. */
export const shownHandles: Record<number, Handle[]> = {
  [NodeView.SZ_HORZ]: leftAndRight,
  [NodeView.SZ_VERT]: topAndBottom,
  [NodeView.SZ_RATIO]: corners,
  [NodeView.SZ_FREE]: all,
}

/** The handles that react to a press. */
export const liveHandles: Record<number, Handle[]> = { ...shownHandles, [NodeView.SZ_RATIO]: all }

/** The first of the handles under a place of the canvas. Handles have the same size at every zoom. */
export function handleAt(
  canvas: Canvas,
  node: NodeView,
  x: number,
  y: number,
  handles: Handle[] = [],
): Handle | undefined {
  const box = canvasRect(canvas, node.getHandleBox())
  const center = (side: Handle['x'], low: number, high: number) =>
    side < 0 ? low - HALF : side > 0 ? high + HALF : (low + high) / 2
  return handles.find(
    handle =>
      Math.abs(x - center(handle.x, box.x1, box.x2)) <= HALF &&
      Math.abs(y - center(handle.y, box.y1, box.y2)) <= HALF,
  )
}
