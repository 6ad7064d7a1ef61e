/*
 * Takes a seeded random walk of edits through a new diagram of each kind that the factory lists
 * once ten notations are prepared. Each step picks one edit from a list, has the history checked
 * and searches the saved text for values that must not be there. The last text is then loaded into
 * a fresh project, which has to write the same text again.
 */
import '../support/fake-host.js'
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { putInPlace } from 'tessaly/engine/arrangement.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { init as initAlignment } from '../../app/extensions/default/alignment/main.js'
import { errorsOf } from '../support/console.js'
import { History } from '../support/history.js'
import { TestProject } from '../support/project.js'
import { seededRandom } from '../support/random.js'
import { prepare, Studio } from '../support/studio.js'

const notations = ['sysml', 'flowchart', 'bpmn', 'dfd', 'c4', 'erd', 'mindmap', 'wireframe', 'aws', 'gcp']
for (const notation of notations) await prepare(notation)

const STEPS = 100

const kinds = new Studio().factory.getDiagramIds()

for (const [seed, kind] of kinds.entries()) {
  test(`a project with a ${kind} goes back and forth, and can be saved after each edit of a long walk`, () => {
    const studio = new Studio(kind)
    const { engine, editor, repository } = studio
    recordConsequences(repository, editor)
    const show = () => putInPlace(studio.diagram, editor.canvas)
    repository.on('operationExecuted', show)
    initAlignment()
    const arrangements = Object.keys(app.commands.commands).filter(each => each.startsWith('alignment:'))
    // The place of the kind in the list is its seed, so a kind that is added before others gives
    // those another walk.
    const random = seededRandom(seed)
    const below = (limit: number) => Math.floor(random() * limit)
    // An empty list gives undefined, since below(0) is 0. The start of each step relies on this to
    // notice that no node or edge is left.
    const pick = (items: any[]) => items[below(items.length)]
    const pickOf = (kind: string) =>
      pick(studio.diagram.ownedViews.filter((each: any) => each instanceof type[kind]))
    const use = (tool: string, gesture: object) => {
      try {
        studio.use(tool, gesture)
      } catch (refusal) {
        // A random tool may not fit its random ends, and such a refusal is thrown as a plain
        // string. Whatever else is thrown goes on to the caller.
        if (typeof refusal !== 'string') throw refusal
      }
    }
    const draw = () => {
      const [x, y] = [below(900), below(700)]
      use(pick(studio.tools), { at: [x, y, x + below(200), y + below(150)] })
    }
    const join = () => use(pick(studio.tools), { tail: pickOf('View'), head: pickOf('View') })
    const run = (command: string) => {
      studio.select(...new Set([pickOf('View'), pickOf('View'), pickOf('View')]))
      studio.run(command)
    }
    // Drawing and joining stand here twice, so each comes up in 2 of 16 picks and every other edit
    // in 1.
    const edits = [
      ...[draw, draw, join, join],
      () => use('Note Link', { tail: pickOf('EdgeView'), head: pickOf('NodeView') }),
      () => engine.setLineStyle(editor, [pickOf('EdgeView')], pick([0, 0, 1, 2, 3])),
      () => engine.moveViews(editor, [pickOf('View')], below(200) - 100, below(200) - 100),
      () => {
        const { left, top, right, bottom } = pickOf('NodeView')
        engine.resizeNode(editor, pickOf('NodeView'), left, top, right + below(90), bottom + below(90))
      },
      () => run('edit:copy'),
      () => run('edit:cut'),
      () => studio.run('edit:paste'),
      () => run('format:auto-resize'),
      () => run(pick(arrangements)),
      () => engine.deleteElements([], [pickOf('View')]),
      () => repository.undo(),
      () => repository.redo(),
    ]
    const history = new History(studio)
    const errors = errorsOf(() => {
      for (let step = 1; step <= STEPS; step++) {
        // Cutting, deleting and undoing can take away the last views that the edits need. The node
        // comes first because the link uses it for both ends.
        if (!pickOf('NodeView')) use('Note', { at: [0, 0, 90, 50] })
        if (!pickOf('EdgeView')) use('Note Link', { tail: pickOf('NodeView'), head: pickOf('NodeView') })
        pick(edits)()
        history.check(`step ${step}`)
        const text = studio.text().replaceAll(/"[\w+/]{19}="/g, '') // identifiers may spell anything
        assert.doesNotMatch(text, /undefined|NaN|: null/, `step ${step}`)
      }
    })
    assert.deepEqual(errors, [])
    const text = studio.text()
    const reopened = new TestProject()
    reopened.manager.loadFromJson(text)
    assert.equal(reopened.text(), text)
  })
}
