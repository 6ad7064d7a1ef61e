/*
 * Runs the selection gestures as a small state machine. The press finds the view, changes the
 * selection and sets the mode; moves and the release act by that mode, and the release resets it.
 * A single view is left to its manipulator, while a group is dragged here as an outline whose way
 * is g2 − g1. In both cases the containment proxy, shared through the editor, holds the container
 * for the drop and is shut down after the drop has read it.
 */
import type { Diagram } from '../../core/diagram.js'
import type { Canvas } from '../../core/graphics/canvas.js'
import { distance, normalizeRect2, sharedArea } from '../../core/graphics/coord.js'
import { CT_ELSE } from '../../core/graphics/graphic-utils.js'
import { Point } from '../../core/graphics/point.js'
import { Rect } from '../../core/graphics/rect.js'
import { EdgeView } from '../../core/views/edge-view.js'
import { NodeView } from '../../core/views/node-view.js'
import type { View } from '../../core/views/view.js'
import { leadersOf, withAttached } from '../../engine/affected-views.js'
import type { DiagramEditor } from '../diagram-editor.js'
import type { Manipulator } from '../manipulators/manipulator.js'
import { NodeManipulator } from '../manipulators/node-manipulator.js'
import {
  CLICK_DISTANCE,
  CURSOR_DEFAULT,
  diagramPoint,
  MOUSE_BUTTON1,
  MOUSE_BUTTON3,
  type MouseEvent,
} from './gestures.js'
import { Handler } from './handler.js'
import { ManipulatableNotifier } from './manipulatable-notifier.js'
import { ManipulatorBinder } from './manipulator-binder.js'

// What the gesture under way does.
export const SM_NONE = 0
/**
 * Also begins on the ground of a view; a release close by then counts as a click on it.
 */
export const SM_SELECT_AREA = 1
export const SM_INDIVIDUAL = 2
/**
 * Shift has changed the selection at the press already; moves and the release add nothing.
 */
export const SM_ADDITIONAL = 3
export const SM_GROUPING = 4

/** Selects views and drags them: one by its manipulator, several as one outline. */
export class SelectHandler extends Handler {
  mode = SM_NONE
  /** Where the gesture began and where it is. */
  f1 = new Point(0, 0)
  f2 = new Point(0, 0)
  /** The same on the grid. */
  g1 = new Point(0, 0)
  /**
   * Advances by the steps that the outline really took, which may be shorter than the pointer's.
   */
  g2 = new Point(0, 0)
  view: View | null = null
  manipulator: Manipulator | null = null
  /**
   * Concerns groups; a single view's manipulator has its own flag.
   */
  dragged = false
  /** The outline of a dragged group. */
  boundingBox = new Rect(0, 0, 0, 0)
  manipulatorBinder = new ManipulatorBinder()
  manipulatableNotifier = new ManipulatableNotifier()
  /** All that a drag takes along, gathered with its first step: it may be thousands. */
  #moving: ReadonlySet<View> | null = null
  /** Of a dragged group, those that decide on a container. */
  #leaders: View[] = []

  mouseDown(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    const diagram = editor.diagram!
    this.f1 = diagramPoint(canvas, e.x, e.y)
    this.f2 = this.f1.copy()
    this.g1 = diagramPoint(canvas, e.x, e.y, canvas.gridFactor)
    this.g2 = this.g1.copy()
    this.dragged = false
    this.mode = SM_NONE
    // Must be dropped here, since #findTarget fills it just when it is null and would otherwise
    // leave out the views of the last drag.
    this.#moving = null
    const [selected, another] = diagram.selectedViews
    // The handles of the one selected view lie outside its box, where another view or the ground
    // would be found, so they are tried first.
    this.view =
      !another && this.isPointInSelectionLine(canvas, selected, e.x, e.y)
        ? selected
        : diagram.getViewAt(canvas, this.f1.x, this.f1.y)
    if (e.button === MOUSE_BUTTON1) this.#pressLeft(editor, canvas, e)
    else if (e.button === MOUSE_BUTTON3) this.#pressRight(editor)
  }

