import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { GAP, NODE_GAP, placeOfText, type Turn } from '../views/free-labels.js'
import type { NodeView } from '../views/node-view.js'
import { stepInside, stepOutside } from '../views/on-border.js'
import type { NodeLabelView } from '../views/parasitic-views.js'
import { nowhere } from '../views/reaches.js'
import { type Choice, choiceOf, steps } from './places-beside-lines.js'

/** How far texts give way when lines run through all quarters, and in which steps. */
const FARTHEST = 48
const STEP = 8

/** How far beyond a border readers look for what belongs to a node there, and what stays free beside a line on this way. */
const RAY = 80
const RAY_GAP = 3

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
      ? placeOfText(view as NodeLabelView, node, [...places.values()], turn, away)
      : view.getBoundingBox()
    places.set(view, place)
  }
  return texts.map(text => places.get(text)!)
}
