/** Copies of unsaved work that come back with losses, or not at all. */
import assert from 'node:assert/strict'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { firstOrHandOver } from 'tessaly/platform/first-start.js'
import { Shell } from 'tessaly/platform/shell.js'
import { eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
// The folder and all files in it must be ready before the program starts, as it looks there for
// the copies.
process.env.TESSALY_DATA = folder
const at = (name: string) => path.join(folder, name)
/**
 * The suffixes match the keys of the store below: "-2" gives __backup-2.mdj, and the first copy
 * has none.
 */
const [foreign, damaged, whole, unseen] = ['', '-2', '-3', '-4'].map(each => at(`__backup${each}.mdj`))
const robot = { _type: 'Robot', _id: 'r', _parent: { $ref: 'p' }, name: 'Precious' }
writeFileSync(
  foreign,
  JSON.stringify({ _type: 'Project', _id: 'p', name: 'Factory', ownedElements: [robot] }),
)
// The text breaks off inside the object, so it can't be parsed.
writeFileSync(damaged, '{"_type": "Project", ')
for (const file of [whole, unseen]) writeFileSync(file, '{"_type": "Project", "_id": "p", "name": "Whole"}')
writeFileSync(
  at('store.json'),
  JSON.stringify({
    __backup_filename: foreign,
    '__backup_filename-2': damaged,
    '__backup_filename-3': whole,
    '__backup_filename-4': unseen,
  }),
)

/**
 * The start is not awaited yet. The fourth window has to be closed while the program is still
 * starting, so the code first waits for four windows, closes the last and only then waits for the
 * first.
 */
const starting = startProgram()
await eventually(() => assert.equal(Shell.running?.windows.size, 4))
const closed = [...Shell.running!.windows][3].close()
const main = await starting
const notices = await main.run(() => document.querySelector('#toast-holder')!.textContent) // they soon vanish
const { shell } = main.window

test('a window that is closed before its work is there leaves it to the next start', async () => {
  assert.equal(await closed, true)
  assert.deepEqual([existsSync(unseen), shell.windows.size], [true, 3])
  // The same folder is handed over as by another start. Should the last argument be called, the
  // test fails.
  await firstOrHandOver(folder, [{ loadWorking: true }], assert.fail)
  await eventually(() => assert.equal(shell.windows.size, 4))
  // The copy that was left alone now comes back in a window of its own, the fourth again.
  assert.equal(await (await nextWindow()).run(() => app.project.getProject().name), 'Whole')
})

test('a copy tells what it has lost, and saving it asks', async () => {
  assert.match(notices!, /can't be used here: Robot \(1\)/)
  // Saving waits for the answer to its question, so awaiting it here would block before Cancel can
  // be pressed. After Cancel it yields null.
  const saving = main.run(file => app.commands.execute('project:save', file), at('factory.mdj'))
  await main.answer('Cancel')
  assert.equal(await saving, null)
})

test('a copy that nobody can read stays, and the user hears where; others have their own windows', async () => {
  const [, second] = shell.windows
  await eventually(async () => {
    const box = await second.frame.evaluate(`document.querySelector('dialog')?.textContent`)
    assert.ok(box?.includes(damaged))
  })
  await second.inFrame('cancelBoxes')
  const third = await nextWindow(2)
  assert.equal(await third.run(() => app.project.getProject().name), 'Whole')
  // Both windows change their project and write a copy before they close, so that closing has a
  // fresh copy to deal with.
  for (const window of [main, await nextWindow(1)]) {
    await window.run(async () => {
      const { backUp } = await import('tessaly/wiring/backup.js')
      app.engine.setProperty(app.project.getProject(), 'name', 'Changed')
      await backUp()
    })
    await window.close()
  }
  // The path is cut out of the notice itself, which proves that the place the user is told really
  // holds the lost Robot.
  const [, lasting] = /stays here: (\S+\.mdj)/.exec(notices!)!
  assert.match(readFileSync(lasting, 'utf8'), /Robot/)
  // Only the first window's own copy is gone. The damaged one stays although its window was
  // closed, and the last two still belong to open windows.
  assert.deepEqual([foreign, damaged, whole, unseen].map(existsSync), [false, true, true, true])
  await third.close()
  assert.equal(existsSync(whole), false)
})
