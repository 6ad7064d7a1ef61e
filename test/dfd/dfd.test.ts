/*
 * Checks how data flow diagrams behave: where diagrams and models are put, what a flow may join,
 * how labels are laid out and what the menus offer. Tests that need a diagram build a new Studio.
 * They draw views by a tool's name, change the models behind them, and call `arrangeDiagram`
 * before they read a label or a size.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { prepare, Studio } from '../support/studio.js'

await prepare('dfd')

const names = (elements: any[]) => elements.map(each => each.name)

test('a diagram lies in the data flow model that it is made for, else in one of its own', () => {
  const studio = new Studio('DFDDiagram')
  const create = (parent: any) => studio.run('factory:create-diagram', { id: 'DFDDiagram', parent })
  // The package takes the name DFDDiagram1, so the diagram made next is expected to be number 2
  // even though it is the first diagram.
  studio.add('UMLPackage', studio.root, { name: 'DFDDiagram1' })
  studio.edit(() => create(null))
  const model = studio.root.ownedElements.at(-1)
  assert.deepEqual(names([model, ...model.ownedElements]), ['DataFlowModel1', 'DFDDiagram2'])

  const process = studio.run('factory:create-model', { id: 'DFDProcess', parent: model })
  // A parent that is given gets the diagram itself, with no model in between, and DFDDiagram1 is
  // free again inside the process.
  create(process)
  assert.deepEqual(names([process, ...process.ownedElements]), ['Process1', 'DFDDiagram1'])
})

test('data flow between the elements of the notation only, and belong to where they come from', () => {
  const studio = new Studio('DFDDiagram')
  const [store, process, note] = ['Data Store', 'Process', 'Note'].map(tool => studio.draw(tool))
  const flow = studio.draw('Data Flow', { tail: store, head: process })
  // A flow from a process to itself counts on both sides: it is the second incoming flow below and
  // the only outgoing one.
  const circle = studio.draw('Data Flow', { tail: process, head: process })
  assert.deepEqual([flow.model._parent, flow.model.target], [store.model, process.model])
  assert.deepEqual(
    studio.live(process).model.getIncomingFlows(),
    [flow, circle].map(each => each.model),
  )
  assert.deepEqual(process.model.getOutgoingFlows(), [circle.model])
  for (const end of [note, null])
    assert.equal(studio.refusal('Data Flow', process, end), 'Invalid connection (DFDDataFlow)')
  assert.deepEqual([flow.canConnectTo(store), flow.canConnectTo(note)], [true, false])
})

test('the id makes room for itself, and the name stays in the rest', () => {
  // Each letter is 6.5 wide, each line 13 high.
  const boxOf = ({ left, top, width, height }: any) => [left, top, width, height]
  // 'Pays' is 26 wide, so with margins of 10 an entity needs 46; the id '123456' is 39 wide and
  // raises that to 59. A data store has the id on the left, so '12' moves the name from 20 to 33
  // and the least width from 56 to 69. A process keeps the line for its id even when that is
  // empty, hence 33 + 13 + 10 = 56 high.
  const cases: [tool: string, id: string, least: number[], id: number[] | null, name: number[]][] = [
    ['External Entity', '', [46, 33], null, [10, 10, 80, 13]],
    ['External Entity', '12', [46, 46], [10, 5, 80, 13], [10, 23, 80, 13]],
    ['External Entity', '123456', [59, 46], [10, 5, 80, 13], [10, 23, 80, 13]],
    ['Process', '', [46, 56], [10, 5, 80, 13], [10, 33, 80, 13]],
    ['Data Store', '', [56, 33], [5, 10, 0, 13], [20, 10, 70, 13]],
    ['Data Store', '12', [69, 33], [5, 10, 13, 13], [33, 10, 57, 13]],
  ]
  const studio = new Studio('DFDDiagram')
  for (const [tool, id, least, idBox, nameBox] of cases) {
    const view = studio.draw(tool, { at: [0, 0, 100, 80] })
    studio.engine.setProperties(view.model, { name: 'Pays', id })
    studio.diagram.arrangeDiagram(studio.editor.canvas)
    const { minWidth, minHeight, idLabel, nameLabel } = studio.live(view)
    assert.deepEqual([minWidth, minHeight], least, `${tool} "${id}"`)
    if (idBox) assert.deepEqual(boxOf(idLabel), idBox, `${tool} "${id}"`)
    assert.deepEqual(boxOf(nameLabel), nameBox, `${tool} "${id}"`)
  }
})

test('a long name wraps beside the id of a data store', () => {
  const studio = new Studio('DFDDiagram')
  const view = studio.draw('Data Store', { at: [0, 0, 100, 33] })
  studio.engine.setProperties(view.model, { name: 'Plants on Order', id: 'D1' })
  studio.diagram.arrangeDiagram(studio.editor.canvas)
  // The id takes 13, which leaves 100 - 33 - 10 = 57 for the name. 'Plants on' would need 58.5, so
  // the line breaks before 'on', and two lines give 10 + 26 + 10 = 46. Unwrapped, 15 letters take
  // 97.5, and 33 + 97.5 + 10 = 140.5.
  assert.deepEqual([view.width, view.height, view.nameLabel.left], [100, 46, 33])
  studio.engine.setProperty(view, 'wordWrap', false)
  studio.diagram.arrangeDiagram(studio.editor.canvas)
  assert.deepEqual([view.width, view.minHeight], [140.5, 33])
})

test('the explorer shows the id before the name', () => {
  const textOf = (id: string, name: string) =>
    Object.assign(new type.DFDProcess(), { id, name }).getNodeText()
  const texts = [textOf('', 'Sell'), textOf('1.2', 'Sell'), textOf('1.2', ''), textOf('', '')]
  assert.deepEqual(texts, ['Sell', '(1.2) Sell', '(1.2) ', ''])
})

test('elements of data flow are offered where they can be, and taken on diagrams', () => {
  const studio = new Studio('DFDDiagram')
  const model = studio.run('factory:create-model', { id: 'DFDDataFlowModel', parent: studio.root })
  const process = studio.draw('Process').model
  const plain = studio.add('UMLClass', studio.home)
  const labels = ['Data Flow Diagram', 'Data Flow Model', 'External Entity', 'Process', 'Data Store']
  const offered = (element: any) => {
    const all = [...studio.offers('model.add-diagram', element), ...studio.offers('model.add', element)]
    return labels.map(label => (all.includes(label) ? 'x' : '-')).join('')
  }
  // Each string has one place per label, in the order of `labels`: 'xx---' offers a diagram and a
  // model, 'x-xxx' all but a model.
  assert.deepEqual([null, studio.home, model, process, plain].map(offered), [
    'x----',
    'xx---',
    'x-xxx',
    'x-xxx',
    '-----',
  ])
  const accepted = [studio.diagram, process, model, plain].map(each => studio.diagram.canAcceptModel(each))
  assert.deepEqual(accepted, [true, true, false, false])
})

test('texts that are null, as some files have them, are shown as none', () => {
  const studio = new Studio('DFDDiagram')
  const view = studio.draw('Process')
  Object.assign(view.model, { name: null, id: null })
  studio.diagram.arrangeDiagram(studio.editor.canvas)
  assert.deepEqual([view.nameLabel.text, view.idLabel.text], ['', ''])
})

test('a button adds a process beside the view, and the flow that leads there', () => {
  const studio = new Studio('DFDDiagram')
  const view = studio.draw('Process', { at: [100, 100, 200, 150] })
  studio.run('dfd:add-outgoing-process', { view })
  // The flow is the last view added, after the process at its head. Process1 is taken by the view
  // drawn first, and y grows downwards, so the new one lies below.
  const flow = studio.diagram.ownedViews.at(-1)
  assert.deepEqual([flow.tail, flow.head.model.name], [view, 'Process2'])
  assert.ok(flow.head.top > view.bottom)
})
