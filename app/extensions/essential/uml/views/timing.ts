import { Canvas, EdgeView, Font, LabelView, NodeView, Point, Rect, type View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { textsIn } from 'tessaly/core/views/written-texts.js'
import { addPart, Inseparable, isKindOfAny, setText } from 'tessaly/notation/parts.js'
import type { UMLConstraint, UMLLifeline, UMLMessage } from '../model/index.js'
import * as sizes from './constants.js'
import { UMLFrameView } from './frames.js'
import { UMLGeneralEdgeView } from './general-edge.js'
import { lookOf, showMessageTexts, showSort } from './messages.js'

const PADDING = sizes.COMPARTMENT_TOP_PADDING

/** Around the texts of lifelines and states. */
const TEXT_MARGIN = 10

/** From the frame's border up to the marks of time. */
const TICK_HEIGHT = 11

/** From a mark down to its text. */
const TICK_GAP = 10

type ViewClass<V> = abstract new (...args: any[]) => V

/** What a view contains of a class, in the order in which it lies there. */
function inOrder<V extends NodeView>(view: View, kind: ViewClass<V>, side: 'left' | 'top'): V[] {
  const found = view.containedViews.filter((each): each is V => each instanceof kind)
  return found.sort((a, b) => a[side] - b[side])
}

/** Everything in a timing frame takes its place from everything else. */
const everythingAround = ({ containerView }: View): View[] => (containerView ? [containerView] : [])

/** Places its lifelines below each other, what they go through along the time, and the scale of ticks. */
export class UMLTimingFrameView extends UMLFrameView {
  /** Where the time begins. */
  _startX = 0

  /** It is a box that holds lifelines. */
  isAroundDiagram(): boolean {
    return false
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'UMLTimingLifelineView')
  }

  canDelete(): boolean {
    return false
  }

  get #lifelines(): UMLTimingLifelineView[] {
    return inOrder(this, UMLTimingLifelineView, 'top')
  }

  /** The contents have to know their texts before the frame can place them. */
  update(canvas: Canvas): void {
    super.update(canvas)
    for (const lifeline of this.#lifelines) {
      for (const view of [...lifeline.states, lifeline]) {
        view.setup(canvas)
        view.update(canvas)
        view.size(canvas)
      }
    }
    this.assignStyleToCanvas(canvas)
  }

  #contentTop(): number {
    return this.top + this.frameTypeLabel.minHeight + 2 * PADDING
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    const heights = this.#lifelines.reduce((sum, { height }) => sum + height, 0)
    this.minHeight = Math.max(this.minHeight, this.#contentTop() - this.top + heights + TICK_HEIGHT)
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const lifelines = this.#lifelines
    const begins = lifelines.flatMap(({ nameLabel, states }) =>
      states.map(
        state => this.left + 2 * TEXT_MARGIN + nameLabel.minWidth + state.nameLabel.minWidth + PADDING,
      ),
    )
    this._startX = Math.round(Math.max(this.left, ...begins))
    let top = this.#contentTop()
    for (const lifeline of lifelines) {
      lifeline.place(this, top)
      top = lifeline.getBottom()
    }
    let x = this._startX
    for (const tick of inOrder(this, UMLTimeTickView, 'left')) {
      tick.left = x
      tick.top = this.getBottom() - PADDING
      x = tick.getRight()
    }
  }
}

export interface UMLTimingLifelineView extends Fields.UMLTimingLifelineView {}

/** A band with a row for each of its states. */
export class UMLTimingLifelineView extends Inseparable(NodeView) {
  declare model: UMLLifeline | null

