import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import type { View } from '../core/views/view.js'
import { withContents } from './affected-views.js'

export function recordContainerChange(
  builder: OperationBuilder,
  diagram: Diagram,
  views: View[],
  containerView: View | null,
  containerModel: Element | null,
): void {
  for (const view of views) {
    // Notes and the like, which belong to nobody, only come along with those that a container takes in.
    if (containerView && !view.model && !containerView.canContainView(view)) continue
    if (view.containerView) builder.fieldRemove(view.containerView, 'containedViews', view)
    builder.fieldAssign(view, 'containerView', containerView)
    if (containerView) builder.fieldInsert(containerView, 'containedViews', view)
  }
  for (const view of inFront(diagram, views)) {
    builder.fieldReorder(diagram, 'ownedViews', view, diagram.ownedViews.length - 1)
  }
  const moved = new Set<Element | null>()
  for (const view of views as (View & { changeContainerViewOperation?: Function })[]) {
    if (view.changeContainerViewOperation) view.changeContainerViewOperation(view, containerView, builder)
    else moved.add(view.model)
  }
  for (const model of moved) {
    if (!isStillWithOwner(diagram, model, views)) recordRelocation(builder, model, containerModel)
  }
}

/** Whether another view of the element stays in a view of its owner. */
function isStillWithOwner(diagram: Diagram, model: Element | null, moved: View[]): boolean {
  const isWithOwner = (view: View) => !!view.containerView && view.containerView.model === model?._parent
  return diagram.ownedViews.some(each => each.model === model && isWithOwner(each) && !moved.includes(each))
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
