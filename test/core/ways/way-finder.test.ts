/*
 * Checks the ways that newly drawn lines find: around boxes, on the sheet, and apart from each
 * other. Before each test a new project and editor are made. open() then draws the boxes and has
 * to come first, since join() looks them up through the view function it sets. Lines drawn by
 * join() stay, so later ones in a test have to cope with earlier ones, and hits() and gap()
 * measure the outcome.
 */
import '../../support/fake-host.js'
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { Canvas, EdgeView, NodeView } from 'tessaly/core/core.js'
import { distance, wayInRect } from 'tessaly/core/graphics/coord.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { draw } from '../../support/draw.js'
import { loadNotation, sketch } from '../../support/model.js'
import { TestProject } from '../../support/project.js'
import { RecordingContext } from '../../support/recording-context.js'

await loadNotation(sketch)

/**
 * The numbers go into the lineStyle of the edges as they are, while the names only appear in the
 * titles of the tests.
 */
const styles = { rectilinear: 0, oblique: 1, 'round-cornered': 2, curved: 3 }

let project: TestProject
let editor: any
let view: (name?: string) => any

beforeEach(() => {
  project = new TestProject()
  app.engine = project.engine
  // The diagram is still null here. open() sets it on this same object, which recordConsequences
  // has been given, so the object must be changed and not replaced.
  editor = { diagram: null, canvas: new Canvas(new RecordingContext()) }
  recordConsequences(project.repository, editor)
})

function open(text: string): void {
  view = draw(project.root, text)
  editor.diagram = view()
}

/** Draws a line as a tool does, and sees that it can be undone. */
function join(from: string, to: string, lineStyle = EdgeView.LS_OBLIQUE): any {
  const [tail, head] = [view(from), view(to)]
  const model = Object.assign(new type.SketchLine(), { source: tail.model, target: head.model })
  const edge: any = Object.assign(new type.SketchLineView(), { tail, head, lineStyle })
  // All zeros, so the line brings no way of its own and the program has to find one.
  edge.initialize(null, 0, 0, 0, 0)
  project.edit(() => project.engine.addModelAndView(editor.diagram, model, edge, tail.model))
  return project.live(edge)
}

const nodes = () => editor.diagram.ownedViews.filter((each: any) => each instanceof NodeView)

/** What a line runs through although it doesn't end there. */
const hits = (edge: any) =>
  nodes()
    .filter(
      (node: any) =>
        node !== edge.tail && node !== edge.head && wayInRect(edge.getCourse(), node.getBoundingBox()),
    )
    .map((node: any) => node.model.name)

/** The least distance between a line and the corners and middles of another one. */
function gap(a: any, b: any): number {
  // Takes spots at a quarter, a half and three quarters of each stretch, never the corners or
  // ends. A single stretch from x 0 to 100 gives 25, 50 and 75.
  const spots = (edge: any) =>
    edge.getCourse().flatMap((p: any, i: number, all: any[]) => {
      if (i === 0) return []
      return [0.25, 0.5, 0.75].map(part => ({
        x: all[i - 1].x + part * (p.x - all[i - 1].x),
        y: all[i - 1].y + part * (p.y - all[i - 1].y),
      }))
    })
  // For each spot of a the nearest spot of b counts, and the largest of these distances is the
  // answer. Lines may therefore meet at their ends and still be apart: two equal level lines, one
  // 12 below the other, give 12, and identical ones give 0.
  return Math.max(...spots(a).map((p: any) => Math.min(...spots(b).map((q: any) => distance(p, q)))))
}

