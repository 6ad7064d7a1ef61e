/*
 * Checks what SysML views show once they are laid out and painted: the texts of their
 * compartments, the places of ports and parameters, and the arrows on ports and connectors. Tests
 * make model elements, wrap them in nodes and edges, and open these as a diagram. After a direct
 * change they call settle before reading anything; inside withConsequences the views follow the
 * edit without it. Views are read through live, which takes the object a test first made. Some
 * tests replace a drawing method of a view or of the shared canvas to record the calls.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Point, Rect } from 'tessaly/core/core.js'
import { withConsequences } from 'tessaly/engine/consequences/consequences.js'
import { boxOf, canvas, open, painted, project, settle } from '../support/drawn.js'
import { loadNotation } from '../support/model.js'
import { edge, live, make, node, relate } from '../support/sheet.js'

await loadNotation('sysml')

/**
 * The type among the fields may be an element or a mere text such as 'Engine'; both occur below.
 */
const property = (name: string, fields?: object) => make('SysMLProperty', { name, ...fields })
const flow = (direction: string) => make('SysMLFlowProperty', { direction })
/**
 * Goes through live first, so a test can keep handing in the object it made before the diagram was
 * opened.
 */
const set = (element: any, field: string, value: unknown) =>
  project.engine.setProperty(live(element), field, value)
const textsOf = (compartment: any) => compartment.subViews.map((each: any) => each.text)

test('a new block shows its name alone, and each list with its caption', () => {
  const block = make('SysMLBlock', {
    name: 'Car',
    stereotype: 'own',
    parts: [property('engine', { type: 'Engine' }), property('wheels', { multiplicity: '4' })],
    flowProperties: [make('SysMLFlowProperty', { name: 'speed', type: 'Real', direction: 'in' })],
  })
  const view = node(block, 0, 0)
  const diagram = open(view)
  const visible = () => live(view).subViews.filter((each: any) => each.visible)
  // The block has parts and a flow property, yet both lists start out suppressed, so only the name
  // compartment is visible.
  assert.deepEqual(visible(), [live(view).nameCompartment])
  assert.equal(live(view).nameCompartment.stereotypeLabel.text, '«block»')
  // Attributes are switched on too, but no compartment for them may appear: the list below has
  // just the name, the parts and the flow properties.
  for (const field of ['suppressParts', 'suppressFlowProperties', 'suppressAttributes'])
    set(view, field, false)
  settle(diagram)
  const { nameCompartment, partCompartment, flowPropertyCompartment } = live(view)
  assert.deepEqual(visible(), [nameCompartment, partCompartment, flowPropertyCompartment])
  // A line is the visibility sign, the name, then the type after a colon or the multiplicity in
  // brackets. A flow property puts its direction in front.
  assert.deepEqual(textsOf(partCompartment), ['+engine: Engine', '+wheels[4]'])
  assert.deepEqual(textsOf(flowPropertyCompartment), ['in +speed: Real'])
  assert.ok(partCompartment.getHeaderHeight() > 0)
})

test('a constraint block lists its constraints and parameters, and nothing else', () => {
  const view = node(make('SysMLConstraintBlock', { parameters: [property('x')] }), 0, 0)
  // Set directly on the view before it is opened, so no edit is involved. These lists stay away
  // even when nothing suppresses them.
  Object.assign(view, { suppressProperties: false, suppressOperations: false, suppressReceptions: false })
  open(view)
  const { nameCompartment, parameterCompartment, subViews } = live(view)
  assert.deepEqual(
    subViews.filter((each: any) => each.visible),
    [nameCompartment, parameterCompartment],
  )
})

