import {
  type Canvas,
  type Diagram,
  EdgeParasiticView,
  EdgeView,
  type Element,
  NodeView,
  Point,
  Rect,
  View,
} from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box, ellipse, inLineColor, paint } from 'tessaly/core/views/figures.js'
import { isFree } from 'tessaly/core/views/free-labels.js'
import { addEdgeLabel, bindModel, Inseparable, showsAny } from 'tessaly/notation/parts.js'
import type { UMLMessage } from '../model/index.js'
import { drawActiveSides } from './class.js'
import * as sizes from './constants.js'
import type { Conversation } from './conversation.js'
import type { UMLSequenceDiagram } from './diagrams.js'
import { isCanonical, isIconic } from './general-node.js'
import { LifelineHeadView } from './lifelines.js'
import { lookOf, showMessageTexts, showSort } from './messages.js'

const conversationOf = (view: View) => (view.getDiagram() as UMLSequenceDiagram).conversation

const DASHED = [3]

/** The dashed line below a lifeline's head, on which the messages end. */
export class UMLLinePartView extends NodeView {
  selectable = View.SK_NO
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE

  /** The front-most bar at a height. */
  getActivationAt(y: number): UMLActivationView | null {
    return conversationOf(this).barAt(this, y)?.view ?? null
  }

  sizeObject(_canvas: Canvas): void {
    this.minWidth = 1
  }

  drawObject(canvas: Canvas): void {
    const x = this.left + this.width / 2
    canvas.line(x, this.top, x, this.bottom, DASHED)
  }
}

export interface UMLSeqLifelineView extends Fields.UMLSeqLifelineView {}

/** A lifeline stands at the top, or level with the message that creates it, and reaches below its last message. */
export class UMLSeqLifelineView extends LifelineHeadView {
  movable = NodeView.MM_HORZ

  constructor() {
    super()
    this.linePart = new UMLLinePartView()
    this.addSubView(this.linePart)
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    if (this.model) bindModel(this.linePart, this.model)
  }

  getAxis(): NodeView {
    return this.linePart
  }

  #sizeHead(canvas: Canvas): number {
    const { y } = this.getSizeOfAllCompartments(canvas)
    if (isIconic(this)) return sizes.SEQ_OBJECT_MINHEIGHT + y
    return isCanonical(this) ? Math.max(sizes.SEQ_OBJECT_MINHEIGHT, y) : y
  }

  /** Half of the head stands above the message that creates it. */
  #findTop(): number {
    const creator = conversationOf(this).creatorOf(this.linePart)
    return creator
      ? Math.round(creator.getLevel()) - sizes.SEQ_OBJECT_MINHEIGHT / 2
      : sizes.LIFELINE_TOP_POSITION
  }

  #sizeWithLine(canvas: Canvas, minWidth: number): void {
    const head = this.#sizeHead(canvas)
    const used = [
      ...invariantsOn(this).map(each => each.getBottom()),
      conversationOf(this).reachAt(this.linePart),
    ]
    const length = Math.max(...used) - (this.#findTop() + head + 1)
    const line = length > sizes.LIFELINE_MINHEIGHT ? length + LINE_END : sizes.LIFELINE_MINHEIGHT
    this.linePart.minHeight = line
    this.minWidth = minWidth
    this.minHeight = head + line
  }

  sizeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    const width = this.getSizeOfAllCompartments(canvas).x + 2 * sizes.COMPARTMENT_LEFT_PADDING
    this.#sizeWithLine(canvas, Math.max(sizes.SEQ_OBJECT_MINWIDTH, width))
  }

  sizeAsDecorationForm(canvas: Canvas, _showLabel: boolean): void {
    const beside = sizes.DECORATION_ICON_WIDTH + 2 * sizes.COMPARTMENT_LEFT_PADDING
    this.#sizeWithLine(canvas, Math.max(sizes.SEQ_OBJECT_MINWIDTH, this.nameCompartment.minWidth + beside))
  }

  sizeAsIconicForm(canvas: Canvas, _showLabel: boolean): void {
    this.#sizeWithLine(
      canvas,
      Math.max(sizes.ICONICVIEW_ICONMINWIDTH, this.getSizeOfAllCompartments(canvas).x),
    )
  }

  /** The head, and the line below its middle. */
  getOutline(): Point[] {
    const { x1, y1, x2, y2 } = this.mainRect
    const { left: x } = this.linePart
    const corners = [
      [x1, y1],
      [x2, y1],
      [x2, y2],
      [x, y2],
      [x, this.bottom],
      [x, y2],
      [x1, y2],
    ]
    return corners.map(([x, y]) => new Point(x, y))
  }

  /** Lines may cross the one below the head. */
  getSolidParts(): Rect[] {
    return [this.mainRect]
  }

  getBorder(): Point[] {
    return this.getOutline()
  }

  arrangeCommon(canvas: Canvas): void {
    this.top = this.#findTop()
    this.mainRect.setRect(this.left, this.top, this.getRight(), this.top + this.#sizeHead(canvas))
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const { linePart, mainRect } = this
    linePart.top = mainRect.y2 + 1
    linePart.left = Math.round(this.left + this.width / 2)
    linePart.width = linePart.minWidth
    linePart.setBottom(this.getBottom())
    for (const invariant of invariantsOn(this)) invariant.arrange(canvas)
  }

  drawCommon(canvas: Canvas): void {
    super.drawCommon(canvas)
    if (!isIconic(this) && this.typeOfRole?.isActive) drawActiveSides(canvas, this.mainRect)
  }
}

