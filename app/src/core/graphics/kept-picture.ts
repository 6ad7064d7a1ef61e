import type { Canvas } from './canvas.js'

/** A canvas's picture as it was when it was kept. While something moves above it, only that needs drawing anew. */
export class KeptPicture {
  #context: CanvasRenderingContext2D
  #copy = new OffscreenCanvas(0, 0)

  constructor(canvas: Canvas) {
    this.#context = canvas.context as CanvasRenderingContext2D
    this.keep()
  }

  /** Takes the picture that the canvas shows now. */
  keep(): void {
    const { canvas } = this.#context
    if (this.#copy.width !== canvas.width) this.#copy.width = canvas.width
    if (this.#copy.height !== canvas.height) this.#copy.height = canvas.height
    copy(canvas, this.#copy.getContext('2d')!)
  }

  /** Takes a part of it, in pixels. */
  keepPart(x: number, y: number, width: number, height: number): void {
    const context = this.#copy.getContext('2d')!
    context.globalCompositeOperation = 'source-over'
    context.clearRect(x, y, width, height)
    context.drawImage(this.#context.canvas, x, y, width, height, x, y, width, height)
  }

  putBack(): void {
    const context = this.#context
    context.save()
    context.resetTransform()
    copy(this.#copy, context)
    context.restore()
  }
}

function copy(
  from: HTMLCanvasElement | OffscreenCanvas,
  to: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
): void {
  if (from.width === 0 || from.height === 0) return // a panel covers all of the diagram
  to.globalCompositeOperation = 'copy'
  to.drawImage(from, 0, 0)
}
