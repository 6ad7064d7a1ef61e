/*
 * Drives the running program in a page to test quick edits: the popup at a view, its buttons and
 * the neighbours they add. Tests draw with one-letter names, then either use real clicks and keys
 * or run commands directly through press, which describes the new views as text. The page, its
 * undo stack and the table of views are shared by all tests. That is why the hook after each test
 * closes the popup and undoes everything before the next one draws.
 */
import assert from 'node:assert/strict'
import { afterEach, test } from 'node:test'
import { startProgram } from '../support/driver.js'

const page = await startProgram()

/** Views of the open class diagram by a letter, only in this page. */
declare const views: Record<string, any>
// The functions given to page.run work in the page and cannot see variables of this module, so
// views are kept there under their letter. Undo does not clear this table: a test has to draw a
// letter before it uses it.
await page.run(() => void Object.assign(globalThis, { views: {} }))

afterEach(async () => {
  // Closing is tried again at each check, since one call may come too early to have an effect.
  await page.until(() => {
    app.quickedits.close() // not while it shakes
    return !document.querySelector('#quick-edit')
  })
  // Emptying the undo stack takes back all that the test drew, so names such as Class1 are free
  // again.
  await page.run(() => {
    while (app.repository._undoStack.size() > 0) app.repository.undo()
  })
  // Errors of the page are checked after each test, so they show up at the test that caused them.
  assert.deepEqual(page.errors, [])
})

/** Draws with a tool, in a box or from one view to another; the letter becomes the name. */
const draw = (letter: string, id: string, place: number[] | string, container = ''): Promise<void> =>
  page.run(
    (letter, id, place, container) => {
      // A string such as "AB" stands for an edge from view A to view B. It leaves the coordinates
      // undefined, and the ends come from the two views instead.
      const [x1, y1, x2, y2] = typeof place === 'string' ? [] : place
      // For a box this is false, and spreading false adds no options.
      const ends =
        typeof place === 'string' && app.quickedits.getEdgeViewOption(views[place[0]], views[place[1]])
      const diagram = app.diagrams.getCurrentDiagram()!
      // Without a container no view is found under the empty letter, so the new element goes to
      // the owner of the diagram.
      const parent = views[container]?.model ?? diagram._parent
      const options = { id, diagram, parent, x1, y1, x2, y2, ...ends }
      if (container) Object.assign(options, { containerView: views[container] })
      views[letter] = app.factory.createModelAndView(options)
      app.engine.setProperty(views[letter].model, 'name', letter)
    },
    letter,
    id,
    place,
    container,
  )

/** Runs commands of a view's quick edit, and tells what came onto the diagram. */
const press = (letter: string, ...commands: string[]): Promise<string[]> =>
  page.run(
    (letter, commands) => {
      const { ownedViews } = app.diagrams.getCurrentDiagram()!
      // New views are recognized by their position: everything after this count was added by the
      // commands. This needs new views to be appended at the end.
      const count = ownedViews.length
      for (const command of commands) app.quickedits.executeCommand({ id: '', command }, views[letter])
      // Views without a named model go by their class, so a UMLNoteView is called "UMLNote".
      const nameOf = (view: any) => view.model?.name || view.getClassName().slice(0, -'View'.length)
      return ownedViews.slice(count).map((view: any) => {
        // A node reads like "Class1 470,200", with left and top; an edge reads like
        // "UMLAssociation A→Class1 of A". A line without a model has no owner to tell.
        if (!(view instanceof type.EdgeView)) return `${nameOf(view)} ${view.left},${view.top}`
        const owner = view.model ? ` of ${(view.model._parent as any).name}` : ''
        return `${nameOf(view)} ${nameOf(view.tail)}→${nameOf(view.head)}${owner}`
      })
    },
    letter,
    commands,
  )

const open = (letter: string) => page.run(letter => app.quickedits.open(views[letter]), letter)

/** Does something that leads to another quick edit, and sees that it has this text; without one, that none comes. */
async function leads(action: Promise<void>, text = ''): Promise<void> {
  await action
  await page.until(text => {
    const [popup] = document.querySelectorAll<HTMLElement>('#quick-edit')
    // A popup already marked as seen does not count, so a stale one with the right text cannot
    // satisfy the next call. With an empty text, either no popup or a fresh one with an empty
    // field will do.
    if (popup?.dataset.seen || (popup?.querySelector<HTMLInputElement>('.main')?.value ?? '') !== text)
      return false
    if (popup) popup.dataset.seen = 'yes'
    return true
  }, text)
}

