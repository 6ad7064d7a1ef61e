// What lies in something stays in it: the frame of a diagram and other holders grow with what an edit adds there or makes
// larger, but never for what the user has put outside.
import type { Diagram } from '../../core/diagram.js'
import type { Difference } from '../../core/element.js'
import { isInside } from '../../core/graphics/coord.js'
import { Rect } from '../../core/graphics/rect.js'
import { NodeView } from '../../core/views/node-view.js'
import { outermost, type View } from '../../core/views/view.js'
import { sitsOnBorder, withContents } from '../affected-views.js'
import { canGrow, findAround, findBeyond, framesOf } from '../views-around.js'
import { getOrigin, getPlaced } from './additions.js'
import type { Fields } from './consequences.js'
import type { Watch } from './measurement.js'

/** What stays free between the border of a holder and what it has grown for. */
const MARGIN = 12

/** So near to a border, what commands have added seems to stand on it. */
const NEAR = 5

/** What has the size of its content lays that out by itself, as the states of a timing diagram do. */
const isRow = ({ sizable }: NodeView) => sizable === NodeView.SZ_NONE

/** Bands lie edge to edge from the border of their holder, and may stick out. */
const isBandOf = (holder: NodeView, view: View) =>
  holder.getBands()?.views.includes(view as NodeView) ?? false

/** Finds out what the views of an edit lie in, and enlarges that for them. */
export class GrowingHolders {
  readonly #diagram: Diagram
  readonly #created: ReadonlySet<View>
  readonly #watch: Watch
  readonly #given: Fields
  readonly #frames: NodeView[]
  /** By what has grown for them. */
  readonly #held = new Map<View, Set<View>>()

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
      this.#held.set(grown, (this.#held.get(grown) ?? new Set()).add(view))
      changed.delete(grown)
      changed.add(grown)
    }
    return hasGrown
  }

  /** Whether a view has grown to hold the other one. */
  readonly isHeld = (view: NodeView, holder: NodeView): boolean => !!this.#held.get(holder)?.has(view)

  /** A part of a view may hold others, such as the region of a state. */
  #holderOf(view: View): NodeView | null {
    if (!view.visible || this.#frames.includes(view as NodeView)) return null
    const container = view.containerView as NodeView | null
    if (!container)
      return this.#findAround(view) ?? this.#frames.find(frame => this.#isIn(frame, view)) ?? null
    const isLoose = (each: NodeView) => each.movable === NodeView.MM_FREE && !sitsOnBorder(each)
    const isHeld =
      view instanceof NodeView &&
      isLoose(view) &&
      !isBandOf(container, view) &&
      !this.#isBand(container) &&
      !isRow(container)
    return isHeld && this.#isIn(container, view) ? container : null
  }

  /** For what commands have added, and for what has grown for that. */
  #findAround(view: View): NodeView | null {
    if (!(view instanceof NodeView) || !(getPlaced(view) || this.#held.has(view))) return null
    const origin = this.#created.has(view) ? getOrigin() : view
    if (!(origin instanceof NodeView)) return null
    const kind = view.getClassName()
    const { holders } = findAround(this.#diagram, origin, kind, each => this.#intended(each))
    return holders[0] ?? findBeyond(this.#diagram, origin, kind) ?? null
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
    const around = [container.containerView, outermost(container)] as (NodeView | null)[]
    return around.some(each => each && isBandOf(each, container))
  }

  #enclose(holder: NodeView, view: View): boolean {
    const owner = outermost(holder) as NodeView
    const reach = view.getReach()
    if (view instanceof NodeView && getPlaced(view)) reach.expand(NEAR)
    const { x1, y1, x2, y2 } = reach
    const { left, top, right, bottom } = holder
    const by = {
      left: x1 < left ? left - Math.max(0, x1 - MARGIN) : 0, // nothing lies left of zero or above it
      top: y1 < top ? top - Math.max(0, y1 - MARGIN) : 0,
      right: x2 > right ? x2 + MARGIN - right : 0,
      bottom: y2 > bottom ? y2 + MARGIN - bottom : 0,
    }
    const lanes = this.#diagram.getBands()
    const isLane = lanes?.views.includes(owner)
    if (isLane) Object.assign(by, { left: 0, top: 0 }, lanes!.areUpright ? { right: 0 } : { bottom: 0 })
    if (!by.left && !by.top && !by.right && !by.bottom) return false
    if (!isLane && !this.#frames.includes(owner) && !this.#isFree(owner, by)) return false
    for (const each of isLane ? (lanes!.views as NodeView[]) : [owner]) {
      this.#watch.add(withContents([each]))
      each.reshape(each.left - by.left, each.top - by.top, each.right + by.right, each.bottom + by.bottom)
    }
    if (holder !== owner) holder.height += by.bottom
    return true
  }

  #isFree(owner: NodeView, by: Record<'left' | 'top' | 'right' | 'bottom', number>): boolean {
    const { x1, y1, x2, y2 } = owner.getBoundingBox()
    const grown = new Rect(x1 - by.left, y1 - by.top, x2 + by.right, y2 + by.bottom)
    return canGrow(this.#diagram, owner, grown, view => !!getPlaced(view))
  }
}
