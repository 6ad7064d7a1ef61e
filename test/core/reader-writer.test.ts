/*
 * These tests turn elements into plain forms with `Writer` and back with `Reader`, mostly by way
 * of `Box`, a class whose metamodel entry covers each kind of attribute. `Box` and `Look` are
 * registered when the module loads, before a test can read them by name. `write` returns the form
 * that `save` left in the writer. `read` sends a form through JSON text and returns the element,
 * the reader with its tables, and the errors logged on the way. Most tests feed hand-made forms to
 * `read` and compare the element and the errors.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Element } from 'tessaly/core/element.js'
import { Reader } from 'tessaly/core/files/reader.js'
import { type ElementForm, Writer } from 'tessaly/core/files/writer.js'
import { registerTypes } from 'tessaly/core/globals.js'
import { Model, Project, Tag } from 'tessaly/core/model.js'
import { errorsOf } from '../support/console.js'
import '../support/model.js'

/** Has a field of every kind and makes a label of its own, as views do. */
class Box extends Element {
  parts: any[] = []
  label: any = Object.assign(new Model(), { name: 'made', _parent: this })
  icon: any = Object.assign(new Model(), { name: 'icon', _parent: this })
  /**
   * `size`, `color` and `selected` differ on purpose from the defaults in the metamodel below, so
   * a test can tell which of the two filled a missing member. `open` has no default there and
   * keeps the value set here.
   */
  size = 1
  color: any = 'red'
  open: any = true
  look: any = null
  note: any = null
  others: any = []
  selected = false
  constructor() {
    super()
    // The metamodel embeds `label` in `parts`, so the same object has to stand in the list as well
    // as in the field.
    this.parts.push(this.label)
  }
}

class Look {
  text = ''
  /**
   * A custom value is stored as one text. The trimming means that blanks around it don't survive
   * reading.
   */
  __read(text: string) {
    this.text = text.trim()
  }
  __write() {
    return this.text
  }
}

registerTypes(Box, Look)
// The order of the attributes is the order in which members are written and read; the expected
// texts and the order of `idMap` below depend on it.
app.metamodels.register({
  Box: {
    name: '',
    kind: 'class',
    super: 'Element',
    attributes: [
      { name: 'parts', kind: 'objs', type: 'Element' },
      { name: 'label', kind: 'ref', type: 'Model', embedded: 'parts' },
      { name: 'icon', kind: 'obj', type: 'Model' },
      { name: 'size', kind: 'prim', type: 'Integer', default: 0 },
      { name: 'color', kind: 'prim', type: 'String', default: '#000000' },
      { name: 'open', kind: 'prim', type: 'Boolean' },
      { name: 'look', kind: 'custom', type: 'Look' },
      { name: 'note', kind: 'var', type: 'Element' },
      { name: 'others', kind: 'refs', type: 'Element' },
      { name: 'selected', kind: 'prim', type: 'Boolean', default: true, transient: true },
    ],
  },
})

function write(element: Element, writer = new Writer()): ElementForm {
  element.save(writer)
  return writer.current
}

/** Reads through a text, as a file does. */
function read(form: object) {
  // Stringifying and parsing drops undefined members and shared objects, so nothing of the written
  // element can slip into the one that is read.
  const reader = new Reader({ data: JSON.parse(JSON.stringify(form)) }, type)
  const errors: string[] = []
  let element: any
  // The assignment stands inside the callback because `errorsOf` gives back the logged errors and
  // not the element.
  errors.push(...errorsOf(() => (element = reader.readObj('data'))))
  return { element, reader, errors }
}

const box = (fields: object) => ({ _type: 'Box', _id: 'b', ...fields })

test('members stand in metamodel order and empty ones are left out', () => {
  const project = Object.assign(new Project(), { _id: 'p', name: 'P', author: 'me' })
  // The empty name is missing from the expected text, while `kind` appears without being set here,
  // because the tag brings it along. `_parent` and `reference` shrink to a `$ref`, which keeps the
  // cycle between tag and project out of the form.
  const tag = Object.assign(new Tag(), {
    _id: 't',
    name: '',
    _parent: project,
    number: 3,
    reference: project,
  })
  project.tags.push(tag)
  // The comparison is made on text since comparing objects would not notice a changed order of
  // members.
  assert.equal(
    JSON.stringify(write(project)),
    '{"_type":"Project","_id":"p","name":"P","tags":[{"_type":"Tag","_id":"t","_parent":{"$ref":"p"},' +
      '"kind":"string","reference":{"$ref":"p"},"number":3}],"author":"me"}',
  )
})

