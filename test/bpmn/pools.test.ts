import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../support/driver.js'
import { drawOn } from '../support/page-drawing.js'

const page = await startProgram()

const { boxes } = await drawOn(page, 'BPMNDiagram')
declare const draw: any
declare const view: any

test('lanes lie edge to edge, and take along what lies in them', async () => {
  await page.run(() => {
    draw('BPMNParticipant', 'P', [0, 0, 600, 300])
    draw('BPMNLane', 'A', [23, 40, 600, 140], 'P')
    draw('BPMNLane', 'B', [23, -20, 600, 100], 'P')
    draw('BPMNTask', 'a', [100, 140, 180, 180], 'A')
    draw('BPMNTask', 'b', [100, 20, 180, 60], 'B')
  })
  const start = await boxes('A', 'B', 'a', 'b')
  assert.deepEqual(start.slice(0, 2), [
    [23, 120, 600, 220],
    [23, 0, 600, 120],
  ])
  await page.run(() => app.engine.moveViews(app.diagrams.getEditor() as any, [view('A')], 0, -160))
  const swapped = await boxes('A', 'B', 'a', 'b')
  assert.deepEqual(swapped.slice(0, 2), [
    [23, 0, 600, 100],
    [23, 100, 600, 220],
  ])
  const shift = (from: number[], to: number[]) => [to[0] - from[0], to[1] - from[1]]
  assert.deepEqual(shift(start[2], swapped[2]), [0, -120])
  assert.deepEqual(shift(start[3], swapped[3]), [0, 100])
  await page.run(() => app.repository.undo())
  assert.deepEqual(await boxes('A', 'B', 'a', 'b'), start)

  await page.run(() => app.engine.resizeNode(app.diagrams.getEditor() as any, view('B'), 23, 0, 600, 170))
  const [A, , a] = await boxes('A', 'B', 'a')
  assert.deepEqual(
    [A, shift(start[2], a)],
    [
      [23, 170, 600, 270],
      [0, 50],
    ],
  )
  await page.run(() => app.repository.undo())
  assert.deepEqual(await boxes('A', 'B', 'a', 'b'), start)
  await page.run(() => app.engine.resizeNode(app.diagrams.getEditor() as any, view('P'), 40, 30, 600, 300))
  const [pulled, ...rest] = await boxes('B', 'A', 'a', 'b')
  assert.deepEqual(pulled, [63, 30, 600, 120], 'the lanes at a pulled edge take the room')
  assert.deepEqual(rest, [[63, ...start[0].slice(1)], ...start.slice(2)])
  await page.run(() => app.repository.undo())
  assert.deepEqual(await boxes('A', 'B', 'a', 'b'), start)
  await page.run(() => {
    app.commands.execute('bpmn:add-lane', { view: view('P') })
  })
  assert.equal((await boxes('BPMNLane1'))[0][1], 220)
})

test('a lane that fits its contents has the same width again after redo', async () => {
  await page.run(() => {
    draw('BPMNLane', 'Fit', [40, 440, 240, 540])
    app.engine.setElemsProperty([view('Fit')], 'autoResize', true)
    draw('BPMNTask', 'Alone', [100, 460, 180, 500], 'Fit')
  })
  const drawn = await boxes('Fit')
  await page.run(() => {
    app.repository.undo()
    app.repository.redo()
  })
  assert.deepEqual(await boxes('Fit'), drawn)
})

test('a lane that has grown with the name of a task is as high as before after undo', async () => {
  await page.run(() => {
    draw('BPMNLane', 'Growing', [300, 440, 700, 500])
    draw('BPMNTask', 'Short', [400, 450, 480, 490], 'Growing')
  })
  const drawn = await boxes('Growing')
  const heights = await page.run(() => {
    app.engine.setProperty(view('Short').model, 'name', 'A task whose name takes many lines at this width')
    const { height } = view('Growing')
    app.repository.undo()
    return [height, view('Growing').height]
  })
  assert.ok(heights[0] > heights[1])
  assert.deepEqual(await boxes('Growing'), drawn)
})

test('what is drawn in a lane moves nothing there, however high it is', async () => {
  await page.run(() => {
    draw('BPMNParticipant', 'Q', [0, 500, 600, 700])
    draw('BPMNLane', 'L', [23, 500, 600, 700], 'Q')
    draw('BPMNTask', 'low', [100, 600, 180, 640], 'L')
  })
  const before = await boxes('low')
  await page.run(() => draw('BPMNDataStore', 'high', [300, 520, 380, 620], 'L'))
  assert.deepEqual(await boxes('low'), before)
})

