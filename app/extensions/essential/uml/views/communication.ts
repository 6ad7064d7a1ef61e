import { EdgeNodeView, EdgeParasiticView, NodeView } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addNodeLabel, Inseparable, takeLook } from 'tessaly/notation/parts.js'
import { UMLGeneralNodeView } from './general-node.js'

export class UMLCommLifelineView extends Inseparable(UMLGeneralNodeView) {
  constructor() {
    super()
    takeLook(this, 'uml.lifeline')
  }
}

export interface UMLCommMessageView extends Fields.UMLCommMessageView {}

/** The arrow beside the connector on which a message travels, its host edge. */
export class UMLCommMessageView extends EdgeNodeView {
  sizable = NodeView.SZ_NONE

  constructor() {
    super()
    setInitialValues(this)
    this.edgePosition = EdgeParasiticView.EP_MIDDLE
    this.alpha = Math.PI / 2
    this.distance = 10
    this.nameLabel = addNodeLabel(this, Math.PI / 2, 10)
    this.stereotypeLabel = addNodeLabel(this, Math.PI / 2, 25)
    this.propertyLabel = addNodeLabel(this, Math.PI / 2, 10)
  }

  isWhole(): boolean {
    return !!this.hostEdge
  }
}
