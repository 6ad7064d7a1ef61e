/*
 * Checks what happens when an extension hangs after its `init` has returned, so that it can't be
 * told which one it was. Each round ends a hanging program in another process and reads the store
 * it left; the last start, in this process, then works with the store of the second round.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { StoreFile, storeFileIn } from 'tessaly/platform/store.js'
import { startProgram, temporaryFolder } from '../support/driver.js'
import { hangUntil, install } from './hang-until.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const copy = path.join(folder, '__backup.mdj')
writeFileSync(copy, '{"_type": "Project", "_id": "p", "name": "Precious"}')
const hang = "() => { console.log('Forever'); while (true); }"

test('when an extension hangs later in the start or soon after it, all are left out, and unsaved work comes back', async () => {
  for (const begin of [
    `app.project.on('projectLoaded', ${hang})`,
    `app.on('app-ready', () => setTimeout(${hang}, 2000))`,
  ]) {
    // Each round begins with a new store that knows only the copy, so nothing left out in the
    // round before counts.
    writeFileSync(storeFileIn(folder), JSON.stringify({ __backup_filename: copy }))
    install(folder, { fine: 'export const init = () => {}', hangs: `export const init = () => ${begin}` })
    hangUntil('close')
    // Read anew from the file, as another process has written it.
    const store = new StoreFile(storeFileIn(folder))
    assert.equal(JSON.parse(store.get('__left_out_extensions')!).length, 2, begin)
  }
  const window = await startProgram()
  const seen = await window.run(() => [app.project.getProject().name, app.extensionLoader.leftOut])
  assert.deepEqual(seen, ['Precious', ['fine', 'hangs']])
})
