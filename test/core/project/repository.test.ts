/*
 * Checks the editing core of a project: operations are carried out, announced, undone and redone,
 * and references and indexes must agree afterwards. Edits enter through the engine or a hand-built
 * operation, pass through the repository and land on its undo stack, except for bypass operations.
 * Insertion and restoring create new objects, so the tests ask `project.live` for the current one
 * instead of holding on to an old reference. Each test makes its own TestProject and shares no
 * state with the others.
 */
import '../../support/fake-host.js'
import assert from 'node:assert/strict'
import test from 'node:test'
import type { Writer } from 'tessaly/core/files/writer.js'
import { Operator } from 'tessaly/core/project/operation-builder.js'
import type { RepositoryEvents } from 'tessaly/core/project/repository-events.js'
import { errorsOf } from '../../support/console.js'
import { TestProject } from '../../support/project.js'

test('inserted elements are new objects, after each undo and redo as well', () => {
  const project = new TestProject()
  const built = new type.UMLClass()
  // What was passed in serves only as a pattern; the returned object is the one in the project.
  // Code that goes on changing `built` would change nothing there.
  const first = project.engine.addModel(project.root, 'ownedElements', built)!
  assert.notEqual(first, built)
  assert.equal(first._parent, project.root)
  project.repository.undo()
  assert.equal(project.live(built), undefined)
  project.repository.redo()
  const second = project.live(built)
  // Redo does not revive the first object either. A reference kept across undo and redo is stale.
  assert.ok(second && second !== first)
  assert.deepEqual(project.root.ownedElements, [second])
  project.checkIndexes()
})

test('the history holds 100 operations', () => {
  const project = new TestProject()
  const { repository } = project
  // The 101st edit pushes the first one out. A hundred undos go from `Name 101` back to `Name 1`,
  // and one more finds nothing to take back.
  for (let count = 1; count <= 101; count++) project.engine.setProperty(project.root, 'name', `Name ${count}`)
  for (let count = 1; count <= 100; count++) repository.undo()
  assert.equal(project.root.name, 'Name 1')
  repository.undo()
  assert.equal(project.root.name, 'Name 1')
  assert.equal(repository._redoStack.size(), 100)
})

test('an edit may bring about more than a call takes arguments', () => {
  const { repository, engine, root } = new TestProject()
  repository.follow = ({ ops }) => {
    const step = (i: number) => ({ _id: root._id, f: 'author', n: `${i + 1}`, o: i ? `${i}` : '' })
    return () => {
      // Spreading a list this long into a call's arguments overflows the stack in V8, so the steps
      // must be passed on as a list or one by one. They form a chain: the first goes from '' to
      // '1', the next from '1' to '2', and each old value matches the one before.
      for (let i = 0; i < 200_000; i++) ops.push({ op: Operator.FIELD_ASSIGN, arg: step(i) })
    }
  }
  engine.setProperty(root, 'name', 'A')
  assert.equal(repository._undoStack.size(), 1)
})

test('a new edit ends redoing, a bypass operation does not and is no edit', () => {
  const project = new TestProject()
  const { repository, engine, root } = project
  engine.setProperty(root, 'name', 'A')
  repository.undo()
  // The edit and its undo marked the project as modified. Clearing the mark makes sure that the
  // check below can only see the bypass operation.
  repository.setModified(false)
  const heard: string[] = []
  for (const event of ['beforeExecuteOperation', 'updated', 'modified', 'operationExecuted'] as const) {
    repository.on(event, () => heard.push(event))
  }
  repository.bypassFieldAssign(root, 'author', 'Somebody')
  assert.deepEqual(heard, ['beforeExecuteOperation'])
  assert.equal(repository.isModified(), false)
  // The redo of `A` is still available, because the bypass assignment did not enter the history.
  repository.redo()
  assert.equal(root.name, 'A')
  repository.undo()
  // This edit discards the pending redo of `A`; otherwise the following redo would overwrite `B`.
  // The author survives all of it, since no undo step knows about it.
  engine.setProperty(root, 'name', 'B')
  repository.redo()
  assert.equal(root.name, 'B')
  assert.equal(root.author, 'Somebody')
})

