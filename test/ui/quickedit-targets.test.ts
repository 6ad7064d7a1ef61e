/*
 * Checks how findQuickedit picks a definition for a clicked view and how QuickeditManager puts
 * definitions together from files. The first two tests pass plain lists of definitions to the
 * search, without a manager; the last one adds files in turn and looks at the components each
 * quick edit ended up with.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Points } from 'tessaly/core/core.js'
import { QuickeditManager } from 'tessaly/ui/quickedit-manager.js'
import type { Quickedit } from 'tessaly/ui/quickedits/definitions.js'
import { findQuickedit } from 'tessaly/ui/quickedits/targets.js'
import { errorsOf } from '../support/console.js'
import { draw } from '../support/draw.js'
import { loadNotation, sketch } from '../support/model.js'
import { TestProject } from '../support/project.js'

await loadNotation(sketch)

const { root, engine } = new TestProject()
app.engine = engine

test('the first quick edit that is meant for a view comes up, for a label that of its owner', () => {
  const view = draw(root, 'Box A 10,0; Group G 200,0; Line A G')
  // The order matters. The first two entries name the class of A but are passed over, one for its
  // diagram, the other because left and nameLabel.left differ. So "box" is taken, and "late",
  // which would fit too, is never reached.
  const quickedits = [
    { id: 'other diagrams', targets: ['SketchBoxView'], 'target-diagrams': ['Diagram', 'UnknownDiagram'] },
    { id: 'failing test', targets: ['SketchBoxView'], 'target-tests': { left: 'nameLabel.left' } },
    { id: 'box', targets: ['SketchBoxView'], 'target-diagrams': ['Diagram', 'SketchDiagram'] },
    { id: 'late', targets: ['SketchBoxView'] },
    { id: 'label', targets: ['SketchLineView . nameLabel'], 'target-tests': { 'tail._parent': '_parent' } },
  ].map(each => ({ ...each, components: [] }))
  // Returns the view along with the id, because for a label the quick edit belongs to the line
  // that owns it.
  const found = (clicked: any) => {
    const { quickedit, view } = findQuickedit(quickedits as Quickedit[], clicked) ?? {}
    return quickedit && [quickedit.id, view]
  }
  assert.deepEqual(found(view('A')), ['box', view('A')])
  assert.equal(found(view('G')), undefined, 'a subclass is another class')
  // Only the label of the line has an entry, so the line itself finds none.
  assert.equal(found(view('A→G')), undefined)
  assert.deepEqual(found(view('A→G').nameLabel), ['label', view('A→G')])
})

test('a line between equals has a quick edit for each end, chosen by the nearer point', () => {
  const edge = new type.EdgeView()
  edge.model = new type.UndirectedRelationship()
  // The plain target comes first in the list, so an end is found by its suffix and not by its
  // place.
  const targets = ['', ':end1', ':end2'].map(end => `EdgeView${end}`)
  const quickedits = targets.map(target => ({ targets: [target], components: [] }))
  // On the line from 0 to 100 a click at 24 is closer to the start than to the middle at 50, 24
  // against 26. At 25 the distances are equal and the whole line wins, as it does without a point.
  // In the last course the ends are just 1 apart, and the nearer still decides.
  for (const [course, x, y, expected] of [
    ['0:0;100:0', 24, 0, ':end1'],
    ['0:0;100:0', 25, 0, ''],
    ['0:0;100:0', 76, 0, ':end2'],
    ['0:0;100:0', undefined, undefined, ''],
    ['0:0;0:100;100:100', 0, 60, ':end1'],
    ['0:0;0:100;100:100', 20, 100, ''],
    ['0:0;100:0;100:1;0:1', 0, 0, ':end1'],
  ] as const) {
    // Each case reads its course into new points, so nothing is left from the case before.
    edge.points = new Points()
    edge.points.__read(course)
    const [target] = findQuickedit(quickedits, edge, x, y)!.quickedit.targets
    assert.equal(target, `EdgeView${expected}`, `${course} at ${x},${y}`)
  }
})

test('a quick edit takes the components as they are when its file comes', () => {
  const manager = new QuickeditManager()
  const file = (component: object, ...used: object[]): any => ({
    components: [component],
    quickedits: [{ targets: [], components: used }],
  })
  // "later" isn't defined yet, so its use remains a bare id, and the file that defines it
  // afterwards doesn't complete it.
  manager.add(
    file({ id: 'name', hint: 'Old', 'command-arg': { a: 1, b: 2 } }, { id: 'name' }, { id: 'later' }),
  )
  // The new definition leaves the first quick edit with its old hint. What a use states itself
  // replaces the whole value: the argument becomes { b: 3 }, without the a of any earlier
  // definition.
  manager.add(file({ id: 'name', hint: 'New' }, { id: 'name', 'command-arg': { b: 3 } }))
  manager.add(file({ id: 'later', hint: 'Late' }))
  assert.deepEqual(
    manager.quickedits.map(({ components }) => components),
    [
      [{ id: 'name', hint: 'Old', 'command-arg': { a: 1, b: 2 } }, { id: 'later' }],
      [{ id: 'name', hint: 'New', 'command-arg': { b: 3 } }],
      [],
    ],
  )
  assert.deepEqual(
    errorsOf(() => manager.add(file({ hint: 'Nameless' }))),
    ["Each component in quickedits must have 'id' field."],
  )
})
