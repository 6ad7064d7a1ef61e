import { EdgeView, type View } from 'tessaly/core/core.js'
import { UMLListCompartmentView } from './compartments.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { addPart, showsAny } from './parts.js'
import { UMLUndirectedRelationshipView } from './undirected-relationship.js'

export class UMLGeneralizationView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_TRIANGLE

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLClassifier')
  }
}

export class UMLDependencyView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLModelElement')
  }
}

export class UMLRealizationView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE
}

export class UMLInterfaceRealizationView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE

  canConnectTo(view: View, isTail: boolean): boolean {
    return showsAny(view, isTail ? 'UMLClassifier' : 'UMLInterface')
  }
}

export class UMLTemplateBindingView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE
}

/** The box of the attributes by which an association finds its objects. */
export class UMLQualifierCompartmentView extends UMLListCompartmentView {
  static list = 'qualifiers'
  static item = 'UMLAttributeView'
}

export interface UMLAssociationView extends Fields.UMLAssociationView {}

export class UMLAssociationView extends UMLUndirectedRelationshipView {
  constructor() {
    super()
    this.tailQualifiersCompartment = addPart(this, new UMLQualifierCompartmentView())
    this.headQualifiersCompartment = addPart(this, new UMLQualifierCompartmentView())
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLClassifier')
  }
}

export class UMLAssociationClassLinkView extends EdgeView {
  lineMode = EdgeView.LM_DOT

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLClass', 'UMLAssociation')
  }
}

export class UMLNaryAssociationNodeView extends UMLFloatingNodeView {
  showVisibility = false
}
