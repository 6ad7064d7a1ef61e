/*
 * Builds small diagrams from boxes and lines in memory and checks how they are drawn, hit,
 * selected, searched, measured and laid out. Drawing goes to a context that writes its operations
 * down as lines of text, so order and position can be compared without a screen. Most tests share
 * that one context, and `take` hands out what has gathered since it was last called.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import {
  Canvas,
  Diagram,
  EdgeLabelView,
  EdgeView,
  LabelView,
  NodeLabelView,
  NodeView,
  type View,
} from 'tessaly/core/core.js'
import { errorsOf } from '../support/console.js'
import '../support/model.js'
import { RecordingContext } from '../support/recording-context.js'

const context = new RecordingContext()
const canvas = new Canvas(context)

class Box extends NodeView {
  drawObject(canvas: Canvas) {
    canvas.rect(this.left, this.top, this.right, this.bottom)
  }
}

function diagramOf(...views: View[]): Diagram {
  const diagram = new Diagram()
  for (const view of views) diagram.addOwnedView(view)
  return diagram
}

function box(x: number, y: number, fields: Partial<Box> = {}): Box {
  const view = Object.assign(new Box(), fields)
  // The fields are set before the view gets its place; every box measures 10 by 10 from the given
  // corner.
  view.initialize(null, x, y, x + 10, y + 10)
  return view
}

/** The left sides of the boxes drawn, in their order. */
function lefts(): number[] {
  // A line such as `stroke R20,0 30,10` is cut after its first eight characters, and parsing stops
  // at the comma, which leaves 20.
  return context.take().flatMap(line => (line.startsWith('stroke R') ? Number.parseFloat(line.slice(8)) : []))
}

test('views are drawn and hit in their z order, which may change', () => {
  // The point 9,5 lies in all three boxes. `zIndex` governs painting, so a comes last and on top,
  // but the hit goes by `selectZIndex`; that is equal for all, and the last one in the list, c, is
  // found.
  const [a, b, c] = [box(0, 0, { zIndex: 1 }), box(5, 0), box(8, 0)]
  const diagram = diagramOf(a, b, c)
  const hit = () => diagram.getViewAt(canvas, 9, 5)
  diagram.drawDiagram(canvas)
  assert.deepEqual([lefts(), hit()], [[5, 8, 0], c])
  // Now c is painted on top, yet a is hit because of its higher `selectZIndex`.
  a.selectZIndex = 1
  c.zIndex = 2
  diagram.drawDiagram(canvas)
  assert.deepEqual([lefts(), hit()], [[5, 0, 8], a])
  diagram.removeOwnedView(a)
  assert.equal(hit(), c)
  assert.equal(a._parent, null)
  // Nothing is drawn between the move and the question, so hits must not rely on places remembered
  // from the last drawing. With c at 90 to 100, the point 9,5 belongs to b.
  c.left = 90
  assert.deepEqual([hit(), diagram.getViewAt(canvas, 95, 5)], [b, c], 'where they are now')
  // Views in the last argument are passed over.
  assert.equal(diagram.getViewAt(canvas, 95, 5, false, null, new Set([c])), null)
})

test('a view that fails is left out; the others and the marks are drawn as ever', () => {
  class Faulty extends Box {
    drawObject(canvas: Canvas) {
      // Leaves a stored state and a changed alpha behind before the null point throws, so the
      // caller has to put the canvas in order before it goes on.
      canvas.storeState()
      canvas.alpha = 0.2
      canvas.polyline([null as any])
    }
  }
  const diagram = diagramOf(new Faulty(), box(20, 0, { sizable: NodeView.SZ_NONE }))
  diagram.selectView(diagram.ownedViews[1])
  const errors = errorsOf(() => diagram.drawDiagram(canvas))
  assert.match(errors.join(), /^Faulty .*TypeError/)
  const drawn = context.take()
  assert.equal(drawn[0], 'stroke R20,0 30,10')
  assert.equal(drawn.length, 3)
})

test('a line that lies behind its ends follows them at once, and so does what hangs on it', () => {
  /** Takes its place only when it is arranged. */
  class Late extends Box {
    place = 0
    arrange() {
      this.left = this.place
    }
  }
  class Line extends EdgeView {
    reached = 0
    /**
     * Reads the head as it is at this moment: another line's `reached`, or else a box's left side.
     * Arranged too early, it gets 0.
     */
    arrange() {
      this.reached = (this.head as any).reached ?? (this.head as Box).left
    }
  }
  const node = new Late()
  const line = Object.assign(new Line(), { tail: node, head: node })
  const upon = Object.assign(new Line(), { tail: node, head: line })
  // The least favourable order: each line stands before the thing it depends on, and the node that
  // moves comes last. One pass through this list would leave both lines at 0.
  const diagram = diagramOf(line, upon, node)
  node.place = 100
  diagram.arrangeDiagram(canvas)
  assert.deepEqual([line.reached, upon.reached], [100, 100])
})