test('what is typed after a click on a button presses no button', async () => {
  await draw('A', 'UMLClass', [100, 100, 200, 180])
  await leads(open('A'), 'A')
  await page.click('#quick-edit-uml-add-note')
  // The string is typed by single characters, spaces included. Space and Enter would press a
  // button that still had the focus, and so add more notes.
  for (const key of 'a b c') await page.key(key)
  await page.key('Enter')
  const found = await page.run(() => [
    views.A.model.name,
    ...app.repository.findAll(each => each.getClassName() === 'UMLNoteView').map(({ text }) => text),
  ])
  assert.deepEqual(found, ['A', 'a b c'], 'it goes to what the button has added')
})

test('three presses add three neighbours side by side, and the next letters name the last one', async () => {
  await draw('A', 'UMLClass', [100, 100, 200, 180])
  await open('A')
  // The string only counts three clicks; its letters are not used.
  for (const _ of 'abc') await page.click('#quick-edit-uml-add-subclass')
  for (const letter of 'Cat') await page.key(letter)
  await page.key('Enter')
  const names = () =>
    app.repository.findAll(each => each.getClassName() === 'UMLClass').map(({ name }) => name)
  // The third subclass would be Class3, but the typed letters replace its whole name, and A keeps
  // its own.
  assert.deepEqual(await page.run(names), ['A', 'Class1', 'Class2', 'Cat'])
  const boxes = await page.run(() => {
    const ends: any[] = app.repository.getConnectedTailNodeViews(views.A, type.UMLGeneralizationView)
    return ends.map(({ left, top, width }) => ({ left, top, width }))
  })
  const [first, second] = boxes
  // The first subclass starts at the left of A and 70 below its bottom: 180 + 70 = 250. The second
  // follows in the same row with a gap of 10.
  assert.deepEqual([first.left, first.top], [100, 250])
  assert.deepEqual([second.left, second.top], [100 + first.width + 10, 250])
})

test('after a press, whatever changes a text is for what was added, until the user turns to the old text again', async () => {
  const text = () => page.run(() => (document.activeElement as HTMLInputElement).value)
  // Each case does one thing after the press and names the text that should be in the focused
  // field afterwards. The first three turn to the added class, whether by typing, deleting or
  // through an input method, which reports its keys as "Process". A click into the field or a move
  // of the cursor keeps A.
  const cases: [does: () => Promise<void>, named: string][] = [
    [() => page.type('New'), 'Class1'],
    [() => page.key('Backspace'), 'Class1'],
    [() => page.key('Process'), 'Class1'],
    [() => page.click('#quick-edit > .main'), 'A'],
    [() => page.key('End'), 'A'],
  ]
  for (const [does, named] of cases) {
    await draw('A', 'UMLClass', [100, 100, 200, 180])
    await open('A')
    await page.click('#quick-edit-uml-add-subclass')
    await does()
    // Undoing in the field brings back the text it began with, so "New" becomes "Class1" again and
    // the value tells which element the field belongs to.
    await page.key('Control+z')
    await page.key('Control+z')
    assert.equal(await text(), named)
    await page.key('Escape')
    // Each case has to start from an empty stack, as the next one draws A anew and expects its
    // subclass to be Class1 again.
    await page.run(() => {
      while (app.repository._undoStack.size() > 0) app.repository.undo()
    })
  }
})

