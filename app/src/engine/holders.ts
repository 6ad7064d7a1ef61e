// What lies in something stays in it: the frame of a diagram and other holders grow with what an edit adds there or makes
// larger, but never for what the user has put outside.
import type { Diagram } from '../core/diagram.js'
import type { Difference } from '../core/element.js'
import { isInside, rectInRect } from '../core/graphics/coord.js'
import { Rect } from '../core/graphics/rect.js'
import { NodeView } from '../core/views/node-view.js'
import { stepOutside } from '../core/views/places-beside-nodes.js'
import { outermost, type View } from '../core/views/view.js'
import { getOrigin, getPlaced } from './additions.js'
import { withContents } from './affected-views.js'
import type { Fields } from './consequences.js'
import type { Watch } from './measurement.js'

/** What stays free between the border of a holder and what it has grown for. */
const MARGIN = 12

export const framesOf = ({ ownedViews }: Diagram): NodeView[] =>
  ownedViews.filter((view): view is NodeView => view.isAroundDiagram())

/** Bands fill their holder up to its border. */
const isBandOf = (holder: NodeView, view: View) =>
  holder.getBands()?.views.includes(view as NodeView) ?? false

/** Finds out what the views of an edit lie in, and enlarges that for them. */
export class Holders {
  readonly #diagram: Diagram
  readonly #created: ReadonlySet<View>
  readonly #watch: Watch
  readonly #given: Fields
  readonly #frames: NodeView[]

  constructor(diagram: Diagram, created: ReadonlySet<View>, watch: Watch, given: Fields) {
    this.#diagram = diagram
    this.#created = created
    this.#watch = watch
    this.#given = given
    this.#frames = framesOf(diagram)
  }

  /** Answers whether any has grown. */
  grow(differences: Difference[]): boolean {
    const changed = new Set([...this.#created, ...differences.map(({ elem }) => elem as View)].map(outermost))
    let hasGrown = false
    for (const view of changed) {
      const holder = this.#holderOf(view)
      if (!holder || !this.#enclose(holder, view)) continue
      hasGrown = true
      const grown = outermost(holder) // it may stick out of its own holder now
      changed.delete(grown)
      changed.add(grown)
    }
    return hasGrown
  }

  /** A part of a view may hold others, such as the region of a state. */
  #holderOf(view: View): NodeView | null {
    if (!view.visible || this.#frames.includes(view as NodeView)) return null
    const container = view.containerView as NodeView | null
    if (!container) return this.#frames.find(frame => this.#isIn(frame, view)) ?? null
    const isHeld =
      isBandOf(container, view) ||
      (view instanceof NodeView && !stepOutside(view) && !this.#isBand(container))
    return isHeld && (this.#created.has(view) || this.#isIn(container, view)) ? container : null
  }

  #isIn(holder: NodeView, view: View | null): boolean {
    if (!view) return false
    const { tail, head, hostEdge } = view as any
    if (hostEdge) return this.#isIn(holder, outermost(hostEdge))
    if (!(view instanceof NodeView))
      return [tail, head].every(end => end && this.#isIn(holder, outermost(end)))
    const isNew = this.#created.has(view)
    const origin = isNew ? getOrigin() : null
    if (origin) return this.#isIn(holder, origin)
    const box = isNew ? new Rect(view.left, view.top, view.left, view.top) : this.#intended(view)
    return isInside(box, this.#intended(holder))
  }

  /** Where the user has put a view, or left it. */
  #intended(view: NodeView): Rect {
    const { x1, y1, x2, y2 } = this.#watch.boxBefore(view)
    const fields = this.#given.get(view._id)
    const [left, top] = [fields?.get('left')?.arg.n ?? x1, fields?.get('top')?.arg.n ?? y1]
    const [width, height] = [fields?.get('width')?.arg.n ?? x2 - x1, fields?.get('height')?.arg.n ?? y2 - y1]
    return new Rect(left, top, left + width, top + height)
  }

  /** Lanes and the like share the room between them. */
  #isBand(container: NodeView): boolean {
    const around = container.containerView as NodeView | null
    const bands = [
      this.#diagram.getBands(),
      around?.getBands(),
      (outermost(container) as NodeView).getBands(),
    ]
    return bands.some(each => each?.views.includes(container))
  }

  #enclose(holder: NodeView, view: View): boolean {
    const owner = outermost(holder) as NodeView
    const isBand = isBandOf(holder, view)
    const { x1, y1, x2, y2 } = isBand ? view.getBoundingBox() : view.getReach()
    const margin = isBand ? 0 : MARGIN
    const { left, top, right, bottom } = holder
    const by = {
      left: x1 < left ? left - Math.max(0, x1 - margin) : 0, // nothing lies left of zero or above it
      top: y1 < top ? top - Math.max(0, y1 - margin) : 0,
      right: x2 > right ? x2 + margin - right : 0,
      bottom: y2 > bottom ? y2 + margin - bottom : 0,
    }
    if (!by.left && !by.top && !by.right && !by.bottom) return false
    const box = owner.getBoundingBox()
    const grown = new Rect(box.x1 - by.left, box.y1 - by.top, box.x2 + by.right, box.y2 + by.bottom)
    if (!isBand && !this.#frames.includes(owner) && !this.#isFree(owner, grown)) return false
    this.#watch.add(withContents([owner]))
    owner.reshape(grown.x1, grown.y1, grown.x2, grown.y2)
    if (holder !== owner) holder.height += by.bottom
    return true
  }

  /** Whether it would grow over nothing but what gives way. */
  #isFree(owner: NodeView, grown: Rect): boolean {
    const box = owner.getBoundingBox()
    return !this.#diagram.ownedViews.some(view => {
      if (!(view instanceof NodeView) || view === owner || getPlaced(view)) return false
      const other = view.getBoundingBox()
      return rectInRect(other, grown) && !isInside(other, box) && !isInside(box, other)
    })
  }
}
