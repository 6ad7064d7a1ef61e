/*
 * Checks how ports, parts, connectors, collaborations and objects are placed, labelled and
 * painted. Elements are made with their models, wrapped in views by node and edge, and laid out by
 * open; the tests then read boxes, texts and painted shapes. After open or an edit the views are
 * looked up through live. Boxes are compared as strings of left, top, width and height.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { EdgeView, type Point } from 'tessaly/core/core.js'
import { WayFinder } from 'tessaly/core/ways/ways.js'
import { boxOf, canvas, open, painted, project, settle, shaded } from '../support/drawn.js'
import { associate, edge, live, make, node, relate } from '../support/sheet.js'

/**
 * Adds a further port to a box that contain has already made. The model is linked in both
 * directions by hand and the view is put into its container, all before the diagram is opened.
 */
function addPort(owner: any, left: number, top: number): any {
  const port = node(make('UMLPort'), left, top)
  owner.model.attributes.push(port.model)
  port.model._parent = owner.model
  owner.addContainedView(port)
  return port
}

const nameOf = (view: any) => live(view).nameCompartment.nameLabel.text

/** A class of 100 × 100 that contains the view of one of its attributes. */
function contain(kind: string, fields: object, left: number, top: number, x = 0): any[] {
  // The inner element is listed among the attributes of the class and its view is contained in the
  // view of the class, so model and view agree on the owner.
  const inner = make(kind, fields)
  const outer = node(make('UMLClass', { attributes: [inner] }), x, 0, { width: 100, height: 100 })
  const view = node(inner, left, top)
  outer.addContainedView(view)
  return [outer, view]
}

test('a port keeps to the border of its owner', () => {
  const [outer, port] = contain('UMLPort', { name: 'p', type: 'Plug', isStatic: true }, 200, 43)
  const editor: any = { diagram: open(outer, port), canvas }
  const { engine } = project
  const place = () => boxOf(live(port))
  // The port is 14 wide, so its middle was at 207, 50. It is brought back to the right border at x
  // 100, which gives a left of 93.
  assert.equal(place(), '93 43 14 14')
  project.edit(() => engine.moveViews(editor, [live(port)], -60, 70))
  // The move would put the middle at 40, 120. A line from there to the middle of the box, 50, 50,
  // crosses the bottom border at x 42.86, and less 7 that rounds to 36.
  assert.equal(place(), '36 93 14 14')
  project.edit(() => engine.resizeNode(editor, live(outer), 0, 0, 100, 160))
  assert.equal(place(), '36 153 14 14')
  const { text, underline } = live(port).nameLabel
  assert.deepEqual([text, underline], ['p: Plug', true])

  const [wide, level] = contain('UMLPort', { name: 'q' }, 93, 43)
  editor.diagram = open(wide, level)
  project.edit(() => engine.resizeNode(editor, live(wide), 0, 0, 160, 100))
  assert.equal(boxOf(live(level)), '153 43 14 14', 'level with the middle it stays at its side')

  // Without an owner there is no border to keep to, so the port stays where it was put.
  const free = node(make('UMLPort'), 200, 43)
  open(free)
  assert.equal(boxOf(live(free)), '200 43 14 14')
})

test('ports stay at their side of a box that gets another size, and at their place there', () => {
  // A port keeps its side and, along it, its coordinate: at 93, 20 it follows the right border to
  // 293 and stays at 20. In a box only 50 wide the port at 60 no longer fits and stops at 36,
  // where it ends flush with the corner. The last two rows move the left border to 20, which
  // shifts a port on that side but not one at the bottom.
  const rows: [port: [number, number], size: [number, number, number, number], place: string][] = [
    [[93, 20], [0, 0, 300, 200], '293 20 14 14'],
    [[60, 93], [0, 0, 300, 200], '60 193 14 14'],
    [[60, 93], [0, 0, 50, 100], '36 93 14 14'],
    [[60, 93], [20, 0, 100, 100], '60 93 14 14'],
    [[-7, 20], [20, 0, 100, 100], '13 20 14 14'],
  ]
  for (const [at, size, place] of rows) {
    const [outer, port] = contain('UMLPort', {}, ...at)
    const editor: any = { diagram: open(outer, port), canvas }
    project.edit(() => project.engine.resizeNode(editor, live(outer), ...size))
    assert.equal(boxOf(live(port)), place, `${at} in ${size}`)
  }
})

test('a connector between ports at one height runs along no border', () => {
  // With 0 both ports sit on one box, with 200 on two boxes next to each other.
  for (const distance of [0, 200]) {
    const [from, port] = contain('UMLPort', {}, 13, 93)
    const [to, other] = distance ? contain('UMLPort', {}, 243, 93, distance) : [from, addPort(from, 73, 93)]
    const connector = make('UMLConnector')
    connector.end1.reference = port.model
    connector.end2.reference = other.model
    const line = edge(connector, port, other, { lineStyle: EdgeView.LS_OBLIQUE })
    // The set drops the second mention of the box when both ports belong to the same one.
    const diagram = open(...new Set([from, to]), port, other, line)
    // The highest point of the line. The ports are centred on the bottom borders at y 100, so a
    // straight line would run along them; afterwards every point, ends included, has to lie below.
    const top = () =>
      Math.min(
        ...live(line)
          .getCourse()
          .map(({ y }: Point) => y),
      )
    assert.equal(top(), 100)
    new WayFinder(diagram).leadFreely(live(line))
    assert.ok(top() > 100)
  }
})

