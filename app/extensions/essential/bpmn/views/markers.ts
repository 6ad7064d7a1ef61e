// The signs at the bottom of activities and choreographies.
import { type Canvas, Point } from 'tessaly/core/core.js'
import { lines } from './bases.js'

const SLOT = 14

const triangle = (canvas: Canvas, x: number, y: number) =>
  canvas.polygon([new Point(x, y), new Point(x + 6, y - 6), new Point(x + 6, y + 6)])

/** The sign of a collapsed part, 12 wide and high, from its lower left corner. */
export function plusBox(canvas: Canvas, x: number, y: number): void {
  canvas.rect(x, y - 12, x + 12, y)
  lines(canvas, [x + 2, y - 6, x + 10, y - 6], [x + 6, y - 10, x + 6, y - 2])
}

/** Each draws from the left side of its slot and the bottom of the row. They stand in this order. */
const signs = {
  loop(canvas: Canvas, x: number, y: number) {
    canvas.arc(x + 6, y - 9, 4, -1.35 * Math.PI, 0.3 * Math.PI)
    lines(canvas, [x + 5, y - 5, x + 1, y - 5], [x + 5, y - 5, x + 5, y - 9])
  },
  seq(canvas: Canvas, x: number, y: number) {
    for (const up of [13, 9, 5]) canvas.line(x + 2, y - up, x + 12, y - up)
  },
  par(canvas: Canvas, x: number, y: number) {
    for (const right of [2, 6, 10]) canvas.line(x + right, y - 14, x + right, y - 4)
  },
  compensate(canvas: Canvas, x: number, y: number) {
    triangle(canvas, x + 1, y - 9)
    triangle(canvas, x + 7, y - 9)
  },
  sub: (canvas: Canvas, x: number, y: number) => plusBox(canvas, x + 1, y - 3),
  adhoc: (canvas: Canvas, x: number, y: number) => canvas.textOut(x + 1, y - 15, '~'),
}

export type Marker = keyof typeof signs

/** In one row, centred. */
export function drawMarkers(canvas: Canvas, markers: Marker[], center: number, bottom: number): void {
  let x = center - Math.round((SLOT * markers.length) / 2)
  for (const [name, draw] of Object.entries(signs)) {
    if (!markers.includes(name as Marker)) continue
    draw(canvas, x, bottom)
    x += SLOT
  }
}
