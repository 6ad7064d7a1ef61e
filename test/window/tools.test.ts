/** The tools around the editor, used as a person does. */
import assert from 'node:assert/strict'
import { copyFileSync, readFileSync, renameSync } from 'node:fs'
import path from 'node:path'
import { afterEach, test } from 'node:test'
import { Drafter } from '../support/drafter.js'
import { eventually, startProgram, temporaryFolder } from '../support/driver.js'

/**
 * The tests save to this file and even rename it, so they work on a copy and leave the sample as
 * it is.
 */
const file = path.join(temporaryFolder(), 'library.mdj')
copyFileSync(path.join(import.meta.dirname, '../../samples/library.mdj'), file)
/**
 * All tests share this one window and its project, and some build on what an earlier one left: an
 * open panel, a selection, or the classes Customer and Order. They have to run in the order
 * written.
 */
const main = await startProgram(file)
const hand = new Drafter(main)

// Some tests assert little themselves and rely on this check that the window reported no error.
afterEach(() => assert.deepEqual(main.errors, []))

/**
 * The whole project as one string. Comparing it before and after shows that nothing at all has
 * changed, not just the property one thought of.
 */
const text = () => main.run(() => app.repository.writeObject(app.project.getProject()!))
/**
 * The inner function runs in the window and cannot see variables from here, so the name is handed
 * over as an argument. The other calls in these tests do the same.
 */
const openDiagram = (name: string) =>
  main.run(name => {
    const isMeant = (each: any) => each.name === name
    app.diagrams.setCurrentDiagram(app.repository.getInstancesOf('Diagram').find(isMeant))
  }, name)

test('a project is among the recent files once opened or saved; one that is gone leaves when it is chosen', async () => {
  const stored = () => JSON.parse((globalThis as any).host.store.get('recent-files'))
  const listed = () => {
    const { submenu } = app.menu.template[0]
    return submenu!.find(({ id }) => id === 'file.open-recent')!.submenu!.map(({ label }) => label)
  }
  assert.deepEqual([await main.run(listed), await main.run(stored)], [[file], [file]])
  // The file is moved away only while it is being chosen, and comes back under its own name
  // because later steps save to it and read it.
  renameSync(file, `${file}.away`)
  await main.menu('File', 'Open Recent', file)
  await main.until(() => document.querySelector('#toast-holder')!.textContent!.includes('File not found: '))
  renameSync(`${file}.away`, file)
  // The entry has left the store, while the menu is still expected to show it.
  assert.deepEqual([await main.run(listed), await main.run(stored)], [[file], []])
  // Meanwhile another window has opened a project.
  await main.run(() => (globalThis as any).host.store.set('recent-files', '["/other.mdj"]'))
  await main.run(file => void app.project.save(file), file)
  // The project saved last comes first, and the entry written by the other window survives: saving
  // has to start from what is stored now, not from a list remembered earlier.
  assert.deepEqual([await main.run(listed), await main.run(stored)], [[file], [file, '/other.mdj']])
})

test('looking at thumbnails changes nothing; a click on a name opens the diagram', async () => {
  const before = await text()
  await main.click('#toolbar-diagram-thumbnails-view')
  await main.until(() => {
    const pictures = [...document.querySelectorAll<HTMLCanvasElement>('.thumbnail canvas')]
    // An untouched canvas holds nothing but zeros, so a single value above zero proves that
    // something was painted.
    const isPainted = (canvas: HTMLCanvasElement) =>
      canvas
        .getContext('2d')!
        .getImageData(0, 0, 120, 80)
        .data.some(value => value > 0)
    // The count matters, because "every" is also true for an empty list.
    return pictures.length === 3 && pictures.every(isPainted)
  })
  assert.equal(await text(), before)

  await hand.press('.thumbnail .name', 'Components')
  await main.until(() => app.diagrams.getCurrentDiagram()?.name === 'Components')
  await main.run(() => app.engine.setProperty(app.diagrams.getCurrentDiagram()!, 'name', 'Parts'))
  // The name in the selected thumbnail has to follow a change in the model without being opened
  // again.
  await main.until(
    () => document.querySelector('.thumbnail[aria-selected="true"] .name')?.textContent === 'Parts',
  )
  await main.run(() => app.repository.undo())
  await main.click('#diagram-thumbnails .close')
  assert.equal(await main.run(() => app.preferences.get('view.diagramThumbnails.visibility')), false)
})

