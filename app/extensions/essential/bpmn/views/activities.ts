import { type Canvas, isA, Rect } from 'tessaly/core/core.js'
import { inWidth, roundBox } from 'tessaly/core/views/figures.js'
import { type Shape, takeLook } from 'tessaly/notation/notation.js'
import type { BPMNActivity } from '../model.js'
import { BPMNGeneralNodeView, card } from './bases.js'
import { drawMarkers, type Marker } from './markers.js'
import { besideIcon, drawTaskIcon, hasTaskIcon } from './task-icons.js'

/** From this height on, a line of text in the middle stands below the icon. */
const HIGH = 60

/** How high the row of markers is. */
const MARKERS = 17

/** In the middle, unless the markers begin there. */
const aboveMarkers = ({ x1, y1, x2, y2 }: Rect, height: number) => {
  const top = Math.max(y1, Math.min(Math.round((y1 + y2 - height) / 2), y2 - MARKERS - height))
  return new Rect(x1 + 5, top, x2 - 5, top + height)
}

export class BPMNActivityView extends BPMNGeneralNodeView {
  declare model: BPMNActivity | null
  /** What views of the class show besides the signs of their model. */
  static markers: Marker[] = []

  constructor() {
    super()
    takeLook(this, 'bpmn.activity')
  }

  /** The task whose kind an icon tells. */
  getTask(): unknown {
    return null
  }

  getShape(): Shape {
    const isMarked = this.model && this.getMarkers().length > 0
    return {
      figure: card,
      hasShadow: true,
      ...(isMarked && { nameIn: aboveMarkers, room: (width, height) => [width + 10, height + 5 + MARKERS] }),
      ...(this.#isBesideIcon() && { nameIn: besideIcon }),
    }
  }

  #isBesideIcon(): boolean {
    return this.height < HIGH && hasTaskIcon(this.getTask())
  }

  /** Large enough for events on its border. */
  getUsualSize() {
    return { width: 80, height: 50 }
  }

  /** How much room a name has beside an icon follows from its widest word, which is known after the first time. */
  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    if (this.#isBesideIcon()) super.sizeObject(canvas)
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
  getTask(): unknown {
    return this.model
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    drawTaskIcon(canvas, this.getTask(), this.left, this.top)
  }
}

/** Stands for what it calls. */
export class BPMNCallActivityView extends BPMNActivityView {
  getTask(): unknown {
    return (this.model as any)?.calledRef
  }

  getMarkers(): Marker[] {
    return [...super.getMarkers(), ...(isA(this.getTask(), 'BPMNSubProcess') ? (['sub'] as const) : [])]
  }

  drawObject(canvas: Canvas): void {
    super.drawObject(canvas)
    inWidth(canvas, 3, () => card.outline(canvas, this.getBoundingBox()))
    drawTaskIcon(canvas, this.getTask(), this.left, this.top)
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
