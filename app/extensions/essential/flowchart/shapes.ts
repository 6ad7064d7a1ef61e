/** The look of each symbol, a row each. L, T, R and B are the sides of its box, W and H its size. */
import { type Canvas, Rect } from 'tessaly/core/core.js'
import type { PathCommand } from 'tessaly/core/graphics/outlines.js'
import {
  box,
  curved,
  cylinder,
  diamond,
  ellipse,
  type Figure,
  polygon,
  roundBox,
  struck,
} from 'tessaly/core/views/figures.js'
import type { Shape } from 'tessaly/notation/notation.js'

const { floor, max, min, round, SQRT2 } = Math
/** How far the control points of a quarter of an ellipse lie from its ends, as a part of the radius. */
const K = 0.5522848

interface Sides {
  L: number
  T: number
  R: number
  B: number
  W: number
  H: number
  /** The middle. */
  xm: number
  ym: number
}

/**
 * Gives the formulas below short names to work with: a box from (0, 0) to (90, 60) has W = 90, H =
 * 60, xm = 45 and ym = 30.
 */
const sides = ({ x1: L, y1: T, x2: R, y2: B }: Rect): Sides => ({
  ...{ L, T, R, B, W: R - L, H: B - T, xm: (L + R) / 2, ym: (T + B) / 2 },
})
/**
 * Takes a function instead of fixed points, because the corners have to be worked out from the box
 * at hand.
 */
const corners = (find: (sides: Sides) => [x: number, y: number][]) => polygon(rect => find(sides(rect)))
const curves = (find: (sides: Sides) => PathCommand[]) => curved(rect => find(sides(rect)))
/**
 * Adds straight strokes to a finished figure; each row holds the two ends of one line, in the
 * order canvas.line takes them.
 */
const lines = (figure: Figure, find: (sides: Sides) => [x1: number, y1: number, x2: number, y2: number][]) =>
  struck(figure, (canvas, rect) => {
    for (const line of find(sides(rect))) canvas.line(...line)
  })

/** The name stands in the middle of a part of the symbol, given by its distances from the sides. */
const inset =
  (find: (sides: Sides) => [left: number, top: number, right: number, bottom: number]): Shape['nameIn'] =>
  rect => {
    // These are distances inwards, not coordinates, so right and bottom are subtracted from the
    // far sides.
    const [left, top, right, bottom] = find(sides(rect))
    return new Rect(rect.x1 + left, rect.y1 + top, rect.x2 - right, rect.y2 - bottom)
  }
/**
 * Leaves the middle half each way: 100 by 60 gives 50 by 30. In a diamond of that size the corners
 * of this part just touch the outline.
 */
const central = inset(({ W, H }) => [W / 4, H / 4, W / 4, H / 4])
/** The name stands halfway up, this far from the left and the right side. */
const level =
  (find: (W: number) => [left: number, right: number]): Shape['nameIn'] =>
  (rect, height) => {
    const [left, right] = find(rect.getWidth())
    // Centres the text by its height: between 0 and 60, a name 20 high starts at 20 and ends at
    // 40.
    const top = round((rect.y1 + rect.y2 - height) / 2)
    return new Rect(rect.x1 + left, top, rect.x2 - right, top + height)
  }
/**
 * Adds a margin of 10 to the slant or bulge at both sides. With sixth and a width of 120 the name
 * keeps 10 + 20 = 30 from each side.
 */
const between = (indent: (W: number) => number) => level(W => [10 + indent(W), 10 + indent(W)])
/**
 * Rounds down, so that figure and name, which both call it, agree on the same whole offset: 100
 * gives 16.
 */
const sixth = (length: number) => floor(length / 6)
const eighth = (length: number) => floor(length / 8)
/**
 * Doubles the size of the name, with a lower bound: twice(50, 30) makes 80 by 30 out of a name of
 * 40 by 12. This fits names that get half the width of the symbol.
 */
const twice =
  (width: number, height: number): Shape['least'] =>
  (w, h) => [max(2 * w, width), max(2 * h, height)]

/** A name of more lines than two would reach over the outline. */
const HIGH = 30
/**
 * The bound itself still counts as low: a height of 30 yields [0, 0], and from above 30 the given
 * function decides.
 */
const forMany =
  (room: NonNullable<Shape['room']>): Shape['room'] =>
  (w, h, view) =>
    h > HIGH ? room(w, h, view) : [0, 0]

/**
 * Spread into a row beside its figure; the least size ignores the measures of the name and stays
 * 30 by 30.
 */
const nameless: Omit<Shape, 'figure'> = { isNameless: true, least: () => [30, 30] }

/**
 * A sheet with a wavy lower edge, which runs from the bottom right to a point h above the bottom
 * left. With H = 60, h is 10 and the control points lie 20 above and 15 below B, yet the curve
 * itself does not pass B.
 */
const sheet = curves(({ L, T, R, B, W, H }) => {
  const [h, g] = [sixth(H), floor(W / 3)]
  return [['M', L, T], ['L', R, T], ['L', R, B], ['C', R - g, B - 2 * h, L + g, B + 1.5 * h, L, B - h], ['Z']]
})

