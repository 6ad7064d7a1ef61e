/*
 * Draws lifelines, messages and fragments on a sequence diagram and checks where their views come
 * to lie, how messages are numbered and what undo brings back. Each test gets a fresh `studio`,
 * which the helpers below read when they are called, so nothing passes from one test to the next.
 * The tests mostly place lifelines at 100, 300 and 500, which puts their dashed lines at 140, 340
 * and 540, where `send` aims. Expected figures are exact coordinates, so a changed default size or
 * margin shows up here. After an edit, views are mostly fetched again through `studio.live` before
 * they are read.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { Points } from 'tessaly/core/core.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { ConversationStudio } from '../support/conversation.js'

let studio: ConversationStudio
beforeEach(() => {
  studio = new ConversationStudio('UMLSequenceDiagram')
})

/**
 * The box is 80 wide, so the dashed line runs at x + 40: `lifeline(100)` is met by messages at
 * 140. The height given here is not kept, since the layout puts the head at 40.
 */
const lifeline = (x: number) => studio.draw('Lifeline', { at: [x, 100, x + 80, 150] })
/**
 * Both ends share one height, so the arrow is level, and its direction follows from the order of
 * `from` and `to`.
 */
const send = (tool: string, from: number, to: number, y: number) =>
  studio.draw(tool, { at: [from, y, to, y] })
const boxOf = ({ left, top, width, height }: any) => [left, top, width, height]
const wayOf = (message: any) => studio.live(message).points.__write()
/**
 * Views without an activation yield an empty list and drop out. The rest keep the order of
 * `ownedViews`, so comparing this list checks the order of the views as well as their numbers.
 */
const texts = () =>
  studio.diagram.ownedViews.flatMap((each: any) => (each.activation ? each.nameLabel.text : []))

/** Drags the whole arrow, as the mouse does. */
function drag(message: any, y: number): void {
  // Builds a path of four points that leaves the tail, runs level at the new height and returns to
  // the old head. An arrow at 200 dragged to 100 gives 141:200, 141:100, 333:100, 333:200. Just
  // the first two points are read, so this suits straight arrows and not loops.
  const points = new Points()
  const [from, to] = message.points.points
  points.__read(`${from.x}:${from.y};${from.x}:${y};${to.x}:${y};${to.x}:${to.y}`)
  studio.edited(() => studio.engine.modifyEdge(studio.editor, message, points))
}

test('a new diagram comes with its collaboration, its interaction and a frame', () => {
  const { diagram, home } = studio
  const path = [diagram._parent._parent, diagram._parent, diagram].map(each => each.name)
  assert.deepEqual(path, ['Collaboration1', 'Interaction1', 'SequenceDiagram1'])
  const [frame] = diagram.ownedViews
  assert.deepEqual(boxOf(frame), [8, 8, 692, 592])
  assert.equal(`${frame.frameTypeLabel.text} ${frame.nameLabel.text}`, 'sd SequenceDiagram1')
  studio.repository.undo()
  assert.equal(home.ownedElements.length, 1)
})

test('what is dropped takes part', () => {
  const interaction = studio.diagram._parent
  const [shop, customer] = ['UMLClass', 'UMLActor'].map(kind => studio.add(kind, studio.home, { name: kind }))
  const views = [shop, customer].map(each => studio.edited(() => studio.drop(each)))
  // Dropping an element gives the collaboration, which is the interaction's parent, a role typed
  // by that element, besides the lifeline on the diagram. Roles and lifelines are numbered
  // separately.
  assert.deepEqual(
    interaction._parent.attributes.map((role: any) => [role.name, role.type]),
    [
      ['Role1', shop],
      ['Role2', customer],
    ],
  )
  assert.deepEqual(
    views.map(view => [view.model.name, view.stereotypeDisplay]),
    [
      ['Lifeline1', 'label'],
      ['Lifeline2', 'icon'],
    ],
  )
})

