/*
 * Checks that `temporaryProfile` works below a private parent folder, clears old leftovers there,
 * and avoids the parent once it is a link. Each step builds on the folders left by the one before.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, renameSync, statSync, symlinkSync, utimesSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { temporaryProfile } from 'tessaly/platform/temporary-profile.js'
import { temporaryFolder } from '../support/driver.js'

const skip = process.platform === 'win32' && 'needs a POSIX system'

test('profiles lie where only the user can enter, and nothing is deleted through a link', { skip }, () => {
  process.env.TMPDIR = temporaryFolder()
  const own = path.dirname(temporaryProfile())
  assert.equal(statSync(own).mode & 0o777, 0o700)
  const [old, young] = ['browser-old', 'browser-young'].map(name => path.join(own, name))
  for (const folder of [old, young]) mkdirSync(folder)
  // Dated to 1970, so it counts as old; the other keeps the present time.
  utimesSync(old, 0, 0)
  const elsewhere = `${own}.precious`
  renameSync(own, elsewhere)
  symlinkSync(elsewhere, own)
  assert.notEqual(path.dirname(temporaryProfile()), own)
  assert.ok(existsSync(old))
  renameSync(own, `${own}.link`)
  renameSync(elsewhere, own)
  // The real folder is back in place, so now the old leftover goes.
  temporaryProfile()
  assert.deepEqual([existsSync(old), existsSync(young)], [false, true])
})
