import type { Diagram } from '../core/diagram.js'
import type { Model } from '../core/model.js'
import type { View } from '../core/views/view.js'
import { currentDiagram, selectOnDiagram } from '../notation/picks.js'

/**
 * A new diagram is shown at once, and a new picture asks for its file. The explorer selects new elements; a view that came
 * without one, as a note or a frame does, is selected on the diagram.
 */
export function setupFactory(): void {
  app.factory.on('diagramCreated', (diagram: Diagram) => {
    app.diagrams.setCurrentDiagram(diagram)
    app.modelExplorer.select(diagram, true)
  })
  app.factory.on('elementCreated', (model: Model | null, view: View | null) => {
    const isChosen = view?.model && view.model === app.selections.getSelected()
    if (view && !model && !isChosen && view.getDiagram() === currentDiagram()) selectOnDiagram([view])
    if (view instanceof type.ImageView && !view.imageData)
      app.diagrams.emit('viewDoubleClicked', view, view.left, view.top)
  })
}
