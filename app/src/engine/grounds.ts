// What a node lies in: a lane, a container, a frame, or the sheet itself.
import { isInside, ptInRect2 } from '../core/graphics/coord.js'
import type { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'
import type { Bands, NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import { textsIn } from '../core/views/written-texts.js'
import { framesOf } from './views-around.js'

/** What stays free between the sides of something and what lies in it. */
const GAP = 10

/**
 * Where nodes may stand in something, or beside a view that lies in nothing but its frame, if in that: right of its left
 * side and below its texts. It grows to the right and downwards, but lanes along only.
 */
export function groundIn(holder: NodeView | undefined, view: View): Rect {
  const frames = framesOf(view.getDiagram()!)
  const around = holder ?? frames.find(each => isInside(view.getBoundingBox(), each.getBoundingBox()))
  if (!around) return new Rect(0, 0, Infinity, Infinity)
  const { left, top, right, bottom, minHeight } = around
  const [x, y] = headOfBand(around) ?? [
    0,
    view.containerView === around ? minHeight : Math.max(0, ...textsIn(around).map(({ y2 }) => y2 - top)),
  ]
  const bands = bandsWith(around)
  return new Rect(
    left + x + GAP,
    top + y + GAP,
    bands?.areUpright ? right - GAP : Infinity,
    bands && !bands.areUpright ? bottom - GAP : Infinity,
  )
}

/** The lane in which a node lies with its middle, or is contained. */
export function laneAround(node: NodeView, middle: Point): NodeView | undefined {
  const container = node.containerView as NodeView | null
  if (container) return isLane(container) ? container : undefined
  return node
    .getDiagram()
    ?.getBands()
    ?.views.find(lane => ptInRect2(middle, lane.getBoundingBox()))
}

export const isLane = (node: NodeView): boolean => bandsWith(node) !== null

/** The lanes to which one belongs. */
function bandsWith(node: NodeView): Bands | null {
  const bands = ((node.containerView as NodeView | null) ?? node.getDiagram()!).getBands()
  return bands?.views.includes(node) ? bands : null
}

/** What a pool or a lane takes for its name: its least height is that of its contents. */
function headOfBand(node: NodeView): [x: number, y: number] | null {
  const own = node.getBands()
  if (own?.header) return own.areUpright ? [0, own.header] : [own.header, 0]
  const outer = bandsWith(node)
  return outer && (outer.areUpright ? [0, outer.bandHeader] : [outer.bandHeader, 0])
}