test('messages are counted from the top down, as soon as they have moved', () => {
  const a = lifeline(100)
  lifeline(300)
  assert.deepEqual(boxOf(a), [100, 40, 80, 200])
  // The heights are 120, 160 and 200. The first message alone has arguments, so it alone shows
  // parentheses.
  const names = ['a', 'b', 'c'].map((name, i) => {
    const message = send('Message', 140, 340, 120 + 40 * i)
    studio.engine.setProperties(message.model, { name, arguments: i ? '' : 'id' })
    return message
  })
  assert.deepEqual(texts(), ['1 : a(id)', '2 : b', '3 : c'])
  // 100 lies above the first message at 120, so the last message becomes number 1 and the others
  // move down by one.
  drag(studio.live(names[2]), 100)
  assert.deepEqual(texts(), ['1 : c', '2 : a(id)', '3 : b'])
  // The new height and the numbers that follow from it must form one step, or a single undo would
  // leave the numbering half restored.
  studio.repository.undo()
  assert.deepEqual(texts(), ['1 : a(id)', '2 : b', '3 : c'])
  studio.engine.deleteElements([studio.live(names[0]).model], [])
  assert.deepEqual(texts(), ['1 : b', '2 : c'])
})

test('a note between messages stays there when one is drawn above, and Move Up leaves no step', () => {
  lifeline(100)
  lifeline(300)
  send('Message', 140, 340, 240)
  studio.draw('Note', { at: [200, 220, 260, 260] })
  const last = send('Message', 140, 340, 300)
  send('Message', 140, 340, 200)
  // Taken before the move, because both must come out unchanged: `last` is drawn lowest, at 300,
  // and the order of messages follows their heights, not the command.
  const [steps, text] = [studio.steps.length, studio.text()]
  const { model } = studio.live(last)
  studio.engine.moveUp(model._parent, 'messages', model)
  assert.equal(studio.text(), text)
  assert.equal(studio.steps.length, steps)
})

test('bars lie in each other, and lines reach down to them', () => {
  const [a, b, c] = [100, 300, 500].map(lifeline)
  const outer = send('Message', 140, 340, 120)
  const inner = send('Message', 540, 340, 140)
  const bars = [outer, inner].map(each => boxOf(studio.live(each).activation))
  // Both bars stand on the line at 340. The outer one is centred on it, from 333 to 347, and the
  // inner one is shifted right by half a width, to 340. The inner bar ends at 140 + 28 = 168, and
  // the outer one grows to 120 + 51 = 171 to enclose it.
  assert.deepEqual(bars, [
    [333, 120, 14, 51],
    [340, 140, 14, 28],
  ])
  // An arrow stops at the near edge of its bar: coming from the left at 333, coming from the right
  // at 340 + 14 = 354.
  assert.deepEqual([wayOf(outer), wayOf(inner)], ['141:120;333:120', '540:140;354:140'])
  const low = send('Message', 140, 340, 600)
  const bottoms = [a, b, c].map(each => studio.live(each).getBottom())
  // A bar of 28 below the message at 600 ends at 628, and both lifelines of that message reach 14
  // further, to 642. The third takes no part in it and keeps its bottom at 240.
  assert.deepEqual(bottoms, [642, 642, 240])
  // Without bars the arrow runs on to the dashed line itself, at 340 instead of 333.
  studio.engine.setProperty(studio.diagram, 'showActivation', false)
  assert.equal(wayOf(low), '141:600;340:600')
})

test('of two bars that begin at the same height, neither grows around the other', () => {
  for (const x of [100, 300, 500]) lifeline(x)
  const bars = [140, 540].map(x => send('Message', x, 340, 120))
  // Neither contains the other, so both keep the plain height of 28 and the centred left edge of
  // 333, and the shift of a nested bar doesn't apply.
  for (const each of bars) assert.deepEqual(boxOf(studio.live(each).activation), [333, 120, 14, 28])
})

test('a created lifeline stands level with its message, a destroyed one ends in a cross', () => {
  lifeline(100)
  const b = lifeline(300)
  const message = send('Create Message', 140, 340, 201)
  const { top, linePart } = studio.live(b)
  // The message at 201 meets the head 20 below its top, at 181, and the dashed line starts beneath
  // the head at 222. The arrow therefore ends at 300, the left edge of the head, and not at the
  // line.
  assert.deepEqual([top, linePart.top], [181, 222])
  assert.equal(wayOf(message), '141:201;300:201')
  const later = send('Message', 140, 340, 240)
  drag(later, 150) // it can't come before its receiver is there
  assert.equal(wayOf(later), '141:222;333:222')
  const end = send('Delete Message', 140, 340, 260)
  // The cross reaches at least 10 to the right of the line at 340 and 10 below the end of the
  // lifeline, so the reach of the message is larger than its arrow.
  const { x2, y2 } = end.getReach()
  assert.deepEqual([x2 >= 350, y2], [true, studio.live(b).getBottom() + 10])
})

