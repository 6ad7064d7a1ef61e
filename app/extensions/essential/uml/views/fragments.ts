import { LabelView, NodeView, View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addPart, Inseparable } from 'tessaly/notation/parts.js'
import { UMLListCompartmentView } from './compartments.js'
import { UMLCustomFrameView } from './frames.js'

export interface UMLInteractionOperandView extends Fields.UMLInteractionOperandView {}

export class UMLInteractionOperandView extends Inseparable(NodeView) {
  selectable = View.SK_YES
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.parentStyle = true
    this.height = 30
    this.guardLabel = addPart(this, new LabelView())
  }
}

export class UMLInteractionOperandCompartmentView extends UMLListCompartmentView {
  static list = 'operands'
  static item = 'UMLInteractionOperandView'

  _leftPadding = 0
  _rightPadding = 0
  _topPadding = 0
  _bottomPadding = 0
  _itemInterval = 0
}

export interface UMLCombinedFragmentView extends Fields.UMLCombinedFragmentView {}

/** Lies over the messages, which show through, but gives way to them when clicked. */
export class UMLCombinedFragmentView extends Inseparable(UMLCustomFrameView) {
  zIndex = 2
  selectZIndex = 0

  constructor() {
    super()
    this.operandCompartment = addPart(this, new UMLInteractionOperandCompartmentView())
  }
}

export interface UMLInteractionUseView extends Fields.UMLInteractionUseView {}

export class UMLInteractionUseView extends Inseparable(NodeView) {
  zIndex = 1
  selectZIndex = 1

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.frameTypeLabel = addPart(this, new LabelView())
  }
}

export interface UMLStateInvariantView extends Fields.UMLStateInvariantView {}

export class UMLStateInvariantView extends Inseparable(NodeView) {
  zIndex = 1
  selectZIndex = 1
  movable = NodeView.MM_VERT

  constructor() {
    super()
    this.invariantLabel = addPart(this, new LabelView())
  }
}

export interface UMLContinuationView extends Fields.UMLContinuationView {}

export class UMLContinuationView extends Inseparable(NodeView) {
  zIndex = 1
  selectZIndex = 1

  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
  }
}
