import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { draw } from '../support/draw.js'
import { clipboard, sent } from '../support/fake-host.js'
import { TestWindow, typeText } from '../support/window.js'

let window: TestWindow
let view: (name?: string) => any

function open(text: string): void {
  view = draw(window.root, text)
  window.editor.diagram = view()
}

const names = (elements: any[]) => elements.map(each => (each.model ?? each).name)

beforeEach(() => {
  window = new TestWindow()
})

test('a model that was cut is pasted into the selected one', () => {
  const { root, selections } = window
  const home = window.add('SketchGroup', root, { name: 'Home' })
  const box = window.add('SketchBox', root, { name: 'Box' })
  selections.selectModel(box)
  window.edit(() => window.run('edit:cut'))
  assert.deepEqual([names(root.ownedElements), selections.getSelected()], [['Home'], null])
  window.run('edit:paste')
  selections.selectModel(home)
  window.edit(() => window.run('edit:paste'))
  window.edit(() => window.run('edit:paste'))
  assert.deepEqual(names(home.ownedElements), ['Box', 'Box'])

  const stone = window.add('SketchStone')
  selections.selectModel(stone)
  clipboard.text = ''
  window.run('edit:cut')
  window.run('edit:copy')
  assert.deepEqual([clipboard.text, window.live(stone)], ['', stone])
})

test('pasting several times gives all copies to the same owner', () => {
  const { root, selections, repository } = window
  const home = window.add('SketchGroup', root, { name: 'Home' })
  selections.selectModel(home)
  window.run('edit:copy')
  repository.on('created', ([created]) => selections.selectModel(created)) // as the explorer does
  for (let count = 0; count < 3; count++) window.run('edit:paste')
  assert.deepEqual(names(home.ownedElements), ['Home', 'Home', 'Home'])
  selections.selectModel(home)
  selections.selectModel(home.ownedElements[0])
  window.run('edit:paste')
  assert.deepEqual(names(home.ownedElements[0].ownedElements), ['Home'], 'chosen by the user')
})

test('copies lie over each other as on their diagram', () => {
  open('Group G 0,0 300x200; Box A 20,40 in G; Box B 120,40 in G')
  for (const command of ['edit:copy', 'edit:cut']) {
    window.select(view('B'), view('A'), view('G'))
    window.run(command)
    assert.deepEqual(names(window.clipboard.getViews()!), ['G', 'A', 'B'])
  }
})

test('a cut takes along what lies in the views, with the lines between', () => {
  open(`Group G 0,0 300x200; Group H 20,40 250x150 in G; Box A 30,60 in H; Box B 150,60 in H; Box C 400,0;
    Line A B; Line B C`)
  window.select(view('G'))
  window.edit(() => window.run('edit:cut'))
  window.edit(() => window.run('edit:paste'))
  const shown = view().ownedViews.map((each: any) => [each.model.name, each.containerView?.model.name])
  assert.deepEqual(shown, [
    ['C', undefined],
    ['G', undefined],
    ['H', 'G'],
    ['A', 'H'],
    ['B', 'H'],
    ['', undefined],
  ])
})

test('pasted views come to the middle and are what is selected', () => {
  open('Box A 0,0; Box B 200,60; Line A B')
  window.select(view('A'), view('B'), view('A→B'))
  window.run('edit:copy')
  window.edit(() => window.run('edit:paste'))
  const [a, b, line] = view().ownedViews.slice(3)
  assert.deepEqual([a.left, a.top, b.left, b.top], [360, 350, 560, 410])
  assert.deepEqual([line.tail, line.head, line.model], [a, b, view('A→B').model])

  window.run('edit:paste')
  const pasted = view().ownedViews.slice(6)
  assert.deepEqual(view().selectedViews, pasted)
  assert.deepEqual(window.selections.getSelectedViews(), pasted)
  assert.deepEqual([pasted[0].left, pasted[0].top], [380, 370], 'it hides nothing that was pasted before')
  window.repository.undo()
  assert.equal(view().ownedViews.length, 6)

  const count = window.repository._undoStack.size()
  window.engine.deleteElements([view('B').model], [])
  window.run('edit:paste')
  assert.equal(window.repository._undoStack.size(), count + 1, 'what they show is gone')
  assert.deepEqual(window.shown, [])
})