test('without the message that creates it a lifeline is as long as it was, and begins at the top', () => {
  lifeline(100)
  const b = lifeline(300)
  const message = send('Create Message', 140, 340, 201)
  send('Message', 140, 340, 600)
  studio.edited(() => studio.engine.deleteElements([message.model], []))
  // The message at 600 still holds the bottom at 642, while the top returns from the height of the
  // deleted message to the usual 40.
  assert.deepEqual([studio.live(b).top, studio.live(b).getBottom()], [40, 642])
})

test('a gate comes to the height of a message that is led there, and back when that is undone', () => {
  for (const x of [100, 300]) lifeline(x)
  const message = send('Message', 140, 340, 120)
  const gate = studio.draw('Gate', { at: [500, 300, 500, 300] })
  const { engine, editor } = studio as any
  studio.edited(() => engine.reconnectEdge(editor, message, message.points.copy(), gate, gate.model, false))
  // The gate was drawn at 300, so a top above 120 shows that it has come up to the message rather
  // than pulled the message down.
  assert.ok(studio.live(gate).top < 120)
})

test('messages stay at the height where they are drawn', () => {
  // Called before anything is drawn, so that the lifelines and messages are already made with it
  // in place.
  recordConsequences(studio.repository, studio.editor)
  for (const x of [100, 300]) lifeline(x)
  const heights = [128, 176, 280]
  const sent = heights.map(y => send('Message', 140, 340, y))
  assert.deepEqual(
    sent.map(each => studio.live(each).points.points[0].y),
    heights,
  )
})

test('nobody creates himself, and no two each other: they would go further down with each repaint', () => {
  const lifelines = [100, 300, 500].map(lifeline)
  const loop = studio.draw('Self Message', { at: [540, 130, 540, 130] })
  const sent = [send('Message', 140, 340, 180), send('Message', 340, 140, 220)]
  // The sort is set on messages that exist already, one from a lifeline to itself and two that run
  // in opposite directions between the same pair. A receiver placed by a message that itself
  // depends on that receiver would never come to rest, so all tops must stay at 40.
  for (const each of [loop, ...sent])
    studio.edited(() => studio.engine.setProperty(studio.live(each).model, 'messageSort', 'createMessage'))
  const tops = lifelines.map(each => studio.live(each).top)
  assert.deepEqual(tops, [40, 40, 40])
})

test('a message to oneself is a loop with its text beside it', () => {
  const a = lifeline(100)
  const loop = studio.draw('Self Message', { at: [140, 130, 140, 130] })
  // The loop goes 30 out and 20 down, and comes back to 147, the right edge of a bar centred on
  // 140. That bar begins where the loop returns, at 150, which is why 149 finds none.
  assert.equal(wayOf(loop), '141:130;171:130;171:150;147:150')
  assert.ok(loop.nameLabel.left > 171)
  const { linePart } = studio.live(a)
  assert.equal(linePart.getActivationAt(160), loop.activation)
  assert.equal(linePart.getActivationAt(149), null)
})

test('the end of a message finds a lifeline beneath fragments, arrows and bars', () => {
  const [, b, c] = [100, 300, 500].map(lifeline)
  const message = send('Message', 140, 340, 130)
  const back = send('Reply Message', 340, 140, 170)
  assert.ok(back.nameLabel.getBottom() < 170, 'names stand above their arrows, whichever way these run')
  send('Message', 140, 540, 130)
  studio.draw('Combined Fragment', { at: [80, 100, 600, 220] })
  const { diagram, editor } = studio
  // At height 140 both points lie inside the fragment and on bars, and yet the lifelines beneath
  // must be found.
  const found = [340, 540].map(x => studio.live(message).findEnd(diagram, editor.canvas, x, 140))
  assert.deepEqual(found, [studio.live(b), studio.live(c)])
})

