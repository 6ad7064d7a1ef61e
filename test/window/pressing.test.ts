/** What a press of the mouse takes hold of, in the whole program. */
import assert from 'node:assert/strict'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { startProgram } from '../support/driver.js'

const main = await startProgram()
/**
 * The drafter works in the same window as main, so gestures of the one and questions of the other
 * can be mixed freely.
 */
const hand = new Drafter(main)

afterEach(() => assert.deepEqual(main.errors, []))

type Place = [x: number, y: number]

interface Scene {
  diagram: string
  /** The class of the element that the diagram is made for. */
  for?: string
  box: string
  /** The class of the box's type. */
  type?: string
  /** What sits on the border of the box, and is pressed instead. */
  thing?: string
  /** That draw lines between two of them. */
  tools: string[]
}

/**
 * The keys go into the names of the tests. A scene without a thing, such as the idea, has its box
 * pressed instead.
 */
const scenes: Record<string, Scene> = {
  port: {
    ...{ diagram: 'UMLCompositeStructureDiagram', box: 'UMLClass', thing: 'UMLPort' },
    tools: ['UMLConnector', 'UMLDependency', 'UMLRealization', 'UMLTemplateBinding', 'NoteLink'],
  },
  pin: {
    ...{ diagram: 'UMLActivityDiagram', box: 'UMLAction', thing: 'UMLOutputPin' },
    tools: ['UMLObjectFlow', 'UMLControlFlow', 'UMLActivityInterrupt', 'NoteLink'],
  },
  parameter: {
    ...{ diagram: 'SysMLParametricDiagram', for: 'SysMLBlock' },
    ...{ box: 'SysMLConstraintProperty', type: 'SysMLConstraintBlock', thing: 'SysMLConstraintParameter' },
    tools: ['SysMLConnector', 'NoteLink'],
  },
  idea: { diagram: 'MMMindmapDiagram', box: 'MMNode', tools: ['MMEdge', 'NoteLink'] },
}

/** Draws two of them on a new diagram, beside the grid, and answers their boxes. */
const drawPair = (scene: Scene): Promise<number[][]> =>
  main.run(({ diagram: kind, for: owner, box, type: ofType, thing }) => {
    const { factory, repository } = app
    const root = app.project.getProject()
    // Without a class there is nothing to make, and the undefined answer lets the diagram fall
    // back to the project as its parent. Otherwise the element is fetched from the repository by
    // its id.
    const make = (id?: string) => id && repository.get(factory.createModel({ id, parent: root })._id)
    const diagram = factory.createDiagram({ id: kind, parent: make(owner) ?? root })
    const editor = app.diagrams.getEditor()
    // By default both corners are the same point, as for things on a border; a box overrides the
    // second corner.
    const place = (id: string, parent: any, x: number, y: number, options: object) =>
      factory.createModelAndView({
        ...{ id, parent, diagram, editor, x1: x, y1: y, x2: x, y2: y },
        ...options,
      })
    // The boxes are 150 wide and start at 43 and 411, which leaves room between them for the
    // lines. Their different left sides also tell the two ends apart when lines are counted.
    const made = [43, 411].map(x => {
      const view = place(box, diagram._parent, x, 107, { x2: x + 150, y2: 210 })
      if (ofType) app.engine.setProperty(view.model, 'type', make(ofType))
      // The thing is tied to the box's view and model, and placed on the right border, at x + 150.
      const onBorder = { parasitic: true, headView: view, headModel: view.model }
      return thing ? place(thing, view.model, x + 150, 153, onBorder) : view
    })
    // The sizes are read only after a repaint, because the layout may still move or resize what
    // was just made.
    app.diagrams.repaint()
    return made.map(({ _id }) => {
      const { left, top, width, height } = repository.get(_id) as any
      return [left, top, width, height]
    })
  }, scene)

/** How many lines there are between two views, told by their places. */
const countLines = (from: number, to: number) =>
  main.run(
    (from, to) => {
      // Views that are no lines have no tail or head, hence the optional access. Direction counts:
      // a line drawn the other way isn't included.
      const { ownedViews } = app.diagrams.getCurrentDiagram() as any
      return ownedViews.filter(({ tail, head }: any) => tail?.left === from && head?.left === to).length
    },
    from,
    to,
  )

