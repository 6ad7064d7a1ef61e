/*
 * Drives the tree of model elements by mouse, keys and commands, and checks that its rows, the
 * selection and the model agree after sorting, moving, undoing, searching and deleting. One page
 * serves all tests, but before each of them a new project is built with the same elements. Their
 * ids equal their first names, so an element is still found by its old name after a rename.
 * Changes made through app are checked in the tree, and gestures in the tree are checked in the
 * model.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { startWithNotation } from '../support/program.js'

const page = await startWithNotation()

/** A new project: the group "Home" holds the boxes "b", "C" and "a", "Other" holds nothing; the diagram is shown. */
beforeEach(() =>
  page.run(() => {
    app.project.newProject()
    const add = (kind: string, parent: string, name: string) => {
      const owner = app.repository.get(parent)
      app.engine.addModel(owner, 'ownedElements', Object.assign(new type[kind](), { _id: name, name }))
    }
    const project = app.project.getProject()!
    add('SketchGroup', project._id, 'Home')
    for (const name of ['b', 'C', 'a']) add('SketchBox', 'Home', name)
    add('SketchGroup', project._id, 'Other')
    add('SketchDiagram', project._id, 'Drawing')
    app.diagrams.setCurrentDiagram(app.repository.get('Drawing'))
    // A test may have left the tree sorted by name, while the rows compared at the start of the
    // others count on the order of adding.
    app.commands.execute('explorer:sort-by-added')
    app.modelExplorer.expandAll()
  }),
)

/**
 * Joins the rows from top to bottom, each owner followed by what it holds, so one string shows the
 * order and who stands below whom.
 */
const rows = () =>
  page.run(() =>
    [...document.querySelectorAll('.model-explorer [role="treeitem"]')]
      .map(each => each.textContent)
      .join(' '),
  )

/**
 * Gives a point just inside the text of a row, halfway down. Rows move, so it is measured anew for
 * each gesture; without a row of that name it throws.
 */
const rowOf = (name: string) =>
  page.run(name => {
    const all = [...document.querySelectorAll('.model-explorer .tree-text')]
    const { x, y, height } = all.find(each => each.textContent === name)!.getBoundingClientRect()
    return { x: x + 5, y: y + height / 2 }
  }, name)

const selected = () =>
  page.run(() =>
    app.selections
      .getSelectedModels()
      .map((each: any) => each.name)
      .join(),
  )

const ownerOf = (name: string) => page.run(name => app.repository.get(name)._parent.name, name)

test('elements stand as they were added or by name; renamed ones move only among their names', async () => {
  const rename = (id: string, name: string) =>
    page.run((id, name) => app.engine.setProperty(app.repository.get(id), 'name', name), id, name)
  assert.equal(await rows(), 'Untitled Home b C a Other Drawing')
  await rename('b', 'z')
  // In the order of adding, a new name leaves the row where it was.
  assert.equal(await rows(), 'Untitled Home z C a Other Drawing')
  await page.click('.model-explorer .settings')
  await page.choose('Sort By Name')
  // Drawing in the second row is the sign that the new order has arrived; expanding before that
  // could be lost.
  await page.until(() => document.querySelector('.tree-row:nth-child(2)')?.textContent === 'Drawing')
  await page.run(() => app.modelExplorer.expandAll())
  // Capitals come before small letters, hence C, a, z. Once C is called m, it moves between a and
  // z.
  assert.equal(await rows(), 'Untitled Drawing Home C a z Other')
  await page.click(await rowOf('C'))
  await rename('C', 'm')
  assert.equal(await rows(), 'Untitled Drawing Home a m z Other')
  const highlighted = () => document.querySelector('.model-explorer [aria-selected="true"]')?.textContent
  await rename('Home', 'Zoo') // a row that moves comes back folded, but for what is selected
  assert.deepEqual([await page.run(highlighted), await selected()], ['m', 'm'])
  // Moves the element in the model's own list while the tree goes by name; the highlight and the
  // selection have to outlast this, too.
  await page.run(() =>
    app.engine.moveDown(app.project.getProject()!, 'ownedElements', app.repository.get('Home')),
  )
  assert.deepEqual([await page.run(highlighted), await selected()], ['m', 'm'])
})

test('F2 leads to the name of the chosen element', async () => {
  await page.click(await rowOf('a'))
  await page.key('F2')
  // The typed text replaces the old name as a whole: a becomes Attic, not aAttic.
  await page.type('Attic')
  await page.key('Enter')
  assert.equal(await rows(), 'Untitled Home b C Attic Other Drawing')
})

