import { type Bands, spread } from './bands.js'
import { lead } from './detours.js'
import { Point } from './graphics/point.js'
import { Points } from './graphics/points.js'
import type { Rect } from './graphics/rect.js'
import { Nesting } from './nesting.js'
import { type Course, MANY_NODES, type Ranks, rank } from './ranks.js'
import { EdgeView } from './views/edge-view.js'
import type { NodeView } from './views/node-view.js'
import type { View } from './views/view.js'

const LAYOUT_MARGIN_LEFT = 20
const LAYOUT_MARGIN_TOP = 20
const NODE_SEPARATION = 30
const EDGE_SEPARATION = 30
const RANK_SEPARATION = 30

/** What a container keeps free around its contents, below its own texts. */
const CONTAINER_PADDING = 20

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
    const found = rank(level, bands ? { ...settings, rankdir: bands.areUpright ? 'BT' : 'RL' } : settings)
    ranks.set(container, found)
    if (bands) Object.assign(container ?? {}, spread(bands, found, nesting.bandOf, CONTAINER_PADDING))
    if (!container || bands) return
    const wider = Math.max(container.minWidth, found.width + 2 * CONTAINER_PADDING) - container.width
    container.traverse(part => (part.width += wider)) // so far lines have to know where its texts are
    container.height = container.minHeight + found.height + 2 * CONTAINER_PADDING
  }

  /** Moves the contents of a container to their places, from the upper left corner that they begin at. */
  function place(container: NodeView | null, x: number, y: number): void {
    const found = ranks.get(container)
    for (const [node, middle] of found?.middles ?? []) {
      const [left, top] = [x + middle.x - node.width / 2, y + middle.y - node.height / 2]
      const [dx, dy] = [left - node.left, top - node.top]
      for (const each of [node, ...(nesting.carried.get(node) ?? [])]) each.move(null, dx, dy)
      if (node.getBands()) place(node, left, top)
      else place(node, left + CONTAINER_PADDING, top + node.minHeight + CONTAINER_PADDING)
    }
    for (const [edge, course] of found?.courses ?? []) {
      // As the middles of boxes are rounded: a line straight down stays straight.
      for (const point of course.points) point.setPoint(Math.floor(point.x + x), Math.floor(point.y + y))
      course.room.add(new Point(x, y))
      courses.set(edge, course)
    }
  }

  arrange(null)
  place(null, LAYOUT_MARGIN_LEFT, LAYOUT_MARGIN_TOP)
  leadEdges(views, nesting, courses, edgeLineStyle ?? EdgeView.LS_CURVE)
}

/** Lines between containers come first, for others keep clear of them, and those to the middle of another line last. */
function leadEdges(views: View[], nesting: Nesting, courses: Map<EdgeView, Course>, lineStyle: number): void {
  const isContainer = (end: View | null) => nesting.levels.has(end as NodeView)
  const isBetween = ({ tail, head }: EdgeView) => isContainer(tail) && isContainer(head)
  const isOnEdge = ({ tail, head }: EdgeView) => tail instanceof EdgeView || head instanceof EdgeView
  const turn = (edge: EdgeView) => (isBetween(edge) ? 0 : isOnEdge(edge) ? 2 : 1)
  const edges = views.filter(view => view instanceof EdgeView).filter(({ tail, head }) => tail && head)
  const taken = [...courses.values()].map(({ room }) => room).filter(room => room.getWidth() > 0)
  for (const edge of edges.sort((a, b) => turn(a) - turn(b))) {
    edge.lineStyle = lineStyle
    edge.points.points = [] // an edge from a node to itself finds its own loop
    if (edge.tail === edge.head) continue
    const points = courses.get(edge)?.points ?? []
    const obstacles: Rect[] = []
    if (views.length < MANY_NODES && !isBetween(edge)) {
      obstacles.push(...nesting.obstaclesFor(edge), ...(nesting.areNeighbours(edge) ? [] : taken))
    }
    lead(edge, points.slice(1, -1), obstacles)
    if (isBetween(edge)) taken.push(Object.assign(new Points(), { points }).getBoundingRect())
  }
}
