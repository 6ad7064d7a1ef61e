/*
 * Draws UML and BPMN elements with mouse and keys in one program window and compares the views and
 * models that come of it. The tests run in order in that window, and some build on what is already
 * there: the association in the keyboard test joins classes that an earlier test drew. Others
 * begin with a diagram of their own. Gestures go through the drafter, while results are read by
 * functions that run inside the window. Where a result may come late, the check is repeated until
 * it holds.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import path from 'node:path'
import { afterEach, test } from 'node:test'
import { Drafter, type Spot } from '../support/drafter.js'
import { eventually, startProgram, temporaryFolder } from '../support/driver.js'

const main = await startProgram()

afterEach(() => assert.deepEqual(main.errors, []))

const hand = new Drafter(main)

/**
 * Escape ends the naming that follows drawing, so that the next gesture or key doesn't land in a
 * text field. Tests that are about this naming call hand.draw themselves and go on typing.
 */
async function draw(tool: string, ...spots: Spot[]): Promise<void> {
  await hand.draw(tool, ...spots)
  await main.key('Escape')
}

const addDiagram = async (label: string) => {
  // With a selection the new diagram could go into the selected element, and the expected models
  // would not come about.
  await hand.click([300, 500]) // selects nothing
  const before = await main.run(() => app.diagrams.getCurrentDiagram()!._id)
  await main.menu('Model', 'Add Diagram', label)
  // The menu may answer before the diagram is shown. Waiting for another id keeps the next gesture
  // from drawing on the old diagram.
  await main.until(before => app.diagrams.getCurrentDiagram()!._id !== before, before)
}

const shown = () =>
  main.run(() => app.diagrams.getCurrentDiagram()!.ownedViews.map((view: any) => view.getClassName()))

test('without a selection, each new class diagram brings a model', async () => {
  for (const _ of [1, 2]) await addDiagram('Class Diagram')
  const models = await main.run(() =>
    app.project
      .getProject()
      .ownedElements.map(({ name, ownedElements: [diagram] }: any) => [name, diagram.name]),
  )
  // The project starts with Model and Main. The two added models are numbered within the project,
  // while the diagrams are counted within their model, so both are called ClassDiagram1.
  assert.deepEqual(models, [
    ['Model', 'Main'],
    ['Model1', 'ClassDiagram1'],
    ['Model2', 'ClassDiagram1'],
  ])
})

test('an association class is drawn with one gesture, and a note with one click', async () => {
  const classes = ['UMLClassView', 'UMLClassView']
  await draw('Class', [40, 40], [140, 100])
  await draw('Class', [400, 40], [500, 100])
  // One gesture from class to class adds three views: the class, the association and the link
  // between them. The single undo below must remove all three.
  await draw('Association Class', [100, 70], [450, 70])
  assert.deepEqual(await shown(), [
    ...classes,
    'UMLClassView',
    'UMLAssociationView',
    'UMLAssociationClassLinkView',
  ])
  await main.key('Control+z')
  assert.deepEqual(await shown(), classes)
  // One spot means a click, so there is no drawn size and the note gets 70 by 40.
  await draw('Note', [40, 300])
  const size = await main.run(() => {
    const { width, height } = app.diagrams.getCurrentDiagram()!.ownedViews.at(-1) as any
    return [width, height]
  })
  assert.deepEqual(size, [70, 40])
})

test('what is dropped on its own view gets another one, unless it is hidden there', async () => {
  await draw('Class', [400, 300], [500, 380])
  const before = await shown()
  const drop = (list: string) =>
    main.run(list => {
      const diagram = app.diagrams.getCurrentDiagram()!
      // The last class view on the diagram is the one this test has drawn.
      const { model, left, top } = diagram.ownedViews.findLast(
        each => each instanceof type.UMLClassView,
      ) as any
      const { x, y } = document.getElementById('diagram-canvas')!.getBoundingClientRect()
      const source = list ? model[list][0] : model
      // The event takes window coordinates, so the corner of the canvas is added to the place of
      // the view. The extra 20 puts the drop inside the view. An empty list name drops the class
      // itself, any other the first element of that list.
      app.modelExplorer.emit('dropOnDiagram', { source, diagram, x: x + left + 20, y: y + top + 20 })
    }, list)
  // Tells whether the first operation is shown, after adding or hiding it if asked to. The empty
  // string changes nothing and just reads.
  const item = (change: 'add' | 'hide' | '') =>
    main.run(change => {
      const { model, operationCompartment } = app.diagrams.getCurrentDiagram()!.ownedViews.at(-1) as any
      if (change === 'add') app.engine.addModel(model, 'operations', new type.UMLOperation())
      if (change === 'hide') app.engine.setProperty(operationCompartment.subViews[0], 'visible', false)
      return operationCompartment.subViews[0].visible
    }, change)
  assert.deepEqual([await item('add'), await item('hide')], [true, false])
  await drop('operations')
  // Dropping the hidden operation on its class shows it again and adds no view. Dropping the
  // class, which is in sight, adds a second view of it.
  assert.deepEqual([await item(''), await shown()], [true, before])
  await drop('')
  assert.deepEqual(await shown(), [...before, 'UMLClassView'])
})

