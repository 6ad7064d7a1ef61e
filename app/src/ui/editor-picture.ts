import type { Canvas } from '../core/graphics/canvas.js'
import { KeptPicture } from '../core/graphics/kept-picture.js'

/** From the ground up. */
const [DIAGRAM, SELECTION, GESTURE] = [0, 1, 2]

/**
 * What the canvas of an editor shows: the diagram, above it the marks of what is selected, and above those the marks of
 * a gesture. It is painted once a frame, however much has changed. What stays below a change is kept then, and not
 * before: while the diagram itself moves, copies of it would be for nothing.
 */
export class EditorPicture {
  #canvas: Canvas
  /** Each paints a layer. Those above the diagram answer whether there was anything to paint. */
  #layers: (() => unknown)[]
  #isFilled = [false, false, false]
  #marks = new Map<unknown, () => void>()
  /** For a layer, the picture of all that lies below it, as long as that is true. */
  #below: (KeptPicture | undefined)[] = []
  #lowestChange = GESTURE
  #frame = 0

  constructor(canvas: Canvas, paintDiagram: () => void, paintSelection: () => boolean | undefined) {
    this.#canvas = canvas
    this.#layers = [paintDiagram, paintSelection, () => this.#paintMarks()]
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

  #paintMarks(): boolean {
    for (const draw of this.#marks.values()) draw()
    return this.#marks.size > 0
  }

  #change(layer: number): void {
    this.#lowestChange = Math.min(this.#lowestChange, layer)
    this.#frame ||= requestAnimationFrame(() => this.#show())
  }

  #show(): void {
    const lowestChange = this.#lowestChange
    this.#lowestChange = GESTURE
    this.#frame = 0
    this.#below.length = lowestChange + 1
    this.#uncover(lowestChange)
    for (let layer = lowestChange; layer <= GESTURE; layer++) this.#paint(layer)
    if (!this.#isFilled[GESTURE]) this.#below.length = GESTURE // the next gesture may be long in coming
  }

  /** Leaves on the canvas what lies below a layer, and keeps that for the next time. */
  #uncover(layer: number): void {
    if (layer === DIAGRAM) return
    const below = this.#below[layer]
    if (below) {
      below.putBack()
      return
    }
    if (this.#isFilled.includes(true, layer)) {
      this.#uncover(layer - 1)
      this.#paint(layer - 1)
    }
    this.#below[layer] = new KeptPicture(this.#canvas)
  }

  #paint(layer: number): void {
    this.#isFilled[layer] = !!this.#layers[layer]()
  }
}
