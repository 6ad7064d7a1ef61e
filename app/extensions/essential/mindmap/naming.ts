import type { NodeView } from 'tessaly/core/core.js'
import { NODE_GAP } from 'tessaly/notation/neighbours.js'
import { MMNodeView } from './elements.js'

/** Names an idea. Those below it make room for the lines of a long name. */
export function setName({ view, model, value }: any): void {
  const bottom = view.getBottom()
  app.engine.setProperty(model, 'name', value)
  const growth = view.getBottom() - bottom
  if (growth <= 0) return
  const editor = app.diagrams.getEditor()
  const isBelow = (each: unknown): each is NodeView => each instanceof MMNodeView && each.top >= bottom
  const below: NodeView[] = editor.diagram!.ownedViews.filter(isBelow).sort((a, b) => a.top - b.top)
  const pushed: NodeView[] = []
  for (const idea of below) {
    const isMet = (above: NodeView) =>
      above.left < idea.getRight() &&
      idea.left < above.getRight() &&
      idea.top < (above === view ? bottom : above.getBottom()) + growth + NODE_GAP
    if ([view, ...pushed].some(isMet)) pushed.push(idea)
  }
  if (pushed.length > 0) app.engine.moveViews(editor, pushed, 0, growth)
}
