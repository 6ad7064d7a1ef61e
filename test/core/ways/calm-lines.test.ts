/*
 * Exercises the routing of lines in the running program: drawings are built from fixed rectangles
 * (left, top, right, bottom), edited through the engine, and judged by the points the lines have
 * afterwards. All tests share one page, and each begins with drawOnNew, which sets up a diagram,
 * the line style and the page globals that the later callbacks rely on. Callbacks given to
 * page.run do the drawing and measuring with those globals and return plain strings, numbers or
 * flags. The assertions then compare these outside the page.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../../support/driver.js'
import { drawOn } from '../../support/page-drawing.js'

const page = await startProgram()

/**
 * These names are declared for the type checker alone. The callbacks find the real ones as globals
 * where page.run executes them.
 */
declare const draw: (id: string, name: string, place: number[] | [string, string], container?: string) => void
declare const view: (name: string) => any
/** What the diagram editor is for edits that need one. */
declare const editor: any
/** The points of a line. */
declare const way: (name: string) => string

async function drawOnNew(kind: string, isSquare = false): Promise<void> {
  await drawOn(page, kind)
  // isSquare is passed as an argument, and the callback's parameter hides the outer variable of
  // the same name, so the callback needs nothing from the scope around it.
  await page.run(isSquare => {
    const way = (name: string) => view(name).points.__write()
    // Later page.run calls can't see locals of this callback, so way and editor go onto
    // globalThis. The editor is fetched after drawOn, so it belongs to the diagram just set up.
    Object.assign(globalThis, { way, editor: app.diagrams.getEditor() })
    app.preferences.set('view.lineStyle', isSquare ? type.EdgeView.LS_RECTILINEAR : type.EdgeView.LS_OBLIQUE)
  }, isSquare)
}

test('a line that has made way comes back when that is free again, until somebody bends it', async () => {
  for (const isSquare of [false, true]) {
    await drawOnNew('UMLClassDiagram', isSquare)
    const found = await page.run(() => {
      draw('UMLClass', 'A', [72, 160, 176, 216])
      draw('UMLClass', 'B', [344, 488, 448, 544])
      draw('UMLAssociation', 'line', ['A', 'B'])
      // Taken before anything stands in the way: the text shows whether the line has moved at all,
      // the count whether it is as simple as at first.
      const [first, count] = [way('line'), view('line').points.count()]
      const [from, to] = view('line').points.points
      // C is 80 by 60, so taking 40 and 30 off the middle of the line's first stretch centres C on
      // that stretch. This works for both styles, since it uses the way the line really took.
      const [left, top] = [(from.x + to.x) / 2 - 40, (from.y + to.y) / 2 - 30].map(Math.round)
      const leave: Record<string, () => void> = {
        deleted: () => app.engine.deleteElements([view('C').model], [view('C')]),
        'dragged away': () => app.engine.moveViews(editor, [view('C')], 500, 0),
        'made small': () =>
          app.engine.resizeNode(editor, view('C'), left - 200, top - 200, left - 120, top - 140),
      }
      // The three rounds run on the same line, so a detour left over from one would show in the
      // next.
      const ways = Object.entries(leave).map(([how, takeAway]) => {
        draw('UMLClass', 'C', [left, top, left + 80, top + 60])
        const hasMadeWay = way('line') !== first
        takeAway()
        // Only the number of points has to return to the first value here, not their exact places.
        const isSimple = view('line').points.count() === count
        // Two of the three ways of leaving keep C in the diagram. It has to be gone before the
        // next round draws another view under that name.
        if (view('C')) app.engine.deleteElements([view('C').model], [view('C')])
        return `${how}: ${hasMadeWay} ${isSimple}`
      })
      draw('UMLClass', 'C', [left, top, left + 80, top + 60])
      const points = view('line').points.copy()
      // Removes everything between the two ends, so the edit by hand leads the line straight at C,
      // which is standing there again. With 4 points it removes 2 from index 1 on, with 2 points
      // none.
      points.points.splice(1, points.count() - 2)
      app.engine.modifyEdge(editor, view('line'), points)
      // Read back after the edit, so the comparison is with what the engine made of the points
      // rather than with the points handed in.
      const own = way('line')
      // D comes and goes 40 to the right of C. Its removal would be an occasion to tidy a line led
      // by the program, but a line bent by hand has to keep its way to the letter.
      draw('UMLClass', 'D', [left + 120, top, left + 200, top + 40])
      app.engine.deleteElements([view('D').model], [view('D')])
      return [...ways, `by hand: ${way('line') === own}`]
    })
    const ways = ['deleted', 'dragged away', 'made small'].map(how => `${how}: true true`)
    assert.deepEqual(found, [...ways, 'by hand: true'], isSquare ? 'at right angles' : 'slanted')
  }
})