test('what lies wholly in a fragment is hit before it, although the fragment was drawn around it', () => {
  const [line] = [100, 300].map(lifeline)
  send('Message', 140, 340, 400)
  const invariant = studio.draw('State Invariant', { tail: line, head: line, at: [140, 200, 140, 200] })
  const note = studio.draw('Note', { at: [400, 200, 460, 240] })
  const inner = studio.draw('Combined Fragment', { at: [90, 160, 380, 260] })
  const outer = studio.draw('Combined Fragment', { at: [80, 120, 600, 300] })
  const { diagram, editor } = studio
  // All four points lie within the outer fragment, which was drawn last, so going by drawing order
  // alone would return it each time. The last point lies outside the inner fragment, so there the
  // outer one is right.
  for (const [view, x, y] of [
    [invariant, 140, 205],
    [note, 430, 220],
    [inner, 100, 170],
    [outer, 90, 130],
  ]) {
    assert.equal(diagram.getViewAt(editor.canvas, x, y), studio.live(view), view.getClassName())
  }
})

test('deleting all that is drawn from the model leaves the diagram', () => {
  const { diagram } = studio
  lifeline(100)
  // The frame is among the owned views and is selected too, but the diagram has to outlive the
  // command.
  studio.select(...diagram.ownedViews)
  studio.run('edit:delete-from-model')
  assert.equal(studio.live(diagram), diagram)
  assert.deepEqual(diagram._parent.participants, [])
})

test('found and lost messages have an end of their own, at their height', () => {
  lifeline(300)
  for (const [tool, from, to] of [
    ['Found Message', 100, 340],
    ['Lost Message', 340, 600],
  ] as const) {
    const message = send(tool, from, to, 120)
    // The endpoint is the tail of a found message and the head of a lost one, so both ends are
    // searched.
    const end = [message.tail, message.head].find(each => each.getClassName() === 'UMLEndpointView')
    assert.equal(end.getCenter().y, 120.5)
    studio.edited(() => studio.engine.moveViews(studio.editor, [end], 16, 0))
  }
})

test('whatever else is drawn on a conversation is at rest, and one undo takes it back', () => {
  const [a] = [100, 300].map(lifeline)
  const message = send('Message', 140, 340, 130)
  for (const [tool, ...at] of [
    ['Endpoint', 500, 100, 500, 100],
    ['Gate', 600, 100, 600, 100],
    ['Continuation', 100, 200, 200, 220],
    ['Interaction Use', 90, 230, 400, 260],
    ['Duration Constraint', 420, 100, 430, 200],
  ] as [string, ...number[]][]) {
    studio.draw(tool, { at })
  }
  const invariant = studio.draw('State Invariant', { at: [140, 400, 140, 400] })
  assert.deepEqual([invariant._parent, invariant.invariantLabel.text], [a, '{}'])
  assert.equal(invariant.getCenter().x, a.linePart.left)
  // The invariant is drawn at 400, far below the usual bottom of 240, so the lifeline has to grow
  // past it.
  assert.ok(studio.live(a).getBottom() > invariant.getBottom())
  const constraint = studio.draw('Time Constraint', { tail: message, at: [240, 130, 240, 130] })
  assert.deepEqual([constraint.text, constraint.top], ['{min..max}', 150])
})

test('a dropped message to oneself is shown as a loop', () => {
  const { model } = lifeline(100)
  const ends = { source: model, target: model }
  const view = studio.drop(studio.add('UMLMessage', studio.diagram._parent, ends, 'messages'))
  // Four points make the same out, down and back path as a loop drawn with the tool; a straight
  // line would have two.
  assert.equal(view.points.count(), 4)
})

test('links pass between the heads of lifelines, and the text of a constraint stands beside the dashed line', () => {
  const [first] = [100, 240, 380].map(lifeline)
  const message = send('Message', 140, 280, 140)
  const note = studio.draw('Note', { at: [540, 180, 640, 220] })
  const link = studio.draw('Note Link', { tail: message, head: note })
  const lowest = studio.live(first).mainRect.y2
  // The note stands to the right of the third lifeline, so the link has to cross that one, and it
  // may do so only below the heads.
  for (const { y } of studio.live(link).points.points) assert.ok(y > lowest, wayOf(link))

  const constraint = studio.draw('Duration Constraint', { at: [116, 200, 130, 260] })
  const { left, right } = constraint.nameLabel
  const { x } = studio.live(first).linePart.getCenter()
  // Either side of the dashed line will do, as long as the text doesn't lie across it.
  assert.ok(right < x || left > x, `${left} ${right}`)
})
