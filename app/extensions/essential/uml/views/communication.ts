import {
  type Canvas,
  Coord,
  EdgeNodeView,
  EdgeParasiticView,
  EdgeView,
  NodeView,
  Point,
  type Rect,
  type View,
} from 'tessaly/core/core.js'
import * as GraphicUtils from 'tessaly/core/graphics/graphic-utils.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { isFree } from 'tessaly/core/views/free-labels.js'
import { drawLineEnd } from 'tessaly/core/views/line-ends.js'
import { findAnchor } from 'tessaly/core/views/parasitic-views.js'
import { addNodeLabel, Inseparable } from 'tessaly/notation/parts.js'
import type { UMLMessage } from '../model/index.js'
import { LifelineHeadView } from './lifelines.js'
import { lookOf, showMessageTexts } from './messages.js'

export class UMLCommLifelineView extends LifelineHeadView {
  /** All messages keep clear of it. */
  getFollowers(): View[] {
    return messagesAround(this)
  }
}

/** Half the length of an arrow, and what stays free between it and its texts. */
const HALF = 20
const TEXT_GAP = 4

/** How far an arrow keeps from its connector, and from the texts of another message there. */
const DISTANCE = 10

/**
 * Where a message may stand beside its connector: on which side, and how far along from its middle or, where that has no
 * room, from the middle of one of its straight parts.
 */
interface Spot {
  side: number
  along: number
  part?: number
}

const spots: Spot[] = [0, 20, -20, 40, -40, 60, -60].flatMap(along => [1, -1].map(side => ({ side, along })))

/** What it costs when a line runs through a text, and each pixel of another thing that it covers. */
const STRUCK = 400
const COVERED = 5

/** What it costs when something lies between an arrow and its texts. */
const CROWDED = 1

/** The left and the upper edge of a diagram, where its frame stands, and what each pixel beyond them costs. */
const EDGE = 10
const OUTSIDE = 50

/** Farther away, nobody would look for a message. */
const FARTHEST = 400

export interface UMLCommMessageView extends Fields.UMLCommMessageView {}

/** The arrow beside the connector on which a message travels, its host edge. */
export class UMLCommMessageView extends Inseparable(EdgeNodeView) {
  declare model: UMLMessage | null

  sizable = NodeView.SZ_NONE

  #spot = spots[0]
  headPoint = new Point(0, 0)
  tailPoint = new Point(0, 0)

  constructor() {
    super()
    setInitialValues(this)
    this.edgePosition = EdgeParasiticView.EP_MIDDLE
    this.alpha = Math.PI / 2
    this.distance = DISTANCE
    this.nameLabel = addNodeLabel(this, Math.PI / 2, 10)
    this.stereotypeLabel = addNodeLabel(this, Math.PI / 2, 25)
    this.propertyLabel = addNodeLabel(this, Math.PI / 2, 10)
  }

  isWhole(): boolean {
    return !!this.hostEdge && !!this.model
  }

  /** The others on the connector keep clear of it. */
  getFollowers(): View[] {
    return messagesOn(this)
  }

  update(canvas: Canvas): void {
    if (this.model) showMessageTexts(this, this.model, this.getDiagram())
    super.update(canvas)
  }

