import { EdgeParasiticView, EdgeView, NodeView, type View } from 'tessaly/core/core.js'
import { UMLTemplateParameterCompartmentView } from './feature-compartments.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { addEdgeLabel, addPart, showsAny, takePreferences } from './parts.js'
import { UMLUndirectedRelationshipView } from './undirected-relationship.js'

export interface UMLPortView extends Fields.UMLPortView {}

export class UMLPortView extends UMLFloatingNodeView {
  sizable = NodeView.SZ_NONE

  constructor() {
    super()
    takePreferences(this, 'port')
  }
}

export interface UMLPartView extends Fields.UMLPartView {}

export class UMLPartView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.showVisibility = false
    takePreferences(this, 'part')
  }
}

export class UMLConnectorView extends UMLUndirectedRelationshipView {
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLModelElement')
  }
}

export interface UMLCollaborationView extends Fields.UMLCollaborationView {}

export class UMLCollaborationView extends UMLGeneralNodeView {
  iconRatio = (70 / 32) * 100

  constructor() {
    super()
    takePreferences(this, 'collaboration')
    this.templateParameterCompartment = addPart(this, new UMLTemplateParameterCompartmentView())
  }
}

export class UMLCollaborationUseView extends UMLGeneralNodeView {
  constructor() {
    super()
    takePreferences(this, 'collaborationuse')
  }
}

export interface UMLRoleBindingView extends Fields.UMLRoleBindingView {}

export class UMLRoleBindingView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  constructor() {
    super()
    this.roleNameLabel = addEdgeLabel(this, EdgeParasiticView.EP_HEAD, -Math.PI / 6, 30)
  }

  canConnectTo(view: View, isTail: boolean): boolean {
    return showsAny(view, isTail ? 'UMLCollaborationUse' : 'UMLAttribute')
  }
}
