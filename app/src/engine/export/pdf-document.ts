import PDFDocument from 'pdfkit'
import drawSvg from 'svg-to-pdfkit'
import { files } from '../../platform/files.js'
import type { FontDefinition, FontManager } from '../font-manager.js'
import { contentOf } from './picture-content.js'
import './standard-fonts.js'

type Style = 'regular' | 'italic' | 'bold' | 'boldItalic'

export function styleOf(bold: boolean, italic: boolean): Style {
  if (bold) return italic ? 'boldItalic' : 'bold'
  return italic ? 'italic' : 'regular'
}

const genericFaces: Record<string, string> = {
  serif: 'Times New Roman',
  'sans-serif': 'Arial',
  monospace: 'Courier New',
}

/** What the PDF writer knows of a font file that it embeds. */
interface EmbeddedFont {
  font?: { hasGlyphForCodePoint(code: number): boolean }
}

/** A PDF document that is made in memory, with the fonts of a font manager. */
export class PdfDocument extends PDFDocument {
  declare parts: Uint8Array[]
  /** Reads a picture that can be placed many times. */
  declare openImage: (bytes: Uint8Array) => unknown
  #chosen = new Map<string, string>()
  #read = new Set<string>()
  #unusable = new Set<string>()
  #pictures = new Map<CanvasImageSource, unknown>()

  constructor(
    options: PDFKit.PDFDocumentOptions,
    readonly fonts: FontManager,
  ) {
    super(options)
  }

  /** The writer hands over its bytes here, beginning within its constructor. */
  push(bytes: Uint8Array | null): boolean {
    this.parts ??= []
    if (bytes) this.parts.push(bytes)
    return true
  }

  /** Ends the document and answers the whole file. */
  finish(): Uint8Array {
    this.end()
    const whole = new Uint8Array(this.parts.reduce((length, part) => length + part.length, 0))
    let at = 0
    for (const part of this.parts) {
      whole.set(part, at)
      at += part.length
    }
    return whole
  }

  /** The font in which a character is written: the face's own, else one that has the character. */
  fontFor(face: string, style: Style, character: string): string {
    const key = `${style} ${face} ${character}`
    let name = this.#chosen.get(key)
    if (name === undefined) {
      const candidates = [
        this.fonts.getFontInfo(face, character),
        this.fonts.getDefaultFontInfo(character),
        ...this.fonts.defaultFonts,
      ].filter(font => font !== null)
      const font = candidates.find(each => this.#has(each, style, character)) ?? candidates[1]
      name = font[style]
      this.#chosen.set(key, name)
    }
    return name
  }

  #has(font: FontDefinition, style: Style, character: string): boolean {
    if (font.predefined) return true
    if (!this.#canUse(font[style])) return false
    const { font: file } = (this as unknown as { _font: EmbeddedFont })._font
    return file?.hasGlyphForCodePoint(character.codePointAt(0)!) ?? true
  }

  /** Users may take away or damage the files of their fonts. */
  #canUse(name: string): boolean {
    if (this.#unusable.has(name)) return false
    try {
      this.select(name)
      return true
    } catch (error) {
      console.error(`The font file ${name} can't be used`, error)
      this.#unusable.add(name)
      return false
    }
  }

  /** Font files are large, so each is read when the first text needs it. */
  select(name: string): this {
    const path = this.fonts.files[name]
    if (path && !this.#read.has(name)) {
      this.registerFont(name, files.readBytes(path) as Buffer)
      this.#read.add(name)
    }
    return this.font(name)
  }

  /** The first face that is there, of a list as style rules write it. */
  #faceOf(family: string): string {
    const faces = family.split(',').map(name => name.trim().replace(/^['"]|['"]$/g, ''))
    return (
      faces.map(name => genericFaces[name] ?? name).find(name => this.fonts.fonts[name]) ?? genericFaces.serif
    )
  }

  /** Fills the box with a picture, as the screen does. */
  picture(source: CanvasImageSource, x: number, y: number, width: number, height: number): void {
    const content = contentOf(source)
    if ('svg' in content) {
      drawSvg(this, content.svg, x, y, {
        width,
        height,
        fontCallback: (family, bold, italic) => {
          const name = this.fontFor(this.#faceOf(family), styleOf(bold, italic), 'A')
          this.select(name)
          return name
        },
        // A picture from a stranger reads no other files.
        imageCallback: address => (address.startsWith('data:') ? address : ''),
        warningCallback: warning => console.warn(warning),
      })
      return
    }
    const picture = this.#pictures.get(source) ?? this.openImage(content.bytes)
    this.#pictures.set(source, picture)
    this.image(picture as string, x, y, { width, height })
  }
}