  #pressLeft(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    const diagram = editor.diagram!
    const { view } = this
    // Pressing the ground of a view in a selected group drags the group instead of opening an
    // area.
    const isInGroup = view?.selected && diagram.selectedViews.length > 1
    if (!view || (view.isGroundAt(this.f1.x, this.f1.y) && !isInGroup)) {
      this.mode = SM_SELECT_AREA
      this.#drawArea(editor)
      return
    }
    this.#pickView(editor, view, e)
    if (e.shiftDown) {
      // When Shift has just taken away the last selected view, the mode stays SM_NONE.
      if (diagram.selectedViews.length > 0) this.mode = SM_ADDITIONAL
      return
    }
    // Read after #pickView, which may have changed the selection.
    const { selectedViews } = diagram
    if (selectedViews.length === 1) this.#grabView(editor, canvas, view, e)
    if (selectedViews.length > 1) this.#grabGroup(editor, canvas, selectedViews)
  }

  #pickView(editor: DiagramEditor, view: View, { shiftDown }: MouseEvent): void {
    if (!shiftDown) {
      // A selected view leaves the selection as it is, so that a group can be dragged by any of
      // its views. #dropGroup narrows it to one if no drag follows.
      if (!view.selected) editor.selectView(view)
    } else if (view.selected) editor.deselectView(view)
    else editor.selectAdditionalView(view)
  }

  #grabView(editor: DiagramEditor, canvas: Canvas, view: View, e: MouseEvent): void {
    this.mode = SM_INDIVIDUAL
    this.manipulator = this.manipulatorBinder.bind(view)
    // Has to come before #dragsBody, which asks for the handle that this call finds.
    this.manipulator?.mouseDown(editor, canvas, view, e)
    const proxy = editor.containmentHandlingProxy
    if (view.containerChangeable && this.#dragsBody()) proxy.beginHandling(editor)
    else proxy.endHandling(editor)
  }

  #grabGroup(editor: DiagramEditor, canvas: Canvas, views: View[]): void {
    this.mode = SM_GROUPING
    this.boundingBox = editor.diagram!.getSelectedBoundingBox(canvas)
    const leaders = (this.#leaders = ownedAmong(views))
    const proxy = editor.containmentHandlingProxy
    // The length is tested because every() is true for an empty list, and a group without leaders
    // has nobody to decide on a container.
    const mayChange = leaders.length > 0 && leaders.every(each => each.containerChangeable)
    if (mayChange && this.hasTheSameContainerView(leaders)) proxy.beginHandling(editor)
    else proxy.endHandling(editor)
  }

  /** Settles what a context menu is about. */
  #pressRight(editor: DiagramEditor): void {
    if (this.view) {
      // A selected view keeps the whole selection, so the menu can be about a group.
      if (!this.view.selected) editor.selectView(this.view)
      return
    }
    const { x, y } = this.f1
    editor.diagram!.deselectAll()
    editor.selectArea(x, y, x, y)
  }

  mouseMove(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    if (!e.leftButtonDown) {
      this.manipulatableNotifier.mouseMove(editor, canvas, e)
      return
    }
    const p = diagramPoint(canvas, e.x, e.y)
    if (this.mode === SM_SELECT_AREA) {
      editor.eraseRubberband()
      this.f2.setPoint(Math.max(p.x, 0), Math.max(p.y, 0))
      this.#drawArea(editor)
    } else if (this.mode === SM_GROUPING) {
      this.#dragGroup(editor, canvas, p, diagramPoint(canvas, e.x, e.y, canvas.gridFactor))
    } else if (this.mode === SM_INDIVIDUAL && this.view) {
      this.#dragView(editor, canvas, this.view, p, e)
    }
  }

  #dragGroup(editor: DiagramEditor, canvas: Canvas, p: Point, onGrid: Point): void {
    const { f1, g2, boundingBox } = this
    // Until the drag has begun, a move within the same diagram point is ignored; afterwards,
    // coming back to the start counts as a step like any other.
    if (!this.dragged && p.x === f1.x && p.y === f1.y) return
    this.dragged = true
    // The outline stops at 0. With g2.x at 40, the pointer at 20 and the outline beginning at 12,
    // the step is −12, not −20; g2.x becomes 28, and a pointer back at 40 returns the outline to
    // 12.
    const dx = Math.max(onGrid.x - g2.x, -boundingBox.x1)
    const dy = Math.max(onGrid.y - g2.y, -boundingBox.y1)
    const step = new Point(dx, dy)
    g2.add(step)
    boundingBox.add(step)
    const { x1, y1, x2, y2 } = boundingBox
    editor.eraseRubberband()
    editor.drawRubberband(x1, y1, x2, y2)
    const proxy = editor.containmentHandlingProxy
    if (!proxy.activated) return
    const { selectedViews } = editor.diagram!
    const views = this.#leaders
    // Exists, because #grabGroup activates the proxy just for a group with leaders.
    const [{ containerView }] = views
    const target = this.#findTarget(editor.diagram!, canvas, selectedViews, containerView, p)
    // The pointer may be over a container that part of the group would miss; the views then keep
    // the one they have.
    const isBelowAll = !target || this.#wouldLieOn(target.getReceiver(), views)
    proxy.mouseMoveHandling2(editor, canvas, views, isBelowAll ? target : containerView)
  }

  /** Whether each of the dragged views would come to lie on the other one, at least in part. */
  #wouldLieOn(below: View, dragged: View[]): boolean {
    // The views stay in place until the drop, so the other box is shifted back instead of each of
    // them forward: after a way of 30, a box from 100 to 200 is compared as 70 to 170. The copy
    // keeps subtract from moving the real one.
    const area = below.getBoundingBox().copy()
    area.subtract(new Point(this.g2.x - this.g1.x, this.g2.y - this.g1.y))
    return dragged.every(view => sharedArea(view.getBoundingBox(), area) > 0)
  }

  #dragView(editor: DiagramEditor, canvas: Canvas, view: View, p: Point, e: MouseEvent): void {
    const { manipulator } = this
    // Goes first, as hasMoved below depends on how far the skeleton has followed. While the grid
    // holds it at its start, no container is looked for.
    manipulator?.mouseMove(editor, canvas, view, e)
    if (view.containerChangeable && this.#dragsBody() && manipulator?.hasMoved()) {
      const target = this.#findTarget(editor.diagram!, canvas, [view], view.containerView, p)
      editor.containmentHandlingProxy.mouseMoveHandling(editor, canvas, view, target)
    }
  }

  /**
   * What lies under the pointer, but for the dragged views with all that they take along. Where nothing else does, their
   * old place still stands for their container: a lane may hang below its pool.
   */
  #findTarget(
    diagram: Diagram,
    canvas: Canvas,
    dragged: View[],
    containerView: View | null,
    { x, y }: Point,
  ): View | null {
    // The dragged views are the same for the whole gesture, so the set of the first step stays
    // valid.
    this.#moving ??= withAttached(diagram, dragged)
    const target = diagram.getViewAt(canvas, x, y, false, null, this.#moving)
    // The second search includes the dragged views; null from it means the ground.
    return target ?? (diagram.getViewAt(canvas, x, y) && containerView)
  }

  mouseUp(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    const { mode } = this
    this.mode = SM_NONE
    if (mode === SM_SELECT_AREA) {
      this.#selectArea(editor, e)
    } else if (mode === SM_GROUPING) {
      this.#dropGroup(editor, canvas, e)
    } else if (mode === SM_INDIVIDUAL && this.view) {
      // The order matters: the box is erased while the proxy still knows its container, the
      // manipulator's drop reads that container, and endHandling then clears it.
      const proxy = editor.containmentHandlingProxy
      if (this.#dragsBody()) proxy.mouseUpHandling(editor, canvas)
      this.manipulator?.mouseUp(editor, canvas, this.view, e)
      proxy.endHandling(editor)
    }
  }

  /**
   * Changes no view, since the manipulator's mouseUp isn't called; a release that still came would
   * find SM_NONE.
   */
  cancel(editor: DiagramEditor): void {
    this.mode = SM_NONE
    editor.containmentHandlingProxy.endHandling(editor)
    editor.setCursor(CURSOR_DEFAULT)
  }

  #selectArea(editor: DiagramEditor, e: MouseEvent): void {
    const { f1, f2, view } = this
    editor.eraseRubberband()
    // Here the press was on the ground of a view. A release 3 to the side still picks it, one 4
    // away selects by area.
    if (view && distance(f1, f2) <= CLICK_DISTANCE) {
      this.#pickView(editor, view, e)
      return
    }
    // Puts the corners in order in place, as the area may have been drawn up or to the left.
    normalizeRect2(f1, f2)
    if (!e.shiftDown) editor.diagram!.deselectAll()
    editor.selectArea(f1.x, f1.y, f2.x, f2.y)
  }

  #dropGroup(editor: DiagramEditor, canvas: Canvas, e: MouseEvent): void {
    const { g1, g2, view } = this
    const proxy = editor.containmentHandlingProxy
    if (this.dragged) editor.eraseRubberband()
    else if (!e.shiftDown) editor.selectView(view!)
    proxy.mouseUpHandling(editor, canvas)
    const [dx, dy] = [g2.x - g1.x, g2.y - g1.y]
    if (dx !== 0 || dy !== 0) {
      const { activated, containerView } = proxy
      // One leader speaks for all: the proxy is active only if they share a container.
      const isElsewhere = containerView !== this.#leaders[0]?.containerView
      if (activated && isElsewhere) editor.changeSelectedViewsContainer(dx, dy, containerView)
      else editor.moveSelectedViews(dx, dy)
    }
    proxy.endHandling(editor)
  }

  /** Whether a place of the canvas is on the border or the handles of the selected node, or on the selected edge. */
  isPointInSelectionLine(canvas: Canvas, view: View | null | undefined, x: number, y: number): boolean {
    // Also covers an empty selection, for which mouseDown passes undefined.
    if (!view?.selected) return false
    const p = diagramPoint(canvas, x, y)
    if (view instanceof EdgeView) return view.containsPoint(canvas, p.x, p.y)
    return view instanceof NodeView && view.sizable !== NodeView.SZ_NONE && view.isOnHandles(canvas, p.x, p.y)
  }

  hasTheSameContainerView(views: View[]): boolean {
    return views.every(view => view.containerView === views[0].containerView)
  }

  /** The gesture holds a whole node, no handle of it. */
  #dragsBody(): boolean {
    // Holds for ParasiticManipulator too, which extends NodeManipulator. The handle is the one
    // found at the last press that this manipulator got, so the answer counts just in
    // SM_INDIVIDUAL.
    return this.manipulator instanceof NodeManipulator && this.manipulator.selectedPtType === CT_ELSE
  }

  #drawArea(editor: DiagramEditor): void {
    editor.drawRubberband(this.f1.x, this.f1.y, this.f2.x, this.f2.y)
  }
}

/** Those that decide on a container. Notes and the like belong to nobody, so they come along wherever the others go. */
const ownedAmong = (views: View[]) => leadersOf(views).filter(({ model }) => model)
