import { EdgeView, type View } from 'tessaly/core/core.js'
import { UMLClassView } from './class.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { UMLPackageView } from './package.js'
import { showsAny, takePreferences } from './parts.js'

export class UMLProfileView extends UMLPackageView {
  static keyword = '«profile»'
}

export class UMLMetaClassView extends UMLGeneralNodeView {
  static keyword = '«metaClass»'

  constructor() {
    super()
    takePreferences(this, 'metaclass')
  }
}

export class UMLStereotypeView extends UMLClassView {
  static keyword = '«stereotype»'

  constructor() {
    super()
    takePreferences(this, 'stereotype')
  }
}

export class UMLExtensionView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_SOLID_ARROW

  canConnectTo(view: View, isTail: boolean): boolean {
    return showsAny(view, isTail ? 'UMLStereotype' : 'UMLMetaClass')
  }
}
