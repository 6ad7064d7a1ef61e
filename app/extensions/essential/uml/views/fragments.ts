/*
 * Shows the framed and boxed parts of an interaction: fragments with their operands, references to
 * other interactions, state invariants and continuations. Data takes the same path in each:
 * `update` copies texts from the model into labels, `sizeObject` derives the minimum size from
 * what the labels need, and `arrangeObject` places the labels within the final bounds. The last
 * two have to use the same margins, or texts would stick out. A combined fragment also stacks its
 * operands below its tab, and their heights add up to its own.
 */
import { type Canvas, Font, isA, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, paint, roundBox } from 'tessaly/core/views/figures.js'
import { addPart, bindModel, Inseparable, setText, showText } from 'tessaly/notation/parts.js'
import type { UMLCombinedFragment } from '../model/index.js'
import { concat, enclose } from '../model/texts.js'
import { UMLListCompartmentView } from './compartments.js'
import * as sizes from './constants.js'
import { drawTab, UMLCustomFrameView } from './frames.js'

const PADDING = sizes.COMPARTMENT_TOP_PADDING

export interface UMLInteractionOperandView extends Fields.UMLInteractionOperandView {}

/** A part of a fragment, below a dashed line unless it is the first. */
export class UMLInteractionOperandView extends Inseparable(NodeView) {
  declare model: Made.UMLInteractionOperand | null

  selectable = View.SK_YES
  /**
   * Only the height is the user's to change. It counts towards the minimum height of the whole
   * fragment.
   */
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.parentStyle = true
    this.height = 30
    this.guardLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    // Put in before the base class updates, so that it already finds the new guard. A guard `x >
    // 0` reads `[x > 0]`.
    showText(this.guardLabel, enclose('[', this.model?.guard, ']'))
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    const { minWidth, minHeight } = this.guardLabel
    const [aside, above] = [
      sizes.INTERACTIONOPERAND_GUARD_HORZ_MARGIN,
      sizes.INTERACTIONOPERAND_GUARD_VERT_MARGIN,
    ]
    // The margin counts twice, once for each side, though `arrangeObject` uses it just for the
    // left and the top.
    this.minWidth = Math.max(minWidth + 2 * aside, sizes.INTERACTIONOPERAND_MINWIDTH)
    this.minHeight = Math.max(minHeight + 2 * above, sizes.INTERACTIONOPERAND_MINHEIGHT)
  }

  arrangeObject(_canvas: Canvas): void {
    const { guardLabel } = this
    guardLabel.left = this.left + sizes.INTERACTIONOPERAND_GUARD_HORZ_MARGIN
    guardLabel.top = this.top + sizes.INTERACTIONOPERAND_GUARD_VERT_MARGIN
    guardLabel.width = guardLabel.minWidth
  }

  drawObject(canvas: Canvas): void {
    // Asks for the place among the parent's views each time, so the lines stay right when operands
    // are added, removed or reordered.
    const isFirst = (this._parent as View).subViews[0] === this
    if (!isFirst) canvas.line(this.left, this.top, this.getRight() - 1, this.top, [10, 3])
  }
}

export class UMLInteractionOperandCompartmentView extends UMLListCompartmentView {
  static list = 'operands'
  static item = 'UMLInteractionOperandView'

  /**
   * Without padding or intervals the operands touch each other and the frame. The fragment's
   * `sizeObject` relies on this: it adds up bare heights.
   */
  _leftPadding = 0
  _rightPadding = 0
  _topPadding = 0
  _bottomPadding = 0
  _itemInterval = 0
}

export interface UMLCombinedFragmentView extends Fields.UMLCombinedFragmentView {}

/** Lies over what happens in it, which shows through, but gives way to that when clicked. */
export class UMLCombinedFragmentView extends Inseparable(UMLCustomFrameView) {
  declare model: UMLCombinedFragment | null

  /**
   * The other boxes here have 1 for both values. With 2 the fragment is drawn above them, and with
   * 0 it comes after them in selection.
   */
  zIndex = 2
  selectZIndex = 0

  constructor() {
    super()
    this.operandCompartment = addPart(this, new UMLInteractionOperandCompartmentView())
  }

  update(canvas: Canvas): void {
    const { model, operandCompartment } = this
    if (model) {
      bindModel(operandCompartment, model)
      showText(this.nameLabel, model.name)
      showText(this.frameTypeLabel, model.interactionOperator)
      // This flag also tells `sizeObject` and `arrangeObject` whether there are operands to reckon
      // with.
      operandCompartment.visible = model.operands.length > 0
    }
    super.update(canvas)
  }

  isOverlay(): boolean {
    return true
  }

  /** Below the tab. */
  #contentTop(): number {
    // Labels 14 and 12 high give 14 plus the padding above and below. Sizing and arranging both
    // use this, so the operands begin where the height assumes.
    return Math.max(this.nameLabel.height, this.frameTypeLabel.height) + 2 * PADDING
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    const { operandCompartment: operands } = this
    if (!operands.visible) return
    // An operand's height may be behind a minimum that has just grown, so the greater counts.
    // Heights of 30 and 80 with minimums of 45 and 40 add up to 125.
    const heights = operands.subViews.map(view =>
      Math.max((view as NodeView).height, (view as NodeView).minHeight),
    )
    // Replaces the frame's own minimum height, whereas the width below keeps the greater of the
    // two.
    this.minHeight = this.#contentTop() + heights.reduce((sum, height) => sum + height, 0)
    this.minWidth = Math.max(this.minWidth, operands.minWidth)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const { operandCompartment: operands, left, top, width } = this
    if (!operands.visible) return
    Object.assign(operands, { left, width, top: top + this.#contentTop() })
    // Comes after the compartment has got its place, so that the operands are laid out from the
    // new position.
    operands.arrange(canvas)
  }
}

export interface UMLInteractionUseView extends Fields.UMLInteractionUseView {}

/** What happens in another interaction, behind the word "ref". */
export class UMLInteractionUseView extends Inseparable(NodeView) {
  zIndex = 1
  selectZIndex = 1

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.frameTypeLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    const { nameLabel, frameTypeLabel, wordWrap } = this
    const model = this.model as any
    setText(frameTypeLabel, 'ref')
    frameTypeLabel.font.style = Font.FS_BOLD
    nameLabel.wordWrap = wordWrap
    // An action stands for the interaction that it targets. If there is none to show, the label
    // keeps its text.
    const shown = isA(model, 'UMLAction') ? model.target : model
    if (shown) setText(nameLabel, textOf(shown))
    super.update(canvas)
  }

