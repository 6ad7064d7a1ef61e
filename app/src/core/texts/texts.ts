import { grown, isInside } from '../graphics/coord.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { hasTextsBeside, isFree } from '../views/free-labels.js'
import type { NodeView } from '../views/node-view.js'
import {
  type EdgeLabelView,
  EdgeParasiticView,
  type NodeLabelView,
  ParasiticView,
} from '../views/parasitic-views.js'
import type { View } from '../views/view.js'
import { Ground, joinedBy } from './ground.js'
import { type Choice, placesBesideLine } from './places-beside-lines.js'
import { placesBesideNode } from './places-beside-nodes.js'
import type { Surroundings } from './surroundings.js'

// Everybody else comes in by this file.
export { Surroundings } from './surroundings.js'

type Text = EdgeLabelView | NodeLabelView

const none: Text[] = []

/** How near to each other two texts at one end of a line mostly stand. */
const NEIGHBOUR = 40

/** From this size on, diagrams are seen before their texts have looked for places: that takes as long as all other arranging. */
const MANY_VIEWS = 1000

interface StoredPlace {
  text: Text
  left: number
  top: number
}

/** The texts of a view that nobody has moved, and where they stand. */
interface Group {
  readonly owner: View
  texts: Text[]
  /** The owner has just been arranged, which has put them on their side again. */
  isBack: boolean
  places: Rect[]
  /** What the places follow from: all that lies in some areas, and what the owner says of itself. */
  looked: Rect[] | null
  reasons: number[]
}

/**
 * Finds places for those texts of a diagram that nobody has moved, once everything else has its own. They follow from all
 * that is near, whoever that belongs to; of two texts that could give way, the later one does. So only those beside
 * something that has changed look for another place.
 */
export class FreeTexts {
  #ground = new Ground()
  #groups = new Map<View, Group>()
  #order: Group[] | null = null
  #views: View[] | null = null
  /** Where texts stay for now, if they do. */
  #stored: StoredPlace[] = []

  forget(): void {
    this.#ground = new Ground()
    this.#groups = new Map()
    this.#order = null
    this.#views = null
  }

  /**
   * While something is done, the texts of a large diagram of which nothing is known yet stay where they were stored. Answers
   * whether they did.
   */
  stayDuring(action: () => void, views: View[]): boolean {
    const stored = this.#views || views.length < MANY_VIEWS ? [] : storedPlacesOf(views)
    this.#stored = stored
    try {
      action()
    } finally {
      this.#stored = []
    }
    return stored.length > 0
  }

  /** Some of a diagram's views have been arranged. Tells before the texts of another one move. */
  place(views: View[], arranged: View[], giveWay: (owner: View) => void): void {
    if (this.#stored.length > 0) {
      for (const { text, left, top } of this.#stored) {
        text.left = left
        text.top = top
      }
      return
    }
    const isNew = !this.#views
    this.#ground.follow(!isNew)
    if (views !== this.#views) this.#follow(views)
    const changed = isNew ? views : arranged
    const isBack = new Set(arranged)
    forEachSound(changed, view => this.#gather(view, isBack.has(view)))
    if (this.#groups.size === 0) {
      this.forget()
      return
    }
    this.#views = views
    this.#ground.findHolders(views)
    forEachSound(changed, view => this.#ground.putView(view, this.#groups.get(view)?.texts ?? none))
    this.#order ??= [...this.#groups.values()].sort((a, b) =>
      this.#ground.comesBefore(a.owner, b.owner) ? -1 : 1,
    )
    forEachSound(this.#order, group => this.#settle(group, giveWay))
  }

  /** Some views may have come, gone or changed their order. */
  #follow(views: View[]): void {
    const present = new Set(views)
    for (const view of this.#views ?? []) {
      if (present.has(view)) continue
      this.#ground.remove(view)
      this.#drop(view)
    }
    for (const view of this.#ground.rank(views)) {
      const group = this.#groups.get(view)
      if (group) this.#ground.touch(group)
    }
    this.#order = null
  }

  #drop(owner: View): void {
    const group = this.#groups.get(owner)
    if (!group) return
    this.#ground.remove(group)
    this.#groups.delete(owner)
    this.#order = null
  }

  #gather(owner: View, isArranged: boolean): void {
    const all = textsGivingWay(owner)
    const texts = isArranged && all.length > 0 ? all.filter(text => !text.isPlaced()) : all
    const group = this.#groups.get(owner)
    if (texts.length === 0) {
      if (group) this.#drop(owner)
    } else if (group) {
      Object.assign(group, { texts, isBack: true })
    } else {
      this.#groups.set(owner, { owner, texts, isBack: isArranged, places: [], looked: null, reasons: [] })
      this.#order = null
    }
  }

