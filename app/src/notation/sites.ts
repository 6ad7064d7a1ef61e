// What speaks for and against a place for something new.
import {
  gapBetween,
  grown,
  isInside,
  linesCross,
  ptInRect2,
  rectInRect,
  unionRect,
  wayInRect,
} from '../core/graphics/coord.js'
import { Point } from '../core/graphics/point.js'
import { Rect } from '../core/graphics/rect.js'
import { EdgeView } from '../core/views/edge-view.js'
import type { NodeView } from '../core/views/node-view.js'
import { ParasiticView } from '../core/views/parasitic-views.js'
import { reachOf } from '../core/views/reaches.js'
import { groundIn } from '../engine/grounds.js'
import { canGrow } from '../engine/views-around.js'
import { currentDiagram } from './picks.js'

/** Of a new node. */
export interface Size {
  width: number
  height: number
  /** It has no name, so it needs no room for one. */
  isSign?: boolean
}

export type Place = Record<'x1' | 'y1' | 'x2' | 'y2', number>

export type Side = 'above' | 'below' | 'left' | 'right'

/** What nodes in a row or column keep free. */
export const NODE_GAP = 10

/** What rows keep free between them. */
const ROW_GAP = 30

/** What a line needs between the view and a new node, and how far the first neighbours stand from it. */
const LINE_GAP = 30
export const BESIDE = 70

/** Few new nodes are larger. */
export const NEW_SIZE: Size = { width: 115, height: 58 }

/** Hardly any gets larger than this: boxes grow with their names, which may have four words. */
const ROOM: Size = { width: 210, height: 80 }

/** What a holder that grows keeps free around what it holds. */
const MARGIN = 20

/** How far a node goes out of its row to keep clear of a line. */
const NUDGES = [20, -20, 40, -40, 60, -60]

/** So far from the place wanted, lines are looked at. */
const FAR = 600

/** What lines keep free beside a box, and how far beside a row they run along it. */
const CLEAR = 6
const ASIDE = 15

/** As many times more it counts to go back along a row, before what was added earlier. */
const BACK = 4

/** What speaks against a place, in pixels that another one may lie further away. */
const COSTS = {
  /** A line runs where the node would be: it would seem to end there, or to begin. */
  crossed: 1000,
  /** Only a long name would reach that, or another node. */
  crossedLater: 40,
  tight: 60,
  /** Something lies between the view and the node, so that the line has to go around it. */
  behind: 200,
  /** What it lies in can't grow for it. */
  outside: 800,
  /** It lies on another side of the view. */
  elsewhere: 60,
  /** For each line between the two. */
  between: 30,
}

interface Wish {
  /** Where it lies beside the view. */
  side?: Side
  size?: Size
  /** The place wanted is the next one in a row or column. */
  isNext?: boolean
}

interface Line {
  line: EdgeView
  reach: Rect
  /** Where it could cross one from the view; those that end there don't count. */
  course: Point[]
}

/** What lies around a view beside which something new is to come, and the best place there. */
export class Site {
  readonly #view: NodeView
  readonly #own: Rect
  readonly #holder: NodeView | undefined
  readonly #ground: Rect
  /** The nodes beside the view, and what of these is in the way of a line that begins there. */
  readonly #boxes: Rect[]
  readonly #walls: Rect[]

  constructor(view: NodeView, holder: NodeView | undefined, beside: NodeView[]) {
    this.#view = view
    this.#own = view.getBoundingBox()
    this.#holder = holder
    this.#ground = groundIn(holder, view)
    this.#boxes = beside.filter(each => each !== view && !(each instanceof ParasiticView)).map(boxWithName)
    const middle = this.#own.getCenter()
    this.#walls = this.#boxes.map(each => grown(each, CLEAR)).filter(each => !ptInRect2(middle, each)) // a port lies on the border of one
  }

  /** Whether a place on that side of the view isn't beyond the border of its lane. */
  hasSide(side: Side, { x1, y1 }: Place, { width, height }: Size = NEW_SIZE): boolean {
    const ground = this.#ground
    return isUpright(side)
      ? ground.y2 === Infinity || (y1 >= ground.y1 && y1 + height <= ground.y2)
      : ground.x2 === Infinity || (x1 >= ground.x1 && x1 + width <= ground.x2)
  }

