import { type Canvas, type EdgeLabelView, EdgeParasiticView, Point, type View } from 'tessaly/core/core.js'
import { distance } from 'tessaly/core/graphics/coord.js'
import { addEdgeLabel, bindModel, setText, showsAny, showText } from 'tessaly/notation/notation.js'
import {
  UMLConnectorView,
  UMLDependencyView,
  type UMLGeneralEdgeView,
  UMLGeneralizationView,
} from '../../uml/elements.js'
import type { SysMLConnector, SysMLItemFlow } from '../model/index.js'

/** Tells its kind, or its stereotype, however stereotypes are displayed. */
const KeywordEdge = <B extends new (...args: any[]) => UMLGeneralEdgeView>(Base: B) =>
  class extends Base {
    update(canvas: Canvas): void {
      super.update(canvas)
      showText(this.stereotypeLabel, (this.model as any)?.getStereotypeString())
    }
  }

export class SysMLConformView extends KeywordEdge(UMLGeneralizationView) {}

export class SysMLExposeView extends KeywordEdge(UMLDependencyView) {}

export class SysMLAbstractionView extends KeywordEdge(UMLDependencyView) {}

export class SysMLTraceView extends SysMLAbstractionView {}

export class SysMLCopyView extends SysMLTraceView {}

export class SysMLDeriveReqtView extends SysMLTraceView {}

export class SysMLVerifyView extends SysMLTraceView {}

export class SysMLSatisfyView extends SysMLTraceView {}

export class SysMLRefineView extends SysMLAbstractionView {}

const FLOW_LENGTH = 11
const FLOW_ANGLE = Math.PI / 8

export interface SysMLConnectorView extends Fields.SysMLConnectorView {}

/** What flows each way stands beside the line, and an arrowhead on the line next to it. */
export class SysMLConnectorView extends UMLConnectorView {
  declare model: SysMLConnector | null

  constructor() {
    super()
    this.itemFlowToHeadLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, Math.PI / 2, 15)
    this.itemFlowToTailLabel = addEdgeLabel(this, EdgeParasiticView.EP_MIDDLE, -Math.PI / 2, 15)
  }

  canConnectTo(view: View): boolean {
    return showsAny(view, 'SysMLProperty', 'SysMLPort')
  }

  update(canvas: Canvas): void {
    if (this.model) {
      this.#showFlows(this.itemFlowToHeadLabel, this.model.getItemFlows('end2'))
      this.#showFlows(this.itemFlowToTailLabel, this.model.getItemFlows('end1'))
    }
    super.update(canvas)
  }

  /** A label without a text stays there, for the sake of its arrowhead. */
  #showFlows(label: EdgeLabelView, flows: SysMLItemFlow[]): void {
    label.visible = flows.length > 0
    setText(label, flows.map(textOf).filter(Boolean).join(', '))
    bindModel(label, this.model!)
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    canvas.fillColor = this.lineColor
    for (const label of [this.itemFlowToHeadLabel, this.itemFlowToTailLabel]) {
      if (!label.visible) continue
      const { points } = this.points
      const toHead = label === this.itemFlowToHeadLabel
      let [segment, tip] = this.getClosestSegment(label.getBoundingBox(canvas).getCenter())
      // At a bend the arrowhead lies on the segment that leads there.
      const isAtBend = segment + 2 < points.length && distance(tip, points[segment + 1]) < 1
      if (isAtBend && !toHead) segment++
      this.drawFlow(canvas, tip, points[segment], points[segment + 1], toHead)
    }
  }

  /** The index of the segment, its point that is nearest to p, and how far that lies away. */
  getClosestSegment(p: Point): [segment: number, nearest: Point, distance: number] {
    const { points } = this.points
    let closest: [number, Point, number] = [0, points[0], Number.POSITIVE_INFINITY]
    for (let i = 0; i + 1 < points.length; i++) {
      const nearest = project(p, points[i], points[i + 1])
      const distance = Math.hypot(p.x - nearest.x, p.y - nearest.y)
      if (distance < closest[2]) closest = [i, nearest, distance]
    }
    return closest
  }

  /** An arrowhead on the segment from pt1 to pt2, with its tip at ptc. */
  drawFlow(canvas: Canvas, ptc: Point, pt1: Point, pt2: Point, toHead: boolean): void {
    const [from, to] = toHead ? [pt1, pt2] : [pt2, pt1]
    const back = Math.atan2(from.y - to.y, from.x - to.x)
    const wing = (angle: number) =>
      new Point(ptc.x + FLOW_LENGTH * Math.cos(angle), ptc.y + FLOW_LENGTH * Math.sin(angle))
    const head = [wing(back - FLOW_ANGLE), ptc, wing(back + FLOW_ANGLE)]
    canvas.fillPolygon(head)
    canvas.polygon(head)
  }
}

const textOf = (flow: SysMLItemFlow) => flow.itemProperty?.textualNotation ?? flow.getConveyedString()

/** The point between two others that is nearest to p. */
function project(p: Point, from: Point, to: Point): Point {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  const length = dx * dx + dy * dy
  const along = length > 0 ? ((p.x - from.x) * dx + (p.y - from.y) * dy) / length : 0
  const part = Math.min(1, Math.max(0, along))
  return new Point(from.x + part * dx, from.y + part * dy)
}