test('changes are announced in a fixed order, with what they touched', () => {
  const project = new TestProject()
  const { repository, engine } = project
  const [a, b] = ['A', 'B'].map(name => project.add('UMLPackage', project.root, { name }))
  const c = project.add('UMLClass', a, { name: 'C' })
  // Listeners read this variable on each event, so assigning a fresh array starts a new recording
  // without subscribing again. The elements above were added before any listener was attached.
  let heard: unknown[] = []
  const note = (event: keyof RepositoryEvents, describe: (...values: any[]) => unknown) =>
    repository.on(event, (...values) => heard.push([event, describe(...values)]))
  const names = (elements: any[]) => elements.map(each => each.name).join()
  for (const event of [
    'beforeExecuteOperation',
    'operationExecuted',
    'beforeUndo',
    'undo',
    'beforeRedo',
    'redo',
  ] as const) {
    note(event, operation => operation.name)
  }
  for (const event of ['created', 'deleted', 'updated'] as const) note(event, names)
  note('modified', () => '')
  note('reordered', element => element.name)
  note('relocated', (element, field, from, to) => [element.name, field, from.name, to.name].join())

  engine.deleteElements([c], [])
  assert.deepEqual(heard, [
    ['beforeExecuteOperation', 'delete elements'],
    ['deleted', 'C'],
    ['updated', 'A'],
    ['modified', ''],
    ['operationExecuted', 'delete elements'],
  ])
  heard = []
  // Undo announces the mirror image: C is created, not deleted. The general `operationExecuted`
  // still follows after `undo`, so a listener for it hears undo as well.
  repository.undo()
  assert.deepEqual(heard, [
    ['beforeUndo', 'delete elements'],
    ['created', 'C'],
    ['updated', 'A'],
    ['modified', ''],
    ['undo', 'delete elements'],
    ['operationExecuted', 'delete elements'],
  ])
  heard = []
  // The undo above restored C as a new object, so `c` itself can no longer be moved.
  engine.relocate(project.live(c), b, 'ownedElements')
  engine.moveUp(project.root, 'ownedElements', b)
  repository.undo()
  repository.undo()
  assert.deepEqual(
    heard.filter(([event]: any) => event === 'reordered' || event === 'relocated'),
    [
      ['relocated', 'C,ownedElements,A,B'],
      ['reordered', 'B'],
      ['reordered', 'B'],
      ['relocated', 'C,ownedElements,B,A'],
    ],
  )
})

test('an element that moved to another owner returns to its old place', () => {
  const project = new TestProject()
  const [a, b] = ['A', 'B'].map(name => project.add('UMLPackage', project.root, { name }))
  const classes = ['1', '2', '3'].map(name => project.add('UMLClass', a, { name }))
  // The middle one of three is moved, so undo has to know its index: appending it would give 1, 3,
  // 2. Relocation keeps the object, unlike deletion, which is why `classes[1]` stays usable after
  // undo.
  project.edit(() => project.engine.relocate(classes[1], b, 'ownedElements'))
  assert.equal(classes[1]._parent, b)
  project.repository.undo()
  assert.deepEqual(a.ownedElements, classes)
  assert.equal(classes[1]._parent, a)
})

test('an element that moves twice in one edit is only where it came last', () => {
  const project = new TestProject()
  const [a, b, c] = ['A', 'B', 'C'].map(name => project.add('UMLPackage', project.root, { name }))
  const moved = project.add('UMLClass', a)
  project.edit(() =>
    project.engine.edit('move', builder => {
      // Both steps name `a` as the old owner, although the element is already in `b` at the
      // second. Relying on that name alone would leave it in the lists of both `b` and `c`.
      for (const owner of [b, c]) builder.fieldRelocate(moved, 'ownedElements', a, owner)
    }),
  )
  assert.deepEqual(
    [a, b, c].map(each => each.ownedElements),
    [[], [], [moved]],
  )
})

