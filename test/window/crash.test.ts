import assert from 'node:assert/strict'
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, readdirSync } from 'node:fs'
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
const copies = () => readdirSync(folder).filter(name => name.startsWith('__backup'))

async function assertRecovered(window: Driver, project: string): Promise<void> {
  const [title, name, file, notice] = await window.run(() => [
    document.title,
    app.project.getProject().name,
    app.project.getFilename(),
    document.querySelector('.toast-item.error')?.textContent,
  ])
  const expected = 'App was unexpectedly terminated. Auto backup file has loaded.'
  assert.deepEqual([title, name, file, notice], ['• Tessaly', project, null, expected])
}

test('the next start brings back what each window had backed up', async () => {
  await assertRecovered(main, 'Precious')
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  await assertRecovered(await nextWindow(), 'Dear')
  assert.equal(store.get('__working_filename'), null, 'the exported file is not what the user worked on')
})

test('so does a page that crashes afterwards', async () => {
  const other = await nextWindow()
  main.window.page.tell('Page.crash')
  await main.answer('Start Again')
  await eventually(() => assertRecovered(main, 'Precious'))
  await other.close()
})

test('a copy ends when its project is saved or closed, and then nothing comes back', async () => {
  await main.key('Control+n')
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  const second = await nextWindow()
  assert.equal(await second.run(() => app.project.getProject().name), 'Untitled')
  await second.close()
  assert.deepEqual(copies(), ['__backup.mdj'])
  await main.run(
    async file => {
      const { backUp } = await import('tessaly/wiring/backup.js')
      app.project.save(file)
      await backUp()
    },
    path.join(folder, 'saved.mdj'),
  )
  assert.deepEqual([copies(), store.get('__backup_filename')], [[], null])
})
