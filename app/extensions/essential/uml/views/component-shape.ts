/*
 * Draws the component symbol as a full node, as an icon and as a small decoration. The mixin lays
 * this look over a general node view: sizing adds a margin for the tabs, arranging moves the main
 * rectangle right by the same margin, and drawing finds the body again from the view's left edge.
 * drawComponent() paints all three variants, while the silhouette repeats the canonical measures
 * as one polygon.
 */
import { type Canvas, type Point, Rect } from 'tessaly/core/core.js'
import { box, paint, polygon, shade } from 'tessaly/core/views/figures.js'
import * as sizes from './constants.js'
import { isCanonical, type UMLGeneralNodeView } from './general-node.js'
import type { Icon } from './own-icon.js'

const TAB_WIDTH = sizes.COMPONENT_STATIC_MARGIN

export const componentIcon = {
  width: sizes.COMPONENT_ICON_MINWIDTH,
  height: sizes.COMPONENT_ICON_MINHEIGHT,
  draw(canvas, { x1, y1, x2, y2 }) {
    const body = new Rect(x1 + sizes.COMPONENT_RECT_INDENT, y1, x2, y2)
    drawComponent(canvas, body, [y1 + 6, y1 + 23], TAB_WIDTH, 10)
  },
  drawSmall(canvas, { x1, y1 }) {
    // With x1 = y1 = 0 the body spans 9 to 22 across and 5 to 21 down. The tabs run from 9 - 3 = 6
    // to 13 across, and from 8 to 12 and 14 to 18 down.
    drawComponent(canvas, new Rect(x1 + 9, y1 + 5, x1 + 22, y1 + 21), [y1 + 8, y1 + 14], 7, 4)
  },
} satisfies Icon

/** Body and tabs in one piece, for the lines that end there. */
const silhouette = polygon(({ x1, y1, x2, y2 }) => {
  const body = x1 + sizes.COMPONENT_RECT_INDENT
  // These tops and the height of 10 repeat what drawAsCanonicalForm() passes on, so change both
  // together. With y1 = 100 the tabs span 107 to 117 and 127 to 137.
  const tabs = [y1 + 7, y1 + 27].flatMap((top): [number, number][] => [
    [body, top],
    [x1, top],
    [x1, top + 10],
    [body, top + 10],
  ])
  return [[body, y1], ...tabs, [body, y2], [x2, y2], [x2, y1]]
})

/** The look of components and their instances: a box with two tabs, beside which the compartments stand. */
export function UMLComponentViewMixin<B extends new (...args: any[]) => UMLGeneralNodeView>(Base: B) {
  return class extends Base {
    showsStereotypeIcon = false

    sizeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
      const { x, y } = this.getSizeOfAllCompartments(canvas)
      this.minWidth = Math.max(x + sizes.COMPONENT_STATIC_MARGIN, sizes.COMPONENT_MINWIDTH)
      this.minHeight = Math.max(y, sizes.COMPONENT_MINHEIGHT)
    }

    sizeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      this.sizeWithIcon(canvas, componentIcon.width, componentIcon.height)
    }

    arrangeCommon(canvas: Canvas): void {
      super.arrangeCommon(canvas)
      if (isCanonical(this)) this.mainRect.x1 += sizes.COMPONENT_STATIC_MARGIN
    }

    getOutline(): Point[] | null {
      return isCanonical(this) ? silhouette.corners!(this.getBoundingBox()) : null
    }

    drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
      shade(canvas, box, bodyOf(this))
    }

    /**
     * Suppresses the inherited drawing; drawAsDecorationForm() still reaches it through super,
     * past this override.
     */
    drawCommon(_canvas: Canvas): void {}

    drawAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
      const body = bodyOf(this)
      drawComponent(canvas, body, [body.y1 + 7, body.y1 + 27], TAB_WIDTH, 10)
    }

    drawAsDecorationForm(canvas: Canvas, showLabel: boolean): void {
      super.drawCommon(canvas)
      super.drawAsDecorationForm(canvas, showLabel)
    }

    drawIcon(canvas: Canvas, rect: Rect): void {
      componentIcon.draw(canvas, rect)
    }

    drawDecorationIcon(canvas: Canvas, rect: Rect): void {
      componentIcon.drawSmall(canvas, rect)
    }
  }
}

/**
 * Starts from `left`, because arrangeCommon() has already moved mainRect.x1 to where the
 * compartments begin.
 */
const bodyOf = ({ left, mainRect: { y1, x2, y2 } }: UMLGeneralNodeView) =>
  new Rect(left + sizes.COMPONENT_RECT_INDENT, y1, x2, y2)

/** The tabs, given by their tops, lie over the left border of the body. */
function drawComponent(canvas: Canvas, body: Rect, tabs: number[], width: number, height: number): void {
  // Painted first, or the body's border would run through the tabs.
  paint(canvas, box, body)
  const left = body.x1 - Math.floor(width / 2)
  for (const top of tabs) paint(canvas, box, new Rect(left, top, left + width, top + height))
}
