/*
 * Renames an idea and moves the ones beneath it out of the way. The growth is measured first by
 * trying the name out, then the ideas to move are found, and only then are the name and positions
 * assigned in a single edit.
 */
import type { NodeView } from 'tessaly/core/core.js'
import { affectedBy } from 'tessaly/engine/affected-views.js'
import { measure } from 'tessaly/engine/consequences/consequences.js'
import { NODE_GAP } from 'tessaly/notation/sites.js'
import { MMNodeView } from './elements.js'

/** Names an idea. Those below it make room for the lines of a long name, in the same step of undo. */
export function setName({ view, model, value }: any): void {
  // A name that leaves the height alone or shrinks it moves nothing; ideas below are not pulled
  // up.
  const growth = growthWith(view, value)
  const pushed = growth > 0 ? pushedBy(view, growth) : []
  app.engine.edit('change property', builder => {
    builder.fieldAssign(model, 'name', value)
    for (const idea of pushed) builder.fieldAssign(idea, 'top', idea.top + growth)
  })
}

/** How much higher the name makes the idea. */
function growthWith(view: any, name: string): number {
  const { model, height } = view
  const before = model.name
  const editor = app.diagrams.getEditor()
  const rename = () => {
    model.name = name
    return () => (model.name = before)
  }
  // The trial rename returns a function that restores the old name, so the real edit can start
  // from the unchanged model.
  const differences = measure(affectedBy(editor.diagram, [view]), rename, editor)
  const grown = differences.find(({ elem, f }) => elem === view && f === 'height')
  return grown ? Number(grown.n) - height : 0
}

function pushedBy(view: NodeView, growth: number): NodeView[] {
  const bottom = view.getBottom()
  const isBelow = (each: unknown): each is NodeView => each instanceof MMNodeView && each.top >= bottom
  const below: NodeView[] = app.diagrams.getEditor().diagram!.ownedViews.filter(isBelow)
  const pushed: NodeView[] = []
  for (const idea of below.sort((a, b) => a.top - b.top)) {
    const isMet = (above: NodeView) =>
      above.left < idea.getRight() &&
      idea.left < above.getRight() &&
      idea.top < above.getBottom() + growth + NODE_GAP
    // Going from top to bottom lets a pushed idea push the next. The view's bottom edge and that
    // of a pushed idea both sink by the growth, so one test fits both: a bottom at 100 with growth
    // 15 meets anything above 115 plus the gap that overlaps it sideways.
    if ([view, ...pushed].some(isMet)) pushed.push(idea)
  }
  return pushed
}
