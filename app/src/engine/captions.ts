import type { Diagram } from '../core/diagram.js'
import type { Difference } from '../core/element.js'
import type { Canvas } from '../core/graphics/canvas.js'
import { rectInRect } from '../core/graphics/coord.js'
import { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import { ParasiticView } from '../core/views/parasitic-views.js'
import { outermost, type View } from '../core/views/view.js'
import { textsIn } from '../core/views/written-texts.js'
import type { Watch } from './measurement.js'

/** How high a name of several lines may get. */
const HIGHEST = 100

/**
 * Names below symbols break into more lines where they would cover what stands beside them, and so do those that something
 * else comes to cover. Answers whether any has.
 */
export function breakCaptions(
  diagram: Diagram,
  canvas: Canvas,
  watch: Watch,
  differences: Difference[],
): boolean {
  const nodes = diagram.ownedViews.filter(
    (view): view is NodeView => view instanceof NodeView && view.visible && !(view instanceof ParasiticView),
  )
  const captions = new Map<View, Rect>()
  for (const node of nodes) {
    const caption = node.getCaption()
    if (caption) captions.set(node, caption)
  }
  if (captions.size === 0) return false
  const changed = new Set(differences.map(({ elem }) => outermost(elem as View)))
  const renamed = new Set(differences.flatMap(({ elem, f }) => (f === 'text' ? outermost(elem as View) : [])))
  const meant = new Set([...captions.keys()].filter(node => changed.has(node)))
  const addCoveredBy = (place: Rect) => {
    for (const [node, caption] of captions)
      if (rectInRect(place, caption) && !rectInRect(place, node.getBoundingBox())) meant.add(node)
  }
  for (const node of nodes) if (changed.has(node)) addCoveredBy(node.getBoundingBox())
  let hasBroken = false
  for (const view of meant) {
    view.traverse(part => watch.add([part]))
    if (view.breakCaption(canvas, takenBeside(view, nodes, captions), renamed.has(view))) hasBroken = true
    const caption = view.getCaption() ?? captions.get(view)!
    captions.set(view, caption)
    addCoveredBy(caption)
  }
  return hasBroken
}

/** The other nodes with their captions; the sides and texts of those that the view lies in or sits on. */
function takenBeside(view: View, nodes: NodeView[], captions: Map<View, Rect>): Rect[] {
  const own = view.getBoundingBox()
  const taken: Rect[] = []
  for (const node of nodes) {
    if (node === view) continue
    const box = node.getBoundingBox()
    const { x1, y1, x2, y2 } = box
    if (y1 > own.y2 + HIGHEST || y2 + HIGHEST < own.y1) continue
    if (rectInRect(own, box)) taken.push(new Rect(x1, y1, x1, y2), new Rect(x2, y1, x2, y2), ...textsIn(node))
    else taken.push(...[box, captions.get(node) ?? []].flat())
  }
  return taken
}
