/*
 * Views are built by hand here, and their hit areas, sizes, styles, positions and drawing are
 * checked without a screen. All tests share one canvas over a `RecordingContext`, whose `take()`
 * hands out the recorded drawing as lines of text. A test that changes the zoom must therefore set
 * it back, and one that draws should take its lines. `node` makes a box from two corners and puts
 * it below an owner if one is given.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import {
  Canvas,
  Diagram,
  EdgeLabelView,
  EdgeParasiticView,
  LabelView,
  NodeLabelView,
  NodeParasiticView,
  NodeView,
  Points,
  Rect,
  View,
} from 'tessaly/core/core.js'
import { EdgeView } from 'tessaly/core/views/edge-view.js'
import { textsIn } from 'tessaly/core/views/written-texts.js'
import '../support/model.js'
import { RecordingContext } from '../support/recording-context.js'

const context = new RecordingContext()
const canvas = new Canvas(context)

/** A node with the corners given, below an owner if there is one. */
function node(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  fields: Partial<NodeView> = {},
  owner?: View,
): NodeView {
  // The fields are assigned first and the corners second, so position and size come from the four
  // numbers.
  const view = Object.assign(new NodeView(), fields)
  view.initialize(null, x1, y1, x2, y2)
  owner?.addSubView(view)
  return view
}

test('the deepest selectable view under a point is hit', () => {
  const owner = node(0, 0, 100, 100)
  // A compartment that propagates is never the answer itself: at 50,30 it is under the point, but
  // its owner is returned.
  const compartment = node(0, 0, 100, 50, { selectable: View.SK_PROPAGATE }, owner)
  const item = node(0, 0, 100, 10, {}, compartment)
  const later = node(0, 0, 20, 20, {}, owner)
  const label = new LabelView()
  label.initialize(null, 0, 60, 100, 80)
  owner.addSubView(label)
  const outside = node(200, 0, 210, 10, {}, owner)
  const at = (x: number, y: number) => owner.getViewAt(canvas, x, y)
  assert.equal(at(50, 5), item)
  assert.equal(at(50, 30), owner)
  // Both `item` and `later` cover this point. The sub-view added last wins, even though `item` is
  // nested deeper.
  assert.equal(at(5, 5), later)
  // The label lies here, but a plain label can't be selected, so the hit falls to the owner.
  assert.equal(at(50, 70), owner)
  // The point is far outside the owner's box, so sub-views have to be asked even where the owner
  // itself is missed.
  assert.equal(at(205, 5), outside)
  assert.equal(at(300, 5), null)
  later.visible = false
  assert.equal(at(5, 5), item)
})

test('a selected view is hit up to 8 screen pixels outside its box', () => {
  const view = node(10, 10, 50, 30)
  const hits = (x: number) => view.containsPoint(canvas, x, 30)
  assert.deepEqual([hits(50), hits(51)], [true, false])
  view.selected = true
  assert.deepEqual([hits(58), hits(59)], [true, false])
  // The margin is measured on the screen: at double size 8 pixels are 4 units, so the hit ends at
  // 54 instead of 58.
  canvas.zoomFactor.setScale(2)
  assert.deepEqual([hits(54), hits(55)], [true, false])
  // The canvas is shared, and a scale left at 2 would upset the tests that follow.
  canvas.zoomFactor.setScale(1)
  // For a rectangle the margin is smaller than for a point. The box ends at 50; one starting at 55
  // still overlaps, one at 56 no longer.
  assert(view.overlapRect(canvas, new Rect(55, 10, 60, 20)))
  assert(!view.overlapRect(canvas, new Rect(56, 10, 60, 20)))
})

test('sizes of nodes', () => {
  // Each case gives the fields and the expected width and height. With `autoResize` a view takes
  // its minimum, growing or shrinking, except that a minimum width of 0 leaves the width alone.
  // Without it the minimum is merely a lower bound.
  const cases: [Partial<NodeView>, number, number][] = [
    [{ autoResize: true, minWidth: 80, minHeight: 40, width: 200, height: 100 }, 80, 40],
    [{ autoResize: true, minWidth: 0, minHeight: 40, width: 200, height: 20 }, 200, 40],
    [{ minWidth: 80, minHeight: 40, width: 50, height: 20 }, 80, 40],
    [{ minWidth: 80, minHeight: 40, width: 200, height: 100 }, 200, 100],
  ]
  for (const [fields, width, height] of cases) {
    const view = Object.assign(new NodeView(), fields)
    view.size(canvas)
    assert.deepEqual([view.width, view.height], [width, height])
  }
  // The corners are given in reverse, and the view has to sort them. Setting `bottom` then keeps
  // the top at 20, so 120 makes a height of 100.
  const view = node(50, 60, 10, 20)
  assert.deepEqual([view.left, view.top, view.right, view.bottom], [10, 20, 50, 60])
  view.bottom = 120
  assert.equal(view.height, 100)
})

