/** Runs in the program's window: a large class diagram, and how long everything takes to answer there. */
import { makeLargeClassDiagram } from '../test/support/large-class-diagram.js'
import { write } from '../test/support/sheet.js'
import { drawBare } from './bare-canvas.js'
import { measureInTurns } from './measure.js'

/** Answers where the upper left corner of the diagram lies in the window, and at which zoom all of it can be seen. */
export function openClasses(): { x: number; y: number; whole: number } {
  const project = write(...makeLargeClassDiagram())
  app.project.loadFromJson(project)
  app.diagrams.setCurrentDiagram(app.repository.get(project.ownedElements.at(-1)._id))
  const editor = app.diagrams.getEditor()
  const { x, y, width, height } = editor.element.getBoundingClientRect()
  const { x2, y2 } = editor.diagram!.getBoundingBox(editor.canvas)
  return { x, y, whole: Math.min(width / x2, height / y2) }
}

/** Shows every tool that has a button beside the diagram; the panels below it leave it most of the room. */
export function showTools(): void {
  for (const button of document.querySelectorAll<HTMLElement>('#toolbar [aria-pressed="false"]'))
    button.click()
  for (const panel of document.querySelectorAll<HTMLElement>('.bottom-panel')) panel.style.height = '60px'
  app.panelManager._notifyLayoutChange()
}

export const setZoom = (zoom: number) => app.diagrams.setZoomLevel(zoom)

/** Ends when the next picture is on its way to the screen. */
const shown = () =>
  new Promise<void>(done => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => done()
    requestAnimationFrame(() => port2.postMessage(null))
  })

const times: Record<string, number[]> = { mousedown: [], mouseup: [], frames: [] }

/** From now on, keeps how long each press and release take from their arrival until their picture is shown. */
export function watchMouse(): void {
  for (const event of ['mousedown', 'mouseup'] as const) {
    const keep = async ({ timeStamp }: Event) => {
      await shown()
      times[event].push(performance.now() - timeStamp)
    }
    window.addEventListener(event, keep, true)
  }
}

/** From now on, keeps how far the frames lie apart. */
export function watchFrames(): void {
  let last = performance.now()
  const next = (now: number) => {
    times.frames.push(now - last)
    last = now
    requestAnimationFrame(next)
  }
  requestAnimationFrame(next)
}

/** The middle of the times kept, and the one that only a twentieth exceeds. */
export function takeTimes(kind: 'mousedown' | 'mouseup' | 'frames'): [middle: number, slow: number] {
  const sorted = times[kind].splice(0).sort((a, b) => a - b)
  return [0.5, 0.95].map(part => sorted[Math.floor(part * sorted.length)]) as [number, number]
}

/** How long some commands take, one after the other, until their picture is shown. */
export async function run(...commands: string[]): Promise<number> {
  const start = performance.now()
  for (const command of commands) app.commands.execute(command)
  await shown()
  return performance.now() - start
}

/** A canvas over the editor's, as large, and what shows the same strokes on it. */
function coverWithBareCanvas(): { element: HTMLCanvasElement; draw: () => void } {
  const editor = app.diagrams.getEditor()
  const { x, y, width, height } = editor.element.getBoundingClientRect()
  const element = Object.assign(document.createElement('canvas'), { width, height })
  element.style.cssText = `position: fixed; left: ${x}px; top: ${y}px`
  document.body.append(element)
  const context = element.getContext('2d')!
  const draw = () =>
    drawBare(context, editor.diagram!.ownedViews, { zoom: editor.getZoomScale(), origin: editor.getOrigin() })
  return { element, draw }
}

const sights = {
  panning: (step: number) =>
    app.diagrams.getEditor().moveOrigin(step % 20 < 10 ? -7 : 7, step % 20 < 10 ? -5 : 5),
  zooming: (step: number) => setZoom(app.diagrams.getZoomLevel() * (step % 20 < 10 ? 1 / 1.1 : 1.1)),
}

/** How long a frame takes until its pixels can be read, in the editor and on a bare canvas. */
export async function timeFrames(kind: keyof typeof sights): Promise<[editor: number, bare: number]> {
  const { element, draw } = coverWithBareCanvas()
  const { requestAnimationFrame } = window
  const waiting: FrameRequestCallback[] = []
  window.requestAnimationFrame = next => waiting.push(next)
  const [shown, bare] = [app.diagrams.getEditor().element, element].map(each => each.getContext('2d')!)
  let step = 0
  const inEditor = () => {
    sights[kind](step++)
    for (const draw of waiting.splice(0)) draw(performance.now())
    shown.getImageData(0, 0, 1, 1)
  }
  const onBare = () => {
    draw()
    bare.getImageData(0, 0, 1, 1)
  }
  const times = await measureInTurns([inEditor, onBare], 39)
  window.requestAnimationFrame = requestAnimationFrame
  element.remove()
  return times as [number, number]
}

/** How long undoing the move of a class takes until it is shown, and drawing all anew on a bare canvas. */
export async function timeUndo(): Promise<[editor: number, bare: number]> {
  const { element, draw } = coverWithBareCanvas()
  const editor = app.diagrams.getEditor()
  const move = async () => {
    app.engine.moveViews(editor, [editor.diagram!.ownedViews[0]], 0, 8)
    await new Promise(resolve => setTimeout(resolve, 100))
  }
  const onBare = async () => {
    draw()
    await shown()
  }
  const times = await measureInTurns([() => run('edit:undo'), onBare], 25, move)
  element.remove()
  return times as [number, number]
}

/**
 * How long a project takes from its file's text until its diagram is shown, beside parsing the same text and drawing the
 * same strokes on a bare canvas.
 */
export async function timeOpening(): Promise<[editor: number, bare: number]> {
  const { element, draw } = coverWithBareCanvas()
  const { _id } = app.diagrams.getCurrentDiagram()!
  const text = app.repository.writeObject(app.project.getProject())
  const open = async () => {
    app.project.loadFromJson(text)
    app.diagrams.setCurrentDiagram(app.repository.get(_id))
    await shown()
  }
  const onBare = async () => {
    JSON.parse(text)
    draw()
    await shown()
  }
  const times = await measureInTurns([open, onBare], 5)
  element.remove()
  return times as [number, number]
}
