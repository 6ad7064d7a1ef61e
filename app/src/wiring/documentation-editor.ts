/*
 * Turns a text entered in the documentation editor into a change of the element's `documentation`
 * through the engine.
 */
import type { Element } from '../core/element.js'
import { guarded } from '../utils/guarded.js'

export function setupDocumentationEditor(): void {
  const change = (element: Element, text: string) => app.engine.setProperty(element, 'documentation', text)
  app.documentationEditor.on('documentationChanged', guarded(change))
}
