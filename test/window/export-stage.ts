/** A page's part of the export tests: diagrams of plain boxes, and what comes out of them. */
import 'tessaly/core/core.js'
import { Canvas } from 'tessaly/core/graphics/canvas.js'
import { MetamodelManager } from 'tessaly/core/metamodel-manager.js'
import { PreferenceManager } from 'tessaly/core/preference-manager.js'
import { Repository } from 'tessaly/core/project/repository.js'
import { SvgContext } from 'tessaly/engine/export/svg-context.js'
import { FontManager } from 'tessaly/engine/font-manager.js'
import { host } from 'tessaly/platform/host.js'
import { drawEveryOperation, sceneSize } from '../engine/export/every-operation.js'

globalThis.app = {
  metamodels: new MetamodelManager(),
  preferences: new PreferenceManager(),
  repository: new Repository(),
  fontManager: new FontManager(),
  getAppPath: () => host.routes['/'],
} as unknown as typeof app
app.metamodels.register(await (await fetch('/resources/default/metamodel.json')).json())
app.fontManager.loadDefaultFonts()

class Box extends type.NodeView {
  drawObject(canvas: Canvas): void {
    canvas.rect(this.left, this.top, this.right, this.bottom)
  }
}
type.Box = Box
meta.Box = { name: 'Box', kind: 'class', super: 'NodeView', attributes: [] }

export function makeDiagram(...boxes: [left: number, top: number, width: number, height: number][]): any {
  const diagram = Object.assign(new type.Diagram(), { name: 'Main' })
  for (const [left, top, width, height] of boxes) {
    diagram.addOwnedView(Object.assign(new Box(), { left, top, width, height }))
  }
  return diagram
}

/** Two joined boxes, one with a text that is as wide as its font makes it. */
export function makeLabelledDiagram(): any {
  const diagram = makeDiagram([20, 20, 80, 40], [200, 120, 80, 40])
  const [tail, head] = diagram.ownedViews
  const label = Object.assign(new type.LabelView(), { left: 210, top: 130, text: 'Order 주문' })
  head.addSubView(label)
  diagram.addOwnedView(Object.assign(new type.EdgeView(), { tail, head }))
  return diagram
}

/** As the editor does it. */
export function paint(diagram: any): void {
  diagram.drawDiagram(new Canvas(document.createElement('canvas').getContext('2d')!))
}

/** Width and height of a PNG picture. */
export function pngSize(base64: string): [number, number] {
  const { buffer } = Uint8Array.from(atob(base64), character => character.charCodeAt(0))
  const header = new DataView(buffer)
  return [header.getUint32(16), header.getUint32(20)]
}

/** The part of the pixels, of those that are painted, that differ between the screen and an SVG document. */
export async function differenceOfShapes(): Promise<number> {
  const height = 235 // texts stand below
  const [screen, document] = [surface(), surface()]
  drawEveryOperation(new Canvas(screen))
  const context = new SvgContext(sceneSize.width, sceneSize.height)
  drawEveryOperation(new Canvas(context))
  const picture = new Image()
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(context.toString())}`
  await picture.decode()
  document.drawImage(picture, 0, 0)
  const [a, b] = [screen, document].map(each => each.getImageData(0, 0, sceneSize.width, height).data)
  let [painted, different] = [0, 0]
  for (let i = 3; i < a.length; i += 4) {
    if (a[i] > 0 || b[i] > 0) painted++
    if ([0, 1, 2, 3].some(channel => Math.abs(a[i - channel] - b[i - channel]) > 60)) different++
  }
  return different / painted
}

function surface(): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), sceneSize)
  return canvas.getContext('2d', { willReadFrequently: true })!
}
