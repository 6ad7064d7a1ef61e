import type { Diagram } from '../core/diagram.js'
import type { EdgeView } from '../core/views/edge-view.js'
import { edgesBeside } from '../core/views/free-labels.js'
import type { View } from '../core/views/view.js'

/** The views with all that they consist of and all that lies in them. */
export function withContents(views: Iterable<View>): Set<View> {
  const found = new Set(views)
  for (const view of found) {
    for (const part of view.subViews) found.add(part)
    for (const content of view.containedViews) found.add(content)
  }
  return found
}

/** The views with their contents, and all whose place follows from any of these. */
function withFollowers(views: Iterable<View>): Set<View> {
  const found = new Set(views)
  for (const view of found) {
    for (const each of withContents([view])) found.add(each)
    for (const follower of view.getFollowers()) found.add(follower)
  }
  return found
}

/** Adds the edges that lead from one of the views to another; their bends then keep their place between them. */
export function addInnerEdges(
  diagram: Diagram | null,
  views: Set<View>,
  wanted = (_edge: EdgeView) => true,
): void {
  addEdges(diagram, views, edge => views.has(edge.head!) && views.has(edge.tail!) && wanted(edge))
}

/**
 * All that may find another place when these views change: what lies in them, for some views keep to the border, those
 * that they name as their followers, the containers around them, which may grow, and the edges at any of them.
 */
export function affectedBy(diagram: Diagram | null, views: Iterable<View>): Set<View> {
  const affected = withFollowers(views)
  for (const view of [...affected]) {
    for (let outer = view.containerView; outer; outer = outer.containerView) {
      if (affected.has(outer)) break
      outer.traverse(part => affected.add(part))
    }
  }
  addEdges(diagram, affected, edge => affected.has(edge.head!) || affected.has(edge.tail!))
  return affected
}

/** The edges beside those among the views, with their parts: texts give way to what is new or has moved there. */
export function textsBeside(
  diagram: Diagram | null,
  views: Iterable<View>,
  removed?: Set<string>,
): Set<View> {
  const beside = new Set<View>()
  for (const edge of views) {
    if (!diagram || !(edge instanceof type.EdgeView)) continue
    for (const other of edgesBeside(edge as EdgeView, view => diagram.edgesAt(view))) {
      if (!beside.has(other) && !removed?.has(other._id)) other.traverse(part => beside.add(part))
    }
  }
  return beside
}

/** An edge may end at another edge: one that is found can make others match. */
function addEdges(diagram: Diagram | null, views: Set<View>, matches: (edge: EdgeView) => boolean): void {
  let left: EdgeView[] = []
  diagram?.traverse(each => each instanceof type.EdgeView && !views.has(each as EdgeView) && left.push(each))
  for (let found = true; found; ) {
    const before = left.length
    left = left.filter(edge => {
      if (!matches(edge)) return true
      edge.traverse(part => views.add(part))
      return false
    })
    found = left.length < before
  }
}