test('every kind of field survives writing and reading', () => {
  // `part` is owned through `parts`, whereas `target` has no owner here and is merely referred to,
  // so its own form is never written.
  const [part, target] = [new Model(), new Model()]
  const made = Object.assign(new Box(), {
    size: 7,
    color: '#ffffff',
    open: null,
    look: Object.assign(new Look(), { text: 'x;1' }),
    note: target,
    others: [target, part],
    selected: true,
  })
  made.parts.push(part)
  const form = write(made)
  assert.equal('selected' in form, false)
  const { element, reader, errors } = read(form)
  assert.deepEqual(errors, [])
  assert.deepEqual(
    element.parts.map((each: Element) => each._id),
    [made.label._id, part._id],
  )
  assert.deepEqual([element.size, element.color, element.look], [7, '#ffffff', made.look])
  // The reader leaves these as `$ref` objects, even the one to `part`, which it has read itself.
  // Linking them is not part of `readObj`.
  assert.deepEqual(
    [element.note, element.others],
    [{ $ref: target._id }, [{ $ref: target._id }, { $ref: part._id }]],
  )
  assert.deepEqual(element._id, made._id)
  // What is nested is entered before its owner: first the items of `parts`, then `icon`, and the
  // box last. The label that the constructor made while reading is absent, having been replaced by
  // the stored one.
  assert.deepEqual([...reader.idMap.keys()], [made.label._id, part._id, made.icon._id, made._id])
  // A transient attribute is skipped in both directions, so neither the written object's true nor
  // the metamodel's default of true arrives; the constructor's false stays.
  assert.equal(element.selected, false)
})

test('a missing member takes the default of the metamodel, not of the constructor', () => {
  const { element } = read(box({}))
  assert.deepEqual([element.size, element.color, element.open], [0, '#000000', true])
  // An empty String is left out on writing, so it counts as missing on reading and comes back as
  // the default. An empty text therefore doesn't survive the round trip for such attributes.
  assert.equal(read(write(Object.assign(new Box(), { color: '' }))).element.color, '#000000')
  assert.equal(read(write(Object.assign(new Project(), { name: '' }))).element.name, 'Untitled')
})

test('an empty text is written only where text is not the type', () => {
  // `note` may hold values of several types, so its empty text carries meaning and is kept. A null
  // Boolean is written too, as null.
  const form = write(Object.assign(new Box(), { note: '', color: '', open: null }))
  assert.deepEqual([form.note, 'color' in form, form.open], ['', false, null])
})

test('a stored null Boolean reads as false', () => {
  // Null differs from a missing member here: without `open` in the form the constructor's true
  // would stay.
  assert.equal(read(box({ open: null })).element.open, false)
})

test('a stored embedded element replaces the one that the constructor made', () => {
  const label = { _type: 'Model', _id: 'l', name: 'stored' }
  const stored = read(box({ parts: [label], label: { $ref: 'l' } }))
  assert.deepEqual(
    stored.element.parts.map((each: Model) => each.name),
    ['stored'],
  )
  assert.equal(stored.element.label, stored.element.parts[0])

  // With no label, a null one or a reference to nothing, the constructor's label stays, both in
  // the field and in `parts`. It and the icon must then be in `idMap`, so that they can be looked
  // up like elements that were read.
  for (const form of [{}, { label: null }, { label: { $ref: 'lost' } }]) {
    const kept = read(box(form))
    assert.deepEqual(kept.element.parts, [kept.element.label])
    for (const made of [kept.element.label, kept.element.icon]) {
      assert.equal(kept.reader.idMap.get(made._id), made)
    }
  }
})

