/** Runs in a page: the times of drawing a large diagram, each until a pixel can be read back. */
import { Canvas, EdgeView, KeptPicture, NodeView } from 'tessaly/core/core.js'
import { drawRange } from 'tessaly/core/graphics/graphic-utils.js'
import { forgetTextWidths } from 'tessaly/core/graphics/text-widths.js'
import { MetamodelManager } from 'tessaly/core/metamodel-manager.js'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import type { SketchBoxView, SketchLineView } from '../test/support/notation/elements.js'
import { loadSketches } from '../test/support/notation/load.js'
import { measure } from './measure.js'

// Only the metamodels and preferences are filled in, and the cast hides that the rest of `app` is
// missing: code that reaches for another manager here finds undefined. The preference store
// answers null to every read and drops every write.
globalThis.app = {
  metamodels: new MetamodelManager(),
  preferences: new PreferenceManager({ get: () => null, set: () => {} }),
} as unknown as typeof app
await loadSketches()
/**
 * A static import would be evaluated before the statements above, so this one waits until `app` is
 * set and the sketches are loaded.
 */
const { makeLargeDiagram } = await import('../test/support/large-diagram.js')

/**
 * At this zoom the canvas covers 1600 / 0.2 = 8000 by 1000 / 0.2 = 5000 units of the diagram.
 */
const [WIDTH, HEIGHT, ZOOM] = [1600, 1000, 0.2]
const diagram = makeLargeDiagram()
const element = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT })
const context = element.getContext('2d')!
const canvas = new Canvas(context)
canvas.zoomFactor.setScale(ZOOM)

const timed = (draw: () => void) =>
  measure(() => {
    draw()
    // Drawing calls may only be queued, and reading a pixel makes them finish within the time
    // measured.
    context.getImageData(0, 0, 1, 1)
  }, 15)

function clear(): void {
  // Counts on a context without a transform: under a scale of 0.2 this would cover only 320 × 200
  // pixels.
  context.fillStyle = '#ffffff'
  context.fillRect(0, 0, WIDTH, HEIGHT)
}

function repaint(): void {
  clear()
  diagram.drawDiagram(canvas)
}

/** Nothing is known from the pass before, and everything stands elsewhere. */
function drawAnew(): void {
  forgetTextWidths()
  // The moves add up from run to run, as nothing brings the views back, so later measurements find
  // them where the last run left them.
  for (const view of diagram.ownedViews) view.move(canvas, 1, 1)
  repaint()
}

/** The same strokes and texts, as somebody would write them who only wants this one picture. */
function drawStraight(): void {
  clear()
  // `canvas` draws through this same context, so the scale, font and alignment set here have to be
  // taken back at the end.
  context.save()
  context.scale(ZOOM, ZOOM)
  context.font = '13px Arial'
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.strokeStyle = '#000000'
  for (const view of diagram.ownedViews) {
    if (view instanceof NodeView) {
      const { left, top, width, height, nameLabel } = view as SketchBoxView
      context.fillStyle = '#ffffff'
      context.fillRect(left, top, width, height)
      context.strokeRect(left, top, width, height)
      // Boxes and texts share one fill colour, so it changes twice for each node.
      context.fillStyle = '#000000'
      context.fillText(
        nameLabel.text,
        nameLabel.left + nameLabel.width / 2,
        nameLabel.top + nameLabel.height / 2,
      )
    } else {
      drawLine(view as SketchLineView)
    }
  }
  context.restore()
}

function drawLine({ points: { points }, nameLabel }: SketchLineView): void {
  context.beginPath()
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const { x, y } of points) context.lineTo(x, y)
  context.stroke()
  // The arrowhead needs at least two points, and the last two must lie apart: a length of 0 would
  // turn x and y into NaN.
  const [end, next] = [points.at(-1)!, points.at(-2)!]
  const length = Math.hypot(next.x - end.x, next.y - end.y)
  const [x, y] = [(next.x - end.x) / length, (next.y - end.y) / length]
  context.beginPath()
  // (x, y) is the unit vector from the tip back along the line, and (y, -x) stands square to it. A
  // line from (0, 0) to (100, 0) gives (-1, 0), so the head runs from (89.8, 4.2) over the tip to
  // (89.8, -4.2).
  context.moveTo(end.x + 10.2 * x + 4.2 * y, end.y + 10.2 * y - 4.2 * x)
  context.lineTo(end.x, end.y)
  context.lineTo(end.x + 10.2 * x - 4.2 * y, end.y + 10.2 * y + 4.2 * x)
  context.stroke()
  if (!nameLabel.visible) return
  const { left, top, width, height, text } = nameLabel
  // The white box comes after the line and hides the part of it that runs behind the text.
  context.fillStyle = '#ffffff'
  context.fillRect(left, top, width, height)
  context.fillStyle = '#000000'
  context.fillText(text, left + width / 2, top + height / 2)
}

export async function drawingTimes(): Promise<Record<string, number>> {
  // One pass goes ahead untimed, because `drawStraight` reads the places of views and labels and
  // works out none itself.
  repaint()
  const nodes = diagram.ownedViews.filter(view => view instanceof NodeView).length
  const edges = diagram.ownedViews.filter(view => view instanceof EdgeView).length
  const straight = await timed(drawStraight)
  const full = await timed(drawAnew)
  // Has to follow `drawAnew`, so that the widths are known again and nothing has moved since.
  const again = await timed(repaint)
  // Taken while the canvas still holds the whole repainted diagram. Each step then puts that back
  // and draws a range 500 wide that starts one further to the right.
  const picture = new KeptPicture(canvas)
  let x = 0
  const drag = await timed(() => {
    picture.putBack()
    drawRange(canvas, x++, 100, x + 500, 400)
  })
  const arranged = await timed(() => diagram.arrangeDiagram(canvas))
  // Nothing is drawn here, so there is no pixel to wait for.
  const hit = await measure(() => diagram.getViewAt(canvas, 4000, 2500), 99)
  // The zoom stays on the canvas, so this comes last: all times above belong to 0.2.
  canvas.zoomFactor.setScale(1)
  const closeUp = await timed(repaint)
  return { nodes, edges, straight, full, again, drag, arranged, hit, closeUp }
}
