import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import { Canvas } from '../core/graphics/canvas.js'
import { GridFactor, type ZoomFactor } from '../core/graphics/factors.js'
import { drawDottedLine, drawRange } from '../core/graphics/graphic-utils.js'
import { Point } from '../core/graphics/point.js'
import type { Points } from '../core/graphics/points.js'
import type { Rect } from '../core/graphics/rect.js'
import { paintSharply } from '../core/graphics/screen.js'
import type { EdgeView } from '../core/views/edge-view.js'
import type { NodeView } from '../core/views/node-view.js'
import type { ParasiticView } from '../core/views/parasitic-views.js'
import { outermost, type View } from '../core/views/view.js'
import { putInPlace } from '../engine/arrangement.js'
import { onScreenChange } from '../utils/screen-change.js'
import { EditorPicture } from './editor-picture.js'
import { ContainmentHandlingProxy } from './mouse-handlers/containment-handling-proxy.js'
import { diagramPoint, type MouseEvent, pointerOn } from './mouse-handlers/gestures.js'
import type { Handler } from './mouse-handlers/handler.js'
import { PointerInput } from './pointer-input.js'

export { EdgeManipulator } from './manipulators/edge-manipulator.js'
export { Manipulator } from './manipulators/manipulator.js'
export { NodeManipulator } from './manipulators/node-manipulator.js'
export { ParasiticManipulator } from './manipulators/parasitic-manipulator.js'
export { CreateHandler } from './mouse-handlers/create-handler.js'
export { Handler } from './mouse-handlers/handler.js'
export { ManipulatableNotifier } from './mouse-handlers/manipulatable-notifier.js'
export { ManipulatorBinder } from './mouse-handlers/manipulator-binder.js'
export { SelectHandler } from './mouse-handlers/select-handler.js'
export { ContainmentHandlingProxy }

const DEFAULT_GRID = 8
const GRID_COLOR = '#E0E0E0'
const MIN_ZOOM = 0.1
const MAX_ZOOM = 3

/** What the user has done on a diagram. */
export interface GestureEvents {
  selectionChanged: [views: View[]]
  mouseDown: [event: MouseEvent]
  /** Without a view it was the diagram's ground. */
  viewDoubleClicked: [view: View | null, x?: number, y?: number]
  fileDrop: [files: File[], x: number, y: number]
  viewMoved: [views: View[], dx: number, dy: number]
  parasiticViewMoved: [view: ParasiticView, alpha: number, distance: number]
  containerViewChanged: [views: View[], dx: number, dy: number, containerView: View | null]
  nodeResized: [node: NodeView, left: number, top: number, right: number, bottom: number]
  edgeModified: [edge: EdgeView, points: Points]
  edgeReconnected: [edge: EdgeView, points: Points, newParticipant: View, isTailSide: boolean]
  zoom: [scale: number]
}

interface EditorEvents extends GestureEvents {
  scroll: [x: number, y: number]
}

/**
 * Shows a diagram on a canvas of the page. It reports what the user does there, and changes nothing but the selection. A diagram point p lies at zoom × (p + origin).
 */
export class DiagramEditor extends EventEmitter<EditorEvents> {
  readonly canvasId: string
  readonly canvas: Canvas
  readonly element: HTMLCanvasElement
  diagram: Diagram | null = null
  activeHandler: Handler | null = null
  containmentHandlingProxy: ContainmentHandlingProxy
  showGrid = true

  /** The room for the canvas, in page pixels. Asking the page for it in every frame would take a tenth of its time. */
  readonly room = new Point(0, 0)

  /** The origin without regard to pixels, so that the view finds back from any zoom and many small steps add up. */
  #place = new Point(0, 0)
  #gridSize = DEFAULT_GRID
  #snapToGrid = true
  #picture: EditorPicture
  #input: PointerInput

