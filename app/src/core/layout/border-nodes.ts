import { junction, lineInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { isFree } from '../views/free-labels.js'
import { NodeView } from '../views/node-view.js'
import { NodeLabelView } from '../views/parasitic-views.js'
import { stepOutside } from '../views/places-beside-nodes.js'
import type { View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'
import type { Nesting } from './nesting.js'
import { Perimeter } from './perimeter.js'

/** What stays free between the names of neighbours on a border. */
const GAP = 12

/** Moves what sits on the border of a node, such as ports, where its lines would lead through that node. */
export function turnToEnds(nesting: Nesting, edges: EdgeView[]): boolean {
  const hostOf = new Map(
    [...nesting.carried].flatMap(([host, nodes]) => nodes.map(node => [node as View, host])),
  )
  const aims = new Map<NodeView, Point>()
  for (const { tail, head } of edges) {
    for (const [node, end] of [
      [tail, head],
      [head, tail],
    ]) {
      const host = hostOf.get(node!)
      if (
        !host ||
        !stepOutside(node as NodeView) ||
        !(end instanceof NodeView) ||
        nesting.isWithin(end, host)
      )
        continue
      const other = hostOf.get(end) ?? end
      const inside = grown(host.getBoundingBox(), -2)
      if (lineInRect((node as NodeView).getCenter(), end.getCenter(), inside))
        aims.set(node as NodeView, other.getCenter())
    }
  }
  for (const [host, nodes] of nesting.carried) if (nodes.some(node => aims.has(node))) turn(host, nodes, aims)
  return aims.size > 0
}

/** All on the border make room for those that move. */
function turn(host: NodeView, nodes: NodeView[], aims: Map<NodeView, Point>): void {
  const box = host.getBoundingBox()
  const border = new Perimeter(box)
  const places = nodes.map(node => {
    const aim = aims.get(node)
    return border.placeOf(aim ? junction(box, aim) : node.getCenter())
  })
  const widest = Math.max(
    ...nodes.flatMap(node => [node.width, ...textsIn(node).map(text => text.getWidth())]),
  )
  for (const [i, place] of border.spread(places, widest + GAP).entries()) {
    const { x, y } = border.pointAt(place)
    const node = nodes[i]
    const middle = node.getCenter()
    node.move(null, x - middle.x, y - middle.y)
    for (const text of node.subViews) {
      if (text instanceof NodeLabelView && text.visible && isFree(text, node)) text.keepBeside(node)
    }
  }
}

function grown(box: Rect, by: number): Rect {
  box.expand(by)
  return box
}
