/*
 * Draws classes, signals, data types, primitive types and enumerations on top of the shared
 * classifier box. Most of the work stays in UMLClassifierView; the views here set a keyword and a
 * look, add what is special to them and call the inherited steps. A class has to reckon with the
 * template parameters that stand out from its box, while an enumeration adds a compartment for its
 * literals.
 */
import { type Canvas, Point, type Rect } from 'tessaly/core/core.js'
import { addPart, bindModel, takeLook } from 'tessaly/notation/parts.js'
import type { UMLClass } from '../model/index.js'
import { drawSeparator, UMLClassifierView } from './classifier.js'
import { type UMLCompartmentView, UMLListCompartmentView } from './compartments.js'
import { CLASS_ACTIVE_VERTLINE_WIDTH, NAME_ALONE } from './constants.js'
import { HideableItemView } from './items.js'

export class UMLClassView extends UMLClassifierView {
  constructor() {
    super()
    takeLook(this, 'uml.class', {
      stereotypeDisplay: 'label',
      suppressAttributes: false,
      suppressOperations: false,
    })
  }

  /** The box of a template, and its parameters, which stand out from it. */
  getOutline(): Point[] | null {
    const { visible, left, top, right, bottom } = this.templateParameterCompartment
    if (!visible) return null
    const { x1, y1, x2, y2 } = this.mainRect
    // Goes clockwise from the upper left of the main box, up and around the parameters, and back.
    // With the main box from (0, 20) to (100, 80) and the parameters from (50, 0) to (110, 30), it
    // passes (50, 20), (50, 0), (110, 0), (110, 30) and (100, 30) before it goes down the right
    // side.
    const corners = [
      [x1, y1],
      [left, y1],
      [left, top],
      [right, top],
      [right, bottom],
      [x2, bottom],
      [x2, y2],
      [x1, y2],
    ]
    return corners.map(([x, y]) => new Point(x, y))
  }

  /** Lines lead to the class, not to its parameters. */
  getCore(): Rect {
    // A copy, so a caller that changes the result does not shift the box itself.
    return this.templateParameterCompartment.visible ? this.mainRect.copy() : super.getCore()
  }

  drawCommon(canvas: Canvas): void {
    super.drawCommon(canvas)
    // Uses mainRect, so the lines keep to the box and do not run beside the parameters.
    if ((this.model as UMLClass | null)?.isActive) drawActiveSides(canvas, this.mainRect)
  }
}

/** The second lines at both sides of what runs by itself. */
export function drawActiveSides(canvas: Canvas, { x1, y1, x2, y2 }: Rect): void {
  // The edge is rounded before the inset is added: with an inset of 3, an edge at 10.4 puts the
  // line at 13.
  const left = Math.round(x1) + CLASS_ACTIVE_VERTLINE_WIDTH
  const right = Math.round(x2) - CLASS_ACTIVE_VERTLINE_WIDTH
  canvas.line(left, y1, left, y2)
  canvas.line(right, y1, right, y2)
}

export class UMLSignalView extends UMLClassifierView {
  static keyword = '«signal»'

  constructor() {
    super()
    takeLook(this, 'uml.signal')
  }
}

export class UMLDataTypeView extends UMLClassifierView {
  static keyword = '«dataType»'

  constructor() {
    super()
    takeLook(this, 'uml.datatype')
    // Set after takeLook, so these values have the last word. The features stay hidden until
    // someone asks for them.
    this.suppressAttributes = true
    this.suppressOperations = true
  }
}

export class UMLPrimitiveTypeView extends UMLClassifierView {
  static keyword = '«primitiveType»'

  constructor() {
    super()
    takeLook(this, 'uml.primitivetype')
    this.suppressAttributes = true
    this.suppressOperations = true
  }
}

export class UMLEnumerationLiteralView extends HideableItemView {
  static flags = { showVisibility: true, stereotypeDisplay: 'label', showProperty: true }
}

export class UMLEnumerationLiteralCompartmentView extends UMLListCompartmentView {
  static list = 'literals'
  static item = 'UMLEnumerationLiteralView'
}

export interface UMLEnumerationView extends Fields.UMLEnumerationView {}

export class UMLEnumerationView extends UMLClassifierView {
  static keyword = '«enumeration»'

  constructor() {
    super()
    takeLook(this, 'uml.enumeration', { ...NAME_ALONE, suppressLiterals: false })
    this.enumerationLiteralCompartment = addPart(this, new UMLEnumerationLiteralCompartmentView())
  }

  getAllCompartments(): UMLCompartmentView[] {
    // The order from top to bottom: literals come straight after the name, before the compartments
    // that other classifiers have, too.
    return [
      this.nameCompartment,
      this.enumerationLiteralCompartment,
      this.attributeCompartment,
      this.operationCompartment,
      this.receptionCompartment,
    ]
  }

  update(canvas: Canvas): void {
    const { model, enumerationLiteralCompartment: literals } = this
    // Bound and shown or hidden before super.update, the order that UMLClassifierView keeps for
    // its own compartments.
    if (model) bindModel(literals, model)
    literals.visible = !this.suppressLiterals
    super.update(canvas)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    // The inherited drawing parts off attributes, operations and receptions but does not know this
    // compartment.
    drawSeparator(canvas, this.enumerationLiteralCompartment)
  }
}
