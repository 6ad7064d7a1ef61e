/*
 * Checks how class diagrams are laid out and painted: the icons of interfaces, packages,
 * enumerations, bindings, qualifiers and associations of many classes. Models are made and joined
 * first, then wrapped in node and edge views, opened together in one diagram and read back through
 * live. Positions are exact, so a test that changes something settles the diagram before it looks
 * again. Several tests arrange a second time, because a layout that is at rest must not move any
 * more.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Coord, EdgeView } from 'tessaly/core/core.js'
import { boxOf, canvas, open, painted, project, settle, shaded } from '../support/drawn.js'
import { seededRandom } from '../support/random.js'
import { associate, edge, live, make, node, relate } from '../support/sheet.js'

/**
 * Without these compartments a class stays at the 80 by 60 that box asks for, on which the
 * expected coordinates depend.
 */
const bare = { suppressAttributes: true, suppressOperations: true }
const box = (left: number, top: number, fields?: object) =>
  node(make('UMLClass', { name: 'A' }), left, top, { ...bare, width: 80, height: 60, ...fields })
/**
 * The points of a line from tail to head as "x,y", so that a whole way can be compared at once.
 */
const wayOf = (line: any) => live(line).points.points.map(({ x, y }: any) => `${x},${y}`)

/** The views of an interface and of classes that provide or need it. */
function supply(kinds: string[], fields?: object): any[] {
  const view = node(make('UMLInterface', { name: 'I', stereotype: 'own' }), 200, 100, fields)
  // Stacks the users to the left of the interface, 100 apart.
  const users = kinds.map((_, i) => box(0, i * 100))
  // The order matters to callers: the interface, then the users, then their lines, each running
  // from user to interface.
  return [
    view,
    ...users,
    ...users.map((user, i) => edge(relate(kinds[i], user.model, view.model), user, view)),
  ]
}

test('the line to an interface is plain and ends on its icon, for as long as there is one', () => {
  const ends: [kind: string, style: number][] = [
    ['UMLDependency', EdgeView.ES_STICK_ARROW],
    ['UMLInterfaceRealization', EdgeView.ES_TRIANGLE],
  ]
  for (const [kind, style] of ends) {
    const [view, user, line] = supply([kind], { stereotypeDisplay: 'label' })
    const diagram = open(view, user, line)
    const show = (form: string) => {
      // The line changes as a result of the interface's new form, so the diagram must settle
      // before the line is read.
      project.edit(() => project.engine.setProperty(live(view), 'stereotypeDisplay', form))
      settle(diagram)
      return [live(line).lineMode, live(line).headEndStyle]
    }
    const own = [EdgeView.LM_DOT, style]
    assert.deepEqual(show('decoration'), own)
    for (const form of ['icon', 'icon-label']) {
      assert.deepEqual(show(form), [EdgeView.LM_SOLID, EdgeView.ES_FLAT])
      // The head is at the interface, so the last point is the one that touches the icon.
      const { x, y } = live(line).points.points.at(-1)
      const { x1, y1, x2, y2 } = live(view).iconRect
      // The distance to the middle of the icon has to equal its radius, which is half its width,
      // to within a pixel.
      const away = Math.hypot(x - (x1 + x2) / 2, y - (y1 + y2) / 2)
      assert.ok(Math.abs(away - (x2 - x1) / 2) < 1, `${away}`)
    }
    // Once the icon is gone, the line gets back its dots and the arrow of its kind.
    assert.deepEqual(show('label'), own)
  }
})

test('a rectilinear line comes straight before the middle of the icon', () => {
  const view = node(make('UMLInterface', { name: 'I' }), 200, 100)
  // The middles of these boxes are at y 120 and x 230, while the lines run at 112 and 212: they
  // aim at the icon, not straight out from the middle of the class.
  const [left, above] = [box(0, 90), box(190, 0)]
  const lines = [left, above].map(each =>
    edge(relate('UMLDependency', each.model, view.model), each, view, { lineStyle: EdgeView.LS_RECTILINEAR }),
  )
  open(view, left, above, ...lines)
  assert.deepEqual(lines.map(wayOf), [
    ['80,112', '200,112'],
    ['212,60', '212,100'],
  ])
})

