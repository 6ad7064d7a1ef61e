import { type Canvas, EdgeParasiticView, EdgeView, type View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addEdgeLabel, bindModel, showText } from 'tessaly/notation/parts.js'
import { showsStereotype } from '../model/texts.js'

const { EP_MIDDLE } = EdgeParasiticView

export interface UMLGeneralEdgeView extends Fields.UMLGeneralEdgeView {}

/**
 * The base of the lines that show a relationship. A subclass sets `lineMode` and the end styles, says in `canConnectTo`
 * where its ends may go, and may replace texts after this class's `update`.
 */
export class UMLGeneralEdgeView extends EdgeView {
  /** Always shown instead of the stereotype, if the class has one. */
  static keyword = ''

  constructor() {
    super()
    setInitialValues(this)
    this.showVisibility = true
    this.nameLabel = addEdgeLabel(this, EP_MIDDLE, Math.PI / 2, 15)
    this.stereotypeLabel = addEdgeLabel(this, EP_MIDDLE, Math.PI / 2, 30)
    this.propertyLabel = addEdgeLabel(this, EP_MIDDLE, -Math.PI / 2, 15)
  }

  isWhole(): boolean {
    return super.isWhole() && !!this.model
  }

  /** A hidden name has its place too: marks and editors stand there. */
  hasPlaceFor(view: View): boolean {
    return view.visible || view === this.nameLabel
  }

  update(canvas: Canvas): void {
    const { nameLabel, stereotypeLabel, propertyLabel } = this
    const model = this.model as any
    if (model) {
      showText(nameLabel, model.name && model.getString(this))
      const { keyword } = this.constructor as typeof UMLGeneralEdgeView
      showText(
        stereotypeLabel,
        keyword || model.getStereotypeString(),
        keyword !== '' || showsStereotype(this),
      )
      showText(propertyLabel, model.getPropertyString(), this.showProperty)
      bindModel(nameLabel, model)
      bindModel(stereotypeLabel, model)
      bindModel(propertyLabel, model)
    }
    super.update(canvas)
  }
}
