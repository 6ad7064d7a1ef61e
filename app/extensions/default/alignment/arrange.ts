/** Where nodes lie, or how large they are, after they were aligned with each other. */
import type { NodeView } from 'tessaly/core/core.js'
import { greatest, smallest } from 'tessaly/core/extremes.js'

export type Change = Partial<Record<'left' | 'top' | 'width' | 'height', number>>
export type Arrange = (nodes: NodeView[]) => Map<NodeView, Change>

/** What all of them cover, and the greatest width and height. */
interface Extent {
  left: number
  top: number
  right: number
  bottom: number
  width: number
  height: number
}

const extentOf = (nodes: NodeView[]): Extent => ({
  left: smallest(nodes.map(node => node.left)),
  top: smallest(nodes.map(node => node.top)),
  right: greatest(nodes.map(node => node.getRight())),
  bottom: greatest(nodes.map(node => node.getBottom())),
  width: greatest(nodes.map(node => node.width)),
  height: greatest(nodes.map(node => node.height)),
})

/** Gives each node its change by what all of them cover. */
export const each =
  (change: (node: NodeView, extent: Extent) => Change): Arrange =>
  nodes => {
    const extent = extentOf(nodes)
    return new Map(nodes.map(node => [node, change(node, extent)]))
  }

/** The start of something that has its middle between two places. */
export const centered = (size: number, from: number, to: number): number =>
  Math.round((from + to) / 2) - Math.round(size / 2)

/** Leaves equal gaps between the nodes; the outermost stay. Nodes without any room between them stay, too. */
export const spread =
  (start: 'left' | 'top', size: 'width' | 'height', end: 'right' | 'bottom'): Arrange =>
  nodes => {
    const changes = new Map<NodeView, Change>()
    const extent = extentOf(nodes)
    const free = extent[end] - extent[start] - nodes.reduce((sum, node) => sum + node[size], 0)
    if (!(free > 0)) return changes
    const gap = free / (nodes.length - 1)
    let place = Math.round(extent[start])
    for (const node of nodes.toSorted((a, b) => a[start] - b[start])) {
      changes.set(node, { [start]: place })
      place = Math.round(place + node[size] + gap)
    }
    return changes
  }
