import assert from 'node:assert/strict'
import { test } from 'node:test'
import { associate, make, openProject } from '../support/elements.js'
import { loadNotation } from '../support/model.js'

await loadNotation('uml')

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
