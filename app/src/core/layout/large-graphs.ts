import { type Edge, type Graph, layout } from '@dagrejs/dagre'
import { smallest } from '../extremes.js'

/**
 * Lays out a graph of any size. The engine's own steps follow edges by calling themselves, and thousands of nodes in a
 * row are too many for that. Those that take their place here go in loops, and rank almost as well.
 */
export function layoutLargeGraph(graph: Graph, options: object): void {
  Object.assign(graph.graph(), { acyclicer: 'greedy', ranker: rankNodes })
  layout(graph, options)
}

/** A node comes right below the lowest one that leads to it; or right above what it leads to, where that is more. */
function rankNodes(graph: Graph): void {
  const waiting = new Map<string, number>()
  for (const node of graph.nodes()) waiting.set(node, graph.inEdges(node).length)
  const sorted: string[] = graph.sources()
  for (const node of sorted) {
    const label = graph.node(node)
    label.rank ??= 0
    for (const edge of graph.outEdges(node) as Edge[]) {
      const next = graph.node(edge.w)
      next.rank = Math.max(next.rank ?? 0, label.rank + graph.edge(edge).minlen)
      const count = waiting.get(edge.w)! - 1
      waiting.set(edge.w, count)
      if (count === 0) sorted.push(edge.w)
    }
  }
  for (const node of sorted.reverse()) {
    const below: Edge[] = graph.outEdges(node)
    const above = graph.inEdges(node).filter((edge: Edge) => graph.edge(edge).weight) // others only hold the graph together
    if (below.length <= above.length) continue
    const highest = below.map(edge => graph.node(edge.w).rank - graph.edge(edge).minlen)
    graph.node(node).rank = smallest(highest)
  }
}
