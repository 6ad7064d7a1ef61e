/*
 * Checks what passes between the program and the operating system: addresses to open, programs
 * found through PATH, and the mode of the user's folder. The tests work by changing the
 * environment and the current folder of this process. For addresses, a shell script stands in for
 * the opener and writes its arguments to a file, which is then read.
 */
import assert from 'node:assert/strict'
import { chmodSync, existsSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { findProgram, makeUserFolder, openExternal } from 'tessaly/platform/system.js'
import { eventually, temporaryFolder } from '../support/driver.js'

test('only web and mail addresses reach the system, each as one value', {
  skip: process.platform !== 'linux',
}, async () => {
  const folder = temporaryFolder()
  const opened = path.join(folder, 'opened')
  // One line per argument: an address that was split would not match as a whole line.
  writeFileSync(path.join(folder, 'xdg-open'), `#!/bin/sh\nprintf '%s\\n' "$@" >> ${opened}\n`, {
    mode: 0o755,
  })
  process.env.PATH = `${folder}:${process.env.PATH}`

  for (const address of ['file:///etc/passwd', 'javascript:alert(1)', '--help', '/bin/sh', '']) {
    assert.equal(openExternal(address), false, address)
  }
  assert.equal(existsSync(opened), false)
  assert.equal(openExternal('https://example.com/a b?x=$(id)&y=";ls'), true)
  // Space and quote arrive escaped, while `$(id)` and `;` must arrive as plain text.
  const address = 'https://example.com/a%20b?x=$(id)&y=%22;ls'
  const times = () =>
    readFileSync(opened, 'utf8')
      .split('\n')
      .filter(line => line === address).length
  // The script may write later than `openExternal` returns; until then the missing file makes the
  // check throw, and it is repeated.
  await eventually(() => assert.equal(times(), 1))

  // A small system has nothing but the browser.
  process.env.TESSALY_BROWSER = path.join(folder, 'browser')
  // PATH will hold no xdg-open now, so a second line can come only through the browser.
  renameSync(path.join(folder, 'xdg-open'), process.env.TESSALY_BROWSER)
  process.env.PATH = folder
  openExternal(address)
  await eventually(() => assert.equal(times(), 2))
})

test('no program is taken from the current folder', t => {
  const [home, { PATH }] = [process.cwd(), process.env]
  t.after(() => {
    process.chdir(home)
    process.env.PATH = PATH
  })
  const folder = temporaryFolder()
  writeFileSync(path.join(folder, 'tool'), '')
  process.chdir(folder)
  // On POSIX systems an empty entry in PATH means the current folder, as "." does.
  const found = [['', '.', 'missing'], [folder]].map(entries => {
    process.env.PATH = entries.join(path.delimiter)
    return findProgram('tool')
  })
  assert.deepEqual(found, [undefined, path.join(folder, 'tool')])
})

test("the user's folder is the user's alone, unless it was named for others", {
  skip: process.platform === 'win32',
}, () => {
  const folder = temporaryFolder()
  const modeAfter = (data: string | undefined, name: string) => {
    if (data) process.env.TESSALY_DATA = data
    else delete process.env.TESSALY_DATA
    makeUserFolder(path.join(folder, name))
    return (statSync(path.join(folder, name)).mode & 0o777).toString(8)
  }
  const found = [modeAfter('x', 'named'), modeAfter(undefined, 'own')]
  // Widened between two rounds: the named folder keeps 755, the own one goes back to 700.
  for (const name of ['named', 'own']) chmodSync(path.join(folder, name), 0o755)
  assert.deepEqual(
    [...found, modeAfter('x', 'named'), modeAfter(undefined, 'own')],
    ['700', '700', '755', '700'],
  )
})
