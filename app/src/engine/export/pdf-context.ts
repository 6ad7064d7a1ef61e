import { tokenize } from '../unicode-blocks.js'
import type { PlainColor } from './css-color.js'
import { stretchesOf } from './line-order.js'
import { type PdfDocument, styleOf } from './pdf-document.js'
import { type Ruler, VectorContext } from './vector-context.js'

/** Letters are written a little lower than on screen, and as wide: texts begin and end where they do there. */
const GLYPH_SIZE = 0.96

interface Run {
  text: string
  font: string
  width: number
  /** The writer orders words from left to right, unless it is asked for features of the font, be it none. */
  features?: []
}

/** A drawing context that writes on the current page of a PDF document. */
export class PdfContext extends VectorContext {
  constructor(
    readonly document: PdfDocument,
    ruler?: Ruler,
  ) {
    super(ruler)
  }

  stroke(): void {
    if (!this.path) return
    const { stroke, lineWidth, dash } = this.state
    this.#draw(() => {
      this.document.lineWidth(lineWidth).strokeColor(stroke.hex, this.#opacity(stroke))
      // The writer refuses a length of 0.
      if (dash.length > 0) this.document.dash(dash.map(length => Math.max(length, 0.01)) as unknown as number)
      this.document.path(this.path).stroke()
    })
  }

  fill(): void {
    if (!this.path) return
    const { fill } = this.state
    this.#draw(() => this.document.fillColor(fill.hex, this.#opacity(fill)).path(this.path).fill())
  }

  /** A colour's own opacity replaces that of the context. */
  #opacity({ alpha }: PlainColor): number {
    return alpha < 1 ? alpha : this.state.globalAlpha
  }

  #draw(content: () => void): void {
    this.document.save()
    this.document.transform(...this.state.transform)
    content()
    this.document.restore()
  }

  measureText(text: string): { width: number } {
    const width = this.#runsOf(text).reduce((sum, run) => sum + run.width, 0)
    return { width }
  }

  fillText(text: string, x: number, y: number): void {
    if (!Number.isFinite(x) || !Number.isFinite(y)) return
    const { document } = this
    const { fill, font, textAlign } = this.state
    const runs = this.#runsOf(text)
    const width = runs.reduce((sum, run) => sum + run.width, 0)
    const left = textAlign === 'right' ? x - width : textAlign === 'center' ? x - width / 2 : x
    this.#draw(() => {
      document.fillColor(fill.hex, this.#opacity(fill))
      document.transform(1 / GLYPH_SIZE, 0, 0, 1, left, y + this.baseline())
      let at = 0
      for (const run of runs) {
        document.select(run.font).fontSize(font.size * GLYPH_SIZE)
        const { text, features } = run
        document.text(text, at, 0, { lineBreak: false, baseline: 'alphabetic', features })
        at += run.width * GLYPH_SIZE
      }
    })
  }

  /** Cuts a text where the font or the direction changes. */
  #runsOf(text: string): Run[] {
    const { face, size, bold, italic } = this.state.font
    const fontOf = (character: string) => this.document.fontFor(face, styleOf(bold, italic), character)
    return stretchesOf(text.replace(/[\t\n\v\f\r]/g, ' ')).flatMap(({ text, isLeftward }) => {
      const features: [] | undefined = isLeftward ? [] : undefined
      const runs = tokenize(text, fontOf).map(text => {
        const font = fontOf(text)
        const width = this.document.select(font).fontSize(size).widthOfString(text, { features })
        return { text, font, width, features }
      })
      return isLeftward ? runs.reverse() : runs
    })
  }

  drawImage(image: CanvasImageSource, x: number, y: number, width: number, height: number): void {
    this.#draw(() => this.document.picture(image, x, y, width, height))
  }
}
