/*
 * Checks the loaded UML notation through the globals app, type and meta: what views and elements
 * hold when new, what of it reaches the written JSON, and what comes back on reading. One function
 * runs both in this process and in a page, so that the two must agree. The preferences are shared
 * by the tests, so a replaced getter has to be put back before other code makes views.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openPage } from '../support/driver.js'
import { associate, make, openProject } from '../support/elements.js'
import { loadNotation } from '../support/model.js'

await loadNotation('uml')

/** The view classes whose parts or colour change when a file is read while the user prefers red. Runs in a page, too. */
function findChangedViews(): string[] {
  const { preferences, repository } = app
  const preferred = preferences.get
  const views = Object.keys(type).filter(name => type[name].prototype instanceof type.View)
  const changed = views.filter(name => {
    // The stored colour differs from the preferred red, so a view that comes back red has taken
    // the preference instead of its own value.
    const view = Object.assign(new type[name](), { fillColor: '#123456' })
    const written = repository.writeObject(view)
    repository.clear()
    // Red is the answer for each key that ends in fillColor; the rest goes to the original getter,
    // called with its own this. The replacement covers just the read, since the next view must be
    // made with the real preferences.
    preferences.get = key => (key.endsWith('fillColor') ? '#ff0000' : preferred.call(preferences, key))
    const read = repository.readObject(written)
    preferences.get = preferred
    return read.subViews.length !== view.subViews.length || read.fillColor !== '#123456'
  })
  // With 100 views or fewer the result is a text instead of an empty list, so a notation that did
  // not load cannot pass as unchanged.
  return views.length > 100 ? changed : ['There are too few views']
}

test('stored views keep their parts and colours, in a window and without one', async () => {
  assert.deepEqual(findChangedViews(), [])
  const page = await openPage()
  // The cast to string keeps TypeScript from resolving the path itself, and void drops the module
  // object so that it is not handed back from the page.
  await page.run(async () => void (await import('/test/support/stage.js' as string)))
  assert.deepEqual(await page.run(findChangedViews), [])
})

test('new views have the fill colour of their own kind, else the general one', t => {
  // The mock ends with the test. Keys other than the class colour get the caller's default, so the
  // information item must have asked for the class key, while the stereotype ends at #ffffff.
  t.mock.method(app.preferences, 'get', (key: string, otherwise: unknown = null) =>
    key === 'uml.class.fillColor' ? '#123456' : otherwise,
  )
  const colours = ['UMLClassView', 'UMLInformationItemView', 'UMLStereotypeView'].map(
    name => new type[name]().fillColor,
  )
  assert.deepEqual(colours, ['#123456', '#123456', '#ffffff'])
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
      // With the prefix IOK a literal seq gives IOK_SEQ. The check runs from literals to
      // constants, so a constant without a literal goes unnoticed.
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

  // A new view writes true, but a file that lacks the field reads as false. The two defaults
  // differ on purpose of this check and must not be merged.
  const { showVisibility, ...line } = written('UMLGeneralizationView')
  assert.equal(showVisibility, true)
  assert.equal(app.repository.readObject(line).showVisibility, false)
  // The same holds for the icon: 40 wide in a new stereotype, 0 when the file gives no width.
  const { icon, ...stereotype } = written('UMLStereotype')
  assert.equal(app.repository.readObject({ ...stereotype, icon: { _type: icon._type } }).icon.width, 0)
})

test('an end keeps a chosen stereotype by its name', () => {
  const key = make('UMLStereotype', { name: 'key' })
  const find = openProject(key, associate(key, key, { name: 'a' }))
  // The operation is given the stereotype element, yet the end holds the string 'key' afterwards,
  // and undo has to clear that string again.
  app.repository.perform('choose', builder => builder.fieldAssign(find('a').end1, 'stereotype', find('key')))
  assert.equal(find('a').end1.stereotype, 'key')
  assert.equal(JSON.parse(app.repository.writeObject(find('a').end1)).stereotype, 'key')
  app.repository.undo()
  assert.equal(find('a').end1.getStereotypeString(), '')
})
