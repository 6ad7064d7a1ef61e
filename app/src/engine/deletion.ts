import type { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/project/operation-builder.js'
import { type Queries, relationshipBetween } from '../core/project/queries.js'
import { elementFieldsOf } from '../core/project/reference-index.js'

/**
 * What goes when some models and views are deleted: everything they own, the relationships and views of those models,
 * and what hangs on those views. A view alone never takes its model along.
 */
export class Deletion {
  /** Everything that goes. It is walked while it grows. */
  readonly all = new Set<any>()
  /** Owners and others that refer to something in it, and may belong to it themselves. */
  readonly #tied = new Set<Element | null>()

  constructor(project: Queries, models: Element[], views: Element[]) {
    for (const { _id } of [...models, ...views]) {
      const element = project.get(_id)
      // What the open project begins with has no owner, and stays.
      if (element?._parent || element instanceof type.View) this.all.add(element)
    }
    for (const element of this.all) {
      const referrers = project.getReferrers(element)
      this.#tied.add(element._parent)
      for (const each of referrers) this.#tied.add(each)
      const related = element instanceof type.View ? relatedToView : relatedToModel
      for (const each of related(element, referrers)) this.all.add(each)
    }
  }

  /** Cuts the references from outside, so that undo restores them, and then removes the roots of what goes. */
  record(builder: OperationBuilder): void {
    for (const element of this.#tied) {
      if (element && !this.all.has(element)) this.#cutReferences(builder, element)
    }
    const roots = [...this.all].filter(({ _parent }) => !this.all.has(_parent))
    const [views, models] = [true, false].map(are => roots.filter(each => each instanceof type.View === are))
    for (const root of [...views, ...models]) builder.remove(root)
  }

  #cutReferences(builder: OperationBuilder, element: any): void {
    const { single, lists } = elementFieldsOf(element)
    for (const field of single) {
      if (this.all.has(element[field])) builder.fieldAssign(element, field, null)
    }
    for (const field of lists) {
      for (const item of element[field] ?? []) {
        if (this.all.has(item)) builder.fieldRemove(element, field, item)
      }
    }
  }
}

/**
 * What it owns, its relationships and its views. A label without which a line can't be drawn stays: it may show an
 * attribute, and shows the end of the line again.
 */
const relatedToModel = (model: any, referrers: any[]): Element[] => [
  ...model.getChildren(),
  ...referrers.flatMap(each => {
    if (!(each instanceof type.View)) return relationshipBetween(each, model) ?? []
    return each.model === model && !each.isNeeded() ? each : []
  }),
]

/** What lies in it, its parts, its edges, and the labels and nodes that keep beside it. */
const relatedToView = (view: any, referrers: any[]): Element[] => [
  ...view.containedViews,
  ...view.subViews,
  ...referrers.filter(each => [each.head, each.tail, each.hostNode, each.hostEdge].includes(view)),
]
