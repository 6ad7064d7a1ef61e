import type { Diagram } from '../core/diagram.js'
import type { Model } from '../core/model.js'
import type { View } from '../core/views/view.js'
import { currentDiagram, selectOnDiagram } from '../notation/picks.js'

/** A new diagram is shown at once, what shows no element is selected where it was drawn, and a new picture asks for its file. */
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
