/*
 * Keeps explorer, diagram and panels in step with the selection. One handler receives the selected
 * models and views, clears the side that has no part in them, then refreshes the panels and the
 * touch bar.
 */
import { Element } from '../core/element.js'
import type { View } from '../core/views/view.js'
import { host } from '../platform/host.js'
import { guarded } from '../utils/guarded.js'

/** The panels show what is selected; a selection in the explorer and one on the diagram exclude each other. */
export function setupSelectionManager(): void {
  const { selections, diagrams, modelExplorer, documentationEditor, statusbar, styleEditor, propertyEditor } =
    app
  const show = (models: Element[], views: View[]) => {
    // With neither models nor views, this condition and the next both hold, so both sides are
    // cleared.
    if (views.length > 0 || models.length === 0) modelExplorer.deselect()
    if (views.length === 0) diagrams.deselectAll()
    // Several models give null here, just as none do; only the property editor gets the whole
    // list.
    const single = models.length === 1 ? models[0] : null
    documentationEditor.show(single)
    statusbar.setElement(single)
    styleEditor.show(views)
    propertyEditor.show(models)
    if (diagrams.needRepaint([...new Set([...models, ...views])])) diagrams.repaintSelection()
    host.send('update-touchbar', { lineStyle: Element.mergeProps(views, 'lineStyle') ?? null })
  }
  selections.on('selectionChanged', guarded(show))
}
