import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import {
  chmodSync,
  lstatSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { after, test } from 'node:test'
import { files } from 'tessaly/platform/files.js'

const skip = process.platform === 'win32' && 'needs a POSIX system'
const folder = mkdtempSync(path.join(os.tmpdir(), 'files-'))
const file = path.join(folder, 'project.mdj')
after(() => rmSync(folder, { recursive: true }))

test('an old file stays whole when there is no room for the new one', { skip }, () => {
  writeFileSync(file, 'old')
  const write = `import('tessaly/platform/files.js').then(({ files }) => files.write(process.argv[1], 'new'.repeat(1e6)))`
  const limited = `ulimit -f 100; exec "$0" "$@"`
  const { status } = spawnSync('sh', ['-c', limited, process.execPath, '-e', write, file], {
    cwd: import.meta.dirname,
  })
  assert.notEqual(status, 0)
  assert.equal(readFileSync(file, 'utf8'), 'old')
  assert.deepEqual(readdirSync(folder), ['project.mdj'], 'nothing is left beside it')
})

test('a file behind a link is replaced, not the link', { skip }, () => {
  const link = path.join(folder, 'link.mdj')
  symlinkSync(file, link)
  files.write(link, 'newer')
  assert.equal(readFileSync(file, 'utf8'), 'newer')
  assert.ok(lstatSync(link).isSymbolicLink())
})

test('a write-protected file is not replaced', { skip }, () => {
  const own = path.join(folder, 'protected.mdj')
  writeFileSync(own, 'old', { mode: 0o444 })
  chmodSync(folder, 0o777)
  const isRoot = process.geteuid!() === 0 // to whom nothing is protected
  if (isRoot) process.seteuid!(65534)
  try {
    assert.throws(() => files.write(own, 'new'), { code: 'EACCES' })
  } finally {
    if (isRoot) process.seteuid!(0)
  }
  assert.equal(readFileSync(own, 'utf8'), 'old')
  rmSync(own)
})
