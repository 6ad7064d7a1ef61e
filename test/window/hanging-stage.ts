/** A program that an extension holds up at its start: its user closes the window, which doesn't answer. */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { Shell } from 'tessaly/platform/shell.js'
import { Driver, eventually, startModule } from '../support/driver.js'

void startModule('app/src/main-process/main.js')
await eventually(() => assert.equal(Shell.running?.windows.size, 1))
const [window] = Shell.running!.windows
while ((await once(window, 'console'))[1] !== 'Forever');
window.options.hidden = false // nobody is asked about a hidden one
const closing = window.close()
await new Driver(window).answer('Close')
assert.ok(await closing)
