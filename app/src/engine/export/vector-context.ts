/*
 * Keeps what a canvas context would keep, the drawing state and the current path, without painting
 * anything. Path calls append SVG path data in the caller's coordinates, while translate, scale
 * and rotate only change the matrix in the state. Subclasses read state and path when stroke, fill
 * or a text is asked for, and write them in their format. Values that a canvas would ignore are
 * dropped here, before they reach that output.
 */
import type { DrawingContext } from '../../core/graphics/drawing-context.js'
import { type PlainColor, parseColor } from './css-color.js'

/** As in `matrix(a b c d e f)`. */
export type Matrix = [a: number, b: number, c: number, d: number, e: number, f: number]

/** What texts are measured with: the page's own canvas, so that they stand and break as on screen. */
export type Ruler = Pick<CanvasRenderingContext2D, 'font' | 'textBaseline' | 'measureText'>

/**
 * The font setter derives the parts from the css text and replaces them together, so they agree.
 */
interface TextFont {
  css: string
  /** As style rules take it. */
  family: string
  /** Without quotation marks. */
  face: string
  size: number
  bold: boolean
  italic: boolean
}

/**
 * What save and restore keep. The path is not among it, so it outlives a restore, as on a canvas.
 */
interface State {
  transform: Matrix
  stroke: PlainColor
  fill: PlainColor
  lineWidth: number
  globalAlpha: number
  dash: number[]
  font: TextFont
  textAlign: CanvasTextAlign
  textBaseline: CanvasTextBaseline
}

const black: PlainColor = { hex: '#000000', alpha: 1 }
const fullCircle = 2 * Math.PI

/**
 * A drawing context for formats that keep shapes as shapes. It holds the state and the path of a page's 2D context,
 * and ignores what that one ignores; the formats write down what is stroked and filled.
 */
export abstract class VectorContext implements DrawingContext {
  protected state: State = {
    transform: [1, 0, 0, 1, 0, 0],
    stroke: black,
    fill: black,
    lineWidth: 1,
    globalAlpha: 1,
    dash: [],
    font: {
      css: '10px sans-serif',
      family: 'sans-serif',
      face: 'sans-serif',
      size: 10,
      bold: false,
      italic: false,
    },
    textAlign: 'start',
    textBaseline: 'alphabetic',
  }
  /** The current path, as the path data of SVG. */
  protected path = ''
  #saved: State[] = []

  /**
   * Without a ruler given, this needs a page, since it creates a canvas there.
   */
  constructor(protected readonly ruler: Ruler = document.createElement('canvas').getContext('2d')!) {}

  abstract stroke(): void
  abstract fill(): void
  abstract fillText(text: string, x: number, y: number): void
  abstract measureText(text: string): { width: number }
  abstract drawImage(image: CanvasImageSource, x: number, y: number, width: number, height: number): void

  save(): void {
    // A shallow copy is enough only because the matrix, dashes and font are replaced and never
    // changed in place. Writing into one of them would alter the saved states too.
    this.#saved.push({ ...this.state })
  }

  restore(): void {
    // A restore without a matching save changes nothing.
    this.state = this.#saved.pop() ?? this.state
  }

  translate(x: number, y: number): void {
    this.#transform(1, 0, 0, 1, x, y)
  }

  scale(x: number, y: number): void {
    this.#transform(x, 0, 0, y, 0, 0)
  }

  rotate(angle: number): void {
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
    this.#transform(cos, sin, -sin, cos, 0, 0)
  }

