/*
 * Tells the menu how its items stand. The format items are declared in a table of fields and
 * values, while the rest are worked out by a function that is handed to followSelection.
 */
import { EdgeView } from '../core/views/edge-view.js'
import { followSelection, registerMenuStates } from '../notation/menu-states.js'
import { selectedModel } from '../notation/picks.js'

/** Keeps the program's own menu items in step with the selection. */
export function keepMenuStates(): void {
  // These are ids of menu items, spelled with dots, unlike those of the commands.
  registerMenuStates({
    aboutViews: ['format.font', 'format.fill-color', 'format.line-color'],
    checked: {
      'format.linestyle.rectilinear': { lineStyle: EdgeView.LS_RECTILINEAR },
      'format.linestyle.oblique': { lineStyle: EdgeView.LS_OBLIQUE },
      'format.linestyle.roundrect': { lineStyle: EdgeView.LS_ROUNDRECT },
      'format.linestyle.curve': { lineStyle: EdgeView.LS_CURVE },
      'format.auto-resize': { autoResize: true },
      'format.show-shadow': { showShadow: true },
    },
  })
  followSelection(updateOthers)
}

function updateOthers(): void {
  // A preference that was never set counts as off.
  const isChosen = (preference: string) => app.preferences.get(preference) === true
  // Without a selected model the optional call gives undefined, which the comparison turns into a
  // plain false.
  app.menu.updateStates(
    null,
    { 'edit.delete-from-model': selectedModel()?.canDelete() === true },
    {
      'view.show-grid': isChosen('diagramEditor.showGrid'),
      'view.snap-to-grid': isChosen('diagramEditor.snapToGrid'),
    },
  )
}
