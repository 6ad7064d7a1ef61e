import type { Element } from '../core/element.js'
import { Canvas } from '../core/graphics/canvas.js'
import { Font } from '../core/graphics/font.js'
import type { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import { View } from '../core/views/view.js'

const PADDING = 5
const ITEM_INTERVAL = 2

/** A stack of lines within a node. A click between the lines goes to the node. */
export class CompartmentView extends NodeView {
  selectable = View.SK_PROPAGATE
  /** Whether its lines speak for the node itself, as a name does. */
  standsForNode = false
  _leftPadding = PADDING
  _rightPadding = PADDING
  _topPadding = PADDING
  _bottomPadding = PADDING
  _itemInterval = ITEM_INTERVAL

  constructor() {
    super()
    this.parentStyle = true
  }

  /** What the compartment itself writes above its items. */
  getHeaderHeight(): number {
    return 0
  }

  getFontSizeOf(_item: View): number {
    return this.font.size
  }

  /** All items lie within. */
  getReach(): Rect {
    return this.getBoundingBox()
  }

  getViewAt(canvas: Canvas, x: number, y: number): View | null {
    return this.containsPoint(canvas, x, y) ? super.getViewAt(canvas, x, y) : null
  }

  /** Hidden items take no room, and wait until they are shown. */
  size(canvas: Canvas): void {
    const room = this.width - this._leftPadding - this._rightPadding
    let width = 0
    let height = this._topPadding + this.getHeaderHeight()
    for (let i = 0; i < this.subViews.length; i++) {
      const item = this.subViews[i] as NodeView
      if (!item.visible) continue
      if (item.parentStyle) item.font.size = this.getFontSizeOf(item)
      if (item.width <= 0 && room > 0) item.width = room // it was hidden: a text that wraps would do so at every word
      item.size(canvas)
      width = Math.max(width, item.minWidth)
      height += item.minHeight + (i > 0 ? this._itemInterval : 0)
    }
    this.minWidth = width + this._leftPadding + this._rightPadding
    this.minHeight = height + this._bottomPadding
    this.sizeConstraints()
  }

  arrange(canvas: Canvas): void {
    let height = this._topPadding + this.getHeaderHeight()
    for (let i = 0; i < this.subViews.length; i++) {
      const item = this.subViews[i] as NodeView
      if (!item.visible) continue
      if (i > 0) height += this._itemInterval
      item.left = this.left + this._leftPadding
      item.top = this.top + height
      item.width = this.width - this._leftPadding - this._rightPadding
      height += item.height
      item.arrange(canvas)
    }
    this.height = height + this._bottomPadding
    this.sizeConstraints()
  }
}

/**
 * Shows each element of a list of its model by one item view. A class of compartments names the list, and the class of
 * its items; one whose list has no field of its own overrides `getItems`.
 */
export const Listing = <B extends new (...args: any[]) => CompartmentView>(Base: B) =>
  class extends Base {
    static list: string
    static item: string
    static caption: string | null = null

    _showCompartmentName = false

    getCompartmentName(): string | null {
      return (this.constructor as typeof ListCompartmentView).caption
    }

    getItems(): Element[] | null | undefined {
      return (this.model as any)?.[(this.constructor as typeof ListCompartmentView).list]
    }

    createItem(): View {
      return new type[(this.constructor as typeof ListCompartmentView).item]()
    }

    getHeaderHeight(): number {
      return this._showCompartmentName && this.getCompartmentName() ? captionSize(this) + PADDING : 0
    }

    update(canvas: Canvas): void {
      const items = this.getItems()
      const waits = !this.visible && this.subViews.length === 0 // thousands of classes may hide theirs
      if (items && !waits && !shows(this, items)) show(this, items, canvas)
      super.update(canvas)
    }

    drawObject(canvas: Canvas): void {
      super.drawObject(canvas)
      const caption = this._showCompartmentName && this.getCompartmentName()
      if (!caption) return
      const place = this.getBoundingBox()
      place.y1 += PADDING
      canvas.storeState()
      try {
        canvas.font.set(this.font.face, captionSize(this), Font.FS_ITALIC)
        canvas.textOut2(place, caption, Canvas.AL_CENTER, Canvas.AL_TOP)
      } finally {
        canvas.restoreState()
      }
    }
  }

export class ListCompartmentView extends Listing(CompartmentView) {}

/** Whether a compartment lists the view, and would do so again at once if it were gone. */
export const isListed = ({ _parent }: View): boolean =>
  _parent instanceof CompartmentView && 'getItems' in _parent

const captionSize = (compartment: View) => compartment.font.size * 0.8

function shows({ subViews }: View, items: Element[]): boolean {
  if (subViews.length !== items.length) return false
  for (let i = 0; i < items.length; i++) if (subViews[i].model !== items[i]) return false
  return true
}

/** Takes away the item views whose elements have left the list, adds the missing ones, and puts all in its order. */
function show(compartment: ListCompartmentView, items: Element[], canvas: Canvas): void {
  const { repository } = app
  if (repository.get(compartment._id) !== compartment) return // not in the project yet: the next pass tries again
  const places = new Map(items.map((item, place) => [item, place]))
  const shown = new Set<Element | null>()
  for (const view of [...compartment.subViews]) {
    if (places.has(view.model!) && !shown.has(view.model)) shown.add(view.model)
    else repository.bypassRemove(compartment, 'subViews', view)
  }
  for (const item of items) {
    if (shown.has(item)) continue
    const view = compartment.createItem()
    const former = repository.formerItemOf(compartment, item)
    if (former && !repository.get(former)) view._id = former
    view.model = item
    view._parent = compartment
    repository.bypassInsert(compartment, 'subViews', view)
    repository.get(view._id).setup(canvas) // the pass has set up the other ones
  }
  compartment.subViews.sort((a, b) => places.get(a.model!)! - places.get(b.model!)!)
}
