import { isInside, rectInRect } from '../graphics/coord.js'
import type { Rect } from '../graphics/rect.js'
import { type Bands, NodeView } from './node-view.js'
import { ParasiticView } from './parasitic-views.js'
import type { View } from './view.js'
import { textsIn } from './written-texts.js'

/** As wide are the columns in which boxes are looked up. */
const COLUMN = 256

const columnAt = (x: number) => Math.floor(x / COLUMN)

/** What each node of a diagram lies in for automatic layout: its container, or something smaller that surrounds it. */
export class Holders {
  /** What divides nodes, or the ground. */
  readonly divisions: Bands[]
  /** What lies in one of them counts as lying in the node that they divide. */
  readonly bands: Set<View | null>
  readonly bandOf = new Map<NodeView, NodeView>()
  /** Frames that lie across bands: what is in them belongs to these. */
  readonly surrounded = new Map<NodeView, NodeView[]>()
  readonly #own: Set<View>
  /** By their places in the drawing: what comes later lies on what came before. */
  readonly #boxes: Map<NodeView, Rect>
  /** The same boxes by the columns that they reach into, as far as a node begins there. */
  readonly #columns = new Map<number, [NodeView, Rect][]>()
  readonly #frames: Set<NodeView>
  readonly #outers = new Map<NodeView, NodeView | null>()

  constructor(views: View[], lanes?: Bands | null) {
    this.#own = new Set(views)
    const nodes = views.filter(view => view instanceof NodeView)
    this.divisions = [...nodes.map(node => node.getBands()), lanes].filter(bands => !!bands)
    this.bands = new Set(this.divisions.flatMap(({ views }) => views))
    const free = nodes.filter(node => !(node instanceof ParasiticView))
    this.#boxes = new Map(free.map(node => [node, node.getBoundingBox()]))
    for (const { left } of nodes) this.#columns.set(columnAt(left), [])
    for (const entry of this.#boxes) {
      const [first, last] = [columnAt(entry[1].x1), columnAt(entry[1].x2)]
      for (const [column, boxes] of this.#columns) if (first <= column && column <= last) boxes.push(entry)
    }
    const kinds = [...new Set(free.map(node => node.getClassName()))]
    this.#frames = new Set(free.filter(node => this.#isFrame(node, kinds)))
    for (const frame of this.#frames) {
      if (!this.#liesAcross(frame)) continue
      const box = frame.getBoundingBox()
      const inside = free.filter(node => node !== frame && isInside(node.getBoundingBox(), box))
      if (inside.length > 0) this.surrounded.set(frame, inside)
    }
    for (const node of nodes) this.#outers.set(node, this.#findOuter(node))
  }

  /** What holds a node; what lies in a band is held by what that divides. */
  of(node: View | null): NodeView | null {
    return this.#outers.get(node as NodeView) ?? null
  }

  /** Whether something may lie in the node, or it stands behind everything anyway. */
  #isFrame(node: NodeView, kinds: string[]): boolean {
    return (
      node.zIndex < 0 ||
      this.bands.has(node) ||
      node.find(part => kinds.some(kind => part.canContainViewKind(kind))) !== null
    )
  }

  #liesAcross(frame: NodeView): boolean {
    const box = frame.getBoundingBox()
    return [...this.bands].some(band => {
      const divided = this.#dividedBy(band)
      if (band === frame || divided === frame) return false
      const area = band!.getBoundingBox()
      return (
        overlaps(box, area) && !isInside(box, area) && !(divided && isInside(divided.getBoundingBox(), box))
      )
    })
  }

  /** The node that a band is a part of; none for those on the ground. */
  #dividedBy(band: View | null): NodeView | null {
    return this.#ownerOf(band?.containerView ?? (band?._parent as View | null)) as NodeView | null
  }

  #ownerOf(view: View | null): View | null {
    return !view || this.#own.has(view) || this.bands.has(view)
      ? view
      : this.#ownerOf(view._parent as View | null)
  }

  #findOuter(node: NodeView): NodeView | null {
    const holder = this.#findHolder(node)
    if (this.bands.has(node)) return holder
    const band = this.bands.has(holder) ? holder : this.#bandAt(node, holder)
    if (!band) return holder
    this.bandOf.set(node, band)
    return this.#dividedBy(band)
  }

  #findHolder(node: NodeView): NodeView | null {
    let holder = this.#ownerOf(node.containerView) as NodeView | null
    while (holder && this.surrounded.has(holder))
      holder = this.#ownerOf(holder.containerView) as NodeView | null
    const box = node.getBoundingBox()
    const around = holder?.getBoundingBox()
    let isBehind = true
    for (const [frame, area] of this.#columns.get(columnAt(box.x1)) ?? []) {
      if (frame === node) isBehind = false
      if (!isInside(box, area) || frame === node || frame === holder || this.surrounded.has(frame)) continue
      const isLarger = frame.width > node.width || frame.height > node.height
      const isStacked = frame.left === node.left && frame.top === node.top // views that have no places yet
      if (!isLarger || isStacked || (holder && frame.width >= holder.width)) continue
      if (around && !isInside(area, around)) continue
      if (this.#frames.has(frame) || (isBehind && hasRoomFor(box, frame))) holder = frame
    }
    return holder
  }

  /** Where a node lies that is too large for any band: in the one under its middle. */
  #bandAt(node: NodeView, holder: NodeView | null): NodeView | null {
    const { x, y } = node.getCenter()
    for (const band of this.bands as Set<NodeView>) {
      const { x1, y1, x2, y2 } = band.getBoundingBox()
      if (this.#dividedBy(band) === holder && x1 <= x && x <= x2 && y1 <= y && y <= y2) return band
    }
    return null
  }
}

const overlaps = (a: Rect, b: Rect) => a.x1 < b.x2 && b.x1 < a.x2 && a.y1 < b.y2 && b.y1 < a.y2

/** Whether a box was drawn into a node, as into one of a deployment, and doesn't just hide its texts. */
const hasRoomFor = (box: Rect, node: NodeView) => !textsIn(node).some(text => rectInRect(text, box))
