/*
 * Holds the views for the inner structure of classifiers and for collaborations: ports, parts,
 * connectors, collaborations, their uses and role bindings. In each, update() brings texts and
 * visibility in line with the model, sizing derives minimum measures from them, arranging places
 * the contents, and drawing paints the result. The two collaboration views share the helpers that
 * fit an ellipse around the name. The connector also looks after model data: when one of its ends
 * moves in a communication diagram, the messages on it are redirected through the operation
 * builder.
 */
import {
  type Canvas,
  EdgeParasiticView,
  EdgeView,
  type Element,
  isA,
  NodeView,
  type Point,
  type Rect,
  type View,
} from 'tessaly/core/core.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { box, ellipse, paint, shade } from 'tessaly/core/views/figures.js'
import { sidePoint } from 'tessaly/notation/border.js'
import { addEdgeLabel, addPart, bindModel, showsAny, showText, takeLook } from 'tessaly/notation/parts.js'
import {
  UMLAttribute,
  type UMLCollaboration,
  type UMLCollaborationUse,
  type UMLConnector,
  type UMLMessage,
  type UMLPort,
  type UMLRoleBinding,
} from '../model/index.js'
import { concat, enclose, getVarName } from '../model/texts.js'
import { UMLCommMessageView } from './communication.js'
import * as sizes from './constants.js'
import { UMLTemplateParameterCompartmentView } from './feature-compartments.js'
import { UMLFloatingNodeView } from './floating-node.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { isCanonical, UMLGeneralNodeView } from './general-node.js'
import { OwnIconMixin } from './own-icon.js'
import { UMLUndirectedRelationshipView } from './undirected-relationship.js'

/** The outline of what only refers to something: parts that aren't owned, collaborations and their uses. */
const DASHED = [5]

export interface UMLPortView extends Fields.UMLPortView {}

/** A square that keeps to the border of its container. */
export class UMLPortView extends UMLFloatingNodeView {
  declare model: UMLPort | null

  sizable = NodeView.SZ_NONE

  constructor() {
    super()
    takeLook(this, 'uml.port')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    this.showFeature(this)
  }

  sizeObject(canvas: Canvas): void {
    this.minWidth = sizes.PORT_MINWIDTH
    this.minHeight = sizes.PORT_MINHEIGHT
    super.sizeObject(canvas)
  }

  arrange(canvas: Canvas): void {
    if (this.containerView) {
      // The centre is read before the size is set, since a new size would shift it. The port is
      // then centred on the place found: with a width of 12, a place at x = 100 gives left = 94.
      // Without a container the port stays where it is.
      const place = sidePoint(this.containerView.getBoundingBox(canvas), this.getCenter())
      this.width = sizes.PORT_MINWIDTH
      this.height = sizes.PORT_MINHEIGHT
      this.left = place.x - this.width / 2
      this.top = place.y - this.height / 2
    }
    super.arrange(canvas)
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}

export interface UMLPartView extends Fields.UMLPartView {}

/** A plain box in every form. */
export class UMLPartView extends UMLGeneralNodeView {
  declare model: UMLAttribute | null

  constructor() {
    super()
    this.showVisibility = false
    takeLook(this, 'uml.part')
  }

  /** Ends with the properties, which need no line of their own. */
  getNameLabelText(): string {
    // Needs a model, as the assertion below says.
    const { showVisibility, showType, showMultiplicity, showProperty } = this
    return this.model!.getString({ showVisibility, showType, showMultiplicity, showProperty })
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { nameLabel, propertyLabel } = this.nameCompartment
    nameLabel.underline = !!this.model?.isStatic
    // Hidden after super.update(), whatever that decided, because the name label already carries
    // the properties.
    propertyLabel.visible = false
  }

  drawObject(canvas: Canvas): void {
    // A part without a model counts as not owned and is drawn dashed.
    const isOwned = this.model?.aggregation === UMLAttribute.AK_COMPOSITE
    paint(canvas, box, this.getBoundingBox(), isOwned ? undefined : DASHED)
  }
}

export class UMLConnectorView extends UMLUndirectedRelationshipView {
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, this.#isBetweenLifelines() ? 'UMLLifeline' : 'UMLModelElement')
  }

