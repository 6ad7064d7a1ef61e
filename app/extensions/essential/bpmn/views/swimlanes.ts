/*
 * Lays out pools and the lanes in them, lying or upright. A band first updates its name and
 * direction, then works out its minimum size, and then is arranged. The pool places its lanes one
 * after the other behind its header and stretches them to its far edge; each lane keeps its own
 * breadth and carries its contents along when moved. Lanes take their direction from the pool, and
 * their order from where they stand, so no separate list has to be kept in step.
 */
import { Canvas, EdgeView, LabelView, NodeView, type View } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { box } from 'tessaly/core/views/figures.js'
import type { Bands } from 'tessaly/core/views/node-view.js'
import { addPart, isKindOfAny, setText } from 'tessaly/notation/notation.js'

const PADDING = 5

const STEPS = ['Task', 'SubProcess', 'Event', 'Gateway', 'DataObject', 'DataStore'].map(
  each => `BPMN${each}View`,
)

/**
 * The 0 is the answer for an empty band, where Math.max alone would give -Infinity.
 */
const most = (sizes: number[]) => Math.max(0, ...sizes)

// Undo gives a view its size back before anything measures it: until then, its minimums are those of the undone edit.
const leastWidth = ({ width, minWidth }: NodeView) => Math.min(width, minWidth)
const leastHeight = ({ height, minHeight }: NodeView) => Math.min(height, minHeight)

/** Long enough for a flow of some steps. */
const usualSize = ({ isVertical }: BandView, breadth: number) =>
  isVertical ? { width: breadth, height: 500 } : { width: 600, height: breadth }

/** A band with a name: across the top of a vertical one, along the left side of any other. */
abstract class BandView extends NodeView {
  declare isVertical: boolean
  nameLabel: LabelView

  constructor() {
    super()
    setInitialValues(this)
    this.containerChangeable = true
    this.nameLabel = addPart(this, new LabelView())
    this.nameLabel.verticalAlignment = Canvas.AL_TOP
  }

  /** How thick the strip of the name is. */
  get header(): number {
    // Rests on the label's minimum size, so it is right only once the label has been measured. A
    // name 14 high gives an upright band a strip of 24.
    return (this.isVertical ? this.nameLabel.minHeight : this.nameLabel.minWidth) + 2 * PADDING
  }

  /** The name turns before it is measured. */
  update(canvas: Canvas): void {
    const { model, nameLabel } = this
    if (model) setText(nameLabel, (model as any).name)
    nameLabel.direction = this.isVertical ? LabelView.DK_HORZ : LabelView.DK_VERT
    super.update(canvas)
  }

  arrangeObject(canvas: Canvas): void {
    const { left, top, width, height, nameLabel } = this
    const { minWidth, minHeight } = nameLabel
    // The label spans the whole breadth of the band but keeps its own thickness, PADDING away from
    // the outer edge.
    if (this.isVertical) Object.assign(nameLabel, { left, top: top + PADDING, width, height: minHeight })
    else Object.assign(nameLabel, { left: left + PADDING, top, width: minWidth, height })
    nameLabel.arrange(canvas)
  }

  canDelete(): boolean {
    return false
  }
}

/** Its lanes lie edge to edge, in the order in which they stand. */
export class BPMNPoolView extends BandView {
  get lanes(): BPMNLaneView[] {
    const side = this.isVertical ? 'left' : 'top'
    // filter makes a new array, so sorting leaves containedViews as it was. A lane that is moved
    // past another changes its rank at the next call.
    return this.containedViews.filter(each => each instanceof BPMNLaneView).sort((a, b) => a[side] - b[side])
  }

