import type { Canvas } from './canvas.js'
import { Color } from './color.js'
import type { Points } from './points.js'

export { DEFAULT_COLOR_PALETTE } from './palette.js'

export const SELECTION_COLOR = '#4f99ff'
export const SELECTION_BORDER_COLOR = '#4f99ff'
export const HIGHLIGHTER_COLOR = Color.BLACK

/** The side of a node's resize handle, in screen pixels. */
export const DEFAULT_HIGHLIGHTER_SIZE = 8
/** Half the side of an edge's point handle. */
export const DEFAULT_HALF_HIGHLIGHTER_SIZE = 4
export const DEFAULT_SELECTIONLINE_WIDTH = DEFAULT_HIGHLIGHTER_SIZE - 1

// The sides of a box.
export const NWSE_N = 0
export const NWSE_S = 1
export const NWSE_W = 2
export const NWSE_E = 3

// The handles of a box: left, middle or right, then top, middle or bottom.
export const CT_LT = 0
export const CT_LM = 1
export const CT_LB = 2
export const CT_MT = 3
export const CT_MB = 4
export const CT_RT = 5
export const CT_RM = 6
export const CT_RB = 7
/** Inside the box. */
export const CT_AREA = 8
/** On no handle and not inside. */
export const CT_ELSE = 9

// These scale with the diagram.

export function drawEndPoint(canvas: Canvas, x: number, y: number): void {
  canvas.ellipse(x - 5, y - 5, x + 5, y + 5)
}

/** A rubber band: 'rect', 'line', or 'point' for its second end alone. */
export function drawRange(
  canvas: Canvas,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  kind = 'rect',
  showEnds = false,
): void {
  const [left, top, right, bottom] = [x1, y1, x2, y2].map(Math.round)
  mark(canvas, () => {
    canvas.color = SELECTION_COLOR
    if (kind === 'point') return drawEndPoint(canvas, right, bottom)
    if (kind === 'rect') canvas.rect(left, top, right, bottom)
    else if (kind === 'line') canvas.line(left, top, right, bottom)
    else return
    if (!showEnds) return
    drawEndPoint(canvas, left, top)
    drawEndPoint(canvas, right, bottom)
  })
}

/** Outlines the box that would take in a dragged view. */
export function drawRangeBox(canvas: Canvas, x1: number, y1: number, x2: number, y2: number): void {
  canvas.storeState()
  canvas.color = SELECTION_COLOR
  canvas.rect(x1 - 2, y1 - 2, x2 + 3, y2 + 3)
  canvas.restoreState()
}

export function drawDottedLine(canvas: Canvas, points: Points): void {
  mark(canvas, () => {
    canvas.color = SELECTION_COLOR
    canvas.polyline(points.points, [3])
  })
}

/** Marks a selected node that has one size only. */
export function drawSelection(canvas: Canvas, x1: number, y1: number, x2: number, y2: number): void {
  mark(canvas, () => {
    canvas.fillColor = SELECTION_COLOR
    canvas.alpha = 0.1
    canvas.fillRoundRect(x1, y1, x2, y2, 2)
    canvas.color = SELECTION_BORDER_COLOR
    canvas.alpha = 1
    canvas.roundRect(x1, y1, x2, y2, 2)
  })
}

export function drawSelectionBox(canvas: Canvas, x1: number, y1: number, x2: number, y2: number): void {
  mark(canvas, () => {
    canvas.color = SELECTION_BORDER_COLOR
    canvas.alpha = 1
    canvas.rect(x1, y1, x2, y2)
  })
}

// These keep their size on the screen at every zoom.

