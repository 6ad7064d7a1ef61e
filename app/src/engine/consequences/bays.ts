import type { Diagram } from '../../core/diagram.js'
import type { Memento } from '../../core/element.js'
import type { Canvas } from '../../core/graphics/canvas.js'
import type { NodeView } from '../../core/views/node-view.js'
import { outermost, type View } from '../../core/views/view.js'
import { textsIn } from '../../core/views/written-texts.js'
import { addInnerEdges, move, sitsOnBorder, withContents } from '../affected-views.js'

/**
 * A part of a view that holds others, such as the region of a state, while an edit is under way that shifts it there. What
 * it holds goes along, and the owner grows by what is added to it.
 */
export class Bay {
  readonly #part: NodeView
  readonly #owner: NodeView
  /** Where the part lay in its owner, and how high it was. */
  #x: number
  #y: number
  readonly #height: number

  constructor(part: NodeView, mayGrow: boolean) {
    this.#part = part
    this.#owner = outermost(part) as NodeView
    this.#x = part.left - this.#owner.left
    this.#y = part.top - this.#owner.top
    this.#height = mayGrow && !this.#owner.autoResize ? part.height : 0
  }

  follow(diagram: Diagram | null, canvas: Canvas): void {
    const { left, top, height, containedViews } = this.#part
    const [x, y] = [left - this.#owner.left, top - this.#owner.top]
    const [dx, dy] = [x - this.#x, y - this.#y]
    if (dx || dy) {
      const contents = withContents(containedViews)
      addInnerEdges(diagram, contents)
      move(canvas, contents, dx, dy)
      this.#x = x
      this.#y = y
    }
    const lost = this.#height - height
    if (lost <= 0) return
    this.#part.height += lost
    this.#owner.height += lost
  }
}

/** What stays free between what goes further down and the next row. */
const ROW_GAP = 8

/**
 * What lies in a node below its texts, while an edit is under way that gives these more room: what they reach goes further
 * down, by whole cells of the grid, so that it stays in line with what is drawn later, and takes along the rows that it
 * comes to.
 */
export class RoomBelowTexts {
  readonly #node: NodeView
  readonly #below: NodeView[]
  #depth: number

  constructor(node: NodeView) {
    this.#node = node
    const end = Math.max(...textsIn(node).map(text => text.y2))
    this.#below = (node.containedViews as NodeView[]).filter(each => each.top >= end && !sitsOnBorder(each))
    this.#depth = node.minHeight
  }

  follow(diagram: Diagram | null, canvas: Canvas): void {
    const { top, minHeight } = this.#node
    if (minHeight <= this.#depth) return
    this.#depth = minHeight
    const rows = this.#below.toSorted((a, b) => a.top - b.top)
    let end = top + minHeight
    if (rows.length === 0 || rows[0].top >= end) return
    const { height } = canvas.gridFactor
    const shift = height * Math.ceil((end - rows[0].top) / height)
    const moving: NodeView[] = []
    for (const each of rows) {
      if (each.top >= end) break
      moving.push(each)
      end = Math.max(end, each.bottom + shift + ROW_GAP)
    }
    const contents = withContents(moving)
    addInnerEdges(diagram, contents)
    move(canvas, contents, 0, shift)
  }
}

/** Those among views as they were before an edit. When it moves an owner, it says itself what goes along. */
export function baysAmong(before: Map<View, Memento>): (Bay | RoomBelowTexts)[] {
  const parts = [...before.keys()].filter(view => view.isBay()) as NodeView[]
  const has = (view: View, ...fields: string[]) =>
    fields.every(field => (view as any)[field] === before.get(view)?.[field])
  const resized = new Set(
    [...parts, ...parts.map(outermost)].filter(view => !has(view, 'height')).map(outermost),
  )
  const holders = [...before.keys()].filter(view => view.containedViews.length > 0) as NodeView[]
  return [
    ...parts
      .filter(part => has(outermost(part), 'left', 'top'))
      .map(part => new Bay(part, !resized.has(outermost(part)))),
    ...holders
      .filter(view => view.minHeight > 0 && !view.isBay() && !isDivision(view))
      .map(view => new RoomBelowTexts(view)),
  ]
}

/** Pools and their lanes are at least as high as what they hold, and their texts may stand beside that. */
const isDivision = (view: NodeView): boolean =>
  Boolean(view.getBands() ?? (view.containerView as NodeView | null)?.getBands())
