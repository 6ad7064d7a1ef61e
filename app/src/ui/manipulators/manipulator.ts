import type { Canvas } from '../../core/graphics/canvas.js'
import { Point } from '../../core/graphics/point.js'
import type { View } from '../../core/views/view.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { diagramPoint, type MouseEvent } from '../mouse-handlers/gestures.js'

/**
 * Drags one selected view: a skeleton of it follows the pointer, and the release announces what has become of it. The
 * view itself doesn't change.
 */
export class Manipulator {
  dragged = false
  /** Where the drag began. */
  f1 = new Point(0, 0)
  /** Where it is, as far as the skeleton has followed. */
  f2 = new Point(0, 0)
  /** Where the pointer is. */
  pointer = new Point(0, 0)

  beginManipulate(_editor: DiagramEditor, _canvas: Canvas, _view: View, _x: number, _y: number): void {}
  drawSkeleton(_editor: DiagramEditor, _canvas: Canvas): void {}
  eraseSkeleton(_editor: DiagramEditor, _canvas: Canvas): void {}
  /** Takes the way that is wanted, and leaves in it the way that the skeleton went. */
  moveSkeleton(_editor: DiagramEditor, _canvas: Canvas, _view: View, _delta: Point): void {}
  endManipulate(_editor: DiagramEditor, _canvas: Canvas, _view: View, _dx: number, _dy: number): void {}

  mouseDown(editor: DiagramEditor, canvas: Canvas, view: View, e: MouseEvent): void {
    this.beginManipulate(editor, canvas, view, e.x, e.y)
    this.dragged = false
    this.f1 = diagramPoint(canvas, e.x, e.y)
    this.f2 = this.f1.copy()
    this.pointer = this.f1
  }

  mouseMove(editor: DiagramEditor, canvas: Canvas, view: View, e: MouseEvent): void {
    this.pointer = diagramPoint(canvas, e.x, e.y)
    const delta = this.pointer.copy()
    delta.subtract(this.f2)
    if (this.dragged) this.eraseSkeleton(editor, canvas)
    else if (delta.x !== 0 || delta.y !== 0) this.dragged = true
    this.moveSkeleton(editor, canvas, view, delta)
    this.f2.add(delta)
    if (this.dragged) this.drawSkeleton(editor, canvas)
  }

  mouseUp(editor: DiagramEditor, canvas: Canvas, view: View, _e: MouseEvent): void {
    if (this.dragged) this.eraseSkeleton(editor, canvas)
    this.endManipulate(editor, canvas, view, this.f2.x - this.f1.x, this.f2.y - this.f1.y)
  }

  hasMoved(): boolean {
    return this.f1.x !== this.f2.x || this.f1.y !== this.f2.y
  }
}
