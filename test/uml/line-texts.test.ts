/*
 * Checks where the texts of lines and ports come to stand once a diagram is opened, moved, edited
 * or loaded again. Tests describe nodes and edges, hand them to open in drawing order, and then
 * read positions from the live views. The helpers touching and misread return lists, so an empty
 * list means that nothing was found. The project is shared by the tests, and each one opens its
 * own diagram in it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type Canvas, Coord, EdgeView, type NodeView, Point, registerTypes } from 'tessaly/core/core.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { canvas, open, project, settle } from '../support/drawn.js'
import { makeLargeClassDiagram } from '../support/large-class-diagram.js'
import { associate, edge, live, make, node } from '../support/sheet.js'
import { misread, touching } from '../support/touching.js'

const { LS_OBLIQUE, LS_RECTILINEAR, LS_CURVE } = EdgeView

/**
 * Takes the centre, not the corner: box(500, 500) covers 460 to 540 across and 480 to 520 down.
 */
const box = (x: number, y: number) =>
  node(make('UMLClass', { name: 'Order' }), x - 40, y - 20, {
    ...{ width: 80, height: 40, suppressAttributes: true, suppressOperations: true },
  })

/**
 * Gives the line five texts: its name, and a role name and a multiplicity at either end. The first
 * end belongs to from, which is the tail, so the tail labels read "owner" and "0..1".
 */
function line(from: NodeView, to: NodeView, lineStyle = LS_OBLIQUE) {
  const ends = [
    { name: 'owner', multiplicity: '0..1' },
    { name: 'vehicle', multiplicity: '1..*' },
  ] as const
  return edge(associate(from.model!, to.model!, { name: 'holds' }, ...ends), from, to, { lineStyle })
}

test('lines in eight directions from one class: each text is read as its line’s and touches nothing', () => {
  for (const lineStyle of [LS_OBLIQUE, LS_CURVE]) {
    for (const [width, height] of [
      [200, 140],
      [240, 180],
      [200, 300],
    ]) {
      const hub = box(500, 500)
      // Rounding turns cosine and sine into -1, 0 or 1, so the diagonals end at the corners of a
      // rectangle. With 200 and 140, the first eighth gives 0.71, rounded to 1, and a box at 700,
      // 640.
      const others = [0, 1, 2, 3, 4, 5, 6, 7].map(eighth => {
        const angle = (eighth * Math.PI) / 4
        return box(500 + Math.round(Math.cos(angle)) * width, 500 + Math.round(Math.sin(angle)) * height)
      })
      const diagram = open(hub, ...others, ...others.map(other => line(hub, other, lineStyle)))
      assert.deepEqual([touching(diagram), misread(diagram)], [[], []], `${width} ${height}`)
    }
  }
})

test('texts keep to their side of a line and close to its end, whichever way it runs', () => {
  const hub = box(500, 500)
  const places = [
    [740, 500],
    [260, 500],
    [500, 740],
    [500, 260],
  ]
  for (const [x, y] of places) {
    const other = box(x, y)
    const association = line(hub, other, LS_RECTILINEAR)
    const diagram = open(hub, other, association)
    assert.deepEqual(touching(diagram), [])
    const { tailRoleNameLabel: role, tailMultiplicityLabel: multiplicity } = live(association)
    const [from, to] = live(association).points.points
    // The sign of the cross product tells on which side of the directed line a text stands. For a
    // line to the right, a text above it has a smaller y and gives -1. For a line to the left the
    // same place gives 1, so the expected sides turn with the line.
    const sideOf = (text: NodeView) => {
      const { x, y } = text.getCenter()
      return Math.sign((to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x))
    }
    assert.deepEqual([sideOf(role), sideOf(multiplicity)], [-1, 1])
    for (const { left, top, right, bottom } of [role, multiplicity]) {
      // A gap is negative where the text does not lie beyond that border of the hub, so the
      // largest one is the real distance. A text that starts at 548 beside the border at 540 gives
      // 8.
      const gaps = [left - hub.getRight(), hub.left - right, top - hub.getBottom(), hub.top - bottom]
      assert.equal(Math.round(Math.max(...gaps)), 8)
    }
  }
})

