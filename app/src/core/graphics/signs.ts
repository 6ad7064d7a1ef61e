// Chinese and Japanese have no blanks between words. Their lines end beside any sign, but no mark leaves what it belongs to.

/** With the letters of Japanese, and with marks that are as wide. */
const SIGN = String.raw`[\p{Script=Han}\u3000-\u30ff\uff00-\uff9f]`
const OPENING = String.raw`[\p{Ps}\p{Pi}]`
/** Also what repeats or lengthens the sign before, and the small letters of Japanese. */
const CLOSING = String.raw`[\p{Pe}\p{Pf}\p{Po}\p{Lm}\p{M}ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ]`

const BESIDE_SIGNS = new RegExp(`(?:(?<=${SIGN})|(?=${SIGN}))(?<!${OPENING})(?!${CLOSING})`, 'u')
const SIGNS = new RegExp(SIGN, 'gu')

/** Korean has blanks, also where it borrows Chinese signs. */
const KOREAN = /\p{Script=Hangul}/u

/** So many stay together: lines are no narrower, and boxes that fit their texts become no columns. */
const FEW = 10

/**
 * The lines of a text with words that are wider than the width and break between their signs; null when it has none. Signs
 * count as wide as they are high: so lines end at the same places on screen and on paper, in whatever font.
 */
export function breakSigns(
  text: string,
  width: number,
  size: number,
  widthOf: (letters: string) => number,
): string[] | null {
  if (text.length <= FEW || text.search(SIGNS) < 0) return null
  const room = Math.max(width, FEW * size)
  const lengthOf = (part: string) => {
    const letters = part.replace(SIGNS, '')
    return widthOf(letters) + (part.length - letters.length) * size
  }
  const words = text.split(' ').map(word => (lengthOf(word) > room ? piecesOf(word) : [word]))
  if (words.every(({ length }) => length === 1)) return null
  const lines: string[] = []
  let line: string | null = null // a text may begin with blanks
  const add = (blank: string, piece: string) => {
    const longer = line === null ? piece : line + blank + piece
    if (line === null || lengthOf(longer) <= room) {
      line = longer
    } else {
      if (line) lines.push(line)
      line = piece
    }
  }
  for (const [start, ...others] of words) {
    add(' ', start)
    for (const piece of others) add('', piece)
  }
  return line ? [...lines, line] : lines
}

const piecesOf = (word: string): string[] => (KOREAN.test(word) ? [word] : word.split(BESIDE_SIGNS))
