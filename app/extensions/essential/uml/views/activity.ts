/*
 * Draws the nodes that flows run through: actions in their several figures, the pins and expansion
 * nodes on their borders, and object nodes. A pin finds its side by comparing its edges with the
 * box of its container, and that side then decides its arrow or the direction of its cells. An
 * action picks a figure by its kind, and the same figure governs the room for texts, the outline,
 * the shadow and the painting, so a change to one of these has to be carried through the others.
 * Time events go their own way, as an hourglass with the texts below.
 */
import { type Canvas, isA, NodeView, Point, Rect } from 'tessaly/core/core.js'
import { box, type Figure, paint, polygon, roundBox, shade } from 'tessaly/core/views/figures.js'
import {
  drawArrowIn,
  oppositeWay,
  sidePoint,
  straightPoint,
  touchesBorder,
  type Way,
  wayOut,
} from 'tessaly/notation/border.js'
import { setText, takeLook } from 'tessaly/notation/parts.js'
import type { UMLAction, UMLObjectNode, UMLParameter } from '../model/index.js'
import * as sizes from './constants.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { drawSubmachineSign, SignView, SUBMACHINE_SIGN } from './flow-symbols.js'
import { UMLGeneralNodeView } from './general-node.js'

const PIN = sizes.PIN_MINWIDTH
const everything = { showType: true, showMultiplicity: true, showProperty: true }

export type Position = 'top' | 'bottom' | 'left' | 'right' | 'else'

/** Keeps to the border of its action. */
export class UMLPinView extends UMLFloatingNodeView {
  /**
   * The size comes from sizeObject and arrange, not from dragging.
   */
  sizable = NodeView.SZ_NONE

  /** The side of its action on which it sits. */
  getPosition(canvas: Canvas): Position {
    if (!this.containerView) return 'else'
    const outer = this.containerView.getBoundingBox(canvas)
    // Half a pin of tolerance. With PIN at 10, a bottom edge at 96 is 4 away from an upper border
    // at 100, so the pin counts as sitting on top. Top and bottom are tested first and therefore
    // win at a corner.
    const isNear = (a: number, b: number) => Math.abs(a - b) <= PIN / 2
    if (isNear(this.bottom, outer.y1)) return 'top'
    if (isNear(this.top, outer.y2)) return 'bottom'
    if (isNear(this.right, outer.x1)) return 'left'
    return isNear(this.left, outer.x2) ? 'right' : 'else'
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    this.showFeature(everything, true)
  }

  sizeObject(canvas: Canvas): void {
    this.minWidth = this.minHeight = PIN
    // A width of 0 marks a pin that has not been placed yet. #leanOn sets the width, so a later
    // pass does not move the pin again.
    const isNew = this.width === 0
    if (isNew && this.containerView) this.#leanOn(this.containerView.getBoundingBox(canvas))
  }

  /** Goes from where it was put to the border of its action, straight if it touches that, and stands outside. */
  #leanOn(outer: Rect): void {
    const { left, top } = this
    // Reaches half a pin before the given point and a whole pin beyond it, so a point set down
    // close to the border counts as touching it.
    const around = new Rect(left - PIN / 2, top - PIN / 2, left + PIN, top + PIN)
    const lead = touchesBorder(outer, around) ? straightPoint : sidePoint
    const { x, y } = lead(outer, new Point(left, top))
    const isBeside = x <= outer.x1 || x >= outer.x2
    // At the near border the pin is moved back to stand outside: with PIN at 10 and the border at
    // 100 it starts at 91 and overlaps the border by one unit. At the far border it starts on the
    // border itself.
    const outside = (at: number, start: number) => (at <= start ? at - PIN + 1 : at)
    // On the axis that leaves the border the pin is put outside; along the border it is centred on
    // the point.
    this.left = isBeside ? outside(x, outer.x1) : x - PIN / 2
    this.top = isBeside ? y - PIN / 2 : outside(y, outer.y1)
    this.width = this.height = PIN
  }

  arrange(canvas: Canvas): void {
    if (this.containerView) {
      const outer = this.containerView.getBoundingBox(canvas)
      // A pin that still touches the border stays where it is. One that lost touch, say because
      // the action was moved or resized, is brought back to the border from its centre.
      if (!touchesBorder(outer, this.getBoundingBox())) {
        const { x, y } = this.getCenter()
        const p = sidePoint(outer, new Point(Math.floor(x), Math.floor(y)))
        this.left = p.x > outer.x1 ? p.x : p.x - PIN + 1
        this.top = p.y > outer.y1 ? p.y : p.y - PIN + 1
      }
      // Taken from the least size in every pass, so the pin follows when sizeObject changes its
      // measures, as it does for an expansion node that gets to another side.
      Object.assign(this, { width: this.minWidth, height: this.minHeight })
    }
    super.arrange(canvas)
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }

  drawArrow(canvas: Canvas, way: Way): void {
    drawArrowIn(canvas, this.getBoundingBox(), way)
  }
}

