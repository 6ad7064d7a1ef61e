/*
 * Plays several starts of the program over one store, to see which extensions are left out after
 * failures and when they are allowed again.
 */
import assert from 'node:assert/strict'
import path from 'node:path'
import test from 'node:test'
import { LeftOutExtensions } from 'tessaly/main-process/left-out-extensions.js'
import { StoreFile } from 'tessaly/platform/store.js'
import { temporaryFolder } from '../support/driver.js'

const store = new StoreFile(path.join(temporaryFolder(), 'store.json'))
const start = () => new LeftOutExtensions(store)
const leftOut = () => ['a', 'b', 'c'].filter(name => start().has(name)).join('')

test('the one that was starting is left out, then all that had begun, until a window works without them', () => {
  start().suspect(new Set(['a', 'b']), 'b')
  assert.equal(leftOut(), 'b')
  // After this second failure a is out too, since it had begun; b stays out from before.
  start().suspect(new Set(['a', 'c']), 'c')
  assert.equal(leftOut(), 'abc')

  const program = start()
  program.works(new Set(['a'])) // another window had begun before
  assert.equal(leftOut(), 'a')
  program.works(new Set())
  assert.equal(leftOut(), '')
  assert.ok(program.has('a'), 'its further windows go on without them')
})
