import type { Bands } from './bands.js'
import { Canvas } from './graphics/canvas.js'
import { isInside, rectInRect } from './graphics/coord.js'
import { Rect } from './graphics/rect.js'
import { EdgeView } from './views/edge-view.js'
import { stepOutside } from './views/free-labels.js'
import { LabelView } from './views/label-view.js'
import { NodeView } from './views/node-view.js'
import { ParasiticView } from './views/parasitic-views.js'
import type { View } from './views/view.js'

/** Leads from one node to another beside it. The edge, if there is one, joins these or something in them. */
export interface Way {
  from: NodeView
  to: NodeView
  edge?: EdgeView
}

/** What lies side by side: in the same container, or on the diagram's ground. */
export interface Level {
  nodes: NodeView[]
  ways: Way[]
  /** Ways between a node here and one further out: they tell on which side that should lie. */
  entries: Way[]
}

/** How the views of a diagram lie in each other. */
export class Nesting {
  /** By container; those on the ground stand under null. */
  readonly levels = new Map<NodeView | null, Level>()
  /** Nodes that keep their place on another one: on its border, or in a part of it. */
  readonly carried = new Map<NodeView, NodeView[]>()
  readonly #own: Set<View>
  /** What lies in one of them counts as lying in the node that they divide. */
  readonly #bands: Set<View | null>
  readonly bandOf = new Map<NodeView, NodeView>()
  readonly #outers = new Map<NodeView, NodeView | null>()
  /** What may lie behind the nodes of a class, by that and their level. */
  readonly #frames = new Map<string, NodeView[]>()

  constructor(views: View[], lanes?: Bands | null) {
    this.#own = new Set(views)
    const divided = views.map(view => (view instanceof NodeView ? view.getBands() : null))
    this.#bands = new Set([...divided, lanes].flatMap(bands => bands?.views ?? []))
    for (const view of views) if (view instanceof NodeView) this.#outers.set(view, this.#findOuter(view))
    for (const view of views) {
      if (!(view instanceof NodeView) || view instanceof ParasiticView || this.#bands.has(view)) continue
      const [place, outer = null] = this.#pathOf(view)
      if (place === view) this.#level(outer).nodes.push(view)
      else this.carried.set(place, [...(this.carried.get(place) ?? []), view])
    }
    for (const view of views) if (view instanceof EdgeView) this.#addWays(view)
  }

  /** Whether the nodes that an edge joins lie side by side. */
  areNeighbours({ tail, head }: EdgeView): boolean {
    return this.#outers.get(tail as NodeView) === this.#outers.get(head as NodeView)
  }

  /** What an edge shouldn't cross: other nodes, and the texts of those around its ends. */
  obstaclesFor(edge: EdgeView): Rect[] {
    const ends = [edge.tail, edge.head]
    const nodes = ends.flatMap(end => (end instanceof EdgeView ? [end.tail, end.head] : end))
    const around = new Set(nodes.flatMap(node => (node instanceof NodeView ? this.#allAround(node) : [])))
    const obstacles: Rect[] = []
    for (const view of this.#own) {
      if (!(view instanceof NodeView) || view instanceof ParasiticView) continue
      const [, outer] = this.#allAround(view)
      if (outer && !around.has(outer)) continue // lies in an obstacle
      if (this.#bands.has(view)) obstacles.push(...textsIn(view))
      else if (ends.includes(view)) obstacles.push(...textsBeside(view))
      else if (around.has(view) && this.levels.has(view)) obstacles.push(...textsIn(view))
      else obstacles.push(view.getBoundingBox())
    }
    return obstacles
  }

  /** The node and all that holds it. */
  #allAround(node: NodeView): NodeView[] {
    const all: NodeView[] = []
    for (let each: NodeView | null = node; each && !all.includes(each); ) {
      all.push(each)
      each = this.#outers.get(each) ?? null
    }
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
      if (from !== to || start === end) this.#level(starts[i + 1] ?? null).ways.push({ from, to, edge })
      if (from === to) return
      for (let j = 0; j < i; j++) this.#level(starts[j + 1]).entries.push({ from: starts[j], to })
      for (let j = 0; ends[j] !== to; j++) this.#level(ends[j + 1]).entries.push({ from, to: ends[j] })
      return
    }
  }

  #level(container: NodeView | null): Level {
    const level = this.levels.get(container) ?? { nodes: [], ways: [], entries: [] }
    this.levels.set(container, level)
    return level
  }

  /** The same without what only goes along with the one around it. */
  #pathOf(node: NodeView): NodeView[] {
    const path = this.#allAround(node).filter(each => !this.#bands.has(each))
    const isCarried = (each: NodeView) =>
      this.#outers.get(each) &&
      each.containerView &&
      (!this.#own.has(each.containerView) || stepOutside(each))
    return path.slice(path.findLastIndex(isCarried) + 1)
  }

  #ownerOf(view: View | null): View | null {
    return !view || this.#own.has(view) ? view : this.#ownerOf(view._parent as View | null)
  }

  /** The node's container; what lies in a band has that of the band. */
  #findOuter(node: NodeView): NodeView | null {
    const outer = this.#findHolder(node)
    if (!outer || !this.#bands.has(outer)) return outer
    this.bandOf.set(node, outer)
    return outer.containerView as NodeView | null
  }

  /** The diagram's own view that holds the node, or whose part does; else the smallest frame behind the node. */
  #findHolder(node: NodeView): NodeView | null {
    const outer = this.#ownerOf(node.containerView)
    if (outer) return outer instanceof NodeView ? outer : null
    const box = node.getBoundingBox()
    let smallest: NodeView | null = null
    for (const view of this.#framesBehind(node)) {
      const isLarger = view.width > node.width || view.height > node.height
      const isStacked = view.left === node.left && view.top === node.top // views that have no places yet
      if (!isLarger || isStacked || !isInside(box, view.getBoundingBox())) continue
      if (!smallest || view.width < smallest.width) smallest = view
    }
    return smallest
  }

  /** On its own level, only what could hold the node. */
  #framesBehind(node: NodeView): NodeView[] {
    const [kind, { zIndex }] = [node.getClassName(), node]
    let frames = this.#frames.get(kind + zIndex)
    if (!frames) {
      const isFrame = (view: View) =>
        view.zIndex < zIndex || (view.zIndex === zIndex && view.canContainViewKind(kind))
      frames = [...this.#own].filter(view => view instanceof NodeView).filter(isFrame)
      this.#frames.set(kind + zIndex, frames)
    }
    return frames
  }
}

/** Where the texts of a view are written, which may be less than the room that they have. */
function textsIn(view: View): Rect[] {
  if (!view.visible) return []
  const inside = view.subViews.flatMap(textsIn)
  if (!(view instanceof LabelView) || !view.text) return inside
  const { left, top, right, bottom, minWidth, horizontalAlignment } = view
  const free = right - left - minWidth
  const start =
    left +
    (horizontalAlignment === Canvas.AL_CENTER ? free / 2 : horizontalAlignment === Canvas.AL_RIGHT ? free : 0)
  return [...inside, new Rect(start, top, start + minWidth, bottom)]
}

/** The texts that a node has outside of what its lines lead to. */
function textsBeside(node: NodeView): Rect[] {
  const core = node.getCore()
  return textsIn(node).filter(text => !rectInRect(text, core))
}
