/*
 * Takes each folder of essential extensions that has a metamodel.json, loads it and defines two
 * tests for it. One compares the metamodel with the classes that loading added to type, the other
 * writes and reads an element of each class. The loading runs in the order given by the package
 * files and is awaited between the notations, because the classes of a notation are found by
 * comparing type before and after it.
 */
import assert from 'node:assert/strict'
import { existsSync, readdirSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { errorsOf } from '../support/console.js'
import { make } from '../support/elements.js'
import { loadNotation, readJson } from '../support/model.js'

const essential = path.join(import.meta.dirname, '../../app/extensions/essential')
/**
 * A package without an order counts as 0 and so comes before those with a positive one.
 */
const orderOf = (name: string): number => readJson(`extensions/essential/${name}/package.json`).order ?? 0
const notations = readdirSync(essential)
  .filter(name => existsSync(path.join(essential, name, 'metamodel.json')))
  .sort((a, b) => orderOf(a) - orderOf(b))

for (const notation of notations) {
  const metamodel = readJson(`extensions/essential/${notation}/metamodel.json`)
  const classes = Object.keys(metamodel).filter(name => metamodel[name].kind === 'class')
  // Has to be taken before loadNotation; afterwards the new classes could not be told from the
  // earlier ones.
  const others = new Set(Object.keys(type))
  await loadNotation(notation)
  const registered = Object.keys(type).filter(name => !others.has(name))

  test(`the metamodel of ${notation} is sound and describes exactly the classes there are`, () => {
    const complaints = errorsOf(() => {
      for (const name of Object.keys(metamodel)) app.metamodels.validateMetaType(name, meta[name])
    })
    assert.deepEqual(complaints, [])
    assert.deepEqual(registered.sort(), classes.sort())
    for (const name of classes) {
      const { super: base, view, views = [], attributes = [] } = meta[name]
      assert.ok(type[name].prototype instanceof type[base!], `${name} derives from ${base}`)
      for (const each of [...views, ...(view ? [view] : [])]) assert.ok(type[each], `${name} names ${each}`)
      const element = make(name)
      for (const { name: field, type: kind, embedded } of attributes) {
        if (!embedded) continue
        assert.ok(element[field] instanceof type[kind], `${name}.${field}`)
        // The list named by embedded must hold the very object that the field refers to, not an
        // equal one.
        assert.ok(element[embedded].includes(element[field]), `${name}.${field} is a sub-view`)
      }
    }
  })

  test(`every element of ${notation} reads back as it was written`, () => {
    for (const name of classes) {
      const element = make(name)
      const written = app.repository.writeObject(element)
      // The repository is emptied so that nothing left in it can help the reading.
      app.repository.clear()
      const read = app.repository.readObject(written)
      assert.equal(read.constructor, type[name])
      // Sub-views made by a constructor must not be there a second time after those in the text
      // have been read.
      assert.equal(read.subViews?.length, element.subViews?.length, name)
      assert.equal(app.repository.writeObject(read), written)
    }
  })
}