test('what is told of one end of a short line never stands at the other one', () => {
  for (const down of [90, 100, 120]) {
    const whole = box(500, 300)
    // At 90 down, the borders of the boxes are just 90 - 40 = 50 apart, so the texts of both ends
    // have little room between them.
    const parts = [-110, 0, 110].map(aside => box(500 + aside, 300 + down))
    const lines = parts.map(part => line(part, whole))
    open(whole, ...parts, ...lines)
    for (const each of lines.map(live)) {
      const ends = [each.points.points[0], each.points.points.at(-1)!]
      const [own, other] = [each.tailMultiplicityLabel, each.headMultiplicityLabel]
      // Each multiplicity is paired with the two ends, its own first. The tail is at the part and
      // the head at the whole, so the other text needs the ends in reverse.
      for (const [text, [near, far]] of [[own, ends] as const, [other, ends.toReversed()] as const]) {
        const middle = text.getCenter()
        assert.ok(Coord.distance(middle, near) < Coord.distance(middle, far), `${down}: ${text.text}`)
      }
    }
  }
})

test('the name of a line keeps clear of the border that the line crosses', () => {
  const [above, below] = [box(200, 100), box(200, 360)]
  // The packages meet at y 230. The line runs from 120, the bottom of the upper box, to 340, the
  // top of the lower one, so its middle lies exactly on that border.
  const packages = [0, 230].map((top, i) => {
    const frame = node(make('UMLPackage', { name: `Package${i}` }), 20, top, { width: 400, height: 230 })
    frame.addContainedView([above, below][i])
    return frame
  })
  assert.deepEqual(touching(open(...packages, above, below, line(above, below))), [])
})

test('names of lines that run side by side stand at their own line, whichever way it runs', () => {
  for (const distance of [20, 24, 40]) {
    const [left, right] = [100, 400].map(x => {
      const view = box(x, 200)
      // High enough for four lines with 10 to spare above and below: 100 for a distance of 20,
      // with the lines at y 200, 220, 240 and 260.
      return Object.assign(view, { height: 4 * distance + 20 })
    })
    const lines = [0, 1, 2, 3].map(i => {
      // Neighbouring lines run in opposite directions, so a name cannot be right merely because it
      // keeps to one side of the direction.
      const [from, to] = i % 2 ? [right, left] : [left, right]
      const flow = edge(associate(from.model!, to.model!, { name: `flow ${i}` }), from, to, {
        lineStyle: LS_RECTILINEAR,
      })
      const y = left.top + 10 + (i + 0.5) * distance
      flow.points.points = [new Point(from.getRight(), y), new Point(to.left, y)]
      return flow
    })
    const diagram = open(left, right, ...lines)
    assert.deepEqual([touching(diagram), misread(diagram)], [[], []], `${distance} apart`)
  }
})

test('names of lines between the ports of two components stand at their own line', () => {
  const parts = [100, 400].map(x =>
    node(make('UMLComponent', { name: 'Part' }), x, 100, { width: 120, height: 140 }),
  )
  const ports = parts.map((part, side) =>
    [0, 1, 2, 3].map(i => {
      const model = make('UMLPort')
      // The port is entered on both sides by hand, in the list of its owner and as a child with a
      // parent.
      part.model.attributes.push(model)
      model._parent = part.model
      // Each port starts 7 before the border it sits on: 220 - 7 = 213 at the right side of the
      // first part, 400 - 7 = 393 at the left side of the second.
      const port = node(model, side ? 393 : 213, 130 + 22 * i)
      part.addContainedView(port)
      return port
    }),
  )
  const lines = [0, 1, 2, 3].map(i => {
    // Even lines start at the left part and odd ones at the right; both join ports of the same
    // height.
    const [from, to] = [ports[i % 2][i], ports[1 - (i % 2)][i]]
    const model = make('UMLDependency', { name: `what is said ${i}`, source: from.model, target: to.model })
    return edge(model, from, to, { lineStyle: LS_OBLIQUE })
  })
  const diagram = open(...parts, ...ports.flat(), ...lines)
  assert.deepEqual([touching(diagram), misread(diagram)], [[], []])
})

test('the name of a bent line gives way along the line, around the bend', () => {
  const [from, to, other] = [box(500, 100), box(200, 300), box(500, 310)]
  const join = (from: NodeView, name: string) =>
    edge(associate(from.model!, to.model!, { name }), from, to, { lineStyle: LS_RECTILINEAR })
  const bent = join(from, 'sells')
  assert.deepEqual(touching(open(from, to, other, bent, join(other, ''))), [])
  // The course has three points, so there are two segments, one on each side of the bend.
  const [start, bend, end] = live(bent).getCourse()
  const around = live(bent).nameLabel.getBoundingBox()
  // Once grown by 9, the box of the name must meet one of the segments: the name may slide round
  // the bend but not drift away from the line.
  around.expand(9)
  assert(Coord.lineInRect(start, bend, around) || Coord.lineInRect(bend, end, around))
})

