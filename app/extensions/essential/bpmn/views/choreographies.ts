/*
 * Draws a choreography activity as a rounded card with one band for each participant, stacked down
 * from the top edge and up against the bottom edge. The card is filled first, then come the bands,
 * the dividing lines, the outline and the markers, so no grey fill covers a line. A subclass can
 * add signs by its static list alone.
 */
import { Canvas, Rect } from 'tessaly/core/core.js'
import type { Radii } from 'tessaly/core/graphics/outlines.js'
import { type Shape, takeLook } from 'tessaly/notation/notation.js'
import type { BPMNChoreographyActivity } from '../model.js'
import { BPMNGeneralNodeView, card } from './bases.js'
import { drawMarkers, type Marker } from './markers.js'

const PADDING = 5
const ROUND = 10
const INITIATING = '#c6c6c6'

const loops: Record<string, Marker[]> = {
  standard: ['loop'],
  multiInstanceSequential: ['seq'],
  multiInstanceParallel: ['par'],
}

/** The participants stand in bands above and below the name. The one who begins has a grey band. */
export class BPMNChoreographyActivityView extends BPMNGeneralNodeView {
  declare model: BPMNChoreographyActivity | null
  static markers: Marker[] = []

  constructor() {
    super()
    takeLook(this, 'bpmn.activity')
  }

  getShape(): Shape {
    return { figure: card, hasShadow: true }
  }

  drawObject(canvas: Canvas): void {
    const { left, right, top, bottom } = this
    const { upperParticipants: upper, lowerParticipants: lower, loopType } = this.model!
    const band = canvas.font.size + 2 * PADDING
    card.fill(canvas, this.getBoundingBox())
    // A participant who is in both lists gets the grey band above and not below.
    const isAbove = upper.includes(this.model!.initiatingParticipant!)
    upper.forEach((participant, i) => {
      const place = new Rect(left, top + i * band, right, top + (i + 1) * band)
      this.#drawBand(canvas, participant, place, true, i === 0 ? [ROUND, ROUND, 0, 0] : [0, 0, 0, 0])
    })
    lower.forEach((participant, i) => {
      // Counted from the bottom edge so that the last band ends on it: with bottom 100 and two
      // bands of 22, they begin at 56 and 78.
      const y = bottom - (lower.length - i) * band
      const isLast = i === lower.length - 1
      const place = new Rect(left, y, right, y + band)
      this.#drawBand(canvas, participant, place, !isAbove, isLast ? [0, 0, ROUND, ROUND] : [0, 0, 0, 0])
    })
    for (let i = 1; i <= upper.length; i++) canvas.line(left, top + i * band, right, top + i * band)
    for (let i = 1; i <= lower.length; i++) canvas.line(left, bottom - i * band, right, bottom - i * band)
    card.outline(canvas, this.getBoundingBox())
    // A loop type without an entry adds no sign. The static list is read through the constructor,
    // so a subclass's own list is the one that counts.
    const markers = [
      ...(loops[loopType] ?? []),
      ...(this.constructor as typeof BPMNChoreographyActivityView).markers,
    ]
    // The row of signs stands on top of the lower bands, not on the edge of the card.
    drawMarkers(canvas, markers, Math.round((left + right) / 2), bottom - lower.length * band)
  }

  #drawBand(canvas: Canvas, participant: any, place: Rect, mayBegin: boolean, radii: Radii): void {
    const { x1, y1, x2, y2 } = place
    if (mayBegin && participant === this.model!.initiatingParticipant) {
      // The fill colour is put back afterwards, because the canvas is shared with whatever is
      // drawn next.
      const { fillColor } = canvas
      canvas.fillColor = INITIATING
      canvas.fillRoundRect2(x1, y1, x2, y2, radii)
      canvas.fillColor = fillColor
    }
    canvas.textOut2(new Rect(x1, y1 + PADDING, x2, y2), participant.name, Canvas.AL_CENTER, Canvas.AL_TOP)
  }
}

export class BPMNSubChoreographyView extends BPMNChoreographyActivityView {
  static markers: Marker[] = ['sub']
}
