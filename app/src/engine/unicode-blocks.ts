/**
 * Sorts characters by Unicode block, so that a text can be cut into pieces that each take one
 * font. The table is parsed once, when the module loads, into pairs of numbers. A pair's position
 * is its block number, so a line that is added, dropped or moved shifts the numbers of those after
 * it. The membership test and the default way to cut a text both search these pairs with a single
 * UTF-16 code.
 */
const blocks = `
0000 007F Basic Latin
0080 00FF Latin-1 Supplement
0100 017F Latin Extended-A
0180 024F Latin Extended-B
0250 02AF IPA Extensions
02B0 02FF Spacing Modifier Letters
0300 036F Combining Diacritical Marks
0370 03FF Greek and Coptic
0400 04FF Cyrillic
0500 052F Cyrillic Supplement
0530 058F Armenian
0590 05FF Hebrew
0600 06FF Arabic
0700 074F Syriac
0780 07BF Thaana
0900 097F Devanagari
0980 09FF Bengali
0A00 0A7F Gurmukhi
0A80 0AFF Gujarati
0B00 0B7F Oriya
0B80 0BFF Tamil
0C00 0C7F Telugu
0C80 0CFF Kannada
0D00 0D7F Malayalam
0D80 0DFF Sinhala
0E00 0E7F Thai
0E80 0EFF Lao
0F00 0FFF Tibetan
1000 109F Myanmar
10A0 10FF Georgian
1100 11FF Hangul Jamo
1200 137F Ethiopic
13A0 13FF Cherokee
1400 167F Unified Canadian Aboriginal Syllabics
1680 169F Ogham
16A0 16FF Runic
1700 171F Tagalog
1720 173F Hanunoo
1740 175F Buhid
1760 177F Tagbanwa
1780 17FF Khmer
1800 18AF Mongolian
1900 194F Limbu
1950 197F Tai Le
19E0 19FF Khmer Symbols
1D00 1D7F Phonetic Extensions
1E00 1EFF Latin Extended Additional
1F00 1FFF Greek Extended
2000 206F General Punctuation
2070 209F Superscripts and Subscripts
20A0 20CF Currency Symbols
20D0 20FF Combining Diacritical Marks for Symbols
2100 214F Letterlike Symbols
2150 218F Number Forms
2190 21FF Arrows
2200 22FF Mathematical Operators
2300 23FF Miscellaneous Technical
2400 243F Control Pictures
2440 245F Optical Character Recognition
2460 24FF Enclosed Alphanumerics
2500 257F Box Drawing
2580 259F Block Elements
25A0 25FF Geometric Shapes
2600 26FF Miscellaneous Symbols
2700 27BF Dingbats
27C0 27EF Miscellaneous Mathematical Symbols-A
27F0 27FF Supplemental Arrows-A
2800 28FF Braille Patterns
2900 297F Supplemental Arrows-B
2980 29FF Miscellaneous Mathematical Symbols-B
2A00 2AFF Supplemental Mathematical Operators
2B00 2BFF Miscellaneous Symbols and Arrows
2E80 2EFF CJK Radicals Supplement
2F00 2FDF Kangxi Radicals
2FF0 2FFF Ideographic Description Characters
3000 303F CJK Symbols and Punctuation
3040 309F Hiragana
30A0 30FF Katakana
3100 312F Bopomofo
3130 318F Hangul Compatibility Jamo
3190 319F Kanbun
31A0 31BF Bopomofo Extended
31F0 31FF Katakana Phonetic Extensions
3200 32FF Enclosed CJK Letters and Months
3300 33FF CJK Compatibility
3400 4DBF CJK Unified Ideographs Extension A
4DC0 4DFF Yijing Hexagram Symbols
4E00 9FFF CJK Unified Ideographs
A000 A48F Yi Syllables
A490 A4CF Yi Radicals
AC00 D7AF Hangul Syllables
D800 DB7F High Surrogates
DB80 DBFF High Private Use Surrogates
DC00 DFFF Low Surrogates
E000 F8FF Private Use Area
F900 FAFF CJK Compatibility Ideographs
FB00 FB4F Alphabetic Presentation Forms
FB50 FDFF Arabic Presentation Forms-A
FE00 FE0F Variation Selectors
FE20 FE2F Combining Half Marks
FE30 FE4F CJK Compatibility Forms
FE50 FE6F Small Form Variants
FE70 FEFF Arabic Presentation Forms-B
FF00 FFEF Halfwidth and Fullwidth Forms
FFF0 FFFF Specials`

/** First and last character code of each Unicode block, by the block numbers that font lists use. */
export const UNICODE_RANGES = blocks
  .trim()
  .split('\n')
  .map(line => line.split(' ', 2).map(code => Number.parseInt(code, 16)) as [first: number, last: number])

/** Whether the text's first character lies in one of the blocks. */
export function inUnicodeRanges(blockNumbers: number[], text: string): boolean {
  // An empty text gives NaN here, which lies in no range, so the answer is false. Of a character
  // beyond FFFF this is the first half of its pair: U+1F600 gives D83D, which counts as High
  // Surrogates.
  const code = text.charCodeAt(0)
  return blockNumbers.some(number => {
    // Each number has to be an index into the table, since a missing entry can't be destructured
    // and throws. Number 8 is 0400 to 04FF, so [8] accepts Ж with its code 0416.
    const [first, last] = UNICODE_RANGES[number]
    return code >= first && code <= last
  })
}

/** What a reader sees as one character: a letter with its accents, both halves of a pair. */
const character = /\P{M}\p{M}*|\p{M}+/gu

/**
 * Cuts a text into runs that are written in one font. `fontOf` answers the font of a character; without it,
 * the Unicode block decides.
 */
export function tokenize(text: string, fontOf: (character: string) => unknown = blockOf): string[] {
  // Each code point matches one branch of the pattern, so the runs joined together give the whole
  // text again. By blocks, "abc где" becomes "abc " and "где", as the space lies in the same block
  // as the Latin letters.
  const runs: string[] = []
  let last: unknown
  // For an empty text, match answers null instead of an empty list.
  for (const each of text.match(character) ?? []) {
    const font = fontOf(each)
    // Without the check of the length, a first character for which fontOf answers undefined would
    // equal the initial value of last and get lost. Fonts are compared by identity: fontOf has to
    // answer the same value for the same font, not a new object each time.
    if (runs.length > 0 && font === last) runs[runs.length - 1] += each
    else runs.push(each)
    last = font
  }
  return runs
}

const blockOf = (character: string) => {
  // The first code decides for the accents after it, too: e followed by 0301 counts as block 0.
  // Codes in a gap of the table, such as 0860, get -1 and form runs with each other.
  const code = character.charCodeAt(0)
  return UNICODE_RANGES.findIndex(([first, last]) => code >= first && code <= last)
}
