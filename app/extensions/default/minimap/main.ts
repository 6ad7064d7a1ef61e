/*
 * Creates the minimap, whose constructor places and connects it.
 */
import { Minimap } from './minimap.js'

export function init(): void {
  new Minimap()
}
