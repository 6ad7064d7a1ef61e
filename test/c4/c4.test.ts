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

test('what a relationship says breaks narrower in a narrow gap, until somebody gives it a width', () => {
  const studio = new Studio('C4Diagram')
  const boxes = [0, 320].map(x => studio.draw('Container', { at: [x, 0, x + 120, 160] }))
  const { model, _id } = studio.draw('Relationship', { tail: boxes[0], head: boxes[1] })
  const left = () => studio.live(boxes[1]).left
  const widthIn = (gap: number) => {
    const by = studio.live(boxes[0]).right + gap - left()
    studio.engine.moveViews(studio.editor, [studio.live(boxes[1])], by, 0)
    for (let pass = 0; pass < 3; pass++) studio.diagram.arrangeDiagram(studio.editor.canvas)
    return (studio.repository.get(_id) as any).descriptionLabel.width
  }
  studio.engine.setProperty(model, 'description', 'reads and writes the orders of customers')
  const wide = widthIn(200)
  const narrow = widthIn(80)
  assert.ok(wide > 100 && wide <= 121 && narrow < 80, `${wide} ${narrow}`)
  assert.equal(widthIn(200), wide)
  ;(studio.repository.get(_id) as any).descriptionLabel.width = 150
  assert.equal(widthIn(80), 150)
})