/**
 * The first distance serves for left and top, the second for right and bottom. In a box of 100 by
 * 60, (0, 10), (5, 5) and (10, 0) give sheets of 90 by 50, stepping from the upper left to the
 * lower right.
 */
const part = (rect: Rect, left: number, right: number) =>
  new Rect(rect.x1 + left, rect.y1 + left, rect.x2 - right, rect.y2 - right)
/** Three sheets, the front one last. */
const sheets: Figure = {
  fill: (canvas, rect) => sheet.fill(canvas, part(rect, 10, 0)),
  outline(canvas: Canvas, rect) {
    for (const each of [part(rect, 0, 10), part(rect, 5, 5), part(rect, 10, 0)]) {
      // Fills each sheet before drawing its edge, so that it hides what it overlaps of the sheet
      // behind. Without this step the lines of the rear sheets would show through.
      sheet.fill(canvas, each)
      sheet.outline(canvas, each)
    }
  },
}

/** Bulges to the left at both ends; `bulge` is 1 where the right end bulges to the right instead. */
const drum = (bulge: 1 | -1) =>
  curves(({ L, T, R, B, W, H, ym }) => {
    const [g, oy] = [eighth(W), (H / 2) * K]
    // Pulls the right end in when it bulges outwards, so the tip stays inside the box. With R = W
    // = 80, g is 10: bulge 1 has its ends at 70 and its tip at 80, bulge -1 its ends at 80 and its
    // tip at 70.
    const right = bulge === 1 ? R - g : R
    const [ox, tip] = [g * K, right + bulge * g]
    return [
      ['M', right, T],
      ['C', right + bulge * ox, T, tip, ym - oy, tip, ym],
      ['C', tip, ym + oy, right + bulge * ox, B, right, B],
      ['L', L + g, B],
      ['C', L + g - ox, B, L, ym + oy, L, ym],
      ['C', L, ym - oy, L + g - ox, T, L + g, T],
      ['Z'],
    ]
  })

/**
 * Keys are class names without FC and, for views, without View. They serve two readers: the node
 * view finds its figure by them, and init() makes the list of node classes from them. A key must
 * therefore match its class exactly; a view without a row falls back to the inherited shape.
 */
