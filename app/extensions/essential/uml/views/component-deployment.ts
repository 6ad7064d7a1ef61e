/*
 * Combines shape mixins with the classifier and instance views to get artifacts, components and
 * nodes, and defines the edges that go with them. The constructors add no drawing of their own;
 * they choose display settings and the key under which a view takes its look. The edges state
 * which models may stand at which end, and canConnectTo() judges one proposed end at a time.
 */
import { EdgeView, type View } from 'tessaly/core/core.js'
import { showsAny, takeDisplay, takeLook } from 'tessaly/notation/parts.js'
import { UMLArtifactViewMixin } from './artifact-shape.js'
import { UMLAssociationView } from './association.js'
import { UMLClassifierView } from './classifier.js'
import { UMLComponentViewMixin } from './component-shape.js'
import { NAME_ALONE } from './constants.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { InstanceView } from './instance.js'
import { UMLNodeViewMixin } from './node-shape.js'

export class UMLArtifactView extends UMLArtifactViewMixin(UMLClassifierView) {
  constructor() {
    super()
    // The later entry wins over any stereotypeDisplay that NAME_ALONE may bring.
    takeLook(this, 'uml.artifact', { ...NAME_ALONE, stereotypeDisplay: 'icon' })
  }
}

export class UMLArtifactInstanceView extends UMLArtifactViewMixin(InstanceView) {
  constructor() {
    super()
    // The display goes by the key that the artifact view uses too, the look by a key for
    // instances.
    takeDisplay(this, 'uml.artifact', { stereotypeDisplay: 'icon' })
    takeLook(this, 'uml.artifactinstance')
  }
}

export class UMLComponentView extends UMLComponentViewMixin(UMLClassifierView) {
  constructor() {
    super()
    takeLook(this, 'uml.component', NAME_ALONE)
  }
}

export class UMLComponentInstanceView extends UMLComponentViewMixin(InstanceView) {
  constructor() {
    super()
    takeDisplay(this, 'uml.component', { stereotypeDisplay: 'label' })
    takeLook(this, 'uml.componentinstance')
  }
}

export class UMLComponentRealizationView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_TRIANGLE

  canConnectTo(view: View, isTail: boolean): boolean {
    // The triangle sits at the head, so the component is there and the classifier that realizes it
    // at the tail.
    return showsAny(view, isTail ? 'UMLClassifier' : 'UMLComponent')
  }
}

export class UMLNodeView extends UMLNodeViewMixin(UMLClassifierView) {
  constructor() {
    super()
    takeLook(this, 'uml.node', NAME_ALONE)
  }
}

export class UMLNodeInstanceView extends UMLNodeViewMixin(InstanceView) {
  constructor() {
    super()
    takeDisplay(this, 'uml.node', { stereotypeDisplay: 'label' })
    takeLook(this, 'uml.nodeinstance')
  }
}

export class UMLDeploymentView extends UMLGeneralEdgeView {
  static keyword = '«deploy»'

  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  /** Classifiers are deployed on nodes, instances on node instances. */
  canConnectTo(view: View, isTail: boolean): boolean {
    // `view` takes the end in question, and the other end is the one that the edge has now, so
    // both are judged as a pair. With isTail true, a view of a classifier passes only if the
    // present head shows a UMLNode.
    const [tail, head] = isTail ? [view, this.head] : [this.tail, view]
    return (
      (showsAny(tail, 'UMLClassifier') && showsAny(head, 'UMLNode')) ||
      (showsAny(tail, 'UMLInstance') && showsAny(head, 'UMLNodeInstance'))
    )
  }
}

export class UMLCommunicationPathView extends UMLAssociationView {
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLNode')
  }
}
