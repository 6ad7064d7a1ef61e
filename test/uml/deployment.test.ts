/*
 * Lays out views of components, nodes, artifacts and their relationships, and checks what is drawn
 * of them. Views are built by node or edge from a made model, laid out together by open, and read
 * back through live. Painted lines and shadows are compared as text, so a row in a table can hold
 * a whole shape. The last test needs no layout and asks lines directly which ends they accept.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { boxOf, open, painted, shaded } from '../support/drawn.js'
import { edge, live, make, node, relate } from '../support/sheet.js'

/**
 * A hidden label counts as empty text, so a row states what can be seen and not what a label
 * happens to hold.
 */
const textsOf = ({ nameCompartment: { stereotypeLabel, nameLabel } }: any) =>
  [stereotypeLabel, nameLabel].map(label => (label.visible ? label.text : ''))

test('components, nodes and artifacts have their shapes in every form', () => {
  // Shadows are the shape moved by 7 both ways: a component 50 by 45 has its body from 10,0 to
  // 50,45 and its shadow from 17,7 to 57,52. In the icon form the name lies beneath, at 45 of a
  // height of 70.
  const rows: [kind: string, display: string, size: string, name: string, strokes: number, shadow: string][] =
    [
      ['UMLComponent', 'label', '0 0 50 45', '20 0', 3, 'R17,7 57,52'],
      ['UMLComponent', 'decoration', '0 0 50.5 34', '0 0', 4, 'R17,7 58,41'],
      ['UMLComponent', 'icon', '0 0 50 70', '0 45', 3, ''],
      ['UMLNode', 'label', '0 0 45 45', '0 10', 4, 'M7,17 L17,7 L51,7 L51,41 L41,51 L7,51'],
      ['UMLNode', 'icon', '0 0 45 70', '0 45', 4, 'M7,17 L17,7 L51,7 L51,41 L41,51 L7,51'],
      ['UMLArtifact', 'icon', '0 0 40 75', '0 50', 2, 'M7,7 L35,7 L47,19 L47,57 L7,57'],
    ]
  for (const [kind, stereotypeDisplay, size, name, strokes, shadow] of rows) {
    const view = node(make(kind, { name: 'A' }), 0, 0, { stereotypeDisplay })
    open(view)
    const what = `${kind} ${stereotypeDisplay}`
    assert.equal(boxOf(live(view)), size, what)
    // Only the left and top of the name are compared, since its row leaves out the width and
    // height.
    assert.ok(boxOf(live(view).nameCompartment).startsWith(name), what)
    assert.equal(painted(live(view)).filter(line => line.startsWith('stroke')).length, strokes, what)
    // An empty shadow in the row means that nothing may be shaded at all, as for a component shown
    // as an icon.
    assert.deepEqual(shaded(live(view)), shadow ? [`fill ${shadow} #C0C0C0 alpha 0.2`] : [], what)
  }
})

test('the tabs of a component cover its border', () => {
  const view = node(make('UMLComponent', { name: 'Shop' }), 0, 0, { width: 100, height: 60 })
  open(view)
  const boxes = painted(live(view)).filter(line => line.startsWith('fill'))
  // Later fills lie over earlier ones. The body starts at x 10 and is filled first; the tabs reach
  // from 0 to 20, so they cover its left edge.
  assert.deepEqual(
    boxes.map(line => line.split(' ').slice(1, 3).join(' ')),
    ['R10,0 100,60', 'R0,7 20,17', 'R0,27 20,37'],
  )
})

test('instances are named with their classifier, artifacts by their kind', () => {
  const [server, file] = [make('UMLNode', { name: 'Server' }), make('UMLArtifact', { name: 'shop.war' })]
  // The classifier follows the name after a colon unless showType is off. An artifact shows its
  // keyword even when it has a stereotype of its own, here library.
  const rows: [kind: string, fields: object, display: object, texts: string[]][] = [
    ['UMLNodeInstance', { classifier: server }, {}, ['', 'web: Server']],
    ['UMLNodeInstance', { classifier: server }, { showType: false }, ['', 'web']],
    ['UMLComponentInstance', { stereotype: 'big' }, {}, ['«big»', 'web']],
    ['UMLArtifactInstance', { classifier: file }, { stereotypeDisplay: 'icon' }, ['', 'web: shop.war']],
    ['UMLArtifact', { stereotype: 'library' }, { stereotypeDisplay: 'label' }, ['«artifact»', 'web']],
  ]
  for (const [kind, fields, display, texts] of rows) {
    const view = node(make(kind, { name: 'web', ...fields }), 0, 0, display)
    open(view, node(server, 200, 0), node(file, 400, 0))
    assert.deepEqual(textsOf(live(view)), texts)
  }
})

