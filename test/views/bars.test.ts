/*
 * Drives one running program through its title, status bar, list of open diagrams and movable
 * areas, and compares what the page shows with the model and the preferences behind it. The tests
 * share the page and the file and run in order, so each finds the project, diagrams and zoom that
 * the ones before it left. Functions given to page.run work inside the page: outside values go in
 * as arguments, and plain data comes back.
 */
import assert from 'node:assert/strict'
import path from 'node:path'
import { test } from 'node:test'
import { temporaryFolder } from '../support/driver.js'
import { startWithNotation } from '../support/program.js'

const page = await startWithNotation()
const file = path.join(temporaryFolder(), 'shop.mdj')

/**
 * Runs of white space become one blank, so the layout of the markup doesn't count in comparisons.
 */
const texts = (selector: string) =>
  page.run(
    selector =>
      [...document.querySelectorAll(selector)].map(each => each.textContent!.replace(/\s+/g, ' ').trim()),
    selector,
  )

const box = (selector: string) =>
  page.run(selector => {
    // The values of a DOMRect are inherited accessors, so they are copied into a plain object that
    // can leave the page and be compared with deepEqual.
    const { left, top, right, bottom, width, height } = document
      .querySelector(selector)!
      .getBoundingClientRect()
    return { left, top, right, bottom, width, height }
  }, selector)

test('the title tells of unsaved changes, the file and the program', async () => {
  const title = () => page.run(() => document.title)
  const rename = () => page.run(() => app.engine.setProperty(app.project.getProject()!, 'name', 'Shop <b>'))
  assert.equal(await title(), 'Tessaly')
  await rename()
  // The project's own name plays no part in the title: with no file yet, the change adds just the
  // dot.
  assert.equal(await title(), '• Tessaly')
  await page.run(file => void app.project.save(file), file)
  assert.equal(await title(), 'shop.mdj — Tessaly')
  await page.run(() => app.engine.setProperty(app.project.getProject()!, 'name', 'Shop'))
  assert.equal(await title(), '• shop.mdj — Tessaly')
})

test('the status bar shows where the selected element stands, the zoom and whether the model is valid', async () => {
  const found = await page.run(() => {
    const model = app.project.getProject()!.ownedElements[0]
    const add = (name: string): any =>
      app.engine.addModel(model, 'ownedElements', Object.assign(new type.UMLClass(), { name }))
    const [first, second] = [add('<i>Customer</i>'), add('Order')]
    // Reads an entry as the last dash-separated part of its icon's class, followed by its text.
    // The project's entry has no text, so 'Project ' ends in the blank. That <i> turns up in the
    // text of the class shows that the name wasn't taken as markup.
    const path = () => {
      const entries = [...document.querySelectorAll('.path-entry')]
      return entries.map(
        each => `${each.querySelector('i')!.className.split('-').at(-1)} ${each.textContent}`,
      )
    }
    const shown: unknown[] = []
    app.selections.select([first], [])
    shown.push(path())
    app.selections.select([first, second], [])
    // Two selected elements have no common path to show, so the list is empty.
    shown.push(path())
    // 0.333 is rounded to 33%, and 0 is shown as 100%.
    for (const zoom of [1.5, 0.333, 0]) {
      app.statusbar.setZoomLevel(zoom)
      shown.push(document.querySelector('.zoom')!.textContent)
    }
    // Up to here the status bar was told directly; this change is made to the diagrams and has to
    // reach it from there.
    app.diagrams.setZoomLevel(0.5)
    shown.push(document.querySelector('.zoom')!.textContent)
    app.diagrams.setZoomLevel(1)
    return shown
  })
  assert.deepEqual(found, [
    ['Project ', 'UMLModel Model', 'UMLClass <i>Customer</i> [UMLClass]'],
    [],
    ...['150%', '33%', '100%', '50%'],
  ])
})

