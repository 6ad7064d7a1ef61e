import { NodeView } from 'tessaly/core/core.js'
import { Rect } from 'tessaly/core/graphics.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { UMLCompartmentView, UMLNameCompartmentView } from './compartments.js'
import { addNodeLabel, addPart } from './parts.js'

export interface UMLGeneralNodeView extends Fields.UMLGeneralNodeView {}

/** The base of the nodes that show their element in compartments. */
export class UMLGeneralNodeView extends NodeView {
  static readonly SD_NONE = 'none'
  static readonly SD_LABEL = 'label'
  static readonly SD_DECORATION = 'decoration'
  static readonly SD_DECORATION_LABEL = 'decoration-label'
  static readonly SD_ICON = 'icon'
  static readonly SD_ICON_LABEL = 'icon-label'

  /** The box itself, without what stands out beside it. */
  mainRect = new Rect(0, 0, 0, 0)
  iconRect = new Rect(0, 0, 0, 0)
  /** Width to height of the icon, in percent. */
  iconRatio = 100

  constructor() {
    super()
    setInitialValues(this)
    this.nameCompartment = addPart(this, new UMLNameCompartmentView())
  }

  /** From the top down. */
  getAllCompartments(): UMLCompartmentView[] {
    return this.subViews.filter(each => each instanceof UMLCompartmentView)
  }

  getStereotypeLabelText(): string {
    return (this.model as any).getStereotypeString()
  }
}

export interface UMLFloatingNodeView extends Fields.UMLFloatingNodeView {}

/** The base of small nodes whose texts stand beside them. */
export class UMLFloatingNodeView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addNodeLabel(this, (3 * Math.PI) / 4, 20)
    this.stereotypeLabel = addNodeLabel(this, (3 * Math.PI) / 4, 35)
    this.propertyLabel = addNodeLabel(this, (-3 * Math.PI) / 4, 20)
  }
}