test('the minimap frames what is in sight, and a drag in it scrolls along', async () => {
  await openDiagram('Use Cases')
  // A canvas hands out the same context each time, so the program's own drawing passes through
  // this wrapper. It notes the frame in a data attribute, where the test can read it, and then
  // draws as usual.
  await main.run(() => {
    const map = document.querySelector<HTMLCanvasElement>('#minimap')!
    const context = map.getContext('2d')!
    const { strokeRect } = context
    context.strokeRect = (...frame) => {
      map.dataset.frame = frame.join(' ')
      strokeRect.apply(context, frame)
    }
    // Fixed sizes make the expected numbers independent of the real window. At zoom 2, a viewport
    // of 600 by 400 shows 300 by 200 of the diagram, which the frame of 60 by 40 stands for.
    app.diagrams.getViewportSize = () => ({ x: 600, y: 400 }) as any
    app.diagrams.getCurrentDiagram()!.getBoundingBox = () => ({ x2: 300, y2: 200 }) as any
    app.diagrams.setZoomLevel(2)
    app.diagrams.scrollTo(0, 0)
    app.diagrams.repaint() // the picture may have been there already
  })
  const frame = (expected: string) =>
    main.until(
      expected => document.querySelector<HTMLElement>('#minimap')!.dataset.frame === expected,
      expected,
    )
  await frame('0.5 0.5 60 40')
  const { x, y } = await main.run(() => {
    const { x, y } = document.querySelector('#minimap')!.getBoundingClientRect()
    return { x: x + 5, y: y + 5 }
  })
  await main.drag([
    { x: x + 40, y: y + 30 },
    { x: x + 50, y: y + 40 },
  ])
  // The drag ends at 50, 40 from the point computed above. With the frame centred there, its
  // corner is at 50 - 30 = 20 and 40 - 20 = 20, plus the half pixel seen before.
  await frame('20.5 20.5 60 40')
})

test('a panel may cover all of the diagram', async () => {
  await openDiagram('Classes')
  await main.click('#toolbar-relationship-view')
  // One frame passes after the change of layout and another after the repaint, so that work put
  // off until the next frame is done, or has failed, before the test goes on.
  const setHeight = (height: string) =>
    main.run(async height => {
      document.getElementById('relationship-view')!.style.height = height
      app.panelManager._notifyLayoutChange()
      await new Promise(requestAnimationFrame)
      app.diagrams.repaintSelection()
      await new Promise(requestAnimationFrame)
    }, height)
  // This height is meant to leave the diagram no room. There is no assertion here: the test passes
  // when no error turns up during the change and back.
  await setHeight('2000px')
  await setHeight('200px')
  await main.click('#relationship-view .close')
})

test('a panel of an extension can be seen and dragged, whatever it holds', async () => {
  await main.run(() => {
    const element = Object.assign(document.createElement('div'), {
      id: 'stations',
      textContent: '4 stations',
    })
    app.panelManager.createBottomPanel('?', element, 60).show()
  })
  const boxOf = (selector: string) =>
    main.run(selector => {
      const { top, height } = document.querySelector(selector)!.getBoundingClientRect()
      return { top, height }
    }, selector)
  const before = await boxOf('#stations')
  assert.equal(before.height, 200)
  // Three pixels below the top edge is where the panel is taken hold of. Dragging up by 40 moves
  // the top by 40 and adds the same to the height: 200 becomes 240.
  const [x, y] = [400, before.top + 3]
  await main.drag([
    { x, y },
    { x, y: y - 40 },
  ])
  assert.deepEqual(await boxOf('#stations'), { top: before.top - 40, height: 240 })
  // The layout is told afterwards, so that the tests that follow do not run with room kept for a
  // panel that is gone.
  await main.run(() => document.getElementById('stations')!.remove())
  await main.run(() => app.panelManager._notifyLayoutChange())
})

test('a font that nobody has used yet leaves boxes as wide as before when it is undone', async () => {
  // A font still arriving could change widths by itself and blur the comparison.
  await main.until(() => [...document.fonts].every(({ status }) => status === 'loaded'))
  const widths = await main.run(async () => {
    const editor = app.diagrams.getEditor() as any
    const diagram = app.factory.createDiagram({
      id: 'UMLClassDiagram',
      parent: app.project.getProject(),
    } as any)
    app.diagrams.setCurrentDiagram(diagram)
    // Both corners are the same point, so no width is asked for.
    const place = { x1: 40, y1: 40, x2: 40, y2: 40 }
    const drawn = app.factory.createModelAndView({
      id: 'UMLClass',
      parent: diagram._parent,
      diagram,
      ...place,
    } as any)
    app.engine.setProperty(drawn.model, 'name', 'ShoppingCartItem')
    // The view is looked up by its id for every reading, so the width comes from what the
    // repository holds at that moment, also after the undo.
    const width = () => app.repository.get(drawn._id).width
    const before = width()
    app.engine.setFontFace(editor, [app.repository.get(drawn._id)], 'Courier New')
    // Text measured before the new font has arrived would get the width of a substitute, so the
    // font and one more frame are awaited.
    await document.fonts.ready
    await new Promise(requestAnimationFrame)
    const wider = width()
    app.repository.undo()
    return [before, wider, width()]
  })
  assert.ok(widths[1] > widths[0])
  assert.equal(widths[2], widths[0])
})

