/*
 * Checks functions that join and split paths as text, convert them to file URLs and back, and make
 * names fit for files. Most checks are tables of results and expectations. One table holds
 * functions instead of results, because these depend on `process.platform`, which its test
 * replaces while it runs.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import {
  basename,
  dirname,
  extname,
  fileUrl,
  fittingName,
  join,
  pathOfUrl,
  resolve,
  sanitizeFileName,
} from 'tessaly/platform/paths.js'

test('paths are joined and taken apart alike for both kinds of separators', () => {
  const cases: [string, string][] = [
    [join('/a', '../b', './c'), '/b/c'],
    [join('..', 'a'), '../a'],
    [join('C:\\a\\b', '..', 'c'), 'C:/a/c'],
    [resolve('/a', 'b', '/c', 'd'), '/c/d'],
    [resolve('/a/b', '../c'), '/a/c'],
    [dirname('/a/b.txt'), '/a'],
    [dirname('/a'), '/'],
    [dirname('a'), '.'],
    [basename('/a/b.mdj', '.mdj'), 'b'],
    [basename('C:\\a\\b.mdj'), 'b.mdj'],
    [extname('/a.b/c'), ''],
    [extname('.profile'), ''],
    [extname('a.tar.gz'), '.gz'],
  ]
  for (const [got, wanted] of cases) assert.equal(got, wanted)
})

test('two separators in front lead to another machine on Windows, and nowhere else', t => {
  const { platform } = process
  // Runs after a failed assertion too; otherwise later tests in this process could go on under a
  // replaced platform.
  t.after(() => Object.defineProperty(process, 'platform', { value: platform }))
  // On Windows, ".." cannot climb above server and share: "//server/share/a" with "../../.." and
  // "b" stays at "//server/share/b", while elsewhere it ends at "/b".
  const cases: [get: () => string | null, onWindows: string, elsewhere: string][] = [
    [() => join('\\\\server\\share\\', 'a', '../b'), '//server/share/b', '/server/share/b'],
    [() => join('//server/share/a', '../../..', 'b'), '//server/share/b', '/b'],
    [() => join('\\\\server', 'share'), '//server/share', '/server/share'],
    [() => join('/', 'server', 'share'), '/server/share', '/server/share'],
    [() => resolve('C:/a', '//server/share', 'b'), '//server/share/b', '/server/share/b'],
    [() => dirname('\\\\server\\share\\a'), '\\\\server\\share\\', '\\\\server\\share'],
    [() => pathOfUrl('file://server/share/a%20b'), '//server/share/a b', '/share/a b'],
    [() => fileUrl('\\\\server\\share\\a b'), 'file://server/share/a%20b', 'file:////server/share/a%20b'],
  ]
  for (const [at, value] of ['win32', 'linux', 'darwin'].entries()) {
    Object.defineProperty(process, 'platform', { value })
    for (const [get, onWindows, elsewhere] of cases) assert.equal(get(), at === 0 ? onWindows : elsewhere)
  }
})

test('file addresses carry every name there and back', () => {
  // "#", "?" and "%" have meanings of their own in a URL, so they must be escaped on the way out
  // and decoded on the way back.
  for (const path of ['/a b/ü#?%.mdj', 'C:/Users/x/y.mdj']) assert.equal(pathOfUrl(fileUrl(path)), path)
  assert.equal(pathOfUrl('https://example.com/a'), null)
})

test('a sanitized name can be a file everywhere', () => {
  const cases = {
    'Model::A/B': 'Model-A-B',
    'Why?': 'Why',
    CON: '',
    'nul.png': '',
    '..': '',
    'a. ': 'a',
    Zoë: 'Zoë',
  }
  for (const [name, safe] of Object.entries(cases)) assert.equal(sanitizeFileName(name), safe)
  // The ending takes 6 bytes and leaves 249. A pair takes 3 + 4 bytes in UTF-8, so 35 pairs and
  // one more 한 make 248; the next sign needs 4 and is dropped whole.
  assert.equal(
    fittingName('한𝄞'.repeat(100), '-2.svg'),
    `${'한𝄞'.repeat(35)}한-2.svg`,
    '255 bytes with the ending',
  )
})