/** How far a line reaches below what ends on it. */
const LINE_END = 15

/** What is said about the state of a lifeline stands on its line. */
const invariantsOn = ({ subViews }: UMLSeqLifelineView) =>
  subViews.filter(each => each instanceof type.UMLStateInvariantView) as NodeView[]

/** Where a message ends that no lifeline sends or receives. The message gives it its height. */
export class UMLMessageEndpointView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_NONE

  sizeObject(_canvas: Canvas): void {
    this.minWidth = this.width = sizes.MESSAGEENDPOINT_MINWIDTH
    this.minHeight = this.height = sizes.MESSAGEENDPOINT_MINHEIGHT
  }

  arrangeObject(_canvas: Canvas): void {
    const isJoined = !!this.getDiagram()?.edgesAt(this).length
    this.movable = isJoined ? NodeView.MM_HORZ : NodeView.MM_FREE
  }
}

export class UMLEndpointView extends UMLMessageEndpointView {
  drawObject(canvas: Canvas): void {
    inLineColor(canvas, () => ellipse.fill(canvas, this.getBoundingBox()))
  }
}

export class UMLGateView extends UMLMessageEndpointView {
  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}

/** The bar that a message opens on the line of its receiver, and that others may follow within. */
export class UMLActivationView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_VERT
  movable = NodeView.MM_NONE

  getFollowers(): View[] {
    return [this._parent as View]
  }

  sizeObject(_canvas: Canvas): void {
    this.minWidth = sizes.ACTIVATION_MINWIDTH
    this.minHeight = sizes.ACTIVATION_MINHEIGHT
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}

export function opensBar(view: UMLSeqMessageView): boolean {
  const { model, head } = view
  const { showActivation } = view.getDiagram() as UMLSequenceDiagram
  return !!model && !!lookOf(model).isCall && showActivation && head instanceof UMLLinePartView
}

export interface UMLSeqMessageView extends Fields.UMLSeqMessageView {}

/** A level arrow between two lines, or a loop at one. */
export class UMLSeqMessageView extends Inseparable(EdgeView) {
  declare model: UMLMessage | null

  zIndex = 1
  selectZIndex = 2
  givesWay = false

