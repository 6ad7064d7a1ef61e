// The small pictures in the corner of a task. They are 14 wide and high.
import { type Canvas, isA, Point } from 'tessaly/core/core.js'
import { inLineColor, inWidth } from 'tessaly/core/views/figures.js'
import { lines } from './bases.js'

const SIZE = 14
const MARGIN = 6

/** Where a text may begin, from the corner of the task. */
export const BELOW_ICON = MARGIN + SIZE
/**
 * A text below the icon may begin at 20, one beside it at 24, which leaves a gap of 4.
 */
export const BESIDE_ICON = BELOW_ICON + 4

type Draw = (canvas: Canvas, x: number, y: number, task: any) => void

/** Points from the upper left corner of the icon. */
const shape = (x: number, y: number, ...offsets: [x: number, y: number][]) =>
  offsets.map(([dx, dy]) => new Point(x + dx, y + dy))

/**
 * The keys are the class names that kindOf tests with isA, and the order matters should more than
 * one fit.
 */
const icons: Record<string, Draw> = {
  BPMNSendTask: (canvas, x, y) =>
    inLineColor(canvas, () => {
      // The flap's tip is at 5 and the notch of the body at 7, which leaves a strip of 2 between
      // the filled parts.
      canvas.fillPolygon(shape(x, y, [0, 0], [7, 5], [14, 0]))
      canvas.fillPolygon(shape(x, y, [0, 2], [7, 7], [14, 2], [14, 10], [0, 10]))
    }),
  BPMNReceiveTask(canvas, x, y, { instantiate }) {
    canvas.rect(x, y + 1, x + SIZE, y + 11)
    lines(canvas, [x, y + 1, x + 7, y + 7], [x + 7, y + 7, x + SIZE, y + 1])
    // The ring of an instantiating task goes beyond the icon's square, by 4 on the left and right;
    // MARGIN leaves 2 of its 6 there.
    if (instantiate) canvas.ellipse(x - 4, y - 3, x + 18, y + 16)
  },
  BPMNServiceTask(canvas, x, y) {
    inWidth(canvas, 3, () => canvas.ellipse(x + 3, y + 3, x + 11, y + 11))
    // Upper left corners of dots 4 wide, set around the ring's middle at (7, 7): the first, [5,
    // -1], has its centre at (7, 1).
    const teeth = shape(x, y, [5, -1], [5, 11], [0, 8], [0, 2], [10, 8], [10, 2])
    inLineColor(canvas, () => {
      for (const tooth of teeth) canvas.fillEllipse(tooth.x, tooth.y, tooth.x + 4, tooth.y + 4)
    })
  },
  BPMNUserTask(canvas, x, y) {
    canvas.ellipse(x + 4, y, x + 10, y + 6)
    canvas.rect(x + 2, y + 7, x + 12, y + SIZE)
  },
  BPMNManualTask(canvas, x, y) {
    const hand: [number, number][] = [
      [0, 3],
      [3, 3],
      [5, 0],
      [10, 0],
      [10, 3],
      [14, 3],
      [14, 12],
      [5, 12],
      [3, 10],
      [0, 10],
    ]
    canvas.polygon(shape(x, y, ...hand))
    // The lines start at the middle of the hand and end at its right side, which parts four
    // fingers.
    for (const finger of [3, 6, 9]) canvas.line(x + 7, y + finger, x + SIZE, y + finger)
  },
  BPMNBusinessRuleTask(canvas, x, y) {
    canvas.rect(x, y, x + SIZE, y + 11)
    lines(canvas, [x, y + 3, x + SIZE, y + 3], [x, y + 6, x + SIZE, y + 6], [x + 3, y, x + 3, y + 11])
  },
  BPMNScriptTask(canvas, x, y) {
    canvas.polygon(shape(x, y, [3, 0], [14, 0], [11, 4], [14, 8], [11, 12], [0, 12], [3, 8], [0, 4]))
    lines(
      canvas,
      [x + 3, y + 3, x + 10, y + 3],
      [x + 3.5, y + 6, x + 10.5, y + 6],
      [x + 4, y + 9, x + 11, y + 9],
    )
  },
}

/**
 * Gives the first key that fits, or undefined for a task without a picture.
 */
const kindOf = (task: unknown) => Object.keys(icons).find(each => isA(task, each))

/** A plain task has none. */
export const hasTaskIcon = (task: unknown) => kindOf(task) !== undefined

export function drawTaskIcon(canvas: Canvas, task: unknown, left: number, top: number): void {
  const kind = kindOf(task)
  // The margin is added here, so icons draw from their own corner. The task goes along because the
  // receive task's picture depends on instantiate.
  if (kind) icons[kind](canvas, left + MARGIN, top + MARGIN, task)
}
