// What the diagram editor announces, done for the diagrams of every notation.
import type { Points } from '../core/graphics/points.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { View } from '../core/views/view.js'
import { editor } from './picks.js'
import { reachable } from './relationships.js'

/** Moves views into another one, or with null onto the diagram's ground, and their elements with them. */
export function changeContainer(views: View[], dx: number, dy: number, containerView: View | null): void {
  const owner = containerView ? containerView.model : editor().diagram!.getOwnerOnGround()
  if (owner === undefined) return
  app.engine.moveViewsChangingContainer(editor(), views, dx, dy, containerView, owner)
}

/** Lets an edge end at another view, if it may. */
export function reconnect(edge: EdgeView, points: Points, end: View, isTail: boolean): void {
  const refusal = refusalOf(edge, end, isTail)
  if (refusal) {
    app.toast.error(refusal)
    return
  }
  const [part, model] = edge.getEndAt(end)
  const { y } = points.points.at(isTail ? 0 : -1)!
  const isAbove = part !== end && y < part.getBoundingBox().y1 // on a lifeline's head: that tells no height
  app.engine.reconnectEdge(editor(), edge, isAbove ? edge.points.copy() : points, part, model, isTail)
}

function refusalOf(edge: EdgeView, end: View, isTail: boolean): string | null {
  if (dependsOn(end, edge)) return 'Invalid Connection'
  if (edge.canConnectTo(end, isTail) && (end.model || !edge.model)) return null
  if (!edge.model || !end.model) return 'Invalid Connection'
  return `${edge.model.getDisplayClassName()} cannot be connected to ${end.model.getDisplayClassName()}`
}

/** Whether a view's place follows from that of an edge, through the ends of lines. */
const dependsOn = (view: View, edge: EdgeView): boolean =>
  reachable([view], ({ tail, head }: any) => [tail, head].filter(Boolean)).includes(edge)
