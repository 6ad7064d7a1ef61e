/*
 * Draws BPMN elements with the tools of a Studio and checks which model owns them, which
 * connections are refused, and what sizes and label places result. A rectangle without extent
 * stands for a click, one with extent for a drag. Each test begins with a new Studio, and the
 * table of the last one relies on fixed letter widths.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { prepare, Studio } from '../support/studio.js'

await prepare('bpmn')

test('a process is drawn into pools and lanes, and flows join its steps', () => {
  const studio = new Studio('BPMNDiagram')
  // Under the root the new diagram gets a process around it; under a task, as below, it becomes a
  // direct child.
  studio.edit(() => studio.run('factory:create-diagram', { id: 'BPMNDiagram', parent: studio.root }))
  const process = studio.root.ownedElements.at(-1)
  assert.deepEqual([process.name, process.ownedElements[0].name], ['BPMNProcess1', 'BPMNDiagram1'])
  const step = studio.add('BPMNTask', process)
  studio.edit(() => studio.run('factory:create-diagram', { id: 'BPMNDiagram', parent: step }))
  assert.equal(step.ownedElements[0].name, 'BPMNDiagram1')

  const pool = studio.draw('Pool', { at: [0, 0, 600, 300] })
  const lane = studio.draw('Lane', { head: pool })
  const task = studio.draw('User Task', { head: lane })
  assert.deepEqual(
    [lane.model._parent, task.model._parent, task.containerView],
    [pool.model, lane.model, lane],
  )
  // A lane turns down this other lane but accepts a task, so the two answers must differ.
  assert.deepEqual(
    [lane.model.canContain(studio.add('BPMNLane')), lane.model.canContain(step)],
    [false, true],
  )
  const timer = studio.draw('Boundary Event', { head: task })
  assert.equal(timer.model._parent, task.model)

  const note = studio.draw('Note')
  // The flow ends at the pool, yet its model belongs to the task at its tail.
  const flow = studio.draw('Sequence Flow', { tail: task, head: pool })
  assert.equal(flow.model._parent, task.model)
  assert.deepEqual([flow.canConnectTo(lane), flow.canConnectTo(flow)], [true, false])
  // A missing head counts as an invalid connection, a missing tail as a wrong place, hence the two
  // texts.
  const refusals: [tool: string, tail: any, head: any, text: string][] = [
    ['Sequence Flow', task, note, 'Invalid connection (BPMNSequenceFlow)'],
    ['Association', task, note, 'Invalid connection (BPMNAssociation)'],
    ['Association', task, null, 'Invalid connection (BPMNAssociation)'],
    ['Association', null, task, 'BPMNAssociation cannot be placed here.'],
  ]
  for (const [tool, tail, head, text] of refusals) assert.equal(studio.refusal(tool, tail, head), text)
})

test('a click makes a pool, lane or group that a task fits into, whichever way it runs; smaller ones can be drawn', () => {
  const studio = new Studio('BPMNDiagram')
  const task = studio.draw('Task', { at: [0, 0, 0, 0] })
  for (const tool of ['Pool', 'Pool (Vert)', 'Lane', 'Lane (Vert)', 'Group']) {
    const clicked = studio.draw(tool, { at: [100, 100, 100, 100] })
    assert.ok(clicked.width >= task.width && clicked.height >= task.height, tool)
    assert.equal(clicked.width < clicked.height, tool.endsWith('(Vert)'), tool)
    // A drag from 100, 100 to 160, 140 keeps its 60 by 40, though a click would give more.
    const drawn = studio.draw(tool, { at: [100, 100, 160, 140] })
    assert.deepEqual([drawn.width, drawn.height], [60, 40])
  }
})

test('a lane that a click makes in a pool is as broad as any other, whichever way the two run', () => {
  for (const pool of ['Pool', 'Pool (Vert)']) {
    for (const tool of ['Lane', 'Lane (Vert)']) {
      const studio = new Studio('BPMNDiagram')
      const head = studio.draw(pool, { at: [0, 0, 0, 0] })
      const { width, height } = studio.draw(tool, { head, at: [50, 50, 50, 50] })
      // The breadth is measured across the pool, not by the lane's tool: even Lane (Vert) is 100
      // high in a horizontal pool.
      assert.equal(pool === 'Pool' ? height : width, 100, `${tool} in ${pool}`)
    }
  }
})

test('in a low task the name stands beside the icon of its kind', () => {
  const studio = new Studio('BPMNDiagram')
  // Each letter is 6.5 wide, each line 13 high.
  const cases: [tool: string, height: number, text: string, name: number[]][] = [
    ['Task', 40, 'Register', [5, 95]],
    ['User Task', 40, 'Register', [24, 95]],
    ['User Task', 80, 'Register', [5, 95]],
    ['User Task', 40, 'Register Them', [24, 95]],
    ['User Task', 40, 'Registration', [17, 95]],
  ]
  // Beside the icon, 24 to 95 leaves 71. Register takes 8 × 6.5 = 52 and fits; Register Them can
  // break at its space. Registration needs 78 and cannot, so its left edge moves to 95 − 78 = 17.
  for (const [tool, height, text, name] of cases) {
    const view = studio.draw(tool, { at: [0, 0, 100, height] })
    studio.engine.setProperty(view.model, 'name', text)
    studio.diagram.arrangeDiagram(studio.editor.canvas)
    const { nameLabel } = view
    assert.deepEqual([nameLabel.left, nameLabel.getRight()], name, `${tool} ${height} ${text}`)
    assert.deepEqual([view.width, view.height], [100, height])
  }
})