  /** Between lifelines it joins the roles that these stand for. */
  getEndAt(view: View): [View, Element | null] {
    // A lifeline that represents nothing gives null as the element, though the view itself is
    // still returned.
    return [view, this.#isBetweenLifelines() ? ((view.model as any).represent ?? null) : view.model]
  }

  /** Its messages follow the end that goes elsewhere. */
  recordReconnection(builder: OperationBuilder, end: View, isTail: boolean): void {
    if (!this.#isBetweenLifelines()) return
    // isTail names the end that moves, so the other end tells which side of each message remains.
    const stayed = (isTail ? this.head : this.tail)!.model
    for (const view of app.repository.getRefsTo(this)) {
      if (!(view instanceof UMLCommMessageView) || view.hostEdge !== this) continue
      const message = view.model as UMLMessage
      // If a connector from A to B is moved from B to C, `stayed` is A. A message from A to B then
      // gets C as its target, and one from B to A gets C as its source. Messages that touch A at
      // neither end are left alone.
      if (message.source === stayed) builder.fieldAssign(message, 'target', end.model)
      else if (message.target === stayed) builder.fieldAssign(message, 'source', end.model)
    }
  }

  #isBetweenLifelines(): boolean {
    // Decided by the diagram and not by the ends, so it also holds while an end is still missing.
    return isA(this._parent, 'UMLCommunicationDiagram')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const model = this.model as UMLConnector | null
    if (!model) return
    const type = enclose(': ', this.showType && getVarName(model.type))
    // getString() is asked only if there is a name, so an unnamed connector shows at most its
    // type.
    showText(this.nameLabel, concat(model.name && model.getString(this), type))
  }
}

export interface UMLCollaborationView extends Fields.UMLCollaborationView {}

const smallCollaboration = {
  width: sizes.COLLABORATION_MINWIDTH,
  height: sizes.COLLABORATION_MINHEIGHT,
  draw(canvas: Canvas, rect: Rect, view: UMLGeneralNodeView): void {
    paint(canvas, ellipse, view.computeIconRect(rect, view.iconRatio), DASHED)
  },
}

/** An ellipse around the name, below the parameters of a template. */
export class UMLCollaborationView extends OwnIconMixin(UMLGeneralNodeView, smallCollaboration) {
  declare model: UMLCollaboration | null

  constructor() {
    super()
    takeLook(this, 'uml.collaboration')
    this.templateParameterCompartment = addPart(this, new UMLTemplateParameterCompartmentView())
  }

  update(canvas: Canvas): void {
    const { model, templateParameterCompartment: template } = this
    if (model) {
      // Visibility is settled here because sizing, arranging and the outline all depend on it.
      bindModel(template, model)
      template.visible = model.templateParameters.length > 0
    }
    super.update(canvas)
  }

  sizeAsCanonicalForm(_canvas: Canvas, _showLabel: boolean): void {
    sizeAroundName(this)
    const { visible, minWidth, minHeight } = this.templateParameterCompartment
    if (!visible) return
    // The wider of ellipse and parameters counts, not their sum, as the two stand one above the
    // other.
    this.minWidth =
      Math.max(this.minWidth, minWidth) +
      sizes.TEMPLATEPARAMETERCOMPARTMENT_LEFT_MARGIN +
      sizes.TEMPLATEPARAMETERCOMPARTMENT_RIGHT_OCCUPY
    // arrangeAsCanonicalForm() takes the same amount off the top again, which leaves the ellipse
    // the height that its name needs. For parameters 30 high and an overlap of 10, both steps
    // would use 20.
    this.minHeight += minHeight - sizes.TEMPLATEPARAMETERCOMPARTMENT_OVERLAP
  }

