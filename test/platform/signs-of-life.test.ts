/*
 * Checks when `takeFolder` may claim a folder, judged by a mark file that names a machine and a
 * process number and whose modification time is the last sign of life. The check after the loop
 * relies on the last case having taken the folder.
 */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { utimesSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { takeFolder, thisProgram } from 'tessaly/platform/signs-of-life.js'
import { temporaryFolder } from '../support/driver.js'

test('a folder stays with its program as long as that may run, on this machine or on another one', () => {
  const folder = temporaryFolder()
  const mark = path.join(folder, 'used-by.json')
  const { machine } = JSON.parse(thisProgram)
  // `spawnSync` returns after the child has exited, so this is the number of an ended process.
  const ended = spawnSync(process.execPath, ['--version']).pid
  // The last case shares just one entry of the machine list, which is enough to count as this
  // machine.
  const cases: [string, string[], number, number, boolean][] = [
    ['another machine', ['elsewhere'], ended, 1, false],
    ['another machine, silent for long', ['elsewhere'], ended, 10, true],
    ['a program that runs here', machine, process.ppid, 1, false],
    ['one that has ended here', machine, ended, 1, true],
    ['the same, and the machine has another name now', ['before', machine.at(-1)], ended, 1, true],
  ]
  for (const [name, machine, number, minutes, isFree] of cases) {
    writeFileSync(mark, JSON.stringify({ machine, number }))
    const lastSign = new Date(Date.now() - minutes * 60_000)
    utimesSync(mark, lastSign, lastSign)
    assert.equal(takeFolder(folder), isFree, name)
  }
  assert.equal(takeFolder(folder), true, 'its own')
  writeFileSync(mark, '{}')
  assert.equal(takeFolder(folder), true, 'nobody can tell whose')
})
