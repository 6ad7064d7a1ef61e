/*
 * Drives a diagram editor in a page with mouse, wheel and keys, and compares what it announces,
 * selects and paints with short texts. Drawings are described in a line of text and opened by the
 * stage module, which runs inside the page. Most gestures go through a helper that empties the
 * log, does the gesture, reads the log and undoes the change, so several edits in a test can start
 * from the same drawing. The tests share one page except where a second one is opened, so whatever
 * they replace in it has to be put back.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { openPage, temporaryFolder } from '../support/driver.js'

type Stage = typeof import('../support/editor-stage.js')
type Place = [x: number, y: number]

const page = await openPage()

/** A point of the canvas as the page counts. */
const at = ([x, y]: Place) => ({ x: x + 100, y: y + 50 })

/** Runs an operation of the stage. */
function stage<Name extends keyof Stage>(
  name: Name,
  ...values: Stage[Name] extends (...values: infer V) => unknown ? V : []
): Promise<any> {
  // Runs in the page, where nothing of this module is in reach, so the name and the values travel
  // as arguments. The cast to string keeps TypeScript from resolving a path that only the page
  // knows.
  const run = async (name: string, values: unknown[]) => {
    const module: any = await import('/test/support/editor-stage.js' as string)
    return module[name](...values)
  }
  return page.run(run, name, values as unknown[])
}

const open = (drawing: string) => stage('open', drawing)
const boxOf = (name: string) => stage('boxOf', name)
const selected = () => stage('selected')
const click = (place: Place, holding?: string) => page.click(at(place), { holding })
const drag = (...places: Place[]) => page.drag(places.map(at))

/** Does the gesture and answers what was announced but selections. One undo leads back to the same project. */
async function edit(gesture: () => Promise<unknown>): Promise<string[]> {
  // Empties the log, so that the second take holds only what this gesture caused.
  await stage('take')
  const before = await stage('text')
  await gesture()
  const announced: string[] = await stage('take')
  // The undo is really carried out, and the next edit relies on it. A gesture that needed two undo
  // steps would fail here.
  assert(await stage('undoes', before), 'the project is as it was before')
  return announced.filter(each => !each.startsWith('selectionChanged'))
}

test('a dragged box leaves its place for the next grid line, and lies on the grid then', async () => {
  // The box starts off the grid at 13. By 4 it lands on 16, a move of 3; by -1 on 8, a move of -5;
  // by 3 it stays. By -90 it stops at the edge of the diagram, 13 to the left.
  for (const [x, moved] of [
    [3, []],
    [4, ['viewMoved A 3 0']],
    [-1, ['viewMoved A -5 0']],
    [0, []],
    [-90, ['viewMoved A -13 0']],
  ] as const) {
    await open('Box A 13,40')
    assert.deepEqual(await edit(() => drag([50, 60], [50 + x, 60])), moved, `by ${x}`)
  }
  await stage('setSnapToGrid', false)
  assert.deepEqual(await edit(() => drag([50, 60], [51, 62])), ['viewMoved A 1 2'])
})

test('handles stop at the smallest size', async () => {
  await open('Box A 0,40 100x40; Stone S 200,40')
  await click([50, 60])
  const left: Place = [0, 60]
  const right: Place = [104, 60]
  // The numbers are left, top, right and bottom. Dragged far past the opposite edge, the left one
  // stops at 61 and the right one at 39, which leaves 39 between the edges both times.
  assert.deepEqual(await edit(() => drag(left, [300, 60])), ['nodeResized A 61 40 100 80'])
  assert.deepEqual(await edit(() => drag(right, [-20, 60])), ['nodeResized A 0 40 39 80'])
  assert.deepEqual(await edit(() => drag([104, 84], [130, 130])), ['nodeResized A 0 40 120 120'])
  assert.deepEqual(await edit(() => drag(right, right)), ['nodeResized A 0 40 100 80'], 'even in place')
  await click([240, 60])
  const moved = await edit(() => drag([284, 60], [300, 60]))
  assert.deepEqual(moved, ['viewMoved S 16 0'], 'a view of one size has no handles')
})

