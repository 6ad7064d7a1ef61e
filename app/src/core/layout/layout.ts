import { greatest } from '../extremes.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { type Level, Nesting, type Size } from '../views/nesting.js'
import type { Bands, NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'
import { type Course, leadEdges } from '../ways/ways.js'
import { spread, widen } from './bands.js'
import { turnToEnds } from './border-nodes.js'
import { type Ranks, rank, type Settings, shift } from './ranks.js'

const LAYOUT_MARGIN_LEFT = 20
const LAYOUT_MARGIN_TOP = 20
const NODE_SEPARATION = 30
const EDGE_SEPARATION = 30
const RANK_SEPARATION = 30

/** What a container keeps free around its contents, below its own texts. */
const CONTAINER_PADDING = 20
/** The same for a frame that lies across others. */
const FRAME_PADDING = 12

/** Diagram pixels between neighbours in a rank, between lines, and between ranks. */
export interface Separations {
  node?: number
  edge?: number
  rank?: number
}

/**
 * Places nodes in ranks, those first that edges point at. What lies in a container is laid out there, and the container
 * counts as one node outside.
 */
export function layout(
  views: View[],
  direction: string,
  separations?: Separations | null,
  edgeLineStyle?: number | null,
  lanes?: Bands | null,
): void {
  const nesting = new Nesting(views, lanes)
  const edges = views.filter(view => view instanceof EdgeView).filter(({ tail, head }) => tail && head)
  const ranks = new Map<NodeView | null, Ranks>()
  const courses = new Map<EdgeView, Course>()
  const settings = {
    rankdir: direction,
    nodesep: separations?.node ?? NODE_SEPARATION,
    edgesep: separations?.edge ?? EDGE_SEPARATION,
    ranksep: separations?.rank ?? RANK_SEPARATION,
  }

  /** Finds out how the contents of a container lie, and gives it the size for them. */
  function arrange(container: NodeView | null): void {
    const level = nesting.levels.get(container)
    if (!level) return
    for (const node of level.nodes) arrange(node)
    const bands = container ? container.getBands() : lanes
    const found = rank(level, { ...settings, ...directionOf(bands, level) }, nesting, ranks)
    ranks.set(container, found)
    const size = bands ? spread(bands, found, level.links, nesting.holders.bandOf, CONTAINER_PADDING) : null
    if (!container) return
    const before = { width: container.width, height: container.height }
    const width = Math.max(container.minWidth, size?.width ?? found.width + 2 * CONTAINER_PADDING)
    const height = Math.max(
      container.minHeight,
      size?.height ?? container.minHeight + found.height + 2 * CONTAINER_PADDING,
    )
    widen(
      container,
      bands?.areUpright === false ? 'height' : 'width',
      bands?.areUpright === false ? height : width,
      bands?.views,
    )
    Object.assign(container, { width, height })
    stretchBorder(container, nesting.carried.get(container) ?? [], before)
  }

  /** Moves the contents of a container to their places, from the upper left corner that they begin at. */
  function place(container: NodeView | null, x: number, y: number): void {
    const found = ranks.get(container)
    for (const [node, middle] of found?.places ?? []) {
      const [left, top] = [x + middle.x - node.width / 2, y + middle.y - node.height / 2]
      const [dx, dy] = [left - node.left, top - node.top]
      for (const each of [node, ...(nesting.carried.get(node) ?? [])]) each.move(null, dx, dy)
      if (node.getBands()) place(node, left, top)
      else place(node, left + CONTAINER_PADDING, top + node.minHeight + CONTAINER_PADDING)
    }
    for (const [edge, course] of found?.courses ?? []) {
      shift(course, { x, y })
      courses.set(edge, course)
    }
  }

  arrange(null)
  place(null, 0, 0)
  if (turnToEnds(nesting, edges)) {
    arrange(null)
    place(null, 0, 0)
  }
  for (const [frame, inside] of nesting.holders.surrounded)
    surround(
      frame,
      inside.map(node => nesting.reachOf(node)),
    )
  const { x1, y1 } = nesting.getReach()
  const [dx, dy] = [LAYOUT_MARGIN_LEFT - x1, LAYOUT_MARGIN_TOP - y1]
  for (const node of nesting.nodes) node.move(null, dx, dy)
  for (const course of courses.values()) shift(course, { x: dx, y: dy })
  leadEdges(edges, nesting, courses, edgeLineStyle ?? EdgeView.LS_CURVE)
  moveOntoSheet(nesting.nodes, edges)
}

/** Lines may have found their ways left of all nodes or above them. Loops have room in the margin. */
function moveOntoSheet(nodes: NodeView[], edges: EdgeView[]): void {
  const spots = edges.flatMap(edge => (edge.tail === edge.head ? [] : edge.getCourse()))
  const dx = Math.max(0, greatest(spots.map(({ x }) => LAYOUT_MARGIN_LEFT - x)))
  const dy = Math.max(0, greatest(spots.map(({ y }) => LAYOUT_MARGIN_TOP - y)))
  for (const view of [...nodes, ...edges]) view.move(null, Math.ceil(dx), Math.ceil(dy))
}

/** What flows runs along the bands. Where only nodes with bands are joined, such as pools, they stand beside each other. */
function directionOf(bands: Bands | null | undefined, { links }: Level): Partial<Settings> {
  if (bands) return { rankdir: bands.areUpright ? 'BT' : 'RL' }
  const divided = links.flatMap(({ from, to }) => [from.getBands(), to.getBands()])
  if (divided.length === 0 || !divided.every(Boolean)) return {}
  return { rankdir: divided[0]!.areUpright ? 'RL' : 'BT', keepsOrder: true }
}

/** Keeps what sits on the border of a container there when that gets another size. */
function stretchBorder(container: NodeView, carried: NodeView[], before: Size): void {
  for (const node of carried) {
    const { x, y } = node.getCenter()
    const part = { x: (x - container.left) / before.width, y: (y - container.top) / before.height }
    node.move(null, part.x * (container.width - before.width), part.y * (container.height - before.height))
  }
}

/** Puts a frame around some areas, below its own texts. */
function surround(frame: NodeView, areas: Rect[]): void {
  const title = Math.max(0, ...textsIn(frame).map(text => text.y2 - frame.top))
  const [box, ...others] = areas
  for (const each of others) box.union(each)
  box.expand(FRAME_PADDING)
  frame.move(null, box.x1 - frame.left, box.y1 - title - frame.top)
  frame.width = box.getWidth()
  frame.height = box.getHeight() + title
}
