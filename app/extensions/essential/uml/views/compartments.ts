import { type Element, LabelView, NodeView, View } from 'tessaly/core/core.js'
import { Canvas } from 'tessaly/core/graphics.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import type { UMLClassifier, UMLModelElement } from '../model/index.js'
import { HideableItemView } from './items.js'
import { addPart } from './parts.js'

/** A stack of lines within a node. A click between the lines goes to the node. */
export class UMLCompartmentView extends NodeView {
  selectable = View.SK_PROPAGATE
  _leftPadding = 5
  _rightPadding = 5
  _topPadding = 5
  _bottomPadding = 5
  _itemInterval = 2

  constructor() {
    super()
    this.parentStyle = true
  }
}

export interface UMLNameCompartmentView extends Fields.UMLNameCompartmentView {}

export class UMLNameCompartmentView extends UMLCompartmentView {
  selectable = View.SK_NO

  constructor() {
    super()
    setInitialValues(this)
    this.stereotypeLabel = addPart(this, new LabelView())
    this.nameLabel = addPart(this, new LabelView())
    this.namespaceLabel = addPart(this, new LabelView())
    this.propertyLabel = addPart(this, new LabelView())
    this.propertyLabel.horizontalAlignment = Canvas.AL_RIGHT
  }
}

/** Shows each element of a list of its model by one item view. */
export class UMLListCompartmentView extends UMLCompartmentView {
  _showCompartmentName = false

  getCompartmentName(): string | null {
    return null
  }

  getItems(): Element[] | null | undefined {
    return null
  }

  createItem(): View | null {
    return null
  }
}

export class UMLAttributeView extends HideableItemView {}

export class UMLAttributeCompartmentView extends UMLListCompartmentView {
  declare model: UMLClassifier | null

  getCompartmentName(): string {
    return 'attributes'
  }

  getItems() {
    return this.model?.attributes
  }

  createItem(): View {
    return new type.UMLAttributeView()
  }
}

export class UMLOperationView extends HideableItemView {}

export class UMLOperationCompartmentView extends UMLListCompartmentView {
  declare model: UMLClassifier | null

  getCompartmentName(): string {
    return 'operations'
  }

  getItems() {
    return this.model?.operations
  }

  createItem(): View {
    return new type.UMLOperationView()
  }
}

export class UMLReceptionView extends HideableItemView {}

export class UMLReceptionCompartmentView extends UMLListCompartmentView {
  declare model: UMLClassifier | null

  getCompartmentName(): string {
    return 'receptions'
  }

  getItems() {
    return this.model?.receptions
  }

  createItem(): View {
    return new type.UMLReceptionView()
  }
}

export class UMLTemplateParameterView extends HideableItemView {}

export class UMLTemplateParameterCompartmentView extends UMLListCompartmentView {
  declare model: UMLModelElement | null

  getItems() {
    return this.model?.templateParameters
  }

  createItem(): View {
    return new type.UMLTemplateParameterView()
  }
}