export class UMLInputPinView extends UMLPinView {
  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    // The position "else" leads to no way, so a pin away from the border is a plain box.
    const way = wayOut[this.getPosition(canvas)]
    // The reverse of the way out, since an input points into the action.
    if (way) this.drawArrow(canvas, oppositeWay[way])
  }
}

export class UMLOutputPinView extends UMLPinView {
  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const way = wayOut[this.getPosition(canvas)]
    if (way) this.drawArrow(canvas, way)
  }
}

/** A row of four cells. */
export class UMLExpansionNodeView extends UMLPinView {
  sizeObject(canvas: Canvas): void {
    // Has to come first: it puts a new node at the border, and getPosition below reads the side
    // from that place.
    super.sizeObject(canvas)
    const position = this.getPosition(canvas)
    // The row runs along the border: 4 * PIN wide and PIN high at the top or bottom, the reverse
    // at the left or right. Away from the border both measures are PIN.
    this.minWidth = position === 'top' || position === 'bottom' ? 4 * PIN : PIN
    this.minHeight = position === 'left' || position === 'right' ? 4 * PIN : PIN
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const { left, top, right, bottom, width, height } = this
    // Three lines part four cells, across the longer side. A square node gets none, as neither
    // condition holds.
    for (const place of [PIN, 2 * PIN, 3 * PIN]) {
      if (width > height) canvas.line(left + place, top, left + place, bottom)
      else if (height > width) canvas.line(left, top + place, right, top + place)
    }
  }
}

/**
 * Shared as one object, not made per view: UMLActionView compares its figure with this very one to
 * know that no room for a point is needed.
 */
export const card = roundBox(() => sizes.ACTION_ROUND)

/** How far a signal points to the side. */
const tipOf = (height: number) => height / 4

/**
 * Pointed at the right. A height of 40 gives a tip of 10, so the upper and lower sides end 10
 * before x2 and meet at x2 at half the height.
 */
const sending = polygon(rect => {
  const { x1, y1, x2, y2 } = rect
  const tip = tipOf(rect.getHeight())
  return [
    [x1, y1],
    [x1, y2],
    [x2 - tip, y2],
    [x2, (y1 + y2) / 2],
    [x2 - tip, y1],
  ]
})

/**
 * Notched at the left by the same measure by which a sent signal is pointed.
 */
const accepting = polygon(rect => {
  const { x1, y1, x2, y2 } = rect
  return [
    [x1, y1],
    [x2, y1],
    [x2, y2],
    [x1, y2],
    [x1 + tipOf(rect.getHeight()), (y1 + y2) / 2],
  ]
})

/**
 * The order of the corners makes the shape: going from upper right to lower left and ending at
 * lower right, the sides cross in the middle and leave two triangles.
 */
const hourglass = polygon(({ x1, y1, x2, y2 }) => [
  [x1, y1],
  [x2, y1],
  [x1, y2],
  [x2, y2],
])

/**
 * A kind missing here gets the card. That includes time events, for which drawObject paints the
 * hourglass before this figure would be used.
 */
const figures: Record<string, Figure> = {
  sendSignal: sending,
  acceptSignal: accepting,
  acceptEvent: accepting,
}

/** The room for the sign of a called activity. */
const RAKE = 15
const HOURGLASS = sizes.ICONICVIEW_ICONMINWIDTH

/**
 * With x2 at 100 and y1 at 0, the middle line stands at 90 from 5 to 20, the crossbar lies at 13
 * from 85 to 95, and the outer prongs go down from its ends to 20. It thus begins 15 from the
 * right edge, which is the room that RAKE keeps free.
 */
function drawRake(canvas: Canvas, { x2, y1 }: Rect): void {
  canvas.line(x2 - 10, y1 + 5, x2 - 10, y1 + 20)
  canvas.line(x2 - 15, y1 + 13, x2 - 5, y1 + 13)
  for (const x of [x2 - 15, x2 - 5]) canvas.line(x, y1 + 13, x, y1 + 20)
}

