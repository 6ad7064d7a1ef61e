/*
 * Checks flowcharts at the level of the model, the layout and the running program. Steps and flows
 * are drawn in a studio to see who owns them, which names they get and how high and wide their
 * labels make them. One test starts the program itself, adds steps by quick edits and brings back
 * plain numbers to compare.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { startProgram } from '../support/driver.js'
import { prepare, Studio } from '../support/studio.js'

await prepare('flowchart')

test('steps are joined by flows, and know them', () => {
  const studio = new Studio('FCFlowchartDiagram')
  const [check, retry] = [studio.draw('Decision'), studio.draw('Process')]
  const flow = studio.draw('Flow', { tail: check, head: retry })
  // The flow belongs to the step at its tail.
  assert.equal(flow.model._parent, check.model)
  assert.equal(studio.refusal('Flow', check, studio.draw('Note')), 'Invalid connection (FCFlow)')
  // A flow from a step to itself counts at both ends, so retry has it among the outgoing and the
  // incoming ones.
  const own = studio.draw('Flow', { tail: retry, head: retry }).model
  assert.deepEqual([check.model.getOutgoingFlows(), check.model.getIncomingFlows()], [[flow.model], []])
  assert.deepEqual(
    [retry.model.getOutgoingFlows(), retry.model.getIncomingFlows()],
    [[own], [flow.model, own]],
  )
  assert.deepEqual(
    ['Connector', 'Manual Input', 'Or', 'Off-Page Connector'].map(tool => studio.draw(tool).model.name),
    ['C1', 'Input1', '', 'P1'],
  )
})

test('the field for a name is as high as the text where nothing makes it higher', () => {
  const studio = new Studio('FCFlowchartDiagram')
  const heightOf = (tool: string) => {
    const view = studio.draw(tool, { at: [0, 0, 200, 100] })
    // The label has its final place only after the diagram has been arranged.
    studio.diagram.arrangeDiagram(studio.editor.canvas)
    return [view.nameLabel.top, view.nameLabel.height]
  }
  // Text 13 high in the middle of a step 100 high starts at 43.5, which comes out as 44. A
  // decision gives its label the middle half instead, from 25 on and 50 high.
  for (const tool of ['Process', 'Data', 'Delay', 'Preparation', 'Direct Access Storage'])
    assert.deepEqual(heightOf(tool), [44, 13], tool)
  assert.deepEqual(heightOf('Decision'), [25, 50])
})

test('a flowchart grows from its steps, and circles stay round', async () => {
  const page = await startProgram()
  const places = await page.run(() => {
    const { diagrams, engine, factory, project, quickedits, repository } = app
    const { _parent: parent } = factory.createDiagram({
      id: 'FCFlowchartDiagram',
      parent: project.getProject(),
    })
    const diagram: any = diagrams.getCurrentDiagram()
    const draw = (id: string, x1: number, y1: number, x2: number, y2: number) =>
      factory.createModelAndView({ id, diagram, parent, x1, y1, x2, y2 })
    const step = draw('FCProcess', 100, 100, 200, 150)
    // Taken after the first step is drawn, so the 8 counts the three commands, the drawing of the
    // circle and its move.
    const steps = repository._undoStack.size()
    for (const command of ['outgoing-process', 'outgoing-process', 'incoming-decision'])
      quickedits.executeCommand({ id: '', command: `fc:add-${command}` }, step)
    // Drawn 40 wide and 60 high, it has to end up as 40 by 40.
    const or = draw('FCOr', 400, 400, 440, 460)
    engine.moveViews(diagrams.getEditor(), [or], 10, 0)
    const places = diagram.ownedViews
      .filter((each: any) => each instanceof type.NodeView)
      .map(({ left, top, width }: any) => [left, top, width])
    return { places, steps: repository._undoStack.size() - steps, or: [or.width, or.height] }
  })
  // The step itself comes first and is skipped. New processes start 70 below its lower edge at
  // 150, the second 10 to the right of the first, and the incoming decision goes above.
  const [, first, second, decision] = places.places
  assert.deepEqual(
    [first.slice(0, 2), second.slice(0, 2)],
    [
      [100, 220],
      [100 + first[2] + 10, 220],
    ],
  )
  assert.deepEqual(decision.slice(0, 2), [100, 0])
  assert.equal(places.steps, 8)
  assert.deepEqual(places.or, [40, 40])
  assert.deepEqual(page.errors, [])
})

test('a long Chinese name breaks where its step is narrow, or is told to fit it', () => {
  // In one line a sign is 6.5 wide here, like a letter; in several it counts as 13.
  const studio = new Studio('FCFlowchartDiagram')
  recordConsequences(studio.repository, studio.editor)
  const step = studio.draw('Process', { at: [0, 0, 200, 33] })
  const sizeAfter = (field: string, value: unknown, element = studio.live(step)) => {
    studio.edit(() => studio.engine.setProperty(element, field, value))
    const { width, height } = studio.live(step)
    return [width, height]
  }
  // The 16 signs take 104 in one line, which fits into 200.
  assert.deepEqual(sizeAfter('name', '系统会自动通知仓库管理员安排发货', step.model), [200, 33])
  // A width of 90 is too narrow for 104, so a second line adds 13 to the height of 33.
  assert.deepEqual(sizeAfter('width', 90), [90, 46])
  // One line needs its 104 and 20 more, hence 124. The height does not shrink back, and only
  // autoResize makes the step narrower again.
  assert.deepEqual(sizeAfter('wordWrap', false), [124, 46])
  assert.deepEqual(sizeAfter('wordWrap', true), [124, 46])
  assert.deepEqual(sizeAfter('autoResize', true), [85, 46])
})
