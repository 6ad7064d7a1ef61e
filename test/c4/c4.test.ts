import assert from 'node:assert/strict'
import { test } from 'node:test'
import { prepare, Studio } from '../support/studio.js'

test('people and systems offer what they may hold, and leave other elements their menus', async () => {
  const before = new Studio()
  const offers = (studio: Studio, kind: string) =>
    ['model.add-diagram', 'model.add'].map(menu => studio.offers(menu, studio.add(kind)))
  const uml = ['UMLPackage', 'UMLClass'].map(kind => offers(before, kind))
  await prepare('c4')
  const studio = new Studio('C4Diagram')
  const person = studio.add('C4Person')
  const [diagrams, models] = ['model.add-diagram', 'model.add'].map(menu => studio.offers(menu, person))
  assert.deepEqual(diagrams, ['Class Diagram', 'Package Diagram', 'C4 Diagram'])
  assert.deepEqual(models, [
    'Tag',
    'Package',
    'C4 Person',
    'C4 Software System',
    'C4 Container',
    'C4 Component',
  ])
  assert.deepEqual(
    ['UMLPackage', 'UMLClass'].map(kind => offers(studio, kind)),
    uml,
  )
})

test('relationships join people, systems and their parts', () => {
  const studio = new Studio('C4Diagram')
  const [person, database] = [studio.draw('Person'), studio.draw('Container (Database)')]
  assert.deepEqual([database.model.name, database.model.kind], ['C4Container1', 'database'])
  const { model } = studio.draw('Relationship', { tail: person, head: database })
  assert.equal(model._parent, person.model)
  assert.equal(
    studio.refusal('Relationship', person, studio.draw('Note')),
    'Invalid connection (C4Relationship)',
  )
  assert.ok(database.model.canContain(studio.add('UMLClass')))
  assert.ok(!database.model.canContain(studio.add('UMLOperation')))
})
