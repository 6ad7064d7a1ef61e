import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas } from 'tessaly/core/core.js'
import { boxOf, canvas, open, painted, project, settle, shaded } from '../support/drawn.js'
import { live, make, node } from '../support/sheet.js'

const writing = (text: string, fields: object = {}) =>
  node(null, 0, 0, { kind: 'UMLTextView', text, autoResize: true, ...fields })

test('a text needs room for its lines, or for its longest word where it may break', () => {
  // "longest" takes 7 × 6.5 + 10 = 55.5. Where "four by six" may break, "four" decides: 26 + 10 =
  // 36, and two lines need 2 × 13 + 2 + 10 = 38. Unbroken, each line takes 15, the empty one too:
  // 3 × 15 + 10 = 55. The note asks for ten more in width, for its corner.
  const cases: [text: string, fields: object, width: number, height: number][] = [
    ['', {}, 10, 10],
    ['four by six', { wordWrap: false }, 81.5, 25],
    ['ab\n\nc', { wordWrap: false }, 23, 55],
    ['four by six', { width: 70, autoResize: false }, 36, 38],
    ['ab\n\nc', {}, 23, 42],
    ['longest\n', {}, 55.5, 27],
    ['longest', { kind: 'UMLNoteView' }, 65.5, 25],
  ]
  for (const [text, fields, width, height] of cases) {
    const view = writing(text, fields)
    open(view)
    assert.deepEqual([live(view).minWidth, live(view).minHeight], [width, height], JSON.stringify(text))
  }
})

test('a new text is as high as its lines are at the width that its longest word brings', () => {
  const view = writing('a b c d longest', { autoResize: false })
  open(view)
  // "a b c d" is as wide as "longest", 45.5, so both lines just fit.
  assert.equal(boxOf(live(view)), '0 0 55.5 38')
})

test('a long Chinese word breaks, but not where older files have it whole', () => {
  const text = '订单提交以后系统会自动通知仓库管理员安排发货' // each sign is 13 wide where it breaks, else 6.5
  // Unbroken, the 22 signs take 22 × 6.5 + 10 = 153. A view that sizes itself and comes with
  // exactly this width keeps the word whole and may not get narrower; one of fixed size may still
  // shrink to 75.
  const cases: [fields: object, expected: string][] = [
    [{ autoResize: false, width: 100, height: 20 }, '100 51, at least 75'],
    [{ autoResize: false, width: 153, height: 20 }, '153 25, at least 75'],
    [{ width: 100 }, '75 51, at least 75'],
    [{ width: 153 }, '153 25, at least 153'],
  ]
  for (const [fields, expected] of cases) {
    const view = writing(text, fields)
    open(view)
    const { width, height, minWidth } = live(view)
    assert.equal(`${width} ${height}, at least ${minWidth}`, expected)
  }
})

test('lines stand as a block where the alignment asks; an empty one is a small gap', () => {
  // The block is 13 + 4 + 13 + 2 = 32 high, the empty line counting 4. In a height of 100 it
  // starts at 5, at (100 - 32) / 2 = 34 or at 100 - 5 - 32 = 63.
  const cases: [alignment: number, tops: number[]][] = [
    [Canvas.AL_TOP, [5, 22]],
    [Canvas.AL_MIDDLE, [34, 51]],
    [Canvas.AL_BOTTOM, [63, 80]],
  ]
  for (const [vertAlign, tops] of cases) {
    const view = writing('ab\n\ncd', { autoResize: false, width: 80, height: 100, vertAlign })
    open(view)
    // The y of a text is the number behind the comma. The empty line paints nothing, so two tops
    // are left.
    const lines = painted(live(view)).map(line => Number(/,(\d+)/.exec(line)![1]))
    assert.deepEqual(lines, tops)
  }
})