test('a boundary event keeps to the border of its activity', async () => {
  await page.run(() => draw('BPMNTask', 'task', [700, 50, 820, 130]))
  const cases: [center: number[], box: number[]][] = [
    [
      [750, 40],
      [736, 34, 768, 66],
    ],
    [
      [800, 100],
      [804, 89, 836, 121],
    ],
    [
      [800, 90],
      [804, 74, 836, 106],
    ],
    [
      [760, 70],
      [744, 114, 776, 146],
    ],
  ]
  for (const [i, [[x, y], expected]] of cases.entries()) {
    await page.run(
      (name, x, y) => draw('BPMNBoundaryEvent', name, [x, y, x, y], 'task'),
      `e${i}`,
      x - 16,
      y - 16,
    )
    assert.deepEqual((await boxes(`e${i}`))[0], expected)
  }
  assert.deepEqual(page.errors, [])
})

test('a pool keeps its size when lanes come into it, an upright one, too', async () => {
  await drawOn(page, 'BPMNDiagram')
  const found = await page.run(() =>
    [false, true].map(isVertical => {
      const name = isVertical ? 'upright' : 'level'
      draw('BPMNParticipant', name, isVertical ? [700, 0, 1000, 600] : [0, 0, 600, 300])
      app.engine.setProperty(view(name), 'isVertical', isVertical)
      const sizeOf = ({ width, height }: any) => [width, height]
      const before = sizeOf(view(name))
      draw('BPMNLane', `drawn in ${name}`, isVertical ? [850, 40, 1090, 500] : [40, 150, 500, 400], name)
      for (const lane of ['Brighten Every Dark Corner', 'Collect All Empty Bottles']) {
        app.quickedits.executeCommand({ command: 'bpmn:add-lane' } as any, view(name))
        app.engine.setProperty(view('BPMNLane1').model, 'name', `${lane} ${name}`)
      }
      const lanes = view(name).lanes.length
      return [lanes, String(sizeOf(view(name))) === String(before)]
    }),
  )
  assert.deepEqual(found, [
    [3, true],
    [3, true],
  ])
})

test('events that a quick edit adds to a small task cover neither its name nor each other’s', async () => {
  await drawOn(page, 'BPMNDiagram')
  const found = await page.run(async () => {
    const { rectInRect } = await import('tessaly/core/graphics/coord.js')
    const { textsIn } = await import('tessaly/core/views/written-texts.js')
    draw('BPMNTask', 'Accept Whole Orders', [100, 100, 180, 150])
    const names = ['Customer Is No More', 'Nobody Is at Home']
    for (const name of names) {
      app.quickedits.executeCommand(
        { command: 'bpmn:add-boundary-event' } as any,
        view('Accept Whole Orders'),
      )
      app.engine.setProperty(view('BPMNBoundaryEvent1').model, 'name', name)
    }
    const views: any[] = ['Accept Whole Orders', ...names].map(name => view(name))
    const texts = views.flatMap(textsIn)
    const covers = (a: any, b: any) => a !== b && rectInRect(a, b)
    return [
      texts.some(a => texts.some(b => covers(a, b))),
      views.slice(1).some(event => rectInRect(event.getBoundingBox(), texts[0])),
    ]
  })
  assert.deepEqual(found, [false, false])
})

test('the icon of a task stays free of its name, which may be typed or come from the explorer', async () => {
  await drawOn(page, 'BPMNDiagram')
  const names = [
    'Pay',
    'Administration',
    'Approve the Whole Order Again',
    'Check All New Customers Every Week Again',
  ]
  const covered = await page.run(names => {
    const { diagrams, engine, factory } = app
    const diagram: any = diagrams.getCurrentDiagram()
    const ICON = 20
    const covered: string[] = []
    const check = (how: string, { nameLabel, left, top }: any) => {
      const { text, width, font } = nameLabel
      const { canvas } = diagrams.getEditor() as any
      canvas.font = font
      const start = nameLabel.getCenter().x - canvas.textExtent(text, width).x / 2 - left
      if (start < ICON && nameLabel.top - top < ICON) covered.push(`${how} ${text}`)
    }
    for (const [i, name] of names.entries()) {
      draw('BPMNSendTask', name, [200 * i, 0, 200 * i, 0])
      check('typed', view(name))
      draw('BPMNSendTask', `${name} There`, [200 * i, 200, 200 * i + 90, 264])
      check('typed in a higher one', view(`${name} There`))
      const task = Object.assign(new type.BPMNUserTask(), { name: `${name} Here`, isLoop: i % 2 === 0 })
      const model = engine.addModel(diagram._parent, 'ownedElements', task)
      factory.createViewOf({ diagram, editor: diagrams.getEditor(), x: 200 * i, y: 400, model } as any)
      check('dropped', view(`${name} Here`))
    }
    return covered
  }, names)
  assert.deepEqual(covered, [])
})
