import { EdgeView, type View } from 'tessaly/core/core.js'
import { UMLGeneralNodeView } from './general-node.js'
import { isKindOfAny, showsAny, takePreferences } from './parts.js'

export class UMLPackageView extends UMLGeneralNodeView {
  constructor() {
    super()
    this.containerChangeable = true
    takePreferences(this, 'package')
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(
      kind,
      'UMLClassifierView',
      'UMLPackageView',
      'UMLObjectView',
      'UMLArtifactInstanceView',
      'UMLComponentInstanceView',
      'UMLNodeInstanceView',
    )
  }
}

export class UMLModelView extends UMLPackageView {
  constructor() {
    super()
    takePreferences(this, 'model')
  }
}

export class UMLSubsystemView extends UMLPackageView {
  constructor() {
    super()
    takePreferences(this, 'subsystem')
  }
}

/** Leads from an element to its owner; it shows no relationship of its own. */
export class UMLContainmentView extends EdgeView {
  headEndStyle = EdgeView.ES_CIRCLE_PLUS

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLModelElement')
  }
}
