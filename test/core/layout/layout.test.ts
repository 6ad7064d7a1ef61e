/*
 * Lays out sample diagrams and generated ones, and measures the result instead of comparing it
 * with stored places: boxes must stay in what held them, lines must lead around boxes, and two
 * lines must not look like one. The helpers answer faults as readable texts, so an empty list
 * means success and a failure names the boxes. Notations are loaded before the first test, and a
 * generated diagram starts from a new project so that earlier boxes don't count. Random diagrams
 * come from fixed seeds and can be repeated.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { test } from 'node:test'
import {
  Coord,
  type Diagram,
  EdgeView,
  NodeView,
  ParasiticView,
  Point,
  type View,
} from 'tessaly/core/core.js'
import { draw } from '../../support/draw.js'
import { project, settle } from '../../support/drawn.js'
import { loadNotation, sketch } from '../../support/model.js'
import { seededRandom } from '../../support/random.js'

for (const notation of [
  'sysml',
  'bpmn',
  'erd',
  'dfd',
  'flowchart',
  'mindmap',
  'c4',
  'aws',
  'gcp',
  'wireframe',
])
  await loadNotation(notation)

await loadNotation(sketch)

const samples = new URL('../../../samples/', import.meta.url)

/**
 * Parasitic views are node views too, but here they count neither as obstacles nor as contents.
 */
const nodesOf = ({ ownedViews }: Diagram) =>
  ownedViews.filter(view => view instanceof NodeView).filter(view => !(view instanceof ParasiticView))

const isWithin = (inner: View, outer: View) => {
  const box = outer.getBoundingBox()
  box.expand(1)
  return Coord.isInside(inner.getBoundingBox(), box)
}

const nameOf = (view: View | null) => (view?.model as any)?.name || view?.getClassName()

/** The boxes that lines lead through although they don't end there, nor in anything that these hold. */
function crossed(diagram: Diagram): string[] {
  const nodes = nodesOf(diagram)
  return diagram.ownedViews
    .filter(view => view instanceof EdgeView)
    .flatMap(edge => {
      // A line may end on another line; then the views at both ends of that one count as its ends.
      const ends = [edge.tail, edge.head].flatMap(end =>
        end instanceof EdgeView ? [end.tail, end.head] : end,
      )
      const course = edge.getCourse()
      // A line has to cross the border of a box that holds its end, whether by place or as its
      // container.
      const isJoined = (node: View) =>
        ends.some(end => end && (end === node || isWithin(end, node) || end.containerView === node))
      return nodes
        .filter(node => !isJoined(node) && !ends.includes(node.containerView))
        .filter(node => {
          const box = node.getBoundingBox()
          // Shrunk by 3, so that a course which merely touches the border is no crossing.
          box.expand(-3)
          return Coord.wayInRect(course, box)
        })
        .map(node => `${nameOf(edge.tail)} → ${nameOf(edge.head)} crosses ${nameOf(node)}`)
    })
}

/** The pairs of lines that run so long right beside each other that they look like one. */
function together(diagram: Diagram, isTree = (_a: EdgeView, _b: EdgeView) => false): string[] {
  const edges = diagram.ownedViews.filter(view => view instanceof EdgeView)
  // Slicing behind i takes each pair once, and only the earlier line of a pair is walked along.
  return edges.flatMap((edge, i) =>
    edges
      .slice(i + 1)
      .filter(other => !isTree(edge, other) && longestRun(edge.getCourse(), other.getCourse()) > 32)
      .map(other =>
        [edge, other].map(({ tail, head }) => `${nameOf(tail)} → ${nameOf(head)}`).join(' runs along '),
      ),
  )
}

/**
 * Walks the course in steps of 2 and adds up the steps in a row that stay within 4 of the other
 * line. The sum runs on around corners and falls to 0 at the first step away. Seventeen near steps
 * make 34, the first sum above the limit of 32.
 */
function longestRun(course: Point[], other: Point[]): number {
  const STEP = 2
  let [run, longest] = [0, 0]
  for (const [i, to] of course.entries()) {
    // The first point has none before it, so from equals to, and with a distance of 0 the inner
    // loop neither runs nor divides by it.
    const from = course[i - 1] ?? to
    for (let along = 0; along < Coord.distance(from, to); along += STEP) {
      const part = along / Coord.distance(from, to)
      const p = new Point(from.x + part * (to.x - from.x), from.y + part * (to.y - from.y))
      const isNear = other.some((end, j) => j > 0 && Coord.distanceToLine(p, other[j - 1], end) < 4)
      run = isNear ? run + STEP : 0
      longest = Math.max(longest, run)
    }
  }
  return longest
}

