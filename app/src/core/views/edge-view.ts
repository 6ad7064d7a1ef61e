import type { Diagram } from '../diagram.js'
import type { Element } from '../element.js'
import type { Canvas } from '../graphics/canvas.js'
import { Color } from '../graphics/color.js'
import {
  distance,
  equalPt2,
  junction,
  ptInLine,
  ptInRect2,
  rectInRect,
  wayInRect,
} from '../graphics/coord.js'
import * as GraphicUtils from '../graphics/graphic-utils.js'
import { flatten, partOfCurve } from '../graphics/outlines.js'
import { Point } from '../graphics/point.js'
import { Points } from '../graphics/points.js'
import { Rect } from '../graphics/rect.js'
import type { OperationBuilder } from '../project/operation-builder.js'
import { drawLineEnd, endAtShape, endBefore, isAtEnd } from './line-ends.js'
import {
  attachAtRightAngles,
  attachEnds,
  leaveBoxes,
  leaveCorners,
  loop,
  type Meeting,
  meetingInMiddle,
  straightJunction,
} from './line-ways.js'
import { NodeView } from './node-view.js'
import { View } from './view.js'

/** How near to a line counts as on it. */
const HIT_DISTANCE = 5

/** Between boxes that touch, lines come back to a way that they had after a few passes. */
const MOST_WAYS = 8

export interface EdgeView extends Fields.EdgeView {}

/**
 * The base of every line between two views. Its points run from the tail to the head; in every pass both ends are put
 * on the borders of their views, and the points in between stay where the user left them. An end may be an edge too:
 * the line then meets the middle of it.
 */
export class EdgeView extends View {
  static readonly LS_RECTILINEAR = 0
  static readonly LS_OBLIQUE = 1
  /** Rectilinear, with rounded corners. */
  static readonly LS_ROUNDRECT = 2
  static readonly LS_CURVE = 3
  /** For views that place their own points: the ends meet the borders at right angles. */
  static readonly LS_DIRECT = 4

  static readonly LM_SOLID = 0
  static readonly LM_DOT = 1
  static readonly LM_DASH = 2

  static readonly ES_FLAT = 0
  static readonly ES_STICK_ARROW = 1
  static readonly ES_SOLID_ARROW = 2
  static readonly ES_TRIANGLE = 3
  static readonly ES_FILLED_TRIANGLE = 4
  static readonly ES_DIAMOND = 5
  static readonly ES_FILLED_DIAMOND = 6
  static readonly ES_ARROW_DIAMOND = 7
  static readonly ES_ARROW_FILLED_DIAMOND = 8
  static readonly ES_PLUS = 9
  static readonly ES_CIRCLE = 10
  static readonly ES_CIRCLE_PLUS = 11
  static readonly ES_CROWFOOT_ONE = 12
  static readonly ES_CROWFOOT_MANY = 13
  static readonly ES_CROWFOOT_ZERO_ONE = 14
  static readonly ES_CROWFOOT_ZERO_MANY = 15
  static readonly ES_CROSS = 16
  static readonly ES_DOT = 17
  static readonly ES_DOT_STICK_ARROW = 18
  static readonly ES_DOT_DIAMOND = 19
  static readonly ES_DOT_FILLED_DIAMOND = 20
  static readonly ES_DOT_ARROW_DIAMOND = 21
  static readonly ES_DOT_ARROW_FILLED_DIAMOND = 22
  static readonly ES_DOT_CROSS = 23
  static readonly ES_BLANK_ARROW = 24
  static readonly ES_SMALL_CIRCLE = 25
  static readonly ES_SLASH = 26

  /** Whether its texts keep clear of others, and so may move with these. */
  givesWay = true

  BACKGROUND_COLOR: string
  lineMode: number
  headEndStyle: number
  tailEndStyle: number

  constructor() {
    super()
    this.BACKGROUND_COLOR = Color.WHITE
    this.head = null
    this.tail = null
    this.lineStyle = app.preferences.get('view.lineStyle', EdgeView.LS_OBLIQUE)
    this.points = new Points()
    this.lineMode = EdgeView.LM_SOLID
    this.headEndStyle = EdgeView.ES_FLAT
    this.tailEndStyle = EdgeView.ES_FLAT
  }

