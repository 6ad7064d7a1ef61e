import makeBidi from 'bidi-js'

const bidi = makeBidi()

/** A part of a line in which all letters run the same way. */
interface Stretch {
  text: string
  isLeftward: boolean
}

/** What stands side by side in a line, from left to right, as on screen: Hebrew and Arabic run leftward. */
export function stretchesOf(line: string): Stretch[] {
  const order = bidi.getEmbeddingLevels(line, 'ltr')
  const { levels } = order
  const stretches: number[][] = []
  for (const place of bidi.getReorderedIndices(line, order)) {
    const last = stretches.at(-1)
    const goesOn = last && levels[place] === levels[last[0]] && Math.abs(place - last.at(-1)!) === 1
    if (goesOn) last.push(place)
    else stretches.push([place])
  }
  return stretches.map(places => {
    const [start, end] = [places[0], places.at(-1)!]
    if (levels[start] % 2 === 0) return { text: line.slice(start, end + 1), isLeftward: false }
    const signs = [...line.slice(end, start + 1)].map(each => bidi.getMirroredCharacter(each) ?? each)
    const isLeftward = signs.some(each => /\p{L}/u.test(each))
    return { text: (isLeftward ? signs : signs.reverse()).join(''), isLeftward } // signs alone have no direction
  })
}
