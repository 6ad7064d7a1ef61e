/*
 * Tests the engine's edits of views on small drawings written as text: moving, resizing, changing
 * containers, reconnecting lines, and changing styles and fonts. The variables project, editor and
 * view are shared; beforeEach renews the project, and open must follow in each test, since it sets
 * the other two. Several tests save the project's text after an edit, arrange the diagram again
 * and expect the same text: whatever follows from an edit has to be part of it, not turn up at the
 * next drawing.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { Canvas, Points } from 'tessaly/core/core.js'
import { errorsOf } from '../support/console.js'
import { draw } from '../support/draw.js'
import { loadNotation, sketch } from '../support/model.js'
import { TestProject } from '../support/project.js'
import { RecordingContext } from '../support/recording-context.js'

await loadNotation(sketch)

let project: TestProject
let editor: any
let view: (name?: string) => any

/** Opens a project with a drawing, arranged as an editor shows it. */
function open(text: string): void {
  view = draw(project.root, text)
  editor = { diagram: view(), canvas: new Canvas(new RecordingContext()) }
  show()
}

function show(): void {
  // Repeats the arrangement, because what one pass moves can shift something that was already
  // placed in it.
  for (let pass = 0; pass < 3; pass++) editor.diagram.arrangeDiagram(editor.canvas)
}

/**
 * Gives width and height, whereas resizeNode takes right and bottom. Resizing to 330, 50, 500, 300
 * therefore reads here as 330, 50, 170, 250.
 */
const boxOf = (name: string) => {
  const { left, top, width, height } = view(name)
  return [left, top, width, height]
}
/**
 * Writes the points as x:y pairs joined by semicolons, the form that points reads.
 */
const bends = (name: string) => view(name).points.__write()

function points(text: string): Points {
  const made = new Points()
  made.__read(text)
  return made
}

/** Bends the line, and lets everything settle. */
function bend(name: string, course: string): void {
  project.engine.modifyEdge(editor, view(name), points(course))
  show()
}

beforeEach(() => {
  project = new TestProject()
  app.engine = project.engine
})

test('a moved node takes its lines and their labels along, and leaves the others', () => {
  open('Box A 0,0; Box B 200,200; Box C 400,0; Line A B; Line B C')
  project.engine.setProperty(view('A→B').model, 'name', 'knows')
  show()
  const before = view('A→B').nameLabel.left
  project.edit(() => project.engine.moveViews(editor, [view('A')], 0, 200))
  assert.deepEqual(boxOf('A'), [0, 200, 80, 40])
  // Both boxes now have their middle at 220, so the line is level. It ends one unit outside of
  // them: A reaches to 80 and B begins at 200, which gives 81 and 199.
  assert.equal(bends('A→B'), '81:220;199:220')
  assert.notEqual(view('A→B').nameLabel.left, before)
  const settled = project.text()
  show()
  assert.equal(project.text(), settled, 'the edit holds all that follows from it')
})

test('a line between moved nodes keeps its shape; when they change their container its bends stay behind', () => {
  open('Box A 0,0; Box B 200,0; Group G 0,400 600x400; Line A B')
  // The course runs from the middle of A to the middle of B. Its ends are cut at the boxes, so
  // they are read back below, and only the bend is compared with what was given.
  bend('A→B', '40:20;140:100;240:20')
  const [from, bendThere, to] = bends('A→B').split(';')
  assert.equal(bendThere, '140:100')
  const nodes = [view('A'), view('B')]
  project.edit(() => project.engine.moveViews(editor, nodes, 0, 40))
  // Adds 40 to the number after the colon, the y of each point.
  const moved = [from, bendThere, to].map(p => p.replace(/\d+$/, (y: string) => String(Number(y) + 40)))
  assert.equal(bends('A→B'), moved.join(';'))
  project.edit(() =>
    project.engine.moveViewsChangingContainer(
      editor,
      [view('A'), view('B')],
      0,
      400,
      view('G'),
      view('G').model,
    ),
  )
  // The boxes went down by 400 to a middle of 460, but the bend stayed at 140:140. The line would
  // have to go up to it and back, so the bend is dropped and a level line remains.
  assert.equal(bends('A→B'), '81:460;199:460', 'and one to which the line would run back goes')
})

test('all containers that grow with a move or a new size are part of the edit', () => {
  open(
    'Group Outer 0,0 200x200; Group Inner 20,20 100x100 in Outer; Box A 30,50 in Inner; Box B 400,400; Line B Outer',
  )
  project.edit(() => project.engine.moveViews(editor, [view('A')], 300, 0))
  // A container keeps 8 units around its contents, and the growth passes outwards. A now ends at
  // 410, so Inner ends at 418 and Outer at 426. After the resizing below, A ends at 500 and 300,
  // and Outer, two levels up, at 516 and 316.
  assert.deepEqual(boxOf('Inner'), [20, 20, 398, 100])
  assert.deepEqual(boxOf('Outer'), [0, 0, 426, 200])
  project.edit(() => project.engine.resizeNode(editor, view('A'), 330, 50, 500, 300))
  assert.deepEqual(boxOf('A'), [330, 50, 170, 250])
  assert.deepEqual(boxOf('Outer'), [0, 0, 516, 316])
  const settled = project.text()
  show()
  assert.equal(project.text(), settled)
})

