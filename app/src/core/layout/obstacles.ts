import { isInside, ptInRect2, rectInRect } from '../graphics/coord.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { NodeView } from '../views/node-view.js'
import { stepOutside } from '../views/places-beside-nodes.js'
import type { View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'
import { withinBorder } from './detours.js'
import type { Nesting } from './nesting.js'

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
  readonly #owners = new Map<Rect, NodeView>()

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
    return found
  }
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
