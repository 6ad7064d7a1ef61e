/*
 * Sets how the BPMN edges look: line mode, arrow ends and line width. Most of it is fixed per
 * class, but sequence flows and associations work out their ends from the model on each update, so
 * a change there shows at the next one.
 */
import { type Canvas, EdgeView, isA } from 'tessaly/core/core.js'
import { inWidth } from 'tessaly/core/views/figures.js'
import { takeLook } from 'tessaly/notation/notation.js'
import type { BPMNAssociation, BPMNSequenceFlow } from '../model.js'
import { BPMNGeneralEdgeView } from './bases.js'

export class BPMNSequenceFlowView extends BPMNGeneralEdgeView {
  declare model: BPMNSequenceFlow | null

  constructor() {
    super()
    takeLook(this, 'bpmn.sequence-flow')
  }

  /** A gateway's default flow has a slash, an activity's conditional one a diamond. */
  update(canvas: Canvas): void {
    super.update(canvas)
    const { model } = this
    // A view may have no model yet; the source is then undefined and the tail ends flat.
    const source = model?.source as any
    const isDefault =
      isA(source, 'BPMNExclusiveGateway', 'BPMNInclusiveGateway', 'BPMNComplexGateway') &&
      source.default === model
    // The source is read from the model, so where it is an activity the model exists.
    const isConditional = isA(source, 'BPMNActivity') && !!model!.condition
    // Set on every update, also to flat, so that a slash or diamond goes away once its reason
    // does.
    this.tailEndStyle = isDefault ? EdgeView.ES_SLASH : isConditional ? EdgeView.ES_DIAMOND : EdgeView.ES_FLAT
  }
}

export class BPMNMessageFlowView extends BPMNGeneralEdgeView {
  lineMode = EdgeView.LM_DASH
  tailEndStyle = EdgeView.ES_SMALL_CIRCLE
  headEndStyle = EdgeView.ES_BLANK_ARROW

  constructor() {
    super()
    takeLook(this, 'bpmn.message-flow')
  }
}

export class BPMNAssociationView extends EdgeView {
  lineMode = EdgeView.LM_DOT

  update(canvas: Canvas): void {
    const direction = (this.model as BPMNAssociation & Fields.BPMNAssociation)?.associationDirection
    const endIf = (hasArrow: boolean) => (hasArrow ? EdgeView.ES_STICK_ARROW : EdgeView.ES_FLAT)
    // With 'both' each end has an arrow, with 'one' just the head; any other value, or no model,
    // leaves both flat.
    this.tailEndStyle = endIf(direction === 'both')
    this.headEndStyle = endIf(direction === 'one' || direction === 'both')
    super.update(canvas)
  }
}

export class BPMNDataAssociationView extends EdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW
}

export class BPMNMessageLinkView extends EdgeView {
  lineMode = EdgeView.LM_DOT
}

export class BPMNConversationLinkView extends EdgeView {
  constructor() {
    super()
    takeLook(this, 'bpmn.conversation-link')
  }

  drawObject(canvas: Canvas): void {
    // The usual drawing runs inside the callback, so the width of 3 holds for that alone.
    inWidth(canvas, 3, () => super.drawObject(canvas))
  }
}
