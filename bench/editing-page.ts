/** Runs in the program's window: a large class diagram, and how long everything takes to answer there. */
import { makeLargeClassDiagram } from '../test/support/large-class-diagram.js'
import { write } from '../test/support/sheet.js'

/** Answers where the upper left corner of the diagram lies in the window. */
export function openClasses(): { x: number; y: number } {
  const project = write(...makeLargeClassDiagram())
  app.project.loadFromJson(project)
  app.diagrams.setCurrentDiagram(app.repository.get(project.ownedElements.at(-1)._id))
  const { x, y } = app.diagrams.getEditor().element.getBoundingClientRect()
  return { x, y }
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
