/*
 * Kills a program while text is being typed and checks what the next start brings back. The stage
 * runs as a child process with the same data folder, and between its end and the new start a
 * command-line export must leave the backups alone. The program started after that is shared by
 * the tests, which depend on their order: the first ends with one window, the second crashes its
 * page, and the third saves it and expects no copy to remain.
 */
import assert from 'node:assert/strict'
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { StoreFile, storeFileIn } from 'tessaly/platform/store.js'
import { type Driver, eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
// The child processes inherit this variable, so they and the program below work on the same
// backups.
process.env.TESSALY_DATA = folder

const ended = spawn(process.execPath, [path.join(import.meta.dirname, 'crash-stage.js')], { stdio: 'pipe' })
// The stage prints once its windows are ready, so the first output is the moment to end it.
await once(ended.stdout, 'data')
ended.kill('SIGTERM')
// An exit by signal has no code, hence the null. A program that caught the signal and exited by
// itself would give a number instead.
assert.deepEqual(await once(ended, 'exit'), [null, 'SIGTERM'], 'a loop in a shell has to know')

// A run from the command line in between leaves the backup alone, and isn't what the user worked on.
const model = path.join(folder, 'model.mdj')
copyFileSync('app/resources/templates/Default.mdj', model)
const program = path.resolve('app/src/main-process/main.js')
// This blocks until the run is over and throws if it fails, so the store is read after everything
// has been written.
execFileSync(process.execPath, [program, 'image', model], { cwd: folder })
assert.equal(new StoreFile(storeFileIn(folder)).get('__working_filename'), null)

const main = await startProgram(model)
const { shell } = main.window
const copies = () => readdirSync(folder).filter(name => name.startsWith('__backup'))

const look = (window: Driver) =>
  window.run(() => [
    document.title,
    app.project.getProject().name,
    app.project.getProject().documentation,
    app.project.getFilename(),
    document.querySelector('.toast-item.error')?.textContent,
  ])

test('after a signal each window comes back with what was typed, and the file to open has its own', async () => {
  // Two windows come from the backups and one from the file given at the start.
  assert.equal(shell.windows.size, 3)
  const others = [nextWindow(1), nextWindow(2)]
  const looks = [look(main), ...others.map(async each => look(await each))] // at once: notices soon vanish
  const [first, second, third] = await Promise.all(looks)
  const notice = 'App was unexpectedly terminated. Auto backup file has loaded.'
  const recovered = (name: string) => ['• Tessaly', name, `All about ${name}`, null, notice]
  // Either backup may open first, so the two are sorted: their texts differ first in the name, and
  // Dear comes before Precious.
  assert.deepEqual([first, second].toSorted(), [recovered('Dear'), recovered('Precious')])
  assert.equal(third[3], model)
  // With these closed, the main window is the last one, as the next test expects.
  for (const each of others) await (await each).close()
})

test('changes are copied by themselves, and a page that crashes comes back with them, alone', async () => {
  await main.run(() => app.engine.setProperty(app.project.getProject(), 'name', 'More precious'))
  // The copy has to hold the change before the page crashes, or there would be nothing to come
  // back.
  await eventually(() => assert.match(readFileSync(path.join(folder, '__backup.mdj'), 'utf8'), /More/))
  main.window.page.tell('Page.crash')
  for (const answer of ['Close', 'Save', 'Start Again']) await main.answer(answer) // nothing there can save
  await eventually(async () =>
    assert.equal(await main.run(() => app.project.getProject().name), 'More precious'),
  )
  assert.equal(shell.windows.size, 1)
})

test('a copy ends when its project is saved or closed, and then nothing comes back', async () => {
  await main.key('Control+n')
  await eventually(() => assert.equal(shell.windows.size, 2))
  const second = await nextWindow()
  assert.equal(await second.run(() => app.project.getProject().name), 'Untitled')
  await second.close()
  // The second window was never changed, so closing it leaves behind no copy. The one here belongs
  // to the first window.
  assert.deepEqual(copies(), ['__backup.mdj'])
  await main.run(
    async file => {
      const { backUp } = await import('tessaly/wiring/backup.js')
      // The backup is started but not awaited, so the project is saved while the copy is still
      // under way. A copy that ends late must not remain after the save.
      const copied = backUp()
      app.project.save(file)
      await copied
    },
    path.join(folder, 'saved.mdj'),
  )
  // Both the files and the entry in the store have to be gone, as either could bring the project
  // back.
  assert.deepEqual([copies(), shell.store.get('__backup_filename')], [[], null])
})
