/*
 * Shows constraints with a lower and an upper bound as text in braces, and draws the figures that
 * go with them. Both views with such a text build it by the same function on each update, before
 * the inherited update runs. The duration arrow is described once, as if it stood upright, and is
 * turned on its side for a timing diagram. Its sizing and its drawing both ask which way it lies,
 * so they have to get the same answer.
 */
import { type Canvas, EdgeView, isA, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { addNodeLabel, bindModel, Inseparable, setText } from 'tessaly/notation/parts.js'
import * as sizes from './constants.js'

/**
 * An empty bound is shown by its word: a min of '2' without a max gives {2..max}.
 */
const textOf = ({ min, max }: Made.UMLTimeConstraint) => `{${min || 'min'}..${max || 'max'}}`

export class UMLTimeConstraintView extends LabelView {
  declare model: Made.UMLTimeConstraint | null

  selectable = View.SK_YES
  sizable = NodeView.SZ_NONE

  update(canvas: Canvas): void {
    if (this.model) setText(this, textOf(this.model))
    super.update(canvas)
  }
}

/** Leads straight from what is constrained to the text of the constraint. */
export class UMLTimeConstraintLinkView extends Inseparable(EdgeView) {
  givesWay = false

  /**
   * Refuses every view at both ends.
   */
  canConnectTo(_view: View, _isTail: boolean): boolean {
    return false
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const { tail, points } = this
    // The first point is the one at the tail. Only its height changes, to the middle of the
    // segment, so this has to follow the inherited arrangement, whose x it keeps.
    if (isA(tail, 'UMLTimeSegmentView')) points.points[0].y = Math.round((tail as NodeView).getCenter().y)
  }
}

export interface UMLDurationConstraintView extends Fields.UMLDurationConstraintView {}

/** An arrow with two heads between two bars, along the diagram's axis of time. */
export class UMLDurationConstraintView extends Inseparable(NodeView) {
  declare model: Made.UMLDurationConstraint | null

  constructor() {
    super()
    this.nameLabel = addNodeLabel(this, (3 * Math.PI) / 4, 20)
  }

  /**
   * Asked afresh at each use, so the answer is that of the diagram which holds the view at that
   * time.
   */
  get #isLevel(): boolean {
    return isA(this.getDiagram(), 'UMLTimingDiagram')
  }

  update(canvas: Canvas): void {
    if (this.model) {
      setText(this.nameLabel, textOf(this.model))
      bindModel(this.nameLabel, this.model)
    }
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    const size = [sizes.DURATION_CONSTRAINT_MIN_WIDTH, sizes.DURATION_CONSTRAINT_MIN_HEIGHT]
    // The constants describe the upright arrow, so a level one swaps width and height.
    if (this.#isLevel) size.reverse()
    ;[this.minWidth, this.minHeight] = size
    // The user may change only the length along the axis. The breadth is put back to its minimum
    // at each sizing.
    this.sizable = this.#isLevel ? NodeView.SZ_HORZ : NodeView.SZ_VERT
    if (this.#isLevel) this.height = this.minHeight
    else this.width = this.minWidth
  }

  drawObject(canvas: Canvas): void {
    const { left, top } = this
    const [right, bottom] = [this.getRight(), this.getBottom()]
    const tip = sizes.DURATION_CONSTRAINT_ARROW_SIZE
    // Takes coordinates as for an upright arrow, x across it and y along it, and swaps them for a
    // level one.
    const line = (x1: number, y1: number, x2: number, y2: number) =>
      this.#isLevel ? canvas.line(y1, x1, y2, x2) : canvas.line(x1, y1, x2, y2)
    const [from, to, near, far] = this.#isLevel ? [left, right, top, bottom] : [top, bottom, left, right]
    const middle = Math.round((near + far) / 2)
    line(middle, from, middle, to)
    // Each end gets a bar over the full breadth and two strokes that open towards the middle. With
    // a tip of 4, an arrow from 10 to 50 has strokes that end at 18 and at 42, each 4 away from
    // the middle line.
    for (const [end, inwards] of [
      [from, 2 * tip],
      [to, -2 * tip],
    ]) {
      line(near, end, far, end)
      line(middle, end, middle - tip, end + inwards)
      line(middle, end, middle + tip, end + inwards)
    }
  }
}