test('a text that somebody has moved stays at its angle and distance; others give way to it', () => {
  const [from, to] = [box(100, 300), box(500, 300)]
  const association = line(from, to)
  const diagram = open(from, to, association)
  const { nameLabel, tailRoleNameLabel } = live(association)
  const { x, y } = tailRoleNameLabel.getCenter()
  const [tail] = live(association).points.points
  // Puts the name exactly where the role name stands. The angle and distance are taken from the
  // middle of the line at x 300, and y is subtracted the other way round because it grows
  // downwards.
  Object.assign(nameLabel, {
    alpha: Math.atan2(tail.y - y, x - 300),
    distance: Math.hypot(300 - x, tail.y - y),
  })
  settle(diagram)
  const moved = nameLabel.getCenter()
  // The name keeps the place it was given, to within 3. Since nothing touches afterwards, it is
  // the role name that has moved away.
  assert(Math.hypot(moved.x - x, moved.y - y) < 3)
  assert.deepEqual(touching(diagram), [])
})

test('the name of a port stands outside its owner, on each side', () => {
  const owner = make('UMLClass', { name: 'Car' })
  const car = node(owner, 200, 200, { width: 200, height: 160 })
  // Points on the border of the car, in the order left, right, top, bottom; 7 is taken off below
  // so that the port has its middle there.
  const ports = [
    [200, 260],
    [400, 260],
    [280, 200],
    [280, 360],
  ].map(([x, y]) => {
    const model = make('UMLPort', { name: 'a long name', stereotype: 'plug' })
    owner.attributes.push(model)
    model._parent = owner
    const port = node(model, x - 7, y - 7)
    car.addContainedView(port)
    return port
  })
  open(car, ...ports)
  const area = live(car).getBoundingBox()
  for (const port of ports.map(live)) {
    const [name, stereotype] = [port.nameLabel, port.stereotypeLabel].map(text => text.getBoundingBox())
    // Both texts must be clear of the owner, and of each other as well, since they share the room
    // beside the port.
    assert(!Coord.rectInRect(name, area) && !Coord.rectInRect(stereotype, area))
    assert(!Coord.rectInRect(name, stereotype))
  }
})

test('a line that places its text itself is obeyed, and so is a text that belongs on its line', () => {
  class OwnPlaceView extends type.UMLDependencyView {
    arrangeObject(canvas: Canvas): void {
      super.arrangeObject(canvas)
      // Set after the call to super, whose own placing would otherwise have the last word.
      Object.assign(this.nameLabel, { left: 7, top: 9 })
    }
  }
  class OnLineView extends type.UMLDependencyView {
    constructor() {
      super()
      // A distance of 0 marks the text as one that belongs on the line, so it must not be pushed
      // to a side.
      this.nameLabel.distance = 0
    }
  }
  registerTypes(OwnPlaceView, OnLineView)
  const [own, on] = [OwnPlaceView, OnLineView].map(({ name }) => {
    // The view class has to be known twice: as a type, and by name in the metamodel with the view
    // it extends. That same name is then the kind of the edge.
    app.metamodels.register({ [name]: { name, kind: 'class', super: 'UMLDependencyView' } })
    const [from, to] = [box(200, 100), box(600, 100)]
    const model = make('UMLDependency', { name: 'uses', source: from.model, target: to.model })
    const dependency = edge(model, from, to, { kind: name })
    open(from, to, dependency)
    return live(dependency).nameLabel
  })
  assert.deepEqual([own.left, own.top], [7, 9])
  // The middle between the boxes at 200 and 600 is 400, 100; the centre of the text may be off by
  // less than 2.
  const { x, y } = on.getCenter()
  assert.ok(Math.hypot(x - 400, y - 100) < 2, `${x} ${y}`)
})