test('neighbours are joined to the view, and go where the notation wants them', async () => {
  await draw('A', 'UMLClass', [300, 200, 400, 280])
  await draw('G', 'UMLAssociation', 'AA')
  await draw('Q', 'UMLPackage', [500, 500, 600, 580])
  await draw('P', 'UMLPort', [400, 240, 400, 240], 'A')
  // The commands run one after another on the same diagram, so their order matters. The three
  // classes share a column that starts at 400 + 70 = 470 and goes down in steps of 55: 200, 255,
  // 310. The containment has no model, so its text ends without an owner. The realization belongs
  // to PType, while the other lines of the port belong to P.
  const cases: [letter: string, command: string, node: string, edge: string][] = [
    ['A', 'add-composited-class', 'Class1 470,200', 'UMLAssociation A→Class1 of A'],
    ['A', 'add-aggregated-class', 'Class2 470,255', 'UMLAssociation A→Class2 of A'],
    ['A', 'add-composited-class', 'Class3 470,310', 'UMLAssociation A→Class3 of A'],
    ['Q', 'add-subpackage', 'Package1 500,650', 'UMLContainment Package1→Q'],
    ['Q', 'add-depending-package', 'Package1 500,400', 'UMLDependency Q→Package1 of Q'],
    ['P', 'add-provided-interface', 'Interface1 477,132', 'UMLInterfaceRealization P→Interface1 of PType'],
    ['P', 'add-required-interface', 'Interface2 477,64', 'UMLDependency P→Interface2 of P'],
    ['P', 'add-connected-part', 'Part1 310,276', 'UMLConnector P→Part1 of P'],
  ]
  const found = []
  // Each result is put behind its letter and command, so the whole list can be compared with the
  // cases and a failure shows which command went elsewhere.
  for (const [letter, command] of cases)
    found.push([letter, command, ...(await press(letter, `uml:${command}`))])
  assert.deepEqual(found, cases)
})

test('what the buttons of a quick edit add hides nothing, in whichever order they are pressed', async () => {
  const hidden = await page.run(() => {
    const { diagrams, factory, project, quickedits } = app
    const kinds = {
      UMLClass: 'UMLClassDiagram',
      UMLPackage: 'UMLPackageDiagram',
      UMLUseCase: 'UMLUseCaseDiagram',
      UMLNode: 'UMLDeploymentDiagram',
      UMLState: 'UMLStatechartDiagram',
      UMLAction: 'UMLActivityDiagram',
      UMLLifeline: 'UMLCommunicationDiagram',
    }
    return Object.entries(kinds).flatMap(([id, kind]) => {
      // The new diagram becomes the current one, which the next line relies on; each kind of
      // element gets an empty sheet.
      factory.createDiagram({ id: kind, parent: project.getProject() })
      const diagram = diagrams.getCurrentDiagram()!
      const place = { x1: 400, y1: 300, x2: 500, y2: 350 }
      const view = factory.createModelAndView({ id, diagram, parent: diagram._parent, ...place })
      const { components } = quickedits.quickedits.find(({ targets }) =>
        targets.includes(view.getClassName()),
      )!
      // Takes commands like "uml:add-subclass", but not those that add a compartment item, end in
      // "activity" or contain "internal" or "region". Components without a command fall back to an
      // empty string and drop out.
      const isAdding = ({ command = '' }) =>
        /:add-(?!compartment|.*(activity$|internal|region))/.test(command)
      // The list is run through twice, so in the second round every button finds the neighbours of
      // all the others in its way.
      for (const each of [...components, ...components].filter(isAdding))
        quickedits.executeCommand(each, view)
      // Left out are edges, labels that sit on an edge, views inside a container and the view that
      // stands for the diagram itself, since these may overlap others.
      const nodes = diagram.ownedViews.filter(
        (each: any) =>
          each instanceof type.NodeView &&
          !('hostEdge' in each || each.containerView || each.model === diagram),
      )
      const boxes = nodes.map((each: any) => each.getBoundingBox())
      // The comparisons are strict: a box that ends at 200 does not meet one that starts at 200.
      const meet = (a: any, b: any) => a.x1 < b.x2 && b.x1 < a.x2 && a.y1 < b.y2 && b.y1 < a.y2
      // Each box is compared with earlier ones, so a pair is reported once, under the later view.
      return nodes.flatMap((each: any, i) =>
        boxes.some((box, at) => at < i && meet(box, boxes[i]))
          ? `${id}: ${each.model?.name} ${each.getClassName()}`
          : [],
      )
    })
  })
  assert.deepEqual(hidden, [])
})

