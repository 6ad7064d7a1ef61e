import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import { outermost, type View } from '../core/views/view.js'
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
  if (containerView) bringInFront(containerView, views, diagram, builder)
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
 * Lest their new container hides them, views with their contents come directly in front of it, and their lines in front
 * of everything. What isn't behind it keeps its place, and covers nothing new.
 */
function bringInFront(container: View, views: View[], diagram: Diagram, builder: OperationBuilder): void {
  const place = diagram.ownedViews.indexOf(outermost(container))
  const behind = diagram.ownedViews.slice(0, Math.max(place, 0))
  const moved = withContents(views)
  const isLine = ({ tail, head }: any) => moved.has(tail) || moved.has(head)
  for (const view of behind) {
    if (moved.has(view) && !isLine(view)) builder.fieldReorder(diagram, 'ownedViews', view, place)
  }
  for (const line of behind.filter(isLine)) {
    builder.fieldReorder(diagram, 'ownedViews', line, diagram.ownedViews.length - 1)
  }
}

/** The new owner needs the same list. */
function recordRelocation(builder: OperationBuilder, model: Element | null, newOwner: any): void {
  const field = model?.getParentField()
  if (field && newOwner && Array.isArray(newOwner[field])) {
    builder.fieldRelocate(model!, field, model!._parent!, newOwner)
  }
}
