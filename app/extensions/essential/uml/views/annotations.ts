// The views that every diagram of every notation offers.
import {
  type Canvas,
  type Diagram,
  EdgeView,
  Font,
  type Hyperlink,
  LabelView,
  NodeView,
  pictures,
  type View,
} from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, crossedBox, ellipse, type Figure, page, paint, roundBox } from 'tessaly/core/views/figures.js'
import { joinViews } from 'tessaly/notation/creation-steps.js'
import { addPart, setText, takeLook } from 'tessaly/notation/parts.js'
import { TextBlockView } from 'tessaly/notation/text-block.js'
import type { UMLConstraint } from '../model/index.js'
import * as sizes from './constants.js'
import { OwnerLineView } from './ties.js'

const PADDING = sizes.COMPARTMENT_LEFT_PADDING

export interface HyperlinkView extends Fields.HyperlinkView {}

/** The word "link" beside what it leads to. */
export class HyperlinkView extends NodeView {
  declare model: Hyperlink | null

  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
    this.typeLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { model, nameLabel, typeLabel } = this
    typeLabel.font.style = Font.FS_BOLD
    setText(typeLabel, 'link')
    // The address shows when there is no reference or its name is missing. Without a model the
    // label keeps its last text.
    if (model) setText(nameLabel, model.reference?.name ?? model.url)
  }

  sizeObject(canvas: Canvas): void {
    const { nameLabel, typeLabel } = this
    // Four paddings: one before the word, two between the labels and one after the name. With a
    // padding of 5, labels 24 and 60 wide need 104. arrangeObject spends the same amounts, so the
    // two have to change together.
    this.minWidth = Math.max(typeLabel.minWidth + nameLabel.minWidth + 4 * PADDING, sizes.HYPERLINK_MINWIDTH)
    this.minHeight = Math.max(typeLabel.minHeight + 2 * PADDING, sizes.HYPERLINK_MINHEIGHT)
    super.sizeObject(canvas)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    let left = this.left + PADDING
    // The order counts, as the place of the name follows from the right edge of the word before
    // it.
    for (const label of [this.typeLabel, this.nameLabel]) {
      label.left = left
      label.top = this.top + PADDING
      label.width = label.minWidth
      left = label.getRight() + 2 * PADDING
    }
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
    // One padding after the word, which is the middle of the gap of two paddings that
    // arrangeObject leaves.
    const middle = Math.round(this.typeLabel.getRight() + PADDING)
    canvas.line(middle, this.top, middle, this.getBottom())
  }
}

export interface UMLCustomTextView extends Fields.UMLCustomTextView {}

/** A text of several lines. An empty one is only a small gap. */
export class UMLCustomTextView extends TextBlockView {
  static least = [sizes.CUSTOM_TEXT_MINWIDTH, sizes.CUSTOM_TEXT_MINHEIGHT]

  getText(): string {
    return this.text
  }
}

export class UMLTextBoxView extends UMLCustomTextView {
  drawObject(canvas: Canvas): void {
    // Painted before the text, which the fill would otherwise cover.
    paint(canvas, box, this.getBoundingBox())
    super.drawObject(canvas)
  }
}

const sheet = page(() => sizes.NOTE_FOLDING_SIZE)

export class UMLCustomNoteView extends UMLCustomTextView {
  /**
   * The same measure as the fold of the sheet, so lines of text stay clear of the folded corner.
   */
  rightPadding = sizes.NOTE_FOLDING_SIZE

  constructor() {
    super()
    takeLook(this, 'uml.note')
  }

  drawObject(canvas: Canvas): void {
    const place = this.getBoundingBox()
    place.x2 -= 1
    place.y2 -= 1
    paint(canvas, sheet, place)
    super.drawObject(canvas)
  }
}

/** The first line of a constraint that has a meaning for its owner, by the owner's field. */
const meanings: Record<string, string> = {
  preconditions: '«precondition»',
  postconditions: '«postcondition»',
  bodyConditions: '«bodyCondition»',
  localPreconditions: '«localPrecondition»',
  localPostconditions: '«localPostcondition»',
}

/** Shows the text of its constraint. */
export class UMLConstraintView extends UMLCustomNoteView {
  declare model: UMLConstraint | null

  update(_canvas: Canvas): void {
    const { model } = this
    // A specification that is not a string leaves the text as it was.
    if (typeof model?.specification !== 'string') return
    const meaning = meanings[model.getParentField() ?? '']
    const lines = [model.getStereotypeString(), meaning, `{${model.specification}}`]
    // A precondition "x > 0" without a stereotype gives two lines: «precondition» and {x > 0}.
    // Parts that are empty or unknown take up no line.
    setText(this, lines.filter(Boolean).join('\n'))
  }

  /** It is joined to what it constrains. */
  getCompanions(diagram: Diagram): View[] {
    const owner = this.model?._parent
    // Every view of the owner in this diagram gets its own link. The test for a model keeps views
    // without one from matching a constraint that has no owner.
    return diagram.ownedViews
      .filter(({ model }) => model && model === owner)
      .map(view => joinViews(new UMLConstraintLinkView(), null, diagram, this, view))
  }
}

export class UMLNoteLinkView extends EdgeView {
  lineMode = EdgeView.LM_DOT
}

export class UMLConstraintLinkView extends OwnerLineView {
  lineMode = EdgeView.LM_DOT
}

/** Fills its box with a figure. */
export class ShapeView extends NodeView {
  static figure: Figure | null = null

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    // Read from the class of the instance, so a subclass needs no more than its own static figure.
    // Without a figure nothing is painted here.
    const { figure } = this.constructor as typeof ShapeView
    if (figure) paint(canvas, figure, this.getBoundingBox())
  }
}

export class RectangleView extends ShapeView {
  static figure = box
}

export class RoundRectView extends ShapeView {
  /**
   * The radius follows the longer side: a box of 120 by 60 is rounded by 20.
   */
  static figure = roundBox(rect => Math.max(rect.getWidth(), rect.getHeight()) / 6)
}

export class EllipseView extends ShapeView {
  static figure = ellipse
}

export interface ImageView extends Fields.ImageView {}

/** A picture, kept as a data address. */
export class ImageView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
  }

  drawObject(canvas: Canvas): void {
    const { imageData, left, top, width, height } = this
    // Without data a crossed box marks the place, so the view can still be seen.
    if (imageData) canvas.drawImage(pictures.get(imageData), left, top, width, height)
    else crossedBox.outline(canvas, this.getBoundingBox())
  }
}