test('near the edge of the sheet, new neighbours stand beside their element instead of on it', async () => {
  // Uses a diagram of its own, so the corner of the sheet holds nothing but A and U.
  await page.run(
    () => void app.factory.createDiagram({ id: 'UMLClassDiagram', parent: app.project.getProject() }),
  )
  await draw('A', 'UMLClass', [40, 24, 160, 84])
  await draw('U', 'UMLUseCase', [24, 200, 124, 240])
  const found = [
    ...(await press('A', 'uml:add-superclass')),
    ...(await press('U', 'uml:add-associated-actor')),
  ]
  const nodes = found.filter(each => !each.includes('→'))
  // There are only 24 units above A and left of U. Class1 therefore stands to the right of A, at
  // 160 + 30 = 190, and Actor1 below U, at 240 + 30 = 270.
  assert.deepEqual(nodes, ['Class1 190,0', 'Actor1 0,270'])
})

test('neither lanes nor the texts of messages push new neighbours out of their row', async () => {
  const places = await page.run(() => {
    const { diagrams, factory, project, quickedits } = app
    const on = (kind: string, id: string, commands: string[], isInLane = false) => {
      factory.createDiagram({ id: kind, parent: project.getProject() })
      const diagram = diagrams.getCurrentDiagram()!
      const add = (id: string, [x1, y1, x2, y2]: number[], containerView?: any) =>
        factory.createModelAndView({ id, diagram, parent: diagram._parent, x1, y1, x2, y2, containerView })
      // The lane surrounds the action on all sides, so it overlaps every place where a neighbour
      // could go nearby.
      const lane = isInLane ? add('UMLActivityPartition', [200, 40, 600, 560]) : undefined
      const view = add(id, [300, 200, 400, 240], lane)
      // Counted after the lane and the view are drawn, so that neither appears among the added
      // ones.
      const count = diagram.ownedViews.length
      for (const command of commands)
        quickedits.executeCommand({ command: `uml:add-${command}` } as any, view)
      const added: any[] = diagram.ownedViews.slice(count)
      // Keeps the tops of nodes: edges have points, and texts of messages have a host edge.
      return added.filter(each => each.model && !each.points && !each.hostEdge).map(({ top }) => top)
    }
    const flows = ['initial-node', 'outgoing-control-flow', 'outgoing-control-flow']
    return [
      on('UMLActivityDiagram', 'UMLAction', flows),
      on('UMLActivityDiagram', 'UMLAction', flows, true),
      on('UMLCommunicationDiagram', 'UMLLifeline', ['forward-message', 'reverse-message', 'forward-message']),
    ]
  })
  // The element ends at 240, so the row below starts at 240 + 70 = 310, and the initial node goes
  // above at 100. The results with and without a lane have to be the same.
  assert.deepEqual(places, [
    [100, 310, 310],
    [100, 310, 310],
    [310, 310, 310],
  ])
})

test('what follows an action stays in its lane, which grows along', async () => {
  const strayed = await page.run(() => {
    const { diagrams, factory, project, quickedits } = app
    const commands = ['outgoing-control-flow', 'incoming-object-flow', 'initial-node', 'final-node']
    const branches = ['decision', 'merge', 'activity-fork', 'activity-join']
    // Every command is tried in vertical and in horizontal lanes, each time on a new diagram.
    return [true, false].flatMap(isVertical =>
      [...commands, ...branches].flatMap(command => {
        factory.createDiagram({ id: 'UMLActivityDiagram', parent: project.getProject() })
        const diagram = diagrams.getCurrentDiagram()!
        const add = (id: string, [x1, y1, x2, y2]: number[], more = {}) =>
          factory.createModelAndView({ id, diagram, parent: diagram._parent, x1, y1, x2, y2, ...more })
        // Three lanes of 160 lie side by side, or one below the other, so a neighbour that leaves
        // the middle one would stand in another lane or outside.
        const lanes = [40, 200, 360].map(at =>
          add('UMLActivityPartition', isVertical ? [at, 40, at + 160, 300] : [40, at, 460, at + 160], {
            'view-init': { isVertical },
          }),
        )
        // The action lies within the middle lane, from 200 to 360, in both directions.
        const view = add('UMLAction', isVertical ? [230, 90, 330, 130] : [80, 250, 180, 290])
        const count = diagram.ownedViews.length
        for (const _ of 'ab') quickedits.executeCommand({ command: `uml:add-${command}` } as any, view)
        // The borders are read after the commands, because the lane may have grown by then;
        // earlier values would report nodes it has made room for.
        const { left, top, right, bottom } = lanes[1]
        const added: any[] = diagram.ownedViews
          .slice(count)
          .filter((each: any) => !each.points && !each.hostEdge)
        return added
          .filter(each => each.left < left || each.top < top || each.right > right || each.bottom > bottom)
          .map(({ model }) => `${command} ${isVertical}: ${model.name}`)
      }),
    )
  })
  assert.deepEqual(strayed, [])
})

