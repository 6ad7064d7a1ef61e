import type { Canvas } from '../../core/graphics/canvas.js'
import type { DiagramEditor } from '../diagram-editor.js'
import type { MouseEvent } from './gestures.js'

/** A tool for the canvas. One is active at a time and gets all gestures that the editor doesn't need for itself. */
export class Handler {
  mouseDown(_editor: DiagramEditor, _canvas: Canvas, _e: MouseEvent): void {}
  mouseMove(_editor: DiagramEditor, _canvas: Canvas, _e: MouseEvent): void {}
  mouseUp(_editor: DiagramEditor, _canvas: Canvas, _e: MouseEvent): void {}
  /** Ends a gesture before its release, which won't come. Tools of extensions may do without. */
  cancel?(_editor: DiagramEditor): void {}
}