  movable = NodeView.MM_VERT

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addPart(this, new LabelView())
    this.nameLabel.direction = LabelView.DK_VERT
    this.nameLabel.verticalAlignment = Canvas.AL_TOP
  }

  get states(): UMLTimingStateView[] {
    return inOrder(this, UMLTimingStateView, 'top')
  }

  getFollowers(): View[] {
    return everythingAround(this)
  }

  update(canvas: Canvas): void {
    this.nameLabel.font.style = Font.FS_BOLD
    if (this.model) setText(this.nameLabel, this.model.getString(this))
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    const { nameLabel, states } = this
    const rows = states.reduce((sum, { height }) => sum + height, 0)
    const around = sizes.TIMING_LIFELINE_TOP_PADDING + sizes.TIMING_LIFELINE_BOTTOM_PADDING
    this.minWidth = nameLabel.minWidth + 2 * PADDING + Math.max(0, ...states.map(each => each.minWidth))
    this.minHeight = Math.max(nameLabel.minHeight + 2 * PADDING, rows + around)
  }

  /** Lays the rows below each other, and the segments in them end to end. */
  place(frame: UMLTimingFrameView, top: number): void {
    const { nameLabel, height } = this
    Object.assign(this, { left: frame.left, top, width: frame.width })
    Object.assign(nameLabel, { left: this.left + TEXT_MARGIN, top, height })
    let y = top + sizes.TIMING_LIFELINE_TOP_PADDING
    for (const state of this.states) {
      Object.assign(state, { left: nameLabel.left + nameLabel.minWidth + TEXT_MARGIN, top: y })
      state.setRight(this.getRight())
      state.nameWidth = frame._startX - PADDING - state.left
      state.arrangeObject() // the frame has measured it, and may be the only one that is arranged now
      y = state.getBottom()
    }
    let last: UMLTimeSegmentView | null = null
    const segments = this.states.flatMap(state => inOrder(state, UMLTimeSegmentView, 'left'))
    for (const segment of segments.sort((a, b) => a.left - b.left)) {
      const row = segment.containerView as NodeView
      segment.moveEnds((last?.getRight() ?? frame._startX) - segment.left)
      segment.left = last?.getRight() ?? frame._startX
      segment.top = Math.round(row.top + row.height / 2) - HALF_SEGMENT
      segment._prev = last
      last = segment
    }
  }

  getBorder(): Point[] {
    return [new Point(this.left, this.getBottom()), new Point(this.getRight(), this.getBottom())]
  }

  getSolidParts(): Rect[] {
    return textsIn(this)
  }

  drawShadow(_canvas: Canvas): void {}

  drawObject(canvas: Canvas): void {
    canvas.line(this.left, this.getBottom(), this.getRight(), this.getBottom())
  }
}

export interface UMLTimingStateView extends Fields.UMLTimingStateView {}

/** A row of a lifeline. */
export class UMLTimingStateView extends Inseparable(NodeView) {
  declare model: UMLConstraint | null

  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_VERT
  /** The name ends where the time begins. */
  nameWidth = 0

  constructor() {
    super()
    this.nameLabel = addPart(this, new LabelView())
    this.nameLabel.horizontalAlignment = Canvas.AL_RIGHT
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'UMLTimeSegmentView')
  }

  getBorder(): Point[] {
    return []
  }

  getSolidParts(): Rect[] {
    return textsIn(this)
  }

  getFollowers(): View[] {
    return everythingAround(this)
  }

  update(canvas: Canvas): void {
    if (this.model) setText(this.nameLabel, this.model.name)
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    const { minWidth, minHeight } = this.nameLabel
    this.minWidth = minWidth
    this.minHeight = Math.max(minHeight, sizes.TIMING_STATE_MINHEIGHT)
  }

  arrangeObject(): void {
    const { left, top, height, nameWidth } = this
    Object.assign(this.nameLabel, { left, top, height, width: nameWidth })
  }
}

/** How far the line of a segment lies below its top. */
const HALF_SEGMENT = Math.floor(sizes.TIME_SEGMENT_HEIGHT / 2)

/** The time that a lifeline spends in a state. */
export class UMLTimeSegmentView extends Inseparable(NodeView) {
  sizable = NodeView.SZ_HORZ
  /** The one before it on the lifeline. */
  _prev: UMLTimeSegmentView | null = null

  constructor() {
    super()
    this.containerChangeable = true
  }

  getFollowers(): View[] {
    return everythingAround(this)
  }

  /** It fills a part of its row. */
  getReceiver(): View {
    return this.containerView ?? this
  }

  /** Messages keep to the moment at which they were drawn. */
  moveEnds(dx: number): void {
    if (dx === 0) return
    for (const edge of this.getDiagram()?.edgesAt(this) ?? []) {
      const { points } = edge.points
      if (!(edge instanceof UMLTimingMessageView) || points.length < 2) continue
      if (edge.tail === this) points[0].x += dx
      if (edge.head === this) points[1].x += dx
    }
  }

