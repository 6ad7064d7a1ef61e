import { equalRect, grown, isInside, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { isFree } from '../views/free-labels.js'
import type { Nesting } from '../views/nesting.js'
import { NodeView } from '../views/node-view.js'
import { stepOutside, withinBorder } from '../views/on-border.js'
import type { View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'
import { captionBelow } from './detours.js'
import { TOUCHING } from './measures.js'

/** So much of a border is free for lines, before and behind what sits there. */
const GATE = 7

/** What a node has that lines shouldn't cross. */
interface Parts {
  /** What is in the way of lines, and the same for those from something on its border. */
  solid: Rect[]
  border: Rect[]
  texts: Rect[]
  /** The texts outside of what its lines lead to, and those of them that don't give way to its own lines. */
  beside: Rect[]
  staying: Rect[]
}

/** What stands in the way of lines, once all nodes have found their places. */
export class Obstacles {
  readonly #nesting: Nesting
  readonly #parts = new Map<NodeView, Parts>()
  readonly #owners = new WeakMap<Rect, NodeView>()

  constructor(nesting: Nesting) {
    this.#nesting = nesting
    for (const node of nesting.nodes) {
      const core = node.getCore()
      const [solid, texts] = [node.getSolidParts(), textsIn(node)]
      const beside = texts.filter(text => !rectInRect(text, core))
      const staying = beside.length > 0 ? stayingAmong(beside, node) : beside
      const border = solid.map(withinBorder)
      this.#parts.set(node, { border, solid, texts, beside, staying })
      for (const each of [...border, ...solid, ...texts]) this.#owners.set(each, node)
    }
  }

  /** The node that something in the way belongs to. */
  ownerOf(obstacle: Rect): NodeView {
    return this.#owners.get(obstacle)!
  }

  /** All of that but what lies in the views at its ends: a line may run through it. Nor does it run along their border. */
  keptClearBy(edge: EdgeView): Rect[] {
    const ends = [edge.tail, edge.head].filter(end => end instanceof NodeView)
    const reaches = ends.map(end => end.getReach())
    const isLeftOut = (each: Rect) =>
      !ends.includes(this.ownerOf(each)) && reaches.some(end => isInside(each, end))
    return [...this.inTheWayOf(edge).filter(each => !isLeftOut(each)), ...this.#sidesBeside(edge)]
  }

  /** The same with some room around it, but for what a line begins on. */
  roomsKeptClear(areas: Rect[]): Rect[] {
    return areas.map(each => {
      const { solid, texts } = this.#parts.get(this.ownerOf(each))!
      return solid.includes(each) || texts.includes(each) ? grown(each, TOUCHING) : each
    })
  }

  /** Other nodes, and the texts of those around its ends. */
  inTheWayOf({ tail, head }: EdgeView): Rect[] {
    const { levels, holders } = this.#nesting
    const ends = [tail, head].flatMap(end => (end instanceof EdgeView ? [end.tail, end.head] : end))
    const around = new Set(ends.flatMap(end => (end instanceof NodeView ? this.#nesting.allAround(end) : [])))
    const outsides = [borderLeftBy(tail, head), borderLeftBy(head, tail)]
    // Somebody has put an end across a border: the line can't go around that box, but around what lies in it.
    const middles = ends.flatMap(end => (end instanceof NodeView ? end.getCenter() : []))
    const isUnderEnd = (node: NodeView) =>
      levels.has(node) && !around.has(node) && middles.some(each => ptInRect2(each, node.getBoundingBox()))
    const found: Rect[] = []
    for (const [node, { border, solid, texts, beside, staying }] of this.#parts) {
      const outer = holders.of(node)
      if (outer && !around.has(outer) && this.#covers(outer, node) && !isUnderEnd(outer)) continue // lies in an obstacle
      if (node === tail || node === head) found.push(...staying)
      else if (holders.bands.has(node) || holders.surrounded.has(node)) found.push(...texts)
      else if (isUnderEnd(node)) found.push(...texts)
      else if (!around.has(node)) found.push(...solid, ...beside)
      else if (levels.has(node) && !outsides.includes(node)) found.push(...texts)
      else found.push(...border) // one end sits there
    }
    return found
  }

  #covers(outer: NodeView, node: NodeView): boolean {
    const box = node.getBoundingBox()
    return this.#parts.get(outer)!.solid.some(part => isInside(box, part))
  }

  /** The sides of what a line leaves at its border, but for the places of its ends: it doesn't run along them. */
  #sidesBeside({ tail, head }: EdgeView): Rect[] {
    const gates = [tail, head].filter((end): end is NodeView => end instanceof NodeView && isOnLine(end))
    const hosts = new Set(gates.map(gate => gate.containerView as NodeView))
    const outsides = [borderLeftBy(tail, head), borderLeftBy(head, tail)]
    return [...hosts].flatMap(host => {
      if (this.#nesting.levels.has(host) && !outsides.includes(host)) return []
      const whole = host.getSolidParts().flatMap(sidesOf)
      const open = gates.reduce(
        (sides, gate) => sides.flatMap(side => cut(side, grown(gate.getBoundingBox(), GATE))),
        whole,
      )
      const areas = open.map(side => grown(side, TOUCHING))
      for (const each of areas) this.#owners.set(each, host)
      return areas
    })
  }
}

const sidesOf = ({ x1, y1, x2, y2 }: Rect): Rect[] => [
  new Rect(x1, y1, x2, y1),
  new Rect(x1, y2, x2, y2),
  new Rect(x1, y1, x1, y2),
  new Rect(x2, y1, x2, y2),
]

/** What is left of a side without its part in an area. */
function cut(side: Rect, area: Rect): Rect[] {
  if (!rectInRect(side, area)) return [side]
  const { x1, y1, x2, y2 } = side
  const parts =
    y1 === y2
      ? [new Rect(x1, y1, area.x1, y1), new Rect(area.x2, y1, x2, y1)]
      : [new Rect(x1, y1, x1, area.y1), new Rect(x1, area.y2, x1, y2)]
  return parts.filter(part => part.x1 <= part.x2 && part.y1 <= part.y2)
}

/** What a line leaves that begins on its border and ends outside. */
function borderLeftBy(end: View | null, other: View | null): View | null {
  const home = end instanceof NodeView && stepOutside(end) ? end.containerView : null
  return home !== other && !other?.isOneOfTheContainerViews(home!) ? home : null
}

/** Those that don't give way to lines of their node, which end before a caption below it. */
function stayingAmong(texts: Rect[], node: NodeView): Rect[] {
  const caption = captionBelow(node)
  if (caption) return texts.filter(text => !isInside(text, caption))
  if (node.getCaption()) return texts
  const loose = node.subViews.filter(view => isFree(view, node)).map(view => view.getBoundingBox())
  return texts.filter(text => !loose.some(each => equalRect(each, text)))
}

/** Whether the middle of a node lies on the border of its container, where its lines might run along that. */
function isOnLine(node: NodeView): boolean {
  if (!stepOutside(node)) return false
  const { x, y } = node.getCenter()
  const { x1, y1, x2, y2 } = node.containerView!.getBoundingBox()
  return [x - x1, x - x2, y - y1, y - y2].some(each => Math.abs(each) <= 1)
}
