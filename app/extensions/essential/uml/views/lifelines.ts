/*
 * Picks a figure for the head of a lifeline by the type of the role it represents, and sizes and
 * draws the head with it. The choice is made in the update and kept; sizing and drawing only read
 * it, so a change of type shows after the next update. While no figure is kept, which is also so
 * when the head has a stereotype icon of its own, these methods hand over to the inherited ones.
 */
import { type Canvas, isA, Rect } from 'tessaly/core/core.js'
import { box } from 'tessaly/core/views/figures.js'
import { Inseparable, takeLook } from 'tessaly/notation/parts.js'
import type { UMLLifeline } from '../model/index.js'
import { artifactIcon } from './artifact-shape.js'
import { componentIcon } from './component-shape.js'
import { MULTI_INSTANCE_MARGIN } from './constants.js'
import { isIconic, UMLGeneralNodeView } from './general-node.js'
import { ballIcon } from './interface.js'
import { nodeIcon } from './node-shape.js'
import type { Icon } from './own-icon.js'
import { drawStereotypeIcon, sizeOf } from './stereotype-icon.js'
import { smallUseCase, stickFigure } from './use-case.js'

/**
 * Searched from the top, and the first match wins, so the order matters for a type that is of more
 * than one of these kinds.
 */
const icons: [kind: string, icon: Icon][] = [
  ['UMLActor', stickFigure],
  ['UMLUseCase', smallUseCase],
  ['UMLInterface', ballIcon],
  ['UMLArtifact', artifactIcon],
  ['UMLComponent', componentIcon],
  ['UMLNode', nodeIcon],
]

/** What stands for a lifeline whose role has that type: the figure of such elements, or the icon of its stereotype. */
export function iconOfType(type: any): Icon | null {
  // Without a match the empty array leaves the icon undefined, and only then does the stereotype's
  // image count.
  const [, icon] = icons.find(([kind]) => isA(type, kind)) ?? []
  const image = icon ? null : type?.stereotype?.icon
  // A known kind returns its figure here, since its image is null. An image with neither content
  // nor picture gives null.
  if (!image?.content && !image?.image) return icon ?? null
  const [width, height] = sizeOf(image)
  // This icon has no small variant, so the decoration form falls back on the inherited drawing.
  return { width, height, draw: (canvas, rect, view) => drawStereotypeIcon(view, canvas, rect, image) }
}

/** The head of a lifeline. Its box, the main rectangle, may be smaller than the view. */
export class LifelineHeadView extends Inseparable(UMLGeneralNodeView) {
  declare model: UMLLifeline | null

  /** Stands in for the missing icon of a stereotype. */
  #icon: Icon | null = null

  constructor() {
    super()
    takeLook(this, 'uml.lifeline')
  }

  get typeOfRole(): any {
    return this.model?.represent?.type
  }

  getNameLabelText(): string {
    // The view itself serves as the options for the text. A model has to be set by now, as null is
    // not caught here.
    return this.model!.getString(this)
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    this.#icon = this.hasStereotypeIcon() ? null : iconOfType(this.typeOfRole)
    // Width in percent of the height: a figure of 30 by 40 gives 75. Without one the ratio is that
    // of a square.
    this.iconRatio = this.#icon ? (this.#icon.width / this.#icon.height) * 100 : 100
  }

  sizeAsIconicForm(canvas: Canvas, showLabel: boolean): void {
    if (this.#icon) this.sizeWithIcon(canvas, this.#icon.width, this.#icon.height)
    else super.sizeAsIconicForm(canvas, showLabel)
  }

  arrangeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    this.arrangeInMiddle(canvas)
  }

  drawCommon(canvas: Canvas): void {
    if (isIconic(this)) return
    const { x1, y1, x2, y2 } = this.mainRect
    if (this.model?.isMultiInstance) {
      const margin = MULTI_INSTANCE_MARGIN
      // The second box lies to the right and below. It is drawn first, so that the head comes to
      // lie over it.
      box.outline(canvas, new Rect(x1 + margin, y1 + margin, x2 + margin, y2 + margin))
    }
    super.drawCommon(canvas)
  }

  drawIcon(canvas: Canvas, rect: Rect): void {
    if (this.#icon) this.#icon.draw(canvas, rect, this)
    else super.drawIcon(canvas, rect)
  }

  drawDecorationIcon(canvas: Canvas, rect: Rect): void {
    if (this.#icon?.drawSmall) this.#icon.drawSmall(canvas, rect)
    else super.drawDecorationIcon(canvas, rect)
  }
}
