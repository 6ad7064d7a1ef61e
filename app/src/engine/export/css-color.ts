/** A colour as picture formats want it: six digits, and the opacity beside them. */
export interface PlainColor {
  hex: string
  alpha: number
}

const known = new Map<string, PlainColor | null>()

/** Reads every colour text that the screen reads; null for any other. */
export function parseColor(text: string): PlainColor | null {
  let color = known.get(text)
  if (color === undefined) {
    color = readHex(text) ?? askPage(text)
    known.set(text, color)
  }
  return color
}

function readHex(text: string): PlainColor | null {
  let digits = /^\s*#([\da-f]{3,8})\s*$/i.exec(text)?.[1].toLowerCase()
  if (!digits || digits.length === 5 || digits.length === 7) return null
  if (digits.length < 6) digits = digits.replace(/./g, '$&$&')
  return { hex: `#${digits.slice(0, 6)}`, alpha: Number.parseInt(digits.slice(6) || 'ff', 16) / 255 }
}

let page: CanvasRenderingContext2D | null | undefined

/** A canvas ignores what it can't read, so a colour that it knows replaces any other. */
function askPage(text: string): PlainColor | null {
  page ??= globalThis.document?.createElement('canvas').getContext('2d', { willReadFrequently: true })
  if (!page) return null
  const answers = ['#000000', '#ffffff'].map(before => {
    page!.fillStyle = before
    page!.fillStyle = text
    return page!.fillStyle as string
  })
  if (answers[0] !== answers[1]) return null
  page.clearRect(0, 0, 1, 1)
  page.fillRect(0, 0, 1, 1)
  const [r, g, b, a] = page.getImageData(0, 0, 1, 1).data
  const parts = /^rgba\((\d+), (\d+), (\d+), ([\d.]+)\)$/.exec(answers[0])?.slice(1).map(Number) ?? [
    r,
    g,
    b,
    a / 255,
  ]
  const hex = parts.slice(0, 3).map(part => part.toString(16).padStart(2, '0'))
  return { hex: `#${hex.join('')}`, alpha: parts[3] }
}
