/*
 * Turns drawing calls into the text of SVG elements, gathered in drawing order until toString
 * wraps them in a document. The base class builds the path and holds the state; stroking, filling,
 * texts and images each become one element here. Coordinates stay untransformed, as the group
 * around an element carries the matrix in force when it was written.
 */
import type { PlainColor } from './css-color.js'
import { addressOf } from './picture-content.js'
import { type Ruler, short, VectorContext } from './vector-context.js'

/** A drawing context that writes an SVG document. */
export class SvgContext extends VectorContext {
  #parts: string[] = []
  #transform = ''

  constructor(
    readonly width: number,
    readonly height: number,
    ruler?: Ruler,
  ) {
    super(ruler)
  }

  stroke(): void {
    const { stroke, lineWidth, dash } = this.state
    // One is SVG's own default width and no dash list means a solid line, so both are left out
    // then.
    const width = lineWidth === 1 ? '' : ` stroke-width="${short(lineWidth)}"`
    const dashes = dash.length === 0 ? '' : ` stroke-dasharray="${dash.map(short).join(' ')}"`
    if (this.path)
      this.#add(`<path d="${this.path}" fill="none"${this.#paint('stroke', stroke)}${width}${dashes}/>`)
  }

  fill(): void {
    if (this.path) this.#add(`<path d="${this.path}"${this.#paint('fill', this.state.fill)}/>`)
  }

  measureText(text: string): TextMetrics {
    this.ruler.font = this.state.font.css
    return this.ruler.measureText(text)
  }

  fillText(text: string, x: number, y: number): void {
    // As on a canvas, such a text is not drawn; otherwise NaN would end up in the attributes.
    if (!Number.isFinite(x) || !Number.isFinite(y)) return
    const { font, fill, textAlign } = this.state
    const attributes = [
      `x="${short(x)}" y="${short(y + this.baseline())}" font-family="${escapeXml(font.family)}" font-size="${font.size}"`,
      font.bold ? ' font-weight="bold"' : '',
      font.italic ? ' font-style="italic"' : '',
      textAlign === 'center' ? ' text-anchor="middle"' : textAlign === 'right' ? ' text-anchor="end"' : '',
      this.#paint('fill', fill),
    ]
    this.#add(`<text ${attributes.join('')}>${escapeXml(text)}</text>`)
  }

  drawImage(image: CanvasImageSource, x: number, y: number, width: number, height: number): void {
    const box = `x="${short(x)}" y="${short(y)}" width="${short(width)}" height="${short(height)}"`
    this.#add(
      `<image ${box} preserveAspectRatio="none" xlink:href="${escapeXml(addressOf(image, width, height))}"/>`,
    )
  }

  #paint(kind: 'stroke' | 'fill', { hex, alpha }: PlainColor): string {
    // Both alphas multiply: a colour of 0.5 under a global alpha of 0.5 gives an opacity of 0.25.
    const opacity = alpha * this.state.globalAlpha
    return ` ${kind}="${hex}"${opacity < 1 ? ` ${kind}-opacity="${short(opacity)}"` : ''}`
  }

  /** Neighbours under the same transform share a group. */
  #add(element: string): void {
    // The matrix is already the accumulated one, so groups follow each other and never nest.
    const transform = this.state.transform.map(short).join(' ')
    if (transform !== this.#transform) {
      if (this.#transform) this.#parts.push('</g>')
      this.#parts.push(`<g transform="matrix(${transform})">`)
      this.#transform = transform
    }
    this.#parts.push(element)
  }

  /** The whole document. */
  toString(): string {
    const [width, height] = [short(this.width), short(this.height)]
    // The last group is closed here and not in the parts, so drawing can go on after a call.
    return [
      `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" xml:space="preserve"`,
      ` width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" stroke-miterlimit="10">`,
      ...this.#parts.map(part => `\n${part}`),
      this.#transform ? '\n</g>' : '',
      '\n</svg>\n',
    ].join('')
  }
}

/** Marks as numbers, since a document on its own knows no names for them; XML can't hold control characters at all. */
function escapeXml(text: string): string {
  // Only unpaired surrogates match the first pattern. Tabs and line breaks must become spaces
  // before the other control characters are dropped.
  return (
    text
      .replace(/\p{Surrogate}/gu, '\ufffd')
      .replace(/[\t\n\r]/g, ' ')
      // biome-ignore lint/suspicious/noControlCharactersInRegex: those are what must go
      .replace(/[\u0000-\u001f\ufffe\uffff]/g, '')
      .replace(/[&<>"]/g, mark => `&#${mark.charCodeAt(0)};`)
  )
}
