import { distance, orthoJunction, ptInRect2 } from '../core/graphics/coord.js'
import { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'

/** Where on a container's border a node sits: level with its own middle, seen from that of the container. */
export function borderPoint(r: Rect, p: Point): Point {
  const center = new Point((r.x1 + r.x2) / 2, (r.y1 + r.y2) / 2)
  if (p.x === center.x || p.y === center.y) return orthoJunction(r, p)
  const lean = (p.y - center.y) / (p.x - center.x)
  const yAt = (x: number) => Math.round(lean * (x - center.x) + center.y)
  const xAt = (y: number) => Math.round((y - center.y) / lean + center.x)
  const crossings = [
    new Point(r.x1, yAt(r.x1)),
    new Point(r.x2, yAt(r.x2)),
    new Point(xAt(r.y1), r.y1),
    new Point(xAt(r.y2), r.y2),
  ]
  if (ptInRect2(p, r)) {
    return crossings.reduce((best, each) => (distance(each, p) < distance(best, p) ? each : best))
  }
  const between = new Rect(center.x, center.y, p.x, p.y)
  return crossings.find(each => ptInRect2(each, r) && ptInRect2(each, between)) ?? center
}
