/*
 * Checks the entity-relationship notation through a simulated studio: creating diagrams, drawing
 * relationships, typing columns and rendering them as text. Commands and drawings change the
 * model, and the assertions then read the elements or the text of the whole project. The refusal
 * cases count as much as the accepted ones, since a rejected line has to leave the project as it
 * was. The last test feeds plain JSON to the importer instead, because the type of a stored length
 * matters there.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { prepare, Studio } from '../support/studio.js'

await prepare('erd')

test('a data model comes with its diagram, and only entities are related', () => {
  const studio = new Studio('ERDDiagram')
  studio.edit(() => studio.run('factory:create-diagram', { id: 'ERDDiagram', parent: studio.root }))
  const model = studio.root.ownedElements.at(-1)
  assert.deepEqual([model.name, model.ownedElements[0].name], ['Data Model1', 'ERDDiagram1'])
  const [a, b] = [studio.draw('Entity'), studio.draw('Entity')]
  const { model: relationship } = studio.draw('One to Many Relationship', { tail: a, head: b })
  // The entity at the tail owns the relationship, so drawing it from b to a would put it elsewhere
  // in the model.
  assert.equal(relationship._parent, a.model)
  assert.deepEqual([relationship.end1.cardinality, relationship.end2.cardinality], ['1', '0..*'])
  assert.equal(studio.refusal('One to Many Relationship', a), 'Invalid connection (ERDRelationship)')
  // A relationship from an entity to itself is listed once by getRelationships, although both its
  // ends touch that entity. Its end1 counts as the near end and its end2 as the opposite one.
  const own = studio.draw('Many to Many Relationship', { tail: a, head: a }).model
  assert.deepEqual(a.model.getRelationships(), [relationship, own])
  assert.deepEqual(a.model.getRelationshipEnds(), [relationship.end1, own.end1])
  assert.deepEqual(a.model.getRelationshipEnds(true), [relationship.end2, own.end2])
})

test('columns are typed in one line', () => {
  const studio = new Studio()
  const entity = studio.add('ERDEntity')
  // Each line is typed into a fresh column with old values in all three fields, so a field that
  // was emptied can be told from one that was left alone.
  const type = (value: string, fields = {}) => {
    const column = studio.add(
      'ERDColumn',
      entity,
      { name: 'old', type: 'CHAR', length: '1', ...fields },
      'columns',
    )
    const before = studio.text()
    // The object is kept in a variable because the command reports through it: result starts as
    // true, and is false afterwards if the line was refused.
    const options = { value, model: column, result: true }
    studio.run('erd:set-column-expression', options)
    if (!options.result) assert.equal(studio.text(), before)
    return options.result && [column.name, column.type, column.length]
  }
  // A line without a type empties both type and length: "note" turns CHAR and 1 into two empty
  // texts. Blanks just inside the parentheses are dropped, but a blank after the comma or at the
  // end of the line gets the line refused.
  const cases: [line: string, expected: string[] | false][] = [
    ['id : INTEGER(11)', ['id', 'INTEGER', '11']],
    ['price:DECIMAL( 10,2 )', ['price', 'DECIMAL', '10,2']],
    ['first name : VARCHAR', ['first name', 'VARCHAR', '']],
    ['note', ['note', '', '']],
    ['[flag]: BIT', ['[flag]', 'BIT', '']],
    ...['', ' ', 'id :', 'id(11)', 'id : INT(11) ', 'price : DECIMAL(10, 2)', 'first-name'].map(
      (line): [string, false] => [line, false],
    ),
  ]
  for (const [line, expected] of cases) assert.deepEqual(type(line), expected, line)
  // A length without a type is not part of the shown line, so retyping the line must not wipe it:
  // 8 survives here, whereas "note" above cleared the length of a CHAR column.
  assert.deepEqual(
    type('new', { type: '', length: '8' }),
    ['new', '', '8'],
    'a length that is not shown stays',
  )
})

test('a column says what its keys and its type are', () => {
  const column = (fields: object) => Object.assign(new type.ERDColumn(), fields)
  // A primary key hides the other marks: with all three flags set the text is just PK. Without it
  // the marks are joined by commas, as in FK,N.
  const keys = [
    [{ primaryKey: true, nullable: true, unique: true }, 'PK'],
    [{ foreignKey: true, nullable: true }, 'FK,N'],
    [{ nullable: true, unique: true }, 'N,U'],
  ] as const
  for (const [fields, expected] of keys) assert.equal(column(fields).getKeyString(), expected)
  assert.equal(column({ type: 'DECIMAL', length: '10,2' }).getTypeString(), 'DECIMAL(10,2)')
  assert.equal(column({ name: 'id', length: '8' }).textualNotation, 'id')
  assert.equal(column({ name: 'id', type: 'VARCHAR', length: null }).textualNotation, 'id: VARCHAR')
})

test('the number 0 of older files is no length, the text is one', () => {
  const { manager, root } = new Studio('ERDDiagram')
  // The three lengths differ in type as well as value: the text '0' is shown as (0), the number 0
  // is dropped, and the number 6 is shown as (6).
  const columns = ['0', 0, 6].map(length => ({ _type: 'ERDColumn', type: 'TIMESTAMP', length }))
  const entity = manager.importFromJson(root, { _type: 'ERDEntity', _id: 'entity', columns })
  const types = entity.columns.map((each: any) => each.getTypeString())
  assert.deepEqual(types, ['TIMESTAMP(0)', 'TIMESTAMP', 'TIMESTAMP(6)'])
})
