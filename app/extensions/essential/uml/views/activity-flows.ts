import { EdgeNodeView, EdgeParasiticView, EdgeView, NodeView, type View } from 'tessaly/core/core.js'
import { addPart, showsAny } from 'tessaly/notation/parts.js'
import { UMLGeneralEdgeView } from './general-edge.js'

export class UMLControlFlowView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLActivityNode')
  }
}

export class UMLObjectFlowView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLActivityNode', 'UMLPin')
  }
}

/** The flash beside an exceptional flow. */
export class UMLZigZagAdornmentView extends EdgeNodeView {
  sizable = NodeView.SZ_NONE

  constructor() {
    super()
    this.edgePosition = EdgeParasiticView.EP_MIDDLE
    this.alpha = Math.PI / 2
    this.distance = 20
  }
}

export interface UMLExceptionHandlerView extends Fields.UMLExceptionHandlerView {}

export class UMLExceptionHandlerView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  constructor() {
    super()
    this.adornment = addPart(this, new UMLZigZagAdornmentView())
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLActivityNode')
  }
}

export interface UMLActivityInterruptView extends Fields.UMLActivityInterruptView {}

export class UMLActivityInterruptView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  constructor() {
    super()
    this.adornment = addPart(this, new UMLZigZagAdornmentView())
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLActivityNode')
  }
}
