import type { Diagram } from '../core/diagram.js'
import type { Canvas } from '../core/graphics/canvas.js'
import type { EdgeView } from '../core/views/edge-view.js'
import { NodeView } from '../core/views/node-view.js'
import { stepInside, stepOutside } from '../core/views/on-border.js'
import { outermost, type View } from '../core/views/view.js'

/** The views with all that they consist of and all that lies in them. */
export function withContents(views: Iterable<View>): Set<View> {
  return reachable(views, view => [view.subViews, view.containedViews])
}

/** The views with their contents, and the lines and all else that keeps to any of these. */
export function withAttached(diagram: Diagram, views: Iterable<View>): Set<View> {
  const all = withContents(views)
  addAttached(diagram, all)
  return all
}

/**
 * The views that don't follow others anyway, as lines follow their ends, parts their owner, and what lies in another one
 * of these views or sits on its border that one.
 */
export function leadersOf(views: View[]): View[] {
  const held = withContents(views.flatMap(view => view.containedViews.concat(view.subViews)))
  const isTied = ({ tail, head, hostEdge, hostNode }: any) => (tail && head) || hostEdge || hostNode
  return views.filter(view => !held.has(view) && !isTied(view) && outermost(view) === view)
}

/** The views with their contents, and all whose place follows from any of these. */
function withFollowers(views: Iterable<View>): Set<View> {
  return reachable(views, view => [view.subViews, view.containedViews, view.getFollowers()])
}

function reachable(views: Iterable<View>, next: (view: View) => Iterable<View>[]): Set<View> {
  const found = new Set(views)
  for (const view of found) for (const each of next(view)) for (const another of each) found.add(another)
  return found
}

/** A view takes its parts along. */
export function move(canvas: Canvas, moving: Set<View>, dx: number, dy: number): void {
  for (const view of moving) if (!moving.has(view._parent as View)) view.move(canvas, dx, dy)
}

/** As ports, pins and boundary events do, and parameters inside. Something larger may touch the border by chance. */
export function sitsOnBorder(view: NodeView): boolean {
  const isSmall = view.sizable === NodeView.SZ_NONE
  if (isSmall && !view.containerChangeable && stepInside(view)) return true
  if (!stepOutside(view)) return false
  const { x, y } = view.getCenter()
  const { x1, y1, x2, y2 } = view.containerView!.getBoundingBox()
  const isOnIt = [x - x1, x - x2, y - y1, y - y2].some(each => Math.abs(each) <= 1)
  return isSmall || isOnIt
}

/** Adds the edges that lead from one of the views to another; their bends then keep their place between them. */
export function addInnerEdges(
  diagram: Diagram | null,
  views: Set<View>,
  wanted = (_edge: EdgeView) => true,
): void {
  addAttached(diagram, views, view => views.has(view.head) && views.has(view.tail) && wanted(view))
}

/**
 * All that may find another place when these views change: what lies in them, for some views keep to the border, those
 * that they name as their followers, the containers around them, which may grow, and what ends at any of them or keeps
 * beside it. Views of a user's extension may place themselves by anything.
 */
export function affectedBy(diagram: Diagram | null, views: Iterable<View>): Set<View> {
  const affected = withFollowers([...views, ...(diagram?.getStrangeViews() ?? [])])
  for (const view of [...affected]) {
    for (let outer = view.containerView; outer; outer = outer.containerView) {
      if (affected.has(outer)) break
      outer.traverse(part => affected.add(part))
    }
  }
  addAttached(diagram, affected)
  return affected
}

/** Adds what ends at the views or keeps beside them, and what does so at any of these. */
function addAttached(diagram: Diagram | null, views: Set<View>, isWanted = (_view: any) => true): void {
  if (!diagram) return
  const attached = diagram.getAttached()
  for (const view of views) {
    for (const each of attached.get(view) ?? []) {
      if (!views.has(each) && isWanted(each)) each.traverse(part => views.add(part))
    }
  }
}
