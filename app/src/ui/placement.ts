import { EventEmitter } from '../core/event-emitter.js'
import { rectInRect } from '../core/graphics/coord.js'
import type { Rect } from '../core/graphics/rect.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import type { DiagramManager } from './diagram-manager.js'

/** A plain record: commands copy all of it into their creation options. */
export interface Position {
  x1: number
  y1: number
  x2: number
  y2: number
}

type Area = Pick<Rect, 'x1' | 'y1' | 'x2' | 'y2'>
type EdgeClass = abstract new (...values: any[]) => EdgeView

const GAP = 10

/**
 * Where commands put a new node that they join to a view, and what they join it with. Nodes above or below the view
 * form a row, those beside it a column.
 */
export class Placement extends EventEmitter {
  diagramManager: DiagramManager

  /** The heads of the edges of a class that start at the view. */
  getHeadNodes(view: View, edgeType: EdgeClass): any[] {
    return app.repository.getConnectedHeadNodeViews(view, edgeType)
  }

  /** The tails of the edges of a class that end at the view. */
  getTailNodes(view: View, edgeType: EdgeClass): any[] {
    return app.repository.getConnectedTailNodeViews(view, edgeType)
  }

  getBothNodes(view: View, edgeType: EdgeClass, predicate?: (edge: EdgeView) => boolean): any[] {
    return app.repository.getConnectedNodeViews(view, edgeType, predicate)
  }

  getTopPosition({ x1, y1 }: Area, existingNodes: NodeView[], margin?: number): Position {
    return this.#afterRightmost(existingNodes) ?? pointAt(x1, y1 - (margin || 100))
  }

  getBottomPosition({ x1, y2 }: Area, existingNodes: NodeView[], margin?: number): Position {
    return this.#afterRightmost(existingNodes) ?? pointAt(x1, y2 + (margin || 70))
  }

  getLeftPosition({ x1, y1 }: Area, existingNodes: NodeView[], margin?: number): Position {
    return this.#belowLowest(existingNodes) ?? pointAt(x1 - (margin || 100), y1)
  }

  getRightPosition({ x2, y1 }: Area, existingNodes: NodeView[], margin?: number): Position {
    return this.#belowLowest(existingNodes) ?? pointAt(x2 + (margin || 70), y1)
  }

  /** Nothing lies left of zero or above it. */
  setInside(rect: Position): void {
    Object.assign(rect, inside(rect.x1, rect.y1, rect.x2, rect.y2))
  }

  /** What the creation of an edge from one view to another needs. */
  getEdgeViewOption(fromView: View, toView: View) {
    return {
      tailView: fromView,
      headView: toView,
      tailModel: fromView.model ?? null,
      headModel: toView.model ?? null,
    }
  }

  #afterRightmost(nodes: NodeView[]): Position | null {
    const last = this.#lastInSight(nodes, node => node.getRight())
    if (!last) return null
    const [x, y] = [last.getRight() + GAP, last.top]
    return inside(x, y, x + GAP, y + GAP)
  }

  /** As wide as the lowest. */
  #belowLowest(nodes: NodeView[]): Position | null {
    const last = this.#lastInSight(nodes, node => node.getBottom())
    if (!last) return null
    const y = last.getBottom() + GAP
    return inside(last.left, y, last.getRight(), y + GAP)
  }

  /** The node that reaches furthest, the first of equal ones; none when it can't be seen. */
  #lastInSight(nodes: NodeView[], reach: (node: NodeView) => number): NodeView | null {
    if (!nodes?.length) return null
    const last = nodes.reduce((last, node) => (reach(node) > reach(last) ? node : last))
    return rectInRect(last.getBoundingBox(), this.diagramManager.getDiagramArea()) ? last : null
  }
}

const inside = (x1: number, y1: number, x2: number, y2: number): Position => ({
  x1: Math.max(x1, 0),
  y1: Math.max(y1, 0),
  x2: Math.max(x2, 0),
  y2: Math.max(y2, 0),
})

const pointAt = (x: number, y: number) => inside(x, y, x, y)
