/*
 * Checks that a second start passes its message to the first, or takes its place once that has
 * ended, and that lost output streams cause no faults. The last two tests run a separate process,
 * since an ending program cannot be played within the test's own.
 */
import assert from 'node:assert/strict'
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { statSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { firstOrHandOver } from 'tessaly/platform/first-start.js'
import { temporaryFolder } from '../support/driver.js'

test('later starts hand over where only the user can enter, however long the way is', async () => {
  // Adds 120 characters, more than the address of a Unix socket can hold.
  const folder = path.join(temporaryFolder(), 'long'.repeat(30))
  const received: unknown[] = []
  const start = (message: string) => firstOrHandOver(folder, message, later => received.push(later))
  assert.deepEqual([await start('first'), await start('second')], [true, false])
  assert.deepEqual(received, ['second'])
  if (process.platform !== 'win32') assert.equal(statSync(path.join(folder, 'run')).mode & 0o777, 0o700)
})

test('a start that comes while the program is ending waits for its end, and goes on itself', async () => {
  const folder = temporaryFolder()
  const ending = `
    import { firstOrHandOver } from 'tessaly/platform/first-start.js'
    const end = () => setTimeout(() => process.stdout.write('ended', () => process.exit()), 2000)
    await firstOrHandOver(${JSON.stringify(folder)}, '', () => (console.log('asked'), end(), false))
    console.log('first')
    setInterval(() => {}, 1000)`
  const earlier = spawn(process.execPath, ['--input-type=module', '-e', ending], { stdio: 'pipe' })
  let said = ''
  earlier.stdout.on('data', text => (said += text))
  // Ensures that the child is first before the second start begins.
  await once(earlier.stdout, 'data')
  assert.equal(await firstOrHandOver(folder, '', assert.fail), true)
  // `ended` must already be there when the second start goes on.
  assert.equal(said, 'first\nasked\nended')
})

test('a terminal that is gone is no fault', async () => {
  const program = `import { surviveFaults } from 'tessaly/platform/first-start.js'
    let faults = 0
    process.on('uncaughtExceptionMonitor', () => faults++)
    surviveFaults()
    setInterval(() => console.log('Hello'), 10)
    setTimeout(() => process.exit(Math.min(faults, 99)), 500)`
  const child = spawn(process.execPath, ['--input-type=module', '--eval', program])
  // Closes the reading ends, so the child's output meets a broken pipe.
  child.stdout.destroy()
  child.stderr.destroy()
  assert.deepEqual(await once(child, 'exit'), [0, null])
})
