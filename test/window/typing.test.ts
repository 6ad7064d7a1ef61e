/** What is typed is never lost in silence, wherever it stands and whatever comes next. */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { copyFileSync } from 'node:fs'
import path from 'node:path'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { startProgram, temporaryFolder } from '../support/driver.js'

/**
 * The tests work on a copy in a temporary folder, since answering Save when the window closes
 * would otherwise write into the sample.
 */
const file = path.join(temporaryFolder(), 'library.mdj')
copyFileSync(path.join(import.meta.dirname, '../../samples/library.mdj'), file)
const main = await startProgram(file)
const hand = new Drafter(main)

// Nothing here empties the list of errors, so an error fails the test it came up in and also those
// after it.
afterEach(() => assert.deepEqual(main.errors, []))

const askTag = async () => {
  await main.key('Control+t')
  await main.click('.tag-editor-dialog .add')
}

for (const [place, field, open] of [
  ['the documentation', '#documentation'],
  ['a property', '[data-id="propertyEditor"] input:not([type])'],
  ['the Markdown panel', '.cm-content[contenteditable=true]', () => main.click('#toolbar-markdown')],
  ['a quick edit', '#quick-edit input', () => hand.doubleClick('Shelf')],
  ['a new tag', '.tag-name', askTag],
  ['a preference', '.preference-table input[type=text]', () => main.menu('File', 'Preferences...')],
] as const)
  test(`closing the window asks about a text in ${place}`, async () => {
    await main.run(file => void app.project.load(file), file)
    await hand.find('Shelf')
    // The first two fields are there as soon as the project is, so their rows have no third entry
    // and nothing is called.
    await open?.()
    await main.until(field => Boolean(document.querySelector(field)), field)
    await main.click(field)
    await main.type('x')
    // Not awaited, because closing waits for the answer that the next line gives. Cancel then
    // keeps the window for the next place in the table.
    void main.window.close()
    await main.answer('Cancel')
    for (let i = 0; i < 2; i++) await main.key('Escape') // one for each dialog
  })

test('what a dialog still holds after saving is asked about again', async () => {
  await main.run(file => void app.project.load(file), file)
  await hand.find('Shelf')
  await askTag()
  await main.type('Reviewed')
  // Save comes first. The dialog still holds its text afterwards, so the second attempt to close
  // has to ask again, or there would be nothing to answer with Cancel.
  for (const answer of ['Save', 'Cancel']) {
    void main.window.close()
    await main.answer(answer)
  }
  for (let i = 0; i < 2; i++) await main.key('Escape')
})

/** Opens the file anew, and the quick edit of the class Shelf on one of three diagrams. */
const editShelf = async () => {
  // Loading anew drops whatever the step before has changed. The diagrams are all opened, so that
  // the keys for changing between them have somewhere to go.
  await main.run(file => {
    app.project.load(file)
    const diagrams = app.repository.getInstancesOf('Diagram')
    for (const each of diagrams) app.diagrams.openDiagram(each)
    app.diagrams.setCurrentDiagram(diagrams.find(each => each.name === 'Classes')!)
  }, file)
  await hand.doubleClick('Shelf')
  await main.until(() => document.activeElement!.matches('#quick-edit input'))
}
/**
 * The whole project as text, so that comparing two of them finds any difference that would be
 * saved.
 */
const text = () => main.run(() => app.repository.writeObject(app.project.getProject()))
const nameOf = (id: string) => main.run(id => app.repository.get(id).name, id)
const isNotice = (text: string) => document.querySelector('#toast-holder')!.textContent!.includes(text)

test('keys that show another diagram take over what stands in a quick edit; a refused text is gone, with a notice', async () => {
  await editShelf()
  const before = await text()
  const shelf = await main.run(() => app.repository.find(each => each.name === 'Shelf')!._id)
  for (const key of ['F4', 'Shift+F4', 'Control+F4', 'Control+Shift+[', 'Control+Shift+]']) {
    await editShelf()
    // Taking out what is no word character leaves a name that is accepted: "After Shift+F4"
    // becomes AfterShiftF4, and "After Control+Shift+[" becomes AfterControlShift.
    await main.type(`After ${key}`.replace(/\W/g, ''))
    await main.key(key)
    assert.match(await nameOf(shelf), /^After/)
    // A single undo must be enough, so the name counts as one step and changing the diagram adds
    // none.
    await main.run(() => app.repository.undo())
    assert.equal(await text(), before)

    await editShelf()
    // The same key again with a text that begins with "<", which is refused. The notice quotes the
    // text, and the quick edit must not stay open.
    await main.type(`<${key}`)
    await main.key(key)
    await main.until(isNotice, `"<${key}"`)
    assert.equal(await main.run(() => Boolean(document.getElementById('quick-edit'))), false)
  }
  assert.equal(await text(), before)
})

test('whoever draws on after a text was refused names the new element', async () => {
  await editShelf()
  await main.type('<')
  await hand.draw('Class', [600, 500], [700, 560])
  await main.until(isNotice, '"<"')
  await hand.type('Poster')
  // Two classes mean that Shelf kept its name and that Poster went to the new element.
  const names = () =>
    app.repository.findAll(each => /^(Shelf|Poster)$/.test(each.name)).map(each => each.getClassName())
  assert.deepEqual(await main.run(names), ['UMLClass', 'UMLClass'])
})

test('a look at a name with a line break leaves it as it is', async () => {
  await editShelf()
  await main.key('Escape')
  await main.run(() => {
    const shelf = app.repository.find(each => each.name === 'Shelf')!
    // The line break is set through the engine, past the quick edit. Enter then opens the quick
    // edit and closes it without any typing, which must not flatten the name.
    app.engine.setProperty(shelf, 'name', 'Shelf\nof books')
  })
  const before = await text()
  await main.key('Enter')
  await main.until(() => document.activeElement!.matches('#quick-edit input'))
  await main.key('Enter')
  await main.until(() => !document.getElementById('quick-edit'))
  assert.equal(await text(), before)
})

test('searches are kept nowhere', async () => {
  await main.run(file => void app.project.load(file), file)
  await main.click('#model-explorer [type=search]')
  await main.type('Shelf')
  // The listener is there before the window closes, so the event can't be missed. No question is
  // answered here: one that came up because of the search text would hold up the closing. The
  // window is gone afterwards, so this test has to stay the last.
  const closed = once(main.window, 'closed')
  await main.window.close()
  await closed
})
