/** Keys act on what one sees, and whatever they change comes into sight. */
import assert from 'node:assert/strict'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { eventually, startProgram } from '../support/driver.js'

/**
 * One window serves all tests, in this order: Book and Reader are drawn in the first one and used
 * in the later ones.
 */
const main = await startProgram()
const hand = new Drafter(main)

afterEach(() => assert.deepEqual(main.errors, []))

const shown = () => main.run(() => app.diagrams.getCurrentDiagram()?.name)
const chosen = () => main.run(() => app.selections.getSelectedModels().map((each: any) => each.name))

/** Whether the middle of the view can be seen. */
const isInSight = (name: string) =>
  main.run(name => {
    const { diagrams } = app
    // Looks only among the views that lie directly on the shown diagram, and throws if none has a
    // model of this name.
    const view = diagrams.getCurrentDiagram()!.ownedViews.find(each => (each.model as any)?.name === name)!
    const { x1, y1, x2, y2 } = diagrams.getDiagramArea()
    const { x, y } = view.getBoundingBox().getCenter()
    return x1 < x && x < x2 && y1 < y && y < y2
  }, name)

test('what is undone or redone comes into sight', async () => {
  await main.menu('Model', 'Add Diagram', 'Use Case Diagram')
  await main.until(() => app.diagrams.getWorkingDiagrams().length === 2)
  // The key goes to the next open diagram. With two of them open, it goes back and forth.
  await main.key('Control+Shift+]')
  await main.until(() => app.diagrams.getCurrentDiagram()!.name === 'Main')
  await hand.draw('Class', [40, 40], [160, 120])
  await hand.type('Book')
  await hand.draw('Class', [300, 40], [400, 120])
  await hand.type('Reader')
  // Two steps to undo: the attribute shows in Book on Main, but the documentation shows in no
  // view. Undo meets them in reverse order.
  await main.run(() => {
    const find = (name: string) => app.repository.find(each => each.name === name)
    const attribute = Object.assign(new type.UMLAttribute(), { name: 'title' })
    app.engine.addModel(find('Book'), 'attributes', attribute)
    app.engine.setProperty(find('Reader'), 'documentation', 'Reads.')
  })

  await main.key('Control+Shift+]')
  await main.until(() => app.diagrams.getCurrentDiagram()!.name !== 'Main')
  // Clicks beside everything, so that Reader isn't simply still chosen from its drawing when the
  // undo is checked.
  await hand.click([600, 400])
  await main.key('Control+z')
  await eventually(async () => assert.deepEqual(await chosen(), ['Reader'], 'only the element has changed'))
  assert.notEqual(await shown(), 'Main')
  // This takes the attribute out of Book, which is seen on Main only, so Main has to be shown.
  await main.key('Control+z')
  await eventually(async () => assert.equal(await shown(), 'Main'))

  await main.wheel({ x: 500, y: 400 }, 0, 3000)
  // Scrolling down makes the origin negative. Book, near the top, is then out of sight, and the
  // redo has to bring it back.
  await main.until(() => app.diagrams.getEditor().getOrigin().y < -1000)
  await main.key('Control+y')
  await eventually(async () => assert.equal(await isInSight('Book'), true))
  await main.key('Control+y')
  await eventually(async () => assert.deepEqual(await chosen(), ['Reader']))
})

test('undo stays where its user is when a new name has only moved something on another diagram', async () => {
  // The diagram written as text, in which any change to its views shows.
  const look = () =>
    main.run(() => {
      const find = (name: string) => app.repository.find(each => each.name === name)
      return app.repository.writeObject(find('Main'))
    })
  const before = await look()
  await main.key('Control+Shift+]')
  await main.until(() => app.diagrams.getCurrentDiagram()!.name !== 'Main')
  const elsewhere = await shown()
  await main.run(() => {
    const book = app.repository.find(each => each.name === 'Book')
    app.engine.setProperty(book, 'name', 'Book that is kept behind the counter')
  })
  // Makes sure that the longer name did change Main, or else the test would prove nothing.
  assert.notEqual(await look(), before)
  await main.key('Control+z')
  // Undo selects Book but stays on the other diagram, even though it changes Main as well.
  await eventually(async () => assert.deepEqual([await chosen(), await shown()], [['Book'], elsewhere]))
  assert.equal(await look(), before)
  await main.key('Control+Shift+]')
  await main.until(() => app.diagrams.getCurrentDiagram()!.name === 'Main')
  // Showing Main again must not lay it out differently from what undo restored.
  assert.equal(await look(), before)
})

