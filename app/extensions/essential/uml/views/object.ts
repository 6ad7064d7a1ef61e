/*
 * Shows objects with their slots, the links between instances, and the line between an object and
 * a link. An object shares its model with the compartment of its slots, which it binds anew on
 * each update. The box is drawn over the whole bounding box, whatever the form. Slots, their
 * compartment and the line from object to link are set up by static fields alone.
 */
import type { Canvas, View } from 'tessaly/core/core.js'
import { box, paint } from 'tessaly/core/views/figures.js'
import { addPart, bindModel, showsAny, showText, takeLook } from 'tessaly/notation/parts.js'
import type { UMLClass } from '../model/index.js'
import { drawActiveSides } from './class.js'
import { drawSeparator } from './classifier.js'
import { UMLListCompartmentView } from './compartments.js'
import { InstanceView } from './instance.js'
import { HideableItemView } from './items.js'
import { StandInView } from './ties.js'
import { UMLUndirectedRelationshipView } from './undirected-relationship.js'

export class UMLSlotView extends HideableItemView {
  static flags = { showVisibility: true, stereotypeDisplay: 'label', showProperty: true, showType: true }
  /**
   * Whatever view owns the compartment decides on the text; the flags above count only for a slot
   * without such an owner.
   */
  static flagged = 'View'
}

export class UMLSlotCompartmentView extends UMLListCompartmentView {
  static list = 'slots'
  static item = 'UMLSlotView'
}

export interface UMLObjectView extends Fields.UMLObjectView {}

/** A plain box in every form. */
export class UMLObjectView extends InstanceView {
  constructor() {
    super()
    takeLook(this, 'uml.object')
    this.slotCompartment = addPart(this, new UMLSlotCompartmentView())
  }

  update(canvas: Canvas): void {
    const { model, slotCompartment } = this
    if (model) {
      bindModel(slotCompartment, model)
      // Set before the inherited update, so that this already finds an empty compartment hidden.
      slotCompartment.visible = model.slots.length > 0
    }
    super.update(canvas)
    // Comes after the inherited update, so that the value has the last word in this label. An
    // empty value leaves the label as it is.
    if (model?.value) showText(this.nameCompartment.namespaceLabel, model.value)
  }

  drawObject(canvas: Canvas): void {
    const rect = this.getBoundingBox()
    paint(canvas, box, rect)
    // The classifier can be missing or of another kind than a class; then no sides are drawn.
    if ((this.model?.classifier as UMLClass | undefined)?.isActive) drawActiveSides(canvas, rect)
    drawSeparator(canvas, this.slotCompartment)
  }
}

export class UMLLinkView extends UMLUndirectedRelationshipView {
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLInstance')
  }
}

export class UMLLinkObjectLinkView extends StandInView {
  static sides: [string, ...string[]][] = [
    ['objectSide', 'UMLObject'],
    ['linkSide', 'UMLLink'],
  ]
}
