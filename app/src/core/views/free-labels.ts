// Where the texts beside lines and nodes stand until somebody moves them.
import { isClear } from '../free-space.js'
import { distance, normalizeRect, ptInRect2, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from './edge-view.js'
import type { NodeView } from './node-view.js'
import { EdgeLabelView, EdgeParasiticView, findAnchor, NodeLabelView } from './parasitic-views.js'
import type { View } from './view.js'

/** What stays free between a text and its own line, the box where the line ends, and everything else. */
const LINE_GAP = 8
const END_GAP = 8
const GAP = 2

/** The same between a text and the middle of its node: lines may leave the node there. */
const NODE_GAP = 4

/** The largest marks at the ends of lines are triangles. */
const MARK_LENGTH = 20
const MARK_WIDTH = 12

/** With more lines at one node there is no room for texts to get out of each other's way. */
const CROWD = 24

/** How a text gives way: so far along the line, and so far away from it. The nearest places come first. */
const detours = steps(120)
  .flatMap(along => steps(80).map(away => ({ along, away })))
  .toSorted((a, b) => a.along + 1.5 * a.away - (b.along + 1.5 * b.away))

function steps(end: number): number[] {
  return Array.from({ length: end / 4 + 1 }, (_, i) => 4 * i)
}

/**
 * Puts each text wholly on its side of the line, whichever way that runs, and where it touches neither the nodes at the
 * ends, nor their other lines, nor texts of these, nor the border of a container. One that somebody has moved stays.
 */
export function placeEdgeLabels(edge: EdgeView): void {
  const texts = (edge.subViews as EdgeLabelView[]).filter(
    view => view.visible && isFree(view, edge) && !view.isPlaced(),
  )
  if (texts.length === 0 || edge.points.count() < 2) return
  const diagram = edge.getDiagram()
  const neighbours = edgesBeside(edge, view => diagram?.edgesAt(view) ?? [])
  const containers = containersAround(edge)
  const lines = [...[edge, ...neighbours].map(each => each.getCourse()), ...containers.map(borderOf)]
  const boxes = boxesAround(edge, neighbours, containers)
  const isInMiddle = ({ edgePosition }: EdgeLabelView) => Number(edgePosition === EdgeParasiticView.EP_MIDDLE)
  for (const text of texts.sort((a, b) => isInMiddle(a) - isInMiddle(b))) {
    const box = findPlace(text, edge, each => {
      const width = GAP + edge.getMarkWidth(text)
      return isClear(new Rect(each.x1 - width, each.y1 - GAP, each.x2 + width, each.y2 + GAP), boxes, lines)
    })
    text.left = box.x1
    text.top = box.y1
    boxes.push(box)
  }
}

/** What the texts of an edge need between its ends, where it runs up or down, or else sideways. */
export function roomForTexts(edge: EdgeView, isUpright: boolean): { width: number; height: number } {
  const texts = edge.subViews.filter(view => view.visible && isFree(view, edge)) as EdgeLabelView[]
  const groups = [EdgeParasiticView.EP_TAIL, EdgeParasiticView.EP_MIDDLE, EdgeParasiticView.EP_HEAD].map(
    position =>
      [1, -1].map(side => {
        const group = texts.filter(
          ({ edgePosition, alpha }) => edgePosition === position && Math.sin(alpha) * side > 0,
        )
        const width = Math.max(0, ...group.map(text => text.width + LINE_GAP + 2 * edge.getMarkWidth(text)))
        return { width, height: group.reduce((sum, text) => sum + text.height + LINE_GAP, 0) }
      }),
  )
  const along = (size: 'width' | 'height') =>
    groups.reduce((total, sides) => total + Math.max(...sides.map(each => each[size])), 0)
  // The line runs through the middle, so both sides get what one of them needs.
  const across = (size: 'width' | 'height') => 2 * Math.max(...groups.flat().map(each => each[size]))
  return isUpright
    ? { width: across('width'), height: along('height') }
    : { width: along('width'), height: across('height') }
}

/** The other edges that end at the same views, or at each other: their texts share the room there. */
export function edgesBeside(edge: EdgeView, edgesAt: (view: View) => EdgeView[]): EdgeView[] {
  const found = new Set<EdgeView>()
  for (const end of [edge, edge.tail, edge.head]) {
    const edges = end ? edgesAt(end) : []
    if (edges.length <= CROWD) for (const each of edges) found.add(each)
    if (end instanceof EdgeView) found.add(end)
  }
  found.delete(edge)
  return [...found]
}

/**
 * Puts a text wholly into the quarter around the middle of its node where it was made to stand. At a node on the border
 * of its container, that is the quarter outside; at one that leans on it from inside, the quarter within. Texts above each
 * other keep apart.
 */
export function placeNodeLabel(text: NodeLabelView, node: NodeView): void {
  if (!text.visible || !isFree(text, node)) return
  const { width, height, alpha, distance } = text
  const { x, y } = node.getCenter()
  let [right, down] = [Math.cos(alpha) * distance, -Math.sin(alpha) * distance]
  const outside = stepOutside(node)
  const [wayX, wayY] = outside ?? stepInside(node) ?? [0, 0]
  if (right * wayX < 0) right = -right
  if (down * wayY < 0) [right, down] = [outside ? -right : right, -down] // outside, two texts keep to two quarters
  const shift = (offset: number, size: number, gap = NODE_GAP) =>
    Math.abs(offset) < 1 ? 0 : Math.sign(offset) * Math.max(Math.abs(offset), size / 2 + gap)
  text.left = Math.round(x + shift(right, width) - width / 2)
  text.top = Math.round(y + shift(down, height, outside ? node.height / 2 : NODE_GAP) - height / 2)
  for (const other of node.subViews) {
    if (other === text) return
    if (!other.visible || !rectInRect(other.getBoundingBox(), text.getBoundingBox())) continue
    const { y1, y2 } = other.getBoundingBox()
    text.top = down < 0 ? y1 - GAP - height : y2 + GAP
  }
}

/** One step away from the container, for a node that sits on its border or leans on it from outside. */
export function stepOutside(node: NodeView): [x: number, y: number] | null {
  if (!node.containerView) return null
  const { x, y } = node.getCenter()
  const { x1, y1, x2, y2 } = node.getBoundingBox()
  const border = node.containerView.getBoundingBox()
  const isAt = (side: number, ...places: number[]) => places.some(each => Math.abs(each - side) <= 1)
  if (isAt(border.x1, x, x2)) return [-1, 0]
  if (isAt(border.x2, x, x1)) return [1, 0]
  if (isAt(border.y1, y, y2)) return [0, -1]
  return isAt(border.y2, y, y1) ? [0, 1] : null
}

/** One step towards the middle of the container, for a node that leans on its border from inside. */
export function stepInside(node: NodeView): [x: number, y: number] | null {
  if (!node.containerView) return null
  const { x1, y1, x2, y2 } = node.getBoundingBox()
  const border = node.containerView.getBoundingBox()
  const leans = (a: number, b: number) => Math.abs(a - b) <= 1
  const isAtSide = leans(x1, border.x1) || leans(x2, border.x2)
  if (!isAtSide && !leans(y1, border.y1) && !leans(y2, border.y2)) return null
  const middle = border.getCenter()
  return [x1 < middle.x ? 1 : -1, isAtSide ? 0 : y1 < middle.y ? 1 : -1]
}

/** The texts that the views of a class are made with. */
const originals = new WeakMap<Function, EdgeLabelView[]>()

function originalsOf(owner: View): EdgeLabelView[] {
  let texts = originals.get(owner.constructor)
  if (!texts) {
    const untouched: View = Reflect.construct(owner.constructor, [])
    originals.set(owner.constructor, (texts = untouched.subViews.filter(isText) as EdgeLabelView[]))
  }
  return texts
}

const isText = (view: View) => view instanceof EdgeLabelView || view instanceof NodeLabelView

/**
 * Whether nobody has moved the text: it has the angle and the distance that it was made with. One that was made without a
 * distance belongs on the line.
 */
export function isFree(view: View, owner: View): view is EdgeLabelView {
  if (!isText(view)) return false
  const { edgePosition, alpha, distance } = view as EdgeLabelView
  if (distance === 0) return false
  return originalsOf(owner).some(
    each => each.edgePosition === edgePosition && each.alpha === alpha && each.distance === distance,
  )
}

/** The nodes at the ends of all these edges, and what else stands there and doesn't give way. */
function boxesAround(edge: EdgeView, neighbours: EdgeView[], containers: View[]): Rect[] {
  const views = new Set<View | null>()
  for (const each of [edge, ...neighbours]) {
    views.add(each.tail).add(each.head)
    // Of two texts that could give way, that of the later edge does.
    const stays = (view: View) => each._id < edge._id || !isFree(view, each)
    for (const view of each.subViews) if (view.visible && stays(view)) views.add(view)
  }
  const boxes = neighbours.flatMap(({ points: { points }, tailEndStyle, headEndStyle }) => [
    ...(tailEndStyle === EdgeView.ES_FLAT ? [] : endMark(points)),
    ...(headEndStyle === EdgeView.ES_FLAT ? [] : endMark(points.toReversed())),
  ])
  for (const view of views) {
    if (view && !(view instanceof EdgeView) && !containers.includes(view)) boxes.push(view.getBoundingBox())
  }
  return boxes
}

/** All that the edge or one of its ends lies in. */
function containersAround(edge: EdgeView): View[] {
  const found = new Set<View>()
  for (const end of [edge, edge.tail, edge.head]) {
    for (let outer = end?.containerView; outer && !found.has(outer); outer = outer.containerView) {
      found.add(outer)
    }
  }
  return [...found]
}

function borderOf(container: View): Point[] {
  const { x1, y1, x2, y2 } = container.getBoundingBox()
  return [new Point(x1, y1), new Point(x2, y1), new Point(x2, y2), new Point(x1, y2), new Point(x1, y1)]
}

/** About where the mark is drawn with which a line begins. */
function endMark([end, next]: Point[]): Rect[] {
  if (!next) return []
  const part = Math.min(1, MARK_LENGTH / (distance(end, next) || 1))
  const [x, y] = [end.x + part * (next.x - end.x), end.y + part * (next.y - end.y)]
  const box = new Rect(end.x, end.y, x, y)
  normalizeRect(box)
  box.expand(MARK_WIDTH / 2)
  return [box]
}

/**
 * The first place that is good enough: from the one beside the line's end or middle outwards; that one if none is. From a
 * bend in the middle, the text goes first to the part of the line with more room for it.
 */
function findPlace(text: EdgeLabelView, edge: EdgeView, isGood: (box: Rect) => boolean): Rect {
  const { edgePosition, width, height } = text
  const course = edge.getCourse()
  const [from, towards] = findAnchor(course, edgePosition) ?? [course[0], course[1]]
  const isMiddle = edgePosition === EdgeParasiticView.EP_MIDDLE
  const next = course.indexOf(towards)
  const ahead = isMiddle ? [from, ...course.slice(next)] : [from, towards]
  const behind = isMiddle ? [from, ...course.slice(0, next).reverse()] : []
  const side = Math.sin(text.alpha) < 0 ? -1 : 1
  const place = (along: number, more: number) => {
    const { x, y, dx, dy } = along < 0 ? backwards(pointOn(behind, -along)) : pointOn(ahead, along)
    const [nx, ny] = [side * dy, -side * dx]
    const away = LINE_GAP + (width * Math.abs(nx) + height * Math.abs(ny)) / 2 + more
    const left = Math.round(x + away * nx - width / 2)
    const top = Math.round(y + away * ny - height / 2)
    return new Rect(left, top, left + width, top + height)
  }
  const end = edge.getEnd(edgePosition !== EdgeParasiticView.EP_HEAD)
  const hasBox = !isMiddle && end && !(end instanceof EdgeView) && !ptInRect2(towards, end.getBoundingBox())
  const { dx, dy } = pointOn(ahead, 0)
  const start = hasBox ? wayOut(place(0, 0), end.getBoundingBox(), dx, dy) : 0
  const first = place(start, 0)
  if (isGood(first)) return first
  if (isMiddle && course.includes(from)) {
    const parts = [towards, course[next - 2]].map(({ x, y }, i) => {
      const [right, down] = [Math.abs(x - from.x), Math.abs(y - from.y)]
      const middle = Math.hypot(right, down) / 2
      return { middle: i === 0 ? middle : -middle, room: middle ** 2 / (right * width + down * height) }
    })
    for (const { middle } of parts.sort((a, b) => b.room - a.room)) {
      const box = place(middle, 0)
      if (isGood(box)) return box
    }
  }
  const farthest = course.reduce((sum, p, i) => (i > 0 ? sum + distance(course[i - 1], p) : 0), 0) / 2
  for (const detour of detours) {
    if (isMiddle && detour.along > farthest) continue
    for (const way of isMiddle ? [1, -1] : [1]) {
      const box = place(start + way * detour.along, detour.away)
      if (isGood(box)) return box
    }
  }
  return first
}

/** What lies so far along a line, around its bends, and which way the line runs there. */
function pointOn(line: Point[], along: number): { x: number; y: number; dx: number; dy: number } {
  let rest = along
  for (let i = 1; ; i++) {
    const [from, to] = [line[i - 1], line[i]]
    const length = distance(from, to)
    if (rest < length || i === line.length - 1) {
      const [dx, dy] = [(to.x - from.x) / (length || 1), (to.y - from.y) / (length || 1)]
      return { x: from.x + rest * dx, y: from.y + rest * dy, dx, dy }
    }
    rest -= length
  }
}

const backwards = ({ x, y, dx, dy }: ReturnType<typeof pointOn>) => ({ x, y, dx: -dx, dy: -dy })

/** How far a text has to go in a direction until it is clear of the node there. */
function wayOut(text: Rect, node: Rect, dx: number, dy: number): number {
  const across = dx < 0 ? text.x2 - node.x1 : node.x2 - text.x1
  const down = dy < 0 ? text.y2 - node.y1 : node.y2 - text.y1
  const nearer = Math.min(
    (across + END_GAP) / (Math.abs(dx) || 1e-9),
    (down + END_GAP) / (Math.abs(dy) || 1e-9),
  )
  return Math.max(0, nearer)
}
