/*
 * Opens projects of the older format through the menu or the command, and checks that they can be
 * edited, saved and drawn as before. All tests share one program and build on each other: the
 * first one saves its project, so the second can import without being asked about changes, and
 * still finds "Orders" open when its own file fails.
 */
import assert from 'node:assert/strict'
import { existsSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { startProgram, temporaryFolder } from '../support/driver.js'
import { olderDiagrams } from '../support/older-diagrams.js'

const folder = temporaryFolder()
const main = await startProgram()
const hand = new Drafter(main)

async function importFile(file: string): Promise<void> {
  await main.menu('File', 'Import', 'Tessaly 1 File (.uml)...')
  await main.answer('Open', file)
}

/** Where a class lies: its package, the box around its view, and its view's left side. */
const placeOf = (name: string) =>
  main.run(name => {
    const model = app.repository.find(each => each.name === name)
    // Only the first view of the class counts. A view that lies in no other gives undefined for
    // the container.
    const [view]: any[] = app.repository.getViewsOf(model)
    return [model._parent.name, view.containerView?.model.name, view.left]
  }, name)

test('an older project opens with its diagram, and its classes move between packages', async () => {
  await importFile(path.resolve('samples/orders.uml'))
  await main.until(() => app.diagrams.getCurrentDiagram()?.name === 'Classes')
  // An import has no file of its own yet, so saving asks for a name further down.
  assert.equal(await main.run(() => app.project.getFilename()), null)

  const before = await placeOf('Company')
  assert.deepEqual(before, ['Shop', 'Shop', 72])
  // The drop must change both the owner in the model and the box around the view, here from Shop
  // to Sales.
  await hand.drag('Company', [300, 360], [400, 360], [460, 360])
  const [owner, container, left] = await placeOf('Company')
  assert.deepEqual([owner, container], ['Sales', 'Sales'])
  // Moving the package takes the class inside along, so its left side changes too.
  await hand.drag('Sales', [560, 120], [570, 130])
  assert.notEqual((await placeOf('Company'))[2], left)
  // One undo takes back one drag, with all it changed: first the move of the package, then the
  // change of owner.
  await main.key('Control+z')
  assert.deepEqual(await placeOf('Company'), ['Sales', 'Sales', left])
  await main.key('Control+z')
  assert.deepEqual(await placeOf('Company'), before)

  await importFile(path.resolve('samples/orders.uml'))
  await main.answer('Cancel') // there are unsaved changes
  // The two drags that were undone can still be redone; a newly loaded project would have lost
  // them.
  assert.equal(await main.run(() => app.repository._redoStack.size()), 2, 'the project is the same')

  const file = path.join(folder, 'orders.mdj')
  await main.key('Control+s')
  await main.answer('Save', file)
  await main.until(() => !app.repository.isModified()) // the recent files have changed the menu, too
  assert.ok(existsSync(file))
})

test('what is no older project brings an error, and the open one stays', async () => {
  const file = path.join(folder, 'broken.uml')
  writeFileSync(file, '<a>')
  await importFile(file)
  await main.frame.until(() => /unclosed tag/i.test(document.querySelector('dialog')?.textContent ?? ''))
  await main.answer('OK')
  assert.equal(await main.run(() => app.project.getProject().name), 'Orders')
  // The expected error is taken out of the list, so that the last test can ask for an empty one.
  assert.match(main.errors.splice(0).join(), /Failed to load the file: .*broken\.uml/)
})

test('diagrams of all kinds look the same after they were saved', async () => {
  for (const [name, write] of Object.entries(olderDiagrams)) {
    const file = path.join(folder, `${name}.uml`)
    writeFileSync(file, write())
    const [imported, reopened] = await main.run(async file => {
      const { getSVGImageData } = await import('tessaly/engine/export/diagram-image.js')
      const draw = () =>
        app.repository.findAll(each => each.defaultDiagram).map(each => getSVGImageData(each))
      // Without this, the import would ask about unsaved changes, and nobody here answers.
      app.repository.setModified(false)
      await app.commands.execute('tessaly-v1:import', file)
      // These have to be drawn before the load puts other elements in their place.
      const imported = draw()
      app.project.save(`${file}.mdj`)
      app.project.load(`${file}.mdj`)
      return [imported, draw()]
    }, file)
    // Two empty lists or blank pictures would be equal as well, so there must be some, and each of
    // a fair length.
    assert.ok(imported.length > 0 && imported.every(each => each.length > 1000), name)
    assert.deepEqual(reopened, imported, name)
  }
  assert.deepEqual(main.errors, [])
})