test('what moves into a container lies there with its model, and before it with all its contents', () => {
  open('Group G 0,0 100x100; Box A 10,40 in G; Box B 500,0; Line A B; Group H 400,100 300x300; Group I 0,500')
  const { engine } = project
  project.edit(() =>
    engine.moveViewsChangingContainer(editor, [view('G')], 420, 150, view('H'), view('H').model),
  )
  assert.deepEqual(boxOf('A'), [430, 190, 80, 40])
  assert.equal(view('G').containerView, view('H'))
  assert.equal(view('G').model._parent, view('H').model)
  // The place in ownedViews has to rise from a container to its contents and on to the line. G was
  // drawn before H, so the move must put G, the box in it and the box's line behind H.
  const order = ['H', 'G', 'A', 'A→B'].map(name => view().ownedViews.indexOf(view(name)))
  assert.deepEqual(
    order,
    order.toSorted((a, b) => a - b),
  )

  project.edit(() => engine.moveViewsChangingContainer(editor, [view('A')], -400, 300, null, project.root))
  assert.equal(view('A').containerView, null)
  assert.equal(view('A').model._parent, project.root)
  assert.deepEqual(boxOf('G'), [420, 150, 100, 100], 'what a view leaves does not grow after it')

  project.edit(() => engine.moveViewsChangingContainer(editor, [view('A')], 0, 0, view('I'), null))
  assert.equal(
    view('A').model._parent,
    project.root,
    'without a model for the container nothing is relocated',
  )
  // A came to 30, 490 by the last move. The container rises to 490 - 8 = 482 and reaches to 110 +
  // 8 = 118 on the right.
  assert.deepEqual(boxOf('I'), [0, 482, 118, 58], 'the new container grows at once')
})

test('what shows an owner of its diagram can move onto the ground, and no element into itself', () => {
  open('Group P 0,0 200x200; Group X 400,0 300x300')
  const { engine, repository } = project
  const [owner, other] = [view('P').model, view('X').model]
  // Puts the diagram under the model of P, so that P shows an owner of the very diagram it lies
  // on.
  engine.relocate(view(), owner, 'ownedElements')
  const drag = (dx: number, container: any, model: any) =>
    project.edit(() => engine.moveViewsChangingContainer(editor, [view('P')], dx, 0, container, model))
  drag(420, view('X'), other)
  assert.equal(owner._parent, other)
  // The ground stands for the diagram's parent, which is P's own model. The view moves, but the
  // model stays under X, as it can't own itself.
  drag(-420, null, view()._parent)
  assert.deepEqual([view('P').left, owner._parent], [0, other])
  const steps = repository._undoStack.size()
  // X owns P, so this would close a circle. Nothing is changed and no step of undo is made.
  engine.relocate(other, owner, 'ownedElements')
  assert.deepEqual([other._parent, repository._undoStack.size()], [project.root, steps])
})

test('an element that is shown twice belongs where one of its views stays', () => {
  open('Group G 0,0 200x200; Group H 300,0 200x200; Group I 600,0 200x200; Box A 20,40 in G')
  const { engine } = project
  const first = view('A')
  // A second view of the same model, which lies below the groups and so in none of them at first.
  const second = Object.assign(new type.SketchBoxView(), { model: view('A').model, left: 320, top: 300 })
  engine.addViews(view(), [second])
  const owner = () => view('A').model._parent.name
  const move = (views: any[], into: string) =>
    project.edit(() =>
      engine.moveViewsChangingContainer(
        editor,
        views.map(project.live, project),
        0,
        0,
        view(into),
        view(into).model,
      ),
    )
  // The first view is still in G, so the model stays there. Once that one moves too, the model
  // goes along to I, although the second view lies in H. Moving both at once must enter it in H a
  // single time.
  move([second], 'H')
  assert.equal(owner(), 'G')
  move([first], 'I')
  assert.equal(owner(), 'I')
  move([second, first], 'H')
  assert.deepEqual([owner(), view('H').model.ownedElements], ['H', [first.model]])
})

test('a view with its own way of changing containers keeps its model in place', () => {
  open('Group G 0,0 200x200; Box A 300,0')
  // The view's own function takes the place of the usual relocation. It is called while
  // containerView still has the old value, and writes through the builder it is handed.
  view('A').changeContainerViewOperation = (moved: any, container: any, builder: any) => {
    assert.equal(moved.containerView, null)
    builder.fieldAssign(moved.model, 'documentation', container.model.name)
  }
  project.engine.moveViewsChangingContainer(editor, [view('A')], -250, 50, view('G'), view('G').model)
  assert.equal(view('A').model.documentation, 'G')
  assert.equal(view('A').model._parent, project.root)
})