test('a new use case comes into the system of the others, which grows for it; actors stay outside', async () => {
  const found = await page.run(() => {
    const { diagrams, factory, project, quickedits, repository } = app
    factory.createDiagram({ id: 'UMLUseCaseDiagram', parent: project.getProject() })
    const diagram = diagrams.getCurrentDiagram()!
    const add = (id: string, x1: number, y1: number, x2: number, y2: number) =>
      factory.createModelAndView({ id, diagram, parent: diagram._parent, x1, y1, x2, y2 })
    const system = add('UMLUseCaseSubject', 256, 40, 456, 216)
    const actor = add('UMLActor', 80, 80, 128, 150)
    const useCase = add('UMLUseCase', 288, 80, 400, 120)
    add('UMLUseCase', 430, 60, 530, 100) // it sticks out
    // The association makes the use case inside the system a neighbour of the actor, beside which
    // the new ones are to be placed.
    const ends = quickedits.getEdgeViewOption(actor, useCase)
    factory.createModelAndView({ id: 'UMLAssociation', diagram, parent: diagram._parent, ...ends })
    const press = (command: string, view: any) => quickedits.executeCommand({ command } as any, view)
    for (const _ of 'abc') press('uml:add-associated-usecase', actor)
    press('uml:add-associated-actor', useCase)
    // Read after all the presses, so the system is measured at the size it has grown to.
    const { left, top, right, bottom } = system
    const isIn = (each: any) =>
      each.left > left && each.top > top && each.right < right && each.bottom < bottom
    // The last instances are the ones just added; the use cases drawn above come before them and
    // are not judged.
    const added = (kind: string, count: number) => repository.getInstancesOf(kind).slice(-count).map(isIn)
    // The system contains no views even though use cases lie inside it: being inside is a matter
    // of place here, not of ownership.
    return [added('UMLUseCaseView', 3), added('UMLActorView', 1), system.containedViews.length]
  })
  assert.deepEqual(found, [[true, true, true], [false], 0])
})

test('neighbours have room for names of four words', async () => {
  await draw('A', 'UMLPackage', [300, 200, 400, 280])
  const hidden = await page.run(() => {
    const { diagrams, engine, quickedits } = app
    const packages = () =>
      diagrams.getCurrentDiagram()!.ownedViews.filter(each => each instanceof type.UMLPackageView)
    for (const side of ['dependant', 'depending', 'dependant', 'sub', 'sub']) {
      // Builds "uml:add-subpackage" without a hyphen before "package", but
      // "uml:add-dependant-package" with one.
      const command = `uml:add-${side}${side === 'sub' ? '' : '-'}package`
      quickedits.executeCommand({ command } as any, views.A)
      // Each package gets its long name before the next is added, so later ones have to keep clear
      // of the wider boxes. A is counted too, so the first name ends in 2.
      engine.setProperty(packages().at(-1)!.model!, 'name', `Northern Garden Order ${packages().length}`)
    }
    const boxes = packages().map(each => each.getBoundingBox())
    const meet = (a: any, b: any) => a.x1 < b.x2 && b.x1 < a.x2 && a.y1 < b.y2 && b.y1 < a.y2
    return boxes.flatMap((box, at) => (boxes.some((each, i) => i < at && meet(each, box)) ? at : []))
  })
  assert.deepEqual(hidden, [])
})

