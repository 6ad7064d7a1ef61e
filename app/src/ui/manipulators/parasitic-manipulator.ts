import type { Canvas } from '../../core/graphics/canvas.js'
import { getPolar } from '../../core/graphics/coord.js'
import { CT_ELSE } from '../../core/graphics/graphic-utils.js'
import type { Point } from '../../core/graphics/point.js'
import { Rect } from '../../core/graphics/rect.js'
import type { EdgeView } from '../../core/views/edge-view.js'
import { EdgeParasiticView, findAnchor, type NodeParasiticView } from '../../core/views/parasitic-views.js'
import type { View } from '../../core/views/view.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { NodeManipulator } from './node-manipulator.js'

/** Moves a label or another view that keeps beside its host: only its angle and distance change. */
export class ParasiticManipulator extends NodeManipulator {
  endManipulate(
    editor: DiagramEditor,
    canvas: Canvas,
    view: NodeParasiticView | EdgeParasiticView,
    dx: number,
    dy: number,
  ): void {
    if (dx === 0 && dy === 0) return
    if (this.selectedPtType !== CT_ELSE) {
      super.endManipulate(editor, canvas, view, dx, dy)
      return
    }
    const anchor = anchorOf(view)
    if (!anchor) return
    const [from, towards] = anchor
    const line = new Rect(from.x, from.y, towards.x, towards.y)
    const center = new Rect(this.left, this.top, this.right, this.bottom).getCenter()
    const { alpha, distance } = getPolar(line, center)
    editor.moveParasiticView(view, alpha, distance)
  }
}

/** The point of the host that the view is placed from, and the one that gives the direction there. */
function anchorOf(view: NodeParasiticView | EdgeParasiticView): [Point, Point] | null {
  if (view instanceof EdgeParasiticView) {
    const edge = (view.hostEdge ?? view._parent) as EdgeView
    return findAnchor(edge.points.points, view.edgePosition)
  }
  const center = ((view.hostNode ?? view._parent) as View).getBoundingBox().getCenter()
  return [center, center]
}