test('a requirement tells its id and text, in lines that stay as long as there is a value', () => {
  const view = node(make('SysMLRequirement', { name: 'Brakes', id: 'R1', text: 'It stops.' }), 0, 0)
  const diagram = open(view)
  const lines = () => live(view).propertyValueCompartment.subViews
  assert.deepEqual(textsOf(live(view).propertyValueCompartment), ['id = "R1"', 'text = "It stops."'])
  const [, text] = lines()
  // An empty value removes its line and leaves the one for the text. When a value returns, its
  // line stands first again instead of being appended at the end.
  set(view.model, 'id', '')
  settle(diagram)
  assert.deepEqual(lines(), [text])
  project.checkIndexes()
  set(view.model, 'id', 'R2')
  settle(diagram)
  assert.deepEqual(textsOf(live(view).propertyValueCompartment), ['id = "R2"', 'text = "It stops."'])
  project.checkIndexes()
  // Saving, loading and settling must give the same text as before, so settling a loaded diagram
  // may neither add, drop nor alter a stored line.
  const written = project.text()
  project.manager.loadFromJson(JSON.parse(written))
  settle(live(diagram))
  assert.equal(project.text(), written, 'the lines of a file are found again')
})

test('lines that an edit brings are part of it: they go with it, and come back as the same ones', () => {
  const requirement = node(make('SysMLRequirement', { name: 'Brakes' }), 0, 0)
  const block = node(make('SysMLBlock', { parts: [property('pedal')] }), 200, 0) // it hides the list
  const diagram = open(requirement, block)
  // No settle follows these edits: the new lines have to come from the consequences that run along
  // with them.
  withConsequences(project.repository, { diagram, canvas }, () => {
    project.edit(() => set(requirement.model, 'id', 'R1'))
    project.edit(() => set(block, 'suppressParts', false))
  })
  assert.deepEqual(textsOf(live(requirement).propertyValueCompartment), ['id = "R1"'])
  assert.deepEqual(textsOf(live(block).partCompartment), ['+pedal'])
})

test('a long text makes a box narrow only when its line may wrap', () => {
  const text = 'The vehicle stops within forty metres on a wet road.'
  const view = node(make('SysMLRequirement', { name: 'Brakes', text }), 0, 0, { width: 120 })
  const diagram = open(view)
  // The width of 120 given above doesn't hold: without wrapping, the box grows to fit the whole
  // line.
  assert.ok(live(view).width > 300)
  const [line] = live(view).propertyValueCompartment.subViews
  // Wrapping allowed on the line or on the whole view is enough by itself. It is turned off again
  // at the end of each round, so the second round tests the view alone.
  for (const wrapping of [line, view]) {
    set(wrapping, 'wordWrap', true)
    // The box has grown past 300 by now, so it must be made narrow again before wrapping can show.
    set(view, 'width', 120)
    settle(diagram)
    assert.equal(live(view).width, 120)
    assert.ok(live(line).height > 40)
    set(wrapping, 'wordWrap', false)
    settle(diagram)
    assert.ok(live(view).width > 300)
  }
})

test('what views, viewpoints and value types tell', () => {
  const [ann, bob] = ['Ann', 'Bob'].map(name => make('SysMLStakeholder', { name }))
  const unit = make('UMLObject', { name: 'kg' })
  const safety = make('SysMLViewpoint', { name: 'Safety', stakeholders: [ann, bob], purpose: 'see' })
  const cost = make('SysMLViewpoint', { name: 'Cost', stakeholders: [bob] })
  const view = make('SysMLView', { name: 'V' })
  const mass = make('SysMLValueType', { name: 'Mass', unit, stereotype: 'own' })
  // The order matters, since the edges below pick nodes by index: 3 and 4 are the viewpoints and 5
  // is the view.
  const nodes = [ann, bob, unit, safety, cost, view, mass].map((each, i) => node(each, 0, 90 * i))
  const conforms = [safety, cost].map((each, i) =>
    edge(relate('SysMLConform', view, each), nodes[5], nodes[3 + i]),
  )
  const diagram = open(...nodes, ...conforms)
  const tells = (element: any) => textsOf(diagram.getViewOf(live(element)).propertyValueCompartment)
  assert.deepEqual(tells(ann), [])
  assert.deepEqual(tells(safety), ['/stakeholder = Ann, Bob', '/concern = <none>', 'purpose = "see"'])
  // The view's stakeholders are gathered from both viewpoints without repetition: Ann and Bob from
  // Safety and Bob from Cost give 'Ann, Bob'.
  assert.deepEqual(tells(view), ['/viewpoint = Safety, Cost', '/stakeholder = Ann, Bob'])
  assert.deepEqual(tells(mass), ['unit = kg'])
  assert.equal(live(nodes[6]).nameCompartment.stereotypeLabel.text, '«valueType»')
  const { stereotypeLabel } = live(conforms[0])
  assert.deepEqual([stereotypeLabel.text, stereotypeLabel.visible], ['«conform»', true])
})

