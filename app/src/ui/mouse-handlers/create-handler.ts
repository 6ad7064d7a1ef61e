import type { Canvas } from '../../core/graphics/canvas.js'
import { Point } from '../../core/graphics/point.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { diagramPoint, MOUSE_BUTTON1, type MouseEvent } from './gestures.js'
import { Handler } from './handler.js'

type Callback = (id: string, editor: DiagramEditor, x1: number, y1: number, x2: number, y2: number) => void

/** Lets the user draw the outline of something new, and hands its two corners to the callback. */
export class CreateHandler extends Handler {
  leftPressed = false
  f1 = new Point(0, 0)
  f2 = new Point(0, 0)

  constructor(
    readonly id: string,
    /** 'rect', 'line' or 'point' */
    readonly skeletonKind: string,
    readonly callback?: Callback | null,
  ) {
    super()
  }

  mouseDown(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    if (e.button !== MOUSE_BUTTON1) return
    this.leftPressed = true
    this.f1 = diagramPoint(canvas, e.x, e.y, canvas.gridFactor)
    this.f2 = this.f1.copy()
    this.#draw(editor)
  }

  /** A rectangle grows in steps of the grid; a line ends wherever its target is. */
  mouseMove(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    if (!this.leftPressed) return
    editor.eraseRubberband()
    if (this.skeletonKind === 'rect') this.f2 = diagramPoint(canvas, e.x, e.y, canvas.gridFactor)
    if (this.skeletonKind === 'line' || this.skeletonKind === 'point')
      this.f2 = diagramPoint(canvas, e.x, e.y)
    this.f2.setPoint(Math.max(this.f2.x, 0), Math.max(this.f2.y, 0))
    this.#draw(editor)
  }

  mouseUp(editor: DiagramEditor, _canvas: Canvas, e: MouseEvent): void {
    if (e.button !== MOUSE_BUTTON1 || !this.leftPressed) return
    this.leftPressed = false
    editor.eraseRubberband()
    this.callback?.(this.id, editor, this.f1.x, this.f1.y, this.f2.x, this.f2.y)
  }

  #draw(editor: DiagramEditor): void {
    editor.drawRubberband(this.f1.x, this.f1.y, this.f2.x, this.f2.y, this.skeletonKind, true)
  }
}
