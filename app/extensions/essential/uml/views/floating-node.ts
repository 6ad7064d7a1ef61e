import { type Canvas, Coord, NodeView, Point, Rect } from 'tessaly/core/core.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { addNodeLabel, bindModel, showText } from 'tessaly/notation/parts.js'
import type { UMLModelElement } from '../model/index.js'

export interface UMLFloatingNodeView extends Fields.UMLFloatingNodeView {}

/** The base of small nodes whose texts stand beside them. A subclass may replace texts after this class's `update`. */
export class UMLFloatingNodeView extends NodeView {
  declare model: UMLModelElement | null

  constructor() {
    super()
    setInitialValues(this)
    this.nameLabel = addNodeLabel(this, (3 * Math.PI) / 4, 20)
    this.stereotypeLabel = addNodeLabel(this, (3 * Math.PI) / 4, 35)
    this.propertyLabel = addNodeLabel(this, (-3 * Math.PI) / 4, 20)
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    const { model, nameLabel, stereotypeLabel, propertyLabel } = this
    if (!model) return
    nameLabel.text = model.name
    stereotypeLabel.text = model.getStereotypeString()
    showText(propertyLabel, model.getPropertyString(), this.showProperty)
    bindModel(nameLabel, model)
    bindModel(stereotypeLabel, model)
    bindModel(propertyLabel, model)
  }

  arrange(canvas: Canvas): void {
    this.nameLabel.visible = !!this.nameLabel.text
    this.stereotypeLabel.visible = !!this.stereotypeLabel.text
    super.arrange(canvas)
  }

  /** Where on a container's border the node sits: level with its own middle, seen from that of the container. */
  _junction2(r: Rect, p: Point): Point {
    const center = new Point((r.x1 + r.x2) / 2, (r.y1 + r.y2) / 2)
    if (p.x === center.x || p.y === center.y) return Coord.orthoJunction(r, p)
    const lean = (p.y - center.y) / (p.x - center.x)
    const yAt = (x: number) => Math.round(lean * (x - center.x) + center.y)
    const xAt = (y: number) => Math.round((y - center.y) / lean + center.x)
    const crossings = [
      new Point(r.x1, yAt(r.x1)),
      new Point(r.x2, yAt(r.x2)),
      new Point(xAt(r.y1), r.y1),
      new Point(xAt(r.y2), r.y2),
    ]
    if (Coord.ptInRect2(p, r)) {
      return crossings.reduce((best, each) =>
        Coord.distance(each, p) < Coord.distance(best, p) ? each : best,
      )
    }
    const between = new Rect(center.x, center.y, p.x, p.y)
    return crossings.find(each => Coord.ptInRect2(each, r) && Coord.ptInRect2(each, between)) ?? center
  }
}
