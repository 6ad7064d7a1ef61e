import type { Edge, Graph } from '@dagrejs/dagre'
import { greatest, smallest } from '../extremes.js'
import type { Point } from '../graphics/point.js'

/** So often the order is tried to be made better in vain before that ends. */
const PATIENCE = 4

/** The nodes of each rank, in their order. */
type Layers = string[][]

/** Where in a node a line ends that leads to something within, by the names of both: from −0.5 to 0.5. */
export type PlacesWithin = Map<string, number>

/**
 * Orders the nodes in their ranks. What stood first among the neighbours of a node stays first; another order, which the
 * engine finds, has to have fewer crossings.
 */
export function keepOrder(before: Map<string, Point>, isUpright: boolean, within: PlacesWithin) {
  return (graph: Graph, order: (graph: Graph) => void): void => {
    const layers = startingFrom(graph, before, isUpright)
    const kept = untangled(graph, layers, within)
    if (kept.crossings > 0) {
      // The engine goes from each node to the next ones by calling itself, and thousands in a row are too many for that.
      const nodes = layers.flat()
      order(Object.assign(Object.create(graph), { nodes: () => nodes, successors: () => [] }))
      if (countCrossings(graph, readLayers(graph), within) < kept.crossings) return
    }
    writeOrder(graph, kept.layers)
  }
}

/** In the order in which one meets the nodes when one goes from each to the next ones, as these stood before. */
function startingFrom(graph: Graph, before: Map<string, Point>, isUpright: boolean): Layers {
  /** On a long way, what counts is where it leads. */
  const placeOf = (node: string) => before.get(graph.node(node).edgeObj?.w ?? node)
  const inOrder = (nodes: string[], from?: Point) => sortAsBefore(nodes, placeOf, isUpright, from)
  const layers: Layers = []
  const met = new Set<string>()
  const starts = inOrder(graph.nodes()).sort((a, b) => graph.node(a).rank - graph.node(b).rank)
  for (const start of starts) {
    const ahead = [start]
    for (let node = ahead.pop(); node !== undefined; node = ahead.pop()) {
      if (met.has(node)) continue
      met.add(node)
      const { rank } = graph.node(node)
      while (layers.length <= rank) layers.push([])
      layers[rank].push(node)
      const next = inOrder((graph.successors(node) ?? []) as string[], placeOf(node))
      for (const each of next.reverse()) ahead.push(each)
    }
  }
  return layers
}

/** Those in a row from left to right, those in a column downwards; of those on both sides of a node, the one side first. */
function sortAsBefore(
  nodes: string[],
  placeOf: (node: string) => Point | undefined,
  isUpright: boolean,
  from?: Point,
): string[] {
  const places = nodes.flatMap(node => placeOf(node) ?? [])
  if (nodes.length < 2 || places.length < nodes.length) return [...nodes]
  const [wide, high] = (['x', 'y'] as const).map(axis => spreadOf(places.map(each => each[axis])))
  const isRow = isUpright ? wide * 2 > high : wide > high * 2
  const [across, along] = isRow ? (['x', 'y'] as const) : (['y', 'x'] as const)
  const areOnBothSides = from !== undefined && wide < 2 * high && high < 2 * wide
  const side = (place: Point) => Number(areOnBothSides && place[along] < from![along])
  return nodes.toSorted((a, b) => {
    const [p, q] = [placeOf(a)!, placeOf(b)!]
    return side(p) - side(q) || p[across] - q[across] || p[along] - q[along]
  })
}

const spreadOf = (values: number[]) => greatest(values) - smallest(values)

