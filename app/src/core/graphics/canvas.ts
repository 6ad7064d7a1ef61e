import { greatest } from '../extremes.js'
import { Color } from './color.js'
import type { DrawingContext, Pen } from './drawing-context.js'
import { GridFactor, ZoomFactor } from './factors.js'
import { Font, familyOf } from './font.js'
import { drawIconScript, type IconColors } from './icon-script.js'
import type { PathCommand, Radii } from './outlines.js'
import * as outlines from './outlines.js'
import { paintPicture } from './picture-copies.js'
import { drawCrossedBox, hasArrived, isBroken } from './pictures.js'
import { Point } from './point.js'
import { Rect } from './rect.js'
import { shownArea } from './screen.js'
import { breakSigns } from './signs.js'
import { keepTextWidth, knownTextWidth } from './text-widths.js'

type Dash = number[] | null
type SavedState = Pick<Canvas, 'color' | 'fillColor' | 'fontColor' | 'font' | 'lineWidth' | 'alpha'>

/** Nobody can read smaller letters, in device pixels: pictures made of pixels go without them. */
const SMALLEST_LETTERS = 3

/** The last answers of `toHTML5Font`: thousands of texts in a row have one of a few fonts. */
const knownFonts = new Map<number, { face: string; size: number; text: string }>()

const fontStyles: Record<number, string> = {
  [Font.FS_BOLD]: 'bold',
  [Font.FS_ITALIC]: 'italic',
  [Font.FS_BOLD_ITALIC]: 'bold italic',
}

/**
 * The surface that views draw themselves on. It takes diagram coordinates, applies origin, zoom and pixel ratio,
 * and leaves no trace of an operation in its context. Angles are radians and turn clockwise on the screen;
 * rectangles are two opposite corners, in any order.
 */
export class Canvas {
  static readonly AL_LEFT = 0
  static readonly AL_RIGHT = 1
  static readonly AL_CENTER = 2
  static readonly AL_TOP = 3
  static readonly AL_BOTTOM = 4
  static readonly AL_MIDDLE = 5

  context: DrawingContext
  stateStack: SavedState[] = []
  color: string = Color.BLACK
  fillColor: string = Color.WHITE
  fontColor: string = Color.BLACK
  font = new Font('Arial', 12, Font.FS_NORMAL)
  lineWidth = 1
  alpha = 1
  /** Added to every diagram coordinate before it is scaled. */
  origin = new Point(0, 0)
  zoomFactor = new ZoomFactor(1, 1)
  /** For whoever converts mouse positions; drawing doesn't read it. */
  gridFactor = new GridFactor(1, 1)
  /** False while somebody draws in device pixels. */
  coordTransformApplied = true
  /** Device pixels per screen pixel. */
  ratio = 1
  /** Whether the context stands in diagram coordinates for a whole picture. */
  isFramed = false
  /** What can be seen of that picture, if it has bounds. */
  #shown: Rect | null = null
  /** Whether it is a page with letters of its own, on which words break where they do on screen. */
  readonly isPaper: boolean = false
  /** How often a text has broken within a word. */
  brokenWords = 0
  #keepsWords = false

  constructor(context: DrawingContext) {
    this.context = context
  }

  /** The font as style sheets write it. */
  static toHTML5Font({ face, size, style }: Font): string {
    let known = knownFonts.get(style)
    if (known?.face !== face || known.size !== size) {
      known = { face, size, text: `${fontStyles[style] ?? ''} ${size}px ${familyOf(face)}` }
      knownFonts.set(style, known)
    }
    return known.text
  }

  storeState(): void {
    const { color, fillColor, fontColor, font, lineWidth, alpha } = this
    this.stateStack.push({ color, fillColor, fontColor, font: font.copy(), lineWidth, alpha })
  }

  restoreState(): void {
    Object.assign(this, this.stateStack.pop())
  }

  transform(): void {
    const { context, origin } = this
    context.save()
    if (this.isFramed === this.coordTransformApplied) return
    const scale = this.zoomFactor.getScale() * this.ratio
    if (this.isFramed) {
      context.scale(1 / scale, 1 / scale)
      context.translate(-origin.x * scale, -origin.y * scale)
    } else {
      context.translate(origin.x * scale, origin.y * scale)
      context.scale(scale, scale)
    }
  }