test('Delete means the note or rectangle that was drawn last, not what was selected before', async () => {
  const views = () =>
    main.run(() => app.diagrams.getCurrentDiagram()!.ownedViews.map(each => each.getClassName()))
  const before = await views()
  for (const [tool, kind] of [
    ['Note', 'UMLNoteView'],
    ['Rectangle', 'RectangleView'],
    ['Free Line', 'FreelineEdgeView'],
  ]) {
    // Book is selected first, so that a Delete with the old selection would take Book away and be
    // noticed.
    await hand.click('Book')
    await hand.draw(tool, [200, 200], [280, 260])
    // The count is handed over as an argument, because the function runs in the page and can't see
    // `before`.
    await main.until(
      count => app.diagrams.getCurrentDiagram()!.ownedViews.length === count,
      before.length + 1,
    )
    await main.until(kind => app.selections.getSelectedViews()[0]?.getClassName() === kind, kind)
    // The quick edit has to be gone before Delete is pressed, so that the key acts on the diagram.
    await main.key('Escape')
    await main.until(() => !document.querySelector('#quick-edit'))
    await main.key('Delete')
    await eventually(async () => assert.deepEqual(await views(), before, tool))
  }
})

test('a note that was added in a quick edit takes what is typed next, and goes with Delete', async () => {
  // Gives one text for each note and nothing for other views, so the length is the number of
  // notes.
  const notes = () =>
    main.run(() =>
      app.diagrams
        .getCurrentDiagram()!
        .ownedViews.flatMap((each: any) => (each instanceof type.UMLNoteView ? each.text : [])),
    )
  await hand.doubleClick('Book')
  await hand.press('#quick-edit [title^="Add Note"]')
  await eventually(async () => assert.equal((await notes()).length, 1))
  // Nothing is clicked before this: the new note has to take the keys by itself.
  await main.key('x')
  await main.key('Enter')
  await eventually(async () => assert.deepEqual(await notes(), ['x']))
  await main.key('Delete')
  await eventually(async () => assert.deepEqual(await notes(), []))
})

test('keys mean the diagram that is shown, not the one that was chosen before', async () => {
  await main.menu('Model', 'Add Diagram', 'Class Diagram')
  await eventually(async () => assert.deepEqual(await chosen(), ['ClassDiagram1']))
  // Three diagrams are open now, and the key goes from the new one round to Main. It chooses the
  // diagram it shows.
  await main.key('Control+Shift+]')
  await eventually(async () => assert.deepEqual([await shown(), await chosen()], ['Main', ['Main']]))
  // Now what is chosen and what is shown differ: Reader stays chosen while the click on the row
  // shows ClassDiagram1.
  await hand.find('Reader')
  // The title only has to begin with the name, so whatever follows it there doesn't matter.
  const rowOf = (name: string) => `#working-diagrams li[title^="${name}"]`
  await main.click(rowOf('ClassDiagram1'))
  await eventually(async () =>
    assert.deepEqual([await shown(), await chosen()], ['ClassDiagram1', ['Reader']]),
  )

  // The menu belongs to the row under the pointer, so Main goes although another diagram is shown.
  // Of three, two are left.
  await main.click(rowOf('Main'), { button: 'right' })
  await main.choose('Close Diagram')
  await main.until(selector => !document.querySelector(selector), rowOf('Main'))
  assert.equal(await main.run(() => app.diagrams.getWorkingDiagrams().length), 2)
})

test('Tab brings what it selects into sight', async () => {
  await main.run(() => {
    const { repository, diagrams } = app
    // Opens Main again, which the test before has closed, and scrolls far away from Book.
    diagrams.setCurrentDiagram(repository.find(each => each.name === 'Main'))
    diagrams.scrollTo(3000, 3000)
  })
  // Tab has to reach the canvas, so the canvas needs the focus first.
  await main.run(() => document.getElementById('diagram-canvas')!.focus())
  await main.key('Tab')
  await eventually(async () => assert.deepEqual([await chosen(), await isInSight('Book')], [['Book'], true]))
})
