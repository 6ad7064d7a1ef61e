import { Canvas } from '../graphics/canvas.js'
import { getPointAwayLine } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { EdgeView } from './edge-view.js'
import { isFree, placeOfText } from './free-labels.js'
import { drawText, sizeToText } from './label-view.js'
import { NodeView } from './node-view.js'

export interface ParasiticView extends Fields.ParasiticView {}

/**
 * A view that keeps beside its host, at an angle and a distance. The host is the one it refers to, else its owner.
 */
export class ParasiticView extends NodeView {
  /** Where it has placed itself last. */
  #left: number | null = null
  #top: number | null = null

  constructor() {
    super()
    this.alpha = 0
    this.distance = 0
  }

  protected stand(left: number, top: number): void {
    this.left = this.#left = left
    this.top = this.#top = top
  }

  /** Whether somebody else has placed it since, as an edge may do with its labels. */
  isPlaced(): boolean {
    return this.left !== this.#left || this.top !== this.#top
  }

  /** Whether its words break is no matter of its host. */
  size(canvas: Canvas): void {
    canvas.keepingWords(false, () => super.size(canvas))
  }

  canCopy(): boolean {
    return false
  }

  canDelete(): boolean {
    return false
  }
}

export interface NodeParasiticView extends Fields.NodeParasiticView {}

/** Stands around the centre of a node; the angle turns counter-clockwise from the right. */
export class NodeParasiticView extends ParasiticView {
  constructor() {
    super()
    this.hostNode = null
  }

  arrange(canvas: Canvas): void {
    super.arrange(canvas)
    const host = this.hostNode ?? this._parent
    if (!(host instanceof NodeView)) return
    const center = host.getCenter()
    const offset = getPointAwayLine(center, center, this.alpha, this.distance)
    this.stand(center.x + offset.x - this.width / 2, center.y + offset.y - this.height / 2)
  }
}

export interface EdgeParasiticView extends Fields.EdgeParasiticView {}

/** Stands beside an end or the middle of an edge; the angle turns counter-clockwise from the edge's direction there. */
export class EdgeParasiticView extends ParasiticView {
  static readonly EP_HEAD = 0
  static readonly EP_MIDDLE = 1
  static readonly EP_TAIL = 2

  constructor() {
    super()
    this.hostEdge = null
    this.edgePosition = EdgeParasiticView.EP_HEAD
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const host = this.hostEdge ?? this._parent
    const anchor = host instanceof EdgeView ? findAnchor(host.points.points, this.edgePosition) : null
    if (!anchor) return
    const [from, towards] = anchor
    const offset = getPointAwayLine(from, towards, this.alpha, this.distance)
    this.stand(
      from.x + offset.x - Math.floor(this.width / 2),
      from.y + offset.y - Math.floor(this.height / 2),
    )
  }
}

/** The point of an edge where a view stands, and the one that gives the direction there. */
export function findAnchor(points: Point[], position: number): [Point, Point] | null {
  const count = points.length
  if (count < 2) return null
  if (position === EdgeParasiticView.EP_HEAD) return [points[count - 1], points[count - 2]]
  if (position === EdgeParasiticView.EP_TAIL) return [points[0], points[1]]
  if (position !== EdgeParasiticView.EP_MIDDLE) return null
  const middle = Math.ceil(count / 2) - 1
  const [from, towards] = [points[middle], points[middle + 1]]
  if (count % 2 === 1) return [from, towards]
  return [new Point(Math.floor((from.x + towards.x) / 2), Math.floor((from.y + towards.y) / 2)), towards]
}

export interface NodeLabelView extends Fields.NodeLabelView {}

/** A text beside a node, which the user moves and colours by itself. */
export class NodeLabelView extends NodeParasiticView {
  constructor() {
    super()
    startLabel(this)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    sizeLabel(this, canvas)
  }

  arrange(canvas: Canvas): void {
    super.arrange(canvas)
    if (this._parent instanceof NodeView && this.visible && isFree(this, this._parent))
      this.keepBeside(this._parent)
  }

  /** Stands in its usual quarter around its node, clear of the texts before it. */
  keepBeside(node: NodeView): void {
    const others = node.subViews.slice(0, node.subViews.indexOf(this)).filter(view => view.visible)
    const { x1, y1 } = placeOfText(
      this,
      node,
      others.map(view => view.getBoundingBox()),
    )
    this.stand(x1, y1)
  }

  draw(canvas: Canvas): void {
    drawLabel(this, canvas)
  }
}

export interface EdgeLabelView extends Fields.EdgeLabelView {}

/** A text beside an edge, which the user moves and colours by itself. */
export class EdgeLabelView extends EdgeParasiticView {
  constructor() {
    super()
    startLabel(this)
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    sizeLabel(this, canvas)
  }

  draw(canvas: Canvas): void {
    drawLabel(this, canvas)
    super.draw(canvas)
  }
}

function startLabel(label: NodeLabelView | EdgeLabelView): void {
  label.underline = false
  label.wordWrap = false
  label.enabled = true
  label.movable = NodeView.MM_FREE
  label.sizable = NodeView.SZ_HORZ
  label.text = ''
  label.horizontalAlignment = Canvas.AL_CENTER
  label.verticalAlignment = Canvas.AL_MIDDLE
}

/** A label that was as wide as its text stays so; one that somebody has widened keeps its width. */
function sizeLabel(label: NodeLabelView | EdgeLabelView, canvas: Canvas): void {
  const isWidened = label.wordWrap || label.width > label.minWidth + 1
  sizeToText(label, canvas)
  if (!isWidened && label.width !== label.minWidth) label.width = label.minWidth
}

function drawLabel(label: NodeLabelView | EdgeLabelView, canvas: Canvas): void {
  label.assignStyleToCanvas(canvas)
  canvas.fillRect(label.left, label.top, label.getRight(), label.getBottom())
  canvas.keepingWords(label.keepsWords, () => drawText(label, canvas))
}

/** The base of shapes that stand beside a node. */
export class NodeNodeView extends NodeParasiticView {}

/** The base of shapes that stand beside an edge. */
export class EdgeNodeView extends EdgeParasiticView {}