  /** Whether the line keeps to right angles, with sharp or rounded corners. */
  isRectilinear(): boolean {
    return this.lineStyle === EdgeView.LS_RECTILINEAR || this.lineStyle === EdgeView.LS_ROUNDRECT
  }

  /** Drops the points that lie inside an end's box, and those between them and that end. */
  reducePoints(canvas: Canvas | null): void {
    leaveBoxes(this.points.points, ...this.#meetings(canvas))
  }

  recalcOblique(canvas: Canvas | null): void {
    attachEnds(this.points.points, ...this.#meetings(canvas), junction)
  }

  recalcDirect(canvas: Canvas | null): void {
    attachEnds(this.points.points, ...this.#meetings(canvas), straightJunction)
  }

  recalcRectilinear(canvas: Canvas | null): void {
    const isLoop = this.tail === this.head
    if (isLoop && this.head && this.points.count() <= 3) {
      this.points.points = loop(this.head.getBoundingBox(canvas))
    }
    const meetings = this.#meetings(canvas)
    attachAtRightAngles(this.points, ...meetings)
    if (!isLoop) leaveCorners(this.points, ...meetings)
  }

  #meetings(canvas: Canvas | null): [tail: Meeting | null, head: Meeting | null] {
    return [meetingAt(this.tail, canvas), meetingAt(this.head, canvas)]
  }

  drawLineEnd(canvas: Canvas, edgeEndStyle: number, isHead: boolean): void {
    const corners = this.#corners()
    const [end, next] = isHead ? corners.reverse() : corners
    if (end && next) drawLineEnd(canvas, edgeEndStyle, end, next, this.lineColor)
  }

  /** The first way between the ends; they are set already. */
  initialize(canvas: Canvas | null, _x1: number, _y1: number, _x2: number, _y2: number): void {
    connect(this, canvas)
  }

  moveObject(_canvas: Canvas | null, dx: number, dy: number): void {
    for (const p of this.points.points) p.setPoint(p.x + dx, p.y + dy)
  }

  recalcPoints(canvas: Canvas | null): void {
    if (this.lineStyle === EdgeView.LS_OBLIQUE || this.lineStyle === EdgeView.LS_CURVE) {
      this.recalcOblique(canvas)
    } else if (this.lineStyle === EdgeView.LS_DIRECT) {
      this.recalcDirect(canvas)
    } else {
      this.#squareUp(canvas)
      if (this.#endsTouch(canvas)) this.#keepOneWay(canvas)
    }
    this.points.quantize()
  }

  #squareUp(canvas: Canvas | null): void {
    if (!this.points.isRectilinear()) this.points.convObliqueToRectilinear()
    this.recalcRectilinear(canvas)
  }

  #endsTouch(canvas: Canvas | null): boolean {
    if (this.tail === this.head) return false
    const [tail, head] = this.#meetings(canvas)
    return !!tail && !!head && !tail.isLine && !head.isLine && rectInRect(tail.box, head.box)
  }

  /** Between boxes that touch, a way may lead to others in the next passes, and these back to it: the shortest holds. */
  #keepOneWay(canvas: Canvas | null): void {
    const ways: string[] = []
    for (let pass = 0; pass < MOST_WAYS; pass++) {
      this.points.quantize()
      const way = this.points.__write()
      const known = ways.indexOf(way)
      if (known >= 0) {
        const [shortest] = ways.slice(known).sort((a, b) => a.length - b.length || (a < b ? -1 : 1))
        this.points.__read(shortest)
        return
      }
      ways.push(way)
      this.#squareUp(canvas)
    }
  }

  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    if (this.head && this.head === this.tail) this.lineStyle = EdgeView.LS_RECTILINEAR
    if (this.points.count() < 2) connect(this, canvas)
    if (this.points.count() >= 2) this.recalcPoints(canvas)
  }

  /** What the line meets at its tail or else at its head: the view there, or something that stands before it. */
  getEnd(isTail: boolean): View | null {
    return isTail ? this.tail : this.head
  }

  /** What stays free at the left and right of a text, for a mark that is drawn there. */
  getMarkWidth(_text: View): number {
    return 0
  }

  /** What the line is drawn along, in straight parts. */
  getCourse(): Point[] {
    return this.#courseOf(this.points.points)
  }

  #courseOf(points: Point[]): Point[] {
    return this.lineStyle === EdgeView.LS_CURVE && points.length > 2 ? flatten(points) : points
  }

  /** What is painted. */
  #corners(): Point[] {
    const corners = [...this.points.points]
    this.#finish(corners, true)
    this.#finish(corners, false)
    return corners
  }

  /**
   * Leads the line on to the shape of the node at its tail or else at its head, and lets it end before the name below that
   * instead of striking it through. Answers how many bends are left out for it.
   */
  #finish(corners: Point[], isTail: boolean): number {
    const end = this.getEnd(isTail)
    const count = corners.length
    if (!end || count < 2) return 0
    if (!isTail) corners.reverse()
    const outline = end.getOutline()
    if (outline) corners[0] = endAtShape(outline, corners[0], corners[1])
    const caption = end.getCaption()
    const isBend = () => corners.length > 2 && !this.isRectilinear()
    while (caption && isBend() && ptInRect2(corners[1], caption)) corners.splice(1, 1)
    if (caption) corners[0] = endBefore(caption, corners[0], corners[1])
    if (!isTail) corners.reverse()
    return count - corners.length
  }

  drawObject(canvas: Canvas): void {
    this.assignStyleToCanvas(canvas)
    canvas.fillColor = this.BACKGROUND_COLOR
    const points = this.#corners()
    const dash = dashes[this.lineMode]
    if (this.lineStyle === EdgeView.LS_ROUNDRECT) canvas.roundRectLine(points, dash)
    else if (this.lineStyle === EdgeView.LS_CURVE) canvas.curveLine(points, dash)
    else canvas.polyline(points, dash)
    this.drawLineEnd(canvas, this.headEndStyle, true)
    this.drawLineEnd(canvas, this.tailEndStyle, false)
  }

  drawSelection(canvas: Canvas): void {
    GraphicUtils.drawDottedLine(canvas, this.points)
    for (const { x, y } of this.points.points) {
      const half = GraphicUtils.DEFAULT_HALF_HIGHLIGHTER_SIZE
      GraphicUtils.drawHighlighter(canvas, x, y, half, true, GraphicUtils.HIGHLIGHTER_COLOR)
    }
  }

  getBoundingBox(canvas?: Canvas | null): Rect {
    const box = this.points.getBoundingRect()
    for (const view of this.subViews) if (view.visible) box.union(view.getBoundingBox(canvas))
    return box
  }

  coversPoint(canvas: Canvas, x: number, y: number): boolean {
    return this.containedIndex(canvas, new Point(x, y)) >= 0
  }

  isOnHandles(canvas: Canvas, x: number, y: number): boolean {
    return this.selectedPoint(canvas, new Point(x, y)) >= 0
  }

  /** Its box may cover half a diagram, where the line itself is far away. */
  overlapRect(canvas: Canvas, rect: Rect): boolean {
    const course = this.#courseOf(this.#corners())
    return (
      wayInRect(course, rect) || this.subViews.some(view => view.visible && view.overlapRect(canvas, rect))
    )
  }

  disToPoint(p1: Point, p2: Point): number {
    return distance(p1, p2)
  }

  /** The distance to a horizontal line, else to a vertical one. */
  disToOrthoLine(lh: Point, lt: Point, p: Point): number {
    const axis = lh.y === lt.y ? 'x' : 'y'
    const across = lh.y === lt.y ? 'y' : 'x'
    const [start, end] = lh[axis] <= lt[axis] ? [lh, lt] : [lt, lh]
    if (p[axis] > end[axis]) return this.disToPoint(p, end)
    if (p[axis] < start[axis]) return this.disToPoint(p, start)
    return Math.abs(p[across] - start[across])
  }

  /** Rules out most lines at once: those whose points and ends are far away. */
  #mayReach(p: Point): boolean {
    const reach = this.points.getBoundingRect()
    reach.expand(HIT_DISTANCE)
    const isOn = (end: View | null) => end instanceof NodeView && ptInRect2(p, end.getBoundingBox())
    return ptInRect2(p, reach) || isOn(this.getEnd(true)) || isOn(this.getEnd(false))
  }

  /** Which point of the line comes before the painted part that lies under p; −1 when none does. */
  containedIndex(_canvas: Canvas | null, p: Point): number {
    if (!this.#mayReach(p)) return -1
    const corners = [...this.points.points]
    const leftOut = this.#finish(corners, true)
    this.#finish(corners, false)
    const course = this.#courseOf(corners)
    const rectilinear = this.isRectilinear()
    let found = -1
    let nearest = HIT_DISTANCE
    for (let i = 0; i < course.length - 1; i++) {
      const [from, to] = [course[i], course[i + 1]]
      if (rectilinear) {
        const away = this.disToOrthoLine(to, from, p)
        if (away > nearest) continue
        nearest = away
        found = i
      } else if (ptInLine(new Rect(from.x, from.y, to.x, to.y), p)) {
        found = i
      }
    }
    if (found < 0) return -1
    if (course !== corners) found = partOfCurve(found)
    const leadsUpTo = (end: View | null, next: Point) =>
      !!end && !(end instanceof EdgeView) && isAtEnd(p, end, next)
    if (found === 0 && leadsUpTo(this.getEnd(true), corners[1])) return -1
    if (found === corners.length - 2 && leadsUpTo(this.getEnd(false), corners[found])) return -1
    return found + leftOut
  }

  /** Which point of the line lies under p; −1 when none does. */
  selectedPoint(canvas: Canvas | null, p: Point): number {
    const half = GraphicUtils.DEFAULT_HALF_HIGHLIGHTER_SIZE / (canvas?.zoomFactor.getScale() ?? 1)
    return this.points.points.findLastIndex(each => equalPt2(each, p, Math.max(half, HIT_DISTANCE)))
  }

  isWhole(): boolean {
    return !!this.tail && !!this.head
  }

  /** The view at a point that an end of this edge is dropped on; a line only if the edge can end there. */
  findEnd(diagram: Diagram, canvas: Canvas, x: number, y: number, isTail: boolean): View | null {
    const found = diagram.getViewAt(canvas, x, y, true)
    const isInTheWay = found instanceof EdgeView && !this.canConnectTo(found, isTail)
    return (isInTheWay && diagram.getViewAt(canvas, x, y, true, NodeView)) || found
  }

  /** Whether this edge may end at the view, at its tail or else at its head. */
  canConnectTo(_view: View, _isTail: boolean): boolean {
    return true
  }

  /** What the edge and its relationship join when the user leads an end to the view. */
  getEndAt(view: View): [view: View, model: Element | null] {
    return [view, view.model]
  }

  /** Hook of reconnecting: records what else changes when an end goes to another view. */
  recordReconnection(_builder: OperationBuilder, _end: View, _isTail: boolean): void {}
}