  constructor() {
    super()
    setInitialValues(this)
    this.lineStyle = EdgeView.LS_RECTILINEAR
    this.nameLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 10)
    this.stereotypeLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 25)
    this.propertyLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, -Math.PI / 2, 10)
    this.activation = new UMLActivationView()
    this.addSubView(this.activation)
  }

  initialize(_canvas: Canvas | null, _x1: number, y: number): void {
    this.#lead([
      [(this.tail as NodeView).getRight(), y],
      [(this.head as NodeView).left, y],
    ])
  }

  /** Fragments, arrows and bars may lie over a lifeline. */
  findEnd(diagram: Diagram, canvas: Canvas, x: number, y: number): View | null {
    const find = (kind?: typeof NodeView) => diagram.getViewAt(canvas, x, y, true, kind)
    return find(UMLSeqLifelineView) ?? find(UMLMessageEndpointView) ?? find()
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLMessageEndpoint')
  }

  /** At a lifeline it ends at the line. */
  getEndAt(view: View): [View, Element | null] {
    const [end, model] = super.getEndAt(view)
    return [end instanceof UMLSeqLifelineView ? end.linePart : end, model]
  }

  /** Lines reach down to their messages, and bars enclose others. */
  getFollowers(): View[] {
    return [this.tail, this.head].flatMap(end =>
      end instanceof UMLLinePartView ? (end._parent as View) : (end ?? []),
    )
  }

  get isLoop(): boolean {
    return this.tail === this.head
  }

  /** The height at which it is sent. A user may just have dragged a part of the arrow elsewhere. */
  getLevel(): number {
    const { points } = this.points
    const isLowerPart = this.isLoop && points.length > 4 && points[0].y === points[1].y
    const drawn = isLowerPart
      ? points[2].y - sizes.SELF_MESSAGE_HEIGHT
      : points[points.length === 2 || (this.isLoop && points.length === 4) ? 0 : 1].y
    const isCreation = this.model?.messageSort === 'createMessage'
    const ends = isCreation ? [this.tail] : [this.tail, this.head]
    return Math.max(drawn, ...ends.flatMap(end => (end instanceof UMLLinePartView ? end.top : [])))
  }

  /** The height at which it is received. */
  getArrival(): number {
    return this.getLevel() + (this.isLoop ? sizes.SELF_MESSAGE_HEIGHT : 0)
  }

  /** How far down its arrow, texts and bar reach. Each pass asks all messages. */
  getLowest(): number {
    let lowest = 0
    for (const { y } of this.points.points) if (y > lowest) lowest = y
    for (const view of this.subViews as NodeView[]) {
      if (view.visible && view.top + view.height > lowest) lowest = view.top + view.height
    }
    return lowest
  }

  hasPlaceFor(view: View): boolean {
    return view.visible || view === this.nameLabel
  }

  update(canvas: Canvas): void {
    const { model, activation } = this
    if (model) {
      showMessageTexts(this, model, this.getDiagram())
      showSort(this, lookOf(model))
      activation.visible = opensBar(this)
      bindModel(activation, model)
    }
    super.update(canvas)
  }

  arrange(canvas: Canvas): void {
    this.#findWay(conversationOf(this))
    super.arrange(canvas)
    this.#placeTexts()
  }

  /** Everything has its place already. */
  arrangeObject(_canvas: Canvas): void {}

  /**
   * Until somebody moves them, names stand above the arrow, whichever way it runs: below, they would meet that of an
   * answer. Those of a loop stand beside it, one below the other.
   */
  #placeTexts(): void {
    const { nameLabel, stereotypeLabel, propertyLabel, isLoop } = this
    const texts = [stereotypeLabel, nameLabel, propertyLabel]
    const free = texts.filter(text => text.visible && isFree(text, this))
    const [from, to] = this.points.points
    if (!isLoop) {
      if (from.x < to.x) return // their angles say so already
      for (const text of free) text.top = 2 * from.y - text.getBottom()
      return
    }
    const height = free.reduce((sum, text) => sum + text.height, 0)
    let top = to.y + Math.round((sizes.SELF_MESSAGE_HEIGHT - height) / 2)
    for (const text of free) {
      Object.assign(text, { left: to.x + sizes.COMPARTMENT_LEFT_PADDING, top })
      top += text.height
    }
  }

  #findWay(conversation: Conversation): void {
    const { activation, isLoop } = this
    const [tail, head] = [this.tail as NodeView, this.head as NodeView]
    const [level, arrival] = [this.getLevel(), this.getArrival()]
    const own = activation.visible ? conversation.barOf(this) : undefined
    if (own) Object.assign(activation, { left: own.left, top: own.top, width: sizes.ACTIVATION_MINWIDTH })
    if (own) activation.setBottom(own.bottom)
    const sidesAt = (end: NodeView, bar: { left: number } | undefined) =>
      bar ? [bar.left, bar.left + sizes.ACTIVATION_MINWIDTH] : [end.left, end.getRight()]
    const [tailLeft, tailRight] = sidesAt(tail, conversation.barAt(tail, level))
    const [headLeft, headRight] = sidesAt(this.#headBox(), own ?? conversation.barAt(head, arrival))
    if (isLoop) {
      const right = tailRight + sizes.SELF_MESSAGE_WIDTH
      this.#lead([
        [tailRight, level],
        [right, level],
        [right, arrival],
        [headRight, arrival],
      ])
    } else if (tail.getCenter().x < head.getCenter().x) {
      this.#lead([
        [tailRight, level],
        [headLeft, level],
      ])
    } else {
      this.#lead([
        [tailLeft, level],
        [headRight, level],
      ])
    }
    for (const end of [tail, head]) {
      if (end instanceof UMLMessageEndpointView) end.top = level - Math.floor(end.height / 2)
    }
  }

  /** What creates a lifeline ends at its head. */
  #headBox(): NodeView {
    const lifeline = this.head!._parent
    const isCreation = this.model?.messageSort === 'createMessage' && !this.isLoop
    return isCreation && lifeline instanceof UMLSeqLifelineView ? lifeline : (this.head as NodeView)
  }

  #lead(way: [x: number, y: number][]): void {
    const { points } = this.points
    if (points.length !== way.length) this.points.points = way.map(([x, y]) => new Point(x, y))
    else for (const [i, [x, y]] of way.entries()) points[i].setPoint(x, y)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    if (this.model?.messageSort !== 'deleteMessage') return
    const { x1, y1, x2, y2 } = this.#endOfLine()
    canvas.line(x1, y1, x2, y2)
    canvas.line(x2, y1, x1, y2)
  }

  getReach(): Rect {
    const reach = super.getReach()
    if (this.model?.messageSort === 'deleteMessage') reach.union(this.#endOfLine())
    return reach
  }

  /** Where the receiver ceases to be. */
  #endOfLine(): Rect {
    const head = this.head as NodeView
    const [x, y] = [head.getCenter().x, head.getBottom()]
    return new Rect(x - CROSS, y - CROSS, x + CROSS, y + CROSS)
  }
}

/** Half the size of the cross. */
const CROSS = 10
