import { Diagram } from '../core/diagram.js'
import type { View } from '../core/views/view.js'
import { changeContainer, reconnect } from '../notation/gestures.js'
import { guarded } from '../utils/guarded.js'
import { openView } from './double-click.js'
import { dropPicture } from './pictures.js'

/** What the user does on the canvas becomes undoable edits, selections and quick edits. */
export function setupDiagramManager(): void {
  const { diagrams, engine, quickedits, selections, modelExplorer, toolbox, statusbar } = app
  const on: typeof diagrams.on = (event, listener) => diagrams.on(event, guarded(listener))
  const editor = diagrams.getEditor()

  on('beforeDiagramChange', () => quickedits.leave())
  on('currentDiagramChanged', diagram => {
    toolbox.setDiagram(diagram)
    selectOn(diagram)
  })
  on('workingDiagramRemove', () => {
    quickedits.leave()
    selections.selectViews([])
  })
  on('mouseDown', () => quickedits.close(true))
  on('selectionChanged', (views: View[]) => {
    selections.selectViews(views)
    modelExplorer.select(null)
  })
  on('viewDoubleClicked', openView)
  diagrams.on('fileDrop', dropPicture)

  on('viewMoved', (views, dx, dy) => engine.moveViews(editor, views, dx, dy))
  on('parasiticViewMoved', (view, angle, distance) => engine.moveParasiticView(editor, view, angle, distance))
  on('containerViewChanged', changeContainer)
  on('edgeReconnected', reconnect)
  on('nodeResized', (node, left, top, right, bottom) =>
    engine.resizeNode(editor, node, left, top, right, bottom),
  )
  on('edgeModified', (edge, points) => engine.modifyEdge(editor, edge, points))
  on('zoom', () => statusbar.setZoomLevel(diagrams.getZoomLevel()))

  /**
   * Commands are about the views of the diagram that is shown. An element chosen in the explorer stays chosen, but for
   * another diagram: nobody looks at that any more.
   */
  function selectOn(diagram: Diagram | null): void {
    const chosen = selections.getSelectedViews().length === 0 ? selections.getSelected() : null
    if (!chosen) selections.selectViews(diagram?.selectedViews)
    else if (diagram && chosen instanceof Diagram) modelExplorer.select(diagram)
    else diagrams.deselectAll()
  }
}
