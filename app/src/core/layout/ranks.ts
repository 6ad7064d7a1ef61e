import { Graph, layout } from '@dagrejs/dagre'
import { greatest, smallest } from '../extremes.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { EdgeView } from '../views/edge-view.js'
import { lengthOfMark } from '../views/line-ends.js'
import type { Level, Link, Nesting, Size } from '../views/nesting.js'
import type { NodeView } from '../views/node-view.js'
import type { Course } from '../ways/ways.js'
import { layoutLargeGraph } from './large-graphs.js'
import { keepOrder, type PlacesWithin } from './ordering.js'
import { findBackward, findReturning } from './returning-ways.js'

/** From here on a graph is large: the layout engine might run out of stack. */
const MANY_NODES = 500

/** What stays free between the marks at both ends of a line. */
const MARK_GAP = 8

/** So many lines get apart between two ranks anyway; each further one takes so much more, up to a number. */
const FEW_LINES = 4
const LINE_GAP = 8
const MOST_LINES = 12

/** So many turns on one side of a node are more than a few. */
const FEW_TURNS = 3

/** How far from a rank lines may turn. */
const RANK_MARGIN = 6

interface Range {
  from: number
  to: number
}

/** In the words of the layout engine. */
export interface Settings {
  rankdir: string
  nodesep: number
  edgesep: number
  ranksep: number
  /** What stands above others, or before them, stays there, wherever ways lead. */
  keepsOrder?: boolean
}

/** How the nodes of a level lie, from its upper left corner. */
export interface Ranks {
  width: number
  height: number
  places: Map<NodeView, Place>
  courses: Map<EdgeView, Course>
}

/** A node's middle, and the room around it. */
export interface Place extends Size {
  x: number
  y: number
  rank: number
}

/** Places the nodes in ranks, those first that edges point at. The engine's edges run from head to tail. */
export function rank(
  { nodes, links, entries }: Level,
  { keepsOrder, ...settings }: Settings,
  nesting: Nesting,
  inner: Map<NodeView | null, Ranks> = new Map(),
): Ranks {
  const graph = new Graph({ multigraph: true })
  graph.setGraph({
    ...settings,
    rankalign: settings.rankdir === 'TB' || settings.rankdir === 'LR' ? 'top' : 'center',
  })
  const keys = new Map(nodes.map((node, i) => [node, `${i}`]))
  for (const [node, key] of keys) graph.setNode(key, nesting.roomOf(node))
  const isUpright = settings.rankdir === 'TB' || settings.rankdir === 'BT'
  const returning = keepsOrder ? findBackward(links, isUpright ? 'y' : 'x') : findReturning(nodes, links)
  const endsOf = (link: Link) => {
    const ends = [keys.get(link.from)!, keys.get(link.to)!]
    return returning.has(link) ? ends.reverse() : ends
  }
  const crowd = new Map<NodeView, number>()
  for (const node of links.flatMap(({ from, to }) => [from, to])) crowd.set(node, (crowd.get(node) ?? 0) + 1)
  for (const [i, { from, to, edge }] of links.entries()) {
    const most = Math.max(crowd.get(from)!, crowd.get(to)!)
    const room = edge
      ? roomFor(edge, nesting.roomBeside(edge, isUpright), isUpright, settings.ranksep, most)
      : {}
    const [start, end] = endsOf(links[i])
    graph.setEdge(start, end, { ...room, labelpos: 'c' }, `${i}`)
  }
  // What lies outside stands once before and once behind, so that no way leads through it.
  const outside = new Map(
    [...new Set(entries.flatMap(({ from, to }) => [from, to]))].map((node, i) => [node, i]),
  )
  for (const { from, to } of entries) {
    const start = keys.get(from) ?? `before ${outside.get(from)}`
    const end = keys.get(to) ?? `behind ${outside.get(to)}`
    for (const key of [start, end]) if (!graph.hasNode(key)) graph.setNode(key, { width: 1, height: 1 })
    graph.setEdge(start, end, {})
  }
  const before = new Map([...keys].map(([node, key]) => [key, node.getCenter()]))
  for (const [node, i] of outside)
    for (const side of ['before', 'behind']) before.set(`${side} ${i}`, node.getCenter())
  const within: PlacesWithin = new Map()
  for (const [i, { from, to, edge }] of links.entries()) {
    for (const [node, end] of [[from, edge?.head] as const, [to, edge?.tail] as const]) {
      const place = end && end !== node && placeWithin(inner.get(node), end as NodeView, nesting, isUpright)
      if (place) within.set(`${i} ${keys.get(node)}`, place)
    }
  }
  const options = { customOrder: keepOrder(before, isUpright, within) }
  if (graph.nodeCount() < MANY_NODES) layout(graph, options)
  else layoutLargeGraph(graph, options)

  const places = new Map(nodes.map(node => [node, graph.node(keys.get(node)) as Place]))
  const along = isUpright ? 'y' : 'x'
  const ranges = rangesOf([...places.values()], along)
  const courses = new Map<EdgeView, Course>()
  const fans = new Map<NodeView, Point[][]>()
  for (const [i, { from, to, edge }] of links.entries()) {
    if (!edge) continue
    const [start, end] = endsOf(links[i])
    const { points, x = 0, y = 0, width = 0, height = 0 } = graph.edge(start, end, `${i}`)
    const fromHead: Point[] = points.map((each: Point) => new Point(each.x, each.y))
    if (returning.has(links[i])) fromHead.reverse()
    const fromTail = fromHead.toReversed()
    const room = new Rect(x - width / 2, y - height / 2, x + width / 2, y + height / 2)
    courses.set(edge, { points: fromTail, bends: [], room })
    const [hub, way] = crowd.get(from)! < crowd.get(to)! ? [to, fromTail] : [from, fromHead]
    fans.set(hub, [...(fans.get(hub) ?? []), way])
  }
  for (const [hub, fan] of fans) stagger(fan, places.get(hub)!, along, ranges)
  for (const course of courses.values()) course.bends = bendsBetween(ranges, course.points, along)
  return { ...crop(places, courses), places, courses }
}