test('the first robustness tool asks for the profile; one undo removes class and view', async () => {
  // The minimap test left the zoom at 2.
  await main.run(() => app.diagrams.setZoomLevel(1))
  await openDiagram('Classes')
  await main.run(() => app.diagrams.scrollTo(2000, 2000))
  // Turns a spot 40 pixels into the visible part into diagram coordinates: an origin of -2000
  // gives 40 + 2000 = 2040.
  const { x, y } = await main.run(() => {
    const { x, y } = app.diagrams.getEditor().getOrigin()
    return { x: 40 - x, y: 40 - y }
  })
  // Not awaited yet, because drawing brings up a question. Waiting here would mean waiting for an
  // answer that is only given on the next line.
  const drawing = hand.draw('Boundary', [x, y], [x + 80, y + 80])
  await main.answer('OK')
  await drawing
  const drawn = () => {
    // The newest view is the last one in the list.
    const view = app.diagrams.getCurrentDiagram()!.ownedViews.at(-1) as any
    return [view.model.name, view.model.stereotype?.name, view.stereotypeDisplay]
  }
  await eventually(async () => assert.deepEqual(await main.run(drawn), ['Boundary1', 'boundary', 'icon']))
  // Taken only now, when the profile and the first class are already there, so the single undo
  // below has to take back the second class and its view and nothing more.
  const before = await text()
  await hand.draw('Entity', [x + 120, y], [x + 200, y + 80])
  await eventually(async () => assert.deepEqual(await main.run(drawn), ['Entity1', 'entity', 'icon']))
  await main.run(() => app.repository.undo())
  assert.equal(await text(), before)
})

test('what is typed as Markdown is saved, and nothing else is written', async () => {
  const documentation = () => (app.selections.getSelected() as any).documentation
  await main.run(() => {
    const book = app.repository.findAll((each: any) => each.name === 'Book')[0]
    // The line break is \r\n on purpose: an editor that works with \n alone could change it
    // unnoticed.
    app.engine.setProperty(book, 'documentation', 'One\r\nTwo')
    app.modelExplorer.select(book, true)
  })
  await main.click('#toolbar-markdown')
  // The text content joins lines without a break, hence OneTwo.
  await main.until(() => document.querySelector('.cm-content')?.textContent === 'OneTwo')
  await main.key('Control+s')
  await main.until(() => !app.repository.isModified())

  await main.click('.cm-content')
  // Leaving the editor is the moment when its text could be written back. Since nothing was typed,
  // the project must stay unmodified, which the save above made sure it was.
  await main.run(() => document.getElementById('diagram-canvas')!.focus())
  assert.equal(await main.run(() => app.repository.isModified()), false, 'a look changes nothing')

  await main.click('.cm-content')
  await main.key('Control+Home')
  await main.type('Zero ')
  await main.menu('Edit', 'Undo')
  await main.until(() => document.querySelector('.cm-content')!.textContent === 'OneTwo')
  await main.menu('Edit', 'Redo')
  await main.until(() => document.querySelector('.cm-content')!.textContent === 'Zero OneTwo')
  // Saved while the cursor is still in the editor, so the save itself has to fetch the typed text
  // first.
  await main.key('Control+s')
  await main.until(() => !app.repository.isModified())
  assert.equal(await main.run(documentation), 'Zero One\r\nTwo')
  // In the file the line break stands as the written escapes \r and \n, so the pattern looks for
  // backslashes and letters.
  assert.match(readFileSync(file, 'utf8'), /Zero One\\r\\nTwo/)

  await main.click('.cm-content')
  await main.key('Control+Home')
  await main.type('Minus ')
  // Another element is selected while the typed text is still in the editor. It must go to Book,
  // not to the project, whose own empty documentation is shown next.
  await main.run(() => app.modelExplorer.select(app.project.getProject(), true))
  await main.until(() => document.querySelector('.cm-content')!.textContent === '')
  const book = () => (app.repository.findAll((each: any) => each.name === 'Book')[0] as any).documentation
  assert.equal(await main.run(book), 'Minus Zero One\r\nTwo', 'it went to the element that was shown')
})

test('reloading the page asks about what is being typed, too', async () => {
  await main.run(() => app.modelExplorer.select(app.project.getProject(), true))
  // The test before left an unsaved change. Without this save, the question could come from that
  // change and would prove nothing about the typing.
  await main.key('Control+s')
  await main.until(() => !app.repository.isModified())
  await main.click('.cm-content')
  await main.type('A library')
  await main.menu('Debug', 'Reload')
  await main.answer('Cancel')
  // After Cancel the page is still there, and the typed text has reached the model.
  assert.equal(await main.run(() => app.project.getProject()!.documentation), 'A library')
})

