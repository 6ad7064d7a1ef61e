import type { Diagram } from '../core/diagram.js'
import type { Difference } from '../core/element.js'
import type { Canvas } from '../core/graphics/canvas.js'
import { isInside, rectInRect } from '../core/graphics/coord.js'
import { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import { ParasiticView } from '../core/views/parasitic-views.js'
import { outermost, type View } from '../core/views/view.js'
import { textsIn } from '../core/views/written-texts.js'
import type { Watch } from './measurement.js'

/**
 * Names below symbols break into more lines where they would cover what stands beside them; if that isn't enough, those
 * beside them do so, too. Answers whether any has.
 */
export function breakCaptions(
  diagram: Diagram,
  canvas: Canvas,
  watch: Watch,
  differences: Difference[],
): boolean {
  const changed = new Set(differences.map(({ elem }) => outermost(elem as View)))
  const captioned = new Set([...changed].filter(view => view.visible && view.getCaption()))
  if (captioned.size === 0) return false
  const nodes = diagram.ownedViews.filter(
    (view): view is NodeView => view instanceof NodeView && view.visible && !(view instanceof ParasiticView),
  )
  const renamed = new Set(differences.flatMap(({ elem, f }) => (f === 'text' ? outermost(elem as View) : [])))
  let hasBroken = false
  for (const view of captioned) {
    view.traverse(part => watch.add([part]))
    if (view.breakCaption(canvas, takenBeside(view, nodes), renamed.has(view))) hasBroken = true
    const caption = view.getCaption()!
    for (const each of nodes) {
      const other = each === view ? null : each.getCaption()
      if (other && rectInRect(other, caption)) captioned.add(each)
    }
  }
  return hasBroken
}

/** The other nodes with their captions; the sides and texts of those that the view lies in. */
function takenBeside(view: View, nodes: NodeView[]): Rect[] {
  const own = view.getBoundingBox()
  return nodes.flatMap(node => {
    if (node === view) return []
    const box = node.getBoundingBox()
    const { x1, y1, x2, y2 } = box
    if (isInside(own, box)) return [new Rect(x1, y1, x1, y2), new Rect(x2, y1, x2, y2), ...textsIn(node)]
    const caption = node.getCaption()
    return [...(node === view.containerView ? [] : [box]), ...(caption ? [caption] : [])]
  })
}
