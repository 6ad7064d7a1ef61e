/*
 * Registers small metamodels and looks at the errors reported and at what the manager then answers
 * about attributes, kinds, views and classes. Registration reports a fault and goes on, which lets
 * a test use a faulty metaclass afterwards. What a test registers stays in the global meta table,
 * so names must differ between tests, and a change to a core metaclass has to be taken back.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { registerTypes } from 'tessaly/core/globals.js'
import { ExtensibleModel } from 'tessaly/core/model.js'
import { errorsOf } from '../support/console.js'
import '../support/model.js'

/** Registers a metamodel and answers the errors it caused. */
function register(metamodel: Record<string, any>): string[] {
  return errorsOf(() => app.metamodels.register(metamodel)).map(each =>
    each.replace('[MetaModelManager] ', ''),
  )
}

test('the core metamodel is sound', () => {
  const core = Object.fromEntries(Object.entries(meta).filter(([, each]) => each.kind !== 'datatype'))
  // No assertion follows, so only an exception can fail this test.
  for (const [name, each] of Object.entries(core)) app.metamodels.validateMetaType(name, each)
})

test('faults are reported and the metaclass stays', () => {
  const cases: [string, any, string][] = [
    ['List', [], '"List.kind" should be "enum" or "class"'],
    ['NoLiterals', { kind: 'enum', literals: [] }, '"NoLiterals" should have at least one or more literals'],
    ['Twice', { kind: 'enum', literals: ['a', 'b', 'a'] }, '"Twice" has duplicated literal "a"'],
    ['Orphan', { kind: 'class', super: 'Lost' }, '"Lost" is not found specified in "Orphan.super"'],
    ['NoList', { kind: 'class', attributes: {} }, '"NoList.attributes" should be "Array" type'],
    ['Unnamed', { kind: 'class', attributes: [{ kind: 'prim' }] }, '"Unnamed" has unnamed attribute'],
    [
      'BadKind',
      { kind: 'class', attributes: [{ name: 'a', kind: 'x' }] },
      '"BadKind.a.kind" should be "prim", "enum", "var", "ref", "refs", "obj", "objs", or "custom"',
    ],
    [
      'BadPrimitive',
      { kind: 'class', attributes: [{ name: 'a', kind: 'prim', type: 'Text' }] },
      '"BadPrimitive.a.type" should be "Integer", "String", "Boolean", "Real", or "Image"',
    ],
    [
      'BadType',
      { kind: 'class', attributes: [{ name: 'a', kind: 'ref', type: 'Lost' }] },
      '"Lost" is not found specified in "BadType.a.type"',
    ],
    [
      'Again',
      { kind: 'class', super: 'Model', attributes: [{ name: 'name', kind: 'prim', type: 'String' }] },
      '"Again" has duplicated attribute "name"',
    ],
  ]
  for (const [name, description, message] of cases) {
    // One fault gives exactly one message, and the faulty description itself, not a copy, stays in
    // the table.
    assert.deepEqual(register({ [name]: description }), [message])
    assert.equal(meta[name], description)
  }
  // Inherited attributes come first, and the doubled name is listed twice rather than merged.
  const names = app.metamodels.getMetaAttributes('Again').map(each => each.name)
  assert.deepEqual(names, ['_id', '_parent', 'name', 'ownedElements', 'name'])
})

test('the first metaclass of a name stays, and a file may use its own in any order', () => {
  const element = meta.Element
  // Element is refused for its name alone; its missing literals cause no second error. Derived
  // stands before its Base, so a super can only be checked once the whole batch is known.
  const metamodel = {
    Element: { kind: 'enum' },
    Derived: { kind: 'class', super: 'Base' },
    Base: { kind: 'class' },
  }
  assert.deepEqual(register(metamodel), ["MetaType 'Element' is already exists."])
  assert.equal(meta.Element, element)
  assert.equal(meta.Derived.name, 'Derived')
})

test('a metaclass registered later counts at once, and answers are copies', () => {
  // The error about the missing base is ignored here, and asking for attributes then throws. That
  // failure must not be remembered, or registering Later would no longer help.
  register({ Early: { kind: 'class', super: 'Later', attributes: [] } })
  assert.throws(() => app.metamodels.getMetaAttributes('Early'))
  register({ Later: { kind: 'class', attributes: [{ name: 'a', kind: 'prim', type: 'String' }] } })
  // Taking an entry out of the answer must not shorten the next one.
  app.metamodels.getMetaAttributes('Early').pop()
  assert.deepEqual(
    app.metamodels.getMetaAttributes('Early').map(each => each.name),
    ['a'],
  )
})

test('attributes that an extension adds count at once, in classes below, too', () => {
  register({ Asset: { kind: 'class', super: 'Model' }, House: { kind: 'class', super: 'Asset' } })
  const names = () => app.metamodels.getMetaAttributes('House').map(each => each.name)
  // Asked once beforehand, so that a remembered answer would show up as stale below.
  const known = names()
  meta.Model.attributes!.push({ name: 'owner', kind: 'prim', type: 'String' })
  // The list above grew in place, while this one is new as a whole; both kinds of change have to
  // be noticed two levels down.
  meta.Asset.attributes = [{ name: 'price', kind: 'prim', type: 'Integer' }]
  assert.deepEqual(names(), [...known, 'owner', 'price'])
  // Shows that a removal counts at once, too, and puts Model back for the tests that follow.
  meta.Model.attributes!.pop()
  assert.deepEqual(names(), [...known, 'price'])
})

test('kinds and views', () => {
  const { metamodels } = app
  register({
    OneDiagram: { kind: 'class', super: 'Diagram', views: ['A'] },
    OtherDiagram: { kind: 'class', super: 'OneDiagram', views: ['B'] },
  })
  // Views of the base come before those of the class itself. The questions below about unknown
  // names are answered with false or null rather than an exception.
  assert.deepEqual(metamodels.getAvailableViewTypes('OtherDiagram'), ['A', 'B'])
  assert.equal(metamodels.isKindOf('NodeLabelView', 'View'), true)
  assert.equal(metamodels.isKindOf('View', 'NodeLabelView'), false)
  assert.equal(metamodels.isKindOf('Lost', 'View'), false)
  assert.equal(metamodels.isKindOf('View', 'Lost'), false)
  assert.equal(metamodels.getViewTypeOf('Hyperlink'), 'HyperlinkView')
  assert.equal(metamodels.getViewTypeOf('Tag'), null)
  assert.equal(metamodels.getViewTypeOf('Lost'), null)
})

test('a class that nobody has written comes from its metaclass, also when its base is written later', () => {
  app.metamodels.register({
    KitBase: { name: '', kind: 'class', super: 'ExtensibleModel' },
    KitLeaf: {
      name: '',
      kind: 'class',
      super: 'KitBase',
      attributes: [{ name: 'isSmall', kind: 'prim', type: 'Boolean', default: true }],
    },
  })
  // Neither class is written yet, so the instance and the default of isSmall come from the
  // metaclass alone.
  const early = new type.KitLeaf()
  assert.deepEqual([early.getClassName(), early.isSmall], ['KitLeaf', true])
  class KitBase extends ExtensibleModel {
    /**
     * A field holding an arrow function is set during construction, so the answer "Written" shows
     * that this constructor ran for the leaf as well.
     */
    getDisplayClassName = () => 'Written'
  }
  registerTypes(KitBase)
  // The leaf has to be derived anew after the registration; a class kept from the first use would
  // still have the old base.
  const late = new type.KitLeaf()
  assert.ok(late instanceof KitBase)
  assert.equal(late.getDisplayClassName(), 'Written')
})
