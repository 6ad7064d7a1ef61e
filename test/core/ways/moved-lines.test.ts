/*
 * Checks what becomes of existing lines when boxes move, line styles change or ends are joined
 * elsewhere, working directly on the engine without a page. The fake host is imported first so
 * that it is in place when the program's modules are evaluated. The tests build a TestProject,
 * make its engine the global one, draw boxes from a short text and call recordConsequences before
 * the edits under test. The lines are then read again from the project and compared by their
 * points, or by whether they strike a box.
 */
import '../../support/fake-host.js'
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { Canvas, EdgeView, Points } from 'tessaly/core/core.js'
import { wayInRect } from 'tessaly/core/graphics/coord.js'
import { Track } from 'tessaly/core/ways/tracks.js'
import { recordConsequences } from 'tessaly/engine/consequences/consequences.js'
import { draw } from '../../support/draw.js'
import { loadNotation, sketch } from '../../support/model.js'
import { TestProject } from '../../support/project.js'
import { RecordingContext } from '../../support/recording-context.js'

await loadNotation(sketch)

const { LS_OBLIQUE, LS_RECTILINEAR } = EdgeView

/** Draws a line from A to B with bends, moves A, and answers the bends then. The way back is checked. */
function bendsAfter(
  lineStyle: number,
  bends: string,
  [dx, dy]: [number, number],
  others = '',
  isAligned = false,
): string {
  const project = new TestProject()
  app.engine = project.engine
  // The text of others follows Box B directly, so it has to bring its own leading semicolon.
  const view = draw(project.root, `Box A 0,0; Box B 400,0${others}; Line A B`)
  const editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
  recordConsequences(project.repository, editor)
  project.engine.setLineStyle(editor, [view('A→B')], lineStyle)
  const points = new Points()
  // Only the bends come from the caller. The ends are fixed at 40:20 and 440:20, matching A and B
  // where they are drawn.
  points.__read(`40:20;${bends};440:20`)
  project.engine.modifyEdge(editor, view('A→B'), points)
  // With isAligned, A is moved by setting its left side instead of by a drag. A starts at 0, so dx
  // serves as shift and as new position alike, and dy is not used.
  project.edit(() =>
    isAligned
      ? project.engine.setProperty(view('A'), 'left', dx)
      : project.engine.moveViews(editor, [view('A')], dx, dy),
  )
  // Cuts off both ends, which follow the boxes anyway. A line without bends gives an empty text.
  return view('A→B').points.__write().split(';').slice(1, -1).join(';')
}

test('bends at which a line turns back since a box has moved go, and all others stay', () => {
  // A bend goes once its box has passed it: moved by 300, A starts right of the bend at 200, and
  // moved by 200 it has passed the one at 150 but not the one at 300. The bend at 600 lay beyond B
  // before the move already, so that turn back is no news and it stays. At right angles, the bend
  // at 200 is replaced by a corner at 311 beneath A, which keeps the first stretch upright.
  const cases: [Parameters<typeof bendsAfter>, string][] = [
    [[LS_OBLIQUE, '200:120', [100, 200]], '200:120'],
    [[LS_OBLIQUE, '200:120', [300, 0]], ''],
    [[LS_OBLIQUE, '200:120', [300, 0], '', true], ''],
    [[LS_OBLIQUE, '150:100;300:100', [200, 0]], '300:100'],
    [[LS_OBLIQUE, '200:120;600:120', [20, 0]], '200:120;600:120'],
    [[LS_OBLIQUE, '440:200', [30, 200]], '440:200'],
    [[LS_RECTILINEAR, '200:20;200:120;440:120', [100, 0]], '200:20;200:120;440:120'],
    [[LS_RECTILINEAR, '200:20;200:120;440:120', [300, 0]], '311:120;440:120'],
  ]
  for (const [given, expected] of cases) assert.equal(bendsAfter(...given), expected, JSON.stringify(given))
})

