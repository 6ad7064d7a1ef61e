import { NodeView } from '../core/views/node-view.js'
import type { DiagramManager } from './diagram-manager.js'

const arrows: Record<string, [x: number, y: number]> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
}

/** What the keys do on the canvas that no key map has bound. */
export function handleCanvasKey(diagrams: DiagramManager, event: KeyboardEvent): void {
  const { key } = event
  if (key === 'Backspace' || key === 'Delete') {
    app.commands.execute('edit:delete')
  } else if (key === 'Enter') {
    event.preventDefault() // a text field that opens now would get a line break
    openSelected(diagrams)
  } else if (key === 'Tab' && !event.shiftKey) {
    event.preventDefault() // Shift and Tab lead back to the panels
    selectNext(diagrams)
  } else if (key in arrows && (event.ctrlKey || event.metaKey)) {
    if (moveSelected(diagrams, arrows[key], event.altKey)) event.preventDefault()
  }
}

function openSelected(diagrams: DiagramManager): void {
  const view = diagrams.getCurrentDiagram()?.selectedViews[0]
  if (view instanceof NodeView) diagrams.emit('viewDoubleClicked', view, view.left, view.top)
  else if (view instanceof type.EdgeView) diagrams.emit('viewDoubleClicked', view)
}

function selectNext(diagrams: DiagramManager): void {
  const diagram = diagrams.getCurrentDiagram()
  const views = diagram?.ownedViews.filter(({ visible }) => visible)
  if (!diagram || !views?.length) return
  const next = views[views.indexOf(diagram.selectedViews[0]) + 1] ?? views[0]
  diagram.deselectAll()
  next.selected = true
  diagram.selectedViews = [next]
  diagrams.bringIntoSight(next.getBoundingBox(diagrams.getEditor().canvas))
  diagrams.emit('selectionChanged', [next])
  diagrams.repaintSelection()
}

/** By one cell of the grid, or finely by one unit; nothing leaves the diagram at its left or top. */
function moveSelected(diagrams: DiagramManager, [x, y]: [number, number], finely: boolean): boolean {
  const { canvas, diagram } = diagrams.getEditor()
  if (!diagram?.selectedViews.length) return false
  const { width, height } = canvas.gridFactor
  const { x1, y1 } = diagram.getSelectedBoundingBox(canvas)
  const dx = Math.max(x * (finely ? 1 : width), Math.min(-x1, 0))
  const dy = Math.max(y * (finely ? 1 : height), Math.min(-y1, 0))
  if (dx !== 0 || dy !== 0) diagrams.emit('viewMoved', diagram.selectedViews, dx, dy)
  return true
}
