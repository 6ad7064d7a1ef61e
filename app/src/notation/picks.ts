// What commands are about: the selection, and the diagram that is shown. Undo and redo put new objects in the place of
// selected ones, so each is looked up anew.
import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import type { View } from '../core/views/view.js'

const live = <Kept extends Element>(elements: Kept[]): Kept[] =>
  elements.flatMap(each => app.repository.get(each._id) ?? [])

export const selectedModels = (): Element[] => live(app.selections.getSelectedModels())
export const selectedViews = (): View[] => live(app.selections.getSelectedViews())
export const selectedModel = (): Element | null => selectedModels()[0] ?? null

export const currentDiagram = (): Diagram | null => app.diagrams.getCurrentDiagram()
export const editor = () => app.diagrams.getEditor()

/** Selects nothing but some views of the shown diagram. The keys stay with whoever has them, such as a quick edit. */
export function selectOnDiagram(views: View[]): void {
  app.diagrams.deselectAll()
  for (const view of views) currentDiagram()!.selectView(view)
  app.selections.selectViews(views)
}