/** A translucent band outside one side of a box; (x1, y1) and (x2, y2) are the ends of that side. */
export function drawSelectionLine(
  canvas: Canvas,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  width: number,
  side: number,
  retouch = false,
): void {
  markInPixels(canvas, pixels => {
    const w = width * canvas.ratio
    let left = pixels.x(x1)
    let right = pixels.x(x2)
    const [top, bottom] = [pixels.y(y1), pixels.y(y2)]
    if (retouch) {
      if ((left - w) % 2 === 1) left++
      if (right % 2 === 1) right--
    }
    const bands: Record<number, number[]> = {
      [NWSE_N]: [left, top - w, right, top],
      [NWSE_W]: [left - w, top - w, left, bottom + w],
      [NWSE_S]: [left, bottom, right, bottom + w],
      [NWSE_E]: [right, top - w, right + w, bottom + w],
    }
    const [bandLeft, bandTop, bandRight, bandBottom] = (bands[side] ?? [0, 0, 0, 0]).map(Math.round)
    canvas.fillColor = SELECTION_COLOR
    canvas.alpha = 0.1
    canvas.fillRect(bandLeft, bandTop, bandRight, bandBottom)
  })
}

/** The handle of an edge's point; `size` is half its side. */
export function drawHighlighter(
  canvas: Canvas,
  x: number,
  y: number,
  size: number,
  _enabled?: boolean,
  _color?: string,
): void {
  markInPixels(canvas, pixels => {
    const half = size * canvas.ratio
    drawHandle(canvas, Math.round(pixels.x(x)) - half, Math.round(pixels.y(y)) - half, 2 * half, Color.WHITE)
  })
}

/** A resize handle, just outside a box. */
export function drawHighlighter2(
  canvas: Canvas,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  width: number,
  cornerType: number,
  enabled: boolean,
  _color?: string,
): void {
  markInPixels(canvas, pixels => {
    const w = width * canvas.ratio
    const [left, right] = [pixels.x(x1) - w, pixels.x(x2)]
    const [top, bottom] = [pixels.y(y1) - w, pixels.y(y2)]
    const [middleX, middleY] = [(left + right) / 2, (top + bottom) / 2]
    const corners: Record<number, number[]> = {
      [CT_LT]: [left, top],
      [CT_LM]: [left, middleY],
      [CT_LB]: [left, bottom],
      [CT_MT]: [middleX, top],
      [CT_MB]: [middleX, bottom],
      [CT_RT]: [right, top],
      [CT_RM]: [right, middleY],
      [CT_RB]: [right, bottom],
    }
    const [x, y] = corners[cornerType] ?? [-100, -100]
    drawHandle(canvas, Math.round(x), Math.round(y), w, enabled ? Color.WHITE : '#D0D0D0')
  })
}

/** Nothing marks these lines. */
export function drawLineGuide(_canvas: Canvas, _points: Points): void {}

function drawHandle(canvas: Canvas, x: number, y: number, side: number, fillColor: string): void {
  canvas.fillColor = fillColor
  canvas.color = SELECTION_BORDER_COLOR
  canvas.lineWidth = canvas.ratio
  canvas.fillRect(x, y, x + side, y + side)
  canvas.rect(x, y, x + side, y + side)
}

/** Keeps the canvas's style, and moves thin lines to the middle of their pixels where a pixel is one unit. */
function mark(canvas: Canvas, draw: () => void): void {
  const pixel = canvas.isFramed ? 1 / canvas.zoomFactor.getScale() : 1
  const shift = canvas.ratio === 1 ? 0.5 * pixel : 0
  canvas.storeState()
  canvas.context.translate(shift, shift)
  try {
    draw()
  } finally {
    canvas.context.translate(-shift, -shift)
    canvas.restoreState()
  }
}

/** Turns diagram coordinates into device pixels. */
interface Pixels {
  x(value: number): number
  y(value: number): number
}

function markInPixels(canvas: Canvas, draw: (pixels: Pixels) => void): void {
  const { origin } = canvas
  const scale = canvas.zoomFactor.getScale() * canvas.ratio
  mark(canvas, () => {
    canvas.coordTransformApplied = false
    try {
      draw({ x: value => (value + origin.x) * scale, y: value => (value + origin.y) * scale })
    } finally {
      canvas.coordTransformApplied = true
    }
  })
}
