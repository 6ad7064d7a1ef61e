import { greatest } from '../core/extremes.js'
import { Canvas } from '../core/graphics/canvas.js'
import { setInitialValues } from '../core/initial-values.js'
import { NodeView } from '../core/views/node-view.js'

const PADDING = 5
const LINE_INTERVAL = 2

/** A text of several lines. The metaclasses of its subclasses declare how it is aligned, and whether it wraps. */
export abstract class TextBlockView extends NodeView {
  /** The least size, without a text as well. */
  static least = [10, 10]

  /** What stays free at the right of the text, beside the usual padding. */
  rightPadding = 0
  declare wordWrap: boolean
  declare horzAlign: number
  declare vertAlign: number

  constructor() {
    super()
    setInitialValues(this)
  }

  abstract getText(): string

  sizeObject(canvas: Canvas): void {
    const { wordWrap, autoResize } = this
    const [leastWidth, leastHeight] = (this.constructor as typeof TextBlockView).least
    const text = this.getText()
    const lines = text ? text.split('\n') : []
    const padding = 2 * PADDING + this.rightPadding
    const widths = lines.map(line => canvas.textExtent(line, wordWrap ? 1 : 0).x)
    this.minWidth = Math.max(Math.max(0, greatest(widths)) + padding, leastWidth)
    if (autoResize || this.width < this.minWidth) this.width = this.minWidth // where the lines break
    const wrapWidth = wordWrap ? Math.max(1, this.width - padding) : 0
    const heights = lines.map(line => canvas.textExtent(line, wrapWidth).y + LINE_INTERVAL)
    const height = heights.reduce((sum, each) => sum + each, 0)
    this.minHeight = Math.max(height + 2 * PADDING, leastHeight)
    super.sizeObject(canvas)
  }

  drawObject(canvas: Canvas): void {
    const { horzAlign, wordWrap } = this
    const text = this.getText()
    if (!text) return
    const place = this.getBoundingBox()
    place.expand(-PADDING)
    place.x2 -= this.rightPadding
    const spare = place.getHeight() - (this.minHeight - 2 * PADDING)
    if (this.vertAlign === Canvas.AL_MIDDLE) place.y1 = Math.round(place.y1 + spare / 2)
    else if (this.vertAlign === Canvas.AL_BOTTOM) place.y1 += spare
    for (const line of text.split('\n')) {
      canvas.textOut2(place, line, horzAlign, Canvas.AL_TOP, false, wordWrap)
      place.y1 += canvas.textExtent(line, wordWrap ? place.getWidth() : 0).y + LINE_INTERVAL
    }
  }
}
