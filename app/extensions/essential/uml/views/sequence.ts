import { EdgeParasiticView, EdgeView, type Element, NodeView, View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addEdgeLabel, Inseparable, showsAny, takeLook } from 'tessaly/notation/parts.js'
import { UMLGeneralNodeView } from './general-node.js'

/** The dashed line below a lifeline's head, on which the messages end. */
export class UMLLinePartView extends NodeView {
  selectable = View.SK_NO
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE
}

export interface UMLSeqLifelineView extends Fields.UMLSeqLifelineView {}

export class UMLSeqLifelineView extends Inseparable(UMLGeneralNodeView) {
  movable = NodeView.MM_HORZ

  constructor() {
    super()
    takeLook(this, 'uml.lifeline')
    this.linePart = new UMLLinePartView()
    this.addSubView(this.linePart)
  }
}

/** Where a message ends that no lifeline sends or receives. */
export class UMLMessageEndpointView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_NONE
}

/** The bar that a message opens on the line of its receiver. */
export class UMLActivationView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE
}

export interface UMLSeqMessageView extends Fields.UMLSeqMessageView {}

export class UMLSeqMessageView extends Inseparable(EdgeView) {
  zIndex = 1
  selectZIndex = 2

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 10)
    this.stereotypeLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 25)
    this.propertyLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, -Math.PI / 2, 10)
    this.activation = new UMLActivationView()
    this.addSubView(this.activation)
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLMessageEndpoint')
  }

  /** At a lifeline it ends at the line. */
  getEndAt(view: View): [View, Element | null] {
    return super.getEndAt(view instanceof UMLSeqLifelineView ? view.linePart : view)
  }
}
