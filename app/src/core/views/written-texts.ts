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
  const { left, top, right, bottom, horizontalAlignment } = view
  const width = view.wraps() ? view.textWidth : view.minWidth
  const free = right - left - width
  const start =
    left +
    (horizontalAlignment === Canvas.AL_CENTER ? free / 2 : horizontalAlignment === Canvas.AL_RIGHT ? free : 0)
  return [...inside, new Rect(start, top, start + width, bottom)]
}
