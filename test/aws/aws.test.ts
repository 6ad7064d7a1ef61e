/*
 * Checks AWS diagrams mostly by what they draw: a recording context yields strokes and texts as
 * lines, compared whole or searched with patterns. Where sizes or labels count, views are read
 * after their diagram has been arranged. Each test has its own Studio, after one awaited prepare
 * call for them all.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas } from 'tessaly/core/core.js'
import { RecordingContext } from '../support/recording-context.js'
import { prepare, Studio } from '../support/studio.js'

await prepare('aws')

/** What a diagram shows, as strokes and texts. */
function draw(diagram: any): string {
  // A new context for each call keeps earlier drawings out. Arranging comes first, since it
  // settles the sizes and label places that are drawn.
  const context = new RecordingContext()
  const canvas = new Canvas(context)
  diagram.arrangeDiagram(canvas)
  diagram.drawDiagram(canvas, false)
  return context.take().join('\n')
}

test('a chosen picture changes the name and the frame of its group wherever that is shown', async () => {
  const studio = new Studio('AWSDiagram')
  const group = studio.draw('AWS Group', { at: [0, 0, 200, 100] })
  const { diagram } = studio
  // The constant diagram still holds the first one, while studio.diagram now names the second, so
  // the drop shows the same model there.
  const other = (studio.diagram = studio.add('AWSDiagram', studio.home))
  studio.drop(group.model)
  const before = [diagram, other].map(draw)
  assert.doesNotMatch(before.join(), /01A88D|Region/)

  const folders: string[] = []
  const choose = (buttonId: string, returnValue: string | null) => {
    const showDialog = async (folder: string) => {
      folders.push(folder)
      return { buttonId, returnValue }
    }
    Object.assign(app, { iconPickerDialog: { showDialog } })
    return studio.run('aws:set-icon', { view: group })
  }
  const steps = studio.steps.length
  // Neither a file name with cancel nor OK without a file may add a step.
  await choose('cancel', 'Region.svg')
  await choose('ok', null)
  assert.equal(studio.steps.length, steps)
  await choose('ok', 'Region.svg')
  assert.deepEqual(new Set(folders), new Set(['aws/group-icons']))
  const after = [diagram, other].map(draw)
  for (const drawing of after) assert.match(drawing, /#01A88D dash 3 3\ntext "Region"/)
  // A single undo has to take back name and frame together, in both diagrams.
  studio.repository.undo()
  assert.deepEqual([diagram, other].map(draw), before)
  studio.repository.redo()
  assert.deepEqual([diagram, other].map(draw), after)
})

test('only a plain file name leads to a picture; anything else is crossed out in the colour of the lines', () => {
  const studio = new Studio('AWSDiagram')
  const service = studio.draw('AWS Service', { at: [0, 0, 48, 48] })
  service.lineColor = '#ff0000'
  for (const [icon, isCrossed] of [
    ['Amazon-EC2.svg', false],
    ['', true],
    ['../service-icons/Amazon-EC2.svg', true],
    ['C:\\secret.svg', true],
    [5, true],
  ] as const) {
    // With red as the line colour, red in the drawing gives away the cross; a plain name must
    // leave none.
    service.model.icon = icon
    assert.equal(/#ff0000/.test(draw(studio.diagram)), isCrossed, String(icon))
  }
})

test('services are square, and their names keep 18 below them', () => {
  const studio = new Studio('AWSDiagram')
  const service = studio.draw('AWS Service', { at: [0, 0, 200, 100] })
  const callout = studio.draw('AWS Callout', { at: [300, 0, 330, 60] })
  studio.diagram.arrangeDiagram(studio.editor.canvas)
  // The shorter side wins: 200 by 100 becomes 100 by 100, and 30 by 60 becomes 30 by 30.
  assert.deepEqual([service.width, service.height, callout.width, callout.height], [100, 100, 30, 30])
  assert.equal(Math.floor(service.nameLabel.getCenter().y), 118)
  assert.equal(callout.model.name, '1')
  service.width = 300
  studio.diagram.arrangeDiagram(studio.editor.canvas)
  assert.deepEqual([service.width, service.height], [100, 100])
})

test('an arrow from below ends before the name instead of striking it through', () => {
  const studio = new Studio('AWSDiagram')
  const [upper, lower] = [0, 200].map(y => studio.draw('AWS Service', { at: [0, y, 48, y + 48] }))
  studio.draw('AWS Arrow', { tail: lower, head: upper })
  const line = draw(studio.diagram).match(/stroke M24,(\d+) L24,(\d+)/)!
  // The lower service begins at 200, so the line starts at 199 and stops 2 below the upper name.
  assert.deepEqual(line.slice(1).map(Number), [199, upper.nameLabel.bottom + 2])
})

test('arrows join what belongs to the architecture', () => {
  const studio = new Studio('AWSDiagram')
  const [group, service] = [studio.draw('AWS Group'), studio.draw('AWS Service')]
  assert.equal(studio.draw('AWS Arrow', { tail: group, head: service }).model._parent, group.model)
  assert.equal(studio.refusal('AWS Arrow', service, studio.draw('Note')), 'Invalid connection (AWSArrow)')
})
