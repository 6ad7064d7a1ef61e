import { Canvas } from '../graphics/canvas.js'
import { Rect } from '../graphics/rect.js'
import { LabelView } from './label-view.js'
import { NodeLabelView } from './parasitic-views.js'
import type { View } from './view.js'

/** Where the texts of a view are written, which may be less than the room that they have. */
export function textsIn(view: View): Rect[] {
  if (!view.visible) return []
  const inside = view.subViews.flatMap(textsIn)
  if (view instanceof NodeLabelView && view.text) return [...inside, view.getBoundingBox()]
  if (!(view instanceof LabelView) || !view.text) return inside
  const { left, top, right, bottom, minWidth, minHeight } = view
  const { horizontalAlignment: h, verticalAlignment: v } = view
  if (view.direction === LabelView.DK_VERT) {
    const [x1, x2] = along(v, left, right, minWidth)
    const [y2, y1] = along(h, bottom, top, -minHeight) // it reads upwards
    return [...inside, new Rect(x1, y1, x2, y2)]
  }
  const [x1, x2] = along(h, left, right, view.wraps() ? view.textWidth : minWidth)
  return [...inside, new Rect(x1, top, x2, bottom)]
}

/** Where something of a length begins and ends that is aligned between two places. */
function along(alignment: number, from: number, to: number, length: number): [from: number, to: number] {
  const free = to - from - length
  const isAtStart = alignment === Canvas.AL_LEFT || alignment === Canvas.AL_TOP
  const isAtEnd = alignment === Canvas.AL_RIGHT || alignment === Canvas.AL_BOTTOM
  const start = from + (isAtStart ? 0 : isAtEnd ? free : free / 2)
  return [start, start + length]
}
