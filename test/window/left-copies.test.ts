/** Copies of unsaved work that come back with losses, or not at all. */
import assert from 'node:assert/strict'
import { existsSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const at = (name: string) => path.join(folder, name)
const [foreign, damaged] = [at('__backup.mdj'), at('__backup-2.mdj')]
const robot = { _type: 'Robot', _id: 'r', _parent: { $ref: 'p' }, name: 'Precious' }
writeFileSync(
  foreign,
  JSON.stringify({ _type: 'Project', _id: 'p', name: 'Factory', ownedElements: [robot] }),
)
writeFileSync(damaged, '{"_type": "Project", ')
writeFileSync(
  at('store.json'),
  JSON.stringify({ __backup_filename: foreign, '__backup_filename-2': damaged }),
)

const main = await startProgram()
const { shell } = main.window

test('a copy tells what it has lost, and saving it asks', async () => {
  const notices = await main.run(() => document.querySelector('#toast-holder')!.textContent)
  assert.match(notices!, /can't be used here: Robot \(1\)/)
  const saving = main.run(file => app.commands.execute('project:save', file), at('factory.mdj'))
  await main.answer('Cancel')
  assert.equal(await saving, null)
})

test('a copy that nobody can read stays, and the user hears where', async () => {
  await eventually(() => assert.equal(shell.windows.size, 2))
  const [, second] = shell.windows
  await eventually(async () => {
    const box = await second.frame.evaluate(`document.querySelector('dialog')?.textContent`)
    assert.ok(box?.includes(damaged))
  })
  await second.inFrame('cancelBoxes')
  const other = await nextWindow()
  for (const window of [main, other]) {
    await window.run(async () => {
      const { backUp } = await import('tessaly/wiring/backup.js')
      app.engine.setProperty(app.project.getProject(), 'name', 'Changed')
      await backUp()
    })
    await window.close()
  }
  assert.deepEqual([foreign, damaged].map(existsSync), [true, true])
})
