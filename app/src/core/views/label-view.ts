import { Canvas } from '../graphics/canvas.js'
import { NodeView } from './node-view.js'
import { View } from './view.js'

export interface LabelView extends Fields.LabelView {}

/** A text that its owner places. It takes the owner's style, and a click on it goes to the owner. */
export class LabelView extends NodeView {
  static readonly DK_HORZ = 0
  /** Reads from bottom to top. */
  static readonly DK_VERT = 1

  /** The width of the longest line that it has broken into. */
  textWidth = 0

  constructor() {
    super()
    this.parentStyle = true
    this.selectable = View.SK_NO
    this.underline = false
    this.text = ''
    this.horizontalAlignment = Canvas.AL_CENTER
    this.verticalAlignment = Canvas.AL_MIDDLE
    this.direction = LabelView.DK_HORZ
    this.wordWrap = false
  }

  /** Whether the text breaks into lines. */
  wraps(): boolean {
    return this.wordWrap
  }

  /** The owner gives the width; the height follows from the text. */
  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    if (this.direction === LabelView.DK_HORZ) {
      const textWidth = sizeToText(this, canvas, this.wraps())
      if (this.textWidth !== textWidth) this.textWidth = textWidth
    } else {
      this.assignStyleToCanvas(canvas)
      const { x: length, y: line } = canvas.textExtent(this.text)
      this.minWidth = line
      this.minHeight = length
      this.width = length
    }
  }

  /** That is up to the owner. */
  protected settleWords(): void {}

  draw(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    drawText(this, canvas, this.direction !== LabelView.DK_HORZ, this.wraps())
    super.draw(canvas)
  }

  canCopy(): boolean {
    return false
  }

  canDelete(): boolean {
    return false
  }
}

/** What labels of all kinds have in common. */
type Label = NodeView & Omit<Fields.LabelView, 'direction'>

/**
 * A wrapping label needs the width of its longest word, and the height of its lines at the width it has. Before it has
 * one it doesn't wrap: it would do so at every word, and boxes that have grown stay large. Answers the width of its lines.
 */
export function sizeToText(label: Label, canvas: Canvas, wordWrap = label.wordWrap): number {
  label.assignStyleToCanvas(canvas)
  const { text } = label
  const width = wordWrap ? canvas.textExtent(text, 1).x : canvas.widthOf(text)
  const lines = wordWrap ? canvas.textExtent(text, Math.max(0, label.width - 1)) : null
  const height = lines ? lines.y : canvas.font.size
  // Every fraction written to a field becomes an object, and there are many labels in every pass.
  if (label.minWidth !== width) label.minWidth = width
  if (label.minHeight !== height) label.minHeight = height
  if (label.height !== height) label.height = height
  return lines ? lines.x : width
}

export function drawText(label: Label, canvas: Canvas, rotate = false, wordWrap = label.wordWrap): void {
  canvas.textOut2(
    label.getBoundingBox(canvas),
    label.text,
    label.horizontalAlignment,
    label.verticalAlignment,
    rotate,
    wordWrap,
    label.underline,
  )
}