test('a malformed member counts as missing', () => {
  // Each case holds the stored fields, the start of the one expected error, the path to a value in
  // the element, and that value. The value is the metamodel's default for `size` (0) and what the
  // constructor set for the others.
  const cases: [object, string, string, unknown][] = [
    [{ size: {} }, 'Reader.read(): type of data to be read should be one of number', 'size', 0],
    [
      { icon: null },
      'Reader.readObj(): type of data to be read should be an Object. icon = null',
      'icon.name',
      'icon',
    ],
    [{ icon: [] }, "Reader.readObj(): '_type' field is not found", 'icon.name', 'icon'],
    [
      { label: 5 },
      "Reader.readRef(): data is not a reference ('$ref' not found). label = 5",
      'label.name',
      'made',
    ],
    [{ parts: 5 }, 'Reader.readObjArray(): type of data to be read should be an array.', 'parts.length', 1],
    [
      { others: {} },
      'Reader.readRefArray(): type of data to be read should be an array.',
      'others.length',
      0,
    ],
    [{ note: [] }, 'Reader.readVariant(): type of data to be read should be one of', 'note', null],
    [{ look: null }, 'Reader.readCustom(): data is not a Look. look = null', 'look', null],
  ]
  for (const [fields, message, path, value] of cases) {
    const { element, errors } = read(box(fields))
    assert.equal(errors.length, 1)
    assert.ok(errors[0].startsWith(message), errors[0])
    // A path such as `icon.name` is walked field by field, starting at the element.
    assert.equal(
      path.split('.').reduce((each, field) => each[field], element),
      value,
    )
  }
})

test('one malformed item leaves the rest of its list', () => {
  // Three items of `parts` fail (5, null and the one without a type) and two of `others` (5 and
  // the `$ref` that is no text), which makes five errors. The made label stays first because no
  // stored label replaces it.
  const { element, errors } = read(
    box({
      parts: [{ _type: 'Model', name: 'a' }, 5, null, {}, { _type: 'Model', name: 'b' }],
      others: [{ $ref: 'x' }, 5, { $ref: 1 }, { $ref: 'y' }],
    }),
  )
  assert.deepEqual(
    element.parts.map((each: Model) => each.name),
    ['made', 'a', 'b'],
  )
  assert.deepEqual(element.others, [{ $ref: 'x' }, { $ref: 'y' }])
  assert.equal(errors.length, 5)

  // The three errors come from the `{}` in `parts`, the 'x' in `others` and the symbol in `note`.
  // The null `icon`, `label` and `look` are left out without an error. `good` is listed twice and
  // written twice, so the writer keeps duplicates.
  const faulty = Object.assign(new Box(), { _id: 'b', icon: null, label: null })
  const good = Object.assign(new Model(), { _id: 'm' })
  faulty.parts = [good, {}, good]
  faulty.others = [good, 'x', good]
  faulty.note = Symbol('no value')
  let form = {}
  assert.equal(errorsOf(() => (form = write(faulty))).length, 3)
  assert.deepEqual(form, {
    _type: 'Box',
    _id: 'b',
    parts: [
      { _type: 'Model', _id: 'm' },
      { _type: 'Model', _id: 'm' },
    ],
    size: 1,
    color: 'red',
    open: true,
    others: [{ $ref: 'm' }, { $ref: 'm' }],
  })
})

test('only element classes are made, and what is left out is counted by class', () => {
  const strange = { _type: 'Strange', parts: [{ _type: 'Model' }, { _type: 'Strange' }] }
  // `Look` is registered but is no element class, and `constructor` is a name that plain objects
  // inherit, so finding something under a name is not enough to create it.
  const parts = [
    strange,
    { _type: 'Look' },
    { _type: 'constructor' },
    { _type: 'Model', _id: 'm' },
    { _type: 'Strange' },
  ]
  const { element, reader, errors } = read(box({ parts }))
  assert.equal(element.parts.length, 2)
  assert.equal(errors[0], 'Reader.readObjArray(): type.Strange is not registered.')
  // Strange counts four: the outer one, the two elements inside its `parts`, and the last item.
  // What lies within a skipped element is counted under the class of that element, which is why no
  // Model appears here.
  assert.deepEqual(Object.fromEntries(reader.skipped), { Strange: 4, Look: 1, constructor: 1 })
  assert.equal(read({ _type: 'Look' }).element, undefined)
})

test('a value that shows a deleted element is written as its name where the element cannot come back', () => {
  const gone = Object.assign(new Model(), { name: 'Gone' })
  const made = Object.assign(new Box(), { note: gone })
  assert.deepEqual(write(made).note, { $ref: gone._id })
  // The function given to the writer says which elements may still be referred to. For one it
  // turns down, `note` gets the element's name instead of a `$ref` that would lead nowhere.
  assert.equal(write(made, new Writer(each => each !== gone)).note, 'Gone')
})
