import { EdgeView, type View } from 'tessaly/core/core.js'
import type { UMLInstance } from '../model/index.js'
import { UMLListCompartmentView } from './compartments.js'
import { UMLUndirectedRelationshipView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { HideableItemView } from './items.js'
import { addPart, showsAny, takePreferences } from './parts.js'

export class UMLSlotView extends HideableItemView {}

export class UMLSlotCompartmentView extends UMLListCompartmentView {
  declare model: UMLInstance | null

  getItems() {
    return this.model?.slots
  }

  createItem(): View {
    return new type.UMLSlotView()
  }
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
