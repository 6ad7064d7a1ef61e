/** Runs in the program's window: a diagram where lines have hardly any room, as a model is shown class by class. */
import { seededRandom } from '../test/support/random.js'
import { associate, make } from '../test/support/sheet.js'

const COLUMNS = 20
const [RIGHT, DOWN] = [160, 110]

/** Those that are dropped between the others have lines to three far ones. */
const DROPPED = 9

let classes: string[] = []
let edits = 0

/** Makes so many classes. Most are joined with their neighbours, and every third line leads far away. */
export function openCrowd(count: number): void {
  const random = seededRandom(1)
  app.project.newProject()
  const project = app.project.getProject()!
  app.factory.createDiagram({ id: 'UMLClassDiagram', parent: project })
  const add = (element: any) => app.engine.addModel(project, 'ownedElements', element)
  const made: any[] = []
  for (let i = 0; i < count + DROPPED; i++) {
    made.push(add(make('UMLClass', { name: `Element${i}` })))
    const isDropped = i >= count
    for (let line = isDropped ? 3 : 1 + (i % 2); line > 0 && i > 0; line--) {
      const isFar = isDropped || random() < 1 / 3
      const other = isFar
        ? Math.floor(random() * Math.min(i, count))
        : i - (line > 1 && i > COLUMNS ? COLUMNS : 1)
      add(associate(made[i], made[Math.max(0, other)]))
    }
  }
  classes = made.map(({ _id }) => _id)
}

function show(index: number, x: number, y: number): void {
  const [editor, diagram] = [app.diagrams.getEditor(), app.diagrams.getCurrentDiagram()!]
  app.factory.createViewOf({ diagram, editor, x, y, model: app.repository.get(classes[index]) })
}

/** Shows one class after the other, each with its lines to those that are there. */
export function showAll(): void {
  const count = classes.length - DROPPED
  for (let i = 0; i < count; i++) show(i, 100 + (i % COLUMNS) * RIGHT, 80 + Math.floor(i / COLUMNS) * DOWN)
}

const viewOf = (index: number): any => app.repository.getViewsOf(app.repository.get(classes[index]))[0]

/** Somewhere in the middle of the diagram. */
const some = (turn: number) =>
  Math.floor(((turn % DROPPED) + 1) * ((classes.length - DROPPED) / (DROPPED + 2)))

/** What somebody does there; each is undone afterwards. */
const actions = {
  drop(turn: number): void {
    const { left, top, width, height } = viewOf(some(turn))
    show(classes.length - 1 - (turn % DROPPED), left + width + 40, top + height + 25)
  },
  move(turn: number): void {
    const view = viewOf(some(turn))
    app.engine.moveViews(app.diagrams.getEditor(), [view], 48, 24)
  },
  rename(turn: number): void {
    app.engine.setProperty(viewOf(some(turn)).model, 'name', `A much longer name ${edits++}`)
  },
}

export function edit(what: keyof typeof actions, turn: number): void {
  actions[what](turn)
}

export function undo(): void {
  app.repository.undo()
}
