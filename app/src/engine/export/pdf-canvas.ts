import { Canvas } from '../../core/graphics/canvas.js'
import { Point } from '../../core/graphics/point.js'
import { PdfContext } from './pdf-context.js'
import type { PdfDocument } from './pdf-document.js'
import type { Ruler } from './vector-context.js'

/** The surface on which views draw themselves into a PDF document. */
export class PDFCanvas extends Canvas {
  readonly isPaper = true
  /** Page points per diagram pixel. */
  baseScale = 1
  /** Where on the page the diagram's origin lies. */
  baseOrigin = new Point(0, 0)

  constructor(document: PdfDocument, ruler?: Ruler) {
    super(new PdfContext(document, ruler))
  }

  transform(): void {
    this.context.save()
    if (!this.coordTransformApplied) return
    const { baseOrigin, baseScale, origin } = this
    const scale = baseScale * this.zoomFactor.getScale()
    this.context.translate(baseOrigin.x + origin.x * scale, baseOrigin.y + origin.y * scale)
    this.context.scale(scale, scale)
  }

  /** Letters of a PDF have their own widths. */
  widthOf(text: string): number {
    this.context.font = Canvas.toHTML5Font(this.font)
    return this.context.measureText(text).width
  }
}
