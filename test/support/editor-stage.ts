/**
 * A diagram editor for a bare page, with the small notation: what the user does there changes the open project as in the
 * program. Import it in a page.
 */
import 'tessaly/core/core.js'
import { MetamodelManager } from 'tessaly/core/metamodel-manager.js'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { Repository } from 'tessaly/core/project/repository.js'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { Engine } from 'tessaly/engine/engine.js'
import { ProjectManager } from 'tessaly/engine/project-manager.js'
import { SelectionManager } from 'tessaly/engine/selection-manager.js'
import { viewsShowing } from 'tessaly/engine/views-showing.js'
import { CreateHandler, SelectHandler } from 'tessaly/ui/diagram-editor.js'
import { DiagramManager } from 'tessaly/ui/diagram-manager.js'
import { draw, nameOf } from './draw.js'
import { loadSketches } from './notation/load.js'

export const WIDTH = 800
export const HEIGHT = 600

document.body.innerHTML = `
  <div id="diagram-area" style="position: absolute; left: 100px; top: 50px; width: ${WIDTH}px; height: ${HEIGHT}px">
    <canvas id="diagram-canvas" style="outline: none"></canvas>
    <canvas id="hidden-canvas"></canvas>
  </div>`

const stored = new Map<string, string>()
const repository = new Repository()
const engine = Object.assign(new Engine(), { repository })
const diagrams = new DiagramManager()
const selections = new SelectionManager()
globalThis.app = {
  metamodels: new MetamodelManager(),
  preferences: new PreferenceManager({
    get: name => stored.get(name) ?? null,
    set: (name, text) => void stored.set(name, text),
  }),
  repository,
  engine,
  project: Object.assign(new ProjectManager(), { repository }),
  commands: new CommandManager(),
  selections,
  diagrams,
  toast: { error: (text: string) => announced.push(`error ${text}`) },
} as unknown as typeof app
await loadSketches()
const { changeContainer, reconnect } = await import('tessaly/notation/gestures.js')

/** What the diagram manager has announced since the last `take`: "viewMoved A 8 0". */
const announced: string[] = []
export const take = () => announced.splice(0)

app.commands.register('edit:delete', () => announced.push('edit:delete'))
diagrams.htmlReady()
diagrams.appReady()
const editor = diagrams.getEditor()
const listeners: Record<string, (...values: any[]) => void> = {
  viewMoved: (views, dx, dy) => engine.moveViews(editor, views, dx, dy),
  containerViewChanged: changeContainer,
  parasiticViewMoved: (view, alpha, distance) => engine.moveParasiticView(editor, view, alpha, distance),
  nodeResized: (node, ...box: [number, number, number, number]) => engine.resizeNode(editor, node, ...box),
  edgeModified: (edge, points) => engine.modifyEdge(editor, edge, points),
  edgeReconnected: reconnect,
  selectionChanged: views => selections.selectViews(views),
  viewDoubleClicked: () => {},
  fileDrop: () => {},
  zoom: () => {},
  mouseDown: () => {},
}
for (const [event, react] of Object.entries(listeners)) {
  diagrams.on(event as 'mouseDown', (...values) => {
    if (event !== 'mouseDown') announced.push([event, ...values.map(textOf)].join(' '))
    react(...values)
  })
}
repository.on('operationExecuted', operation => {
  const diagram = diagrams.getCurrentDiagram()
  if (diagram) diagrams.repaint(viewsShowing(repository, operation, diagram).get(diagram) ?? [])
})
selections.on('selectionChanged', (models, views) => {
  if (views.length === 0) diagrams.deselectAll()
  if (diagrams.needRepaint([...models, ...views])) diagrams.repaintSelection()
})

function textOf(value: any): string {
  if (Array.isArray(value)) return value.map(textOf).join(',')
  if (value?.model) return nameOf(value)
  if (value?.__write) return value.__write()
  return value instanceof File ? value.name : (value?.getClassName?.() ?? String(value))
}

export let view: (name?: string) => any

/** Opens a new project with this drawing as the current diagram, the selection tool in hand. */
export function open(drawing: string): void {
  app.project.newProject()
  diagrams.closeAll()
  view = draw(app.project.getProject(), drawing)
  diagrams.setZoomLevel(1)
  diagrams.setSnapToGrid(true)
  diagrams.setCurrentDiagram(view())
  diagrams.setActiveHandler(new SelectHandler())
  for (let pass = 0; pass < 3; pass++) diagrams.repaint()
  take()
}

/** Takes up a tool that draws an outline, and announces "created" with its corners. */
export function takeUpCreator(kind: string): void {
  diagrams.setActiveHandler(
    new CreateHandler('Thing', kind, (id, _editor, x1, y1, x2, y2, ...pointer) => {
      const places = pointer.map(({ x, y }) => `${x},${y}`)
      announced.push(`created ${id} ${[x1, y1, x2, y2]} pointer ${places.join(' ')}`)
    }),
  )
}

/** For each view the one that it lies in. */
export const containers = () =>
  Object.fromEntries(
    view().ownedViews.map((each: any) => [nameOf(each), each.containerView && nameOf(each.containerView)]),
  )

export const takeUpSelector = () => diagrams.setActiveHandler(new SelectHandler())

export const selected = () => view().selectedViews.map(textOf)

/** Left, top, width and height of a node or, after "label ", of a line's label. */
export function boxOf(name: string): string {
  const found = name.startsWith('label ') ? view(name.slice('label '.length)).nameLabel : view(name)
  return [found.left, found.top, found.width, found.height].join(' ')
}

/** Gives a line a name, or its view another course. */
export function changeLine(line: string, { name = '', lineStyle = 1, points = '' }): void {
  engine.setProperty(view(line).model, 'name', name)
  engine.setProperties(view(line), { lineStyle, ...(points && { points }) })
  for (let pass = 0; pass < 3; pass++) diagrams.repaint()
  take()
}

/** What the canvas shows, once everything is painted. */
export async function picture(): Promise<string> {
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
  return editor.element.toDataURL()
}

export const setSnapToGrid = (snap: boolean) => diagrams.setSnapToGrid(snap)

export const text = () => repository.writeObject(app.project.getProject()!)

/**
 * Whether one step of undo leads back to the text that was before, and redo forth again. The step stays undone. Where
 * nothing has changed there is nothing to undo.
 */
export function undoes(before: string): boolean {
  const after = text()
  if (after === before) return true
  repository.undo()
  const back = text() === before
  repository.redo()
  const forth = text() === after
  repository.undo()
  return back && forth && text() === before
}
