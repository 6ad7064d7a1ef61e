import type { Canvas } from '../core/graphics/canvas.js'
import { KeptPicture } from '../core/graphics/kept-picture.js'
import type { Rect } from '../core/graphics/rect.js'
import { OVERHANG } from '../core/graphics/screen.js'
import { everywhere, nowhere } from '../core/views/reaches.js'

/** From the ground up. */
const [DIAGRAM, SELECTION, GESTURE] = [0, 1, 2]

/** While all of the diagram is painted more often, it moves; in milliseconds. */
const REST = 200

/**
 * What the canvas of an editor shows: the diagram, above it the marks of what is selected, and above those the marks of
 * a gesture. It is painted once a frame, however much has changed. What lies below a change is kept and put back; while
 * the diagram itself moves, copies would be for nothing. Of the diagram, only the area is painted where it has changed.
 */
export class EditorPicture {
  #canvas: Canvas
  /** Each paints a layer. Those above the diagram answer whether there was anything to paint. */
  #layers: ((area: Rect) => unknown)[]
  #isFilled = [false, false, false]
  #marks = new Map<unknown, () => void>()
  /** For a layer, the picture of all that lies below it; `isKept` tells whether it still looks like that. */
  #below: KeptPicture[] = []
  #isKept = [false, false, false]
  #lowestChange = GESTURE
  /** Where the diagram has changed. */
  #changed = nowhere()
  #frame = 0
  #lastDiagram = Number.NEGATIVE_INFINITY

  constructor(canvas: Canvas, paintDiagram: (area: Rect) => void, paintSelection: () => boolean | undefined) {
    this.#canvas = canvas
    this.#layers = [paintDiagram, paintSelection, () => this.#paintMarks()]
  }

  /** The diagram looks different now, in all or where some views were and are. */
  renew(area = everywhere()): void {
    this.#changed.union(area)
    this.#change(DIAGRAM)
  }

  /** Something else is selected now. */
  renewSelection(): void {
    this.#change(SELECTION)
  }

  /** Puts a mark above the diagram; the key names it for `unmark`. */
  mark(draw: () => void, key: unknown = draw): void {
    this.#marks.set(key, draw)
    this.#change(GESTURE)
  }

  unmark(key: unknown): void {
    if (this.#marks.delete(key)) this.#change(GESTURE)
  }

  clearMarks(): void {
    if (this.#marks.size === 0) return
    this.#marks.clear()
    this.#change(GESTURE)
  }

  #paintMarks(): boolean {
    for (const draw of this.#marks.values()) draw()
    return this.#marks.size > 0
  }

  #change(layer: number): void {
    this.#lowestChange = Math.min(this.#lowestChange, layer)
    this.#frame ||= requestAnimationFrame(now => this.#show(now))
  }

  #show(now: number): void {
    const lowestChange = this.#lowestChange
    this.#lowestChange = GESTURE
    this.#frame = 0
    const keepsRest = lowestChange === DIAGRAM && this.#keepsRest()
    this.#isKept.fill(false, lowestChange + 1)
    if (lowestChange > DIAGRAM) this.#uncover(lowestChange)
    else if (keepsRest) this.#showPart()
    else this.#showDiagram(now)
    this.#changed = nowhere()
    for (let layer = Math.max(lowestChange, SELECTION); layer <= GESTURE; layer++) this.#paint(layer)
    if (this.#isFilled[GESTURE]) return
    this.#isKept[GESTURE] = false // the next gesture may be long in coming
    this.#below.length = GESTURE
  }

  /** Whether only a part of the diagram has changed, and the whole is kept as it was before. */
  #keepsRest(): boolean {
    if (!Number.isFinite(this.#changed.x1)) return false
    if (!this.#isFilled.includes(true, SELECTION)) this.#keep(SELECTION)
    return this.#isKept[SELECTION]
  }

  /** Painting in a clipped canvas would give some pixels another shade, so the part is painted by itself and taken over. */
  #showPart(): void {
    const { origin, ratio, zoomFactor } = this.#canvas
    const area = this.#changed
    area.expand(OVERHANG)
    this.#paint(DIAGRAM, area)
    const scale = zoomFactor.getScale() * ratio
    const [left, top] = [area.x1 + origin.x, area.y1 + origin.y].map(each => Math.floor(each * scale))
    const [right, bottom] = [area.x2 + origin.x, area.y2 + origin.y].map(each => Math.ceil(each * scale))
    const kept = this.#below[SELECTION]
    kept.keepPart(left, top, right - left, bottom - top)
    kept.putBack()
    this.#isKept[SELECTION] = true
  }

  /** Marks that cover a diagram at rest are likely to change before it does. */
  #showDiagram(now: number): void {
    this.#paint(DIAGRAM)
    if (this.#isFilled[SELECTION] && now - this.#lastDiagram > REST) this.#keep(SELECTION)
    this.#lastDiagram = now
  }

  /** Leaves on the canvas what lies below a layer, and keeps that for the next time. */
  #uncover(layer: number): void {
    if (this.#isKept[layer]) {
      this.#below[layer].putBack()
      return
    }
    if (this.#isFilled.includes(true, layer)) {
      if (layer > SELECTION) this.#uncover(layer - 1)
      this.#paint(layer - 1)
    }
    this.#keep(layer)
  }

  #keep(layer: number): void {
    if (this.#below[layer]) this.#below[layer].keep()
    else this.#below[layer] = new KeptPicture(this.#canvas)
    this.#isKept[layer] = true
  }

  #paint(layer: number, area = everywhere()): void {
    this.#isFilled[layer] = !!this.#layers[layer](area)
  }
}
