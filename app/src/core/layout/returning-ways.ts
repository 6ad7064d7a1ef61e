import type { Link } from '../views/nesting.js'
import type { NodeView } from '../views/node-view.js'

/** The links that lead up, or to the left. */
export function findBackward(links: Link[], axis: 'x' | 'y'): Set<Link> {
  return new Set(links.filter(({ from, to }) => from.getCenter()[axis] < to.getCenter()[axis]))
}

/** The links that lead back to where a flow has come from. Without them none goes in a circle. */
export function findReturning(nodes: NodeView[], links: Link[]): Set<Link> {
  const ahead = new Map<NodeView, Link[]>(nodes.map(node => [node, []]))
  const reached = new Set<NodeView>()
  for (const link of links) {
    ahead.get(link.to)!.push(link) // from the tail of its line to the head
    if (link.from !== link.to) reached.add(link.from)
  }
  const returning = new Set<Link>()
  const left = new Set<NodeView>()
  const starts = [...nodes.filter(node => !reached.has(node)), ...nodes]
  for (const start of starts) {
    const path = left.has(start) ? [] : [start]
    const onPath = new Set(path)
    while (path.length > 0) {
      const node = path.at(-1)!
      const link = ahead.get(node)!.shift()
      if (!link) {
        left.add(node)
        onPath.delete(node)
        path.pop()
      } else if (onPath.has(link.from)) {
        returning.add(link)
      } else if (!left.has(link.from)) {
        path.push(link.from)
        onPath.add(link.from)
      }
    }
  }
  return returning
}