test('an end of an association gets its role and multiplicity from the keyboard', async () => {
  await draw('Association', [100, 70], [450, 70])
  // The line runs between the classes at x 140 and x 400, so 390 is close to the end it was drawn
  // towards, which is end2.
  await hand.doubleClick([390, 70])
  await main.until(() => document.querySelector('#quick-edit input:focus'))
  await main.type('orders')
  // Tab takes over the role and goes on to the multiplicity of the same end. Enter finishes that
  // one.
  await main.key('Tab')
  await main.type('1..*')
  await main.key('Enter')
  const end = () =>
    main.run(() => {
      const { name, multiplicity } = (app.diagrams.getCurrentDiagram()!.ownedViews.at(-1) as any).model.end2
      return [name, multiplicity]
    })
  await eventually(async () => assert.deepEqual(await end(), ['orders', '1..*']))
})

test('what is typed after drawing a line is its name, wherever its ends are', async () => {
  await addDiagram('Class Diagram')
  await draw('Class', [40, 40], [340, 100])
  await draw('Class', [400, 40], [500, 100])
  // The line starts at x 50, far inside a class that reaches from 40 to 340. Even so the letters
  // must name the association and leave the name of end1 empty.
  await hand.draw('Association', [50, 70], [420, 70])
  await hand.type('buys')
  const { name, end1 } = await main.run(() => {
    const { name, end1 } = (app.diagrams.getCurrentDiagram()!.ownedViews.at(-1) as any).model
    return { name, end1: end1.name }
  })
  assert.deepEqual([name, end1], ['buys', ''])
})

test('one attribute follows the other however fast they are typed, and each can be read whole', async () => {
  const texts = ['id: Integer', 'price: Money', 'name: String = "a name that is wider than its class"']
  await addDiagram('Class Diagram')
  await hand.draw('Class', [40, 40], [140, 100])
  await main.until(() => document.querySelector('#quick-edit :focus'))
  // One key for each letter, with Control+Enter after each text to begin the next attribute. The
  // slice drops the last one, which would begin a fourth.
  const keys = ['Product', ...texts].flatMap(text => [...text, 'Control+Enter']).slice(0, -1)
  // All keys are sent without waiting for one another, so letters arrive while the field for the
  // next attribute is still being opened.
  await Promise.all(keys.map(key => main.key(key)))
  const room = () =>
    main.run(() => {
      // A text wider than its field makes scrollWidth larger than clientWidth, and the difference
      // negative. Zero means that the long attribute can be read whole.
      const { scrollWidth, clientWidth } = document.querySelector('#quick-edit :focus')!
      return clientWidth - scrollWidth
    })
  assert.equal(await room(), 0)
  await main.key('Enter')
  const attributes = () =>
    main.run(() => {
      const [view] = app.diagrams.getCurrentDiagram()!.ownedViews as any[]
      return view.attributeCompartment.subViews.map((each: any) => each.text)
    })
  await eventually(async () =>
    assert.deepEqual(
      await attributes(),
      texts.map(text => `+${text}`),
    ),
  )
})

test('a class goes into a package with its note, which stays in sight', async () => {
  await addDiagram('Class Diagram')
  await draw('Class', [40, 40], [140, 100])
  await draw('Note', [40, 140], [140, 200])
  await draw('Package', [300, 40], [600, 400])
  await hand.click([60, 60])
  await hand.click([60, 170], 'Shift')
  // Both move by 340 and 130. The class lands at 380, 170 and the note at 380, 270, both inside
  // the package, which reaches from 300, 40 to 600, 400.
  await hand.drag([60, 170], [100, 200], [400, 300])
  const views = await main.run(() =>
    app.diagrams.getCurrentDiagram()!.ownedViews.map(each => [each.getClassName(), !!each.containerView]),
  )
  // The package was drawn last but has to come first in the list, before the class it contains and
  // the note. The class is held by the package, the note is not.
  assert.deepEqual(views, [
    ['UMLPackageView', false],
    ['UMLClassView', true],
    ['UMLNoteView', false],
  ])
})

