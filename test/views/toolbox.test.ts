/*
 * Checks the toolbox by choosing tools with real clicks, dragging on the canvas and looking at
 * what was drawn and which button is still pressed. Each test begins with a new project and an
 * empty sketch diagram, but the page, and with it the groups of the toolbox, is shared by the
 * tests. The last test adds groups of its own and goes through several diagrams to see which
 * groups each of them shows.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { startWithNotation } from '../support/program.js'

const page = await startWithNotation()

beforeEach(() =>
  page.run(() => {
    app.project.newProject()
    app.factory.createDiagram({ id: 'SketchDiagram', parent: app.project.getProject() })
  }),
)

/** Draws from one point of the diagram to another; the canvas begins at (200, 14). */
const draw = (x1: number, y1: number, x2: number, y2: number) =>
  page.drag([
    { x: 200 + x1, y: 14 + y1 },
    { x: 200 + x2, y: 14 + y2 },
  ])

const drawn = () =>
  page.run(() => app.diagrams.getCurrentDiagram()!.ownedViews.map((each: any) => each.model.name))

/** The pressed button, with its lock. */
const tool = () =>
  page.run(() => {
    const [button, another] = document.querySelectorAll('.toolbox [aria-pressed="true"]')
    // A second pressed button is reported as "two", so a comparison with a single tool fails. The
    // button for selecting has no text and is therefore named here.
    return another
      ? 'two'
      : `${button.textContent!.trim() || 'select'}${button.querySelector('.lock') ? ' locked' : ''}`
  })

test('one click draws one element and opens its name for editing; then the user selects again', async () => {
  await page.click('#toolbox-item-SketchBox')
  assert.equal(await tool(), 'Box')
  await draw(83, 82, 203, 162)
  await page.until(() => document.querySelector('.quick-edit'))
  assert.equal(await tool(), 'select')
  const box = await page.run(() => {
    const [{ left, top, width, height }] = app.diagrams.getCurrentDiagram()!.ownedViews as any[]
    return [left, top, width, height]
  })
  // The drag runs from (83, 82) to (203, 162). The corners snap to (80, 80) and (200, 160), which
  // leaves a size of 120 x 80.
  assert.deepEqual(box, [80, 80, 120, 80]) // on the grid
  // The tool has been put down by now, so this second drag must not draw another box.
  await draw(300, 300, 400, 400)
  assert.deepEqual(await drawn(), ['Box1'])
})

test('a second click locks the tool, a third or Escape frees it', async () => {
  await page.click('#toolbox-item-SketchBox')
  await page.click('#toolbox-item-SketchBox')
  // The boxes are 60 high and begin 150 apart, so no drag starts on a box drawn earlier.
  for (const y of [80, 230, 380]) await draw(80, y, 180, y + 60)
  assert.deepEqual([await drawn(), await tool()], [['Box1', 'Box2', 'Box3'], 'Box locked'])
  await page.click('#toolbox-item-SketchBox')
  assert.equal(await tool(), 'select')
  await page.click('#toolbox-item-SketchGroup')
  await page.click('#toolbox-item-SketchGroup')
  await page.key('Escape')
  assert.equal(await tool(), 'select')
  await page.click('#toolbox-item-SketchGroup')
  // Closing the group that contains the chosen tool gives the tool up, too. The group is opened
  // again at the end, because later tests use the same page.
  await page.click('#toolbox-group-sketch summary')
  assert.equal(await tool(), 'select')
  await page.click('#toolbox-group-sketch summary')
})

test('a refusal is told, changes nothing and puts the tool down', async () => {
  await page.click('#toolbox-item-SketchLine')
  // The line is drawn across an empty diagram, with nothing at either end for it to connect.
  await draw(300, 300, 400, 400)
  assert.deepEqual([await drawn(), await tool()], [[], 'select'])
  assert.match(await page.run(() => document.querySelector('.toast-item.error')!.textContent!), /\w/)
})

test('each diagram has its groups; those that were open stay so', async () => {
  const shown = await page.run(() => {
    const item = (id: string, rubberband: 'rect' | 'point') => ({
      id,
      label: id,
      icon: 'icon-UMLClass',
      rubberband,
    })
    // The groups differ in their diagram types: a missing list fits each diagram tried here, an
    // empty one fits none, and an unknown name beside a fitting one does no harm. The two items
    // with the same id show which one wins.
    app.toolbox.add([
      { id: 'all/1', label: 'All', items: [item('Twin', 'rect'), item('Twin', 'point')] },
      { id: 'none', label: 'None', 'diagram-types': [], items: [] },
      { id: 'plain', label: 'Plain', 'diagram-types': ['Diagram', 'Unknown'], items: [] },
      {
        id: 'tests',
        label: 'Tests',
        'diagram-types': ['UMLDiagram'],
        'auto-expands': ['UMLDiagram'],
        items: [],
      },
    ])
    // Hidden groups are skipped, and a plus marks an open one.
    const groups = () => {
      const sections = ['sketch', 'all-1', 'none', 'plain', 'tests'].map(id =>
        document.getElementById(`toolbox-group-${id}`),
      ) as HTMLDetailsElement[]
      return sections.flatMap(each =>
        each.hidden ? [] : each.querySelector('summary')!.textContent! + (each.open ? '+' : ''),
      )
    }
    const { toolbox } = app
    const found = []
    for (const diagram of [app.diagrams.getCurrentDiagram(), new type.UMLClassDiagram(), null]) {
      toolbox.setDiagram(diagram)
      found.push(groups().join(' '))
    }
    // The loop ended without a diagram, which hides the groups, so the current one is set again
    // before a group is opened.
    toolbox.setDiagram(app.diagrams.getCurrentDiagram())
    toolbox.expandGroup('all/1')
    return [
      ...found,
      (toolbox.getHandler('Twin') as any).skeletonKind,
      document.getElementById('toolbox-group-all-1')?.tagName,
    ]
  })
  // A class diagram counts as a UMLDiagram, so Tests appears and opens by itself. The handler of
  // Twin is the first item, rect, and the slash in all/1 becomes a hyphen in the element id.
  assert.deepEqual(shown, ['Sketch+ All Plain', 'All Plain Tests+', '', 'rect', 'DETAILS'])
  await page.click('#toolbox-group-all-1 button:last-child')
  const marked = await page.run(() =>
    [...document.querySelectorAll('#toolbox-group-all-1 button')].map(each => each.ariaPressed),
  )
  // Although both buttons carry the same id, only the one that was clicked may appear pressed.
  assert.deepEqual(marked, ['false', 'true'])
})