  restoreTransform(): void {
    this.context.restore()
  }

  /**
   * Draws a whole picture made of pixels. One transformation serves all its operations, which takes half the time;
   * each of them sets all that it uses.
   */
  frame(draw: () => void): void {
    if (!this.context.canvas || this.isFramed) {
      draw()
      return
    }
    const shown = this.#shown
    this.#shown = shownArea(this)
    this.transform()
    this.isFramed = true
    try {
      draw()
    } finally {
      this.isFramed = false
      this.#shown = shown
      this.restoreTransform()
    }
  }

  /** Draws a picture inside the present one: made smaller, and with its zero point at the given place. */
  within(x: number, y: number, scale: number, draw: () => void): void {
    const { origin, zoomFactor, isFramed } = this
    this.storeState()
    this.coordTransformApplied = false
    this.transform()
    this.coordTransformApplied = true
    this.isFramed = false
    this.origin = new Point((origin.x + x) / scale, (origin.y + y) / scale)
    this.zoomFactor = new ZoomFactor(zoomFactor.numer * scale, zoomFactor.denom)
    try {
      draw()
    } finally {
      Object.assign(this, { origin, zoomFactor, isFramed })
      this.restoreTransform()
      this.restoreState()
    }
  }

  putPixel(x: number, y: number, color: string): void {
    this.storeState()
    this.color = color
    this.line(x, y, x + 1, y + 1)
    this.restoreState()
  }

  line(x1: number, y1: number, x2: number, y2: number, dash?: Dash): void {
    stroke(this, dash, pen => {
      pen.moveTo(x1, y1)
      pen.lineTo(x2, y2)
    })
  }

  rect(x1: number, y1: number, x2: number, y2: number, dash?: Dash): void {
    stroke(this, dash, pen => {
      pen.rect(Math.min(x1, x2), Math.min(y1, y2), Math.abs(x2 - x1), Math.abs(y2 - y1))
    })
  }

  fillRect(x1: number, y1: number, x2: number, y2: number): void {
    within(this, context => {
      setFill(context, this.fillColor, this.alpha)
      context.fillRect(Math.min(x1, x2), Math.min(y1, y2), Math.abs(x2 - x1), Math.abs(y2 - y1))
    })
  }

  roundRect(x1: number, y1: number, x2: number, y2: number, radius: number, dash?: Dash): void {
    this.roundRect2(x1, y1, x2, y2, [radius, radius, radius, radius], dash)
  }

  roundRect2(x1: number, y1: number, x2: number, y2: number, radii: Radii, dash?: Dash): void {
    stroke(this, dash, pen => outlines.roundRect(pen, x1, y1, x2, y2, radii))
  }

  fillRoundRect(x1: number, y1: number, x2: number, y2: number, radius: number): void {
    this.fillRoundRect2(x1, y1, x2, y2, [radius, radius, radius, radius])
  }

  fillRoundRect2(x1: number, y1: number, x2: number, y2: number, radii: Radii): void {
    fill(this, pen => outlines.roundRect(pen, x1, y1, x2, y2, radii))
  }

  ellipse(x1: number, y1: number, x2: number, y2: number, dash?: Dash): void {
    stroke(this, dash, pen => outlines.ellipse(pen, x1, y1, x2, y2))
  }

  fillEllipse(x1: number, y1: number, x2: number, y2: number): void {
    fill(this, pen => outlines.ellipse(pen, x1, y1, x2, y2))
  }

  polyline(points: Point[], dash?: Dash): void {
    stroke(this, dash, pen => outlines.polyline(pen, points))
  }

  /** A rectilinear line with rounded corners. */
  roundRectLine(points: Point[], dash?: Dash): void {
    stroke(this, dash, pen => outlines.roundRectLine(pen, points))
  }

  curveLine(points: Point[], dash?: Dash): void {
    stroke(this, dash, pen => outlines.curveLine(pen, points))
  }

  polygon(points: Point[], dash?: Dash): void {
    stroke(this, dash, pen => outlines.polygon(pen, points))
  }

  fillPolygon(points: Point[]): void {
    fill(this, pen => outlines.polyline(pen, points))
  }

