/*
 * Checks in the running program that frames, classes and subjects grow with what is put into them
 * and otherwise keep their size. Before each test a communication diagram is opened and a lifeline
 * A is drawn in its frame; tests for other holders open a diagram of their own after that. Sizes
 * are read before and after an edit, and where undo is checked, the growth has to vanish together
 * with the element or name that caused it.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { startProgram } from '../../support/driver.js'
import { drawOn } from '../../support/page-drawing.js'

const page = await startProgram()

declare const draw: (id: string, name: string, place: number[], container?: string) => void
declare const view: (name: string) => any
/** Whether the frame holds the view, and where its right side lies. */
declare const look: (name: string) => [isHeld: boolean, right: number]

beforeEach(async () => {
  await drawOn(page, 'UMLCommunicationDiagram')
  await page.run(() => {
    const look = (name: string) => {
      // The frame is the first view of the diagram. Held means strictly inside: a view that
      // touches the frame's border does not count.
      const frame = app.diagrams.getCurrentDiagram()!.ownedViews[0] as any
      const { left, top, right, bottom } = view(name)
      return [
        frame.left < left && frame.top < top && right < frame.right && bottom < frame.bottom,
        frame.right,
      ]
    }
    Object.assign(globalThis, { look })
    draw('UMLLifeline', 'A', [560, 200, 660, 230])
  })
})

test('a frame grows with what a quick edit adds in it, and with the name of that, each time in the same step', async () => {
  const found = await page.run(() => {
    const { engine, quickedits, repository } = app
    const start = look('A')[1]
    quickedits.executeCommand({ command: 'uml:add-connected-lifeline' } as any, view('A'))
    const [isHeld, right] = look('Lifeline1')
    engine.setProperty(view('Lifeline1').model, 'name', 'Librarian of the Long Evening')
    const [isNamedHeld] = look('Librarian of the Long Evening')
    repository.undo()
    // After the rename is undone the frame must be exactly as wide as it was when the lifeline was
    // added. The two undos that follow take away the connector and then the lifeline, and with the
    // latter the frame returns to its first width.
    const unnamed = look('Lifeline1')[1]
    repository.undo() // the connector
    repository.undo()
    return [isHeld, isNamedHeld, unnamed === right, look('A')[1] === start]
  })
  assert.deepEqual(found, [true, true, true, true])
})

test('a frame stays as it is when something is dragged out of it, or added to what lies outside', async () => {
  const found = await page.run(() => {
    const { diagrams, engine, quickedits } = app
    const start = look('A')[1]
    // The frame must not follow the lifeline. The rename and the added lifeline come afterwards,
    // so they act on something that is already outside.
    engine.moveViews(diagrams.getEditor(), [view('A')], 100, 0)
    engine.setProperty(view('A').model, 'name', 'Outside with a Long Name')
    quickedits.executeCommand(
      { command: 'uml:add-connected-lifeline' } as any,
      view('Outside with a Long Name'),
    )
    return look('Lifeline1')[1] === start
  })
  assert.equal(found, true)
})

test('a container stays as it is when something is drawn on its border, beginning outside', async () => {
  await drawOn(page, 'WFWireframeDiagram')
  const found = await page.run(() => {
    draw('WFPanel', 'Page', [120, 128, 560, 416])
    // The tabs reach from 96 to 130 and the panel starts at 128, so they overlap by 2. The panel
    // counts them as contained but must not move its top up to 96.
    draw('WFTabList', 'Tabs', [120, 96, 320, 130], 'Page')
    const { top, containedViews } = view('Page')
    return [top, containedViews.length]
  })
  assert.deepEqual(found, [128, 1])
})

test('a class grows with its parts, and its texts leave these room', async () => {
  await drawOn(page, 'UMLCompositeStructureDiagram')
  const found = await page.run(() => {
    const { engine, quickedits, repository } = app
    draw('UMLClass', 'Whole', [100, 100, 180, 140])
    const height = view('Whole').height
    for (const name of ['Engine of the Long Train', 'Wagon for the Mail'])
      for (const _ of 'ab') {
        quickedits.executeCommand({ command: 'uml:add-part' } as any, view('Whole'))
        // Every new part is found as Part1, because the one before it has been renamed by then and
        // that name is free again.
        engine.setProperty(view('Part1').model, 'name', `${name} ${_}`)
      }
    const whole = view('Whole')
    // A part must be strictly inside the class at the left, right and bottom. At the top the
    // measure is the end of the attributes, which a part may touch but not cross.
    const free = whole.containedViews.map((part: any) => [
      whole.left < part.left && part.right < whole.right && part.bottom < whole.bottom,
      whole.attributeCompartment.bottom <= part.top,
    ])
    // Undoes until the last part is gone and not a step further. The height must be back at that
    // moment, so the growth cannot be a step of its own.
    while (view('Whole').containedViews.length > 0) repository.undo()
    return [free, view('Whole').height === height]
  })
  assert.deepEqual(found, [Array.from({ length: 4 }, () => [true, true]), true])
})