/** A part of 100 × 80 with a port at a place on its border. */
function plug(left: number, top: number, ...flows: string[]): any {
  const type = make('SysMLBlock', { name: 'Plug', flowProperties: flows.map(flow) })
  const part = node(property('p', { type }), 100, 100, { width: 100, height: 80 })
  const port = node(make('SysMLPort', { type }), left, top)
  // The port must be contained in the part, as its side is told from the part's borders.
  part.addContainedView(port)
  open(part, port, node(type, 400, 0))
  return live(port)
}

test('arrows in a port tell which way things flow, seen from its part', () => {
  // The part spans 100 to 200 across and 100 to 180 down, and each place lies 7 before a border:
  // 93 for left and top, 193 for right, 173 for bottom. At the corner, 93 93, left wins over top.
  const rows: [place: [number, number], side: string, out: string][] = [
    [[93, 130], 'left', 'left'],
    [[193, 130], 'right', 'right'],
    [[140, 93], 'top', 'up'],
    [[140, 173], 'bottom', 'down'],
    [[93, 93], 'left', 'left'],
  ]
  const opposite: any = { left: 'right', right: 'left', up: 'down', down: 'up' }
  for (const [[x, y], side, out] of rows) {
    // Each expected pair is a direction and whether only the head is drawn. Flow both ways gives a
    // full arrow outwards and then a bare head inwards, whether it comes from two properties or
    // from a single inout.
    for (const [flows, expected] of [
      [['in'], [[opposite[out], false]]],
      [['out'], [[out, false]]],
      [
        ['in', 'out'],
        [
          [out, false],
          [opposite[out], true],
        ],
      ],
      [
        ['inout'],
        [
          [out, false],
          [opposite[out], true],
        ],
      ],
      [[], []],
    ] as [string[], [string, boolean][]][]) {
      const port = plug(x, y, ...flows)
      assert.equal(port.getPosition(canvas), side)
      const drawn: unknown[] = []
      // Replaces the drawing on this one view. The default matters: a call without the last
      // argument is recorded as false, as the table expects.
      port.drawArrow = (_canvas: unknown, way: string, headOnly = false) => drawn.push([way, headOnly])
      painted(port)
      assert.deepEqual(drawn, expected, `${side} ${flows}`)
    }
  }
  // A single arrow adds three entries to what is painted for a port without flows.
  assert.equal(painted(plug(93, 130, 'in')).length, painted(plug(93, 130)).length + 3)
})

/** A parameter at a place in a constraint of that size, which begins at 100, 100. */
function parameterAt(place: string, width: number, height: number): any {
  const [left, top] = place.split(' ').map(Number)
  // The kinds are named because a property can be shown as different views; here it has to be a
  // constraint with a parameter inside.
  const constraint = node(property('c'), 100, 100, { kind: 'SysMLConstraintPropertyView', width, height })
  const parameter = node(property('limit'), left, top, { kind: 'SysMLConstraintParameterView' })
  constraint.addContainedView(parameter)
  open(constraint, parameter)
  return live(parameter)
}

test('a constraint parameter keeps to the inside of the border, and stays in the upper left corner', () => {
  // With a constraint of 100 × 80 and a parameter of 14 × 14, the greatest left is 100 + 100 - 14
  // + 1 = 187 and the greatest top is 167. A place near a border snaps to it, one outside the
  // corner moves into it, and 110 110 goes to the right border.
  const rows: [place: string, kept: string][] = [
    ['150 170', '150 167'],
    ['104 140', '100 140'],
    ['150 104', '150 100'],
    ['180 140', '187 140'],
    ['100 100', '100 100'],
    ['95 98', '100 100'],
    ['110 110', '187 110'],
    ['187 167', '187 167'],
  ]
  for (const [place, kept] of rows) assert.equal(boxOf(parameterAt(place, 100, 80)), `${kept} 14 14`, place)
})