test('a note is a sheet with a folded corner, and has no shadow', () => {
  const view = node(null, 0, 0, { kind: 'UMLNoteView', width: 70, height: 40 })
  open(view)
  assert.deepEqual(painted(live(view)), [
    'fill M0,0 L59,0 L69,10 L69,39 L0,39 #ffffff',
    'stroke M0,0 L59,0 L69,10 L69,39 L0,39 L0,0',
    'stroke M59,0 L59,10 L69,10 L59,0',
  ])
  assert.deepEqual(shaded(live(view)), [])
})

test('the text of a note keeps clear of the folded corner, and fills the note down to the bottom', () => {
  // The lines have 110 - 5 - 15 = 90 to fill, which is 13 signs: "Some words", "that take", "more
  // lines" and "than one".
  const text = 'Some words that take more lines than one'
  const view = node(null, 0, 0, { kind: 'UMLNoteView', text, width: 110, horzAlign: Canvas.AL_RIGHT })
  open(view)
  // Keeps the right end of each text; strokes and fills do not match and fall out through the
  // empty array.
  const ends = painted(live(view)).flatMap(line => /^text .* ([\d.]+),[\d.]+ right/.exec(line)?.[1] ?? [])
  assert.deepEqual(ends, ['95', '95', '95', '95'])
  assert.equal(live(view).height, 5 + 4 * 13 + 2 + 5)
})

test('a constraint says what it means for its owner', () => {
  const cases: [field: string, stereotype: string | null, text: string][] = [
    ['ownedElements', null, '{x > 0}'],
    ['ownedElements', 'ocl', '«ocl»\n{x > 0}'],
    ['preconditions', null, '«precondition»\n{x > 0}'],
    ['postconditions', 'ocl', '«ocl»\n«postcondition»\n{x > 0}'],
    ['bodyConditions', null, '«bodyCondition»\n{x > 0}'],
  ]
  for (const [field, stereotype, text] of cases) {
    const model = make('UMLConstraint', { specification: 'x > 0', stereotype })
    // Called for its effect: it makes the constraint part of an operation, and the field it lies
    // in decides which word is put before the text.
    make('UMLOperation', { [field]: [model] })
    const view = node(model, 0, 0)
    open(view)
    assert.equal(live(view).text, text)
  }
})

test('a hyperlink names its element, else its address', () => {
  const element = make('UMLClass', { name: 'Order' })
  // The first has both a reference and an address, and the reference wins; the last has neither
  // and stays empty.
  const links = [{ reference: element, url: 'x' }, { url: 'https://example.com/a' }, {}].map(fields =>
    node(make('Hyperlink', fields), 10, 10),
  )
  const diagram = open(...links, node(element, 200, 200))
  const seen = () => links.map(live).map(({ nameLabel, width }) => [nameLabel.text, width])
  // The 21 signs of the address need 136.5, and 46 more around them make 182.5. Shorter names
  // leave the width at 100.
  assert.deepEqual(seen(), [
    ['Order', 100],
    ['https://example.com/a', 182.5],
    ['', 100],
  ])
  // Renames the class and not the link, whose label has to follow.
  project.engine.setProperty(live(element), 'name', 'Bill')
  settle(diagram)
  assert.equal(seen()[0][0], 'Bill')
  assert.equal(boxOf(live(links[0]).nameLabel), '51 15 26 13')
})

test('a picture fills its box; without one there is a crossed box', () => {
  const view = node(null, 0, 0, { kind: 'ImageView', width: 60, height: 40 })
  open(view)
  // The border and the two strokes of the cross.
  assert.equal(painted(live(view)).length, 3)
  const drawn: unknown[] = []
  const { drawImage } = canvas
  // Pictures do not show up in what painted returns, so the call is caught here with its source
  // and place.
  canvas.drawImage = (picture: any, ...place) => void drawn.push([picture.src, ...place])
  try {
    project.engine.setProperty(live(view), 'imageData', 'data:image/png;base64,AAAA')
    assert.deepEqual(painted(live(view)), [])
  } finally {
    // Other tests use the same canvas, so its own method is put back even if a check fails.
    canvas.drawImage = drawImage
  }
  assert.deepEqual(drawn, [['data:image/png;base64,AAAA', 0, 0, 60, 40]])
})
