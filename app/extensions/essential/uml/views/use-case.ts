/*
 * Draws the parts of a use case diagram: use cases with their extension points, actors, the
 * subject around them, and the include and extend lines. For a use case, sizing sets the least
 * width and height, arranging stacks the lists at the bottom and centres the name above them, and
 * drawing puts the ellipse in the space left over. These steps and the outline share listsBelow,
 * so a change to it moves them together. OwnIconMixin takes the two icon objects, a small ellipse
 * and a stick figure, together with the class to extend.
 */
import { type Canvas, EdgeView, Point, Rect, type View } from 'tessaly/core/core.js'
import { box, ellipse, paint, shade } from 'tessaly/core/views/figures.js'
import { addPart, bindModel, SIZE_AROUND_OTHERS, showsAny, takeLook } from 'tessaly/notation/parts.js'
import type { UMLUseCase, UMLUseCaseSubject } from '../model/index.js'
import { drawSeparator, UMLClassifierView } from './classifier.js'
import { type UMLCompartmentView, UMLListCompartmentView } from './compartments.js'
import * as sizes from './constants.js'
import { NAME_ALONE } from './constants.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { isCanonical, isDecorated, UMLGeneralNodeView } from './general-node.js'
import { HideableItemView } from './items.js'
import { OwnIconMixin } from './own-icon.js'

export class UMLExtensionPointView extends HideableItemView {
  static flags = { stereotypeDisplay: 'label', showProperty: true }
}

/**
 * The two strings tie the list to the model's field and to the view class of its items, so
 * renaming either means changing it here too.
 */
export class UMLExtensionPointCompartmentView extends UMLListCompartmentView {
  static list = 'extensionPoints'
  static item = 'UMLExtensionPointView'
}

export const smallUseCase = {
  width: sizes.USECASE_ICON_MINWIDTH,
  height: sizes.USECASE_ICON_MINHEIGHT,
  draw(canvas: Canvas, rect: Rect, view: UMLGeneralNodeView): void {
    paint(canvas, ellipse, view.computeIconRect(rect, sizes.USECASE_RATIO_PERCENT))
  },
}

export interface UMLUseCaseView extends Fields.UMLUseCaseView {}

/** An ellipse around the name, and the other compartments below it. */
export class UMLUseCaseView extends OwnIconMixin(UMLClassifierView, smallUseCase) {
  declare model: UMLUseCase | null

  constructor() {
    super()
    takeLook(this, 'uml.usecase', NAME_ALONE)
    this.extensionPointCompartment = addPart(this, new UMLExtensionPointCompartmentView())
  }

  /** Receptions have no place here. */
  getAllCompartments(): UMLCompartmentView[] {
    // The order counts: the lists after the name are stacked from top to bottom as they stand
    // here.
    return [
      this.nameCompartment,
      this.attributeCompartment,
      this.operationCompartment,
      this.extensionPointCompartment,
    ]
  }

  update(canvas: Canvas): void {
    const { model, extensionPointCompartment } = this
    if (model) {
      bindModel(extensionPointCompartment, model)
      // An empty list is hidden, and so takes no height and does not stop lines from ending at the
      // ellipse.
      extensionPointCompartment.visible = model.extensionPoints.length > 0
    }
    super.update(canvas)
    // This comes after super.update so that it overrules what the base decided. Since
    // getAllCompartments leaves receptions out, nothing here would size or place them.
    this.receptionCompartment.visible = false
  }

  /** The least ellipse around a rectangle is wider and higher by the square root of two. */
  sizeAsCanonicalForm(_canvas: Canvas, _showLabel: boolean): void {
    const { minWidth, minHeight } = this.nameCompartment
    const lists = listsBelow(this)
    // Widths compete while heights add up. A name of 100 by 40 asks for an ellipse of 141 by 56,
    // unless the constants ask for more; the lists lie below the ellipse, so their widths count
    // without the factor and their heights are added.
    this.minWidth = Math.max(
      Math.floor(minWidth * Math.SQRT2),
      sizes.USECASE_MINWIDTH,
      ...lists.map(each => each.minWidth),
    )
    this.minHeight =
      Math.max(Math.floor(minHeight * Math.SQRT2), sizes.USECASE_MINHEIGHT) +
      lists.reduce((sum, each) => sum + each.minHeight, 0)
  }

  arrangeAsCanonicalForm(canvas: Canvas, showLabel: boolean): void {
    super.arrangeAsCanonicalForm(canvas, showLabel)
    const { nameCompartment, mainRect } = this
    const width = mainRect.getWidth()
    let bottom = mainRect.y2
    // Goes from the last list to the first, upwards from the lower edge, so spare height goes to
    // the ellipse. With y2 at 200 and lists 30 and 20 high, the last begins at 180 and the first
    // at 150. The filter in listsBelow makes a new array, so reversing it is harmless to others.
    for (const list of listsBelow(this).reverse()) {
      list.left = mainRect.x1
      list.width = width
      list.top = bottom - list.height
      list.arrange(canvas)
      bottom = list.top
    }
    // The reverse of the sizing: an ellipse 141 wide leaves 99 for the name, with 21 free on both
    // sides.
    nameCompartment.width = Math.floor(width / Math.SQRT2)
    nameCompartment.left = mainRect.x1 + (width - nameCompartment.width) / 2
    // By now bottom is the upper edge of the first list, or that of mainRect's lower side if there
    // are no lists.
    nameCompartment.top = (mainRect.y1 + bottom - nameCompartment.height) / 2
    nameCompartment.arrange(canvas)
  }

