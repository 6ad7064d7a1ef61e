/*
 * Checks in the running program that boxes added by quick edit buttons make room when names or
 * contents grow, and that lines and lanes are respected. Each test opens a diagram with drawOnNew,
 * which also puts the helpers press, rename and findHidden on the page's global object. Edits then
 * go through the engine, the factory or the quick edit commands, and the resulting positions are
 * handed back for comparison. The undo checks expect such a shift to belong to the step that
 * caused it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../../support/driver.js'
import { drawOn } from '../../support/page-drawing.js'

const page = await startProgram()

declare const draw: (id: string, name: string, place: number[]) => void
declare const view: (name: string) => any
/** Presses buttons of a quick edit. */
declare const press: (name: string, ...buttons: string[]) => void
declare const rename: (name: string, to: string) => void
/** Pairs of boxes that lie on one another. */
declare const findHidden: () => string[]

/**
 * The helpers are assigned to globalThis because later calls of page.run are separate functions
 * and could not see local constants of this one.
 */
async function drawOnNew(kind: string): Promise<void> {
  await drawOn(page, kind)
  await page.run(() => {
    const press = (name: string, ...buttons: string[]) => {
      for (const button of buttons)
        app.quickedits.executeCommand({ command: `uml:add-${button}` } as any, view(name))
    }
    const rename = (name: string, to: string) => app.engine.setProperty(view(name).model, 'name', to)
    const findHidden = () => {
      const boxes: any[] = app.diagrams
        .getCurrentDiagram()!
        .ownedViews.filter(each => each instanceof type.NodeView)
      // Boxes that merely touch do not count. With a ending at x 200 and b starting there, 200 <
      // 200 is false.
      const meet = (a: any, b: any) =>
        a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom
      // Compares each box with those after it, so a pair is reported once and no box is compared
      // with itself.
      return boxes.flatMap((a, i) =>
        boxes.slice(i + 1).flatMap(b => (meet(a, b) ? `${a.model.name} ${b.model.name}` : [])),
      )
    }
    Object.assign(globalThis, { press, rename, findHidden })
  })
}

test('boxes that buttons have added give way to longer names, in the same step of undo', async () => {
  await drawOnNew('UMLActivityDiagram')
  const found = await page.run(() => {
    draw('UMLAction', 'Go', [300, 200, 360, 240])
    press('Go', 'outgoing-control-flow', 'outgoing-control-flow', 'decision', 'merge')
    const left = () => view('Action2').left
    const before = left()
    rename('Action1', 'Brass Garden Order Quiet')
    const after = left()
    // A single undo must take back both the name and the shift of Action2 that followed from it.
    app.repository.undo()
    const undone = left()
    // Renames all six actions out of numerical order, so making room must not depend on the boxes
    // growing one after the other as they are numbered.
    for (const i of [1, 4, 3, 6, 5, 2]) rename(`Action${i}`, `Northern Winter Order ${i}`)
    return [after > before, undone === before, findHidden()]
  })
  assert.deepEqual(found, [true, true, []])
})

test('a class that gets attributes covers none of its subclasses, and moves none that the user has placed', async () => {
  await drawOnNew('UMLClassDiagram')
  const found = await page.run(() => {
    const { diagrams, engine } = app
    draw('UMLClass', 'Top', [300, 200, 400, 240])
    press('Top', 'subclass', 'subclass', 'superclass')
    // This move stands for a placement by the user, after which the view must keep its top while
    // its unmoved sister may be pushed away.
    engine.moveViews(diagrams.getEditor(), [view('Class2')], 300, 0)
    // The superclass stands above its subclass, so its bottom is what must hold still. When it
    // gets attributes of its own it can gain height upwards, away from the class below.
    const [placed, superclass] = [view('Class2').top, view('Class3').bottom]
    const addAttribute = (name: string) =>
      app.factory.createModel({ id: 'UMLAttribute', parent: view(name).model, field: 'attributes' })
    for (const name of [...Array(8).fill('Top'), ...Array(4).fill('Class3')]) addAttribute(name)
    return [findHidden(), view('Class2').top === placed, view('Class3').bottom === superclass]
  })
  assert.deepEqual(found, [[], true, true])
})

test('a lifeline with a longer name keeps its line, and one that is new covers no other', async () => {
  await drawOnNew('UMLSequenceDiagram')
  const found = await page.run(() => {
    draw('UMLLifeline', 'A', [100, 60, 190, 300])
    draw('UMLLifeline', 'B', [230, 60, 320, 300])
    press('A', 'self-message')
    press('B', 'self-message', 'message-lifeline')
    // The line runs down the middle of the lifeline: (100 + 190) / 2 = 145 and (230 + 320) / 2 =
    // 275. A longer name has to widen the box around that line for these numbers to stay.
    const lines = () => ['A', 'B'].map(name => view(name).linePart.left)
    const before = lines()
    rename('A', 'Brass Garden Order Quiet')
    rename('B', 'Northern Winter Order')
    const [a, b] = ['Brass Garden Order Quiet', 'Northern Winter Order'].map(view)
    const kept = [a, b].map(({ linePart }) => linePart.left)
    rename('Lifeline1', 'Somebody else with a long name')
    const isBeside = view('Somebody else with a long name').left >= b.right
    // Three renames, three undos: any extra step recorded for a shift would leave the lines or
    // names in an intermediate state.
    app.repository.undo()
    app.repository.undo()
    app.repository.undo()
    return [before, kept, lines(), isBeside]
  })
  assert.deepEqual(found, [[145, 275], [145, 275], [145, 275], true])
})

