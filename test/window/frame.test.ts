/*
 * Opens a page with nothing but the window's areas, works it with pointer and keys, and checks
 * where the areas lie and what the managers reported. Each test begins with `open`, which imports
 * the stage into a new page and throws away what was told during its start. Later calls import the
 * stage by the same path and so reach the same module with its one list of events. Reading that
 * list empties it, so each check sees only what came after the one before.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { type Driver, eventually, openPage } from '../support/driver.js'

const stage = '/test/window/frame-stage.js'

/**
 * The import ends only when the stage's own awaits are done, so the page is ready when this
 * returns. `void` keeps the module itself from being handed back as the result.
 */
async function open(): Promise<Driver> {
  const page = await openPage()
  await page.run(async stage => void (await import(stage)), stage)
  await storyOf(page) // areas that were closed in an earlier page tell it
  return page
}
const boxOf = (page: Driver, id: string) =>
  page.run(async (stage, id) => (await import(stage)).boxOf(id) as number[], stage, id)
const storyOf = (page: Driver) => page.run(async stage => (await import(stage)).story() as string[], stage)

/** Drags an edge of the side bar from one place to another, in two steps. */
const dragEdge = (page: Driver, from: number, to: number) =>
  page.drag([
    { x: from + 3, y: 200 },
    { x: (from + to) / 2 + 3, y: 200 },
    { x: to + 3, y: 200 },
  ])

test('the side bar collapses below 10 pixels, opens again, and keeps its size', async () => {
  const page = await open()
  const content = () => boxOf(page, 'diagram-area-wrapper').then(([left]) => left)

  // The pointer goes 203, 253, 303. It holds the edge 3 pixels in, so the widths are 250 at the
  // first move and 300 at the end.
  await dragEdge(page, 200, 300)
  assert.deepEqual(await storyOf(page), ['sidebar panelResizeStart 250', 'sidebar panelResizeEnd 300'])
  assert.equal(await content(), 300)

  // 10 is the smallest width that stays open. One pixel less, in the drag to 9 below, closes the
  // bar.
  await dragEdge(page, 300, 10)
  assert.deepEqual(await boxOf(page, 'sidebar'), [0, 0, 10, 600])
  await dragEdge(page, 10, 300)
  // The middle step is at (300 + 9) / 2 = 154.5, the last width the bar has before it closes.
  await dragEdge(page, 300, 9)
  // A busy page may see only the last place of the pointer, and so closes the bar at its full size.
  assert.match((await storyOf(page)).join(), /sidebar panelCollapsed (154.5|300)/)
  assert.deepEqual(await boxOf(page, 'sidebar'), [])
  assert.equal(await content(), 0)

  // A closed bar still has its edge at the left of the window, and can be pulled open there.
  await dragEdge(page, 0, 120)
  assert.deepEqual(await boxOf(page, 'sidebar'), [0, 0, 120, 600])
  await page.close()

  // The width of 120 outlives the page: a new one starts with it and not with the 200 of the
  // stage's styles.
  const next = await open()
  assert.deepEqual(await boxOf(next, 'sidebar'), [0, 0, 120, 600])
  assert.deepEqual([...page.errors, ...next.errors], [])
})

test('rule failures are listed as text; picking one selects its element', async () => {
  const page = await open()
  await page.run(() => {
    app.repository.readObject({ _type: 'Project', _id: 'p', name: 'Shop' })
    app.project.emit('projectLoaded', null, null)
    app.project.emit('projectSaved', '/a/shop.mdj', null)
    // The first failure names an element that isn't in the repository, so its row ends after the
    // rule. The second one finds the project, and its row goes on with that name and type.
    const failures = [
      { id: 'gone', ruleId: 'R1', message: '<b>Missing</b>' },
      { id: 'p', ruleId: 'R2', message: 'No author' },
    ]
    ;(globalThis as any).host.receive('validation-result', failures)
  })
  assert.deepEqual(await storyOf(page), ['validate /a/shop.mdj', 'valid: false'])

  await page.click('.validation')
  // The list takes 200 of the 600 pixels.
  assert.deepEqual((await boxOf(page, 'diagram-area-wrapper'))[3], 400)
  // `textContent` shows the tags only if the message was put in as text. Read as markup, it would
  // give just "Missing".
  const rows = () => page.run(() => [...document.querySelectorAll('.list-row')].map(row => row.textContent))
  await eventually(async () =>
    assert.deepEqual(await rows(), ['<b>Missing</b> (R1)', 'No author (R2)—Shop[Project]']),
  )
  await page.click('.list-row:nth-child(2)')
  // Pulls the upper edge of the list, at 400, to the top, until nothing is left of the diagram
  // area. Closing the list must then give back all 600.
  await page.drag([
    { x: 600, y: 402 },
    { x: 600, y: 100 },
    { x: 600, y: 1 },
  ])
  assert.equal((await boxOf(page, 'diagram-area-wrapper'))[3], 0)
  await page.click('#validation-results .close')
  assert.equal((await boxOf(page, 'diagram-area-wrapper'))[3], 600)
  // Resizing and closing the list leave entries of their own, which begin with its id. Without
  // them, only the selection is left.
  assert.deepEqual(
    (await storyOf(page)).filter(each => !each.startsWith('validation')),
    ['selected Shop'],
  )
  await page.run(() => void app.project.emit('projectClosed'))
  assert.deepEqual(await storyOf(page), ['valid: true'])
  assert.deepEqual(page.errors, [])
})

