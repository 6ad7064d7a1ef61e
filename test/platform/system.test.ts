import assert from 'node:assert/strict'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { openExternal } from 'tessaly/platform/system.js'
import { eventually, temporaryFolder } from '../support/driver.js'

test('only web and mail addresses reach the system, each as one value', {
  skip: process.platform !== 'linux',
}, async () => {
  const folder = temporaryFolder()
  const opened = path.join(folder, 'opened')
  writeFileSync(path.join(folder, 'xdg-open'), `#!/bin/sh\nprintf '%s\\n' "$@" >> ${opened}\n`, {
    mode: 0o755,
  })
  process.env.PATH = `${folder}:${process.env.PATH}`

  for (const address of ['file:///etc/passwd', 'javascript:alert(1)', '--help', '/bin/sh', '']) {
    assert.equal(openExternal(address), false, address)
  }
  assert.equal(existsSync(opened), false)
  assert.equal(openExternal('https://example.com/a b?x=$(id)&y=";ls'), true)
  await eventually(() =>
    assert.equal(readFileSync(opened, 'utf8'), 'https://example.com/a%20b?x=$(id)&y=%22;ls\n'),
  )
})
