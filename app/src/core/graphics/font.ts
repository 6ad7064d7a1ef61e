/** A text font of a view. Stored as text: "Arial;13;0". */
export class Font {
  static readonly FS_NORMAL = 0
  static readonly FS_BOLD = 1
  static readonly FS_ITALIC = 2
  static readonly FS_BOLD_ITALIC = 3

  face: string
  /** In pixels, at zoom 1. */
  size: number
  style: number

  constructor(face?: string | null, size?: number | null, style?: number | null) {
    this.face = face || 'Arial'
    this.size = size || 12
    this.style = style ?? Font.FS_NORMAL
  }

  set(face: string, size: number, style: number): void {
    this.face = face
    this.size = size
    this.style = style
  }

  assign(font: Font): void {
    this.set(font.face, font.size, font.style)
  }

  copy(): Font {
    const copy = new Font()
    copy.assign(this)
    return copy
  }

  __write(): string {
    return `${this.face};${this.size};${this.style}`
  }

  /** A part "?", or one that can't be read, leaves that part of the font as it is. */
  __read(text: string): void {
    const { face = this.face, size = this.size, style = this.style } = partsOf(text)
    this.set(face, size, style)
  }
}

/**
 * A face as style rules take it: nearly all as they stand, also a list such as "Arial, serif". In a name with an
 * apostrophe, or with a word that begins with a digit, they miss the quotation marks.
 */
export const familyOf = (face: string): string => face.split(',').map(quoted).join()

function quoted(name: string): string {
  const plain = name.trim()
  return /'|(^| )\d/.test(plain) && !/^(['"]).*\1$/.test(plain) ? JSON.stringify(plain) : name
}

/** A project has thousands of views and a handful of fonts. */
const known = new Map<string, Partial<Font>>()

function partsOf(text: string): Partial<Font> {
  let parts = known.get(text)
  if (!parts) {
    if (known.size > 100) known.clear()
    const [face, size, style] = text.split(';')
    known.set(text, (parts = { face: face === '?' ? undefined : face, size: read(size), style: read(style) }))
  }
  return parts
}

function read(part: string | undefined): number | undefined {
  const value = part?.trim() ? Number(part) : Number.NaN
  return Number.isFinite(value) ? value : undefined
}