test('a view knows its diagram, its containers, and moves with its sub-views', () => {
  class Box extends NodeView {
    canContainViewKind(kind: string) {
      return kind === 'Box'
    }
  }
  const [outer, inner, other] = [new Box(), new Box(), new Box()]
  outer.addContainedView(inner)
  // `inner` already lies in `outer`, so the opposite direction would close a circle and is refused
  // although the kind fits.
  assert.deepEqual([outer.canContainView(inner), inner.canContainView(outer)], [true, false])
  assert.deepEqual([inner.canContainView(inner), inner.canContainView(other)], [false, true])
  assert.deepEqual([inner.canContainView(null), other.canContainView(new NodeView())], [false, false])

  const diagram = new Diagram()
  diagram.addOwnedView(outer)
  // The part is hidden to show that moving also reaches sub-views that aren't drawn. Otherwise it
  // would turn up in the wrong place once shown again.
  const part = node(5, 5, 9, 9, { visible: false }, outer)
  assert.equal(part.getDiagram(), diagram)
  assert.equal(other.getDiagram(), null)
  outer.move(null, 10, 20)
  assert.deepEqual([outer.left, part.left, part.top], [10, 15, 25])
})

test('a sub-view with its owner’s style takes it, through other such views', () => {
  const owner = node(0, 0, 9, 9, { lineColor: '#ff0000' })
  owner.font.size = 20
  const label = new LabelView()
  owner.addSubView(label)
  // `below` gets the red of `owner` although a label stands between them, so the style has to
  // reach the label before it is passed on. `free` doesn't ask for it and stays black.
  const below = node(0, 0, 9, 9, { parentStyle: true }, label)
  const free = node(0, 0, 9, 9, {}, label)
  owner.setup(canvas)
  assert.deepEqual([below.lineColor, below.font.size, free.lineColor], ['#ff0000', 20, '#000000'])
  // The font is copied. If it were shared, changing the font of one view would change the other.
  assert.notEqual(below.font, owner.font)
})

// Letters are 6.5 wide and 13 high here.
test('labels size themselves to their text', () => {
  const size = (view: NodeView) => {
    view.size(canvas)
    return [view.width, view.height, view.minWidth, view.minHeight].join(' ')
  }
  const { DK_VERT } = LabelView
  const label = (fields: Partial<LabelView>) => Object.assign(new LabelView(), fields)
  assert.equal(size(label({ text: 'abcd' })), '26 13 26 13')
  assert.equal(size(label({ text: 'abcd', width: 100 })), '100 13 26 13')
  assert.equal(size(label({ text: '' })), '0 13 0 13')
  assert.equal(size(label({ text: '', width: 9, wordWrap: true })), '9 0 0 0')
  // 'a a' would need 3 × 6.5 = 19.5, just over the width of 19, so each letter gets a line of its
  // own: 3 × 13 = 39 high, with one letter as the minimum width.
  assert.equal(size(label({ text: 'a a a', width: 19, wordWrap: true })), '19 39 6.5 39')
  assert.equal(size(label({ text: 'abcd', direction: DK_VERT })), '26 26 13 26')
  const beside = Object.assign(new EdgeLabelView(), { text: 'a a', width: 8, wordWrap: true })
  assert.equal(size(beside), '8 26 6.5 26')
})

test('a text that breaks into lines is written as wide as the longest of them', () => {
  const written = (width: number) => {
    const label = Object.assign(new LabelView(), { text: 'abc de', wordWrap: true, width })
    label.size(canvas)
    return textsIn(label).map(({ x1, x2 }) => [x1, x2])
  }
  // The text is centred. Six characters take 39 of 100, which leaves 30.5 on either side.
  assert.deepEqual(written(100), [[30.5, 69.5]])
  // At a width of 30 the text breaks into 'abc' and 'de'. The longer line takes 19.5, so it runs
  // from 5.25 to 24.75.
  assert.deepEqual(written(30), [[5.25, 24.75]])
})

