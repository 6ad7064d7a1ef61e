import { UMLClassifierView } from './classifier.js'
import { type UMLCompartmentView, UMLListCompartmentView } from './compartments.js'
import { HideableItemView } from './items.js'
import { addPart, takePreferences } from './parts.js'

export class UMLClassView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'class', {
      stereotypeDisplay: 'label',
      suppressAttributes: false,
      suppressOperations: false,
    })
  }
}

export class UMLInterfaceView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'interface', {
      stereotypeDisplay: 'icon',
      suppressAttributes: true,
      suppressOperations: true,
    })
  }

  getStereotypeLabelText(): string {
    return '«interface»'
  }
}

export class UMLSignalView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'signal')
  }

  getStereotypeLabelText(): string {
    return '«signal»'
  }
}

export class UMLDataTypeView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'datatype')
    this.suppressAttributes = true
    this.suppressOperations = true
  }

  getStereotypeLabelText(): string {
    return '«dataType»'
  }
}

export class UMLPrimitiveTypeView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'primitivetype')
    this.suppressAttributes = true
    this.suppressOperations = true
  }

  getStereotypeLabelText(): string {
    return '«primitiveType»'
  }
}

export class UMLEnumerationLiteralView extends HideableItemView {
  static flags = { showVisibility: true, stereotypeDisplay: 'label', showProperty: true }
}

export class UMLEnumerationLiteralCompartmentView extends UMLListCompartmentView {
  static list = 'literals'
  static item = 'UMLEnumerationLiteralView'
}

export interface UMLEnumerationView extends Fields.UMLEnumerationView {}

export class UMLEnumerationView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'enumeration', {
      stereotypeDisplay: 'label',
      suppressAttributes: true,
      suppressOperations: true,
      suppressLiterals: false,
    })
    this.enumerationLiteralCompartment = addPart(this, new UMLEnumerationLiteralCompartmentView())
  }

  getAllCompartments(): UMLCompartmentView[] {
    return [
      this.nameCompartment,
      this.enumerationLiteralCompartment,
      this.attributeCompartment,
      this.operationCompartment,
    ]
  }

  getStereotypeLabelText(): string {
    return '«enumeration»'
  }
}
