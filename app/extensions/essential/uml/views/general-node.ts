import { type Canvas, NodeView, Point, Rect } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, crossedBox, inShadow, paint, shade } from 'tessaly/core/views/figures.js'
import { addPart, bindModel, setText, showText } from 'tessaly/notation/parts.js'
import type { UMLImage, UMLModelElement } from '../model/index.js'
import { showsStereotype } from '../model/texts.js'
import { UMLCompartmentView, UMLNameCompartmentView } from './compartments.js'
import * as sizes from './constants.js'
import { drawStereotypeIcon, sizeOf } from './stereotype-icon.js'

const canonical = {
  size: 'sizeAsCanonicalForm',
  arrange: 'arrangeAsCanonicalForm',
  drawShadow: 'drawShadowAsCanonicalForm',
  draw: 'drawAsCanonicalForm',
} as const
const decoration = {
  size: 'sizeAsDecorationForm',
  arrange: 'arrangeAsDecorationForm',
  drawShadow: 'drawShadowAsDecorationForm',
  draw: 'drawAsDecorationForm',
} as const
const iconic = {
  size: 'sizeAsIconicForm',
  arrange: 'arrangeAsIconicForm',
  drawShadow: 'drawShadowAsIconicForm',
  draw: 'drawAsIconicForm',
} as const

/** The operations that each stereotype display uses; files may hold others, which use none. */
const forms = new Map<string, typeof canonical | typeof decoration | typeof iconic>([
  ['none', canonical],
  ['label', canonical],
  ['decoration', decoration],
  ['decoration-label', decoration],
  ['icon', iconic],
  ['icon-label', iconic],
])

export const isCanonical = (view: UMLGeneralNodeView) => forms.get(view.stereotypeDisplay) === canonical
export const isDecorated = (view: UMLGeneralNodeView) => forms.get(view.stereotypeDisplay) === decoration
export const isIconic = (view: UMLGeneralNodeView) => forms.get(view.stereotypeDisplay) === iconic

export interface UMLGeneralNodeView extends Fields.UMLGeneralNodeView {}

/**
 * The base of the nodes that show their element in compartments, in one of three forms: a box (canonical), a box with
 * a small icon in its corner (decoration), or an icon above the texts (iconic). Every step of the drawing pass runs its
 * common operation and then that of the form (`drawCommon`, `drawAsCanonicalForm`); a subclass overrides single ones.
 */
export class UMLGeneralNodeView extends NodeView {
  static readonly SD_NONE = 'none'
  static readonly SD_LABEL = 'label'
  static readonly SD_DECORATION = 'decoration'
  static readonly SD_DECORATION_LABEL = 'decoration-label'
  static readonly SD_ICON = 'icon'
  static readonly SD_ICON_LABEL = 'icon-label'

  /** Stands in the place of the stereotype, if the class has one. */
  static keyword = ''

  declare model: UMLModelElement | null

  /** The box itself, without what stands out beside it. */
  mainRect = new Rect(0, 0, 0, 0)
  /** The place of the icon; lines may end at it. */
  iconRect = new Rect(0, 0, 0, 0)
  /** Width to height of the view's own icon, in percent. */
  iconRatio = 100
  /** Whether a stereotype's icon takes the place of the view's own. */
  showsStereotypeIcon = true

  constructor() {
    super()
    setInitialValues(this)
    this.nameCompartment = addPart(this, new UMLNameCompartmentView())
  }

  isWhole(): boolean {
    return !!this.model
  }

  hasStereotypeIcon(): boolean {
    const icon = iconOf(this)
    return !!icon && (!!icon.content || !!icon.image)
  }

  /** The place follows the icon that is shown: a square one would be tiny where a stick figure fits. */
  getShownIconRatio(): number {
    if (!this.showsStereotypeIcon || !this.hasStereotypeIcon()) return this.iconRatio
    const [width, height] = sizeOf(iconOf(this)!)
    return (width / height) * 100
  }

  /** The largest rectangle of a ratio, in percent, in the middle of another one. */
  computeIconRect(rect: Rect, ratioPercent: number): Rect {
    const isWide = rect.getRatioPercent() >= ratioPercent
    const width = isWide ? (rect.getHeight() * ratioPercent) / 100 : rect.getWidth()
    const height = isWide ? rect.getHeight() : (rect.getWidth() * 100) / ratioPercent
    const left = rect.x1 + (rect.getWidth() - width) / 2
    const top = rect.y1 + (rect.getHeight() - height) / 2
    return new Rect(left, top, left + width, top + height)
  }

