/*
 * Runs the format, view, factory and engine commands through a window and compares what they did
 * to the diagram, the menu states and the calls that window records. Before each test a new window
 * gets two boxes joined by a line, and that diagram becomes the editor's current one. Dialogs are
 * answered in advance: a test queues replies in `window.answers`, runs the command, then reads in
 * `window.shown` how the dialog was opened. Many tests run commands in a row, so each step starts
 * from what the one before has left.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { draw } from '../support/draw.js'
import { TestWindow } from '../support/window.js'

let window: TestWindow
/**
 * Without a name it answers the diagram itself; the line from A to B goes by the name `A→B`.
 */
let view: (name?: string) => any

beforeEach(() => {
  window = new TestWindow()
  view = draw(window.root, 'Box A 0,0; Box B 200,200; Line A B')
  window.editor.diagram = view()
})

test('what is left empty in the font dialog stays as each view has it', async () => {
  window.engine.setProperty(view('A'), 'font', 'Arial;13;1')
  window.engine.setProperty(view('B'), 'font', 'Lato;20;0')
  window.select(view('A'), view('B'))
  const fonts = () => ['A', 'B'].map(name => `${view(name).font.__write()} ${view(name).fontColor}`)
  const choose = async (returnValue: object) => {
    window.answers.push({ buttonId: 'ok', returnValue })
    await window.run('format:font')
    return fonts()
  }
  // An empty text or null stands for a field left alone, so the 16 below changes both sizes but
  // neither face nor colour.
  const nothing = { face: '', size: '', color: null }
  assert.deepEqual(await choose({ ...nothing, size: '16' }), ['Arial;16;1 #000000', 'Lato;16;0 #000000'])
  // Arial and Lato differ, as do 13 and 20, so the dialog starts with null for both; the colour is
  // shared and therefore shown.
  assert.deepEqual(window.shown[0], ['showFontDialog', { face: null, size: null, color: '#000000' }])
  assert.deepEqual(await choose({ ...nothing, face: 'Inter', color: '#123456' }), [
    'Inter;16;1 #123456',
    'Inter;16;0 #123456',
  ])
  // Confirming without a choice must not add an undo step, or the undo below would take back that
  // empty step instead of the change to Inter.
  const count = window.repository._undoStack.size()
  await choose(nothing)
  assert.equal(window.repository._undoStack.size(), count)
  window.repository.undo()
  assert.deepEqual(fonts(), ['Arial;16;1 #000000', 'Lato;16;0 #000000'])
})

test('colours come from the caller or a dialog', async () => {
  window.select(view('A'), view('B'))
  window.edit(() => window.run('format:fill-color', '#111111'))
  // Replies are used up in order: the line colour gets #222222, the fill colour is cancelled and
  // stays #111111.
  window.answers.push({ buttonId: 'ok', returnValue: '#222222' }, { buttonId: 'cancel' })
  await window.run('format:line-color')
  await window.run('format:fill-color')
  assert.deepEqual([view('B').fillColor, view('B').lineColor], ['#111111', '#222222'])
  assert.deepEqual(window.shown, [
    ['showColorDialog', '#000000'],
    ['showColorDialog', '#111111'],
  ])
})

test('flags that differ are set first, then cleared', () => {
  window.engine.setProperty(view('A'), 'autoResize', true)
  window.select(view('A'), view('B'), view('A→B'))
  // The line has no such flag; undefined in both results shows that the command does not give it
  // one.
  const flags = () => ['A', 'B', 'A→B'].map(name => view(name).autoResize)
  // A is true and B false, so the first run makes both true; only when they agree does the second
  // run clear them.
  window.edit(() => window.run('format:auto-resize'))
  assert.deepEqual(flags(), [true, true, undefined])
  window.run('format:auto-resize')
  assert.deepEqual(flags(), [false, false, undefined])
})

test('menu items follow the selection', () => {
  // Both objects are fetched once and read again after every step, so the menu has to be updated
  // in place.
  const [enabled, checked] = window.menu
  const lineStyles = ['rectilinear', 'oblique', 'roundrect', 'curve'].map(name => `format.linestyle.${name}`)
  const checkedStyles = () => lineStyles.filter(item => checked[item])
  window.select(view('A'), view('A→B'))
  assert.deepEqual(checkedStyles(), ['format.linestyle.oblique'])
  assert.deepEqual([enabled['format.font'], checked['format.show-shadow']], [true, true])
  window.run('format:linestyle-curve')
  assert.deepEqual(checkedStyles(), ['format.linestyle.curve'])
  // Undo must refresh the marks too, though the selection stays the same.
  window.repository.undo()
  assert.deepEqual(checkedStyles(), ['format.linestyle.oblique'])
  assert.equal(enabled['edit.delete-from-model'], true)
  window.selections.selectModel(window.add('SketchStone'))
  assert.deepEqual([enabled['edit.delete-from-model'], enabled['format.font']], [false, false])
  assert.deepEqual(checkedStyles(), [])
})

test('zooming keeps the middle, and a diagram is made to fit', () => {
  let level = 1
  Object.assign(app.diagrams, {
    getZoomLevel: () => level,
    setZoomLevel: (wanted: number) => (level = wanted),
    getViewportSize: () => ({ x: 140, y: 480 }),
  })
  window.run('view:zoom-in')
  assert.deepEqual([level, window.shown.pop()], [1.1, ['scrollCenterTo', 500, 400]])
  window.run('view:fit-to-window')
  // The middle 140,120 belongs to an area of 280 by 240. Its width allows 140/280 = 0.5, its
  // height 480/240 = 2, and the smaller scale wins.
  assert.deepEqual([level, window.shown.pop()], [0.5, ['scrollCenterTo', 140, 120]])
  window.editor.diagram = window.add('SketchDiagram')
  window.run('view:fit-to-window')
  // An empty diagram has no size to divide by; the level returns from 0.5 to 1.
  assert.equal(level, 1)
  Object.assign(app.diagrams, { getViewportSize: () => ({ x: 0, y: 0 }) })
  window.run('view:fit-to-window')
  assert.equal(level, 1, 'panels leave no room')
})

test('creation commands find the place by themselves', () => {
  const { factory, root, selections } = window
  factory.registerDiagramFn('SketchDiagram', factory.defaultDiagramFn)
  factory.registerModelFn('SketchBox', factory.defaultModelFn)
  factory.registerModelAndViewFn('SketchBox', factory.defaultModelAndViewFn)
  const box = view('A').model
  selections.deselectAll()
  assert.equal(window.run('factory:create-diagram', { id: 'SketchDiagram' })._parent, root)
  selections.selectModel(box)
  assert.equal(window.run('factory:create-model', { id: 'SketchBox' })._parent, box)
  // The options name the box as parent, yet the view lands in the current diagram and its model in
  // the root.
  const made = window.run('factory:create-model-and-view', { id: 'SketchBox', parent: box })
  assert.deepEqual([made._parent, made.model._parent], [view(), root])
  window.editor.diagram = null
  assert.equal(window.run('factory:create-model-and-view', { id: 'SketchBox' }), undefined)
})

test('a property of an end is set by way of its relationship', () => {
  const model = window.add('UMLAssociation')
  window.edit(() =>
    window.run('engine:set-property', { model, 'set-model': 'end1', property: 'name', value: 'x' }),
  )
  assert.equal(window.live(model).end1.name, 'x')
})
