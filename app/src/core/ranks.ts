import { Graph, layout } from '@dagrejs/dagre'
import { Point } from './graphics/point.js'
import { Rect } from './graphics/rect.js'
import { layoutLargeGraph } from './large-graphs.js'
import type { Level } from './nesting.js'
import type { EdgeView } from './views/edge-view.js'
import { roomForTexts } from './views/free-labels.js'
import { lengthOfMark } from './views/line-ends.js'
import type { NodeView } from './views/node-view.js'

/** From here on a graph is large: the layout engine might run out of stack. */
export const MANY_NODES = 500

/** What stays free between the marks at both ends of a line. */
const MARK_GAP = 8

/** In the words of the layout engine. */
export interface Settings {
  rankdir: string
  nodesep: number
  edgesep: number
  ranksep: number
}

/** How the nodes of a level lie, from its upper left corner. */
export interface Ranks {
  width: number
  height: number
  middles: Map<NodeView, Point>
  courses: Map<EdgeView, Course>
}

/** From the border of the node at the tail to that at the head, with the room for texts on the way. */
export interface Course {
  points: Point[]
  room: Rect
}

/** Places the nodes in ranks, those first that edges point at. The engine's edges run from head to tail. */
export function rank({ nodes, ways, entries }: Level, settings: Settings): Ranks {
  const graph = new Graph({ multigraph: true })
  graph.setGraph({ ...settings })
  const keys = new Map(nodes.map((node, i) => [node, `${i}`]))
  for (const [{ width, height }, key] of keys) graph.setNode(key, { width, height })
  const isUpright = settings.rankdir === 'TB' || settings.rankdir === 'BT'
  for (const [i, { from, to, edge }] of ways.entries()) {
    const room = edge ? roomFor(edge, isUpright, settings.ranksep) : {}
    graph.setEdge(keys.get(from), keys.get(to), { ...room, labelpos: 'c' }, `${i}`)
  }
  for (const { from, to } of entries) {
    for (const node of [from, to]) {
      if (keys.has(node)) continue
      keys.set(node, `${keys.size}`)
      graph.setNode(keys.get(node), { width: 1, height: 1 })
    }
    graph.setEdge(keys.get(from), keys.get(to), {})
  }
  if (keys.size < MANY_NODES) layout(graph)
  else layoutLargeGraph(graph)

  const courses = new Map<EdgeView, Course>()
  for (const [i, { from, to, edge }] of ways.entries()) {
    if (!edge) continue
    const { points, x = 0, y = 0, width = 0, height = 0 } = graph.edge(keys.get(from), keys.get(to), `${i}`)
    courses.set(edge, {
      points: points.map((each: Point) => new Point(each.x, each.y)).reverse(),
      room: new Rect(x - width / 2, y - height / 2, x + width / 2, y + height / 2),
    })
  }
  const { width = 0, height = 0 } = graph.graph()
  const middleOf = (node: NodeView) => graph.node(keys.get(node)) as Point
  return { width, height, middles: new Map(nodes.map(node => [node, middleOf(node)])), courses }
}

/** What an edge needs for its texts, and for the marks at its ends if these don't fit between the ranks anyway. */
function roomFor(edge: EdgeView, isUpright: boolean, between: number): { width: number; height: number } {
  const { width, height } = roomForTexts(edge, isUpright)
  const marks = lengthOfMark(edge.tailEndStyle) + lengthOfMark(edge.headEndStyle) + MARK_GAP - between
  if (marks <= (isUpright ? height : width)) return { width, height }
  return isUpright ? { width: width || 1, height: marks } : { width: marks, height: height || 1 }
}
