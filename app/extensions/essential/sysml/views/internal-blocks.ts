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
  #last?: { size: string; side: string; left: number; top: number }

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

  /** Goes to its side; when the constraint alone has changed, that is the one where it was. */
  #snapTo(outer: Rect): void {
    const { x1, y1, x2, y2 } = outer
    const size = `${outer.getWidth()} ${outer.getHeight()}`
    const last = this.#last
    const isWhereItWas = last?.left === this.left && last.top === this.top // else undo or the user has put it here
    const side = isWhereItWas && last.size !== size ? last.side : this.#nearestSide(outer)
    const [right, bottom] = [x2 - PARAMETER_SIZE + 1, y2 - PARAMETER_SIZE + 1]
    if (side === 'top' || side === 'corner') this.top = y1
    if (side === 'left' || side === 'corner') this.left = x1
    if (side === 'bottom') this.top = bottom
    if (side === 'right') this.left = right
    if (this.left < x1) this.left = x1
    if (this.getRight() > x2) this.left = right
    if (this.top < y1) this.top = y1
    if (this.getBottom() > y2) this.top = bottom
    this.width = PARAMETER_SIZE
    this.height = PARAMETER_SIZE
    this.#last = { size, side, left: this.left, top: this.top }
  }

  /** Where two sides are equally near it is the right one, but in the upper left corner it stays. */
  #nearestSide({ x1, y1, x2, y2 }: Rect): string {
    const { x, y } = this.getBoundingBox().getCenter()
    const distances = { top: y - y1, bottom: y2 - y, left: x - x1, right: x2 - x }
    if (Math.max(Math.abs(distances.top), Math.abs(distances.left)) <= PARAMETER_SIZE / 2) return 'corner'
    const sides = Object.entries(distances).map(([side, distance]) => ({
      side,
      distance: Math.abs(distance),
    }))
    const nearest = Math.min(...sides.map(each => each.distance))
    const found = sides.filter(each => each.distance === nearest)
    return found.length === 1 ? found[0].side : 'right'
  }

  drawObject(canvas: Canvas): void {
    paint(canvas, box, this.getBoundingBox())
  }
}