test('a line goes around what it would run through since a box has moved, and straight again afterwards', () => {
  const project = new TestProject()
  app.engine = project.engine
  const view = draw(project.root, 'Box A 0,0; Box B 400,0; Box C 200,100; Line A B')
  const editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
  recordConsequences(project.repository, editor)
  // Answers whether the line has bends and whether it runs through C. The views are looked up by
  // name for each move, and moves are not undone, so each starts where the last one ended.
  const move = (names: string, dx: number, dy: number) => {
    const moved = names.split(' ').map(name => view(name))
    project.edit(() => project.engine.moveViews(editor, moved, dx, dy))
    const { points } = view('A→B').points
    const box = view('C').getBoundingBox()
    const isStruck = wayInRect(points, box)
    return [points.length > 2 ? 'bent' : 'straight', isStruck ? 'struck' : 'free']
  }
  assert.deepEqual(move('B', 0, 200), ['bent', 'free'])
  assert.deepEqual(move('B', 0, 8), ['bent', 'free'])
  assert.deepEqual(move('A B C', 40, 0), ['bent', 'free'])
  // B is now at height 508, far enough down for the direct way to miss C. That the line becomes
  // straight shows that the detour hasn't been taken for somebody's own bends.
  assert.deepEqual(move('B', 0, 300), ['straight', 'free'], 'still led by the program')
  assert.deepEqual(move('B', 0, -508), ['straight', 'free'])
  // B is back at height 0, level with A, and C rises from 100 to 0, right between them. Here the
  // box moves onto a resting line, and the line is left alone.
  assert.deepEqual(move('C', 0, -100), ['straight', 'struck'], 'it may be on its way')
  assert.deepEqual(move('B', 8, 0), ['straight', 'struck'], 'as somebody has left it')
})

test('what a line did before an undo is no reason to leave its place', () => {
  const project = new TestProject()
  app.engine = project.engine
  const view = draw(
    project.root,
    'Box A 424,192 192x136; Box B 656,208 192x48; Box C 656,272 192x48; Line A B',
  )
  const editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
  recordConsequences(project.repository, editor)
  project.engine.setLineStyle(editor, [view('A→B')], LS_RECTILINEAR)
  const points = new Points()
  // A's right side is at 616 and B's left side at 656, so this is a level line across the gap, at
  // the height of B's middle.
  points.__read('616:232;656:232')
  project.engine.modifyEdge(editor, view('A→B'), points)
  // Reads the way before undoing the move, so the drawing is the same after each call and only
  // what is remembered elsewhere could make two equal calls differ.
  const wayAfter = (name: string, dx: number, dy: number) => {
    project.engine.moveViews(editor, [view(name)], dx, dy)
    const way = view('A→B').points.__write()
    project.repository.undo()
    return way
  }
  const before = wayAfter('B', 8, 0)
  // The result isn't needed. The move and its undo are there to leave a trace that could mislead
  // the next call.
  wayAfter('A', 48, -32)
  assert.equal(wayAfter('B', 8, 0), before)
})

test('lines of a group that was dragged far away run through nothing and apart, also where their old ways lay under it', () => {
  for (const lineStyle of [LS_RECTILINEAR, LS_OBLIQUE, EdgeView.LS_CURVE]) {
    const project = new TestProject()
    app.engine = project.engine
    const view = draw(
      project.root,
      `Group G 0,0 300x200; Box A 40,60 in G; Box B 180,60 in G; Box C 400,40; Box D 400,120; Box E 400,200;
       Line A C; Line B D; Line A E`,
    )
    const editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
    recordConsequences(project.repository, editor)
    const lines = () => ['A→C', 'B→D', 'A→E'].map(name => view(name))
    project.engine.setLineStyle(editor, lines(), lineStyle)
    // A and B travel inside G while C, D and E stay. The first move takes G from 0 to 600, to the
    // other side of the boxes at 400, so the lines have to leave in the opposite direction.
    for (const [dx, dy] of [
      [600, 0],
      [0, 400],
      [700, 300],
    ]) {
      project.edit(() => project.engine.moveViews(editor, [view('G')], dx, dy))
      for (const line of lines()) {
        const course = new Track(line.getCourse())
        const others = ['A', 'B', 'C', 'D', 'E'].map(name => view(name))
        // A line's own two boxes are left out, since it has to touch them.
        const boxes = others.filter(each => each !== line.tail && each !== line.head)
        const what = `${lineStyle}: ${dx},${dy} ${line.points.__write()}`
        assert.ok(!course.meets(boxes.map(each => each.getBoundingBox())), `${what} is struck`)
        const beside = lines().filter(each => each !== line)
        // Null means that the line shares no stretch with either of the other two.
        assert.equal(course.findShared(beside.map(each => new Track(each.getCourse()))), null, what)
      }
      // Takes the group back, so that each move starts from the first drawing and not from the
      // last place.
      project.repository.undo()
    }
  }
})

