// A diagram grows from its quick edits: a new node comes beside the edited view, and an edge joins the two.

import type { AnyName } from '../core/globals.js'
import { isInside, rectInRect } from '../core/graphics/coord.js'
import { Rect } from '../core/graphics/rect.js'
import { EdgeView } from '../core/views/edge-view.js'
import { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import { textsIn } from '../core/views/written-texts.js'
import { growLeftward } from '../engine/first-names.js'
import { framesOf } from '../engine/frames.js'
import type { CommandTable } from './command-table.js'
import type { CreationOptions } from './creation-options.js'
import { currentDiagram } from './picks.js'

/** What nodes below each other keep free. */
export const NODE_GAP = 10

type Size = Pick<NodeView, 'width' | 'height'>

/** Few new nodes are larger. */
export const NEW_SIZE: Size = { width: 60, height: 40 }

/** Hardly any gets larger than this: boxes grow to the right with their names, which may have four words. */
const ROOM: Size = { width: 210, height: 60 }

const placements = {
  above: 'getTopPosition',
  below: 'getBottomPosition',
  left: 'getLeftPosition',
  right: 'getRightPosition',
} as const

export type Side = keyof typeof placements

type Place = Record<'x1' | 'y1' | 'x2' | 'y2', number>

export interface Neighbour {
  /** The new node, by the identifier of its creation function. */
  node: AnyName
  side: Side
  /** The new edge, likewise. The class of its views has the same name and "View" behind it. */
  edge: AnyName
  /** The edge leads from the new node to the view, not away from the view. */
  incoming?: boolean
  /** The new element belongs to that of the view, not to the diagram's owner. */
  inside?: boolean
  /** Which of the view's edges of that kind lead to neighbours that the new node lines up with; else those of its way. */
  alike?: (edge: any, view: View) => boolean
  nodeOptions?: CreationOptions
  edgeOptions?: CreationOptions
}

/** A command for each row, for buttons of quick edits. It takes two steps of undo: one for the node, one for the edge. */
export function neighbourCommands(rows: Record<string, Neighbour>): CommandTable {
  const commands = Object.entries(rows).map(([id, row]) => [
    id,
    ({ view }: { view: NodeView }) => addNeighbour(view, row),
  ])
  return Object.fromEntries(commands)
}

/** Answers the view of the edge. */
export function addNeighbour(view: NodeView, row: Neighbour): EdgeView {
  const { node, side, edge, incoming, inside, nodeOptions, edgeOptions } = row
  const alike = row.alike ?? (incoming ? isIncoming : isOutgoing)
  const neighbours = neighboursOf(view, edge, alike)
  const place = placeBeside(view, side, neighbours)
  const parent = inside ? view.model : currentDiagram()!._parent
  const added = addNode(node, { parent, ...place, ...nodeOptions })
  if (side === 'left') growLeftward(added)
  return incoming ? addLink(edge, added, view, edgeOptions) : addLink(edge, view, added, edgeOptions)
}

export const isOutgoing = (edge: EdgeView, view: View) => edge.tail === view
export const isIncoming = (edge: EdgeView, view: View) => edge.head === view

/** The nodes at the other ends of a view's edges; all those of the kind without a test. */
export function neighboursOf(
  view: View,
  edge: string,
  test?: (edge: any, view: View) => boolean,
): NodeView[] {
  const ends = app.quickedits.getBothNodes(view, type[`${edge}View`], each => test?.(each, view) ?? true)
  return ends.filter(each => each !== view && each instanceof NodeView)
}

/**
 * Where a new node goes: in line with the neighbours, if they are in sight. What lies there already keeps its place: the
 * new node goes to the nearest free one in the same row or column.
 */
export function placeBeside(view: NodeView, side: Side, neighbours: NodeView[], margin?: number): Place {
  const own = view.getBoundingBox()
  const place = keepOnGround(view, app.quickedits[placements[side]](own, neighbours, margin))
  const width = side === 'left' ? Math.min(ROOM.width, own.x1 - place.x1) : ROOM.width
  const isRow = side === 'above' || side === 'below'
  const free = freePlaces(boxesBeside(view), place, { ...ROOM, width }, isRow).filter(
    each => keepOnGround(view, each) === each,
  )
  return free.find(each => !isCrossed(each)) ?? free[0]
}

/** Nothing lies left of zero or above it; in a frame, nothing beyond its left side or over its title. */
export function keepOnGround(view: View, place: Place): Place {
  const frame = framesOf(currentDiagram()!).find(each =>
    isInside(view.getBoundingBox(), each.getBoundingBox()),
  )
  const left = frame ? frame.left + NODE_GAP : 0
  const top = frame ? Math.max(...textsIn(frame).map(text => text.y2)) + NODE_GAP : 0
  const [dx, dy] = [Math.max(0, left - place.x1), Math.max(0, top - place.y1)]
  if (!dx && !dy) return place
  return { x1: place.x1 + dx, y1: place.y1 + dy, x2: place.x2 + dx, y2: place.y2 + dy }
}

/** Whether a line runs where a new node would be: it would seem to end there, or to begin. */
function isCrossed({ x1, y1 }: Place): boolean {
  const node = new Rect(x1, y1, x1 + NEW_SIZE.width, y1 + NEW_SIZE.height)
  const { canvas, diagram } = app.diagrams.getEditor()
  return diagram!.ownedViews.some(
    each => each instanceof EdgeView && each.visible && each.overlapRect(canvas, node),
  )
}

/** The other nodes with the names below them, but for what lies around the view. The new one's name may be as wide. */
function boxesBeside(view: View): Rect[] {
  const own = view.getBoundingBox()
  return currentDiagram()!.ownedViews.flatMap(each => {
    if (!(each instanceof NodeView) || each === view) return []
    const box = each.getBoundingBox()
    const caption = each.getCaption()
    if (isInside(own, box)) return []
    const overhang = caption ? Math.max(0, box.x1 - caption.x1) : 0
    if (caption) box.union(caption)
    return [new Rect(box.x1 - overhang, box.y1, box.x2 + overhang, box.y2)]
  })
}

/** Along a row or column, the nearest first. */
function freePlaces(
  boxes: Rect[],
  { x1, y1, x2, y2 }: Place,
  { width, height }: Size,
  isRow: boolean,
): Place[] {
  const at = (shift: number) => {
    const [x, y] = isRow ? [x1 + shift, y1] : [x1, y1 + shift]
    return new Rect(x, y, x + width, y + height)
  }
  const isFree = (shift: number) => {
    const place = at(shift)
    return !boxes.some(each => rectInRect(each, place))
  }
  const shifts = boxes.flatMap(box =>
    isRow
      ? [box.x2 + NODE_GAP - x1, box.x1 - NODE_GAP - width - x1]
      : [box.y2 + NODE_GAP - y1, box.y1 - NODE_GAP - height - y1],
  )
  const free = [0, ...shifts].filter(isFree).sort((a, b) => Math.abs(a) - Math.abs(b))
  return free.map(shift => {
    const [dx, dy] = isRow ? [shift, 0] : [0, shift]
    return { x1: x1 + dx, y1: y1 + dy, x2: x2 + dx, y2: y2 + dy }
  })
}

/** Adds a node to the current diagram. Answers its view, which has its place and size already. */
export function addNode<Added extends View = NodeView>(id: AnyName, options: CreationOptions): Added {
  const diagram = currentDiagram()
  return app.factory.createModelAndView({ id, diagram, parent: diagram?._parent, ...options })
}

/** Joins two views of the current diagram. */
export function addLink(id: AnyName, tail: View, head: View, options?: CreationOptions): EdgeView {
  const ends = app.quickedits.getEdgeViewOption(tail, head)
  return addNode(id, { ...ends, ...options })
}

/** Adds a node inside a view, at a place left to chance: those on borders spread over them. */
export function addInside<Added extends View = NodeView>(
  containerView: NodeView,
  id: AnyName,
  options?: CreationOptions,
): Added {
  const { left, top, width, height, model } = containerView
  const x = left + Math.round(Math.random() * width)
  const y = top + Math.round(Math.random() * height)
  return addNode(id, { parent: model, containerView, x1: x, y1: y, x2: x, y2: y, ...options })
}
