/*
 * Tries out the quick edits in one running program that all tests share. The first test checks
 * that the names in their definitions exist, the second presses each button that adds something
 * and undoes it, and the rest measure where new ideas and messages are placed. The functions given
 * to page.run work inside the program, so they see app and type but none of the variables here;
 * the tables below are therefore handed over as arguments.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { startProgram } from '../support/driver.js'

const essential = path.join(import.meta.dirname, '../../app/extensions/essential')
const page = await startProgram()

/** The kind of diagram on which a notation's tool draws, by what it draws. */
const homes: Record<string, string> = { UMLPseudostate: 'UMLStatechartDiagram' }
for (const file of readdirSync(essential, { recursive: true }) as string[]) {
  if (!/[\\/]toolbox[\\/]\w+\.json$/.test(file)) continue
  // The first group that offers an id decides its diagram, and ??= leaves the entry for
  // UMLPseudostate as it is. Where a group names no diagram types the value stays undefined, and
  // diagramOf falls back to a class diagram.
  for (const group of JSON.parse(readFileSync(path.join(essential, file), 'utf8')))
    for (const { id } of group.items) homes[id] ??= group['diagram-types']?.[0]
}

/** What some elements have to lie in. */
const containers = {
  UMLPort: 'UMLClass',
  UMLPart: 'UMLClass',
  UMLInputPin: 'UMLAction',
  UMLOutputPin: 'UMLAction',
  UMLConnectionPointReference: 'UMLState',
  SysMLPart: 'SysMLBlock',
  SysMLPort: 'SysMLBlock',
  SysMLConstraintProperty: 'SysMLBlock',
  SysMLConstraintParameter: 'SysMLConstraintBlock',
  UMLStateInvariant: 'UMLLifeline',
  UMLTimingState: 'UMLLifeline',
}

/** The class of the type that some elements have to have. */
const types = { SysMLPart: 'SysMLBlock', SysMLConstraintProperty: 'SysMLConstraintBlock' }

test('what quick edits name is there, in all notations', async () => {
  const missing = await page.run(() =>
    app.quickedits.quickedits.flatMap(({ id, targets, components }) => {
      const unknown = components.flatMap(({ id, type: kind, command }) => {
        if (!kind) return `component ${id}`
        return command! in app.commands.commands ? [] : `command ${command}`
      })
      const views = targets.filter(target => {
        // A target may name a part of a view and a condition after a colon: 'A.b:c' becomes name A
        // and label b. The label has to be a field of a newly made view.
        const [name, label] = target.replace(/:.*/, '').split('.')
        return !type[name] || (label && !(label in new type[name]()))
      })
      return [...views, ...unknown].map(each => `${id}: ${each}`)
    }),
  )
  assert.deepEqual(missing, [])
})

