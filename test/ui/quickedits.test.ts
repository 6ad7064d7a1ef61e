/*
 * Drives quick edits in a browser page with mouse and keys, and checks what the popup shows, which
 * events follow and what the model holds. The page is shared, so each test starts by drawing its
 * diagram anew and emptying the recorded story. Requests go through one helper that calls a
 * function of the stage module inside the page; the answers come back as plain values.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { eventually, openPage } from '../support/driver.js'

/**
 * Only the type is imported, which leaves nothing at run time, so the browser module isn't loaded
 * in Node.
 */
type Stage = typeof import('./quickedit-stage.js')
type Place = [x: number, y: number]

const page = await openPage()

/**
 * Turns diagram coordinates into page coordinates, with the canvas starting at 100,50: the place
 * 60,50 is clicked at 160,100.
 */
const at = ([x, y]: Place) => ({ x: x + 100, y: y + 50 })
const click = (place: Place) => page.click(at(place))
const doubleClick = (place: Place) => page.click(at(place), { clickCount: 2 })

/** Runs an operation of the stage. */
function stage<Name extends keyof Stage>(
  name: Name,
  ...values: Stage[Name] extends (...values: infer V) => unknown ? V : []
): Promise<any> {
  // This function runs in the page and can't see variables of the test, so the name and the values
  // are handed over as arguments. The page keeps a module once it is loaded, so repeated imports
  // reach the same stage and the same story.
  const run = async (name: string, values: unknown[]) => {
    // The cast to string keeps the compiler from looking up a path that only the page can resolve.
    const module: any = await import('/test/ui/quickedit-stage.js' as string)
    return module[name](...values)
  }
  return page.run(run, name, values as unknown[])
}

/** Opens "Box A" and "Box B", joined by a line that is called "knows". */
async function open(): Promise<void> {
  await stage('open', 'Box A 40,40; Box B 240,40; Line A B')
  await stage('changeLine', 'A→B', { name: 'knows' })
  // Drawing and naming are operations too; asking for the story here removes them from what the
  // test will see.
  await stage('story')
}

test('Enter renames as one step of undo, Escape changes nothing', async () => {
  await open()
  const before = await stage('text')
  await doubleClick([60, 50])
  assert.equal(await stage('popup'), '[A]')
  await page.type('Customer')
  await page.key('Enter')
  assert.deepEqual(await stage('story'), ['open A', 'change property', 'close'])
  assert.equal(await stage('popup'), '')
  assert(await stage('undoes', before))

  // The box is still selected and the undo has brought its name back, so Enter on the canvas opens
  // the popup with "A" again.
  await page.key('Enter')
  assert.equal(await stage('popup'), '[A]', 'the canvas has the keys again')
  await page.type('Other')
  await page.key('Escape')
  assert.equal(await stage('popup'), '')
  assert.equal(await stage('text'), before)
})

test('a refused text shakes and stays selected', async () => {
  await open()
  await doubleClick([60, 50])
  // Each way of leaving must keep the popup open. The empty entry types nothing, so the text
  // refused before is tried once more.
  for (const [text, leave] of [
    ['?', () => page.key('Enter')],
    ['?', () => page.key('Enter')], // a second time with the same text
    ['??', () => click([400, 400])],
    ['', () => click([400, 400])], // without a look at what was refused
  ] as const) {
    if (text) await page.type(text)
    await leave()
    // After a shake the focus is away for a moment, so the check is repeated until the selection
    // is back.
    await eventually(async () => assert.match(await stage('popup'), /^\[\?+\]$/))
  }
  await page.key('Enter')
  await page.key('Escape')
  assert.equal(await stage('popup'), '')
  // The set drops repeated shakes, whose number isn't fixed. That "change property" is absent
  // shows that no refused text reached the model.
  const story = new Set(await stage('story')) // a slow click is refused twice
  assert.deepEqual([...story], ['open A', 'shake', 'close'])
})

test('a click elsewhere takes the text over', async () => {
  await open()
  await doubleClick([60, 50])
  await page.type('Customer')
  // The press takes over "Customer" and closes the first popup before the second opens, as the
  // order of the story shows.
  await doubleClick([260, 50])
  assert.equal(await stage('popup'), '[B]')
  assert.deepEqual(await stage('story'), ['open A', 'change property', 'close', 'open B'])
})

test('whoever goes on in a panel has the keys there', async () => {
  await open()
  await page.run(() => document.body.append(Object.assign(document.createElement('input'), { id: 'panel' })))
  await doubleClick([60, 50])
  await page.type('Customer')
  // The field lies outside the diagram. Closing the popup must not hand the focus back to the
  // canvas here, as it does after Enter.
  await page.click('#panel')
  assert.deepEqual(await stage('story'), ['open A', 'change property', 'close'])
  assert.equal(await page.run(() => document.activeElement!.id), 'panel')
  // The page serves the following tests as well, so the extra field is taken away again.
  await page.run(() => document.getElementById('panel')!.remove())
})