test('texts keep clear of the names of ports, and lines end before the name of an interface', () => {
  const owner = make('UMLClass', { name: 'Car' })
  const model = make('UMLPort', { name: 'socket' })
  owner.attributes.push(model)
  model._parent = owner
  const car = node(owner, 100, 200, { width: 120, height: 80 })
  const port = node(model, 213, 233)
  car.addContainedView(port)
  // The car ends at 220 and this box begins at 290, so the names "socket" and "plug" compete for a
  // stretch of 70.
  const other = box(330, 240)
  const plug = edge(associate(model, other.model!, { name: 'plug' }), port, other, { lineStyle: LS_OBLIQUE })
  assert.deepEqual(touching(open(car, port, other, plug)), [])

  const ball = node(make('UMLInterface', { name: 'Payment' }), 260, 100)
  const user = box(290, 300)
  const need = edge(make('UMLDependency', { source: user.model, target: ball.model }), user, ball)
  open(ball, user, need)
  const { x, y } = live(ball).nameCompartment.getBoundingBox().getCenter()
  // The point 40 below the name must be on the line. This proves that the line runs straight
  // towards the name, so that the next check does not pass merely because the line runs elsewhere.
  assert(live(need).containsPoint(canvas, x, y + 40))
  assert(!live(need).containsPoint(canvas, x, y))
})

test('a text gives way to boxes and lines that its own line only passes, and comes back when they leave', () => {
  const [from, to] = [box(100, 300), box(600, 300)]
  // These two stand at x 350, which is the middle of the line between 140 and 560, so the crossing
  // line goes right through it.
  const [above, below] = [box(350, 40), box(350, 560)]
  const sells = edge(associate(from.model!, to.model!, { name: 'sells' }), from, to)
  const crossing = edge(associate(above.model!, below.model!), above, below)
  const stranger = box(800, 300)
  const diagram = open(from, to, sells, above, below, crossing, stranger)
  const { engine, repository } = project
  const editor = { diagram, canvas }
  // Has to come before the moves, whose effects on texts are expected to be undone together with
  // them.
  recordConsequences(repository, editor)
  const { nameLabel } = live(sells)
  // Settling again must leave the document as it was, which shows that the edit or the undo before
  // had already put each text in its final place.
  const look = () => {
    const text = project.text()
    settle(diagram)
    assert.equal(project.text(), text, 'everything has its place already')
    assert.deepEqual([...touching(diagram), ...misread(diagram)], [])
    return { text, place: `${nameLabel.left} ${nameLabel.top}` }
  }
  const seen = [look()]
  // First the crossing line goes aside to x 150. Then the stranger comes from 800, 300 to 350,
  // 266, where it ends 14 above the line and covers the room there, and finally it returns.
  for (const [views, dx, dy] of [
    [[above, below], -200, 0],
    [[stranger], -450, -34],
    [[stranger], 450, 34],
  ] as const) {
    engine.moveViews(editor, views.map(live), dx, dy)
    seen.push(look())
  }
  const [struck, free, covered, freeAgain] = seen.map(({ place }) => place)
  // Each of the three situations gives a different place, while the same situation gives the same
  // place again.
  assert.equal(new Set([struck, free, covered]).size, 3)
  assert.equal(freeAgain, free)
  // Goes back through the states before each move, latest first. There are four states and three
  // moves, so three undos lead to the beginning.
  for (const { text } of seen.slice(0, -1).reverse()) {
    repository.undo()
    assert.equal(look().text, text)
  }
})

test('a large diagram is seen before its texts have looked for places, and may be edited before', () => {
  // Views without a role label yield nothing, so the list holds lines alone, in drawing order.
  const places = (diagram: any): string[] =>
    diagram.ownedViews.flatMap(({ nameLabel, tailRoleNameLabel: role }: any) =>
      role ? `${nameLabel.left} ${nameLabel.top} ${role.left} ${role.top}` : [],
    )
  const large = makeLargeClassDiagram(25, 20)
  const made = open(...large)
  // The result tells whether texts still have to look for their places: false for a diagram that
  // is already arranged, true for one just loaded.
  const arrange = (diagram: any) => diagram.beforePlacingTexts(() => diagram.arrangeDiagram(canvas))
  assert.equal(arrange(made), false, 'what has been arranged stays as it is')
  const right = places(made)
  // The 25 × 20 = 500 classes come first, so index 500 is the first line, and index 0 in the list
  // of places.
  const line = live(large[500])
  line.nameLabel.left += 40 // as an earlier version may have stored it
  const stored = places(made)
  const text = project.text()

  // Each call builds a new diagram from the same stored text, with the name still 40 off.
  const reopen = (): any => project.manager.loadFromJson(text).ownedElements.at(-1)
  const opened = reopen()
  assert.equal(arrange(opened), true)
  assert.deepEqual(places(opened), stored)
  // The first arrangement keeps the stored places; an ordinary one afterwards moves the texts to
  // where they were before the shift.
  opened.arrangeDiagram(canvas)
  assert.deepEqual(places(opened), right)

  const edited = reopen()
  arrange(edited)
  const before = project.text()
  const editor = { diagram: edited, canvas }
  recordConsequences(project.repository, editor)
  // Moving the last class by 8 also corrects the name of the first line. A single undo must then
  // take back both, down to the shifted place.
  project.engine.moveViews(editor, [edited.ownedViews[499]], 0, 8)
  assert.deepEqual(places(edited)[0], right[0])
  project.repository.undo()
  assert.equal(project.text(), before)
})

