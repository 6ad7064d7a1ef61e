export function setupPreferenceManager(): void {
  app.preferences.on('change', (key: string, value: any) => {
    if (key === 'theme.default') app.stylesheets.setThemeCSS(value)
    if (key === 'diagramEditor.showGrid') app.menu.updateStates(null, null, { 'view.show-grid': value })
    app.diagrams.repaint()
  })
}
