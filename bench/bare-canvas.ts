/** The strokes and texts of class diagrams, as somebody would write them who only wants this one picture. */

const MARGIN = 30

/**
 * A coordinate c lands on canvas pixel (c + origin) * zoom: with zoom 0.5 and origin 20, 100
 * becomes 60.
 */
export interface Sight {
  zoom: number
  /** Added to every coordinate. */
  origin?: { x: number; y: number }
}

/** Draws what can be seen of the views on a white ground. */
export function drawBare(context: CanvasRenderingContext2D, views: any[], sight: Sight): void {
  const { zoom, origin = { x: 0, y: 0 } } = sight
  const { width, height } = context.canvas
  // Takes diagram coordinates and compares the box, widened by MARGIN on each side, with the
  // canvas in pixels. With zoom 0.5, no origin and a canvas 800 wide, a box starting at 1620 still
  // counts, as (1620 - 30) * 0.5 is 795; one starting at 1630 gives 800 and is skipped.
  const isInSight = (left: number, top: number, right: number, bottom: number) =>
    (right + MARGIN + origin.x) * zoom > 0 &&
    (bottom + MARGIN + origin.y) * zoom > 0 &&
    (left - MARGIN + origin.x) * zoom < width &&
    (top - MARGIN + origin.y) * zoom < height
  context.fillStyle = '#ffffff'
  // Comes before the scaling, because width and height are canvas pixels, not diagram units.
  context.fillRect(0, 0, width, height)
  context.save()
  context.scale(zoom, zoom)
  // Follows the scaling, so the origin is in diagram units, just as `isInSight` reckons with it.
  context.translate(origin.x, origin.y)
  context.strokeStyle = '#000000'
  for (const view of views) {
    if (view.points) {
      const [from, to] = [view.points.points[0], view.points.points.at(-1)]
      // A line may run in either direction, so its ends are sorted before they serve as the sides
      // of a box.
      const [left, right] = from.x < to.x ? [from.x, to.x] : [to.x, from.x]
      const [top, bottom] = from.y < to.y ? [from.y, to.y] : [to.y, from.y]
      if (isInSight(left, top, right, bottom)) drawLine(context, view)
    } else if (isInSight(view.left, view.top, view.left + view.width, view.top + view.height)) {
      drawBox(context, view)
    }
  }
  context.restore()
}

function drawBox(context: CanvasRenderingContext2D, view: any): void {
  const { left, top, width, height, nameCompartment, attributeCompartment, operationCompartment } = view
  context.globalAlpha = 0.2
  context.fillStyle = '#c0c0c0'
  // The shadow goes first: the white box then covers all of it but a strip 7 wide at the right and
  // bottom.
  context.fillRect(left + 7, top + 7, width, height)
  // The alpha value stays in the context, so without this the box and its texts would turn out
  // faint as well.
  context.globalAlpha = 1
  context.fillStyle = '#ffffff'
  context.fillRect(left, top, width, height)
  context.strokeRect(left, top, width, height)
  for (const compartment of [attributeCompartment, operationCompartment]) {
    context.beginPath()
    context.moveTo(left, compartment.top)
    context.lineTo(left + width, compartment.top)
    context.stroke()
  }
  context.fillStyle = '#000000'
  context.textBaseline = 'middle'
  context.textAlign = 'center'
  context.font = 'bold 13px Arial'
  drawText(context, nameCompartment.nameLabel, 0.5)
  context.font = '13px Arial'
  context.textAlign = 'left'
  for (const item of attributeCompartment.subViews) drawText(context, item)
  for (const item of operationCompartment.subViews) drawText(context, item)
}

/**
 * `part` is the share of the width at which the text is anchored, and has to suit `textAlign`: 0.5
 * for 'center', 0 for 'left'. A centred label with left 100 and width 80 is anchored at 140.
 */
function drawText(
  context: CanvasRenderingContext2D,
  { text, left, top, width, height }: any,
  part = 0,
): void {
  context.fillText(text, left + part * width, top + height / 2)
}

function drawLine(context: CanvasRenderingContext2D, view: any): void {
  context.beginPath()
  // On an empty path the first `lineTo` acts as a `moveTo`, so the first point needs no case of
  // its own.
  for (const { x, y } of view.points.points) context.lineTo(x, y)
  context.stroke()
  context.textAlign = 'center'
  for (const label of view.subViews) {
    if (!label.visible) continue
    context.fillStyle = '#ffffff'
    // Covers the stroke where it passes behind the label, so this must come after the line is
    // drawn.
    context.fillRect(label.left, label.top, label.width, label.height)
    context.fillStyle = '#000000'
    drawText(context, label, 0.5)
  }
}
