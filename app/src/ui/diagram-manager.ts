import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import { repairDiagram } from '../core/files/repairs.js'
import { ptInRect } from '../core/graphics/coord.js'
import { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'
import type { View } from '../core/views/view.js'
import { handleCanvasKey } from './canvas-keys.js'
import { DiagramEditor, type GestureEvents } from './diagram-editor.js'
import { letHandlesThrough } from './handles-below-strips.js'
import type { Handler } from './mouse-handlers/handler.js'

const WORKING_DIAGRAMS = '_workingDiagrams.'

const GRID_SIZE = 'diagramEditor.gridSize'
const SHOW_GRID = 'diagramEditor.showGrid'
const SNAP_TO_GRID = 'diagramEditor.snapToGrid'

/** What the visible editor reports and the manager passes on as it is. */
const editorEvents = [
  'viewDoubleClicked',
  'viewMoved',
  'mouseDown',
  'fileDrop',
  'parasiticViewMoved',
  'containerViewChanged',
  'nodeResized',
  'edgeModified',
  'edgeReconnected',
  'zoom',
] as const

export interface DiagramEvents extends GestureEvents {
  beforeDiagramChange: []
  currentDiagramChanged: [diagram: Diagram | null, editor: DiagramEditor]
  repaint: [editor: DiagramEditor, isOnlySelection: boolean]
  workingDiagramAdd: [diagram: Diagram]
  workingDiagramUpdate: [diagram: Diagram]
  workingDiagramRemove: [diagram: Diagram]
  workingDiagramsClear: []
}

/**
 * Keeps a window's open diagrams, the working diagrams, and shows one of them, the current one. It passes on what the
 * editor reports.
 */
export class DiagramManager extends EventEmitter<DiagramEvents> {
  diagramEditor!: DiagramEditor
  /** Never seen: for work on diagrams that aren't shown. */
  hiddenEditor!: DiagramEditor
  activeHandler: Handler | null = null

  readonly #workingDiagrams: Diagram[] = []
  #mayRepaint = true
  #soon = 0

  htmlReady(): void {
    this.diagramEditor = new DiagramEditor({ canvasId: 'diagram-canvas' })
    this.hiddenEditor = new DiagramEditor({ canvasId: 'hidden-canvas' })
    this.hiddenEditor.setEnabled(false)
    letHandlesThrough(this.diagramEditor)
    const { element } = this.diagramEditor
    element.tabIndex = 0
    element.addEventListener('keydown', event => handleCanvasKey(this, event))
    this.diagramEditor.on('selectionChanged', views => {
      element.focus({ preventScroll: true })
      this.emit('selectionChanged', views)
    })
    for (const event of editorEvents) {
      this.diagramEditor.on(event, (...values) => this.emit(event, ...values))
    }
    this.setCurrentDiagram(null)
  }

  appReady(): void {
    const { preferences } = app
    const editor = this.diagramEditor
    preferences.on('change', (key, value) => this.#followPreference(key, value))
    editor.showGrid = preferences.get(SHOW_GRID, true)
    editor.gridSize = preferences.get(GRID_SIZE, 8)
    editor.snapToGrid = preferences.get(SNAP_TO_GRID, true)
  }

  #followPreference(key: string, value: any): void {
    const editor = this.diagramEditor
    if (key === SHOW_GRID) editor.showGrid = value
    else if (key === GRID_SIZE) editor.gridSize = value
    else if (key === SNAP_TO_GRID) editor.snapToGrid = value
    else return
    this.repaint()
  }

  // The working diagrams.

  /** The list itself: it changes with every diagram opened or closed. */
  getWorkingDiagrams(): Diagram[] {
    return this.#workingDiagrams
  }

  /** Adds a working diagram and lets the editor have it; the caller repaints. */
  openDiagram(diagram: Diagram | null): void {
    if (!diagram) return
    this.emit('beforeDiagramChange')
    this.diagramEditor.diagram = diagram
    const position = this.#positionOf(diagram)
    if (position >= 0) {
      this.#workingDiagrams[position] = diagram // undo may have made a new object of it
      return
    }
    this.#workingDiagrams.push(diagram)
    this.emit('workingDiagramAdd', diagram)
    this.emit('currentDiagramChanged', diagram, this.diagramEditor)
  }

  updateDiagram(diagram: Diagram | null): void {
    if (diagram) this.emit('workingDiagramUpdate', diagram)
  }

  /** The diagram that followed a closed one becomes current, after the last one the first. */
  closeDiagram(diagram: Diagram | null): void {
    const position = this.#positionOf(diagram)
    if (position < 0) return
    const [closed] = this.#workingDiagrams.splice(position, 1)
    this.emit('workingDiagramRemove', closed)
    if (this.getCurrentDiagram()?._id !== closed._id) return
    this.setCurrentDiagram(this.#workingDiagrams[position] ?? this.#workingDiagrams[0] ?? null)
  }

  closeAll(): void {
    this.#workingDiagrams.length = 0
    this.emit('workingDiagramsClear')
    this.setCurrentDiagram(null)
  }

  closeOthers(): void {
    const diagram = this.getCurrentDiagram()
    if (!diagram) return
    this.closeAll()
    this.setCurrentDiagram(diagram)
  }

  nextDiagram(): void {
    const position = this.#positionOf(this.getCurrentDiagram())
    const count = this.#workingDiagrams.length
    if (position >= 0 && count > 1) this.setCurrentDiagram(this.#workingDiagrams[(position + 1) % count])
  }

  previousDiagram(): void {
    const position = this.#positionOf(this.getCurrentDiagram())
    if (position >= 0) this.setCurrentDiagram(this.#workingDiagrams.at(position - 1)!)
  }

  /** Remembers for the project's file what is open, in the order in which the user has put it. */
  saveWorkingDiagrams(): void {
    const file = app.project.getFilename()
    if (!file) return
    const shown: string[] = app.workingDiagrams.getIds()
    this.#workingDiagrams.sort((a, b) => shown.indexOf(a._id) - shown.indexOf(b._id))
    app.preferences.set(WORKING_DIAGRAMS + file, {
      current: this.getCurrentDiagram()?._id ?? null,
      workingSet: this.#workingDiagrams.map(({ _id }) => _id),
    })
  }

  /** What was open when the project's file was left; nothing for one that is here for the first time. */
  getWorkingRecord(): { current: string | null; workingSet?: string[] } | null {
    const file = app.project.getFilename()
    return (file && app.preferences.get(WORKING_DIAGRAMS + file)) || null
  }

  restoreWorkingDiagrams(): void {
    const record = this.getWorkingRecord()
    if (!record) return
    const find = (id: string): Diagram | null => {
      const element = app.repository.get(id)
      return element instanceof type.Diagram ? element : null
    }
    for (const id of record.workingSet ?? []) this.openDiagram(find(id))
    const current = find(record.current ?? '') ?? this.getCurrentDiagram()
    if (current) this.setCurrentDiagram(current)
  }

  /** Undo and redo put new objects in the place of old ones; their identifiers stay. */
  #positionOf(diagram: Diagram | null): number {
    return this.#workingDiagrams.findIndex(each => each._id === diagram?._id)
  }

  // The current diagram.

  getCurrentDiagram(): Diagram | null {
    return this.diagramEditor?.diagram ?? null
  }

  setCurrentDiagram(diagram: Diagram | null, skipEvent?: boolean): void {
    const editor = this.diagramEditor
    this.emit('beforeDiagramChange')
    editor.diagram = diagram
    editor.setEnabled(!!diagram)
    if (diagram) {
      this.openDiagram(diagram)
      this.restoreDiagramOrigin(diagram)
      repairDiagram(app.repository, diagram)
      if (diagram.beforePlacingTexts(() => this.repaint())) this.repaintSoon()
    }
    if (!diagram || skipEvent !== true) this.emit('currentDiagramChanged', diagram, editor)
  }

  /** Each diagram comes back as it was scrolled last in this window. */
  restoreDiagramOrigin(diagram: Diagram): void {
    const { _originX, _originY } = diagram as { _originX?: number; _originY?: number }
    if (typeof _originX === 'number' && typeof _originY === 'number') {
      this.diagramEditor.setOriginOnPixels(_originX, _originY) // the zoom may be another one now
    } else {
      this.diagramEditor.setOrigin(0, 0)
    }
  }

  getEditor(): DiagramEditor {
    return this.diagramEditor
  }

  getHiddenEditor(): DiagramEditor {
    return this.hiddenEditor
  }

  /** Whoever takes up a tool, be it the same, gives up what the last one was doing. */
  setActiveHandler(handler: Handler | null): void {
    this.diagramEditor.cancelGesture()
    this.activeHandler = handler
    this.diagramEditor.activeHandler = handler
  }

  selectAll(): void {
    this.diagramEditor.selectAll()
  }

  deselectAll(): void {
    this.diagramEditor.deselectAll()
  }

  /** Shows a view in the middle of its diagram, as the only selected one. */
  selectInDiagram(view: View): void {
    this.setCurrentDiagram(view.getDiagram())
    const center = view.getBoundingBox(this.diagramEditor.canvas).getCenter()
    this.scrollTo(center.x, center.y)
    this.diagramEditor.deselectAll()
    this.diagramEditor.selectView(view)
    this.repaintSelection()
  }

  // Painting.

  /** Whether any of the elements can be seen on the current diagram. */
  needRepaint(changed: Element[] | null | undefined): boolean {
    const diagram = this.getCurrentDiagram()
    if (!diagram || !changed) return false
    const isHere = (view: View) => view.getDiagram()?._id === diagram._id
    return changed.some(each => {
      if (each instanceof type.View) return isHere(each as View)
      return each._id === diagram._id || app.repository.getViewsOf(each).some(isHere)
    })
  }

  /** The elements that have changed, if it is known which ones, spare the others the search for their places. */
  repaint(changed?: Element[]): void {
    this.#repaint(editor => editor.repaint(changed), false)
  }

  /** For what can wait until the diagram has been seen. */
  repaintSoon(): void {
    clearTimeout(this.#soon)
    this.#soon = window.setTimeout(() => this.repaint(), 100)
  }

  /** For a change of nothing but the selection. */
  repaintSelection(): void {
    this.#repaint(editor => editor.repaintSelection(), true)
  }

  #repaint(repaint: (editor: DiagramEditor) => void, isOnlySelection: boolean): void {
    if (!this.#mayRepaint || !this.getCurrentDiagram()) return
    repaint(this.diagramEditor)
    this.emit('repaint', this.diagramEditor, isOnlySelection)
  }

  suspendRepaint(): void {
    this.#mayRepaint = false
  }

  resumeRepaint(): void {
    this.#mayRepaint = true
    this.repaint()
  }

  // Zoom and scrolling: one zoom serves all diagrams.

  setZoomLevel(scale: number): void {
    this.diagramEditor.setZoomScale(scale)
  }

  getZoomLevel(): number {
    return this.diagramEditor.getZoomScale()
  }

  /** In page pixels. */
  getViewportSize(): Point {
    return this.diagramEditor.room.copy()
  }

  /** In page pixels. */
  getScrollPosition(): Point {
    const { x, y } = this.diagramEditor.getOrigin()
    const zoom = this.getZoomLevel()
    return new Point(-x * zoom + 0, -y * zoom + 0)
  }

  /** The part of the diagram that can be seen. */
  getDiagramArea(): Rect {
    const zoom = this.getZoomLevel()
    const [start, size] = [this.getScrollPosition(), this.getViewportSize()]
    const [x, y] = [Math.round(start.x / zoom), Math.round(start.y / zoom)]
    return new Rect(x, y, x + Math.round(size.x / zoom), y + Math.round(size.y / zoom))
  }

  /** Brings a diagram point into the middle. */
  scrollTo(x: number, y: number, _animation?: boolean): void {
    const size = this.getViewportSize()
    const zoom = this.getZoomLevel()
    this.diagramEditor.setOrigin(-Math.floor(x - size.x / 2 / zoom), -Math.floor(y - size.y / 2 / zoom))
  }

  /** Scrolls to a part of the shown diagram, unless its middle can be seen. */
  bringIntoSight(box: Rect): void {
    const { x, y } = box.getCenter()
    if (!ptInRect(x, y, this.getDiagramArea())) this.scrollTo(x, y)
  }

  // The grid.

  showGrid(): void {
    this.#setGridVisible(true)
  }

  hideGrid(): void {
    this.#setGridVisible(false)
  }

  toggleGrid(): void {
    this.#setGridVisible(!this.isGridVisible())
  }

  isGridVisible(): boolean {
    return this.diagramEditor.showGrid
  }

  #setGridVisible(visible: boolean): void {
    this.diagramEditor.showGrid = visible
    app.preferences.set(SHOW_GRID, visible)
    this.repaint()
  }

  setSnapToGrid(allow = true): void {
    this.diagramEditor.snapToGrid = allow
    app.preferences.set(SNAP_TO_GRID, allow)
    this.repaint()
  }

  toggleSnapToGrid(): void {
    this.setSnapToGrid(!this.getSnapToGrid())
  }

  getSnapToGrid(): boolean {
    return this.diagramEditor.snapToGrid
  }
}
