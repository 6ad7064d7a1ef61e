import { EdgeView, type View } from 'tessaly/core/core.js'
import { UMLListCompartmentView } from './compartments.js'
import { UMLGeneralNodeView } from './general-node.js'
import { HideableItemView } from './items.js'
import { addPart, showsAny, takePreferences } from './parts.js'
import { UMLUndirectedRelationshipView } from './undirected-relationship.js'

export class UMLSlotView extends HideableItemView {
  static flags = { showVisibility: true, stereotypeDisplay: 'label', showProperty: true, showType: true }
  static flagged = 'View'
}

export class UMLSlotCompartmentView extends UMLListCompartmentView {
  static list = 'slots'
  static item = 'UMLSlotView'
}

export interface UMLObjectView extends Fields.UMLObjectView {}

export class UMLObjectView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takePreferences(this, 'object')
    this.slotCompartment = addPart(this, new UMLSlotCompartmentView())
  }
}

export class UMLLinkView extends UMLUndirectedRelationshipView {
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLInstance')
  }
}

export class UMLLinkObjectLinkView extends EdgeView {
  lineMode = EdgeView.LM_DOT

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLObject', 'UMLLink')
  }
}
