/*
 * Draws the containers of an activity diagram (lanes, dashed regions, structured nodes) and the
 * named circles at which a flow breaks off and goes on elsewhere. The containers tell through
 * canContainViewKind what may be put into them. In a lane, update turns the name label, sizeObject
 * derives the least size of the lane from that of the label, arrangeObject places the label and
 * drawObject paints the band, so the later steps depend on label measures that are up to date.
 * Structured nodes take their compartments from UMLGeneralNodeView and share the rounded card of
 * actions, drawn with dashes.
 */
import { Canvas, isA, LabelView, NodeView } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, ellipse, inWidth, paint, shade } from 'tessaly/core/views/figures.js'
import { type Shape, ShapedNodeView } from 'tessaly/notation/named-views.js'
import { addPart, isKindOfAny, SIZE_AROUND_OTHERS, showText, takeLook } from 'tessaly/notation/parts.js'
import { card } from './activity.js'
import * as sizes from './constants.js'
import { drawSubmachineSign } from './flow-symbols.js'
import { UMLGeneralNodeView } from './general-node.js'

/**
 * Shared by the containers below. The structured node adds its own kind to this list, which is
 * what lets such nodes nest.
 */
const GROUPED_VIEWS = ['UMLActionView', 'UMLControlNodeView', 'UMLObjectNodeView', 'UMLFinalStateView']
const DASHED = [3]

/** Beside and above the name of a swimlane. */
const ASIDE = sizes.SWIMLANE_HEADER_LEFT_MARGIN
const ABOVE = sizes.SWIMLANE_HEADER_TOP_MARGIN

export interface UMLSwimlaneView extends Fields.UMLSwimlaneView {}

/** Open at its far end, with the name in a band at the near one. */
export class UMLSwimlaneView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.nameLabel.verticalAlignment = Canvas.AL_TOP
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...GROUPED_VIEWS)
  }

  /** How thick the band of the name is. */
  get header(): number {
    // The label of a horizontal lane runs vertically, so its minWidth is the thickness of the text
    // there, as minHeight is in a vertical lane. Margins of ABOVE on both sides match the offset
    // that arrangeObject gives the label.
    return (this.isVertical ? this.nameLabel.minHeight : this.nameLabel.minWidth) + 2 * ABOVE
  }

  update(canvas: Canvas): void {
    const { model, nameLabel } = this
    if (model) showText(nameLabel, (model as any).name)
    // Chosen anew in every update, so the name turns together with the lane when isVertical
    // changes.
    nameLabel.direction = this.isVertical ? LabelView.DK_HORZ : LabelView.DK_VERT
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    const { minWidth, minHeight } = this.nameLabel
    // Brings both directions to one pair of measures: across the lane and along it. A vertical
    // lane with a label of 80 by 12 gives across 80 and along 12. The turned label of a horizontal
    // lane measures 12 by 80 and gives the same pair, which the assignment below swaps back into
    // width and height.
    const [across, along] = this.isVertical ? [minWidth, minHeight] : [minHeight, minWidth]
    const width = Math.max(across + 2 * ASIDE, sizes.SWIMLANE_VERT_MINWIDTH)
    const length = Math.max(along + 2 * ABOVE, sizes.SWIMLANE_VERT_MINHEIGHT)
    Object.assign(
      this,
      this.isVertical ? { minWidth: width, minHeight: length } : { minWidth: length, minHeight: width },
    )
  }

  arrangeObject(canvas: Canvas): void {
    const { left, top, width, height, nameLabel } = this
    const { minWidth, minHeight } = nameLabel
    // The label spans the full breadth of the lane, so its own alignment decides where the text
    // stands across it.
    if (this.isVertical) Object.assign(nameLabel, { left, top: top + ABOVE, width, height: minHeight })
    else Object.assign(nameLabel, { left: left + ABOVE, top, width: minWidth, height })
    nameLabel.arrange(canvas)
  }

  drawObject(canvas: Canvas): void {
    const { left, top, right, bottom } = this
    // Cut down to the band of the name before painting, so the rest of the lane gets no fill.
    const place = this.getBoundingBox()
    if (this.isVertical) place.y2 = top + this.header
    else place.x2 = left + this.header
    inWidth(canvas, sizes.SWIMLANE_PEN_WIDTH, () => {
      paint(canvas, box, place)
      // These two sides belong to both directions. The third depends on the direction, and the end
      // without a line is the bottom of a vertical lane or the right of a horizontal one.
      canvas.line(left, top, left, bottom)
      canvas.line(left, top, right, top)
      if (this.isVertical) canvas.line(right, top, right, bottom)
      else canvas.line(left, bottom, right, bottom)
    })
  }
}

/** Left at once when a signal interrupts it. */
export class UMLInterruptibleActivityRegionView extends NodeView {
  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...GROUPED_VIEWS)
  }

  sizeObject(_canvas: Canvas): void {
    this.minWidth = this.minHeight = 30
  }

  drawObject(canvas: Canvas): void {
    // An outline without a fill.
    card.outline(canvas, this.getBoundingBox(), DASHED)
  }
}

const connector: Shape = {
  figure: ellipse,
  // The same least measure both ways, so the ellipse is a circle at its least size.
  least: () => [sizes.ACTIVITYEDGECONNECTOR_MINWIDTH, sizes.ACTIVITYEDGECONNECTOR_MINWIDTH],
  strokes(canvas, place, { model }) {
    canvas.textOut2(place, model.name, Canvas.AL_CENTER, Canvas.AL_MIDDLE)
  },
}

/** A flow goes on where another circle has the same name. */
export class UMLActivityEdgeConnectorView extends ShapedNodeView {
  getShape(): Shape {
    return connector
  }
}

export class UMLStructuredActivityNodeView extends UMLGeneralNodeView {
  static keyword = '«structured»'

  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.action')
    this.nameCompartment.stereotypeLabel.horizontalAlignment = Canvas.AL_LEFT
  }

  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...GROUPED_VIEWS, 'UMLStructuredActivityNodeView')
  }

  getNameLabelText(): string {
    const { name, subactivity } = this.model as any
    // A node "Pay" with the subactivity "Checkout" shows "Pay:Checkout". Anything but a
    // UMLActivity there leaves the plain name.
    return isA(subactivity, 'UMLActivity') ? `${name}:${subactivity.name}` : name
  }

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, card, this.mainRect)
  }

  drawShadowAsIconicForm(canvas: Canvas, showLabel: boolean): void {
    // drawObject paints the same card in both forms, so the shadow has to be the same, too.
    this.drawShadowAsCanonicalForm(canvas, showLabel)
  }

  drawObject(canvas: Canvas): void {
    const place = this.getBoundingBox()
    paint(canvas, card, place, DASHED)
    if ((this.model as any).subactivity) drawSubmachineSign(canvas, place)
  }
}

export class UMLExpansionRegionView extends UMLStructuredActivityNodeView {
  getStereotypeLabelText(): string {
    const region = this.model as any
    // The mode "parallel" gives «parallel», which takes the place of the region's own stereotype.
    // With a mode outside this list the stereotype shows.
    return ['parallel', 'iterative', 'stream'].includes(region.mode)
      ? `«${region.mode}»`
      : region.getStereotypeString()
  }
}