test('the border of the selected view and the ground around it are its own, whatever else lies there', async () => {
  await open('Box A 40,40 80x80; Box B 120,40 80x80; Line A B')
  // A ends at 120, where B begins. Up to 128 the press still takes the handle of A, whose right
  // edge goes from 120 to 160; at 129 it takes B.
  for (const [x, announced] of [
    [120, 'nodeResized A 40 40 160 120'],
    [128, 'nodeResized A 40 40 160 120'],
    [129, 'viewMoved B 40 0'],
  ] as const) {
    // Handles belong to the selected view, and the last round leaves B selected, so A is chosen
    // anew each time.
    await click([80, 100])
    assert.deepEqual(await edit(() => drag([x, 80], [x + 40, 80])), [announced], `pressed at ${x}`)
  }
  await click([80, 100])
  // The handle sits halfway down the edge, at 80. At 100 the same strip of ground moves A instead
  // of resizing it.
  assert.deepEqual(await edit(() => drag([124, 100], [164, 100])), ['viewMoved A 40 0'], 'beside the handles')
})

test('the pointer tells what it would grab', async () => {
  await open('Box A 40,40 80x40; Box B 240,40; Line A B')
  const cursorAt = async ([x, y]: Place) => {
    // No button is held, so this only hovers and grabs nothing.
    await page.session().send('Input.dispatchMouseEvent', { type: 'mouseMoved', ...at([x, y]) })
    return page.run(() => document.querySelector<HTMLElement>('#diagram-canvas')!.style.cursor)
  }
  await click([80, 60])
  for (const [place, cursor] of [
    [[37, 37], 'nwse-resize'],
    [[124, 36], 'nesw-resize'],
    [[80, 84], 'ns-resize'],
    [[124, 60], 'ew-resize'],
    [[80, 60], 'default'],
    [[240, 36], 'default'],
  ] as const) {
    assert.equal(await cursorAt([...place]), cursor, `${place}`)
  }
  await click([180, 60])
  assert.deepEqual(await selected(), ['A→B'])
  assert.deepEqual([await cursorAt([122, 60]), await cursorAt([180, 60])], ['pointer', 'crosshair'])
})

test('what is dropped on a container goes into it, and on the ground out of it', async () => {
  await open('Group G 240,40 200x200; Box A 40,40; Box B 40,120; Box C 280,80 in G; Stone S 40,300; Line A B')
  assert.deepEqual(await edit(() => drag([60, 60], [300, 180])), ['containerViewChanged A 240 120 G'])
  // The numbers tell how far the box went, not the pointer: C goes from 280,80 to 16,376, both on
  // the grid. The null is the ground, which is no container.
  assert.deepEqual(await edit(() => drag([300, 100], [40, 400])), ['containerViewChanged C -264 296 null'])
  assert.deepEqual(await edit(() => drag([300, 100], [330, 130])), ['viewMoved C 24 24'])
  assert.deepEqual(await edit(() => drag([60, 320], [300, 180])), ['viewMoved S 240 -140'], 'a stone refuses')
  await click([60, 60])
  await click([60, 140], 'Shift')
  assert.deepEqual(await edit(() => drag([60, 60], [400, 140])), ['containerViewChanged A,B 344 80 G'])
  await click([60, 320], 'Shift')
  // The stone cannot go into G, so A and B, which could, stay out as well and all three are merely
  // moved.
  assert.deepEqual(await edit(() => drag([60, 60], [400, 140])), ['viewMoved A,B,S 344 80'], 'all or none')
  // The pointer goes 150 up and left, but A and B begin 40 from the left edge and A 40 from the
  // top, so the whole selection stops after 40.
  assert.deepEqual(await edit(() => drag([60, 60], [-90, -90])), ['viewMoved A,B,S -40 -40'])
})