  /** With lists below the ellipse or parameters at its corner, lines end at the box around all. */
  getOutline(): Point[] | null {
    const isAlone = listsBelow(this).length === 0 && !this.templateParameterCompartment.visible
    return isCanonical(this) && isAlone ? ellipse.corners!(this.getBoundingBox()) : null
  }

  /**
   * Shadow and ellipse both ask placeOfEllipse, which keeps them in step.
   */
  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, ellipse, placeOfEllipse(this))
  }

  drawShadowAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
    if (!this.hasStereotypeIcon()) shade(canvas, ellipse, this.iconRect)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    drawSeparator(canvas, this.extensionPointCompartment)
  }

  drawAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    paint(canvas, ellipse, placeOfEllipse(this))
  }
}

const listsBelow = (view: UMLUseCaseView) =>
  view.getAllCompartments().filter(each => each.visible && each !== view.nameCompartment)

/** It keeps away from the extension points. */
function placeOfEllipse(view: UMLUseCaseView): Rect {
  // A copy, because y2 is lowered below and mainRect must keep its size for the other steps. With
  // y2 at 200 and extension points 30 high as the one list, the ellipse ends at 165: 30 for the
  // list and 5 for the gap.
  const place = view.mainRect.copy()
  for (const list of listsBelow(view)) place.y2 -= list.height
  if (view.extensionPointCompartment.visible) place.y2 -= EXTENSION_POINT_INTERVAL
  return place
}

const EXTENSION_POINT_INTERVAL = 5

export const stickFigure = {
  width: sizes.ACTOR_ICON_MINWIDTH,
  height: sizes.ACTOR_ICON_MINHEIGHT,
  // Everything scales with the rectangle. In one of 50 by 100 at the origin, the head spans 8 to
  // 42 across and 1 to 34 down, the arms are at 46, the hip at 66, and the feet end at 99.
  draw(canvas: Canvas, { x1, y1, x2, y2 }: Rect): void {
    const [width, height] = [x2 - x1, y2 - y1]
    const middle = x1 + width / 2
    const [neck, arms, hip] = [0.34, 0.46, 0.66].map(part => y1 + height * part)
    paint(canvas, ellipse, new Rect(x1 + width * 0.16, y1 + 1, x2 - width * 0.16, neck))
    canvas.line(middle, neck, middle, hip)
    canvas.line(x1 + width * 0.14, arms, x2 - width * 0.14, arms)
    canvas.line(middle, hip, x1, y2 - 1)
    canvas.line(middle, hip, x2, y2 - 1)
  },
}

/** A stick figure above its name. */
export class UMLActorView extends OwnIconMixin(UMLClassifierView, stickFigure) {
  constructor() {
    super()
    takeLook(this, 'uml.actor', NAME_ALONE)
  }

  /**
   * The canonical form of an actor is its iconic form. Sizing, arranging and drawing are each
   * passed on, and must stay so together, or a figure would be drawn in a layout made for the
   * other form.
   */
  sizeAsCanonicalForm(canvas: Canvas, showLabel: boolean): void {
    this.sizeAsIconicForm(canvas, showLabel)
  }

  arrangeAsCanonicalForm(canvas: Canvas, showLabel: boolean): void {
    this.arrangeAsIconicForm(canvas, showLabel)
  }

  /** The figure, and the texts below it, which may be much wider. */
  getOutline(): Point[] | null {
    if (isDecorated(this)) return null
    const { left, right, bottom } = this
    const { x1, y1, x2, y2 } = this.iconRect
    // Clockwise from the upper left of the figure. With an icon from 30 to 70 across and 80 high
    // in a view of 100 by 100, the outline is 40 wide down to 80 and 100 wide below that.
    const corners = [
      [x1, y1],
      [x2, y1],
      [x2, y2],
      [right, y2],
      [right, bottom],
      [left, bottom],
      [left, y2],
      [x1, y2],
    ]
    return corners.map(([x, y]) => new Point(x, y))
  }

  drawShadowAsCanonicalForm(_canvas: Canvas, _showLabel: boolean): void {}

  drawAsCanonicalForm(canvas: Canvas, showLabel: boolean): void {
    this.drawAsIconicForm(canvas, showLabel)
  }
}

/** The boundary of a system, behind its use cases. */
export class UMLUseCaseSubjectView extends UMLGeneralNodeView {
  declare model: UMLUseCaseSubject | null

  zIndex = -1
  selectZIndex = -1

  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  /** Actors stand outside. */
  surroundsViewKind(kind: string): boolean {
    return kind === 'UMLUseCaseView'
  }

  getNameLabelText(): string {
    // The name of the represented element wins; without such an element, or if its name is empty,
    // the subject's own text is used. A model must be set.
    return this.model!.represent?.name || super.getNameLabelText()
  }

  /** A box in every form. */
  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}

class UseCaseLinkView extends UMLGeneralEdgeView {
  lineMode = EdgeView.LM_DOT
  headEndStyle = EdgeView.ES_STICK_ARROW

  /**
   * Both ends follow the same rule, so which end is being connected does not matter.
   */
  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLUseCase')
  }
}

export class UMLIncludeView extends UseCaseLinkView {
  static keyword = '«include»'
}

export class UMLExtendView extends UseCaseLinkView {
  static keyword = '«extend»'
}
