import { EdgeParasiticView, EdgeView } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addEdgeLabel } from './parts.js'

const { EP_HEAD, EP_MIDDLE, EP_TAIL } = EdgeParasiticView

export interface UMLGeneralEdgeView extends Fields.UMLGeneralEdgeView {}

/** The base of the lines that show a relationship. */
export class UMLGeneralEdgeView extends EdgeView {
  constructor() {
    super()
    setInitialValues(this)
    this.showVisibility = true
    this.nameLabel = addEdgeLabel(this, EP_MIDDLE, Math.PI / 2, 15)
    this.stereotypeLabel = addEdgeLabel(this, EP_MIDDLE, Math.PI / 2, 30)
    this.propertyLabel = addEdgeLabel(this, EP_MIDDLE, -Math.PI / 2, 15)
  }
}

export interface UMLUndirectedRelationshipView
  extends Omit<Fields.UMLUndirectedRelationshipView, 'showEndOrder'> {
  /** One of the texts below; 0 in files that do not say. */
  showEndOrder: string | number
}

/** The base of associations, links and connectors: end 1 is at the tail, end 2 at the head. */
export class UMLUndirectedRelationshipView extends UMLGeneralEdgeView {
  static readonly EO_HIDE = 'hide'
  static readonly EO_FORWARD = 'forward'
  static readonly EO_BACKWARD = 'backward'

  constructor() {
    super()
    this.showEndOrder = UMLUndirectedRelationshipView.EO_HIDE
    this.tailRoleNameLabel = addEdgeLabel(this, EP_TAIL, Math.PI / 6, 30)
    this.tailPropertyLabel = addEdgeLabel(this, EP_TAIL, Math.PI / 4, 40)
    this.tailMultiplicityLabel = addEdgeLabel(this, EP_TAIL, -Math.PI / 6, 25)
    this.headRoleNameLabel = addEdgeLabel(this, EP_HEAD, -Math.PI / 6, 30)
    this.headPropertyLabel = addEdgeLabel(this, EP_HEAD, -Math.PI / 4, 40)
    this.headMultiplicityLabel = addEdgeLabel(this, EP_HEAD, Math.PI / 6, 25)
  }
}