for (const [name, style] of Object.entries(styles)) {
  test(`a new ${name} line goes around what it doesn't join`, () => {
    // B stands exactly between A and C, and G lies across the direct way from C to E. The five
    // lines share one drawing.
    open('Box A 100,100; Box B 300,100; Box C 500,100; Box D 300,300; Box E 100,300; Group G 240,190 200x70')
    for (const [from, to] of ['AC', 'CA', 'CE', 'AD', 'EC'])
      assert.deepEqual(hits(join(from, to, style)), [], from + to)
  })

  test(`new ${name} lines beside the edge of the sheet can all be seen`, () => {
    // The boxes stand 16 from the left and upper edges, which leaves little room for detours.
    // Whatever has a negative coordinate would be off the sheet.
    open('Box A 16,16; Box B 16,96; Box C 16,176; Box D 136,16; Box E 256,16')
    for (const [from, to] of ['AC', 'CA', 'AC', 'AE', 'EA', 'AE', 'AA']) {
      const line = join(from, to, style)
      assert.ok(
        line.getCourse().every(({ x, y }: any) => x >= 0 && y >= 0),
        `${from}${to} ${line.points}`,
      )
      assert.deepEqual(hits(line), [], from + to)
    }
  })

  test(`a new ${name} line from a box across a border goes around what lies in there`, () => {
    open('Group G 16,16 300x100; Box A 30,90; Box B 160,72 in G; Box C 400,90')
    editor.diagram.arrangeDiagram(editor.canvas)
    // Only B matters. G may well be among the hits, as A starts inside its lower border at 116.
    assert.ok(!hits(join('A', 'C', style)).includes('B'))
  })

  test(`new ${name} lines between the same two views keep apart`, () => {
    open('Box A 100,100; Box B 400,100; Box C 100,400; Box D 400,420')
    for (const [from, to] of ['AB', 'AC', 'AD', 'AA']) {
      // The middle line runs the other way, so direction must not decide whether lines are kept
      // apart. AA does the same for loops.
      const lines = [join(from, to, style), join(to, from, style), join(from, to, style)]
      for (const [i, line] of lines.entries()) {
        for (const other of lines.slice(0, i)) assert.ok(gap(line, other) >= 10, `${from}${to} ${i}`)
      }
    }
  })
}

test('two lines that come to join the same views keep apart, too', () => {
  open('Box A 100,100; Box B 400,100; Box C 100,400; Box D 400,400')
  for (const [from, to, moved, dx] of [
    ['A', 'B', 'B', -100],
    ['C', 'D', 'D', -200],
  ] as const) {
    const [first, second] = [join(from, to, 0), join(from, to, 0)]
    // Both lines are joined to the moved box, so they get new ways in the same edit and could fall
    // onto each other.
    project.edit(() => project.engine.moveViews(editor, [view(moved)], dx, 130))
    assert.ok(gap(first, second) >= 10, from)
  }
  const [first, second] = [join('A', 'D'), join('A', 'C')]
  const points = second.points.copy()
  // The second line led to C until now. With D as its end it joins the same two boxes as the
  // first.
  project.edit(() => project.engine.reconnectEdge(editor, second, points, view('D'), view('D').model, false))
  assert.ok(gap(first, project.live(second)) >= 10)
})

test('lines between a view and what holds it have two ends, however many there are', () => {
  open('Group G 100,100 300x200; Box A 200,160 in G; Box B 260,220 in G')
  // A lies within G, so a line may find little room between them, and six others of several styles
  // are drawn alongside. It still has to keep both ends and stay on the sheet.
  for (const style of [0, 0, 0, 1, 1, 1, 3]) {
    const { points } = join('A', 'G', style).points
    assert.ok(points.length >= 2 && points.every(({ x, y }: any) => x >= 0 && y >= 0), `${points}`)
  }
})

test('the marks of new slanted lines to one view lie beside each other', () => {
  // Seen from A the three boxes lie in nearly the same direction, with slopes of about 0.40, 0.37
  // and 0.34, so direct lines would end almost at one spot.
  open('Box A 100,100; Box B 500,260; Box C 620,290; Box D 740,320')
  const ends = ['B', 'C', 'D'].map(from => join(from, 'A').points.points.at(-1))
  for (const [i, end] of ends.entries())
    for (const other of ends.slice(0, i)) assert.ok(distance(end, other) >= 12, `${ends}`)
})