export class UMLActionView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.action')
  }

  get #action(): UMLAction {
    return this.model as unknown as UMLAction
  }

  get #figure(): Figure {
    return figures[this.#action.kind] ?? card
  }

  get #callsActivity(): boolean {
    return this.#action.kind === 'callBehavior' && isA(this.#action.target, 'UMLActivity')
  }

  /** What an action without a name calls stands for it. */
  getNameLabelText(): string {
    const { name, kind, subactivity, target } = this.#action
    // A subactivity comes before a call, and its name is added even if the action's own is blank.
    if (isA(subactivity, 'UMLActivity')) return `${name}:${subactivity!.name}`
    const isCall =
      (kind === 'callOperation' && isA(target, 'UMLOperation')) ||
      (kind === 'callBehavior' && isA(target, 'UMLBehavior'))
    // A name of mere spaces counts as none, so the name of the called operation or behavior shows
    // instead.
    return isCall && !name.trim() ? (target as any).name : name
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { name, kind, subactivity, target } = (this.model ?? {}) as Partial<UMLAction>
    // Without a model the kind is undefined and the method ends here, before the name is read.
    if (isA(subactivity, 'UMLActivity') || kind !== 'callOperation' || !isA(target, 'UMLOperation')) return
    // An unnamed call already shows the operation as its name, so it is not repeated in
    // parentheses.
    if (!name!.trim()) return
    const { namespaceLabel } = this.nameCompartment
    namespaceLabel.visible = true
    const names = [target!._parent, target].map(each => (each as any).name)
    // An action "Pay" that calls the operation "charge" of "Account" shows "(Account::charge)".
    // Empty names are dropped, which avoids a stray "::".
    setText(namespaceLabel, `(${names.filter(Boolean).join('::')})`)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    const { kind, subactivity } = this.#action
    const { x, y } = this.getSizeOfAllCompartments(canvas)
    if (kind === 'timeEvent') {
      // The texts stand below the hourglass, so heights add up while the wider of the two sets the
      // width.
      this.minWidth = Math.max(x, HOURGLASS)
      this.minHeight = HOURGLASS + y
    } else {
      this.minHeight = Math.max(y + (subactivity ? SUBMACHINE_SIGN : 0), sizes.ACTION_MINHEIGHT)
      // The tip grows with the height, so minHeight has to be known first, and a figure stretched
      // beyond it needs the larger tip. At a height of 80 the tip is 20, and texts 100 wide need
      // 120.
      const tip = this.#figure === card ? 0 : tipOf(Math.max(this.height, this.minHeight))
      this.minWidth = Math.max(x + (kind === 'callBehavior' ? RAKE : tip), sizes.ACTION_MINWIDTH)
    }
  }

  /** The main rectangle is what signs and points leave for the texts. */
  arrangeCommon(canvas: Canvas): void {
    super.arrangeCommon(canvas)
    // Taken off after the call to super, and by the same amounts that sizeObject added, so texts
    // keep clear of the rake, the point and the notch.
    if (this.#callsActivity) this.mainRect.x2 -= RAKE
    if (this.#figure === sending) this.mainRect.x2 -= tipOf(this.height)
    if (this.#figure === accepting) this.mainRect.x1 += tipOf(this.height)
  }

  arrangeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    this.arrangeInMiddle(canvas, this.#action.subactivity ? SUBMACHINE_SIGN : 0)
  }

  /** It shows no icon that would need room beside the name. */
  arrangeAsDecorationForm(canvas: Canvas, showLabel: boolean): void {
    this.arrangeAsCanonicalForm(canvas, showLabel)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    // drawObject paints the hourglass in iconRect, so a time event is arranged as an icon whatever
    // form was chosen for it.
    if (this.#action.kind === 'timeEvent') this.arrangeAsIconicForm(canvas, false)
  }

  getOutline(): Point[] | null {
    return this.#figure.corners?.(this.getBoundingBox()) ?? null
  }

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    // A time event casts no shadow, as the card that would be its figure is never painted.
    if (this.#action.kind !== 'timeEvent') shade(canvas, this.#figure, this.getBoundingBox())
  }

  drawShadowAsIconicForm(canvas: Canvas, showLabel: boolean): void {
    this.drawShadowAsCanonicalForm(canvas, showLabel)
  }

  drawObject(canvas: Canvas): void {
    if (this.#action.kind === 'timeEvent') {
      paint(canvas, hourglass, this.iconRect)
      return
    }
    const place = this.getBoundingBox()
    paint(canvas, this.#figure, place)
    if (this.#action.subactivity) drawSubmachineSign(canvas, place)
    if (this.#callsActivity) drawRake(canvas, place)
  }
}

export class UMLObjectNodeView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.objectnode')
  }

  getNameLabelText(): string {
    return (this.model as unknown as UMLObjectNode).getString()
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { inStates = [] } = (this.model ?? {}) as Partial<UMLObjectNode>
    // Without states the label stays as super.update left it. With "paid" and "sent" it reads
    // "[paid, sent]".
    if (inStates.length === 0) return
    const { namespaceLabel } = this.nameCompartment
    namespaceLabel.visible = true
    setText(namespaceLabel, `[${inStates.map(({ name }) => name).join(', ')}]`)
  }

  /** An icon stands in the box, too. */
  drawCommon(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}

export class UMLCentralBufferNodeView extends UMLObjectNodeView {
  static keyword = '«centralBuffer»'
}

export class UMLDataStoreNodeView extends UMLObjectNodeView {
  static keyword = '«datastore»'
}

export class UMLActivityParameterNodeView extends UMLObjectNodeView {
  getNameLabelText(): string {
    const { name, parameter } = this.model as unknown as Made.UMLActivityParameterNode
    // The parameter speaks for the node if the node's own name is blank. No parameter, or an empty
    // text from it, leads on to the usual text of an object node.
    const shown = !name.trim() && (parameter as UMLParameter | null)?.getString(everything)
    return shown || super.getNameLabelText()
  }
}

/** Where flows begin, end, part and meet. */
export class UMLControlNodeView extends SignView {}
