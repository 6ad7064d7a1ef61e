import type { Canvas } from './canvas.js'
import { Rect } from './rect.js'

/** How far, in diagram units, a view may paint beyond its own box and those of its sub-views. */
export const OVERHANG = 100

/** The part of a diagram that a canvas shows; null when it has no bounds, as on paper. */
export function shownArea({ context, origin, zoomFactor, ratio }: Canvas): Rect | null {
  if (!context.canvas || !context.getTransform) return null
  const { a, b, c, d, e, f } = context.getTransform()
  if (a <= 0 || d <= 0 || b !== 0 || c !== 0) return null
  const scale = zoomFactor.getScale() * ratio
  const { width, height } = context.canvas
  const area = new Rect(-e / a / scale, -f / d / scale, (width - e) / a / scale, (height - f) / d / scale)
  area.subtract(origin)
  return area
}

/** Where views may lie that a canvas shows, in all or in a part of the diagram; null when it has no bounds. */
export function visibleArea(canvas: Canvas, within?: Rect): Rect | null {
  const area = shownArea(canvas)
  if (within) area?.intersect(within)
  area?.expand(OVERHANG)
  return area
}

/**
 * Paints with everything half a pixel further when lines are an odd number of pixels wide: a line at whole coordinates
 * then fills one row of pixels, instead of half of two.
 */
export function paintSharply(canvas: Canvas, paint: () => void): void {
  const { context, zoomFactor, ratio } = canvas
  const pixels = context.canvas ? Math.round(zoomFactor.getScale() * ratio) : 0
  const shift = pixels % 2 === 1 ? 0.5 : 0
  if (shift) context.translate(shift, shift)
  try {
    canvas.frame(paint)
  } finally {
    if (shift) context.translate(-shift, -shift)
  }
}
