import type { Canvas } from '../../core/graphics/canvas.js'
import { Point } from '../../core/graphics/point.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { diagramPoint, MOUSE_BUTTON1, type MouseEvent } from './gestures.js'
import { Handler } from './handler.js'

export type DrawCallback = (
  id: string,
  editor: DiagramEditor,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  /** Where the pointer was pressed and released; the corners may lie beside it, on the grid. */
  pressed: Point,
  released: Point,
) => void

/** Lets the user draw the outline of something new, and hands its two corners to the callback. */
export class CreateHandler extends Handler {
  leftPressed = false
  f1 = new Point(0, 0)
  f2 = new Point(0, 0)
  #pressed = new Point(0, 0)
  #released = new Point(0, 0)

  constructor(
    readonly id: string,
    /** 'rect', 'line' or 'point' */
    readonly skeletonKind: string,
    readonly callback?: DrawCallback | null,
  ) {
    super()
  }

  mouseDown(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    if (e.button !== MOUSE_BUTTON1) return
    this.leftPressed = true
    this.#pressed = this.#released = diagramPoint(canvas, e.x, e.y)
    this.f1 = diagramPoint(canvas, e.x, e.y, canvas.gridFactor)
    this.f2 = this.f1.copy()
    this.#draw(editor)
  }

  /** A rectangle grows in steps of the grid; a line ends wherever its target is. */
  mouseMove(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    if (!this.leftPressed) return
    editor.eraseRubberband()
    this.#released = withinDiagram(diagramPoint(canvas, e.x, e.y))
    if (this.skeletonKind === 'rect')
      this.f2 = withinDiagram(diagramPoint(canvas, e.x, e.y, canvas.gridFactor))
    if (this.skeletonKind === 'line' || this.skeletonKind === 'point') this.f2 = this.#released
    this.#draw(editor)
  }

  mouseUp(editor: DiagramEditor, _canvas: Canvas, e: MouseEvent): void {
    if (e.button !== MOUSE_BUTTON1 || !this.leftPressed) return
    this.leftPressed = false
    editor.eraseRubberband()
    const { f1, f2 } = this
    this.callback?.(this.id, editor, f1.x, f1.y, f2.x, f2.y, this.#pressed, this.#released)
  }

  cancel(): void {
    this.leftPressed = false
  }

  #draw(editor: DiagramEditor): void {
    editor.drawRubberband(this.f1.x, this.f1.y, this.f2.x, this.f2.y, this.skeletonKind, true)
  }
}

const withinDiagram = ({ x, y }: Point) => new Point(Math.max(x, 0), Math.max(y, 0))