test('an include that is dragged to an actor stays where it was', async () => {
  await addDiagram('Use Case Diagram')
  await draw('Use Case', [40, 40], [140, 80])
  await draw('Use Case', [400, 40], [500, 80])
  await draw('Actor', [240, 200], [300, 280])
  await draw('Include', [100, 60], [450, 60])
  const end = () =>
    main.run(() => {
      const include: any = app.diagrams.getCurrentDiagram()!.ownedViews.at(-1)
      const { x, y } = include.points.points.at(-1)
      return { x, y, name: include.head.model.name }
    })
  const before = await end()
  // The click selects the line between the two use cases, so that the drag takes hold of its end
  // instead of what lies beneath.
  await hand.click([250, 60])
  // The drag ends at 270, 240, in the middle of the actor. The connection is refused with a
  // notice, and both the end point and the use case it leads to must be as before.
  await hand.drag([before.x, before.y], [350, 150], [270, 240])
  const notice = () => main.run(() => document.querySelector('#toast-holder > *')?.textContent)
  await eventually(async () => assert.equal(await notice(), 'Include cannot be connected to Actor'))
  assert.deepEqual(await end(), before)
})

test('looking at the diagrams of a saved project changes nothing in it', async () => {
  // The first copy is saved from the sample and the second from the first copy. Comparing the
  // copies with each other leaves out differences in how the sample itself was written.
  const copies = [1, 2].map(number => path.join(temporaryFolder(), `${number}.mdj`))
  let file = path.resolve('samples/library.mdj')
  for (const copy of copies) {
    await main.run(file => void app.project.load(file), file)
    for (const kind of ['UMLClassDiagram', 'UMLUseCaseDiagram', 'UMLComponentDiagram']) {
      await main.run(kind => app.diagrams.setCurrentDiagram(app.repository.getInstancesOf(kind)[0]), kind)
      await main.until(() => true) // painted
    }
    await main.run(copy => void app.project.save(copy), copy)
    file = copy
  }
  const [first, second] = copies.map(copy => readFileSync(copy, 'utf8'))
  assert.equal(second, first)
})

test('a box is as large as it was drawn once it has a name of its own', async () => {
  await addDiagram('BPMN Diagram')
  const sizeOf = (name: string) =>
    main.run(name => {
      const views: any[] = app.diagrams.getCurrentDiagram()!.ownedViews
      const { width, height } = views.find(each => each.model.name === name)
      return [width, height]
    }, name)
  // Drawn 96 wide and 64 high. The name it gets by itself needs more room, so the box grows until
  // a shorter name is typed.
  await hand.draw('Business Rule Task', [100, 100], [196, 164])
  const grown = await sizeOf('BPMNBusinessRuleTask1')
  assert.ok(grown[0] > 96)
  await hand.type('Pay')
  assert.deepEqual(await sizeOf('Pay'), [96, 64])
  // Undo has to bring back the long name together with the grown size, and redo the short name
  // with the drawn one.
  await main.key('Control+z')
  assert.deepEqual(await sizeOf('BPMNBusinessRuleTask1'), grown)
  await main.key('Control+y')
  assert.deepEqual(await sizeOf('Pay'), [96, 64])
  await hand.draw('Business Rule Task', [400, 100])
  // The first task is called Pay by now, so the generated name is free again and finds the second
  // task.
  const clicked = await sizeOf('BPMNBusinessRuleTask1')
  await hand.type('Send')
  assert.deepEqual(await sizeOf('Send'), clicked, 'what came by a click keeps its size')
})

test('the letters after a press name also what has no quick edit', async () => {
  await addDiagram('Activity Diagram')
  await hand.draw('Action', [300, 200])
  await hand.type('Add up')
  await hand.doubleClick('Add up')
  // The button adds an output pin to the action. The pin has no quick edit, and still the letters
  // typed next must become its name, while the action stays "Add up".
  await hand.press('#quick-edit-uml-add-output-pin')
  await main.type('total')
  await main.key('Enter')
  const names = () =>
    app.repository.getInstancesOf('UMLAction').map(({ name, outputs }) => [name, outputs[0].name])
  assert.deepEqual(await main.run(names), [['Add up', 'total']])
})

test('the letters after a press name the message, not its end that shows no name', async () => {
  await addDiagram('Sequence Diagram')
  await hand.draw('Lifeline', [300, 40])
  await hand.type('Guest')
  const buttons = ['add-found-message', 'add-lost-message', 'add-message-from-gate', 'add-message-to-gate']
  for (const button of buttons) {
    // Naming a message moves on from the lifeline, so its quick edit is opened again for each
    // button.
    await hand.doubleClick([340, 50])
    await hand.press(`#quick-edit-uml-${button}`)
    // Each message gets the name of its button. The list read at the end shows whether a name has
    // gone astray.
    await main.type(button)
    await main.key('Enter')
  }
  const names = () => app.repository.getInstancesOf('UMLMessage').map(({ name }) => name)
  assert.deepEqual(await main.run(names), buttons)
})
