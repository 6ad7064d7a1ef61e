import { rectInRect } from '../graphics/coord.js'
import { Point } from '../graphics/point.js'
import type { Rect } from '../graphics/rect.js'
import { EdgeView } from '../views/edge-view.js'
import { grown } from './detours.js'
import type { Nesting } from './nesting.js'
import { costOf, polish } from './polish.js'
import { Track } from './tracks.js'

/** So often all lines are looked at, for each better way may bring about others. */
const MOST_TURNS = 3

/** A way is compared with those near it. After so many the others stay as they are: it would take too long. */
const MOST_COMPARED = 400

/** How far around a line others matter. */
const AROUND = 40

/** All lines of a diagram as they run now, with the borders of nodes: a line along one of these isn't seen either. */
export class Traffic {
  readonly #tracks = new Map<EdgeView, Track>()
  readonly #borders: Track[]

  constructor(
    edges: Iterable<EdgeView>,
    { nodes, levels }: Nesting,
    readonly obstaclesOf: (edge: EdgeView) => Rect[],
  ) {
    for (const edge of edges) this.#tracks.set(edge, new Track(edge.getCourse()))
    const containers = nodes.filter(node => levels.has(node))
    this.#borders = containers.map(node => new Track(outlineOf(node.getBoundingBox())))
  }

  /** Whether a line runs through something, or can't be told apart from another one. */
  isUnclear(edge: EdgeView): boolean {
    const track = this.#tracks.get(edge)!
    return track.meets(this.obstaclesOf(edge)) || track.findShared(this.#near(edge)) !== null
  }

  /** The lines that one can't be told apart from. */
  findBeside(edge: EdgeView): EdgeView[] {
    const track = this.#tracks.get(edge)!
    const beside = [...this.#tracks].filter(
      ([other, { box }]) => other !== edge && rectInRect(box, track.box),
    )
    return beside.flatMap(([other, each]) =>
      areTree(edge, other) || track.compare(each).length === 0 ? [] : other,
    )
  }

  /** Gives each unclear line a better way among all others, if there is one. */
  clear(edges: EdgeView[]): void {
    let patience = MOST_COMPARED
    for (let turn = 0, isBetter = true; isBetter && turn < MOST_TURNS; turn++) {
      isBetter = false
      for (const edge of edges) {
        if (edge.tail instanceof EdgeView || edge.head instanceof EdgeView) this.follow(edge)
        if (!this.isUnclear(edge)) continue
        const near = this.#near(edge)
        patience -= near.length + 1
        if (patience < 0) return
        if (!polish(edge, this.obstaclesOf(edge), near)) continue
        this.follow(edge)
        isBetter = true
      }
    }
  }

  /** What speaks against the way of a line, in pixels that it would rather run farther. */
  costOf(edge: EdgeView): number {
    this.follow(edge)
    return costOf(edge, this.obstaclesOf(edge), this.#near(edge))
  }

  /** Looks anew at where a line runs. */
  follow(edge: EdgeView): void {
    edge.recalcPoints(null)
    this.#tracks.set(edge, new Track(edge.getCourse()))
  }

  /** What runs near a line, or might be met by a better way of it. */
  #near(edge: EdgeView): Track[] {
    const ground = grown(this.#tracks.get(edge)!.box, AROUND)
    const isNear = ({ box }: Track) => rectInRect(box, ground)
    const near = this.#borders.filter(isNear)
    for (const [other, track] of this.#tracks)
      if (other !== edge && isNear(track) && !areTree(edge, other)) near.push(track)
    return near
  }
}

/** Lines of one kind may share their last part at right angles, as the branches of a tree of generalizations do. */
const areTree = (edge: EdgeView, other: EdgeView): boolean =>
  edge.headEndStyle === EdgeView.ES_TRIANGLE &&
  edge.head === other.head &&
  edge.constructor === other.constructor &&
  edge.isRectilinear() &&
  other.isRectilinear()

const outlineOf = ({ x1, y1, x2, y2 }: Rect): Point[] => [
  new Point(x1, y1),
  new Point(x2, y1),
  new Point(x2, y2),
  new Point(x1, y2),
  new Point(x1, y1),
]
