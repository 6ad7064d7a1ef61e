/*
 * Works with the documentation and property editors of a running program by clicks and keys, and
 * checks what reaches the model, the next window and the saved file. The tests share one page and
 * one project with the classes A and B, and each selects what it needs first.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { type Driver, eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const page = await startProgram()

const bodyOf = (id: string) => `[data-id="${id}"] > .editor-view-body`

const isOpen = (window: Driver, id: string) =>
  window.run(selector => document.querySelector(selector)!.checkVisibility(), bodyOf(id))

const select = (...names: string[]) =>
  page.run(names => app.selections.select(names.map(name => app.repository.get(name))), names)

await page.run(() => {
  const project = app.project.newProject()
  // The id is set to the first name, so select('A') still finds the class after the first test has
  // renamed both to C.
  for (const name of ['A', 'B'])
    app.engine.addModel(project, 'ownedElements', Object.assign(new type.UMLClass(), { _id: name, name }))
})

test('the documentation of one element is changed in one step; that of several is not there', async () => {
  const text = (name: string) => page.run(name => app.repository.get(name).documentation, name)
  await select('A')
  await page.run(() => document.getElementById('documentation')!.scrollIntoView())
  await page.click('#documentation')
  await page.type('What <A> is.')
  // No key ends the input; choosing B does, and the text has to go to A, which was selected while
  // it was typed.
  await select('B')
  assert.deepEqual([await text('A'), await text('B')], ['What <A> is.', ''])
  assert.equal(await page.run(() => document.querySelector<HTMLTextAreaElement>('#documentation')!.value), '')
  // A single undo takes back the whole text, not its last letter.
  await page.run(() => app.repository.undo())
  assert.equal(await text('A'), '')

  await select('A', 'B')
  // Changing the selected elements must not bring the documentation editor back.
  await page.run(() => app.engine.setElemsProperty(app.selections.getSelectedModels(), 'name', 'C'))
  assert.equal(await isOpen(page, 'documentationEditor'), false)
})

test('an editor stays folded in the next window', async () => {
  await select('A')
  await page.run(() => document.querySelector('[data-id="documentationEditor"]')!.scrollIntoView())
  await page.click('[data-id="documentationEditor"] > .suppress-button')
  // The body may still be visible right after the click, so its going is waited for.
  await page.until(
    selector => !document.querySelector(selector)!.checkVisibility(),
    bodyOf('documentationEditor'),
  )
  assert.equal(await isOpen(page, 'propertyEditor'), true)
  const { shell } = page.window
  await page.key('Control+n')
  // The window opens some time after the key, so the count is tried repeatedly.
  await eventually(() => assert.equal(shell.windows.size, 2))
  const next = await nextWindow()
  await next.run(() => app.selections.selectModel(app.project.getProject()))
  assert.equal(await isOpen(next, 'documentationEditor'), false)
  assert.equal(await isOpen(next, 'propertyEditor'), true)
  await next.close()
})

test('the whole area is hidden and shown by its key', async () => {
  const isShown = () => page.run(() => document.getElementById('editors')!.checkVisibility())
  await page.key('Control+6')
  assert.equal(await isShown(), false)
  await page.key('Control+6')
  assert.equal(await isShown(), true)
})

test('closing the window asks about a text still being typed, and saves it', async () => {
  const file = path.join(temporaryFolder(), 'typed.mdj')
  // Saving first gives the project the path that is read back below.
  await page.run(file => void app.project.save(file), file)
  await select('A')
  await page.run(() => document.getElementById('property-name')!.scrollIntoView())
  await page.click('#property-name')
  // Neither Enter nor another selection follows, so the name is still only in the field when the
  // window is told to close.
  await page.type('typed')
  // Nothing waits for this call, since the question it raises is answered on the next line.
  page.window.frame.tell('Page.close')
  await page.answer('Save')
  await eventually(() => assert.match(readFileSync(file, 'utf8'), /typed/))
  assert.equal(await page.run(() => app.repository.isModified()), false)
})
