import { EdgeView, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { addNodeLabel, Inseparable } from 'tessaly/notation/parts.js'

export class UMLTimeConstraintView extends LabelView {
  selectable = View.SK_YES
  sizable = NodeView.SZ_NONE
}

/** Leads from what is constrained to the text of the constraint. */
export class UMLTimeConstraintLinkView extends Inseparable(EdgeView) {
  canConnectTo(_view: View, _isTail: boolean): boolean {
    return false
  }
}

export interface UMLDurationConstraintView extends Fields.UMLDurationConstraintView {}

export class UMLDurationConstraintView extends Inseparable(NodeView) {
  constructor() {
    super()
    this.nameLabel = addNodeLabel(this, (3 * Math.PI) / 4, 20)
  }
}