test('an owner that goes after what it held comes back without doubles', () => {
  const moveOut = (builder: any, { child, owner, root }: any) =>
    builder.fieldRelocate(child, 'ownedElements', owner, root)
  const remove = (builder: any, { child, owner }: any) => {
    builder.fieldRemove(owner, 'ownedElements', child)
    builder.remove(child)
  }
  const removeOnly = (builder: any, { child }: any) => builder.remove(child)
  // The child leaves its owner by moving out, by being unlisted and deleted, or by deletion alone,
  // which gives no separate step for the owner's list. In each case undo has to bring the child
  // back into that list exactly once.
  for (const empty of [moveOut, remove, removeOnly]) {
    const project = new TestProject()
    const { engine, root } = project
    const owner = project.add('UMLPackage', root, { name: 'Owner' })
    const [child] = ['A', 'B'].map(name => project.add('UMLClass', owner, { name }))
    // The attribute gives the child contents of its own, so undo has to restore a nested element
    // too.
    project.add('UMLAttribute', child, { name: 'a' }, 'attributes')
    project.edit(() =>
      engine.edit('dissolve', builder => {
        empty(builder, { child, owner, root })
        builder.fieldRemove(root, 'ownedElements', owner)
        builder.remove(owner)
      }),
    )
    project.repository.undo()
    project.checkIndexes()
  }
})

test('a step that fails takes back those before it, and nothing enters the history', () => {
  const project = new TestProject()
  const { repository, root } = project
  const kept = project.add('UMLClass', root, { name: 'Kept' })
  const moved = project.add('UMLClass', root, { name: 'Moved' })
  const before = project.text()
  // The operation is put together by hand to mix the kinds of steps: assignment, reordering,
  // insertion, removal from a list and deletion. Building it changes nothing yet; the steps run in
  // doOperation.
  const builder = repository.getOperationBuilder()
  builder.begin('broken')
  builder.fieldAssign(kept, 'name', 'Changed')
  builder.fieldReorder(root, 'ownedElements', moved, 0)
  builder.insert(Object.assign(new type.UMLClass(), { _parent: root }))
  builder.fieldRemove(root, 'ownedElements', kept)
  builder.remove(kept)
  // No such list exists, so this last step fails after the five before it have taken effect.
  builder.fieldInsert(root, 'noSuchList', moved)
  builder.end()
  const size = repository._undoStack.size()
  assert.equal(errorsOf(() => repository.doOperation(builder.getOperation())).length, 1)
  // Comparing the written form covers values, order and ownership at once, without depending on
  // whether a deleted element came back as the same object.
  assert.equal(project.text(), before)
  assert.equal(repository._undoStack.size(), size)
  project.checkIndexes()
})

test("a listener's refusal before undo or redo leaves the history as it was", () => {
  const project = new TestProject()
  const { repository, root } = project
  project.engine.setProperty(root, 'name', 'New')
  const refuse = () => {
    throw new Error('not now')
  }
  // The order of the rows matters: the undo that finally succeeds in the first row supplies the
  // entry that the second row redoes.
  for (const [event, step, stack] of [
    ['beforeUndo', () => repository.undo(), repository._undoStack],
    ['beforeRedo', () => repository.redo(), repository._redoStack],
  ] as const) {
    // Subscribing returns the function that unsubscribes. Once it is called, the same step must go
    // through, which shows that the refusal did not damage the entry.
    const allow = repository.on(event, refuse)
    const size = stack.size()
    const name = root.name
    assert.equal(errorsOf(step).length, 1)
    assert.equal(root.name, name)
    assert.equal(stack.size(), size)
    allow()
    step()
    assert.notEqual(root.name, name)
  }
})

test('an edit made while another is announced is undone first', () => {
  const project = new TestProject()
  const { repository, engine } = project
  const stop = repository.on('created', ([created]) => engine.setProperty(created, 'name', 'Named later'))
  const added = project.add('UMLClass')
  // The listener has to go before undo and redo, so that they replay the two recorded edits and no
  // further one is made in between.
  stop()
  assert.equal(added.name, 'Named later')
  // The renaming was made inside the announcement of the insertion, yet it lies on top in the
  // history. The first undo takes back the name only, the second the element.
  repository.undo()
  assert.equal(project.live(added).name, '')
  repository.undo()
  assert.equal(project.live(added), undefined)
  repository.redo()
  repository.redo()
  assert.equal(project.live(added).name, 'Named later')
})

