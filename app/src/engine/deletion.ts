import type { Element } from '../core/element.js'
import type { OperationBuilder } from '../core/operation-builder.js'
import type { Queries } from '../core/queries.js'
import { elementFieldsOf } from '../core/reference-index.js'

/** A list without repetition that is walked while it grows. */
class Gathering {
  readonly items: any[] = []
  readonly #known = new Set<Element>()

  add(item: Element): void {
    if (this.#known.has(item)) return
    this.#known.add(item)
    this.items.push(item)
  }
}

/**
 * What goes when some models and views are deleted: everything they own, the relationships and views of those models,
 * and what hangs on those views. A view alone never takes its model along.
 */
export class Deletion {
  readonly #project: Queries
  readonly #models = new Gathering()
  readonly #views = new Gathering()
  readonly #all = new Set<Element>()

  constructor(project: Queries, models: Element[], views: Element[]) {
    this.#project = project
    const live = (elements: Element[]) => elements.flatMap(each => project.get(each._id) ?? [])
    for (const model of live(models)) if (!(model instanceof type.Project)) this.#models.add(model)
    for (const view of live(views)) this.#views.add(view)
    this.#gather()
    for (const element of [...this.#models.items, ...this.#views.items]) this.#all.add(element)
  }

  #gather(): void {
    const models = this.#models
    const views = this.#views
    const project = this.#project
    const rules: { from: Gathering; to: Gathering; related: (element: any) => Element[]; done: number }[] = [
      { from: models, to: models, related: model => model.getChildren(), done: 0 },
      { from: models, to: models, related: model => project.getRelationshipsOf(model), done: 0 },
      { from: models, to: views, related: model => project.getViewsOf(model), done: 0 },
      { from: views, to: views, related: view => view.containedViews, done: 0 },
      { from: views, to: views, related: view => view.subViews, done: 0 },
      { from: views, to: views, related: view => project.getEdgeViewsOf(view), done: 0 },
      { from: views, to: views, related: view => parasiticViewsOf(project, view), done: 0 },
    ]
    while (rules.some(rule => rule.done < rule.from.items.length)) {
      for (const rule of rules) {
        const present = rule.from.items.length
        for (; rule.done < present; rule.done++) {
          for (const found of rule.related(rule.from.items[rule.done])) rule.to.add(found)
        }
      }
    }
  }

  /** Cuts the references from outside, so that undo restores them, and then removes the roots of what goes. */
  record(builder: OperationBuilder): void {
    for (const element of this.#outsideElements()) this.#cutReferences(builder, element)
    const owned = new Set<Element>()
    for (const element of this.#all) for (const child of element.getChildren()) owned.add(child)
    for (const element of [...this.#views.items, ...this.#models.items]) {
      if (!owned.has(element)) builder.remove(element)
    }
  }

  #outsideElements(): Set<Element> {
    const outside = new Set<Element>()
    const note = (element: Element | null) => element && !this.#all.has(element) && outside.add(element)
    for (const element of this.#all) {
      note(element._parent)
      for (const referrer of this.#project.getReferrers(element)) note(referrer)
    }
    return outside
  }

  #cutReferences(builder: OperationBuilder, element: any): void {
    const { single, lists } = elementFieldsOf(element)
    for (const field of single) {
      if (this.#all.has(element[field])) builder.fieldAssign(element, field, null)
    }
    for (const field of lists) {
      for (const item of element[field] ?? []) {
        if (this.#all.has(item)) builder.fieldRemove(element, field, item)
      }
    }
  }
}

/** The labels and nodes that are placed on a view. */
function parasiticViewsOf(project: Queries, view: Element): Element[] {
  return project
    .getReferrers(view)
    .filter(
      each =>
        (each instanceof type.NodeParasiticView && each.hostNode === view) ||
        (each instanceof type.EdgeParasiticView && each.hostEdge === view),
    )
}
