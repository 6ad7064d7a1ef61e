/*
 * Provides compartments for UML nodes: a plain one, one for lists, and the name compartment with
 * its four labels. The labels' style and wrapping follow the model on each update, while size()
 * also looks at how the owning node displays its stereotype.
 */
import { Canvas, Font, LabelView, View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { CompartmentView, Listing } from 'tessaly/notation/compartments.js'
import { addPart } from 'tessaly/notation/parts.js'
import * as sizes from './constants.js'

export class UMLCompartmentView extends CompartmentView {}

export class UMLListCompartmentView extends Listing(UMLCompartmentView) {}

export interface UMLNameCompartmentView extends Fields.UMLNameCompartmentView {}

/** The owner sets the texts of its labels, and says which of them are shown. */
export class UMLNameCompartmentView extends UMLCompartmentView {
  selectable = View.SK_NO
  standsForNode = true

  constructor() {
    super()
    setInitialValues(this)
    this.stereotypeLabel = addPart(this, new LabelView())
    this.nameLabel = addPart(this, new LabelView())
    this.namespaceLabel = addPart(this, new LabelView())
    this.propertyLabel = addPart(this, new LabelView())
    this.propertyLabel.horizontalAlignment = Canvas.AL_RIGHT
  }

  getFontSizeOf(item: View): number {
    // Not rounded: a font of size 13 gives 11.7 for the namespace.
    return item === this.namespaceLabel ? this.font.size * 0.9 : this.font.size
  }

  update(canvas: Canvas): void {
    const { model, nameLabel, propertyLabel, wordWrap } = this
    if (model) {
      // Models without isAbstract give undefined here and so get plain bold.
      nameLabel.font.style = (model as any).isAbstract ? Font.FS_BOLD_ITALIC : Font.FS_BOLD
      if (model instanceof type.UMLInstance) nameLabel.underline = true
      nameLabel.wordWrap = wordWrap
      propertyLabel.wordWrap = wordWrap
    }
    super.update(canvas)
  }

  size(canvas: Canvas): void {
    super.size(canvas)
    if ((this._parent as any)?.stereotypeDisplay !== 'decoration') return
    // Set after super.size(), so that the icon with its paddings determines the minimum;
    // sizeConstraints() then works with this new value.
    this.minHeight =
      sizes.DECORATION_ICON_HEIGHT + sizes.COMPARTMENT_TOP_PADDING + sizes.COMPARTMENT_BOTTOM_PADDING
    this.sizeConstraints()
  }
}