test('pasted lines keep their ways, and those beneath come back when the group is dragged away', async () => {
  await drawOnNew('UMLClassDiagram')
  const changed = await page.run(() => {
    for (const i of [0, 1, 2, 3, 4, 5]) {
      // Three columns 180 apart and two rows 140 apart: K4 has column 1 and row 1, so it starts at
      // 220, 180.
      const [x, y] = [40 + 180 * (i % 3), 40 + 140 * Math.floor(i / 3)]
      draw('UMLClass', `K${i}`, [x, y, x + 100, y + 60])
    }
    for (const [a, b] of ['01', '12', '04', '24', '35', '30'])
      draw('UMLAssociation', `${a}${b}`, [`K${a}`, `K${b}`])
    const linesOf = (): any[] =>
      app.diagrams.getCurrentDiagram()!.ownedViews.filter(each => each instanceof type.EdgeView)
    // Measures the points from the line's first one, so a line that was merely shifted has the
    // same shape as before.
    const shapeOf = ({ points: { points } }: any) =>
      points.map(({ x, y }: any) => `${x - points[0].x}:${y - points[0].y}`).join(' ')
    const before = linesOf().map(shapeOf)
    app.diagrams.selectAll()
    app.commands.execute('edit:copy')
    app.commands.execute('edit:paste')
    // What is selected after the paste goes 800 down, far below the grid, which ends at 240.
    app.engine.moveViews(editor, app.selections.getSelectedViews(), 0, 800)
    // The list now holds the old lines followed by the pasted ones in the same order, and the
    // remainder pairs each copy with its original: with six lines before, index 7 is compared with
    // before[1]. An empty result means that neither group has changed shape.
    return linesOf()
      .map(shapeOf)
      .filter((shape, i) => shape !== before[i % before.length])
  })
  assert.deepEqual(changed, [])
})

test('a flow from a gateway to the next lane neither turns in its name nor leaves the pool', async () => {
  await drawOnNew('BPMNDiagram')
  const ways = await page.run(() => {
    draw('BPMNParticipant', 'pool', [40, 40, 720, 240])
    draw('BPMNLane', 'upper', [63, 40, 720, 140], 'pool')
    draw('BPMNLane', 'lower', [63, 140, 720, 240], 'pool')
    draw('BPMNExclusiveGateway', 'ok?', [376, 74, 408, 106], 'upper')
    draw('BPMNTask', 'next', [480, 65, 580, 115], 'upper')
    draw('BPMNSequenceFlow', 'on', ['ok?', 'next'])
    const { x1, y1, x2, y2 } = view('ok?').getCaption()
    const isInName = ({ x, y }: any) => x > x1 && x < x2 && y > y1 && y < y2
    // The tasks pass from far left to far right beneath the gateway. At 340 the task's middle is
    // 390, almost under the gateway's middle at 392, where the direct way down is closest to the
    // name.
    return [120, 240, 340, 420, 520].map(left => {
      draw('BPMNTask', `at ${left}`, [left, 165, left + 100, 215], 'lower')
      draw('BPMNSequenceFlow', 'down', ['ok?', `at ${left}`])
      const { points } = view('down').points
      // The flow and its task go before the next round, so every place is tried on the same
      // drawing and the name 'down' stands for one flow at a time.
      for (const name of ['down', `at ${left}`]) app.engine.deleteElements([view(name).model], [view(name)])
      // Only the bends are tested against the name, not the two ends. The limits for y are the
      // pool's lower border at 240 and a level 20 below its upper border at 40.
      return [points.slice(1, -1).some(isInName), points.every(({ y }: any) => y > 60 && y < 240)]
    })
  })
  assert.deepEqual(ways, Array(5).fill([false, true]))
})

