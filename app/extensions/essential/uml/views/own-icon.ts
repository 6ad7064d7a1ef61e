import type { Canvas, Rect } from 'tessaly/core/core.js'
import { box, shade } from 'tessaly/core/views/figures.js'
import { isDecorated, type UMLGeneralNodeView } from './general-node.js'

/** The figure of a kind of element. Lifelines of such a type show it, too. */
export interface Icon {
  /** The least size. */
  width: number
  height: number
  draw(canvas: Canvas, rect: Rect, view: UMLGeneralNodeView): void
  /** The same in the corner of a box, where it looks different there. */
  drawSmall?(canvas: Canvas, rect: Rect): void
}

/**
 * The look of what is known by an icon: it stands in for the missing icon of a stereotype, and has a box around it only
 * in the decoration forms.
 */
export function OwnIconMixin<B extends new (...args: any[]) => UMLGeneralNodeView>(Base: B, icon: Icon) {
  return class extends Base {
    iconRatio = (icon.width / icon.height) * 100

    sizeAsIconicForm(canvas: Canvas, showLabel: boolean): void {
      if (this.hasStereotypeIcon()) super.sizeAsIconicForm(canvas, showLabel)
      else this.sizeWithIcon(canvas, icon.width, icon.height)
    }

    drawShadowAsDecorationForm(canvas: Canvas, _showLabel: boolean): void {
      shade(canvas, box, this.mainRect)
    }

    drawCommon(canvas: Canvas): void {
      if (isDecorated(this)) super.drawCommon(canvas)
    }

    drawIcon(canvas: Canvas, rect: Rect): void {
      if (this.hasStereotypeIcon()) super.drawIcon(canvas, rect)
      else icon.draw(canvas, rect, this)
    }
  }
}
