/*
 * Checks that `StoreFile` merges its changes into what the file holds by then, and that unreadable
 * content counts as empty, with one error reported.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { StoreFile } from 'tessaly/platform/store.js'
import { errorsOf } from '../support/console.js'
import { temporaryFolder } from '../support/driver.js'

test('two programs on one store keep what the other one wrote', async () => {
  const file = path.join(temporaryFolder(), 'new/store.json')
  const first = new StoreFile(file)
  first.set('old', 'x')
  await first.save()
  // Created before colour is written, so its later save must keep a value it was never given.
  const second = new StoreFile(file)
  first.set('colour', 'red')
  await first.save()
  second.set('size', '3')
  second.set('old', null)
  await second.save()
  first.set('toString', 'a legal name')
  // Left pending on purpose: `saveAtOnce` must have written when it returns, for the file is read
  // right after it.
  void first.save()
  first.saveAtOnce()
  assert.deepEqual(new StoreFile(file).all(), { colour: 'red', size: '3', toString: 'a legal name' })
})

test('a damaged store is no reason not to start', () => {
  const file = path.join(temporaryFolder(), 'store.json')
  writeFileSync(file, '{"half":')
  assert.equal(errorsOf(() => assert.deepEqual(new StoreFile(file).all(), {})).length, 1)
})