for (const [name, scene] of Object.entries(scenes)) {
  test(`wherever a ${name} is pressed, the line begins there`, async () => {
    const [[left, top, width, height], [x, y, otherWidth, otherHeight]] = await drawPair(scene)
    for (let press = 0; press < 16; press++) {
      // The sixteen presses form a grid of four by four, from corner to corner with the borders
      // included. Press 6 is column 2, row 1, which is two thirds across and one third down.
      const [column, row] = [press % 4, Math.floor(press / 4)]
      const from: Place = [left + (column * width) / 3, top + (row * height) / 3]
      // A tool is chosen anew for every press, in turn, so that each tool meets several of the
      // places.
      await main.run(
        tool => {
          app.quickedits.close() // its buttons may lie there
          app.toolbox.setActiveItem(tool)
        },
        scene.tools[press % scene.tools.length],
      )
      await hand.drag(from, [x + otherWidth / 2, y + otherHeight / 2])
      // The lines of earlier presses stay, so the count grows by one each time. Later presses must
      // therefore also take hold of the thing where other lines already end.
      assert.equal(await countLines(left, x), press + 1, `pressed at ${from}`)
    }
  })
}

test('a mark of time is widened by the handles that it shows, whatever its text takes', async () => {
  await main.run(() => {
    app.factory.createDiagram({ id: 'UMLTimingDiagram', parent: app.project.getProject() })
  })
  await hand.draw('Lifeline', [100, 60])
  await hand.type('Pump')
  await hand.draw('Time Tick', [120, 400])
  await hand.type('twelve o clock')
  const box = () =>
    main.run(() => {
      // The mark was drawn last, so it is the last of the diagram's views.
      const { left, top, width, height } = app.diagrams.getCurrentDiagram()!.ownedViews.at(-1) as any
      return [left, top, width, height]
    })
  const [left, top, width, height] = await box()
  const middle = top + height / 2
  // The mark must be selected before its handles show. The next press is 4 beyond its right side,
  // where the box itself no longer reaches.
  await hand.click([left + 1, middle])
  await hand.drag([left + width + 4, middle], [left + width + 84, middle])
  // The new width is given as a fixed number and not reckoned from the old one, while the other
  // three values have to stay as they were.
  assert.deepEqual(await box(), [left, top, 99, height])
})

test("inside a diagram's frame an area is selected, and only its border and tab drag it", async () => {
  await main.run(() => {
    app.factory.createDiagram({ id: 'UMLSequenceDiagram', parent: app.project.getProject() })
  })
  await hand.draw('Lifeline', [200, 60])
  await hand.type('Guest')
  // Answers the names of the selected views in one string, in the order of selection, then the
  // place of each view as "left top".
  const seen = () =>
    main.run(() => {
      const { selectedViews, ownedViews } = app.diagrams.getCurrentDiagram()!
      const places = ownedViews.map(({ left, top }: any) => `${left} ${top}`)
      return [selectedViews.map(({ model }) => (model as any).name).join(), ...places]
    })
  // The frame is the first view of the diagram and the lifeline the second; their places are kept
  // for the steps in which nothing may move.
  const [, frame, lifeline] = await seen()
  const name = 'SequenceDiagram1'
  // Each step starts from what the one before it left. Dragging inside the frame selects an area,
  // unless the press begins with frame and lifeline both selected: then both move by 32. Later the
  // border and the tab carry the frame alone, by 16 each, from 40 to 56 to 72, while the lifeline
  // stays at 232.
  const steps: [gesture: () => Promise<void>, ...expected: string[]][] = [
    [() => hand.click([500, 300]), name, frame, lifeline],
    [() => hand.drag([500, 300], [150, 50]), 'Guest', frame, lifeline],
    [() => hand.click([500, 300], 'Shift'), `Guest,${name}`, frame, lifeline],
    [() => hand.drag([500, 300], [532, 300]), `Guest,${name}`, '40 8', '232 40'],
    [() => hand.click([500, 300]), name, '40 8', '232 40'],
    [() => hand.drag([500, 300], [20, 200]), `${name},Guest`, '40 8', '232 40'],
    [() => hand.click([500, 20]), name, '40 8', '232 40'],
    [() => hand.drag([42, 200], [58, 200]), name, '56 8', '232 40'],
    [() => hand.drag([80, 20], [96, 20]), name, '72 8', '232 40'],
  ]
  for (const [step, [gesture, ...expected]] of steps.entries()) {
    await gesture()
    assert.deepEqual(await seen(), expected, `step ${step}`)
  }
})