test('nothing of the old project is selected in a new one', async () => {
  await page.click(await rowOf('a'))
  await page.run(() => void app.project.newProject())
  assert.equal(await selected(), '')
})

test('an element is dragged to another owner, never into itself, and undo brings it back', async () => {
  await page.carry([await rowOf('a'), await rowOf('Other')])
  // The element stays selected under its new owner.
  assert.deepEqual([await ownerOf('a'), await selected()], ['Other', 'a'])
  assert.equal(await rows(), 'Untitled Home b C Other a Drawing')
  await page.run(() => app.repository.undo())
  assert.deepEqual([await ownerOf('a'), await rows()], ['Home', 'Untitled Home b C a Other Drawing'])
  // Home holds b, so this drop would make Home a part of itself; its owner has to remain the
  // project.
  await page.carry([await rowOf('Home'), await rowOf('b')])
  assert.equal(await ownerOf('Home'), 'Untitled')
})

test('elements that move together into a folded owner, and back, have one row each', async () => {
  await page.run(() => {
    const [home, other] = ['Home', 'Other'].map(id => app.repository.get(id))
    // All moves belong to one edit, so a single undo below brings back the three elements
    // together. The loop walks Home's own list and reaches all of them only because that list
    // doesn't shrink under it.
    app.engine.edit('move all', builder => {
      for (const each of home.ownedElements) builder.fieldRelocate(each, 'ownedElements', home, other)
    })
  })
  assert.equal(await rows(), 'Untitled Home Other b C a Drawing')
  await page.run(() => {
    // Home is folded and its tree freshly rebuilt when undo returns the three elements. Each has
    // to get its row exactly once, neither left out because the owner was folded nor added twice
    // when it opens.
    app.modelExplorer.collapseAll()
    app.modelExplorer.rebuild()
    app.modelExplorer.expand(app.repository.get('Other'), true)
    app.repository.undo()
  })
  assert.equal(await rows(), 'Untitled Home b C a Other Drawing')
})

test('elements that come back together stand among those that stayed, as before', async () => {
  const before = await rows()
  await page.run(() => {
    const [home, other] = ['Home', 'Other'].map(each => app.repository.get(each))
    // C and b leave in the reverse of their order while a stays, so undo has to find the right
    // places: b, then C, both before a.
    const elements = ['C', 'b'].map(each => app.repository.get(each))
    app.engine.edit('move', builder => {
      for (const each of elements) builder.fieldRelocate(each, 'ownedElements', home, other)
    })
    app.repository.undo()
  })
  assert.equal(await rows(), before)
})

test('an element dragged onto a diagram is shown there, where the diagram takes it', async () => {
  // Describes each view on the diagram itself by the name of its element, its place and its
  // visibility; views inside others aren't listed.
  const views = () =>
    page.run(() =>
      app.diagrams
        .getCurrentDiagram()!
        .ownedViews.map((each: any) => [each.model.name, each.left, each.top, each.visible].join(' ')),
    )
  await page.carry([await rowOf('a'), { x: 400, y: 300 }])
  assert.deepEqual(await views(), ['a 200 286 true'])
  assert.equal(await selected(), 'a')
  // Drawing is the very diagram that is open. It takes no view of itself, so the view of a remains
  // the only one.
  await page.carry([await rowOf('Drawing'), { x: 500, y: 500 }])
  assert.equal((await views()).length, 1)
})

test('an element dropped where its view is hidden shows that view again', async () => {
  await page.carry([await rowOf('Home'), { x: 400, y: 300 }])
  await page.run(() => {
    const [home] = app.diagrams.getCurrentDiagram()!.ownedViews
    // Builds a hidden view of a inside the view of Home, straight through the repository rather
    // than by a gesture.
    const part = { model: app.repository.get('a'), visible: false, _parent: home }
    app.repository.bypassInsert(home, 'subViews', Object.assign(new type.SketchBoxView(), part))
    // The stored view is fetched by its id and made to count as one that may be hidden.
    app.repository.get(home.subViews.at(-1)!._id)!.canHide = () => true
  })
  // Ten pixels from the first drop, so the element lands on the view of Home.
  await page.carry([await rowOf('a'), { x: 410, y: 310 }])
  const shown = await page.run(() => {
    const { ownedViews } = app.diagrams.getCurrentDiagram()!
    return [ownedViews.length, ownedViews[0].subViews.at(-1)!.visible]
  })
  // There is still one view on the diagram, and the inner one is visible: no second view of a was
  // made.
  assert.deepEqual(shown, [1, true])
})

