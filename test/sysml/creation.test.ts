/*
 * Works through SysML drawing and menu commands as a user would, and checks what reaches the
 * model: which element owns a new part, port, parameter or flow, and which attempts are refused
 * with what message. Each test builds its own Studio, often through inside(), which leaves an
 * internal diagram current so that later draws and drops land in it. The typical path is to draw a
 * view, give its model a type through the engine, then draw or drop something onto that view.
 * Types are central: an untyped part or constraint takes no ports or parameters.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { withConsequences } from 'tessaly/engine/consequences/consequences.js'
import { prepare, Studio } from '../support/studio.js'

// Awaited at module level, so no test below starts before the notation is prepared.
await prepare('sysml')

/** A block with its internal diagram in the editor, and another block to be the type of parts. */
function inside(diagram = 'SysMLInternalBlockDiagram', owner = 'SysMLBlock') {
  const studio = new Studio()
  const block = studio.add(owner, studio.home, { name: 'Car' })
  const engine = studio.add('SysMLBlock', studio.home, { name: 'Engine' })
  studio.run('factory:create-diagram', { id: diagram, parent: block })
  // The block was added just above and owns nothing else, so its first owned element is the
  // diagram that the command made. The frame is likewise the first view of that diagram.
  studio.diagram = block.ownedElements[0]
  const [frame] = studio.diagram.ownedViews
  return { studio, block, engine, frame }
}

/**
 * Returns the view, not the model. The type is set in a second step on the view's model, and it
 * may be an element or a mere text; left out, the part stays untyped, which the refusals below
 * depend on.
 */
const draw = (studio: Studio, tool: string, type?: any) => {
  const view = studio.draw(tool)
  if (type) studio.engine.setProperty(view.model, 'type', type)
  return view
}

test('a diagram comes with its frame, and in a model of its own when nothing is selected', () => {
  const studio = new Studio()
  const kinds = { Requirement: 'req', BlockDefinition: 'bdd', InternalBlock: 'ibd', Parametric: 'par' }
  for (const [kind, tab] of Object.entries(kinds)) {
    // Counted anew in each round, since all four kinds share one studio and each adds a model to
    // the root. The count also gives the name: with one element there before, the new model is
    // Model1.
    const count = studio.root.ownedElements.length
    studio.edit(() =>
      studio.run('factory:create-diagram', { id: `SysML${kind}Diagram`, parent: studio.root }),
    )
    assert.equal(studio.root.ownedElements.length, count + 1)
    const model = studio.root.ownedElements.at(-1)
    const [diagram] = model.ownedElements
    // The diagram's number stays 1 in every round because each diagram is the first in its own new
    // model.
    assert.deepEqual([model.name, diagram.name], [`Model${count}`, `${kind}Diagram1`])
    const [frame, ...others] = diagram.ownedViews
    assert.deepEqual(
      [frame.left, frame.top, frame.getRight(), frame.getBottom(), others],
      [8, 8, 700, 600, []],
    )
    // The tab's text is compared only after the diagram has been arranged on the editor's canvas.
    diagram.arrangeDiagram(studio.editor.canvas)
    assert.equal(frame.frameTypeLabel.text, tab)
  }
})

test('ports belong to the type of a part, or to the block whose frame they lie on', () => {
  const { studio, block, engine, frame } = inside()
  const part = draw(studio, 'Part')
  assert.deepEqual(
    [part.model._parent, part.model.name, part.model.aggregation],
    [block, 'Part1', 'composite'],
  )
  assert.equal(studio.refusal('Port', null, part), 'Port should be placed in a typed part')
  assert.equal(studio.refusal('Port'), 'Port should be placed in a block or a part')
  // Having some type is not enough: with a value type the part is refused just as it was without
  // one.
  studio.engine.setProperty(part.model, 'type', studio.add('SysMLValueType'))
  assert.equal(studio.refusal('Port', null, part), 'Port should be placed in a typed part')
  studio.engine.setProperty(part.model, 'type', engine)
  const port = studio.draw('Port', { head: part })
  // Model and view part ways here: the port's model belongs to the block Engine, which types the
  // part, while its view is contained in the part's view.
  assert.deepEqual([port.model._parent, port.containerView], [engine, part])
  assert.equal(studio.draw('Port', { head: frame }).model._parent, block)
  assert.equal(studio.steps.at(-1), 'Create Port')
})

