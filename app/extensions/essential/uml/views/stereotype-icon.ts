import { type Canvas, pictures, type Rect, type View } from 'tessaly/core/core.js'
import type { UMLImage } from '../model/index.js'

interface Picture {
  width: number
  height: number
  /** A data address. */
  data: string
}

/** Files may hold icons and pictures without a size. */
const DEFAULT_SIZE = 40

export const sizeOf = ({ width, height }: { width: number; height: number }): [number, number] => [
  width || DEFAULT_SIZE,
  height || DEFAULT_SIZE,
]

/** The picture of each icon, with the text that it was read from. */
const known = new WeakMap<UMLImage, { text: string; picture: Picture | null }>()

/** Draws a stereotype's icon into a rectangle: its script in the colours of the view, else its picture. */
export function drawStereotypeIcon(view: View, canvas: Canvas, rect: Rect, image: UMLImage | null): void {
  if (image?.content) canvas.drawIconScript(rect, image.content, view)
  else if (image?.image) drawPicture(canvas, rect, pictureOf(image))
}

function drawPicture(canvas: Canvas, rect: Rect, picture: Picture | null): void {
  if (!picture) return
  const [naturalWidth, naturalHeight] = sizeOf(picture)
  const ratio = naturalHeight / naturalWidth
  const isWide = rect.getHeight() / rect.getWidth() < ratio
  const width = isWide ? rect.getHeight() / ratio : rect.getWidth()
  const height = isWide ? rect.getHeight() : rect.getWidth() * ratio
  const x = rect.x1 + Math.round((rect.getWidth() - width) / 2)
  const y = rect.y1 + Math.round((rect.getHeight() - height) / 2)
  canvas.drawImage(pictures.get(picture.data), x, y, width, height)
}

function pictureOf(image: UMLImage): Picture | null {
  const text = image.image
  let entry = known.get(image)
  if (entry?.text !== text) known.set(image, (entry = { text, picture: read(text) }))
  return entry.picture
}

function read(text: string): Picture | null {
  try {
    return JSON.parse(text)
  } catch (error) {
    console.error("A stereotype's picture can't be read:", error)
    return null
  }
}
