/*
 * Keeps the container that a drop would lead to, and a box drawn around it, up to date during a
 * drag. A gesture calls beginHandling, then a move method for each step, mouseUpHandling to erase
 * the box and endHandling last. Whoever drops the views reads containerView before endHandling
 * clears it.
 */
import type { Canvas } from '../../core/graphics/canvas.js'
import type { View } from '../../core/views/view.js'
import type { DiagramEditor } from '../diagram-editor.js'

/** While views are dragged, finds out and shows which container would take them in. */
export class ContainmentHandlingProxy {
  /** Null stands for the ground of the diagram. */
  containerView: View | null = null
  /**
   * While false, moves and releases pass without effect.
   */
  activated = true

  constructor(readonly editor: DiagramEditor) {}

  /**
   * View and model must both agree. A null target is refused, so the ground has to be handled
   * before asking.
   */
  canBeContainedAt(view: View | null, targetView: View | null): boolean {
    return (
      !!view?.model &&
      !!targetView?.model &&
      targetView.canContainView(view) &&
      targetView.model.canContain(view.model)
    )
  }

  canBeContainedAt2(views: View[], targetView: View | null): boolean {
    return views.every(view => this.canBeContainedAt(view, targetView))
  }

  beginHandling(_editor: DiagramEditor): void {
    this.activated = true
    this.containerView = null
  }

  mouseMoveHandling(editor: DiagramEditor, canvas: Canvas, view: View | null, targetView: View | null): void {
    this.mouseMoveHandling2(editor, canvas, view ? [view] : [], targetView)
  }

  /** A target that refuses leaves the views in the container where they are. */
  mouseMoveHandling2(editor: DiagramEditor, _canvas: Canvas, views: View[], targetView: View | null): void {
    // The fallback below needs a first view, and its container stands for all of them.
    if (!this.activated || views.length === 0) return
    if (this.containerView) editor.eraseContainingBox(this.containerView)
    const receiver = targetView?.getReceiver() ?? null
    // Over the ground nobody is asked.
    if (!receiver) this.containerView = null
    else this.containerView = this.canBeContainedAt2(views, receiver) ? receiver : views[0].containerView
    if (this.containerView) editor.drawContainingBox(this.containerView)
  }

  mouseUpHandling(editor: DiagramEditor, _canvas: Canvas): void {
    if (this.activated && this.containerView) editor.eraseContainingBox(this.containerView)
  }

  endHandling(_editor: DiagramEditor): void {
    this.activated = false
    this.containerView = null
  }
}