test('what is dragged hides no container, and what follows it anyway has no say', async () => {
  await open('Group G 240,40 200x200; Group H 200,80 160x120; Box A 210,90 in H; Box B 40,300; Line A B')
  // H itself lies under the pointer here. It has to be passed over for G behind it to be found.
  assert.deepEqual(await edit(() => drag([300, 180], [312, 180])), ['containerViewChanged H 8 0 G'])
  // The pointer decides, not the overlap: H reaches into G, but 232 is still left of its border at
  // 240.
  assert.deepEqual(await edit(() => drag([220, 180], [232, 180])), ['viewMoved H 8 0'], 'beside G')
  await click([300, 180])
  for (const each of [
    [220, 100],
    [80, 320],
    [165, 215],
  ] as Place[])
    await click(each, 'Shift')
  assert.deepEqual(await selected(), ['H', 'A', 'B', 'A→B'])
  assert.deepEqual(await edit(() => drag([60, 320], [292, 180])), [
    'containerViewChanged H,A,B,A→B 232 -80 G',
  ])
  // Done once more without edit, whose undo would take away the result. A stays in H, which
  // carries it along, and the line gets no container although the announcement lists both.
  await drag([60, 320], [292, 180])
  assert.deepEqual(await stage('containers'), { G: null, H: 'G', A: 'H', B: 'G', 'A→B': null })
})

test('a line is bent, and its ends go where they are dropped', async () => {
  await open('Box A 40,40; Box B 240,40; Box C 240,240; Stone S 40,240; Line A B')
  await click([180, 60])
  assert.deepEqual(await edit(() => drag([180, 60], [180, 120])), ['edgeModified A→B 80:60;180:120;280:60'])
  const head: Place = [238, 60]
  const tail: Place = [122, 60]
  // The last word tells the two ends apart: false for the head, true for the tail. The end lands
  // on the grid, so 260 becomes 256.
  assert.deepEqual(await edit(() => drag(head, [280, 260])), ['edgeReconnected A→B 80:60;280:256 C false'])
  // The attempt is announced before the refusal, yet the project has to be the same after the
  // undo.
  assert.deepEqual(await edit(() => drag(tail, [80, 260])), [
    'edgeReconnected A→B 72:256;280:60 S true',
    'error Line cannot be connected to Stone',
  ])
  // Dropped on the ground, the end lets go of nothing: the line only gets another last point.
  assert.deepEqual(await edit(() => drag(head, [180, 160])), ['edgeModified A→B 80:60;176:160'])

  await stage('changeLine', 'A→B', { lineStyle: 0, points: '121:60;180:60;180:100;200:100;200:60;239:60' })
  const [announced] = await edit(() => drag(head, [280, 260]))
  assert.match(announced, /C false$/, 'whatever points the line no longer needs')
  // A whole piece of this line moves, not one point: both points at 180 go to 144, next to the
  // pointer at 150. The ends at 121 and 239 settle on 120 and 240.
  const parts = await edit(() => drag([180, 80], [150, 80]))
  assert.deepEqual(parts, ['edgeModified A→B 120:60;144:60;144:100;200:100;200:60;240:60'])
})

test('a label moves around its line', async () => {
  await open('Box A 40,40; Box B 240,40; Line A B')
  await stage('changeLine', 'A→B', { name: 'knows' })
  // The place of the label is asked for rather than assumed, and the press is 5 inside its corner.
  const [left, top] = (await boxOf('label A→B')).split(' ').map(Number)
  const [announced] = await edit(() => drag([left + 5, top + 5], [left + 5, top + 45]))
  assert.match(announced, /^parasiticViewMoved EdgeLabelView -1\.[56]\d+ \d+/)
})