  /** The cut corner of the tab is as wide as half its height. */
  #tabWidth(): number {
    const { minWidth, minHeight } = this.frameTypeLabel
    // A word 20 wide and 12 high with a padding of 4 would give 20 + 8 for the text and 20 / 2 for
    // the corner, 38 in all.
    return minWidth + 2 * PADDING + (minHeight + 2 * PADDING) / 2
  }

  sizeObject(_canvas: Canvas): void {
    const { nameLabel: name, frameTypeLabel: kind } = this
    // The padding is taken off the frame's minimum before it is added to the greatest, so that
    // `FRAME_MINHEIGHT` holds for the outer height.
    this.minHeight =
      Math.max(name.minHeight, kind.minHeight, sizes.FRAME_MINHEIGHT - 2 * PADDING) + 2 * PADDING
    this.minWidth = Math.max(this.#tabWidth() + name.minWidth + 2 * PADDING, sizes.FRAME_MINWIDTH)
  }

  arrangeObject(_canvas: Canvas): void {
    const { nameLabel: name, frameTypeLabel: kind, left, top } = this
    Object.assign(kind, { left: left + PADDING, top: top + PADDING, width: kind.minWidth })
    // One padding after the tab and one before the right edge: the two that `sizeObject` adds to
    // the name's width.
    Object.assign(name, { left: left + this.#tabWidth() + PADDING, top: top + PADDING })
    name.setRight(this.getRight() - PADDING)
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
    drawTab(canvas, this, this.left + this.#tabWidth(), this.frameTypeLabel.getBottom() + PADDING)
  }
}

/** `total = Pay(order): receipt` */
function textOf(shown: Made.UMLInteractionUse | Made.UMLInteraction): string {
  // An interaction has no arguments or return value to show, so its name is enough.
  if (!isA(shown, 'UMLInteractionUse')) return shown.name
  const { returnValueRecipient, refersTo, arguments: values, returnValue } = shown
  return concat(
    enclose('', returnValueRecipient?.name, ' = '),
    refersTo?.name,
    enclose('(', values, ')'),
    enclose(': ', returnValue),
  )
}

const soft = roundBox(() => sizes.STATE_ROUND)

/** A text in a soft box. */
function sizeAround(view: NodeView, { minWidth, minHeight }: NodeView): void {
  // Padding is added to the width alone; in height the label's own minimum has to do.
  view.minWidth = Math.max(minWidth + 2 * PADDING, sizes.STATEINVARIANT_MINWIDTH)
  view.minHeight = Math.max(minHeight, sizes.STATEINVARIANT_MINHEIGHT)
}

function fill({ left, top, width, height }: NodeView, label: NodeView): void {
  // The label gets the whole box, padding included.
  Object.assign(label, { left, top, width, height })
}

export interface UMLStateInvariantView extends Fields.UMLStateInvariantView {}

/** Stands on the line of its lifeline. */
export class UMLStateInvariantView extends Inseparable(NodeView) {
  declare model: Made.UMLStateInvariant | null

  zIndex = 1
  selectZIndex = 1
  /**
   * Sideways moves would be undone, since `arrangeObject` sets `left` from the lifeline.
   */
  movable = NodeView.MM_VERT

  constructor() {
    super()
    this.invariantLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    const invariant = this.model?.invariant as any
    // A model element is shown by its name and anything else in braces: `x > 0` becomes `{x > 0}`,
    // and a missing invariant `{}`.
    setText(this.invariantLabel, isA(invariant, 'UMLModelElement') ? invariant.name : `{${invariant ?? ''}}`)
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    sizeAround(this, this.invariantLabel)
  }

  arrangeObject(_canvas: Canvas): void {
    const line = (this._parent as any)?.linePart
    // Centres the box on the line: with the line at 200 and a width of 51, 174.5 is rounded to
    // 175. Under a parent without a `linePart` the box stays where it is.
    if (line) this.left = Math.round(line.left - this.width / 2)
    // Follows the change of `left`, or the label would stay at the old place.
    fill(this, this.invariantLabel)
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, soft, this.getBoundingBox())
  }
}

export interface UMLContinuationView extends Fields.UMLContinuationView {}

export class UMLContinuationView extends Inseparable(NodeView) {
  declare model: Made.UMLContinuation | null

  zIndex = 1
  selectZIndex = 1

  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    // Without a model the label keeps its last text.
    if (this.model) setText(this.nameLabel, this.model.name)
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    sizeAround(this, this.nameLabel)
  }

  arrangeObject(_canvas: Canvas): void {
    // Unlike an invariant, a continuation isn't tied to a line, so its own position is left alone.
    fill(this, this.nameLabel)
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, soft, this.getBoundingBox())
  }
}
