import { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { Point } from '../core/graphics/point.js'
import type { Model } from '../core/model.js'
import { NodeView } from '../core/views/node-view.js'
import { guarded } from '../utils/guarded.js'

interface Drag {
  source: Element
  target: Element
  accept?: boolean
}

interface DragOnDiagram {
  source: Model
  diagram: Diagram
  accept?: boolean
  /** In page pixels. */
  x: number
  y: number
}

/** What the user selects, opens and drags in the tree of elements. */
export function setupModelExplorer(): void {
  const { modelExplorer, selections, diagrams } = app
  const on = (event: string, listener: (value: any) => void) => modelExplorer.on(event, guarded(listener))
  on('selected', (element: Element) => selections.select([element], []))
  on('doubleClicked', (element: Element) => {
    if (element instanceof Diagram) diagrams.setCurrentDiagram(element)
  })
  on('renaming', () => app.propertyEditor.edit('name'))
  on('dragOver', (drag: Drag) => (drag.accept = newFieldOf(drag) !== null))
  on('drop', (drag: Drag) => {
    const field = newFieldOf(drag)
    if (!field) return
    app.engine.relocate(drag.source, drag.target, field)
    modelExplorer.select(app.repository.get(drag.source._id), true)
  })
  on('dragOverDiagram', (drag: DragOnDiagram) => (drag.accept = drag.diagram.canAcceptModel(drag.source)))
  on('dropOnDiagram', dropOnDiagram)
}

/** An element keeps its role with a new owner: it goes into the field of the same name. Null when it can't. */
function newFieldOf({ source, target }: Drag): string | null {
  const field = source.getParentField()
  return field && (target as any)[field] && target.canContain(source) ? field : null
}

function dropOnDiagram({ source: model, diagram, x, y }: DragOnDiagram): void {
  if (!diagram.canAcceptModel(model)) return
  const { diagrams, modelExplorer } = app
  modelExplorer.select(model) // it may have been dragged without a click
  const editor = diagrams.getEditor()
  const point = editor.convertPosition(new Point(x, y))
  const containerView = diagram.getViewAt(editor.canvas, point.x, point.y, true, NodeView)
  const hidden = containerView?.find(view => view.model === model && !view.visible && view.canHide())
  if (hidden) app.engine.setProperty(hidden, 'visible', true)
  else app.factory.createViewOf({ diagram, editor, x: point.x, y: point.y, model, containerView })
  diagrams.repaint()
}
