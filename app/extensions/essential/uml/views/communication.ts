import {
  type Canvas,
  Coord,
  EdgeNodeView,
  EdgeParasiticView,
  EdgeView,
  type NodeLabelView,
  NodeView,
  Point,
  type Rect,
  type View,
} from 'tessaly/core/core.js'
import * as GraphicUtils from 'tessaly/core/graphics/graphic-utils.js'
import { setInitialValues } from 'tessaly/core/initial-values.js'
import { Surroundings } from 'tessaly/core/texts/texts.js'
import { isFree } from 'tessaly/core/views/free-labels.js'
import { drawLineEnd } from 'tessaly/core/views/line-ends.js'
import { findAnchor } from 'tessaly/core/views/parasitic-views.js'
import { addNodeLabel, Inseparable } from 'tessaly/notation/parts.js'
import type { UMLMessage } from '../model/index.js'
import { LifelineHeadView } from './lifelines.js'
import { lookOf, showMessageTexts } from './messages.js'

export class UMLCommLifelineView extends LifelineHeadView {}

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

/** How far from straight a part of a connector may be on which an arrow runs. */
const STRAIGHT = 4

/** How finely messages look along their connector. */
const STEP = 10

/** From here on, readers would rather look for a message on the other side, and farther away nobody would. */
const FAR = 50
const FARTHEST = 400

/** What each pixel beyond that costs. */
const AWAY = 0.3

/** What it costs when a text is nearer to another connector: its arrow still tells where it belongs. */
const ELSEWHERE = 30

/** The left and the upper edge of a diagram, where its frame stands, and what each pixel beyond them costs. */
const EDGE = 10
const OUTSIDE = 50

/** What a message has to get along with: its arrow, which tells where it belongs, and the texts beside that. */
interface Company {
  ofTexts: Surroundings
  ofArrow: Surroundings
  ofReading: Surroundings
}

export interface UMLCommMessageView extends Fields.UMLCommMessageView {}

/** The arrow beside the connector on which a message travels, its host edge. */
export class UMLCommMessageView extends Inseparable(EdgeNodeView) {
  declare model: UMLMessage | null

  sizable = NodeView.SZ_NONE

  #spot: Spot = { side: 1, along: 0 }
  /** The straight parts of its connector. */
  #way: Point[] = []
  /** What it covers, or would if nobody had moved its texts: that changes nothing about where arrows stand. */
  #room: Rect | null = null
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

  update(canvas: Canvas): void {
    if (this.model) showMessageTexts(this, this.model, this.getDiagram())
    super.update(canvas)
  }

  /** What was moved by hand keeps to the bends of a curve, as its place is stored. */
  #followConnector(): void {
    const connector = this.hostEdge as EdgeView
    this.#way = this.#isFree ? straightened(connector.getCourse()) : connector.points.points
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
    this.#followConnector()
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
    this.#followConnector()
    this.#room = null
    if (this.#isFree) {
      const present = this.#present()
      this.#stepAside(this.#chooseSpot(present), present)
      this.#room = this.getReach()
    }
    this.#layOut(text => isFree(text, this))
    for (const text of this.#movedTexts) text.arrange(canvas)
  }

  /** On which side of the connector it stands. */
  get side(): number {
    return this.#spot.side
  }

  /** Stands at a spot, as far out as the others on the connector make it, and answers how far that is. */
  #stepAside(spot: Spot, present: UMLCommMessageView[]): number {
    this.#spot = spot
    this.#sizeToArrow()
    const taken = present.flatMap(each => each.#taken)
    let distance = DISTANCE
    for (; distance < FARTHEST; distance += 4) {
      this.#standAt(distance)
      const reach = this.getReach()
      reach.expand(DISTANCE)
      if (!taken.some(each => Coord.rectInRect(each, reach)) && !this.#isStruck) break
    }
    return distance
  }

  /** A hand never leaves it at exactly a right angle. Older files keep the distance that it needed when it was drawn. */
  get #isFree(): boolean {
    return this.alpha === Math.PI / 2
  }

  /** The first one that nothing speaks against, on the side of the first message if there is room; else the best. */
  #chooseSpot(present: UMLCommMessageView[]): Spot {
    const side = present.find(each => each.#isFree)?.side ?? 1
    const company = this.#lookAround()
    let [best, least]: [Spot, number] = [{ side, along: 0 }, Infinity]
    for (const spot of this.#spots(side)) {
      const distance = this.#stepAside(spot, present)
      const { x1, y1 } = this.getReach()
      let cost = Math.max(0, distance - FAR) * AWAY
      cost += (Math.max(0, EDGE - x1) + Math.max(0, EDGE - y1)) * OUTSIDE
      cost += company.ofArrow.costOf(this.getBoundingBox(), 0, least)
      for (const text of this.#texts) {
        if (cost < least) cost += company.ofTexts.costOf(text, 0, least)
        if (cost < least) cost += Math.min(ELSEWHERE, company.ofReading.costOf(text, 0, ELSEWHERE))
      }
      if (cost < least) [best, least] = [spot, cost]
      if (cost === 0) break
    }
    return best
  }