test('the name of an actor grows away from its use case, and undo leads back', async () => {
  await draw('A', 'UMLUseCase', [300, 200, 400, 280])
  const places = await page.run(() => {
    const { engine, quickedits, repository } = app
    quickedits.executeCommand({ command: 'uml:add-associated-actor' } as any, views.A)
    const actor = repository.getInstancesOf('UMLActorView').at(-1)
    // Left and right together tell in which direction the view has grown.
    const place = () => [actor.left, actor.getRight()]
    const before = place()
    engine.setProperty(actor.model, 'name', 'Librarian of the Evening')
    const named = place()
    repository.undo()
    return [before, named, place()]
  })
  const [before, named, undone] = places
  assert.ok(named[0] < before[0])
  // The right side stays and the left one moves, so the name does not run towards the use case. A
  // single undo has to restore both.
  assert.equal(named[1], before[1])
  assert.deepEqual(undone, before)
})

test('no new neighbour covers a line between others', async () => {
  await draw('A', 'UMLClass', [300, 200, 400, 280])
  const covered = await page.run(() => {
    // Subclasses and associated classes are mixed so that lines run in more than one direction
    // from A.
    for (const kind of ['subclass', 'subclass', 'subclass', 'associated-class', 'associated-class'])
      app.quickedits.executeCommand({ command: `uml:add-${kind}` } as any, views.A)
    const { canvas, diagram } = app.diagrams.getEditor()
    const edges: any[] = diagram!.ownedViews.filter(each => each instanceof type.EdgeView)
    const nodes = diagram!.ownedViews.filter(each => each instanceof type.UMLClassView)
    return edges.flatMap(edge =>
      nodes
        .filter(each => each !== edge.tail && each !== edge.head)
        .filter(each => edge.overlapRect(canvas, each.getBoundingBox()))
        .map(({ model }) => (model as any).name),
    )
  })
  assert.deepEqual(covered, [])
})

test('notes and constraints stand beside the name of a line', async () => {
  await draw('A', 'UMLClass', [300, 200, 400, 280])
  await draw('G', 'UMLAssociation', 'AA')
  // The place beside the label is asked for before anything is added, as the first note is
  // expected exactly there.
  const label = await page.run(() => app.quickedits.getRightPosition(views.G.nameLabel.getBoundingBox(), []))
  // The three commands give a node and a line each; the last line is not needed and is dropped.
  const [note, link, constraint, tie, second] = await press(
    'G',
    ...['note', 'constraint', 'constraint'].map(each => `uml:add-${each}`),
  )
  assert.deepEqual([note, link], [`UMLNote ${label.x1},${label.y1}`, 'UMLNoteLink G→UMLNote'])
  // Reads the left coordinate out of the text, such as 470 from "Class1 470,200".
  const [left, beside] = [constraint, second].map(each => Number(/ (\d+),/.exec(each)![1]))
  assert(beside + 50 < left, 'below the first constraint it would lie on the line')
  assert.equal(tie, 'UMLConstraintLink Constraint1→G')
  await page.run(() => {
    const diagram = app.diagrams.getCurrentDiagram()!
    // This line ends on another line instead of on a node, and adding a note to A has to cope with
    // such a neighbour.
    const ends = app.quickedits.getEdgeViewOption(views.A, views.G)
    app.factory.createModelAndView({ id: 'NoteLink', diagram, parent: diagram._parent, ...ends })
  })
  assert.match((await press('A', 'uml:add-note'))[0], /^UMLNote /, 'also where a line is tied to the view')
})

