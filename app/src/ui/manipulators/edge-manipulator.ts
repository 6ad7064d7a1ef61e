/*
 * Lets the user reshape an edge by dragging a bend, a part of the line or an end. A press copies
 * the edge's points and settles what is held; each move then changes that copy, and the release
 * hands it to the editor as new points or as a reconnection to another view. Rectilinear and
 * rounded lines move whole parts so that their corners stay square, while the other styles move a
 * single point. The held index and the two point lists are shared by all steps, so a press has to
 * come before moves and the release.
 */
import type { Canvas } from '../../core/graphics/canvas.js'
import { isInside } from '../../core/graphics/coord.js'
import type { Point } from '../../core/graphics/point.js'
import { Points } from '../../core/graphics/points.js'
import { EdgeView, FreelineEdgeView } from '../../core/views/edge-view.js'
import { View } from '../../core/views/view.js'
import type { DiagramEditor } from '../diagram-editor.js'
import { CURSOR_DEFAULT, diagramPoint } from '../mouse-handlers/gestures.js'
import { dragOnGrid, fitToGrid } from './grid-fit.js'
import { Manipulator } from './manipulator.js'

// What is held of an edge.
export const SL_TAIL = 0
export const SL_HEAD = 1
/** A point between the ends, or a part of the line. */
export const SL_LINE = 2

/** Bends an edge and lets its ends go elsewhere. */
export class EdgeManipulator extends Manipulator {
  /**
   * The working copy that moves change and the rubber lines show; the edge itself is left alone
   * until the release.
   */
  points = new Points()
  /** The points at the press; both lists get every new point. */
  originPoints = new Points()
  style = EdgeView.LS_OBLIQUE
  /** The point that is held, or the first of the part that is; −1 for none. */
  selectedIndex = -1
  edgeSelectLocation = SL_LINE

  beginManipulate(_editor: DiagramEditor, canvas: Canvas, edge: EdgeView, x: number, y: number): void {
    const p = diagramPoint(canvas, x, y)
    this.points = edge.points.copy()
    this.style = edge.lineStyle
    this.selectedIndex = edge.selectedPoint(canvas, p)
    if (this.#isFreeform()) this.#grabFreeform(canvas, edge, p)
    // Counted after a freeform press may have inserted a point. On a line of two points pressed in
    // between, the new point has index 1 and the last is 2, so it counts as part of the line; with
    // the earlier count it would pass for the head.
    const last = this.points.count() - 1
    if (this.selectedIndex === 0) this.edgeSelectLocation = SL_TAIL
    else if (this.selectedIndex === last) this.edgeSelectLocation = SL_HEAD
    else this.edgeSelectLocation = SL_LINE
    // Comes after the ends are told apart, because index 0 now means the first part of the line
    // and not the tail.
    if (this.#isRectilinear() && this.selectedIndex < 0) this.selectedIndex = edge.containedIndex(canvas, p)
    // Copied last, so that it holds an inserted point and recentred ends too, and one index fits
    // both lists.
    this.originPoints = this.points.copy()
  }

  /** The line runs from middle to middle, as it will after the release; a press beside its points makes a new one. */
  #grabFreeform(canvas: Canvas, edge: EdgeView, p: Point): void {
    const { points, selectedIndex } = this
    const last = points.count() - 1
    // An end that is itself held stays where it was, as it is about to be dragged.
    if (edge.tail && selectedIndex !== 0) points.setPoint(0, edge.tail.getBoundingBox(canvas).getCenter())
    if (edge.head && selectedIndex !== last)
      points.setPoint(last, edge.head.getBoundingBox(canvas).getCenter())
    const part = edge.containedIndex(canvas, p)
    if (selectedIndex >= 0 || part < 0) return
    // Part n runs from point n to point n + 1, so the new point goes in at n + 1 and is held at
    // once.
    this.selectedIndex = part + 1
    points.insert(part + 1, p)
  }

  drawSkeleton(editor: DiagramEditor, _canvas: Canvas): void {
    editor.drawRubberlines(this.points)
  }

  eraseSkeleton(editor: DiagramEditor, _canvas: Canvas): void {
    editor.eraseRubberlines(this.points)
  }

  /**
   * Without a held point or part nothing moves. Otherwise `delta` is rewritten to the distance
   * that the grid allowed.
   */
  moveSkeleton(editor: DiagramEditor, canvas: Canvas, _edge: EdgeView, delta: Point): void {
    if (this.selectedIndex < 0) return
    if (this.#isRectilinear()) {
      this.#movePart(editor, canvas, delta)
      return
    }
    const p = this.points.getPoint(this.selectedIndex).copy()
    const atPress = this.originPoints.getPoint(this.selectedIndex)
    this.#moveX(canvas, p, atPress, delta)
    this.#moveY(canvas, p, atPress, delta)
    this.putPointBoundsOnCanvas(editor, p)
    this.points.setPoint(this.selectedIndex, p)
  }

  /** Moves a part of a rectilinear line across its direction, or an end with the part next to it. */
  #movePart(editor: DiagramEditor, canvas: Canvas, delta: Point): void {
    const { points, originPoints, selectedIndex, edgeSelectLocation } = this
    // The neighbour that moves along is the next point, but for the head, which has none after it,
    // the one before.
    const towards = edgeSelectLocation === SL_HEAD ? -1 : 1
    const p1 = points.getPoint(selectedIndex).copy()
    const p2 = points.getPoint(selectedIndex + towards).copy()
    const atPress1 = originPoints.getPoint(selectedIndex)
    const atPress2 = originPoints.getPoint(selectedIndex + towards)
    if (edgeSelectLocation === SL_LINE) {
      // Equal x means an upright part, which moves sideways only; a level part moves up or down
      // only.
      if (p1.x === p2.x) {
        this.#moveX(canvas, p1, atPress1, delta)
        p2.x = p1.x
      } else if (p1.y === p2.y) {
        this.#moveY(canvas, p1, atPress1, delta)
        p2.y = p1.y
      }
    } else {
      this.#moveX(canvas, p1, atPress1, delta)
      this.#moveY(canvas, p1, atPress1, delta)
      // The direction is read from the points at the press, since p1 has already moved and no
      // longer lines up with its neighbour.
      if (atPress1.x === atPress2.x) p2.x = p1.x
      if (atPress1.y === atPress2.y) p2.y = p1.y
    }
    // Must precede the writing below: it doubles points still in their old place and may raise the
    // held index, which is why that is read anew from the field.
    this.#keepEndsInPlace()
    this.putPointBoundsOnCanvas(editor, p1)
    this.putPointBoundsOnCanvas(editor, p2)
    this.points.setPoint(this.selectedIndex, p1)
    this.points.setPoint(this.selectedIndex + towards, p2)
  }

