import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { StoreFile, storeFileIn } from 'tessaly/platform/store.js'
import { startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const extensions = {
  fine: "export const init = () => app.commands.register('fine:fine', () => {})",
  hangs: "export function init() { console.log('Forever'); while (true); }",
}
for (const [name, text] of Object.entries(extensions)) {
  const place = path.join(folder, 'extensions/user', name)
  mkdirSync(place, { recursive: true })
  writeFileSync(path.join(place, 'main.js'), text)
}

function hangUntil(end: 'close' | 'crash'): void {
  const stage = path.join(import.meta.dirname, 'hanging-stage.js')
  const { status, stderr } = spawnSync(process.execPath, [stage, end], { encoding: 'utf8', timeout: 60_000 })
  assert.equal(status, 0, stderr)
}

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
  assert.deepEqual(seen.slice(0, 3), [true, 'enabled', 'startFailed'])
  assert.match(String(seen[3]), /"hangs" kept the last start from going on/)
  const { store } = window.window.shell
  await store.save()
  assert.equal(
    new StoreFile(storeFileIn(folder)).get('__left_out_extensions'),
    null,
    'and tried again after it',
  )
})
