// What stands in an event: the sign of its one definition, or that of several.
import { type Canvas, Point, type Rect } from 'tessaly/core/core.js'
import { inLineColor } from 'tessaly/core/views/figures.js'
import { lines } from './bases.js'

const { round } = Math

/** The event's box, the smaller one for the sign (x1 to y2, w wide), and the middle. */
interface Place extends Pick<Rect, 'x1' | 'y1' | 'x2' | 'y2'> {
  g: number
  w: number
  xc: number
  yc: number
  top: number
  right: number
  bottom: number
}

/**
 * The sign keeps a margin of g on each side. For a box from 0 to 32, 32 / 4.3 rounds to 7, so the
 * sign runs from 7 to 25, is 18 wide and has its middle at 16.
 */
function placeIn(box: Rect): Place {
  const g = round(box.getWidth() / 4.3)
  const [x1, y1, x2, y2] = [box.x1 + g, box.y1 + g, box.x2 - g, box.y2 - g]
  const { x: xc, y: yc } = box.getCenter()
  return { x1, y1, x2, y2, g, w: round(x2 - x1), xc, yc, top: box.y1, right: box.x2, bottom: box.y2 }
}

type Corners = [x: number, y: number][]
/**
 * Every sign gets isThrowing, but some ignore it and look the same either way.
 */
type Draw = (canvas: Canvas, place: Place, isThrowing: boolean) => void

const points = (corners: Corners) => corners.map(([x, y]) => new Point(x, y))

/** Filled in the colour of the lines where the event throws, outlined where it catches. */
const shape =
  (...find: ((place: Place) => Corners)[]): Draw =>
  (canvas, place, isThrowing) => {
    // Each function gives one closed polygon, worked out from the place at the time of drawing;
    // Compensate passes two, for its two triangles.
    for (const polygon of find.map(each => points(each(place)))) {
      if (isThrowing) inLineColor(canvas, () => canvas.fillPolygon(polygon))
      else canvas.polygon(polygon)
    }
  }

/**
 * The keys are class names without the leading BPMN and the trailing EventDefinition, as
 * drawEventMarker cuts them. A key that differs from the class name is never found.
 */
