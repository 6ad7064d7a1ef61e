/*
 * Draws a text annotation with its bracket and a dashed group frame, both of which take most of
 * their behaviour from the base views.
 */
import { type Canvas, Coord, NodeView } from 'tessaly/core/core.js'
import { box } from 'tessaly/core/views/figures.js'
import { SIZE_AROUND_OTHERS, TextBlockView } from 'tessaly/notation/notation.js'
import { lines } from './bases.js'

/** A text behind an open bracket. */
export class BPMNTextAnnotationView extends TextBlockView {
  getUsualSize() {
    return { width: 100, height: 40 }
  }

  getText(): string {
    // A missing model or text yields an empty string, so the caller always has something to show.
    return (this.model as any)?.text ?? ''
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const { left, top, bottom } = this
    // Three strokes: an arm of 10 at the top, the left side, and an arm of 10 at the bottom.
    lines(canvas, [left + 10, top, left, top], [left, top, left, bottom], [left, bottom, left + 10, bottom])
  }
}

/** Lies beneath all that it is drawn around. */
export class BPMNGroupView extends NodeView {
  zIndex = -1
  selectZIndex = 1

  getUsualSize() {
    return SIZE_AROUND_OTHERS
  }

  /** Only the border takes clicks. */
  coversPoint(canvas: Canvas, x: number, y: number): boolean {
    // In a group from 0, 0 to 200, 100 the inner part runs from 5, 5 to 195, 95. A click at 3, 50
    // hits the group, one at 50, 50 does not.
    const inner = this.getBoundingBox()
    inner.expand(-5)
    return super.coversPoint(canvas, x, y) && !Coord.ptInRect(x, y, inner)
  }

  drawObject(canvas: Canvas): void {
    // Filled first, as the filling would otherwise cover part of the dashes.
    box.fill(canvas, this.getBoundingBox())
    box.outline(canvas, this.getBoundingBox(), [3, 3])
  }
}
