// Closed shapes as values. A view paints one into a rectangle, and the same one falls as its shadow.
import type { Canvas } from '../graphics/canvas.js'
import { Color } from '../graphics/color.js'
import type { PathCommand } from '../graphics/outlines.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'

const { round } = Math

export interface Figure {
  fill(canvas: Canvas, rect: Rect): void
  outline(canvas: Canvas, rect: Rect, dash?: number[]): void
  /** What lines lead on to, in straight parts; those of other figures end at the box. */
  corners?(rect: Rect): Point[]
}

const TURN = Array.from({ length: 48 }, (_, i) => (i * Math.PI) / 24)

/** Texts have fractions of pixels, but the border of a box around them is sharp. */
export const box: Figure = {
  fill: (canvas, { x1, y1, x2, y2 }) => canvas.fillRect(round(x1), round(y1), round(x2), round(y2)),
  outline: (canvas, { x1, y1, x2, y2 }, dash) =>
    canvas.rect(round(x1), round(y1), round(x2), round(y2), dash),
}

export const ellipse: Figure = {
  fill: (canvas, { x1, y1, x2, y2 }) => canvas.fillEllipse(x1, y1, x2, y2),
  outline: (canvas, { x1, y1, x2, y2 }, dash) => canvas.ellipse(x1, y1, x2, y2, dash),
  corners(rect) {
    const { x, y } = rect.getCenter()
    const [width, height] = [rect.getWidth() / 2, rect.getHeight() / 2]
    return TURN.map(angle => new Point(x + width * Math.cos(angle), y + height * Math.sin(angle)))
  },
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
    corners: points,
  }
}

/** Its corners lie in the middle of the sides. */
export const diamond = polygon(({ x1, y1, x2, y2 }) => [
  [x1, (y1 + y2) / 2],
  [(x1 + x2) / 2, y1],
  [x2, (y1 + y2) / 2],
  [(x1 + x2) / 2, y2],
])

/** An outline with curves. */
export const curved = (commandsIn: (rect: Rect) => PathCommand[]): Figure => ({
  fill: (canvas, rect) => canvas.fillPath(commandsIn(rect)),
  outline: (canvas, rect) => canvas.path(commandsIn(rect)),
})

/** A figure with further strokes over its outline. */
export const struck = (figure: Figure, strokes: (canvas: Canvas, rect: Rect) => void): Figure => ({
  ...figure,
  outline(canvas, rect, dash) {
    figure.outline(canvas, rect, dash)
    strokes(canvas, rect)
  },
})

/** How far the control points of a quarter of an ellipse lie from its ends, as a part of the radius. */
const HANDLE = 0.5522848

/** Stands upright; its lid is twice as high as the answered radius. */
export function cylinder(radiusIn: (rect: Rect) => number): Figure {
  /** Half an ellipse from side to side, through the middle at another height. */
  const arch = (rect: Rect, from: number, to: number, y: number, middle: number): PathCommand[] => {
    const center = (rect.x1 + rect.x2) / 2
    const [near, far] = [from, to].map(x => center + (x - center) * HANDLE)
    const lift = y + (middle - y) * HANDLE
    return [
      ['C', from, lift, near, middle, center, middle],
      ['C', far, middle, to, lift, to, y],
    ]
  }
  const body = curved(rect => {
    const { x1, y1, x2, y2 } = rect
    const r = radiusIn(rect)
    return [
      ['M', x1, y1 + r],
      ...arch(rect, x1, x2, y1 + r, y1),
      ['L', x2, y2 - r],
      ...arch(rect, x2, x1, y2 - r, y2),
      ['Z'],
    ]
  })
  return struck(body, (canvas, rect) => {
    const { x1, y1, x2 } = rect
    const r = radiusIn(rect)
    canvas.path([['M', x1, y1 + r], ...arch(rect, x1, x2, y1 + r, y1 + 2 * r)])
  })
}

/** Stands where a picture is missing. */
export const crossedBox: Figure = {
  fill: box.fill,
  outline(canvas, rect, dash) {
    const [x1, y1, x2, y2] = [rect.x1, rect.y1, rect.x2, rect.y2].map(round)
    canvas.rect(x1, y1, x2, y2, dash)
    canvas.line(x1, y1, x2, y2, dash)
    canvas.line(x1, y2, x2, y1, dash)
  },
}

/** A sheet of paper whose upper right corner is folded. */
export function page(foldIn: (rect: Rect) => number): Figure {
  const sheet = polygon(rect => {
    const { x1, y1, x2, y2 } = rect
    const fold = foldIn(rect)
    return [
      [x1, y1],
      [x2 - fold, y1],
      [x2, y1 + fold],
      [x2, y2],
      [x1, y2],
    ]
  })
  const corner = polygon(rect => {
    const { y1, x2 } = rect
    const fold = foldIn(rect)
    return [
      [x2 - fold, y1],
      [x2 - fold, y1 + fold],
      [x2, y1 + fold],
    ]
  })
  return {
    fill: sheet.fill,
    outline(canvas, rect, dash) {
      sheet.outline(canvas, rect, dash)
      corner.outline(canvas, rect, dash)
    },
  }
}

export function paint(canvas: Canvas, figure: Figure, rect: Rect, dash?: number[]): void {
  figure.fill(canvas, rect)
  figure.outline(canvas, rect, dash)
}

/** Draws with fills in the colour of the lines. */
export function inLineColor(canvas: Canvas, draw: () => void): void {
  const { fillColor } = canvas
  canvas.fillColor = canvas.color
  try {
    draw()
  } finally {
    canvas.fillColor = fillColor
  }
}

/** Draws with thicker lines. */
export function inWidth(canvas: Canvas, width: number, draw: () => void): void {
  const { lineWidth } = canvas
  canvas.lineWidth = width
  try {
    draw()
  } finally {
    canvas.lineWidth = lineWidth
  }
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