/**
 * Runs one search through the dialog and returns the heading of the results followed by the rows.
 * The boxes named are pressed once each, so this relies on the dialog opening with them clear.
 */
const searched = async (keyword: string, ...boxes: string[]) => {
  await main.menu('Model', 'Find')
  // Typing may only start once the field has the focus, or the first letters would go elsewhere.
  await main.until(() => document.activeElement?.matches('.find-dialog [name="keyword"]'))
  await main.type(keyword)
  for (const box of boxes) await hand.press('.find-dialog label', box)
  // Pressing a label can move the focus away, so the field gets it back before Enter.
  await main.click('.find-dialog [name="keyword"]')
  await main.key('Enter')
  await main.until(() => !document.querySelector('.find-dialog'))
  return main.run(async () => {
    await new Promise(requestAnimationFrame)
    const texts = (selector: string) =>
      [...document.querySelectorAll(`#find-results ${selector}`)].map(each => each.textContent)
    return [...texts('.title'), ...texts('.list-row')]
  })
}

test('Find lists what has the word in its name or, when asked, in its documentation', async () => {
  await main.run(() => {
    app.project.newProject()
    // The attribute hangs on its class before the class is inserted. Each class is then inserted
    // itself and also entered among the elements its parent owns.
    app.engine.edit('add', builder => {
      const project = app.project.getProject()!
      const customer = Object.assign(new type.UMLClass(), { name: 'Customer', _parent: project })
      const order = Object.assign(new type.UMLClass(), { name: 'Order', _parent: project })
      order.documentation = 'Of one <b>customer</b>'
      const id = Object.assign(new type.UMLAttribute(), { name: 'customerId', _parent: order })
      order.attributes.push(id)
      for (const each of [customer, order]) {
        builder.insert(each)
        builder.fieldInsert(project, 'ownedElements', each)
      }
    })
  })
  const [customer, order, id] = ['Customer', 'Order', 'Order::customerId']
  // "Cust" finds Customer and customerId, but with case only Customer. "<b>" is found in the
  // documentation of Order only when asked for, and must appear in the heading as plain
  // characters. A single space finds nothing, although that documentation contains spaces.
  for (const [keyword, boxes, ...found] of [
    ['Cust', [], customer, id],
    ['Cust', ['Case sensitive'], customer],
    ['<b>', ['Find in documentation'], order],
    ['<b>', []],
    [' ', ['Find in documentation']],
  ] as const)
    assert.deepEqual(await searched(keyword, ...boxes), [
      `Find Results "${keyword}" — ${found.length} elements.`,
      ...found,
    ])
})

test('the relationships of the selected element lead to the elements at their other ends', async () => {
  // Customer and Order come from the test before. Order gets both relationships, but only the far
  // end of the association has a name, which shows in the rows expected below.
  await main.run(() => {
    const [customer, order] = ['Customer', 'Order'].map(name => app.repository.search(name, type.UMLClass)[0])
    app.engine.edit('relate', builder => {
      const generalization = Object.assign(new type.UMLGeneralization(), { source: order, target: customer })
      const association = new type.UMLAssociation()
      association.end1!.reference = order
      Object.assign(association.end2!, { reference: customer, name: 'items' })
      for (const each of [generalization, association]) {
        each._parent = order
        builder.insert(each)
        builder.fieldInsert(order, 'ownedElements', each)
      }
    })
    app.modelExplorer.select(order)
  })
  const shows = (...expected: string[]) =>
    eventually(async () =>
      assert.deepEqual(
        await main.run(() =>
          [...document.querySelectorAll('#relationship-view .list-row')].map(each => each.textContent),
        ),
        expected,
      ),
    )
  await main.click('#toolbar-relationship-view')
  await shows('[UMLGeneralization]—(target):Customer[UMLClass]', '[UMLAssociation]—items:Customer[UMLClass]')
  await main.click('#relationship-view .list-row:nth-child(2)', { button: 'right' })
  await main.choose('Select Related Element')
  // Now Customer is selected and the same two relationships are seen from the other side: target
  // has become source, and "items" is gone because the end at Order has no name.
  await shows('[UMLGeneralization]—(source):Order[UMLClass]', '[UMLAssociation]—Order[UMLClass]')
  await main.click('#relationship-view .list-row', { clickCount: 2 })
  await main.until(() => app.selections.getSelected() instanceof type.UMLGeneralization)
  // The double click selected the generalization itself, which has no relationships of its own, so
  // the list is empty.
  await shows()
})