test('selecting: click, Shift, area, right button', async () => {
  await open('Box A 40,40; Box B 240,40; Box C 240,240; Line A C')
  // Each row goes on from the selection the previous one left, so their order matters. A view
  // selected again goes to the end, hence B before A. A right click keeps a selection that already
  // holds the view. An area takes what it touches: the line to C begins outside it.
  for (const [gesture, expected] of [
    [() => click([60, 60]), ['A']],
    [() => click([260, 60], 'Shift'), ['A', 'B']],
    [() => click([60, 60], 'Shift'), ['B']],
    [() => click([60, 60], 'Shift'), ['B', 'A']],
    [() => click([260, 60]), ['B']],
    [() => page.click(at([60, 60]), { button: 'right' }), ['A']],
    [() => click([220, 100]), []],
    [() => drag([500, 500], [230, 30]), ['B', 'C', 'A→C']],
    [() => page.click(at([260, 60]), { button: 'right' }), ['B', 'C', 'A→C']],
    [() => page.drag([at([20, 20]), at([130, 90])], { holding: 'Shift' }), ['B', 'C', 'A→C', 'A']],
  ] as const) {
    await gesture()
    assert.deepEqual(await selected(), expected)
  }
  // Without this, the press and release of plain selecting could leave an edit in the undo
  // history.
  assert.deepEqual(await edit(() => click([60, 60])), [], 'a click moves nothing')
})

test('marks come and go, and the picture below them stays', async () => {
  await open('Box A 40,40 80x40; Box B 240,40; Line A B')
  const plain = await stage('picture')
  await click([80, 60])
  const marked = await stage('picture')
  assert.notEqual(marked, plain)
  const mouse = (type: string, place: Place) =>
    page.session().send('Input.dispatchMouseEvent', { type, ...at(place), button: 'left', buttons: 1 })
  await mouse('mousePressed', [80, 60])
  await mouse('mouseMoved', [160, 200])
  assert.notEqual(await stage('picture'), marked, 'an outline follows the pointer')
  // Back at the start before the release, so the box does not move and the outline must vanish
  // without a trace.
  await mouse('mouseMoved', [80, 60])
  await mouse('mouseReleased', [80, 60])
  assert.equal(await stage('picture'), marked)
  await click([400, 400])
  assert.equal(await stage('picture'), plain)
})

test('where an edit has changed something, the picture is the one of a diagram painted anew', async () => {
  await open('Group G 300,40 300x300; Box A 40,40; Box B 350,80; Box Far 700,500; Line A B; Line B Far')
  for (const zoom of [1, 0.4]) {
    await page.run(zoom => app.diagrams.setZoomLevel(zoom), zoom)
    // The places shrink with the zoom to meet the same spot of the diagram: at 0.4, 80 and 480
    // become 32 and 192.
    const [from, to] = [80 * zoom, 480 * zoom]
    // The order counts: a move, its undo, its redo and a last undo, which leaves the box in place
    // for the next zoom.
    const steps = {
      moved: () => drag([from, from], [from, to]),
      'with nothing selected': () =>
        page.run(() => {
          app.diagrams.deselectAll()
          app.repository.undo()
        }),
      again: () => page.run(() => app.repository.redo()),
      back: () => page.run(() => app.repository.undo()),
    }
    for (const [name, step] of Object.entries(steps)) {
      await step()
      const seen = await stage('picture')
      // Moves by nothing, just to have everything painted, and the picture must not differ from
      // the one the step left.
      await page.run(() => app.diagrams.getEditor().moveOrigin(0, 0))
      assert.equal(await stage('picture'), seen, `${name}, at ${zoom}`)
    }
  }
})

test('a drag ends outside the canvas, and with Ctrl held', async () => {
  await open('Box A 440,40')
  assert.deepEqual(await edit(() => drag([460, 60], [-40, 60])), ['viewMoved A -440 0'])
  await open('Box A 40,40')
  const mouse = (type: string, place: Place, more: object = {}) =>
    page
      .session()
      .send('Input.dispatchMouseEvent', { type, ...at(place), button: 'left', buttons: 1, ...more })
  await mouse('mousePressed', [60, 60], { clickCount: 1 })
  await mouse('mouseMoved', [100, 60])
  // Ctrl, which is 2 here, comes only after the press. Held from the start it would move the view,
  // as another test shows. The box still goes by 48, from 40 to 88.
  await mouse('mouseMoved', [108, 60], { modifiers: 2 })
  await mouse('mouseReleased', [108, 60], { modifiers: 2 })
  assert.equal(await boxOf('A'), '88 40 80 40')
})