test('an interface is a ball for those that provide it, and a socket for each that needs it', () => {
  const [provided, needed] = ['UMLInterfaceRealization', 'UMLDependency']
  // With no users at all there is still a ball. With users that only need the interface, sockets
  // take its place, one for each of them.
  const rows: [kinds: string[], balls: number, sockets: number, shadows: number][] = [
    [[], 1, 0, 1],
    [[provided], 1, 0, 1],
    [[needed, needed], 0, 2, 0],
    [[provided, needed, needed], 1, 2, 1],
  ]
  for (const [kinds, balls, sockets, shadows] of rows) {
    const views = supply(kinds)
    open(...views)
    const view = live(views[0])
    const figures = painted(view)
    // A ball is filled and outlined, a socket is just a stroke. One ball and two sockets thus give
    // one fill and three strokes.
    const found = ['fill', 'stroke'].map(way => figures.filter(each => each.startsWith(way)).length)
    assert.deepEqual([...found, shaded(view).length], [balls, balls + sockets, shadows], kinds.join())
    // A stereotype of the model's own does not push this word out.
    assert.equal(view.nameCompartment.stereotypeLabel.text, '«interface»')
  }
})

test('a package is a folder of at least 50 × 40, whose tab takes two fifths', () => {
  const rows: [kind: string, strokes: number][] = [
    ['UMLPackage', 2],
    ['UMLModel', 3],
    ['UMLSubsystem', 4],
  ]
  for (const [kind, strokes] of rows) {
    // The first has no size and shows the least one, the second is large enough to keep its own.
    const views = [node(make(kind), 0, 0), node(make(kind), 0, 100, { width: 100, height: 80 })]
    open(...views)
    assert.deepEqual(views.map(live).map(boxOf), ['0 0 50 40', '0 100 100 80'])
    const lines = painted(live(views[1])).filter(each => each.startsWith('stroke'))
    assert.equal(lines.length, strokes)
    // The tab is 40 of 100 wide and reaches down to 114; the name starts right below it.
    assert.match(lines[0], /R0,100 40,114$/)
    assert.equal(live(views[1]).nameCompartment.top, 115)
  }
})

test('an enumeration lists its literals below the name', () => {
  const literals = ['red', 'blue'].map(name => make('UMLEnumerationLiteral', { name, stereotype: 'warm' }))
  const model = make('UMLEnumeration', { name: 'Color', literals })
  // Shows the attributes as well, so that there is something below the literals that can move up.
  const view = node(model, 0, 0, { suppressAttributes: false })
  const diagram = open(view)
  const { enumerationLiteralCompartment: list, attributeCompartment } = live(view)
  assert.deepEqual(
    list.subViews.map((each: any) => each.text),
    ['«warm»red', '«warm»blue'],
  )
  assert.ok(list.top < attributeCompartment.top)
  const lines = painted(live(view)).length
  project.engine.setProperty(live(view), 'suppressLiterals', true)
  settle(diagram)
  // The list keeps its old top when hidden, and the attributes must now start there.
  assert.equal(live(view).attributeCompartment.top, list.top)
  // One figure less is painted for the node when the literals are gone.
  assert.equal(painted(live(view)).length, lines - 1)
})

test('a binding tells what takes the place of the parameters', () => {
  const T = make('UMLTemplateParameter', { name: 'T' })
  const template = node(make('UMLClass', { templateParameters: [T] }), 300, 0)
  const bound = box(0, 0)
  const parameterSubstitutions = [make('UMLTemplateParameterSubstitution', { formal: T, actual: 'int' })]
  // The fields grow from row to row: without a name and substitutions the label is empty and
  // hidden, and a name alone keeps the blank behind it.
  for (const [fields, text] of [
    [{}, ''],
    [{ name: 'b' }, 'b '],
    [{ name: 'b', parameterSubstitutions }, 'b <T -> int>'],
  ] as const) {
    // The stereotype given here must not replace «bind» in the label.
    const binding = relate('UMLTemplateBinding', bound.model, template.model, {
      stereotype: 'own',
      ...fields,
    })
    const line = edge(binding, bound, template)
    open(bound, template, line)
    const { nameLabel, stereotypeLabel } = live(line)
    assert.deepEqual([nameLabel.text, nameLabel.visible], [text, text !== ''])
    assert.equal(stereotypeLabel.text, '«bind»')
  }
})

const qualified = (...names: string[]) => ({
  qualifiers: names.map(name => make('UMLAttribute', { name })),
  multiplicity: '1',
})

