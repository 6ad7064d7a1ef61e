import { type Canvas, Coord, type NodeView, Point, type View } from 'tessaly/core/core.js'
import { addPart, bindModel, showsAny } from 'tessaly/notation/parts.js'
import type { UMLAssociationEnd } from '../model/index.js'
import { UMLQualifierCompartmentView } from './feature-compartments.js'
import { UMLUndirectedRelationshipView } from './undirected-relationship.js'

/** How far the line of an association from a class to itself keeps from the qualifiers. */
const QUALIFIER_INTERVAL = 20

export interface UMLAssociationView extends Fields.UMLAssociationView {}

/** The qualifiers of an end stand in a box at its node, and the line ends at the box. */
export class UMLAssociationView extends UMLUndirectedRelationshipView {
  constructor() {
    super()
    this.tailQualifiersCompartment = addPart(this, new UMLQualifierCompartmentView())
    this.headQualifiersCompartment = addPart(this, new UMLQualifierCompartmentView())
  }

  canConnectTo(view: View, _isTail: boolean): boolean {
    return showsAny(view, 'UMLClassifier')
  }

  update(canvas: Canvas): void {
    showQualifiers(this.tailQualifiersCompartment, this.model?.end1 as UMLAssociationEnd | null)
    showQualifiers(this.headQualifiersCompartment, this.model?.end2 as UMLAssociationEnd | null)
    super.update(canvas)
  }

  arrange(canvas: Canvas): void {
    const { tail, head, tailQualifiersCompartment: tailBox, headQualifiersCompartment: headBox } = this
    if (tail && head && (tailBox.visible || headBox.visible)) this.#arrangeWithBoxes(canvas, tail, head)
    else super.arrange(canvas)
  }

  #arrangeWithBoxes(canvas: Canvas, tail: View, head: View): void {
    const { tailQualifiersCompartment: tailBox, headQualifiersCompartment: headBox } = this
    if (tailBox.visible) uncoverBend(this, tailBox, true)
    if (headBox.visible) uncoverBend(this, headBox, false)
    this.arrangeObject(canvas)
    if (tailBox.visible) this.arrangeQualifierCompartment(canvas, tailBox, true)
    if (headBox.visible) this.arrangeQualifierCompartment(canvas, headBox, false)
    try {
      if (tailBox.visible) this.tail = tailBox
      if (headBox.visible) this.head = headBox
      if (tail === head) {
        const { points } = this.points
        if (tailBox.visible) leadPast(tailBox, this.head as NodeView, points.slice(1, 3))
        if (headBox.visible) leadPast(headBox, this.tail as NodeView, points.slice(-3, -1).reverse())
      }
      this.recalcPoints(canvas)
      super.arrange(canvas)
    } finally {
      this.tail = tail
      this.head = head
    }
  }

  getEnd(isTail: boolean): View | null {
    const box = isTail ? this.tailQualifiersCompartment : this.headQualifiersCompartment
    return box.visible ? box : super.getEnd(isTail)
  }

  /** Puts the box on the side where the line leaves the node. */
  arrangeQualifierCompartment(canvas: Canvas, qv: UMLQualifierCompartmentView, isTail: boolean): void {
    const node = (isTail ? this.tail : this.head)!.getBoundingBox(canvas)
    const [end, next] = isTail ? this.points.points : this.points.points.toReversed()
    const leave = this.isRectilinear() ? end : Coord.junction(node, next)
    qv.width = qv.minWidth
    qv.height = qv.minHeight
    if (Math.abs(next.x - leave.x) >= Math.abs(next.y - leave.y)) {
      qv.left = leave.x <= next.x ? node.x2 : node.x1 - qv.width + 1
      qv.top = leave.y - qv.height / 2
    } else {
      qv.left = leave.x - qv.width / 2
      qv.top = leave.y >= next.y ? node.y1 - qv.height + 1 : node.y2
    }
  }
}

function showQualifiers(box: UMLQualifierCompartmentView, end: UMLAssociationEnd | null): void {
  box.visible = !!end && end.qualifiers.length > 0
  if (end) bindModel(box, end)
}

/**
 * A box may cover the first bend of a rectilinear line, which then begins behind the bend. Puts the bend back: without
 * it, the line would leave the node at another side in every pass.
 */
function uncoverBend(line: UMLAssociationView, box: NodeView, isTail: boolean): void {
  const { points } = line.points
  const [end, next] = isTail ? points : points.toReversed()
  const area = box.getBoundingBox()
  area.expand(1)
  if (!line.isRectilinear() || !next || !Coord.ptInRect2(end, area)) return
  const center = box.getCenter()
  const bend = end.x === next.x ? new Point(end.x, center.y) : new Point(center.x, end.y)
  if (isTail) points.splice(0, 1, center, bend)
  else points.splice(-1, 1, bend, center)
}

/** Moves the two bends next to a box beyond it; `other` is at the other end of the line. */
function leadPast(box: NodeView, other: NodeView, bends: Point[]): void {
  const isAtRight = other.getRight() < box.getCenter().x
  const isCovered = bends.length > 0 && Coord.ptInRect2(bends[0], box.getBoundingBox())
  for (const bend of bends) {
    if (isAtRight) bend.x = box.getRight() + QUALIFIER_INTERVAL
    else if (isCovered) bend.y = box.top - QUALIFIER_INTERVAL
  }
}