  arc(
    x: number,
    y: number,
    r: number,
    startAngle: number,
    endAngle: number,
    counterClockwise = false,
    dash?: Dash,
  ): void {
    stroke(this, dash, pen => pen.arc(x, y, r, startAngle, endAngle, counterClockwise))
  }

  /** Fills the area between the arc and its chord. */
  fillArc(
    x: number,
    y: number,
    r: number,
    startAngle: number,
    endAngle: number,
    counterClockwise = false,
  ): void {
    fill(this, pen => pen.arc(x, y, r, startAngle, endAngle, counterClockwise))
  }

  path(commands: PathCommand[]): void {
    stroke(this, null, pen => outlines.path(pen, commands))
  }

  fillPath(commands: PathCommand[], doStroke = false): void {
    fill(this, pen => outlines.path(pen, commands))
    if (doStroke) this.path(commands)
  }

  /** The width of one line in the current font, in diagram pixels. */
  widthOf(text: string): number {
    if (!text) return 0
    const font = Canvas.toHTML5Font(this.font)
    const known = knownTextWidth(font, text)
    if (known !== undefined) return known
    this.context.font = font
    const { width } = this.context.measureText(text)
    keepTextWidth(font, text, width)
    return width
  }

  /**
   * Breaks a text at its blanks into lines no wider than the width. A long word stays whole, unless it is Chinese or
   * Japanese.
   */
  wordWrap(text: string, width: number): string[] {
    const broken = this.#keepsWords
      ? null
      : breakSigns(text, width, this.font.size, letters => this.widthOf(letters))
    if (broken) {
      this.brokenWords++
      return broken
    }
    const lines: string[] = []
    let [line, ...words] = text.split(' ')
    for (const word of words) {
      const longer = `${line} ${word}`
      if (this.widthOf(longer) <= width) {
        line = longer
      } else {
        lines.push(line)
        line = word
      }
    }
    if (line) lines.push(line)
    return lines
  }

  /** Whether long Chinese words stay whole meanwhile. */
  keepingWords(keeps: boolean, action: () => void): void {
    const before = this.#keepsWords
    this.#keepsWords = keeps
    try {
      action()
    } finally {
      this.#keepsWords = before
    }
  }

  textOut(x: number, y: number, text: string, rotate = false, wordWrap = false, underline = false): void {
    this.textOut2(new Rect(x, y, x, y), text, Canvas.AL_LEFT, Canvas.AL_TOP, rotate, wordWrap, underline)
  }

  /** Draws a text aligned in a rectangle, never cut off; rotated, it reads upwards. */
  textOut2(
    rect: Rect,
    text: string,
    horizontalAlignment: number,
    verticalAlignment: number,
    rotate = false,
    wordWrap = false,
    underline = false,
  ): void {
    if (!text || this.#isUnreadable()) return
    if (!rotate && !wordWrap && this.#isOutOfSight(rect, text)) return
    const h = horizontalAlignment
    const v = verticalAlignment
    within(this, context => {
      setFill(context, this.fontColor, this.alpha)
      context.font = Canvas.toHTML5Font(this.font)
      context.textAlign = h === Canvas.AL_LEFT ? 'left' : h === Canvas.AL_RIGHT ? 'right' : 'center'
      context.textBaseline = v === Canvas.AL_TOP ? 'top' : v === Canvas.AL_BOTTOM ? 'bottom' : 'middle'
      if (rotate) {
        context.save()
        context.translate(along(v, rect.x1, rect.x2), along(h, rect.y2, rect.y1))
        context.rotate(-Math.PI / 2)
        context.fillText(text, 0, 0)
        context.restore()
        return
      }
      const { size } = this.font
      const lines = wordWrap ? this.wordWrap(text, rect.getWidth()) : [text]
      const x = along(h, rect.x1, rect.x2)
      // The first line moves up so far that the lines are aligned as one block.
      let y = along(v, rect.y1, rect.y2) - along(v, 0, (lines.length - 1) * size)
      for (const line of lines) {
        context.fillText(line, x, y)
        if (underline) this._textUnderline(x, y, line, h, v)
        y += size
      }
    })
  }

  #isUnreadable(): boolean {
    const { context, font, ratio, zoomFactor } = this
    return !!context.canvas && font.size * zoomFactor.getScale() * ratio < SMALLEST_LETTERS
  }

  /** Views at the edge of the picture have many such texts, and these take most of the time of drawing. */
  #isOutOfSight({ x1, y1, x2, y2 }: Rect, text: string): boolean {
    const shown = this.isFramed && this.coordTransformApplied ? this.#shown : null
    if (!shown) return false
    const height = 2 * this.font.size
    const width = text.length * height // no letter is as wide
    return y2 + height < shown.y1 || y1 - height > shown.y2 || x2 + width < shown.x1 || x1 - width > shown.x2
  }

