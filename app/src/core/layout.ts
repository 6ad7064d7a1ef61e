import { Graph, layout as rank } from '@dagrejs/dagre'
import { Point } from './graphics/point.js'
import { layoutLargeGraph } from './large-graphs.js'
import { EdgeView } from './views/edge-view.js'
import { NodeView } from './views/node-view.js'
import type { View } from './views/view.js'

const LAYOUT_MARGIN_LEFT = 20
const LAYOUT_MARGIN_TOP = 20
const NODE_SEPARATION = 30
const EDGE_SEPARATION = 30
const RANK_SEPARATION = 30

/** From here on a graph is large: the layout engine might run out of stack. */
const MANY_NODES = 500

/** Diagram pixels between neighbours in a rank, between lines, and between ranks. */
export interface Separations {
  node?: number
  edge?: number
  rank?: number
}

/** What the layout engine answers: the middle of each node, and each line from its source to its target. */
interface Ranked {
  x: number
  y: number
  points: { x: number; y: number }[]
}

/**
 * Places nodes in ranks. The engine's edges run from head to tail, so that what the edges point at comes first. Of
 * several edges between the same two nodes only the last takes part; edges that end at other edges stay as they are.
 */
export function layout(
  views: View[],
  direction: string,
  separations?: Separations | null,
  edgeLineStyle?: number | null,
): void {
  const graph = new Graph()
  graph.setGraph({
    rankdir: direction,
    nodesep: separations?.node ?? NODE_SEPARATION,
    edgesep: separations?.edge ?? EDGE_SEPARATION,
    ranksep: separations?.rank ?? RANK_SEPARATION,
  })

  const nodes = new Map<View | null, string>()
  for (const node of views.filter(view => view instanceof NodeView)) {
    nodes.set(node, `${nodes.size}`)
    graph.setNode(nodes.get(node), { width: node.width, height: node.height })
  }
  const edges = new Map<string, EdgeView>()
  for (const edge of views.filter(view => view instanceof EdgeView)) {
    const [from, to] = [nodes.get(edge.head), nodes.get(edge.tail)]
    if (from === undefined || to === undefined) continue
    graph.setEdge(from, to, {})
    edges.set(`${from} ${to}`, edge)
  }
  if (nodes.size < MANY_NODES) rank(graph)
  else layoutLargeGraph(graph)

  for (const [node, key] of nodes as Map<NodeView, string>) {
    const { x, y }: Ranked = graph.node(key)
    node.left = x - node.width / 2 + LAYOUT_MARGIN_LEFT
    node.top = y - node.height / 2 + LAYOUT_MARGIN_TOP
  }
  for (const [ends, edge] of edges) {
    const { points }: Ranked = graph.edge(...ends.split(' '))
    const start = (edge.tail as NodeView).getCenter()
    const way = points.map(({ x, y }) => new Point(x + LAYOUT_MARGIN_LEFT, y + LAYOUT_MARGIN_TOP)).reverse()
    edge.lineStyle = edgeLineStyle ?? EdgeView.LS_CURVE
    // An edge from a node to itself finds its own loop.
    edge.points.points = edge.head === edge.tail ? [start, start.copy()] : [start, ...way]
  }
}
