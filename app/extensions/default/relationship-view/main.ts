/*
 * Puts the relationship view into the application when init is called.
 */
import { RelationshipView } from './relationship-view.js'

export function init(): void {
  new RelationshipView()
}
