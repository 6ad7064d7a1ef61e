/** What one part of the window announces reaches the others. */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { eventually, nextWindow, startProgram, temporaryFolder } from '../support/driver.js'

/**
 * One window serves all tests. Most take back by undo what they did, because others expect an
 * empty diagram or compare the whole list of views.
 */
const main = await startProgram()
const center = { x: 500, y: 400 }
/**
 * One text for each view, with its class and what it shows. A view without a text leaves the blank
 * at the end, as in "UMLClassView ".
 */
const views = () =>
  main.run(() =>
    app.diagrams
      .getCurrentDiagram()!
      .ownedViews.map((each: any) => `${each.getClassName()} ${each.text ?? ''}`),
  )
const undo = () => main.run(() => app.repository.undo())

test('a double click on an empty spot begins a text', async () => {
  await main.click(center, { clickCount: 2 })
  await eventually(async () => assert.deepEqual(await views(), ['UMLTextView Text']))
  await main.until(() => document.querySelector('.quick-edit textarea, .quick-edit input'))
  // Escape leaves the text that came by itself. One undo then has to remove the view, so beginning
  // a text is a single step.
  await main.key('Escape')
  await undo()
  assert.deepEqual(await views(), [])
})

test('a dropped picture stands where it was dropped, in its own size', async () => {
  await main.dropFiles(center, path.resolve('app/resources/icons/tessaly.png'))
  await eventually(async () => assert.deepEqual((await views()).length, 1))
  const [inTheMiddle, data, ...sizes] = await main.run(center => {
    const [view] = app.diagrams.getCurrentDiagram()!.ownedViews as any[]
    const area = document.getElementById('diagram-canvas')!.getBoundingClientRect()
    const { left, top, width, height, imageData, imageWidth, imageHeight } = view
    const middle = [left + width / 2 + area.left, top + height / 2 + area.top]
    // Up to 8 pixels off the drop point is accepted in either direction.
    const isNear = Math.max(Math.abs(middle[0] - center.x), Math.abs(middle[1] - center.y)) <= 8
    return [isNear, imageData.slice(0, 21), width, height, imageWidth, imageHeight]
  }, center)
  assert.deepEqual([inTheMiddle, data], [true, 'data:image/png;base64'])
  // The picture is square, so one value in the set means that the width and height of the view
  // equal those of the picture.
  assert.equal(new Set(sizes).size, 1)

  await main.click(center, { clickCount: 2 }) // asks for another one
  await main.answer('Open', path.resolve('app/resources/icons/tessaly.svg'))
  await main.until(() =>
    /^data:image\/svg/.test((app.diagrams.getCurrentDiagram()!.ownedViews[0] as any).imageData),
  )
  // One step for the other picture and one for the drop.
  for (let steps = 0; steps < 2; steps++) await undo()
  assert.deepEqual(await views(), [])
})

test('another name of a type shows at once in what is typed by it, and so does undoing that', async () => {
  const shown = () =>
    main.run(() => {
      const [view] = app.diagrams.getCurrentDiagram()!.ownedViews as any[]
      return view.attributeCompartment.subViews[0]?.text
    })
  await main.run(() => {
    const { engine, factory } = app
    const diagram = app.diagrams.getCurrentDiagram()!
    const parent = diagram._parent!
    const kind = engine.addModel(parent, 'ownedElements', new type.UMLClass())!
    engine.setProperty(kind, 'name', 'Customer')
    const { model } = factory.createModelAndView({ id: 'UMLClass', parent, diagram, x1: 40, y1: 40 } as any)!
    const attribute = Object.assign(new type.UMLAttribute(), { name: 'who', type: kind })
    engine.addModel(model!, 'attributes', attribute)
    // The rename comes last, when the attribute is already shown with its type. The attribute
    // itself isn't touched, so its text changes only if the news of the type reaches it.
    engine.setProperty(kind, 'name', 'Client')
  })
  await eventually(async () => assert.equal(await shown(), '+who: Client'))
  await undo()
  await eventually(async () => assert.equal(await shown(), '+who: Customer'))
  // The rename has been undone above. Four steps remain: the attribute, the class with its view,
  // the first name of the type and the type itself.
  for (let steps = 0; steps < 4; steps++) await undo()
  assert.deepEqual(await views(), [])
})