test('what stands a little out of line is joined straight, also from tip to tip', async () => {
  await drawOnNew('FCFlowchartDiagram')
  const counts = await page.run(() => {
    // The middles differ slightly: a lies at height 124, b at 132 and c at 130, while d and e have
    // theirs at x 392 and 400. Two points per flow mean that none of these offsets has caused a
    // bend.
    draw('FCDecision', 'a', [160, 88, 272, 160])
    draw('FCDecision', 'b', [336, 96, 448, 168])
    draw('FCProcess', 'c', [520, 106, 620, 154])
    draw('FCDecision', 'd', [336, 280, 448, 352])
    draw('FCProcess', 'e', [346, 420, 454, 460])
    return ['ab', 'bc', 'de'].map(([from, to]) => {
      draw('FCFlow', from + to, [from, to])
      return view(from + to).points.count()
    })
  })
  assert.deepEqual(counts, [2, 2, 2])
})

test('a flow that makes way for a task does not hide on the border of its lane', async () => {
  await drawOnNew('BPMNDiagram')
  const away = await page.run(() => {
    draw('BPMNParticipant', 'pool', [40, 40, 840, 240])
    draw('BPMNLane', 'upper', [63, 40, 840, 140], 'pool')
    draw('BPMNLane', 'lower', [63, 140, 840, 240], 'pool')
    draw('BPMNTask', 'a', [100, 65, 200, 115], 'upper')
    draw('BPMNTask', 'b', [600, 65, 700, 115], 'upper')
    draw('BPMNSequenceFlow', 'flow', ['a', 'b'])
    // All three tasks have their middle at height 90, so c lands right on the flow from a to b.
    draw('BPMNTask', 'c', [350, 65, 450, 115], 'upper')
    const { points } = view('flow').points
    // Collects the heights of level stretches: a point counts when its y equals that of the point
    // before, and the empty array drops the others.
    const levels = points.flatMap((p: any, i: number) => (i > 0 && p.y === points[i - 1].y ? p.y : []))
    // The distance to the nearest border: a stretch at 130 gives 10, and one at 142 gives 2, which
    // is too close to be told apart from the border.
    return levels.map((y: number) => Math.min(...[40, 140, 240].map(border => Math.abs(y - border))))
  })
  assert.ok(
    away.every((each: number) => each > 3),
    `${away}`,
  )
})

test('lanes that change places take the flows between their steps along as they are', async () => {
  await drawOnNew('BPMNDiagram')
  const [before, after] = await page.run(() => {
    draw('BPMNParticipant', 'pool', [40, 40, 840, 440])
    for (const i of [0, 1, 2, 3])
      draw('BPMNLane', `lane ${i}`, [63, 40 + 100 * i, 840, 140 + 100 * i], 'pool')
    // Each entry holds the left side and the number of the lane. Lane 3 gets no step, so it can
    // move without carrying an end of a flow.
    const places: Record<string, number[]> = {
      a: [100, 0],
      b: [300, 0],
      c: [500, 0],
      d: [100, 1],
      e: [500, 1],
      f: [300, 2],
    }
    for (const [name, [x, lane]] of Object.entries(places))
      draw('BPMNTask', name, [x, 65 + 100 * lane, x + 100, 115 + 100 * lane], `lane ${lane}`)
    const flows = ['ac', 'ad', 'ef', 'cf', 'df']
    for (const [from, to] of flows) draw('BPMNSequenceFlow', from + to, [from, to])
    const shapes = () => {
      // Heights are measured from the top of a as it is at the time of the call, so a common shift
      // down doesn't count, while x is compared as it is.
      const { top } = view('a')
      return flows.map(name => view(name).points.points.map(({ x, y }: any) => [x, y - top]))
    }
    const before = shapes()
    // Lane 3 starts at 340, so this puts its top at 20, above lane 0 at 40, and the order of the
    // lanes changes.
    app.engine.moveViews(editor, [view('lane 3')], 0, -320)
    return [before, shapes()]
  })
  assert.deepEqual(after, before)
})