  /** The place wanted, or the nearest one against which less speaks. */
  find(wanted: Place, { side, size = NEW_SIZE, isNext }: Wish): Place {
    const { width, height } = size
    const isRow = !side || isUpright(side)
    const start = this.#keepIn(wanted, size)
    const boxes = [...this.#boxes, grown(this.#own, LINE_GAP - NODE_GAP)]
    const [xs, ys] = this.#placesBeside(boxes, start, size, isRow)
    const flaws = this.#flawsOf(size, this.#linesNear(start), side)
    let [best, least] = [start, Infinity]
    for (const y of ys) {
      const down = Math.abs(y - start.y)
      if (down >= least) break
      const row = boxes.filter(({ y1, y2 }) => y1 - NODE_GAP < y + height && y2 + NODE_GAP > y)
      for (const x of xs) {
        const away = down + Math.abs(x - start.x)
        if (away >= least) break
        if (row.some(({ x1, x2 }) => x1 - NODE_GAP < x + width && x2 + NODE_GAP > x)) continue
        const node = new Rect(x, y, x + width, y + height)
        const back = isNext ? Math.max(0, isRow ? start.x - x : start.y - y) : 0
        let sum = away + BACK * back + gapBetween(this.#own, node)
        for (const flaw of flaws) if (sum < least) sum += flaw(node)
        if (sum < least) [best, least] = [new Point(x, y), sum]
      }
    }
    return { x1: best.x, y1: best.y, x2: best.x + wanted.x2 - wanted.x1, y2: best.y + wanted.y2 - wanted.y1 }
  }

  /**
   * The first free place in a column, or further down in it: below all others there always is one. What follows another one
   * there begins below all that has grown from this to the side, so that branches don't run into each other.
   */
  findInColumn(wanted: Place, { side, size = NEW_SIZE, isNext }: Wish): Place {
    const { x: x1, y: top } = this.#keepIn(wanted, size)
    const width = wanted.x2 - wanted.x1
    const x2 = x1 + Math.max(size.width, width)
    const row = (y: number) => new Rect(x1, y, x2, y + size.height)
    const wholeRow = (y: number) =>
      new Rect(side === 'left' ? x1 - FAR : x1, y, side === 'left' ? x2 : x2 + FAR, y + size.height)
    const below = wholeRow(top)
    below.y2 = Infinity
    const boxes = [...this.#boxes, grown(this.#own, LINE_GAP - NODE_GAP)]
      .map(each => grown(each, NODE_GAP - 1))
      .filter(each => rectInRect(each, below))
    const lines = this.#linesNear(new Point(x1, top))
    const isFree = (area: Rect) => !boxes.some(each => rectInRect(each, area))
    const ends = boxes.map(({ y2 }) => y2 + 1)
    const free = sortedFrom(top, ends, top, Infinity).filter(y => isFree(row(y)))
    const hasRoom = (y: number) =>
      (!isNext || isFree(wholeRow(y))) && !areCrossing(lines, grown(row(y), CLEAR))
    const y = free.find(hasRoom) ?? free[0]
    return { x1, y1: y, x2: x1 + width, y2: y }
  }

  #keepIn({ x1: x, y1: y }: Place, { width, height }: Size): Point {
    const { x1, y1, x2, y2 } = this.#ground
    return new Point(Math.max(x1, Math.min(x, x2 - width)), Math.max(y1, Math.min(y, y2 - height)))
  }

  /** Where columns and rows may begin on the ground, the nearest first. */
  #placesBeside(
    boxes: Rect[],
    { x, y }: Point,
    { width, height }: Size,
    isRow: boolean,
  ): [number[], number[]] {
    const { x1, y1, x2, y2 } = this.#ground
    const own = this.#own
    const [gapX, gapY] = isRow ? [NODE_GAP, ROW_GAP] : [ROW_GAP, NODE_GAP]
    const columns = boxes.flatMap(each => [each.x2 + gapX, each.x1 - gapX - width])
    const rows = boxes.flatMap(each => [each.y2 + gapY, each.y1 - gapY - height])
    columns.push(own.x2 + BESIDE, own.x1 - BESIDE - width)
    rows.push(own.y2 + BESIDE, own.y1 - BESIDE - height)
    if (isRow) rows.push(...NUDGES.map(step => y + step))
    else columns.push(...NUDGES.map(step => x + step))
    return [sortedFrom(x, columns, x1, x2 - width), sortedFrom(y, rows, y1, y2 - height)]
  }

  /** What speaks against a node at a place: what is soon known comes first. */
  #flawsOf(size: Size, lines: Line[], side?: Side): ((node: Rect) => number)[] {
    const room = size.isSign ? size : ROOM
    const isCrossed = (area: Rect) => areCrossing(lines, area)
    const isTight = (area: Rect) => this.#boxes.some(each => rectInRect(each, area))
    return [
      node => (side && !isBeyond(node, this.#own, side) ? COSTS.elsewhere : 0),
      node => (isTight(this.#roomAt(node, room)) ? COSTS.tight : 0),
      node => (this.#isOpen(node, !side || isUpright(side)) ? 0 : COSTS.behind),
      node => (this.#canHold(node) ? 0 : COSTS.outside),
      node => COSTS.between * lines.filter(({ course }) => this.#isBetween(course, node)).length,
      node => (isCrossed(grown(node, CLEAR)) ? COSTS.crossed : 0),
      node => (isCrossed(this.#roomAt(node, room)) ? COSTS.crossedLater : 0),
    ]
  }

  #isBetween(course: Point[], node: Rect): boolean {
    const [from, to] = [this.#own.getCenter(), node.getCenter()]
    return course.some((point, i) => i > 0 && linesCross(from, to, course[i - 1], point))
  }

  /** What it takes with a long name: it grows away from the view. In a lane there is no more than that has. */
  #roomAt({ x1, y1, x2, y2 }: Rect, { width, height }: Size): Rect {
    const [isLeft, isAbove] = [x2 <= this.#own.x1, y2 <= this.#own.y1]
    const room = new Rect(
      isLeft ? Math.min(x1, x2 - width) : x1,
      isAbove ? Math.min(y1, y2 - height) : y1,
      isLeft ? x2 : Math.max(x2, x1 + width),
      isAbove ? y2 : Math.max(y2, y1 + height),
    )
    room.intersect(this.#ground)
    return room
  }

  #canHold(node: Rect): boolean {
    if (!this.#holder) return true
    const box = this.#holder.getBoundingBox()
    return (
      isInside(node, box) || canGrow(currentDiagram()!, this.#holder, unionRect(box, grown(node, MARGIN)))
    )
  }

  /** Whether a line can run from the view to a node straight, or along the row of either. */
  #isOpen(node: Rect, isRow: boolean): boolean {
    const own = this.#own
    const [from, to] = [own.getCenter(), node.getCenter()]
    const row = isRow
      ? new Point(from.x, node.y1 > own.y2 ? node.y1 - ASIDE : node.y2 + ASIDE)
      : new Point(node.x1 > own.x2 ? node.x1 - ASIDE : node.x2 + ASIDE, from.y)
    const isClear = (...way: Point[]) => !this.#walls.some(box => wayInRect(way, box))
    return (
      isClear(from, to) ||
      isClear(from, row, isRow ? new Point(to.x, row.y) : new Point(row.x, to.y)) ||
      isClear(from, isRow ? new Point(to.x, from.y) : new Point(from.x, to.y), to)
    )
  }

  /** Those that may run through a node. */
  #linesNear({ x, y }: Point): Line[] {
    const near = currentDiagram()!.getViewsNear(new Rect(x - FAR, y - FAR, x + FAR, y + FAR))
    const lines = near.filter((each): each is EdgeView => each instanceof EdgeView && each.visible)
    const isOwn = ({ tail, head }: EdgeView) => tail === this.#view || head === this.#view
    return lines.map(line => ({ line, reach: reachOf(line), course: isOwn(line) ? [] : line.getCourse() }))
  }
}

function areCrossing(lines: Line[], area: Rect): boolean {
  const { canvas } = app.diagrams.getEditor()
  return lines.some(({ line, reach }) => rectInRect(reach, area) && line.overlapRect(canvas, area))
}

const isUpright = (side: Side) => side === 'above' || side === 'below'

export const isBeyond = (node: Rect, { x1, y1, x2, y2 }: Rect, side: Side): boolean =>
  ({ above: node.y2 <= y1, below: node.y1 >= y2, left: node.x2 <= x1, right: node.x1 >= x2 })[side]

/** Whole numbers, and the start as it is. */
const sortedFrom = (start: number, places: number[], least: number, most: number): number[] =>
  [...new Set([start, ...places.map(Math.ceil).filter(each => each >= least && each <= most)])].sort(
    (a, b) => Math.abs(a - start) - Math.abs(b - start),
  )

/** With the name below it. The new one's may be as wide. */
function boxWithName(node: NodeView): Rect {
  const box = node.getBoundingBox()
  const caption = node.getCaption()
  const overhang = caption ? Math.max(0, box.x1 - caption.x1) : 0
  if (caption) box.union(caption)
  return new Rect(box.x1 - overhang, box.y1, box.x2 + overhang, box.y2)
}
