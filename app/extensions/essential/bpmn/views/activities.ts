import { type Canvas, isA, Rect } from 'tessaly/core/core.js'
import { inWidth, roundBox } from 'tessaly/core/views/figures.js'
import { type Shape, takeLook } from 'tessaly/notation/notation.js'
import type { BPMNActivity } from '../model.js'
import { BPMNGeneralNodeView, card } from './bases.js'
import { drawMarkers, type Marker } from './markers.js'
import { BELOW_ICON, BESIDE_ICON, drawTaskIcon, hasTaskIcon } from './task-icons.js'

/** From this height on, a line of text in the middle stands below the icon. */
const HIGH = 60

/** How high the row of markers is. */
const MARKERS = 17

const PADDING = 5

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
    return {
      figure: card,
      hasShadow: true,
      nameIn: (place, height) => this.#placeOfName(place, height),
      room: (width, height) => this.#roomForName(width, height),
    }
  }

  get #isBesideIcon(): boolean {
    return this.height < HIGH && hasTaskIcon(this.getTask())
  }

  /** What lies below the name. */
  get #margin(): number {
    return this.model && this.getMarkers().length > 0 ? MARKERS : PADDING
  }

  /** In the middle, unless the markers begin there. Beside an icon, a name that is too wide begins further left. */
  #placeOfName({ x1, y1, x2, y2 }: Rect, height: number): Rect {
    const [left, right] = [x1 + PADDING, x2 - PADDING]
    const start = this.#isBesideIcon ? Math.min(x1 + BESIDE_ICON, right - this.nameLabel.minWidth) : left
    const middle = Math.round((y1 + y2 - height) / 2)
    const top = Math.max(y1, Math.min(middle, y2 - this.#margin - height))
    return new Rect(Math.max(left, start), top, right, top + height)
  }

  /** Neither icon nor markers lie on the name then. */
  #roomForName(width: number, height: number): [number, number] {
    const high = PADDING + height + this.#margin
    if (this.#isBesideIcon && high < HIGH) return [BESIDE_ICON + width + PADDING, high]
    return [width + 2 * PADDING, hasTaskIcon(this.getTask()) ? Math.max(high, height + 2 * BELOW_ICON) : high]
  }

  /** Large enough for events on its border, and for a word beside an icon. */
  getUsualSize() {
    return { width: hasTaskIcon(this.getTask()) ? 104 : 80, height: 50 }
  }

  /** How much room a name has beside an icon follows from its widest word, which is known after the first time. */
  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    if (this.#isBesideIcon) super.sizeObject(canvas)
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