test('a part is dashed until it is owned, and tells its properties once', () => {
  const fields = { name: 'p', type: 'T', multiplicity: '2', isOrdered: true, isDerived: true }
  for (const aggregation of ['none', 'shared', 'composite']) {
    const [outer, part] = contain('UMLAttribute', { ...fields, aggregation }, 20, 40)
    open(outer, part)
    // The outline is the last thing painted for a part. Just composite makes it solid; none and
    // shared leave it dashed.
    const outline = painted(live(part)).at(-1)!
    assert.equal(outline.includes('dash'), aggregation !== 'composite', outline)
    assert.equal(nameOf(part), '/p: T[2] {ordered}')
    // The name already ends in {ordered}, so the separate label for properties has to stay hidden.
    assert.equal(live(part).nameCompartment.propertyLabel.visible, false)
  }
})

test('a connector shows its name and its type', () => {
  // The plus sign goes with the name: a type alone is shown as ': wire' without it, and with
  // neither the label is hidden.
  for (const [name, typeName, text] of [
    ['', '', ''],
    ['c', '', '+c'],
    ['', 'wire', ': wire'],
    ['c', 'wire', '+c: wire'],
  ]) {
    const [outer, part] = contain('UMLAttribute', {}, 20, 40)
    const other = node(make('UMLClass'), 300, 0)
    // The text for the type is the name of this association, so it is shown in the diagram along
    // with the connector.
    const association = associate(outer.model, other.model, { name: typeName })
    const connector = make('UMLConnector', { name, type: association })
    connector.end1.reference = part.model
    connector.end2.reference = other.model
    const line = edge(connector, part, other)
    open(outer, part, other, edge(association, outer, other), line)
    const { nameLabel } = live(line)
    assert.deepEqual([nameLabel.text, nameLabel.visible], [text, text !== ''])
  }
})

test('a collaboration is an ellipse around its name, below the parameters of a template', () => {
  const T = make('UMLTemplateParameter', { name: 'T' })
  // The size is left, top, width and height, whereas the ellipse is given by two corners. With a
  // parameter the ellipse starts 18 lower and ends 10 before the right border, but is still 53 -
  // 18 = 35 high.
  const rows: [name: string, templateParameters: object[], size: string, ellipse: string][] = [
    ['a', [], '0 0 70 35', '0 0 70 35'],
    ['a long name indeed', [], '0 0 179 35', '0 0 179 35'],
    ['a', [T], '0 0 100 53', '0 18 90 53'],
  ]
  for (const [name, templateParameters, size, ellipse] of rows) {
    const view = node(make('UMLCollaboration', { name, templateParameters }), 0, 0)
    open(view)
    assert.equal(boxOf(live(view)), size)
    const { x1, y1, x2, y2 } = live(view).mainRect
    assert.equal([x1, y1, x2, y2].join(' '), ellipse)
    // The name is centred on the ellipse and not on the whole view: with a parameter that is (18 +
    // 53) / 2 = 35.5.
    assert.equal(live(view).nameCompartment.getCenter().y, (y1 + y2) / 2)
  }
})

test('a use of a collaboration names it, and binds roles to parts', () => {
  const [outer, part] = contain('UMLAttribute', { name: 'p' }, 20, 40)
  const sale = node(make('UMLCollaboration', { name: 'Sale' }), 300, 0)
  const use = node(make('UMLCollaborationUse', { name: 'today', type: sale.model }), 300, 100)
  // The binding runs from the use to the part, and its role name becomes a label on the line.
  const binding = relate('UMLRoleBinding', use.model, part.model, { roleName: 'seller' })
  const line = edge(binding, use, part)
  open(outer, part, sale, use, line)
  assert.equal(nameOf(use), 'today: Sale')
  assert.deepEqual([live(line).roleNameLabel.text, live(line).roleNameLabel.visible], ['seller', true])
})

test('an object tells its classifier, its value and its slots', () => {
  const total = make('UMLAttribute', { name: 'total', type: 'Money', multiplicity: '1' })
  const order = make('UMLClass', { name: 'Order', isActive: true, attributes: [total] })
  // The first slot has a name and a type of its own, but its defining feature wins and gives
  // '+total: Money[1] = 3'. Without a feature the slot's own name is shown.
  const slots = [
    make('UMLSlot', { name: 'own', type: 'Own', definingFeature: total, value: '3' }),
    make('UMLSlot', { name: 'open' }),
  ]
  const view = node(make('UMLObject', { name: 'o', classifier: order, slots }), 0, 0)
  const diagram = open(view, node(order, 300, 0))
  const { slotCompartment, nameCompartment } = live(view)
  assert.equal(nameOf(view), 'o: Order')
  assert.equal(nameCompartment.nameLabel.underline, true)
  assert.deepEqual(
    slotCompartment.subViews.map((each: any) => each.text),
    ['+total: Money[1] = 3', '+open'],
  )
  assert.equal(painted(live(view)).length, 5, 'a filled box, both sides of an active class and a line')

  // These properties are set directly, so the diagram is settled before the labels are read again.
  // showType belongs to the view, the value to the model.
  project.engine.setProperty(live(view), 'showType', false)
  project.engine.setProperty(live(view.model), 'value', '42')
  project.engine.setProperty(live(view), 'stereotypeDisplay', 'icon')
  settle(diagram)
  const { nameLabel, namespaceLabel } = live(view).nameCompartment
  // The value takes the place of the namespace below the name.
  assert.deepEqual([nameLabel.text, namespaceLabel.text, namespaceLabel.visible], ['o', '42', true])
  assert.equal(painted(live(view)).length, 5, 'the same without an icon')
  assert.deepEqual(shaded(live(view)), [])
})
