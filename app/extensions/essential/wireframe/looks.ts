/** The look of each frame and widget, by its class. */
import { type Canvas, Rect } from 'tessaly/core/core.js'
import type { Radii } from 'tessaly/core/graphics/outlines.js'
import { box, ellipse, type Figure, inLineColor, roundBox } from 'tessaly/core/views/figures.js'
import type { Shape } from 'tessaly/notation/notation.js'

const { max, min, round } = Math
const [X, Y] = [8, 6] // the room around a text
const SIGN = 14 // the size of a radio button or a checkbox

const none: Figure = { fill() {}, outline() {} }
const widget = roundBox(() => 4)
/**
 * The height of the title bar in web and desktop frames. Its signs are 12 high and begin 4 below
 * the top, which leaves 4 beneath them.
 */
const bar = 20

/**
 * Takes the upper left corner and the diameter, not the centre.
 */
const circle = (canvas: Canvas, x: number, y: number, size: number) =>
  canvas.ellipse(x, y, x + size, y + size)

/** A dot in the colour of the lines. */
const dot = (canvas: Canvas, x: number, y: number, size: number) =>
  inLineColor(canvas, () => canvas.fillEllipse(x, y, x + size, y + size))

/**
 * Rounded to whole units: from 10 to 25 gives 18.
 */
const middle = ({ y1, y2 }: Rect) => round((y1 + y2) / 2)

/** The name begins at a distance from the left, in the middle of the height. */
const beside =
  (left: number, right = 0): Shape['nameIn'] =>
  (rect, height) => {
    const top = round((rect.y1 + rect.y2 - height) / 2)
    return new Rect(rect.x1 + left, top, rect.x2 - right, top + height)
  }
const atTop =
  (x: number, y: number): Shape['nameIn'] =>
  ({ x1, y1, x2 }, height) =>
    new Rect(x1 + x, y1 + y, x2 - x, y1 + y + height)
/**
 * Adds room to the size of the text; the lower limit holds for the height alone. A radio button
 * with a text of 50 by 12 needs 68 by 16.
 */
const around =
  (width: number, height: number, least = 0): Shape['least'] =>
  (w, h) => [w + width, max(h + height, least)]
const atLeast =
  (width: number, height: number): Shape['least'] =>
  () => [width, height]

const frame = atLeast(100, 100)
const plain: Shape = { figure: none, least: around(0, 0), nameIn: atTop(0, 0) }

/**
 * The keys are the class names of the views, by which views.ts looks them up. A view without an
 * entry gets the shape of its base class.
 */