test('every button that adds something works on its own diagrams, and can be undone', async () => {
  const faults = await page.run(
    async (homes, containers, types) => {
      const faults: string[] = []
      const { dialogs, diagrams, factory, project, quickedits, repository, toast } = app
      // The number of known ids is the measure for both checks: it must change when the button is
      // pressed and be the same again after undoing.
      const count = () => repository.getIdMap().size
      const { error, info } = toast
      // A command may decline with an info message, which is no fault; an error message is always
      // one.
      let refused = false
      toast.info = () => void (refused = true)
      // Answers each question at once with the first of the offered choices.
      const first = async (_question: string, [{ value }]: any[]) => ({ buttonId: 'ok', returnValue: value })
      Object.assign(dialogs, { showSelectRadioDialog: first })
      const made = new Map<string, any>()
      // Keeps one diagram for each kind, but fetches it from the repository by its id each time,
      // so that the current object is used after the many undo steps.
      const diagramOf = (kind = 'UMLClassDiagram') => {
        if (!made.has(kind)) made.set(kind, factory.createDiagram({ id: kind, parent: project.getProject() }))
        const diagram = repository.get(made.get(kind)._id)
        if (diagrams.getCurrentDiagram() !== diagram) diagrams.setCurrentDiagram(diagram)
        return diagram
      }
      for (const { targets, components } of quickedits.quickedits) {
        // Only plain view names pass; targets with a dot or a colon are left to the first test.
        for (const target of targets.filter(each => /^\w+View$/.test(each))) {
          const id = target.replace(/View$/, '')
          // Lines are left out, as are views that the factory cannot create under that id.
          if (!factory.modelAndViewFn[id] || type[target].prototype instanceof type.EdgeView) continue
          const diagram = diagramOf(homes[id])
          const parent = diagram._parent
          // The first view on the diagram, if there is one, serves as the tail for elements that
          // need something to start from.
          const frame = { tailView: diagram.ownedViews[0], editor: diagrams.getEditor() }
          const box = { x1: 300, y1: 200, x2: 400, y2: 280, ...frame }
          const containerView =
            containers[id] && factory.createModelAndView({ id: containers[id], diagram, parent, ...box })
          // An element with a container gets it as tail and head too. These values are spread last
          // below, so they replace the parent and the tail given for the diagram; without a
          // container nothing is replaced.
          const ends = { tailView: containerView, headView: containerView }
          const inside = containerView && { containerView, parent: containerView.model, ...ends }
          const view = factory.createModelAndView({ id, diagram, parent, ...box, ...inside })
          // The type's model is assigned directly while it is being created, so the element has
          // its type before any button is pressed.
          if (types[id])
            factory.createModel({ id: types[id], parent, modelInitializer: kind => (view.model.type = kind) })
          // Has to come after all the preparation: the loop below undoes until the stack is empty
          // and would otherwise take back the element itself.
          repository._undoStack.clear() // it forgets its oldest steps
          for (const component of components.filter(each => each.command?.includes(':add-'))) {
            const before = count()
            // Set anew for each component so that a message is reported under the button that
            // caused it.
            toast.error = reason => void faults.push(`${target} ${component.id}: ${reason}`)
            refused = false
            quickedits.executeCommand(component, view)
            await new Promise(resolve => setTimeout(resolve)) // for the answer to a question
            if (count() === before && !refused) faults.push(`${target} ${component.id} does nothing`)
            while (repository._undoStack.size() > 0) repository.undo()
            if (count() !== before) faults.push(`${target} ${component.id} leaves something`)
          }
        }
      }
      // The page is shared with the tests that follow, so the toast gets its own functions back.
      Object.assign(toast, { error, info })
      return faults
    },
    homes,
    containers as Record<string, string>,
    types as Record<string, string>,
  )
  assert.deepEqual(faults, [])
  assert.deepEqual(page.errors, [])
})

test('no idea of a mind map hides another, however long their names become', async () => {
  const hidden = await page.run(() => {
    const { factory, project, quickedits } = app
    const diagram = factory.createDiagram({ id: 'MMMindmapDiagram', parent: project.getProject() })
    const ideas = () => diagram.ownedViews.filter((each: any) => each instanceof type.MMNodeView)
    const place = { x1: 300, y1: 100, x2: 400, y2: 140 }
    factory.createModelAndView({ id: 'MMNode', diagram, parent: diagram._parent, ...place })
    // Each number is the place of the parent among the ideas so far. The root 0 gets the ideas 1,
    // 2 and 3, then 1 gets 4 and 5, and 2 gets 6 and 7, which makes eight.
    for (const from of [0, 0, 0, 1, 1, 2, 2])
      quickedits.executeCommand({ id: '', command: 'mindmap:add-node-right' }, ideas()[from])
    const { command, property } = quickedits.components.get('mindmap.set-name')!
    // The names grow only after all ideas have been placed, so the boxes that become larger must
    // push their neighbours away.
    for (const idea of ideas())
      quickedits.executeCommand({ id: '', command, property }, idea, { value: 'Long names take some lines' })
    const boxes = ideas().map((each: any) => each.getBoundingBox())
    // Boxes that merely touch do not count: if one ends at 200 and the next begins at 200, neither
    // hides the other.
    const isHidden = (a: any, b: any) => a.x1 < b.x2 && b.x1 < a.x2 && a.y1 < b.y2 && b.y1 < a.y2
    return boxes.filter((box: any) => boxes.some((each: any) => each !== box && isHidden(box, each))).length
  })
  assert.equal(hidden, 0)
})