test('a new loop takes the top right corner, or another one where lines end there, and bends none of them', async () => {
  await drawOnNew('UMLClassDiagram')
  const found = await page.run(() => {
    draw('UMLClass', 'Folder', [300, 200, 400, 260])
    draw('UMLClass', 'Above', [300, 40, 400, 100])
    draw('UMLAssociation', 'alone', ['Above', 'Above'])
    draw('UMLAssociation', 'line', ['Above', 'Folder'])
    const before = way('line')
    draw('UMLAssociation', 'loop', ['Folder', 'Folder'])
    // A loop lies on the right if it reaches beyond the box there, and at the top if it rises
    // above the box. The other words only mean that it doesn't.
    const sideOf = (name: string, node: string) => {
      const xs = view(name).points.points.map(({ x }: any) => x)
      const ys = view(name).points.points.map(({ y }: any) => y)
      return [
        Math.max(...xs) > view(node).getRight() ? 'right' : 'left',
        Math.min(...ys) < view(node).top ? 'top' : 'bottom',
      ]
    }
    return [sideOf('alone', 'Above'), sideOf('loop', 'Folder'), way('line') === before]
  })
  // The loop on Above is drawn while no line ends there and gets the top right. The line from
  // Above comes down on Folder, so the loop there has to go to the bottom, and the line must read
  // the same as before.
  assert.deepEqual(found, [['right', 'top'], ['right', 'bottom'], true])
})

test('a line at right angles ends at a template itself, not at its parameters', async () => {
  await drawOnNew('UMLClassDiagram', true)
  const found = await page.run(() => {
    draw('UMLClass', 'Queue', [100, 300, 200, 360])
    draw('UMLClass', 'Job', [400, 290, 500, 330])
    app.engine.addModel(
      view('Queue').model,
      'templateParameters',
      Object.assign(new type.UMLTemplateParameter(), { name: 'T' }),
    )
    draw('UMLAssociation', 'line', ['Job', 'Queue'])
    // The steps add up: the top of Queue is at 300, 316, 348 and then 284, so the end is tried at
    // several heights against Job, which stays.
    return [0, 16, 32, -64].map(step => {
      if (step) app.engine.moveViews(editor, [view('Queue')], 0, step)
      const { x, y } = view('line').points.points.at(-1)
      const parameters = view('Queue').templateParameterCompartment
      // The last point is the end at Queue. It is clear of the parameters if it lies left of their
      // compartment or below it.
      return x < parameters.left || y > parameters.getBottom()
    })
  })
  assert.deepEqual(found, [true, true, true, true])
})

test('lines that nobody has bent lose the corners of right angles, and others keep them', async () => {
  await drawOnNew('UMLClassDiagram')
  const found = await page.run(() => {
    draw('UMLClass', 'A', [100, 100, 200, 160])
    draw('UMLClass', 'B', [400, 300, 500, 360])
    draw('UMLAssociation', 'led', ['A', 'B'])
    const turn = (style: number) => app.engine.setLineStyle(editor, [view('led')], style)
    const { LS_RECTILINEAR, LS_OBLIQUE } = type.EdgeView
    // At first nobody has touched the points, so the corners this brings are the program's own and
    // have to vanish with the next turn.
    turn(LS_RECTILINEAR)
    const corners = view('led').points.count()
    turn(LS_OBLIQUE)
    const straight = view('led').points.count()
    turn(LS_RECTILINEAR)
    const points = view('led').points.copy()
    // A way by hand from the middle of A's lower side to the middle of B's upper side. Its two
    // corners make four points, which have to outlast the turn to slanted.
    points.__read('150:160;150:220;450:220;450:300')
    app.engine.modifyEdge(editor, view('led'), points)
    turn(LS_OBLIQUE)
    return [corners > 2, straight, view('led').points.count()]
  })
  assert.deepEqual(found, [true, 2, 4])
})