test('a gesture that is given up, or whose release nobody has seen, does nothing', async () => {
  await open('Box A 40,40')
  const mouse = (type: string, place: Place, button = 'left') =>
    page.session().send('Input.dispatchMouseEvent', { type, ...at(place), button, clickCount: 1 })
  const begin = async () => {
    await mouse('mousePressed', [60, 60])
    await mouse('mouseMoved', [100, 60])
  }
  // These build on one another: the first leaves the creator taken up, so the same drag draws in
  // the second, which returns to the selector for the third.
  const endings = {
    'moving, until another tool is taken up': async () => {
      await begin()
      await stage('takeUpCreator', 'rect')
      await mouse('mouseReleased', [100, 60])
    },
    'drawing, until the same happens': async () => {
      await begin()
      await stage('takeUpSelector')
      await mouse('mouseReleased', [100, 60])
    },
    'moving, and the release was elsewhere': async () => {
      await begin()
      // A move with no button held is the only sign that the release happened elsewhere.
      await mouse('mouseMoved', [300, 60], 'none')
      await click([300, 300])
    },
  }
  for (const [name, gesture] of Object.entries(endings)) assert.deepEqual(await edit(gesture), [], name)
  assert.equal(await boxOf('A'), '40 40 80 40')
})

test('after a drag there is no double click', async () => {
  await open('Box A 40,40')
  // A click, then the second press of a double click, moved by the distance before its release. By
  // 2 it still counts as a double click; by 40 it is a drag and nothing else.
  const drag = async (distance: number) => {
    await click([60, 60])
    const mouse = (type: string, x: number) =>
      page
        .session()
        .send('Input.dispatchMouseEvent', { type, ...at([x, 60]), button: 'left', buttons: 1, clickCount: 2 })
    await mouse('mousePressed', 60)
    await mouse('mouseMoved', 60 + distance)
    await mouse('mouseReleased', 60 + distance)
  }
  assert.deepEqual(await edit(() => drag(2)), ['viewDoubleClicked A 62 60'])
  assert.deepEqual(await edit(() => drag(40)), ['viewMoved A 40 0'])
  assert.deepEqual(await edit(() => page.click(at([60, 60]), { clickCount: 2 })), [
    'viewDoubleClicked A 60 60',
  ])
})

test('the view follows a drag that stays outside the canvas', async () => {
  await open('Box A 40,40')
  const mouse = (type: string, place: Place) =>
    page
      .session()
      .send('Input.dispatchMouseEvent', { type, ...at(place), button: 'left', buttons: 1, clickCount: 1 })
  await mouse('mousePressed', [60, 60])
  await mouse('mouseMoved', [860, 60])
  // No further move is sent, so the view has to go on scrolling by itself while the pointer rests
  // outside.
  await page.until(() => app.diagrams.getEditor().getOrigin().x < -100)
  await mouse('mouseReleased', [860, 60])
  const [left] = (await boxOf('A')).split(' ').map(Number)
  const { x } = await page.run(() => app.diagrams.getEditor().getOrigin())
  // The press was 20 inside the box, so its left edge belongs at 860 - 20 = 840 on the canvas. The
  // grid may hold it back by less than 8.
  assert(Math.abs(left + x - 840) < 8, 'it lies under the pointer')
})

test('outlines for new elements: both corners as drawn, and where the pointer was', async () => {
  // The drag turns at 60,100, but only its start and end count. The start 100,60 goes to the grid
  // as 96,56. The end 30,-10 cannot leave the diagram and becomes 30,0; only the rectangle puts it
  // on the grid too, at 24. The pointer is told without the grid.
  for (const [kind, corners] of [
    ['rect', '96,56,24,0'],
    ['line', '96,56,30,0'],
    ['point', '96,56,30,0'],
    ['none', '96,56,96,56'],
  ]) {
    await open('Box A 400,400')
    await stage('takeUpCreator', kind)
    await drag([100, 60], [60, 100], [30, -10])
    assert.deepEqual(await stage('take'), [`created Thing ${corners} pointer 100,60 30,0`])
  }
})