test('constraint parameters belong to the constraint block that types their constraint', () => {
  const { studio, block, frame } = inside('SysMLParametricDiagram', 'SysMLConstraintBlock')
  const law = studio.add('SysMLConstraintBlock', studio.home, { name: 'Law' })
  const use = draw(studio, 'Constraint Property')
  const untyped = 'Constraint Parameter should be placed in a ConstraintProperty (typed with ConstraintBlock)'
  assert.equal(studio.refusal('Constraint Parameter', null, use), untyped)
  studio.engine.setProperty(use.model, 'type', law)
  assert.equal(studio.draw('Constraint Parameter', { head: use }).model._parent, law)
  assert.equal(studio.draw('Constraint Parameter', { head: frame }).model._parent, block)
  // One parameter in each list shows that neither drawing put its parameter into both blocks.
  assert.deepEqual(
    [law.parameters, block.parameters].map(list => list.length),
    [1, 1],
  )
})

test('a constraint keeps its size with parameters at its borders, and in an automatic layout', () => {
  const { studio } = inside('SysMLParametricDiagram', 'SysMLConstraintBlock')
  const { diagram, editor, engine, repository } = studio
  // The box runs from 56, 88 to 200, 208, which gives the 144 × 120 expected below.
  const use = studio.draw('Constraint Property', { at: [56, 88, 200, 208] })
  engine.setProperty(use.model, 'type', studio.add('SysMLConstraintBlock'))
  const sizeNow = () => [studio.live(use).width, studio.live(use).height]
  withConsequences(repository, editor, () => {
    // Each parameter is placed by a point without extent, close to a border: two near the right
    // one at 200, one near the bottom at 208 and one near the left at 56. None of them may stretch
    // the constraint.
    for (const [x, y] of [
      [196, 100],
      [196, 160],
      [120, 205],
      [58, 120],
    ])
      studio.draw('Constraint Parameter', { head: studio.live(use), at: [x, y, x, y] })
    assert.deepEqual(sizeNow(), [144, 120])
    engine.layoutDiagram(editor, diagram)
    assert.deepEqual(sizeNow(), [144, 120])
  })
})

test('connectors join parts and ports, and belong to the block', () => {
  const { studio, block, engine } = inside()
  const [a, b] = [draw(studio, 'Part', engine), draw(studio, 'Reference')]
  // A part may be joined to a port on its own border; the connector still belongs to the block
  // that owns the diagram, not to the part.
  const connector = studio.draw('Connector', { tail: a, head: studio.draw('Port', { head: a }) })
  assert.equal(connector.model._parent, block)
  assert.equal(studio.draw('Connector', { tail: a, head: b }).model.end2.reference, b.model)
  // A plain block view is put straight into the diagram, because it is neither a part nor a port
  // and so must be refused as an end.
  const box = studio.add('SysMLBlockView', studio.diagram, { model: engine }, 'ownedViews')
  assert.equal(studio.refusal('Connector', a, box), 'Connector should connect between Parts or Ports')
  assert.deepEqual([connector.canConnectTo(b), connector.canConnectTo(box)], [true, false])
  // This diagram lies directly in the home element, so there is no block that could own a new
  // part.
  studio.diagram = studio.add('SysMLInternalBlockDiagram', studio.home)
  assert.equal(studio.refusal('Part'), 'SysMLProperty should be placed in a Block')
  assert.equal(studio.refusal('Conform', a), 'Invalid connection (SysMLConform)')
})

test('a dropped block becomes the type of a new part, and features go where they belong', () => {
  const { studio, block, engine, frame } = inside()
  studio.edit(() => studio.drop(engine))
  const [part] = studio.live(block).parts
  assert.deepEqual([part.name, part.type, part.aggregation], ['Part1', engine, 'composite'])
  // The dropped block only serves as a type; it gets no view of its own in an internal diagram.
  assert.ok(!studio.diagram.ownedViews.some((view: any) => view.model === engine))
  const view = studio.diagram.getViewOf(part)
  const port = studio.add('SysMLPort', engine, {}, 'ports')
  const limit = studio.add('SysMLProperty', block, {}, 'constraints')
  const law = studio.add('SysMLConstraintBlock', studio.home)
  const parameter = studio.add('SysMLProperty', law, {}, 'parameters')
  studio.engine.setProperty(limit, 'type', law)
  const limitView = studio.drop(limit, frame)
  assert.equal(limitView.getClassName(), 'SysMLConstraintPropertyView')
  assert.equal(studio.drop(parameter, limitView).getClassName(), 'SysMLConstraintParameterView')
  assert.equal(studio.drop(port, view).containerView, view)
  assert.equal(studio.drop(port, frame).containerView, frame)
  const foreign = studio.add('SysMLProperty', engine, {}, 'parts')
  // Each pair fails on ownership: the port's block does not type the constraint, the parameter's
  // constraint block does not type the part, and the foreign part belongs to Engine instead of the
  // block in the frame. A refused drop returns nothing truthy.
  for (const [model, home] of [
    [port, limitView],
    [parameter, view],
    [foreign, frame],
  ])
    assert.ok(!studio.drop(model, home))
  // Comparing the whole list also proves that the successful drops above raised no alert.
  assert.deepEqual(studio.alerts, [
    "Port should be dropped on a part whose type is the port's parent Block",
    "Constraint Parameter should be dropped on a it's parent Constraint Parameter",
    'Only part in the block context can be dropped',
  ])
  // In a definition diagram the same drop shows the block itself, and its port can then sit on
  // that view.
  studio.diagram = studio.add('SysMLBlockDefinitionDiagram', studio.home)
  const home = studio.drop(engine)
  assert.equal(studio.drop(port, home).containerView, home)
  assert.ok(!studio.drop(port))
  assert.equal(studio.alerts.at(-1), "Port should be dropped on it's parent Block")
})