  moveObject(canvas: Canvas | null, dx: number, dy: number): void {
    super.moveObject(canvas, dx, dy)
    this.moveEnds(dx)
  }

  /** In a row of another lifeline, it tells of that one. What was dropped beside all rows stays in its own. */
  changeContainerViewOperation(_view: View, row: View | null, builder: OperationBuilder): void {
    const before = this.containerView!
    if (!row) {
      builder.fieldAssign(this, 'containerView', before)
      builder.fieldInsert(before, 'containedViews', this)
      return
    }
    builder.fieldAssign(this.model!, 'invariant', row.model)
    const lifeline = row.containerView
    if (lifeline && lifeline !== before.containerView)
      builder.fieldAssign(this.model!, 'covered', lifeline.model)
  }

  sizeObject(_canvas: Canvas): void {
    this.minWidth = 8
    this.minHeight = this.height = sizes.TIME_SEGMENT_HEIGHT
  }

  drawObject(canvas: Canvas): void {
    const y = this.top + HALF_SEGMENT
    canvas.line(this.left, y, this.getRight() + 1, y)
    if (this._prev) canvas.line(this.left, y, this.left, this._prev.top + HALF_SEGMENT)
  }
}

export interface UMLTimeTickView extends Fields.UMLTimeTickView {}

/** A mark on the scale of time, as wide as the time until the next one. */
export class UMLTimeTickView extends NodeView {
  sizable = NodeView.SZ_HORZ
  movable = NodeView.MM_HORZ
  #textWidth = 0

  constructor() {
    super()
    setInitialValues(this)
  }

  canCopy(): boolean {
    return false
  }

  getFollowers(): View[] {
    return everythingAround(this)
  }

  sizeObject(canvas: Canvas): void {
    this.minWidth = this.minHeight = 9
    this.height = TICK_HEIGHT
    this.#textWidth = canvas.widthOf(this.text)
  }

  /** The text below the mark is part of it. */
  getBoundingBox(canvas?: Canvas | null): Rect {
    const box = super.getBoundingBox(canvas)
    if (!this.text) return box
    const half = this.#textWidth / 2
    return new Rect(
      box.x1 - half,
      box.y1,
      Math.max(box.x2, box.x1 + half),
      box.y2 + TICK_GAP + this.font.size,
    )
  }

  drawObject(canvas: Canvas): void {
    const { left, top, text } = this
    canvas.line(left, top, left, this.getBottom())
    canvas.textOut(left - this.#textWidth / 2, this.getBottom() + TICK_GAP, text)
  }
}

/** So near to an end of its segment, a message begins or ends there. */
const SNAP = 10

export class UMLTimingMessageView extends Inseparable(UMLGeneralEdgeView) {
  declare model: UMLMessage | null

  headEndStyle = EdgeView.ES_SOLID_ARROW

  /** It begins and ends at the moments where it was drawn. */
  initialize(_canvas: Canvas | null, x1: number, y1: number, x2: number, y2: number): void {
    this.points.points = [new Point(x1, y1), new Point(x2, y2)]
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return view instanceof UMLTimeSegmentView
  }

  /** The segments take its ends along. */
  moveObject(_canvas: Canvas | null, _dx: number, _dy: number): void {}

  update(canvas: Canvas): void {
    super.update(canvas)
    if (!this.model) return
    showMessageTexts(this, this.model, null)
    showSort(this, lookOf(this.model))
  }

  arrangeObject(_canvas: Canvas): void {
    this.lineStyle = EdgeView.LS_DIRECT
    const { points } = this.points
    const ends = [points[0], points.at(-1)!]
    this.points.points = [this.tail, this.head].map((segment, i) => {
      const { left, top, height } = segment as NodeView
      const right = (segment as NodeView).getRight()
      let x = Math.min(Math.max(ends[i].x, left), right)
      if (x - left <= SNAP) x = left
      if (right - x <= SNAP) x = right
      return new Point(x, Math.round(top + height / 2))
    })
  }
}