test('the view moves and zooms, and the diagram never shows its outside', async () => {
  await open('Box A 40,40')
  const view = () => page.run(() => [app.diagrams.getEditor().getOrigin(), app.diagrams.getZoomLevel()])
  const pan = (from: Place, to: Place, options: object) => page.drag([at(from), at(to)], options)
  await page.wheel(at([50, 50]), 30, 100)
  assert.deepEqual(await view(), [{ x: -30, y: -100 }, 1])
  // Both ways of dragging the view add up: x goes from -30 to -50 and would reach 50, but stops at
  // 0; y goes from -100 to -150 and back to -140.
  await pan([200, 200], [180, 150], { button: 'middle' })
  await pan([200, 200], [300, 210], { holding: 'Control' })
  assert.deepEqual(await view(), [{ x: 0, y: -140 }, 1])
  await page.wheel(at([50, 50]), 0, 100, { holding: 'Control' })
  assert.deepEqual(await view(), [{ x: 0, y: -140 }, 0.9])

  await page.run(() => {
    app.diagrams.setZoomLevel(2)
    app.diagrams.getEditor().setOrigin(-100, 0)
  })
  await stage('take')
  const file = path.join(temporaryFolder(), 'picture.png')
  writeFileSync(file, '')
  await page.dropFiles(at([50, 40]), file)
  await page.click(at([50, 40]), { clickCount: 2 })
  // At zoom 2 and origin -100, the canvas point 50,40 is 50 / 2 + 100 = 125 and 40 / 2 = 20 in the
  // diagram.
  assert.deepEqual(
    (await stage('take')).filter((each: string) => !each.startsWith('selectionChanged')),
    ['fileDrop picture.png 125 20', 'viewDoubleClicked null 125 20'],
  )
})

/** What touchpads send: small turns in quick succession. */
const swipe = (turns: number[], options: WheelEventInit = {}) =>
  page.run(
    (turns, options) => {
      const canvas = document.getElementById('diagram-canvas')!
      // Sent within one call to the page, so that no pause comes between the turns.
      for (const deltaY of turns) canvas.dispatchEvent(new WheelEvent('wheel', { ...options, deltaY }))
      const editor = app.diagrams.getEditor()
      return [editor.getOrigin().y, Math.round(100 * editor.getZoomScale())]
    },
    turns,
    options,
  )

test('the view moves by whole pixels, whatever a touchpad sends and the zoom was', async () => {
  await open('Box A 40,40')
  // The turns add up to 11.2, shown as 11. The 0.2 left over and the next 0.4 bring the sum to
  // 11.6, shown as 12; alone, 0.4 would move nothing.
  assert.deepEqual(await swipe([0.4, 0.4, 10.4]), [-11, 100])
  assert.deepEqual(await swipe([0.4]), [-12, 100], 'what was left is not lost')
  await page.run(() => app.diagrams.setZoomLevel(0.9))
  await swipe([10])
  await page.run(() => app.diagrams.setZoomLevel(1))
  // An empty swipe turns nothing and only reads where the view is.
  assert.deepEqual(await swipe([]), [-22, 100])
})

test('whoever zooms out and back sees the same again, also after a look at another diagram', async () => {
  await open('Box A 40,40')
  const seen = await page.run(() => {
    const { diagrams } = app
    const editor = diagrams.getEditor()
    editor.setOrigin(-1003, -777)
    // At 0.1 a pixel covers 10 of the diagram, so -1003 and -777 show as -1000 and -780. The exact
    // place must outlive that rounding, also when the origin is restored in between.
    return [0.1, 1].map(zoom => {
      editor.setZoomScale(zoom)
      editor.fitSize()
      diagrams.restoreDiagramOrigin(editor.diagram!)
      return `${editor.getOrigin().x} ${editor.getOrigin().y}`
    })
  })
  assert.deepEqual(seen, ['-1000 -780', '-1003 -777'])
})

