/*
 * Opens diagrams with use cases, actors and system boundaries and reads back their boxes, their
 * painted paths and the views found at a point. Elements and views are made first, then opened
 * together; later reads go through live, and a change of the model is followed by settle before
 * the result counts.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { boxOf, canvas, open, painted, project, settle, shaded } from '../support/drawn.js'
import { associate, edge, live, make, node } from '../support/sheet.js'

/** The left, top, right and bottom of a drawn ellipse. */
function ellipseIn(lines: string[]): number[] {
  // The path starts at the middle of the left side, and the second control point of its first
  // curve has the height of the top. So y is the centre and y1 the top, and the bottom follows by
  // mirroring: 2 * 17.5 - 0 = 35.
  const [x1, y, , , , y1] = /M(.*)/
    .exec(lines[0])![1]
    .split(/[ ,C]+/)
    .map(Number)
  // Numbers directly before a comma are the x of a point, and the largest of them is the right
  // side.
  const right = Math.max(...lines[0].match(/[\d.]+(?=,)/g)!.map(Number))
  return [x1, y1, right, 2 * y - y1]
}

test('a use case is an ellipse around its name, and its extension points stand below', () => {
  const extensionPoints = [
    make('UMLExtensionPoint', { name: 'pay', location: 'step 3' }),
    make('UMLExtensionPoint', { name: 'end' }),
  ]
  const plain = node(make('UMLUseCase', { name: 'Log in' }), 0, 0)
  const listed = node(make('UMLUseCase', { name: 'Log in', extensionPoints }), 200, 0)
  const diagram = open(plain, listed)
  assert.equal(boxOf(live(plain)), '0 0 70 35')
  // The name is centred: (70 - 49) / 2 = 10.5 and (35 - 25) / 2 = 5.
  assert.equal(boxOf(live(plain).nameCompartment), '10.5 5 49 25')
  assert.deepEqual(ellipseIn(painted(live(plain))), [0, 0, 70, 35])
  // The shadow is the same ellipse, moved by 7 to the right and down.
  assert.deepEqual(ellipseIn(shaded(live(plain))), [7, 7, 77, 42])

  const list = live(listed).extensionPointCompartment
  assert.equal(boxOf(live(listed)), '200 0 81.5 73')
  assert.equal(boxOf(list), '200 35 81.5 38')
  assert.deepEqual(
    list.subViews.map((each: any) => each.text),
    ['pay: step 3', 'end'],
  )
  const lines = painted(live(listed))
  // The ellipse ends at 30, which leaves 5 free above the dividing line at 35.
  assert.deepEqual(ellipseIn(lines), [200, 0, 281.5, 30])
  assert.equal(lines.at(-1), 'stroke M200,35 L280.5,35')

  // The points are handed over as a list of their own, apart from the field that loses them.
  project.engine.deleteElements([...live(listed.model).extensionPoints], [])
  settle(diagram)
  assert.equal(live(listed).extensionPointCompartment.visible, false)
  assert.equal(painted(live(listed)).length, 2)
})