  constructor({ canvasId }: { canvasId: string }) {
    super()
    this.canvasId = canvasId
    this.element = document.getElementById(canvasId) as HTMLCanvasElement
    this.canvas = new Canvas(this.element.getContext('2d')!)
    this.#picture = new EditorPicture(
      this.canvas,
      area => this.#paint(area),
      () => this.diagram?.paintSelection(this.canvas),
    )
    this.containmentHandlingProxy = new ContainmentHandlingProxy(this)
    this.#fitGrid()
    this.fitSize()
    this.#input = new PointerInput(this)
    window.addEventListener('resize', () => this.fitSize())
    onScreenChange(() => this.fitSize())
  }

  /** In diagram units; lines are drawn at every other one. */
  get gridSize(): number {
    return this.#gridSize
  }

  set gridSize(value: number) {
    this.#gridSize = Number.isFinite(value) && value > 0 ? value : DEFAULT_GRID
    this.#fitGrid()
  }

  get snapToGrid(): boolean {
    return this.#snapToGrid
  }

  set snapToGrid(snap: boolean) {
    this.#snapToGrid = snap
    this.#fitGrid()
  }

  #fitGrid(): void {
    const size = this.#snapToGrid ? this.#gridSize : 1
    this.setGridFactor(size, size)
  }

  // The canvas and what part of the diagram it shows.

  /** Makes the canvas as large as the diagram area. */
  fitSize(): void {
    const { clientWidth, clientHeight } = document.getElementById('diagram-area')!
    const { canvas, element } = this
    this.room.setPoint(clientWidth, clientHeight)
    canvas.ratio = window.devicePixelRatio || canvas.ratio
    this.setDiagramWidth(Math.floor(clientWidth * canvas.ratio))
    this.setDiagramHeight(Math.floor(clientHeight * canvas.ratio))
    element.style.width = `${clientWidth}px`
    element.style.height = `${clientHeight}px`
    this.moveOnPixels(0, 0)
  }

  /** In device pixels, as all sizes of the canvas. */
  getSize(): [width: number, height: number] {
    return [this.getDiagramWidth(), this.getDiagramHeight()]
  }

  getDiagramWidth(): number {
    return this.element.width
  }

  /** The canvas loses its picture, so it changes its size only when it has to. */
  setDiagramWidth(width: number): void {
    if (width !== this.element.width) this.element.width = width
  }

  getDiagramHeight(): number {
    return this.element.height
  }

  setDiagramHeight(height: number): void {
    if (height !== this.element.height) this.element.height = height
  }

  /** The diagram point in the middle of the canvas. */
  getCenter(): Point {
    const [width, height] = this.getSize()
    const { ratio } = this.canvas
    return diagramPoint(this.canvas, width / ratio / 2, height / ratio / 2)
  }

  getOrigin(): Point {
    return this.canvas.origin
  }

  setOrigin(x: number, y: number): void {
    this.#goTo(x, y, each => each)
  }

  moveOrigin(dx: number, dy: number): void {
    const { x, y } = this.canvas.origin
    this.setOrigin(x + dx, y + dy)
  }

  /** Goes to the next whole pixel of the screen: thin lines between two would be smeared over both. */
  setOriginOnPixels(x: number, y: number): void {
    const pixels = this.getZoomScale() * this.canvas.ratio
    this.#goTo(x, y, each => Math.round(each * pixels) / pixels)
  }

  moveOnPixels(dx: number, dy: number): void {
    this.setOriginOnPixels(this.#place.x + dx, this.#place.y + dy)
  }

  /** Nothing lies left of zero or above it, so the origin is never positive. */
  #goTo(x: number, y: number, fit: (place: number) => number): void {
    if (!Number.isFinite(x + y)) return
    this.#place.setPoint(Math.min(x, 0), Math.min(y, 0))
    if (this.diagram) Object.assign(this.diagram, { _originX: this.#place.x, _originY: this.#place.y })
    const { origin } = this.canvas
    origin.setPoint(fit(this.#place.x) + 0, fit(this.#place.y) + 0) // no negative zeros
    this.#picture.renew()
    this.emit('scroll', origin.x, origin.y)
  }

  scrollCenterTo(x: number, y: number): void {
    const { ratio } = this.canvas
    const [width, height] = this.getSize().map(pixels => Math.round(pixels / ratio) / this.getZoomScale())
    this.setOrigin(-Math.round(x - width / 2), -Math.round(y - height / 2))
  }

  setZoomScale(scale: number): void {
    if (Number.isNaN(scale)) return
    this.canvas.zoomFactor.setScale(Math.min(Math.max(scale, MIN_ZOOM), MAX_ZOOM))
    this.moveOnPixels(0, 0)
    this.emit('zoom', this.getZoomScale())
  }

  getZoomScale(): number {
    return this.canvas.zoomFactor.getScale()
  }

  getZoomFactor(): ZoomFactor {
    return this.canvas.zoomFactor
  }

  getGridFactor(): GridFactor {
    return this.canvas.gridFactor
  }

  setGridFactor(width: number, height: number): void {
    this.canvas.gridFactor = new GridFactor(width, height)
  }

  /** A hidden canvas lets the area behind it be seen. */
  setEnabled(enabled: boolean): void {
    this.element.style.display = enabled ? 'block' : 'none'
    if (enabled) this.#picture.renew()
  }

  getEnabled(): boolean {
    return this.element.style.display !== 'none'
  }

  static getMousePos(element: HTMLElement, event: { clientX: number; clientY: number }): Point {
    return pointerOn(element, event)
  }

  /** The diagram point under a point of the page. */
  convertPosition(point: Point): Point {
    const { x, y } = pointerOn(this.element, { clientX: point.x, clientY: point.y })
    return diagramPoint(this.canvas, x, y)
  }

  // The picture.

  getDiagram(): Diagram | null {
    return this.diagram
  }

  browseDiagram(diagram: Diagram | null): void {
    this.diagram = diagram
    this.repaint()
  }

  /**
   * Puts everything in its place at once, or only what a change of some elements may have moved, and paints it with the
   * next frame.
   */
  repaint(changed?: Element[]): void {
    if (!this.diagram) return
    deselectMissingViews(this.diagram)
    putInPlace(this.diagram, this.canvas, changed)
    this.#picture.renew(this.diagram.takeChangedArea())
  }

  /** For a change of nothing but the selection: everything stays in its place. */
  repaintSelection(): void {
    this.#picture.renewSelection()
  }

  #paint(area: Rect): void {
    if (!this.diagram || !this.getEnabled()) return
    this.drawBackground(this.canvas.context as CanvasRenderingContext2D)
    this.diagram.paintDiagram(this.canvas, area)
  }

  drawBackground(context: CanvasRenderingContext2D): void {
    context.save()
    context.resetTransform()
    context.fillStyle = app.preferences.get('diagramEditor.backgroundColor', '#ffffff')
    context.fillRect(0, 0, ...this.getSize())
    context.restore()
    if (this.showGrid) this.#drawGrid()
  }

  #drawGrid(): void {
    const { canvas } = this
    const from = diagramPoint(canvas, 0, 0)
    const to = diagramPoint(canvas, ...this.getSize())
    const step = 2 * this.gridSize
    const lines: [string, ...number[]][] = []
    for (let x = from.x - (from.x % step); x <= to.x; x += step) lines.push(['M', x, from.y], ['L', x, to.y])
    for (let y = from.y - (from.y % step); y <= to.y; y += step) lines.push(['M', from.x, y], ['L', to.x, y])
    canvas.storeState()
    Object.assign(canvas, { color: GRID_COLOR, alpha: 1, lineWidth: 1 / canvas.ratio })
    paintSharply(canvas, () => canvas.path(lines))
    canvas.restoreState()
  }

  setCursor(cursor: string): void {
    this.element.style.cursor = cursor
  }

  // Marks of a gesture. They stay above the diagram until they are erased.

  drawRubberband(x1: number, y1: number, x2: number, y2: number, kind?: string, showEnds?: boolean): void {
    this.#picture.mark(() => drawRange(this.canvas, x1, y1, x2, y2, kind, showEnds))
  }

  eraseRubberband(_x1?: number, _y1?: number, _x2?: number, _y2?: number): void {
    this.#picture.clearMarks()
  }

  drawRubberlines(points: Points): void {
    this.#picture.mark(() => drawDottedLine(this.canvas, points))
  }

  eraseRubberlines(_points?: Points): void {
    this.#picture.clearMarks()
  }

  drawContainingBox(view: View): void {
    this.#picture.mark(() => view.drawContainingBox(this.canvas), view)
  }

  eraseContainingBox(view: View): void {
    this.#picture.unmark(view)
  }

  // The selection.

  selectView(view: View): void {
    this.#select(diagram => {
      diagram.deselectAll()
      diagram.selectView(view)
    })
  }

  selectAdditionalView(view: View): void {
    this.#select(diagram => diagram.selectView(view))
  }

  deselectView(view: View): void {
    this.#select(diagram => diagram.deselectView(view))
  }

  selectArea(x1: number, y1: number, x2: number, y2: number): void {
    this.#select(diagram => diagram.selectArea(this.canvas, x1, y1, x2, y2))
  }

  selectAll(): void {
    this.#select(diagram => diagram.selectAll())
  }

  /** For the selection manager, which knows already: nothing is announced. */
  deselectAll(): void {
    if (!this.diagram) return
    this.diagram.deselectAll()
    this.repaintSelection()
  }

  #select(change: (diagram: Diagram) => void): void {
    if (!this.diagram) return
    change(this.diagram)
    this.repaintSelection()
    this.emit('selectionChanged', this.diagram.selectedViews)
  }

  /** Ends what the user is drawing or dragging, as if it had never begun. */
  cancelGesture(): void {
    this.#input.cancel()
  }

  // What a gesture has led to. Others carry it out.

  mouseDown(event: MouseEvent): void {
    this.emit('mouseDown', event)
  }

  viewDoubleClicked(view: View | null, x: number, y: number): void {
    this.emit('viewDoubleClicked', view, x, y)
  }

  fileDrop(files: File[], x: number, y: number): void {
    this.emit('fileDrop', files, x, y)
  }

  moveView(view: View, dx: number, dy: number): void {
    this.emit('viewMoved', [view], dx, dy)
  }

  moveSelectedViews(dx: number, dy: number): void {
    this.emit('viewMoved', this.diagram!.selectedViews, dx, dy)
  }

  moveParasiticView(view: ParasiticView, alpha: number, distance: number): void {
    this.emit('parasiticViewMoved', view, alpha, distance)
  }

  changeViewContainer(view: View, dx: number, dy: number, containerView: View | null): void {
    this.emit('containerViewChanged', [view], dx, dy, containerView)
  }

  changeSelectedViewsContainer(dx: number, dy: number, containerView: View | null): void {
    this.emit('containerViewChanged', this.diagram!.selectedViews, dx, dy, containerView)
  }

  resizeNode(node: NodeView, left: number, top: number, right: number, bottom: number): void {
    this.emit('nodeResized', node, left, top, right, bottom)
  }

  modifyEdge(edge: EdgeView, points: Points): void {
    this.emit('edgeModified', edge, points)
  }

  reconnectEdge(edge: EdgeView, points: Points, newParticipant: View, isTailSide: boolean): void {
    this.emit('edgeReconnected', edge, points, newParticipant, isTailSide)
  }
}

/** Undoing a creation takes views away that may be selected. */
function deselectMissingViews(diagram: Diagram): void {
  const selected = new Set(diagram.selectedViews.map(outermost))
  const present = new Set<unknown>(diagram.ownedViews.filter(view => selected.has(view)))
  const isPresent = (view: View): boolean => {
    if (present.has(view)) return true
    const owner = view._parent as View | null
    return !!owner?.subViews?.includes(view) && isPresent(owner)
  }
  diagram.selectedViews = diagram.selectedViews.filter(isPresent)
}
