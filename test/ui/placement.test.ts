import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Rect } from 'tessaly/core/graphics/rect.js'
import { Placement } from 'tessaly/ui/placement.js'
import { draw } from '../support/draw.js'
import { loadNotation, sketch } from '../support/model.js'
import { TestProject } from '../support/project.js'

await loadNotation(sketch)

const placement = new Placement()
// The width of 800 is what separates Near at 800, which counts, from Far at 801, which doesn't.
placement.diagramManager = { getDiagramArea: () => new Rect(0, 0, 800, 600) } as any

const area = new Rect(100, 50, 200, 90)
const { root, engine } = new TestProject()
app.engine = engine

test('a new node goes beside the view, or after the last of its neighbours in sight', () => {
  const view = draw(root, 'Box A 300,200; Box B 300,400; Box C 380,100 0x0; Box Far 801,0; Box Near 800,0')
  // Without neighbours the result is a point: Bottom lies 70 below the lower edge at 90, and a
  // margin of 0 gives the same as none. With neighbours, Top and Bottom go on to the right and
  // Left and Right downwards: after A at 300,200 come 390,200 and 300,250. With Far among them the
  // neighbours no longer count.
  for (const [side, neighbours, expected, margin] of [
    ['Top', '', '100,0 100,0'],
    ['Top', '', '100,10 100,10', 40],
    ['Bottom', '', '100,160 100,160'],
    ['Bottom', '', '100,160 100,160', 0],
    ['Left', '', '0,50 0,50'],
    ['Left', '', '60,50 60,50', 40],
    ['Right', '', '270,50 270,50'],
    ['Top', 'A', '390,200 400,210'],
    ['Bottom', 'C B A', '390,100 400,110'],
    ['Bottom', 'A Near', '890,0 900,10'],
    ['Bottom', 'A Far', '100,160 100,160'],
    ['Left', 'A B', '300,450 380,460'],
    ['Right', 'A', '300,250 380,260'],
  ] as const) {
    // Splitting an empty text gives one empty name, which the filter removes.
    const nodes = neighbours.split(' ').filter(Boolean).map(view)
    const { x1, y1, x2, y2 } = placement[`get${side}Position`](area, nodes, margin)
    assert.equal(`${x1},${y1} ${x2},${y2}`, expected, `${side} of ${neighbours}`)
  }
})

test('the neighbours along a kind of edge', () => {
  // The line from A to A makes A its own neighbour in both directions, yet it's listed once when
  // both are asked for.
  const view = draw(root, 'Box A 0,0; Box B 200,0; Box C 400,0; Line A B; Line C A; Line A A')
  const names = (views: any[]) => views.map(each => each.model.name).join()
  const [a, line] = [view('A'), type.SketchLineView]
  assert.equal(names(placement.getHeadNodes(a, line)), 'B,A')
  assert.equal(names(placement.getTailNodes(a, line)), 'C,A')
  assert.equal(names(placement.getBothNodes(a, line)), 'B,C,A')
  assert.equal(names(placement.getBothNodes(a, line, edge => edge.head === a)), 'C,A')
  assert.deepEqual(placement.getBothNodes(a, type.FreelineEdgeView), [])
})
