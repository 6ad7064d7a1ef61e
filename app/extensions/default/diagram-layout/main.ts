/*
 * Registers one command for automatic layout and one for each direction, all ending in `layOut`,
 * which arranges the current diagram, repaints it and scrolls back to the origin if nothing of it
 * is in sight.
 */
import { Coord, Diagram, type View } from 'tessaly/core/core.js'
import type { Separations } from 'tessaly/core/layout/layout.js'

const directions: Record<string, [name: string, direction: string]> = {
  'top-bottom': ['Top to Bottom', Diagram.LD_TB],
  'bottom-top': ['Bottom to Top', Diagram.LD_BT],
  'left-right': ['Left to Right', Diagram.LD_LR],
  'right-left': ['Right to Left', Diagram.LD_RL],
}

export function init(): void {
  // `layOut` itself is registered, so arguments given to this command become the direction and the
  // separations.
  app.commands.register('diagram-layout:auto', layOut, 'Layout: Auto')
  for (const [id, [name, direction]] of Object.entries(directions)) {
    const command = (separations?: Separations) => layOut(direction, separations)
    app.commands.register(`diagram-layout:${id}`, command, `Layout: ${name}`)
  }
}

/** Without a direction the diagram takes its own. */
function layOut(direction?: string, separations?: Separations): void {
  const { diagrams, engine } = app
  const diagram = diagrams.getCurrentDiagram()
  if (!diagram) return
  engine.layoutDiagram(diagrams.getEditor(), diagram, direction, separations)
  diagrams.repaint()
  const area = diagrams.getDiagramArea()
  // Hidden views don't count, or the user could be left looking at an empty area.
  const isInSight = (view: View) => view.visible && Coord.rectInRect(view.getBoundingBox(), area)
  if (!diagram.ownedViews.some(isInSight)) diagrams.getEditor().setOrigin(0, 0) // where the diagram begins now
}
