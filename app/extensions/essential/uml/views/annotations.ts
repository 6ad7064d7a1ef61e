// The views that every diagram of every notation offers.
import { EdgeView, LabelView, NodeView } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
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

export class UMLTextBoxView extends UMLCustomTextView {}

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

export class ShapeView extends NodeView {}

export class RectangleView extends ShapeView {}

export class RoundRectView extends ShapeView {}

export class EllipseView extends ShapeView {}

export interface ImageView extends Fields.ImageView {}

/** A picture, kept as a data address. */
export class ImageView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
  }
}
