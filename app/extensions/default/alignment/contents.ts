/*
 * Turns the changes computed for a set of nodes into field assignments on the builder. It first
 * adds up how far each affected view shifts in total, then writes the requested fields, and last
 * shifts the contents and lines that have no change of their own.
 */
import { type Diagram, EdgeView, NodeView, type View } from 'tessaly/core/core.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { withContents } from 'tessaly/engine/affected-views.js'
import type { Change } from './arrange.js'

/** Records the changes of nodes. What lies in a node moves with it, and so do lines whose ends both move alike. */
export function recordChanges(
  builder: OperationBuilder,
  diagram: Diagram,
  changes: Map<NodeView, Change>,
): void {
  const moved = new Map<View, { left: number; top: number }>()
  // What lies in another one comes after it, for it has its own place to go to.
  const outerFirst = [...changes].toSorted(([a], [b]) => depthOf(a) - depthOf(b))
  for (const [node, change] of outerFirst) {
    // The shift inherited from outer nodes is taken off, so a node lands where its own change
    // says. If its container moves 20 to the right and the node itself goes from 50 to 60, its
    // contents get 20 and then -10, which makes 10.
    const already = moved.get(node) ?? { left: 0, top: 0 }
    const left = (change.left ?? node.left + already.left) - node.left
    const top = (change.top ?? node.top + already.top) - node.top
    const [dx, dy] = [left - already.left, top - already.top]
    for (const view of withContents([node])) {
      const before = moved.get(view) ?? { left: 0, top: 0 }
      moved.set(view, { left: before.left + dx, top: before.top + dy })
    }
  }
  for (const [node, change] of changes) {
    for (const [field, value] of Object.entries(change)) builder.fieldAssign(node, field, value)
  }
  for (const view of diagram.ownedViews) {
    const by = moved.get(view instanceof EdgeView ? view.tail! : view)
    if (!by || !(by.left || by.top)) continue
    if (view instanceof NodeView && !changes.has(view)) {
      builder.fieldAssign(view, 'left', view.left + by.left)
      builder.fieldAssign(view, 'top', view.top + by.top)
    } else if (view instanceof EdgeView) {
      const other = moved.get(view.head!)
      // Lines with only one moving end, or with ends that move differently, keep their points.
      if (other?.left !== by.left || other.top !== by.top) continue
      const points = view.points.copy()
      for (const p of points.points) p.setPoint(p.x + by.left, p.y + by.top)
      builder.fieldAssign(view, 'points', points.__write())
    }
  }
}

function depthOf({ containerView }: View): number {
  const outer = new Set<View>()
  // The set ends the walk should containers ever form a circle.
  for (let each = containerView; each && !outer.has(each); each = each.containerView) outer.add(each)
  return outer.size
}
