import type { Diagram } from '../../core/diagram.js'
import { Canvas } from '../../core/graphics/canvas.js'
import { Font } from '../../core/graphics/font.js'
import { Point } from '../../core/graphics/point.js'
import { files } from '../../platform/files.js'
import { readyToExport, settle } from './diagram-image.js'
import { keepingViews } from './keep-views.js'
import { pageSizes } from './page-sizes.js'
import { PDFCanvas } from './pdf-canvas.js'
import { PdfDocument } from './pdf-document.js'
import { SvgContext } from './svg-context.js'

/** On every side of a page, in points. */
export const PDF_MARGIN = 30
/** Small diagrams are not enlarged. */
export const PDF_DEFAULT_ZOOM = 1

export interface PdfOptions {
  /** A paper size such as "A4" or "LETTER". */
  size: string
  layout: 'landscape' | 'portrait'
  /** Writes the diagram's path name above it. */
  showName: boolean
}

/** Writes a document with a page for each diagram. Settles when the file is there whole, or fails with the reason. */
export async function exportToPDF(diagrams: Diagram[], fullPath: string, options: PdfOptions): Promise<void> {
  const isKnown = pageSizes.some(each => each.toUpperCase() === options.size.toUpperCase())
  if (!isKnown) throw new Error(`There is no page size ${options.size}.`)
  await readyToExport(diagrams)
  const document = new PdfDocument(options, app.fontManager)
  diagrams.forEach((diagram, i) => {
    if (i > 0) document.addPage(options)
    keepingViews(diagram, () => drawPage(document, diagram, options.showName))
  })
  files.write(fullPath, document.finish())
}

function drawPage(document: PdfDocument, diagram: Diagram, showName: boolean): void {
  settle(diagram, new Canvas(new SvgContext(0, 0))) // as on screen, where it may not have been shown
  const canvas = new PDFCanvas(document)
  settle(diagram, canvas)
  const box = diagram.getBoundingBox(canvas)
  const { width, height } = document.page
  canvas.baseOrigin = new Point(PDF_MARGIN, PDF_MARGIN)
  canvas.baseScale = Math.min(
    PDF_DEFAULT_ZOOM,
    scaleToFit(box.x2, width - 2 * PDF_MARGIN),
    scaleToFit(box.y2, height - 2 * PDF_MARGIN),
  )
  diagram.drawDiagram(canvas, false)
  if (!showName) return
  canvas.font = new Font('Helvetica', 10, Font.FS_NORMAL)
  canvas.fontColor = '#000000'
  canvas.textOut(0, -10, diagram.getPathname())
}

/** Measured from the diagram's origin, which lies in the corner of the margins; what lies before it always fits. */
const scaleToFit = (end: number, room: number) => (end > 0 ? room / end : Number.POSITIVE_INFINITY)
