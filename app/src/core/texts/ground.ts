import { distance, isInside, lineInRect, normalizeRect, rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { hasTextsBeside } from '../views/free-labels.js'
import { NodeView } from '../views/node-view.js'
import { NodeLabelView } from '../views/parasitic-views.js'
import { outermost, type View } from '../views/view.js'
import { textsIn } from '../views/written-texts.js'
import { Grid, type Placed } from './grid.js'
import { rayFrom } from './places-beside-nodes.js'
import { Surroundings } from './surroundings.js'

/** The largest marks at the ends of lines are triangles. */
const MARK_LENGTH = 20
const MARK_WIDTH = 12

/** From this number on, lines of different views around a text are a thicket. */
const THICKET = 100

/** With what stays free around a text anyway, the width of two spaces. */
const SPACE = 6

/** A node; a part of the line of an edge, or of a border; a mark at a line's end; a text, and one that may give way. */
type Kind = 'node' | 'line' | 'border' | 'mark' | 'text' | 'loose'

/** Something that texts keep clear of, with the diagram's own view that it belongs to. */
class Thing extends Rect implements Placed {
  question = 0
  /** Which way a straight part runs. */
  readonly #isLeftwards: boolean
  readonly #isUpwards: boolean
  #line: [Point, Point] | null = null

  constructor(
    readonly kind: Kind,
    readonly owner: View,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
  ) {
    super(Math.min(x1, x2), Math.min(y1, y2), Math.max(x1, x2), Math.max(y1, y2))
    this.#isLeftwards = x1 > x2
    this.#isUpwards = y1 > y2
  }

  getLine(): [Point, Point] {
    if (this.#line) return this.#line
    const { x1, y1, x2, y2 } = this
    const [from, to] = this.#isLeftwards ? [x2, x1] : [x1, x2]
    const [start, end] = this.#isUpwards ? [y2, y1] : [y1, y2]
    return (this.#line = [new Point(from, start), new Point(to, end)])
  }

  /** Whether it is a slanted line whose box reaches into an area, but not the line itself. */
  passesBy(area: Rect): boolean {
    const isSlanted = this.kind === 'line' && this.x1 !== this.x2 && this.y1 !== this.y2
    return isSlanted && !lineInRect(...this.getLine(), area)
  }

  is(kind: Kind, x1: number, y1: number, x2: number, y2: number): boolean {
    return (
      this.kind === kind &&
      (this.#isLeftwards ? this.x1 === x2 && this.x2 === x1 : this.x1 === x1 && this.x2 === x2) &&
      (this.#isUpwards ? this.y1 === y2 && this.y2 === y1 : this.y1 === y1 && this.y2 === y2)
    )
  }
}

/** What lies where on a diagram, and where that has changed. */
export class Ground {
  /** By the views, or the groups of texts, that have told of them. */
  readonly #things = new Map<object, Thing[]>()
  readonly #grid = new Grid<Thing>()
  #changes = new Grid<Thing>()
  #changed: Rect | null = null
  #isFollowed = false
  /** Views with others in them, not only on their border. */
  #holders = new Set<View>()
  /** Where the words of views stand that hold nothing, although the end of a line lies on them. */
  #covered = new Map<View, Rect[]>()
  /** The place of each view among those of the diagram. */
  #ranks = new Map<View, number>()
  /** What is being told of something, and how much of it has been said. */
  #told: { owner: View; things: Thing[]; count: number } = { owner: null!, things: [], count: 0 }

  /** Begins to keep what changes, or doesn't. */
  follow(isFollowed: boolean): void {
    this.#isFollowed = isFollowed
    this.#changes = new Grid()
    this.#changed = null
  }

  hasChanged(areas: Rect[]): boolean {
    const changed = this.#changed
    if (!changed) return false
    return areas.some(area => rectInRect(changed, area) && this.#changes.find(area).length > 0)
  }

  /** Takes note of the order of a diagram's views. Answers those that have left their place among the others. */
  rank(views: View[]): View[] {
    const before = [...this.#ranks.keys()]
    const known = new Set(before)
    this.#ranks = new Map(views.map((view, i) => [view, i]))
    return movedWithin(
      before.filter(view => this.#ranks.has(view)),
      views.filter(view => known.has(view)),
    )
  }

  /** Of two texts the later one gives way. Those of nodes choose their places first. */
  comesBefore(a: View, b: View): boolean {
    const isEdge = a instanceof EdgeView
    return isEdge === b instanceof EdgeView ? this.#ranks.get(a)! < this.#ranks.get(b)! : !isEdge
  }

  /** What lies there counts as changed. */
  touch(key: object): void {
    for (const thing of this.#things.get(key) ?? []) this.#note(thing)
  }

  /** Finds out which of a diagram's views have others in them. */
  findHolders(views: View[]): void {
    this.#holders.clear()
    for (const view of views) {
      const holder = view.containerView && outermost(view.containerView)
      if (holder && !this.#holders.has(holder) && isInside(innerBoxOf(view), holder.getBoundingBox()))
        this.#holders.add(holder)
    }
  }

  /** Takes note of a view, but for those of its texts that look for a place themselves. */
  putView(view: View, loose: readonly View[]): void {
    const words = this.#covered.get(view)
    if (words) for (const word of [...words, ...textsIn(view)]) this.#note(thingAt('text', view, word))
    this.#begin(view, view)
    if (view.visible) {
      if (view instanceof EdgeView) this.#addEdge(view)
      else if (this.#holders.has(view)) this.#addHolder(view)
      else this.#addBox('node', view.getBoundingBox())
      if (!this.#holders.has(view)) this.#addTextsBeside(view, loose)
    }
    this.#end()
  }

  #addEdge(edge: EdgeView): void {
    this.#addLine('line', edge.getCourse())
    const { points } = edge.points
    if (points.length < 2) return
    if (edge.tailEndStyle !== EdgeView.ES_FLAT) this.#addBox('mark', endMark(points[0], points[1]))
    if (edge.headEndStyle !== EdgeView.ES_FLAT) this.#addBox('mark', endMark(points.at(-1)!, points.at(-2)!))
  }

  #addHolder(view: View): void {
    this.#addLine('border', view.getBorder())
    for (const text of textsIn(view)) this.#addBox('text', text)
  }

  #addTextsBeside(view: View, loose: readonly View[]): void {
    const isEdge = view instanceof EdgeView
    if (!isEdge && !hasTextsBeside(view)) return
    for (const part of view.subViews) {
      if (!part.visible || !(isEdge || part instanceof NodeLabelView) || loose.includes(part)) continue
      this.#addBox('text', part.getBoundingBox())
    }
  }

  /** Takes note of these, too. */
  putTexts(key: object, owner: View, places: Rect[]): void {
    this.#begin(key, owner)
    for (const place of places) this.#addBox('loose', place)
    this.#end()
  }

  remove(key: object): void {
    for (const thing of this.#things.get(key) ?? []) this.#leave(thing)
    this.#things.delete(key)
  }

  /** Each pass tells everything again. What is where it was stays. */
  #begin(key: object, owner: View): void {
    const things = this.#things.get(key) ?? []
    if (things.length === 0) this.#things.set(key, things)
    this.#told = { owner, things, count: 0 }
  }

  #end(): void {
    const { things, count } = this.#told
    while (things.length > count) this.#leave(things.pop()!)
  }

  #addBox(kind: Kind, { x1, y1, x2, y2 }: Rect): void {
    this.#add(kind, x1, y1, x2, y2)
  }

  #addLine(kind: Kind, course: Point[]): void {
    for (let i = 1; i < course.length; i++) {
      this.#add(kind, course[i - 1].x, course[i - 1].y, course[i].x, course[i].y)
    }
  }

  #add(kind: Kind, x1: number, y1: number, x2: number, y2: number): void {
    const { owner, things } = this.#told
    const place = this.#told.count++
    const known = things[place]
    if (known?.is(kind, x1, y1, x2, y2)) return
    if (known) this.#leave(known)
    const thing = new Thing(kind, owner, x1, y1, x2, y2)
    things[place] = thing
    this.#grid.add(thing)
    this.#note(thing)
  }

  #leave(thing: Thing): void {
    this.#grid.remove(thing)
    this.#note(thing)
  }

  #note(change: Thing): void {
    if (!this.#isFollowed) return
    this.#changes.add(change)
    if (this.#changed) this.#changed.union(change)
    else this.#changed = change.copy()
  }

  /**
   * What a text of a view has to get along with in an area, beside those of that view that look for a place, too. Of two
   * views whose texts could give way, those of the later one do. `ends` are the view's own.
   */
  around(view: View, ends: End[], area: Rect): Surroundings {
    const isEdge = view instanceof EdgeView
    const surroundings = isEdge
      ? new Surroundings([view.getCourse()], [], [], [])
      : new Surroundings([], [], [], [], [rayFrom(view as NodeView)], [])
    const { others, borders, boxes, rivals } = surroundings
    const things = this.#grid.find(area)
    for (const thing of things) {
      const { kind, owner } = thing
      if (kind === 'node') {
        if (!isEdge && owner !== view && owner.containerView === view.containerView && hasTextsBeside(owner))
          rivals.push(rayFrom(owner as NodeView))
        if (holdsOneOf(ends, owner, thing)) {
          const words = textsIn(owner)
          this.#covered.set(owner, words)
          borders.push(owner.getBorder())
          boxes.push(...words.filter(word => rectInRect(word, area)))
        } else if (owner !== view) boxes.push(thing)
      } else if (kind === 'line') {
        if (isEdge && (owner === view || liesOn(owner as EdgeView, view))) continue
        const canBeNamed = owner.subViews.length > 0 // nobody takes a text for that of a link to a note
        ;(canBeNamed ? others : borders).push(thing.getLine())
      } else if (kind === 'border') {
        borders.push(thing.getLine())
      } else if (owner === view ? kind === 'text' : kind !== 'loose' || this.comesBefore(owner, view)) {
        boxes.push(owner === view || kind === 'mark' ? thing : withSpace(thing))
      }
    }
    // Curves have many parts.
    if (others.length >= THICKET) {
      const lines = things.filter(({ kind }) => kind === 'line')
      surroundings.isThicket = new Set(lines.map(({ owner }) => owner)).size >= THICKET
    }
    // Texts may stand in the free room of what holds something, unless their line only leads up to it.
    if (isEdge) {
      for (const { node, inner } of ends)
        if (this.#holders.has(node) && !holdsOneOf(ends, node, inner)) boxes.push(node.getBoundingBox())
    }
    return surroundings
  }
}

const thingAt = (kind: Kind, owner: View, { x1, y1, x2, y2 }: Rect) => new Thing(kind, owner, x1, y1, x2, y2)

/** Whether one of the nodes, but for the owner of the area, lies in an area. */
function holdsOneOf(ends: End[], owner: View, area: Rect): boolean {
  for (const { node, inner } of ends) if (node !== owner && isInside(inner, area)) return true
  return false
}

/** Two texts side by side are read as one when they are nearer to each other. */
const withSpace = ({ x1, y1, x2, y2 }: Rect) => new Rect(x1 - SPACE, y1, x2 + SPACE, y2)

/** Some of a list's items, so that all others have kept their order. */
function movedWithin<Item>(before: Item[], after: Item[]): Item[] {
  const moved = new Set<Item>()
  for (let i = 0, j = 0; i < before.length && j < after.length; ) {
    if (before[i] === after[j]) [i, j] = [i + 1, j + 1]
    else if (moved.has(before[i])) i++
    else if (moved.has(after[j])) j++
    else moved.add(before[i + 1] === after[j] ? before[i] : after[j])
  }
  return [...moved]
}

interface End {
  node: NodeView
  /** What must lie in another node for this one to do so. */
  inner: Rect
}

/** The nodes that a line joins, or the node itself. */
export function joinedBy(view: View): End[] {
  const ends: End[] = []
  for (const end of view instanceof EdgeView ? [view.tail, view.head] : [view]) {
    for (const node of end instanceof EdgeView ? [end.tail, end.head] : [end])
      if (node instanceof NodeView) ends.push({ node, inner: innerBoxOf(node) })
  }
  return ends
}

/** It may reach over the border of what it lies in by a pixel. */
function innerBoxOf(node: View): Rect {
  const box = node.getBoundingBox()
  box.expand(-1)
  return box
}

/** About where the mark is drawn with which a line begins. */
function endMark(end: Point, next: Point): Rect {
  const part = Math.min(1, MARK_LENGTH / (distance(end, next) || 1))
  const [x, y] = [end.x + part * (next.x - end.x), end.y + part * (next.y - end.y)]
  const box = new Rect(end.x, end.y, x, y)
  normalizeRect(box)
  box.expand(MARK_WIDTH / 2)
  return box
}

/** Whether two lines can't be told apart. */
function liesOn(a: EdgeView, b: EdgeView): boolean {
  if (!(a.tail === b.tail && a.head === b.head) && !(a.tail === b.head && a.head === b.tail)) return false
  const points = a.tail === b.tail ? a.points.points : a.points.points.toReversed()
  return points.length === b.points.count() && points.every((p, i) => distance(p, b.points.points[i]) < 3)
}