test('while a block is selected, menus offer what it lists instead of what classes have', () => {
  const studio = new Studio()
  const offers = (kind: string) => studio.offers('model.add', studio.add(kind, studio.home))
  const features = 'Part,Reference,Value,Port,Property,Constraint Property,Flow Property'.split(',')
  const types = 'Requirement,Block,Value Type,Interface Block,Constraint Block'.split(',')
  const block = offers('SysMLBlock')
  for (const each of [...types, ...features]) assert.ok(block.includes(each), each)
  for (const each of ['Attribute', 'Class', 'Parameter']) assert.ok(!block.includes(each), each)
  // An edit while the block is selected must not bring the class items back. Index 2 of the menu
  // holds the visible states, after enabled and checked.
  studio.edit(() => studio.engine.setProperty(studio.selections.getSelected()!, 'name', 'B'))
  assert.equal(studio.menu[2]['uml.attribute'], false)
  assert.ok(offers('SysMLConstraintBlock').includes('Parameter'))
  const valueType = offers('SysMLValueType')
  for (const each of [...types, 'Attribute', 'Class']) assert.ok(valueType.includes(each), each)
  assert.ok(!valueType.includes('Part'))
  // The pattern narrows the offers to SysML diagrams, so other diagram kinds on the menu don't
  // matter.
  const diagrams = (element: any) =>
    studio.offers('model.add-diagram', element).filter(each => /Req|Block|Par/.test(each))
  assert.deepEqual(diagrams(null), ['Requirement Diagram', 'Block Definition Diagram'])
  assert.deepEqual(diagrams(studio.add('SysMLBlock')), ['Internal Block Diagram'])
  assert.deepEqual(diagrams(studio.add('SysMLConstraintBlock')), [
    'Internal Block Diagram',
    'Parametric Diagram',
  ])
})

test('an item flow is named by the types that it leads between', async () => {
  const { studio, engine } = inside()
  const gearbox = studio.add('SysMLBlock', studio.home, { name: 'Gearbox' })
  const [a, b] = [draw(studio, 'Part', engine), draw(studio, 'Part')]
  const connector = studio.draw('Connector', { tail: a, head: b }).model
  const create = () => studio.run('sysml:create-item-flow', { model: connector })
  assert.throws(create, /Connected Parts \(or Ports\) should be typed/)
  studio.engine.setProperty(b.model, 'type', gearbox)
  // One answer for each of the two dialogs, in order: the first confirms without a choice and must
  // create nothing, the second picks end1.
  studio.answers.push({ buttonId: 'ok' }, { buttonId: 'ok', returnValue: 'end1' })
  await create()
  assert.equal(connector.ownedElements.length, 0, 'nothing chosen')
  await create()
  const options = studio.shown.at(-1)![2] as any[]
  assert.deepEqual(
    options.map(({ text }) => text),
    ['From Gearbox To Engine', 'From Engine To Gearbox'],
  )
  const [flow] = connector.ownedElements
  // Choosing end1 means flowing towards it. The tail part is end1 and typed by Engine, so the flow
  // leads from Gearbox to Engine, and getItemFlows lists it under end1 only.
  assert.deepEqual([flow.source, flow.target, flow.realizingConnectors], [gearbox, engine, [connector]])
  assert.deepEqual([connector.getItemFlows('end1'), connector.getItemFlows('end2')], [[flow], []])
})

test('a type that is a mere text is no choice of the picker', async () => {
  const { studio } = inside()
  const part = draw(studio, 'Part', 'Engine')
  studio.answers.push({ buttonId: 'ok', returnValue: null })
  await studio.run('sysml:select-block', { view: part })
  // The entries are the dialog's method, its title and its second argument, which is null although
  // the part's type is the text Engine.
  assert.deepEqual(studio.shown.at(-1)!.slice(0, 3), ['showDialog', 'Select Block', null])
})
