/*
 * Checks small helpers for text, addresses, picture sizes, file names and configuration against
 * worked examples. The configuration test alone needs surroundings: a temporary folder, a global
 * app that points to it, and a mocked console.error.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { files, join } from '../../app/src/platform/files.js'
import { getDirNamesForDuplicateFiles, getFileEntryDisplay } from '../../app/src/ui/view-utils.js'
import { getConfigJson } from '../../app/src/utils/config-utils.js'
import { fittingSize } from '../../app/src/utils/image-utils.js'
import { format, offsetToLineNum } from '../../app/src/utils/string-utils.js'
import { UrlParams } from '../../app/src/utils/url-params.js'

test('placeholders are filled wherever they stand', () => {
  assert.equal(format('{0}/{0}-{1}', 'a', 1.5), 'a/a-1.5')
  // What is filled in is taken literally: the inserted {1} isn't filled again and $& isn't read as
  // a pattern. {2} has no argument and stays.
  assert.equal(format('{1}{0}{2}', '{1}', '$&'), '$&{1}{2}')
})

test('the line of an offset', () => {
  const lines = [0, 1, 2, 3, 4, 5, 6, 7].map(offset => offsetToLineNum(['ab', 'cd'], offset))
  // Each line counts its line break: ab covers offsets 0 to 2, cd 3 to 6, and 7 lies past the end.
  // In a whole string, 7 still gives the last line.
  assert.deepEqual(lines, [0, 0, 0, 1, 1, 1, 1, undefined])
  assert.deepEqual(
    [2, 3, 7].map(offset => offsetToLineNum('ab\ncd', offset)),
    [0, 1, 1],
  )
})

test('parameters of an address', () => {
  const parameters = new UrlParams()
  parameters.parse('page.html?a=1&b&a=2&k=x=y&p%20q=%C3%A4+1#end ')
  // The later a wins, only the first = divides name from value, and inherited names such as
  // toString aren't found.
  assert.deepEqual(
    ['a', 'b', 'k', 'p q', 'toString'].map(name => parameters.get(name)),
    ['2', '', 'x', 'ä+1#end', undefined],
  )
  parameters.parse('page.html')
  assert.equal(parameters.get('a'), undefined)
})

test('large pictures shrink to 500 pixels', () => {
  const cases = [
    [1000, 250, 500, 125],
    [300, 1200, 125, 500],
    [1000, 1000, 500, 500],
    [400, 300, 400, 300],
    [20000, 3, 500, 1],
  ]
  // For 20000 by 3 the height would be 3 * 500 / 20000 = 0.075, but it never drops below 1.
  for (const [w, h, width, height] of cases) assert.deepEqual(fittingSize(w, h), { width, height })
})

test('files of one name are told apart by the fewest folders', () => {
  const cases: [string[], string[]][] = [
    [
      ['/a/x/f', '/b/x/f', '/a/y/f'],
      ['a/x', 'b/x', 'y'],
    ],
    [
      ['/a/f', '/b/f'],
      ['a', 'b'],
    ],
    [
      ['/a/f', '/a/f'],
      ['/a', '/a'],
    ],
    [['/a/f'], []],
  ]
  for (const [paths, shown] of cases)
    assert.deepEqual(getDirNamesForDuplicateFiles(paths.map(fullPath => ({ fullPath }))), shown)
  assert.equal(getFileEntryDisplay({ name: '<b>.md' }), '&#60;b&#62;<span class="extension">.md</span>')
})

test('a broken configuration file counts as an empty one', t => {
  const folder = files.temporaryFolder()
  const logged = t.mock.method(console, 'error', () => {})
  globalThis.app = { getUserPath: () => folder } as any
  assert.deepEqual(getConfigJson(), {})
  files.write(join(folder, 'config.json'), '{"proxy": "http://here"}')
  assert.deepEqual(getConfigJson(), { proxy: 'http://here' })
  // The first call found no file at all, which isn't worth a message; only the unreadable one
  // below is logged.
  assert.equal(logged.mock.callCount(), 0)
  files.write(join(folder, 'config.json'), '{')
  assert.deepEqual(getConfigJson(), {})
  assert.equal(logged.mock.callCount(), 1)
})
