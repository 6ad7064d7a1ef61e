// The views that every diagram of every notation offers.
import { type Canvas, EdgeView, LabelView, NodeView } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, ellipse, type Figure, paint, roundBox } from 'tessaly/core/views/figures.js'
import { addPart, takePreferences } from './parts.js'

export interface HyperlinkView extends Fields.HyperlinkView {}

export class HyperlinkView extends NodeView {
  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
    this.typeLabel = addPart(this, new LabelView())
  }
}

export interface UMLCustomTextView extends Fields.UMLCustomTextView {}

export class UMLCustomTextView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
  }
}

export class UMLTextView extends UMLCustomTextView {}

export class UMLTextBoxView extends UMLCustomTextView {
  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
    super.drawObject(canvas)
  }
}

export class UMLCustomNoteView extends UMLCustomTextView {
  constructor() {
    super()
    takePreferences(this, 'note')
  }
}

export class UMLNoteView extends UMLCustomNoteView {}

/** Shows the text of its constraint. */
export class UMLConstraintView extends UMLCustomNoteView {}

export class UMLNoteLinkView extends EdgeView {
  lineMode = EdgeView.LM_DOT
}

export class UMLConstraintLinkView extends EdgeView {
  lineMode = EdgeView.LM_DOT
}

/** Fills its box with a figure. */
export class ShapeView extends NodeView {
  static figure: Figure | null = null

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const { figure } = this.constructor as typeof ShapeView
    if (figure) paint(canvas, figure, this.getBoundingBox())
  }
}

export class RectangleView extends ShapeView {
  static figure = box
}

export class RoundRectView extends ShapeView {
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
}
