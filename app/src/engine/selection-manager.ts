import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import type { View } from '../core/views/view.js'

type Elements<T> = readonly T[] | null | undefined

/** What is selected in a window. */
export class SelectionManager extends EventEmitter<{
  /** It is another set than before. */
  selectionChanged: [models: Element[], views: View[]]
}> {
  selectedModels: Element[] = []
  selectedViews: View[] = []

  getSelected(): Element | null {
    return this.selectedModels[0] ?? null
  }

  getSelectedModels(): Element[] {
    return this.selectedModels
  }

  getSelectedViews(): View[] {
    return this.selectedViews
  }

  select(models?: Elements<Element>, views?: Elements<View>): void {
    if (!this.isChanged(models, views)) return
    this.selectedModels = listOf(models)
    this.selectedViews = listOf(views)
    this.emit('selectionChanged', this.selectedModels, this.selectedViews)
  }

  selectModel(model: Element): void {
    this.select([model], [])
  }

  /** Selects the models that the views show, too. */
  selectViews(views?: Elements<View>): void {
    this.select(
      listOf(views).flatMap(view => view.model ?? []),
      views,
    )
  }

  deselectAll(): void {
    this.select([], [])
  }

  /** Order and repetition don't count. */
  isChanged(models?: Elements<Element>, views?: Elements<View>): boolean {
    return !sameSet(listOf(models), this.selectedModels) || !sameSet(listOf(views), this.selectedViews)
  }
}

/** A copy: a diagram empties its own list of selected views and fills it again. */
const listOf = <T>(elements: Elements<T>): T[] => (Array.isArray(elements) ? [...elements] : [])

function sameSet(some: unknown[], others: unknown[]): boolean {
  const first = new Set(some)
  const second = new Set(others)
  return first.size === second.size && some.every(each => second.has(each))
}
