import type { Canvas } from '../graphics/canvas.js'
import * as GraphicUtils from '../graphics/graphic-utils.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { View } from './view.js'

/** What divides the contents of a node or the ground of a diagram, edge to edge, such as lanes. */
export interface Bands {
  views: NodeView[]
  /** They stand side by side, not above each other. */
  areUpright: boolean
  /** How much the node itself takes for its name, and how much each band does, where they begin. */
  header: number
  bandHeader: number
  /** What the node keeps free beside the first band. */
  title?: number
}

/** A box that fits its text is a little wider on one machine than on another, for fonts differ. */
const SPARE = 0.05

export interface NodeView extends Fields.NodeView {}

/** The base of every view that has a box. */
export class NodeView extends View {
  static readonly SZ_NONE = 0
  static readonly SZ_HORZ = 1
  static readonly SZ_VERT = 2
  /** Resized, it keeps its proportions. */
  static readonly SZ_RATIO = 3
  static readonly SZ_FREE = 4

  static readonly MM_NONE = 0
  static readonly MM_HORZ = 1
  static readonly MM_VERT = 2
  static readonly MM_FREE = 3

  /** Computed in every pass by `sizeObject`. */
  minWidth: number
  minHeight: number
  sizable: number
  movable: number
  /** Whether long Chinese words stay whole, for the box is as wide as they need: older files have such. */
  keepsWords = false

  constructor() {
    super()
    // Sooner or later these are fractions. Had all views begun with whole numbers, the first fraction would make the
    // browser lay out each of them anew, which takes longer than to arrange them.
    this.left = Number.NaN
    this.top = Number.NaN
    this.left = 0
    this.top = 0
    this.width = 0
    this.height = 0
    this.minWidth = Number.NaN
    this.minWidth = 0
    this.minHeight = 0
    this.sizable = NodeView.SZ_FREE
    this.movable = NodeView.MM_FREE
    this.autoResize = false
  }

  getRight(): number {
    return this.left + this.width
  }

  setRight(value: number): void {
    this.width = value - this.left
  }

  getBottom(): number {
    return this.top + this.height
  }

  setBottom(value: number): void {
    this.height = value - this.top
  }

  get right(): number {
    return this.getRight()
  }

  set right(value: number) {
    this.setRight(value)
  }

  get bottom(): number {
    return this.getBottom()
  }

  set bottom(value: number) {
    this.setBottom(value)
  }

  getCenter(): Point {
    return new Point((this.left + this.getRight()) / 2, (this.top + this.getBottom()) / 2)
  }

  /** The part that lines lead to; there may be texts beside it. */
  getCore(): Rect {
    return this.getBoundingBox()
  }

  /** What of it is in the way of lines: less than its box where it is mostly empty. */
  getSolidParts(): Rect[] {
    return [this.getBoundingBox()]
  }

  /** The upright line in its middle on which others end: when the node grows with its texts, that stays. */
  getAxis(): NodeView | null {
    return null
  }

  /** How it can be resized by hand; not at all when its size follows its content. */
  getSizing(): number {
    return this.autoResize ? NodeView.SZ_NONE : this.sizable
  }

  /** What divides its contents, for automatic layout. */
  getBands(): Bands | null {
    return null
  }

  moveObject(_canvas: Canvas | null, dx: number, dy: number): void {
    this.left += dx
    this.top += dy
  }

  initialize(_canvas: Canvas | null, x1: number, y1: number, x2: number, y2: number): void {
    this.left = Math.min(x1, x2)
    this.top = Math.min(y1, y2)
    const isClicked = x1 === x2 && y1 === y2
    const { width, height } = (isClicked && this.getUsualSize()) || { width: x2 - x1, height: y2 - y1 }
    this.width = Math.max(this.minWidth, Math.abs(width))
    this.height = Math.max(this.minHeight, Math.abs(height))
  }

  /** What a click makes of a new one; without it, that is as small as it may be. */
  getUsualSize(): { width: number; height: number } | null {
    return null
  }

  /** Takes the box that the user has pulled it to. What it holds stays where it is. */
  reshape(left: number, top: number, right: number, bottom: number): void {
    Object.assign(this, { left, top, width: right - left, height: bottom - top })
  }

