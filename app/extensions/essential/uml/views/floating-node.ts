/*
 * Gives a small node three labels beside it, for its name, stereotypes and properties. `update`
 * fills them from the model and `arrange` then hides the name and stereotype labels if they are
 * empty. `showFeature` writes to the name label as well, so it has to come after `update`, which
 * would put the plain name back.
 */
import { type Canvas, NodeView, type Point, type Rect } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { borderPoint } from 'tessaly/notation/border.js'
import { addNodeLabel, bindModel, setText, showText } from 'tessaly/notation/parts.js'
import type { UMLModelElement, UMLStructuralFeature } from '../model/index.js'
import type { DisplayOptions } from '../model/texts.js'

export interface UMLFloatingNodeView extends Fields.UMLFloatingNodeView {}

/** The base of small nodes whose texts stand beside them. A subclass may replace texts after this class's `update`. */
export class UMLFloatingNodeView extends NodeView {
  declare model: UMLModelElement | null

  constructor() {
    super()
    setInitialValues(this)
    // The angle is 135 degrees. The stereotype label shares it but lies farther out, at 35 instead
    // of 20, so the two don't coincide; the property label has the mirrored angle.
    this.nameLabel = addNodeLabel(this, (3 * Math.PI) / 4, 20)
    this.stereotypeLabel = addNodeLabel(this, (3 * Math.PI) / 4, 35)
    this.propertyLabel = addNodeLabel(this, (-3 * Math.PI) / 4, 20)
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { model, nameLabel, stereotypeLabel, propertyLabel } = this
    if (!model) return
    nameLabel.text = model.name
    stereotypeLabel.text = model.getStereotypeString()
    showText(propertyLabel, model.getPropertyString(), this.showProperty)
    bindModel(nameLabel, model)
    bindModel(stereotypeLabel, model)
    bindModel(propertyLabel, model)
  }

  /** For ports, pins and the like: the line that describes them stands in place of the name. */
  showFeature({ showVisibility, showType, showMultiplicity }: DisplayOptions, showProperty = false): void {
    const feature = this.model as UMLStructuralFeature | null
    if (!feature) return
    setText(this.nameLabel, feature.getString({ showVisibility, showType, showMultiplicity, showProperty }))
    // The comparison turns a missing `isStatic` into false.
    this.nameLabel.underline = feature.isStatic === true
  }

  arrange(canvas: Canvas): void {
    // Set before the base class arranges, so that it works with the current visibility.
    this.nameLabel.visible = !!this.nameLabel.text
    this.stereotypeLabel.visible = !!this.stereotypeLabel.text
    super.arrange(canvas)
  }

  _junction2(r: Rect, p: Point): Point {
    return borderPoint(r, p)
  }
}
