/*
 * Checks what copying writes to the clipboard and what pasting makes of it, for models and for
 * views, within a project and across two. The tests build the same small project, put parts of it
 * on the clipboard and compare the references of the pasted elements with the originals. The
 * clipboard text belongs to the fake host and is shared by all projects here, so a second project
 * can read what the first one copied. The bare import comes first so that the fake host is set up
 * before the modules below are loaded.
 */
import '../support/fake-host.js'
import assert from 'node:assert/strict'
import test from 'node:test'
import type { Element } from 'tessaly/core/element.js'
import { errorsOf } from '../support/console.js'
import { associate, make, relate } from '../support/elements.js'
import { clipboard as system } from '../support/fake-host.js'
import { ownedTree, TestProject } from '../support/project.js'

/** Two packages: A and B in the first, C in the second, related to each other and drawn on a diagram. */
function drawnProject() {
  const project = new TestProject()
  const [home, abroad] = ['Home', 'Abroad'].map(name => project.add('UMLPackage', project.root, { name }))
  const [a, b, c] = ['A', 'B', 'C'].map(name =>
    project.add('UMLClass', name === 'C' ? abroad : home, { name }),
  )
  // The relations go through the engine and belong to the class they start from: the association
  // to A, the dependency to B. The tests rely on this when they look for them among the owned
  // elements of the pasted classes.
  const own = (owner: any, element: Element) =>
    project.engine.addModel(owner, 'ownedElements', element) as any
  const ab = own(a, associate(a, b))
  const bc = own(b, relate('UMLDependency', b, c))
  const diagram = project.add('UMLClassDiagram', home)
  // Adds the view to the diagram and returns what the project holds for it, so that later edges
  // and containers refer to views of the project. Nodes must therefore be shown before the edges
  // that name them as tail or head.
  const show = (kind: string, fields: Record<string, unknown>) => {
    const view = make(kind, fields)
    project.engine.addViews(diagram, [view])
    return project.live(view)
  }
  const group = show('UMLPackageView', { model: home })
  const views = [a, b, c].map(model => show('UMLClassView', { model }))
  const [viewA, viewB, viewC] = views
  const edgeAB = show('UMLAssociationView', { model: ab, tail: viewA, head: viewB })
  const edgeBC = show('UMLDependencyView', { model: bc, tail: viewB, head: viewC })
  // Containment is recorded on both sides, so both fields are set. C stays outside the group
  // because its package is a different one.
  for (const view of [viewA, viewB]) {
    project.engine.setProperty(view, 'containerView', group)
    project.engine.addItem(group, 'containedViews', view)
  }
  return { project, home, a, b, c, ab, bc, diagram, group, viewA, viewB, viewC, edgeAB, edgeBC }
}

const names = (elements: any[]) => elements.map(each => each.name)

test('each paste of a model makes new elements that refer to each other', () => {
  const { project, home, b, c } = drawnProject()
  project.clipboard.setModel(home)
  assert.deepEqual(Object.keys(JSON.parse(system.text)), ['kind', 'type', 'data', 'context'])
  assert.deepEqual(project.clipboard.getCopyContext(), {
    id: project.root._id,
    type: 'Project',
    field: 'ownedElements',
  })
  const pasted: any[] = []
  // The clipboard is read anew for every paste. Adding the result of one read twice would not show
  // that each read makes fresh elements.
  for (let count = 0; count < 2; count++) {
    project.edit(() => {
      pasted[count] = project.engine.addModel(project.root, 'ownedElements', project.clipboard.getModel())
    })
  }
  const copies = pasted.map(each => ownedTree(project.live(each)))
  // Pools the identifiers of the original tree and both copies. If a single one were used twice,
  // the set would be smaller than the list.
  const identifiers = [ownedTree(home), ...copies].flatMap(tree => [...tree].map(each => each._id))
  assert.equal(new Set(identifiers).size, identifiers.length)
  assert.equal(copies[0].size, ownedTree(home).size)

  const [newA, newB, newDiagram] = project.live(pasted[1]).ownedElements
  const [association] = newA.ownedElements
  const [dependency] = newB.ownedElements
  assert.deepEqual([association.end1.reference, association.end2.reference], [newA, newB])
  // B lies inside the copied package, so the source is the new B. C lies in the other package and
  // was not copied, so the target is still the original C.
  assert.deepEqual([dependency.source, dependency.target], [newB, c])
  assert.notEqual(newB, b)
  const [group, viewA, viewB, viewC, edge] = newDiagram.ownedViews
  assert.deepEqual(group.containedViews, [viewA, viewB])
  assert.deepEqual([viewA.containerView, viewA.model, viewC.model], [group, newA, c])
  assert.deepEqual([edge.model, edge.tail, edge.head], [association, viewA, viewB])
})