test('the parts of a class stay in line, go down only when its texts reach them, and never leave it', async () => {
  await drawOn(page, 'UMLCompositeStructureDiagram')
  const found = await page.run(() => {
    const { factory, project, repository } = app
    draw('UMLClass', 'Whole', [96, 96, 480, 448])
    // The whole project is kept as text before any part is drawn, so the comparison at the end
    // also notices leftovers that no position would show.
    const start = repository.writeObject(project.getProject())
    // Three parts in a row with their tops at 184, and 20 between them. The fourth, further down
    // at 392, shows whether parts are pushed before anything reaches them.
    for (const i of [0, 1, 2]) draw('UMLPart', `P${i}`, [112 + 100 * i, 184, 192 + 100 * i, 224], 'Whole')
    draw('UMLPart', 'Far', [112, 392, 192, 432], 'Whole')
    const look = () => {
      const { attributeCompartment, containedViews, bottom } = view('Whole')
      // The parts come in the order they were drawn: the first sets the level, the last is Far,
      // and those in between must share the first one's top.
      const [first, ...others] = containedViews.map((part: any) => part.top)
      const far = others.pop()
      const isClear = attributeCompartment.bottom <= first && containedViews[0].bottom < far
      const isLevel = others.every((each: number) => each === first)
      return [isLevel, isClear, containedViews.at(-1).bottom < bottom, far]
    }
    const seen = [look()]
    // Attributes are added in two rounds, 9 and then 12 more. After the first Far must still be at
    // 392; after all 21 the row above has come down far enough to push it.
    for (const count of [9, 12]) {
      for (let i = 0; i < count; i++)
        factory.createModel({ id: 'UMLAttribute', parent: view('Whole').model, field: 'attributes' })
      seen.push(look())
    }
    // Taking the number out of the third result leaves its three truth values for the comparison.
    // The exact place depends on the height of the texts, so it just has to be lower than 392.
    const isLower = Number(seen[2].pop()) > 392
    while (view('Whole').containedViews.length > 0) repository.undo()
    return [...seen, isLower, repository.writeObject(project.getProject()) === start]
  })
  const isFine = [true, true, true]
  assert.deepEqual(found, [[...isFine, 392], [...isFine, 392], isFine, true, true])
})

test('the subject of use cases grows with those that are added in it, and actors stand outside', async () => {
  await drawOn(page, 'UMLUseCaseDiagram')
  const found = await page.run(() => {
    const { engine, quickedits } = app
    draw('UMLUseCaseSubject', 'Library', [200, 100, 400, 250])
    draw('UMLUseCase', 'Lend', [220, 150, 300, 180])
    for (const command of ['included-usecase', 'included-usecase', 'associated-actor'])
      quickedits.executeCommand({ command: `uml:add-${command}` } as any, view('Lend'))
    engine.setProperty(view('UseCase2').model, 'name', 'Send a Reminder to the Reader')
    const [library, second, actor] = ['Library', 'Send a Reminder to the Reader', 'Actor1'].map(view)
    const holds = second.right < library.right && second.bottom < library.bottom
    // Above or to the left both count as outside. The actor has to clear the subject completely,
    // also after the longer name has widened it.
    return [holds, actor.right < library.left || actor.bottom < library.top]
  })
  assert.deepEqual(found, [true, true])
})

test('the rows of a timing diagram keep their height when they get more', async () => {
  await drawOn(page, 'UMLTimingDiagram')
  const heights = await page.run(() => {
    const diagram = app.diagrams.getCurrentDiagram()!
    // Filters the diagram anew on each call, as views are added between the calls. The result is a
    // separate list, so the loop over the states is not disturbed by the segments it adds.
    const of = (kind: string): any[] => diagram.ownedViews.filter(each => each.getClassName() === kind)
    const [frame] = diagram.ownedViews
    const options = { id: 'UMLLifeline', diagram, parent: diagram._parent, tailView: frame, x1: 100, y1: 80 }
    const lifeline = app.factory.createModelAndView(options)
    const press = (command: string, view: any) =>
      app.quickedits.executeCommand({ command: `uml:create-${command}` } as any, view)
    press('state-condition-for-lifeline', lifeline)
    press('state-condition-for-lifeline', lifeline)
    for (const state of of('UMLTimingStateView')) press('time-segment', state)
    // A difference of 0 means that a row is no higher than its minimum. Two zeros also confirm
    // that both states are there.
    return of('UMLTimingStateView').map(({ height, minHeight }) => height - minHeight)
  })
  assert.deepEqual(heights, [0, 0])
})