test('an imported element says what it lacks', async () => {
  const notice = await main.run(() => {
    // The attribute is known, Pet is not. Both are counted under one name, which gives "Pet (2)"
    // in the notice.
    const ownedElements = [{ _type: 'UMLAttribute' }, { _type: 'Pet' }, { _type: 'Pet' }]
    const parent = app.project.getProject()
    const added = app.project.importFromJson(parent, { _type: 'UMLPackage', ownedElements })
    app.engine.deleteElements([added], [])
    return document.querySelector('.toast-item')?.textContent
  })
  assert.equal(notice, "The file has parts that can't be used here: Pet (2).")
  // The splice empties the list of errors as it reads them. These are expected, and the check for
  // no errors in a later test would fail if they stayed.
  assert.match(main.errors.splice(0).join(), /type\.Pet is not registered/)
})

test('diagrams open, follow their name and close with the project', async () => {
  const names = () => main.run(() => app.diagrams.getWorkingDiagrams().map(({ name }) => name))
  await main.run(() => {
    const parent = app.project.getProject().ownedElements[0]
    const create = (name: string) =>
      app.factory.createDiagram({
        id: 'UMLClassDiagram',
        parent,
        diagramInitializer: each => (each.name = name),
      })
    // Each new diagram is opened and selected, so the last one, Two, is the selection afterwards.
    for (const name of ['One', 'Two']) create(name)
  })
  assert.deepEqual(await names(), ['Main', 'One', 'Two'])
  assert.equal(await main.run(() => (app.selections.getSelected() as any).name), 'Two')
  await main.run(() => {
    const [, one, two] = app.diagrams.getWorkingDiagrams()
    // The diagrams are deleted from the project and not closed by hand, so the list of open ones
    // has to follow.
    app.engine.deleteElements([one, two], [])
  })
  assert.deepEqual(await names(), ['Main'])
})

test('each diagram has its own selection, and Delete is about the shown one', async () => {
  const go = (step: 'nextDiagram' | 'previousDiagram') => main.run(step => app.diagrams[step](), step)
  const selected = () => main.run(() => app.selections.getSelectedViews().length)
  await main.run(() => {
    const main = app.diagrams.getCurrentDiagram()!
    const other = app.engine.addModel(main._parent!, 'ownedElements', new type.UMLClassDiagram())
    // Showing the other diagram once opens it, which gives nextDiagram and previousDiagram
    // something to go to. The first is shown again before the note is added.
    app.diagrams.setCurrentDiagram(other)
    app.diagrams.setCurrentDiagram(main)
    app.engine.addViews(main, [
      Object.assign(new type.UMLNoteView(), { left: 40, top: 40, width: 80, height: 40 }),
    ])
  })
  await main.run(() => app.diagrams.selectAll())
  await go('nextDiagram')
  assert.equal(await selected(), 0)
  // Nothing is selected on the diagram in sight. The note is still selected on the other one and
  // must survive the key.
  await main.key('Delete')
  await go('previousDiagram')
  assert.deepEqual([await selected(), (await views()).length], [1, 1])
  // Takes back the note and the second diagram.
  for (let steps = 0; steps < 2; steps++) await undo()
})

test('what the explorer highlights is what is selected', async () => {
  await main.run(() => {
    const [model] = app.project.getProject().ownedElements
    for (const name of ['First', 'Second'])
      app.engine.addModel(model, 'ownedElements', Object.assign(new type.UMLClass(), { name }))
    // Selects Second, the last element of the model, so that it can be moved up before First.
    app.modelExplorer.select(model.ownedElements.at(-1)!)
  })
  const state = () =>
    main.run(() => [
      document.querySelector('#model-explorer [aria-selected="true"]')?.textContent,
      app.selections.getSelectedModels().map((each: any) => each.name)[0],
    ])
  for (const [key, expected] of [
    ['Control+Shift+ArrowUp', 'Second'],
    ['Delete', 'Second'], // there is no view of it
    ['Control+Delete', undefined],
  ] as const) {
    await main.key(key)
    // Lets the window answer once more before the state is read, so the explorer has had time to
    // follow.
    await main.until(() => true)
    const [highlighted, selected] = await state()
    // A missing value may be null or undefined, and both are made the same before comparing.
    assert.deepEqual([highlighted ?? undefined, selected ?? undefined], [expected, expected], key)
  }
  // Two added classes, one move and one deletion make four steps.
  for (let steps = 0; steps < 4; steps++) await undo()
})