test('what is out of sight is arranged, not painted', () => {
  // Lies beyond the screen of 400 by 300, so it must not be painted. The box at 9000 lies outside
  // too, but its label hangs on a box at 50, which is enough to have it painted.
  const far = box(5000, 0)
  const label = Object.assign(new NodeLabelView(), { text: 'near', width: 10, height: 10 })
  const withLabel = box(9000, 0)
  withLabel.addSubView(Object.assign(label, { hostNode: box(50, 0) }))
  const diagram = diagramOf(box(0, 0), far, withLabel)
  const screen = Object.assign(new RecordingContext(), {
    canvas: { width: 400, height: 300 },
    getTransform: () => ({ a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 }) as DOMMatrix,
  })
  // Only arranging can widen the box from 10 to 70, which proves that the unpainted view was
  // arranged.
  far.minWidth = 70
  diagram.drawDiagram(new Canvas(screen))
  const boxes = screen.take().filter(line => line.startsWith('stroke'))
  assert.deepEqual(boxes, ['stroke R0.5,0.5 10.5,10.5', 'stroke R9000.5,0.5 9010.5,10.5'])
  assert.equal(far.width, 70)
})

test('selecting by area and all', () => {
  const node = box(0, 0)
  const compartment = new LabelView()
  node.addSubView(compartment)
  const edge = Object.assign(new EdgeView(), { tail: node, head: box(100, 0) })
  edge.initialize(null, 0, 0, 0, 0)
  const label = new EdgeLabelView()
  label.initialize(null, 50, 20, 60, 30)
  edge.addSubView(label)
  const diagram = diagramOf(node, edge, box(200, 200), box(0, 0, { enabled: false }))
  // The corners come in reverse and mean 10,10 to 50,30. Touching is enough: the node ends at
  // 10,10 and the label begins at 50. The compartment and the disabled box are left out.
  diagram.selectArea(canvas, 50, 30, 10, 10)
  assert.deepEqual(diagram.selectedViews, [node, edge, label])
  assert(node.selected && label.selected)

  label.visible = false
  // Deselecting the hidden label by itself leaves it selected; `deselectAll` further down does
  // clear it.
  diagram.deselectView(label)
  assert(label.selected)
  diagram.deselectView(node)
  assert.deepEqual(diagram.selectedViews, [edge, label])
  assert.deepEqual([diagram.canCopyViews(), diagram.canDeleteViews()], [true, true], 'a label with its line')
  diagram.deselectView(edge)
  // A label alone can be neither copied nor deleted, whereas an empty selection may be copied.
  assert.deepEqual([diagram.canCopyViews(), diagram.canDeleteViews()], [false, false])
  diagram.deselectAll()
  assert.deepEqual([label.selected, diagram.selectedViews, diagram.canCopyViews()], [false, [], true])

  label.visible = true
  diagram.selectAll()
  assert.deepEqual(new Set(diagram.selectedViews), new Set([node, edge, label, diagram.ownedViews[2]]))
  assert.equal(node.getParentField(), 'ownedViews')
})

test('finding views', () => {
  const model = new Diagram()
  const inner = box(2, 2, { model })
  const outer = box(0, 0)
  outer.addSubView(inner)
  const above = new EdgeView()
  // Points are written as x:y, so this line runs straight across the middle of the outer box.
  above.points.__read('0:5;10:5')
  const diagram = diagramOf(outer, above)
  assert.equal(diagram.getViewAt(canvas, 5, 5), above)
  // The type filter looks past the line that was found above and reaches the box beneath it.
  assert.equal(diagram.getViewAt(canvas, 5, 5, true, NodeView), outer)
  assert.equal(diagram.getViewAt(canvas, 500, 5), null)
  assert.equal(diagram.getBottomViewAt(canvas, 5, 5), inner)
  assert.equal(diagram.getViewOf(model), inner)
  assert.equal(diagram.getViewOf(model, EdgeView), null)
  assert.equal(diagram.getOwnedViewById(outer._id), outer)
  const seen: unknown[] = []
  diagram.traverse(each => seen.push(each))
  assert.deepEqual(seen, [diagram, outer, inner, above])
})

