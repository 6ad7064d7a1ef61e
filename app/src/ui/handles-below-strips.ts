import type { DiagramEditor } from './diagram-editor.js'
import { pointerOn } from './mouse-handlers/gestures.js'
import { cursorAt } from './mouse-handlers/manipulatable-notifier.js'

/** The strips that resize the panels reach over the canvas. They give way to the handles that are drawn below them. */
export function letHandlesThrough(editor: DiagramEditor): void {
  const { element, canvas } = editor
  let strip: HTMLElement | null = null

  const isOnHandle = (event: MouseEvent) =>
    document.elementsFromPoint(event.clientX, event.clientY).includes(element) &&
    cursorAt(canvas, editor.diagram?.selectedViews ?? [], pointerOn(element, event)) !== undefined

  const pass = (event: MouseEvent) => {
    const target = event.target as HTMLElement
    if (target.role === 'separator') strip = target
    if (strip && event.buttons === 0) strip.style.pointerEvents = isOnHandle(event) ? 'none' : ''
  }
  window.addEventListener('mousemove', pass, true)
}
