import assert from 'node:assert/strict'
import { test } from 'node:test'
import { errorsOf } from '../support/console.js'
import { associate, make, openProject } from '../support/elements.js'
import { loadNotation, readJson } from '../support/model.js'

const metamodel = readJson('extensions/essential/uml/metamodel.json')
const classes = Object.keys(metamodel).filter(name => metamodel[name].kind === 'class')
const coreClasses = Object.keys(type)
await loadNotation('uml')

test('the metamodel is sound and describes exactly the classes there are', () => {
  assert.deepEqual(
    errorsOf(() => {
      for (const name of Object.keys(metamodel)) app.metamodels.validateMetaType(name, meta[name])
    }),
    [],
  )
  const registered = Object.keys(type).filter(name => !coreClasses.includes(name))
  assert.deepEqual(registered.sort(), classes.sort())
  for (const name of classes) {
    const { super: base, view, views = [], attributes = [] } = meta[name]
    assert.ok(type[name].prototype instanceof type[base!], `${name} derives from ${base}`)
    for (const each of [...views, ...(view ? [view] : [])]) assert.ok(type[each], `${name} names ${each}`)
    const element = make(name)
    for (const { name: field, type: kind, embedded } of attributes) {
      if (!embedded) continue
      assert.ok(element[field] instanceof type[kind], `${name}.${field}`)
      assert.ok(element[embedded].includes(element[field]), `${name}.${field} is a sub-view`)
    }
  }
})

test('every element reads back as it was written', () => {
  for (const name of classes) {
    const element = make(name)
    const written = app.repository.writeObject(element)
    app.repository.clear()
    const read = app.repository.readObject(written)
    assert.equal(read.constructor, type[name])
    assert.equal(read.subViews?.length, element.subViews?.length, name)
    assert.equal(app.repository.writeObject(read), written)
  }
})

test('the constants of the kinds are named after their literals', () => {
  const carriers: [enumeration: string, carrier: string, prefix: string][] = [
    ['UMLVisibilityKind', 'UMLModelElement', 'VK'],
    ['UMLAggregationKind', 'UMLAttribute', 'AK'],
    ['UMLNavigableKind', 'UMLRelationshipEnd', 'NK'],
    ['UMLFeatureDirectionKind', 'UMLFeature', 'FD'],
    ['UMLDirectionKind', 'UMLParameter', 'DK'],
    ['UMLCallConcurrencyKind', 'UMLBehavioralFeature', 'CCK'],
    ['UMLConnectorKind', 'UMLConnector', 'CK'],
    ['UMLMessageSort', 'UMLMessage', 'MS'],
    ['UMLPseudostateKind', 'UMLPseudostate', 'PSK'],
    ['UMLTransitionKind', 'UMLTransition', 'TK'],
    ['UMLEventKind', 'UMLEvent', 'EK'],
    ['UMLInteractionOperatorKind', 'UMLCombinedFragment', 'IOK'],
    ['UMLActionKind', 'UMLAction', 'ACK'],
    ['UMLObjectNodeOrderingKind', 'UMLObjectNode', 'ONOK'],
    ['UMLExpansionKind', 'UMLExpansionRegion', 'EK'],
    ['UMLStereotypeDisplayKind', 'UMLGeneralNodeView', 'SD'],
    ['UMLSequenceNumberingKind', 'UMLSequenceDiagram', 'SN'],
  ]
  for (const [enumeration, carrier, prefix] of carriers) {
    for (const literal of meta[enumeration].literals!) {
      const constant = `${prefix}_${literal.toUpperCase().replace('-', '_')}`
      assert.equal(type[carrier][constant], literal, `${carrier}.${constant}`)
    }
  }
})

test('new elements hold what files may leave out, or write it', () => {
  const written = (kind: string) => JSON.parse(app.repository.writeObject(make(kind)))
  assert.equal(written('UMLPseudostate').kind, 'initial')
  assert.equal(written('UMLCombinedFragment').interactionOperator, 'seq')
  assert.equal(written('UMLObjectNode').ordering, 'FIFO')
  assert.equal(written('UMLStereotype').icon.width, 40)
  assert.equal(written('UMLAttribute').type, '')
  assert.equal('featureDirection' in written('UMLAttribute'), false)
  assert.equal(make('UMLAttribute').featureDirection, 'provided')

  const { showVisibility, ...line } = written('UMLGeneralizationView')
  assert.equal(showVisibility, true)
  assert.equal(app.repository.readObject(line).showVisibility, false)
  const { icon, ...stereotype } = written('UMLStereotype')
  assert.equal(app.repository.readObject({ ...stereotype, icon: { _type: icon._type } }).icon.width, 0)
})

test('an end keeps a chosen stereotype by its name', () => {
  const key = make('UMLStereotype', { name: 'key' })
  const find = openProject(key, associate(key, key, { name: 'a' }))
  app.repository.perform('choose', builder => builder.fieldAssign(find('a').end1, 'stereotype', find('key')))
  assert.equal(find('a').end1.stereotype, 'key')
  assert.equal(JSON.parse(app.repository.writeObject(find('a').end1)).stereotype, 'key')
  app.repository.undo()
  assert.equal(find('a').end1.getStereotypeString(), '')
})
