import assert from 'node:assert/strict'
import { copyFileSync, existsSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { firstOrHandOver } from 'tessaly/platform/first-start.js'
import { socketAddress } from 'tessaly/platform/system.js'
import { eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
process.env.TESSALY_DATA = folder
const [first, second] = ['a.mdj', 'b.mdj'].map(name => path.join(folder, name))
for (const file of [first, second]) copyFileSync('app/resources/templates/Default.mdj', file)

test('files opened at the same moment all open', async () => {
  const starting = startProgram(first)
  await eventually(() => assert.ok(existsSync(socketAddress(folder))))
  assert.equal(await firstOrHandOver(folder, { fileToOpen: second }, assert.fail), false)
  const main = await starting
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  for (const [window, file] of [
    [main, first],
    [await nextWindow(), second],
  ] as const)
    assert.equal(await window.run(() => app.project.getFilename()), file)
})
