/*
 * Turns the pointer's way into a new box for a node and, at the release, into one move or resize.
 * beginManipulate reads the node's limits and box at the press; after that moveSkeleton changes
 * just left, top, right and bottom, and the node keeps its place until endManipulate. Each step
 * writes back into delta how far the sides went on the grid, and the base class counts on that for
 * the next step. The container for a drop comes from the editor's containmentHandlingProxy.
 */
import type { Canvas } from '../../core/graphics/canvas.js'
import { CT_ELSE } from '../../core/graphics/graphic-utils.js'
import type { Point } from '../../core/graphics/point.js'
import { Rect } from '../../core/graphics/rect.js'
import { NodeView } from '../../core/views/node-view.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { CURSOR_DEFAULT } from '../mouse-handlers/gestures.js'
import { dragOnGrid, fitToGrid } from './grid-fit.js'
import { type Handle, handleAt, liveHandles } from './handles.js'
import { Manipulator } from './manipulator.js'

/** Moves a node by its body and resizes it by its handles. */
export class NodeManipulator extends Manipulator {
  minX = 0
  minY = 0
  sizable = NodeView.SZ_NONE
  movable = NodeView.MM_NONE
  // The skeleton.
  left = 0
  top = 0
  right = 0
  bottom = 0
  /**
   * The box at the press. dragOnGrid measures from here on every step, so a side can rest off the
   * grid until it passes the next line.
   */
  originRect = new Rect(0, 0, 0, 0)
  /** The smallest box that a handle can lead to. */
  minRect = new Rect(0, 0, 0, 0)
  /** The handle that is held, `CT_ELSE` for the body. */
  selectedPtType = CT_ELSE
  /**
   * Its x and y say which sides follow the pointer; undefined moves the whole box.
   */
  #handle: Handle | undefined