test("an attribute goes on showing its deleted type, a file keeps the type's name, and undo restores it", () => {
  const project = new TestProject()
  const { repository, engine } = project
  const money = project.add('UMLDataType', project.root, { name: 'Money' })
  const owner = project.add('UMLClass', project.root, { name: 'Account' })
  const balance = project.add('UMLAttribute', owner, { name: 'balance', type: money }, 'attributes')
  assert.equal(balance.type, money)
  engine.deleteElements([money], [])
  // The attribute keeps pointing to the deleted object itself, so its type can still be shown. The
  // file cannot refer to an element that is gone and gets the plain name instead.
  assert.equal(balance.type, money)
  assert.match(project.text(), /"type": "Money"/)
  project.checkIndexes()

  // Deleting and restoring the owner recreates the attribute while its type is still deleted. It
  // must come back with that same object, not with a bare name or nothing.
  engine.deleteElements([owner], [])
  repository.undo()
  assert.equal(project.live(balance).type, money, 'back with the type that it showed')
  repository.undo()
  const restored = project.live(money)
  assert.notEqual(restored, money)
  // Undoing the older deletion creates a new type object, and the attribute has to be switched
  // over to it. The file then holds a reference again, not a text.
  assert.equal(project.live(balance).type, restored)
  assert.match(project.text(), /"type": \{/)

  // The assignment remembers a type that is deleted and recreated afterwards. Undoing it must lead
  // to the object that is live now, not the one that was current when it was recorded.
  engine.setProperty(project.live(balance), 'type', 'int')
  engine.deleteElements([restored], [])
  repository.undo()
  repository.undo()
  assert.equal(project.live(balance).type, project.live(money))
})

test('what was imported finds its references again when undo went back before the import, and redo forth', () => {
  const project = new TestProject()
  const { manager, repository, root } = project
  const owner = project.add('UMLPackage')
  const [one, another] = [project.add('UMLClass'), project.add('UMLClass')]
  const to = ({ _id }: any) => ({ $ref: _id })
  const dependency = { _type: 'UMLDependency', _id: 'D', source: to(one), target: to(another) }
  const constraint = { _type: 'UMLConstraint', _id: 'C', constrainedElements: [to(one), to(another)] }
  manager.importFromJson(owner, dependency)
  manager.importFromJson(root, constraint)
  const before = project.text()
  // Two of the steps take back the imports, and the third goes on to the creation of `another`.
  // Redo makes that class a new object, so the imported references must be connected to it anew.
  for (let count = 0; count < 3; count++) repository.undo()
  for (let count = 0; count < 3; count++) repository.redo()
  assert.equal(project.text(), before)
  project.checkIndexes()
})

test('references in variant fields are found when an assignment put them there', () => {
  const project = new TestProject()
  const owner = project.add('UMLClass', project.root, { name: 'Node' })
  const next = project.add('UMLAttribute', owner, { name: 'next' }, 'attributes')
  const other = project.add('UMLClass', project.root, { name: 'Other' })
  // The type field holds either a text or an element. The index of references has to follow an
  // assignment in both directions: it gains `next` here and loses it once the type points
  // elsewhere.
  project.engine.setProperty(next, 'type', other)
  assert.ok(project.repository.getRefsTo(other).includes(next))
  project.edit(() => project.engine.setProperty(next, 'type', owner))
  assert.ok(!project.repository.getRefsTo(other).includes(next))
})

test('deleted elements are announced as copies that know their references by identifier only', () => {
  const project = new TestProject()
  const added = project.add('UMLClass', project.root, { name: 'Gone' })
  let deleted: any
  project.repository.on('deleted', ([first]) => (deleted = first))
  project.engine.deleteElements([added], [])
  assert.ok(deleted !== added && deleted instanceof type.UMLClass)
  assert.deepEqual([deleted._id, deleted.name], [added._id, 'Gone'])
  // A listener cannot walk from the copy to its former owner. It has to look up the identifier in
  // the repository.
  assert.deepEqual(deleted._parent, { $ref: project.root._id })
})

test('what a view added while it was drawn goes and comes with it', () => {
  const project = new TestProject()
  const { repository, engine } = project
  const diagram = project.add('UMLClassDiagram')
  engine.addViews(diagram, [new type.UMLClassView()])
  const view = diagram.ownedViews[0]
  const label = Object.assign(new type.LabelView(), { _parent: view })
  // The label is added outside the history, so no undo step of its own would remove it. It has to
  // leave and return together with its view.
  repository.bypassInsert(view, 'subViews', label)
  assert.equal(view.subViews.at(-1), project.live(label))
  engine.setProperty(project.live(label), 'text', 'Changed')
  repository.undo()
  repository.undo()
  assert.equal(project.live(label), undefined)
  project.checkIndexes()
  // The first redo must bring the label back with the view; otherwise the second would have no
  // element whose text it could change.
  repository.redo()
  repository.redo()
  assert.equal(project.live(label).text, 'Changed')
  project.checkIndexes()
})

test('the changed elements of an operation are those that the project has', () => {
  const project = new TestProject()
  const { repository, engine, root } = project
  let operation: any
  repository.on('operationExecuted', executed => (operation = executed))
  const added = project.add('UMLClass')
  // The owner counts as changed because its list did. After undo the same operation yields the
  // owner alone, as the class is no longer in the project.
  assert.deepEqual(repository.extractChanged(operation), [added, root])
  repository.undo()
  assert.deepEqual(repository.extractChanged(operation), [root])
  // Two fields of one element change here, and the element is still listed once.
  engine.setProperties(root, { name: 'New', author: 'Somebody' })
  assert.deepEqual(repository.extractChanged(operation), [root])
})

test('a value that cannot be written is left out, and all else is saved, copied and undone', () => {
  const project = new TestProject()
  const { clipboard, engine, repository } = project
  const diagram = project.add('UMLClassDiagram')
  const [tail, head] = [new type.UMLNoteView(), new type.UMLNoteView()]
  engine.addViews(diagram, [tail, head, Object.assign(new type.UMLNoteLinkView(), { tail, head })])
  const link = diagram.ownedViews[2]
  // Two separate faults are planted: these points cannot be written, and one note view throws
  // after its regular save is done. The first costs a single field, and the second must not cost
  // the view.
  link.points.points = [undefined, undefined]
  diagram.ownedViews[1].save = function (writer: Writer) {
    type.UMLNoteView.prototype.save.call(this, writer)
    throw new Error('A fault in an extension.')
  }
  const errors = errorsOf(() => {
    const form = JSON.parse(project.text())
    const [{ ownedViews }] = form.ownedElements
    assert.equal(ownedViews.length, 3)
    assert.deepEqual([ownedViews[2]._id, ownedViews[2].points], [link._id, undefined])
    clipboard.setViews(diagram.ownedViews)
    assert.equal(clipboard.getViews(diagram)?.length, 3)
    engine.deleteElements([], [link])
    repository.undo()
    // The deletion could not record the broken points, so the restored link starts with an empty
    // list in their place.
    assert.deepEqual(project.live(link).points.points, [])
    // The old value is broken again before it is replaced. With nothing usable to go back to, undo
    // leaves the new points, which is why the last step is an undo and `1:2;3:4` is still
    // expected.
    project.live(link).points.points = [undefined]
    repository.perform('lead', builder => builder.fieldAssign(project.live(link), 'points', '1:2;3:4'))
    for (const step of ['undo', 'redo', 'undo'] as const) repository[step]()
    assert.equal(project.live(link).points.__write(), '1:2;3:4')
  })
  assert.match(errors[0], /A UMLNoteView can't be written as a whole/)
  assert.match(errors[1], /A Points can't be written/)
})
