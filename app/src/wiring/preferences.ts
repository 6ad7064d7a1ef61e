import { host } from '../platform/host.js'

/** The menu items that show a preference by their mark. */
const markedItems: Record<string, string> = {
  'diagramEditor.showGrid': 'view.show-grid',
  'diagramEditor.snapToGrid': 'view.snap-to-grid',
}

/** Settings hold in all windows at once. */
export function setupPreferenceManager(): void {
  const { preferences } = app
  host.store.follow(key => preferences.getItem(key) && preferences.emit('change', key, preferences.get(key)))
  preferences.on('change', (key: string, value: any) => {
    if (key === 'theme.default') app.stylesheets.setThemeCSS(value)
    if (markedItems[key]) app.menu.updateStates(null, null, { [markedItems[key]]: value })
    app.diagrams.repaint()
  })
}