test('no menu item runs by its key behind a dialog', async () => {
  await main.run(() => {
    const [model] = app.project.getProject().ownedElements
    app.engine.addModel(model, 'ownedElements', Object.assign(new type.UMLClass(), { name: 'Kept' }))
    // Kept is selected, so Control+Delete would remove it if the key got past the dialog.
    app.modelExplorer.select(model.ownedElements.at(-1)!)
    app.commands.execute('application:preferences')
  })
  await main.until(() => document.querySelector('dialog:modal'))
  await main.key('Control+Delete')
  await main.key('Escape')
  await main.until(() => !document.querySelector('dialog'))
  await main.key('Control++') // whatever the keys before it did has happened when this one has
  await main.until(() => app.diagrams.getZoomLevel() > 1)
  await main.run(() => app.diagrams.setZoomLevel(1))
  assert.ok(await main.run(() => Boolean(app.repository.find(each => each.name === 'Kept'))))
  await undo()
})

test('a menu is about the text that is being edited, and gives the focus back', async () => {
  await main.run(() => {
    const diagram = app.diagrams.getCurrentDiagram()!
    const options: any = { id: 'UMLClass', parent: diagram._parent, diagram, x1: 40, y1: 40 }
    app.factory.createModelAndView(options)
    app.diagrams.selectAll()
  })
  await main.click('#property-name')
  // Each round types a text, selects all of it and removes it through the menu. The field must be
  // empty and have the focus again, or the next round would type elsewhere.
  for (const item of ['Cut', 'Delete']) {
    await main.type('Customer')
    await main.menu('Edit', 'Select All')
    await main.menu('Edit', item)
    await main.until(() => document.querySelector<HTMLInputElement>('#property-name:focus')?.value === '')
  }
  // The class is still there, so Delete was about the text and not about the selected view.
  assert.deepEqual(await views(), ['UMLClassView '])

  await main.click('#diagram-canvas')
  await main.menu('File', 'Save As...')
  await main.answer('Cancel')
  // The focus was on the diagram before the dialog came, and cancelling has to put it back there.
  await main.until(() => document.querySelector('#diagram-canvas:focus'))
  // Undoes until the diagram is empty, without counting on how many steps the typing has made.
  while ((await views()).length > 0) await undo()
})

test('who saves while writing a text goes on writing it', async () => {
  const file = path.join(temporaryFolder(), 'written.mdj')
  await main.run(() => app.modelExplorer.select(app.project.getProject().ownedElements[0]))
  await main.click('#documentation')
  await main.type('One.')
  await main.key('Control+s')
  await main.answer('Save', file)
  // The quotation marks in the pattern make sure that the saved value is exactly this text.
  await eventually(() => assert.match(readFileSync(file, 'utf8'), /"One\."/))
  await main.until(() => document.querySelector('#documentation:focus'))
  // Typed without another click, so the cursor has to be where it was. Otherwise the two sentences
  // would not stand one after the other.
  await main.type(' Two.')
  assert.equal(
    await main.run(() => document.querySelector<HTMLInputElement>('#documentation')!.value),
    'One. Two.',
  )
  // Leaving the field takes over the second part of the text. The two steps undone next are the
  // text as saved and the text as left.
  await main.click('#diagram-canvas')
  for (let steps = 0; steps < 2; steps++) await undo()
})

test('what a command refuses is told, whichever way it was chosen', async () => {
  await main.run(() => {
    // The default stands for a call without an argument, which is what the key makes. The menu
    // item passes its command-arg, so the two notices can be told apart.
    app.commands.register('test:refuse', (how = 'by key') => {
      throw `Not ${how}.`
    })
    app.keymaps.add({ f7: 'test:refuse' })
    const items = [{ label: 'Refuse', command: 'test:refuse', 'command-arg': 'from a menu' }]
    app.menu.add([{ id: 'test', label: 'Test', submenu: items }])
    // Builds the menu again, so that the added item can be chosen.
    app.menu.setup()
  })
  await main.key('F7')
  await main.menu('Test', 'Refuse')
  const notices = () => [...document.querySelectorAll('.toast-item.error')].map(each => each.textContent)
  // The newest notice comes first, so the one from the menu stands before the one from the key.
  await eventually(async () => assert.deepEqual(await main.run(notices), ['Not from a menu.', 'Not by key.']))
})

