/*
 * Works through the tag editor of Customer and the value editor that opens over it. The tests are
 * one session: the first opens the dialog, the later ones go on from the rows and the selection
 * left to them, and the last closes it, so they can't run alone or in another order. Shown rows
 * are compared with the tags in the repository, which edits reach before the dialog is closed.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openStage } from '../support/open-stage.js'

const page = await openStage()

const rows = () => page.texts('.tag-list [role="option"]')
const chooseRow = (index: number) => page.click(`.tag-list [aria-posinset="${index + 1}"]`)
const tagsOf = (name: string) =>
  page.run(name => app.repository.get(name).tags.map((tag: any) => tag.toString(true)), name)
const setField = (selector: string, value: string) =>
  page.run(
    (selector, value) => {
      const field = document.querySelector<HTMLInputElement>(selector)!
      field.value = value
      field.dispatchEvent(new Event('change', { bubbles: true }))
    },
    selector,
    value,
  )
/**
 * The value editor has to be gone before the rows are read or clicked again.
 */
const isGone = (selector: string) => page.until(selector => !document.querySelector(selector), selector)

test('slots of the stereotype come first, then the other tags; the element keeps its own order', async () => {
  await page.ask(() => app.tagEditorDialog.showDialog(app.repository.get('Customer')))
  assert.deepEqual(await rows(), ['cache«Stored»', 'rows«Stored»', 'table«Stored»"CUSTOMERS"', 'author"Ann"'])
  // cache and rows are slots without a tag yet, so they are shown but missing here.
  assert.deepEqual(await tagsOf('Customer'), ['table="CUSTOMERS"', 'author="Ann"'])
})

test('an empty slot asks for its own kind, and nothing is chosen for the user', async () => {
  await chooseRow(0)
  await page.click('.edit')
  const state = await page.run(() => {
    const [name, kind, value] = ['.tag-name', '.tag-kind', '.tag-enum'].map(
      selector => document.querySelector<HTMLInputElement & HTMLSelectElement>(selector)!,
    )
    return [
      name!.value,
      name!.disabled,
      kind!.value,
      value!.selectedIndex,
      [...value!.options].map(o => o.text),
    ]
  })
  assert.deepEqual(state, ['cache', true, 'enum', -1, ['Low', 'High']])
  await setField('.tag-enum', 'High')
  await page.key('Enter')
  await isGone('.tag-value-editor-dialog')
  assert.deepEqual((await rows())[0], 'cache«Stored»High')
  // Filling the slot creates its tag at the end, while its row stays first.
  assert.deepEqual((await tagsOf('Customer')).at(-1), 'cache=High')
})

test('typed values are there when Enter closes the dialog; a changed kind keeps what it does not write', async () => {
  await chooseRow(1)
  await page.click('.edit')
  await page.click('.tag-number')
  await page.key('Control+a')
  await page.type('12.7')
  await page.key('Enter')
  await isGone('.tag-value-editor-dialog')
  // 12.7 is cut to the whole number 12.
  assert.equal((await rows())[1], 'rows«Stored»12')

  await page.click('.tag-list [aria-posinset="4"]', { clickCount: 2 })
  await setField('.tag-kind', 'boolean')
  await setField('.tag-checked', 'true')
  await page.key('Enter')
  await isGone('.tag-value-editor-dialog')
  assert.equal((await rows())[3], 'authortrue')
  // 'Ann' is kept beside the new boolean, though the row shows only the latter.
  assert.equal(await page.run(() => app.repository.get('author').value), 'Ann')
})

test('a new tag has the typed name; deleting empties a slot and removes any other row', async () => {
  await page.click('.add')
  await page.type('<b>note</b>')
  await setField('.tag-text', 'x')
  await page.key('Control+Enter')
  await isGone('.tag-value-editor-dialog')
  assert.equal((await rows()).at(-1), '<b>note</b>"x"')
  // The new tag is still the selected row, so this removes it. Row 2 is the slot of table, which
  // loses its tag but keeps its row.
  await page.click('.delete')
  await chooseRow(2)
  await page.click('.delete')
  assert.deepEqual(await rows(), ['cache«Stored»High', 'rows«Stored»12', 'table«Stored»', 'authortrue'])
  await page.run(() => app.repository.undo())
  assert.ok((await tagsOf('Customer')).includes('table="CUSTOMERS"'))
  await page.key('Escape')
  assert.equal((await page.answers())[0].buttonId, 'cancel')
})
