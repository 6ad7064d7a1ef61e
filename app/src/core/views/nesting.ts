import { Rect } from '../graphics/rect.js'
import { EdgeView } from './edge-view.js'
import { roomForTexts } from './free-labels.js'
import { Holders } from './holders.js'
import { type Bands, NodeView } from './node-view.js'
import { stepInside, stepOutside } from './on-border.js'
import { EdgeParasiticView, ParasiticView } from './parasitic-views.js'
import type { View } from './view.js'
import { textsIn } from './written-texts.js'

/** Leads from one node to another beside it. The edge, if there is one, joins these or something in them. */
export interface Link {
  from: NodeView
  to: NodeView
  edge?: EdgeView
}

export interface Size {
  width: number
  height: number
}

/** What lies side by side: in the same container, or on the diagram's ground. */
export interface Level {
  nodes: NodeView[]
  links: Link[]
  /** Links between a node here and one further out: they tell on which side that should lie. */
  entries: Link[]
}

/** What is free around a view that keeps beside an edge. */
const GUEST_GAP = 20

/** How the views of a diagram lie in each other. */
export class Nesting {
  /** By container; those on the ground stand under null. */
  readonly levels = new Map<NodeView | null, Level>()
  /** Nodes that keep their place on the border of another one. */
  readonly carried = new Map<NodeView, NodeView[]>()
  /** What keeps beside an edge without being a part of it, such as messages. */
  readonly guests = new Map<EdgeView, EdgeParasiticView[]>()
  readonly holders: Holders
  readonly nodes: NodeView[]
  readonly #own: Set<View>

  constructor(views: View[], lanes?: Bands | null) {
    this.#own = new Set(views)
    this.holders = new Holders(views, lanes)
    const { bands, surrounded } = this.holders
    this.nodes = views
      .filter(view => view instanceof NodeView)
      .filter(view => !(view instanceof ParasiticView))
    for (const view of this.nodes) {
      if (bands.has(view) || surrounded.has(view)) continue
      const [place, outer = null] = this.#pathOf(view)
      if (place === view) this.#level(outer).nodes.push(view)
      else this.carried.set(place, [...(this.carried.get(place) ?? []), view])
    }
    for (const view of views) {
      if (view instanceof EdgeView) this.#addWays(view)
      const host = view instanceof EdgeParasiticView ? view.hostEdge : null
      if (host)
        this.guests.set(host as EdgeView, [
          ...(this.guests.get(host as EdgeView) ?? []),
          view as EdgeParasiticView,
        ])
    }
  }

  /** Whether the nodes that an edge joins lie side by side. */
  areNeighbours({ tail, head }: EdgeView): boolean {
    return this.holders.of(tail) === this.holders.of(head)
  }

  /** What a node needs with its names and what sits on its border, so much on both sides of its middle. */
  roomOf(node: NodeView): Size {
    const { x, y } = node.getCenter()
    const { x1, y1, x2, y2 } = this.reachOf(node)
    return { width: 2 * Math.max(x - x1, x2 - x), height: 2 * Math.max(y - y1, y2 - y) }
  }

  /** What an edge needs for all texts beside it, where it runs up or down, or else sideways. */
  roomBeside(edge: EdgeView, isUpright: boolean): Size {
    const { width, height } = roomForTexts(edge, isUpright)
    const guests = this.guests.get(edge) ?? []
    const texts = guests.flatMap(textsIn)
    const arrows = guests.map(guest => Math.max(guest.width, guest.height))
    const sum = (sizes: number[]) => sizes.reduce((total, each) => total + each + GUEST_GAP, 0)
    return isUpright
      ? {
          width: Math.max(width, 2 * sum(texts.map(text => text.getWidth()))),
          height: Math.max(height, ...arrows.map(each => each + GUEST_GAP)),
        }
      : {
          width: Math.max(
            width,
            ...[...arrows, ...texts.map(text => text.getWidth())].map(each => each + GUEST_GAP),
          ),
          height: Math.max(height, 2 * sum(texts.map(text => text.getHeight()))),
        }
  }

  /** Where all the nodes lie. */
  getReach(): Rect {
    const [first, ...others] = this.nodes.map(node => this.reachOf(node))
    for (const each of others) first.union(each)
    return first ?? new Rect(0, 0, 0, 0)
  }

  /** The node's box with all that. */
  reachOf(node: NodeView): Rect {
    const reach = node.getBoundingBox()
    for (const each of [node, ...(this.carried.get(node) ?? [])]) {
      reach.union(each.getBoundingBox())
      for (const text of textsIn(each)) reach.union(text)
    }
    return reach
  }

  /** Whether a node lies in another one, or in something there. */
  isWithin(node: NodeView, outer: NodeView): boolean {
    return this.allAround(node).includes(outer)
  }

  /** The node and all that holds it. */
  allAround(node: NodeView): NodeView[] {
    const all: NodeView[] = []
    for (let each: NodeView | null = node; each && !all.includes(each); each = this.holders.of(each))
      all.push(each)
    return all
  }

  /** An edge to the middle of another one keeps its node between the ends of that one. */
  #addWays(edge: EdgeView): void {
    const { tail, head } = edge
    if (!(tail instanceof EdgeView) && !(head instanceof EdgeView)) {
      this.#addWay(head, tail, edge)
      return
    }
    const [node, line] = tail instanceof EdgeView ? [head, tail] : [tail, head as EdgeView]
    this.#addWay(line.head, node)
    this.#addWay(node, line.tail)
  }

  /** Joins what lies in the innermost container around both ends. */
  #addWay(start: View | null, end: View | null, edge?: EdgeView): void {
    if (!this.#own.has(start!) || !this.#own.has(end!)) return
    if (!(start instanceof NodeView) || !(end instanceof NodeView)) return
    const [starts, ends] = [this.#pathOf(start), this.#pathOf(end)]
    for (const [i, from] of starts.entries()) {
      const to = ends.find((_, j) => ends[j + 1] === starts[i + 1])
      if (!to) continue
      const isFrame = [from, to].some(each => this.holders.surrounded.has(each)) // it follows what is in it
      if (!isFrame && (from !== to || start === end))
        this.#level(starts[i + 1] ?? null).links.push({ from, to, edge })
      if (from === to) return
      for (let j = 0; j < i; j++) this.#level(starts[j + 1]).entries.push({ from: starts[j], to })
      for (let j = 0; ends[j] !== to; j++) this.#level(ends[j + 1]).entries.push({ from, to: ends[j] })
      return
    }
  }

  #level(container: NodeView | null): Level {
    const level = this.levels.get(container) ?? { nodes: [], links: [], entries: [] }
    this.levels.set(container, level)
    return level
  }

  /** The same without what only goes along with the one around it. */
  #pathOf(node: NodeView): NodeView[] {
    const path = this.allAround(node).filter(each => !this.holders.bands.has(each))
    const isCarried = (each: NodeView) => this.holders.of(each) && keepsToBorder(each)
    return path.slice(path.findLastIndex(isCarried) + 1)
  }
}

/** Whether a node leans on the border of its container from inside, and has to, or sits there anyway. */
const keepsToBorder = (node: NodeView) =>
  stepOutside(node) !== null || (!node.containerChangeable && stepInside(node) !== null)
