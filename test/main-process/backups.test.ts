/*
 * Tests the backup copies of unsaved work with real files in one temporary folder. A killed
 * program is imitated by building a second Backups over the same store file, which then has only
 * what reached the disk. The folder is shared, so whatever a test leaves behind is there for the
 * next one.
 */
import assert from 'node:assert/strict'
import {
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmdirSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import test from 'node:test'
import { Backups } from 'tessaly/main-process/backups.js'
import { StoreFile } from 'tessaly/platform/store.js'
import { errorsOf } from '../support/console.js'
import { temporaryFolder } from '../support/driver.js'

const folder = temporaryFolder()
const at = (name: string) => path.join(folder, name)
const start = () => new Backups(new StoreFile(at('store.json')), folder)

/** What windows would find if the program had just been killed. */
const findLeft = () =>
  start()
    .openLeft()
    .map(copy => readFileSync(copy.left!, 'utf8'))

test('each window has a copy, for its user alone, until its work is saved', async () => {
  const backups = start()
  const [first, second] = [backups.open(), backups.open()]
  // The second window writes first and gets the first name: names are given out on writing, not on
  // opening.
  assert.equal(await second.write('two'), at('__backup.mdj'))
  assert.deepEqual(findLeft(), ['two'])
  assert.equal(await first.write('one'), at('__backup-2.mdj'))
  assert.equal(statSync(at('__backup-2.mdj')).mode & 0o077, 0)
  assert.deepEqual(findLeft(), ['two', 'one'])

  writeFileSync(at('new'), 'saved')
  // From here the copy leads to the new file. Once that is renamed into its place, nothing is
  // found under the old path, and the work counts as saved even before end().
  await first.leadTo(at('new'))
  assert.deepEqual(findLeft(), ['two', 'saved'], 'the new file is whole, but not in its place yet')
  renameSync(at('new'), at('project.mdj'))
  assert.deepEqual(findLeft(), ['two'])
  first.end()
  second.end()
  await backups.store.save()
  assert.deepEqual(findLeft(), [])
})

test('a copy that is still being written when its work is saved never comes back', async () => {
  const backup = start().open()
  const writing = backup.write('old')
  backup.end()
  assert.equal(await writing, null)
  backup.end(7) // the window has made so many, and the last one is still on its way
  assert.equal(await backup.write('older', 7), null)
  backup.isShown = false // the page is about to go
  assert.equal(await backup.write('last', 8), null)
  await backup.backups.store.save()
  assert.deepEqual(findLeft(), [])
  assert.equal(existsSync(at('__backup.mdj')), false)
})

test('a copy that can no longer be removed keeps nothing from being saved, and never comes back', async () => {
  const backup = start().open()
  const file = (await backup.write('old'))!
  rmSync(file)
  // A folder in the file's place makes the removal fail. The file that appears there later must
  // not be offered, as its record is gone.
  mkdirSync(file)
  errorsOf(() => backup.end())
  await backup.backups.store.save()
  rmdirSync(file)
  writeFileSync(file, 'old')
  assert.deepEqual(findLeft(), [])
  rmSync(file)
})

test('what a program on another machine keeps stays with it as long as that gives signs of life', async () => {
  const records = new StoreFile(at('store.json'))
  const file = (await start().open().write('elsewhere'))!
  records.set('__backup_program', JSON.stringify({ machine: ['elsewhere'], number: process.pid }))
  await records.save()
  assert.deepEqual(findLeft(), [])
  assert.notEqual(await start().open().write('here'), file)
  // A file time this far back means that the other program has stopped giving signs of life.
  utimesSync(file, new Date(0), new Date(0))
  assert.deepEqual(findLeft(), ['elsewhere', 'here'])
})

test('what a machine that broke down has left comes back at once, whoever has the same number now', async t => {
  const file = (await start().open().write('before'))!
  const records = new StoreFile(at('store.json'))
  // The ending is empty for __backup.mdj and "-2" for __backup-2.mdj, and the key of the program's
  // record ends likewise.
  const ending = /backup(.*)\.mdj/.exec(file)![1]
  // The parent process surely runs, so the number alone can't show that the writer is gone.
  const program = JSON.stringify({ machine: [os.hostname()], number: process.ppid })
  records.set(`__backup_program${ending}`, program)
  await records.save()
  assert.ok(!findLeft().includes('before'), 'it may still run')
  t.mock.method(os, 'uptime', () => 60)
  const before = new Date(Date.now() - 120_000)
  // The file was last touched 120 seconds ago, but the machine has run for only 60, so its writer
  // can't be running any more.
  utimesSync(file, before, before)
  assert.ok(findLeft().includes('before'))
})
