/*
 * Runs the diagram-generator commands on a project in memory and checks the diagrams they make.
 * The services put on app are reduced to what the commands need here: they read the selection from
 * one variable and leave the opened diagram and the refusals in two others. They have to be in
 * place before init() runs, which happens once for all tests. Before each test the project is
 * replaced and the three variables are reset, so a test only fills them, executes a command and
 * looks at what it left.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { init } from '../../app/extensions/default/diagram-generator/main.js'
import { canvas, project, settle } from '../support/drawn.js'

let shown: any
let notices: string[]
let selected: any[]
/**
 * repaint reads hidden.diagram at the moment of the call, so it settles whichever diagram was put
 * there last; until then it is null.
 */
const hidden = { diagram: null as any, canvas, repaint: () => settle(hidden.diagram) }
Object.assign(app, {
  commands: new CommandManager(),
  dialogs: { refuse: (message: string) => notices.push(message) },
  diagrams: { getHiddenEditor: () => hidden, setCurrentDiagram: (diagram: any) => (shown = diagram) },
  selections: { getSelectedModels: () => selected },
})
init()

beforeEach(() => {
  project.manager.newProject()
  shown = null
  notices = []
  selected = []
})

const add = (kind: string, name: string, parent?: any, fields = {}) =>
  project.add(kind, parent, { name, ...fields })

function associate(from: any, to: any): void {
  const association = new type.UMLAssociation()
  association.end1!.reference = from
  association.end2!.reference = to
  project.engine.addModel(from, 'ownedElements', association)
}

/** The nodes by name, then the lines as "tail > head". */
function contents({ ownedViews }: any): string[] {
  const name = (view: any) => view.model.name
  return ownedViews.map((view: any) => (view.points ? `${name(view.tail)} > ${name(view.head)}` : name(view)))
}

/** A shop with classes, an interface, and a class in a class; a line of each kind, and one that leads outside. */
function makeShop(): any {
  const shop = add('UMLPackage', 'Shop')
  // Without a parent it does not lie in Shop, so the association from Person to it must not show
  // up in any of the diagrams.
  const outside = add('UMLClass', 'Outside')
  const person = add('UMLClass', 'Person', shop)
  const customer = add('UMLClass', 'Customer', shop)
  const payer = add('UMLInterface', 'Payer', shop)
  add('UMLEnumeration', 'State', shop)
  const address = add('UMLClass', 'Address', customer)
  project.add('UMLGeneralization', customer, { source: customer, target: person })
  // It belongs to the package instead of its source and leads from Person back to Person; each of
  // the diagrams still has to draw it.
  project.add('UMLGeneralization', shop, { source: person, target: person })
  project.add('UMLInterfaceRealization', customer, { source: customer, target: payer })
  // No list of expected lines has this one: the overviews leave out Address, and the type
  // hierarchy shows Address but no dependencies.
  project.add('UMLDependency', customer, { source: customer, target: address })
  associate(customer, person)
  associate(person, outside)
  return shop
}

test('each diagram shows its elements and the relationships between them', () => {
  // The expected nodes stand in the order of the views. Only the type hierarchy goes into Customer
  // and finds Address, right behind its owner; the overviews stop at what Shop owns directly.
  for (const [command, expected, compartments] of [
    ['overview', 'Person Customer Payer State', false],
    ['overview-expanded', 'Person Customer Payer State', true],
    ['type-hierarchy', 'Person Customer Address Payer State', false],
  ] as const) {
    project.manager.newProject()
    selected = [makeShop()]
    app.commands.execute(`diagram-generator:${command}`)
    const [nodes, lines] = [false, true].map(isLine =>
      contents(shown).filter(each => each.includes('>') === isLine),
    )
    assert.deepEqual(nodes, expected.split(' '), command)
    const general = ['Customer > Payer', 'Customer > Person', 'Person > Person']
    // Customer and Person are joined by a generalization and by an association. An overview
    // therefore has "Customer > Person" twice, four lines in all, and the type hierarchy has
    // three.
    const associated = command === 'type-hierarchy' ? [] : ['Customer > Person']
    assert.deepEqual(lines.sort(), [...general, ...associated].sort(), command)
    const view = (name: string) => shown.ownedViews.find((each: any) => each.model.name === name)
    assert.equal(view('Customer').suppressAttributes, !compartments)
    assert.equal(view('State').suppressLiterals, !compartments)
    assert.equal(view('Payer').stereotypeDisplay, 'icon')
    // The hierarchy grows to the right and the overviews grow downwards, so a general type is
    // known by its smaller left or its smaller top.
    const side = command === 'type-hierarchy' ? 'left' : 'top'
    assert.ok(view('Person')[side] < view('Customer')[side], 'general types come first')
  }
})

