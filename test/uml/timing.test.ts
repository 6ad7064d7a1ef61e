/*
 * Draws lifelines, states, time segments, ticks and messages into a timing diagram and compares
 * the positions, links and refusals that follow. A new studio with its frame stands ready before
 * each test, so what one test draws does not reach the next. Most scenes come from addLifeline,
 * called with 100 and 400 as heights. Views kept from drawing are looked up again through
 * studio.live before their positions are read, since edits come in between.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { putInPlace } from 'tessaly/engine/arrangement.js'
import { ConversationStudio } from '../support/conversation.js'
import { misread, touching } from '../support/touching.js'

let studio: ConversationStudio
let frame: any
// The frame is taken while the diagram is still new, as its first view; after further drawing the
// index 0 would have to be thought over again.
beforeEach(() => {
  studio = new ConversationStudio('UMLTimingDiagram')
  frame = studio.diagram.ownedViews[0]
})

/**
 * The two ends of a level drag: at(200, 300, 100) gives [200, 300, 300, 300]. Without a width both
 * ends coincide, which makes it a click.
 */
const at = (x: number, y: number, width = 0) => [x, y, x + width, y]
/** A lifeline with two states, and a segment in each. */
function addLifeline(y: number) {
  const lifeline = studio.draw('Lifeline', { tail: frame, at: at(20, y) })
  const states = [y + 30, y + 60].map(y => studio.draw('State/Condition', { tail: lifeline, at: at(100, y) }))
  // The segments are drawn from 200 to 280 and from 300 to 380, so a gap of 20 is left between
  // them, which the arrangement has to close.
  const segments = states.map((tail, i) =>
    studio.draw('Time Segment', { tail, at: at(200 + 100 * i, y + 30 * i, 80) }),
  )
  return { lifeline, states, segments }
}
const leftOf = (view: any) => studio.live(view).left

test('lifelines lie below each other, and time runs on through their segments', () => {
  const [upper, lower] = [100, 400].map(addLifeline)
  assert.deepEqual([frame.left, frame.top, frame.width, frame.height], [5, 5, 695, 595])
  const [first, second] = [upper, lower].map(({ lifeline }) => studio.live(lifeline))
  assert.deepEqual([first.left, first.width, first.getBottom()], [5, 695, second.top])
  // The method is passed on without its object, so map has to supply the studio as this.
  const [a, b] = upper.segments.map(studio.live, studio)
  // The first segment begins at the frame's start of time and the second where the first ends,
  // although it was drawn 20 further on.
  assert.deepEqual([a.left, b.left, b._prev], [studio.live(frame)._startX, a.getRight(), a])
  studio.edited(() => studio.engine.moveViews(studio.editor, [first], 0, 300))
  assert.ok(studio.live(second).top < studio.live(first).top)
})

test('names of lifelines and states stay as they are when only something beside them is arranged', () => {
  addLifeline(100)
  const constraint = studio.draw('Duration Constraint', { at: at(200, 300, 100) })
  // Taken after the constraint is drawn, so that a difference could only come from putInPlace.
  const before = studio.text()
  putInPlace(studio.diagram, studio.editor.canvas, [constraint])
  assert.equal(studio.text(), before)
})

test('a longer name moves the beginning, with segments, ticks and the ends of messages', () => {
  const [{ segments, states }, other] = [100, 400].map(addLifeline)
  const tick = studio.draw('Time Tick', { tail: frame, at: at(300, 580) })
  const x = leftOf(segments[0]) + 40
  // The head lies 3 to the right of the tail, and this small slant has to survive both the drawing
  // and the later shift.
  const message = studio.draw('Message', { tail: segments[0], head: other.segments[0], at: [x, 0, x + 3, 0] })
  const ends = () => studio.live(message).points.points.map((p: any) => p.x)
  assert.deepEqual(ends(), [x, x + 3])
  const before = [...segments, tick].map(leftOf)
  const rename = () => studio.engine.setProperty(states[1].model, 'name', 'Waiting for somebody to come')
  studio.edited(rename)
  // The tick comes third in the list, after the two segments, hence the index 2. Its shift is then
  // the measure for the segments and the message.
  const shift = leftOf(tick) - before[2]
  assert.ok(shift > 50)
  assert.deepEqual(
    [...segments, tick].map(leftOf),
    before.map(each => each + shift),
  )
  assert.deepEqual(ends(), [x + shift, x + 3 + shift])
})

test('names of messages stand at their own arrow, also where these join different moments', () => {
  const [upper, lower] = [100, 400].map(addLifeline)
  const pairs = [0, 1].map(i => [upper.segments[i], lower.segments[i]])
  // The first message leads down in the first states, the second leads up in the second states,
  // and the third leads down between the same two segments as the second.
  for (const [i, [tail, head]] of [pairs[0], pairs[1].toReversed(), pairs[1]].entries()) {
    const x = studio.live(tail).left + [60, 5, 30][i]
    const message = studio.draw('Message', { tail: studio.live(tail), head: studio.live(head), at: at(x, 0) })
    studio.edited(() => studio.engine.setProperty(message.model, 'name', `what is said ${i}`))
  }
  // Other touches are left out here; what counts is a quoted text, a line or a state being
  // touched.
  const faults = touching(studio.diagram).filter(each => / touches ("|the line|State)/.test(each))
  assert.deepEqual([faults, misread(studio.diagram)], [[], []])
})

test('a segment in a row of another lifeline tells of that one', () => {
  const [upper, lower] = [100, 400].map(addLifeline)
  const [segment] = upper.segments
  const drop = (row: any) =>
    studio.edited(() =>
      studio.engine.moveViewsChangingContainer(
        studio.editor,
        [studio.live(segment)],
        0,
        300,
        row,
        row?.model,
      ),
    )
  drop(studio.live(lower.segments[0]).getReceiver())
  const { covered, invariant } = studio.live(segment).model
  assert.deepEqual([covered, invariant], [lower.lifeline.model, lower.states[0].model])
})

test('a segment dropped beside all rows keeps its turn, unless it was dragged past another one', () => {
  const { segments } = addLifeline(100)
  const before = segments.map(leftOf)
  const { engine, editor } = studio
  // A move of 24 is less than the 80 the segment was drawn with, so it does not pass its neighbour
  // and both return to their old places.
  engine.moveViewsChangingContainer(editor, [studio.live(segments[0])], 24, 400, null, null)
  assert.deepEqual(segments.map(leftOf), before)
})

test('what has no place in time is refused', () => {
  const { lifeline, states } = addLifeline(100)
  const refusals = [
    [studio.refusal('Lifeline', lifeline), 'UMLLifeline should be placed inside a frame in Timing Diagram'],
    [studio.refusal('State/Condition', frame), 'State/Condition should be placed inside a Lifeline'],
    [studio.refusal('Time Segment', lifeline), 'Time Segment should be placed inside on a State/Condition'],
    [studio.refusal('Time Tick', lifeline), 'Time Tick should be placed on a Frame'],
    [studio.refusal('Message', ...states), 'Message should connect two time segments'],
  ]
  for (const [text, expected] of refusals) assert.equal(text, expected)
})

test('a link leads to a segment straight through the rows below', () => {
  const [{ segments }] = [100, 400].map(addLifeline)
  const note = studio.draw('Note', { at: [450, 300, 550, 340] })
  const link = studio.draw('Note Link', { tail: note, head: studio.live(segments[1]) })
  // Two points mean a line without bends.
  assert.equal(studio.live(link).points.count(), 2)
})
