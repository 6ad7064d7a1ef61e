// Where quick edits put new nodes.
import { gapBetween, isInside } from '../core/graphics/coord.js'
import type { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import { sitsOnBorder } from '../engine/affected-views.js'
import { groundIn } from '../engine/grounds.js'
import { findAround, findBeyond } from '../engine/views-around.js'
import { currentDiagram } from './picks.js'
import { BESIDE, isBeyond, NEW_SIZE, NODE_GAP, type Place, type Side, Site, type Size } from './sites.js'

const placements = {
  above: 'getTopPosition',
  below: 'getBottomPosition',
  left: 'getLeftPosition',
  right: 'getRightPosition',
} as const

interface Wish {
  /** What is to be added, by the identifier of its creation function; else something like the view. */
  node?: string
  /** How far from the view the first neighbour lies. */
  margin?: number
  /** What the new node lies in, if not on the diagram's ground. */
  container?: View | null
  /** Of the new node, if it isn't like most. */
  size?: Size
}

/**
 * In line with the neighbours, if they are in sight, and in what these lie in. What stands there already keeps its place:
 * the new node goes to the best free one nearby.
 */
export function placeBeside(
  view: NodeView,
  side: Side,
  neighbours: NodeView[],
  { node = '', margin, container, size }: Wish = {},
): Place {
  const own = view.getBoundingBox()
  const site = siteBeside(view, node, container)
  const besideAt = (side: Side) => neighbours.filter(each => isOnSide(each.getBoundingBox(), own, side))
  const wantedAt = (side: Side): Place => app.quickedits[placements[side]](own, besideAt(side), margin)
  const find = (side: Side, place: Place) =>
    site.find(place, { side, size, isNext: besideAt(side).length > 0 })
  const place = wantedAt(side)
  if (site.hasSide(side, place, size)) return find(side, place)
  const { x1, y1 } = wantedAt(along[side])
  return find(along[side], { x1, y1, x2: x1, y2: y1 })
}

/**
 * In the column of the nearest neighbour on that side, below the last one there, also where that is out of sight. The first
 * one begins a column.
 */
export function placeInColumn(
  view: NodeView,
  side: Side,
  neighbours: NodeView[],
  node: string,
  size = NEW_SIZE,
): Place {
  const own = view.getBoundingBox()
  const site = siteBeside(view, node)
  const beside = neighbours.map(each => each.getBoundingBox()).filter(box => isBeyond(box, own, side))
  const [nearest] = beside.toSorted((a, b) => gapBetween(a, own) - gapBetween(b, own))
  if (!nearest) {
    const x = side === 'left' ? own.x1 - BESIDE - size.width : own.x2 + BESIDE
    return site.findInColumn({ x1: x, y1: own.y1, x2: x, y2: own.y1 }, { side, size })
  }
  const column = beside.filter(({ x1, x2 }) => x1 < nearest.x2 && x2 > nearest.x1)
  const { x1, x2, y2 } = column.reduce((last, each) => (each.y2 > last.y2 ? each : last))
  const y = y2 + NODE_GAP
  return site.findInColumn({ x1, y1: y, x2, y2: y }, { side, size, isNext: true })
}

/** The best place near the one wanted for something of a size that is to be joined with the view. */
export function placeNear(view: NodeView, node: string, [x, y]: [number, number], size: Size): Place {
  return siteBeside(view, node).find({ x1: x, y1: y, x2: x, y2: y }, { size, isNext: true })
}

/** The same for a place that a command has found by itself. */
export function keepOnGround(view: View, { x1, y1, x2, y2 }: Place): Place {
  const ground = groundIn(undefined, view)
  const [dx, dy] = [Math.max(0, ground.x1 - x1), Math.max(0, ground.y1 - y1)]
  return { x1: x1 + dx, y1: y1 + dy, x2: x2 + dx, y2: y2 + dy }
}

/** Where lanes leave no room on a side, their next steps follow. */
const along = { above: 'left', below: 'right', left: 'above', right: 'below' } as const

const isOnSide = (box: Rect, { x1, y1, x2, y2 }: Rect, side: Side): boolean => {
  const { x, y } = box.getCenter()
  return { above: y < y1, below: y > y2, left: x < x1, right: x > x2 }[side]
}

function siteBeside(view: NodeView, node: string, container?: View | null): Site {
  const diagram = currentDiagram()!
  const kind = app.metamodels.getViewTypeOf(node) ?? view.getClassName()
  if (container) {
    const within = (container.containedViews as NodeView[]).filter(each => !sitsOnBorder(each))
    return new Site(view, container as NodeView, within)
  }
  const { holders, others } = findAround(diagram, view, kind)
  const holder = holders[0] ?? findBeyond(diagram, view, kind)
  const own = view.getBoundingBox()
  const lanes = diagram.getBands()?.views ?? []
  const isGround = (each: NodeView) =>
    each === holder || lanes.includes(each) || isInside(own, each.getBoundingBox())
  const nodes = diagram.ownedViews.filter(each => each instanceof NodeView)
  return new Site(
    view,
    holder,
    nodes.filter(each => others.includes(each) || !isGround(each)),
  )
}