test('an actor or a use case has its own icon until a stereotype brings another one', () => {
  const stereotype = make('UMLStereotype', { name: 'cup' })
  Object.assign(stereotype.icon, { content: '!icon 10 10\nr 0 0 10 10', width: 60, height: 40 })
  // The boxes and numbers of shadows are given first without and then with the stereotype. A
  // stereotype's icon of 60 by 40 with a name of 25 below makes 60 by 65, and unlike the use
  // case's own ellipse it casts no shadow.
  const rows: [kind: string, display: string, own: string, other: string, shadows: number[]][] = [
    ['UMLUseCase', 'icon', '0 0 70 57', '0 0 60 65', [1, 0]],
    ['UMLUseCase', 'decoration', '0 0 50.5 34', '0 0 50.5 34', [1, 1]],
    ['UMLActor', 'none', '0 0 26 80', '0 0 60 65', [0, 0]],
    ['UMLActor', 'icon', '0 0 26 80', '0 0 60 65', [0, 0]],
    ['UMLActor', 'decoration', '0 0 50.5 34', '0 0 50.5 34', [1, 1]],
  ]
  for (const [kind, stereotypeDisplay, own, other, shadows] of rows) {
    const views = [null, stereotype].map(each =>
      node(make(kind, { name: 'A', stereotype: each }), 0, 0, { stereotypeDisplay }),
    )
    open(...views, node(stereotype, 300, 0))
    const name = `${kind} ${stereotypeDisplay}`
    assert.deepEqual(views.map(live).map(boxOf), [own, other], name)
    assert.deepEqual(
      views.map(view => shaded(live(view)).length),
      shadows,
      name,
    )
    // The square script is fitted into 60 by 40 without distortion, so it becomes 40 wide and
    // starts at (60 - 40) / 2 = 10. As a decoration it is 16 wide and high, 9 from the top and the
    // right.
    const icon = stereotypeDisplay === 'decoration' ? 'stroke R25.5,9 41.5,25' : 'stroke R10,0 50,40'
    assert.equal(painted(live(views[1])).at(-1), icon, name)
  }
})

test('the boundary of a system lies behind its use cases, and is named after what it stands for', () => {
  const shop = make('UMLClass', { name: 'Shop' })
  const useCase = node(make('UMLUseCase', { name: 'Buy' }), 40, 40)
  const subject = node(make('UMLUseCaseSubject', { name: 'S', represent: shop }), 0, 0, {
    width: 200,
    height: 150,
  })
  // The boundary is handed over last and would cover the use case if that order alone decided.
  const diagram = open(useCase, node(shop, 300, 0), subject)
  const title = () => live(subject).nameCompartment.nameLabel.text
  assert.equal(title(), 'Shop')
  assert.equal(diagram.getViewAt(canvas, 42, 55), live(useCase))
  assert.equal(diagram.getViewAt(canvas, 150, 120), live(subject))
  // Once the represented class has no name, the subject's own name takes over.
  project.engine.setProperty(live(shop), 'name', '')
  settle(diagram)
  assert.equal(title(), 'S')
})

test('whoever lies at a point is found there: a line within the box of its actor, handles on a small scale, and what has just moved', () => {
  const [user, buy, far] = ['User', 'Buy', 'Sell'].map(name =>
    make(name === 'User' ? 'UMLActor' : 'UMLUseCase', { name }),
  )
  // The actor is far larger than its figure needs, so that the line crosses its box and both
  // compete for the same points.
  const [actor, useCase] = [node(user, 40, 40, { width: 240, height: 120 }), node(buy, 420, 90)]
  const other = node(far, 40, 260)
  const line = edge(associate(user, buy, { name: 'wants to' }), actor, useCase)
  const diagram = open(actor, useCase, other, line)
  const check = (when: string) => {
    for (let x = 0; x < 600; x += 5) {
      for (let y = 0; y < 400; y += 5) {
        // Every view is asked by itself, and the last one that answers lies on top. The diagram's
        // own search has to agree with this slow one over the whole grid.
        const among = diagram.ownedViews.map(view => view.getViewAt(canvas, x, y))
        const isFound = diagram.getViewAt(canvas, x, y) === (among.findLast(Boolean) ?? null)
        assert.ok(isFound, `${when}, at ${x}, ${y}`)
      }
    }
  }
  check('at rest')
  // Nothing is settled yet, so the search has to be right while the line still lies where it was.
  live(actor).move(canvas, 180, 60)
  check('before the line follows')
  settle(diagram)
  check('afterwards')
  diagram.selectView(live(other))
  canvas.zoomFactor.setScale(0.2)
  check('on a small scale')
  // The canvas is shared with the other tests, so its scale is put back.
  canvas.zoomFactor.setScale(1)
})