test('the name of a port gives way to a line that arrives slanted', () => {
  const owner = make('UMLClass', { name: 'Car' })
  const model = make('UMLPort', { name: 'a long name', _parent: owner })
  owner.attributes.push(model)
  // The port is centred at 400, 280, so the line arrives from the upper left in one round and from
  // the lower left in the other.
  for (const y of [100, 500]) {
    const car = node(owner, 400, 200, { width: 200, height: 160 })
    const port = node(model, 393, 273)
    car.addContainedView(port)
    const other = box(100, y)
    const plug = edge(associate(model, other.model!), port, other, { lineStyle: LS_OBLIQUE })
    assert.deepEqual(touching(open(car, port, other, plug)), [], `${y}`)
  }
})

test('the name of a port at the left side of the diagram can be read', () => {
  const owner = make('UMLClass', { name: 'Car' })
  const model = make('UMLPort', { name: 'a very long name', _parent: owner })
  owner.attributes.push(model)
  // The left border is at x 10, which leaves far too little room outside for the name; it must
  // still not get a negative position.
  const car = node(owner, 10, 10, { width: 300, height: 200 })
  const port = node(model, 3, 130)
  car.addContainedView(port)
  open(car, port)
  const { left, top } = live(port).nameLabel
  assert.ok(left >= 0 && top >= 0, `${left} ${top}`)
})

/** A class with ports in a row on one of its sides, so far apart, in the middle of nowhere. */
function withPorts(
  [right, down]: number[],
  apart: number,
  names = ['order', 'items', 'price', 'a long name'],
) {
  const owner = make('UMLClass', { name: 'Shop' })
  // The shop covers 400 to 700 across and 400 to 600 down, so its centre is 550, 500.
  const [width, height] = [300, 200]
  const shop = node(owner, 400, 400, { width, height, suppressAttributes: true })
  const ports = names.map((name, i) => {
    const model = make('UMLPort', { name, _parent: owner })
    owner.attributes.push(model)
    // Ports start 40 from the corner. With four of them 48 apart, the last is at 184, well within
    // the width of 300.
    const along = 40 + i * apart
    // Along the row the position varies; across it, it is fixed at the border: 550 + 150 = 700 for
    // the right side, 400 for the left.
    const x = right ? 550 + (right * width) / 2 : 400 + along
    const y = down ? 500 + (down * height) / 2 : 400 + along
    const port = node(model, x - 7, y - 7)
    shop.addContainedView(port)
    return port
  })
  return { shop, ports }
}

/**
 * Directions that point out of the box as right and down: right, left, bottom and top.
 */
const sides = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
]

test('the names of ports side by side stand at their own one, also once lines leave these', () => {
  for (const [right, down] of sides) {
    // Below one another, names need just their height; next to one another they need their width,
    // hence the larger step.
    const apart = right ? 22 : 48
    for (const isJoined of [false, true]) {
      const { shop, ports } = withPorts([right, down], apart)
      const lines = ports.flatMap(port => {
        if (!isJoined) return []
        const other = box(port.left + 7 + 400 * right, port.top + 7 + 400 * down)
        // Shrinks the box to 8 by 8 around the same centre: (80 - 8) / 2 = 36 and (40 - 8) / 2 =
        // 16. The lines then run straight outwards without their boxes overlapping.
        Object.assign(other, { width: 8, height: 8, left: other.left + 36, top: other.top + 16 })
        return [other, edge(associate(port.model, other.model!), port, other, { lineStyle: LS_OBLIQUE })]
      })
      const diagram = open(shop, ...ports, ...lines)
      const where = `${right} ${down} ${isJoined}`
      assert.deepEqual(touching(diagram), [], where)
      for (const { nameLabel } of ports.map(live)) {
        const { x, y } = nameLabel.getCenter()
        // Distance is measured along the side alone, because across it the ports are all equally
        // far.
        const away = (port: any) => {
          const center = live(port).getCenter()
          return Math.abs(right ? center.y - y : center.x - x)
        }
        const nearest = ports.toSorted((a, b) => away(a) - away(b))[0]
        assert.equal(nearest.model.name, nameLabel.text, where)
      }
    }
  }
})

