/*
 * Commands for searching, for moving among open diagrams, and for the zoom, grid and name of the
 * current one. All zooming ends in zoomTo, which sets the level first and scrolls afterwards.
 */
import type { Point } from '../core/graphics/point.js'
import type { CommandTable } from '../notation/command-table.js'
import { currentDiagram, editor } from '../notation/picks.js'

export const toolCommands: CommandTable = {
  'tools:extension-manager': ['Extension Manager...', () => app.extensionManagerDialog.showDialog()],
}

/**
 * Zooming goes by a fixed step, not by a factor: 1 becomes 1.1, and 0.5 becomes 0.6.
 */
export const viewCommands: CommandTable = {
  'view:quick-find': () => app.quickFind.showModal(),
  'view:command-palette': () => app.commandPalette.showModal(),
  'view:close-diagram': ['View: Close Diagram', () => app.diagrams.closeDiagram(currentDiagram())],
  'view:close-other-diagrams': ['View: Close Other Diagrams', () => app.diagrams.closeOthers()],
  'view:close-all-diagrams': ['View: Close All Diagrams', () => app.diagrams.closeAll()],
  'view:next-diagram': ['View: Next Diagram', () => app.diagrams.nextDiagram()],
  'view:previous-diagram': ['View: Previous Diagram', () => app.diagrams.previousDiagram()],
  'view:zoom-in': ['View: Zoom In', () => zoomTo(app.diagrams.getZoomLevel() + 0.1)],
  'view:zoom-out': ['View: Zoom Out', () => zoomTo(app.diagrams.getZoomLevel() - 0.1)],
  'view:actual-size': ['View: Actual Size', () => zoomTo(1)],
  'view:fit-to-window': ['View: Fit to Window', fitToWindow],
  'view:show-grid': ['View: Show Grid', () => app.diagrams.toggleGrid()],
  'view:snap-to-grid': ['View: Snap to Grid', () => app.diagrams.toggleSnapToGrid()],
  'view:rename-diagram': ['View: Rename Diagram', renameDiagram],
}

/** By default, what is in the middle stays there. */
function zoomTo(level: number, center: Point = editor().getCenter()): void {
  // The default center has been read by now, on entry; read after this line, it could be another
  // point.
  app.diagrams.setZoomLevel(level)
  editor().scrollCenterTo(center.x, center.y)
}

function fitToWindow(): void {
  const diagram = currentDiagram()
  if (!diagram) return
  const room = app.diagrams.getViewportSize()
  // Without this the level could become 0.
  if (room.x * room.y === 0) return // the panels leave none
  const box = diagram.getBoundingBox(editor().canvas)
  // Shrinks but never enlarges: a box of 1600 by 900 in a room of 800 by 600 gives 0.5, one of 400
  // by 300 stays at 1. The 1 also limits the quotients for an empty diagram, whose box is all
  // zeros.
  zoomTo(Math.min(1, room.x / box.getWidth(), room.y / box.getHeight()), box.getCenter())
}

async function renameDiagram(): Promise<void> {
  const diagram = currentDiagram()
  if (!diagram) return
  // The diagram is held across the wait, so the name goes to the one that was asked about, even if
  // another has become current.
  const { buttonId, returnValue } = await app.dialogs.showInputDialog('Enter diagram name', diagram.name)
  if (buttonId === 'ok') app.engine.setProperty(diagram, 'name', returnValue)
}