  /** Doubles an end that the moved part would take along. */
  #keepEndsInPlace(): void {
    const { selectedIndex, edgeSelectLocation } = this
    const count = this.points.count()
    const holdsLine = edgeSelectLocation === SL_LINE
    // Dragging the first part of (0,0), (100,0), (100,50) down by 20 doubles the tail and gives
    // (0,0), (0,20), (100,20), (100,50). The longer list no longer meets this condition, so
    // further moves add no more tails.
    if ((holdsLine && selectedIndex === 0) || (edgeSelectLocation === SL_HEAD && count === 2)) {
      this.#double(0)
      this.selectedIndex++
    } else if (
      (holdsLine && selectedIndex === count - 2) ||
      (edgeSelectLocation === SL_TAIL && count === 2)
    ) {
      this.#double(selectedIndex + 1)
    }
  }

  /**
   * Inserts into both lists, or the held index would name different points in them.
   */
  #double(index: number): void {
    const p = this.points.getPoint(index)
    this.points.insert(index, p.copy())
    this.originPoints.insert(index, p.copy())
  }

  endManipulate(editor: DiagramEditor, canvas: Canvas, edge: EdgeView, dx: number, dy: number): void {
    // A press without movement edits nothing, even if it has put a new point into the copy.
    if (dx !== 0 || dy !== 0) {
      if (this.#isRectilinear()) this.points.reduceOrthoLine()
      else this.points.reduceLine()
      const isTail = this.edgeSelectLocation === SL_TAIL
      const view =
        this.edgeSelectLocation === SL_LINE ? null : endAt(editor, canvas, edge, isTail, this.pointer)
      // An end dropped on nothing, or on the view it already belongs to, changes just the points.
      if (view && view !== (isTail ? edge.tail : edge.head)) {
        editor.reconnectEdge(edge, this.points, view, isTail)
      } else {
        editor.modifyEdge(edge, this.points)
      }
    }
    editor.setCursor(CURSOR_DEFAULT)
  }

  gridFitX(canvas: Canvas, x: number): number {
    return fitToGrid(canvas.gridFactor.width, x)
  }

  gridFitY(canvas: Canvas, y: number): number {
    return fitToGrid(canvas.gridFactor.height, y)
  }

  /**
   * Negative coordinates become 0; there is no limit to the right or below.
   */
  putPointBoundsOnCanvas(_editor: DiagramEditor, p: Point): void {
    p.setPoint(Math.max(p.x, 0), Math.max(p.y, 0))
  }

  /**
   * Changes both arguments: `p` gets the new place and `delta` the distance really covered. If a
   * drag of 7 from 100 ends at 105 on the grid, `delta.x` becomes 5.
   */
  #moveX(canvas: Canvas, p: Point, atPress: Point, delta: Point): void {
    const x = dragOnGrid(canvas.gridFactor.width, atPress.x, p.x + delta.x)
    delta.x = x - p.x
    p.x = x
  }

  #moveY(canvas: Canvas, p: Point, atPress: Point, delta: Point): void {
    const y = dragOnGrid(canvas.gridFactor.height, atPress.y, p.y + delta.y)
    delta.y = y - p.y
    p.y = y
  }

  #isRectilinear(): boolean {
    return this.style === EdgeView.LS_RECTILINEAR || this.style === EdgeView.LS_ROUNDRECT
  }

  /**
   * Neither square-cornered nor direct: the styles in which a press on the line may add a point.
   */
  #isFreeform(): boolean {
    return !this.#isRectilinear() && this.style !== EdgeView.LS_DIRECT
  }
}

/** What an end of the edge was dropped on. The edge itself lies there, too. */
function endAt(
  editor: DiagramEditor,
  canvas: Canvas,
  edge: EdgeView,
  isTail: boolean,
  { x, y }: Point,
): View | null {
  if (edge instanceof FreelineEdgeView) return null
  const { selectable } = edge
  // Keeps the search from finding the dragged edge itself; the former value comes back even if the
  // search throws.
  edge.selectable = View.SK_NO
  try {
    const found = edge.findEnd(editor.diagram!, canvas, x, y, isTail)
    const present = isTail ? edge.tail : edge.head
    return found && present && isJustBeside(canvas, present, found, x, y) ? present : found
  } finally {
    edge.selectable = selectable
  }
}

/** Whoever leads an end along the border of its view may get beside it, to what lies behind. */
const isJustBeside = (canvas: Canvas, view: View, behind: View, x: number, y: number) =>
  view.isOnHandles(canvas, x, y) && isInside(view.getBoundingBox(), behind.getBoundingBox())
