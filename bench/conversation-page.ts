/** Runs in the program's window: a long conversation, and how long everything takes to answer there. */
import { makeLargeConversation } from '../test/support/large-conversation.js'
import { writeOn } from '../test/support/sheet.js'
import { measure } from './measure.js'

export { run, takeTimes, watchFrames, watchMouse } from './editing-page.js'

function open(messages: number) {
  const project = writeOn('UMLSequenceDiagram', ...makeLargeConversation(messages))
  app.project.loadFromJson(project)
  app.diagrams.setCurrentDiagram(app.repository.get(project.ownedElements.at(-1)._id))
  return app.diagrams.getEditor()
}

/** Answers where a lifeline and a message can be held, in the window. */
export function openConversation(messages: number): { lifeline: number[]; message: number[] } {
  const { element, diagram } = open(messages)
  const { x, y } = element.getBoundingClientRect()
  const views = diagram!.ownedViews as any[]
  const [from, to] = views.find(view => view.activation).points.points
  return { lifeline: [x + 60, y + 60], message: [x + (from.x + to.x) / 2, y + from.y] }
}

/** How long it takes to put everything in its place. */
export function timeLayout(messages: number): Promise<number> {
  const { diagram, canvas } = open(messages)
  return measure(() => diagram!.arrangeDiagram(canvas))
}