  #settle(group: Group, giveWay: (owner: View) => void): void {
    const { owner, texts, isBack, looked } = group
    const isNear = !looked || this.#ground.hasChanged(looked)
    if (!isNear && !isBack) return
    const reasons = isBack || !looked ? reasonsOf(owner, texts) : group.reasons
    if (isNear || !isSame(reasons, group.reasons)) {
      const find = owner instanceof EdgeView ? placeBesideLine : placeBesideNode
      Object.assign(group, { reasons, ...find(owner as any, texts as any, this.#ground) })
      this.#ground.putTexts(group, owner, group.places)
    }
    group.isBack = false
    const hasMoved = texts.some(
      ({ left, top }, i) => left !== group.places[i].x1 || top !== group.places[i].y1,
    )
    if (!hasMoved) return
    if (!isBack) giveWay(owner)
    for (const [i, text] of texts.entries()) {
      text.left = group.places[i].x1
      text.top = group.places[i].y1
    }
  }
}

/** None when a text has no place yet, as in a diagram that has just been made. */
function storedPlacesOf(views: View[]): StoredPlace[] {
  const stored: StoredPlace[] = []
  forEachSound(views, view => {
    for (const text of textsGivingWay(view)) stored.push({ text, left: text.left, top: text.top })
  })
  return stored.every(({ left, top }) => left || top) ? stored : []
}

/** What fails is left out. Nobody is told: it fails as well when it is painted. */
function forEachSound<Item>(items: Item[], step: (item: Item) => void): void {
  for (const item of items) {
    try {
      step(item)
    } catch {}
  }
}

/** Captions below pictures and the texts of what stands beside something itself stay where they are. */
function textsGivingWay(owner: View): Text[] {
  if (!hasTextsBeside(owner)) return none
  const givesWay =
    owner instanceof EdgeView
      ? owner.givesWay && owner.points.count() > 1
      : !(owner instanceof ParasiticView) && !owner.getCaption()
  const isLoose = (view: View) => view.visible && isFree(view, owner)
  return givesWay && owner.subViews.some(isLoose) ? (owner.subViews.filter(isLoose) as Text[]) : none
}

function reasonsOf(owner: View, texts: Text[]): number[] {
  const reasons: number[] = []
  const add = ({ x1, y1, x2, y2 }: Rect) => reasons.push(x1, y1, x2, y2)
  if (owner instanceof EdgeView) {
    for (const { x, y } of owner.getCourse()) reasons.push(x, y)
    for (const isTail of [true, false]) {
      const end = owner.getEnd(isTail)
      if (end && !(end instanceof EdgeView)) add(end.getBoundingBox())
    }
  } else {
    for (const view of [owner, owner.containerView, ...owner.subViews])
      if (view?.visible && !texts.includes(view as Text)) add(view.getBoundingBox())
  }
  for (const text of texts) {
    const markWidth = owner instanceof EdgeView ? owner.getMarkWidth(text) : 0
    reasons.push(text.width, text.height, text.alpha, text.distance, markWidth)
  }
  return reasons
}

function isSame(a: number[], b: number[]): boolean {
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false
  return a.length === b.length
}

type Found = Pick<Group, 'places' | 'looked'>

/** The texts at the ends choose first. */
function placeBesideLine(edge: EdgeView, texts: EdgeLabelView[], ground: Ground): Found {
  const looked: Rect[] = []
  const found = new Map<Text, Rect>()
  const ends = joinedBy(edge)
  let known: { area: Rect; around: Surroundings } | undefined
  const look = (area: Rect) => {
    if (!known || !isInside(area, known.area)) {
      const wider = grown(area, NEIGHBOUR) // the next text may stand there
      looked.push(wider)
      known = { area: wider, around: ground.around(edge, ends, wider) }
      known.around.boxes.push(...found.values())
    }
    return known.around
  }
  const isInMiddle = ({ edgePosition }: EdgeLabelView) => Number(edgePosition === EdgeParasiticView.EP_MIDDLE)
  for (const text of texts.toSorted((a, b) => isInMiddle(a) - isInMiddle(b))) {
    const markWidth = edge.getMarkWidth(text)
    const place = choose(placesBesideLine(edge, text), look, (place, around, least) =>
      around.costOf(place, markWidth, least),
    )
    found.set(text, place)
    known!.around.boxes.push(place)
  }
  return { places: texts.map(text => found.get(text)!), looked }
}

function placeBesideNode(node: NodeView, texts: NodeLabelView[], ground: Ground): Found {
  const looked: Rect[] = []
  const ends = joinedBy(node)
  const look = (area: Rect) => {
    looked.push(area)
    return ground.around(node, ends, area)
  }
  const places = choose(placesBesideNode(node, texts), look, (places, around, least) =>
    places.reduce((cost, place) => cost + around.costOf(place, 0, least), 0),
  )
  return { places, looked }
}

/** The first place that nothing speaks against; else the one with the least against it. */
function choose<Place>(
  choices: Iterable<Choice<Place>>,
  look: (area: Rect) => Surroundings,
  costOf: (place: Place, around: Surroundings, least: number) => number,
): Place {
  let best: Place | undefined
  let least = Infinity
  for (const { offer, reach } of choices) {
    const around = look(reach)
    if (best !== undefined && around.isThicket) break
    offer(place => {
      const cost = costOf(place, around, least)
      if (best === undefined || cost < least) [best, least] = [place, cost]
      return cost
    })
    if (least === 0) break
  }
  return best!
}
