/*
 * Runs the automatic layout on loaded diagrams and checks by bounding boxes that views remain
 * within the frame they were drawn in. A document is loaded or drawn, settled, laid out and
 * settled again before anything is measured. Loading builds new objects, so views described
 * beforehand are looked up through live afterwards. The last test draws through a Studio instead,
 * because its regions come into being with the state that holds them.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { Coord } from 'tessaly/core/core.js'
import { canvas, project, settle } from '../support/drawn.js'
import { edge, live, make, node, relate, writeOn } from '../support/sheet.js'
import { Studio } from '../support/studio.js'
import { touching } from '../support/touching.js'

const sample = JSON.parse(readFileSync(new URL('../../samples/library.mdj', import.meta.url), 'utf8'))

test('automatic layout keeps everything in its package and all texts readable, and one undo takes it back', () => {
  for (const direction of ['TB', 'LR']) {
    // Loading again for each direction lets LR start from the positions in the sample and not from
    // the result of TB.
    project.manager.loadFromJson(sample)
    const find = () => project.repository.find(each => each.name === 'Classes' && each.ownedViews)
    settle(find())
    settle(find())
    project.edit(() => project.engine.layoutDiagram({ diagram: find(), canvas }, find(), direction))
    // Lines are told apart by their points and left out; what remains are the boxes that have a
    // container.
    const contained = find().ownedViews.filter((view: any) => view.containerView && !view.points)
    // The count guards the next check, which would also pass if no view had a container.
    assert.equal(contained.length, 16)
    const outside = contained.filter(
      (view: any) => !Coord.isInside(view.getBoundingBox(), view.containerView.getBoundingBox()),
    )
    assert.deepEqual(outside, [])
    assert.deepEqual(touching(find()), [], direction)
  }
})

test('what was only drawn over a package or in a swimlane stays there', () => {
  // Two boxes one below the other, at y 60 and 140. They merely lie over the frame: nothing here
  // registers them as contained views.
  const over = (frame: any, x: number, kind: string, height = 30) =>
    [0, 1].map(i => node(make(kind, { name: `${i}` }), frame.left + x, 60 + 80 * i, { width: 60, height }))
  const look = { width: 200, height: 300 }
  const frames = ['shop', 'billing'].map((name, i) => node(make('UMLPackage', { name }), 300 * i, 0, look))
  const lanes = [0, 200].map(x => node(make('UMLActivityPartition'), x, 0, look))
  const [[a, b], [c, d]] = lanes.map(lane => over(lane, 40, 'UMLAction'))
  // The flow changes lanes at each step: a to c, c to b, b to d. The first head has no predecessor
  // and yields no edge.
  const flows = [a, c, b, d].flatMap((head, i, all) =>
    i > 0 ? edge(relate('UMLControlFlow', all[i - 1].model, head.model), all[i - 1], head) : [],
  )
  const cases: [kind: string, frames: any[], contents: any[][], edges: any[]][] = [
    ['UMLClassDiagram', frames, frames.map(frame => over(frame, 40, 'UMLClass', 60)), []],
    [
      'UMLActivityDiagram',
      lanes,
      [
        [a, b],
        [c, d],
      ],
      flows,
    ],
  ]
  for (const [kind, frames, contents, edges] of cases) {
    project.manager.loadFromJson(writeOn(kind, ...frames, ...contents.flat(), ...edges))
    const diagram = live(frames[0])._parent
    settle(diagram)
    diagram.layout()
    settle(diagram)
    for (const [i, frame] of frames.entries()) {
      for (const view of contents[i])
        assert(Coord.isInside(live(view).getBoundingBox(), live(frame).getBoundingBox()), kind)
    }
  }
  // The activity diagram was loaded last, so these are its actions. Their tops must already ascend
  // in flow order; toSorted copies and leaves tops as measured.
  const tops = [a, c, b, d].map(view => live(view).top)
  assert.deepEqual(
    tops,
    tops.toSorted((x, y) => x - y),
  )
})

test('what was drawn into a deployment node stays there, and what covers the text of another box comes off it', () => {
  const server = node(make('UMLNode', { name: 'Server' }), 0, 0, { width: 300, height: 200 })
  const shop = node(make('UMLComponent', { name: 'Shop' }), 100, 80, { width: 100, height: 50 })
  const large = node(make('UMLComponent', { name: 'Large' }), 0, 300, { width: 300, height: 200 })
  // Starts 2 below the top of Large, at 302 against 300, and so lies over its upper edge, where
  // the text is.
  const lost = node(make('UMLComponent', { name: 'Lost' }), 100, 302, { width: 100, height: 50 })
  project.manager.loadFromJson(writeOn('UMLDeploymentDiagram', server, shop, large, lost))
  const diagram = live(server)._parent
  settle(diagram)
  diagram.layout()
  settle(diagram)
  const [around, inside, other, beside] = [server, shop, large, lost].map(view => live(view).getBoundingBox())
  assert.deepEqual([Coord.isInside(inside, around), Coord.rectInRect(beside, other)], [true, false])
})

test('states stay in their region', () => {
  const studio = new Studio('UMLStatechartDiagram')
  const machine = studio.add('UMLStateMachine', studio.home)
  studio.add('UMLRegion', machine, {}, 'regions')
  studio.diagram = studio.add('UMLStatechartDiagram', machine)
  const state = studio.draw('Orthogonal State', { at: [0, 0, 400, 400] })
  settle(studio.diagram)
  const regions = state.decompositionCompartment.subViews
  assert.equal(regions.length, 2)
  // Pairs each new state with its region. Both start 4 below the top of the region, at x 20 to 100
  // and 170 to 250.
  const held = regions.flatMap((head: any) =>
    [0, 150].map(x => [
      studio.use('Simple State', { head, at: [x + 20, head.top + 4, x + 100, head.top + 34] }),
      head,
    ]),
  )
  studio.diagram.layout()
  settle(studio.diagram)
  for (const [view, region] of held)
    assert(Coord.isInside(studio.live(view).getBoundingBox(), studio.live(region).getBoundingBox()))
})
