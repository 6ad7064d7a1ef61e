import { type Choice, choicesOf } from './widgets/choices.js'

export const FONT_SIZES: Choice[] = [8, 9, 10, 11, 12, 13, 15, 16, 18, 20, 22, 24, 26, 28, 32, 36, 42].map(
  size => ({ value: size, text: String(size) }),
)

/** The names of all fonts for diagrams, as choices. */
export const fontFaces = () => choicesOf(Object.keys(app.fontManager.fonts).sort())

/** A typed font name without the sign that parts a font's written form. */
export const cleanFontFace = (typed: string) => typed.replaceAll(';', '').trim()

/** A typed size as it counts, at least 1; empty when it does not begin with a number. */
export function cleanFontSize(typed: string): string {
  const size = Number.parseInt(typed, 10)
  return Number.isNaN(size) ? '' : String(Math.max(1, size))
}
