import type { Element } from '../core/element.js'
import { guarded } from '../utils/guarded.js'

export function setupPropertyEditor(): void {
  const change = (elements: Element[], field: string, value: unknown) => {
    app.engine.setElemsProperty(elements, field, value)
    app.diagrams.repaint()
  }
  app.propertyEditor.on('propertyChanged', guarded(change))
}