test('a constraint parameter keeps its side when its constraint gets another size', () => {
  // The height grows from 80 to 180 and the width from 300 to 500, so a parameter on the right
  // moves by 200 to 587 and one at the bottom by 100 to 267, while one at the top stays.
  for (const [place, resized] of [
    ['387 140', '587 140'],
    ['240 100', '240 100'],
    ['240 167', '240 267'],
  ]) {
    const parameter = parameterAt(place, 300, 80)
    Object.assign(parameter.containerView, { width: 500, height: 180 })
    settle(parameter._parent)
    assert.equal(boxOf(parameter), `${resized} 14 14`, place)
  }
})

test('a constraint parameter stays where undo has put it, whatever side it came to meanwhile', () => {
  for (const place of ['240 100', '240 167', '387 140']) {
    const parameter = parameterAt(place, 300, 80)
    const [left, top] = place.split(' ').map(Number)
    // At 90 × 60 none of the three places lies within the constraint any more, so the parameter
    // has to move.
    Object.assign(parameter.containerView, { width: 90, height: 60 })
    settle(parameter._parent)
    // Size and place are restored together before the next settle, as undo would do. Settling must
    // then accept the place instead of carrying the parameter along from the side it had come to.
    Object.assign(parameter.containerView, { width: 300, height: 80 })
    Object.assign(parameter, { left, top })
    settle(parameter._parent)
    assert.equal(boxOf(parameter), `${place} 14 14`)
  }
})

test('the name of a constraint parameter stands within its constraint, on whichever side the parameter is', () => {
  // The constraint spans 100 to 300 and 100 to 220. The places cover the left, right and top
  // borders, and the bottom near both of its ends, where a name could stick out.
  for (const place of ['100 140', '286 140', '180 100', '110 206', '270 206']) {
    const { x1, y1, x2, y2 } = parameterAt(place, 200, 120).nameLabel.getBoundingBox()
    assert.ok(x1 > 100 && y1 > 100 && x2 < 300 && y2 < 220, place)
  }
})

test('a connector names what flows each way, with an arrowhead beside each name', () => {
  const [tank, pump] = ['Tank', 'Pump'].map(name => make('SysMLBlock', { name }))
  const fuel = make('SysMLBlock', { name: 'Fuel' })
  const nodes = [tank, pump, fuel].map((each, i) => node(each, 0, 400 + 60 * i))
  const parts = [tank, pump].map((type, i) => node(property('p', { type }), 300 * i, 0))
  const itemProperty = property('back', { type: 'Air' })
  // The property is pushed into the list by hand, without the engine, so its parent has to be set
  // here as well.
  fuel.properties.push(Object.assign(itemProperty, { _parent: fuel }))
  const connector = make('SysMLConnector', {
    ownedElements: [
      relate('SysMLItemFlow', tank, pump, { conveyed: [fuel] }),
      relate('SysMLItemFlow', tank, pump, {}),
      relate('SysMLItemFlow', pump, tank, { itemProperty }),
    ],
  })
  Object.assign(connector.end1, { reference: parts[0].model })
  Object.assign(connector.end2, { reference: parts[1].model })
  const line = edge(connector, ...(parts as [any, any]))
  const diagram = open(...nodes, ...parts, line)
  const { itemFlowToHeadLabel: there, itemFlowToTailLabel: back } = live(line)
  // The second flow conveys nothing and leaves no trace in the label. A flow with an item property
  // shows that property's name and type.
  assert.deepEqual([there.text, back.text], ['Fuel', 'back: Air'])
  const heads: number[][] = []
  const fill = canvas.fillPolygon
  // The canvas is shared by the tests, so its method is put back right after painting. Only the x
  // of each point is kept, which is enough to tell left from right.
  canvas.fillPolygon = points => void heads.push(points.map(({ x }) => x))
  painted(live(line))
  canvas.fillPolygon = fill
  assert.equal(heads.length, 2)
  // In each polygon the first point is a wing and the second the tip. The pump lies to the right
  // at 300, so the arrow towards it has its tip at the greater x, and the other one the reverse.
  const [[wing, tip], [otherWing, otherTip]] = heads
  assert.ok(wing < tip && otherWing > otherTip, 'they point to the pump and to the tank')
  withConsequences(project.repository, { diagram, canvas }, () => set(fuel, 'name', 'Diesel'))
  assert.equal(live(line).itemFlowToHeadLabel.text, 'Diesel', 'at once')
  // With nothing left to name in this direction, the text becomes empty but the label stays
  // visible.
  project.engine.setProperty(live(connector).ownedElements[0], 'conveyed', [])
  settle(diagram)
  assert.deepEqual([live(line).itemFlowToHeadLabel.text, live(line).itemFlowToHeadLabel.visible], ['', true])
})