test('a line that reaches a port from inside its box has no say in the place of the name outside', () => {
  const { shop, ports } = withPorts([1, 0], 22)
  const places = () => ports.map(live).map(({ nameLabel }) => [nameLabel.left, nameLabel.top])
  const outer = ports.map(port => {
    // The same height as the middle of the port, so the outer lines leave level. They are there in
    // both rounds, which leaves the inner lines as the difference.
    const other = box(1000, port.top + 7)
    return [other, edge(associate(port.model, other.model!), port, other)]
  })
  open(shop, ...ports, ...outer.flat())
  const before = places()
  // Covers 460 to 540 and 560 to 600, inside the shop, so its lines come to the ports from within.
  const inner = box(500, 580)
  shop.addContainedView(inner)
  const lines = ports.map(port => edge(associate(inner.model!, port.model), inner, port))
  open(shop, ...ports, inner, ...lines, ...outer.flat())
  assert.deepEqual(places(), before)
})

test('of two texts the one that was drawn later gives way, whatever their identifiers', () => {
  const placesWith = (identifiers: string[]) => {
    // Just 20 apart along the top, the names cannot all take the same place beside their port, so
    // the order of choosing matters.
    const { shop, ports } = withPorts([0, -1], 20)
    for (const [i, port] of ports.entries()) port._id = identifiers[i]
    // The shop is view 0 and the first port view 1, which is the one that is taken out and put at
    // the end below.
    const diagram = open(shop, ...ports)
    const places = () => ports.map(live).map(({ nameLabel }) => `${nameLabel.left} ${nameLabel.top}`)
    const drawn = places()
    // Who comes to the front chooses last, at once as after opening the file again.
    diagram.ownedViews.push(...diagram.ownedViews.splice(1, 1))
    settle(diagram)
    const changed = places()
    const again: any = project.manager.loadFromJson(project.text()).ownedElements.at(-1)
    settle(again)
    assert.deepEqual(places(), changed)
    return [drawn, changed]
  }
  const rising = placesWith(['a', 'b', 'c', 'd'])
  // Other identifiers in another order must lead to the same places, both as drawn and after the
  // change.
  assert.deepEqual(placesWith(['d', 'b', 'a', 'c']), rising)
  // Without this, the test would also pass if the drawing order had no influence.
  assert.notDeepEqual(rising[0], rising[1])
})

test('no box stands between a text and its line, nor does a text cover the words of one around an end', () => {
  const [above, employee] = [box(300, 130), box(300, 200)]
  const manages = edge(
    associate(employee.model!, employee.model!, {}, { multiplicity: '0..1' }),
    employee,
    employee,
  )
  open(above, employee, manages)
  const { top, bottom } = live(manages).tailMultiplicityLabel
  // The box above covers 110 to 150. The text must start below 110 and end below 150, so it cannot
  // stand on the far side of that box.
  assert.ok(top > above.getBottom() - 40 && bottom > 150, `${top}`)

  const [user, system, part] = [box(360, 60), box(360, 400), box(140, 330)]
  // The system now covers 30 to 690 and 200 to 600 and surrounds the part, so the line from the
  // user crosses its upper border.
  Object.assign(system, { left: 30, top: 200, width: 660, height: 400 })
  const asks = edge(associate(user.model!, part.model!, { name: 'orders drinks and cakes' }), user, part)
  // The longer name makes the words wider, so that they reach further across the way of the line.
  for (const name of ['A system of the shop', 'A system of the shop and all of its many customers']) {
    system.model!.name = name
    open(user, system, part, asks)
    const words = live(system).nameCompartment.nameLabel.getBoundingBox()
    assert.ok(!Coord.rectInRect(words, live(asks).nameLabel.getBoundingBox()), name)
  }
})

test('texts beside a line at the upper left corner stay on the diagram', () => {
  // The first box has its corner at 0, 0, so any text placed left of the downward line or above
  // the other one has barely 40 or 20 to the edge.
  const [first, below, beside] = [box(40, 20), box(40, 200), box(300, 20)]
  const lines = [below, beside].map(other => line(first, other))
  open(first, below, beside, ...lines)
  for (const { subViews } of lines.map(live))
    for (const { visible, text, left, top } of subViews)
      if (visible && text) assert.ok(left >= 0 && top >= 0, `${text} ${left} ${top}`)
})