export interface FreelineEdgeView extends Fields.FreelineEdgeView {}

/** A line between two free points. */
export class FreelineEdgeView extends EdgeView {
  isWhole(): boolean {
    return true
  }

  initialize(_canvas: Canvas | null, x1: number, y1: number, x2: number, y2: number): void {
    draw(this, new Point(x1, y1), new Point(x2, y2))
    this.tail = null
    this.head = null
  }
}

const dashes: Record<number, number[]> = { [EdgeView.LM_DOT]: [3], [EdgeView.LM_DASH]: [6, 4] }

function connect(edge: EdgeView, canvas: Canvas | null): void {
  const { tail, head } = edge
  // An end that is an edge may still have to find its own way.
  if (!tail || !head || !meetingAt(tail, canvas) || !meetingAt(head, canvas)) return
  const [tailBox, headBox] = [tail.getBoundingBox(canvas), head.getBoundingBox(canvas)]
  draw(edge, junction(tailBox, headBox.getCenter()), junction(headBox, tailBox.getCenter()))
}

function draw(edge: EdgeView, from: Point, to: Point): void {
  edge.points.points = [from, to]
  if (edge.isRectilinear()) edge.points.convObliqueToRectilinear()
}

function meetingAt(end: View | null, canvas: Canvas | null): Meeting | null {
  if (end instanceof EdgeView) return meetingInMiddle(end.points.points)
  return end && { box: end.getBoundingBox(canvas), isLine: false }
}
