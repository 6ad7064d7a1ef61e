/** A canvas reads every form of a colour and writes it in one. */
let context: CanvasRenderingContext2D | undefined

/**
 * Any colour text of a style sheet as "#" and six hex digits, and two more for its opacity when it is not opaque;
 * null for a text that is no colour.
 */
export function toHexColor(text: string): string | null {
  if (!CSS.supports('color', text)) return null
  context ??= document.createElement('canvas').getContext('2d')!
  context.fillStyle = '#000000'
  context.fillStyle = text
  const written = context.fillStyle as string
  if (written.startsWith('#')) return written
  const [red, green, blue, opacity] = written.match(/[\d.]+/g)!.map(Number)
  return `#${[red!, green!, blue!, Math.round(opacity! * 255)].map(twoDigits).join('')}`
}

const twoDigits = (value: number) => value.toString(16).padStart(2, '0')
