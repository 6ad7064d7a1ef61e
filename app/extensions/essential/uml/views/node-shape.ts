/*
 * Draws nodes and their instances as a cuboid, and offers the same figure as an icon. In the
 * canonical form, sizing adds room for the depth, arranging cuts the main rectangle down to the
 * front, and drawing widens it again to the whole cuboid. These three steps use the same margin
 * and have to stay in step, or the contents would slip off the front.
 */
import { type Canvas, Rect } from 'tessaly/core/core.js'
import { type Figure, paint, polygon, shade } from 'tessaly/core/views/figures.js'
import { NODE_MINHEIGHT, NODE_MINWIDTH, NODE_STATIC_MARGIN } from './constants.js'
import { isCanonical, type UMLGeneralNodeView } from './general-node.js'
import type { Icon } from './own-icon.js'

/** A box seen from above and from the right. */
function cuboid(depth: number): Figure {
  // The outer corners, clockwise from the upper left of the front. With a depth of 10, a rectangle
  // from 0, 0 to 100, 60 gives (0, 10), (10, 0), (99, 0), (99, 49), (89, 59) and (0, 59).
  const silhouette = polygon(({ x1, y1, x2, y2 }) => [
    [x1, y1 + depth],
    [x1 + depth, y1],
    [x2 - 1, y1],
    [x2 - 1, y2 - 1 - depth],
    [x2 - 1 - depth, y2 - 1],
    [x1, y2 - 1],
  ])
  return {
    fill: silhouette.fill,
    outline(canvas, rect) {
      silhouette.outline(canvas, rect)
      // The upper right corner of the front, where the three inner edges meet: 89, 10 in the same
      // example.
      const [x, y] = [rect.x2 - 1 - depth, rect.y1 + depth]
      canvas.line(rect.x1, y, x, y)
      canvas.line(x, rect.y2 - 1, x, y)
      canvas.line(rect.x2 - 1, rect.y1, x, y)
    },
  }
}

const node = cuboid(NODE_STATIC_MARGIN)
const smallNode = cuboid(5)

export const nodeIcon = {
  width: NODE_MINWIDTH,
  height: NODE_MINHEIGHT,
  draw: (canvas, rect) => paint(canvas, node, rect),
  // Takes only the position from the rectangle; the size is fixed at 22 by 16.
  drawSmall: (canvas, { x1, y1 }) => smallNode.outline(canvas, new Rect(x1 + 3, y1 + 5, x1 + 25, y1 + 21)),
} satisfies Icon

/** The look of nodes and their instances: a cuboid whose front holds the compartments. */
export function UMLNodeViewMixin<B extends new (...args: any[]) => UMLGeneralNodeView>(Base: B) {
  return class extends Base {
    showsStereotypeIcon = false

    sizeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
      const { x, y } = this.getSizeOfAllCompartments(canvas)
      // The depth is added before the comparison, so the least size holds for the whole cuboid and
      // not just for its front.
      this.minWidth = Math.max(x + NODE_STATIC_MARGIN, NODE_MINWIDTH)
      this.minHeight = Math.max(y + NODE_STATIC_MARGIN, NODE_MINHEIGHT)
    }

    sizeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      this.sizeWithIcon(canvas, nodeIcon.width, nodeIcon.height)
    }

    /** In the canonical form, the main rectangle is the front. */
    arrangeCommon(canvas: Canvas): void {
      super.arrangeCommon(canvas)
      // The other forms keep the full rectangle.
      if (!isCanonical(this)) return
      this.mainRect.y1 += NODE_STATIC_MARGIN
      this.mainRect.x2 -= NODE_STATIC_MARGIN
    }

    drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
      // Only the canonical form has a rectangle that was cut down. Widening it in another form
      // would put the shadow beyond the figure.
      shade(canvas, node, isCanonical(this) ? aroundFront(this.mainRect) : this.mainRect)
    }

    drawShadowAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      shade(canvas, node, this.iconRect)
    }

    /**
     * Empty, since the canonical form paints the cuboid itself. The decoration form asks for the
     * inherited drawing on its own.
     */
    drawCommon(_canvas: Canvas): void {}

    drawAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
      paint(canvas, node, aroundFront(this.mainRect))
    }

    drawAsDecorationForm(canvas: Canvas, showLabel: boolean): void {
      super.drawCommon(canvas)
      super.drawAsDecorationForm(canvas, showLabel)
    }

    drawIcon(canvas: Canvas, rect: Rect): void {
      nodeIcon.draw(canvas, rect)
    }

    drawDecorationIcon(canvas: Canvas, rect: Rect): void {
      nodeIcon.drawSmall(canvas, rect)
    }
  }
}

/**
 * Reverses what arrangeCommon takes off. It returns a new rectangle, so the main one remains the
 * front for the contents.
 */
const aroundFront = ({ x1, y1, x2, y2 }: Rect) =>
  new Rect(x1, y1 - NODE_STATIC_MARGIN, x2 + NODE_STATIC_MARGIN, y2)