test('an edge that ends elsewhere takes its relationship along', () => {
  open('Box A 0,0; Box B 200,0; Box C 0,200; Line A B')
  const { engine } = project
  const line = view('A→B')
  const reconnect = (to: string, isTail: boolean) =>
    engine.reconnectEdge(editor, line, points('40:220;240:20'), view(to), view(to).model, isTail)
  project.edit(() => reconnect('C', true))
  // The dependency is owned by its source: a new tail changes source and owner together. The new
  // head further down changes the target alone, and the owner stays C.
  assert.deepEqual(
    [line.tail, line.model.source, line.model._parent],
    [view('C'), view('C').model, view('C').model],
  )
  const settled = project.text()
  show()
  assert.equal(project.text(), settled)
  project.edit(() => reconnect('A', false))
  assert.deepEqual(
    [line.head, line.model.target, line.model._parent],
    [view('A'), view('A').model, view('C').model],
  )
})

test('a line that ends elsewhere leaves its room to the texts beside it', () => {
  open('Box A 0,0; Box B 200,0; Box C 200,300; Line A B; Line A C')
  const [stays, leaves] = [view('A→B'), view('A→C')]
  for (const line of [stays, leaves]) project.engine.setProperty(line.model, 'name', 'a long name beside it')
  // Leads the second line past the place where the first one has its label. When that line goes,
  // the label must move, although its own line wasn't edited.
  bend('A→C', '40:20;140:-10;240:320')
  const { left, top } = stays.nameLabel
  project.edit(() =>
    project.engine.reconnectEdge(editor, leaves, leaves.points.copy(), view('C'), view('C').model, true),
  )
  assert.notDeepEqual([stays.nameLabel.left, stays.nameLabel.top], [left, top])
  const settled = project.text()
  show()
  assert.equal(project.text(), settled)
})

test('lines change their style with their course, and labels their place', () => {
  open('Box A 0,0; Box B 200,200; Line A B')
  // A node may be among the views; the style is for the lines only.
  project.edit(() =>
    project.engine.setLineStyle(editor, [view('A'), view('A→B')], type.EdgeView.LS_RECTILINEAR),
  )
  assert.ok(view('A→B').points.isRectilinear())
  const label = view('A→B').nameLabel
  project.edit(() => project.engine.moveParasiticView(editor, label, 1, 50))
  assert.deepEqual([label.alpha, label.distance], [1, 50])
  project.edit(() => project.engine.layoutDiagram(editor, view(), 'LR', null, null))
})

test('fonts change in the parts that are given', () => {
  open('Box A 0,0; Box B 200,0')
  const { engine } = project
  const both = [view('A'), view('B')]
  view('B').font.__read('Georgia;20;1')
  // Face, size and style, separated by semicolons. The style 1 of B has to outlast changes of the
  // other two.
  const fonts = () => both.map(each => each.font.__write())
  project.edit(() => engine.setFontSize(editor, both, 16))
  assert.deepEqual(fonts(), ['Arial;16;0', 'Georgia;16;1'])
  project.edit(() => engine.setFontFace(editor, both, 'Inter'))
  assert.deepEqual(fonts(), ['Inter;16;0', 'Inter;16;1'])
  // With a size of 0 the face isn't taken either, so the colour is all that changes.
  project.edit(() => engine.setFont(editor, both, 'Arial', 0, '#ff0000'))
  assert.deepEqual([fonts(), both[0].fontColor], [['Inter;16;0', 'Inter;16;1'], '#ff0000'])
})

test('a box that grows back to what it needs costs neither a step of undo nor those to be redone', () => {
  open('Box A 0,0')
  const { engine, repository } = project
  const shrink = () => engine.resizeNode(editor, view('A'), 0, 0, 1, 1)
  shrink()
  engine.setProperty(view('A').model, 'documentation', 'to be redone')
  repository.undo()
  const steps = repository._undoStack.size()
  // The box is already as small as it can get, so the result equals the present state. A step made
  // here would also discard the undone change, which must stay ready for redo.
  shrink()
  assert.deepEqual([repository._undoStack.size(), repository._redoStack.size()], [steps, 1])
})

test('an edit that changes nothing, or lacks something, is no step of undo', () => {
  open('Box A 0,0; Box B 200,0; Line A B')
  const { engine, repository } = project
  const steps = repository._undoStack.size()
  engine.moveViews(editor, [view('A')], 0, 0)
  engine.setLineStyle(editor, [view('A')], 0)
  // Each call gives one message in turn, so none of them throws. NaN has the type number and is
  // still refused.
  assert.deepEqual(
    errorsOf(() => {
      engine.moveViews(editor, [view('A')], '8' as any, 0)
      engine.moveViews(null as any, [], 0, 0)
      engine.resizeNode(editor, view('A'), 0, 0, Number.NaN, 0)
      engine.setFont(editor, [view('A')], '', 12, '#000000')
      engine.setFontSize(editor, [view('A')], '12' as any)
    }),
    [
      'Engine.moveView(): dx and dy should be number type',
      'Engine.moveView(): missing required parameters: editor or views',
      'Engine.resizeNode(): left, top, right and bottom should be number type',
      'Engine.setFont(): missing required parameters: editor, views, face, or color',
      'Engine.setFontSize(): fontSize should be number type',
    ],
  )
  assert.equal(repository._undoStack.size(), steps)
})
