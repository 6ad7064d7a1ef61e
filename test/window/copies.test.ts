/** What the copies of unsaved work hold, and when they are made. */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { Drafter } from '../support/drafter.js'
import { eventually, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
// This has to be set before the program starts, so that its copies land in the folder that
// copied() reads.
process.env.TESSALY_DATA = folder
const file = path.join(folder, 'library.mdj')
const sample = readFileSync('samples/library.mdj', 'utf8')
// The tests overwrite the project file, so they work on a copy of the sample.
writeFileSync(file, sample)
const main = await startProgram(file)
const hand = new Drafter(main)

/**
 * The texts of the copies are joined, so a search finds what is in any of them, whatever their
 * names after the prefix.
 */
const copied = () =>
  readdirSync(folder)
    .filter(name => name.startsWith('__backup'))
    .map(name => readFileSync(path.join(folder, name), 'utf8'))
    .join()
const comesToBeCopied = (text: string) => eventually(() => assert.ok(copied().includes(text), text))
const rename = (name: string) =>
  main.run(name => app.engine.setProperty(app.project.getProject(), 'name', name), name)
const state = () =>
  main.run(() => [
    app.repository.isModified(),
    app.repository.find(each => each.name === 'Shelf')!.documentation,
  ])
/**
 * Loading again drops the changes of the test before, so each one starts unmodified.
 */
const reopen = () => main.run(file => void app.project.load(file), file)

test('a long text is copied while it is being written, and the project takes it over later, in one step', async () => {
  const ways: [string, string, () => Promise<void>][] = [
    ['documentation', '#documentation', () => main.click('#documentation')],
    ['Markdown', '.cm-content[contenteditable=true]', () => main.click('#toolbar-markdown')],
  ]
  for (const [name, field, open] of ways) {
    await reopen()
    const [, before] = await state()
    await hand.find('Shelf')
    await open()
    await main.until(field => Boolean(document.querySelector(field)), field)
    await main.click(field)
    await main.type(`All about ${name}`)
    await comesToBeCopied(`All about ${name}`)
    // The text is in the copy by now, but the project neither has it nor counts as modified.
    assert.deepEqual(await state(), [false, before])
    // Leaving the field is what hands the text to the project.
    await main.run(() => (document.activeElement as HTMLElement).blur())
    assert.deepEqual(await state(), [true, `${before}All about ${name}`])
    // A single undo has to take back the whole text, however many keys were typed. The project
    // still counts as modified afterwards.
    await main.run(() => app.repository.undo())
    assert.deepEqual(await state(), [true, before])
  }
})

test('what was changed right before a question is copied while the question waits', async () => {
  await reopen()
  await rename('Changed here')
  // The file now differs from what was loaded, which makes saving ask first.
  writeFileSync(file, sample.replace('Library', 'Changed elsewhere'))
  // Saving ends after the answer, so awaiting it here would wait for good.
  const saving = main.run(() => app.commands.execute('project:save'))
  await comesToBeCopied('Changed here')
  await main.answer('Cancel')
  await saving
  // The sample is put back, for the next test to find the file as it was.
  writeFileSync(file, sample)
})

test('a copy that failed is tried again, without another change', async () => {
  const keeper = main.window.keeper!
  const { write } = keeper
  // The replacement takes itself away before it fails, so the first attempt fails and the next one
  // writes as usual.
  keeper.write = async () => {
    keeper.write = write
    throw new Error('ENOSPC: no space left on device')
  }
  await rename('On a full disk')
  await comesToBeCopied('On a full disk')
})
