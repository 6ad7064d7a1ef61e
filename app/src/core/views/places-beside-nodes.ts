import { rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import type { NodeView } from './node-view.js'
import type { NodeLabelView } from './parasitic-views.js'
import { type Choice, choiceOf, steps } from './places-beside-lines.js'
import { nowhere } from './reaches.js'

/** What stays free between texts of a node. */
const GAP = 2

/** The same between a text and the middle of its node: lines may leave the node there. */
const NODE_GAP = 4

/** How far texts give way when lines run through all quarters, and in which steps. */
const FARTHEST = 48
const STEP = 8

/** How far beyond a border readers look for what belongs to a node there, and what stays free beside a line on this way. */
const RAY = 80
const RAY_GAP = 3

/** Which quarter around a node a text takes: its own one, or that beside, opposite or across. */
type Turn = readonly [x: 1 | -1, y: 1 | -1]

const turns: Turn[] = [1, -1].flatMap(x => [1, -1].map(y => [x, y] as Turn))

/**
 * Where the texts of a node may stand together: in their usual quarters, else in others, the nearest ones first. On the
 * border of a container they rather stand straight beyond their node, or beside the line that leaves it there.
 */
export function placesBesideNode(node: NodeView, texts: NodeLabelView[]): Choice<Rect[]>[] {
  const outside = stepOutside(node)
  const way = outside ?? stepInside(node) ?? [0, 0]
  const isUsual = ([x, y]: Turn) => !(way[0] && x < 0) && !(way[1] && y < 0)
  const stepsAway = (away: number): [number, number][] =>
    way[0]
      ? [[0, away]]
      : away > 0 && way[1]
        ? [
            [away, 0],
            [0, away],
          ]
        : [[away, 0]]
  const placesIn = (turns: Turn[]) =>
    steps(FARTHEST, STEP).flatMap(away =>
      stepsAway(away).flatMap(step => turns.map(turn => placeInQuarter(node, texts, turn, step))),
    )
  const [first, ...usual] = placesIn(turns.filter(isUsual))
  const beyond = outside
    ? steps(FARTHEST, STEP).flatMap(away =>
        [0, -1, 1].map(side => placeBeyond(node, texts, outside, side, away)),
      )
    : []
  const places = [first, ...beyond, ...usual]
  const inSight = [places, placesIn(turns)].map(places => places.filter(isInSight))
  const best = [...inSight, places].find(places => places.length > 0)!
  return [best.slice(0, 1), best.slice(1)].map(places => {
    const reach = nowhere()
    for (const place of places.flat()) reach.union(place)
    reach.expand(2 * GAP)
    return choiceOf(places, reach)
  })
}

/** From a node on the border of its container straight away: texts beside this are read as its own. */
export function rayFrom(node: NodeView): Point[] {
  const way = stepOutside(node)
  const { x, y } = node.getCenter()
  return way ? [new Point(x, y), new Point(x + RAY * way[0], y + RAY * way[1])] : []
}

/** The first part of the line that leaves the container there, or of one that would lead straight away. */
function lineFrom(node: NodeView): Point[] {
  const [right, down] = stepOutside(node)!
  const leavesThere = ([from, to]: Point[]) => to && (to.x - from.x) * right + (to.y - from.y) * down > 0
  const parts = (node.getDiagram()?.edgesAt(node) ?? []).map(({ tail, points: { points } }) =>
    tail === node ? points.slice(0, 2) : points.slice(-2).reverse(),
  )
  return parts.find(leavesThere) ?? rayFrom(node)
}

/** How far the line from a node runs beside its middle at most, on one side and between two distances from the border. */
function lineAside(node: NodeView, isLevel: boolean, side: number, near: number, far: number): number {
  const { x, y } = node.getCenter()
  const [from, to] = lineFrom(node)
  const [along, across] = isLevel ? [to.x - from.x, to.y - from.y] : [to.y - from.y, to.x - from.x]
  const start = isLevel ? from.y - y : from.x - x
  const places = [near, far].map(each => start + across * Math.min(1, each / (Math.abs(along) || 1)))
  return side * Math.max(...places.map(place => side * place))
}

/** Below each other, straight in the way that leads out of the container, or on one side of the line there. */
function placeBeyond(
  node: NodeView,
  texts: NodeLabelView[],
  [wayX, wayY]: [number, number],
  side: number,
  away: number,
): Rect[] {
  const width = Math.max(...texts.map(text => text.width))
  const height = texts.reduce((sum, text) => sum + text.height + GAP, -GAP)
  const { x, y } = node.getCenter()
  const near = NODE_GAP + away
  const line = side && lineAside(node, wayX !== 0, side, near, near + (wayX ? width : height))
  const shift = (way: number, half: number, size: number) =>
    way ? way * (half + near + size / 2) : line + side * (RAY_GAP + size / 2)
  const middle = x + shift(wayX, node.width / 2, width)
  let top = Math.round(y + shift(wayY, node.height / 2, height) - height / 2)
  return texts.map(text => {
    const left = Math.round(middle - ((wayX || side) * (width - text.width) + text.width) / 2)
    const place = new Rect(left, top, left + text.width, top + text.height)
    top = place.y2 + GAP
    return place
  })
}

/** Nobody can scroll to what lies left of zero or above it. */
const isInSight = (places: Rect[]) => places.every(({ x1, y1 }) => x1 >= 0 && y1 >= 0)

function placeInQuarter(node: NodeView, texts: NodeLabelView[], turn: Turn, away: [number, number]): Rect[] {
  const places = new Map<unknown, Rect>()
  for (const view of node.subViews) {
    if (!view.visible) continue
    const isMeant = texts.includes(view as NodeLabelView)
    const place = isMeant
      ? placeBeside(view as NodeLabelView, node, [...places.values()], turn, away)
      : view.getBoundingBox()
    places.set(view, place)
  }
  return texts.map(text => places.get(text)!)
}

/**
 * A place for a text wholly in the quarter around the middle of its node where it was made to stand, or in another one. At
 * a node on the border of its container, that is the quarter outside; at one that leans on it from inside, the quarter
 * within. Texts above each other keep apart.
 */
export function placeBeside(
  { width, height, alpha, distance }: NodeLabelView,
  node: NodeView,
  others: Rect[],
  [turnX, turnY]: Turn = [1, 1],
  [awayX, awayY] = [0, 0],
): Rect {
  const { x, y } = node.getCenter()
  let [right, down] = [Math.cos(alpha) * distance, -Math.sin(alpha) * distance]
  const outside = stepOutside(node)
  const [wayX, wayY] = outside ?? stepInside(node) ?? [0, 0]
  if (right * wayX < 0) right = -right
  if (down * wayY < 0) [right, down] = [outside ? -right : right, -down] // outside, two texts keep to two quarters
  right *= turnX
  down *= turnY
  const shift = (offset: number, size: number, gap: number, away: number) =>
    Math.abs(offset) < 1 ? 0 : Math.sign(offset) * (Math.max(Math.abs(offset), size / 2 + gap) + away)
  const left = Math.round(x + shift(right, width, NODE_GAP, awayX) - width / 2)
  const top = Math.round(y + shift(down, height, outside ? node.height / 2 : NODE_GAP, awayY) - height / 2)
  const place = new Rect(left, top, left + width, top + height)
  for (const { y1, y2 } of others.filter(other => rectInRect(other, place))) {
    place.y1 = down < 0 ? y1 - GAP - height : y2 + GAP
    place.y2 = place.y1 + height
  }
  return place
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
