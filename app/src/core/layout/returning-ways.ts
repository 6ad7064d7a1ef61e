import type { Way } from '../views/nesting.js'
import type { NodeView } from '../views/node-view.js'

/** The ways that lead up, or to the left. */
export function findBackward(ways: Way[], axis: 'x' | 'y'): Set<Way> {
  return new Set(ways.filter(({ from, to }) => from.getCenter()[axis] < to.getCenter()[axis]))
}

/** The ways that lead back to where a flow has come from. Without them none goes in a circle. */
export function findReturning(nodes: NodeView[], ways: Way[]): Set<Way> {
  const ahead = new Map<NodeView, Way[]>(nodes.map(node => [node, []]))
  const reached = new Set<NodeView>()
  for (const way of ways) {
    ahead.get(way.to)!.push(way) // from the tail of its line to the head
    if (way.from !== way.to) reached.add(way.from)
  }
  const returning = new Set<Way>()
  const left = new Set<NodeView>()
  const starts = [...nodes.filter(node => !reached.has(node)), ...nodes]
  for (const start of starts) {
    const path = left.has(start) ? [] : [start]
    const onPath = new Set(path)
    while (path.length > 0) {
      const node = path.at(-1)!
      const way = ahead.get(node)!.shift()
      if (!way) {
        left.add(node)
        onPath.delete(node)
        path.pop()
      } else if (onPath.has(way.from)) {
        returning.add(way)
      } else if (!left.has(way.from)) {
        path.push(way.from)
        onPath.add(way.from)
      }
    }
  }
  return returning
}
