/*
 * The course of an edge is given as text such as `0:0;100:0`, arranged, and compared as text
 * again. `edge` sets up the ends and the line style, `arranged` lets the edge adapt its points to
 * them. The later tests ask which part of a line lies under a point, and what is drawn for the
 * line and its ends. Canvas and context are shared, so the lines drawn have to be fetched with
 * `take()` before the next drawing is checked.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas, EdgeView, FreelineEdgeView, NodeView, Point, Rect, type View } from 'tessaly/core/core.js'
import '../../support/model.js'
import { RecordingContext } from '../../support/recording-context.js'

const context = new RecordingContext()
const canvas = new Canvas(context)
const { LS_RECTILINEAR, LS_OBLIQUE, LS_ROUNDRECT, LS_CURVE, LS_DIRECT } = EdgeView

function node(x1: number, y1: number, x2: number, y2: number): NodeView {
  const view = new NodeView()
  view.initialize(null, x1, y1, x2, y2)
  return view
}

/** An edge with its points as text; without them it finds its own first way. */
function edge(tail: View | null, head: View | null, lineStyle: number, points?: string): EdgeView {
  const view = Object.assign(new EdgeView(), { tail, head, lineStyle })
  // The first course is worked out from the ends and the style, so these have to be assigned
  // before.
  if (points === undefined) view.initialize(null, 0, 0, 0, 0)
  else view.points.__read(points)
  return view
}

function arranged(view: EdgeView): string {
  view.arrange(canvas)
  return view.points.__write()
}

/**
 * The gap between `a` and `b` runs from x = 100 to 300. Both have their centre at y = 25, so a
 * straight line between them stays level.
 */
const a = node(0, 0, 100, 50)
const b = node(300, 0, 400, 50)
const below = node(300, 100, 400, 150)

test('the ends follow their views in every line style', () => {
  // This edge serves as the tail of another one below, which then starts on its course, at 100:50.
  const bent = edge(null, null, LS_OBLIQUE, '0:0;100:0;100:100')
  // Given end points are just a start. In the first curve both are 0:0, yet the tail lands on
  // 89:51: the way from the centre 50:25 to the bend at 200:125 goes 1.5 across for each 1 down,
  // and leaves the box 26 lower, 39 to the right. An end without a view keeps its point.
  const cases: [EdgeView, string][] = [
    [edge(a, b, LS_OBLIQUE), '101:25;299:25'],
    [edge(a, b, LS_CURVE, '0:0;200:125;0:0'), '89:51;200:125;311:51'],
    [edge(a, b, LS_RECTILINEAR, '100:25;300:25'), '100:25;300:25'],
    [edge(a, below, LS_RECTILINEAR, '100:25;300:25'), '100:25;310:25;310:100'],
    [edge(a, below, LS_ROUNDRECT), '90:50;90:108;300:108'],
    [edge(a, node(124, 0, 224, 150), LS_RECTILINEAR), '100:42;124:42'],
    [edge(a, b, LS_DIRECT, '50:25;50:-30;350:-30;350:25'), '50:-1;50:-30;350:-30;350:-1'],
    [edge(a, b, LS_DIRECT, '50:25;200:125;350:25'), '89:51;200:125;311:51'],
    [edge(bent, node(300, 40, 400, 60), LS_OBLIQUE, '0:0;9:9'), '100:50;299:50'],
    [edge(null, b, LS_OBLIQUE, '0:25;9:9'), '0:25;299:25'],
  ]
  for (const [view, points] of cases) {
    assert.equal(arranged(view), points)
    // Arranging is repeated whenever something changes, so a second pass over its own result must
    // not shift the line.
    assert.equal(arranged(view), points, 'and stay there')
  }
})

test('right-angled lines that come around one corner of a view arrive beside each other', () => {
  const hub = node(600, 400, 700, 480)
  const ends = [100, 250, 400].map(x => {
    // All three lines are given the hub's upper left corner, 600:400, as their last point. No line
    // is told of the others, so each has to find its place from its own course: 150 farther away
    // means 5 lower.
    const line = edge(node(x - 30, 100, x + 30, 150), hub, LS_RECTILINEAR, `${x}:150;${x}:400;600:400`)
    const course = arranged(line)
    assert.equal(arranged(line), course, 'and stay there')
    return line.points.points.at(-1)!
  })
  // The farther one arrives below the nearer, so that they don't cross.
  assert.deepEqual(
    ends.map(({ x, y }) => [x, y]),
    [
      [600, 424],
      [600, 419],
      [600, 414],
    ],
  )
})

test('a line between boxes that touch keeps its way', () => {
  // In each case the two boxes share a border or overlap, so there is hardly any room for a line
  // between them.
  for (const [tail, head, points] of [
    [node(552, 392, 704, 456), node(480, 408, 552, 457), '816:420;525:420'],
    [node(12, 134, 123, 180), node(119, 124, 258, 208), '115:172;127:172'],
    [node(91, 177, 177, 241), node(176, 145, 302, 196), '169:241;169:219;184:219;184:196'],
    [node(117, 91, 192, 136), node(60, 72, 123, 167), '125:128;115:128'],
  ] as const) {
    const line = edge(tail, head, LS_RECTILINEAR, points)
    const way = arranged(line)
    // The first pass may still change the stored points. From then on the course has to stand
    // still, or the line would creep with each arranging.
    assert.deepEqual([arranged(line), arranged(line)], [way, way])
  }
})

