/*
 * Drives the watch over a hanging page by hand: the timer, the log and the exit are replaced, and
 * the test calls the timer's action itself.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { EventEmitter } from 'tessaly/core/event-emitter.js'
import type { Application } from 'tessaly/main-process/application.js'
import { sendToWindow } from 'tessaly/main-process/window-request.js'

test('a request whose page hangs for a minute before it is ready ends, and names the extensions', async t => {
  let passTenSeconds!: () => void
  t.mock.method(globalThis, 'setInterval', (action: () => void) => {
    passTenSeconds = action
    return { unref() {} }
  })
  const lines: string[] = []
  t.mock.method(console, 'log', (line: string) => lines.push(line))
  t.mock.method(process, 'exit', () => assert.fail('ended'))
  let answer: unknown = 0
  const page = { evaluate: async () => answer }
  const native = Object.assign(new EventEmitter(), { page })
  const window = { native, startingExtension: null, begunExtensions: new Set(['fine', 'hangs']) }
  const application = { openWindow: () => Object.assign(new EventEmitter(), window) }
  sendToWindow(application as unknown as Application, {}, 'cli:image', [])
  // Twenty passes are over three minutes, but the page answers each time, so nothing ends. The
  // pause lets every answer arrive.
  for (let times = 0; times < 20; times++) {
    passTenSeconds()
    await new Promise(setImmediate)
  }
  answer = new Promise(() => {})
  // Now the answer stays pending: six passes are borne, and the seventh ends the program.
  for (let times = 0; times < 6; times++) passTenSeconds()
  assert.throws(passTenSeconds, /ended/)
  assert.match(lines.join(), /^\[Error\] .*: fine, hangs$/)
})
