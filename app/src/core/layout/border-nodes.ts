/*
 * Compares each line's straight path with the box of the node that its end sits on, and moves ends
 * whose path would cross it. All aims are gathered before anything moves, then each host's nodes
 * are rearranged in one of two ways: spread around the whole border, or swapped among the places
 * they already hold. The answer tells `layout` to arrange and place everything a second time.
 */
import { junction, lineInRect } from '../graphics/coord.js'
import { Perimeter } from '../graphics/perimeter.js'
import type { Point } from '../graphics/point.js'
import type { EdgeView } from '../views/edge-view.js'
import { isFree } from '../views/free-labels.js'
import type { Nesting } from '../views/nesting.js'
import { NodeView } from '../views/node-view.js'
import { stepInside, stepOutside, withinBorder } from '../views/on-border.js'
import { NodeLabelView } from '../views/parasitic-views.js'
import type { View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'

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
      // Lines to something within the host have to cross it, so they give no reason to move.
      if (!host || !(end instanceof NodeView) || nesting.isWithin(end, host)) continue
      // The far end may itself be moved along its host here, while the middle of that host stays
      // put.
      const other = hostOf.get(end) ?? end
      const inside = withinBorder(host.getBoundingBox())
      if (lineInRect((node as NodeView).getCenter(), end.getCenter(), inside))
        aims.set(node as NodeView, other.getCenter())
    }
  }
  for (const [host, nodes] of nesting.carried) {
    const outside = nodes.filter(node => stepOutside(node))
    if (outside.some(node => aims.has(node))) turn(host, outside, aims)
    const inside = nodes.filter(node => !outside.includes(node) && stepInside(node)?.[1] === 0)
    if (inside.some(node => aims.has(node))) swap(host, inside, aims)
  }
  // True as soon as one line crossed, even if its node was in neither group.
  return aims.size > 0
}

/** What leans on the sides from within, above it its name, changes sides and places with others there. */
function swap(host: NodeView, nodes: NodeView[], aims: Map<NodeView, Point>): void {
  const middle = host.getCenter().x
  const towards = (node: NodeView) => aims.get(node) ?? node.getCenter()
  // The places are reused, so no new overlap in height arises: with tops 40 and 100, the node
  // whose aim is higher gets 40.
  const tops = nodes.map(({ top }) => top).sort((a, b) => a - b)
  for (const [i, node] of nodes.toSorted((a, b) => towards(a).y - towards(b).y).entries()) {
    const isLeft = towards(node).x <= middle
    moveTo(node, isLeft ? host.left : host.getRight() - node.width, tops[i])
  }
}

/** Takes its names along. */
function moveTo(node: NodeView, left: number, top: number): void {
  node.move(null, left - node.left, top - node.top)
  for (const text of node.subViews) {
    if (text instanceof NodeLabelView && text.visible && isFree(text, node)) text.keepBeside(node)
  }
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
  // Places come back in the order of `nodes`, which the index relies on. With a widest text of 80,
  // neighbours are asked to keep 92 apart.
  for (const [i, place] of border.spread(places, widest + GAP).entries()) {
    const { x, y } = border.pointAt(place)
    const node = nodes[i]
    const middle = node.getCenter()
    moveTo(node, node.left + x - middle.x, node.top + y - middle.y)
  }
}