test('an edge from a view to itself loops, whatever its style', () => {
  const view = edge(a, a, LS_CURVE)
  // The loop leaves at the middle of the top edge, goes 20 up and 30 past the right side, and
  // comes back to the middle of that side.
  assert.equal(arranged(view), '50:0;50:-20;130:-20;130:25;100:25')
  // Arranging changes the stored style as well, because a loop is made of right angles.
  assert.equal(view.lineStyle, LS_RECTILINEAR)
})

test('points dragged into an end’s box go, with those between them and that end', () => {
  assert.equal(
    arranged(edge(a, b, LS_OBLIQUE, '0:0;150:90;60:30;200:25;350:30;250:90;0:0')),
    '101:25;200:25;299:25',
  )
})

test('an edge without a course is routed anew; one without ends too draws nothing', () => {
  assert.equal(arranged(edge(a, b, LS_OBLIQUE, '')), '101:25;299:25')
  const unrouted = edge(a, b, LS_OBLIQUE, '')
  const link = edge(node(180, 100, 220, 120), unrouted, LS_OBLIQUE, '')
  // An edge that has no points yet offers nothing to attach to, so the link stays empty until
  // `unrouted` has been arranged. The order of arranging matters for edges that end at other
  // edges.
  assert.equal(arranged(link), '')
  arranged(unrouted)
  assert.equal(arranged(link), '200:99;200:25')

  const lost = edge(null, b, LS_OBLIQUE, '5:5')
  assert.equal(arranged(lost), '5:5')
  // With a single point the line has no direction, so the diamond can't be turned and is left out,
  // and nothing can be hit.
  lost.headEndStyle = EdgeView.ES_DIAMOND
  lost.draw(canvas)
  assert.deepEqual(context.take(), ['stroke M5,5'])
  assert(!lost.containsPoint(canvas, 5, 5))
})

test('a free line keeps both ends', () => {
  const line = Object.assign(new FreelineEdgeView(), { lineStyle: LS_RECTILINEAR })
  line.initialize(null, 0, 0, 50, 20)
  // There are no views to follow, so both ends stay and a corner is put in to make the angles
  // right.
  assert.equal(arranged(line), '0:0;0:20;50:20')
})

test('hits on segments and points', () => {
  const rectilinear = edge(null, null, LS_RECTILINEAR, '0:0;100:0;100:100')
  const oblique = edge(null, null, LS_OBLIQUE, '0:0;100:0;100:100')
  const at = (view: EdgeView, x: number, y: number) => view.containedIndex(canvas, new Point(x, y))
  // Each case gives a point and the index of the segment expected for the rectilinear and for the
  // oblique line, with -1 for none. The reach is 5. At a corner the later segment wins, and where
  // two are in reach the nearer one counts: 98,4 is 4 away from the first and 2 from the second.
  const cases: [number, number, number, number][] = [
    [50, 5, 0, 0],
    [50, 6, -1, -1],
    [105, 50, 1, 1],
    [100, 0, 1, 1],
    [-4, -4, -1, 0],
    [98, 4, 1, 1],
    [90, 3, 0, 0],
  ]
  for (const [x, y, first, second] of cases) {
    assert.deepEqual([at(rectilinear, x, y), at(oblique, x, y)], [first, second], `${x},${y}`)
  }
  const close = edge(null, null, LS_OBLIQUE, '0:0;4:0;50:0')
  // This index counts points and not segments. 2,5 is as far from the first point as from the
  // second, and the second is chosen.
  assert.equal(close.selectedPoint(canvas, new Point(2, 5)), 1)
  assert.equal(close.selectedPoint(canvas, new Point(20, 0)), -1)
})

