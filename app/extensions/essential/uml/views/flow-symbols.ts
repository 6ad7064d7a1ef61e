// The small signs of state and activity diagrams. Both name most of them in their own way.
import { type Canvas, isA, NodeView, type Point, Rect } from 'tessaly/core/core.js'
import {
  diamond,
  ellipse,
  type Figure,
  inLineColor,
  inShadow,
  paint,
  roundBox,
  shade,
} from 'tessaly/core/views/figures.js'
import * as sizes from './constants.js'

/**
 * `size` gives the least width and height of a view with this sign. `draw` gets the view's bounds.
 * A sign without a `figure`, such as `terminate`, has neither shadow nor outline.
 */
interface Sign {
  size: [width: number, height: number]
  /** What the shadow falls from. */
  figure?: Figure
  draw(canvas: Canvas, place: Rect): void
}

const fillDark = (canvas: Canvas, figure: Figure, place: Rect) =>
  inLineColor(canvas, () => figure.fill(canvas, place))

function cross(canvas: Canvas, place: Rect): void {
  const { x, y } = place.getCenter()
  // Puts the ends of the strokes on the circle that fits the place: half the width times the sine
  // of 45 degrees. A width of 20 gives 7.07, rounded to 7. Height isn't considered, so this holds
  // for square places.
  const d = Math.round((Math.SQRT2 * place.getWidth()) / 4)
  canvas.line(x - d, y - d, x + d, y + d)
  canvas.line(x + d, y - d, x - d, y + d)
}

/** A circle that holds something. */
const circle = (size: number, inside?: (canvas: Canvas, place: Rect) => void): Sign => ({
  size: [size, size],
  figure: ellipse,
  // The circle comes first, or its filling would cover what is inside.
  draw(canvas, place) {
    paint(canvas, ellipse, place)
    inside?.(canvas, place)
  },
})

const history = (text: string) =>
  circle(sizes.HISTORYSTATE_MINHEIGHT, (canvas, place) => {
    const { x, y } = place.getCenter()
    // Half the text's width and half the font size are taken off, so that the text is centred on
    // the circle.
    canvas.textOut(x - canvas.widthOf(text) / 2, y - canvas.font.size / 2, text)
  })

const THICKNESS = sizes.FORK_MINTHICK
/**
 * A radius of half the thickness makes the ends of the bar fully round.
 */
const strip = roundBox(() => THICKNESS / 2)

/** Lies flat, unless it is higher than wide. */
const bar: Sign = {
  size: [sizes.FORK_MINLENGTH, THICKNESS],
  figure: strip,
  draw(canvas, { x1, y1, x2, y2 }) {
    // Equal sides count as flat, just as in `sizeSign`; the two tests have to agree, or a square
    // bar would be sized one way and drawn the other.
    const isFlat = x2 - x1 >= y2 - y1
    const place = isFlat ? new Rect(x1, y1, x2, y1 + THICKNESS) : new Rect(x1, y1, x1 + THICKNESS, y2)
    fillDark(canvas, strip, place)
  },
}

const initial: Sign = {
  size: [sizes.INITIALNODE_MINWIDTH, sizes.INITIALNODE_MINHEIGHT],
  figure: ellipse,
  draw: (canvas, place) => fillDark(canvas, ellipse, place),
}
const choice: Sign = {
  size: [sizes.CHOICE_MINWIDTH, sizes.CHOICE_MINHEIGHT],
  figure: diamond,
  draw: (canvas, place) => paint(canvas, diamond, place),
}
const crossed = (size: number) => circle(size, cross)

const final: Sign = {
  size: [sizes.ACTIVITYFINALNODE_MINWIDTH, sizes.ACTIVITYFINALNODE_MINHEIGHT],
  figure: ellipse,
  draw(canvas, place) {
    ellipse.outline(canvas, place)
    // `expand` changes the rectangle itself, so it works on a copy and the caller's place stays
    // whole.
    const inner = place.copy()
    inner.expand(-5)
    fillDark(canvas, ellipse, inner)
  },
}

