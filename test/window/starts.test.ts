/*
 * Starts the program with several wanted windows, hands further starts over to it, and reloads and
 * restarts it. The data folder is what connects the starts: the address of the socket is derived
 * from it, so it must be set before anything is started. The windows opened by the first test are
 * used by the second.
 */
import assert from 'node:assert/strict'
import { copyFileSync, existsSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { reopening, wantedWindows } from 'tessaly/main-process/wanted-windows.js'
import { firstOrHandOver } from 'tessaly/platform/first-start.js'
import { socketAddress } from 'tessaly/platform/system.js'
import { type Driver, eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const template = path.resolve('samples/loans.mdj')
const [first, second, third] = ['a.mdj', 'b.mdj', 'c.mdj'].map(name => path.join(folder, name))
for (const file of [first, second, third]) copyFileSync('app/resources/templates/Default.mdj', file)

const windows: Driver[] = []
const projects = () =>
  Promise.all(windows.map(each => each.run(() => app.project.getFilename() ?? app.project.getProject().name)))

test('files opened at the same moment all open, also while the program starts anew', async () => {
  const starting = startProgram(reopening([{ fileToOpen: first }, { template }]))
  // Once the socket exists a second start can reach the first, which is still busy opening its own
  // windows.
  await eventually(() => assert.ok(existsSync(socketAddress(folder))))
  // The callback must not be called here, since another start is already there. False means that
  // the files were handed over.
  assert.equal(await firstOrHandOver(folder, [{ fileToOpen: second }], assert.fail), false)
  windows.push(await starting)
  await eventually(() => assert.equal(windows[0].window.shell.windows.size, 3))
  windows.push(await nextWindow(1), await nextWindow(2))
  assert.deepEqual(await projects(), [first, 'Loans', second])
})

test('what starts again comes back with the projects that were on the screen', async () => {
  const [main, other] = windows
  await main.run(file => void app.project.load(file), third)
  for (const each of [main, other]) {
    await each.run(() => {
      // This mark disappears with the old page. Without it the check below could succeed before
      // the reload has begun.
      Object.assign(globalThis, { isOld: true })
      app.commands.execute('debug:reload')
    })
    const isBack = () =>
      !('isOld' in globalThis) &&
      document.getElementById('main-view') &&
      !document.getElementById('splash-screen')
    await eventually(async () => assert.ok(await each.run(isBack)))
  }
  assert.deepEqual(await projects(), [third, 'Loans', second])

  const { shell } = main.window
  // Catches the arguments for the new process in place of starting one, so that they can be read
  // back below.
  const relaunched = new Promise<string[]>(resolve => (shell.relaunch = (...values) => resolve(values)))
  await main.run(() => void app.commands.execute('application:reload'))
  const again = wantedWindows(await relaunched)
  assert.deepEqual(
    again.map(each => each.fileToOpen ?? each.template),
    [third, template, second],
  )
})

test('a start that comes while the last window closes gets its window', async () => {
  const start = (fileToOpen: string) => firstOrHandOver(folder, [{ fileToOpen }], assert.fail)
  await start(first)
  const { window } = await nextWindow()
  const { frame, page } = window
  for (const each of [page, frame]) await each.evaluate('mayLeave = true')
  // From now on nothing can be evaluated in this frame, as in a window about to go. The second
  // file must wait for a new window, which comes after the close.
  frame.evaluate = () => Promise.reject(new Error('It is closing, and opens no other one.'))
  assert.equal(await start(second), false)
  frame.tell('Page.close')
  assert.equal(await (await nextWindow()).run(() => app.project.getFilename()), second)
})
