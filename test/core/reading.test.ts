/*
 * Whole projects are loaded here from text or plain objects, and the tests check what becomes of
 * them in the repository. `read` loads into a fresh `TestProject`, whose `text()` gives the saved
 * form and whose `checkIndexes()` compares the repository's tables with the tree. Some tests
 * demand that text comes back unchanged, others that broken or old data is repaired while loading.
 * The last ones edit, delete and undo after loading, to show that the tables follow.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import test from 'node:test'
import { piecesOf } from 'tessaly/core/files/pieces.js'
import { Repository } from 'tessaly/core/project/repository.js'
import { errorsOf } from '../support/console.js'
import { makeLargeProject } from '../support/large-project.js'
import { ownedTree, TestProject } from '../support/project.js'

const template = readFileSync(new URL('../../app/resources/templates/Default.mdj', import.meta.url), 'utf8')
const ref = (identifier: string) => ({ $ref: identifier })

/** A project of the given elements; each knows its owner. */
function projectOf(...ownedElements: object[]): object {
  // Each element is copied before it gets its `_parent`, so the same form can be used in several
  // projects, as the test with two orders does.
  return {
    _type: 'Project',
    _id: 'P',
    ownedElements: ownedElements.map(each => ({ ...each, _parent: ref('P') })),
  }
}

/**
 * `data` may be JSON text or an object that is already parsed. A new project for each call keeps
 * identifiers of one test out of the next.
 */
function read(data: unknown): TestProject {
  const project = new TestProject()
  project.manager.loadFromJson(data)
  return project
}

test('the default template is written as it was read', () => {
  const project = read(template)
  assert.equal(project.text(), template)
  const [model] = project.root.ownedElements
  assert.ok(model instanceof type.UMLModel && model.ownedElements[0] instanceof type.UMLClassDiagram)
  // The table of identifiers must lead to the very object in the tree and not to an equal one.
  assert.equal(project.repository.get('AAAAAAFF+qBtyKM79qY='), model.ownedElements[0])
  project.checkIndexes()
})

test('a large project with every UML element is written as it was read', () => {
  const large = makeLargeProject(1)
  // This one element serves as parent, source, target and end of everything added below.
  const [any] = large.ownedElements
  // The test for `prototype instanceof type.Model` picks the classes derived from Model but not
  // Model itself. A newly registered subclass joins the test without a change here.
  for (const name of Object.keys(type).filter(each => type[each].prototype instanceof type.Model)) {
    // The documentation mixes quotes, a line break, a tab, Chinese characters, U+2028 and a
    // backslash, which a writer has to escape or pass through without loss.
    const element = Object.assign(new type[name](), {
      _parent: any,
      name,
      documentation: `"${name}"\n\t漢字 \u2028 \\`,
    })
    if (element instanceof type.Project) continue
    // A relationship that misses an end is dropped on loading, so each needs its ends set or the
    // two texts would differ.
    if (element instanceof type.DirectedRelationship) Object.assign(element, { source: any, target: any })
    for (const end of [element.end1, element.end2]) if (end) end.reference = any
    if (element instanceof type.UndirectedRelationship && !element.end1) continue // only a base of others
    any.ownedElements.push(element)
  }
  const text = new Repository().writeObject(large)
  const pieces = [...piecesOf(new Repository().formOf(large))]
  // Parsing and stringifying removes the layout of `text`, so the joined pieces have to be the
  // compact form of the same data.
  assert.equal(pieces.join(''), JSON.stringify(JSON.parse(text)))
  const project = read(text)
  assert.equal(project.text(), text)
  // Equal sizes mean that no element was lost and that no two share an identifier, as a later one
  // would take the earlier one's place in the map.
  assert.equal(project.repository.getIdMap().size, ownedTree(large).size)
})

test('nothing, and text that is no JSON', () => {
  const { repository } = new TestProject()
  for (const nothing of [null, undefined, '']) assert.equal(repository.readObject(nothing), null)
  // `constructor` can be found on any plain object, so a careless lookup would take it for a
  // class. It must give null and one logged error.
  const errors = errorsOf(() => assert.equal(repository.readObject({ _type: 'constructor' }), null))
  assert.equal(errors.length, 1)
  assert.throws(() => repository.readObject('{"_type": '), SyntaxError)
  // The one entry was there from the start, so none of the failed attempts has left anything
  // behind.
  assert.equal(repository.getIdMap().size, 1)
})