  /** Draws the line below a text that stands at (x, y), within the frame of `textOut2`. */
  _textUnderline(
    x: number,
    y: number,
    text: string,
    horizontalAlignment: number,
    verticalAlignment: number,
  ): void {
    const { context } = this
    const width = this.widthOf(text)
    const left = x - along(horizontalAlignment, 0, width)
    const bottom = y + this.font.size - along(verticalAlignment, 0, this.font.size)
    context.strokeStyle = this.fontColor
    context.lineWidth = 1
    context.beginPath()
    context.moveTo(left, bottom)
    context.lineTo(left + width, bottom)
    context.stroke()
  }

  /** Width and height of a text in diagram pixels; with a wrap width, of the lines it breaks into. */
  textExtent(text: string, wrapWidth = 0): Point {
    if (!wrapWidth) return new Point(this.widthOf(text), this.font.size)
    const lines = this.wordWrap(text, wrapWidth)
    const width = greatest(lines.map(line => this.widthOf(line)))
    return new Point(Math.max(0, width), lines.length * this.font.size)
  }

  /** Draws nothing for a picture that is still on its way, and a crossed box or another mark for one that can't be read. */
  drawImage(
    image: CanvasImageSource,
    x: number,
    y: number,
    width: number,
    height: number,
    drawBroken = drawCrossedBox,
  ): void {
    if (isBroken(image)) {
      drawBroken(this, x, y, width, height)
    } else if (!('complete' in image) || image.complete) {
      within(this, context => {
        context.globalAlpha = 1
        if (context.canvas && hasArrived(image)) paintPicture(context, image, x, y, width, height)
        else context.drawImage(image, x, y, width, height)
      })
    }
  }

  /** Draws a stereotype's icon, written as a script, into a rectangle. */
  drawIconScript(rect: Rect, script: string, defaults?: IconColors | null): void {
    drawIconScript(this, rect, script, defaults)
  }
}

/** The start, the end or the middle, as an alignment asks; the same for both directions. */
function along(alignment: number, start: number, end: number): number {
  if (alignment === Canvas.AL_LEFT || alignment === Canvas.AL_TOP) return start
  if (alignment === Canvas.AL_RIGHT || alignment === Canvas.AL_BOTTOM) return end
  return (start + end) / 2
}

/** Draws in diagram coordinates. But for a whole picture, it leaves the context as it was, also when drawing fails. */
function within(canvas: Canvas, draw: (context: DrawingContext) => void): void {
  if (canvas.isFramed && canvas.coordTransformApplied) {
    draw(canvas.context)
    return
  }
  canvas.transform()
  try {
    draw(canvas.context)
  } finally {
    canvas.restoreTransform()
  }
}

function stroke(canvas: Canvas, dash: Dash | undefined, outline: (pen: DrawingContext) => void): void {
  within(canvas, context => {
    context.beginPath()
    context.strokeStyle = Color.BLACK
    context.strokeStyle = canvas.color
    context.lineWidth = canvas.lineWidth
    context.globalAlpha = canvas.alpha
    outline(context)
    if (dash?.length) context.setLineDash(dash)
    context.stroke()
    if (dash?.length) context.setLineDash([])
  })
}

function fill(canvas: Canvas, outline: (pen: Pen) => void): void {
  within(canvas, context => {
    context.beginPath()
    setFill(context, canvas.fillColor, canvas.alpha)
    outline(context)
    context.fill()
  })
}

/** A context ignores what is no colour: that is black, and not the colour before it. */
function setFill(context: DrawingContext, color: string, alpha: number): void {
  context.fillStyle = Color.BLACK
  context.fillStyle = color
  context.globalAlpha = alpha
}
