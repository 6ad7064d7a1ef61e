/*
 * Draws activity diagrams in the running program and checks where pins, texts and lanes end up,
 * and what the model holds afterwards. One page and one diagram serve all the tests, so each draws
 * at a place and with names of its own, and the last one uses the actions "A" and "B" of the first
 * again. Elements are drawn through the global draw, looked up by name through view, and changed
 * by the same engine calls and undo steps that the program has. Most code runs inside the page and
 * hands back plain values for comparison.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../support/driver.js'
import { drawOn } from '../support/page-drawing.js'

/**
 * These two exist in the page, not here; the declarations let the functions sent there pass the
 * type check.
 */
declare const draw: (id: string, name: string, place: unknown[], container?: string) => void
declare const view: (name: string) => any

const page = await startProgram()
await drawOn(page, 'UMLActivityDiagram')

test('objects flow from pin to pin, which keep to the borders of their actions', async () => {
  const flow = await page.run(() => {
    draw('UMLAction', 'A', [40, 60, 140, 180])
    draw('UMLAction', 'B', [300, 60, 400, 180])
    const diagram = app.diagrams.getCurrentDiagram()!
    // Yields the fields that tie the new flow to both actions; they are spread into the options
    // below.
    const ends = app.quickedits.getEdgeViewOption(view('A'), view('B'))
    const count = diagram.ownedViews.length
    // Both ends lie one pixel inside their action, whose borders are at 140 and 300.
    const place = { x1: 139, y1: 120, x2: 301, y2: 120 }
    const made: any = app.factory.createModelAndView({
      id: 'UMLObjectFlow',
      diagram,
      parent: diagram._parent,
      ...ends,
      ...place,
    })
    // canvas is declared one line further down. That works because sides is first called after it
    // has its value.
    const sides = () => [made.tail.getPosition(canvas), made.head.getPosition(canvas)]
    const { canvas } = app.diagrams.getEditor() as any
    const before = sides()
    const editor: any = app.diagrams.getEditor()
    // Moves the right border of "A" from 140 to 160; its pin has to come along and still count as
    // lying on the right.
    app.engine.resizeNode(editor, view('A'), 40, 60, 160, 180)
    // Must be gathered before the undo steps, which take the flow and its pins away.
    const result = [before, sides(), made.model.source._parent.name, made.model.target._parent.name]
    // The first undo takes back the resizing, the second the flow together with both pins, so that
    // no view and no output is left over.
    app.repository.undo()
    app.repository.undo()
    return [...result, diagram.ownedViews.length - count, view('A').model.outputs.length]
  })
  assert.deepEqual(flow, [['right', 'left'], ['right', 'left'], 'A', 'B', 0, 0])
})

test('a new pin leans on its action from outside, towards the other end of its flow', async () => {
  const found = await page.run(() => {
    draw('UMLAction', 'D', [600, 60, 700, 120])
    draw('UMLAction', 'E', [600, 260, 700, 320])
    const [top, bottom] = [view('D'), view('E')]
    // "E" stands right below "D", so the pins belong on the lower border of "D" and the upper one
    // of "E".
    draw('UMLObjectFlow', 'f', ['D', 'E'])
    const { tail, head } = view('f')
    // A press without a drag, six pixels from the left border of "D", where the pin is then
    // expected.
    draw('UMLInputPin', 'clicked', [606, 90, 606, 90], 'D')
    const pin = view('clicked')
    // The name has to stand to the left of the action and above the pin, so it covers neither.
    const isClear = pin.nameLabel.getRight() <= top.left && pin.nameLabel.getBottom() <= pin.top
    return [tail.top - top.getBottom(), head.getBottom() - bottom.top, pin.right - top.left, isClear]
  })
  assert.deepEqual(found, [0, 1, 1, true])
})

test('each object flow has pins of its own, and one from an action to itself goes around it', async () => {
  const found = await page.run(() => {
    draw('UMLAction', 'G', [40, 760, 160, 820])
    draw('UMLAction', 'H', [400, 760, 520, 820])
    // Two flows between the same actions must not share a pin; their tails lie at least one pin's
    // height apart.
    for (const name of ['one', 'two']) draw('UMLObjectFlow', name, ['G', 'H'])
    draw('UMLObjectFlow', 'again', ['G', 'G'])
    const [one, two, again] = ['one', 'two', 'again'].map(view)
    const { left, top, right, bottom } = view('G')
    // Counts the points strictly inside "G"; those on its border are allowed.
    const within = again.points.points.filter(
      ({ x, y }: any) => x > left && x < right && y > top && y < bottom,
    )
    return [Math.abs(one.tail.top - two.tail.top) >= one.tail.height, within.length, again.points.count() > 3]
  })
  assert.deepEqual(found, [true, 0, true])
})

