import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/operation-builder.js'
import type { View } from '../core/views/view.js'
import { withContents } from './affected-views.js'

/** Lets the views lie in another container for the moment; answers the way back. */
export function placeInContainer(views: View[], containerView: View | null): () => void {
  const containers = new Set([containerView, ...views.map(view => view.containerView)])
  containers.delete(null)
  const before = [
    ...[...(containers as Set<View>)].map(each => ({ each, containedViews: each.containedViews })),
    ...views.map(each => ({ each, containerView: each.containerView })),
  ]
  for (const container of containers as Set<View>) {
    container.containedViews = container.containedViews.filter(each => !views.includes(each))
  }
  containerView?.containedViews.push(...views)
  for (const view of views) view.containerView = containerView
  return () => {
    for (const { each, ...fields } of before) Object.assign(each, fields)
  }
}

export function recordContainerChange(
  builder: OperationBuilder,
  diagram: Diagram,
  views: View[],
  containerView: View | null,
  containerModel: Element | null,
): void {
  for (const view of views) {
    if (view.containerView) builder.fieldRemove(view.containerView, 'containedViews', view)
    builder.fieldAssign(view, 'containerView', containerView)
    if (containerView) builder.fieldInsert(containerView, 'containedViews', view)
  }
  for (const view of inFront(diagram, views)) {
    builder.fieldReorder(diagram, 'ownedViews', view, diagram.ownedViews.length - 1)
  }
  for (const view of views as (View & { changeContainerViewOperation?: Function })[]) {
    if (view.changeContainerViewOperation) {
      view.changeContainerViewOperation(view, containerView, builder)
    } else {
      recordRelocation(builder, view.model, containerModel)
    }
  }
}

/**
 * What has to be drawn after the new container, lest that hides it, from the back to the front: each view with its
 * contents, and then the edges at any of them.
 */
function inFront(diagram: Diagram, views: View[]): Set<View> {
  const raised = new Set<View>()
  for (const view of views) {
    raised.add(view)
    const contents = withContents([view])
    for (const each of diagram.ownedViews) if (contents.has(each)) raised.add(each)
  }
  const ends = withContents(views)
  for (const each of diagram.ownedViews) {
    if (each instanceof type.EdgeView && (ends.has(each.head!) || ends.has(each.tail!))) raised.add(each)
  }
  return raised
}

/** The new owner needs the same list. */
function recordRelocation(builder: OperationBuilder, model: Element | null, newOwner: any): void {
  const field = model?.getParentField()
  if (field && newOwner && Array.isArray(newOwner[field])) {
    builder.fieldRelocate(model!, field, model!._parent!, newOwner)
  }
}
