/*
 * Checks how states, regions and transitions are placed, moved, resized and deleted on a
 * statechart. The first two tests work on the model through a `Studio`; the last drives the
 * running program in a page, where functions given to `page.run` draw and edit and hand back plain
 * values to compare. Its subtests share one page and the states Inner and Outer, so they depend on
 * their order. Several end by moving Inner out again or undoing their steps, which leaves the next
 * one the layout it expects.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { eventually, startProgram } from '../support/driver.js'
import { drawOn } from '../support/page-drawing.js'
import { Studio } from '../support/studio.js'

/**
 * Declared for the type checker alone: both are called inside functions that run in the page.
 */
declare const draw: (id: string, name: string, place: unknown[], container?: string) => void
declare const view: (name: string) => any

test('a statechart brings its state machine and region, in one step of undo', () => {
  const studio = new Studio()
  const home = studio.add('UMLPackage')
  studio.edit(() => studio.run('factory:create-diagram', { id: 'UMLStatechartDiagram', parent: home }))
  const [machine] = home.ownedElements
  assert.deepEqual([machine.name, machine.regions.length], ['StateMachine1', 1])
  assert.equal(machine.ownedElements[0].name, 'StatechartDiagram1')
})

test('states go where a region or the state machine can hold them', () => {
  const studio = new Studio()
  studio.run('factory:create-diagram', { id: 'UMLStatechartDiagram', parent: studio.add('UMLPackage') })
  // The diagram is looked up by its class among all elements of the repository, which is enough
  // while there is a single statechart.
  const diagram: any = [...studio.repository.getIdMap().values()].find(
    each => each instanceof type.UMLStatechartDiagram,
  )
  studio.diagram = diagram
  const [idle, busy] = [studio.draw('Simple State'), studio.draw('Simple State')]
  // The parent of the diagram is the state machine, and a state goes into the first region of that
  // machine, not into the machine itself.
  assert.equal(idle.model._parent, diagram._parent.regions[0])
  const transition = studio.draw('Transition', { tail: idle, head: busy }).model
  assert.deepEqual([transition.source, transition.target], [idle.model, busy.model])
  assert.equal(studio.refusal('Transition', idle, studio.draw('Note')), 'Invalid connection (Transition)')
  // Without its one region the machine has nowhere to hold a state. The refusal names the kind of
  // element and not the tool, so Choice is refused as a Pseudostate.
  studio.engine.deleteElements([diagram._parent.regions[0]], [])
  assert.equal(studio.refusal('Simple State'), 'State cannot be placed here.')
  assert.equal(studio.refusal('Choice'), 'Pseudostate cannot be placed here.')
})