  /** The main rectangle is that of the ellipse. */
  arrangeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    const template = this.templateParameterCompartment
    if (template.visible) {
      // The ellipse gives up this strip first, because the left edge of the parameters is measured
      // from its new right edge. They end at the right edge of the whole view and so stick out
      // beyond the ellipse.
      this.mainRect.x2 -= sizes.TEMPLATEPARAMETERCOMPARTMENT_RIGHT_OCCUPY
      template.left = this.mainRect.x2 - template.minWidth
      template.top = this.top
      template.setRight(this.getRight())
      template.arrange(canvas)
      this.mainRect.y1 += template.height - sizes.TEMPLATEPARAMETERCOMPARTMENT_OVERLAP
    }
    // Comes last, since it reads the main rectangle that the parameters have just reduced.
    centerName(this, canvas)
  }

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, ellipse, this.mainRect)
  }

  getOutline(): Point[] | null {
    // With parameters showing, the ellipse is no longer the whole shape, so no outline is given.
    const isEllipse = isCanonical(this) && !this.templateParameterCompartment.visible
    return isEllipse ? ellipse.corners!(this.mainRect) : null
  }

  drawAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    paint(canvas, ellipse, this.mainRect, DASHED)
  }
}

/** An ellipse in every form. */
export class UMLCollaborationUseView extends UMLGeneralNodeView {
  declare model: UMLCollaborationUse | null

  constructor() {
    super()
    takeLook(this, 'uml.collaborationuse')
  }

  getNameLabelText(): string {
    const { name, type } = this.model!
    return name + enclose(': ', type?.name)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    // Runs after super.sizeObject() to replace the minimum size found there, whatever form the
    // view has.
    sizeAroundName(this)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    centerName(this, canvas)
  }

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, ellipse, this.mainRect)
  }

  getOutline(): Point[] | null {
    return ellipse.corners!(this.getBoundingBox())
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, ellipse, this.getBoundingBox(), DASHED)
  }
}

/** An ellipse around a box is larger by the square root of 2. */
function sizeAroundName(view: UMLGeneralNodeView): void {
  // An ellipse with the proportions of a box passes through its corners at this factor. A name of
  // 100 by 20 gives 141 by 28 after rounding down, and each measure is then raised to its own
  // minimum if it falls short.
  const { minWidth, minHeight } = view.nameCompartment
  view.minWidth = Math.max(Math.floor(Math.SQRT2 * minWidth), sizes.COLLABORATION_MINWIDTH)
  view.minHeight = Math.max(Math.floor(Math.SQRT2 * minHeight), sizes.COLLABORATION_MINHEIGHT)
}

function centerName({ nameCompartment, mainRect }: UMLGeneralNodeView, canvas: Canvas): void {
  nameCompartment.left = mainRect.x1
  nameCompartment.width = mainRect.getWidth()
  // In a rectangle from 0 to 100 a compartment 20 high starts at (0 + 100 - 20) / 2 = 40. Across,
  // it takes the full width, and arrange() follows once the bounds are set.
  nameCompartment.top = (mainRect.y1 + mainRect.y2 - nameCompartment.height) / 2
  nameCompartment.arrange(canvas)
}

export interface UMLRoleBindingView extends Fields.UMLRoleBindingView {}

export class UMLRoleBindingView extends UMLGeneralEdgeView {
  declare model: UMLRoleBinding | null

  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  constructor() {
    super()
    // The label stands near the head, the end at which canConnectTo() asks for the attribute that
    // plays the role.
    this.roleNameLabel = addEdgeLabel(this, EdgeParasiticView.EP_HEAD, -Math.PI / 6, 30)
  }

  update(canvas: Canvas): void {
    const { model, roleNameLabel } = this
    if (model) {
      showText(roleNameLabel, model.roleName)
      bindModel(roleNameLabel, model)
    }
    super.update(canvas)
  }

  canConnectTo(view: View, isTail: boolean): boolean {
    return showsAny(view, isTail ? 'UMLCollaborationUse' : 'UMLAttribute')
  }
}
