import { type Canvas, isA } from 'tessaly/core/core.js'
import { inWidth, roundBox } from 'tessaly/core/views/figures.js'
import { type Shape, takeLook } from 'tessaly/notation/notation.js'
import type { BPMNActivity } from '../model.js'
import { BPMNGeneralNodeView, card } from './bases.js'
import { drawMarkers, type Marker } from './markers.js'
import { drawTaskIcon } from './task-icons.js'

export class BPMNActivityView extends BPMNGeneralNodeView {
  declare model: BPMNActivity | null
  /** What views of the class show besides the signs of their model. */
  static markers: Marker[] = []

  constructor() {
    super()
    takeLook(this, 'bpmn.activity')
  }

  getShape(): Shape {
    return { figure: card, hasShadow: true }
  }

  getMarkers(): Marker[] {
    const { isLoop, isMultiInstance, isSequential, isForCompensation } = this.model!
    const own: [boolean, Marker][] = [
      [isLoop, 'loop'],
      [isMultiInstance, isSequential ? 'seq' : 'par'],
      [isForCompensation, 'compensate'],
    ]
    const { markers } = this.constructor as typeof BPMNActivityView
    return [...own.flatMap(([isShown, marker]) => (isShown ? marker : [])), ...markers]
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    drawMarkers(canvas, this.getMarkers(), Math.round(this.getCenter().x), this.bottom)
  }
}

export class BPMNTaskView extends BPMNActivityView {
  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    drawTaskIcon(canvas, this.model, this.left, this.top)
  }
}

/** Stands for what it calls. */
export class BPMNCallActivityView extends BPMNActivityView {
  get #called(): unknown {
    return (this.model as any)?.calledRef
  }

  getMarkers(): Marker[] {
    return [...super.getMarkers(), ...(isA(this.#called, 'BPMNSubProcess') ? (['sub'] as const) : [])]
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    inWidth(canvas, 3, () => card.outline(canvas, this.getBoundingBox()))
    drawTaskIcon(canvas, this.#called, this.left, this.top)
  }
}

export class BPMNSubProcessView extends BPMNActivityView {
  static markers: Marker[] = ['sub']
}

export class BPMNAdHocSubProcessView extends BPMNActivityView {
  static markers: Marker[] = ['sub', 'adhoc']
}

const inner = roundBox(() => 8)

export class BPMNTransactionView extends BPMNActivityView {
  static markers: Marker[] = ['sub']

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    const place = this.getBoundingBox()
    place.expand(-3)
    inner.outline(canvas, place)
  }
}
