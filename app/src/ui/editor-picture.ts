import type { Canvas } from '../core/graphics/canvas.js'
import { KeptPicture } from '../core/graphics/kept-picture.js'

/** From the ground up. */
const [DIAGRAM, SELECTION, GESTURE] = [0, 1, 2]

/**
 * What the canvas of an editor shows: the diagram, above it the marks of what is selected, and above those the marks of
 * a gesture. It is painted once a frame, however much has changed; what lies below the lowest change is kept.
 */
export class EditorPicture {
  #canvas: Canvas
  #paintDiagram: () => void
  #paintSelection: () => void
  #marks = new Map<unknown, () => void>()
  #diagram: KeptPicture | null = null
  /** The diagram with the marks of the selection: there only while a gesture has marks, too. */
  #selected: KeptPicture | null = null
  #lowestChange = GESTURE
  #frame = 0

  constructor(canvas: Canvas, paintDiagram: () => void, paintSelection: () => void) {
    this.#canvas = canvas
    this.#paintDiagram = paintDiagram
    this.#paintSelection = paintSelection
  }

  /** The diagram looks different now. */
  renew(): void {
    this.#change(DIAGRAM)
  }

  /** Something else is selected now. */
  renewSelection(): void {
    this.#change(SELECTION)
  }

  /** Puts a mark above the diagram; the key names it for `unmark`. */
  mark(draw: () => void, key: unknown = draw): void {
    this.#marks.set(key, draw)
    this.#change(GESTURE)
  }

  unmark(key: unknown): void {
    if (this.#marks.delete(key)) this.#change(GESTURE)
  }

  clearMarks(): void {
    if (this.#marks.size === 0) return
    this.#marks.clear()
    this.#change(GESTURE)
  }

  #change(layer: number): void {
    this.#lowestChange = Math.min(this.#lowestChange, layer)
    this.#frame ||= requestAnimationFrame(() => this.#show())
  }

  #show(): void {
    const lowestChange = this.#lowestChange
    this.#lowestChange = GESTURE
    this.#frame = 0
    if (lowestChange === GESTURE && this.#selected) this.#selected.putBack()
    else this.#showSelection(lowestChange === DIAGRAM)
    if (this.#marks.size === 0) {
      this.#selected = null
      return
    }
    this.#selected ??= new KeptPicture(this.#canvas)
    for (const draw of this.#marks.values()) draw()
  }

  #showSelection(isDiagramChanged: boolean): void {
    this.#selected = null
    if (this.#diagram && !isDiagramChanged) {
      this.#diagram.putBack()
    } else {
      this.#paintDiagram()
      if (this.#diagram) this.#diagram.keep()
      else this.#diagram = new KeptPicture(this.#canvas)
    }
    this.#paintSelection()
  }
}