/** Where in a container something lies, across the direction of the ranks: from −0.5 to 0.5. */
function placeWithin(ranks: Ranks | undefined, end: NodeView, nesting: Nesting, isUpright: boolean): number {
  const place = nesting.allAround(end).flatMap(each => ranks?.places.get(each) ?? [])[0]
  if (!place) return 0
  return isUpright ? place.x / ranks!.width - 0.5 : place.y / ranks!.height - 0.5
}

/**
 * Lets many lines at one node turn at different distances from it, those first that lead farthest aside. So they keep apart
 * although all turn between the same two ranks.
 */
function stagger(fan: Point[][], { x, y }: Place, along: 'x' | 'y', ranges: Range[]): void {
  const [across, middle, level] = along === 'y' ? (['x', x, y] as const) : (['y', y, x] as const)
  const isBehind = (p: Point, axis: 'x' | 'y', than: number) => Number(p[axis] > than)
  const sideOf = (p: Point) => 2 * isBehind(p, across, middle) + isBehind(p, along, level)
  for (const side of [0, 1, 2, 3]) {
    const turns = fan
      .map(way => way[1])
      .filter(p => sideOf(p) === side)
      .sort((a, b) => Math.abs(b[across] - middle) - Math.abs(a[across] - middle))
    if (turns.length < FEW_TURNS) continue
    const [{ [along]: at }] = turns
    const gap = gapAround(at, ranges)
    if (!gap || turns.some(each => Math.abs(each[along] - at) > 1)) continue
    const [near, far] = at > level ? [gap.from, gap.to] : [gap.to, gap.from]
    for (const [i, turn] of turns.entries())
      turn[along] = near + ((i + 1) * (far - near)) / (turns.length + 1)
  }
}

/** What is free between two ranks around a place. */
function gapAround(at: number, ranges: Range[]): Range | null {
  const from = greatest(ranges.map(({ to }) => (to <= at ? to : -Infinity)))
  const to = smallest(ranges.map(({ from }) => (from >= at ? from : Infinity)))
  return Number.isFinite(to - from) ? { from, to } : null
}

/** From where to where each rank reaches. */
function rangesOf(places: Place[], along: 'x' | 'y'): Range[] {
  const ranges = new Map<number, Range>()
  for (const place of places) {
    const half = (along === 'y' ? place.height : place.width) / 2
    const { from, to } = ranges.get(place.rank) ?? { from: place[along], to: place[along] }
    ranges.set(place.rank, {
      from: Math.min(from, place[along] - half),
      to: Math.max(to, place[along] + half),
    })
  }
  return [...ranges.values()]
}

function bendsBetween(ranges: Range[], way: Point[], along: 'x' | 'y'): Point[] {
  const isForward = way[0][along] < way.at(-1)![along]
  return way.flatMap((point, i) => {
    const range = ranges.find(
      ({ from, to }) => from - RANK_MARGIN < point[along] && point[along] < to + RANK_MARGIN,
    )
    if (!range) return point.copy()
    const sides = [range.from - RANK_MARGIN, range.to + RANK_MARGIN]
    const [before, behind] = (isForward ? sides : sides.reverse()).map(side =>
      Object.assign(point.copy(), { [along]: side }),
    )
    return i === 0 ? behind : i === way.length - 1 ? before : [before, behind]
  })
}

/** Lets everything begin at the upper left corner, and answers the size: what lies outside has taken room, too. */
function crop(places: Map<NodeView, Place>, courses: Map<EdgeView, Course>): Size {
  const boxes = [...places.values()].map(
    ({ x, y, width, height }) => new Rect(x - width / 2, y - height / 2, x + width / 2, y + height / 2),
  )
  for (const { points, room } of courses.values())
    boxes.push(room, ...points.map(p => new Rect(p.x, p.y, p.x, p.y)))
  const [all = new Rect(0, 0, 0, 0), ...others] = boxes.map(box => box.copy())
  for (const each of others) all.union(each)
  for (const place of places.values()) Object.assign(place, { x: place.x - all.x1, y: place.y - all.y1 })
  for (const course of courses.values()) shift(course, { x: -all.x1, y: -all.y1 })
  return { width: all.getWidth(), height: all.getHeight() }
}

export function shift({ points, bends, room }: Course, { x = 0, y = 0 }: { x?: number; y?: number }): void {
  for (const point of [...points, ...bends]) point.setPoint(point.x + x, point.y + y)
  room.add(new Point(x, y))
}

/**
 * What an edge needs for its texts, and for the marks at its ends if these don't fit between the ranks anyway. Many lines at
 * one node need a longer way to get apart.
 */
function roomFor(
  edge: EdgeView,
  { width, height }: Size,
  isUpright: boolean,
  between: number,
  lines: number,
): Size {
  const marks = lengthOfMark(edge.tailEndStyle) + lengthOfMark(edge.headEndStyle) + MARK_GAP - between
  const least = Math.max(marks, LINE_GAP * Math.min(lines - FEW_LINES, MOST_LINES))
  if (least <= (isUpright ? height : width)) return { width, height }
  return isUpright ? { width: width || 1, height: least } : { width: least, height: height || 1 }
}