test('relationships with a keyword show it instead of their stereotype', () => {
  const [a, b] = [node(make('UMLClass', { name: 'A' }), 0, 0), node(make('UMLClass', { name: 'B' }), 300, 0)]
  // What a flow conveys takes the place of its name, and the visibility sign goes with the name:
  // '+n' becomes 'A, B'.
  const rows: [kind: string, fields: object, keyword: string, name: string][] = [
    ['UMLInclude', {}, '«include»', '+n'],
    ['UMLExtend', {}, '«extend»', '+n'],
    ['UMLDeployment', {}, '«deploy»', '+n'],
    ['UMLInformationFlow', {}, '«flow»', '+n'],
    ['UMLInformationFlow', { conveyed: [a.model, b.model] }, '«flow»', 'A, B'],
    ['UMLInformationFlow', { name: '', conveyed: [a.model] }, '«flow»', 'A'],
  ]
  for (const [kind, fields, keyword, name] of rows) {
    // The fields are spread last, so the row with an empty name overrides the 'n' given here.
    const model = relate(kind, a.model, b.model, { name: 'n', stereotype: 'own', ...fields })
    // Stereotypes are switched off on purpose: the keyword has to be visible even so.
    const line = edge(model, a, b, { stereotypeDisplay: 'none' })
    open(a, b, line)
    const { stereotypeLabel, nameLabel } = live(line)
    assert.deepEqual(
      [stereotypeLabel, nameLabel].map(each => each.visible && each.text),
      [keyword, name],
    )
  }
})

test('lines are led only to what they may join', () => {
  const view = (kind: string) => node(make(kind), 0, 0)
  const kinds = [
    ...['UMLClass', 'UMLObject', 'UMLUseCase', 'UMLActor', 'UMLStereotype', 'UMLMetaClass'],
    ...['UMLComponent', 'UMLNode', 'UMLNodeInstance', 'UMLPackage'],
  ]
  // Written in the order of the kinds above, because the accepted ones are filtered in that order
  // and compared as one string.
  const classifiers = 'UMLClass UMLUseCase UMLActor UMLStereotype UMLComponent UMLNode'
  const rows: [line: string, ends: [tail: string, head: string], tails: string, heads: string][] = [
    ['UMLDeployment', ['UMLArtifact', 'UMLNode'], classifiers, 'UMLNode'],
    [
      'UMLDeployment',
      ['UMLArtifactInstance', 'UMLNodeInstance'],
      'UMLObject UMLNodeInstance',
      'UMLNodeInstance',
    ],
    ['UMLComponentRealization', ['UMLClass', 'UMLComponent'], classifiers, 'UMLComponent'],
    ['UMLInclude', ['UMLUseCase', 'UMLUseCase'], 'UMLUseCase', 'UMLUseCase'],
    ['UMLExtension', ['UMLStereotype', 'UMLMetaClass'], 'UMLStereotype', 'UMLMetaClass'],
    ['UMLCommunicationPath', ['UMLNode', 'UMLNode'], 'UMLNode', 'UMLNode'],
  ]
  for (const [kind, [tail, head], ...expected] of rows) {
    // The line gets real ends first, as the answer depends on them: a deployment between instances
    // accepts other elements than one between an artifact and a node.
    const line = edge(make(kind), view(tail), view(head))
    // The tail is asked about first, then the head, to match the two last columns of a row.
    const accepted = [true, false].map(isTail =>
      kinds.filter(each => line.canConnectTo(view(each), isTail)).join(' '),
    )
    assert.deepEqual(accepted, expected, `${kind} from ${tail}`)
  }
})
