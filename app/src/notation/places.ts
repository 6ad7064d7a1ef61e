// Where quick edits put new nodes.
import { distance, grown, isInside, ptInRect, rectInRect, wayInRect } from '../core/graphics/coord.js'
import { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'
import { EdgeView } from '../core/views/edge-view.js'
import { NodeView } from '../core/views/node-view.js'
import { ParasiticView } from '../core/views/parasitic-views.js'
import { nowhere } from '../core/views/reaches.js'
import type { View } from '../core/views/view.js'
import { textsIn } from '../core/views/written-texts.js'
import { sitsOnBorder } from '../engine/affected-views.js'
import { findAround, framesOf } from '../engine/consequences/consequences.js'
import { sidePoint } from './border.js'
import { currentDiagram } from './picks.js'

/** What nodes below each other keep free. */
export const NODE_GAP = 10

/** What rows keep free that lie behind others, and how many of these are tried. */
const ROW_GAP = 30
const MOST_ROWS = 3

type Size = Pick<NodeView, 'width' | 'height'>

/** Few new nodes are larger. */
export const NEW_SIZE: Size = { width: 60, height: 40 }

/** Hardly any gets larger than this: boxes grow to the right with their names, which may have four words. */
const ROOM: Size = { width: 210, height: 80 }

const placements = {
  above: 'getTopPosition',
  below: 'getBottomPosition',
  left: 'getLeftPosition',
  right: 'getRightPosition',
} as const

export type Side = keyof typeof placements

type Place = Record<'x1' | 'y1' | 'x2' | 'y2', number>

interface Wish {
  /** What is to be added, by the identifier of its creation function; else something like the view. */
  node?: string
  /** How far from the view the first neighbour lies. */
  margin?: number
  /** What the new node lies in, if not on the diagram's ground. */
  container?: View | null
}

/**
 * In line with the neighbours, if they are in sight. What lies there already keeps its place: the new node goes to the
 * nearest free one on the same side of the view, at best where nothing lies between the two.
 */
export function placeBeside(
  view: NodeView,
  side: Side,
  neighbours: NodeView[],
  { node = '', margin, container }: Wish = {},
): Place {
  const own = view.getBoundingBox()
  const diagram = currentDiagram()!
  const kind = app.metamodels.getViewTypeOf(node) ?? view.getClassName()
  const { holders, others } = container
    ? { holders: [container as NodeView], others: [] }
    : findAround(diagram, view, kind)
  const corner = cornerFor(view, holders[0])
  const lanes = (diagram.getBands()?.views ?? []) as NodeView[]
  const lane = lanes.includes(holders[0]) ? holders[0].getBoundingBox() : null
  const beside = neighbours.filter(each => isOnSide(each.getCenter(), own, side))
  const wanted = keepRightOf(corner, app.quickedits[placements[side]](own, beside, margin))
  const size = kind === view.getClassName() ? { width: view.minWidth, height: view.minHeight } : NEW_SIZE
  const isRow = side === 'above' || side === 'below'
  const hasSide = !rectInRect(rowAt(wanted, size, isRow), grown(own, -1)) // not at the edge of the sheet
  const width = side === 'left' && hasSide ? Math.min(ROOM.width, own.x1 - wanted.x1) : ROOM.width
  const room = { ...ROOM, width }
  const taken = [...boxesBeside(view, container, lanes), ...others.map(each => each.getBoundingBox())]
  if (!hasSide) taken.push(own)
  const boxes = [...taken, ...lanes.filter(each => each !== holders[0]).map(each => each.getBoundingBox())]
  const { x, y } = own.getCenter()
  const around = boxes
    .map(({ x1, y1, x2, y2 }) => new Rect(x1 - CLEAR, y1 - CLEAR, x2 + CLEAR, y2 + CLEAR))
    .filter(box => !ptInRect(x, y, box)) // a port lies on the border of one
  const free = [wanted, ...furtherRows(own, wanted, side, taken, room)]
    .flatMap(place => freePlaces(boxes, place, room, isRow))
    .filter(place => keepRightOf(corner, place) === place)
    .filter(place => hasSide || isFree(place, size, [grown(own, NODE_GAP - 1)]))
  const lines = linesAmong(free, room)
  const cost = (place: Place) =>
    (isCrossed(lines, place, NEW_SIZE)
      ? COSTS.crossed
      : isCrossed(lines, place, room)
        ? COSTS.crossedLater
        : 0) +
    (isOpen(own, place, isRow, around) ? 0 : COSTS.behind) +
    (!lane || isInside(new Rect(place.x1, place.y1, place.x1, place.y1), lane) ? 0 : COSTS.astray)
  const best = cheapest(free, ({ x1, y1 }) => Math.abs(x1 - wanted.x1) + Math.abs(y1 - wanted.y1), cost)
  if (!isCrossed(lines, best, NEW_SIZE)) return best
  const aside = NUDGES.map(step => (isRow ? shifted(best, step, 0) : shifted(best, 0, step)))
  const isClear = (place: Place) => keepRightOf(corner, place) === place && !isCrossed(lines, place, NEW_SIZE)
  return aside.find(place => isClear(place) && isFree(place, room, boxes)) ?? best
}

/** How far a node goes out of the row to keep clear of a line. */
const NUDGES = [20, -20, 40, -40, 60, -60]

const isOnSide = ({ x, y }: Point, { x1, y1, x2, y2 }: Rect, side: Side): boolean =>
  ({ above: y < y1, below: y > y2, left: x < x1, right: x > x2 })[side]

/** What a place is worth that is better in that way, in pixels that it may lie further away. */
const COSTS = {
  /** A line runs where the node would be: it would seem to end there, or to begin. */
  crossed: 1000,
  /** Only a long name would reach that. */
  crossedLater: 40,
  /** Something lies between the view and the node, so that the line has to go around it. */
  behind: 500,
  /** The view lies in a lane, and the node would not. */
  astray: 2000,
}

function cheapest(places: Place[], far: (place: Place) => number, cost: (place: Place) => number): Place {
  const sorted = places.map(place => ({ place, far: far(place) })).sort((a, b) => a.far - b.far)
  let [best, least] = [sorted[0].place, Infinity]
  for (const { place, far } of sorted) {
    if (far >= least) break
    const sum = far + cost(place)
    if (sum < least) [best, least] = [place, sum]
  }
  return best
}

/** The same for a place that a command has found by itself. */
export const keepOnGround = (view: View, place: Place): Place => keepRightOf(cornerFor(view), place)

/** Nothing lies left of zero or above it; in a frame or a container, nothing beyond its left side or over its texts. */
function cornerFor(view: View, holder?: NodeView): Point {
  const frames = framesOf(currentDiagram()!)
  const around = holder ?? frames.find(each => isInside(view.getBoundingBox(), each.getBoundingBox()))
  if (!around) return new Point(0, 0)
  const { left, top, minHeight } = around
  const [x, y] = headOfBand(around) ?? [
    0,
    view.containerView === around ? minHeight : Math.max(0, ...textsIn(around).map(({ y2 }) => y2 - top)),
  ]
  return new Point(left + x + NODE_GAP, top + y + NODE_GAP)
}

/** What a pool or a lane takes for its name: its least height is that of its contents. */
function headOfBand(node: NodeView): [x: number, y: number] | null {
  const own = node.getBands()
  const outer = ((node.containerView as NodeView | null) ?? currentDiagram()!).getBands()
  if (own?.header) return own.areUpright ? [0, own.header] : [own.header, 0]
  if (!outer?.views.includes(node)) return null
  return outer.areUpright ? [0, outer.bandHeader] : [outer.bandHeader, 0]
}

/** And below it. */
function keepRightOf({ x, y }: Point, place: Place): Place {
  const [dx, dy] = [Math.max(0, x - place.x1), Math.max(0, y - place.y1)]
  return dx || dy ? shifted(place, dx, dy) : place
}

/** To whole pixels. */
const shifted = ({ x1, y1, x2, y2 }: Place, dx: number, dy: number): Place => ({
  x1: Math.ceil(x1 + dx),
  y1: Math.ceil(y1 + dy),
  x2: Math.ceil(x2 + dx),
  y2: Math.ceil(y2 + dy),
})

/** The lines that may run through a node at any of the places, or at one that keeps clear of a line there. */
function linesAmong(places: Place[], { width, height }: Size): EdgeView[] {
  const area = nowhere()
  for (const { x1, y1 } of places) area.union(new Rect(x1, y1, x1 + width, y1 + height))
  const near = currentDiagram()!.getViewsNear(grown(area, Math.max(...NUDGES)))
  return near.filter((each): each is EdgeView => each instanceof EdgeView && each.visible)
}

function isCrossed(lines: EdgeView[], { x1, y1 }: Place, { width, height }: Size): boolean {
  const node = new Rect(x1, y1, x1 + width, y1 + height)
  const { canvas } = app.diagrams.getEditor()
  return lines.some(line => line.overlapRect(canvas, node))
}

/** Whether a line can run from a view to a place straight, or along the row of either. */
function isOpen(own: Rect, { x1, y1 }: Place, isRow: boolean, boxes: Rect[]): boolean {
  const [from, to] = [own.getCenter(), new Point(x1 + NEW_SIZE.width / 2, y1 + NEW_SIZE.height / 2)]
  const row = isRow
    ? new Point(from.x, y1 > own.y2 ? y1 - ASIDE : y1 + NEW_SIZE.height + ASIDE)
    : new Point(x1 > own.x2 ? x1 - ASIDE : x1 + NEW_SIZE.width + ASIDE, from.y)
  const isClear = (...way: Point[]) => !boxes.some(box => wayInRect(way, box))
  return (
    isClear(from, to) ||
    isClear(from, row, isRow ? new Point(to.x, row.y) : new Point(row.x, to.y)) ||
    isClear(from, isRow ? new Point(to.x, from.y) : new Point(from.x, to.y), to)
  )
}

/** What lines keep free beside a box. */
const CLEAR = 6

/** How far beside a row a line runs along it. */
const ASIDE = 15

/**
 * The other nodes with the names below them, but for what lies around the view; in a container, those in it. The new one's
 * name may be as wide. What keeps beside a line, such as a message, gives way.
 */
function boxesBeside(view: NodeView, container: View | null | undefined, lanes: NodeView[]): Rect[] {
  const own = view.getBoundingBox()
  const nodes = (container?.containedViews ?? currentDiagram()!.ownedViews).filter(
    (each): each is NodeView =>
      each instanceof NodeView && each !== view && !(each instanceof ParasiticView) && !lanes.includes(each),
  )
  const others = nodes.filter(each =>
    container ? !sitsOnBorder(each) : !isInside(own, each.getBoundingBox()),
  )
  return others.map(each => {
    const box = each.getBoundingBox()
    const caption = each.getCaption()
    const overhang = caption ? Math.max(0, box.x1 - caption.x1) : 0
    if (caption) box.union(caption)
    return new Rect(box.x1 - overhang, box.y1, box.x2 + overhang, box.y2)
  })
}

/** Where rows or columns begin that lie behind what takes the room next to the view. */
function furtherRows(own: Rect, wanted: Place, side: Side, boxes: Rect[], { width, height }: Size): Place[] {
  const isRow = side === 'above' || side === 'below'
  const rows: Place[] = []
  let place = shifted(wanted, isRow ? own.x1 - wanted.x1 : 0, isRow ? 0 : own.y1 - wanted.y1)
  while (rows.length < MOST_ROWS) {
    const { x1, y1 } = place
    const area = new Rect(x1, y1, x1 + width, y1 + height)
    const taken = boxes.filter(each => rectInRect(each, area))
    if (taken.length === 0) break
    const [first, ...others] = taken.map(each => each.copy())
    for (const each of others) first.union(each)
    const steps = {
      above: [0, first.y1 - ROW_GAP - height - y1],
      below: [0, first.y2 + ROW_GAP - y1],
      left: [first.x1 - ROW_GAP - width - x1, 0],
      right: [first.x2 + ROW_GAP - x1, 0],
    }
    place = shifted(place, steps[side][0], steps[side][1])
    rows.push(place)
  }
  return rows
}

const rowAt = ({ x1, y1 }: Place, { width, height }: Size, isRow: boolean): Rect =>
  isRow ? new Rect(-Infinity, y1, Infinity, y1 + height) : new Rect(x1, -Infinity, x1 + width, Infinity)

/** Along a row or column. */
function freePlaces(boxes: Rect[], place: Place, { width, height }: Size, isRow: boolean): Place[] {
  const { x1, y1 } = place
  const at = (shift: number) => shifted(place, isRow ? shift : 0, isRow ? 0 : shift)
  const shifts = boxes.flatMap(box =>
    isRow
      ? [box.x2 + NODE_GAP - x1, box.x1 - NODE_GAP - width - x1]
      : [box.y2 + NODE_GAP - y1, box.y1 - NODE_GAP - height - y1],
  )
  const row = rowAt(place, { width: width + 1, height: height + 1 }, isRow)
  const inRow = boxes.filter(each => rectInRect(each, row))
  return [place, ...shifts.map(at)].filter(each => isFree(each, { width, height }, inRow))
}

function isFree({ x1, y1 }: Place, { width, height }: Size, boxes: Rect[]): boolean {
  const area = new Rect(x1, y1, x1 + width, y1 + height)
  return !boxes.some(each => rectInRect(each, area))
}

/** As many points are tried. */
const TRIES = 24

/** So far from others, the name of a node on a border has some room, too. */
const FAR = 60

/** Half of a port. */
const HALF = 8

/**
 * A point in a view, left to chance. The way from there to the border ends far from what sits on that, from lines, and
 * from what stands beside the view, and rather where a small node covers none of the view's texts.
 */
export function pointWithin(view: NodeView): Point {
  const { left, top, width, height } = view
  const box = view.getBoundingBox()
  const diagram = currentDiagram()!
  const ends = diagram.edgesAt(view).map(({ tail, points }) => points.points.at(tail === view ? 0 : -1)!)
  const beside = diagram.ownedViews.filter(each => each instanceof NodeView && each.containerView !== view)
  const within = view.containedViews.map(each => each.getBoundingBox())
  const taken = [
    ...ends.map(({ x, y }) => new Rect(x, y, x, y)),
    ...within,
    ...beside.map(each => each.getBoundingBox()).filter(each => !isInside(box, each)),
  ]
  const texts = textsIn(view)
  const ground = cornerFor(view)
  const roomAt = (point: Point) => {
    const end = sidePoint(box, point)
    const awayFrom = ({ x1, y1, x2, y2 }: Rect) =>
      distance(end, new Point(Math.max(x1, Math.min(end.x, x2)), Math.max(y1, Math.min(end.y, y2))))
    // Names stand outside. They are wide and low.
    const outside =
      end.x === box.x1 ? (end.x - ground.x) / 2 : end.y === box.y1 ? 2 * (end.y - ground.y) : FAR
    const covers = (places: Rect[]) => places.some(each => awayFrom(each) <= HALF)
    const room = Math.min(FAR, outside, ...taken.map(awayFrom))
    return room - (covers(within) ? FAR : covers(texts) ? FAR / 4 : 0)
  }
  const chance = (start: number, length: number) => start + Math.round(Math.random() * length)
  const points = Array.from({ length: TRIES }, () => new Point(chance(left, width), chance(top, height)))
  return points.reduce((best, each) => (roomAt(each) > roomAt(best) ? each : best))
}
