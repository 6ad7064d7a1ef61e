/*
 * Each engine call is tried on a small project for its effect on the model, the views and the undo
 * stack. Calls that have nothing to do must leave the stack at its old size. Changes mostly run
 * inside project.edit, and elements are read back through project.live, since an object kept from
 * earlier need not be the one the project holds after an undo. The deletion tests share one drawn
 * project, built anew for each of them.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { errorsOf } from '../support/console.js'
import { TestProject } from '../support/project.js'

const missing = 'missing required parameters:'

test('calls that lack something are reported and change nothing', () => {
  const project = new TestProject()
  const { engine, root } = project
  // This class is never added to the project, so a call that took it in by mistake would show in
  // the saved text.
  const model = new type.UMLClass()
  const before = project.text()
  for (const [call, message] of [
    [() => engine.addModel(root, '', model), `addModel(): ${missing} parent, field, or model.`],
    [() => engine.addModel(root, 'pets', model), 'addModel(): pets is not defined in parent parameter.'],
    [() => engine.addViews(null as any, []), `addViews(): ${missing} diagram or views`],
    [
      () => engine.addModelAndView(null as any, model, new type.UMLClassView(), root),
      `addModelAndView(): ${missing} diagram, model, view or parent`,
    ],
    [() => engine.setProperty(root, 'pets', 1), 'setProperty(): pets is not defined in elem parameter.'],
    [() => engine.setProperties(root, null as any), `setProperties(): ${missing} elem or fieldValueMap`],
    [() => engine.deleteElements([model], null as any), `deleteElements(): ${missing} models or views`],
    [() => engine.moveUp(root, '', model), `moveUp(): ${missing} parent or field`],
    [
      () => engine.relocate(model, null as any, 'ownedElements'),
      `relocate(): ${missing} elem, newOwner or field`,
    ],
  ] as [() => unknown, string][]) {
    // The inner assertion accepts null and undefined alike as the result of a refused call. The
    // outer one demands exactly one report, so a second message would fail too.
    assert.deepEqual(
      errorsOf(() => assert.equal(call() ?? null, null)),
      [`Engine.${message}`],
    )
  }
  assert.equal(project.text(), before)
  // An equal text alone would not rule out an empty step that the user would have to undo.
  assert.equal(project.repository._undoStack.size(), 0)
})

test('a recording that throws leaves nothing behind', () => {
  const { engine, repository, root } = new TestProject()
  // The throw comes after a first assignment, so there is a half-made operation to get rid of. The
  // name must still be the old one, and the builder must hold no operation that the next edit
  // could continue.
  const record = () =>
    engine.edit('broken', builder => {
      builder.fieldAssign(root, 'name', 'Half')
      throw new Error('stop')
    })
  assert.throws(record, /stop/)
  assert.equal(root.name, 'Untitled')
  assert.equal(repository.getOperationBuilder().getOperation(), null)
})

test('a model and its view come in one step', () => {
  const project = new TestProject()
  const diagram = project.add('UMLClassDiagram')
  // The package serves as the container for the second call. Without the last two arguments, its
  // view goes straight onto the diagram.
  const container = project.engine.addModelAndView(
    diagram,
    new type.UMLPackage(),
    new type.UMLPackageView(),
    project.root,
  )!
  let added: any
  project.edit(() => {
    const view = new type.UMLClassView()
    added = project.engine.addModelAndView(
      diagram,
      new type.UMLClass(),
      view,
      container.model!,
      null,
      container,
    )
  })
  const view = project.live(added)
  assert.equal(view.model._parent, container.model)
  // Being owned and being contained are two relations: the diagram stays the parent of the class
  // view, while the package view only lists it in containedViews. The models differ here, as the
  // class is owned by the package.
  assert.equal(view._parent, diagram)
  assert.equal(view.containerView, container)
  assert.deepEqual(container.containedViews, [view])
})

test('properties of one element and of many', () => {
  const project = new TestProject()
  const { engine, root } = project
  const [a, b] = [project.add('UMLClass'), project.add('UMLPackage')]
  project.edit(() => engine.setProperty(a, 'isAbstract', true))
  project.edit(() => engine.setProperties(root, { name: 'New', author: 'Somebody' }))
  // The root has no such attribute and is passed over without spoiling the change for the other
  // two.
  project.edit(() => engine.setElemsProperty([a, b, root], 'visibility', 'private'))
  assert.deepEqual([a.visibility, b.visibility, root.visibility], ['private', 'private', undefined])
  const size = project.repository._undoStack.size()
  // No element of the list knows this attribute, so no step may be added, not even an empty one.
  engine.setElemsProperty([a, b], 'pets', 1)
  assert.equal(project.repository._undoStack.size(), size)
})

test('a font is changed in place', () => {
  const project = new TestProject()
  const diagram = project.add('UMLClassDiagram')
  project.engine.addViews(diagram, [new type.UMLNoteView()])
  const [note] = diagram.ownedViews
  // Taken before the edit, so that the test can tell a font that was changed from one that was
  // replaced. Whoever holds the font object sees the new values.
  const { font } = note
  project.edit(() => project.engine.setProperty(note, 'font', 'Courier;20;1'))
  assert.equal(note.font, font)
  assert.equal(font.__write(), 'Courier;20;1')
})

test('an attribute that an extension adds later can be set, and is saved', () => {
  const project = new TestProject()
  const element = project.add('UMLClass')
  // Saving once before the attribute exists matters: a list of attributes remembered from this
  // first save would leave out the new one, and the last match would fail.
  project.text()
  meta.Model.attributes!.push({ name: 'risk', kind: 'prim', type: 'String' })
  project.edit(() => project.engine.setProperty(element, 'risk', 'high'))
  assert.match(project.text(), /"risk": "high"/)
  // The metadata is global and shared with the tests that follow, so the added entry is taken off
  // again.
  meta.Model.attributes!.pop()
})

test('moving among siblings follows the order of the explorer', () => {
  const project = new TestProject()
  const { engine, root } = project
  for (const name of ['a', 'b', 'c']) project.add('UMLClass', root, { name })
  const names = () => root.ownedElements.map((each: any) => each.name).join('')
  const move = (direction: 'moveUp' | 'moveDown', name: string) =>
    engine[direction](root, 'ownedElements', root.findByName(name))
  // The first element cannot go up, nor the last one down. The stack still holds just the three
  // steps that added the classes.
  move('moveUp', 'a')
  move('moveDown', 'c')
  assert.equal(project.repository._undoStack.size(), 3)
  // From abc, moving a down gives bac; moving c up then gives bca.
  project.edit(() => move('moveDown', 'a'))
  assert.equal(names(), 'bac')
  project.edit(() => move('moveUp', 'c'))
  assert.equal(names(), 'bca')
})

test('an element moves only to an owner that has such a list', () => {
  const project = new TestProject()
  const { engine, root } = project
  const [a, b] = [project.add('UMLClass'), project.add('UMLClass')]
  const size = project.repository._undoStack.size()
  // Three moves that must do nothing: to the owner the class already has, into a list not meant
  // for classes, and of a class that is not part of the project.
  engine.relocate(a, root, 'ownedElements')
  engine.relocate(a, b, 'attributes')
  engine.relocate(new type.UMLClass(), b, 'ownedElements')
  assert.equal(project.repository._undoStack.size(), size)
  project.edit(() => engine.relocate(a, b, 'ownedElements'))
  assert.deepEqual(b.ownedElements, [a])
})

test('items of a list of references', () => {
  const project = new TestProject()
  const [a, b, c] = [project.add('UMLClass'), project.add('UMLClass'), project.add('UMLConstraint')]
  // The constraint only refers to the classes. Removing an item shortens its list and leaves the
  // class where it is owned.
  for (const each of [a, b]) project.edit(() => project.engine.addItem(c, 'constrainedElements', each))
  project.edit(() => project.engine.removeItem(c, 'constrainedElements', a))
  assert.deepEqual(c.constrainedElements, [b])
})

/** Two classes with an association on one diagram, one of them on a second diagram as well. */
function drawnProject() {
  const project = new TestProject()
  const { engine, root } = project
  const diagrams = [project.add('UMLClassDiagram'), project.add('UMLClassDiagram')]
  const library = project.add('UMLPackage', root, { name: 'Library' })
  const a = project.add('UMLClass', library, { name: 'A' })
  const b = project.add('UMLClass', root, { name: 'B' })
  const show = (diagram: any, className: string, fields: object) => {
    // The fields are set before the view is added, so the engine receives it with its model and,
    // for an edge, with both ends.
    const view = Object.assign(new type[className](), fields)
    engine.addViews(diagram, [view])
    return project.live(view)
  }
  const viewA = show(diagrams[0], 'UMLClassView', { model: a })
  const viewB = show(diagrams[0], 'UMLClassView', { model: b })
  show(diagrams[1], 'UMLClassView', { model: a })
  const association = new type.UMLAssociation()
  // Both ends are set before the association is added. Its view comes last, because tail and head
  // must name views that already stand on the diagram.
  association.end1!.reference = a
  association.end2!.reference = b
  const relationship = engine.addModel(root, 'ownedElements', association)
  show(diagrams[0], 'UMLAssociationView', { model: relationship!, tail: viewA, head: viewB })
  return { project, diagrams, library, a, b, viewA, viewB, relationship }
}

