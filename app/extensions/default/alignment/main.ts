/*
 * Registers the commands that align, space, resize and restack the selected views of the current
 * diagram. An entry in the table pairs two names with a function that only computes changes;
 * `change` filters the selection, runs that function and has `recordChanges` write the result in
 * one edit. The two stacking commands bypass the table and share `reorder`, which moves views
 * within the diagram's own list.
 */
import { EdgeParasiticView, NodeParasiticView, NodeView, type View } from 'tessaly/core/core.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { sitsOnBorder } from 'tessaly/engine/affected-views.js'
import { registerMenuStates } from 'tessaly/notation/menu-states.js'
import { currentDiagram, selectedViews } from 'tessaly/notation/picks.js'
import { type Arrange, centered, each, spread } from './arrange.js'
import { recordChanges } from './contents.js'

/** Name of the command, name of the step in the undo history, and what it does with the selected nodes. */
const arrangements: Record<string, [name: string, operation: string, arrange: Arrange]> = {
  'align-left': ['Align Left', 'align left', each((_, { left }) => ({ left }))],
  'align-right': ['Align Right', 'align right', each(({ width }, { right }) => ({ left: right - width }))],
  'align-center': [
    'Align Center',
    'align middle',
    each(({ width }, { left, right }) => ({ left: centered(width, left, right) })),
  ],
  'align-top': ['Align Top', 'align top', each((_, { top }) => ({ top }))],
  'align-bottom': [
    'Align Bottom',
    'align bottom',
    each(({ height }, { bottom }) => ({ top: bottom - height })),
  ],
  'align-middle': [
    'Align Middle',
    'align middle',
    each(({ height }, { top, bottom }) => ({ top: centered(height, top, bottom) })),
  ],
  'space-equally-horizontally': [
    'Space Equally Horizontally',
    'space equally, horizontally',
    spread('left', 'width', 'right'),
  ],
  'space-equally-vertically': [
    'Space Equally Vertically',
    'space equally, vertically',
    spread('top', 'height', 'bottom'),
  ],
  'set-width-equally': ['Set Width Equally', 'set width equally', each((_, { width }) => ({ width }))],
  'set-height-equally': ['Set Height Equally', 'set height equally', each((_, { height }) => ({ height }))],
  'set-size-equally': [
    'Set Size Equally',
    'set size equally',
    each((_, { width, height }) => ({ width, height })),
  ],
}

export function init(): void {
  const { commands } = app
  commands.register('alignment:send-to-back', sendToBack, 'Alignment: Send To Back')
  commands.register('alignment:bring-to-front', bringToFront, 'Alignment: Bring To Front')
  // A new entry in the table is enough to get a command: its key becomes the part after
  // `alignment:`.
  for (const [id, [name, operation, arrange]] of Object.entries(arrangements)) {
    commands.register(`alignment:${id}`, () => change(operation, arrange), `Alignment: ${name}`)
  }
  registerMenuStates({ aboutViews: ['format.alignment'] })
}

/** Labels keep their place beside what they belong to. */
const isFree = (view: View): view is NodeView =>
  view instanceof NodeView && !(view instanceof NodeParasiticView) && !(view instanceof EdgeParasiticView)

/** Ports and parameters keep their places at the border of their host when that is arranged itself. */
const isAtBorderOf = (hosts: View[], view: NodeView) =>
  hosts.includes(view.containerView!) && sitsOnBorder(view)

function change(operation: string, arrange: Arrange): void {
  const diagram = currentDiagram()
  if (!diagram) return
  const views = selectedViews()
  // Labels, and border nodes whose host is selected too, are dropped before the arranging, so they
  // neither get a change nor count towards the extent that the others are aligned to.
  const changes = arrange(views.filter(isFree).filter(view => !isAtBorderOf(views, view)))
  // The changes were computed before the edit starts, from positions still untouched. An empty
  // map, as `spread` returns without free room, records nothing.
  app.engine.edit(operation, (builder: OperationBuilder) => recordChanges(builder, diagram, changes))
  app.diagrams.repaint()
}

/** Views that are drawn first lie at the back. The selected ones keep the order of their selection. */
function sendToBack(): void {
  // Each view goes to place 0 in turn, so the last one moved lies furthest back. For a selection
  // of A and B the reversal moves B first and then A, which leaves the list starting with A, B.
  reorder('send to back', selectedViews().reverse(), () => 0)
}

/**
 * No reversal here: A goes to the end, then B behind it, and the list ends with A, B.
 */
function bringToFront(): void {
  reorder('bring to front', selectedViews(), count => count - 1)
}

function reorder(operation: string, views: View[], position: (count: number) => number): void {
  const diagram = currentDiagram()
  if (!diagram) return
  app.engine.edit(operation, (builder: OperationBuilder) => {
    // Views nested in others are skipped, for the positions count in the diagram's own list.
    for (const view of views.filter(each => each._parent === diagram)) {
      builder.fieldReorder(diagram, 'ownedViews', view, position(diagram.ownedViews.length))
    }
  })
  app.diagrams.repaint()
}
