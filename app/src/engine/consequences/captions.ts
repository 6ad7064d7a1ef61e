import type { Diagram } from '../../core/diagram.js'
import type { Difference } from '../../core/element.js'
import type { Canvas } from '../../core/graphics/canvas.js'
import { rectInRect } from '../../core/graphics/coord.js'
import { Rect } from '../../core/graphics/rect.js'
import { NodeView } from '../../core/views/node-view.js'
import { ParasiticView } from '../../core/views/parasitic-views.js'
import { outermost, type View } from '../../core/views/view.js'
import { textsIn } from '../../core/views/written-texts.js'
import { renamedBy, type Watch } from './measurement.js'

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
  const places: Place[] = []
  for (const view of diagram.ownedViews) {
    if (view instanceof NodeView && view.visible && !(view instanceof ParasiticView))
      places.push({ view, box: view.getBoundingBox(), caption: view.getCaption() })
  }
  const captioned = places.filter(({ caption }) => caption)
  if (captioned.length === 0) return false
  const changed = new Set(differences.map(({ elem }) => outermost(elem as View)))
  const renamed = renamedBy(differences)
  const meant = new Set(captioned.filter(({ view }) => changed.has(view)))
  const addCoveredBy = (area: Rect) => {
    for (const each of captioned)
      if (rectInRect(area, each.caption!) && !rectInRect(area, each.box)) meant.add(each)
  }
  for (const { view, box } of places) if (changed.has(view)) addCoveredBy(box)
  let hasBroken = false
  for (const each of meant) {
    const { view } = each
    view.traverse(part => watch.add([part]))
    if (view.breakCaption(canvas, takenBeside(each, places), renamed.has(view))) {
      each.caption = view.getCaption()
      hasBroken = true
    }
    addCoveredBy(each.caption!)
  }
  return hasBroken
}

interface Place {
  view: NodeView
  box: Rect
  caption: Rect | null
}

/**
 * The other nodes with their captions; the sides and texts of those that the view lies in or sits on; and what lies left of
 * the diagram, where nobody can read.
 */
function takenBeside({ view, box: own }: Place, places: Place[]): Rect[] {
  const [highest, lowest] = [own.y1 - HIGHEST, own.y2 + HIGHEST]
  const taken = [new Rect(-Infinity, highest, -1, lowest)]
  for (const { view: node, box, caption } of places) {
    if (box.y1 > lowest || box.y2 < highest || node === view) continue
    const { x1, y1, x2, y2 } = box
    if (rectInRect(own, box)) taken.push(new Rect(x1, y1, x1, y2), new Rect(x2, y1, x2, y2), ...textsIn(node))
    else taken.push(...(caption ? [box, caption] : [box]))
  }
  return taken
}
