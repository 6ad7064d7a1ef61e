import { EdgeView } from 'tessaly/core/core.js'
import { UMLClassifierView } from './classifier.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { takePreferences } from './parts.js'

export class UMLInformationItemView extends UMLClassifierView {
  constructor() {
    super()
    takePreferences(this, 'class')
  }

  getStereotypeLabelText(): string {
    return '«information»'
  }
}

export class UMLInformationFlowView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW
}
