import { distance } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Points } from '../graphics/points.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import type { Nesting } from '../views/nesting.js'
import type { View } from '../views/view.js'
import { leadAround, lengthOf, middleOf, tight } from './detours.js'
import { fanOut } from './fan-out.js'
import { straighten } from './led-lines.js'
import { chooseLoop } from './loops.js'
import { Obstacles } from './obstacles.js'
import { Track } from './tracks.js'
import { Traffic } from './traffic.js'

/** From the border of the node at the tail to that at the head, with the room for texts on the way. */
export interface Course {
  points: Point[]
  /** The same way with bends between the ranks only: it never leads beside the middle of a node. */
  bends: Point[]
  room: Rect
}

/** With more views, lines no longer look for ways around others: that would take too long. */
const MOST_VIEWS = 1000

/** How far beside another line one may run between the same places. */
const PASSING = [24, -24, 48, -48]

/** A way between two ranks may be so much longer than the straight one; then another is looked for. */
const RANK_FAR = 1.5
const RANK_DETOUR = 24

/** So far around a place where two lines would run together, another way is looked for, and so often. */
const SHARED_PLACE = 12
const MOST_DETOURS = 4

/**
 * Leads all edges after their nodes have found their places. Those between containers come first, for others keep clear
 * of them, and those to the middle of another line last.
 */
export function leadEdges(
  edges: EdgeView[],
  nesting: Nesting,
  courses: Map<EdgeView, Course>,
  lineStyle: number,
): void {
  const isContainer = (end: View | null) => nesting.levels.has(end as never)
  const isBetween = ({ tail, head }: EdgeView) => isContainer(tail) && isContainer(head)
  const isOnEdge = ({ tail, head }: EdgeView) => tail instanceof EdgeView || head instanceof EdgeView
  const turn = (edge: EdgeView) => (isBetween(edge) ? 0 : isOnEdge(edge) ? 2 : 1)
  const rooms = new Map([...courses].map(([edge, { room }]) => [edge, room]))
  const roomsBeside = (edge: EdgeView) =>
    [...rooms].flatMap(([other, room]) => (other !== edge && room.getWidth() > 0 ? room : []))
  const obstacles = nesting.nodes.length + edges.length > MOST_VIEWS ? null : new Obstacles(nesting)
  const obstaclesOf = new Map<EdgeView, Rect[]>()
  const others: Others = { tracks: [], bends: [] }
  const loops: EdgeView[] = []
  for (const edge of edges.sort((a, b) => turn(a) - turn(b))) {
    edge.lineStyle = lineStyle
    edge.points.points = [] // an edge from a node to itself finds its own loop
    if (edge.tail === edge.head) {
      loops.push(edge)
      continue
    }
    const { points = [], bends = [] } = courses.get(edge) ?? {}
    const areNeighbours = nesting.areNeighbours(edge)
    const hasRoom = areNeighbours && courses.has(edge)
    const inTheWay = obstacles?.inTheWayOf(edge) ?? []
    obstaclesOf.set(edge, inTheWay)
    const ways = [points.slice(1, -1), tight(edge, bends)]
    if (!hasRoom) ways.unshift([])
    lead(
      edge,
      ways,
      hasRoom,
      isBetween(edge) || areNeighbours ? inTheWay : [...inTheWay, ...roomsBeside(edge)],
      others,
    )
    if (obstacles) others.tracks.push(new Track(edge.getCourse()))
    if (isBetween(edge)) rooms.set(edge, Object.assign(new Points(), { points }).getBoundingRect())
  }
  if (obstacles && (lineStyle === EdgeView.LS_CURVE || lineStyle === EdgeView.LS_OBLIQUE)) fanOut(obstaclesOf)
  if (!obstacles) return
  const led = [...obstaclesOf.keys()]
  for (const edge of led) edge.recalcPoints(null)
  const roomsOf = new Map(led.map(edge => [edge, obstacles.roomsKeptClear(obstaclesOf.get(edge)!)]))
  new Traffic(
    led,
    () => nesting,
    edge => roomsOf.get(edge)!,
    true,
  ).clear(led)
  for (const loop of loops) {
    const beside = edges.filter(({ tail, head }) => tail === loop.tail || head === loop.tail)
    loop.lineStyle = EdgeView.LS_RECTILINEAR
    straighten(loop)
    chooseLoop(
      loop,
      loops.filter(other => other !== loop && other.tail === loop.tail),
      beside,
      obstacles.inTheWayOf(loop),
      ({ points }) => points.points.every(({ x, y }) => x >= 0 && y >= 0),
    )
  }
}

/** The lines that have their ways already, and where they go around corners. */
interface Others {
  tracks: Track[]
  bends: Point[]
}

/**
 * Lets an edge run by the first of the ways that crosses nothing and isn't another line's, else around the obstacles. Ways
 * with room of their own needn't be compared with others.
 */
function lead(edge: EdgeView, ways: Point[][], hasRoom: boolean, obstacles: Rect[], others: Others): void {
  const [from, to] = [middleOf(edge.tail!), middleOf(edge.head!)]
  const follow = (points: Point[]) => {
    edge.points.points = [from, ...points, to]
    if (edge.isRectilinear()) edge.recalcPoints(null)
    return new Track(edge.getCourse())
  }
  const isClear = (points: Point[]) => !follow(points).meets(obstacles)
  const isShort = (points: Point[]) =>
    lengthOf([from, ...points, to]) <= RANK_FAR * distance(from, to) + RANK_DETOUR
  const short = ways.filter(isShort)
  if (hasRoom && short.some(isClear)) return
  if (short.length < ways.length) short.unshift([])
  const clear = [...short, ...aside(from, to), ...ways].filter(isClear)
  if (clear.some(points => !follow(points).findShared(others.tracks))) return

  let first = clear.length > 0 ? [from, ...clear[0], to] : null
  const boxes = [...obstacles]
  for (let turn = 0; turn < MOST_DETOURS; turn++) {
    if (!leadAround(edge, boxes, { bends: others.bends })) break
    if (edge.isRectilinear()) edge.recalcPoints(null)
    const { points } = edge.points
    const shared = new Track(edge.getCourse()).findShared(others.tracks)
    if (!shared) {
      others.bends.push(...points.slice(1, -1))
      return
    }
    first ??= points
    boxes.push(
      new Rect(
        shared.x - SHARED_PLACE,
        shared.y - SHARED_PLACE,
        shared.x + SHARED_PLACE,
        shared.y + SHARED_PLACE,
      ),
    )
  }
  if (first) edge.points.points = first
}

/** Ways that pass the straight one at both sides. */
function aside(from: Point, to: Point): Point[][] {
  const [right, down] = [to.x - from.x, to.y - from.y]
  const length = Math.hypot(right, down) || 1
  const [x, y] = [(from.x + to.x) / 2, (from.y + to.y) / 2]
  return PASSING.map(step => [new Point(x + (step * down) / length, y - (step * right) / length)])
}