test('links lead to the system, unless they are buttons', async () => {
  const opened: unknown[] = []
  // Takes the place of opening the address in the system, and collects what would have been
  // opened.
  main.window.shell.handle('open-external', (_window, address) => opened.push(address))
  await main.run(() => {
    const links = document.createElement('div')
    links.id = 'links'
    links.style.cssText = 'position: fixed; inset: 0 auto auto 0; z-index: 99'
    links.innerHTML = '<a href="https://example.com/a"><b>There</b></a><a href="#here"><i>Here</i></a>'
    document.body.append(links)
  })
  await main.click('#links b')
  // A link that begins with # serves as a button. It must neither be opened by the system nor
  // change the address of the window, which is why the hash is still empty.
  await main.click('#links i')
  await eventually(() => assert.deepEqual(opened, ['https://example.com/a']))
  assert.equal(await main.run(() => location.hash), '')
  await main.run(() => document.getElementById('links')!.remove())
})

test('a double click on a link opens its address, with or without what every address begins with', async () => {
  const opened: unknown[] = []
  main.window.shell.handle('open-external', (_window, address) => opened.push(address))
  await main.run(() => {
    for (const url of ['www.example.com/a?b', 'mailto:me@example.com', '']) {
      const view = Object.assign(new type.HyperlinkView(), { model: new type.Hyperlink() })
      view.model.url = url
      app.diagrams.emit('viewDoubleClicked', view, 0, 0)
    }
  })
  await eventually(() => assert.deepEqual(opened, ['https://www.example.com/a?b', 'mailto:me@example.com']))
})

test('a setting holds in all windows', async () => {
  await main.key('Control+n')
  // The window of the tests and the new one, which must be there before it can be fetched.
  await eventually(() => assert.equal(main.window.shell.windows.size, 2))
  const other = await nextWindow()
  const changeGrid = (isShown: boolean) =>
    other.run(isShown => app.preferences.set('diagramEditor.showGrid', isShown), isShown)
  // Set in the other window and awaited in this one. The last value is true, so the grid is shown
  // again when the test ends.
  for (const isShown of [false, true]) {
    await changeGrid(isShown)
    await main.until(isShown => app.diagrams.isGridVisible() === isShown, isShown)
  }
  await other.close()
})

test('settings take effect at once', async () => {
  await main.run(() => {
    app.preferences.set('theme.default', 'light')
    app.preferences.set('diagramEditor.showGrid', false)
    app.preferences.set('diagramEditor.snapToGrid', false)
  })
  assert.equal(await main.run(() => app.diagrams.getSnapToGrid()), false)
  // No dark style sheet may be left in the document. The frame around the window has a document of
  // its own and is asked separately.
  await main.until(() => document.querySelectorAll('[href*="tessaly-dark"]').length === 0)
  await main.frame.until(() => document.documentElement.style.colorScheme === 'light')
  await main.frame.click('nav button:nth-child(6)')
  // The two menu items about the grid must show the settings made above, though they were changed
  // without the menu.
  const marks = () =>
    [...document.querySelectorAll('menu button')]
      .filter(each => /^(Show|Snap to) Grid/.test(each.textContent!))
      .map(each => each.ariaChecked)
  await main.frame.until(() => document.querySelector('menu'))
  assert.deepEqual(await main.frame.run(marks), ['false', 'false'])
  await main.frame.key('Escape')
  assert.deepEqual(main.errors, [])
})

test('a file that is here for the first time shows its first diagram, later what was open', async () => {
  const load = () =>
    main.run(file => {
      app.project.load(file)
      // Without an open diagram there is no name, and null says so.
      return (app.diagrams.getCurrentDiagram() as any)?.name ?? null
    }, path.resolve('samples/loans.mdj'))
  assert.equal(await load(), 'Life of a Loan')
  await main.run(() => {
    // Closes all diagrams and stores that state. Loading the file again must then open none,
    // instead of falling back to the first as it does for an unknown file.
    app.diagrams.closeAll()
    app.diagrams.saveWorkingDiagrams()
  })
  assert.equal(await load(), null)
})