test('the next item is edited after one was added, moved or deleted', async () => {
  const attributes = () => page.run(() => views.A.model.attributes.map((each: any) => each.name).join(' '))
  // Within this test press clicks a button for the current item and hides the function of the same
  // name above.
  const press = (name: string) => page.click(`#quick-edit-uml-${name}-compartment-item`)
  await draw('A', 'UMLClass', [300, 200, 400, 280])
  // Items are added and edited even while the view does not show its attributes.
  await page.run(() => app.engine.setProperty(views.A, 'suppressAttributes', true))
  await leads(open('A'), 'A')
  for (const name of ['a', 'b', 'c']) {
    // Control+Enter first takes over the typed name and then adds the next item. It is Attribute1
    // every time, because the one before has been renamed by then.
    await leads(page.key('Control+Enter'), 'Attribute1')
    await page.type(name)
  }
  const hints = () =>
    [...document.querySelectorAll<HTMLElement>('.quick-edit-button')].map(({ title }) => title)
  assert.deepEqual(
    await page.run(hints),
    ['Add (Ctrl+Enter)', 'Delete', 'Move Up (Ctrl+↑)', 'Move Down (Ctrl+↓)'],
    'only keys that work',
  )
  // From "a b c" this gives "a c b". The two moves up that follow give "c a b" and then change
  // nothing, as c is already first; the move down leads back to "a c b". The editor has to reopen
  // on c each time.
  await leads(press('move-up'), 'c')
  assert.equal(await attributes(), 'a c b')
  await leads(press('move-up'), 'c')
  await leads(press('move-up'), 'c')
  await leads(press('move-down'), 'c')
  assert.equal(await attributes(), 'a c b')

  await leads(page.key('ArrowDown'), 'b')
  assert.equal(await page.run(() => String(getSelection())), 'b', 'ready to be typed over')
  // b is the last item, so deleting it leads back to c. Further down, deleting a leads on to c,
  // and once c is gone as well no editor opens.
  await leads(press('delete'), 'c')
  await leads(page.key('ArrowUp'), 'a')
  await leads(page.key('ArrowUp'), 'A')
  await leads(page.key('ArrowDown'), 'a')
  await leads(press('delete'), 'c')
  await leads(press('delete'))
  assert.equal(await attributes(), '')
})

/**
 * Turns a place on the canvas into one on the page by adding the corner of the canvas, since the
 * mouse works with page coordinates.
 */
const placeOf = (x: number, y: number) =>
  page.run(
    (x, y) => {
      const { left, top } = document.getElementById('diagram-canvas')!.getBoundingClientRect()
      return { x: left + x, y: top + y }
    },
    x,
    y,
  )

test('typed lines change the element, and stay in the field when they are refused', async () => {
  await draw('A', 'UMLClass', [300, 200, 400, 280])
  await leads(open('A'), 'A')
  // One line sets two fields: the part in brackets becomes the stereotype and the rest the name.
  await page.type('<< entity >> Customer')
  await leads(page.key('Control+Enter'), 'Attribute1')
  // This line is refused, so the attribute keeps the name Attribute1 while the field still holds
  // what was typed.
  await page.type('size: Integer[0..n]')
  await page.key('Enter')
  const found = await page.run(() => {
    const { name, stereotype, attributes } = views.A.model
    return [
      name,
      stereotype,
      attributes[0].name,
      document.querySelector<HTMLInputElement>('#quick-edit > .main')!.value,
    ]
  })
  assert.deepEqual(found, ['Customer', 'entity', 'Attribute1', 'size: Integer[0..n]'])

  // The refusal shakes the popup, and it does not close while it shakes. Waiting makes sure that
  // the drags meet a popup that could close.
  const isStill = () => !document.querySelector('#quick-edit')!.getAnimations().length
  for (const _ of ['first', 'second']) {
    await page.until(isStill)
    // The drag runs over an empty part of the sheet, away from A, which ends at 400 and 280.
    await page.drag([await placeOf(500, 400), await placeOf(600, 500)])
  }
  assert.equal(
    await page.run(() => document.querySelector<HTMLInputElement>('#quick-edit > .main')!.value),
    'size: Integer[0..n]',
    'whatever the user does meanwhile',
  )
})

test('each end of an association takes qualifiers', async () => {
  await draw('A', 'UMLClass', [100, 100, 200, 180])
  await draw('B', 'UMLClass', [500, 100, 600, 180])
  await draw('G', 'UMLAssociation', 'AB')
  // The number is an index into the points of the line: 0 is the point at the first end, and -1
  // the last point.
  for (const [end, other] of [
    ['end1', 0],
    ['end2', -1],
  ] as const) {
    // No text is given, so an editor with an empty field fits. The click that follows needs it to
    // be open.
    await leads(
      page.run(end => {
        const { x, y } = views.G.points.points.at(end)
        app.quickedits.open(views.G, x, y)
      }, other),
    )
    await leads(page.click(`#quick-edit-uml-add-qualifier-${end}`), 'Qualifier1')
    // The first qualifier keeps its given name, so the second is numbered 2.
    await leads(page.key('Control+Enter'), 'Qualifier2')
    assert.equal(await page.run(end => views.G.model[end].qualifiers.length, end), 2)
  }
})
