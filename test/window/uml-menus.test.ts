/*
 * Goes through menus of the program and checks what they bring about: windows from templates, a
 * profile, a new operation and a stereotype label. The tests share one window, and its shell knows
 * all windows that are open. Menu items are chosen as a user would, and results are then polled,
 * since they may come later than the click. The last test runs its command directly and measures
 * within one call.
 */
import assert from 'node:assert/strict'
import { afterEach, test } from 'node:test'
import { eventually, nextWindow, startProgram } from '../support/driver.js'

const main = await startProgram()
const { shell } = main.window

afterEach(() => assert.deepEqual(main.errors, []))

test('each template opens in a window of its own', async () => {
  const cases: [label: string, diagram: string, models: string[]][] = [
    ['UML Minimal', 'Main', ['Model', 'UMLStandardProfile']],
    ['UML Conventional', 'Use Cases', ['Use Case Model', 'UMLStandardProfile']],
    ['4+1 View Model', 'Logical View', ['Scenarios', 'Logical View']],
    ['Rational', 'Logical View', ['Use Case View', 'Logical View']],
  ]
  for (const [label, diagram, models] of cases) {
    await main.menu('File', 'New From Template', label)
    // The main window and the new one. Closing the new one at the end of each round is what makes
    // this count right for the next template.
    await eventually(() => assert.equal(shell.windows.size, 2))
    const window = await nextWindow()
    const found = await window.run(() => {
      const { name, ownedElements } = app.project.getProject()
      const names = ownedElements.slice(0, 2).map((each: any) => each.name)
      // A project from a template must have no file name yet and nothing to save.
      const isNew = !app.project.getFilename() && !app.repository.isModified()
      return [name, isNew, app.diagrams.getCurrentDiagram()?.name, names]
    })
    assert.deepEqual(found, ['Untitled', true, diagram, models])
    assert.deepEqual(window.errors, [])
    await window.close()
  }
})

test('the standard profile joins the project once', async () => {
  const notice = () => main.run(() => document.querySelector('#toast-holder > *')?.textContent)
  for (const expected of [
    'UMLStandardProfile is successfully applied. Look at under Project.',
    'UMLStandardProfile already exists',
  ]) {
    await main.menu('Model', 'Apply Profile', 'UML Standard Profile (v2)')
    await eventually(async () => assert.equal(await notice(), expected))
  }
  // The second attempt is refused with a notice, so the project has one profile even though the
  // item was chosen twice.
  assert.equal(await main.run(() => app.repository.getInstancesOf('UMLProfile').length), 1)
})

test('the context menu of an element adds to it', async () => {
  await main.run(() => {
    const parent = app.project.getProject()
    // The context menu is about the selected element, so the new class is selected first and its
    // row in the explorer is clicked.
    app.modelExplorer.select(app.factory.createModel({ id: 'UMLClass', parent }), true)
  })
  await main.click('#model-explorer [aria-selected="true"]', { button: 'right' })
  await main.choose('Add', 'Operation')
  const added = () => main.run(() => app.repository.getInstancesOf('UMLOperation').map(each => each.name))
  await eventually(async () => assert.deepEqual(await added(), ['Operation1']))
})

test('a class has room for what it shows as soon as that has changed', async () => {
  const sizes = await main.run(() => {
    const diagram = app.diagrams.getCurrentDiagram()!
    const view = app.factory.createModelAndView({ id: 'UMLClass', diagram, parent: diagram._parent })
    const boundary = app.repository.getInstancesOf('UMLStereotype').find(({ name }) => name === 'boundary')
    const fits = () => {
      // The view is fetched by its id each time, so the sizes are the present ones. A class fits
      // if it is exactly as large as its minimum and its name compartment isn't wider.
      const { width, height, minWidth, minHeight, nameCompartment } = app.repository.get(view._id) as any
      return width === minWidth && height === minHeight && width >= nameCompartment.minWidth
    }
    app.engine.setProperties(view.model, { name: 'A name that needs more room', stereotype: boundary })
    // Asked in the same call as the change, so the size has to be right without waiting for the
    // window to paint.
    const renamed = fits()
    // The command for the label works on the selected views.
    app.selections.selectViews([app.repository.get(view._id)])
    app.commands.execute('format:stereotype-decoration-label')
    return [renamed, fits()]
  })
  assert.deepEqual(sizes, [true, true])
})
