/*
 * Checks what every element can do with its tree: naming, walking, looking up, containment, shared
 * types and properties, and saving its plain fields. The trees are put together by hand, so each
 * test sets the owner's list and the child's `_parent` itself or through `own`. Two model types
 * registered up front differ only in their ordering, which the test of the explorer relies on.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Element } from 'tessaly/core/element.js'
import { registerTypes } from 'tessaly/core/globals.js'
import { ExtensibleModel, Model, Project, Relationship, Tag } from 'tessaly/core/model.js'
import '../support/model.js'

class Late extends Model {}
class Early extends Model {}
registerTypes(Late, Early)
// Late is registered first but has the higher ordering, so sorting has something to turn round.
app.metamodels.register({
  Late: { name: '', kind: 'class', super: 'Model', ordering: 2 },
  Early: { name: '', kind: 'class', super: 'Model', ordering: 1 },
})

/** Puts the children into `ownedElements` and answers the owner. */
function own<T extends Model>(owner: T, ...children: Element[]): T {
  // Both directions are needed: walks down follow the list, walks up and lookups follow `_parent`.
  for (const child of children) {
    owner.ownedElements.push(child)
    child._parent = owner
  }
  return owner
}

function named<T extends Model>(model: T, name: string): T {
  model.name = name
  return model
}

test('new names fill the first gap', () => {
  const taken = ['Class1', 'Class3'].map(name => named(new Model(), name))
  // With no list, or an empty one, counting starts at 1; with 1 and 3 taken, the gap at 2 comes
  // before 4.
  assert.equal(Element.getNewName([], 'Class'), 'Class1')
  assert.equal(Element.getNewName(undefined, 'Class'), 'Class1')
  assert.equal(Element.getNewName(taken, 'Class'), 'Class2')
})

test('elements are walked from the owner down and from the leaves up', () => {
  const leaf = named(new Model(), 'leaf')
  const branch = own(named(new ExtensibleModel(), 'branch'), leaf)
  const tag = named(new Tag(), 'tag')
  tag._parent = branch
  // The tag lies in `tags`, not in `ownedElements`, so the walks bound to one field below leave it
  // out.
  branch.tags.push(tag)
  const root = own(named(new Project(), 'root'), branch, named(new Model(), 'last'))
  const walk = (start: (visitor: (each: Model) => void) => void) => {
    const names: string[] = []
    start(each => names.push(each.name))
    return names.join(' ')
  }
  assert.equal(
    walk(visitor => root.traverse(visitor)),
    'root branch leaf tag last',
  )
  assert.equal(
    walk(visitor => root.traverseDepthFirst(visitor)),
    'leaf tag branch last root',
  )
  assert.equal(
    walk(visitor => root.traverseField('ownedElements', visitor)),
    'root branch leaf last',
  )
  assert.equal(
    walk(visitor => root.traverseFieldDepthFirst('ownedElements', visitor)),
    'leaf branch last root',
  )
  assert.equal(
    walk(visitor => tag.traverseUp(visitor)),
    'tag branch root',
  )
  assert.equal(tag.getParentField(), 'tags')
  assert.equal(root.getParentField(), null)
})

test('the explorer lists models by their ordering and keeps the stored order within it', () => {
  // The bare Element is no model and is missing from both lists.
  const children = [new Late(), new Early(), new Element(), new Late(), new Early()]
  const owner = own(new Model(), ...children)
  const [late1, early1, , late2, early2] = children
  assert.deepEqual(owner.getChildNodes(), [late1, early1, late2, early2])
  // Sorting must be stable: the two of each type keep the order in which they are stored.
  assert.deepEqual(owner.getChildNodes(true), [early1, early2, late1, late2])
})

test('names are looked up outwards and down a path', () => {
  const inner = named(new Model(), 'inner')
  const middle = own(named(new Model(), 'middle'), inner)
  // Stored before the model of the same name, so it is found first, and it passes as a Model too.
  const tag = named(new Tag(), 'same')
  const model = named(new Model(), 'same')
  const root = own(new Project(), tag, middle, model)
  assert.equal(inner.lookup('same'), tag)
  assert.equal(inner.lookup('same', Model, null), tag)
  assert.equal(inner.lookup('middle', Tag), null)
  // The third argument ends the search at `middle`, which holds nothing of that name; null sets no
  // such limit.
  assert.equal(inner.lookup('same', null, middle), null)
  assert.equal(root.lookdown(['middle', 'inner']), inner)
  // Going down a path never turns outwards: `same` lies beside `middle`, not in it.
  assert.equal(root.lookdown(['middle', 'same']), null)
  assert.equal(root.lookdown(['nowhere', 'inner']), null)
  assert.equal(root.lookdown([]), null)
})

test('an element contains neither itself nor its owners', () => {
  const inner = new Model()
  const outer = own(new Model(), inner)
  const root = own(new Project(), outer)
  assert.equal(inner.isOneOfTheContainers(root), true)
  assert.equal(inner.isOneOfTheContainers(inner), false)
  assert.equal(root.isOneOfTheContainers(inner), false)
  assert.equal(outer.canContain(new Model()), true)
  // Taking in itself or its own owner would close a ring.
  for (const refused of [null, outer, root]) assert.equal(outer.canContain(refused), false)
  assert.equal(outer.canContainKind('Nonsense'), false)
  assert.equal(outer.canPaste('Model', { field: 'ownedElements' }), true)
  // The kind alone does not decide; the field must take it as well.
  assert.equal(outer.canPaste('Model', { field: 'tags' }), false)
})

test('the common type is the nearest shared base class', () => {
  assert.equal(Element.getCommonType([new Late(), new Late()]), Late)
  assert.equal(Element.getCommonType([new Late(), new Early()]), Model)
  assert.equal(Element.getCommonType([new Relationship(), new Project()]), ExtensibleModel)
  assert.equal(Element.getCommonType([new Tag(), new Element()]), Element)
  assert.equal(Element.getCommonType([]), null)
  // The topmost type has nothing above it, which ends the climb.
  assert.equal(Element.getSuperType(Element), undefined)
})

test('properties merge only when all agree', () => {
  const tags = ['a', 'a', null].map(value => Object.assign(new Tag(), { value }))
  assert.equal(Element.mergeProps(tags.slice(0, 2), 'value'), 'a')
  // Null can mean three things: the values differ, they are all null, or there are no elements.
  assert.equal(Element.mergeProps(tags, 'value'), null)
  // The model has no such property and is passed over instead of counting as a disagreement.
  assert.equal(Element.mergeProps([new Model(), tags[0]], 'value'), 'a')
  assert.equal(Element.mergeProps([], 'value'), null)
})

test('a memento brings plain fields back and tells what changed', () => {
  const tag = Object.assign(new Tag(), { value: 'before', number: 1 })
  const memento = {}
  tag.assignTo(memento)
  tag.value = 'after'
  tag.hidden = true
  // A reference to another element is no plain field: the difference below does not list it.
  tag.reference = new Model()
  // `n` holds the present value and `o` the one in the memento.
  assert.deepEqual(tag.diff(memento), [
    { elem: tag, f: 'value', n: 'after', o: 'before' },
    { elem: tag, f: 'hidden', n: true, o: false },
  ])
  tag.assignFrom(memento)
  assert.deepEqual([tag.value, tag.number, tag.hidden], ['before', 1, false])
  // Empty although `reference` is still set, since a memento does not cover it.
  assert.deepEqual(tag.diff(memento), [])
})
