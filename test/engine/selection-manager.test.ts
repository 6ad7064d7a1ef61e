/*
 * Checks when the selection manager announces a change and how views and models go together. The
 * tests call its selecting methods and compare the events noted by start, which copies both lists
 * so that later changes can't alter the record.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { SelectionManager } from '../../app/src/engine/selection-manager.js'

const [a, b] = [{ name: 'a' }, { name: 'b' }] as any[]
const [viewOfA, otherViewOfA, note] = [{ model: a }, { model: a }, { model: null }] as any[]

function start() {
  const manager = new SelectionManager()
  const heard: unknown[][] = []
  manager.on('selectionChanged', (models, views) => heard.push([[...models], [...views]]))
  return { manager, heard }
}

test('only another set is announced', () => {
  const { manager, heard } = start()
  manager.select(null, null)
  manager.deselectAll()
  assert.equal(heard.length, 0)
  manager.select([a, b], null)
  // Order and duplicates make no difference: this is still the set of a and b, and a stays the
  // first.
  manager.select([b, a, b], [])
  assert.equal(manager.getSelected(), a)
  assert.equal(heard.length, 1)
  manager.selectModel(a)
  manager.selectModel(a)
  assert.equal(heard.length, 2)
  manager.selectViews([])
  assert.deepEqual(heard.at(-1), [[], []])
  assert.equal(manager.getSelected(), null)
})

test('views bring their models, and their list may change behind our back', () => {
  const { manager, heard } = start()
  const views = [viewOfA, otherViewOfA, note]
  manager.selectViews(views)
  assert.deepEqual(manager.getSelectedModels(), [a, a])
  manager.select([a], [note, viewOfA, otherViewOfA])
  assert.equal(heard.length, 1)
  // Had the manager kept the caller's list instead of a copy, it would now compare that list with
  // itself and announce nothing.
  views.length = 0
  manager.selectViews(views)
  assert.equal(heard.length, 2)
})