test('a shape gets room for a new name, but one from an older file keeps its size', async () => {
  const kinds = [
    ['FCFlowchartDiagram', 'FCConnector'],
    ['BPMNDiagram', 'BPMNSubProcess'],
    ['AWSDiagram', 'AWSCallout'],
  ]
  for (const [diagram, kind] of kinds) {
    await drawOnNew(diagram)
    const found = await page.run(kind => {
      draw(kind, 'Go', [100, 100, 140, 130])
      rename('Go', 'Brass Garden Order Quiet')
      const shape = view('Brass Garden Order Quiet')
      const hasRoom = () => shape.height >= shape.getRoomForName()[1]
      const named = hasRoom()
      // Sets the size directly on the view and not through the engine, as if it had been read with
      // that size. Repainting must not enlarge it, so hasRoom is expected to be false afterwards.
      Object.assign(shape, { width: 10, height: 10 })
      for (let i = 0; i < 3; i++) app.diagrams.repaint()
      return [named, hasRoom()]
    }, kind)
    assert.deepEqual(found, [true, false], kind)
  }
})

test('lines to what buttons add end at the borders, and those of a tree share their arrow at right angles', async () => {
  const endsAt = (kind: string, name: string, button: string, style: number) =>
    page.run(
      (kind, name, button, style) => {
        app.preferences.set('view.lineStyle', style)
        draw(kind, name, [264, 376, 416, 424])
        const add = (beside: any) => app.quickedits.executeCommand({ command: button } as any, beside)
        const { ownedViews } = app.diagrams.getCurrentDiagram()!
        for (let i = 0; i < 5; i++) add(view(name))
        // Nodes are told from edges by their width. The first three are picked before the next
        // line adds more, so the second level hangs on the first.
        const inner = ownedViews.filter((each: any) => each.width && each !== view(name)).slice(0, 3)
        if (kind === 'MMNode') for (const each of inner) for (let i = 0; i < 3; i++) add(each)
        app.preferences.set('view.lineStyle', 1)
        // Looks at the last point of each line, which is the one at its head. It reports every end
        // at the drawn box, and elsewhere those that lie more than 2 inside the box they should
        // stop at.
        return ownedViews.flatMap(({ head, points }: any) => {
          if (!points) return []
          const { x, y } = points.points.at(-1)
          const isInside = x > head.left + 2 && x < head.right - 2 && y > head.top + 2 && y < head.bottom - 2
          return head === view(name) || isInside ? [`${x},${y}${isInside ? ' inside' : ''}`] : []
        })
      },
      kind,
      name,
      button,
      style,
    )
  await drawOnNew('UMLClassDiagram')
  const ends = await endsAt('UMLClass', 'Top', 'uml:add-subclass', 0)
  // The box reaches down to y 424, so an end such as 340,424 is on its bottom border. The ends
  // that are not there must exist and share one point, which is the common arrow at the side.
  const atSide = ends.filter(each => !each.endsWith(',424'))
  assert.equal(ends.length, 5)
  assert.equal(new Set(atSide).size, 1, `${ends}`)
  await drawOnNew('MMMindmapDiagram')
  const ideas = await endsAt('MMNode', 'Idea', 'mindmap:add-node-right', 1)
  assert.deepEqual(
    ideas.filter(each => each.includes('inside')),
    [],
  )
})

test('what buttons have added in a lane stays behind the border where that begins, however long its name becomes', async () => {
  const drawLanes = async (isVertical: boolean, other: number[], own: number[], check: number[]) => {
    await drawOnNew('UMLActivityDiagram')
    await page.run(
      (isVertical, other, own, check) => {
        draw('UMLActivityPartition', 'Shop', other)
        draw('UMLActivityPartition', 'Stock', own)
        for (const lane of ['Shop', 'Stock']) app.engine.setProperty(view(lane), 'isVertical', isVertical)
        draw('UMLAction', 'Check', check)
      },
      ...([isVertical, other, own, check] as const),
    )
  }
  await drawLanes(true, [40, 40, 280, 560], [280, 40, 520, 560], [400, 140, 488, 180])
  const upright = await page.run(() => {
    press('Check', 'decision')
    rename('Action1', 'Reject with an error message')
    // The actions lie on their lanes by design, so pairs that name a lane are left out. The
    // expected left of 290 is 10 past the border at 280, where the lane Stock begins.
    return [view('Reject with an error message').left, findHidden().filter(each => !/Shop|Stock/.test(each))]
  })
  assert.deepEqual(upright, [290, []])

  await drawLanes(false, [40, 40, 900, 340], [40, 340, 900, 640], [400, 520, 488, 560])
  const level = await page.run(() => {
    press('Check', 'merge')
    const { top, height } = view('Action1')
    // With word wrap the long name makes the box higher instead of wider, which is what puts the
    // upper border of a level lane to the test.
    app.engine.setProperty(view('Action1'), 'wordWrap', true)
    const name = 'Ask each of them once more what they want'
    rename('Action1', name)
    // The lane begins at 340, and the box must stop at 350. The second value shows that the box
    // grew by more than the space it had above it. From a top of 380, for instance, it would have
    // to grow by more than 30.
    return [view(name).top, view(name).height - height > top - 350]
  })
  assert.deepEqual(level, [350, true])
})
