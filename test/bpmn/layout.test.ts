import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Coord } from 'tessaly/core/core.js'
import { canvas } from '../support/drawn.js'
import { prepare, Studio } from '../support/studio.js'

await prepare('bpmn')

test('automatic layout leads a process along its lanes, which keep their order and what lies in them', () => {
  for (const [kind, side] of [
    ['', 'top'],
    [' (Vert)', 'left'],
  ] as const) {
    const studio = new Studio('BPMNDiagram')
    const pool = studio.draw(`Pool${kind}`, { at: [0, 0, 600, 400] })
    const lanes = [0, 200].map(start =>
      studio.draw(`Lane${kind}`, { head: pool, at: [start, start, start + 200, start + 200] }),
    )
    const steps = [0, 1, 1, 0].map(lane => studio.draw('Task', { head: lanes[lane], at: [0, 0, 80, 40] }))
    for (const [i, head] of steps.slice(1).entries()) studio.draw('Sequence Flow', { tail: steps[i], head })
    studio.diagram.layout()
    const along = side === 'top' ? 'left' : 'top'
    for (const [i, step] of steps.slice(1).entries()) assert(step[along] > steps[i][along], kind)
    assert(lanes[1][side] > lanes[0][side], kind)
    for (const view of [...lanes, ...steps])
      assert(Coord.isInside(view.getBoundingBox(), view.containerView.getBoundingBox()), kind)
  }
})

test('automatic layout takes a line that ends at a frame across the lanes and beyond the pool', () => {
  const studio = new Studio('BPMNDiagram')
  const pool = studio.draw('Pool', { at: [0, 0, 600, 400] })
  const lanes = [0, 200].map(top => studio.draw('Lane', { head: pool, at: [0, top, 600, top + 200] }))
  const tasks = lanes.map((head, i) =>
    studio.draw('Task', { head, at: [100, 140 + 80 * i, 180, 180 + 80 * i] }),
  )
  const frame = studio.draw('Group', { at: [50, 100, 700, 300] })
  const note = studio.draw('Note', { at: [800, 0, 900, 50] })
  studio.draw('Note Link', { tail: note, head: frame })
  studio.diagram.layout()
  for (const task of tasks)
    assert(Coord.isInside(studio.live(task).getBoundingBox(), studio.live(pool).getBoundingBox()))
})

test('events rest on the border of a task that lies between two pixels, as some do after a layout', () => {
  const studio = new Studio('BPMNDiagram')
  const task = studio.draw('Task', { at: [100.34, 100.5, 180.84, 160.5] })
  const events = [0, 1].map(() => studio.draw('Boundary Event', { head: task }))
  for (const [i, event] of events.entries())
    event.move(null, task.left + 20 + 40 * i - event.left, 144.5 - event.top)
  const places = () => {
    studio.diagram.arrangeDiagram(canvas)
    return events.map(({ left, top }) => [left, top])
  }
  places()
  assert.deepEqual(places(), places())
})
