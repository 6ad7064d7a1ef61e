import type { Canvas } from '../core/graphics/canvas.js'
import { KeptPicture } from '../core/graphics/kept-picture.js'

/**
 * What the canvas of an editor shows: the diagram, and above it the marks of a gesture. It is painted once a frame,
 * however much has changed. While only marks change, the picture below them is kept.
 */
export class EditorPicture {
  #canvas: Canvas
  #paint: () => void
  #marks = new Map<unknown, () => void>()
  #below: KeptPicture | null = null
  #isStale = false
  #frame = 0

  constructor(canvas: Canvas, paint: () => void) {
    this.#canvas = canvas
    this.#paint = paint
  }

  /** The diagram looks different now. */
  renew(): void {
    this.#isStale = true
    this.#change()
  }

  /** Puts a mark above the diagram; the key names it for `unmark`. */
  mark(draw: () => void, key: unknown = draw): void {
    this.#marks.set(key, draw)
    this.#change()
  }

  unmark(key: unknown): void {
    if (this.#marks.delete(key)) this.#change()
  }

  clearMarks(): void {
    if (this.#marks.size === 0) return
    this.#marks.clear()
    this.#change()
  }

  #change(): void {
    this.#frame ||= requestAnimationFrame(() => this.#show())
  }

  #show(): void {
    this.#frame = 0
    if (this.#isStale) this.#paint()
    else this.#below?.putBack()
    if (this.#isStale || this.#marks.size === 0) this.#below = null
    this.#isStale = false
    if (this.#marks.size === 0) return
    this.#below ??= new KeptPicture(this.#canvas)
    for (const draw of this.#marks.values()) draw()
  }
}
