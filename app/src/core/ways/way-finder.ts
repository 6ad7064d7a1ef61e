import type { Diagram } from '../diagram.js'
import { grown, wayInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { Nesting } from '../views/nesting.js'
import { NodeView } from '../views/node-view.js'
import type { View } from '../views/view.js'
import { areasBeside, bow, liesOn, meets, partsOf } from './apart.js'
import { leadAround } from './detours.js'
import { findsWay } from './led-lines.js'
import { chooseLoop } from './loops.js'
import { MOST_LED, TOUCHING } from './measures.js'
import { Obstacles } from './obstacles.js'
import type { Past } from './past.js'
import { takeOutSteps } from './steps.js'
import { marksOn, Track } from './tracks.js'
import { areTree, Traffic } from './traffic.js'

/** A line that would have to pass more than this goes straight across the diagram. */
const MOST_PASSED = 50

/** A way without the bends that a line had has to be so much better, in pixels that it is shorter. */
const BENDS_KEPT = 100

/** A way with a step that one hardly sees has to be so much better. */
const STEPPED = 300

/** So often a line looks for a way that is clear, each time also apart from those that it ran along. */
const MOST_TRIES = 2

/** A line that crosses more than so many others doesn't look for a way around these. */
const MOST_AVOIDED = 3

/** Knows what lies about on a diagram, where everything stays as long as lines are looked after. */
export class WayFinder {
  #nesting: Nesting | null = null
  #obstacles: Obstacles | null = null
  #traffic: Traffic | null = null
  #reaches: [node: NodeView, reach: Rect][] | null = null
  /** What is in the way between two views: a line that looks for its own asks many times in a row. */
  #last: { tail: View | null; head: View | null; obstacles: Rect[] } | null = null

  constructor(readonly diagram: Diagram) {}

  /**
   * Leads a line apart from others between the same two views, and around what it doesn't join. Its bends stay; where
   * nothing is in the way, so does all of it.
   */
  leadFreely(edge: EdgeView): void {
    if (!findsWay(edge)) return
    if (edge.tail === edge.head) {
      chooseLoop(edge, this.findTwins(edge), this.diagram.edgesAt(edge.tail!), this.#obstaclesFor(edge))
      return
    }
    if (!this.isFree(edge)) this.#lead(edge)
  }

  /** Also apart from some other lines. */
  #lead(edge: EdgeView, company: EdgeView[] = []): void {
    const others = [...this.findTwins(edge), ...company]
    const boxes = this.#obstaclesFor(edge)
    const texts = others.flatMap(({ subViews }) =>
      subViews.filter(view => view.visible && view instanceof NodeView).map(view => view.getBoundingBox()),
    )
    const stops = edge.points.points.slice(1, edge.isRectilinear() ? 1 : -1)
    if (!edge.isRectilinear() && stops.length === 0 && !meets(edge, boxes)) {
      if (bow(edge, others, [...boxes, ...texts]) || bow(edge, others, boxes)) return
    }
    const areas = others.flatMap(other => areasBeside(other, edge))
    const beside = this.diagram.ownedViews.filter((view): view is EdgeView => view instanceof EdgeView)
    const apart = beside.filter(other => other !== edge && !areTree(edge, other))
    const courses = apart.map(other => other.points.points)
    const [bends, lines] = [courses.flatMap(course => course.slice(1, -1)), courses.flatMap(partsOf)]
    const lead = (areas: Rect[]) => leadAround(edge, boxes, { areas, most: MOST_PASSED, bends, lines, stops })
    void (lead([...areas, ...texts]) || lead(areas) || lead([]))
    edge.recalcPoints(null)
    this.#takeOutSteps(edge)
  }

  #takeOutSteps(edge: EdgeView): void {
    takeOutSteps(
      edge,
      this.#obstaclesFor(edge).map(each => grown(each, TOUCHING)),
    )
  }

  /** Leads some lines freely, and also apart from all others if they are few. */
  leadAll(edges: EdgeView[]): void {
    for (const edge of edges) this.leadFreely(edge)
    if (edges.length > MOST_LED) return
    const ways = edges.filter(edge => findsWay(edge) && edge.tail !== edge.head)
    for (const edge of ways) {
      if (this.isUnclear(edge) || this.#findAvoidable(edge).length > 0) this.leadClearly(edge)
      else this.#polish([edge])
    }
  }

  /** Lets a line at right angles run straight from or to the middle of the smaller box, where nothing speaks against it. */
  aim(edge: EdgeView): void {
    const { tail, head } = edge
    const { points } = edge.points
    if (!edge.isRectilinear() || !findsWay(edge) || tail === head) return
    if (!(tail instanceof NodeView && head instanceof NodeView)) return
    const [from, to] = [tail.getCenter(), head.getCenter()]
    const x = Math.floor((tail.width < head.width ? from : to).x)
    const y = Math.floor((tail.height < head.height ? from : to).y)
    const ways: Point[][] = []
    if ([tail, head].every(({ left, right }) => left < x && x < right))
      ways.push([new Point(x, from.y), new Point(x, to.y)])
    if ([tail, head].every(({ top, bottom }) => top < y && y < bottom))
      ways.push([new Point(from.x, y), new Point(to.x, y)])
    const isStraight = (way: Point[]) => {
      edge.points.points = way
      edge.recalcPoints(null)
      return edge.points.count() === 2 && this.isFree(edge) && !this.isUnclear(edge)
    }
    if (!ways.some(isStraight)) this.giveBack(edge, points)
  }

  /** The lines that it crosses, unless it would hardly get around so many. */
  #findAvoidable(edge: EdgeView): EdgeView[] {
    const crossed = this.#getTraffic().findCrossed(edge)
    return crossed.length > MOST_AVOIDED ? [] : crossed
  }

  /** Gives a line the clearest way that can be found. Its bends stay unless it is much clearer without them. */
  leadClearly(edge: EdgeView): void {
    const traffic = this.#getTraffic()
    if (traffic.isSpent || edge.tail === edge.head || !findsWay(edge)) {
      this.leadFreely(edge)
      return
    }
    const { points } = edge.points
    const ways = [points, [points[0], points.at(-1)!]]
    if (edge.isRectilinear() || points.length === 2) ways.pop()
    let [best, least] = [points, Infinity]
    const known = new Set<string>()
    for (const [i, way] of ways.entries()) {
      const company = new Set<EdgeView>()
      for (let turn = 0; turn < MOST_TRIES; turn++) {
        edge.points.points = way.map(each => each.copy())
        edge.recalcPoints(null)
        if (turn === 0) this.leadFreely(edge)
        else this.#lead(edge, [...company])
        const found = edge.points.__write()
        if (known.has(found)) break
        known.add(found)
        this.#polish([edge]) // ways are compared as they will be
        const cost = traffic.costOf(edge) + i * BENDS_KEPT
        if (cost >= least) break
        ;[best, least] = [edge.points.points, cost]
        const others = [...traffic.findCompany(edge), ...this.#findAvoidable(edge)]
        if (!traffic.isUnclear(edge) && others.length === 0) break
        for (const other of others) company.add(other)
      }
    }
    this.giveBack(edge, best)
  }

  /** Lets a line take the way against which least speaks; some begin with a handicap. */
  takeBest(edge: EdgeView, ways: { points: Point[]; handicap: number }[]): void {
    let [best, least] = [ways[0].points, Infinity]
    for (const { points, handicap } of ways) {
      this.giveBack(
        edge,
        points.map(each => each.copy()),
      )
      const cost = this.costOf(edge) + handicap
      if (cost < least) [best, least] = [edge.points.points, cost]
    }
    this.giveBack(edge, best)
  }

  /** Lets a line run as it did, and others know it. */
  giveBack(edge: EdgeView, points: Point[]): void {
    edge.points.points = points
    this.#traffic?.follow(edge)
  }

  /** Looks once more at lines that have found their ways one after the other. */
  clear(edges: EdgeView[]): void {
    if (edges.length > 1) this.#polish(edges)
  }

  /** Makes ways better, and takes steps out of them unless much speaks against that. */
  #polish(edges: EdgeView[]): void {
    this.#getTraffic().clear(edges)
    for (const edge of edges) {
      const { points } = edge.points
      this.#takeOutSteps(edge)
      if (edge.points.points === points) continue
      const [without, cost] = [edge.points.points, this.costOf(edge)]
      this.giveBack(edge, points)
      if (this.costOf(edge) + STEPPED >= cost) this.giveBack(edge, without)
    }
  }

  /** Whether a line runs through something, or can't be told apart from another one. */
  isUnclear(edge: EdgeView): boolean {
    return this.#getTraffic().isUnclear(edge)
  }

  /** The same, where that wasn't so before. */
  hasBecomeUnclear(edge: EdgeView, past: Past): boolean {
    const before = past.courseOf(edge)
    const wasStruck = (obstacle: Rect) => {
      const owner = this.#obstacles!.ownerOf(obstacle)
      const area = takenBack(obstacle, owner.getBoundingBox(), past.boxOf(owner))
      return wayInRect(before, grown(area, TOUCHING))
    }
    if (this.#struckBy(edge).some(each => !wasStruck(each))) return true
    const trackThen = (each: EdgeView) => {
      const course = past.courseOf(each)
      return new Track(course, marksOn(course, each))
    }
    const then = trackThen(edge)
    const wereApart = (other: EdgeView) => !then.isMixedUpWith(trackThen(other))
    return this.#getTraffic().findCompany(edge).some(wereApart)
  }

  hasFlaw(edge: EdgeView): boolean {
    return this.#getTraffic().hasFlaw(edge)
  }

  /** Whether it ends where nobody would lead it, only since its ends have moved. */
  hasNewFlaw(edge: EdgeView, past: Past): boolean {
    return this.#getTraffic().hasFlaw(edge) && !this.#getTraffic().hasFlaw(edge, past)
  }

  /** What speaks against the way of a line, in pixels that it would rather run farther. */
  costOf(edge: EdgeView): number {
    return this.#getTraffic().costOf(edge)
  }

  /** Leads a line only if it can't be told apart from another one between the same views. */
  keepApart(edge: EdgeView): void {
    if (this.findTwins(edge).some(other => liesOn(edge, other))) this.leadFreely(edge)
  }

  /** Whether a line can be told apart from others between the same views, and runs through nothing else. */
  isFree(edge: EdgeView): boolean {
    return !this.findTwins(edge).some(other => liesOn(edge, other)) && !this.isStruck(edge)
  }

  /** Whether a line runs through something that it doesn't join. */
  isStruck(edge: EdgeView): boolean {
    return this.#struckBy(edge).length > 0
  }

  /** What a line runs through that it doesn't join. */
  #struckBy(edge: EdgeView): Rect[] {
    const { tail, head } = edge
    const course = edge.getCourse()
    const meets = (area: Rect) => wayInRect(course, grown(area, TOUCHING))
    this.#reaches ??= this.diagram.ownedViews
      .filter(view => view instanceof NodeView)
      .map(node => [node, node.getReach()])
    const isNear = this.#reaches.some(([node, reach]) => node !== tail && node !== head && meets(reach))
    return isNear ? this.#obstaclesFor(edge).filter(meets) : []
  }

  /** The other lines between the same two views. */
  findTwins(edge: EdgeView): EdgeView[] {
    const ends = [edge.tail!, edge.head!]
    const isBetween = ({ tail, head }: EdgeView) => ends.includes(tail!) && ends.includes(head!)
    return this.diagram
      .edgesAt(ends[0])
      .filter(
        other => other !== edge && isBetween(other) && (other.tail === other.head) === (ends[0] === ends[1]),
      )
  }

  #obstaclesFor(edge: EdgeView): Rect[] {
    const { tail, head } = edge
    const last = this.#last
    if (last?.tail === tail && last.head === head) return last.obstacles
    this.#obstacles ??= new Obstacles(this.#getNesting())
    const obstacles = this.#obstacles.keptClearBy(edge)
    this.#last = { tail, head, obstacles }
    return obstacles
  }

  #getNesting(): Nesting {
    this.#nesting ??= new Nesting(this.diagram.ownedViews, this.diagram.getBands())
    return this.#nesting
  }

  #getTraffic(): Traffic {
    this.#traffic ??= new Traffic(
      this.diagram.ownedViews
        .filter((view): view is EdgeView => view instanceof EdgeView)
        .filter(({ points }) => points.count() > 1),
      () => this.#getNesting(),
      edge => {
        const areas = this.#obstaclesFor(edge)
        return this.#obstacles!.roomsKeptClear(areas)
      },
    )
    return this.#traffic
  }
}

/** Where a part of a box was when that had another place or size: each of its sides keeps to the nearer one of the box. */
function takenBack(part: Rect, box: Rect, before: Rect): Rect {
  const x = (at: number) => at + (at - box.x1 < box.x2 - at ? before.x1 - box.x1 : before.x2 - box.x2)
  const y = (at: number) => at + (at - box.y1 < box.y2 - at ? before.y1 - box.y1 : before.y2 - box.y2)
  return new Rect(x(part.x1), y(part.y1), x(part.x2), y(part.y2))
}
