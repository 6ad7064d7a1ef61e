/** What is typed is never lost in silence, wherever it stands and whatever comes next. */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { copyFileSync } from 'node:fs'
import path from 'node:path'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { startProgram, temporaryFolder } from '../support/driver.js'

const file = path.join(temporaryFolder(), 'library.mdj')
copyFileSync(path.join(import.meta.dirname, '../../samples/library.mdj'), file)
const main = await startProgram(file)
const hand = new Drafter(main)

afterEach(() => assert.deepEqual(main.errors, []))

const askTag = async () => {
  await main.key('Control+t')
  await main.click('.tag-editor-dialog .add')
}

for (const [place, field, open] of [
  ['the documentation', '#documentation'],
  ['a property', '[data-id="propertyEditor"] input:not([type])'],
  ['the Markdown panel', '.cm-content', () => main.click('#toolbar-markdown')],
  ['a quick edit', '#quick-edit input', () => hand.doubleClick('Book')],
  ['a new tag', '.tag-name', askTag],
] as const)
  test(`closing the window asks about a text in ${place}`, async () => {
    await main.run(file => void app.project.load(file), file)
    await hand.find('Book')
    await open?.()
    await main.until(field => Boolean(document.querySelector(field)), field)
    await main.click(field)
    await main.type('x')
    void main.window.close()
    await main.answer('Cancel')
    for (let i = 0; i < 2; i++) await main.key('Escape') // one for each dialog
  })

test('what a dialog still holds after saving is asked about again', async () => {
  await main.run(file => void app.project.load(file), file)
  await hand.find('Book')
  await askTag()
  await main.type('Reviewed')
  for (const answer of ['Save', 'Cancel']) {
    void main.window.close()
    await main.answer(answer)
  }
  for (let i = 0; i < 2; i++) await main.key('Escape')
})

test('searches are kept nowhere', async () => {
  await main.run(file => void app.project.load(file), file)
  await main.click('#model-explorer [type=search]')
  await main.type('Book')
  const closed = once(main.window, 'closed')
  await main.window.close()
  await closed
})
