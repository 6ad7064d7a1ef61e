// What most views of most notations are: a figure with the name of its element, and a line with the name beside it.

import type { Canvas } from '../core/graphics/canvas.js'
import { rectInRect } from '../core/graphics/coord.js'
import type { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'
import { setInitialValues } from '../core/initial-values.js'
import { EdgeView } from '../core/views/edge-view.js'
import { box, type Figure, inShadow, paint, shade } from '../core/views/figures.js'
import { LabelView } from '../core/views/label-view.js'
import { NodeView } from '../core/views/node-view.js'
import { type EdgeLabelView, EdgeParasiticView, type NodeLabelView } from '../core/views/parasitic-views.js'
import { addEdgeLabel, addNodeLabel, addPart, bindModel, setText, showText, widthsOfPhrase } from './parts.js'

type Size = [width: number, height: number]

/** How a node looks. A regular one is a row of such data; where it depends on the view, that comes last. */
export interface Shape {
  figure: Figure
  /** Strokes over the figure, which may follow from the element. */
  strokes?: (canvas: Canvas, box: Rect, view: any) => void
  hasShadow?: boolean
  /** The least size of the node, around a name of that size if it has one. */
  least?: (width: number, height: number, view: any) => Size
  /** The size that a name needs lest the outline runs through it. An edit of the name gives it; older files keep theirs. */
  room?: (width: number, height: number, view: any) => Size
  /** Where a name of that height stands in the node. Without it, in the middle. */
  nameIn?: (box: Rect, height: number, view: any) => Rect
  /** The name is never shown. */
  isNameless?: boolean
}

/** Paints its shape. */
export class ShapedNodeView extends NodeView {
  constructor() {
    super()
    setInitialValues(this)
  }

  getShape(): Shape {
    return { figure: box }
  }

  /** One that keeps its proportions when it is resized begins with those of its least size. */
  initialize(canvas: Canvas | null, x1: number, y1: number, x2: number, y2: number): void {
    super.initialize(canvas, x1, y1, x2, y2)
    if (this.sizable !== NodeView.SZ_RATIO) return
    const [width, height] = this.getShape().least?.(0, 0, this) ?? [1, 1]
    const scale = Math.min(this.width / width, this.height / height)
    Object.assign(this, { width: Math.round(scale * width), height: Math.round(scale * height) })
  }

  sizeObject(_canvas: Canvas): void {
    const [minWidth, minHeight] = this.getShape().least?.(0, 0, this) ?? [0, 0]
    Object.assign(this, { minWidth, minHeight })
  }

  getOutline(): Point[] | null {
    return this.getShape().figure.corners?.(this.getBoundingBox()) ?? null
  }

  drawShadow(canvas: Canvas): void {
    const { figure, hasShadow } = this.getShape()
    if (hasShadow) inShadow(canvas, () => shade(canvas, figure, this.getBoundingBox()))
    super.drawShadow(canvas)
  }

  drawObject(canvas: Canvas): void {
    const { figure, strokes } = this.getShape()
    const place = this.getBoundingBox()
    paint(canvas, figure, place)
    strokes?.(canvas, place, this)
  }
}

/** A figure with the name in it. The metaclasses of its subclasses declare `nameLabel` and `wordWrap`. */
export class NamedNodeView extends ShapedNodeView {
  /** The room around the name. */
  static padding: Size = [10, 10]

  nameLabel: LabelView
  declare wordWrap: boolean

  constructor() {
    super()
    this.wordWrap = true
    this.nameLabel = addPart(this, new LabelView())
  }

  update(canvas: Canvas): void {
    const { model, nameLabel } = this
    if (model) setText(nameLabel, (model as any).name)
    nameLabel.wordWrap = this.wordWrap
    nameLabel.visible = !this.getShape().isNameless
    super.update(canvas)
  }

  /** A name that wraps is as high as the width of the node makes it, in the first pass as well. */
  sizeObject(canvas: Canvas): void {
    const { nameLabel } = this
    nameLabel.width = Math.max(this.#nameArea().getWidth(), nameLabel.minWidth)
    nameLabel.sizeObject(canvas)
    const [minWidth, minHeight] = this.getLeastSize(nameLabel.minWidth, nameLabel.minHeight)
    Object.assign(this, { minWidth, minHeight })
  }

  /** The least size around a name of that size. */
  getLeastSize(width: number, height: number): Size {
    const [x, y] = this.#padding
    return this.getShape().least?.(width, height, this) ?? [width + 2 * x, height + 2 * y]
  }

  getRoomForName(): Size | null {
    const { minWidth, minHeight } = this.nameLabel
    return this.getShape().room?.(minWidth, minHeight, this) ?? null
  }

  arrangeObject(_canvas: Canvas): void {
    const { x1, y1, x2, y2 } = this.#nameArea()
    Object.assign(this.nameLabel, { left: x1, top: y1, width: x2 - x1, height: y2 - y1 })
  }

  get #padding() {
    return (this.constructor as typeof NamedNodeView).padding
  }

  #nameArea(): Rect {
    const place = this.getBoundingBox()
    const { minHeight } = this.nameLabel
    const { nameIn } = this.getShape()
    if (nameIn) return nameIn(place, minHeight, this)
    const [x] = this.#padding
    const top = Math.round((place.y1 + place.y2 - minHeight) / 2)
    return new Rect(place.x1 + x, top, place.x2 - x, top + minHeight)
  }
}

