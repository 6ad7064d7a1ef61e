import type { Ruler } from './vector-context.js'

/** Letters of European languages: each has one shape, whatever stands beside it. */
const SIMPLE_TEXT = /^[\x20-\x7e\xa0-\xac\xae-\u017f\u2013\u2014\u2018-\u201e\u2022\u2026]*$/

/** Browsers round lengths to parts of a pixel: rough ones for sizes and heights, fine ones for widths. */
const ROUGH = 64
const FINE = 65536

/** Tells the file of a font face by its CSS style, such as "bold italic". */
export type FontFinder = (face: string, style: string) => Uint8Array | undefined

/**
 * Measures texts by the tables of TrueType files, without a page, and finds the same widths. What isn't as simple, such as
 * Arabic or a font with ligatures, only `isBeyond` tells.
 */
export class FontRuler implements Ruler {
  font = ''
  textBaseline: CanvasTextBaseline = 'alphabetic'
  /** Whether it was asked for something that only a page can measure. */
  isBeyond = false
  readonly #fonts = new Map<string, SizedFont | null>()

  constructor(readonly find: FontFinder) {}

  measureText(text: string): TextMetrics {
    const font = this.#current()
    const width = SIMPLE_TEXT.test(text) ? font?.widthOf(text) : undefined
    if (width === undefined) this.isBeyond = true
    return {
      width: width ?? 0,
      fontBoundingBoxAscent: font?.ascentOver(this.textBaseline) ?? 0,
    } as TextMetrics
  }

  #current(): SizedFont | null {
    let known = this.#fonts.get(this.font)
    if (known === undefined) {
      const [, style, size, face] = /^(.*?) ?([\d.]+)px (.+)$/.exec(this.font) ?? []
      const file = this.find(face, style)
      known = file ? new SizedFont(new FontTables(file), Number(size)) : null
      this.#fonts.set(this.font, known)
    }
    return known
  }
}

/** Rounds in each step as browsers do. */
class SizedFont {
  /** By letter: its number in the font, and its width. */
  readonly #letters = new Map<string, [glyph: number, width: number]>()

  constructor(
    readonly tables: FontTables,
    readonly size: number,
  ) {}

  /** Undefined when the font lacks a letter. */
  widthOf(text: string): number | undefined {
    const { tables, size } = this
    let width = 0
    for (const word of text.split(/(?= )|(?<= )/)) {
      let length = 0
      let last = 0
      for (const letter of word) {
        const [glyph, own] = this.#letterOf(letter)
        if (!glyph) return undefined
        const kerning = tables.kerningOf(last, glyph)
        length += own + (kerning && Math.round((kerning * size * FINE) / tables.unitsPerEm))
        last = glyph
      }
      width = Math.fround(width + length / FINE)
    }
    return width
  }

  ascentOver(baseline: CanvasTextBaseline): number {
    const { tables, size } = this
    const height = Math.round(size * ROUGH)
    const top = Math.round(size * ROUGH * tables.letterAscent)
    const lines: Record<string, number> = { top, middle: top - height / 2, bottom: top - height }
    return Math.round((tables.ascent * size) / tables.unitsPerEm) - (lines[baseline] ?? 0) / ROUGH
  }

  #letterOf(letter: string): [glyph: number, width: number] {
    let known = this.#letters.get(letter)
    if (!known) {
      const { tables, size } = this
      const scale = Math.round((Math.floor(size * ROUGH) * FINE) / tables.unitsPerEm)
      const glyph = tables.glyphOf(letter.charCodeAt(0))
      known = [glyph, Math.round((tables.widthOf(glyph) * scale) / ROUGH)]
      this.#letters.set(letter, known)
    }
    return known
  }
}

/** What a TrueType file says about widths; lengths are in its own units. */
class FontTables {
  readonly unitsPerEm: number
  readonly ascent: number
  /** Which part of the font's size lies above the line that letters stand on. */
  readonly letterAscent: number
  readonly #file: DataView
  readonly #tables = new Map<string, number>()
  /** By pairs of letters: how much closer they stand. */
  readonly #kerning = new Map<number, number>()
  /** Where the table from Unicode to glyphs lies. */
  readonly #letters: number

  constructor(file: Uint8Array) {
    this.#file = new DataView(file.buffer, file.byteOffset, file.byteLength)
    for (let i = 0, at = 12; i < this.#file.getUint16(4); i++, at += 16)
      this.#tables.set(String.fromCharCode(...file.subarray(at, at + 4)), this.#file.getUint32(at + 8))
    this.unitsPerEm = this.#number('head', 18)
    this.ascent = this.#number('hhea', 4)
    const [above, below] = [this.#number('OS/2', 68), this.#number('OS/2', 70)]
    this.letterAscent = above / (above - below)
    this.#letters = this.#findLetters()
    this.#readKerning()
  }

  widthOf(glyph: number): number {
    const last = this.#number('hhea', 34) - 1 // the others are as wide
    return this.#file.getUint16(this.#tables.get('hmtx')! + 4 * Math.min(glyph, last))
  }

  kerningOf(left: number, right: number): number {
    return this.#kerning.get(left * 65536 + right) ?? 0
  }

  #number(table: string, at: number): number {
    return this.#file.getInt16(this.#tables.get(table)! + at)
  }

  #findLetters(): number {
    const start = this.#tables.get('cmap')!
    for (let i = 0, at = start + 4; i < this.#file.getUint16(start + 2); i++, at += 8) {
      const table = start + this.#file.getUint32(at + 4)
      if (this.#file.getUint16(at) === 3 && this.#file.getUint16(table) === 4) return table
    }
    throw new Error('The font has no table of letters.')
  }

  /** Zero when the font lacks it. */
  glyphOf(code: number): number {
    const file = this.#file
    const size = file.getUint16(this.#letters + 6) // twice the number of segments
    let end = this.#letters + 14
    while (file.getUint16(end) < code) end += 2
    const first = file.getUint16(end + size + 2)
    const delta = file.getUint16(end + 2 * size + 2)
    const offset = file.getUint16(end + 3 * size + 2)
    if (code < first) return 0
    if (offset === 0) return (code + delta) & 0xffff
    const number = file.getUint16(end + 3 * size + 2 + offset + 2 * (code - first))
    return number && (number + delta) & 0xffff
  }

  #readKerning(): void {
    const start = this.#tables.get('kern')
    if (!start) return
    const count = this.#file.getUint16(start + 10)
    for (let i = 0, at = start + 18; i < count; i++, at += 6) {
      const pair = this.#file.getUint16(at) * 65536 + this.#file.getUint16(at + 2)
      this.#kerning.set(pair, this.#file.getInt16(at + 4))
    }
  }
}
