import { type Canvas, EdgeParasiticView, EdgeView, Point, type View } from 'tessaly/core/core.js'
import { addEdgeLabel, bindModel, showText } from 'tessaly/notation/parts.js'
import type { UMLAssociationEnd, UMLAttribute, UMLUndirectedRelationship } from '../model/index.js'
import { UMLGeneralEdgeView } from './general-edge.js'

const { EP_HEAD, EP_TAIL } = EdgeParasiticView

const plainDiamonds = {
  shared: [EdgeView.ES_DIAMOND, EdgeView.ES_DOT_DIAMOND],
  composite: [EdgeView.ES_FILLED_DIAMOND, EdgeView.ES_DOT_FILLED_DIAMOND],
}

/** By navigability and aggregation. The second of each pair, with a dot, is for an end that an attribute owns. */
const endStyles: Record<string, Record<string, number[]>> = {
  unspecified: { none: [EdgeView.ES_FLAT, EdgeView.ES_DOT], ...plainDiamonds },
  navigable: {
    none: [EdgeView.ES_STICK_ARROW, EdgeView.ES_DOT_STICK_ARROW],
    shared: [EdgeView.ES_ARROW_DIAMOND, EdgeView.ES_DOT_ARROW_DIAMOND],
    composite: [EdgeView.ES_ARROW_FILLED_DIAMOND, EdgeView.ES_DOT_ARROW_FILLED_DIAMOND],
  },
  notNavigable: { none: [EdgeView.ES_CROSS, EdgeView.ES_DOT_CROSS], ...plainDiamonds },
}

export interface UMLUndirectedRelationshipView
  extends Omit<Fields.UMLUndirectedRelationshipView, 'showEndOrder'> {
  /** One of the texts below; 0 in files that do not say. */
  showEndOrder: string | number
}

/** The base of associations, links and connectors: end 1 is at the tail, end 2 at the head. */
export class UMLUndirectedRelationshipView extends UMLGeneralEdgeView {
  static readonly EO_HIDE = 'hide'
  static readonly EO_FORWARD = 'forward'
  static readonly EO_BACKWARD = 'backward'

  declare model: UMLUndirectedRelationship | null

  /** Whether the ends speak for themselves, not through an attribute that owns them. Quick edits ask. */
  _tailEndSole = true
  _headEndSole = true

  constructor() {
    super()
    this.showEndOrder = UMLUndirectedRelationshipView.EO_HIDE
    this.tailRoleNameLabel = addEdgeLabel(this, EP_TAIL, Math.PI / 6, 30)
    this.tailPropertyLabel = addEdgeLabel(this, EP_TAIL, Math.PI / 4, 40)
    this.tailMultiplicityLabel = addEdgeLabel(this, EP_TAIL, -Math.PI / 6, 25)
    this.headRoleNameLabel = addEdgeLabel(this, EP_HEAD, -Math.PI / 6, 30)
    this.headPropertyLabel = addEdgeLabel(this, EP_HEAD, -Math.PI / 4, 40)
    this.headMultiplicityLabel = addEdgeLabel(this, EP_HEAD, Math.PI / 6, 25)
  }

  hasPlaceFor(view: View): boolean {
    return super.hasPlaceFor(view) || view === this.tailRoleNameLabel || view === this.headRoleNameLabel
  }

  update(canvas: Canvas): void {
    const end1 = this.model?.end1 as UMLAssociationEnd | null
    const end2 = this.model?.end2 as UMLAssociationEnd | null
    if (end1 && end2) {
      const tail = shownFor(end1)
      const head = shownFor(end2)
      this._tailEndSole = tail === end1
      this._headEndSole = head === end2
      this.#showEnd(tail, this.tailRoleNameLabel, this.tailPropertyLabel, this.tailMultiplicityLabel)
      this.#showEnd(head, this.headRoleNameLabel, this.headPropertyLabel, this.headMultiplicityLabel)
      this.tailEndStyle = endStyleOf(end1, tail) ?? this.tailEndStyle
      this.headEndStyle = endStyleOf(end2, head) ?? this.headEndStyle
    }
    super.update(canvas)
  }

  /** The triangle beside the name that tells in which direction to read it. */
  drawEndOrder(canvas: Canvas, onRight: boolean): void {
    const { left, right, top, height } = this.nameLabel
    drawTriangle(canvas, onRight ? right + 5 : left - 5, top + height / 2, onRight ? 1 : -1, 0)
  }

  getMarkWidth(text: View): number {
    const isShown = this.showEndOrder && this.showEndOrder !== UMLUndirectedRelationshipView.EO_HIDE
    return isShown && text === this.nameLabel ? 15 : 0
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const tail = this.points.points[0]
    const head = this.points.points.at(-1)!
    canvas.fillColor = this.lineColor
    if (this.showEndOrder === UMLUndirectedRelationshipView.EO_FORWARD) this.#drawWay(canvas, tail, head)
    if (this.showEndOrder === UMLUndirectedRelationshipView.EO_BACKWARD) this.#drawWay(canvas, head, tail)
  }

  #drawWay(canvas: Canvas, from: Point, to: Point): void {
    // Boxes of different widths make an upright line lean a little.
    const isUpright = Math.abs(to.y - from.y) >= 4 * Math.abs(to.x - from.x)
    if (isUpright) {
      const { left, width, top, bottom } = this.nameLabel
      const isDown = from.y < to.y
      drawTriangle(canvas, left + width / 2, isDown ? bottom + 5 : top - 5, 0, isDown ? 1 : -1)
    } else {
      this.drawEndOrder(canvas, from.x < to.x)
    }
  }

  #showEnd(end: ShownEnd, role: Label, property: Label, multiplicity: Label): void {
    // An attribute writes the mark of a derived value itself.
    const mark = end.isDerived && !(end instanceof type.UMLAttribute) ? '/' : ''
    showText(role, end.name && mark + end.getString({ showVisibility: this.showVisibility }))
    showText(property, end.getPropertyString(), this.showProperty)
    showText(multiplicity, end.multiplicity, this.showMultiplicity)
    bindModel(role, end)
    bindModel(property, end)
    bindModel(multiplicity, end)
  }
}

type Label = UMLUndirectedRelationshipView['tailRoleNameLabel']
type ShownEnd = UMLAssociationEnd | UMLAttribute

function shownFor(end: UMLAssociationEnd): ShownEnd {
  return end.ownerAttribute instanceof type.UMLAttribute ? end.ownerAttribute : end
}

function endStyleOf({ navigable }: UMLAssociationEnd, shown: ShownEnd): number | undefined {
  return endStyles[navigable]?.[shown.aggregation]?.[shown instanceof type.UMLAttribute ? 1 : 0]
}

/** Points in the direction given by (dx, dy), one of them 0, and begins at (x, y). */
function drawTriangle(canvas: Canvas, x: number, y: number, dx: number, dy: number): void {
  canvas.fillPolygon([
    new Point(x - 5 * dy, y - 5 * dx),
    new Point(x + 10 * dx, y + 10 * dy),
    new Point(x + 5 * dy, y + 5 * dx),
  ])
}
