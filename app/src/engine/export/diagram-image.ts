import type { Diagram } from '../../core/diagram.js'
import { Canvas } from '../../core/graphics/canvas.js'
import { fromBase64 } from '../../core/graphics/picture-data.js'
import { pictures } from '../../core/graphics/pictures.js'
import { Point } from '../../core/graphics/point.js'
import type { Rect } from '../../core/graphics/rect.js'
import { files, fittingName, join, sanitizeFileName } from '../../platform/files.js'
import type { ImageFormat } from './image-formats.js'
import { keepingViews } from './keep-views.js'
import { SvgContext } from './svg-context.js'
import type { Ruler } from './vector-context.js'

/** Around the diagram, on every side. */
export const BOUNDING_BOX_EXPAND = 10
/** More room to the right and below in pictures made of pixels. */
const EXTRA_ROOM = 30

/**
 * The diagram as Base64 text. Pictures and fonts that are still on their way are missing in it, so wait for
 * `readyToExport` where the diagram may not have been shown.
 */
export function getImageData(diagram: Diagram, type: 'image/png' | 'image/jpeg'): string {
  const surface = paint(diagram, type === 'image/jpeg')
  const [, data] = surface.toDataURL(type).split(';base64,')
  if (!data) throw tooLarge(diagram, surface)
  return data
}

/** The diagram as a PNG file in memory. */
export function getImageBlob(diagram: Diagram, onWhite: boolean): Promise<Blob> {
  const surface = paint(diagram, onWhite)
  return new Promise((resolve, reject) => {
    surface.toBlob(blob => (blob ? resolve(blob) : reject(tooLarge(diagram, surface))), 'image/png')
  })
}

function paint(diagram: Diagram, onWhite: boolean): HTMLCanvasElement {
  const surface = document.createElement('canvas')
  const context = surface.getContext('2d')!
  const canvas = new Canvas(context)
  return keepingViews(diagram, () => {
    const box = arrange(diagram, canvas)
    canvas.ratio = globalThis.devicePixelRatio || 1
    surface.width = (box.getWidth() + EXTRA_ROOM) * canvas.ratio
    surface.height = (box.getHeight() + EXTRA_ROOM) * canvas.ratio
    if (onWhite) {
      context.fillStyle = '#ffffff'
      context.fillRect(0, 0, surface.width, surface.height)
    }
    diagram.drawDiagram(canvas, false)
    return surface
  })
}

const tooLarge = ({ name }: Diagram, { width, height }: HTMLCanvasElement) =>
  new Error(`"${name}" is too large for a picture: ${width} × ${height} pixels.`)

/** Sees the part of the diagram that a picture shows, while the views stand as in the picture. */
type Look = (box: Rect, canvas: Canvas) => void

/** The diagram as the text of an SVG document. */
export function getSVGImageData(diagram: Diagram, look?: Look): string {
  return keepingViews(diagram, () => drawSVG(diagram, look))
}

/** The same for whoever needs the views no more. Without a page, texts need a ruler. */
export function drawSVG(diagram: Diagram, look?: Look, ruler?: Ruler): string {
  const canvas = new Canvas(new SvgContext(0, 0, ruler))
  const box = arrange(diagram, canvas)
  const context = new SvgContext(box.getWidth(), box.getHeight(), ruler)
  canvas.context = context
  context.translate(0.5, 0.5) // at full size, thin lines fill one row of pixels, as on screen
  diagram.drawDiagram(canvas, false)
  look?.(box, canvas)
  return context.toString()
}

/** Moves the canvas to the upper left corner of the diagram and answers the room that the diagram needs. */
function arrange(diagram: Diagram, canvas: Canvas): Rect {
  settle(diagram, canvas)
  const box = diagram.getBoundingBox(canvas)
  if (!Number.isFinite(box.getWidth() + box.getHeight()))
    throw new Error(`"${diagram.name}" has views without a place.`)
  box.expand(BOUNDING_BOX_EXPAND)
  canvas.origin = new Point(-box.x1, -box.y1)
  return box
}

/** Labels follow their edge, and containers their content, one pass later. */
export function settle(diagram: Diagram, canvas: Canvas): void {
  diagram.arrangeDiagram(canvas)
  diagram.arrangeDiagram(canvas)
}

export function exportToPNG(diagram: Diagram, fullPath: string): void {
  files.write(fullPath, fromBase64(getImageData(diagram, 'image/png')))
}

export function exportToJPEG(diagram: Diagram, fullPath: string): void {
  files.write(fullPath, fromBase64(getImageData(diagram, 'image/jpeg')))
}

export function exportToSVG(diagram: Diagram, fullPath: string): void {
  files.write(fullPath, getSVGImageData(diagram))
}

/** Each with the ending of its files. */
export const imageFormats = {
  png: { extension: 'png', write: exportToPNG },
  jpeg: { extension: 'jpg', write: exportToJPEG },
  svg: { extension: 'svg', write: exportToSVG },
} satisfies Record<ImageFormat, unknown>

/** Writes a file for each diagram into a folder named after the format, which is given by its ending. */
export function exportAll(format: string, diagrams: Diagram[] | null | undefined, basePath: string): void {
  if (!diagrams?.length) return
  const write = Object.values(imageFormats).find(({ extension }) => extension === format)?.write
  const folder = join(basePath, format)
  files.makeFolder(folder)
  diagrams.forEach((diagram, i) => {
    const name = fittingName(sanitizeFileName(diagram.getPathname()), `_${i}.${format}`)
    write?.(diagram, join(folder, name))
  })
}

/** Waits for the pictures and fonts of diagrams that may not have been on screen yet. */
export async function readyToExport(diagrams: Diagram[]): Promise<void> {
  for (const diagram of diagrams) {
    // Pictures and fonts are loaded when something is drawn with them.
    keepingViews(diagram, () => diagram.drawDiagram(new Canvas(new SvgContext(0, 0)), false))
  }
  await Promise.all([pictures.ready(), document.fonts.ready])
}