test('what is too large for the middle begins at the corner of the diagram, where one can scroll to', () => {
  open('Box A 40,0; Box B 3000,60')
  view().arrangeDiagram(window.editor.canvas)
  window.select(view('A'), view('B'))
  window.run('edit:copy')
  window.run('edit:paste')
  const [a, b] = view().ownedViews.slice(2)
  assert.deepEqual([a.left, a.top, b.left, b.top], [0, 350, 2960, 410])
})

test('the end of an association goes nowhere else: each has two', () => {
  const [from, to] = [1, 2].map(() => window.add('UMLAssociation'))
  window.selections.selectModel(from.end1)
  window.run('edit:copy')
  window.selections.selectModel(to)
  const before = window.text()
  window.run('edit:paste')
  assert.equal(window.text(), before)
})

test('views that refuse to be copied are left out and no longer selected', () => {
  open('Box A 0,0; Box B 100,0')
  view('A').canCopy = () => false
  window.select(view('A'), view('B'))
  window.run('edit:copy')
  assert.deepEqual(names(window.clipboard.getViews()!), ['B'])
  assert.deepEqual(names(window.selections.getSelectedViews()), ['B'])

  const refuse = (diagram: any, refusing: any) => {
    refusing.canCopy = () => false
    window.editor.diagram = diagram
    window.select(refusing)
    window.run('edit:copy')
    return String(window.shown.pop()![1])
  }
  assert.match(refuse(view(), view('A')), /^No views to copy or some fo selected/)
  const sequence = window.add('UMLSequenceDiagram')
  window.engine.addViews(sequence, [new type.UMLNoteView()])
  assert.match(refuse(sequence, sequence.ownedViews[0]), /^Copying view elements in Sequence .*\n To copy /)
  assert.deepEqual(names(window.clipboard.getViews()!), ['B'])
})

test('views go to other diagrams only where those take them', () => {
  open('Box A 0,0; Box B 200,0; Line A B')
  window.select(view('A'))
  window.run('edit:copy')
  window.editor.diagram = window.add('UMLClassDiagram')
  window.run('edit:paste')
  assert.deepEqual(window.shown, [['refuse', 'Views in clipboard cannot be pasted in this diagram.']])
  window.editor.diagram = view()
  window.select(view('A→B'))
  window.run('edit:copy')
  window.editor.diagram = window.add('SketchDiagram')
  window.run('edit:paste')
  assert.deepEqual(window.editor.diagram.ownedViews, [], 'an edge without its ends')
})

test('deleting takes views, or asks when one of them refuses', async () => {
  open('Box A 0,0; Box B 100,0; Stone S 200,0')
  window.select(view('A'))
  window.edit(() => window.run('edit:delete'))
  assert.deepEqual(names(view().ownedViews), ['B', 'S'])
  assert.deepEqual(window.selections.getSelectedViews(), [])
  assert.ok(window.root.findByName('A'))

  view('S').canDelete = () => false
  const answer = async (buttonId: string, ...chosen: string[]) => {
    window.select(...chosen.map(view))
    window.answers.push({ buttonId })
    await window.run('edit:delete')
  }
  await answer('cancel', 'B', 'S')
  await answer('delete-from-model', 'B', 'S')
  assert.deepEqual(names(view().ownedViews), ['B', 'S'], 'the stone stays, so nothing goes')
  await answer('delete-views-only', 'B', 'S')
  assert.deepEqual(names(view().ownedViews), [])
})

test('a label goes with its line, and only with it', async () => {
  open('Box A 0,0; Box B 200,0; Line A B')
  const label = view('A→B').nameLabel
  window.select(label)
  window.answers.push({ buttonId: 'delete-views-only' })
  await window.run('edit:delete')
  assert.equal(view('A→B').nameLabel, label)

  window.select(view('A'), view('B'), view('A→B'), label)
  window.edit(() => window.run('edit:cut'))
  assert.equal(view().ownedViews.length, 0)
  assert.deepEqual(names(window.clipboard.getViews()!), ['A', 'B', ''])
})