  /**
   * Multiplies the new matrix onto the current one, so that the latest call applies to points
   * first. After translate(10, 0) and scale(2, 2) the matrix is 2 0 0 2 10 0, and x = 5 lands at
   * 20.
   */
  #transform(...[a, b, c, d, e, f]: Matrix): void {
    if (![a, b, c, d, e, f].every(Number.isFinite)) return
    const [A, B, C, D, E, F] = this.state.transform
    this.state.transform = [
      A * a + C * b,
      B * a + D * b,
      A * c + C * d,
      B * c + D * d,
      A * e + C * f + E,
      B * e + D * f + F,
    ]
  }

  beginPath(): void {
    this.path = ''
  }

  moveTo(x: number, y: number): void {
    this.#add('M', x, y)
  }

  lineTo(x: number, y: number): void {
    // The first point of an empty path has no line leading to it, so it becomes the start.
    this.#add(this.path ? 'L' : 'M', x, y)
  }

  quadraticCurveTo(cx: number, cy: number, x: number, y: number): void {
    this.#add('Q', cx, cy, x, y)
  }

  bezierCurveTo(c1x: number, c1y: number, c2x: number, c2y: number, x: number, y: number): void {
    this.#add('C', c1x, c1y, c2x, c2y, x, y)
  }

  arc(x: number, y: number, r: number, start: number, end: number, counterClockwise = false): void {
    if (![x, y, r, start, end].every(Number.isFinite)) return
    const direction = counterClockwise ? -1 : 1
    let sweep = (end - start) * direction
    // Brings the sweep into the range from zero to a full circle. Clockwise from 0 to -π/2 gives
    // -π/2 at first, then 3π/2, which is drawn as a large arc.
    sweep = sweep >= fullCircle ? fullCircle : ((sweep % fullCircle) + fullCircle) % fullCircle
    const arcTo = (angle: number, large: boolean) =>
      this.#add('A', r, r, 0, large ? 1 : 0, counterClockwise ? 0 : 1, ...at(angle))
    const at = (angle: number) => [x + r * Math.cos(angle), y + r * Math.sin(angle)] as const

    // Joins the arc to the path so far by a straight line, or starts the path there.
    this.lineTo(...at(start))
    if (sweep === fullCircle) {
      // An arc that ends where it starts would be none.
      arcTo(start + direction * Math.PI, false)
      arcTo(start + direction * fullCircle, false)
    } else arcTo(start + direction * sweep, sweep > Math.PI)
  }

  rect(x: number, y: number, width: number, height: number): void {
    // Checked as a whole, since the single steps would each drop only their own bad numbers and
    // leave a broken outline.
    if (![x, y, width, height].every(Number.isFinite)) return
    this.#add('M', x, y)
    this.#add('L', x + width, y)
    this.#add('L', x + width, y + height)
    this.#add('L', x, y + height)
    this.closePath()
  }

  closePath(): void {
    if (this.path) this.path += 'Z'
  }

  fillRect(x: number, y: number, width: number, height: number): void {
    // The current path is set aside and put back, because filling a rectangle must not disturb it.
    const path = this.path
    this.beginPath()
    this.rect(x, y, width, height)
    this.fill()
    this.path = path
  }

  #add(letter: string, ...numbers: number[]): void {
    // One number that isn't finite drops the whole segment, not just that number.
    if (numbers.every(Number.isFinite)) this.path += letter + numbers.map(short).join(' ')
  }

  setLineDash(lengths: number[]): void {
    // One bad length leaves the former pattern in force.
    if (!lengths.every(length => Number.isFinite(length) && length >= 0)) return
    // Gaps alone would be no line; on screen it is solid then.
    this.state.dash = lengths.some(length => length > 0) ? [...lengths] : []
  }

  get strokeStyle(): unknown {
    return this.state.stroke.hex
  }
  set strokeStyle(color: unknown) {
    // A colour that can't be parsed keeps the former one.
    this.state.stroke = parseColor(String(color)) ?? this.state.stroke
  }

  get fillStyle(): unknown {
    return this.state.fill.hex
  }
  set fillStyle(color: unknown) {
    this.state.fill = parseColor(String(color)) ?? this.state.fill
  }

  get lineWidth(): number {
    return this.state.lineWidth
  }
  set lineWidth(width: number) {
    if (Number.isFinite(width) && width > 0) this.state.lineWidth = width
  }

  get globalAlpha(): number {
    return this.state.globalAlpha
  }
  set globalAlpha(alpha: number) {
    // NaN fails both comparisons and is ignored as well.
    if (alpha >= 0 && alpha <= 1) this.state.globalAlpha = alpha
  }

  get font(): string {
    return this.state.font.css
  }
  set font(css: string) {
    // From 'bold 12px "Some Face"' come the style 'bold ', the size 12 and the quoted family; the
    // face loses its quotation marks. A text without a size in px doesn't match and leaves the
    // font as it was.
    const [, style, size, family] = /^(.*?)([\d.]+)px (.+)$/.exec(css) ?? []
    if (!family) return
    const face = family.replace(/^(['"])(.*)\1$/, '$2')
    const [bold, italic] = [style.includes('bold'), style.includes('italic')]
    this.state.font = { css, family, face, size: Number(size), bold, italic }
  }

  /** How far below a text's position the letters stand. Viewers disagree on every other line than this one. */
  protected baseline(): number {
    // The ascent is measured from the baseline in use, so the difference of two is the way between
    // them. With 9 above the alphabetic line and 4 above the middle one, letters move down by 5.
    const { ruler, state } = this
    const above = (baseline: CanvasTextBaseline) => {
      ruler.font = state.font.css
      ruler.textBaseline = baseline
      return ruler.measureText('x').fontBoundingBoxAscent
    }
    return above('alphabetic') - above(state.textBaseline)
  }

  get textAlign(): CanvasTextAlign {
    return this.state.textAlign
  }
  set textAlign(align: CanvasTextAlign) {
    this.state.textAlign = align
  }

  get textBaseline(): CanvasTextBaseline {
    return this.state.textBaseline
  }
  set textBaseline(baseline: CanvasTextBaseline) {
    this.state.textBaseline = baseline
  }
}

/** A thousandth of a pixel is finer than anybody sees. */
export function short(value: number): string {
  // 1.23456 becomes "1.235". NaN would come out as that word, which is why path numbers are
  // checked before.
  const rounded = Math.round(value * 1000) / 1000
  return String(Object.is(rounded, -0) ? 0 : rounded)
}