test('boxes around everything and around the selection', () => {
  const values = ({ x1, y1, x2, y2 }: { x1: number; y1: number; x2: number; y2: number }) => [x1, y1, x2, y2]
  assert.deepEqual(values(new Diagram().getBoundingBox()), [0, 0, 0, 0])
  const diagram = diagramOf(box(50, 50, { visible: false }), box(100, 70), box(0, 0, { visible: false }))
  // The hidden box in first place still counts, while the hidden one at 0,0 further on does not
  // widen the result.
  assert.deepEqual(values(diagram.getBoundingBox()), [50, 50, 110, 80])
  // With nothing selected, left exceeds right; an empty diagram above gives zeros instead.
  assert.deepEqual(values(diagram.getSelectedBoundingBox()), [10000, 10000, -10000, -10000])
  diagram.selectView(diagram.ownedViews[1])
  assert.deepEqual(values(diagram.getSelectedBoundingBox()), [100, 70, 110, 80])
})

test('what a diagram takes in', () => {
  const diagram = new Diagram()
  assert.deepEqual([diagram.canContainKind('Tag'), diagram.canContainKind('Model')], [true, false])
  assert(diagram.canPasteViews([]))
  assert(!diagram.canPasteViews([new NodeView()]))
  // This list names the kinds of view a diagram accepts; a name without a type behind it does no
  // harm. One refused view refuses them all.
  meta.Diagram.views = ['EdgeView', 'Unknown']
  assert(diagram.canPasteViews([new EdgeView()]))
  assert(!diagram.canPasteViews([new EdgeView(), new NodeView()]))
  // `meta` is global, so the entry must not outlive this test.
  delete meta.Diagram.views
})

test('layout puts the heads of edges first', () => {
  const connect = (tail: View, head: View) => Object.assign(new EdgeView(), { tail, head })
  const make = () => {
    const [special, general] = [box(0, 0), box(0, 0)]
    // Every plain object inherits a property of this name, so a table keyed by identifiers must
    // not mistake it for an entry.
    special._id = 'constructor'
    const [first, second, loop] = [
      connect(special, general),
      connect(special, general),
      connect(general, general),
    ]
    // An edge whose head is another edge, not a node; the layout has to cope with it.
    const onEdge = connect(special, first)
    const diagram = diagramOf(special, general, first, second, loop, onEdge)
    return { special, general, first, second, loop, onEdge, diagram }
  }
  const down = make()
  down.diagram.layout()
  // Heads go on top, and y grows downwards, so the general box ends at least 30 above the special
  // one.
  assert(down.general.bottom + 30 <= down.special.top)
  assert(down.general.left >= 20 && down.general.top === 20)
  assert.notEqual(down.first.points.__write(), down.second.points.__write(), 'each line has its own way')
  assert.equal(down.second.lineStyle, EdgeView.LS_CURVE)
  down.diagram.arrangeDiagram(canvas)
  const [tailEnd, headEnd] = [down.second.points.getPoint(0), down.second.points.points.at(-1)!]
  assert.deepEqual([tailEnd.y, headEnd.y], [down.special.top - 1, down.general.bottom + 1])
  assert.equal(down.loop.points.count(), 5)

  const leftwards = make()
  // In this direction heads lie to the right, 100 apart as asked. The last argument becomes the
  // style of the lines.
  leftwards.diagram.layout(Diagram.LD_RL, { rank: 100 }, 0)
  assert(leftwards.special.right + 100 <= leftwards.general.left)
  assert.equal(leftwards.second.lineStyle, 0)
  new Diagram().layout()
})

test('layout copes with thousands of nodes in a row, and with rings and stars among them', () => {
  const nodes = Array.from({ length: 2500 }, () => box(0, 0))
  const connect = (tail: number, head: number) =>
    Object.assign(new EdgeView(), { tail: nodes[tail], head: nodes[head] })
  // Each node points to the one before it, so node 0 ends up on top and node 1999 at the bottom.
  const row = Array.from({ length: 1999 }, (_, i) => connect(i + 1, i))
  const star = Array.from({ length: 500 }, (_, i) => connect(2000 + i, 1000))
  diagramOf(...nodes, ...row, ...star, connect(0, 3)).layout()
  // The extra edge from 0 to 3 closes a ring among the first four nodes, whose order is thus open.
  // From node 4 on, each must lie below the last.
  const ranks = nodes.slice(4, 2000).map(({ top }) => top)
  assert(ranks.every((top, i) => i === 0 || top > ranks[i - 1]))
  assert.equal(new Set(nodes.slice(2000).map(({ top }) => top)).size, 1)
  assert.equal(new Set(nodes.map(({ left, top }) => `${left} ${top}`)).size, nodes.length)
})
