/*
 * Sends changes made in the property editor to the engine.
 */
import { guarded } from '../utils/guarded.js'

export function setupPropertyEditor(): void {
  const { engine, propertyEditor } = app
  propertyEditor.on('propertyChanged', guarded(engine.setElemsProperty.bind(engine)))
}