test('nested packages hang on their owners; undo takes back the layout, then the diagram', () => {
  const p = add('UMLPackage', 'P')
  add('UMLPackage', 'R', add('UMLPackage', 'Q', p))
  const before = project.text()
  // The package is passed as an argument, so the empty selection does not matter; with true as the
  // last argument the diagram is made without being shown.
  app.commands.execute('diagram-generator:package-structure', p, true)
  assert.equal(shown, null, 'not opened')
  // Looked up afresh on each call because the undo steps below change the project. Having
  // ownedViews is what tells the diagram from the packages beside it.
  const diagram = () => project.live(p).ownedElements.find((each: any) => each.ownedViews)
  assert.equal(diagram().name, 'Package Structure')
  // P itself is not drawn, only what lies in it; the line leads from the owned package to its
  // owner.
  assert.deepEqual(contents(diagram()), ['Q', 'R', 'R > Q'])
  const tops = () =>
    diagram()
      .ownedViews.slice(0, 2)
      .map((view: any) => view.top)
  assert.ok(tops()[0] < tops()[1])
  project.repository.undo()
  // Making the diagram takes two steps. The first undo brings both nodes back to the same top of
  // 10, where they stood before the layout, and the second removes the diagram.
  assert.deepEqual(tops(), [10, 10])
  project.repository.undo()
  assert.equal(project.text(), before)
})

test('packages side by side lie there, whatever their sizes', () => {
  const shop = add('UMLPackage', 'Shop')
  for (const name of ['Everything about Customers', 'Stock']) add('UMLPackage', name, shop)
  app.commands.execute('diagram-generator:package-structure', shop)
  const [customers, stock] = shown.ownedViews
  // Either one may come first, but the left one has to end before the other begins, although the
  // long name makes its box much wider.
  assert.ok(customers.getRight() < stock.left || stock.getRight() < customers.left)
})

test('without a package nothing changes, and the user is asked for one', () => {
  // A package is among the selected elements, but neither alone nor first, and each command still
  // has to refuse.
  selected = [add('UMLClass', 'A'), add('UMLPackage', 'P')]
  const before = project.text()
  for (const id of ['overview', 'overview-expanded', 'type-hierarchy', 'package-structure']) {
    app.commands.execute(`diagram-generator:${id}`)
  }
  assert.deepEqual(
    notices,
    ['overview', 'overview', 'type hierarchy', 'package structure'].map(
      each => `To generate ${each} diagram, select a Package.`,
    ),
  )
  assert.equal(project.text(), before)
})

test('compartments that were hidden from the start fill when they are shown', () => {
  const shop = add('UMLPackage', 'Shop')
  project.add('UMLAttribute', add('UMLClass', 'Customer', shop), { name: 'address' }, 'attributes')
  app.commands.execute('diagram-generator:overview', shop)
  const view = () => project.live(shown.ownedViews[0])
  const rows = () => view().attributeCompartment.subViews.map((each: any) => each.model.name)
  // While the compartment is suppressed it has no sub-views, though the model has an attribute.
  // Showing it and settling the diagram must both create the row and make the box higher.
  assert.deepEqual(rows(), [])
  const { height } = view()
  project.engine.setProperty(view(), 'suppressAttributes', false)
  settle(project.live(shown))
  assert.deepEqual(rows(), ['address'])
  assert.ok(view().height > height)
})
