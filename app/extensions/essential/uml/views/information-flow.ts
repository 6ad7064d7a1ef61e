/*
 * Draws an information item as a classifier and an information flow as a dashed or dotted edge
 * with a stick arrow, both under a fixed keyword.
 */
import { type Canvas, EdgeView } from 'tessaly/core/core.js'
import { showText, takeLook } from 'tessaly/notation/parts.js'
import type { UMLInformationFlow } from '../model/index.js'
import { UMLClassifierView } from './classifier.js'
import { UMLGeneralEdgeView } from './general-edge.js'

export class UMLInformationItemView extends UMLClassifierView {
  static keyword = '«information»'

  constructor() {
    super()
    takeLook(this, 'uml.class')
  }
}

export class UMLInformationFlowView extends UMLGeneralEdgeView {
  static keyword = '«flow»'

  declare model: UMLInformationFlow | null

  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  /** What flows is told instead of the name. */
  update(canvas: Canvas): void {
    // The base writes the model's name into the label, so it has to run first or it would
    // overwrite the conveyed text.
    super.update(canvas)
    // With no model or an empty `conveyed`, the label keeps what the base gave it.
    if (this.model?.conveyed.length) showText(this.nameLabel, this.model.getConveyedString())
  }
}
