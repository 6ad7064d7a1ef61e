/*
 * Draws lifelines, connectors and messages on a communication diagram through a ConversationStudio
 * and checks where the arrows and texts come to stand. Before each test a new studio gets two
 * lifelines, a and b, side by side. A message view hangs on the connector view named by its
 * hostEdge, and its place is worked out from the course of that connector and from what lies
 * nearby. Tests therefore change something, let the diagram be arranged again and compare
 * coordinates. The last tests deal with what may be connected or dropped.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { Coord, EdgeView, Point } from 'tessaly/core/core.js'
import { ConversationStudio } from '../support/conversation.js'
import { touching } from '../support/touching.js'

let studio: ConversationStudio
let a: any
let b: any
beforeEach(() => {
  // Both lifelines are drawn by a click, a box without extent. The leading semicolon on the next
  // line keeps its bracket from being read as an index into this expression.
  studio = new ConversationStudio('UMLCommunicationDiagram')
  ;[a, b] = [50, 450].map(x => studio.draw('Lifeline', { at: [x, 100, x, 100] }))
})

/**
 * Gives the arrow from tail to head, so the order of the numbers also tells its direction. The
 * view is looked up anew on each call, as an edit may have changed it.
 */
const wayOf = (message: any) => {
  const { tailPoint: from, headPoint: to } = studio.live(message)
  return [from.x, from.y, to.x, to.y]
}
const saysWhat = ({ model }: any) => `${model.source.name} → ${model.target.name}`

test('a message brings the connector between the roles of its lifelines', () => {
  assert.deepEqual([a.width, a.height], [100, 30])
  const message = studio.draw('Forward Message', { tail: a, head: b })
  const { end1, end2, _parent } = message.model.connector
  const roles = [a, b].map(each => each.model.represent)
  // The connector joins the roles that the lifelines represent, not the lifelines, and belongs to
  // the first of these roles.
  assert.deepEqual([end1.reference, end2.reference, _parent], [...roles, roles[0]])
  // The boxes begin at x 50 and 450 and are 100 wide, so their middles are 100 and 500 and the
  // connector runs at y 115. The arrow is 40 long around the middle, 300, and lies 10 above the
  // line.
  assert.deepEqual(wayOf(message), [280, 105, 320, 105])
  assert.equal(message.nameLabel.text, '1 : Message1')
  // The same drag from a to b gives the opposite source and target, because the tool sets the
  // direction.
  const back = studio.draw('Reverse Message', { tail: a, head: b })
  assert.equal(saysWhat(back), 'Lifeline2 → Lifeline1')
})