/** Goes through the ranks, up and down, and puts each node level with the middle of its neighbours. */
function untangled(graph: Graph, start: Layers, within: PlacesWithin): { layers: Layers; crossings: number } {
  let best = { layers: start, crossings: countCrossings(graph, start, within) }
  let layers = start
  for (let turn = 0, inVain = 0; best.crossings > 0 && inVain < PATIENCE; turn++, inVain++) {
    const isDown = turn % 2 === 0
    const next = [...layers]
    for (let i = 1; i < layers.length; i++) {
      const [here, there] = isDown ? [i, i - 1] : [layers.length - 1 - i, layers.length - i]
      const places = new Map(next[there].map((node, place) => [node, place]))
      next[here] = levelWith(next[here], node =>
        isDown
          ? (graph.inEdges(node) as Edge[]).map(({ v, name }) => places.get(v)! + placeIn(within, v, name))
          : (graph.outEdges(node) as Edge[]).map(({ w, name }) => places.get(w)! + placeIn(within, w, name)),
      )
    }
    layers = next
    const crossings = countCrossings(graph, layers, within)
    if (crossings >= best.crossings) continue
    best = { layers, crossings }
    inVain = -1
  }
  return best
}

/** Nodes without neighbours keep their places, the others share the rest. */
function levelWith(nodes: string[], placesOf: (node: string) => number[]): string[] {
  const middles = new Map<string, number>()
  for (const node of nodes) {
    const places = placesOf(node)
    if (places.length > 0) middles.set(node, places.reduce((sum, each) => sum + each, 0) / places.length)
  }
  const sorted = [...middles.keys()].sort((a, b) => middles.get(a)! - middles.get(b)!)
  return nodes.map(node => (middles.has(node) ? sorted.shift()! : node))
}

function countCrossings(graph: Graph, layers: Layers, within: PlacesWithin): number {
  let crossings = 0
  for (let i = 1; i < layers.length; i++) {
    const places = new Map(layers[i].map((node, place) => [node, place]))
    const ends = layers[i - 1].flatMap(node => endsFrom(node, graph, places, within))
    crossings += countInversions(
      within.size === 0 ? ends : ranksOf(ends),
      Math.max(ends.length, layers[i].length),
    )
  }
  return crossings
}

/** Where the lines from a node lead to, in the order in which they leave it. */
function endsFrom(node: string, graph: Graph, places: Map<string, number>, within: PlacesWithin): number[] {
  const lines: Edge[] = graph.outEdges(node)
  if (within.size === 0) return lines.map(({ w }) => places.get(w)!).sort((a, b) => a - b)
  return lines
    .map(({ w, name }) => [placeIn(within, node, name), places.get(w)! + placeIn(within, w, name)])
    .sort(([a, b], [c, d]) => a - c || b - d)
    .map(([, end]) => end)
}

/** Whole numbers in the same order. */
function ranksOf(numbers: number[]): number[] {
  const sorted = [...new Set(numbers)].sort((a, b) => a - b)
  const ranks = new Map(sorted.map((number, rank) => [number, rank]))
  return numbers.map(number => ranks.get(number)!)
}

const placeIn = (within: PlacesWithin, node: string, line = ''): number =>
  within.size === 0 ? 0 : (within.get(`${line} ${node}`) ?? 0)

/** How many pairs of numbers stand the wrong way round. Sums over parts of all numbers tell it without comparing pairs. */
function countInversions(numbers: number[], size: number): number {
  const sums = new Array<number>(size + 1).fill(0)
  let inversions = 0
  for (const [i, number] of numbers.entries()) {
    let before = 0
    for (let at = number + 1; at > 0; at -= at & -at) before += sums[at]
    inversions += i - before
    for (let at = number + 1; at <= size; at += at & -at) sums[at]++
  }
  return inversions
}

function readLayers(graph: Graph): Layers {
  const layers: Layers = []
  for (const node of graph.nodes()) {
    const { rank, order } = graph.node(node)
    while (layers.length <= rank) layers.push([])
    layers[rank][order] = node
  }
  return layers
}

function writeOrder(graph: Graph, layers: Layers): void {
  for (const layer of layers) for (const [order, node] of layer.entries()) graph.node(node).order = order
}