  /** There is room for two lanes. */
  getUsualSize() {
    return usualSize(this, 200)
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'BPMNLaneView', ...STEPS)
  }

  getBands(): Bands {
    const { lanes, isVertical: areUpright, header } = this
    // The first lane's header stands for that of them all; without lanes it is 0.
    return { views: lanes, areUpright, header, bandHeader: lanes[0]?.header ?? 0 }
  }

  /** The lanes at a pulled edge take the room there. */
  reshape(left: number, top: number, right: number, bottom: number): void {
    const { lanes, isVertical } = this
    // Taken before super.reshape, which is given the new edges; afterwards the old left and top
    // could no longer be compared.
    const [dx, dy] = [left - this.left, top - this.top]
    super.reshape(left, top, right, bottom)
    for (const [i, lane] of lanes.entries()) {
      // The first lane follows both shifts, the others just the one along their length. If the
      // left edge of a lying pool goes from 100 to 80, each lane starts 20 further left; if its
      // top goes up by 10, the first lane alone grows. A pull at the right or bottom gives shifts
      // of 0 here.
      const [x, y] = i === 0 ? [dx, dy] : isVertical ? [0, dy] : [dx, 0]
      // What the start loses the size gains, so each lane's right and bottom edges stay where they
      // were.
      Object.assign(lane, {
        left: lane.left + x,
        top: lane.top + y,
        width: lane.width - x,
        height: lane.height - y,
      })
    }
  }

  sizeObject(_canvas: Canvas): void {
    const { nameLabel, header } = this
    const contents = this.containedViews as NodeView[]
    const width = most(contents.map(leastWidth))
    const height = most(contents.map(each => each.height))
    if (this.isVertical) {
      this.minWidth = Math.max(nameLabel.minWidth + 2 * PADDING, width)
      this.minHeight = Math.max(header, height)
    } else {
      this.minWidth = header + width
      this.minHeight = Math.max(nameLabel.minHeight + 2 * PADDING, height)
    }
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    const { isVertical, header, right, bottom } = this
    let { left, top } = this
    if (isVertical) top += header
    else left += header
    // left and top run on as the place of the next lane: behind a header of 24 at top 0, upright
    // lanes start at 24, side by side. moveTo comes before the stretching, since it shifts the
    // contents by the distance from the lane's old corner.
    for (const lane of this.lanes) {
      lane.moveTo(canvas, left, top)
      if (isVertical) {
        lane.height = bottom - top
        left += lane.width
      } else {
        lane.width = right - left
        top += lane.height
      }
    }
  }

  drawObject(canvas: Canvas): void {
    const { left, top, right, bottom, header } = this
    box.outline(canvas, this.getBoundingBox())
    if (this.isVertical) canvas.line(left, top + header, right, top + header)
    else canvas.line(left + header, top, left + header, bottom)
    // Three upright bars at the bottom mark a pool with a maximum above 1, in either direction. No
    // model or no maximum compares as false.
    if (!((this.model as any)?.maximum > 1)) return
    const middle = Math.round((left + right) / 2)
    for (const x of [middle - 4, middle, middle + 4]) canvas.line(x, bottom - 14, x, bottom - 4)
  }
}

export class BPMNLaneView extends BandView {
  get pool(): BPMNPoolView | null {
    return this.containerView instanceof BPMNPoolView ? this.containerView : null
  }

  /** A new one hasn't turned yet. */
  getUsualSize() {
    return usualSize(this.pool ?? this, 100)
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, ...STEPS)
  }

  /** Lanes take their places one from the other. */
  getFollowers(): View[] {
    // The list includes this lane itself, and is empty outside a pool.
    return this.pool?.lanes ?? []
  }

  /** It is as long as its pool, whichever end is pulled. */
  reshape(left: number, top: number, right: number, bottom: number): void {
    if (!this.pool) super.reshape(left, top, right, bottom)
    else if (this.isVertical) super.reshape(left, this.top, right, this.bottom)
    else super.reshape(this.left, top, this.right, bottom)
  }

  update(canvas: Canvas): void {
    // Must come before super.update, which turns the name by this value.
    if (this.pool) this.isVertical = this.pool.isVertical
    super.update(canvas)
  }

  sizeObject(_canvas: Canvas): void {
    const { nameLabel, header } = this
    const contents = this.containedViews as NodeView[]
    const width = most(contents.map(leastWidth))
    if (this.isVertical) {
      this.minWidth = Math.max(nameLabel.minWidth + 2 * PADDING, width)
      this.minHeight = header + most(contents.map(each => each.height))
    } else {
      this.minWidth = header + width
      const height = most(contents.map(leastHeight))
      this.minHeight = Math.max(nameLabel.minHeight, height) + 2 * PADDING
    }
  }

  /** Takes along what lies in it, and the flows in between. */
  moveTo(canvas: Canvas, left: number, top: number): void {
    const [dx, dy] = [left - this.left, top - this.top]
    // An unmoved lane stops here, so repeated arranging costs no walk through the diagram.
    if (!dx && !dy) return
    const contents = new Set<View>([this])
    // A Set's loop also visits what is added while it runs, so this reaches contents at any depth,
    // each one once.
    for (const view of contents) for (const each of view.containedViews) contents.add(each)
    for (const view of contents) view.move(canvas, dx, dy)
    for (const view of this.getDiagram()?.ownedViews ?? []) {
      // Both ends must lie in the moved lane. A flow that leaves it isn't shifted as a whole, as
      // its other end stays put.
      if (view instanceof EdgeView && contents.has(view.tail!) && contents.has(view.head!))
        view.move(canvas, dx, dy)
    }
  }

  drawObject(canvas: Canvas): void {
    const { left, top, right, bottom } = this
    // Draws just the far edge. The near one is the line of the lane before it, or the header line
    // of the pool beside the first.
    if (this.isVertical) canvas.line(right, top, right, bottom)
    else canvas.line(left, bottom, right, bottom)
  }
}