test('deleting a class takes its relationships and all views of them, and cuts other references', () => {
  const { project, diagrams, library, a, b, viewB } = drawnProject()
  const { engine, root } = project
  const tag = project.add('Tag', b, { name: 'see', kind: 'reference', reference: a }, 'tags')
  const constraint = project.add('UMLConstraint', root, { constrainedElements: [b, a] })
  // Only the package is named, yet class A inside it goes too, and with A the association that
  // ends there. The root is in the list as well and must survive, along with everything not tied
  // to the package.
  project.edit(() => engine.deleteElements([library, root], []))
  assert.deepEqual(root.ownedElements, [...diagrams, b, constraint])
  assert.deepEqual(diagrams[0].ownedViews, [viewB])
  assert.deepEqual(diagrams[1].ownedViews, [])
  assert.equal(tag.reference, null)
  assert.deepEqual(constraint.constrainedElements, [b])
  project.repository.undo()
  assert.equal(tag.reference, project.live(a))
  // Undo has to put the cut reference back at its old place in the list, after B, and not merely
  // somewhere in it.
  assert.deepEqual(constraint.constrainedElements, [b, project.live(a)])
  // Class A was shown on both diagrams, and both views have to return.
  assert.equal(project.repository.getViewsOf(project.live(a)).length, 2)
})

test('deleting a view takes what hangs on it and no model', () => {
  const { project, diagrams, library, a, viewA, viewB, relationship } = drawnProject()
  const { engine } = project
  const container = Object.assign(new type.UMLPackageView(), { model: library })
  engine.addViews(diagrams[0], [container])
  // Puts the view of A into the package view. Deleting the package view then reaches the view of A
  // by containment, and the association's view because it hangs on the view of A.
  engine.addItem(project.live(container), 'containedViews', viewA)
  const count = project.root.ownedElements.length
  project.edit(() => engine.deleteElements([], [project.live(container)]))
  assert.deepEqual(diagrams[0].ownedViews, [viewB])
  assert.equal(project.root.ownedElements.length, count)
  // The association has lost its view but still connects the same classes.
  assert.equal(project.live(relationship!).end1.reference, a)
})

test('an element kept from before an undo still names what to delete', () => {
  const { project, library } = drawnProject()
  project.engine.deleteElements([library], [])
  // The undo brings the package back, while the variable still holds the object from before the
  // deletion. The second delete must find the present element from it, and the last line checks
  // that nothing is left.
  project.repository.undo()
  project.edit(() => project.engine.deleteElements([library], []))
  assert.equal(project.live(library), undefined)
})
