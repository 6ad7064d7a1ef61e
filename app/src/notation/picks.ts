// What commands are about: the selection, and the diagram that is shown. Undo and redo put new objects in the place of
// selected ones, so each is looked up anew.
import type { Diagram } from '../core/diagram.js'
import type { View } from '../core/views/view.js'

const live = (elements: { _id: string }[]): any[] =>
  elements.flatMap(each => app.repository.get(each._id) ?? [])

export const selectedModels = (): any[] => live(app.selections.getSelectedModels())
export const selectedViews = (): any[] => live(app.selections.getSelectedViews())
export const selectedModel = (): any => selectedModels()[0] ?? null

export const currentDiagram = (): Diagram | null => app.diagrams.getCurrentDiagram()
export const editor = (): any => app.diagrams.getEditor()

/** Selects nothing but some views of the shown diagram. The keys stay with whoever has them, such as a quick edit. */
export function selectOnDiagram(...views: View[]): void {
  app.diagrams.deselectAll()
  for (const view of views) currentDiagram()!.selectView(view)
  app.selections.selectViews(views)
}
