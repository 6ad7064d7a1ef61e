/** Runs in a page: a large diagram in the editor, and how long it takes to answer. */
import { Project } from 'tessaly/core/core.js'
import { Writer } from 'tessaly/core/writer.js'
import { open } from '../test/support/editor-stage.js'
import { makeLargeDiagram } from '../test/support/large-diagram.js'

/** Shows the large diagram from its upper left corner. */
export function openLargeDiagram(zoom: number): void {
  const project = new Project()
  const diagram = makeLargeDiagram()
  diagram._parent = project
  project.ownedElements.push(diagram)
  const writer = new Writer()
  project.save(writer)
  open('Box A 0,0')
  app.diagrams.closeAll()
  const { ownedElements } = app.project.loadFromJson(writer.current)
  app.diagrams.setZoomLevel(zoom)
  app.diagrams.setCurrentDiagram(ownedElements[0])
}

/** Ends when the next picture is on its way to the screen. */
const shown = () =>
  new Promise<void>(done => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => done()
    requestAnimationFrame(() => port2.postMessage(null))
  })

const times: number[] = []

/** From now on, keeps how long each press takes from its arrival until its picture is shown. */
export function watchPresses(): void {
  const keep = async ({ timeStamp }: Event) => {
    await shown()
    times.push(performance.now() - timeStamp)
  }
  window.addEventListener('mousedown', keep, true)
}

/** From now on, keeps how far the frames lie apart. */
export function watchFrames(): void {
  let last = performance.now()
  const next = (now: number) => {
    times.push(now - last)
    last = now
    requestAnimationFrame(next)
  }
  requestAnimationFrame(next)
}

/** The middle of the times kept, and the one that only a twentieth exceeds. */
export function takeTimes(): [middle: number, slow: number] {
  const sorted = times.splice(0).sort((a, b) => a - b)
  return [0.5, 0.95].map(part => sorted[Math.floor(part * sorted.length)]) as [number, number]
}

export async function deleteAll(): Promise<number> {
  const start = performance.now()
  app.diagrams.selectAll()
  const { selectedModels, selectedViews } = app.selections
  app.engine.deleteElements([...selectedModels], [...selectedViews])
  app.selections.deselectAll()
  await shown()
  return performance.now() - start
}
