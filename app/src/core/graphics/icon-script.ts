import type { Canvas } from './canvas.js'
import { toRadian } from './coord.js'
import { Point } from './point.js'
import type { Rect } from './rect.js'

/** Where the colours come from that a script doesn't name: the view that shows the icon. */
export interface IconColors {
  lineColor?: string
  fillColor?: string
}

type Dash = number[] | null

const shapes: Record<string, (canvas: Canvas, the: Measures, dash: Dash) => void> = {
  l: (canvas, the, dash) => canvas.line(...the.box, dash),
  r: (canvas, the, dash) => canvas.rect(...the.box, dash),
  rr: (canvas, the, dash) => canvas.roundRect(...the.box, the.length(4), dash),
  e: (canvas, the, dash) => canvas.ellipse(...the.box, dash),
  pl: (canvas, the, dash) => canvas.polyline(the.points, dash),
  pg: (canvas, the, dash) => canvas.polygon(the.points, dash),
  a: (canvas, the, dash) => canvas.arc(...the.center, the.length(2), the.angle(3), the.angle(4), false, dash),
  fr: (canvas, the) => canvas.fillRect(...the.box),
  frr: (canvas, the) => canvas.fillRoundRect(...the.box, the.length(4)),
  fe: (canvas, the) => canvas.fillEllipse(...the.box),
  fp: (canvas, the) => canvas.fillPolygon(the.points),
  fa: (canvas, the) => canvas.fillArc(...the.center, the.length(2), the.angle(3), the.angle(4), false),
}

/**
 * Draws an icon from its script: one command a line, such as "fe 10 10 90 90" for a filled ellipse. The drawing keeps
 * its proportions and stands in the middle of the rectangle. Its colours stay on the canvas, width and opacity don't.
 */
export function drawIconScript(
  canvas: Canvas,
  rect: Rect,
  script: string,
  defaults?: IconColors | null,
): void {
  const lines = (script || '').split('\n').map(line => line.trim().split(/ +/))
  const [, width, height] = lines.findLast(([name]) => name === '!icon') ?? ['', '100', '100']
  const frame = fit(rect, Number.parseFloat(width), Number.parseFloat(height))
  if (!Number.isFinite(frame.scale)) return

  const { alpha, lineWidth } = canvas
  let dash: Dash = null
  for (const [name, ...terms] of lines) {
    const [term] = terms
    if (name === '%l') canvas.color = term || defaults?.lineColor || '#000000'
    else if (name === '%f') canvas.fillColor = term || defaults?.fillColor || '#000000'
    else if (name === '%a') canvas.alpha = Number(term) >= 0 && Number(term) <= 1 ? Number(term) : 1
    else if (name === '%w') canvas.lineWidth = Number(term) > 0 ? Number(term) : 1
    else if (name === '%p') dash = readDash(terms)
    else if (Object.hasOwn(shapes, name)) shapes[name](canvas, new Measures(frame, terms), dash)
  }
  canvas.alpha = alpha
  canvas.lineWidth = lineWidth
}

/** Where a script's own space comes to lie. */
interface Frame {
  left: number
  top: number
  scale: number
}

function fit(rect: Rect, width: number, height: number): Frame {
  const [roomX, roomY] = [rect.getWidth(), rect.getHeight()]
  const ratio = height / width
  const w = roomY / roomX < ratio ? roomY / ratio : roomX
  const left = rect.x1 + Math.round((roomX - w) / 2)
  const top = rect.y1 + Math.round((roomY - w * ratio) / 2)
  return { left, top, scale: w / width }
}

/** A pattern that can't be read, or has no length, means solid lines. */
function readDash(terms: string[]): Dash {
  const lengths = terms.map(Number.parseFloat)
  return lengths.every(each => each >= 0) && lengths.some(each => each > 0) ? lengths : null
}

/** The numbers behind a command, as the shapes take them. */
class Measures {
  #frame: Frame
  #numbers: number[]

  constructor(frame: Frame, terms: string[]) {
    this.#frame = frame
    this.#numbers = terms.map(Number.parseFloat)
  }

  length(index: number): number {
    return this.#numbers[index] * this.#frame.scale
  }

  angle(index: number): number {
    return toRadian(this.#numbers[index])
  }

  get center(): [number, number] {
    return [this.#frame.left + this.length(0), this.#frame.top + this.length(1)]
  }

  get box(): [number, number, number, number] {
    return [...this.center, this.#frame.left + this.length(2), this.#frame.top + this.length(3)]
  }

  get points(): Point[] {
    const points: Point[] = []
    for (let i = 0; i + 1 < this.#numbers.length; i += 2) {
      points.push(new Point(this.#frame.left + this.length(i), this.#frame.top + this.length(i + 1)))
    }
    return points
  }
}
