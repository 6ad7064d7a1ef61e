/*
 * Draws the edges of activity diagrams and decides what they may connect to. A common base
 * supplies the arrow and the rule for ends; control and object flows add their label text on each
 * update. `Flashing` extends a given edge class with a zigzag part, which the views for exception
 * handlers and interrupts share.
 */
import {
  type Canvas,
  EdgeNodeView,
  EdgeParasiticView,
  EdgeView,
  NodeView,
  type View,
} from 'tessaly/core/core.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { addPart, bindModel, showsAny, showText } from 'tessaly/notation/parts.js'
import { UMLGeneralEdgeView } from './general-edge.js'

/** Joins the nodes of an activity. */
class ActivityEdgeView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLActivityNode')
  }
}

export class UMLControlFlowView extends ActivityEdgeView {
  /**
   * The label is written after the inherited update, so the model's string is what it holds in the
   * end. Without a model it is left alone.
   */
  update(canvas: Canvas): void {
    super.update(canvas)
    if (this.model) showText(this.nameLabel, (this.model as any).getString())
  }
}

export class UMLObjectFlowView extends ActivityEdgeView {
  /**
   * Widens the inherited rule, so that an object flow can also end at a pin.
   */
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLActivityNode', 'UMLPin')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    if (this.model) showText(this.nameLabel, (this.model as any).getString())
  }
}

/** The flash beside an exceptional flow. */
export class UMLZigZagAdornmentView extends EdgeNodeView {
  sizable = NodeView.SZ_NONE

  /**
   * Places the flash at the middle of the edge, a quarter turn off its direction and 20 away.
   */
  constructor() {
    super()
    this.edgePosition = EdgeParasiticView.EP_MIDDLE
    this.alpha = Math.PI / 2
    this.distance = 20
  }

  /**
   * The size is fixed, in keeping with `SZ_NONE` above.
   */
  sizeObject(_canvas: Canvas): void {
    Object.assign(this, { minWidth: 25, minHeight: 20, width: 25, height: 20 })
  }

  drawObject(canvas: Canvas): void {
    const { left, top, right, bottom } = this
    // Leaves room for the lower half of the arrowhead: in a box from 0 to 20 the shaft lies at 15
    // and the head's strokes end at 20 and 10.
    const low = bottom - 5
    canvas.line(left, top, right, top)
    canvas.line(right, top, left, low)
    canvas.line(left, low, right, low)
    canvas.line(right, low, right - 5, low + 5)
    canvas.line(right, low, right - 5, low - 5)
  }
}

/**
 * Takes the base class as an argument, so the flash can be added to an edge class without changing
 * it.
 */
const Flashing = (Base: typeof ActivityEdgeView) => {
  abstract class FlashingView extends Base {
    adornment: UMLZigZagAdornmentView

    constructor() {
      super()
      this.adornment = addPart(this, new UMLZigZagAdornmentView())
    }

    /**
     * The part is created in the constructor, before there need be a model, so it is bound here.
     */
    update(canvas: Canvas): void {
      super.update(canvas)
      if (this.model) bindModel(this.adornment, this.model)
    }
  }
  return FlashingView
}

export class UMLExceptionHandlerView extends Flashing(ActivityEdgeView) {
  /** Another action at its head handles the exception. */
  recordReconnection(builder: OperationBuilder, end: View, isTail: boolean): void {
    // Moving the tail leaves `handlerBody` unchanged.
    if (!isTail) builder.fieldAssign(this.model!, 'handlerBody', end.model)
  }
}

export class UMLActivityInterruptView extends Flashing(ActivityEdgeView) {}
