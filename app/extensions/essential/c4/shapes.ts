/** The look of people, and of each kind of container. */
import { Canvas, Rect } from 'tessaly/core/core.js'
import { cylinder, ellipse, type Figure, roundBox } from 'tessaly/core/views/figures.js'
import type { Shape } from 'tessaly/notation/notation.js'

/** What the figure keeps free of texts at the top and at the bottom. */
export interface C4Shape extends Shape {
  /**
   * A function, since the room above the texts can depend on the size of the box, as it does for
   * people and databases.
   */
  top: (box: Rect) => number
  bottom?: number
  /** How far the lower edge rises at the sides, where a boundary has its texts. */
  rise?: (box: Rect) => number
}

const card = roundBox(() => 6)
const PADDING = 8
const GAP = 8

export const plain: C4Shape = { figure: card, hasShadow: true, top: () => PADDING }

/**
 * Must give the same size as partsOfPerson, or the texts of a person would no longer start below
 * its head.
 */
const headOf = (box: Rect) => Math.round(box.getWidth() / 3)

/**
 * The head is a circle a third as wide as the box and centred; the body fills the rest below a
 * gap. A box from (0, 0) to (90, 100) has its head from (30, 0) to (60, 30) and its body from (0,
 * 38) to (90, 100).
 */
function partsOfPerson({ x1, y1, x2, y2 }: Rect): [head: Rect, body: Rect] {
  const size = Math.round((x2 - x1) / 3)
  const left = x1 + (x2 - x1 - size) / 2
  return [new Rect(left, y1, left + size, y1 + size), new Rect(x1, y1 + size + GAP, x2, y2)]
}

const figureOfPerson: Figure = {
  fill(canvas, box) {
    const [head, body] = partsOfPerson(box)
    ellipse.fill(canvas, head)
    card.fill(canvas, body)
  },
  outline(canvas, box) {
    const [head, body] = partsOfPerson(box)
    ellipse.outline(canvas, head)
    card.outline(canvas, body)
  },
}

export const person: C4Shape = {
  figure: figureOfPerson,
  hasShadow: true,
  // Skips the head, the gap and the padding within the body: a width of 90 gives 30 + 8 + 8 = 46.
  top: box => headOf(box) + GAP + PADDING,
}

const circle = (canvas: Canvas, x: number, y: number, size: number) =>
  canvas.ellipse(x, y, x + size, y + size)
const rule = (canvas: Canvas, { x1, x2 }: Rect, y: number) => canvas.line(x1, y, x2, y)

/** A window of text, with a prompt above. */
const prompt = (text: string): C4Shape => ({
  ...plain,
  // Leaves 6 below the rule that strokes draws at 24; move both together.
  top: () => 30,
  strokes(canvas, box) {
    canvas.textOut2(new Rect(box.x1 + 6, box.y1 + 6, box.x2, box.y2), text, Canvas.AL_LEFT, Canvas.AL_TOP)
    rule(canvas, box, box.y1 + 24)
  },
})

/**
 * Height of the cylinder's curve, rounded down. The figure, top and rise of the database share it,
 * so that texts keep clear of the curves at any size.
 */
const eighth = (box: Rect) => Math.floor(box.getHeight() / 8)

/**
 * Keyed by the kind of a container. Entries that spread plain also share its figure object, by
 * which views.ts recognises the boxes that become dashed frames.
 */
export const containers: Record<string, C4Shape> = {
  'client-webapp': {
    ...plain,
    top: () => 30,
    strokes(canvas, box) {
      const { x1, y1, x2 } = box
      // Two circles of size 10, at 8 and 22 from the left, and then a long field that ends 8
      // before the right edge.
      for (const x of [8, 22]) circle(canvas, x1 + x, y1 + 6, 10)
      canvas.roundRect(x1 + 36, y1 + 6, x2 - 8, y1 + 16, 5)
      rule(canvas, box, y1 + 24)
    },
  },
  'mobile-app': {
    ...plain,
    // The rules lie 12 below the top and 16 above the bottom; top and bottom add 4 to each, so the
    // texts stay between them.
    top: () => 16,
    bottom: 20,
    strokes(canvas, box) {
      rule(canvas, box, box.y1 + 12)
      rule(canvas, box, box.y2 - 16)
      // Subtracting half of the size 8 centres the circle, which leaves 4 free above and below it
      // in the lower strip.
      circle(canvas, Math.round((box.x1 + box.x2) / 2) - 4, box.y2 - 12, 8)
    },
  },
  'desktop-app': {
    ...plain,
    top: () => 20,
    strokes(canvas, box) {
      const { x2, y1 } = box
      rule(canvas, box, y1 + 15)
      canvas.line(x2 - 11, y1 + 4, x2 - 4, y1 + 11)
      canvas.line(x2 - 11, y1 + 11, x2 - 4, y1 + 4)
    },
  },
  'console-app': prompt('>_'),
  'serverless-function': prompt('λ'),
  'shell-script': prompt('#_'),
  database: {
    figure: cylinder(eighth),
    hasShadow: true,
    // A height of 80 makes the curve 10 high, so the texts start at 8 + 2 * 10 = 28.
    top: box => PADDING + 2 * eighth(box),
    rise: eighth,
  },
}