test('in another project, what joined elements that are not there is left out', () => {
  const { project, home, bc } = drawnProject()
  project.clipboard.setModel(home)
  const other = new TestProject()
  let pasted: any
  other.edit(() => {
    pasted = other.engine.addModel(other.root, 'ownedElements', other.clipboard.getModel())
  })
  const [a, b, diagram] = other.live(pasted).ownedElements
  // The other project has no C, so the dependency from B to C is dropped and B owns nothing. The
  // association between A and B was copied with both ends and stays.
  assert.deepEqual([a.ownedElements.length, b.ownedElements.length], [1, 0])
  assert.deepEqual(
    diagram.ownedViews.map((view: any) => view.model),
    [other.live(pasted), a, b, a.ownedElements[0]],
  )
  project.clipboard.setModel(bc)
  // The two answers differ on purpose: hasModel is true as the text holds a model, but the
  // dependency cannot be made without B and C, so getModel gives null.
  assert.equal(other.clipboard.hasModel(), true)
  assert.equal(other.clipboard.getModel(), null)
})

test('copied views name what they need of the project', () => {
  const { project, a, b, ab, diagram, viewA, viewB, group, edgeAB } = drawnProject()
  // Returns a set, so the order in which the references are listed does not matter.
  const refsOf = (...views: any[]) => {
    project.clipboard.setViews(views)
    return new Set(project.clipboard.getCopyContext()!.refs)
  }
  const identifiers = (...elements: any[]) => new Set(elements.map(each => each._id))
  // What is copied along is not listed: the edge's ends are missing here because both views are in
  // the copy. The group is listed because the class views lie in it and it was not copied. On its
  // own, the edge needs both views instead.
  assert.deepEqual(refsOf(viewA, viewB, edgeAB), identifiers(a, b, ab, group))
  assert.deepEqual(refsOf(edgeAB), identifiers(ab, viewA, viewB))
  assert.deepEqual(
    { ...project.clipboard.getCopyContext(), refs: null },
    { id: diagram._id, type: 'UMLClassDiagram', refs: null },
  )
  assert.equal(project.clipboard.getElementType(), null)
})

test('pasted views keep their contents and edges as far as they were copied too', () => {
  const { project, a, diagram, group, viewA, viewB, viewC, edgeAB, edgeBC } = drawnProject()
  // Reads the copies for a given target diagram before adding them, since the target decides which
  // references can be kept.
  const paste = (target: any, ...views: any[]) => {
    project.clipboard.setViews(views)
    const copies = project.clipboard.getViews(target)!
    project.edit(() => project.engine.addViews(target, copies))
    return copies.map(each => project.live(each))
  }
  const [newGroup, newA, newB, edge] = paste(diagram, group, viewA, viewB, edgeAB)
  assert.deepEqual(newGroup.containedViews, [newA, newB])
  assert.deepEqual([newA.containerView, newA.model], [newGroup, a])
  assert.deepEqual([edge.tail, edge.head], [newA, newB])
  // The pasted group must have its own list of contents, and pasting must not add to that of the
  // original.
  assert.deepEqual(group.containedViews, [viewA, viewB])

  // Without its group the copy of B stands alone, even though the original group is on the same
  // diagram. The edge takes the new B as its tail but keeps the original C as its head, because
  // that view is on the target diagram.
  const [alone, dependency] = paste(diagram, viewB, edgeBC)
  assert.equal(alone.containerView, null)
  assert.deepEqual([dependency.tail, dependency.head], [alone, viewC])

  const elsewhere = project.add('UMLClassDiagram')
  // On a diagram without a view of C the edge has no head to join, so it is left out and B is the
  // one view that arrives.
  assert.deepEqual(names(paste(elsewhere, viewB, edgeBC).map(each => each.model)), ['B'])
})

test('what is no copy of ours counts as nothing', () => {
  const { clipboard } = new TestProject()
  for (const text of ['', 'Hello', 'null', '7', '[]', '{"kind":"pictures"}']) {
    system.text = text
    const answers = [clipboard.hasModel(), clipboard.hasViews(), clipboard.getModel(), clipboard.getViews()]
    assert.deepEqual(answers, [false, false, null, null], text)
    assert.deepEqual([clipboard.getElementType(), clipboard.getCopyContext()], [null, null])
  }
  // The kind alone is enough for hasModel. Without data there is still nothing to build, so
  // getModel gives null.
  system.text = '{"kind":"model"}'
  assert.deepEqual([clipboard.hasModel(), clipboard.getModel()], [true, null])

  const errors = errorsOf(() => {
    system.text = '{"kind":"model","type":"Pet","data":{"_type":"Pet"}}'
    assert.equal(clipboard.getModel(), null)
    // An unknown class costs that one view and not the whole paste: the note after it still
    // arrives. Together with the unknown model above this makes the two logged errors expected
    // below.
    system.text = '{"kind":"views","type":null,"data":[{"_type":"PetView"},{"_type":"UMLNoteView"}]}'
    assert.deepEqual(
      clipboard.getViews()!.map(view => view.getClassName()),
      ['UMLNoteView'],
    )
  })
  assert.equal(errors.length, 2)
})
