import { type Canvas, isA, NodeView, Point, type Rect } from 'tessaly/core/core.js'
import { ellipse, inWidth } from 'tessaly/core/views/figures.js'
import { borderPoint, type Shape, takeLook } from 'tessaly/notation/notation.js'
import { BPMNActivityView } from './activities.js'
import { BPMNFloatingNodeView } from './bases.js'
import { drawEventMarker } from './event-markers.js'

export const EVENT_SIZE = 32
const DASHED = [3, 3]

const round: Shape = { figure: ellipse, hasShadow: true, least: () => [EVENT_SIZE, EVENT_SIZE] }

/** Its rings tell the kind of event. One that belongs to an activity keeps to the border of that. */
export class BPMNEventView extends BPMNFloatingNodeView {
  sizable = NodeView.SZ_RATIO

  constructor() {
    super()
    this.containerChangeable = true
    takeLook(this, 'bpmn.event')
  }

  getShape(): Shape {
    return round
  }

  update(canvas: Canvas): void {
    super.update(canvas)
    this.containerChangeable = !isA(this.model, 'BPMNBoundaryEvent')
  }

  /** Where the event sits on the border of a box; level with its middle, on the side that is nearer. */
  _junction2(r: Rect, p: Point): Point {
    const { x, y } = r.getCenter()
    if (p.y === y && p.x > r.x1 && p.x < r.x2) return new Point(p.x < x ? r.x1 : r.x2, y)
    return borderPoint(r, p)
  }

  arrange(canvas: Canvas): void {
    const home = this.containerView
    if (home instanceof BPMNActivityView) {
      const [middle, border] = [this.getCenter(), home.getBoundingBox(canvas)]
      const { x, y } = middle
      const place = isOnBorder(border, middle)
        ? middle
        : this._junction2(border, new Point(Math.floor(x), Math.floor(y)))
      this.width = this.height = EVENT_SIZE
      this.left = place.x - EVENT_SIZE / 2
      this.top = place.y - EVENT_SIZE / 2
    }
    super.arrange(canvas)
  }

  drawObject(canvas: Canvas): void {
    const { model } = this
    const box = this.getBoundingBox()
    if (!isA(model, 'BPMNImplicitThrowEvent')) this.#drawRings(canvas, model, box)
    drawEventMarker(canvas, model, box, isA(model, 'BPMNEndEvent', 'BPMNIntermediateThrowEvent'))
  }

  #drawRings(canvas: Canvas, event: any, box: Rect): void {
    ellipse.fill(canvas, box)
    if (isA(event, 'BPMNEndEvent')) {
      inWidth(canvas, 3, () => ellipse.outline(canvas, box))
      return
    }
    if (isA(event, 'BPMNStartEvent')) {
      const isInner = isA(event._parent, 'BPMNSubProcess') || isA(event._parent?._parent, 'BPMNSubProcess')
      ellipse.outline(canvas, box, isInner && !event.isInterrupting ? DASHED : undefined)
      return
    }
    const dash = isA(event, 'BPMNBoundaryEvent') && !event.cancelActivity ? DASHED : undefined
    const inner = box.copy()
    inner.expand(-3)
    for (const ring of [box, inner]) ellipse.outline(canvas, ring, dash)
  }
}

/** Whether it is as near as whole numbers allow: what would be put there again and again would creep along the border. */
function isOnBorder({ x1, y1, x2, y2 }: Rect, { x, y }: Point): boolean {
  const away = Math.min(x - x1, x2 - x, y - y1, y2 - y)
  return Math.abs(away) < 1
}
