/** What the tools and the manipulators share. */
import type { Canvas } from '../../core/graphics/canvas.js'
import { coordRevTransform, coordTransform, coordTransform2 } from '../../core/graphics/coord.js'
import { GridFactor } from '../../core/graphics/factors.js'
import { Point } from '../../core/graphics/point.js'
import type { Rect } from '../../core/graphics/rect.js'

// The names of the page's pointer shapes.
export const CURSOR_DEFAULT = 'default'
export const CURSOR_CROSSHAIR = 'crosshair'
export const CURSOR_NESW_RESIZE = 'nesw-resize'
export const CURSOR_NWSE_RESIZE = 'nwse-resize'
export const CURSOR_NS_RESIZE = 'ns-resize'
export const CURSOR_EW_RESIZE = 'ew-resize'
export const CURSOR_HAND = 'pointer'
export const CURSOR_MOVE = 'move'

/** Whoever moves the pointer no farther between press and release has clicked. */
export const CLICK_DISTANCE = 3

export const MOUSE_BUTTON1 = 0
export const MOUSE_BUTTON2 = 1
export const MOUSE_BUTTON3 = 2

/** A press, move or release on the canvas, in page pixels from its upper left corner. */
export interface MouseEvent {
  x: number
  y: number
  /** 0 left, 1 middle, 2 right */
  button: number
  count: number
  shiftDown: boolean
  altDown: boolean
  ctrlDown: boolean
  /** On moves: the button has been held since a press on the canvas. */
  leftButtonDown: boolean
  middleButtonDown: boolean
}

/** Where the pointer is, in page pixels from the upper left corner of an element. */
export function pointerOn(
  element: Element,
  { clientX, clientY }: { clientX: number; clientY: number },
): Point {
  const { left, top } = element.getBoundingClientRect()
  return new Point(clientX - left, clientY - top)
}

/** The diagram point under a place of the canvas, on whole numbers or on the grid. */
export function diagramPoint(canvas: Canvas, x: number, y: number, grid = GridFactor.NO_GRID): Point {
  const p = new Point(x, y)
  coordRevTransform(canvas.origin, canvas.zoomFactor, grid, p)
  return p
}

export function canvasPoint(canvas: Canvas, p: Point): Point {
  const onCanvas = p.copy()
  coordTransform(canvas.origin, canvas.zoomFactor, GridFactor.NO_GRID, onCanvas)
  return onCanvas
}

export function canvasRect(canvas: Canvas, rect: Rect): Rect {
  const onCanvas = rect.copy()
  coordTransform2(canvas.origin, canvas.zoomFactor, GridFactor.NO_GRID, onCanvas)
  return onCanvas
}
