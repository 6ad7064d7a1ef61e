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

test('file addresses carry every name there and back', () => {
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
  assert.equal(
    fittingName('한𝄞'.repeat(100), '-2.svg'),
    `${'한𝄞'.repeat(35)}한-2.svg`,
    '255 bytes with the ending',
  )
})
