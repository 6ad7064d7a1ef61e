import assert from 'node:assert/strict'
import { statSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { firstOrHandOver } from 'tessaly/platform/first-start.js'
import { temporaryFolder } from '../support/driver.js'

test('later starts hand over where only the user can enter, however long the way is', async () => {
  const folder = path.join(temporaryFolder(), 'long'.repeat(30))
  const received: unknown[] = []
  const start = (message: string) => firstOrHandOver(folder, message, later => received.push(later))
  assert.deepEqual([await start('first'), await start('second')], [true, false])
  assert.deepEqual(received, ['second'])
  if (process.platform !== 'win32') assert.equal(statSync(path.join(folder, 'run')).mode & 0o777, 0o700)
})
