/*
 * Routes each style change to the engine. A field with an entry in the table goes to its own
 * engine method, along with the current editor; any other is set as a plain property, without the
 * editor.
 */
import type { View } from '../core/views/view.js'
import { guarded } from '../utils/guarded.js'

/** Fields that the engine changes in a way of their own. */
const operations: Record<string, (...values: [editor: any, views: View[], value: any]) => void> = {
  'font.face': (...values) => app.engine.setFontFace(...values),
  'font.size': (editor, views, size) => app.engine.setFontSize(editor, views, Number.parseInt(size, 10)),
  // `app` is looked up inside the arrow function, so only when a change arrives and not when this
  // module loads.
  fillColor: (...values) => app.engine.setFillColor(...values),
  lineColor: (...values) => app.engine.setLineColor(...values),
  fontColor: (...values) => app.engine.setFontColor(...values),
  lineStyle: (...values) => app.engine.setLineStyle(...values),
  autoResize: (...values) => app.engine.setAutoResize(...values),
}

export function setupStyleEditor(): void {
  const change = (views: View[], field: string, value: any) => {
    const operation = operations[field]
    if (operation) operation(app.diagrams.getEditor(), views, value)
    else app.engine.setElemsProperty(views, field, value)
  }
  app.styleEditor.on('styleChanged', guarded(change))
}
