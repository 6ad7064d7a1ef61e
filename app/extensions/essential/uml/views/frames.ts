import { LabelView, NodeView } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addPart, Inseparable } from './parts.js'

export interface UMLCustomFrameView extends Fields.UMLCustomFrameView {}

/** A frame with a tab that holds two texts. */
export class UMLCustomFrameView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.frameTypeLabel = addPart(this, new LabelView())
  }
}

export interface UMLFrameView extends Fields.UMLFrameView {}

/** Surrounds a diagram or the view of an element, behind everything else. */
export class UMLFrameView extends UMLCustomFrameView {
  zIndex = -1
  selectZIndex = -1
}

/** Shows a whole sequence diagram on an interaction overview. */
export class UMLInteractionInlineView extends Inseparable(UMLFrameView) {}
