/*
 * Checks the texts that model classes derive from their fields: explorer entries, tags written as
 * name and value, and pathnames. Most cases are table rows that pair a prepared object with the
 * text expected of it. Objects are bare instances filled by Object.assign, and the tests
 * themselves never assign to the shared `a` and `b`.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import {
  DirectedRelationship,
  Hyperlink,
  Model,
  Project,
  RelationshipEnd,
  Tag,
  UndirectedRelationship,
} from 'tessaly/core/model.js'
import { errorsOf } from '../support/console.js'
import '../support/model.js'

const a = Object.assign(new Model(), { name: 'A' })
const b = Object.assign(new Model(), { name: 'B' })
const endAt = (reference: Model) => Object.assign(new RelationshipEnd(), { reference })

test('explorer texts', () => {
  const cases: [Model, string][] = [
    [new Model(), '(Model)'],
    [a, 'A'],
    [Object.assign(new Hyperlink(), { reference: a, url: 'http://b' }), '(link to A)'],
    [Object.assign(new Hyperlink(), { url: 'http://b' }), '(link to http://b)'],
    [new Hyperlink(), '(none)'],
    [Object.assign(new DirectedRelationship(), { source: a, target: b }), '(A→B)'],
    [Object.assign(new DirectedRelationship(), { name: 'uses', source: a, target: b }), 'uses (A→B)'],
    [Object.assign(new UndirectedRelationship(), { end1: endAt(a), end2: endAt(b) }), '(A—B)'],
    [Object.assign(new UndirectedRelationship(), { name: 'r', end1: endAt(a), end2: endAt(b) }), 'r (A—B)'],
  ]
  for (const [model, text] of cases) assert.equal(model.getNodeText(), text)
  // One missing end hides everything known: the result is `(?→?)`, without the name `uses` or the
  // source A, and the gap is reported on the console as well.
  const loose = Object.assign(new DirectedRelationship(), { name: 'uses', source: a })
  const errors = errorsOf(() => assert.equal(loose.getNodeText(), '(?→?)'))
  assert.match(errors.join(), /^source or target is not assigned/)
})

test('tags as texts', () => {
  const cases: [Partial<Tag>, string | undefined, string | null][] = [
    [{ kind: 'string', value: 'x' }, 't="x"', '"x"'],
    [{ kind: 'reference', reference: a }, 't=A', 'A'],
    [{ kind: 'reference' }, 't=null', 'null'],
    [{ kind: 'boolean', checked: true }, 't=true', 'true'],
    [{ kind: 'number', number: 12 }, 't=12', '12'],
    [{ kind: 'enum', value: 'x' }, 't=x', 'x'],
    [{ kind: 'other' }, undefined, null],
  ]
  for (const [fields, text, value] of cases) {
    const tag = Object.assign(new Tag(), { name: 't' }, fields)
    assert.equal(tag.getValueString(), value)
    assert.equal(tag.toString(), text)
    // Hiding silences the plain call only; passing true still gives the text. A kind without a
    // text, as in the last row, stays undefined either way.
    tag.hidden = true
    assert.equal(tag.toString(), undefined)
    assert.equal(tag.toString(true), text)
  }
})

test('a tag of the older kind "hidden" becomes a hidden string tag when shown', () => {
  const tag = Object.assign(new Tag(), { name: 't', kind: 'hidden', value: 'x' })
  assert.equal(tag.getValueString(), '"x"')
  assert.equal(tag.kind, 'hidden')
  assert.equal(tag.toString(), undefined)
  // Kind and hidden are read before toString(true) runs, so the plain toString() above has already
  // converted the tag. Asking for the value string had left the kind alone.
  assert.deepEqual([tag.kind, tag.hidden, tag.toString(true)], ['string', true, 't="x"'])
})

test('paths leave the project out', () => {
  const project = Object.assign(new Project(), { name: 'P' })
  const model = Object.assign(new Model(), { name: 'M', _parent: project })
  const inner = Object.assign(new Model(), { name: 'C', _parent: model })
  assert.deepEqual(
    [project, model, inner].map(each => each.getPathname()),
    ['P', 'M', 'M::C'],
  )
  assert.deepEqual(inner.getPath(), [project, model, inner])
  // The element passed in is excluded, so a path that starts from the element itself is empty.
  assert.deepEqual(inner.getPath(model), [inner])
  assert.deepEqual(inner.getPath(inner), [])
})
