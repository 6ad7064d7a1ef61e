/** UML diagrams that are drawn in Node, in an open project. */
import { Canvas, type Diagram } from 'tessaly/core/core.js'
import { TestProject } from './project.js'
import { RecordingContext } from './recording-context.js'
import { write } from './sheet.js'

export const project = new TestProject()
const context = new RecordingContext()
export const canvas = new Canvas(context)

/** Opens a project with a diagram of these views, and arranges it until a grown size holds. */
export function open(...views: any[]): Diagram {
  const diagram = (project.manager.loadFromJson(write(...views)) as any).ownedElements.at(-1)
  settle(diagram)
  return diagram
}

export function settle(diagram: Diagram): void {
  for (let pass = 0; pass < 3; pass++) diagram.arrangeDiagram(canvas)
}

/** What the whole diagram paints, without arranging anything. */
export function painting(diagram: Diagram): string[] {
  context.take()
  diagram.paintDiagram(canvas)
  return context.take()
}

/** What a view paints of its own, without its sub-views. */
export function painted(view: any): string[] {
  context.take()
  view.assignStyleToCanvas(canvas)
  view.drawObject(canvas)
  return context.take()
}

/** What the shadow of a view paints. */
export function shaded(view: any): string[] {
  context.take()
  view.drawShadow(canvas)
  return context.take()
}

export const boxOf = ({ left, top, width, height }: any) => [left, top, width, height].join(' ')
