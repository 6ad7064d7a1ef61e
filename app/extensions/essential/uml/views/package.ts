/*
 * Draws packages as folders, a body with a tab at its upper left, and tells models and subsystems
 * apart by a sign in the tab. Sizing adds the height of the tab to that of the contents, and
 * arranging takes it off the main rectangle again, so that the contents lie in the body. Drawing
 * and the outline start from the whole bounding box instead. The line for containment is here as
 * well.
 */
import { type Canvas, EdgeView, Point, Rect, type View } from 'tessaly/core/core.js'
import { box, type Figure, paint, polygon, shade } from 'tessaly/core/views/figures.js'
import { isKindOfAny, showsAny, takeLook } from 'tessaly/notation/parts.js'
import { PACKAGE_MINHEIGHT, PACKAGE_MINWIDTH, PACKAGE_TAB_HEIGHT } from './constants.js'
import { isIconic, UMLGeneralNodeView } from './general-node.js'
import { OwnerLineView } from './ties.js'

/**
 * The tab takes two fifths of the width: between 10 and 110 it ends at 50.
 */
const tabRight = ({ x1, x2 }: Rect) => Math.round(x1 + ((x2 - x1) * 2) / 5)

/** A box with a tab. */
const folder: Figure = {
  fill: (canvas, rect) => forBoth(rect, part => box.fill(canvas, part)),
  outline: (canvas, rect, dash) => forBoth(rect, part => box.outline(canvas, part, dash)),
}

/** The same in one piece, for the lines that end there. */
const silhouette = polygon(rect => {
  const { x1, y1, x2, y2 } = rect
  // Has to equal the same sum in forBoth, or lines would end beside the tab that is drawn.
  const bottom = y1 + PACKAGE_TAB_HEIGHT - 1
  return [
    [x1, y1],
    [tabRight(rect), y1],
    [tabRight(rect), bottom],
    [x2, bottom],
    [x2, y2],
    [x1, y2],
  ]
})

function forBoth(rect: Rect, draw: (part: Rect) => void): void {
  const { x1, y1, x2, y2 } = rect
  const bottom = y1 + PACKAGE_TAB_HEIGHT - 1
  draw(new Rect(x1, y1, tabRight(rect), bottom))
  // The body starts at the very height where the tab ends, so that the two boxes share an edge.
  draw(new Rect(x1, bottom, x2, y2))
}

export class UMLPackageView extends UMLGeneralNodeView {
  /** The lines of the sign in the tab, from the tab's upper right corner. */
  static sign: [x: number, y: number][][] = []

  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.package')
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(
      kind,
      'UMLClassifierView',
      'UMLPackageView',
      'UMLObjectView',
      'UMLArtifactInstanceView',
      'UMLComponentInstanceView',
      'UMLNodeInstanceView',
    )
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    this.minWidth = Math.max(this.minWidth, PACKAGE_MINWIDTH)
    // The least height holds for tab and body together. With a tab of 15, contents of 40 need 55,
    // and the least height counts only if it is greater.
    this.minHeight = Math.max(this.minHeight + PACKAGE_TAB_HEIGHT, PACKAGE_MINHEIGHT)
  }

  /** The main rectangle is the body without the tab. */
  arrangeCommon(canvas: Canvas): void {
    super.arrangeCommon(canvas)
    // The iconic form has no tab to leave out.
    if (!isIconic(this)) this.mainRect.y1 += PACKAGE_TAB_HEIGHT
  }

  getOutline(): Point[] | null {
    // The corners are those of the folder, so they hold only for the forms that draw one.
    return isIconic(this) ? null : silhouette.corners!(this.getBoundingBox())
  }

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, folder, this.getBoundingBox())
  }

  /**
   * Empty, so that no inherited box joins the folder, which the canonical and the decoration form
   * paint themselves.
   */
  drawCommon(_canvas: Canvas): void {}

  drawAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    const rect = this.getBoundingBox()
    paint(canvas, folder, rect)
    // Read from the actual class, so that a derived one gets its own sign. The empty list of the
    // plain package draws nothing.
    const { sign } = this.constructor as typeof UMLPackageView
    for (const line of sign) {
      // Negative x leads to the left from the right edge of the tab. If that is at 50 and the top
      // at 20, the point -9, 3 lands at 41, 23.
      canvas.polyline(line.map(([x, y]) => new Point(tabRight(rect) + x, rect.y1 + y)))
    }
  }

  drawAsDecorationForm(canvas: Canvas, showLabel: boolean): void {
    // The folder has to come first, since its fill would cover the decoration.
    this.drawAsCanonicalForm(canvas, showLabel)
    super.drawAsDecorationForm(canvas, showLabel)
  }
}

export class UMLModelView extends UMLPackageView {
  /** A triangle. */
  static sign: [number, number][][] = [
    [
      [-9, 3],
      [-15, 10],
      [-3, 10],
      [-9, 3],
    ],
  ]

  constructor() {
    super()
    takeLook(this, 'uml.model')
  }
}

export class UMLSubsystemView extends UMLPackageView {
  /** A fork with two prongs. */
  static sign: [number, number][][] = [
    [
      [-8, 3],
      [-8, 7],
    ],
    [
      [-11, 11],
      [-11, 7],
      [-5, 7],
      [-5, 11],
    ],
  ]

  constructor() {
    super()
    takeLook(this, 'uml.subsystem')
  }
}

export class UMLContainmentView extends OwnerLineView {
  headEndStyle = EdgeView.ES_CIRCLE_PLUS

  canConnectTo(view: View, isTail: boolean): boolean {
    // Adds a condition to the inherited one; both have to hold.
    return showsAny(view, 'UMLModelElement') && super.canConnectTo(view, isTail)
  }
}