test('views that may be hidden are hidden', () => {
  open('Box A 0,0')
  Object.assign(view('A'), { canDelete: () => false, canHide: () => true })
  window.select(view('A'))
  window.run('edit:delete')
  assert.equal(view('A').visible, false)
  window.repository.undo()
  assert.equal(view('A').visible, true)
})

test('deleting from the model leaves what refuses, and closes diagrams', () => {
  open('Box A 0,0; Stone S 200,0')
  const diagram = window.add('SketchDiagram')
  window.selections.select([diagram], [view('A'), view('S')])
  window.edit(() => window.run('edit:delete-from-model'))
  assert.deepEqual(names(window.root.ownedElements.slice(1)), ['S'])
  assert.deepEqual(names(view().ownedViews), ['S'])
  assert.deepEqual(window.shown, [['closeDiagram', diagram]])
})

test('what goes from the model unseen is said', () => {
  open('Box A 0,0; Box B 200,0; Box C 400,0; Line A B')
  const [a, b, c] = ['A', 'B', 'C'].map(name => view(name).model)
  const group = window.add('SketchGroup')
  window.add('SketchDiagram', group)
  const line = (source: any, target: any) => window.add('SketchLine', group, { source, target })
  const noticeOf = (model: any) => {
    window.selections.selectModel(model)
    window.run('edit:cut')
    window.repository.undo()
    return window.shown.splice(0).map(([, text]) => text)
  }
  assert.deepEqual(noticeOf(a), [], 'its line was in sight')
  line(b, c)
  assert.deepEqual(noticeOf(a), [])
  assert.deepEqual(noticeOf(b), ['This also took 1 relationship from the model.'])
  assert.deepEqual(noticeOf(group), ['This also took 1 diagram and 1 relationship from the model.'])
  window.editor.diagram = null
  assert.deepEqual(noticeOf(b), ['This also took 2 relationships from the model.'])
})

test('while someone types, the page edits its text', () => {
  open('Box A 0,0')
  window.select(view('A'))
  typeText(true)
  const before = window.text()
  const actions = ['undo', 'redo', 'cut', 'copy', 'paste']
  for (const action of actions) window.run(`edit:${action}`)
  typeText(false)
  assert.equal(window.text(), before)
  assert.deepEqual(
    sent,
    actions.map(action => [`web-contents:${action}`]),
  )
})

test('a model is shown on its diagram; the user picks among several', async () => {
  open('Box A 0,0')
  const first = view()
  const box = view('A').model
  const select = (model: any) => {
    window.shown.length = 0
    window.selections.selectModel(model)
    return window.run('edit:select-in-diagram')
  }
  await select(box)
  assert.deepEqual(window.shown, [['selectInDiagram', view('A')]])
  const second = window.add('SketchDiagram')
  for (let count = 0; count < 2; count++) {
    window.engine.addViews(second, [Object.assign(new type.SketchBoxView(), { model: box })])
  }
  window.answers.push({ buttonId: 'ok', returnValue: second })
  await select(box)
  assert.deepEqual(window.shown, [
    ['showDialog', 'Select Diagram to show', [first, second, second]],
    ['selectInDiagram', second.ownedViews[1]],
  ])
  await select(window.root)
  assert.deepEqual(window.shown, [['info', 'No diagrams to show']])
})

test('the first diagram below a model opens', () => {
  const { root, selections, editor } = window
  const home = window.add('SketchGroup', root)
  const box = window.add('SketchBox', home)
  const inner = window.add('SketchDiagram', box)
  window.add('SketchDiagram', home)
  for (const [model, opened] of [
    [home, inner],
    [inner, inner],
  ]) {
    selections.selectModel(model)
    window.run('edit:open-sub-diagram')
    assert.equal(editor.diagram, opened)
  }
  selections.selectModel(window.add('SketchBox'))
  window.run('edit:open-sub-diagram')
  assert.deepEqual(window.shown, [['info', 'No sub-diagram in the selected element']])
})