test('after automatic layout, everything still lies in what it lay in, and lines lead around boxes', () => {
  for (const file of readdirSync(samples).filter(each => each.endsWith('.mdj'))) {
    project.manager.loadFromJson(JSON.parse(readFileSync(new URL(file, samples), 'utf8')))
    for (const diagram of project.repository.select('@Diagram') as Diagram[]) {
      settle(diagram)
      if (['UMLSequenceDiagram', 'UMLTimingDiagram', 'WFWireframeDiagram'].includes(diagram.getClassName())) {
        const before = app.repository.writeObject(diagram)
        diagram.layout()
        assert.equal(app.repository.writeObject(diagram), before, 'places have a meaning there')
        continue
      }
      const nodes = nodesOf(diagram)
      // Noted before the layout, which moves the boxes. Two boxes that fill the same place lie in
      // each other, so neither counts as the holder.
      const holds = nodes.flatMap(outer => {
        const isHeld = (inner: View) => inner !== outer && isWithin(inner, outer) && !isWithin(outer, inner)
        return nodes.filter(isHeld).map(inner => [inner, outer])
      })
      diagram.layout()
      settle(diagram)
      const left = holds.filter(([inner, outer]) => !isWithin(inner, outer))
      const faults = left.map(([inner, outer]) => `${nameOf(inner)} left ${nameOf(outer)}`)
      assert.deepEqual([...faults, ...crossed(diagram), ...together(diagram)], [], `${file}: ${diagram.name}`)
    }
  }
})

/** Draws boxes in rows of twenty, and lines between them by their numbers. */
function drawBoxes(count: number, lines: [from: number, to: number][]): (name?: string) => any {
  // Box 25, for example, stands at 500,60: column 5 times 100, row 1 times 60.
  const boxes = Array.from(
    { length: count },
    (_, i) => `Box ${i} ${(i % 20) * 100},${Math.floor(i / 20) * 60}`,
  )
  return draw(project.root, [...boxes, ...lines.map(([from, to]) => `Line ${from} ${to}`)].join(';'))
}

test('what stood first stays first, and each of many lines leaves a box at a place of its own', () => {
  project.manager.newProject()
  const parts = Array.from({ length: 12 }, (_, i) => i + 1)
  // The lines are drawn from box 12 down to box 1, so that their order cannot pass for the order
  // of the boxes.
  const view = drawBoxes(
    13,
    parts.toReversed().map(part => [part, 0]),
  )
  view().layout()
  settle(view())
  const places = parts.map(part => view(`${part}`).left)
  assert.deepEqual(
    places,
    places.toSorted((a, b) => a - b),
  )
  // The last point of each course is its end at box 0, where the twelve lines have to share the
  // border.
  const ends = parts.map(part => view(`${part}→0`).points.points.at(-1))
  for (const [i, end] of ends.entries())
    for (const other of ends.slice(0, i)) assert(Coord.distance(end, other) > 6, `${i}`)
})

test('a flow runs on in one direction, and what leads back to its beginning does just that', () => {
  project.manager.newProject()
  // Boxes 1, 2 and 3 form a ring that 0 leads into. Heads come to stand left of their tails, so 3
  // ends up leftmost and the line from 3 to 1 is the one that leads back.
  const view = drawBoxes(4, [
    [3, 1],
    [0, 1],
    [1, 2],
    [2, 3],
  ])
  view().layout('LR')
  const places = [3, 2, 1, 0].map(step => view(`${step}`).left)
  assert.deepEqual(
    places,
    places.toSorted((a, b) => a - b),
  )
})

test('no two lines run together after a layout, in whatever style', () => {
  const random = seededRandom(11)
  const below = (limit: number) => Math.floor(random() * limit)
  for (const style of [EdgeView.LS_RECTILINEAR, EdgeView.LS_OBLIQUE, EdgeView.LS_CURVE]) {
    for (let round = 0; round < 8; round++) {
      project.manager.newProject()
      // Box i + 1 is tied to one with a lower number, which connects the boxes without a ring; the
      // three fixed lines then add rings. The random sequence runs on from round to round.
      const tree = Array.from({ length: 11 }, (_, i): [number, number] => [i + 1, below(i + 1)])
      const view = drawBoxes(12, [...tree, [11, 2], [9, 3], [7, 1]])
      view().layout('TB', null, style)
      settle(view())
      assert.deepEqual([...crossed(view()), ...together(view())], [], `style ${style}, round ${round}`)
    }
  }
})

test('what has lines into a container stands in the order in which they end there', () => {
  project.manager.newProject()
  const view = draw(
    project.root,
    `Box A 0,0; Box B 0,100; Group G 300,0 300x300; Box X 340,60 in G; Box Y 340,160 in G;
     Line A Y; Line B X`,
  )
  view().layout('LR')
  // Either order will do as long as both sides agree, for then the two lines need not cross.
  assert.equal(view('A').top < view('B').top, view('Y').top < view('X').top)
})

test('in a large diagram, too, lines lead around boxes', () => {
  project.manager.newProject()
  const random = seededRandom(3)
  const lines = Array.from({ length: 320 }, (_, i): [number, number] => [
    i + 1,
    Math.floor(random() * (i + 1)),
  ])
  const view = drawBoxes(321, lines)
  settle(view())
  view().layout()
  settle(view())
  // Only crossings are checked at this size, not lines that run together.
  assert.deepEqual(crossed(view()), [])
})
