/** The menu items that show a preference by their mark. */
const markedItems: Record<string, string> = {
  'diagramEditor.showGrid': 'view.show-grid',
  'diagramEditor.snapToGrid': 'view.snap-to-grid',
}

export function setupPreferenceManager(): void {
  app.preferences.on('change', (key: string, value: any) => {
    if (key === 'theme.default') app.stylesheets.setThemeCSS(value)
    if (markedItems[key]) app.menu.updateStates(null, null, { [markedItems[key]]: value })
    app.diagrams.repaint()
  })
}