test('qualifiers stand in a box where the line leaves the node, and the line ends there', () => {
  // The tail covers 200 to 280 by 200 to 260, and the head lies to its right, left, bottom and top
  // in turn. To the right the box starts at 280 and is 36 wide, so the line begins one pixel
  // behind it, at 317. Its height of 23 is centred on the middle of the class: 218.5 + 11.5 = 230.
  const rows: [x: number, y: number, place: string, end: string][] = [
    [500, 200, '280 218.5 36 23', '317,230'],
    [-100, 200, '165 218.5 36 23', '164,230'],
    [200, 500, '222 260 36 23', '240,284'],
    [200, -100, '222 178 36 23', '240,177'],
  ]
  for (const [x, y, place, end] of rows) {
    const [tail, head] = [box(200, 200), box(x, y)]
    const line = edge(associate(tail.model, head.model, {}, qualified('key')), tail, head)
    open(tail, head, line)
    const {
      tailQualifiersCompartment: qualifiers,
      headQualifiersCompartment,
      tailMultiplicityLabel,
    } = live(line)
    assert.equal(boxOf(qualifiers), place)
    assert.equal(wayOf(line)[0], end)
    // The head has no qualifiers, so nothing is to be seen there.
    assert.equal(headQualifiersCompartment.visible, false)
    assert.ok(!Coord.rectInRect(tailMultiplicityLabel.getBoundingBox(), qualifiers.getBoundingBox()))
    // Although the line stops at the qualifiers, the classes themselves remain its ends.
    assert.deepEqual([live(line).tail, live(line).head], [live(tail), live(head)])
  }
})

test('an association from a class to itself goes past its qualifiers', () => {
  // The way leaves at the top and comes back from the right. Qualifiers at the head reach to 316,
  // so it swings out to 336; at the tail they reach up to 178, and it starts there and rises to
  // 158.
  const rows: [end1: object, end2: object, way: string][] = [
    [{}, qualified('key'), '240,200 240,180 336,180 336,230 316,230'],
    [qualified('key'), {}, '240,178 240,158 310,158 310,230 280,230'],
    [qualified('key'), qualified('key'), '240,178 240,158 336,158 336,230 316,230'],
  ]
  for (const [end1, end2, way] of rows) {
    const view = box(200, 200)
    const line = edge(associate(view.model, view.model, {}, end1, end2), view, view)
    const diagram = open(view, line)
    assert.equal(wayOf(line).join(' '), way)
    // Arranging what is already arranged must give the same way, or the line would wander with
    // each repaint.
    diagram.arrangeDiagram(canvas)
    assert.equal(wayOf(line).join(' '), way)
  }
})

test('lines with qualifiers rest after a few passes, wherever their classes stand', () => {
  // A fixed seed gives the same 300 places in each run, so a failure can be repeated. One more
  // call of random in the loop would shift all cases after it.
  const random = seededRandom(8)
  const upTo = (n: number) => Math.floor(random() * n)
  for (let i = 0; i < 300; i++) {
    const [tail, head] = [box(300, 300), box(upTo(700), upTo(700))]
    // Leaves out places where the classes overlap or stand too close for the qualifiers between
    // them.
    if (Math.abs(head.left - 300) < 110 && Math.abs(head.top - 300) < 110) continue
    const ends = [upTo(2) ? qualified('number') : {}, qualified('a', 'b')]
    const line = edge(associate(tail.model, head.model, {}, ...ends), tail, head, { lineStyle: upTo(3) })
    const diagram = open(tail, head, line)
    settle(diagram)
    // The way after settling is the measure; one more pass must not change it, for each of the
    // three line styles.
    const way = wayOf(line)
    diagram.arrangeDiagram(canvas)
    assert.deepEqual(wayOf(line), way, `${head.left},${head.top}`)
  }
})

test('an association keeps its ends when it cannot be arranged', () => {
  const [tail, head] = [box(0, 0), box(300, 0)]
  const line = edge(associate(tail.model, head.model, {}, qualified('key')), tail, head)
  open(tail, head, line)
  const view = live(line)
  view.tailRoleNameLabel.visible = true
  // Breaks off the arranging midway. The error has to reach the caller, and the line must still
  // hold both classes as its ends afterwards.
  view.tailRoleNameLabel.arrange = () => {
    throw new Error('broken')
  }
  assert.throws(() => view.arrange(canvas), /broken/)
  assert.deepEqual([view.tail, view.head], [live(tail), live(head)])
})

test('an association of many classes is a diamond with its name', () => {
  const view = node(
    make('UMLNaryAssociationNode', { name: 'Rent', tags: [make('Tag', { name: 'old' })] }),
    0,
    0,
  )
  open(view)
  assert.equal(boxOf(live(view)), '0 0 30 22')
  assert.equal(live(view).nameLabel.text, 'Rent')
  // The four corners in the last figure painted: left, top, right and bottom of a box of 30 by 22.
  assert.match(painted(live(view)).at(-1)!, /0,11 .*15,0 .*30,11 .*15,22/)
})
