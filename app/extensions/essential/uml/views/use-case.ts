import { EdgeView, type View } from 'tessaly/core/core.js'
import { UMLClassifierView } from './classifier.js'
import { type UMLCompartmentView, UMLListCompartmentView } from './compartments.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { HideableItemView } from './items.js'
import { addPart, showsAny, takePreferences } from './parts.js'

export class UMLExtensionPointView extends HideableItemView {
  static flags = { stereotypeDisplay: 'label', showProperty: true }
}

export class UMLExtensionPointCompartmentView extends UMLListCompartmentView {
  static list = 'extensionPoints'
  static item = 'UMLExtensionPointView'
}

export interface UMLUseCaseView extends Fields.UMLUseCaseView {}

export class UMLUseCaseView extends UMLClassifierView {
  iconRatio = (70 / 32) * 100

  constructor() {
    super()
    takePreferences(this, 'usecase', {
      stereotypeDisplay: 'label',
      suppressAttributes: true,
      suppressOperations: true,
    })
    this.extensionPointCompartment = addPart(this, new UMLExtensionPointCompartmentView())
  }

  getAllCompartments(): UMLCompartmentView[] {
    return [
      this.nameCompartment,
      this.attributeCompartment,
      this.operationCompartment,
      this.extensionPointCompartment,
    ]
  }
}

export class UMLActorView extends UMLClassifierView {
  iconRatio = (26 / 55) * 100

  constructor() {
    super()
    takePreferences(this, 'actor', {
      stereotypeDisplay: 'label',
      suppressAttributes: true,
      suppressOperations: true,
    })
  }
}

/** Lies behind the use cases. */
export class UMLUseCaseSubjectView extends UMLGeneralNodeView {
  zIndex = -1
  selectZIndex = -1
}

export class UMLIncludeView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLUseCase')
  }
}

export class UMLExtendView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLUseCase')
  }
}
