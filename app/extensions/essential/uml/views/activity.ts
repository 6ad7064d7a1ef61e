import { NodeView } from 'tessaly/core/core.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralNodeView } from './general-node.js'
import { takePreferences } from './parts.js'

/** Keeps to the border of its action. */
export class UMLPinView extends UMLFloatingNodeView {
  sizable = NodeView.SZ_NONE
}

export class UMLActionView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takePreferences(this, 'action')
  }
}

export class UMLObjectNodeView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takePreferences(this, 'objectnode')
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
