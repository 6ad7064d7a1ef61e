// A diagram grows from its quick edits: a new node comes beside the edited view, and an edge joins the two.

import type { AnyName } from '../core/globals.js'
import type { EdgeView } from '../core/views/edge-view.js'
import { NodeView } from '../core/views/node-view.js'
import type { View } from '../core/views/view.js'
import type { CommandTable } from './command-table.js'
import type { CreationOptions } from './creation-options.js'
import { currentDiagram } from './picks.js'
import { placeBeside, placeInColumn } from './places.js'
import { pointWithin } from './points-within.js'
import type { Side, Size } from './sites.js'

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
  /** Of the new node, if it isn't like most. */
  size?: Size
  /** What is added there, to the left or the right, stays in one column, however far down that leads. */
  inColumn?: boolean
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
  const { node, side, edge, incoming, inside, size, inColumn, nodeOptions, edgeOptions } = row
  const alike = row.alike ?? (incoming ? isIncoming : isOutgoing)
  const neighbours = neighboursOf(view, edge, alike)
  const place = inColumn
    ? placeInColumn(view, side, neighbours, node, size)
    : placeBeside(view, side, neighbours, { node, size, container: nodeOptions?.containerView })
  const parent = inside ? view.model : currentDiagram()!._parent
  const added = addNode(node, { parent, ...place, ...nodeOptions })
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
  const { x, y } = pointWithin(containerView)
  const parent = containerView.model
  return addNode(id, { parent, containerView, x1: x, y1: y, x2: x, y2: y, ...options })
}
