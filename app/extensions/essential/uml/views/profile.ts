/*
 * Gives profiles, metaclasses and stereotypes their keywords, and defines the arrow of an
 * extension. The nodes only set values and leave sizing and drawing to the package, class and
 * general node views they derive from.
 */
import { EdgeView, type View } from 'tessaly/core/core.js'
import { showsAny, takeLook } from 'tessaly/notation/parts.js'
import { UMLClassView } from './class.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { UMLGeneralNodeView } from './general-node.js'
import { UMLPackageView } from './package.js'

export class UMLProfileView extends UMLPackageView {
  static keyword = '«profile»'
}

export class UMLMetaClassView extends UMLGeneralNodeView {
  static keyword = '«metaClass»'

  constructor() {
    super()
    takeLook(this, 'uml.metaclass')
  }
}

export class UMLStereotypeView extends UMLClassView {
  static keyword = '«stereotype»'

  constructor() {
    super()
    takeLook(this, 'uml.stereotype')
  }
}

export class UMLExtensionView extends UMLGeneralEdgeView {
  headEndStyle = EdgeView.ES_SOLID_ARROW

  canConnectTo(view: View, isTail: boolean): boolean {
    // The direction counts: a stereotype at the tail, a metaclass at the head.
    return showsAny(view, isTail ? 'UMLStereotype' : 'UMLMetaClass')
  }
}