test('further messages on a connector keep clear of each other, however it runs', () => {
  const c = studio.draw('Lifeline', { at: [50, 400, 50, 400] })
  const d = studio.draw('Lifeline', { at: [450, 700, 450, 700] })
  // Seen from a, these three lie level, straight below and aslant, which covers the directions a
  // connector can take.
  for (const head of [b, c, d]) {
    const connector = studio.draw('Connector', { tail: a, head })
    const first = studio.draw('Forward Message', { head: connector, at: [100, 100, 200, 100] })
    // The second message is dropped on the first one instead of the connector, and still has to
    // end up with the connector as its host.
    studio.draw('Reverse Message', { head: first, at: [100, 100, 200, 100] })
    assert.equal(studio.diagram.ownedViews.filter((each: any) => each.hostEdge === connector).length, 2)
  }
  const faults = touching(studio.diagram).filter(each => / touches ("|the line)/.test(each))
  assert.deepEqual(faults, [])
})

/**
 * Unlike the list in the test above, this is worked out on each call and also counts lifelines
 * that are touched.
 */
const faults = () => touching(studio.diagram).filter(each => / touches ("|Lifeline|the line)/.test(each))

test('a message gives way to a lifeline that comes near, and returns when that has left', () => {
  // The two stand one above the other, so the connector runs upright at x 300 between y 130 and
  // 210.
  const [c, d] = [100, 210].map(y => studio.draw('Lifeline', { at: [250, y, 250, y] }))
  const message = studio.draw('Forward Message', { tail: c, head: d })
  studio.edited(() => studio.engine.setProperty(studio.live(message).model, 'name', 'ask for it'))
  const free = wayOf(message)
  const move = (dx: number, dy: number) => {
    studio.edited(() => studio.engine.moveViews(studio.editor, [studio.live(b)], dx, dy))
    assert.deepEqual(faults(), [])
  }
  // This takes b from 450, 100 to 330, 160, just right of the connector, where the message would
  // have its room. The opposite move below must restore the very same coordinates, so the place
  // may not depend on earlier ones.
  move(-120, 60)
  assert.notDeepEqual(wayOf(message), free)
  move(120, -60)
  assert.deepEqual(wayOf(message), free)
  const { left, top, right, bottom } = studio.live(message).nameLabel
  // The note is laid exactly over the text of the message, which shows that other views than
  // lifelines push it away, too.
  studio.draw('Note', { at: [left, top, right, bottom] })
  assert.notDeepEqual(wayOf(message), free)
})

test('messages stand on both sides of their connector, within the diagram, each arrow nearest to its own', () => {
  // With its left border at 20 the user has its middle at 70, which leaves little room for a text
  // on the left of the upright connector. That is why the left border of each text is checked
  // against 0 below.
  const [user, stock] = [100, 300].map(y => studio.draw('Lifeline', { at: [20, y, 20, y] }))
  const connector = studio.draw('Connector', { tail: user, head: stock })
  const far = studio.draw('Lifeline', { at: [180, 300, 180, 300] })
  const farther = studio.draw('Lifeline', { at: [300, 300, 300, 300] })
  const connectors = [
    connector,
    ...[far, farther].map(head => studio.draw('Connector', { tail: user, head })),
  ]
  const messages = connectors.flatMap(each =>
    ['Forward Message', 'Reverse Message'].map(tool =>
      studio.draw(tool, { head: studio.live(each), at: [100, 100, 200, 100] }),
    ),
  )
  // The studio is passed as the second argument of map because live is taken off its object here
  // and would lose its this.
  for (const { hostEdge, tailPoint, headPoint, distance, ...message } of messages.map(studio.live, studio)) {
    assert.equal(distance, 10)
    assert.ok(message.nameLabel.left >= 0)
    const middle = new Point((tailPoint.x + headPoint.x) / 2, (tailPoint.y + headPoint.y) / 2)
    // The connectors are straight, so their first two points suffice for measuring the distance.
    // The one nearest to the middle of the arrow has to be its host, although all three fan out
    // from the same lifeline.
    const away = ({ points }: any) => Coord.distanceToLine(middle, points.points[0], points.points[1])
    const [nearest] = connectors.map(studio.live, studio).sort((a: any, b: any) => away(a) - away(b))
    assert.equal(nearest, hostEdge)
  }
})

test('a message stands beside another part of its connector when there is no room around the middle', () => {
  // Two rows of three boxes leave a gap from y 380 to 415 between them. The connector is led
  // through it at y 398, so there is no room for a text around its middle.
  for (const [x, y] of [
    [150, 350],
    [250, 350],
    [350, 350],
    [150, 415],
    [250, 415],
    [350, 415],
  ])
    studio.draw('Lifeline', { at: [x, y, x, y] })
  const connector = studio.live(studio.draw('Connector', { tail: a, head: b }))
  const message = studio.draw('Forward Message', { head: connector, at: [100, 100, 200, 100] })
  connector.points.__read('100:130;100:398;500:398;500:130')
  // Arranging twice makes sure that the place found by the first pass also survives a second one.
  for (let pass = 0; pass < 2; pass++) studio.diagram.arrangeDiagram(studio.editor.canvas)
  const [x1, y1, x2, y2] = wayOf(message)
  // Equal x means that the arrow has moved to one of the upright parts of the connector; it keeps
  // its length of 40.
  assert.equal(x1, x2)
  assert.equal(Math.abs(y1 - y2), 40)
  assert.deepEqual(
    touching(studio.diagram).filter(each => / touches (Lifeline|the line)/.test(each)),
    [],
  )
})

test('messages keep beside a connector that is hardly bent, on both sides', () => {
  const c = studio.draw('Lifeline', { at: [50, 300, 50, 300] })
  const connector = studio.live(studio.draw('Connector', { tail: a, head: c }))
  const messages = ['Forward Message', 'Reverse Message'].map(tool =>
    studio.draw(tool, { head: studio.live(connector), at: [100, 100, 200, 100] }),
  )
  const curved = studio.live(connector)
  curved.lineStyle = EdgeView.LS_CURVE
  // The middle point is only 1 off the straight line at x 100. Both arrows must still be upright
  // and less than 20 away from it.
  curved.points.__read('100:130;101:215;100:300')
  studio.repaint()
  for (const [x, , x2] of messages.map(wayOf)) assert.ok(x === x2 && Math.abs(x - 100) < 20, `${x} ${x2}`)
})

test('a message runs along its connector where that turns', () => {
  const c = studio.draw('Lifeline', { at: [450, 400, 450, 400] })
  const connector = studio.live(studio.draw('Connector', { tail: a, head: c }))
  const message = studio.draw('Forward Message', { head: connector, at: [100, 100, 200, 100] })
  connector.lineStyle = EdgeView.LS_CURVE
  // Measured along the corner points, the way is 285 down and 350 across. Its middle, after 317.5,
  // lies just behind the corner, where the curve turns, so the arrow slants.
  connector.points.__read('100:130;100:415;450:415')
  studio.diagram.arrangeDiagram(studio.editor.canvas)
  const [x1, y1, x2, y2] = wayOf(message)
  assert.ok(x1 < x2 && y1 < y2, 'slanting down')
  assert.deepEqual(
    touching(studio.diagram).filter(each => / touches ("|the line)/.test(each)),
    [],
  )
})

test('a further message is as far from its connector as the others there make it, whatever changes', () => {
  const connector = studio.draw('Connector', { tail: a, head: b })
  const [first, second] = ['Forward Message', 'Reverse Message'].map(tool =>
    studio.draw(tool, { head: studio.live(connector), at: [100, 100, 200, 100] }),
  )
  // The distance field stays 10 throughout, while the measured gap also contains the room taken by
  // the other message. Here it lies between 20 and 50 and falls back to 10 once the first message
  // is deleted.
  const away = () => {
    const { hostEdge, distance, tailPoint } = studio.live(second)
    assert.equal(distance, 10)
    const [from, to] = hostEdge.points.points
    return Math.round(Coord.distanceToLine(tailPoint, from, to))
  }
  const beside = away()
  assert.ok(beside > 20 && beside < 50)
  studio.edited(() => studio.engine.deleteElements([studio.live(first).model], []))
  assert.equal(away(), 10)
})

test('a text that is moved onto its connector stays there, and so does its arrow', () => {
  for (const [x, y] of [
    [450, 100],
    [450, 250],
    [50, 400],
  ]) {
    const to = studio.draw('Lifeline', { at: [x, y, x, y] })
    const connector = studio.draw('Connector', { tail: a, head: to })
    const message = studio.draw('Forward Message', { head: connector, at: [100, 100, 200, 100] })
    const before = wayOf(message)
    const text = studio.live(message).nameLabel
    const way = studio.live(connector).getCourse()
    const { x: right, y: down } = studio.live(message).getCenter()
    // The text is to move by the offset from the centre of the message to the middle of the
    // connector's first part.
    const [toX, toY] = [(way[0].x + way[1].x) / 2 - right, (way[0].y + way[1].y) / 2 - down]
    // Angles count upwards while y grows downwards, hence the minus. A target 10 straight below
    // gives atan2(-10, 0), a quarter turn down, and a length of 10.
    const angle = Math.atan2(-toY, toX)
    studio.edited(() => studio.engine.moveParasiticView(studio.editor, text, angle, Math.hypot(toX, toY)))
    const place = () => studio.live(message).nameLabel.getBoundingBox()
    const moved = place()
    assert.ok(Coord.wayInRect(way, moved))
    studio.repaint()
    // The arrow must be where it was before the text moved, and the text where it was put:
    // arranging again may not push it off the line.
    assert.deepEqual([wayOf(message), place()], [before, moved])
  }
})

test('connectors end at lifelines that stand for something', () => {
  const connector = studio.draw('Connector', { tail: a, head: b })
  const constraint = studio.add('UMLConstraint', studio.home)
  const note = studio.edited(() => studio.drop(constraint))
  assert.deepEqual([connector.canConnectTo(a, true), connector.canConnectTo(note, true)], [true, false])
  assert.equal(studio.refusal('Connector', a, note), 'Invalid connection (Connector)')
  assert.equal(studio.refusal('Forward Message', a, note), 'Invalid connection (Message)')
  // Nothing is changed in the view of b. Without a role its lifeline has nothing that a connector
  // could end at, so both tools refuse it.
  studio.engine.setProperty(b.model, 'represent', null)
  assert.equal(studio.refusal('Connector', a, b), 'Invalid connection (Connector)')
  assert.equal(studio.refusal('Forward Message', a, b), 'Invalid connection (Message)')
})

test('a dropped message is shown on its connector, or gets one', () => {
  const interaction = studio.diagram._parent
  const ends = { source: a.model, target: b.model }
  const message = studio.add('UMLMessage', interaction, ends, 'messages')
  const view = studio.drop(message)
  // The message was added without a connector; dropping it has to supply one and hang the view on
  // it.
  assert.equal(view.hostEdge.model, studio.live(message).connector)
  assert.equal(studio.diagram.canAcceptModel(studio.live(message)), false)
  // This lifeline gets no role, so a message to it cannot have a connector.
  const mute = studio.add('UMLLifeline', interaction, {}, 'participants')
  studio.drop(mute)
  const unheard = studio.add('UMLMessage', interaction, { source: a.model, target: mute }, 'messages')
  const before = studio.text()
  assert.equal(studio.drop(unheard), null)
  // Comparing the whole text shows that a refused drop leaves no half-made connector or view
  // behind.
  assert.equal(studio.text(), before)
})