test('a label beside a view stays as wide as its text until somebody widens it', () => {
  // One label goes through all the steps, and each depends on the width that the step before left
  // behind. It shrinks from 58.5 to 26 by itself, but once the width was set to 100 a shorter text
  // no longer narrows it.
  const label = new EdgeLabelView()
  const widthWith = (text: string, fields: object = {}) => {
    Object.assign(label, { text, ...fields }).size(canvas)
    return label.width
  }
  assert.equal(widthWith('long text'), 58.5)
  assert.equal(widthWith('text'), 26)
  assert.equal(widthWith('text', { width: 100 }), 100)
  assert.equal(widthWith('t'), 100)
  assert.equal(widthWith('a b', { width: 50, wordWrap: true }), 50)
  assert.equal(widthWith('a'), 50)
})

test('a label beside a view hides the lines below it', () => {
  const label = Object.assign(new NodeLabelView(), { text: 'ab', fillColor: '#eeeeee' })
  label.size(canvas)
  label.draw(canvas)
  // The fill has to come before the text, or it would cover it. Two letters of 6.5 make the box 13
  // wide.
  assert.deepEqual(context.take(), ['fill R0,0 13,13 #eeeeee', 'text "ab" 6.5,6.5 center middle'])
})

test('parasitic views keep beside their host', () => {
  const host = node(0, 0, 100, 40)
  const place = (view: NodeView) => {
    view.arrange(canvas)
    const { x, y } = view.getCenter()
    return `${x} ${y}`
  }
  const around = (alpha: number, owner?: View) => {
    const view = Object.assign(new NodeParasiticView(), { alpha, distance: 20, width: 10, height: 10 })
    owner?.addSubView(view)
    return place(view)
  }
  // The host's centre is 50,20. The angle 0 points right, and a quarter turn points up, where y
  // gets smaller. Without a host the view stays where it is, with its centre at 5,5.
  assert.equal(around(0, host), '70 20')
  assert.equal(around(Math.PI / 2, host), '50 0')
  assert.equal(around(0), '5 5')

  const along = (course: string, edgePosition: number, alpha = 0, distance = 0) => {
    const hostEdge = Object.assign(new EdgeView(), { points: new Points() })
    hostEdge.points.__read(course)
    const fields = { hostEdge, edgePosition, alpha, distance, width: 10, height: 10 }
    return place(Object.assign(new EdgeParasiticView(), fields))
  }
  const { EP_HEAD, EP_MIDDLE, EP_TAIL } = EdgeParasiticView
  // Beside an edge, the angle is taken from the direction of the line: 0 goes from the tail along
  // it, and a quarter turn stands above this one.
  assert.equal(along('0:50;100:50', EP_TAIL, 0, 10), '10 50')
  assert.equal(along('0:50;100:50', EP_TAIL, Math.PI / 2, 15), '0 35')
  assert.equal(along('0:50;100:50', EP_HEAD), '100 50')
  assert.equal(along('0:50;100:50', EP_MIDDLE), '50 50')
  // The middle goes by the number of points and not by length. Of three points it is the second,
  // even far from halfway; of four it lies between the second and third, here 10 and 30, so at 20.
  // An edge without points leaves the view in place.
  assert.equal(along('0:0;90:50;100:50', EP_MIDDLE), '90 50')
  assert.equal(along('0:0;10:50;30:50;40:50', EP_MIDDLE), '20 50')
  assert.equal(along('', EP_MIDDLE), '5 5')
})

test('the handles of a selected node show how it can be resized', () => {
  const marks = (sizable: number) => {
    node(0, 0, 40, 40, { sizable }).drawSelection(canvas)
    const drawn = context.take()
    // Each handle gives two lines of drawing, one of them a white fill. Eight handles thus add 16
    // lines to the 5 that a sizable view gets anyway, four add 8 and two add 4.
    return [drawn.length, drawn.filter(line => line.startsWith('fill') && line.endsWith('#FFFFFF')).length]
  }
  assert.deepEqual(marks(NodeView.SZ_NONE), [2, 0])
  assert.deepEqual(marks(NodeView.SZ_FREE), [5 + 16, 8])
  assert.deepEqual(marks(NodeView.SZ_RATIO), [5 + 8, 4])
  assert.deepEqual(marks(NodeView.SZ_HORZ), [5 + 4, 2])
})
