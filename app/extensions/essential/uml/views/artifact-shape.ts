/*
 * Gives artifacts the look of a page, both as an icon of its own and as a mixin that puts it into
 * the iconic form of a general node. Size, shadow and drawing rest on the same figure, so they
 * stay in step.
 */
import type { Canvas, Rect } from 'tessaly/core/core.js'
import { page, paint, shade } from 'tessaly/core/views/figures.js'
import { ARTIFACT_ICON_MINHEIGHT, ARTIFACT_ICON_MINWIDTH, ARTIFACT_RATIO_PERCENT } from './constants.js'
import type { UMLGeneralNodeView } from './general-node.js'
import type { Icon } from './own-icon.js'

/**
 * The fold is three tenths of the width, so 15 on a page 50 wide.
 */
const artifact = page(rect => rect.getWidth() * 0.3)

export const artifactIcon: Icon = {
  width: ARTIFACT_ICON_MINWIDTH,
  height: ARTIFACT_ICON_MINHEIGHT,
  draw: (canvas, rect) => paint(canvas, artifact, rect),
}

/** The icon of artifacts and their instances is a page, whatever their stereotype. */
export function UMLArtifactViewMixin<B extends new (...args: any[]) => UMLGeneralNodeView>(Base: B) {
  return class extends Base {
    static keyword = '«artifact»'

    iconRatio = ARTIFACT_RATIO_PERCENT
    /**
     * Keeps an icon of the stereotype from replacing the page.
     */
    showsStereotypeIcon = false

    sizeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      this.sizeWithIcon(canvas, artifactIcon.width, artifactIcon.height)
    }

    drawShadowAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
      shade(canvas, artifact, this.iconRect)
    }

    drawIcon(canvas: Canvas, rect: Rect): void {
      artifactIcon.draw(canvas, rect, this)
    }
  }
}
