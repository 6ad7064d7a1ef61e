/*
 * Builds the box that classifiers share: a name, three compartments of features and a corner box
 * for template parameters. Update binds the compartments to the model and settles which are
 * visible, and sizing, arranging and drawing then follow that visibility. The corner box is not
 * among getAllCompartments, so its room is added in sizeObject and taken from mainRect again in
 * arrangeCommon, and these two have to agree.
 */
import type { Canvas } from 'tessaly/core/core.js'
import { addPart, bindModel } from 'tessaly/notation/parts.js'
import type { UMLClassifier } from '../model/index.js'
import type { UMLCompartmentView } from './compartments.js'
import * as sizes from './constants.js'
import {
  UMLAttributeCompartmentView,
  UMLOperationCompartmentView,
  UMLReceptionCompartmentView,
  UMLTemplateParameterCompartmentView,
} from './feature-compartments.js'
import { isIconic, UMLGeneralNodeView } from './general-node.js'

export interface UMLClassifierView extends Fields.UMLClassifierView {}

/** The box of a classifier with the compartments of its features; a template's parameters stand in the corner. */
export class UMLClassifierView extends UMLGeneralNodeView {
  declare model: UMLClassifier | null

  constructor() {
    super()
    this.containerChangeable = true
    this.attributeCompartment = addPart(this, new UMLAttributeCompartmentView())
    this.operationCompartment = addPart(this, new UMLOperationCompartmentView())
    this.receptionCompartment = addPart(this, new UMLReceptionCompartmentView())
    this.templateParameterCompartment = addPart(this, new UMLTemplateParameterCompartmentView())
  }

  getAllCompartments(): UMLCompartmentView[] {
    return [
      this.nameCompartment,
      this.attributeCompartment,
      this.operationCompartment,
      this.receptionCompartment,
    ]
  }

  update(canvas: Canvas): void {
    const { model, attributeCompartment, operationCompartment, receptionCompartment } = this
    const template = this.templateParameterCompartment
    if (model) {
      bindModel(attributeCompartment, model)
      bindModel(operationCompartment, model)
      bindModel(receptionCompartment, model)
      bindModel(template, model)
      template.visible = model.templateParameters.length > 0
    }
    // Comes after the model has had its say, so an icon shows no parameters even for a template.
    if (isIconic(this)) template.visible = false
    attributeCompartment.visible = !this.suppressAttributes
    operationCompartment.visible = !this.suppressOperations
    receptionCompartment.visible = !this.suppressReceptions
    super.update(canvas)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    const template = this.templateParameterCompartment
    if (!template.visible) return
    // Fixed here because arrangeCommon measures from this width and height.
    template.width = template.minWidth
    template.height = template.minHeight
    // The wider of box and parameters counts, and the margins are added to it. With margins of 10
    // and 5, a box of 100 and parameters of 60 need 115. In height, a box of 50 and parameters of
    // 20 that overlap by 6 need 64.
    this.minWidth =
      Math.max(this.minWidth, template.width) +
      sizes.TEMPLATEPARAMETERCOMPARTMENT_LEFT_MARGIN +
      sizes.TEMPLATEPARAMETERCOMPARTMENT_RIGHT_OCCUPY
    this.minHeight += template.height - sizes.TEMPLATEPARAMETERCOMPARTMENT_OVERLAP
  }

  arrangeCommon(canvas: Canvas): void {
    super.arrangeCommon(canvas)
    const template = this.templateParameterCompartment
    if (!template.visible) return
    // Flush with the upper right corner of the whole view, so longer parameters grow to the left.
    template.left = this.getRight() - template.width
    template.top = this.top
    template.arrange(canvas)
    // Pushes the box down by just the height that sizeObject added, and the next line draws in its
    // right side, so the parameters overlap its upper edge and stand out at the right.
    this.mainRect.y1 += template.height - sizes.TEMPLATEPARAMETERCOMPARTMENT_OVERLAP
    this.mainRect.x2 -= sizes.TEMPLATEPARAMETERCOMPARTMENT_RIGHT_OCCUPY
  }

  drawObject(canvas: Canvas): void {
    // The separators come afterwards, so the fill of the box does not cover them.
    super.drawObject(canvas)
    drawSeparator(canvas, this.attributeCompartment)
    drawSeparator(canvas, this.operationCompartment)
    drawSeparator(canvas, this.receptionCompartment)
  }
}

/** Parts a compartment from the one above it. */
export function drawSeparator(canvas: Canvas, { visible, left, top, right }: UMLCompartmentView): void {
  // Rounded to a whole position. A hidden compartment gets no line, whatever place it last had.
  const y = Math.round(top)
  if (visible) canvas.line(left, y, right - 1, y)
}
