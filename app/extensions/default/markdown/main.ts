/*
 * Creates the Markdown documentation panel, whose constructor connects it to the window.
 */
import { MarkdownPanel } from './markdown-panel.js'

export function init(): void {
  new MarkdownPanel()
}