test('open diagrams are listed with their owners, put in order, and closed', async () => {
  await page.run(() => {
    const parent = app.project.getProject()
    for (const name of ['A', 'B', 'C'])
      app.factory.createDiagram({
        id: 'SketchDiagram',
        parent,
        diagramInitializer: (each: any) => (each.name = name),
      })
    // The list has to follow both renames: the owner of A, B and C becomes Store, and C, current
    // because it was made last, becomes D.
    app.engine.setProperty(parent!, 'name', 'Store')
    app.engine.setProperty(app.diagrams.getCurrentDiagram()!, 'name', 'D')
  })
  assert.deepEqual(await texts('.working-diagrams li'), [
    'Main — Model',
    'A — Store',
    'B — Store',
    'D — Store',
  ])
  assert.deepEqual(await texts('.working-diagrams li.selected'), ['D — Store'])
  await page.until(() => true) // the list is painted
  const last = await box('.working-diagrams li:last-child')
  const x = last.left + 50
  // Carries D from the last place to the top, past B, A and Main.
  await page.drag([
    { x, y: last.top + 12 },
    { x, y: last.top - 20 },
    { x, y: last.top - 70 },
  ])
  await page.run(file => void app.project.save(file), file)
  // Puts the name of the current diagram before those of the list in its order: D, then D, Main, A
  // and B, gives 'DDMainAB'. The preference is kept under the path of the file.
  const stored = await page.run(file => {
    const { current, workingSet } = app.preferences.get(`_workingDiagrams.${file}`)
    return [current, ...workingSet].map((id: string) => app.repository.get(id).name).join('')
  }, file)
  assert.equal(stored, 'DDMainAB')

  await page.until(() => true) // a click right at the end of a drag doesn't count
  // After the drag the third entry is A and the fourth is B.
  await page.click('.working-diagrams li:nth-child(3)')
  assert.equal(await page.run(() => app.diagrams.getCurrentDiagram()!.name), 'A')
  const other = await box('.working-diagrams li:nth-child(4)')
  await page.click({ x: other.left + 50, y: other.top + 5 }, { button: 'middle' }) // its cross comes up
  await page.click('.working-diagrams li:nth-child(4) .close')
  assert.deepEqual(await texts('.working-diagrams li'), ['D — Store', 'Main — Model', 'A — Store'])
  // Closing B, which wasn't current, leaves A current.
  assert.equal(await page.run(() => app.diagrams.getCurrentDiagram()!.name), 'A')

  await page.run(() => {
    const diagram = app.diagrams.getCurrentDiagram()!
    app.engine.setProperty(diagram, 'name', null) // as a file without a name has it
    app.selections.select([diagram], [])
  })
  // Without a name the list shows the type in parentheses, while the status bar has just the type
  // in brackets.
  assert.equal((await texts('.working-diagrams li')).at(-1), '(SketchDiagram) — Store')
  assert.equal((await texts('.path-entry')).at(-1), '[SketchDiagram]')
})

test('each area hides and shows again; the diagram takes the room, and the next start remembers', async () => {
  const areas: [string, string][] = [
    ['sidebar', 'Control+1'],
    ['navigator', 'Control+2'],
    ['toolbar', 'Control+3'],
    ['statusbar', 'Control+4'],
    ['toolbox', 'Control+5'],
  ]
  for (const [id, key] of areas) {
    // Pairs what can be seen with the state kept in the preferences; both have to change with each
    // press.
    const seen = async () => [
      await page.run(id => document.getElementById(id)!.checkVisibility(), id),
      await page.run(id => app.preferences.getViewState(id).visible, id),
    ]
    const before = await box('#diagram-canvas')
    await page.key(key)
    assert.deepEqual(await seen(), [false, false], id)
    const { width, height } = await box('#diagram-canvas')
    // The toolbox is the lower part of the sidebar's column, so the canvas isn't expected to grow
    // when it goes.
    if (id !== 'toolbox') assert.ok(width > before.width || height > before.height, id)
    await page.key(key)
    assert.deepEqual(await seen(), [true, true], id)
    assert.deepEqual(await box('#diagram-canvas'), before, id)
  }
})

test('forty pixels of the upper part of each column stay', async () => {
  for (const [column, upper, lower] of [
    ['#navigator', '#model-explorer', '#editors'],
    ['#sidebar', '#working-diagrams', '#toolbox'],
  ]) {
    const { top, left, height } = await box(lower)
    await page.until(() => true) // the areas are painted
    // Takes hold three pixels below the upper edge of the lower area and pulls almost to the top
    // of the window, far more than the upper area can give.
    await page.drag([
      { x: left + 50, y: top + 3 },
      { x: left + 50, y: top - 100 },
      { x: left + 50, y: 5 },
    ])
    assert.equal((await box(upper)).height, 40)
    // The drag changed the height of the lower area, so the one measured before it is put back.
    await page.run(
      (lower, height) => (document.querySelector<HTMLElement>(lower)!.style.height = `${height}px`),
      lower,
      height,
    )
    // Of a column of 300 pixels the upper part keeps 40, which leaves 260 to the lower one.
    await page.run(column => (document.querySelector<HTMLElement>(column)!.style.height = '300px'), column)
    assert.equal((await box(lower)).height, 260)
    // An empty value removes the inline height, so the style sheet decides again.
    await page.run(column => (document.querySelector<HTMLElement>(column)!.style.height = ''), column)
  }
})

test('the arrow keys move the edge of an area, close it and open it again', async () => {
  const { width } = await box('#sidebar')
  const press = async (key: string, times: number) => {
    for (let i = 0; i < times; i++) await page.key(key)
    return page.run(() => document.querySelector<HTMLElement>('#sidebar')!.offsetWidth)
  }
  // The arrow keys act on the separator only while it has the focus.
  await page.run(() => document.querySelector<HTMLElement>('#sidebar > [role=separator]')!.focus())
  assert.equal(await press('ArrowRight', 1), width + 16)
  // A press moves the edge by 16 pixels. After the step to the right, ceil(width / 16) + 1 presses
  // are enough to reach 0; one more shows that the width stops there, and that two presses back
  // give 32 and not less.
  assert.equal(await press('ArrowLeft', Math.ceil(width / 16) + 2), 0)
  assert.equal(await press('ArrowRight', 2), 32)
})