test('what is painted of a line is hit, and not the boxes and names that it leads up to', () => {
  // The caption is a name written below the box. The line has to start under it, at 80, so 50,55
  // between box and name is no hit either.
  const named = Object.assign(node(0, 0, 100, 50), { getCaption: () => new Rect(10, 60, 90, 80) })
  // The diamond fills just part of its box. That is why 90,200, on the edge of that box but
  // outside the outline, can still hit the line.
  const diamond = Object.assign(node(0, 200, 100, 250), {
    getOutline: () => [new Point(50, 200), new Point(100, 225), new Point(50, 250), new Point(0, 225)],
  })
  // This box lies inside `b`, so the line between them runs within the box of its own tail and
  // still has to be hit there.
  const inner = node(320, 20, 340, 30)
  const cases: [EdgeView, hit: [number, number][], missed: [number, number][]][] = [
    [
      edge(named, diamond, LS_OBLIQUE),
      [
        [50, 82],
        [54, 140],
      ],
      [
        [50, 55],
        [50, 79],
        [50, 201],
      ],
    ],
    [edge(diamond, b, LS_OBLIQUE, '90:200;200:100;300:25'), [[90, 200]], [[50, 225]]],
    [edge(b, inner, LS_OBLIQUE, '300:25;319:25'), [[310, 27]], [[322, 25]]],
    [edge(null, null, LS_CURVE, '0:0;100:0;100:100'), [[75, 25]], [[98, 2]]],
  ]
  for (const [line, hit, missed] of cases) {
    for (const [x, y] of hit) assert(line.containsPoint(canvas, x, y), `hit at ${x},${y}`)
    for (const [x, y] of missed) assert(!line.containsPoint(canvas, x, y), `missed at ${x},${y}`)
  }
  // The bends of a curve are rounded, but the index still refers to the stretches between its
  // given points, since that is what a caller has to work with.
  const curve = edge(null, null, LS_CURVE, '0:0;100:0;100:100;200:100')
  const places = [
    [44, 3],
    [94, 28],
    [106, 72],
    [156, 97],
  ]
  const parts = places.map(([x, y]) => curve.containedIndex(canvas, new Point(x, y)))
  assert.deepEqual(parts, [0, 1, 1, 2])
})

test('a part is counted among all bends, also those that the name below an end hides', () => {
  const named = Object.assign(node(0, 0, 100, 50), { getCaption: () => new Rect(10, 60, 90, 80) })
  const partsOf = (line: EdgeView) =>
    [new Point(150, 150), new Point(250, 150)].map(place => line.containedIndex(canvas, place))
  // The second point, 50:70, lies under the name and is not painted. It counts all the same: the
  // stretch after it has index 1, where counting the visible bends would give 0. In the reversed
  // course that stretch also has index 1, and the one before it index 0.
  const course = '50:50;50:70;200:200;300:100'
  assert.deepEqual(partsOf(edge(named, null, LS_OBLIQUE, course)), [1, 2])
  const back = course.split(';').reverse().join(';')
  assert.deepEqual(partsOf(edge(null, named, LS_OBLIQUE, back)), [1, 0])
})

test('line modes and line ends', () => {
  const ends = (style: number, fields: Partial<EdgeView> = {}) => {
    const line = edge(null, null, LS_OBLIQUE, '0:0;100:0')
    Object.assign(line, { tailEndStyle: style, lineColor: '#0000ff', ...fields }).draw(canvas)
    // The first recorded line is the stroke of the edge itself and is dropped, which leaves the
    // figure at its end. With the tail at 0:0 and the line going right, the numbers are distances
    // from the tip.
    return context
      .take()
      .slice(1)
      .map(each => each.replace(' #0000ff', ' blue'))
  }
  const dashed = edge(null, null, LS_OBLIQUE, '0:0;0:100')
  Object.assign(dashed, { lineMode: EdgeView.LM_DASH, headEndStyle: EdgeView.ES_PLUS }).draw(canvas)
  // The dashes belong to the line alone; the stroke across its head is drawn solid.
  assert.deepEqual(context.take(), ['stroke M0,0 L0,100 dash 6 4', 'stroke M-7,93 L7,93'])

  const dot =
    'fill M0,0 C0,-1.66 1.34,-3 3,-3 C4.66,-3 6,-1.66 6,0 C6,1.66 4.66,3 3,3 C1.34,3 0,1.66 0,0 Z blue'
  // An open figure such as the diamond is first filled with white, which hides the line beneath
  // it, and then outlined. Behind a dot the arrow begins 6 farther on, the width of the dot, so
  // 10.16 becomes 16.16.
  const cases: [keyof typeof EdgeView, string[]][] = [
    ['ES_FLAT', []],
    ['ES_STICK_ARROW', ['stroke M10.16,-4.21 L0,0 L10.16,4.21 blue']],
    ['ES_FILLED_TRIANGLE', ['fill M20.33,-8.42 L0,0 L20.33,8.42 blue']],
    [
      'ES_DIAMOND',
      [
        'fill M10.16,-4.21 L0,0 L10.16,4.21 L22,0 #FFFFFF',
        'stroke M10.16,-4.21 L0,0 L10.16,4.21 L22,0 L10.16,-4.21 blue',
      ],
    ],
    ['ES_CROWFOOT_ONE', ['stroke M7,-7 L7,7 blue', 'stroke M14,-7 L14,7 blue']],
    ['ES_DOT', [dot]],
    ['ES_DOT_STICK_ARROW', ['stroke M16.16,-4.21 L6,0 L16.16,4.21 blue', dot]],
    ['ES_SLASH', ['stroke M7,-7 L14,7 blue']],
  ]
  for (const [style, expected] of cases) assert.deepEqual(ends(EdgeView[style] as number), expected, style)

  const styles = Object.entries(EdgeView).filter(([name]) => name.startsWith('ES_'))
  // Every style is drawn and equal drawings fall together in the set. A style that begins to look
  // like another, or a new one with a look of its own, changes the count.
  assert.equal(new Set(styles.map(([, value]) => ends(value).join())).size, 27)
  // A number that belongs to no style leaves just the line, without an error.
  assert.deepEqual(ends(99), [])
})
