// Where the texts beside lines and nodes stand until somebody moves them.
import { distance, normalizeRect, rectInRect } from '../graphics/coord.js'
import type { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from './edge-view.js'
import type { NodeView } from './node-view.js'
import { EdgeLabelView, EdgeParasiticView, NodeLabelView } from './parasitic-views.js'
import { LINE_GAP, type Places, placesBeside } from './places-beside-lines.js'
import { Surroundings } from './surroundings.js'
import type { View } from './view.js'
import { textsIn } from './written-texts.js'

/** What stays free between texts of a node. */
const GAP = 2

/** The same between a text and the middle of its node: lines may leave the node there. */
const NODE_GAP = 4

/** The largest marks at the ends of lines are triangles. */
const MARK_LENGTH = 20
const MARK_WIDTH = 12

/** With more lines at one node there is no room for texts to get out of each other's way. */
const CROWD = 24

/**
 * Puts each text beside its line, whichever way that runs, nearer to it than to any other, and where it touches neither
 * the nodes at the ends, nor their other lines, nor texts of these, nor the border of a container. One that somebody has
 * moved stays.
 */
export function placeEdgeLabels(edge: EdgeView): void {
  const texts = (edge.subViews as EdgeLabelView[]).filter(
    view => view.visible && isFree(view, edge) && !view.isPlaced(),
  )
  if (texts.length === 0 || edge.points.count() < 2) return
  const diagram = edge.getDiagram()
  const neighbours = edgesBeside(edge, view => diagram?.edgesAt(view) ?? [])
  const containers = containersAround(edge)
  const surroundings = new Surroundings(
    [edge.getCourse()],
    neighbours.filter(each => !liesOn(each, edge)).map(each => each.getCourse()),
    containers.map(each => each.getBorder()),
    boxesAround(edge, neighbours, containers),
  )
  const isInMiddle = ({ edgePosition }: EdgeLabelView) => Number(edgePosition === EdgeParasiticView.EP_MIDDLE)
  for (const text of texts.sort((a, b) => isInMiddle(a) - isInMiddle(b))) {
    const place = findPlace(text, placesBeside(edge, text), surroundings, edge.getMarkWidth(text))
    text.left = place.x1
    text.top = place.y1
    surroundings.boxes.push(place)
  }
}

/** Whether two lines can't be told apart. */
function liesOn(a: EdgeView, b: EdgeView): boolean {
  if (!(a.tail === b.tail && a.head === b.head) && !(a.tail === b.head && a.head === b.tail)) return false
  const points = a.tail === b.tail ? a.points.points : a.points.points.toReversed()
  return points.length === b.points.count() && points.every((p, i) => distance(p, b.points.points[i]) < 3)
}

/** With so many numbers to look at for each place, it pays to sort out first what lies far away. */
const MANY = 400

/** Where texts stand for which there was no good place at once, and what that followed from: looking again takes long. */
const found = new WeakMap<EdgeLabelView, { place: Rect; reasons: number[] }>()

/** The first place that nothing speaks against; else the one with the least against it. */
function findPlace(
  text: EdgeLabelView,
  { best, others, reach }: Places,
  surroundings: Surroundings,
  markWidth: number,
): Rect {
  let place = best[0]
  let least = Infinity
  const isGood = (each: Rect, around: Surroundings) => {
    const cost = around.costOf(each, markWidth, least)
    if (cost < least) [place, least] = [each, cost]
    return cost === 0
  }
  if (best.some(each => isGood(each, surroundings))) return place
  const reasons = surroundings.list()
  reasons.push(markWidth, text.width, text.height, text.alpha)
  const last = found.get(text)
  if (last && isSame(last.reasons, reasons)) return last.place.copy()
  const near = reasons.length > MANY ? surroundings.within(reach) : surroundings
  for (const each of others) if (isGood(each, near)) break
  found.set(text, { place: place.copy(), reasons })
  return place
}

function isSame(a: number[], b: number[]): boolean {
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false
  return a.length === b.length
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
  for (const end of [edge, ...endsBeside(edge)]) {
    const edges = edgesAt(end)
    if (edges.length <= CROWD) for (const each of edges) found.add(each)
    if (end instanceof EdgeView) found.add(end)
  }
  found.delete(edge)
  return [...found]
}

const endsBeside = ({ tail, head }: EdgeView): View[] => [...rowOf(tail), ...rowOf(head)]

/** Lines to a node run beside those to its ports, and to others on its border. */
function rowOf(end: View | null): View[] {
  if (!end) return []
  const sits = (view: View) => !(view instanceof EdgeView) && stepOutside(view as NodeView) !== null
  const owner = end.containerView && sits(end) ? end.containerView : end
  const { containedViews } = owner
  if (containedViews.length === 0 || containedViews.length > CROWD) return end.getRow()
  return [...new Set([...end.getRow(), owner, ...containedViews.filter(sits)])]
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
  const boxes: Rect[] = []
  const known = new Set<View | null>(containers)
  const add = (end: View | null) => {
    if (known.has(end)) return
    known.add(end)
    if (!end || end instanceof EdgeView) return
    boxes.push(end.getBoundingBox())
    if (originalsOf(end).length === 0) return
    for (const text of end.subViews) {
      if (text instanceof NodeLabelView && text.visible) boxes.push(text.getBoundingBox())
    }
  }
  for (const end of endsBeside(edge)) add(end)
  for (const container of containers) boxes.push(...textsIn(container))
  for (const each of [edge, ...neighbours]) {
    add(each.tail)
    add(each.head)
    // Of two texts that could give way, that of the later edge does.
    const stays = each._id < edge._id
    for (const view of each.subViews) {
      if (view.visible && (stays || !isFree(view, each))) boxes.push(view.getBoundingBox())
    }
  }
  for (const { points, tailEndStyle, headEndStyle } of neighbours) {
    if (tailEndStyle !== EdgeView.ES_FLAT) boxes.push(...endMark(points.points))
    if (headEndStyle !== EdgeView.ES_FLAT) boxes.push(...endMark(points.points.toReversed()))
  }
  return boxes
}

/** All that the edge or one of its ends lies in. */
function containersAround(edge: EdgeView): View[] {
  const found = new Set<View>()
  for (const end of [edge, ...endsBeside(edge)]) {
    for (let outer = end.containerView; outer && !found.has(outer); outer = outer.containerView) {
      found.add(outer)
    }
  }
  return [...found]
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