test('pins stay where they were put along a wide action', async () => {
  const places = await page.run(() => {
    draw('UMLAction', 'wide', [40, 600, 640, 640])
    const [before, after] = [80, 560].map((x, i) => {
      draw('UMLInputPin', `wide ${i}`, [x, 590, x, 590], 'wide')
      const pin = view(`wide ${i}`)
      // Drawing puts the pin where the program wants it, so the shift is worked out from there to
      // reach exactly x and 582.
      app.engine.moveViews(app.diagrams.getEditor() as any, [pin], x - pin.left, 582 - pin.top)
      return `wide ${i}`
    })
    app.diagrams.repaint()
    // Looks the views up anew after the repaint, which must not spread the pins along the border
    // or centre them.
    return [before, after].map(name => [view(name).left, view(name).top])
  })
  assert.deepEqual(places, [
    [80, 582],
    [560, 582],
  ])
})

test('a new pin that touches the border goes straight on to it, any other away from the middle', async () => {
  const places = await page.run(() => {
    draw('UMLAction', 'broad', [40, 900, 600, 980])
    // The action spans 40 to 600 by 900 to 980, its middle being 320,940. The first three presses
    // are near a border and keep their x. The last touches none: the line from the middle through
    // 180,930 meets the left border at 40,920, and the pin is centred on that height, 920 - 9 =
    // 911.
    const clicks = [
      [100, 978],
      [540, 978],
      [300, 904],
      [180, 930],
    ]
    return clicks.map(([x, y], i) => {
      draw('UMLInputPin', `broad ${i}`, [x, y, x, y], 'broad')
      const { left, top } = view(`broad ${i}`)
      // Adding 9 to the left edge gives the middle of the pin, which can be compared with the x of
      // the press.
      return [left + 9, top]
    })
  })
  assert.deepEqual(places, [
    [100, 980],
    [540, 980],
    [300, 883],
    [32, 911],
  ])
})

test('texts keep clear of points, signs and borders', async () => {
  const found = await page.run(() => {
    // Draws a small action with a long name, gives it the fields and measures the gaps around its
    // texts in the order left, right, top, bottom.
    const place = (fields: Record<string, unknown>, display = 'label') => {
      draw('UMLAction', 'a long name', [600, 400, 640, 420])
      const { model } = view('a long name')
      for (const [field, value] of Object.entries(fields)) app.engine.setProperty(model, field, value)
      app.engine.setProperty(view('a long name'), 'stereotypeDisplay', display)
      // The bounds are read after all the properties are set, since each of these may change the
      // size.
      const { left, top, right, bottom, nameCompartment: texts } = view('a long name')
      // Clears the place, so that the next case starts alike and the name leads to one view again.
      // The texts can still be measured, as the object itself lives on.
      app.engine.deleteElements([view('a long name').model], [])
      return [texts.left - left, right - texts.getRight(), texts.top - top, bottom - texts.getBottom()]
    }
    const activity = app.diagrams.getCurrentDiagram()!._parent
    // A case looks at the side where its shape takes room: right for sending, left for accepting,
    // bottom for the sign of a subactivity. With decorations no text may stick out by more than a
    // pixel.
    return {
      send: place({ kind: 'sendSignal' })[1] >= 9,
      accept: place({ kind: 'acceptSignal' })[0] >= 9,
      runs: place({ subactivity: activity })[3] >= 15,
      decorated: place({}, 'decoration-label').every(gap => gap >= -1),
    }
  })
  assert.deepEqual(found, { send: true, accept: true, runs: true, decorated: true })
})

test('swimlanes keep their least size, and take in actions, but no structured activities', async () => {
  const found = await page.run(() => {
    // Drawn 40 wide on purpose, far below the 300 expected.
    draw('UMLActivityPartition', 'Lane', [20, 300, 60, 320])
    const lane = view('Lane')
    app.engine.setProperty(lane, 'isVertical', false)
    const { width, height, nameLabel } = view('Lane')
    const takes = ['UMLActionView', 'UMLStructuredActivityNodeView'].map(kind =>
      lane.canContainViewKind(kind),
    )
    return [width, height >= nameLabel.width + 20 || height, takes]
  })
  assert.deepEqual(found, [300, true, [true, false]])
})

test('the action at which an exception handler ends takes the exception', async () => {
  const names = await page.run(() => {
    draw('UMLAction', 'C', [300, 400, 400, 440])
    draw('UMLExceptionHandler', 'h', ['A', 'B'])
    const { model, tail, points } = view('h')
    // The name is taken now, because reconnecting changes this same model.
    const before = model.handlerBody.name
    // Moves the head from "B" to "C" and leaves the tail at "A"; the handler body in the model
    // must follow, and go back with the undo.
    app.engine.reconnectEdge(
      app.diagrams.getEditor() as any,
      view('h'),
      points,
      view('C'),
      view('C').model,
      false,
    )
    const after = view('h').model.handlerBody.name
    app.repository.undo()
    return [tail.model.name, before, after, view('h').model.handlerBody.name]
  })
  assert.deepEqual(names, ['A', 'B', 'C', 'B'])
  // Covers the errors of the whole run, as all tests share the page.
  assert.deepEqual(page.errors, [])
})
