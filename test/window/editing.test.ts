/** Drawing by hand from the toolbox to the saved file, and what the rest of the window shows of it. */
import assert from 'node:assert/strict'
import path from 'node:path'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { type Driver, eventually, nextWindow, temporaryFolder } from '../support/driver.js'
import { startWithNotation } from '../support/program.js'

const main = await startWithNotation()
const hand = new Drafter(main)

afterEach(() => assert.deepEqual(main.errors, []))

const text = () => main.run(() => app.repository.writeObject(app.project.getProject()!))
const undo = () => main.run(() => app.repository.undo())
/**
 * The status bar may follow a moment later, so the entries are read again until they fit.
 */
const pathIs = (...expected: string[]) =>
  eventually(async () => {
    const entries = () =>
      [...document.querySelectorAll('#statusbar .path-entry')].map(each => each.textContent)
    assert.deepEqual(await main.run(entries), expected)
  })
/**
 * Taken before anything is drawn, this is what undoing every step has to lead back to.
 */
const untitled = await text()

test('what is drawn is one step of undo each, and the status bar follows', async () => {
  await main.menu('Model', 'Add Diagram', 'Sketch')
  await main.until(() => app.diagrams.getCurrentDiagram()?.getClassName() === 'SketchDiagram')
  await hand.draw('Group', [40, 200], [400, 400])
  await hand.type('Home')
  await hand.draw('Box', [80, 240], [160, 280])
  await hand.type('Table')
  await hand.draw('Box', [480, 40], [560, 80])
  await hand.type('Cat')
  // Both ends are given by name, so the boxes have to be there and named already.
  await hand.draw('Line', 'Cat', 'Table')
  await hand.type('sleeps on')
  // The point lies within Home, which spans 40 to 400 and 200 to 400, so Cat comes to belong to
  // it, and the later tests rely on that.
  await hand.drag('Cat', [300, 300])
  await pathIs('', 'Home', 'Cat [SketchBox]')

  const before = await text()
  await hand.doubleClick('Cat')
  await hand.type('Cat with a name that needs more room than there was')
  // The longer name also makes the box wider, and one undo has to take back both.
  await undo()
  assert.equal(await text(), before, 'the box is as small again')

  // Cat has moved away from here, so the new box takes its old place.
  await hand.draw('Box', [480, 40], [560, 80])
  await hand.type('Dog')
  await hand.click('Dog')
  // Drawing and naming are a step each, and the click between them and the undo adds none.
  for (let steps = 0; steps < 2; steps++) await undo()
  // The selected box is gone, so no entry may remain.
  await pathIs()
  assert.equal(await text(), before)
})

test('everything can be undone and done again, saved and opened again', async () => {
  const drawn = await text()
  // The number is read first, since undoing empties the stack it is taken from.
  const steps = await main.run(() => app.repository._undoStack.size())
  for (let count = 0; count < steps; count++) await undo()
  assert.equal(await text(), untitled)
  for (let count = 0; count < steps; count++) await main.run(() => app.repository.redo())
  assert.equal(await text(), drawn)

  // Undoing went back to before the diagram was made, so it has to be shown again for the click to
  // find Cat.
  await main.run(() =>
    app.diagrams.setCurrentDiagram(app.repository.find(each => each.name === 'SketchDiagram1')),
  )
  await hand.click('Cat')
  await main.run(
    file => {
      app.project.save(file)
      app.project.load(file)
    },
    path.join(temporaryFolder(), 'home.mdj'),
  )
  assert.equal(await text(), drawn)
  // Cat was selected when the file was loaded, and that selection must not outlive the project it
  // belonged to.
  await pathIs()
})

test('what is copied in one window is pasted in another', async () => {
  const select = (window: Driver, name: string) =>
    window.run(name => {
      app.modelExplorer.select(
        app.repository.find(each => each.name === name),
        true,
      )
      ;(document.activeElement as HTMLElement).blur()
    }, name)
  await select(main, 'Home')
  await main.key('Control+c')
  await main.key('Control+n')
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  const other = await nextWindow()
  await select(other, 'Untitled')
  await other.key('Control+v')
  // Until something is pasted there is no Home in this window, and the result is undefined, so it
  // is asked again.
  const pasted = () =>
    other.run(() =>
      (app.repository.find(each => each.name === 'Home') as any)?.ownedElements.map((each: any) => each.name),
    )
  await eventually(async () => assert.deepEqual(await pasted(), ['Table', 'Cat']))
  assert.deepEqual(other.errors, [])
  // The next test counts on two windows after opening one, so this one has to go.
  await other.close()
})

test('all windows have the same menus, but each shows what is selected in it', async () => {
  await main.run(() => {
    app.diagrams.setCurrentDiagram(app.repository.find(each => each.name === 'SketchDiagram1'))
    app.diagrams.selectAll()
  })
  await main.key('Control+n')
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  const other = await nextWindow()
  // The menu is drawn in the frame around the page, so it is read and closed there. Its first
  // entry stands for the rest.
  const isOff = async (window: Driver) => {
    await window.menu('Format')
    await window.frame.until(() => document.querySelector('menu'))
    const off = await window.frame.run(
      () => document.querySelector<HTMLButtonElement>('menu button')!.disabled,
    )
    await window.frame.key('Escape')
    return off
  }
  // The awaits run one after the other. The other window is asked again after the main one, to see
  // that the state shown there has not stuck to the shared menu.
  assert.deepEqual([await isOff(other), await isOff(main), await isOff(other)], [true, false, true])
  await other.close()
})