  /** All that is on the diagram, but for messages that give way to this one. */
  #lookAround(): Company {
    const own = this.hostEdge as EdgeView
    const [others, borders]: Point[][][] = [[], []]
    const boxes: Rect[] = []
    let isBefore = true
    for (const view of this.getDiagram()?.ownedViews ?? []) {
      if (view === this) isBefore = false
      else if (view instanceof EdgeView) {
        if (view !== own) (view.subViews.length > 0 ? others : borders).push(view.getCourse())
      } else if (view instanceof UMLCommMessageView) {
        if (!isBefore || view.hostEdge === own) continue
        boxes.push(...view.#shapes)
        borders.push(...view.#texts.map(levelThrough)) // two texts on one another are as bad as a line through one
      } else if (!view.isAroundDiagram()) boxes.push(view.getBoundingBox())
    }
    const way = [own.getCourse()]
    return {
      ofTexts: new Surroundings(way, others, borders, boxes, [], []),
      ofArrow: new Surroundings([], others, borders, boxes, way, others),
      ofReading: new Surroundings([], [], [], [], way, others),
    }
  }

  /** Those where the arrow stays beside a straight part, around the middle of the connector first. */
  *#spots(side: number): Generator<Spot> {
    const way = this.#way
    const roomBetween = (from: Point, to: Point) => Math.hypot(to.x - from.x, to.y - from.y) - HALF
    function* around(before: number, after: number, part?: number): Generator<Spot> {
      for (let away = 0; away <= Math.max(before, after); away += STEP) {
        for (const along of away > 0 ? [away, -away] : [0]) {
          if (away > 0 && (along > after || -along > before)) continue
          yield { side, along, part }
          yield { side: -side, along, part }
        }
      }
    }
    const room = roomBetween(...findAnchor(way, this.edgePosition)!)
    const isBend = way.length % 2 === 1
    yield* around(isBend ? 0 : room, room)
    if (way.length === 2) return
    const parts = way.slice(1).map((to, part) => ({ part, room: roomBetween(way[part], to) / 2 }))
    for (const { part, room } of parts.sort((a, b) => b.room - a.room)) {
      if (room < HALF) return
      yield* around(room, room, part)
    }
  }

  /** The messages on the connector that don't give way to this one. */
  #present(): UMLCommMessageView[] {
    const messages = messagesOn(this)
    const own = messages.indexOf(this)
    return messages.filter((each, i) => each !== this && (i < own || !each.#isFree))
  }

  get #movedTexts(): View[] {
    return this.subViews.filter(text => text.visible && !isFree(text, this))
  }

  /** What others on its connector keep clear of. */
  get #taken(): Rect[] {
    return this.#room
      ? [this.#room, ...this.#movedTexts.map(text => text.getBoundingBox())]
      : [this.getReach()]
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
    const way = (this.hostEdge as EdgeView).getCourse()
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

  /** The arrow runs along the connector, or against it, with all its texts beside it or some of them. */
  #layOut(isBeside: (text: View) => boolean = () => true): void {
    const { x, y, anchor } = this.#direction()
    const isForward = this.model?.source === (this.hostEdge as EdgeView).tail?.model
    const way = isForward ? HALF : -HALF
    const center = this.getCenter()
    this.tailPoint.setPoint(Math.round(center.x - x * way), Math.round(center.y - y * way))
    this.headPoint.setPoint(Math.round(center.x + x * way), Math.round(center.y + y * way))
    const isLeft = x * (center.y - anchor.y) < y * (center.x - anchor.x)
    const texts = [this.stereotypeLabel, this.nameLabel, this.propertyLabel].filter(isBeside)
    this.#placeTexts(texts, center, isLeft ? y : -y, isLeft ? -x : x)
  }

  /** In a column beyond the arrow, seen from the connector. */
  #placeTexts(all: NodeLabelView[], { x, y }: Point, outX: number, outY: number): void {
    const texts = all.filter(text => text.visible)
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

function levelThrough({ x1, y1, x2, y2 }: Rect): Point[] {
  const y = (y1 + y2) / 2
  return [new Point(x1, y), new Point(x2, y)]
}

/** A line with fewer parts, which are so long that an arrow can run along them. */
function straightened(way: Point[]): Point[] {
  const corners = [way[0]]
  for (let from = 0, to = 2; to <= way.length; to++) {
    const isStraight =
      to < way.length &&
      way.slice(from + 1, to).every(p => Coord.distanceToLine(p, way[from], way[to]) < STRAIGHT)
    if (isStraight) continue
    from = to - 1
    corners.push(way[from])
  }
  return corners
}

/** In the order in which they were drawn. */
function messagesOn(message: UMLCommMessageView): UMLCommMessageView[] {
  const attached = message.getDiagram()?.getAttached().get(message.hostEdge!) ?? []
  return attached.filter((each): each is UMLCommMessageView => each instanceof UMLCommMessageView)
}