test('a line that comes to right angles goes around what it would run through', () => {
  const project = new TestProject()
  app.engine = project.engine
  // A way with a single corner would turn at the top right, where C stands, or at the bottom left,
  // where D stands, so the line needs more corners than that.
  const view = draw(
    project.root,
    'Box A 0,0; Box B 400,300; Box C 380,0 120x60; Box D 0,290 120x60; Line A B',
  )
  const editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
  recordConsequences(project.repository, editor)
  project.edit(() => project.engine.setLineStyle(editor, [view('A→B')], LS_RECTILINEAR))
  const { points } = view('A→B').points
  assert.ok(view('A→B').points.isRectilinear())
  for (const name of ['C', 'D']) assert.ok(!wayInRect(points, view(name).getBoundingBox()), name)
})

/** Draws boxes, and a line from A to C as a tool does. */
function join(boxes: string, lineStyle: number) {
  const project = new TestProject()
  app.engine = project.engine
  const view = draw(project.root, boxes)
  const editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
  editor.diagram.arrangeDiagram(editor.canvas)
  recordConsequences(project.repository, editor)
  const [tail, head] = [view('A'), view('C')]
  const model = Object.assign(new type.SketchLine(), { source: tail.model, target: head.model })
  const edge: any = Object.assign(new type.SketchLineView(), { tail, head, lineStyle })
  // All zeros: the line is given no way of its own, and its course is left to the program.
  edge.initialize(null, 0, 0, 0, 0)
  project.engine.addModelAndView(view(), model, edge, tail.model)
  // line is a function because an edit or an undo may put another state in place. It asks the
  // project for the current edge at each call.
  return { project, editor, view, line: () => project.live(edge) }
}

test('a line at right angles meets the middle of the smaller box, wherever that is moved below the other one', () => {
  const { project, editor, view, line } = join('Box A 100,60 160x50; Box C 120,270 40x32', LS_RECTILINEAR)
  // C's left side is at 120, 160, 200 and 128 in turn, always within A's span from 100 to 260, so
  // a plumb line is possible each time. The x values are measured from C's left side, where 20 is
  // the middle of its width of 40.
  const places = [0, 40, 40, -72].map(step => {
    if (step !== 0) project.edit(() => project.engine.moveViews(editor, [view('C')], step, 8))
    return line()
      .points.getXPoints()
      .map((x: number) => x - view('C').left)
  })
  assert.deepEqual(places[0], [20, 20])
  // Equal x values and nothing more mean two points straight above each other. A third point would
  // land in more and fail.
  for (const [from, to, ...more] of places) assert.deepEqual([from, more], [to, []])
})

for (const lineStyle of [LS_OBLIQUE, LS_RECTILINEAR]) {
  test(`a line of style ${lineStyle} finds a new way around what comes up, until somebody bends it`, () => {
    // Three occasions for a new way: an end moves away, the box in between gets another name, and
    // the head is joined to D, which turns C from an end into an obstacle.
    const changes: ((view: (name?: string) => any, editor: any) => void)[] = [
      (view, editor) => app.engine.moveViews(editor, [view('C')], 0, 80),
      view => app.engine.setProperty(view('B').model, 'name', 'Customers of the shop'),
      (view, editor) => {
        const [edge, end] = [view('A→C'), view('D')]
        app.engine.reconnectEdge(editor, edge, edge.points.copy(), end, end.model, false)
      },
    ]
    for (const [index, change] of changes.entries()) {
      const { project, editor, view, line } = join(
        'Box A 200,0; Box B 190,100 60x40; Box C 200,200; Box D 200,400',
        lineStyle,
      )
      const others = ['B', 'C', 'D'].map(name => view(name))
      project.edit(() => change(view, editor))
      // The boxes were looked up before the change, so their current state is fetched here.
      // Whichever box is the head now is left out, which is D after the third change and C
      // otherwise.
      for (const each of others.map(other => project.live(other)).filter(other => other !== line().head)) {
        const what = `${index}: ${line().points.__write()} runs through ${each.model.name}`
        assert.ok(!wayInRect(line().getCourse(), each.getBoundingBox()), what)
      }
      // Back to the drawing as it was, so the same change now meets a line bent by hand, led
      // around B on the right at x 400.
      project.repository.undo()
      const points = new Points()
      points.__read('240:20;400:20;400:220;240:220')
      project.engine.modifyEdge(editor, line(), points)
      project.edit(() => change(view, editor))
      // The corner at 400:20 has to stay, and so does the x of the next one. Its height is left
      // open, because the end of the line may have moved.
      assert.match(line().points.__write(), /;400:20;400:/, `${index}: its own bends stay`)
    }
  })
}
