/*
 * Checks how a preference value is chosen, stored and announced, using a Map as the store. Each
 * test builds its own manager through `preferencesOver`, or without a store, and registers the
 * default schema first, so nothing carries over between tests. Values cross the store as JSON
 * texts, which is why the tests seed and inspect strings.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { errorsOf } from '../support/console.js'
import { readJson } from '../support/model.js'

function preferencesOver(texts: Record<string, string> = {}) {
  const store = new Map(Object.entries(texts))
  const preferences = new PreferenceManager({
    // A Map answers undefined for an unknown key, which becomes null here. A stored JSON null is
    // the text 'null' and so stays distinct from a missing entry.
    get: name => store.get(name) ?? null,
    set: (name, text) => void store.set(name, text),
  })
  preferences.register(readJson('resources/default/preferences/default.json'))
  return { preferences, store }
}

test('a stored value wins over the schema, the schema over the caller', () => {
  const { preferences } = preferencesOver({ 'view.fillColor': 'null', 'view.font': '{broken' })
  preferences.register({
    id: 'n',
    name: 'N',
    schema: { 'n.color': { text: 'Color', type: 'color', default: null } },
  })
  // The schema's 13 beats the caller's 10. In the next two lines null counts as a real value,
  // whether it is a schema default or was stored, so the caller's color is not used.
  assert.equal(preferences.get('view.fontSize', 10), 13)
  assert.equal(preferences.get('n.color', '#ffffff'), null)
  assert.equal(preferences.get('view.fillColor', '#ffffff'), null)
  assert.equal(preferences.get('explorer.sortBy', 'added'), 'added')
  assert.equal(preferences.get('explorer.sortBy'), null)
  // The stored text is not valid JSON, so the read is reported and falls back to the schema's
  // default instead of throwing.
  const errors = errorsOf(() => assert.equal(preferences.get('view.font'), 'Arial'))
  assert.deepEqual(errors, ['[PreferenceManager] Failed to read preference value of key: view.font'])
})

test('setting stores the value, then announces it', () => {
  const { preferences, store } = preferencesOver()
  const changes: unknown[] = []
  // Reading the store inside the listener proves the order: '16' is already there when the change
  // is announced.
  preferences.on('change', (key, value) => changes.push([key, value, store.get(key)]))
  preferences.set('view.fontSize', 16)
  assert.deepEqual(changes, [['view.fontSize', 16, '16']])
  assert.equal(preferences.get('view.fontSize'), 16)

  // The value is stored before listeners run, so a throwing listener produces an error report
  // while 20 stays in place.
  preferences.on('change', () => assert.fail('listener'))
  const errors = errorsOf(() => preferences.set('view.fontSize', 20))
  assert.match(errors.join(), /^\[PreferenceManager\] Failed to write preference value of key: view.fontSize/)
  assert.equal(preferences.get('view.fontSize'), 20)
})

test('view states are kept beside the preferences', () => {
  const { preferences, store } = preferencesOver()
  assert.deepEqual(preferences.getViewState('toolbar'), {})
  preferences.setViewState('toolbar', { visible: false })
  assert.deepEqual(preferences.getViewState('toolbar'), { visible: false })
  assert.equal(store.get('_viewState.toolbar'), '{"visible":false}')
})

test('without a store every caller gets its own default', () => {
  const preferences = new PreferenceManager()
  preferences.register(readJson('resources/default/preferences/default.json'))
  // Even a registered schema does not help without a store: the caller's 10 comes back, not the
  // schema's 13.
  assert.equal(preferences.get('view.fontSize', 10), 10)
  assert.equal(preferences.get('view.fontSize'), null)
})

test('faulty schemas are reported and used', () => {
  const { preferences } = preferencesOver()
  // A schema without a name is turned away whole, so `x` is missing from the identifiers below.
  // Faults inside single items are only reported, and the rest of that schema works.
  const errors = errorsOf(() => {
    preferences.register({ id: 'x', name: '', schema: {} })
    preferences.register({
      id: 'faulty',
      name: 'Faulty',
      schema: {
        a: { type: 'check' } as any,
        b: { text: 'B', type: 'combo', default: 1 },
        c: { text: 'C', type: 'dropdown', default: 1, options: [{} as any] },
        'view.fontSize': { text: 'Size', type: 'number', default: 99 },
      },
    })
  })
  assert.deepEqual(errors, [
    "register(): missing required fields: 'id', 'name', or 'schema'",
    "[PreferenceManager] missing required field: 'text' of 'a'",
    "[PreferenceManager] missing required field: 'default' of 'a'",
    "[PreferenceManager] missing required field or no items: 'options' of 'b'",
    "[PreferenceManager] missing required field of option item: 'value' of 'c'",
    "[PreferenceManager] missing required field of option item: 'text' of 'c'",
  ])
  assert.deepEqual(preferences.getSchemaIds(), ['general', 'faulty'])
  assert.equal(preferences.getSchemaName('faulty'), 'Faulty')
  assert.equal(preferences.getItem('b')?.text, 'B')
  // A key registered again takes the later default, here 99 in place of 13.
  assert.equal(preferences.get('view.fontSize'), 99)
})
