/**
 * A program that an extension holds up at its start: its user closes the window, which doesn't answer. With "crash" the
 * page ends before that, as when the extension takes all memory, and the user starts it again.
 */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { Shell } from 'tessaly/platform/shell.js'
import { Driver, eventually, nextWindow, startModule } from '../support/driver.js'

const crashes = process.argv.includes('crash')
void startModule('app/src/main-process/main.js')
await eventually(() => assert.equal(Shell.running?.windows.size, 1))
const [window] = Shell.running!.windows
while ((await once(window, 'console'))[1] !== 'Forever');
if (crashes) {
  window.page.tell('Page.crash')
  await new Driver(window).answer('Start Again')
  await nextWindow()
  await eventually(() => assert.equal(Shell.running!.store.get('__left_out_extensions'), null))
  process.exit(0)
}
await sleep(6000) // people wait for a while, and then the start would go on at once if the page were only interrupted
window.options.hidden = false // nobody is asked about a hidden one
window.mayClose = () => true
const closing = window.close()
await new Driver(window).answer('Close')
assert.ok(await closing)
