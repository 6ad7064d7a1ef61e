// What stands inside a block: parts, constraints, and the small boxes on their borders.
import { type Canvas, NodeView, type Rect } from 'tessaly/core/core.js'
import { box, paint, roundBox, shade } from 'tessaly/core/views/figures.js'
import {
  drawArrowIn,
  isKindOfAny,
  oppositeWay,
  takeLook,
  type Way,
  wayOut,
} from 'tessaly/notation/notation.js'
import { UMLFloatingNodeView, UMLPartView, UMLPortView } from '../../uml/elements.js'
import { SysMLBlock, type SysMLProperty } from '../model/index.js'

/** Between the name of a part and its border, where its ports are. */
const MARGIN = 10

class RoomyPartView extends UMLPartView {
  sizeAsCanonicalForm(canvas: Canvas, showLabel: boolean): void {
    super.sizeAsCanonicalForm(canvas, showLabel)
    this.minWidth += 2 * MARGIN
    this.minHeight += 2 * MARGIN
  }

  arrangeAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    const within = this.mainRect.copy()
    within.expand(-MARGIN)
    this.arrangeAllCompartments(within, canvas)
  }
}

export class SysMLPartView extends RoomyPartView {
  constructor() {
    super()
    takeLook(this, 'sysml.part')
  }
}

const rounded = roundBox(() => 8)

/** A use of a constraint block. Its parameters lie within. */
export class SysMLConstraintPropertyView extends RoomyPartView {
  constructor() {
    super()
    takeLook(this, 'sysml.constraint-property')
  }

  canContainViewKind(kind: string): boolean {
    return isKindOfAny(kind, 'SysMLConstraintParameterView')
  }

  drawShadowAsCanonicalForm(canvas: Canvas, _showLabel: boolean): void {
    shade(canvas, rounded, this.mainRect)
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, rounded, this.getBoundingBox())
  }
}

/** Arrows tell which way things flow through it: its type says that. */
export class SysMLPortView extends UMLPortView {
  constructor() {
    super()
    takeLook(this, 'sysml.port')
  }

  /** The side of its container where it sits; in a corner the left or right one. */
  getPosition(canvas: Canvas): string {
    if (!this.containerView) return 'else'
    const border = this.containerView.getBoundingBox(canvas)
    const { x, y } = this._junction2(border, this.getBoundingBox().getCenter())
    if (Math.abs(x - border.x1) < 2) return 'left'
    if (Math.abs(x - border.x2) < 2) return 'right'
    if (Math.abs(y - border.y1) < 2) return 'top'
    return Math.abs(y - border.y2) < 2 ? 'bottom' : 'else'
  }

  drawArrow(canvas: Canvas, way: Way, headOnly = false): void {
    drawArrowIn(canvas, this.getBoundingBox(), way, headOnly)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const { type: kind } = this.model ?? {}
    const flow = kind instanceof SysMLBlock && kind.getFlowType()
    const out = flow && wayOut[this.getPosition(canvas)]
    if (!out) return
    this.drawArrow(canvas, flow === 'in' ? oppositeWay[out] : out)
    if (flow === 'inout') this.drawArrow(canvas, oppositeWay[out], true)
  }
}

const PARAMETER_SIZE = 14

export interface SysMLConstraintParameterView extends Fields.SysMLConstraintParameterView {}

/** A square that keeps to the inside of its constraint's border. */
export class SysMLConstraintParameterView extends UMLFloatingNodeView {
  declare model: SysMLProperty | null

  sizable = NodeView.SZ_NONE

  constructor() {
    super()
    takeLook(this, 'sysml.constraint-parameter')
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    this.showFeature(this)
  }

  sizeObject(canvas: Canvas): void {
    this.minWidth = PARAMETER_SIZE
    this.minHeight = PARAMETER_SIZE
    super.sizeObject(canvas)
  }

  arrange(canvas: Canvas): void {
    if (this.containerView) this.#snapTo(this.containerView.getBoundingBox(canvas))
    super.arrange(canvas)
  }

  /** Goes to the nearest side; where two are equally near, to the right one, but it stays in the upper left corner. */
  #snapTo({ x1, y1, x2, y2 }: Rect): void {
    const { x, y } = this.getBoundingBox().getCenter()
    const [above, below, before, behind] = [y - y1, y2 - y, x - x1, x2 - x].map(Math.abs)
    const isNearest = (side: number) =>
      [above, below, before, behind].filter(each => each <= side).length === 1
    const [right, bottom] = [x2 - PARAMETER_SIZE + 1, y2 - PARAMETER_SIZE + 1]
    const isInCorner = Math.max(above, before) <= PARAMETER_SIZE / 2
    if (isInCorner || isNearest(above)) this.top = y1
    else if (isNearest(below)) this.top = bottom
    else if (isNearest(before)) this.left = x1
    else this.left = right
    if (isInCorner) this.left = x1
    if (this.left < x1) this.left = x1
    if (this.getRight() > x2) this.left = right
    if (this.top < y1) this.top = y1
    if (this.getBottom() > y2) this.top = bottom
    this.width = PARAMETER_SIZE
    this.height = PARAMETER_SIZE
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}
