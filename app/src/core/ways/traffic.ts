import { grown, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import type { Nesting } from '../views/nesting.js'
import { type Bands, NodeView } from '../views/node-view.js'
import { Ends } from './ends.js'
import type { Past } from './past.js'
import { bendsOf, costOf, polish } from './polish.js'
import { Terrain } from './terrain.js'
import { marksOn, Track } from './tracks.js'

/** So often several lines are looked at, for each better way may bring about others. */
const MOST_ROUNDS = 3

/** A way is compared with those near it. After so many the others stay as they are: it would take too long. */
const MOST_COMPARED = 400

/** How far around a line others matter. */
const NEIGHBOURHOOD = 60

/** All lines of a diagram as they run now, with the borders of nodes: a line along one of these isn't seen either. */
export class Traffic {
  readonly #tracks = new Map<EdgeView, Track>()
  #borders: Track[] | null = null
  #patience = MOST_COMPARED

  constructor(
    readonly edges: EdgeView[],
    readonly nesting: () => Nesting,
    readonly obstaclesOf: (edge: EdgeView) => Rect[],
    /** Whether all is moved onto the sheet afterwards, so that its edge doesn't matter yet. */
    readonly mayLeaveSheet = false,
  ) {}

  /** Whether so many ways have been looked for that others would take too long. */
  get isSpent(): boolean {
    return this.#patience < 0
  }

  /** Whether a line runs through something, can't be told apart from another one, or ends where nobody would lead it. */
  isUnclear(edge: EdgeView): boolean {
    const track = this.follow(edge)
    const near = this.#at(edge, track.box)
    return (
      track.meets(this.obstaclesOf(edge)) ||
      near.some(other => track.isMixedUpWith(other)) ||
      this.hasFlaw(edge)
    )
  }

  /** Whether it ends where nobody would lead it, or did so before its ends moved. */
  hasFlaw(edge: EdgeView, past?: Past): boolean {
    return this.#endsOf(edge, past).hasFlaw(past?.courseOf(edge) ?? bendsOf(edge))
  }

  /** The lines that one can't be told apart from. */
  findCompany(edge: EdgeView): EdgeView[] {
    const track = this.follow(edge)
    return this.#linesAt(edge, track.box).filter(other => track.isMixedUpWith(this.#trackOf(other)))
  }

  /** Whether nobody would look for another way: it crosses no other line, and its ends lie where they belong. */
  isPlain(edge: EdgeView): boolean {
    return this.#endsOf(edge).isPlain(bendsOf(edge)) && this.findCrossed(edge).length === 0
  }

  /** The lines that it crosses. */
  findCrossed(edge: EdgeView): EdgeView[] {
    const track = this.follow(edge)
    return this.#linesAt(edge, track.box).filter(other => track.compare(this.#trackOf(other)).crossings > 0)
  }

  /** What speaks against the way of a line, in pixels that it would rather run farther. */
  costOf(edge: EdgeView): number {
    const near = this.#at(edge, around(this.follow(edge), edge))
    return costOf(edge, this.#terrainOf(edge, this.obstaclesOf(edge), near))
  }

  /** Gives lines better ways among all others, if there are any: first those that are unclear. */
  clear(edges: EdgeView[]): void {
    this.#improve(edges, edge => this.isUnclear(edge))
    this.#improve(edges, edge => !this.isPlain(edge))
  }

  #improve(edges: EdgeView[], isMeant: (edge: EdgeView) => boolean): void {
    const most = edges.length > 1 ? MOST_ROUNDS : 1
    for (let turn = 0, isBetter = true; isBetter && turn < most; turn++) {
      isBetter = false
      for (const edge of edges) {
        if (!isMeant(edge)) continue
        const near = this.#at(edge, around(this.#trackOf(edge), edge))
        this.#patience -= near.length + 1
        if (this.isSpent) return
        if (polish(edge, this.#terrainOf(edge, this.#boxesAt(edge), near))) isBetter = true
        this.follow(edge)
      }
    }
  }

  /** Looks anew at where a line runs. */
  follow(edge: EdgeView): Track {
    edge.recalcPoints(null)
    this.#tracks.delete(edge)
    return this.#trackOf(edge)
  }

  #terrainOf(edge: EdgeView, boxes: Rect[], near: Track[]): Terrain {
    return new Terrain(edge, this.#endsOf(edge), boxes, near, this.mayLeaveSheet)
  }

  #trackOf(edge: EdgeView): Track {
    let track = this.#tracks.get(edge)
    if (!track) this.#tracks.set(edge, (track = new Track(edge.getCourse(), marksOn(bendsOf(edge), edge))))
    return track
  }

  #endsOf(edge: EdgeView, past?: Past): Ends {
    const ends = [edge.tail, edge.head]
    const isTwin = ({ tail, head }: EdgeView) => ends.includes(tail) && ends.includes(head)
    const isAlone = !this.edges.some(other => other !== edge && isTwin(other))
    return new Ends(edge, isAlone, past?.boxOf)
  }

  /** What a line might run along there. */
  #at(edge: EdgeView, ground: Rect): Track[] {
    this.#borders ??= bordersIn(this.nesting())
    const borders = this.#borders.filter(({ box }) => rectInRect(box, ground))
    return [...borders, ...this.#linesAt(edge, ground).map(each => this.#trackOf(each))]
  }

  #boxesAt(edge: EdgeView): Rect[] {
    const ground = grown(around(this.#trackOf(edge), edge), NEIGHBOURHOOD)
    return this.obstaclesOf(edge).filter(each => rectInRect(each, ground))
  }

  #linesAt(edge: EdgeView, ground: Rect): EdgeView[] {
    return this.edges.filter(other => other !== edge && reaches(other, ground) && !areTree(edge, other))
  }
}

/** Where a better way of a line might lead: near the one that it has, or at right angles beside its ends. */
function around({ box }: Track, { tail, head }: EdgeView): Rect {
  const ground = box.copy()
  for (const end of [tail, head]) if (end instanceof NodeView) ground.union(end.getBoundingBox())
  return grown(ground, NEIGHBOURHOOD)
}

/** Whether a line might run there. Most don't, so this makes no objects. */
function reaches({ points: { points } }: EdgeView, { x1, y1, x2, y2 }: Rect): boolean {
  return (
    points.some(({ x }) => x >= x1) &&
    points.some(({ x }) => x <= x2) &&
    points.some(({ y }) => y >= y1) &&
    points.some(({ y }) => y <= y2)
  )
}

const bordersIn = ({ nodes, levels, holders }: Nesting): Track[] =>
  [
    ...nodes.filter(node => levels.has(node)).map(node => node.getBorder()),
    ...holders.divisions.flatMap(bordersBetween),
  ].map(border => new Track(border))

/** Where bands begin and end. Most begin where another one ends. */
const bordersBetween = ({ views, areUpright }: Bands): Point[][] =>
  views.flatMap((band, i) => {
    const { x1, y1, x2, y2 } = band.getBoundingBox()
    const start = [new Point(x1, y1), areUpright ? new Point(x1, y2) : new Point(x2, y1)]
    const end = [areUpright ? new Point(x2, y1) : new Point(x1, y2), new Point(x2, y2)]
    return i === 0 ? [start, end] : [end]
  })

/** Lines of one kind may share their last part at right angles, as the branches of a tree of generalizations do. */
export const areTree = (edge: EdgeView, other: EdgeView): boolean =>
  edge.headEndStyle === EdgeView.ES_TRIANGLE &&
  edge.head === other.head &&
  edge.constructor === other.constructor &&
  edge.isRectilinear() &&
  other.isRectilinear()