  /** What was moved by hand keeps to the bends of a curve, as its place is stored. */
  get #way(): Point[] {
    const connector = this.hostEdge as EdgeView
    return this.#isFree ? connector.getCourse() : connector.points.points
  }

  /** The middle from which its spot is reached, and the next corner towards the connector's head. */
  get #anchor(): [Point, Point] {
    const way = this.#way
    const { part = Infinity } = this.#spot
    if (!this.#isFree || part > way.length - 2) return findAnchor(way, this.edgePosition)!
    const [from, to] = [way[part], way[part + 1]]
    return [new Point((from.x + to.x) / 2, (from.y + to.y) / 2), to]
  }

  #direction(): { anchor: Point; x: number; y: number } {
    const [anchor, towards] = this.#anchor
    const [dx, dy] = [towards.x - anchor.x, towards.y - anchor.y]
    const length = Math.hypot(dx, dy) || 1
    return { anchor, x: dx / length, y: dy / length }
  }

  sizeObject(canvas: Canvas): void {
    super.sizeObject(canvas)
    if (!this.#isFree) this.#sizeToArrow() // else it has the size that it needs at its spot
  }

  #sizeToArrow(): void {
    const { x, y } = this.#direction()
    this.minWidth = this.width = Math.round(2 * HALF * Math.abs(x))
    this.minHeight = this.height = Math.round(2 * HALF * Math.abs(y))
  }

  /** Until somebody moves it, it stands beside the connector, beyond the messages that are there. */
  arrangeObject(canvas: Canvas): void {
    super.arrangeObject(canvas)
    this.#layOut()
    if (!this.#isFree) return
    const present = this.#present()
    const first = present.find(each => each.#isFree)
    this.#stepAside(this.#chooseSpot(present, first?.side), present)
  }

  /** On which side of the connector it stands. */
  get side(): number {
    return this.#spot.side
  }

  /** Stands at a spot, as far out as the others on the connector make it. */
  #stepAside(spot: Spot, present: UMLCommMessageView[]): void {
    this.#spot = spot
    this.#sizeToArrow()
    const taken = present.map(each => each.getReach())
    for (let distance = DISTANCE; distance < FARTHEST; distance++) {
      this.#standAt(distance)
      const reach = this.getReach()
      reach.expand(DISTANCE)
      if (!taken.some(each => Coord.rectInRect(each, reach)) && !this.#isStruck) break
    }
  }

  /** A hand never leaves it at exactly a right angle. Older files keep the distance that it needed when it was drawn. */
  get #isFree(): boolean {
    return this.alpha === Math.PI / 2
  }

  /** The first one where its texts cover no lifeline, no other line and no message; else the best. All keep to one side. */
  #chooseSpot(present: UMLCommMessageView[], side?: number): Spot {
    const around = this.getDiagram()?.ownedViews ?? []
    const lifelines = around.filter(each => each instanceof UMLCommLifelineView)
    if (lifelines.length === 0) return spots[0]
    const own = this.hostEdge!
    const messages = around
      .slice(0, around.indexOf(this))
      .filter(each => each instanceof UMLCommMessageView && each.hostEdge !== own) as UMLCommMessageView[]
    const others = [
      ...lifelines.map(each => ({ reach: each.getBoundingBox(), shapes: () => [each.getBoundingBox()] })),
      ...messages.map(each => ({ reach: each.getReach(), shapes: () => each.#shapes })),
    ]
    const lines = around
      .filter((each): each is EdgeView => each instanceof EdgeView && each !== own)
      .map(each => each.getCourse())
    let [best, least]: [Spot, number] = [{ side: side ?? 1, along: 0 }, Infinity]
    for (const spot of this.#spots()) {
      if (side && spot.side !== side) continue
      this.#stepAside(spot, present)
      const reach = this.getReach()
      let cost = (Math.max(0, EDGE - reach.x1) + Math.max(0, EDGE - reach.y1)) * OUTSIDE
      const near = others.filter(each => Coord.sharedArea(each.reach, reach) > 0)
      const passing = lines.filter(line => Coord.wayInRect(line, reach))
      if (near.length + passing.length > 0) {
        const boxes = near.flatMap(each => each.shapes())
        cost += CROWDED + this.#costAmong(boxes, passing)
      }
      if (cost < least) [best, least] = [spot, cost]
      if (cost === 0) break
    }
    return best
  }

  /** What the arrow and its texts cover of some boxes, and the lines that run through them. */
  #costAmong(boxes: Rect[], lines: Point[][]): number {
    let cost = 0
    for (const shape of this.#shapes) {
      for (const box of boxes) cost += Coord.sharedArea(box, shape) * COVERED
      for (const line of lines) if (Coord.wayInRect(line, shape)) cost += STRUCK
    }
    return cost
  }

  /** Those where the arrow stays beside a straight part, around the middle of the connector first. */
  *#spots(): Generator<Spot> {
    const way = this.#way
    const roomBetween = (from: Point, to: Point) => Math.hypot(to.x - from.x, to.y - from.y) - HALF
    const room = roomBetween(...findAnchor(way, this.edgePosition)!)
    const isBend = way.length % 2 === 1
    yield* spots.filter(({ along }) => along <= room && along >= (isBend ? 0 : -room))
    if (way.length === 2) return
    const parts = way.slice(1).map((to, part) => ({ part, room: roomBetween(way[part], to) / 2 }))
    for (const { part, room } of parts.sort((a, b) => b.room - a.room)) {
      if (room < HALF) return
      for (const spot of spots) if (Math.abs(spot.along) <= room) yield { ...spot, part }
    }
  }

  /** The messages on the connector that don't give way to this one. */
  #present(): UMLCommMessageView[] {
    const messages = messagesOn(this)
    const own = messages.indexOf(this)
    return messages.filter((each, i) => each !== this && (i < own || !each.#isFree))
  }

  get #texts(): Rect[] {
    return this.subViews.filter(text => text.visible).map(text => text.getBoundingBox())
  }

  /** The arrow, and its texts. */
  get #shapes(): Rect[] {
    return [this.getBoundingBox(), ...this.#texts]
  }

  /** Whether the connector, which may turn, runs through a text. */
  get #isStruck(): boolean {
    const way = this.#way
    return this.#texts.some(box => Coord.wayInRect(way, box))
  }

  #standAt(distance: number): void {
    const [from, towards] = this.#anchor
    const { side, along } = this.#spot
    const offset = Coord.getPointAwayLine(from, towards, side * this.alpha, distance)
    const { x, y } = this.#direction()
    this.left = from.x + Math.round(along * x) + offset.x - Math.floor(this.width / 2)
    this.top = from.y + Math.round(along * y) + offset.y - Math.floor(this.height / 2)
    this.#layOut()
  }

  /** The arrow runs along the connector, or against it. */
  #layOut(): void {
    const { x, y, anchor } = this.#direction()
    const isForward = this.model?.source === (this.hostEdge as EdgeView).tail?.model
    const way = isForward ? HALF : -HALF
    const center = this.getCenter()
    this.tailPoint.setPoint(Math.round(center.x - x * way), Math.round(center.y - y * way))
    this.headPoint.setPoint(Math.round(center.x + x * way), Math.round(center.y + y * way))
    const isLeft = x * (center.y - anchor.y) < y * (center.x - anchor.x)
    this.#placeTexts(center, isLeft ? y : -y, isLeft ? -x : x)
  }

  /** Texts that nobody has moved stand in a column beyond the arrow, seen from the connector. */
  #placeTexts({ x, y }: Point, outX: number, outY: number): void {
    const all = [this.stereotypeLabel, this.nameLabel, this.propertyLabel]
    const texts = all.filter(text => text.visible && isFree(text, this))
    const width = Math.max(0, ...texts.map(text => text.width))
    const height = texts.reduce((sum, text) => sum + text.height, 0)
    const away = TEXT_GAP + (Math.abs(outX) * width + Math.abs(outY) * height) / 2
    let top = Math.round(y + outY * away - height / 2)
    for (const text of texts) {
      Object.assign(text, { left: Math.round(x + outX * away - text.width / 2), top })
      top += text.height
    }
  }

  drawObject(canvas: Canvas): void {
    const { headPoint: head, tailPoint: tail, model } = this
    if (!model) return
    const headStyle = lookOf(model).isOpen ? EdgeView.ES_STICK_ARROW : EdgeView.ES_SOLID_ARROW
    canvas.line(tail.x, tail.y, head.x, head.y, model.messageSort === 'reply' ? [3] : undefined)
    drawLineEnd(canvas, headStyle, head, tail, this.lineColor)
  }

  /** A level or upright arrow has a thin box. */
  coversPoint(canvas: Canvas, x: number, y: number): boolean {
    const box = this.getBoundingBox(canvas)
    box.expand(10)
    return x >= box.x1 && x <= box.x2 && y >= box.y1 && y <= box.y2
  }

  drawSelection(canvas: Canvas): void {
    for (const { x, y } of [this.tailPoint, this.headPoint])
      GraphicUtils.drawHighlighter(canvas, x, y, GraphicUtils.DEFAULT_HALF_HIGHLIGHTER_SIZE)
  }
}

/** Those of the diagram, whose places follow from all lifelines and connectors. */
export const messagesAround = (view: View): View[] =>
  view.getDiagram()?.ownedViews.filter(each => each instanceof UMLCommMessageView) ?? []

/** In the order in which they were drawn. */
function messagesOn(message: UMLCommMessageView): UMLCommMessageView[] {
  const attached = message.getDiagram()?.getAttached().get(message.hostEdge!) ?? []
  return attached.filter((each): each is UMLCommMessageView => each instanceof UMLCommMessageView)
}
