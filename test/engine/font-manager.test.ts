/*
 * Font managers are filled from the shipped folder, from temporary folders with a user's
 * definitions, or from both, and then asked which font serves a face and a text. Further tests
 * cover faulty definitions, the style rules made for the page and the splitting of text into runs.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { FontManager, fontFaceRules } from 'tessaly/engine/font-manager.js'
import { tokenize } from 'tessaly/engine/unicode-blocks.js'
import { files, join } from 'tessaly/platform/files.js'

const shipped = join(import.meta.dirname, '../../app/resources/fonts')

function managerWith(...locations: string[]) {
  const manager = new FontManager()
  manager.addFontToStyle = () => {} // there is no page here
  // Order counts: a face defined in a later folder replaces one of the same name from an earlier
  // folder.
  for (const location of locations) manager.loadFontDir(location)
  return manager
}

function userFonts(definitions: object[]) {
  const location = files.temporaryFolder()
  // The definitions lie one folder below the location that is returned, and the loader is given
  // the upper one.
  files.makeFolder(join(location, 'Mine'))
  files.write(join(location, 'Mine/font.json'), JSON.stringify(definitions))
  return location
}

const fourStyles = (file: string) => ({ regular: file, italic: file, bold: file, boldItalic: file })

test('every shipped font file is there, and the faces users know are offered', () => {
  const { fonts, files: paths, defaultFont } = managerWith(shipped)
  assert.deepEqual(Object.keys(fonts).sort(), [
    'Arial',
    'Courier',
    'Courier New',
    'Gloria Hallelujah',
    'Helvetica',
    'Inter',
    'Lato',
    'Roboto',
    'Source Code Pro',
    'Source Sans Pro',
    'Times',
    'Times New Roman',
  ])
  assert.equal(defaultFont?.regular, 'LiberationSans-Regular.ttf')
  for (const path of Object.values(paths)) assert.ok(files.exists(path), path)
})

test('a font is found for every face and character', () => {
  const manager = managerWith(shipped)
  // An unknown face is settled by the script of the text. Helvetica serves Latin itself but hands
  // Korean over, whereas Lato is returned even for Korean. A full-width bracket counts as Chinese.
  const cases = [
    ['Arial', 'A', 'LiberationSans-Regular.ttf'],
    ['Helvetica', 'A', 'Helvetica'],
    ['Helvetica', '한국어', 'NotoSansKR-Subset-Regular.ttf'],
    ['Unheard of', 'A', 'LiberationSans-Regular.ttf'],
    ['Unheard of', 'ひらがな', 'NotoSansJP-Subset-Regular.ttf'],
    ['Unheard of', '订单', 'NotoSansSC-Subset-Regular.ttf'],
    ['Unheard of', '（', 'NotoSansSC-Subset-Regular.ttf'],
    ['Lato', '한국어', 'Lato-Regular.ttf'],
  ]
  for (const [face, text, file] of cases)
    assert.equal(manager.getFontInfo(face, text)?.regular, file, face + text)
  assert.equal(manager.getDefaultFontInfo(''), manager.defaultFont)
})

test("the user's fonts replace the program's", () => {
  const manager = managerWith(shipped, userFonts([{ name: 'Arial', ...fourStyles('Mine.ttf') }]))
  assert.equal(manager.getFontInfo('Arial', 'A')?.regular, 'Mine.ttf')
})

test('a faulty definition ends its own file only', t => {
  const log = t.mock.method(console, 'error', () => {})
  const good = { name: 'Good', ...fourStyles('Good.ttf') }
  // Three faults: a missing style, a name with a semicolon and an unknown range number.
  const faulty = [
    { ...good, bold: undefined },
    { ...good, name: 'a;b' },
    { ...good, unicodeRanges: [9999] },
  ]
  for (const definition of faulty) {
    const manager = managerWith(userFonts([good, definition, { ...good, name: 'Later' }]), shipped)
    // Good was read before the faulty entry and stays, Later follows it in the same file and is
    // lost, and Lato comes from the folder loaded afterwards.
    assert.deepEqual([!!manager.fonts.Good, !!manager.fonts.Later, !!manager.fonts.Lato], [true, false, true])
  }
  assert.equal(log.mock.callCount(), faulty.length)
})

test('names and folders from strangers stay inside their texts in style rules', () => {
  const rules = fontFaceRules({ name: `a"; } * { color: red`, path: `/x'")/y`, ...fourStyles('Ü.ttf') })
  // Sixteen quotes are four for each of the four styles. Unescaped ones from the name or the path
  // would raise the count and could end a text early.
  assert.equal(rules.match(/"/g)?.length, 16)
  assert.doesNotMatch(rules, /\* \{ color/)
})

test('runs of one font keep accents with their letters', () => {
  assert.deepEqual(tokenize('ab 한국 é'), ['ab ', '한국', ' ', 'é'])
  // Here the accent is a character of its own. The test function must be handed the letter and
  // accent together; given either alone, it would say no and the run would not be split off.
  const decomposed = 'xe\u0301y'
  assert.deepEqual(
    tokenize(decomposed, each => each === 'e\u0301'),
    ['x', 'e\u0301', 'y'],
  )
  assert.deepEqual(tokenize(''), [])
})
