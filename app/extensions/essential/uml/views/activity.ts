import { NodeView } from 'tessaly/core/core.js'
import { takeLook } from 'tessaly/notation/parts.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralNodeView } from './general-node.js'

/** Keeps to the border of its action. */
export class UMLPinView extends UMLFloatingNodeView {
  sizable = NodeView.SZ_NONE
}

export class UMLActionView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.action')
  }
}

export class UMLObjectNodeView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.objectnode')
  }
}

export class UMLCentralBufferNodeView extends UMLObjectNodeView {
  static keyword = '«centralBuffer»'
}

export class UMLDataStoreNodeView extends UMLObjectNodeView {
  static keyword = '«datastore»'
}

export class UMLControlNodeView extends NodeView {
  constructor() {
    super()
    this.containerChangeable = true
  }
}
