import { EventEmitter } from '../core/event-emitter.js'
import { files, join } from '../platform/files.js'
import { inUnicodeRanges, UNICODE_RANGES } from './unicode-blocks.js'

/** One entry of a font folder's "font.json". */
export interface FontDefinition {
  /** The face that users choose, or "default" for a font that steps in where others lack a character. */
  name: string
  regular: string
  italic: string
  bold: string
  boldItalic: string
  /** Numbers of the Unicode blocks that the font covers; without them it covers every character. */
  unicodeRanges?: number[]
  /** One of the PDF writer's own fonts: the styles are their names, there are no files. */
  predefined?: boolean
  /** The folder, added on loading. */
  path: string
}

const styles = ['regular', 'italic', 'bold', 'boldItalic'] as const

/** Knows the fonts that diagrams can use: on the page, and in PDF documents. */
export class FontManager extends EventEmitter {
  /** The faces that users choose from, by name. */
  fonts: Record<string, FontDefinition> = Object.create(null)
  defaultFonts: FontDefinition[] = []
  defaultFont: FontDefinition | null = null
  /** Path of every font file, by file name. */
  files: Record<string, string> = Object.create(null)
  #unicodeMap: Map<number, FontDefinition> | null = null

  registerFont(font: FontDefinition): void {
    checkDefinition(font)
    if (font.name === 'default') this.registerDefaultFont(font)
    else this.registerUserFont(font)
  }

  registerUserFont(font: FontDefinition): void {
    if (!font.predefined) this.registerFontFiles(font)
    this.fonts[font.name] = font
  }

  registerDefaultFont(font: FontDefinition): void {
    this.registerFontFiles(font)
    this.defaultFonts.push(font)
    if (!font.unicodeRanges) this.defaultFont = font
    this.#unicodeMap = null
  }

  /** Character code to the default font that covers it. There are many thousands, and most windows never ask. */
  get unicodeMap(): Map<number, FontDefinition> {
    if (this.#unicodeMap) return this.#unicodeMap
    const map = new Map<number, FontDefinition>()
    for (const font of this.defaultFonts) {
      for (const block of font.unicodeRanges ?? []) {
        const [first, last] = UNICODE_RANGES[block]
        for (let code = first; code <= last; code++) map.set(code, font)
      }
    }
    this.#unicodeMap = map
    return map
  }

  registerFontFiles(font: FontDefinition): void {
    for (const style of styles) this.files[font[style]] = join(font.path, font[style])
  }

  /** The font that steps in for the text's first character. */
  getDefaultFontInfo(text?: string | null): FontDefinition | null {
    return (text && this.unicodeMap.get(text.charCodeAt(0))) || this.defaultFont
  }

  /** The named font, unless it says that it lacks the text's first character. */
  getFontInfo(face: string, text: string): FontDefinition | null {
    const font = this.fonts[face]
    const covers = font && (!font.unicodeRanges || inUnicodeRanges(font.unicodeRanges, text))
    return covers ? font : this.getDefaultFontInfo(text)
  }

  /** Makes the face known to the page, so that it draws with the shipped files whatever the system has. */
  addFontToStyle(font: FontDefinition): void {
    const style = document.createElement('style')
    style.textContent = fontFaceRules(font)
    document.head.append(style)
  }

  loadFont(folder: string, description?: string | null): void {
    try {
      const definitions: FontDefinition[] = JSON.parse(
        description ?? files.readText(join(folder, 'font.json')),
      )
      for (const font of definitions) {
        font.path = folder.replaceAll('\\', '/')
        this.registerFont(font)
        if (font.name !== 'default' && !font.predefined) this.addFontToStyle(font)
        this.emit('load', font)
      }
    } catch (error) {
      console.error(error)
    }
  }

  loadFontDir(location: string): void {
    try {
      for (const [name, content] of Object.entries(files.tree(location, 2)))
        if (content !== null && typeof content === 'object')
          this.loadFont(join(location, name), content['font.json'] as string | null | undefined)
    } catch (error) {
      console.error('Error during font loading: ', error)
    }
  }

  loadDefaultFonts(): void {
    this.loadFontDir(join(app.getAppPath(), 'resources/fonts'))
  }

  loadCustomFonts(): void {
    const location = join(app.getUserPath(), 'fonts')
    if (files.exists(location)) this.loadFontDir(location)
  }
}

function checkDefinition(font: FontDefinition): void {
  // Views store their font as "face;size;style".
  if (typeof font.name !== 'string' || !font.name || font.name.includes(';')) {
    throw new Error(`A font can't have the name ${JSON.stringify(font.name)}.`)
  }
  for (const style of styles) {
    if (!font[style] && !font.predefined) throw new Error(`The font "${font.name}" names no ${style} file.`)
  }
  for (const block of font.unicodeRanges ?? []) {
    if (!UNICODE_RANGES[block]) throw new Error(`The font "${font.name}" names an unknown block: ${block}.`)
  }
}

export function fontFaceRules(font: FontDefinition): string {
  const rule = (file: string, weight: string, style: string) => {
    const source = quote(files.address(join(font.path, file)))
    return `@font-face { font-family: ${quote(font.name)}; src: url(${source}); font-weight: ${weight}; font-style: ${style};}\n`
  }
  return [
    rule(font.regular, 'normal', 'normal'),
    rule(font.italic, 'normal', 'italic'),
    rule(font.bold, 'bold', 'normal'),
    rule(font.boldItalic, 'bold', 'italic'),
  ].join('')
}

/** A text for a style rule: font folders come from strangers too. */
const quote = (text: string) =>
  `"${text.replace(/[^\w ./:%-]/gu, character => `\\${character.codePointAt(0)!.toString(16)} `)}"`
