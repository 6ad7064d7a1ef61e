import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { startProgram, temporaryFolder } from '../support/driver.js'
import { hangUntil, install } from './hang-until.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const copy = path.join(folder, '__backup.mdj')
writeFileSync(copy, '{"_type": "Project", "_id": "p", "name": "Precious"}')
writeFileSync(path.join(folder, 'store.json'), JSON.stringify({ __backup_filename: copy }))
install(folder, {
  fine: 'export const init = () => {}',
  hangs: `export const init = () => app.project.on('projectLoaded', () => {
    console.log('Forever')
    while (true);
  })`,
})

test('when an extension hangs later in the start, all are left out, and unsaved work comes back', async () => {
  hangUntil('close')
  const window = await startProgram()
  const seen = await window.run(() => [app.project.getProject().name, app.extensionLoader.leftOut])
  assert.deepEqual(seen, ['Precious', ['fine', 'hangs']])
})
