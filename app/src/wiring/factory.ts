import type { Diagram } from '../core/diagram.js'
import type { Model } from '../core/model.js'
import type { View } from '../core/views/view.js'
import { currentDiagram, selectOnDiagram } from '../notation/picks.js'

/**
 * A new diagram is shown at once, and a new picture asks for its file. The explorer selects new elements; what shows none,
 * as a note, is selected on the diagram.
 */
export function setupFactory(): void {
  app.factory.on('diagramCreated', (diagram: Diagram) => {
    app.diagrams.setCurrentDiagram(diagram)
    app.modelExplorer.select(diagram, true)
  })
  app.factory.on('elementCreated', (_model: Model | null, view: View | null) => {
    if (view && !view.model && view.getDiagram() === currentDiagram()) selectOnDiagram(view)
    if (view instanceof type.ImageView && !view.imageData)
      app.diagrams.emit('viewDoubleClicked', view, view.left, view.top)
  })
}
