/*
 * Chooses the pointer's shape while no button is held, by testing the place against the selected
 * node's handles or the selected edge's points and segments. With no selection, or with several
 * views, the default shape is set. All distances are taken in canvas pixels, so the reach is the
 * same at every zoom.
 */
import type { Canvas } from '../../core/graphics/canvas.js'
import { distanceToLine, equalPt2, isHorz } from '../../core/graphics/coord.js'
import { DEFAULT_HALF_HIGHLIGHTER_SIZE as NEAR } from '../../core/graphics/graphic-utils.js'
import { Point } from '../../core/graphics/point.js'
import { EdgeView } from '../../core/views/edge-view.js'
import { NodeView } from '../../core/views/node-view.js'
import type { View } from '../../core/views/view.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { handleAt, shownHandles } from '../manipulators/handles.js'
import {
  CURSOR_CROSSHAIR,
  CURSOR_DEFAULT,
  CURSOR_EW_RESIZE,
  CURSOR_HAND,
  CURSOR_MOVE,
  CURSOR_NS_RESIZE,
  canvasPoint,
  type MouseEvent,
} from './gestures.js'

/** Tells by the pointer's shape what a press on the one selected view would grab. */
export class ManipulatableNotifier {
  mouseMove(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    editor.setCursor(cursorAt(canvas, editor.diagram!.selectedViews, e) ?? CURSOR_DEFAULT)
  }
}

/** The shape at a place of the canvas; none where nothing can be grabbed. */
export function cursorAt(
  canvas: Canvas,
  [view, another]: View[],
  { x, y }: { x: number; y: number },
): string | undefined {
  if (another) return
  if (view instanceof NodeView) return handleAt(canvas, view, x, y, shownHandles[view.getSizing()])?.cursor
  if (view instanceof EdgeView) return cursorOnEdge(canvas, view, new Point(x, y))
}

/**
 * The order decides: the two ends are points of the edge as well, and every point lies on a
 * segment, so the narrower test has to come first.
 */
function cursorOnEdge(canvas: Canvas, edge: EdgeView, p: Point): string | undefined {
  const points = edge.points.points.map(each => canvasPoint(canvas, each))
  const isNear = (each: Point | undefined) => !!each && equalPt2(each, p, NEAR)
  if (isNear(points[0]) || isNear(points.at(-1))) return CURSOR_HAND
  if (points.some(isNear)) return CURSOR_MOVE
  // Finds the far end of the segment, so i starts at 1 and points[end - 1] exists below.
  const end = points.findIndex((each, i) => i > 0 && distanceToLine(p, points[i - 1], each) < NEAR)
  if (end < 0) return
  if (!edge.isRectilinear()) {
    return CURSOR_CROSSHAIR
  }
  // A segment of a rectilinear edge is shown as moving across its own direction: a horizontal one
  // goes up and down.
  return isHorz(points[end - 1], points[end]) ? CURSOR_NS_RESIZE : CURSOR_EW_RESIZE
}
