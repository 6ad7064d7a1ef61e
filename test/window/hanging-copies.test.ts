/** Windows that crash or hang with unsaved work. */
import assert from 'node:assert/strict'
import { existsSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

/**
 * Folder, copy and store entry have to be in place before the program starts, for it is at the
 * start that it looks for unsaved work. The first test sees it open "Precious" from the copy.
 */
const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const copy = path.join(folder, '__backup.mdj')
writeFileSync(copy, '{"_type": "Project", "_id": "p", "name": "Precious"}')
writeFileSync(path.join(folder, 'store.json'), JSON.stringify({ __backup_filename: copy }))
const main = await startProgram()
const { window } = main

test('a copy with which the window crashes is left where it lies, and the window starts', async () => {
  assert.equal(await main.run(() => app.project.getProject().name), 'Precious')
  window.page.tell('Page.crash')
  await main.answer('Start Again')
  await eventually(async () => {
    const box = await window.frame.evaluate(`document.querySelector('dialog')?.textContent`)
    assert.ok(box?.includes(copy))
  })
  const { store } = window.shell
  // The entry has to stay until the message with the path has been answered. After that it is
  // cleared, but the file remains.
  assert.equal(store.get('__backup_filename'), copy, 'nobody has read it yet')
  await main.answer('OK')
  assert.equal(await (await nextWindow()).run(() => app.project.getProject().name), 'Untitled')
  assert.equal(store.get('__backup_filename'), null)
  assert.ok(existsSync(copy))
})

test('the work of a window that hangs comes back, for nobody could save it there', async () => {
  // This changes the project and backs it up at once, so there is unsaved work to lose.
  await main.run(async () => {
    const { backUp } = await import('tessaly/wiring/backup.js')
    app.engine.setProperty(app.project.getProject(), 'name', 'Dear')
    await backUp()
  })
  let answer!: () => void
  // The page waits for this call, and so hangs until `answer` resolves it.
  window.shell.handle('slow-disk', () => new Promise<void>(resolve => (answer = resolve)))
  const waitForDisk = () => window.page.tell('Runtime.evaluate', { expression: 'host.call("slow-disk")' })
  waitForDisk()
  window.options.hidden = false // nobody is asked about a hidden one
  const waits = window.close()
  await main.answer("Don't Save")
  await main.frame.until(() => document.querySelector('dialog'))
  await window.inFrame('cancelBoxes')
  assert.equal(await waits, false, 'Escape means "Wait"')
  // With the answer the page goes on and can be asked again. The "Don't Save" from before must not
  // count any more, so `mayLeave` is false.
  answer()
  assert.equal(await main.run(() => Reflect.get(globalThis, 'mayLeave')), false)
  // This time nobody answers, and the user closes the window.
  waitForDisk()
  const closed = window.close()
  await main.answer("Don't Save")
  await main.answer('Close')
  assert.equal(await closed, true)
  // The copy is kept in spite of "Don't Save". It has a number because the first test left
  // `__backup.mdj` in the folder.
  assert.ok(existsSync(path.join(folder, '__backup-2.mdj')))
})