test('a fragment read twice with new identifiers gives two copies, each referring to itself', () => {
  const project = new TestProject()
  // `outside` is not below `library`, so the written fragment contains a reference that it can't
  // resolve by itself.
  const outside = project.add('UMLClass', project.root, { name: 'Outside' })
  const library = project.add('UMLPackage', project.root, { name: 'Library' })
  const item = project.add('UMLClass', library, { name: 'Item' })
  project.add('UMLAttribute', item, { name: 'next', type: item }, 'attributes')
  project.add('UMLDependency', item, { source: item, target: outside })
  const text = project.repository.writeObject(library)
  // The second argument asks for new identifiers. Without them the copies would clash with the
  // original and with each other.
  const copies = [1, 2].map(() => project.repository.readObject(text, true))
  const identifiers = [library, ...copies].flatMap(root => [...ownedTree(root)].map(each => each._id))
  // The set drops repeated identifiers, so equal lengths prove that those of the original and both
  // copies are all different.
  assert.equal(new Set(identifiers).size, identifiers.length)
  for (const copy of copies) {
    const [copiedItem] = copy.ownedElements
    assert.equal(copiedItem._parent, copy)
    assert.equal(copiedItem.attributes[0].type, copiedItem)
    assert.equal(copiedItem.ownedElements[0].source, copiedItem)
    // A reference that leaves the fragment still leads to the existing element, while those within
    // it lead to the copy.
    assert.equal(copiedItem.ownedElements[0].target, outside)
  }
  // The three are the original dependency and one from each copy, so reading a fragment also
  // enters its relationships in the index.
  assert.equal(project.repository.getRelationshipsOf(outside).length, 3)
})

test('elements with the same identifier, as merged files hold them, all stay', () => {
  const twin = (name: string) => ({
    _type: 'UMLClass',
    _id: 'C',
    name,
    attributes: [{ _type: 'UMLAttribute', _id: 'A', _parent: ref('C'), name }],
  })
  const project = read(projectOf(twin('First'), twin('Second')))
  // The table has room for one element per identifier, and the one read last takes it.
  assert.equal(project.repository.get('C').name, 'Second')
  for (const each of project.root.ownedElements) {
    // Both attributes name C as their parent. Looking that up in the table would give Second for
    // both, so the parent has to come from where the attribute stands.
    assert.equal(each.attributes[0]._parent, each)
    assert.equal(each.attributes[0].name, each.name)
  }
  project.checkIndexes()
})

test('relationships that miss an end go, and so do their views', () => {
  // `lost` refers to an element that doesn't exist, and `loose` has no second end at all. Both
  // must be treated as incomplete.
  const lost = { _type: 'UMLDependency', _id: 'D', source: ref('A'), target: ref('nobody') }
  const loose = {
    _type: 'UMLAssociation',
    _id: 'S',
    end1: { _type: 'UMLAssociationEnd', reference: ref('A') },
  }
  // The views VD and VS have a valid head and tail, so the loss of their model is the one reason
  // for them to go.
  const diagram = {
    _type: 'UMLClassDiagram',
    _id: 'M',
    ownedViews: [
      { _type: 'UMLClassView', _id: 'VA', _parent: ref('M'), model: ref('A') },
      {
        _type: 'UMLDependencyView',
        _id: 'VD',
        _parent: ref('M'),
        model: ref('D'),
        head: ref('VA'),
        tail: ref('VA'),
      },
      {
        _type: 'UMLAssociationView',
        _id: 'VS',
        _parent: ref('M'),
        model: ref('S'),
        head: ref('VA'),
        tail: ref('VA'),
      },
    ],
  }
  const owner = { _type: 'UMLClass', _id: 'A', name: 'A' }
  // In the second order the views come before their models, and the result has to be the same. The
  // identifiers are compared as sets because the elements that stay keep the order of the file.
  for (const order of [
    [owner, lost, loose, diagram],
    [diagram, owner, lost, loose],
  ]) {
    const project = read(projectOf(...order))
    assert.deepEqual(new Set(project.root.ownedElements.map((each: any) => each._id)), new Set(['A', 'M']))
    assert.deepEqual(
      project.repository.get('M').ownedViews.map((each: any) => each._id),
      ['VA'],
    )
    project.checkIndexes()
    // Loading the cleaned project once more changes nothing, so one pass has removed everything
    // that has to go.
    assert.equal(read(project.text()).text(), project.text())
  }
})

