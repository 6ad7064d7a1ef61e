/** Loads the small notation in a page, once the application object has its metamodels and preferences. */
export async function loadSketches(): Promise<void> {
  for (const file of ['/resources/default/metamodel.json', '/test/support/notation/metamodel.json']) {
    app.metamodels.register(await (await fetch(file)).json())
  }
  await import('./elements.js')
}
