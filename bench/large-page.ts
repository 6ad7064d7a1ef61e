/** Runs in the program's window: the same edits on a diagram of 2,000 classes and on one of 20, in one project. */
import { makeLargeClassDiagram } from '../test/support/large-class-diagram.js'
import { make, write } from '../test/support/sheet.js'
import { middle } from './measure.js'

export { edit, openCrowd, showAll, undo } from './crowd-page.js'

const ROUNDS = 4
const RUNS = 7

/** The clock's steps, in milliseconds: nothing counts as quicker. */
const TICK = 0.1

/** The written form of a project with a diagram where every ninth class names the type "Money". */
function drawing(columns: number, rows: number): any {
  const views = makeLargeClassDiagram(columns, rows)
  const money = make('UMLDataType', { name: 'Money' })
  const classes: any[] = views.slice(0, columns * rows).map(({ model }) => model)
  for (const [i, { attributes }] of classes.entries()) if (i % 9 === 0) attributes[0].type = money
  make('UMLPackage', { ownedElements: [money, classes[0]] })
  return write(...views)
}

/** Answers the identifiers of the diagrams, the large one first. */
function open(): string[] {
  const [large, small] = [drawing(50, 40), drawing(5, 4)]
  const diagrams = [large, small].map(({ ownedElements }) => ownedElements.at(-1)._id)
  for (const each of small.ownedElements) each._parent.$ref = large._id
  large.ownedElements.push(...small.ownedElements)
  app.project.loadFromJson(large)
  return diagrams
}

const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

/** Ends when the next picture is on its way to the screen. */
const shown = () =>
  new Promise<void>(done => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => done()
    requestAnimationFrame(() => port2.postMessage(null))
  })

let count = 0

/** What somebody does with a class of the shown diagram. */
function edits(): Record<string, () => unknown> {
  const { diagrams, engine, repository, commands } = app
  const diagram = diagrams.getCurrentDiagram()!
  const { canvas } = diagrams.getEditor()
  const view = diagram.ownedViews[7]
  const element = () => repository.get(view.model!._id)
  const type = repository.get((diagram.ownedViews[0].model as any).attributes[0].type._id)
  return {
    'rename a class': () => engine.setProperty(element(), 'name', `Class${count++}`),
    'write its documentation': () => engine.setProperty(element(), 'documentation', `It is ${count++}.`),
    'add an attribute': () =>
      engine.addModel(element(), 'attributes', make('UMLAttribute', { name: 'more' })),
    'undo that': () => repository.undo(),
    'redo it': () => repository.redo(),
    'rename a type that a ninth of them name': () =>
      engine.setProperty(repository.get(type._id), 'name', `Sum${count++}`),
    'find what lies under the mouse': () => diagram.getViewAt(canvas, 500, 300),
    'select what lies in an area': () => {
      diagram.selectArea(canvas, 500, 300, 520, 320)
      diagram.deselectAll()
    },
    'add a sub-class, until it is seen': async () => {
      commands.execute('uml:add-subclass', { view: repository.get(view._id), model: element() })
      await shown()
    },
  }
}

/** The times of each edit on the large diagram and on the small one, which take turns. */
export async function timeEdits(): Promise<Record<string, number[]>> {
  const ids = open()
  const times: Record<string, number[][]> = {}
  for (let round = 0; round < ROUNDS; round++) {
    for (const [place, id] of ids.entries()) {
      app.diagrams.setCurrentDiagram(app.repository.get(id))
      await pause(1000) // texts find their places
      for (const [name, edit] of Object.entries(edits())) {
        times[name] ??= [[], []]
        for (let run = 0; run < RUNS; run++) {
          const start = performance.now()
          await edit()
          if (round > 0) times[name][place].push(Math.max(TICK, performance.now() - start))
          await pause(20)
        }
      }
    }
  }
  return Object.fromEntries(Object.entries(times).map(([name, each]) => [name, each.map(middle)]))
}