test('views that can no longer be drawn leave their diagram', () => {
  const view = (_type: string, _id: string, fields = {}) => ({ _type, _id, _parent: ref('M'), ...fields })
  // The identifiers tell what is wrong with each view. Two without a model stand side by side,
  // which would expose a removal that skips the item after a deleted one. 'head gone' is attached
  // to a view that goes itself, so its removal follows from another. A note and a free line need
  // no model, and a reference to a missing label is no reason to drop a view.
  const diagram = {
    _type: 'UMLCommunicationDiagram',
    _id: 'M',
    ownedViews: [
      view('UMLClassView', 'no model 1'),
      view('UMLClassView', 'no model 2'),
      view('UMLNoteView', 'note'),
      view('UMLClassView', 'class', { model: ref('A') }),
      { ...view('UMLClassView', 'no owner', { model: ref('A') }), _parent: null },
      view('UMLNoteLinkView', 'link', { tail: ref('note'), head: ref('class') }),
      view('UMLNoteLinkView', 'no head', { tail: ref('note') }),
      view('UMLNoteLinkView', 'head gone', { tail: ref('note'), head: ref('no model 1') }),
      view('FreelineEdgeView', 'free line'),
      view('UMLClassView', 'lost label', { model: ref('A'), nameLabel: ref('L') }),
      view('UMLCommMessageView', 'loose message', { model: ref('A') }),
    ],
  }
  const project = read(projectOf({ _type: 'UMLClass', _id: 'A' }, diagram))
  assert.deepEqual(
    project.repository.get('M').ownedViews.map((each: any) => each._id),
    ['note', 'class', 'link', 'free line', 'lost label'],
  )
  project.checkIndexes()
})

test('strayed labels come near, and old values are renewed', () => {
  const end = (navigable: unknown) => ({ _type: 'UMLAssociationEnd', reference: ref('A'), navigable })
  // These two distances lie on either side of the limit: 5000 is kept, while 7200 is taken for
  // strayed and becomes 10.
  const labels = [5000, 7200].map(distance => ({ _type: 'NodeLabelView', _id: `L${distance}`, distance }))
  const project = read(
    projectOf(
      { _type: 'UMLClass', _id: 'A' },
      { _type: 'UMLAssociation', _id: 'S', end1: end(true), end2: end(false) },
      { _type: 'UMLStereotype', _id: 'T', icon: { _type: 'UMLImage', _id: 'I' } },
      {
        _type: 'UMLClassDiagram',
        _id: 'M',
        ownedViews: labels.map(each => ({ ...each, _parent: ref('M') })),
      },
    ),
  )
  const get = (identifier: string) => project.repository.get(identifier)
  assert.deepEqual([get('L5000').distance, get('L7200').distance], [5000, 10])
  // Older data holds a Boolean here; true turns into 'navigable' and false into 'unspecified'.
  assert.deepEqual([get('S').end1.navigable, get('S').end2.navigable], ['navigable', 'unspecified'])
  // The stored icon names no parent, so loading has to set it from the nesting.
  assert.equal(get('I')._parent, get('T'))
})

test('references are right when nobody asked for them before the first edit', () => {
  const form = projectOf(
    { _type: 'UMLClass', _id: 'A' },
    { _type: 'UMLClass', _id: 'B' },
    { _type: 'UMLDependency', _id: 'D', source: ref('A'), target: ref('B') },
  )
  // One edit changes a reference, one adds a relationship, and one deletes an element that D
  // points to.
  const edits: ((project: TestProject, get: (identifier: string) => any) => void)[] = [
    ({ engine }, get) => engine.setProperty(get('D'), 'target', get('A')),
    (project, get) => project.add('UMLDependency', project.root, { source: get('A'), target: get('B') }),
    ({ engine }, get) => engine.deleteElements([get('B')], []),
  ]
  for (const edit of edits) {
    const project = read(form)
    // Nothing may ask for references before the edit, or the case under test is gone: the index
    // would already exist instead of being built around the change.
    const get = (identifier: string) => project.repository.get(identifier)
    edit(project, get)
    project.checkIndexes()
    project.repository.undo()
    project.checkIndexes()
    // After undo D refers to B again, exactly once, whichever edit was made.
    assert.deepEqual(project.repository.getReferrers(get('B')), [get('D')])
  }
})

test('what is nested very deep is saved, opened, deleted and brought back', () => {
  const project = new TestProject()
  const { engine, manager, repository } = project
  let form: object = { _type: 'UMLClass', _id: 'inmost', name: 'Inmost' }
  // The loop wraps from the inside out, so package 1000 holds the class directly and package 1 is
  // the outermost. A walk that calls itself for each level gets at least a thousand calls deep
  // here.
  for (let level = 1000; level > 0; level--)
    form = { _type: 'UMLPackage', _id: `${level}`, ownedElements: [form] }
  manager.loadFromJson({ _type: 'Project', _id: 'root', ownedElements: [form] })
  assert.equal(repository.get('inmost')?._parent, repository.get('1000'))
  const text = project.text()
  manager.loadFromJson(text)
  assert.equal(project.text(), text)
  // Deleting the outermost package takes everything below it along, which leaves just the root in
  // the table.
  engine.deleteElements([repository.get('1')], [])
  assert.equal(repository.getIdMap().size, 1)
  repository.undo()
  assert.equal(project.text(), text)
  project.checkIndexes()
})
