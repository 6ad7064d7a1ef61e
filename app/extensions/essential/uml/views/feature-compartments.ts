/*
 * Defines the rows for attributes, operations, receptions and template parameters, and the lists
 * that hold them. Most of it is static settings for the base classes: a row class carries its
 * display `flags`, and a list class names a list of the model and the class of its rows. Those
 * names are strings, so renaming a row class means changing them as well. Only a few classes add
 * behaviour, such as the boxed lists, which draw their own frame and shadow.
 */
import { type Canvas, Font } from 'tessaly/core/core.js'
import { box, inShadow, paint, shade } from 'tessaly/core/views/figures.js'
import type { UMLOperation } from '../model/index.js'
import type { DisplayOptions } from '../model/texts.js'
import { UMLListCompartmentView } from './compartments.js'
import { HideableItemView } from './items.js'

/**
 * Spread into each `flags` that uses it, so that every class has an object of its own to add to.
 */
const everything = { showVisibility: true, stereotypeDisplay: 'label', showProperty: true, showType: true }

export class UMLAttributeView extends HideableItemView {
  static flags = { ...everything, showMultiplicity: true }
  static flagged = 'View' // associations show attributes too, as qualifiers
}

export class UMLAttributeCompartmentView extends UMLListCompartmentView {
  static list = 'attributes'
  static item = 'UMLAttributeView'
  static caption = 'attributes'
}

export class UMLOperationView extends HideableItemView {
  static flags = { ...everything, showMultiplicity: true, showOperationSignature: true }

  update(canvas: Canvas): void {
    super.update(canvas)
    const operation = this.model as UMLOperation | null
    // Set on every update in both directions, so an operation that stops being abstract loses its
    // italics again. Without a model the style stays as it was.
    if (operation) this.font.style = operation.isAbstract ? Font.FS_ITALIC : Font.FS_NORMAL
  }
}

export class UMLOperationCompartmentView extends UMLListCompartmentView {
  static list = 'operations'
  static item = 'UMLOperationView'
  static caption = 'operations'
}

export class UMLReceptionView extends HideableItemView {
  static flags = { ...everything, showOperationSignature: true }

  /** Multiplicities are not among them. */
  getDisplayOptions(): DisplayOptions {
    // Picks the options by name, so `showMultiplicity` is dropped even if the base class supplies
    // it.
    const { showVisibility, stereotypeDisplay, showProperty, showType, showOperationSignature } =
      super.getDisplayOptions()
    return { showVisibility, stereotypeDisplay, showProperty, showType, showOperationSignature }
  }
}

export class UMLReceptionCompartmentView extends UMLListCompartmentView {
  static list = 'receptions'
  static item = 'UMLReceptionView'
  static caption = 'receptions'
}

export class UMLTemplateParameterView extends HideableItemView {
  static flags = { showType: true }
}

/** A list in a box of its own, which stands out from its owner. */
class BoxedListView extends UMLListCompartmentView {
  static dash: number[] | undefined

  drawShadow(canvas: Canvas): void {
    // Uses the same figure and bounds as `drawObject`; a change to one has to be made in the
    // other, or the shadow no longer fits the box.
    inShadow(canvas, () => shade(canvas, box, this.getBoundingBox()))
  }

  drawObject(canvas: Canvas): void {
    // `dash` is read from the actual class: the template list passes `[3]`, while the qualifier
    // list inherits undefined.
    paint(canvas, box, this.getBoundingBox(), (this.constructor as typeof BoxedListView).dash)
  }
}

/** The upper right corner of a template. */
export class UMLTemplateParameterCompartmentView extends BoxedListView {
  static list = 'templateParameters'
  static item = 'UMLTemplateParameterView'
  static dash = [3]
}

/** The attributes by which one end of an association finds its objects. */
export class UMLQualifierCompartmentView extends BoxedListView {
  static list = 'qualifiers'
  static item = 'UMLAttributeView'
}
