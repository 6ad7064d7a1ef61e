/** Runs in a page: the times of drawing a large class diagram, each until a pixel can be read back. */
import { Canvas } from 'tessaly/core/core.js'
import { makeLargeClassDiagram } from '../test/support/large-class-diagram.js'
import { show } from '../test/support/sheet.js'
import '../test/support/stage.js'
import { measure } from './measure.js'

const [WIDTH, HEIGHT, ZOOM] = [1600, 1000, 0.15]
const diagram = show(...makeLargeClassDiagram())
const element = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT })
const context = element.getContext('2d')!
const canvas = new Canvas(context)
canvas.zoomFactor.setScale(ZOOM)

const timed = (draw: () => void) =>
  measure(() => {
    draw()
    context.getImageData(0, 0, 1, 1)
  }, 15)

function clear(): void {
  context.fillStyle = '#ffffff'
  context.fillRect(0, 0, WIDTH, HEIGHT)
}

function repaint(): void {
  clear()
  diagram.drawDiagram(canvas)
}

/** The same strokes and texts, as somebody would write them who only wants this one picture. */
function drawStraight(): void {
  clear()
  context.save()
  context.scale(ZOOM, ZOOM)
  context.strokeStyle = '#000000'
  for (const view of diagram.ownedViews as any[]) {
    if (view.points) drawLine(view)
    else drawBox(view)
  }
  context.restore()
}

function drawBox(view: any): void {
  const { left, top, width, height, nameCompartment, attributeCompartment, operationCompartment } = view
  context.globalAlpha = 0.2
  context.fillStyle = '#c0c0c0'
  context.fillRect(left + 7, top + 7, width, height)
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
  drawText(nameCompartment.nameLabel, 0.5)
  context.font = '13px Arial'
  context.textAlign = 'left'
  for (const item of attributeCompartment.subViews) drawText(item)
  for (const item of operationCompartment.subViews) drawText(item)
}

function drawText({ text, left, top, width, height }: any, part = 0): void {
  context.fillText(text, left + part * width, top + height / 2)
}

function drawLine(view: any): void {
  context.beginPath()
  for (const { x, y } of view.points.points) context.lineTo(x, y)
  context.stroke()
  context.textAlign = 'center'
  for (const label of view.subViews) {
    if (!label.visible) continue
    context.fillStyle = '#ffffff'
    context.fillRect(label.left, label.top, label.width, label.height)
    context.fillStyle = '#000000'
    drawText(label, 0.5)
  }
}

export async function drawingTimes(): Promise<Record<string, number>> {
  for (let pass = 0; pass < 5; pass++) repaint()
  let views = 0
  diagram.traverse(() => views++)
  return {
    views,
    straight: await timed(drawStraight),
    full: await timed(repaint),
    arranged: await timed(() => diagram.arrangeDiagram(canvas)),
  }
}
