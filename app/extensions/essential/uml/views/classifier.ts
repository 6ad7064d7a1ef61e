import {
  UMLAttributeCompartmentView,
  type UMLCompartmentView,
  UMLOperationCompartmentView,
  UMLReceptionCompartmentView,
  UMLTemplateParameterCompartmentView,
} from './compartments.js'
import { UMLGeneralNodeView } from './general-node.js'
import { addPart } from './parts.js'

export interface UMLClassifierView extends Fields.UMLClassifierView {}

/** The box of a classifier with the compartments of its features. */
export class UMLClassifierView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    this.attributeCompartment = addPart(this, new UMLAttributeCompartmentView())
    this.operationCompartment = addPart(this, new UMLOperationCompartmentView())
    this.receptionCompartment = addPart(this, new UMLReceptionCompartmentView())
    this.templateParameterCompartment = addPart(this, new UMLTemplateParameterCompartmentView())
  }

  getAllCompartments(): UMLCompartmentView[] {
    return [
      this.nameCompartment!,
      this.attributeCompartment!,
      this.operationCompartment!,
      this.receptionCompartment!,
    ]
  }
}
