/*
 * Edits each sample project at random while one diagram is shown at a time, and checks that the
 * others do not end up different for it. Opening a sample first settles its layout and then
 * attaches the listeners that arrange views after an operation. Each step shows a diagram, makes
 * one edit and has the history checked after both. At the end all diagrams are shown, the text is
 * compared with that of a reopened copy, and everything is undone to get back the text from the
 * start.
 */
import '../support/fake-host.js'
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { test } from 'node:test'
import type { Operation } from 'tessaly/core/project/operation-builder.js'
import { putInPlace } from 'tessaly/engine/arrangement.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { viewsShowing } from 'tessaly/engine/views-showing.js'
import { errorsOf } from '../support/console.js'
import { History } from '../support/history.js'
import { TestProject } from '../support/project.js'
import { seededRandom } from '../support/random.js'
import { prepare, Studio } from '../support/studio.js'

const notations = ['sysml', 'flowchart', 'bpmn', 'dfd', 'c4', 'erd', 'mindmap', 'wireframe', 'aws', 'gcp']
for (const notation of notations) await prepare(notation)

const STEPS = 50

const samples = new URL('../../samples/', import.meta.url)

const diagramsOf = ({ repository }: TestProject): any[] => repository.getInstancesOf('Diagram')

/** Answers the project's text once each of its diagrams has been shown. */
function showAll(project: TestProject, canvas: Studio['editor']['canvas']): string {
  for (const diagram of diagramsOf(project)) putInPlace(diagram, canvas)
  return project.text()
}

function open(file: string): Studio {
  const studio = new Studio()
  const { editor, manager, repository } = studio
  manager.loadFromJson(readFileSync(new URL(file, samples), 'utf8'))
  // Letters have another width here, and a label that is wider than its text would stay so.
  for (const label of repository.getInstancesOf(['EdgeLabelView', 'NodeLabelView'])) label.width = 0
  // These passes come before the listeners and before the walk notes its starting text, so the new
  // widths of letters are already worked in when the edits begin.
  for (let pass = 0; pass < 3; pass++) showAll(studio, editor.canvas)
  recordConsequences(repository, editor)
  // The events share the diagrams out: an executed operation arranges the shown one at once, undo
  // and redo arrange the others. What an edit changes elsewhere waits until that diagram is shown.
  const arrange = (operation: Operation, isMeant: (diagram: unknown) => boolean) => {
    for (const [diagram, views] of viewsShowing(repository, operation, studio.diagram))
      if (isMeant(diagram)) putInPlace(diagram, editor.canvas, views)
  }
  // As the program does.
  for (const event of ['undo', 'redo'] as const)
    repository.on(event, operation => arrange(operation, diagram => diagram !== studio.diagram))
  repository.on('operationExecuted', operation => arrange(operation, diagram => diagram === studio.diagram))
  return studio
}

for (const [seed, file] of readdirSync(samples)
  .filter(name => name.endsWith('.mdj'))
  .entries()) {
  test(`no diagram of ${file} looks different for having been out of sight during a long walk`, () => {
    const studio = open(file)
    const { editor, engine, repository, selections } = studio
    const random = seededRandom(seed)
    const below = (limit: number) => Math.floor(random() * limit)
    const pick = (items: any[]) => items[below(items.length)]
    const pickView = () => pick(studio.diagram.ownedViews)
    const pickModel = () =>
      pick(repository.findAll(each => each instanceof type.Model && !(each instanceof type.Diagram)))
    // The commands work on the selection, so a model has to be selected before one is run.
    const choose = (model: any) => {
      selections.select([model])
      return model
    }
    // Flips a boolean or sets a random literal of an enumeration. For an attribute of another kind
    // the step changes nothing.
    const setAny = (model: any) => {
      const { name, type: kind } = pick(model.getMetaAttributes().filter((each: any) => each.visible))
      if (kind === 'Boolean') engine.setProperty(model, name, !model[name])
      else if (meta[kind]?.kind === 'enum') engine.setProperty(model, name, pick(meta[kind].literals!))
    }
    const edits = [
      () =>
        engine.setProperty(pickModel(), 'name', pick(['x', 'a name', 'a name that is longer than others'])),
      () => engine.setProperty(pickModel(), 'name', pick(['y', 'another name'])),
      () => setAny(pickModel()),
      () => choose(pickModel()).canDelete() && studio.run('edit:delete-from-model'),
      () => {
        // The owner is selected between copying and pasting, so the copy is meant to land beside
        // its original.
        const owner = choose(pickModel())._parent
        studio.run('edit:copy')
        choose(owner)
        studio.run('edit:paste')
      },
      () => {
        const model = pickModel()
        const field = model.getParentField()
        // Only a field that holds a list has an order to move in.
        if (Array.isArray(model._parent?.[field])) engine.moveUp(model._parent, field, model)
      },
      () => engine.moveViews(editor, [pickView()], below(100) - 30, below(100) - 30),
      () => engine.deleteElements([], [pickView()]),
      () => repository.undo(),
      () => repository.redo(),
    ]
    const start = studio.text()
    const history = new History(studio)
    const errors = errorsOf(() => {
      for (let step = 1; step <= STEPS; step++) {
        // Set before anything is arranged, because the listeners compare with studio.diagram.
        // Empty diagrams are passed over, as pickView would find nothing there.
        studio.diagram = pick(diagramsOf(studio).filter(each => each.ownedViews.length > 0))
        putInPlace(studio.diagram, editor.canvas)
        history.check(`step ${step}, shown`)
        pick(edits)()
        history.check(`step ${step}`)
      }
      const text = showAll(studio, editor.canvas)
      const reopened = new TestProject()
      reopened.manager.loadFromJson(text)
      assert.equal(showAll(reopened, editor.canvas), text, 'saved and reopened')
      // A second project has been created by now, so app is given this studio's repository and
      // engine again before the undoing starts.
      Object.assign(app, { repository, engine })
      while (repository._undoStack.size() > 0) repository.undo()
      assert.equal(studio.text(), start, 'undone')
    })
    assert.deepEqual(errors, [])
  })
}