/**
 * A figure with the name below it. The metaclasses of its subclasses declare `nameLabel`, whose distance to the centre
 * is kept in files. As long as nobody has moved the name, it keeps clear of a larger figure, also with several lines.
 */
export class CaptionedNodeView extends ShapedNodeView {
  /** From the centre of the node to that of a new name. */
  static nameDistance = 36
  /** At least from the lower edge to the centre of the name. */
  static nameGap = 16
  /** How wide a name gets that breaks into lines anyway. Others do so only where there is no room for them. */
  static nameWidth = Infinity

  nameLabel: NodeLabelView

  constructor() {
    super()
    this.nameLabel = addNodeLabel(this, -Math.PI / 2, this.#places.nameDistance)
  }

  update(canvas: Canvas): void {
    const { model, nameLabel } = this
    if (model) {
      showText(nameLabel, (model as any).name)
      bindModel(nameLabel, model)
    }
    super.update(canvas)
  }

  getCaption(): Rect | null {
    const { nameLabel } = this
    const { alpha, distance, visible, top } = nameLabel
    const isBelow = alpha === -Math.PI / 2 && distance === this.#places.nameDistance && top > this.top
    if (!visible || !isBelow) return null
    const caption = nameLabel.getBoundingBox()
    caption.expand(2) // lines don't touch it
    return caption
  }

  breakCaption(canvas: Canvas, taken: Rect[], isNew: boolean): boolean {
    const { nameLabel } = this
    const { width, wordWrap, top } = nameLabel
    const widths = widthsOfPhrase(nameLabel, canvas, this.#places.nameWidth)
    const now = widths.indexOf(wordWrap ? width : widths[0])
    if (!this.getCaption() || (!isNew && now < 0)) return false // somebody has moved it or given it a width
    const center = nameLabel.getCenter().x
    const coveredAt = (width: number) => {
      const height = canvas.textExtent(nameLabel.text, width).y
      const place = new Rect(center - width / 2, top, center + width / 2, top + height)
      return taken.reduce((sum, each) => sum + coveredArea(each, place), 0)
    }
    const possible = isNew ? widths : widths.slice(now)
    const covered = possible.map(coveredAt)
    const best = possible[covered.indexOf(Math.min(...covered))]
    const breaks = this.#places.nameWidth < Infinity || best < widths[0]
    if (breaks ? best === width : !wordWrap) return false
    Object.assign(nameLabel, { width: breaks ? best : 0, wordWrap: breaks }) // one line is as wide as its text
    nameLabel.left = center - best / 2
    return true
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    if (!this.getCaption()) return
    const { nameLabel, height } = this
    const { nameDistance, nameGap } = this.#places
    const furtherLines = nameLabel.height - nameLabel.font.size
    nameLabel.top += Math.max(0, height / 2 + nameGap - nameDistance) + Math.round(furtherLines / 2)
  }

  get #places() {
    return this.constructor as typeof CaptionedNodeView
  }
}

/** Touching counts, for sides are lines. */
function coveredArea(a: Rect, b: Rect): number {
  if (!rectInRect(a, b)) return 0
  const shared = a.copy()
  shared.intersect(b)
  return (shared.getWidth() + 1) * (shared.getHeight() + 1)
}

/** A line with the name beside its middle. The metaclasses of its subclasses declare `nameLabel`. */
export class NamedEdgeView extends EdgeView {
  nameLabel: EdgeLabelView

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 15)
  }

  update(canvas: Canvas): void {
    const { model, nameLabel } = this
    if (model) {
      showText(nameLabel, (model as any).name)
      bindModel(nameLabel, model)
    }
    super.update(canvas)
  }
}