const signs: Record<string, Draw> = {
  Message(canvas, { x1, x2, w, g, xc, yc, top, bottom }, isThrowing) {
    // The envelope is flatter than the square place, so its top and bottom are measured from the
    // whole box: with 32 and g 7 they are 8 and 24, against 7 and 25 for the sides. The gap t is 2
    // for a width of 18.
    const [y1, y2, t] = [top + round(1.2 * g), bottom - round(1.2 * g), round(0.1 * w)]
    if (isThrowing) {
      inLineColor(canvas, () => {
        // The flap. Its tip ends t above the middle, while the body below is notched down to the
        // middle, so an unfilled strip parts the two and the envelope can still be read when
        // filled.
        canvas.fillPolygon(
          points([
            [x1, y1],
            [x2, y1],
            [xc, yc - t],
          ]),
        )
        canvas.fillPolygon(
          points([
            [x1, y1 + t],
            [xc, yc],
            [x2, y1 + t],
            [x2, y2],
            [x1, y2],
          ]),
        )
      })
    } else {
      canvas.rect(x1, y1, x2, y2)
      lines(canvas, [x1, y1, xc, yc], [xc, yc, x2, y1])
    }
  },
  // Drawn in outline even where the event throws. In a box from 0 to 32 the hands run from 16 up
  // to 9 and from 16 right to 23, each 7 long.
  Timer(canvas, { x1, y1, x2, y2, g, xc, yc, top, right }) {
    canvas.ellipse(x1, y1, x2, y2)
    lines(canvas, [xc, yc, xc, top + round(1.3 * g)], [xc, yc, right - round(1.3 * g), yc])
  },
  Error: shape(({ x1, y1, x2, y2, w }) => [
    [x1, y2 - round(0.1 * w)],
    [x1 + round(0.33 * w), y1],
    [x2 - round(0.33 * w), y1 + round(0.5 * w)],
    [x2, y1 + round(0.1 * w)],
    [x2 - round(0.33 * w), y2],
    [x1 + round(0.33 * w), y1 + round(0.5 * w)],
  ]),
  Escalation: shape(({ x1, y1, x2, y2, w, xc }) => [
    [xc, y1],
    [x1 + round(0.2 * w), y2],
    [xc, y1 + round(0.6 * w)],
    [x2 - round(0.2 * w), y2],
  ]),
  Cancel: shape(({ x1, y1, x2, y2, w, xc, yc }) => {
    const t = 0.15 * w
    return [
      [x1, y1 + t],
      [x1 + t, y1],
      [xc, yc - 0.9 * t],
      [x2 - t, y1],
      [x2, y1 + t],
      [xc + 0.9 * t, yc],
      [x2, y2 - t],
      [x2 - t, y2],
      [xc, yc + 0.9 * t],
      [x1 + t, y2],
      [x1, y2 - t],
      [xc - 0.9 * t, yc],
    ]
  }),
  Compensate: shape(
    ({ x1, y1, y2, w, xc, yc }) => [
      [x1 - 0.1 * w, yc],
      [xc - 0.1 * w, y1],
      [xc - 0.1 * w, y2],
    ],
    ({ x2, y1, y2, w, xc, yc }) => [
      [xc - 0.1 * w, yc],
      [x2 - 0.1 * w, y1],
      [x2 - 0.1 * w, y2],
    ],
  ),
  Conditional(canvas, { x1, y1, x2, y2, w, yc }) {
    canvas.rect(x1, y1, x2, y2)
    // The outer lines lie equally far from the edges: for 7 to 25 and a width of 18 they are at 12
    // and 20, with the third at 16.
    for (const y of [y1 + round(0.3 * w), yc, y2 - round(0.3 * w)])
      canvas.line(x1 + 0.1 * w, y, x2 - 0.1 * w, y)
  },
  Link: shape(({ x1, y1, x2, y2, w, yc }) => {
    // Serves both as half the thickness of the shaft and as the length of the head. For a width of
    // 18 it is 5, so the shaft is 10 thick and the head takes the last 5.
    const t = round(0.3 * w)
    return [
      [x1, yc - t],
      [x2 - t, yc - t],
      [x2 - t, y1],
      [x2, yc],
      [x2 - t, y2],
      [x2 - t, yc + t],
      [x1, yc + t],
    ]
  }),
  Signal: shape(({ x1, y1, x2, y2, w, xc }) => {
    const t = round(0.1 * w)
    return [
      [xc, y1],
      [x2, y2 - t],
      [x1, y2 - t],
      [xc, y1 + t],
    ]
  }),
  // Filled whether or not the event throws, since isThrowing isn't taken.
  Terminate: (canvas, { x1, y1, x2, y2 }) => inLineColor(canvas, () => canvas.fillEllipse(x1, y1, x2, y2)),
}

/**
 * Fits pentagonIn to the signature of a sign. That constant is set further down, which works
 * because it is first read when something is drawn, after the module has loaded.
 */
const pentagon = shape(({ x1, y1, x2, y2, w, xc }) => pentagonIn(x1, y1, x2, y2, w, xc))

/** Any of several; gateways show it, too. */
export const pentagonIn = (
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  w: number,
  xc: number,
): Corners => [
  [xc, y1],
  [x2, y1 + round(0.35 * w)],
  [x2 - round(0.25 * w), y2 - round(0.1 * w)],
  [x1 + round(0.25 * w), y2 - round(0.1 * w)],
  [x1, y1 + round(0.35 * w)],
]

/** All of several. */
export const plusIn = (
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  t: number,
  [x, y]: [x: number, y: number],
): Corners => [
  [x - t, y1],
  [x + t, y1],
  [x + t, y - t],
  [x2, y - t],
  [x2, y + t],
  [x + t, y + t],
  [x + t, y2],
  [x - t, y2],
  [x - t, y + t],
  [x1, y + t],
  [x1, y - t],
  [x - t, y - t],
]

export function drawEventMarker(canvas: Canvas, event: any, box: Rect, isThrowing: boolean): void {
  const { eventDefinitions: definitions, parallelMultiple } = event
  const place = placeIn(box)
  const { x1, y1, x2, y2, w, xc, yc } = place
  if (definitions.length === 1) {
    // BPMNTimerEventDefinition becomes Timer, for example. A kind without a sign draws nothing, as
    // does an event with no definitions.
    const kind = definitions[0].getClassName().slice('BPMN'.length, -'EventDefinition'.length)
    signs[kind]?.(canvas, place, isThrowing)
  } else if (definitions.length > 1) {
    // The plus is outlined even for a throwing event; just the pentagon is filled by isThrowing.
    if (parallelMultiple) canvas.polygon(points(plusIn(x1, y1, x2, y2, 0.15 * w, [xc, yc])))
    else pentagon(canvas, place, isThrowing)
  }
}
