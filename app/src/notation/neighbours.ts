// A diagram grows from its quick edits: a new node comes beside the edited view, and an edge joins the two.
import { rectInRect } from '../core/graphics/coord.js'
import { Rect } from '../core/graphics/rect.js'
import type { EdgeView } from '../core/views/edge-view.js'
import { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import type { CommandTable } from './command-table.js'
import type { CreationOptions } from './creation-options.js'
import { currentDiagram } from './picks.js'

/** What nodes below each other keep free. */
export const NODE_GAP = 10

const NAME_GAP = 4

type Size = Pick<NodeView, 'width' | 'height'>

/** Few new nodes are larger. */
export const NEW_SIZE: Size = { width: 60, height: 40 }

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
  node: string
  side: Side
  /** The new edge, likewise. The class of its views has the same name and "View" behind it. */
  edge: string
  /** The edge leads from the new node to the view, not away from the view. */
  incoming?: boolean
  /** The new element belongs to that of the view, not to the diagram's owner. */
  inside?: boolean
  /** The new node hides no other one. */
  apart?: boolean
  /** Which of the view's edges of that kind lead to neighbours that the new node lines up with; else those of its way. */
  alike?: (edge: any, view: View) => boolean
  nodeOptions?: CreationOptions
  edgeOptions?: CreationOptions
}

/** A command for each row, for buttons of quick edits. It takes two steps of undo: one for the node, one for the edge. */
export function neighbourCommands(rows: Record<string, Neighbour>): CommandTable {
  const commands = Object.entries(rows).map(([id, row]) => [id, ({ view }: any) => addNeighbour(view, row)])
  return Object.fromEntries(commands)
}

/** Answers the view of the edge. */
export function addNeighbour(view: any, row: Neighbour): any {
  const { node, side, edge, incoming, inside, apart, nodeOptions, edgeOptions } = row
  const alike = row.alike ?? (incoming ? isIncoming : isOutgoing)
  const neighbours = neighboursOf(view, edge, alike)
  const wanted = besideNames(placeBeside(view, side, neighbours), neighbours)
  const place = apart ? past(othersThan(view), wanted, view, false) : wanted
  const parent = inside ? view.model : currentDiagram()!._parent
  const added = addNode(node, { parent, ...place, ...nodeOptions })
  return incoming ? addLink(edge, added, view, edgeOptions) : addLink(edge, view, added, edgeOptions)
}

export const isOutgoing = (edge: EdgeView, view: View) => edge.tail === view
export const isIncoming = (edge: EdgeView, view: View) => edge.head === view

/** The nodes at the other ends of a view's edges; all those of the kind without a test. */
export function neighboursOf(view: View, edge: string, test?: (edge: any, view: View) => boolean): any[] {
  const ends = app.quickedits.getBothNodes(view, type[`${edge}View`], each => test?.(each, view) ?? true)
  return ends.filter(each => each !== view && each instanceof NodeView)
}

/** Where a new node goes: in line with the neighbours, if they are in sight, and past those that other edges lead to. */
export function placeBeside(view: any, side: Side, neighbours: any[], margin?: number): Place {
  const place = app.quickedits[placements[side]](view.getBoundingBox(), neighbours, margin)
  return past(neighboursOf(view, 'Edge'), place, NEW_SIZE, side === 'above' || side === 'below')
}

const othersThan = (view: View) =>
  currentDiagram()!.ownedViews.filter((each): each is NodeView => each instanceof NodeView && each !== view)

/** Moves a place on in its row or column, until a node of that size hides none of the others there. */
function past(others: NodeView[], { x1, y1, x2, y2 }: Place, size: Size, isRow: boolean): Place {
  const boxes = others.map(each => each.getBoundingBox())
  let [x, y] = [x1, y1]
  const isMet = (each: Rect) => rectInRect(each, new Rect(x, y, x + size.width, y + size.height))
  for (let met: Rect | undefined; (met = boxes.find(isMet)); ) {
    if (isRow) x = met.x2 + NODE_GAP
    else y = met.y2 + NODE_GAP
  }
  return { x1: x, y1: y, x2: x2 + x - x1, y2: y2 + y - y1 }
}

/** Moves a place to the right, until names have room below the nodes of a row, the new one's as much as the others'. */
function besideNames(place: Place, neighbours: any[]): Place {
  const row = neighbours.filter(({ top }) => top === place.y1)
  const ends = row.map(each => each.left + (each.getCaption()?.getWidth() ?? 0) + NAME_GAP)
  const step = Math.max(0, ...ends.map(end => end - place.x1))
  return { x1: place.x1 + step, y1: place.y1, x2: place.x2 + step, y2: place.y2 }
}

/** Adds a node to the current diagram. Answers its view, which has its place and size already. */
export function addNode(id: string, options: CreationOptions): any {
  const diagram = currentDiagram()
  return app.factory.createModelAndView({ id, diagram, parent: diagram?._parent, ...options })
}

/** Joins two views of the current diagram. */
export function addLink(id: string, tail: any, head: any, options?: CreationOptions): any {
  const ends = app.quickedits.getEdgeViewOption(tail, head)
  return addNode(id, { ...ends, ...options })
}

/** Adds a node inside a view, at a place left to chance: those on borders spread over them. */
export function addInside(containerView: any, id: string, options?: CreationOptions): any {
  const { left, top, width, height, model } = containerView
  const x = left + Math.round(Math.random() * width)
  const y = top + Math.round(Math.random() * height)
  return addNode(id, { parent: model, containerView, x1: x, y1: y, x2: x, y2: y, ...options })
}
