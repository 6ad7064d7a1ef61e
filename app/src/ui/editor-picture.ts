import type { Canvas } from '../core/graphics/canvas.js'
import { KeptPicture } from '../core/graphics/kept-picture.js'

/** From the ground up. */
const [DIAGRAM, SELECTION, GESTURE] = [0, 1, 2]

/** While the diagram is painted more often, it moves; in milliseconds. */
const REST = 200

/**
 * What the canvas of an editor shows: the diagram, above it the marks of what is selected, and above those the marks of
 * a gesture. It is painted once a frame, however much has changed. What lies below a change is kept and put back; while
 * the diagram itself moves, copies would be for nothing.
 */
export class EditorPicture {
  #canvas: Canvas
  /** Each paints a layer. Those above the diagram answer whether there was anything to paint. */
  #layers: (() => unknown)[]
  #isFilled = [false, false, false]
  #marks = new Map<unknown, () => void>()
  /** For a layer, the picture of all that lies below it; `isKept` tells whether it still looks like that. */
  #below: KeptPicture[] = []
  #isKept = [false, false, false]
  #lowestChange = GESTURE
  #frame = 0
  #lastDiagram = Number.NEGATIVE_INFINITY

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
    this.#frame ||= requestAnimationFrame(now => this.#show(now))
  }

  #show(now: number): void {
    const lowestChange = this.#lowestChange
    this.#lowestChange = GESTURE
    this.#frame = 0
    this.#isKept.fill(false, lowestChange + 1)
    if (lowestChange === DIAGRAM) this.#showDiagram(now)
    else this.#uncover(lowestChange)
    for (let layer = Math.max(lowestChange, SELECTION); layer <= GESTURE; layer++) this.#paint(layer)
    if (this.#isFilled[GESTURE]) return
    this.#isKept[GESTURE] = false // the next gesture may be long in coming
    this.#below.length = GESTURE
  }

  /** Marks that cover a diagram at rest are likely to change before it does. */
  #showDiagram(now: number): void {
    this.#paint(DIAGRAM)
    if (this.#isFilled[SELECTION] && now - this.#lastDiagram > REST) this.#keep(SELECTION)
    this.#lastDiagram = now
  }

  /** Leaves on the canvas what lies below a layer, and keeps that for the next time. */
  #uncover(layer: number): void {
    if (this.#isKept[layer]) {
      this.#below[layer].putBack()
      return
    }
    if (this.#isFilled.includes(true, layer)) {
      if (layer > SELECTION) this.#uncover(layer - 1)
      this.#paint(layer - 1)
    }
    this.#keep(layer)
  }

  #keep(layer: number): void {
    if (this.#below[layer]) this.#below[layer].keep()
    else this.#below[layer] = new KeptPicture(this.#canvas)
    this.#isKept[layer] = true
  }

  #paint(layer: number): void {
    this.#isFilled[layer] = !!this.#layers[layer]()
  }
}
