import { EdgeView, LabelView, NodeView, type View } from 'tessaly/core/core.js'
import { Canvas } from 'tessaly/core/graphics.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addPart, Inseparable, isKindOfAny } from 'tessaly/notation/parts.js'
import { UMLFrameView } from './frames.js'
import { UMLGeneralEdgeView } from './general-edge.js'

/** Holds the lifelines and the scale of ticks. */
export class UMLTimingFrameView extends UMLFrameView {
  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'UMLTimingLifelineView')
  }

  canDelete(): boolean {
    return false
  }
}

export interface UMLTimingLifelineView extends Fields.UMLTimingLifelineView {}

export class UMLTimingLifelineView extends Inseparable(NodeView) {
  movable = NodeView.MM_VERT

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.nameLabel.verticalAlignment = Canvas.AL_TOP
  }
}

export interface UMLTimingStateView extends Fields.UMLTimingStateView {}

/** A row of a lifeline. */
export class UMLTimingStateView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_VERT

  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'UMLTimeSegmentView')
  }
}

/** The time that a lifeline spends in a state. */
export class UMLTimeSegmentView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_HORZ

  constructor() {
    super()
    this.containerChangeable = true
  }
}

export interface UMLTimeTickView extends Fields.UMLTimeTickView {}

export class UMLTimeTickView extends NodeView {
  sizable = NodeView.SZ_HORZ
  movable = NodeView.MM_HORZ

  constructor() {
    super()
    setInitialValues(this)
  }

  canCopy(): boolean {
    return false
  }
}

export class UMLTimingMessageView extends Inseparable(UMLGeneralEdgeView) {
  headEndStyle = EdgeView.ES_SOLID_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return view instanceof UMLTimeSegmentView
  }
}