test('the palette runs a command after it has closed; quick find shows an element', async () => {
  const page = await open()
  await page.run(() => {
    // The list hangs on `globalThis` so that later calls into the page can find it. Each command
    // also notes where the focus was when it ran.
    const ran: string[] = ((globalThis as any).ran = [])
    const where = () => document.activeElement!.id
    app.repository.readObject({
      _type: 'Project',
      _id: 'p',
      ownedElements: [{ _type: 'Diagram', _id: 'd', name: '<i>Main</i>', _parent: { $ref: 'p' } }],
    })
    app.commands.register('a:save', () => ran.push(`save in ${where()}`), 'Save')
    app.commands.register('a:save-as', () => ran.push(`save as in ${where()}`), 'Save As')
    app.commands.register('view:command-palette', () => app.commandPalette.showModal())
    app.commands.register('view:quick-find', () => app.quickFind.showModal())
    app.keymaps.add({ 'ctrl-shift-p': 'view:command-palette', 'ctrl-p': 'view:quick-find' })
    document.getElementById('diagram-area-wrapper')!.focus()
  })
  const ran = () => page.run(() => (globalThis as any).ran.splice(0))
  const openBoxes = () => page.run(() => document.querySelectorAll('.search-band:not([hidden])').length)

  await page.key('Control+Shift+P')
  await page.type('save')
  // Both commands match "save"; the arrow goes on from "Save" to "Save As".
  await page.key('ArrowDown')
  await page.key('Enter')
  assert.equal(await openBoxes(), 0)
  // The focus is back in the diagram area by the time the command runs, so the palette has closed
  // before it.
  await eventually(async () => assert.deepEqual(await ran(), ['save as in diagram-area-wrapper']))

  // Escape must close the palette without running anything, which the empty list at the end of the
  // test confirms.
  await page.key('Control+Shift+P')
  await page.type('save')
  await page.key('Escape')
  assert.equal(await openBoxes(), 0)

  await page.key('Control+p')
  await page.type('main')
  // The project was read without a name, so the row says "Untitled" for it.
  await page.until(
    () =>
      document.querySelector('.search-band:not([hidden]) .list-row')?.textContent === '<i>Main</i>— Untitled',
  )
  await page.click('.search-band:not([hidden]) .list-row')
  await eventually(async () => {
    assert.deepEqual(await storyOf(page), ['selected <i>Main</i>', 'opened <i>Main</i>'])
  })
  assert.deepEqual(await ran(), [])
  assert.deepEqual(page.errors, [])
})

test('one theme at a time, and notices that are text', async () => {
  const page = await open()
  await page.run(() => {
    // The themes are changed faster than they can load, and still one link must be left, with the
    // last theme asked for.
    for (const theme of ['light', 'dark', 'light']) app.stylesheets.setThemeCSS(theme)
    for (const _ of ['once', 'again']) app.toast.info('first')
    app.toast.error('<b>second</b>')
  })
  await page.until(() => document.querySelectorAll('link').length === 1)
  const seen = await page.run(() => [
    document.head.lastElementChild!.id,
    getComputedStyle(document.documentElement).colorScheme,
    ...[...document.querySelectorAll('.toast-item')].map(notice => notice.textContent),
  ])
  // The same notice given twice shows once, and the newer one stands above the older.
  assert.deepEqual(seen, ['theme-css', 'light', '<b>second</b>', 'first'])
})
