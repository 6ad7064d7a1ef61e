import type { Canvas } from './canvas.js'

/** A canvas's picture as it is now. While something is dragged over a diagram, only that needs drawing anew. */
export class KeptPicture {
  #context: CanvasRenderingContext2D
  #copy: OffscreenCanvas

  constructor(canvas: Canvas) {
    this.#context = canvas.context as CanvasRenderingContext2D
    const picture = this.#context.canvas
    this.#copy = new OffscreenCanvas(picture.width, picture.height)
    this.#copy.getContext('2d')!.drawImage(picture, 0, 0)
  }

  putBack(): void {
    const context = this.#context
    context.save()
    context.resetTransform()
    context.globalCompositeOperation = 'copy'
    context.drawImage(this.#copy, 0, 0)
    context.restore()
  }
}
