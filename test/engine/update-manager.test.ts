/*
 * Plays the host's messages to the update manager and checks the state, the stored data and the
 * events that follow, then the mark on the extensions button. Modules are evaluated in the order
 * of their imports, so the fake host comes first, before the manager's module can look for a host.
 */
import '../support/fake-host.js'

import assert from 'node:assert/strict'
import test from 'node:test'
import { UpdateManager } from 'tessaly/engine/update-manager.js'
import { fromHost } from '../support/fake-host.js'

test('the state of an update follows the host', () => {
  const updates = new UpdateManager()
  const heard: unknown[] = []
  for (const event of ['update-available', 'update-not-available', 'download-progress', 'update-error']) {
    // Reading the state inside the listener shows that it changes before the event goes out. An
    // error leaves it at downloading.
    updates.on(event, value => heard.push([event, value, updates.state]))
  }
  const info = { version: '2.0.0', releaseDate: '2030-01-01' }
  fromHost('autoUpdater:update-available', info)
  fromHost('autoUpdater:download-progress', { percent: 7 })
  fromHost('autoUpdater:error', 'No network')
  assert.deepEqual(heard, [
    ['update-available', info, 'available'],
    ['download-progress', { percent: 7 }, 'downloading'],
    ['update-error', 'No network', 'downloading'],
  ])
  assert.deepEqual([updates.updateInfo, updates.progress], [info, { percent: 7 }])
  fromHost('autoUpdater:update-downloaded', info)
  assert.equal(updates.state, 'ready')
  fromHost('autoUpdater:update-not-available', info)
  assert.equal(updates.state, 'no-update')
})

test('outdated extensions mark their button', async () => {
  const marks: unknown[] = []
  const button = { classList: { toggle: (...mark: unknown[]) => marks.push(mark) } }
  Object.assign(globalThis, { document: { getElementById: () => button } })
  const updates = new UpdateManager()
  await updates.checkExtensionUpdates()
  const extensions = new Map([
    ['a', {}],
    ['b', { installInfo: { updateAvailable: true } }],
  ])
  updates.extensionManager = { extensions, downloadRegistry: async () => {} }
  await updates.checkExtensionUpdates()
  updates.extensionManager.downloadRegistry = () => Promise.reject('offline')
  await updates.checkExtensionUpdates()
  // Three checks give one mark: without an extension manager, or when the registry can't be
  // fetched, the button is left alone and the promise still resolves.
  assert.deepEqual(marks, [['selected', true]])
})