/** By the kind of a pseudostate, or the class of anything else. */
const signs: Record<string, Sign> = {
  initial,
  choice,
  join: bar,
  fork: bar,
  deepHistory: history('H*'),
  shallowHistory: history('H'),
  junction: {
    size: [sizes.JUNCTION_MINWIDTH, sizes.JUNCTION_MINHEIGHT],
    figure: ellipse,
    draw: (canvas, place) => fillDark(canvas, ellipse, place),
  },
  entryPoint: circle(sizes.ENTRYPOINT_MINWIDTH),
  exitPoint: crossed(sizes.EXITPOINT_MINWIDTH),
  terminate: { size: [sizes.TERMINATE_MINWIDTH, sizes.TERMINATE_MINHEIGHT], draw: cross },
  UMLFinalState: final,
  UMLInitialNode: initial,
  UMLActivityFinalNode: final,
  UMLFlowFinalNode: crossed(sizes.FLOWFINALNODE_MINWIDTH),
  UMLForkNode: bar,
  UMLJoinNode: bar,
  UMLMergeNode: choice,
  UMLDecisionNode: choice,
}

/** By the same names. */
export function sizeOfSign(name: string) {
  // The name has to be a key of `signs`; there is no fallback for others.
  const [width, height] = signs[name].size
  return { width, height, isSign: true }
}

function signOf({ model }: NodeView): Sign | undefined {
  // Pseudostates share one class, so their `kind` tells them apart. Without a model, or for a
  // class that has no sign, the result is undefined, and the functions below then do nothing or
  // return null.
  return signs[isA(model, 'UMLPseudostate') ? (model as any).kind : model?.getClassName()]
}

export function sizeSign(view: NodeView): void {
  const sign = signOf(view)
  if (!sign) return
  let [minWidth, minHeight] = sign.size
  if (sign === bar) {
    // Decided once, before the width or height is changed. A bar 12 wide and 90 high is upright:
    // its minimums change places and its width becomes `THICKNESS`. The shadow, which uses the
    // whole bounds, thereby fits the strip that is drawn.
    const isUpright = view.height > view.width
    if (isUpright) [minWidth, minHeight] = [minHeight, minWidth]
    if (isUpright) view.width = THICKNESS
    else view.height = THICKNESS
  }
  Object.assign(view, { minWidth, minHeight })
}

export function shadeSign(view: NodeView, canvas: Canvas): void {
  const figure = signOf(view)?.figure
  if (figure) inShadow(canvas, () => shade(canvas, figure, view.getBoundingBox()))
}

/**
 * Also null for a figure that has no `corners` function.
 */
export const outlineOfSign = (view: NodeView) =>
  signOf(view)?.figure?.corners?.(view.getBoundingBox()) ?? null

export function drawSign(view: NodeView, canvas: Canvas): void {
  signOf(view)?.draw(canvas, view.getBoundingBox())
}

/** Shows nothing but its sign. */
export class SignView extends NodeView {
  constructor() {
    super()
    this.containerChangeable = true
  }

  /**
   * The work is left to the functions above, which take any node view, so a view with another base
   * class can show a sign as well.
   */
  sizeObject(_canvas: Canvas): void {
    sizeSign(this)
  }

  drawShadow(canvas: Canvas): void {
    shadeSign(this, canvas)
  }

  getOutline(): Point[] | null {
    return outlineOfSign(this)
  }

  drawObject(canvas: Canvas): void {
    drawSign(this, canvas)
  }
}

/** A way in or out on the border of a state. */
export const drawPoint = (canvas: Canvas, place: Rect, isExit: boolean) =>
  signs[isExit ? 'exitPoint' : 'entryPoint'].draw(canvas, place)

/** The room that the sign of a submachine takes below a name. */
export const SUBMACHINE_SIGN = 16

/** Two joined circles in the lower right corner: what the element runs is drawn elsewhere. */
export function drawSubmachineSign(canvas: Canvas, { x2, y2 }: Rect): void {
  // With the corner at (100, 60), the circles span x from 74 to 80 and from 86 to 92, and the line
  // joins them at y 47. Their top lies at 44, which is where the 16 of `SUBMACHINE_SIGN` comes
  // from.
  canvas.ellipse(x2 - 26, y2 - 16, x2 - 20, y2 - 10)
  canvas.line(x2 - 20, y2 - 13, x2 - 14, y2 - 13)
  canvas.ellipse(x2 - 14, y2 - 16, x2 - 8, y2 - 10)
}
