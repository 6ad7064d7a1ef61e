import { grown, isInside, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import { stepOutside } from '../views/places-beside-nodes.js'
import type { View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'
import { withinBorder } from './detours.js'
import type { Nesting } from './nesting.js'

/** So much of a border is free for lines, before and behind what sits there. */
const GATE = 7

/** What a node has that lines shouldn't cross. */
interface Parts {
  box: Rect
  /** For lines from something on its border. */
  border: Rect
  texts: Rect[]
  /** The texts outside of what its lines lead to. */
  beside: Rect[]
}

/** What stands in the way of lines, once all nodes have found their places. */
export class Obstacles {
  readonly #nesting: Nesting
  readonly #parts = new Map<NodeView, Parts>()
  readonly #owners = new WeakMap<Rect, NodeView>()

  constructor(nesting: Nesting) {
    this.#nesting = nesting
    for (const node of nesting.nodes) {
      const [core, texts] = [node.getCore(), textsIn(node)]
      const box = node.getBoundingBox()
      const beside = texts.filter(text => !rectInRect(text, core))
      const border = withinBorder(box)
      this.#parts.set(node, { box, border, texts, beside })
      for (const each of [box, border, ...texts]) this.#owners.set(each, node)
    }
  }

  /** The node that something in the way belongs to. */
  ownerOf(obstacle: Rect): NodeView {
    return this.#owners.get(obstacle)!
  }

  /** Other nodes, and the texts of those around its ends. */
  inTheWayOf({ tail, head }: EdgeView): Rect[] {
    const { levels, holders } = this.#nesting
    const ends = [tail, head].flatMap(end => (end instanceof EdgeView ? [end.tail, end.head] : end))
    const around = new Set(ends.flatMap(end => (end instanceof NodeView ? this.#nesting.allAround(end) : [])))
    const outsides = [borderLeftBy(tail, head), borderLeftBy(head, tail)]
    const found: Rect[] = []
    for (const [node, { box, border, texts, beside }] of this.#parts) {
      const outer = holders.of(node)
      if (outer && !around.has(outer) && isInside(box, this.#parts.get(outer)!.box)) continue // lies in an obstacle
      if (node === tail || node === head) found.push(...withoutCaption(node, beside))
      else if (holders.bands.has(node) || holders.surrounded.has(node)) found.push(...texts)
      else if (!around.has(node)) found.push(box, ...beside)
      else if (levels.has(node) && !outsides.includes(node)) found.push(...texts)
      else found.push(border) // one end sits there
    }
    return [...found, ...this.#sidesBeside([tail, head])]
  }

  /** Lines that begin on a border don't run along it. */
  #sidesBeside(ends: (View | null)[]): Rect[] {
    const sitting = ends.filter(
      (end): end is NodeView => end instanceof NodeView && stepOutside(end) !== null,
    )
    const gates = sitting.map(end => grown(end.getBoundingBox(), GATE))
    return [...new Set(sitting.map(end => end.containerView as NodeView))].flatMap(host => {
      const sides = gates.reduce((sides, gate) => sides.flatMap(side => cut(side, gate)), sidesOf(host))
      for (const side of sides) this.#owners.set(side, host)
      return sides
    })
  }
}

const sidesOf = ({ left, top, right, bottom }: NodeView): Rect[] => [
  new Rect(left, top, right, top),
  new Rect(left, bottom, right, bottom),
  new Rect(left, top, left, bottom),
  new Rect(right, top, right, bottom),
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

/** Lines end before the caption below their node. Around one that is part of it they lead to the rest of the node. */
function withoutCaption(node: NodeView, texts: Rect[]): Rect[] {
  const caption = node.getCaption()
  const isBelow = caption && !ptInRect2(caption.getCenter(), node.getBoundingBox())
  return isBelow ? texts.filter(text => !isInside(text, caption)) : texts
}