test('a mind map grows in columns, and each topic begins below the ideas of the one before it', async () => {
  const ideasOfEach = [12, 30, 2] // the second topic begins out of sight, and so do ideas of its own
  for (const side of ['left', 'right']) {
    const columns = await page.run(
      (side, ideasOfEach) => {
        const { diagrams, factory, project, quickedits } = app
        const diagram = factory.createDiagram({ id: 'MMMindmapDiagram', parent: project.getProject() })
        diagrams.setCurrentDiagram(diagram)
        const place = { x1: 600, y1: 100, x2: 600, y2: 100 }
        const root = factory.createModelAndView({ id: 'MMNode', diagram, parent: diagram._parent, ...place })
        const add = (from: any) => {
          quickedits.executeCommand({ id: '', command: `mindmap:add-node-${side}` }, from)
          // Relies on new views being appended, so the last idea is the one just added.
          const added: any = diagram.ownedViews.findLast((each: any) => each instanceof type.MMNodeView)
          quickedits.executeCommand({ id: '', command: 'mindmap:set-name' }, added, { value: 'Idea' })
          return added
        }
        const branches = ideasOfEach.map(count => {
          const topic = add(root)
          return [topic, Array.from({ length: count }, () => add(topic))]
        })
        // The left edge is rounded because the ideas of a column are compared for equality.
        const placeOf = ({ left, top }: any) => [Math.round(left), top]
        return [
          [placeOf(root)],
          branches.map(([topic]) => placeOf(topic)),
          branches.flatMap(([, ideas]) => ideas.map(placeOf)),
        ]
      },
      side,
      ideasOfEach,
    )
    const [[root], topics, ideas] = columns
    for (const column of [topics, ideas]) {
      // A single value in the set means that the whole column shares one left edge.
      assert.deepEqual(new Set(column.map(([x]) => x)).size, 1, `${side}: ${column}`)
      // Sorting must change nothing, so the ideas lie from top to bottom in the order in which
      // they were added, across all topics.
      assert.deepEqual(
        column.map(([, y]) => y),
        column.map(([, y]) => y).toSorted((a, b) => a - b),
      )
    }
    // One place from each level is enough, as each column has a single left edge: to the left the
    // values fall from root to ideas, to the right they rise.
    const lefts = [root, topics[0], ideas[0]].map(([x]) => x)
    assert.deepEqual(
      lefts,
      side === 'left' ? lefts.toSorted((a, b) => b - a) : lefts.toSorted((a, b) => a - b),
    )
    // The ideas of all topics stand in one list, so the first ones are at 0, at 12 and at 12 + 30
    // = 42. Each topic must be level with its own first idea.
    const firstIdeas = [0, 12, 42].map(index => ideas[index][1])
    assert.deepEqual(
      topics.map(([, y]) => y),
      firstIdeas,
    )
  }
})

test('the names of new messages beside each other keep apart', async () => {
  const captions = await page.run(() => {
    const { diagrams, factory, project, quickedits } = app
    const diagram = factory.createDiagram({ id: 'BPMNDiagram', parent: project.getProject() })
    diagrams.setCurrentDiagram(diagram)
    const place = { x1: 100, y1: 200, x2: 260, y2: 300 }
    const options = { id: 'BPMNChoreographyTask', parent: diagram._parent!, diagram, ...place }
    const task = factory.createModelAndView(options)
    // All three messages go to the same task without being moved by hand, so only the program's
    // own placing keeps them apart.
    for (let count = 0; count < 3; count++)
      quickedits.executeCommand({ id: '', command: 'bpmn:add-choreography-initiating-message' }, task)
    const messages = diagram.ownedViews.filter((each: any) => each.getClassName() === 'BPMNMessageView')
    return messages.map((each: any) => each.getCaption()!).map(({ x1, x2 }: any) => [x1, x2])
  })
  assert.equal(captions.length, 3)
  // The index i counts from 0 although the first caption is skipped, so captions[i] is the
  // neighbour to the left: its right end may touch the next caption's beginning but not pass it.
  for (const [i, [x1]] of captions.slice(1).entries()) assert.ok(x1 >= captions[i][1], String(captions))
})
