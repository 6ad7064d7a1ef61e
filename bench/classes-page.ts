/** Runs in a page: the times of drawing a large class diagram, each until a pixel can be read back. */
import { Canvas } from 'tessaly/core/core.js'
import { makeLargeClassDiagram } from '../test/support/large-class-diagram.js'
import { show } from '../test/support/sheet.js'
import '../test/support/stage.js'
import { drawBare } from './bare-canvas.js'
import { measure } from './measure.js'

const [WIDTH, HEIGHT, ZOOM] = [1600, 1000, 0.15]
const diagram = show(...makeLargeClassDiagram())
const element = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT })
const context = element.getContext('2d')!
const canvas = new Canvas(context)
// `drawBare` is given the same zoom, so that both ways of drawing are compared at one size.
canvas.zoomFactor.setScale(ZOOM)

const timed = (draw: () => void) =>
  measure(() => {
    draw()
    // A canvas may put off its drawing commands. Reading a pixel forces them through, so their
    // cost falls within the measured time.
    context.getImageData(0, 0, 1, 1)
  }, 15)

/**
 * Clears the ground as `drawBare` does, so both timings include that fill.
 */
function repaint(): void {
  context.fillStyle = '#ffffff'
  context.fillRect(0, 0, WIDTH, HEIGHT)
  diagram.drawDiagram(canvas)
}

export async function drawingTimes(): Promise<Record<string, number>> {
  // Untimed passes first, so that one-time costs such as compiling the code weigh less on the
  // results.
  for (let pass = 0; pass < 5; pass++) repaint()
  let views = 0
  diagram.traverse(() => views++)
  return {
    views,
    straight: await timed(() => drawBare(context, diagram.ownedViews, { zoom: ZOOM })),
    full: await timed(repaint),
    arranged: await timed(() => diagram.arrangeDiagram(canvas)),
  }
}