  beginManipulate(editor: DiagramEditor, canvas: Canvas, node: NodeView, x: number, y: number): void {
    this.minX = node.minWidth
    this.minY = node.minHeight
    this.sizable = node.getSizing()
    this.movable = node.movable
    this.originRect = node.getHandleBox()
    const { x1, y1, x2, y2 } = this.originRect
    Object.assign(this, { left: x1, top: y1, right: x2, bottom: y2 })
    // Needs sizable from above. A node that can't be resized has no entry in liveHandles, so no
    // handle is found and the press takes the body.
    this.#handle = handleAt(canvas, node, x, y, liveHandles[this.sizable])
    this.selectedPtType = this.#handle?.type ?? CT_ELSE
    // Both end pixels count: for a box from 10 to 59 and a least width of 20, the left side may go
    // up to 40 (59 − 20 + 1) and the right side down to 29 (10 + 20 − 1).
    this.minRect = new Rect(x2 - this.minX + 1, y2 - this.minY + 1, x1 + this.minX - 1, y1 + this.minY - 1)
    editor.setCursor(this.#handle?.cursor ?? CURSOR_DEFAULT)
  }

  drawSkeleton(editor: DiagramEditor, _canvas: Canvas): void {
    if (this.#canChange()) editor.drawRubberband(this.left, this.top, this.right, this.bottom)
  }

  eraseSkeleton(editor: DiagramEditor, _canvas: Canvas): void {
    if (this.#canChange()) editor.eraseRubberband()
  }

  /**
   * A corner handle moves one side on each axis. The remainder that the grid holds back isn't
   * lost: with a grid of 10 and left at 23, a way of 4 gives delta 0, and a further 4 arrives as
   * 8, which leads to 31 and so to 30.
   */
  moveSkeleton(editor: DiagramEditor, canvas: Canvas, node: NodeView, delta: Point): void {
    const { movable } = this
    if (this.#handle) {
      const { x, y } = this.#handle
      if (x < 0) this.resizeSkeletonLeft(canvas, delta)
      if (x > 0) this.resizeSkeletonRight(canvas, delta)
      if (y < 0) this.resizeSkeletonTop(canvas, delta)
      if (y > 0) this.resizeSkeletonBottom(canvas, delta)
    } else {
      if (movable === NodeView.MM_HORZ || movable === NodeView.MM_FREE) this.moveSkeletonHorz(canvas, delta)
      if (movable === NodeView.MM_VERT || movable === NodeView.MM_FREE) this.moveSkeletonVert(canvas, delta)
    }
    this.restrictNode(this.getPermittedRegion(editor, canvas, node))
  }

  /**
   * Runs at every release, even without a drag.
   */
  endManipulate(editor: DiagramEditor, canvas: Canvas, node: NodeView, _dx: number, _dy: number): void {
    if (this.#canChange()) {
      this.restrictNode(this.getPermittedRegion(editor, canvas, node))
      if (this.#handle) editor.resizeNode(node, this.left, this.top, this.right, this.bottom)
      else this.#drop(editor, node)
    }
    editor.setCursor(CURSOR_DEFAULT)
  }

  #drop(editor: DiagramEditor, node: NodeView): void {
    const { movable } = this
    // Measured from the node itself; an axis on which it may not move counts as 0, so a fixed node
    // ends at the return below.
    const dx = movable === NodeView.MM_HORZ || movable === NodeView.MM_FREE ? this.left - node.left : 0
    const dy = movable === NodeView.MM_VERT || movable === NodeView.MM_FREE ? this.top - node.top : 0
    if (dx === 0 && dy === 0) return
    // Must be read before the proxy's endHandling, which sets it to null. Null is a real
    // destination here, the ground.
    const { containerView } = editor.containmentHandlingProxy
    if (node.containerChangeable && node.containerView !== containerView) {
      editor.changeViewContainer(node, dx, dy, containerView)
    } else {
      editor.moveView(node, dx, dy)
    }
  }

  gridFitX(canvas: Canvas, x: number): number {
    return fitToGrid(canvas.gridFactor.width, x)
  }

  gridFitY(canvas: Canvas, y: number): number {
    return fitToGrid(canvas.gridFactor.height, y)
  }

  resizeSkeletonLeft(canvas: Canvas, delta: Point): void {
    const wanted = this.left + delta.x
    const { width } = canvas.gridFactor
    const left = wanted >= this.minRect.x1 ? this.minRect.x1 : dragOnGrid(width, this.originRect.x1, wanted)
    delta.x = left - this.left
    this.left = left
  }

  resizeSkeletonTop(canvas: Canvas, delta: Point): void {
    const wanted = this.top + delta.y
    const { height } = canvas.gridFactor
    const top = wanted >= this.minRect.y1 ? this.minRect.y1 : dragOnGrid(height, this.originRect.y1, wanted)
    delta.y = top - this.top
    this.top = top
  }

  resizeSkeletonRight(canvas: Canvas, delta: Point): void {
    const wanted = this.right + delta.x
    // The grid line counts too, since rounding towards zero makes the box smaller: with the least
    // right side at 33 and a grid of 10, 38 would fall to 30, so 33 is taken. The left side needs
    // no such test, because rounding there widens the box.
    const isLeast = Math.min(wanted, this.gridFitX(canvas, wanted)) <= this.minRect.x2
    const right = isLeast ? this.minRect.x2 : dragOnGrid(canvas.gridFactor.width, this.originRect.x2, wanted)
    delta.x = right - this.right
    this.right = right
  }

  resizeSkeletonBottom(canvas: Canvas, delta: Point): void {
    const wanted = this.bottom + delta.y
    const isLeast = Math.min(wanted, this.gridFitY(canvas, wanted)) <= this.minRect.y2
    const bottom = isLeast
      ? this.minRect.y2
      : dragOnGrid(canvas.gridFactor.height, this.originRect.y2, wanted)
    delta.y = bottom - this.bottom
    this.bottom = bottom
  }

  moveSkeletonHorz(canvas: Canvas, delta: Point): void {
    const left = dragOnGrid(canvas.gridFactor.width, this.originRect.x1, this.left + delta.x)
    delta.x = left - this.left
    this.left = left
    // Follows from left instead of being fitted to the grid by itself, so the two sides can't be
    // rounded differently.
    this.right = left + this.originRect.getWidth()
  }

  moveSkeletonVert(canvas: Canvas, delta: Point): void {
    const top = dragOnGrid(canvas.gridFactor.height, this.originRect.y1, this.top + delta.y)
    delta.y = top - this.top
    this.top = top
    this.bottom = top + this.originRect.getHeight()
  }

  /** Diagrams have no end on the right and below. */
  getPermittedRegion(_editor: DiagramEditor, _canvas: Canvas, _node: NodeView): Rect {
    return new Rect(0, 0, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY)
  }

  /**
   * Looks just at the upper left limit. A body at −4 to 46 is pushed to 0 to 50; with a handle
   * held, the right side stays at 46 and the box gets narrower.
   */
  restrictNode({ x1, y1 }: Rect): void {
    const [missingX, missingY] = [Math.max(x1 - this.left, 0), Math.max(y1 - this.top, 0)]
    this.left += missingX
    this.top += missingY
    if (this.#handle) return
    this.right += missingX
    this.bottom += missingY
  }

  #canChange(): boolean {
    return this.movable !== NodeView.MM_NONE || this.sizable !== NodeView.SZ_NONE
  }
}
