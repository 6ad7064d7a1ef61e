import { LabelView, NodeView } from 'tessaly/core/core.js'
import { Canvas } from 'tessaly/core/graphics.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addPart, isKindOfAny, takeLook } from 'tessaly/notation/parts.js'
import { UMLGeneralNodeView } from './general-node.js'

const GROUPED_VIEWS = ['UMLActionView', 'UMLControlNodeView', 'UMLObjectNodeView', 'UMLFinalStateView']

export interface UMLSwimlaneView extends Fields.UMLSwimlaneView {}

export class UMLSwimlaneView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.nameLabel.verticalAlignment = Canvas.AL_TOP
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...GROUPED_VIEWS)
  }
}

export class UMLInterruptibleActivityRegionView extends NodeView {
  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...GROUPED_VIEWS)
  }
}

export class UMLStructuredActivityNodeView extends UMLGeneralNodeView {
  static keyword = '«structured»'

  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'uml.action')
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...GROUPED_VIEWS, 'UMLStructuredActivityNodeView')
  }
}

export class UMLExpansionRegionView extends UMLStructuredActivityNodeView {
  getStereotypeLabelText(): string {
    const region = this.model as any
    return ['parallel', 'iterative', 'stream'].includes(region.mode)
      ? `«${region.mode}»`
      : region.getStereotypeString()
  }
}
