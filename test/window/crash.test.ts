import assert from 'node:assert/strict'
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { type Driver, eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder

const killed = spawn(process.execPath, [path.join(import.meta.dirname, 'crash-stage.js')], { stdio: 'pipe' })
await once(killed.stdout, 'data')
killed.kill('SIGKILL')

// A run from the command line in between leaves the backup alone.
const model = path.join(folder, 'model.mdj')
copyFileSync('app/resources/templates/Default.mdj', model)
const program = path.resolve('app/src/main-process/main.js')
execFileSync(process.execPath, [program, 'image', model], { cwd: folder })

const main = await startProgram()
const { store } = main.window.shell
const record = () => store.get('__backup_filename')

async function assertRecovered(window: Driver): Promise<void> {
  const [title, name, file, notice] = await window.run(() => [
    document.title,
    app.project.getProject().name,
    app.project.getFilename(),
    document.querySelector('.toast-item.error')?.textContent,
  ])
  const expected = 'App was unexpectedly terminated. Auto backup file has loaded.'
  assert.deepEqual([title, name, file, notice], ['• Tessaly', 'Precious', null, expected])
}

test('the next start brings back what was backed up last', async () => {
  await assertRecovered(main)
  assert.equal(store.get('__working_filename'), null, 'the exported file is not what the user worked on')
})

test('so does a page that crashes afterwards', async () => {
  main.window.page.tell('Page.crash')
  await main.answer('Start Again')
  await nextWindow()
  await assertRecovered(main)
})

test('only the window that owns the backup takes its record away', async () => {
  await main.key('Control+n')
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  const second = await nextWindow()
  assert.equal(await second.run(() => app.project.getProject().name), 'Untitled')
  await second.close()
  assert.equal(record(), path.join(folder, '__backup.mdj'))
  await main.close()
  assert.equal(record(), null)
})