  /** Raises the size to its minimum; with `autoResize` the minimum is the size. */
  sizeConstraints(): void {
    const snap = this.autoResize && this.minWidth > 0 && this.minHeight > 0
    if (snap || this.width < this.minWidth) this.width = this.minWidth
    if (snap || this.height < this.minHeight) this.height = this.minHeight
  }

  /** The minimums that `sizeObject` finds hold at once: older ones may be too large, after an undo for example. */
  size(canvas: Canvas): void {
    const { width } = this
    const { brokenWords } = canvas
    super.size(canvas)
    if (canvas.brokenWords > brokenWords) this.settleWords(canvas, width)
    else if (!canvas.isPaper) this.keepsWords = false
    this.sizeConstraints()
  }

  /** Some words have broken: finds out whether they stay whole instead. On paper they do so where they do on screen. */
  protected settleWords(canvas: Canvas, width: number): void {
    const { minWidth } = this
    const parts: [NodeView, width: number][] = []
    this.traverse(part => {
      if (part instanceof NodeView) parts.push([part, part === this ? width : part.width])
    })
    const sizeAnew = () => {
      for (const [part, width] of parts) part.width = width
      super.size(canvas)
    }
    canvas.keepingWords(true, sizeAnew)
    const spare = this.autoResize ? SPARE * width : 1
    if (!canvas.isPaper) this.keepsWords = width + spare >= this.minWidth
    if (!this.keepsWords) sizeAnew()
    else if (!this.autoResize && !canvas.isPaper) this.minWidth = minWidth // the user may make it narrower
  }

  draw(canvas: Canvas): void {
    if (this.keepsWords) canvas.keepingWords(true, () => super.draw(canvas))
    else super.draw(canvas)
  }

  drawSelection(canvas: Canvas): void {
    const sizable = this.getSizing()
    const box = this.getHandleBox()
    const frame = [box.x1 - 1, box.y1 - 1, box.x2 + 1, box.y2 + 1] as const
    if (sizable === NodeView.SZ_NONE) {
      GraphicUtils.drawSelection(canvas, ...frame)
      return
    }
    const [x1, y1, x2, y2] = frame
    const width = GraphicUtils.DEFAULT_SELECTIONLINE_WIDTH
    const oneWay = sizable === NodeView.SZ_HORZ || sizable === NodeView.SZ_VERT
    GraphicUtils.drawSelectionLine(canvas, x1, y1, x2, y1, width, GraphicUtils.NWSE_N, oneWay)
    GraphicUtils.drawSelectionLine(canvas, x1, y1, x1, y2, width, GraphicUtils.NWSE_W, oneWay)
    GraphicUtils.drawSelectionLine(canvas, x2, y1, x2, y2, width, GraphicUtils.NWSE_E, oneWay)
    GraphicUtils.drawSelectionLine(canvas, x1, y2, x2, y2, width, GraphicUtils.NWSE_S, oneWay)
    GraphicUtils.drawSelectionBox(canvas, ...frame)
    for (const handle of handles[sizable] ?? []) {
      GraphicUtils.drawHighlighter2(
        canvas,
        ...frame,
        GraphicUtils.DEFAULT_HIGHLIGHTER_SIZE,
        handle,
        true,
        GraphicUtils.HIGHLIGHTER_COLOR,
      )
    }
  }

  getBoundingBox(_canvas?: Canvas | null): Rect {
    return new Rect(this.left, this.top, this.getRight(), this.getBottom())
  }

  getHandleBox(): Rect {
    return new Rect(this.left, this.top, this.getRight(), this.getBottom())
  }
}

const corners = [GraphicUtils.CT_LT, GraphicUtils.CT_RT, GraphicUtils.CT_LB, GraphicUtils.CT_RB]
const topAndBottom = [GraphicUtils.CT_MT, GraphicUtils.CT_MB]
const leftAndRight = [GraphicUtils.CT_LM, GraphicUtils.CT_RM]

/** The handles of a selected node, by the way it can be resized. */
const handles: Record<number, number[]> = {
  [NodeView.SZ_FREE]: [...corners, ...topAndBottom, ...leftAndRight],
  [NodeView.SZ_RATIO]: corners,
  [NodeView.SZ_VERT]: topAndBottom,
  [NodeView.SZ_HORZ]: leftAndRight,
}
