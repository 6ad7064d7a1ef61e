/*
 * Turns drawing calls into lines of text that a test can compare. Path calls convert their points
 * to device coordinates at once and collect them as words; stroke and fill join these with the
 * current style into one entry of the log, and take empties it. Position and scale live in a frame
 * object that is replaced and not changed, so save can keep a reference to the old one.
 */
import type { DrawingContext } from 'tessaly/core/graphics/drawing-context.js'

/** Where the origin lies on the device, and how many pixels a unit takes. */
interface Frame {
  x: number
  y: number
  size: number
  /**
   * Only a mark for text, which then gets the word "upwards"; coordinates are not rotated.
   */
  turned: boolean
}

/**
 * Two decimals are kept, so 2.346 becomes 2.35; adding 0 turns -0 into 0.
 */
const short = (value: number) => Math.round(value * 100) / 100 + 0

/**
 * A drawing context that writes down what becomes visible, in device pixels: "stroke M0,0 L10,0". Colour, line width,
 * opacity and dashes follow where they aren't black, 1, 1 and none. Every letter is half as wide as the font is high.
 */
export class RecordingContext implements DrawingContext {
  log: string[] = []

  strokeStyle = '#000000'
  fillStyle = '#000000'
  lineWidth = 1
  globalAlpha = 1
  font = '10px sans-serif'
  textAlign: CanvasTextAlign = 'start'
  textBaseline: CanvasTextBaseline = 'alphabetic'
  #dash: number[] = []
  #frame: Frame = { x: 0, y: 0, size: 1, turned: false }
  #path: string[] = []
  #saved: (() => void)[] = []

  /** What was drawn since the last call. */
  take(): string[] {
    return this.log.splice(0)
  }

  save(): void {
    const { strokeStyle, fillStyle, lineWidth, globalAlpha, font, textAlign, textBaseline } = this
    const dash = this.#dash
    const frame = this.#frame
    // The current path is left out, so restore brings back style, dash and frame but keeps the
    // points gathered since. With nothing saved, restore does nothing.
    this.#saved.push(() => {
      Object.assign(this, { strokeStyle, fillStyle, lineWidth, globalAlpha, font, textAlign, textBaseline })
      this.#dash = dash
      this.#frame = frame
    })
  }

  restore(): void {
    this.#saved.pop()?.()
  }

  translate(x: number, y: number): void {
    const { size } = this.#frame
    // The shift counts in scaled units: after scale(2), translate(10, 0) moves the origin by 20
    // pixels.
    this.#frame = { ...this.#frame, x: this.#frame.x + x * size, y: this.#frame.y + y * size }
  }

  scale(factor: number): void {
    this.#frame = { ...this.#frame, size: this.#frame.size * factor }
  }

  rotate(): void {
    this.#frame = { ...this.#frame, turned: true }
  }

  beginPath(): void {
    this.#path = []
  }

  moveTo(x: number, y: number): void {
    this.#step('M', x, y)
  }

  lineTo(x: number, y: number): void {
    this.#step('L', x, y)
  }

  quadraticCurveTo(...points: number[]): void {
    this.#step('Q', ...points)
  }

  bezierCurveTo(...points: number[]): void {
    this.#step('C', ...points)
  }

  rect(x: number, y: number, width: number, height: number): void {
    // Recorded as two opposite corners, so shift and scale apply to both.
    this.#step('R', x, y, x + width, y + height)
  }

  /** Angles in degrees, from 0. */
  arc(x: number, y: number, r: number, start: number, end: number, counterClockwise = false): void {
    // A negative angle gets one full turn added: -π/2 becomes 270, while 2π stays 360.
    const degrees = [start, end].map(angle => short((angle * 180) / Math.PI + (angle < 0 ? 360 : 0)))
    const way = counterClockwise ? 'ccw' : 'cw'
    this.#path.push(`A${this.#at(x, y)} r${short(r * this.#frame.size)} ${degrees.join('→')} ${way}`)
  }

  closePath(): void {
    this.#path.push('Z')
  }

  stroke(): void {
    // Line width 2 at size 0.5 gives 1 and is left out.
    const width = short(this.lineWidth * this.#frame.size)
    const dash = this.#dash.length > 0 ? `dash ${this.#dash.join(' ')}` : ''
    this.#write('stroke', ...this.#path, this.strokeStyle, width === 1 ? '' : `width ${width}`, dash)
  }

  fill(): void {
    this.#write('fill', ...this.#path, this.fillStyle)
  }

  fillRect(x: number, y: number, width: number, height: number): void {
    this.#write('fill', `R${this.#at(x, y)} ${this.#at(x + width, y + height)}`, this.fillStyle)
  }

  fillText(text: string, x: number, y: number): void {
    const turned = this.#frame.turned ? 'upwards' : ''
    this.#write(
      'text',
      `"${text}"`,
      this.#at(x, y),
      this.textAlign,
      this.textBaseline,
      turned,
      this.fillStyle,
    )
  }

  measureText(text: string): { width: number } {
    // Needs a size in px in the font, else this throws; four letters at 13px are 26 wide.
    return { width: (text.length * Number.parseFloat(/[\d.]+(?=px)/.exec(this.font)![0])) / 2 }
  }

  drawImage(image: CanvasImageSource, x: number, y: number, width: number, height: number): void {
    this.#write('picture', (image as HTMLImageElement).src, this.#at(x, y), this.#at(x + width, y + height))
  }

  setLineDash(lengths: number[]): void {
    this.#dash = lengths
  }

  #at(x: number, y: number): string {
    const { size } = this.#frame
    return `${short(x * size + this.#frame.x)},${short(y * size + this.#frame.y)}`
  }

  #step(letter: string, ...numbers: number[]): void {
    const points: string[] = []
    for (let i = 0; i < numbers.length; i += 2) points.push(this.#at(numbers[i], numbers[i + 1]))
    this.#path.push(letter + points.join(' '))
  }

  #write(...words: string[]): void {
    const alpha = this.globalAlpha === 1 ? '' : `alpha ${this.globalAlpha}`
    // Empty words drop out, and so does black. A drawn text has quotes around it, so an empty one
    // still shows as "".
    this.log.push([...words, alpha].filter(word => word && word !== '#000000').join(' '))
  }
}
