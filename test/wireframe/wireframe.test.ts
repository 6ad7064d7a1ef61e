/*
 * Checks which model owns a wireframe widget once it is drawn, and how the tabs of a tab list
 * arrange themselves. The first test draws through `Studio` and compares parents directly. The
 * second starts the program, runs one function inside its page, and compares the snapshots which
 * that function hands back.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../support/driver.js'
import { prepare, Studio } from '../support/studio.js'

await prepare('wireframe')

test('widgets belong to the screen or panel that they are drawn on', () => {
  const studio = new Studio('WFWireframeDiagram')
  const screen = studio.draw('Frame (Mobile)', { at: [0, 0, 328, 520] })
  const button = studio.draw('Button', { head: screen })
  assert.deepEqual(
    [button.model._parent, button.containerView, button.model.name],
    [screen.model, screen, 'Button1'],
  )
  // A tab list takes tabs only: a button drawn with it as head gets `studio.home` as its parent.
  const tabs = studio.draw('Tab List', { head: screen })
  assert.equal(studio.draw('Tab', { head: tabs }).model._parent, tabs.model)
  assert.equal(studio.draw('Button', { head: tabs }).model._parent, studio.home)

  const [panel, inner] = [studio.add('WFPanel'), studio.add('WFPanel')]
  assert.deepEqual(
    [panel.canContain(inner), panel.canContain(panel), panel.canContain(studio.home)],
    [true, false, false],
  )
  assert.deepEqual([tabs.model.canContain(studio.add('WFTab')), tabs.model.canContain(inner)], [true, false])
})

test('tabs stand in line, whichever way their list runs', async () => {
  const page = await startProgram()
  const seen = await page.run(() => {
    const { commands, diagrams, engine, factory, project, repository } = app
    const diagram = factory.createDiagram({ id: 'WFWireframeDiagram', parent: project.getProject() })
    const at = { x1: 100, y1: 100, x2: 110, y2: 110 }
    const { _id } = factory.createModelAndView({ id: 'WFTabList', diagram, parent: diagram._parent, ...at })
    const list = (): any => repository.get(_id)
    for (const _ of 'ab') commands.execute('wireframe:add-tab', { view: list() })
    // Sorted by place, so the names tell the order on the diagram, not that of creation. A row
    // needs equal tops and touching edges; any gap between the two gives 'apart'.
    const look = () => {
      const tabs = [...list().containedViews].sort((a, b) => a.left - b.left || a.top - b.top)
      const [first, second] = tabs
      const isRow = first.top === second.top && first.right === second.left
      const isColumn = first.left === second.left && first.bottom === second.top
      const names = tabs.map(({ model }) => `${model.name} ${model.position}`).join()
      return [names, isRow ? 'row' : isColumn ? 'column' : 'apart', Math.round(list().width)]
    }
    const seen = [look()]
    const [first] = list().containedViews
    // Carried 500 to the right, Tab1 lands behind Tab2; the expected row means that the gap closes
    // again and the list keeps its width.
    engine.moveViews(diagrams.getEditor(), [first], 500, 0)
    seen.push(look())
    repository.undo()
    seen.push(look())
    // The position is set on the list but read from the tabs, which must follow it. Going round
    // twice shows that order and width survive.
    for (const position of ['left', 'top', 'left', 'top']) {
      engine.setProperty(list().model, 'position', position)
      seen.push(look())
    }
    return seen
  })
  const width = seen[0]![2]
  assert.deepEqual(seen, [
    ['Tab1 top,Tab2 top', 'row', width],
    ['Tab2 top,Tab1 top', 'row', width],
    ['Tab1 top,Tab2 top', 'row', width],
    ['Tab1 left,Tab2 left', 'column', width],
    ['Tab1 top,Tab2 top', 'row', width],
    ['Tab1 left,Tab2 left', 'column', width],
    ['Tab1 top,Tab2 top', 'row', width],
  ])
  assert.deepEqual(page.errors, [])
})
