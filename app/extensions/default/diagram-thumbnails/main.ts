/*
 * Creates the thumbnails view, whose constructor connects it to the application.
 */
import { Thumbnails } from './thumbnails.js'

export function init(): void {
  new Thumbnails()
}