export const shapes: Record<string, Shape> = {
  Process: { figure: box },
  Terminator: { figure: roundBox(rect => min(rect.getWidth(), rect.getHeight()) / 2) },
  Decision: { figure: diamond, nameIn: central, least: twice(50, 30) },
  Delay: {
    figure: curves(({ L, T, R, B, H, ym }) => {
      // The right end is half a circle with the radius H / 2: for H = 60 the straight edges stop
      // 30 before R, and the control points lie about 16.6 from the ends of each quarter.
      const [r, k] = [H / 2, (H / 2) * K]
      return [
        ['M', L, T],
        ['L', R - r, T],
        ['C', R - r + k, T, R, ym - k, R, ym],
        ['C', R, ym + k, R - r + k, B, R - r, B],
        ['L', L, B],
        ['Z'],
      ]
    }),
    nameIn: level(W => [10, W / 4 - 10]),
    room: forMany((w, h) => [w + 35, h + 20]),
  },
  PredefinedProcess: {
    figure: lines(box, ({ L, T, R, B }) => [
      [L + 5, T, L + 5, B],
      [R - 5, T, R - 5, B],
    ]),
    nameIn: level(() => [15, 10]),
  },
  AlternateProcess: { figure: roundBox(() => 10) },
  Data: {
    figure: corners(({ L, T, R, B, W }) => [
      [L + sixth(W), T],
      [R, T],
      [R - sixth(W), B],
      [L, B],
    ]),
    nameIn: between(sixth),
    room: forMany((w, h) => [1.5 * w + 15, h + 20]),
  },
  Document: { figure: sheet, nameIn: inset(({ H }) => [10, 10, 10, 10 + sixth(H)]) },
  MultiDocument: { figure: sheets, nameIn: inset(({ H }) => [20, 20, 10, 10 + sixth(H)]) },
  Preparation: {
    figure: corners(({ L, T, R, B, W, ym }) => [
      [L, ym],
      [L + sixth(W), T],
      [R - sixth(W), T],
      [R, ym],
      [R - sixth(W), B],
      [L + sixth(W), B],
    ]),
    nameIn: between(sixth),
  },
  Display: {
    figure: curves(({ L, T, R, B, W, ym }) => [
      ['M', L, ym],
      ['L', L + sixth(W), T],
      ['L', R - sixth(W), T],
      ['Q', R, T, R, ym],
      ['Q', R, B, R - sixth(W), B],
      ['L', L + sixth(W), B],
      ['Z'],
    ]),
    nameIn: between(sixth),
  },
  ManualInput: {
    figure: corners(({ L, T, R, B, H }) => [
      [L, T + sixth(H)],
      [R, T],
      [R, B],
      [L, B],
    ]),
    nameIn: inset(({ H }) => [10, 10 + sixth(H), 10, 10]),
  },
  ManualOperation: {
    figure: corners(({ L, T, R, B, W }) => [
      [L, T],
      [R, T],
      [R - sixth(W), B],
      [L + sixth(W), B],
    ]),
    nameIn: between(sixth),
  },
  Card: {
    figure: corners(({ L, T, R, B, W }) => [
      [L + eighth(W), T],
      [R, T],
      [R, B],
      [L, B],
      [L, T + eighth(W)],
    ]),
  },
  PunchedTape: {
    figure: curves(({ L, T, R, B, W, H }) => {
      // Both edges use the same wave as the sheet above, with one end set in by h: the top at the
      // right, the bottom at the left. The name keeps that sixth free above and below.
      const [h, g] = [sixth(H), floor(W / 3)]
      return [
        ['M', L, T],
        ['C', L + g, T + 2 * h, R - g, T - 1.5 * h, R, T + h],
        ['L', R, B],
        ['C', R - g, B - 2 * h, L + g, B + 1.5 * h, L, B - h],
        ['Z'],
      ]
    }),
    nameIn: inset(({ H }) => [10, 10 + sixth(H), 10, 10 + sixth(H)]),
  },
  Connector: {
    figure: ellipse,
    nameIn: central,
    // Keeps a short name from shrinking the circle below 30. For many lines, room uses the rule
    // that an ellipse around a box has axes √2 times its sides: 50 by 40 needs about 71 by 57.
    least: (w, h) => [max(30, w), max(30, h)],
    room: forMany((w, h) => [SQRT2 * w, SQRT2 * h]),
  },
  OffPageConnector: {
    figure: corners(({ L, T, R, B, H, xm }) => [
      [L, T],
      [R, T],
      [R, B - floor(H / 4)],
      [xm, B],
      [L, B - floor(H / 4)],
    ]),
    nameIn: inset(({ H }) => [10, 10, 10, 10 + floor(H / 4)]),
    room: forMany((w, h) => [w + 20, ((h + 15) * 4) / 3]),
  },
  Or: {
    figure: lines(ellipse, ({ L, T, R, B, xm, ym }) => [
      [floor(xm), T, floor(xm), B],
      [L, floor(ym), R, floor(ym)],
    ]),
    ...nameless,
  },
  SummingJunction: {
    figure: lines(ellipse, ({ W, xm, ym }) => {
      // The ends of a diagonal lie at radius / √2 from the middle, which is W × √2 / 4: a width of
      // 40 gives 14. Taking W for both directions relies on the node view keeping this symbol as
      // wide as it is high.
      const [x, y, d] = [floor(xm), floor(ym), round((SQRT2 * W) / 4)]
      return [
        [x - d, y - d, x + d, y + d],
        [x + d, y - d, x - d, y + d],
      ]
    }),
    ...nameless,
  },
  Collate: {
    figure: corners(({ L, T, R, B }) => [
      [L, T],
      [R, T],
      [L, B],
      [R, B],
    ]),
    ...nameless,
  },
  Sort: { figure: lines(diamond, ({ L, R, ym }) => [[L, ym, R, ym]]), ...nameless },
  Merge: {
    figure: corners(({ L, T, R, B, xm }) => [
      [L, T],
      [R, T],
      [xm, B],
    ]),
    nameIn: inset(({ W, H }) => [W / 4, 10, W / 4, H / 2 - 10]),
    least: twice(30, 25),
  },
  Extract: {
    figure: corners(({ L, T, R, B, xm }) => [
      [xm, T],
      [R, B],
      [L, B],
    ]),
    nameIn: inset(({ W, H }) => [W / 4, H / 2 - 10, W / 4, 10]),
    least: twice(30, 25),
    room: forMany((w, h) => [2 * w, 2 * h + 20]),
  },
  StoredData: { figure: drum(-1), nameIn: between(eighth) },
  Database: {
    figure: cylinder(rect => eighth(rect.getHeight())),
    nameIn: inset(({ H }) => [10, 10 + 2 * eighth(H), 10, 10 + eighth(H)]),
    room: forMany((w, h) => [w + 20, (h * 8) / 5 + 10]),
  },
  DirectAccessStorage: {
    figure: struck(drum(1), (canvas, rect) => {
      // Draws the hidden half of the right end, mirroring the bulge of the drum so that both form
      // a whole ellipse. With R = W = 80 they meet at x = 70, the drum reaching out to 80 and this
      // curve in to 60. The name therefore keeps two eighths free at the right.
      const { T, R, B, W, H, ym } = sides(rect)
      const [g, oy] = [eighth(W), (H / 2) * K]
      const [x, inner] = [R - g, R - 2 * g]
      canvas.path([
        ['M', x, T],
        ['C', x - g * K, T, inner, ym - oy, inner, ym],
        ['C', inner, ym + oy, x - g * K, B, x, B],
      ])
    }),
    nameIn: level(W => [10 + eighth(W), 10 + 2 * eighth(W)]),
  },
  InternalStorage: {
    figure: lines(box, ({ L, T, R, B }) => [
      [L + 10, T, L + 10, B],
      [L, T + 10, R, T + 10],
    ]),
    nameIn: inset(() => [20, 20, 10, 10]),
  },
}
