import type { DrawingContext } from './drawing-context.js'

/** Copies of larger ones would take much memory, and there is room for few of those on a screen. */
const LARGEST = 256
/** The same picture may stand on one diagram in several sizes. */
const SIZES = 4

/** Each picture's copies, by their size. */
const copies = new WeakMap<HTMLImageElement, Map<number, ImageBitmap>>()

/**
 * Paints a picture onto pixels by a copy of exactly the right size: the browser would work out an SVG anew each time,
 * and make photographs smaller in a hurry.
 */
export function paintPicture(
  context: DrawingContext,
  picture: HTMLImageElement,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  const { a: scale = 0, e: left, f: top } = context.getTransform?.() ?? ({} as DOMMatrix)
  const [columns, rows] = [width, height].map(length => Math.round(length * scale))
  if (columns < 1 || rows < 1 || Math.max(columns, rows) > LARGEST) {
    context.drawImage(picture, x, y, width, height)
    return
  }
  // It begins on a whole pixel, or it would be blurred.
  const place = (from: number, offset: number) => (Math.round(from * scale + offset) - offset) / scale
  context.drawImage(
    copyOf(picture, columns, rows),
    place(x, left),
    place(y, top),
    columns / scale,
    rows / scale,
  )
}

function copyOf(picture: HTMLImageElement, columns: number, rows: number): ImageBitmap {
  let known = copies.get(picture)
  if (!known) copies.set(picture, (known = new Map()))
  const size = columns * (LARGEST + 1) + rows
  let copy = known.get(size)
  if (!copy) {
    const surface = new OffscreenCanvas(columns, rows)
    const context = surface.getContext('2d')!
    context.imageSmoothingQuality = 'high'
    context.drawImage(picture, 0, 0, columns, rows)
    if (known.size === SIZES) known.delete(known.keys().next().value!)
    known.set(size, (copy = surface.transferToImageBitmap()))
  }
  return copy
}