export const looks: Record<string, Shape> = {
  WFFrameView: { figure: roundBox(() => 14), least: frame },
  WFMobileFrameView: {
    figure: roundBox(rect => bezelOf(rect) / 2),
    least: frame,
    // The bezel is a tenth of the width in both orientations. At 200 wide, the screen keeps 20
    // from the top and bottom and 4 from the sides; landscape swaps the two.
    strokes(canvas, rect, { model }) {
      const [wide, narrow] = [bezelOf(rect), bezelOf(rect) * 0.2]
      const [x, y] = model.orientation === 'landscape' ? [wide, narrow] : [narrow, wide]
      canvas.rect(rect.x1 + x, rect.y1 + y, rect.x2 - x, rect.y2 - y)
    },
  },
  WFWebFrameView: {
    figure: widget,
    least: frame,
    // The two circles are measured from the right edge and stay there as the frame widens. The
    // address field takes the rest and ends 6 before the first circle.
    strokes(canvas, { x1, y1, x2 }) {
      canvas.line(x1, y1 + bar, x2, y1 + bar)
      circle(canvas, x2 - 16, y1 + 4, 12)
      circle(canvas, x2 - 32, y1 + 4, 12)
      canvas.roundRect(x1 + 4, y1 + 4, x2 - 38, y1 + 16, 6)
    },
  },
  WFDesktopFrameView: {
    figure: widget,
    least: frame,
    strokes(canvas, { x1, y1, x2 }) {
      canvas.line(x1, y1 + bar, x2, y1 + bar)
      canvas.rect(x2 - 16, y1 + 4, x2 - 4, y1 + 16)
      canvas.line(x2 - 16, y1 + 4, x2 - 4, y1 + 16)
      canvas.line(x2 - 16, y1 + 16, x2 - 4, y1 + 4)
    },
  },
  WFButtonView: { figure: widget, least: around(2 * X, 2 * Y), nameIn: beside(X, X) },
  WFTextView: plain,
  WFLinkView: plain,
  WFRadioView: {
    figure: none,
    least: around(SIGN + 4, 0, 16),
    nameIn: beside(SIGN + 4),
    // The dot of 10 lies in the ring of 14 with a margin of 2 all round, so a change to SIGN needs
    // new offsets here.
    strokes(canvas, rect, { model }) {
      circle(canvas, rect.x1, middle(rect) - 7, SIGN)
      if (model.checked) dot(canvas, rect.x1 + 2, middle(rect) - 5, 10)
    },
  },
  WFCheckboxView: {
    figure: none,
    least: around(SIGN + 4, 0, 16),
    nameIn: beside(SIGN + 4),
    strokes(canvas, rect, { model }) {
      const [x, y] = [rect.x1, middle(rect)]
      canvas.roundRect(x, y - 7, x + SIGN, y + 7, 3)
      if (!model.checked) return
      canvas.line(x + 2, y - 5, x + 6, y + 3)
      canvas.line(x + 6, y + 3, x + SIGN, y - 7)
    },
  },
  WFSwitchView: {
    figure: roundBox(rect => round(rect.getHeight() / 2)),
    least: atLeast(26, 16),
    // The knob keeps 2 from the edge at either end: in a switch 26 wide it spans 13 to 24 when on
    // and 2 to 13 when off.
    strokes(canvas, { x1, y1, x2 }, { model }) {
      if (model.checked) dot(canvas, x2 - 13, y1 + 2, 11)
      else circle(canvas, x1 + 2, y1 + 2, 11)
    },
  },
  WFInputView: { figure: widget, least: around(2 * X, 2 * Y), nameIn: atTop(X, Y) },
  WFDropdownView: {
    figure: widget,
    least: around(4 * X, 2 * Y),
    nameIn: atTop(X, Y),
    // The arrow lies 8 to 14 from the right edge. The least width adds 32 to the text, which
    // begins at 8, so 24 remain for it.
    strokes(canvas, rect) {
      const [x, y] = [rect.x2, middle(rect)]
      canvas.line(x - 8, y - 2, x - 11, y + 2)
      canvas.line(x - 11, y + 2, x - 14, y - 2)
    },
  },
  WFPanelView: { figure: box, least: atLeast(16, 16) },
  WFImageView: {
    figure: box,
    least: atLeast(16, 16),
    strokes(canvas, { x1, y1, x2, y2 }) {
      canvas.line(x1, y1, x2, y2)
      canvas.line(x1, y2, x2, y1)
    },
  },
  WFAvatarView: {
    figure: ellipse,
    least: atLeast(24, 24),
    // At 100 wide, g is 15: the head is 30 across and ends at the middle, where the shoulders
    // begin, 45 wide and 30 high.
    strokes(canvas, rect) {
      const [x, y, g] = [round((rect.x1 + rect.x2) / 2), middle(rect), rect.getWidth() * 0.15]
      circle(canvas, x - g, y - 2 * g, 2 * g)
      canvas.roundRect2(x - 1.5 * g, y, x + 1.5 * g, y + 2 * g, [4, 4, 0, 0])
    },
  },
  WFSliderView: {
    figure: none,
    least: atLeast(16, 12),
    // The value is held between 0 and 100, and 6 is kept free at both ends for half the knob. At
    // 112 wide, a value of 25 puts the centre 31 from the left.
    strokes(canvas, rect, { model }) {
      const { x1, y1, x2, y2 } = rect
      canvas.roundRect(x1, y1 + 4, x2, y1 + 8, 2)
      const x = x1 + 6 + ((rect.getWidth() - 12) * max(0, min(100, model.value))) / 100
      canvas.fillEllipse(x - 6, y1, x + 6, y2)
      canvas.ellipse(x - 6, y1, x + 6, y2)
    },
  },
}

/**
 * Defined after looks, which may therefore refer to it only inside functions that run later.
 */
const bezelOf = (rect: Rect) => round(rect.getWidth() * 0.1)

/** The corners away from the content are round. */
const tab = (...radii: Radii): Shape => ({
  figure: {
    fill: (canvas, { x1, y1, x2, y2 }) => canvas.fillRoundRect2(x1, y1, x2, y2, radii),
    outline: (canvas, { x1, y1, x2, y2 }) => canvas.roundRect2(x1, y1, x2, y2, radii),
  },
  least: around(2 * X, 2 * Y),
  nameIn: beside(X, X),
})

/**
 * The radii run clockwise from the upper left corner, so 4, 0, 0, 4 rounds the left side, for tabs
 * whose content is to their right.
 */
export const tabs: Record<string, Shape> = {
  top: tab(4, 4, 0, 0),
  bottom: tab(0, 0, 4, 4),
  left: tab(4, 0, 0, 4),
  right: tab(0, 4, 4, 0),
}
