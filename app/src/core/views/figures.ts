// Closed shapes as values. A view paints one into a rectangle, and the same one falls as its shadow.
import type { Canvas } from '../graphics/canvas.js'
import { Color } from '../graphics/color.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'

const { round } = Math

export interface Figure {
  fill(canvas: Canvas, rect: Rect): void
  outline(canvas: Canvas, rect: Rect, dash?: number[]): void
}

/** Texts have fractions of pixels, but the border of a box around them is sharp. */
export const box: Figure = {
  fill: (canvas, { x1, y1, x2, y2 }) => canvas.fillRect(round(x1), round(y1), round(x2), round(y2)),
  outline: (canvas, { x1, y1, x2, y2 }, dash) =>
    canvas.rect(round(x1), round(y1), round(x2), round(y2), dash),
}

export const ellipse: Figure = {
  fill: (canvas, { x1, y1, x2, y2 }) => canvas.fillEllipse(x1, y1, x2, y2),
  outline: (canvas, { x1, y1, x2, y2 }, dash) => canvas.ellipse(x1, y1, x2, y2, dash),
}

export const roundBox = (radiusIn: (rect: Rect) => number): Figure => ({
  fill: (canvas, rect) => canvas.fillRoundRect(rect.x1, rect.y1, rect.x2, rect.y2, radiusIn(rect)),
  outline: (canvas, rect, dash) => canvas.roundRect(rect.x1, rect.y1, rect.x2, rect.y2, radiusIn(rect), dash),
})

export const polygon = (cornersIn: (rect: Rect) => [x: number, y: number][]): Figure => {
  const points = (rect: Rect) => cornersIn(rect).map(([x, y]) => new Point(x, y))
  return {
    fill: (canvas, rect) => canvas.fillPolygon(points(rect)),
    outline: (canvas, rect, dash) => canvas.polygon(points(rect), dash),
  }
}

export function paint(canvas: Canvas, figure: Figure, rect: Rect, dash?: number[]): void {
  figure.fill(canvas, rect)
  figure.outline(canvas, rect, dash)
}

export const Shadow = { OFFSET: 7, ALPHA: 0.2, COLOR: Color.LIGHT_GRAY } as const

/** Draws with the colours of shadows. */
export function inShadow(canvas: Canvas, draw: () => void): void {
  canvas.storeState()
  canvas.alpha = Shadow.ALPHA
  canvas.fillColor = Shadow.COLOR
  try {
    draw()
  } finally {
    canvas.restoreState()
  }
}

/** Fills the place where the shadow of a figure falls; call it from `inShadow`. */
export function shade(canvas: Canvas, figure: Figure, { x1, y1, x2, y2 }: Rect): void {
  figure.fill(
    canvas,
    new Rect(x1 + Shadow.OFFSET, y1 + Shadow.OFFSET, x2 + Shadow.OFFSET, y2 + Shadow.OFFSET),
  )
}