test('many new elements come in sorted, and the last one is selected', async () => {
  const added = await page.run(() => {
    const owner = app.repository.get('Other')
    const many = Array.from({ length: 150 }, (_, index) =>
      Object.assign(new type.SketchBox(), { name: `Many ${index}`, _parent: owner }),
    )
    app.engine.edit('add many', builder => {
      for (const each of many) {
        // Each element enters the repository first and then the list of its owner, all within one
        // edit.
        builder.insert(each)
        builder.fieldInsert(owner, 'ownedElements', each)
      }
    })
    // Compared in the same call, so the selection has to be there as soon as the edit returns.
    return app.selections.getSelected()!._id === many.at(-1)!._id
  })
  assert.equal(added, true)

  await page.click('.model-explorer input')
  await page.type('MANY')
  const found = await page.run(() => {
    const list: any = document.querySelector('.model-explorer [role="option"]')
    return [list.ariaSetSize, list.textContent]
  })
  // MANY finds the names whatever their case. Of the 150 hits the list counts 100, and the text of
  // an option runs name and owner together.
  assert.deepEqual(found, ['100', 'Many 0— Other'])
  await page.key('End') // stays in the field
  // Goes from the first hit, Many 0, to the second. Had End acted on the list, Enter wouldn't
  // choose Many 1.
  await page.key('ArrowDown')
  await page.key('Enter')
  assert.equal(await selected(), 'Many 1')
  // The tree may show the row later than the selection changes, so it is waited for.
  await page.until(() =>
    [...document.querySelectorAll('.model-explorer .tree-text')].some(each => each.textContent === 'Many 1'),
  )

  // Now an element in Home, which stands above Other, has a name that begins with the text
  // searched for. Enter still has to choose the exact match, Many 14.
  await page.run(() => app.engine.setProperty(app.repository.get('b'), 'name', 'Many 140'))
  await page.click('.model-explorer input')
  await page.key('Control+a')
  await page.type('Many 14')
  await page.key('Enter')
  assert.equal(await selected(), 'Many 14')
})

test('what the search finds can be copied and pasted into at once', async () => {
  const find = async (name: string) => {
    await page.click('.model-explorer [type=search]')
    // Marks what an earlier search left in the field, so that typing replaces it.
    await page.key('Control+a')
    await page.type(name)
    await page.key('Enter')
  }
  await find('C')
  // No click comes between the search and this key: after Enter it has to act on the element
  // found, not on the text of the field.
  await page.key('Control+c')
  await find('Other')
  await page.key('Control+v')
  await page.until(() => (app.repository.get('Other') as any).ownedElements[0]?.name === 'C')
})

test('menus come up by key, too, beside what has them', async () => {
  await page.click(await rowOf('b'))
  await page.key('Shift+F10')
  await page.choose('Delete From Model')
  await page.until(() => !app.repository.get('b'))
  await page.run(() => document.querySelector<HTMLElement>('.model-explorer .settings')!.focus())
  await page.key('Enter')
  // The menu belongs to the frame around the page and the button to the page, so each is looked
  // for and measured in its own document.
  await page.frame.until(() => document.querySelector('menu'))
  const [menu, button] = await Promise.all([
    page.frame.run(() => document.querySelector('menu')!.getBoundingClientRect().left),
    page.run(() => document.querySelector('.model-explorer .settings')!.getBoundingClientRect().left),
  ])
  assert.ok(Math.abs(menu - button) < 250, `${menu} ${button}`)
  // Closes the menu, so that it isn't still open in the next test.
  await page.frame.key('Escape')
})

test('a right click selects before the menu comes up; a double click on a diagram opens it', async () => {
  // The project starts with Drawing open; closing it first makes sure that the double click is
  // what opens it below.
  await page.run(() => app.diagrams.closeAll())
  await page.click(await rowOf('a'), { button: 'right' })
  // Read while the menu is still open, before anything is chosen from it.
  assert.equal(await selected(), 'a')
  await page.choose('Delete From Model')
  await page.until(() => !app.repository.get('a'))
  assert.equal(await rows(), 'Untitled Home b C Other Drawing')
  await page.click(await rowOf('Drawing'), { clickCount: 2 })
  assert.equal(await page.run(() => app.diagrams.getCurrentDiagram()?.name), 'Drawing')
  assert.deepEqual(page.errors, [])
})