test('on the screen', async t => {
  const page = await startProgram()
  const { boxes } = await drawOn(page, 'UMLStatechartDiagram')
  // Goes from the state to its region and on to whatever owns that region: Outer for a nested
  // state, the state machine for a free one.
  const owner = (name: string) =>
    page.run(name => {
      const { _parent: region } = view(name).model
      return region._parent.name
    }, name)

  // With `into`, the view goes to the first region of that state. With the default empty text no
  // region view is found, so null is passed as the container view, and the first region of the
  // state machine becomes the new parent in the model.
  const move = (name: string, dx: number, dy: number, into = '') =>
    page.run(
      (name, dx, dy, into) => {
        const region = into && view(into).decompositionCompartment.subViews[0]
        const editor: any = app.diagrams.getEditor()
        const { model } = region || { model: (app.diagrams.getCurrentDiagram() as any)._parent.regions[0] }
        app.engine.moveViewsChangingContainer(editor, [view(name)], dx, dy, region || null, model)
      },
      name,
      dx,
      dy,
      into,
    )

  await t.test('what moves over a region goes into it and along with it, and out again', async () => {
    await page.run(() => {
      // Inner starts at 500, below Outer, which ends at 400. Moving it up by 200 puts it at 300 to
      // 340, within Outer.
      draw('UMLState', 'Inner', [100, 500, 160, 540])
      draw('UMLState', 'Outer', [100, 100, 400, 400])
      app.factory.createModel({ id: 'UMLRegion', parent: view('Outer').model, field: 'regions' })
    })
    const region = await page.run(() => {
      const { top, bottom } = view('Outer').decompositionCompartment.subViews[0]
      return [view('Outer').bottom - bottom, top < 130]
    })
    // The region reaches down to the very bottom of the state and begins less than 30 below its
    // top.
    assert.deepEqual(region, [0, true])
    await move('Inner', 0, -200, 'Outer')
    assert.equal(await owner('Inner'), 'Outer')
    const [before] = await boxes('Inner')
    // Outer alone is moved, so an equal shift of Inner shows that the region carries along what it
    // holds.
    await page.run(() => app.engine.moveViews(app.diagrams.getEditor() as any, [view('Outer')], 40, 8))
    const [after] = await boxes('Inner')
    assert.deepEqual([after[0] - before[0], after[1] - before[1]], [40, 8])
    await move('Inner', 0, 300)
    assert.match(await owner('Inner'), /^StateMachine/)
  })

  await t.test('a state grows by what is added to it, and its regions keep what they hold', async () => {
    await move('Inner', 0, -260, 'Outer')
    // Takes the height of the state, the height of its first region, the place of Inner relative
    // to that region, and the whole project as text, so that the comparison after undo covers the
    // model as well.
    const state = () =>
      page.run(() => {
        const { height, decompositionCompartment } = view('Outer')
        const [region] = decompositionCompartment.subViews
        const text = app.repository.writeObject(app.project.getProject()!)
        return { height, room: region.height, place: view('Inner').top - region.top, text }
      })
    const before = await state()
    await page.run(() => {
      const { model } = view('Outer')
      app.factory.createModel({ id: 'UMLRegion', parent: model, field: 'regions' })
      app.factory.createModel({ id: 'UMLActivity', parent: model, field: 'entryActivities' })
    })
    const after = await state()
    // The additions make the state taller, but the first region keeps its height and Inner keeps
    // its place in it.
    assert.deepEqual([after.room, after.place], [before.room, before.place])
    assert.ok(after.height > before.height + 50)
    const [inner] = await boxes('Inner')
    await page.run(() => {
      const { left, top, right, bottom } = view('Outer')
      // The left and top edges are pulled out by 40 and 32 while the other two stay. The first
      // region takes up the 32, and Inner must not move on the screen.
      app.engine.resizeNode(
        app.diagrams.getEditor() as any,
        view('Outer'),
        left - 40,
        top - 32,
        right,
        bottom,
      )
    })
    const pulled = await state()
    assert.deepEqual(
      [pulled.room, await boxes('Inner')],
      [before.room + 32, [inner]],
      'its edges leave all in place',
    )
    // Three steps were made: two elements created and one resize. Fewer undos would leave a part
    // of them in the project text.
    for (let steps = 0; steps < 3; steps++) await page.run(() => app.repository.undo())
    assert.deepEqual(await state(), before)
    await move('Inner', 0, 260)
  })

  await t.test('Delete on a region asks, and its view goes only with that of the state', async () => {
    await move('Inner', 0, -260, 'Outer')
    // Sorted, so that the comparison doesn't depend on the order in which undo puts the views
    // back.
    const drawn = () =>
      page.run(() =>
        app.diagrams
          .getCurrentDiagram()!
          .ownedViews.map((each: any) => each.model.name)
          .sort(),
      )
    // Aims 40 inside the lower right corner of Outer, which lies in its region. Adding the corner
    // of the canvas turns diagram coordinates into window ones, which holds while the canvas is
    // neither scrolled nor zoomed.
    const region = await page.run(() => {
      const { right, bottom } = view('Outer')
      const { x, y } = document.getElementById('diagram-canvas')!.getBoundingClientRect()
      return { x: x + right - 40, y: y + bottom - 40 }
    })
    await page.click(region)
    await page.key('Delete')
    await page.until(() => document.querySelector('dialog:modal'))
    // Nothing may be gone while the dialog is still open.
    assert.deepEqual(await drawn(), ['Inner', 'Outer'])
    await page.click('dialog [data-button-id="delete-views-only"]')
    // The views go some time after the click, hence the repeated check. Though a region was
    // selected, the view of the whole state goes, and Inner with it.
    await eventually(async () => assert.deepEqual(await drawn(), []))
    await page.run(() => app.repository.undo())
    assert.deepEqual(await drawn(), ['Inner', 'Outer'])
    await move('Inner', 0, 260)
  })

  await t.test('what lies in an added region lies there again after undo and redo', async () => {
    const isBack = await page.run(() => {
      const { engine, factory, repository, diagrams } = app
      // Looked up afresh at each call, since undo and redo may put another view in the place of
      // the one held before.
      const last = () => view('Outer').decompositionCompartment.subViews.at(-1)
      factory.createModel({ id: 'UMLRegion', parent: view('Outer').model, field: 'regions' })
      const region = last()
      const editor: any = diagrams.getEditor()
      engine.moveViewsChangingContainer(editor, [view('Inner')], 0, -100, region, region.model)
      // The two steps are the creation of the region and the move into it. Both are taken back and
      // made again, and then the container of Inner must be the very view that now stands for the
      // region.
      for (const way of ['undo', 'undo', 'redo', 'redo'] as const) repository[way]()
      const isBack = view('Inner').containerView === last()
      for (let steps = 0; steps < 2; steps++) repository.undo()
      return isBack
    })
    assert.ok(isBack)
  })

  await t.test('a fork lies, or stands when it is made high', async () => {
    const [lying, standing] = await page.run(() => {
      draw('UMLPseudostate', 'f', [600, 40, 600, 40])
      const fork = view('f')
      app.engine.setProperty(fork.model, 'kind', 'fork')
      const size = () => [view('f').width, view('f').height]
      const lying = size()
      // The new box is 6 wide and 100 high, so the fork stands; made with the default size it
      // lies, 70 by 6.
      app.engine.resizeNode(app.diagrams.getEditor() as any, fork, 600, 40, 606, 140)
      return [lying, size()]
    })
    assert.deepEqual(
      [lying, standing],
      [
        [70, 6],
        [6, 100],
      ],
    )
  })

  await t.test('a state says what runs in it', async () => {
    const texts = await page.run(async () => {
      const { model } = view('Outer')
      const { engine, factory, quickedits } = app
      const submachine: any = factory.createModel({
        id: 'UMLStateMachine',
        parent: app.project.getProject().ownedElements[0],
      })
      engine.setProperty(submachine, 'name', 'Door')
      engine.setProperty(model, 'submachine', submachine)
      quickedits.executeCommand({ id: '', command: 'uml:add-internal-transition' }, view('Outer'))
      const live = model.regions[0].transitions.at(-1)
      engine.setProperty(live, 'name', 't')
      app.commands.execute('uml:set-transition-expression', { model: live, value: 'tick [x > 0] / count' })
      // Callbacks of `requestAnimationFrame` run before the frame is painted, so the second one
      // comes after a whole frame in which the labels can take their new texts.
      for (let i = 0; i < 2; i++) await new Promise(requestAnimationFrame) // for the picture
      const { nameCompartment, internalTransitionCompartment } = view('Outer')
      return [nameCompartment.nameLabel.text, internalTransitionCompartment.subViews[0].text]
    })
    assert.deepEqual(texts, ['Outer: Door', 't : tick [x > 0] / count'])
  })

  await t.test('a choice comes below the state, with two ways on', async () => {
    const [steps, places] = await page.run(async () => {
      draw('UMLState', 'S', [600, 300, 700, 340])
      const count = () => (app.repository._undoStack as any).size()
      const before = count()
      const { ownedViews } = app.diagrams.getCurrentDiagram()!
      const drawn = ownedViews.length
      app.commands.execute('uml:add-choice', { view: view('S') })
      // New views are added at the end of the same array, so the slice holds what the command
      // drew, and the filter leaves out the transitions between them.
      const nodes = ownedViews.slice(drawn).filter((each: any) => each instanceof type.NodeView) as any[]
      return [
        count() - before,
        nodes.map(({ left, top, width, height }) => [left, top, width, height]),
      ] as const
    })
    const [[x, y, width, height], left, right] = places
    // S ends at 340 and the choice begins 40 lower, at 380, with the same left edge. The two
    // states stand 50 below the choice, one to each side. The whole command takes six steps on the
    // undo stack.
    assert.deepEqual([steps, x, y], [6, 600, 380])
    assert.deepEqual(
      [left.slice(0, 2), right.slice(0, 2)],
      [
        [x - 70, y + height + 50],
        [x + width + 35, y + height + 50],
      ],
    )
  })
  // Checked last, so that it covers errors from all the subtests.
  assert.deepEqual(page.errors, [])
})