test('the arrowheads of what flows there and back lie on the line, at its bend too', () => {
  const [tank, pump] = ['Tank', 'Pump'].map(name => make('SysMLBlock', { name }))
  const parts = [tank, pump].map((type, i) => node(property('p', { type }), 300 * i, 200 * i))
  const flows = [relate('SysMLItemFlow', tank, pump), relate('SysMLItemFlow', pump, tank)]
  const connector = make('SysMLConnector', { ownedElements: flows })
  for (const [i, end] of [connector.end1, connector.end2].entries()) end.reference = parts[i].model
  const line = edge(connector, ...(parts as [any, any]))
  open(...[tank, pump].map(each => node(each, 600, 0)), ...parts, line)
  const view = live(line)
  // The line runs down from 20, 60 to the bend at 20, 220 and then right to 300, 220.
  const [bend, start, end] = [new Point(20, 220), new Point(20, 60), new Point(300, 220)]
  view.points.points = [start, bend, end]
  // A box without extent at the bend puts both labels exactly where the two segments meet, so the
  // place alone doesn't tell which segment an arrowhead belongs to.
  const atBend = () => new Rect(bend.x, bend.y, bend.x, bend.y)
  view.itemFlowToHeadLabel.getBoundingBox = view.itemFlowToTailLabel.getBoundingBox = atBend
  const drawn: Point[][] = []
  view.drawFlow = (_canvas: unknown, tip: Point, from: Point, to: Point) => drawn.push([tip, from, to])
  view.drawObject(canvas)
  // Both tips lie on the bend, but the flow to the head takes the segment that arrives there and
  // the flow to the tail the one that leaves it.
  assert.deepEqual(drawn, [
    [bend, start, bend],
    [bend, bend, end],
  ])
})

test('elements name themselves without their notation, and their kind where they have no stereotype', () => {
  // A stereotype of its own replaces the kind in a block's text but not in an interface block's.
  // Requirements and viewpoints show the bare name, and a viewpoint borrows the class icon.
  const rows: [kind: string, text: string, icon: string, stereotype?: string][] = [
    ['SysMLBlock', '«block»B', 'SysMLBlock'],
    ['SysMLBlock', '«own»B', 'SysMLBlock', 'own'],
    ['SysMLInterfaceBlock', '«interfaceBlock»B', 'SysMLInterfaceBlock', 'own'],
    ['SysMLConstraintBlock', '«constraint»B', 'SysMLConstraintBlock'],
    ['SysMLRequirement', 'B', 'SysMLRequirement'],
    ['SysMLViewpoint', 'B', 'UMLClass'],
  ]
  for (const [kind, text, icon, stereotype] of rows) {
    const element = make(kind, { name: 'B', stereotype })
    assert.deepEqual([element.getNodeText(), element.getNodeIcon()], [text, `tessaly-icon icon-${icon}`])
    // The display name is the kind without its first five letters, the prefix SysML.
    assert.equal(element.getDisplayClassName(), kind.slice(5))
  }
  const [a, b] = ['A', 'B'].map(name => make('SysMLBlock', { name }))
  const verify = relate('SysMLVerify', a, b, { stereotype: 'own' })
  // The two differ on purpose in this check: the node text keeps the kind «verify», while the
  // stereotype string gives the element's own. A trace has no such prefix and shows just its ends.
  assert.deepEqual([verify.getNodeText(), verify.getStereotypeString()], ['«verify» (A→B)', '«own»'])
  assert.equal(relate('SysMLTrace', a, b).getNodeText(), '(A→B)')
  assert.equal(verify.getDisplayClassName(), 'Verify')
  Object.assign(a, { isLeaf: true, isEncapsulated: true })
  assert.equal(a.getPropertyString(), '{leaf, isEncapsulated}')
})
