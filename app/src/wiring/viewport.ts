/** The diagram editor fills what the areas around it leave. */
export function setupViewport(): void {
  const fit = () => app.diagrams.getEditor().fitSize()
  for (const each of [app.navigator, app.sidebar, app.toolbar, app.statusbar]) each.on('resize', fit)
  document.getElementById('diagram-area-wrapper')!.addEventListener('resize', fit)
}