test('many small turns of a touchpad zoom as far as a few notches of a wheel', async () => {
  // One small turn already zooms by a step of 10, yet fifteen of them, 60 in all, zoom by only
  // three, as many as three notches of 100.
  for (const [turns, zoom] of [
    [[4], 90],
    [Array(15).fill(4), 70],
    [Array(15).fill(-4), 130],
    [[100, 100, 100], 70],
  ] as const) {
    await open('Box A 40,40')
    await page.run(() => app.diagrams.setZoomLevel(1))
    // Keeps the turns of one row from being counted together with those of the next.
    await new Promise(resolve => setTimeout(resolve, 250)) // a pause
    assert.deepEqual(await swipe([...turns], { ctrlKey: true }), [0, zoom])
  }
  await page.run(() => app.diagrams.setZoomLevel(1))
})

test('on a Mac, a click with Ctrl is a right click', async () => {
  await open('Box A 40,40; Box B 240,40')
  await click([60, 60])
  await click([260, 60], 'Control')
  assert.deepEqual(await selected(), ['A'])
  // An own property hides the one navigator inherits, so deleting it at the end brings the real
  // platform back for the tests that follow.
  await page.run(() =>
    Object.defineProperty(navigator, 'platform', { value: 'MacIntel', configurable: true }),
  )
  await click([260, 60], 'Control')
  assert.deepEqual(await selected(), ['B'])
  await page.run(() => void delete (navigator as any).platform)
})

test('on a screen with smaller pixels the diagram becomes sharper', async () => {
  const other = await openPage()
  const widths = await other.run(async () => {
    const screens: EventTarget[] = []
    // The length push returns, less one, is the index of the new target, so each query is both
    // kept and handed out. This must be in place before the stage is loaded.
    window.matchMedia = () => screens[screens.push(new EventTarget()) - 1] as MediaQueryList
    await import('/test/support/editor-stage.js' as string)
    return [2, 1].map(ratio => {
      window.devicePixelRatio = ratio
      // The list is emptied before the events go out, so a query made in answer to one waits for
      // the next ratio.
      for (const screen of screens.splice(0)) screen.dispatchEvent(new Event('change'))
      return app.diagrams.getEditor().getDiagramWidth()
    })
  })
  assert.deepEqual(widths, [1600, 800])
})

test('keys on the canvas', async () => {
  await open('Box A 5,40; Box B 240,40; Line A B')
  await click([60, 60])
  // A step is 8 and does not look for the grid: from 5 to 13. To the left only 5 are free, and
  // with Alt the step is 1.
  assert.deepEqual(await edit(() => page.key('Control+ArrowRight')), ['viewMoved A 8 0'])
  assert.deepEqual(await edit(() => page.key('Control+Alt+ArrowUp')), ['viewMoved A 0 -1'])
  assert.deepEqual(await edit(() => page.key('Control+ArrowLeft')), ['viewMoved A -5 0'])
  assert.deepEqual(await edit(() => page.key('Enter')), ['viewDoubleClicked A 5 40'])
  const order = []
  for (let i = 0; i < 3; i++) {
    await page.key('Tab')
    order.push(...(await selected()))
  }
  assert.deepEqual(order, ['B', 'A→B', 'A'])
  await page.key('Delete')
  // The last edit emptied the log, so it holds the three steps of Tab and then the command of the
  // Delete key.
  assert.deepEqual(await stage('take'), [...order.map(each => `selectionChanged ${each}`), 'edit:delete'])
})

test('a view that undo takes away is no longer selected', async () => {
  await open('Box A 40,40; Box B 240,40')
  await click([260, 60])
  // The box drawn last is the one that goes, and it is the selected one.
  await page.run(() => app.repository.undo())
  assert.deepEqual(await selected(), [])
  assert.deepEqual(page.errors, [])
})
