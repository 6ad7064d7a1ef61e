/*
 * Checks that a start which an extension held up leads to a next start without that extension.
 * `hangUntil` runs the held-up program in a process of its own, which shares the data folder
 * through the environment, and what it leaves in the store decides how the program started here
 * begins.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { eventually, startProgram, temporaryFolder } from '../support/driver.js'
import { hangUntil, install } from './hang-until.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
// "Forever" is the sign the other program waits for before it closes or crashes the window.
install(folder, {
  fine: "export const init = () => app.commands.register('fine:fine', () => {})",
  hangs: "export function init() { console.log('Forever'); while (true); }",
})

test('a window that an extension made crash starts again without it', () => hangUntil('crash'))

test('an extension that hangs at the start is left out of the next one, which says so', async () => {
  hangUntil('close')
  const window = await startProgram()
  const seen = await window.run(async () => {
    const { extensionManager } = await import('tessaly/extensibility/extension-manager.js')
    const statusOf = (name: string) => extensionManager.extensions.get(name)?.installInfo?.status
    const notice = document.querySelector('.toast-item.warning')?.textContent
    return [Boolean(app.commands.commands['fine:fine']), statusOf('fine'), statusOf('hangs'), notice]
  })
  // Only the extension that hung is left out; the other one has run and registered its command.
  assert.deepEqual(seen.slice(0, 3), [true, 'enabled', 'startFailed'])
  assert.match(String(seen[3]), /"hangs" may have kept the last start from going on/)
  const { store } = window.window.shell
  await eventually(() => assert.equal(store.get('__left_out_extensions'), null, 'and tried again after it'))
})