test('Escape ends what is being drawn or dragged', async () => {
  await main.run(() => {
    app.factory.createDiagram({ id: 'MMMindmapDiagram', parent: app.project.getProject() })
  })
  // The mouse events are sent one by one, because Escape has to come between the move and the
  // release. The release afterwards must not finish what was given up.
  const giveUp = async (from: Place, to: Place) => {
    const [press, release] = await hand.pointsOf([from, to])
    const mouse = (type: string, place: object) =>
      main.session().send('Input.dispatchMouseEvent', { type, ...place, button: 'left', clickCount: 1 })
    await mouse('mousePressed', press)
    await mouse('mouseMoved', release)
    await main.key('Escape')
    await mouse('mouseReleased', release)
  }
  const places = () =>
    main.run(() => app.diagrams.getCurrentDiagram()!.ownedViews.map(({ left, top }: any) => [left, top]))
  // The same gesture comes twice: given up it leaves no view at all, and drawn in full it leaves
  // one at 40 40.
  await main.run(() => app.toolbox.setActiveItem('MMNode'))
  await giveUp([40, 40], [160, 100])
  assert.deepEqual(await places(), [])
  await hand.draw('Node', [40, 40], [160, 100])
  await hand.type('Idea')
  // The press is on the idea itself, so this would move it by 100; it has to be back at its old
  // place.
  await giveUp([60, 60], [160, 160])
  assert.deepEqual(await places(), [[40, 40]])

  const tool = () => main.run(() => app.diagrams.getEditor().activeHandler?.constructor.name)
  // A handler that does nothing stands in for any tool at work. Once Escape is pressed, the
  // handler for selecting has to be active again.
  await main.run(() => {
    app.diagrams.setActiveHandler({ mouseDown() {}, mouseMove() {}, mouseUp() {} })
  })
  await giveUp([60, 60], [160, 160])
  assert.equal(await tool(), 'SelectHandler')
})

test('a double click on what lies above the canvas, and closes, goes no further', async () => {
  await main.run(() => {
    app.factory.createDiagram({ id: 'UMLClassDiagram', parent: app.project.getProject() })
  })
  // The three answers are the number of views, how many are selected, and whether the quick edit
  // is open.
  const shown = () =>
    main.run(() => {
      const { ownedViews, selectedViews } = app.diagrams.getCurrentDiagram()!
      return [ownedViews.length, selectedViews.length, Boolean(document.getElementById('quick-edit'))]
    })
  await hand.draw('Class', [300, 40], [500, 500])
  await hand.type('Wall')

  // The point is found while the class lies open to view, and is used for every second click
  // below.
  const [point] = await hand.pointsOf(['Wall'])
  const clickAgain = async () => {
    // A click count of 2 makes this the second half of a double click, whose first half closed
    // what lay above.
    for (const type of ['mousePressed', 'mouseReleased'])
      await main.session().send('Input.dispatchMouseEvent', { type, ...point, button: 'left', clickCount: 2 })
  }
  // The command isn't awaited, since its dialog has to be answered first.
  await main.run(() => void app.commands.execute('format:fill-color'))
  await hand.press('.color-dialog button', 'OK')
  // The second click may only come once the dialog is gone; before that it would hit the dialog
  // and not the canvas.
  await main.until(() => !document.querySelector('.color-dialog'))
  await clickAgain()
  assert.deepEqual(await shown(), [1, 0, false])
  await main.menu('View', 'Minimap')
  await clickAgain()
  assert.deepEqual(await shown(), [1, 0, false])
  // A whole double click on the class does select it and open the quick edit, so the point is a
  // good one and the two checks above mean something.
  await hand.doubleClick('Wall')
  assert.deepEqual(await shown(), [1, 1, true])
})

test('beside the side bar, the handles of a frame can be dragged, and so can the side bar', async () => {
  await main.run(() => {
    app.factory.createDiagram({ id: 'UMLSequenceDiagram', parent: app.project.getProject() })
  })
  const seen = () =>
    main.run(() => {
      const [frame] = app.diagrams.getCurrentDiagram()!.ownedViews as any[]
      return [frame.left, document.getElementById('sidebar')!.offsetWidth]
    })
  // The frame's left side is at 8, so this click takes hold of its border and selects it, which
  // brings up the handles.
  await hand.click([9, 100])
  // Both drags go 24 to the right from x 1. At y 304 there is a handle, so the frame's side goes
  // from 8 to 32 and the side bar stays at 200.
  await hand.drag([1, 304], [25, 304])
  assert.deepEqual(await seen(), [32, 200])
  // Undoing puts the frame back to 8. At y 200 there is no handle in the way, so the second drag
  // widens the side bar to 224 and leaves the frame alone.
  await main.key('Control+z')
  await hand.drag([1, 200], [25, 200])
  assert.deepEqual(await seen(), [8, 224])
})
