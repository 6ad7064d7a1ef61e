import type { Canvas, Rect } from 'tessaly/core/core.js'
import { paint, polygon, shade } from 'tessaly/core/views/figures.js'
import { ARTIFACT_ICON_MINHEIGHT, ARTIFACT_ICON_MINWIDTH, ARTIFACT_RATIO_PERCENT } from './constants.js'
import type { UMLGeneralNodeView } from './general-node.js'

const foldOf = ({ x1, x2 }: Rect) => (x2 - x1) * 0.3

const page = polygon(rect => {
  const { x1, y1, x2, y2 } = rect
  const fold = foldOf(rect)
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
  const fold = foldOf(rect)
  return [
    [x2 - fold, y1],
    [x2 - fold, y1 + fold],
    [x2, y1 + fold],
  ]
})

/** The icon of artifacts and their instances is a page with a folded corner, whatever their stereotype. */
export function UMLArtifactViewMixin<B extends new (...args: any[]) => UMLGeneralNodeView>(Base: B) {
  return class extends Base {
    iconRatio = ARTIFACT_RATIO_PERCENT

    sizeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      const { x, y } = this.getSizeOfAllCompartments(canvas)
      this.minWidth = Math.max(x, ARTIFACT_ICON_MINWIDTH)
      this.minHeight = ARTIFACT_ICON_MINHEIGHT + y
    }

    drawShadowAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      shade(canvas, page, this.iconRect)
    }

    drawIcon(canvas: Canvas, rect: Rect): void {
      paint(canvas, page, rect)
      corner.outline(canvas, rect)
    }
  }
}