  /** The stereotype's icon; where there is none, a subclass draws its own. */
  drawIcon(canvas: Canvas, rect: Rect): void {
    const icon = iconOf(this)
    if (icon && this.hasStereotypeIcon()) {
      const [width, height] = sizeOf(icon)
      const place = this.computeIconRect(rect, (width * 100) / height)
      drawStereotypeIcon(this, canvas, place, icon)
    } else {
      crossedBox.outline(canvas, rect)
    }
  }

  drawDecorationIcon(canvas: Canvas, rect: Rect): void {
    this.drawIcon(canvas, rect)
  }

  /** From the top down. */
  getAllCompartments(): UMLCompartmentView[] {
    return this.subViews.filter(each => each instanceof UMLCompartmentView)
  }

  /** The widest minimum width and the sum of the minimum heights of the visible compartments. */
  getSizeOfAllCompartments(_canvas: Canvas): Point {
    const size = new Point(0, 0)
    for (const { visible, minWidth, minHeight } of this.getAllCompartments()) {
      if (!visible) continue
      size.x = Math.max(size.x, minWidth)
      size.y += minHeight
    }
    return size
  }

  /** They are a pixel wider than the rectangle, so that lines along them meet its border. */
  arrangeAllCompartments(rect: Rect, canvas: Canvas): void {
    let top = rect.y1
    for (const compartment of this.getAllCompartments()) {
      if (!compartment.visible) continue
      compartment.left = rect.x1
      compartment.top = top
      compartment.width = rect.x2 - rect.x1 + 1
      compartment.height = compartment.minHeight
      compartment.arrange(canvas)
      top += compartment.height
    }
  }

  /** For symbols that hold little but their name. A sign may stand below it. */
  arrangeInMiddle(canvas: Canvas, sign = 0): void {
    const { x1, y1, x2 } = this.mainRect
    const y2 = this.mainRect.y2 - sign
    const spare = Math.max(0, y2 - y1 - this.getSizeOfAllCompartments(canvas).y)
    this.arrangeAllCompartments(new Rect(x1, y1 + Math.floor(spare / 2), x2, y2), canvas)
  }

  /** Grows over the contained views that ask for it. */
  delimitContainingBoundary(canvas: Canvas): void {
    for (const view of this.containedViews) {
      if (!view.containerExtending) continue
      const bounds = view.getBoundingBox(canvas)
      bounds.expand(sizes.COMPARTMENT_LEFT_PADDING)
      bounds.union(this.getBoundingBox(canvas))
      this.left = bounds.x1
      this.top = bounds.y1
      this.setRight(bounds.x2)
      this.setBottom(bounds.y2)
    }
  }

  getStereotypeLabelText(): string {
    return (this.constructor as typeof UMLGeneralNodeView).keyword || this.model!.getStereotypeString()
  }

  getNameLabelText(): string {
    return this.model!.name
  }

  update(canvas: Canvas): void {
    const { model, nameCompartment, stereotypeDisplay } = this
    if (model) {
      bindModel(nameCompartment, model)
      const { stereotypeLabel, nameLabel, namespaceLabel, propertyLabel } = nameCompartment
      setText(stereotypeLabel, this.getStereotypeLabelText())
      setText(nameLabel, this.getNameLabelText())
      showText(namespaceLabel, model.getNamespaceString(), this.showNamespace)
      showText(propertyLabel, model.getPropertyString(), this.showProperty)
      nameCompartment.wordWrap = this.wordWrap
      if (stereotypeDisplay === 'label') stereotypeLabel.visible = !!stereotypeLabel.text
      else if (forms.has(stereotypeDisplay)) stereotypeLabel.visible = showsStereotype(this)
    }
    super.update(canvas)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    this.sizeCommon(canvas)
    const form = forms.get(this.stereotypeDisplay)
    if (form) this[form.size](canvas, showsStereotype(this))
    this.delimitContainingBoundary(canvas)
  }

  sizeCommon(_canvas: Canvas): void {}

  sizeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    const { x, y } = this.getSizeOfAllCompartments(canvas)
    this.minWidth = x
    this.minHeight = y
  }

  sizeAsDecorationForm(canvas: Canvas, _showLabel: boolean): void {
    const { x, y } = this.getSizeOfAllCompartments(canvas)
    this.minWidth = Math.max(this.nameCompartment.minWidth + DECORATION_WIDTH, x)
    this.minHeight = y
  }

  sizeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
    const [width, height] = this.hasStereotypeIcon()
      ? sizeOf(iconOf(this)!)
      : [sizes.ICONICVIEW_ICONMINWIDTH, sizes.ICONICVIEW_ICONMINHEIGHT]
    this.sizeWithIcon(canvas, width, height)
  }

  /** The minimum for an icon of that size above the texts. */
  sizeWithIcon(canvas: Canvas, width: number, height: number): void {
    const { x, y } = this.getSizeOfAllCompartments(canvas)
    this.minWidth = Math.max(x, width)
    this.minHeight = height + y
  }

  moveObject(canvas: Canvas | null, dx: number, dy: number): void {
    super.moveObject(canvas, dx, dy)
    for (const area of [this.mainRect, this.iconRect]) area.add(new Point(dx, dy))
  }

  arrangeObject(canvas: Canvas): void {
    this.arrangeCommon(canvas)
    const form = forms.get(this.stereotypeDisplay)
    if (form) this[form.arrange](canvas, showsStereotype(this))
    super.arrangeObject(canvas)
  }

  arrangeCommon(_canvas: Canvas): void {
    this.mainRect.setRect(this.left, this.top, this.getRight(), this.getBottom())
  }

  arrangeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    this.arrangeAllCompartments(this.mainRect, canvas)
  }

  arrangeAsDecorationForm(canvas: Canvas, _showLabel: boolean): void {
    this.arrangeAllCompartments(this.mainRect, canvas)
    this.nameCompartment.width = this.width - DECORATION_WIDTH
    this.nameCompartment.arrange(canvas)
  }

  arrangeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
    const { x1, y1, x2, y2 } = this.mainRect
    const texts = this.getSizeOfAllCompartments(canvas).y
    const icon = this.computeIconRect(new Rect(x1, y1, x2, y2 - texts), this.getShownIconRatio())
    this.iconRect = new Rect(icon.x1, y1, icon.x2, y1 + icon.getHeight())
    this.arrangeAllCompartments(new Rect(x1, this.iconRect.y2, x2, y2), canvas)
  }

  drawShadow(canvas: Canvas): void {
    inShadow(canvas, () => {
      this.drawShadowCommon(canvas)
      const form = forms.get(this.stereotypeDisplay)
      if (form) this[form.drawShadow](canvas, showsStereotype(this))
    })
    super.drawShadow(canvas)
  }

  drawShadowCommon(_canvas: Canvas): void {}

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, box, this.mainRect)
  }

  drawShadowAsDecorationForm(canvas: Canvas, showLabel: boolean): void {
    this.drawShadowAsCanonicalForm(canvas, showLabel)
  }

  drawShadowAsIconicForm(_canvas: Canvas, _showLabel: boolean): void {}

  drawObject(canvas: Canvas): void {
    this.drawCommon(canvas)
    const form = forms.get(this.stereotypeDisplay)
    if (form) this[form.draw](canvas, showsStereotype(this))
  }

  drawCommon(canvas: Canvas): void {
    if (!isIconic(this)) paint(canvas, box, this.mainRect)
  }

  drawAsCanonicalForm(_canvas: Canvas, _showLabel: boolean): void {}

  drawAsDecorationForm(canvas: Canvas, _showLabel: boolean): void {
    const right = this.mainRect.x2 - sizes.COMPARTMENT_RIGHT_PADDING
    const top = this.mainRect.y1 + sizes.COMPARTMENT_TOP_PADDING
    const corner = new Rect(
      right - sizes.DECORATION_ICON_WIDTH,
      top,
      right,
      top + sizes.DECORATION_ICON_HEIGHT,
    )
    this.iconRect = this.computeIconRect(corner, this.getShownIconRatio())
    this.drawDecorationIcon(canvas, this.iconRect)
  }

  drawAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
    this.drawIcon(canvas, this.iconRect)
  }
}

/** What the icon takes from the width of the name. */
const DECORATION_WIDTH =
  sizes.DECORATION_ICON_WIDTH + sizes.COMPARTMENT_LEFT_PADDING + sizes.COMPARTMENT_RIGHT_PADDING

export function iconOf({ model }: UMLGeneralNodeView): UMLImage | null {
  const stereotype = model?.stereotype
  return stereotype instanceof type.UMLStereotype ? stereotype.icon : null
}
