import { EdgeView, NodeView, View } from 'tessaly/core/core.js'
import { addPart, isKindOfAny, showsAny, takeLook } from 'tessaly/notation/parts.js'
import type { UMLState } from '../model/index.js'
import { UMLListCompartmentView } from './compartments.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { ItemView } from './items.js'

export class UMLPseudostateView extends UMLFloatingNodeView {
  constructor() {
    super()
    this.containerChangeable = true
  }
}

export class UMLFinalStateView extends NodeView {
  constructor() {
    super()
    this.containerChangeable = true
  }
}

/** Keeps to the border of its state. */
export class UMLConnectionPointReferenceView extends UMLFloatingNodeView {
  sizable = NodeView.SZ_NONE
}

export class UMLInternalActivityView extends ItemView {}

export class UMLInternalActivityCompartmentView extends UMLListCompartmentView {
  static item = 'UMLInternalActivityView'

  declare model: UMLState | null

  getItems() {
    const { entryActivities = [], doActivities = [], exitActivities = [] } = this.model ?? {}
    return [...new Set([...entryActivities, ...doActivities, ...exitActivities])]
  }
}

export class UMLInternalTransitionView extends ItemView {}

export class UMLInternalTransitionCompartmentView extends UMLListCompartmentView {
  static item = 'UMLInternalTransitionView'

  declare model: UMLState | null

  getItems() {
    return this.model?.getInternalTransitions()
  }
}

/** Holds the views of the states that its region owns. */
export class UMLRegionView extends NodeView {
  selectable = View.SK_YES
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE

  constructor() {
    super()
    this.parentStyle = true
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'UMLStateView', 'UMLPseudostateView', 'UMLFinalStateView')
  }
}

export class UMLDecompositionCompartmentView extends UMLListCompartmentView {
  static list = 'regions'
  static item = 'UMLRegionView'

  _leftPadding = 0
  _rightPadding = 0
  _topPadding = 0
  _bottomPadding = 0
  _itemInterval = 0
}

export interface UMLStateView extends Fields.UMLStateView {}

export class UMLStateView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.state')
    this.internalActivityCompartment = addPart(this, new UMLInternalActivityCompartmentView())
    this.internalTransitionCompartment = addPart(this, new UMLInternalTransitionCompartmentView())
    this.decompositionCompartment = addPart(this, new UMLDecompositionCompartmentView())
  }
}

export class UMLTransitionView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLVertex')
  }
}