test('the popup is still there after a dialog that it has opened', async () => {
  await open()
  await doubleClick([60, 50])
  await page.run(async () => {
    const { showModalWindow } = await import('tessaly/ui/widgets/modal-window.js')
    showModalWindow(document.createElement('p'), 'Question', () => {})()
  })
  await page.type('Customer')
  assert.equal(await stage('popup'), 'Customer[]')
})

test('a double click on the label of a line edits the line', async () => {
  await open()
  // The place of the label is asked from the page, and 5 is added each way to hit its inside.
  const [left, top] = (await stage('boxOf', 'label A→B')).split(' ').map(Number)
  await doubleClick([left + 5, top + 5])
  assert.equal(await stage('popup'), '[knows]')
  // The button changes the model while the popup stays open, so the story has no "close".
  await page.click('#quick-edit-sketch-clear-name')
  assert.deepEqual(await stage('story'), ['open A→B', 'change property'])
  assert.equal(
    await page.run(() => app.repository.find(each => each.getClassName() === 'SketchLine').name),
    '',
  )
})

test('choices, buttons and keys see what was typed before', async () => {
  await stage('open', 'Stone S 40,40 160x60; Box A 240,40')
  await stage('story')
  const properties = () =>
    page.run(() => {
      const { name, documentation } = app.repository.find(each => each.getClassName() === 'SketchStone')
      return `${name}: ${documentation}`
    })
  await click([60, 50])
  // Enter opens the popup for the selected stone, and the same key press must not leave a line
  // break in the text area.
  await page.key('Enter')
  assert.equal(await stage('popup'), '[]', 'without a line break')
  await page.type('Old')
  await page.key('Shift+Enter')
  await page.type('and heavy')
  // The down key is the shortcut of the stone. The text is set first, so the command already sees
  // both lines, and the popup stays open for more.
  await page.key('ArrowDown')
  assert.equal(await properties(), 'S: Old\nand heavy')
  await page.type('!')
  // Going to the combo sets the text with "!", and picking the second row sets the name: two
  // separate changes in the story.
  await page.click('#quick-edit .combo-button')
  await page.click('#quick-edit .list-row:nth-child(2)')
  assert.equal(await properties(), 'Slate: Old\nand heavy!')
  // The popup closes before the command of the button runs. The text hasn't changed since the last
  // operation, so no further change is recorded.
  await page.key('Control+Enter')
  assert.deepEqual(await stage('story'), [
    'open S',
    'change property',
    'test:next Old\nand heavy',
    'change property',
    'change property',
    'close',
    'test:add Old\nand heavy!',
  ])

  await doubleClick([260, 50])
  await page.click('#quick-edit-sketch-size')
  await page.click('#quick-edit-sketch-size-dropdown button')
  assert.equal(
    await page.run(() => (app.diagrams.getCurrentDiagram()!.ownedViews[1] as any).autoResize),
    true,
  )
  assert.deepEqual(page.errors, [])
})

test('the popup stays over its view, wherever that goes', async () => {
  await open()
  const box = () =>
    page.run(() => {
      const { x, y, width, height } = document
        .querySelector('#quick-edit-sketch-name')!
        .getBoundingClientRect()
      return [x, y, width, height]
    })
  await doubleClick([60, 50])
  // The box at 40,40 is at 140,90 on the page, and the popup reaches 1 beyond it on each side:
  // 139,89.
  assert.deepEqual(await box(), [139, 89, 82, 26])
  await page.wheel(at([400, 400]), 20, 10)
  assert.deepEqual(await box(), [119, 79, 82, 26])
  await page.run(() => app.diagrams.setZoomLevel(2))
  // Scrolling by 20,10 leaves the box 20,30 from the canvas corner. Twice that is 40,60, which
  // gives 140,110 and, less 1, the expected place. The size grows from 80 to 160, while the extra
  // 2 isn't scaled.
  assert.deepEqual(await box(), [139, 109, 162, 50])
})

test('the popup shows what changes meanwhile, but never instead of what is being typed', async () => {
  await open()
  await doubleClick([60, 50])
  // Changes the model past the popup, as an edit from elsewhere would, and repaints so that the
  // popup can notice.
  const rename = (name: string) =>
    page.run(name => {
      app.engine.setProperty(app.diagrams.getCurrentDiagram()!.ownedViews[0].model!, 'name', name)
      app.diagrams.repaint()
    }, name)
  await rename('Customer')
  // Nothing has been typed yet, so the popup follows the model and selects the new name.
  assert.equal(await stage('popup'), '[Customer]')
  await page.type('Per')
  // Now "Per" has been typed, and the new name in the model must not overwrite it.
  await rename('Guest')
  assert.equal(await stage('popup'), 'Per[]')
})
