/*
 * Opens classes, associations, frames and other views on a canvas and checks their sizes, texts
 * and drawn paths, then changes the model and checks that the views follow. Nodes and edges are
 * built from elements that make creates, open puts them into a diagram, and live leads to their
 * present state. After a change, settle arranges the diagram again; where a test leaves it out,
 * the change itself must already have had its effect. Many expected numbers are sums of text
 * lines, gaps and icon sizes.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { EdgeView, Point, Rect } from 'tessaly/core/core.js'
import { errorsOf } from '../support/console.js'
import { boxOf, canvas, open, painted, project, settle } from '../support/drawn.js'
import { associate, edge, live, make, node } from '../support/sheet.js'

const attributes = (...names: string[]) => names.map(name => make('UMLAttribute', { name }))
/**
 * Reads the names from the elements and not from the shown texts, so order and membership count,
 * but no notation.
 */
const namesIn = (compartment: any) => compartment.subViews.map((each: any) => each.model.name).join(' ')

test('compartments are as high as their visible lines and the gaps between them', () => {
  const view = node(make('UMLClass', { name: 'Order', attributes: attributes('a', 'b') }), 10, 20)
  open(view)
  const { nameCompartment, attributeCompartment, operationCompartment, height } = live(view)
  // An empty compartment is 10 high. Two lines of 13 with a gap of 2 add 28, which gives 38, and
  // 25 + 38 + 10 = 73.
  assert.deepEqual(
    [nameCompartment, attributeCompartment, operationCompartment].map(each => each.height),
    [25, 38, 10],
  )
  assert.equal(height, 73)
  assert.equal(attributeCompartment.getRight(), live(view).getRight() + 1)
  // The attributes begin at 20 + 25 = 45, so a point at 55 meets the first line.
  assert.equal(live(view).getViewAt(canvas, 20, 55).model.name, 'a')
  assert.equal(live(view).getViewAt(canvas, 12, 21), live(view), 'a click beside the texts')
})

test('a line that appears in a wrapping box makes it one line higher', () => {
  const model = make('UMLClass', { name: 'Order of a customer' })
  const view = node(model, 0, 0, { width: 120, wordWrap: true, showProperty: true })
  const diagram = open(view)
  const { height } = live(view)
  // The name does not fit into 120 and takes two lines of 13.
  assert.equal(live(view).nameCompartment.nameLabel.height, 26)
  // With showProperty set, this makes a further line appear above or below the name, for which the
  // box needs 13 and a gap of 2.
  project.engine.setProperty(live(model), 'isLeaf', true)
  settle(diagram)
  assert.equal(live(view).height - height, 15)
})

test('an attribute that is undone leaves the diagrams that show it, also those out of sight', () => {
  const model = make('UMLClass', { name: 'Order' })
  const view = node(model, 0, 0)
  const diagram = open(view)
  project.add('UMLAttribute', live(model), { name: 'a' }, 'attributes')
  settle(diagram)
  assert.equal(namesIn(live(view).attributeCompartment), 'a')
  project.repository.undo()
  // Read without settling, because a diagram out of sight is not arranged: the undo itself has to
  // take the item away.
  assert.equal(live(view).attributeCompartment.subViews.length, 0)
  project.checkIndexes()
  project.repository.redo()
  settle(diagram)
  assert.equal(namesIn(live(view).attributeCompartment), 'a')
  project.checkIndexes()
})

test('a line names its end again when the attribute that it showed there is deleted', () => {
  const [shop, visitor] = [node(make('UMLClass', { name: 'Shop' }), 0, 0), node(make('UMLClass'), 300, 0)]
  // Sets the list and picks its single attribute in one go. As the list is assigned to a finished
  // class, the parent has to be set by hand in the next step.
  const [ownerAttribute] = (shop.model.attributes = attributes('buyer'))
  ownerAttribute._parent = shop.model
  const line = edge(
    associate(shop.model, visitor.model, {}, {}, { name: 'guest', ownerAttribute }),
    shop,
    visitor,
  )
  const diagram = open(shop, visitor, line)
  const role = () => live(line).headRoleNameLabel.text
  // The name of the owning attribute goes before the end's own name, so guest stays hidden while
  // the attribute exists.
  assert.equal(role(), '+buyer')
  project.engine.deleteElements([live(ownerAttribute)], [])
  settle(diagram)
  assert.equal(role(), '+guest')
  // The undo has to bring back the attribute and also the end's link to it, or the label would go
  // on saying guest.
  project.repository.undo()
  settle(diagram)
  assert.equal(role(), '+buyer')
})

test('item views follow the list of their element, and keep what the user did to them', () => {
  const model = make('UMLClass', { name: 'Order', attributes: attributes('a', 'b', 'c') })
  const other = make('UMLClass', { name: 'Bill' })
  const [view, otherView] = [node(model, 0, 0), node(other, 300, 0)]
  const diagram = open(view, otherView)
  const items = () => live(view).attributeCompartment.subViews
  const { engine } = project
  const b = live(model).attributes[1]
  // The identity of the item view is remembered, since a new view for the same attribute would
  // look the same but lose what the user set on it.
  const itemOfB = items()[1]._id
  // Hides the item of c, as a user might, to see whether that outlives the moves.
  engine.setProperty(items()[2], 'visible', false)

  project.edit(() => engine.moveUp(live(model), 'attributes', b))
  // After the first move b already leads the list, so this second one has nowhere to go and must
  // change nothing.
  engine.moveUp(live(model), 'attributes', live(b))
  settle(diagram)
  assert.equal(namesIn(live(view).attributeCompartment), 'b a c')
  assert.deepEqual([items()[0]._id, items()[2].visible], [itemOfB, false])

  engine.deleteElements([live(b)], [])
  // Asked before the diagram is settled: the deletion must remove the item view together with its
  // element.
  assert.equal(project.repository.get(itemOfB), undefined, 'the item goes with its element')
  project.repository.undo()
  settle(diagram)
  // The undo restores the former item view under its old identity, not a new one.
  assert.equal(items()[0]._id, itemOfB)

  // A move to another class takes the item out of one compartment and makes b appear in the other.
  engine.relocate(live(b), live(other), 'attributes')
  settle(diagram)
  assert.deepEqual(
    [view, otherView].map(each => namesIn(live(each).attributeCompartment)),
    ['a c', 'b'],
  )
  project.checkIndexes()
})

test('items show what their node shows; styles tell static and abstract ones apart', () => {
  const size = make('UMLAttribute', { name: 'size', type: 'int', multiplicity: '2', isStatic: true })
  const parameter = make('UMLParameter', { name: 'n', type: 'int', multiplicity: '3' })
  const operations = [
    make('UMLOperation', { name: 'run', isAbstract: true }),
    make('UMLOperation', { name: 'end', parameters: [parameter] }),
  ]
  const receptions = [
    make('UMLReception', { name: 'got', parameters: [make('UMLParameter', { ...parameter })] }),
  ]
  // Set on the node alone; the items have to follow it, so neither types nor marks of visibility
  // appear in their texts.
  const shown = { suppressReceptions: false, showVisibility: false, showType: false }
  const model = make('UMLClass', { attributes: [size], operations, receptions, isAbstract: true })
  const view = node(model, 0, 0, shown)
  open(view)
  const { nameCompartment, attributeCompartment, operationCompartment, receptionCompartment } = live(view)
  const texts = [attributeCompartment, operationCompartment, receptionCompartment].flatMap(each =>
    each.subViews.map((item: any) => item.text),
  )
  // The multiplicity shows for attributes and for parameters of operations, but not for those of
  // receptions, although n has one in both.
  assert.deepEqual(texts, ['size[2]', 'run()', 'end(n[3])', 'got(n)'])
  assert.equal(attributeCompartment.subViews[0].underline, true)
  // The abstract operation has style 2 and the plain one 0; the name of the abstract class has 3.
  assert.deepEqual(
    [nameCompartment.nameLabel, ...operationCompartment.subViews].map(each => each.font.style),
    [3, 2, 0],
  )
})

test('a stereotype shows as its display asks', () => {
  const stereotype = make('UMLStereotype', { name: 'cup' })
  Object.assign(stereotype.icon, { content: 'r 0 0 100 100', width: 60, height: 40 })
  // The name alone needs 25 and a label adds 13. An icon adds its height: 40 + 25 = 65 with the
  // stereotype's own, and 24 + 25 = 49 where there is no stereotype. A decoration needs 34, for an
  // icon of 16 with 9 above and below.
  const rows = [
    // display, «cup», «» of an element without a stereotype, the least height with and without the icon
    ['none', false, false, 25, 25],
    ['label', true, false, 38, 25],
    ['decoration', false, false, 34, 34],
    ['decoration-label', true, true, 38, 38],
    ['icon', false, false, 65, 49],
    ['icon-label', true, true, 78, 62],
  ] as const
  for (const [stereotypeDisplay, labelled, blank, height, plainHeight] of rows) {
    // Both compartments are suppressed so that the least height comes from the name, label and
    // icon alone.
    const fields = { stereotypeDisplay, suppressAttributes: true, suppressOperations: true }
    const views = [stereotype, null].map(each =>
      node(make('UMLClass', { name: 'Mug', stereotype: each }), 0, 0, fields),
    )
    open(...views, node(stereotype, 200, 0))
    const [view, plain] = views.map(live)
    const labels = [view, plain].map(each => each.nameCompartment.stereotypeLabel.visible)
    assert.deepEqual(labels, [labelled, blank], stereotypeDisplay)
    assert.deepEqual([view.minHeight, plain.minHeight], [height, plainHeight], stereotypeDisplay)
    // Rounded, because the rectangle may come out of a calculation with fractions. The size is
    // compared just for the two displays that begin with icon.
    const [width, high] = [view.iconRect.getWidth(), view.iconRect.getHeight()].map(Math.round)
    if (stereotypeDisplay.startsWith('icon')) assert.deepEqual([width, high], [60, 40])
  }
})

test('an icon is drawn from its script or picture, and runs nothing', () => {
  const stereotype = make('UMLStereotype', { name: 'cup' })
  const view = node(make('UMLClass', { stereotype }), 0, 0, { stereotypeDisplay: 'icon' })
  // Starts from an empty icon on every call, so nothing of the previous script, picture or size is
  // left over. Paths with a straight line in them are left out of the count, which leaves the
  // icon's own shapes.
  const shows = (icon: object) => {
    Object.assign(stereotype.icon, { content: '', image: '', width: 24, height: 24 }, icon)
    open(view, node(stereotype, 200, 0))
    return painted(live(view)).filter(line => !line.includes('L')).length
  }
  assert.equal(shows({ content: '!icon 10 10\ne 0 0 10 10\ne 2 2 8 8' }), 2)
  assert.equal(shows({ content: 'e 0 0 100 100' }), 1, 'the first line may be missing')
  shows({ content: 'e 0 0 100 100', width: 0, height: 0 })
  // Instead of a height of 0 the icon gets 40. The other 45 are the name with 25 and two empty
  // compartments with 10 each.
  assert.equal(live(view).minHeight, 40 + 45, 'files may hold icons without a size')
  // A trace to look for: the script below would change this value if its text were run as code.
  Object.assign(globalThis, { harm: 0 })
  assert.equal(shows({ content: 'globalThis.harm = 1\ncanvas.rect(0, 0, 9, 9)' }), 0)
  assert.equal((globalThis as any).harm, 0)
  // A picture that cannot be read must not stop the drawing; it is reported, and nothing is
  // painted for it.
  const errors = errorsOf(() => assert.equal(shows({ image: 'no picture' }), 0))
  assert.match(errors.join(), /picture can't be read/)
})

test("a template's parameters stand over the upper right corner", () => {
  const T = make('UMLTemplateParameter', { name: 'T' })
  const view = node(make('UMLClass', { name: 'List', templateParameters: [T] }), 0, 0, { width: 100 })
  open(view)
  const { templateParameterCompartment: box, mainRect, nameCompartment } = live(view)
  // One parameter makes a box of 10 + 13 = 23, which ends at the right side of the view.
  assert.equal(boxOf(box), `${100 - box.minWidth} 0 ${box.minWidth} 23`)
  // The class itself begins at 18, so the box overlaps it by 5, and it ends at 90, so the box
  // stands out by 10.
  assert.deepEqual([mainRect.y1, mainRect.x2, nameCompartment.top], [18, 90, 18])
  project.engine.setProperty(live(view), 'stereotypeDisplay', 'icon')
  settle(live(view)._parent)
  assert.equal(live(view).templateParameterCompartment.visible, false)
})

test('the parameters of every kind of template stand clear of its name', () => {
  for (const kind of ['UMLUseCase', 'UMLActor', 'UMLCollaboration', 'UMLComponent']) {
    const templateParameters = ['T', 'Key'].map(name => make('UMLTemplateParameter', { name }))
    const view = node(make(kind, { name: 'List', templateParameters }), 0, 0)
    open(view)
    const { templateParameterCompartment: box, nameCompartment } = live(view)
    // The overlap of 5 with the body is allowed for; the name has to begin below the rest of the
    // box.
    assert.ok(nameCompartment.nameLabel.top >= box.getBottom() - 5, kind)
  }
})

test('what is hidden with its compartment takes no room in a picture', () => {
  const model = make('UMLClass', { name: 'Order', attributes: attributes(...'abcdefgh') })
  const view = node(model, 500, 400, { suppressAttributes: true, suppressOperations: true })
  const { x1, y1, y2 } = open(view).getBoundingBox(canvas)
  // The bottom is 400 + 25, the height of the name. If the eight hidden attributes still counted,
  // the picture would reach further down.
  assert.deepEqual([x1, y1, y2], [500, 400, 425])
})

test('the ends of an association tell navigability, aggregation and owner', () => {
  // Without an owner the end's own fields decide. With one the style gains a dot, and the
  // attribute's aggregation wins: shared on the attribute against composite on the end gives
  // DOT_ARROW_DIAMOND.
  const rows: [end: object, owner: object | null, style: string][] = [
    [{}, null, 'FLAT'],
    [{ navigable: 'navigable' }, null, 'STICK_ARROW'],
    [{ navigable: 'notNavigable' }, null, 'CROSS'],
    [{ navigable: 'notNavigable', aggregation: 'shared' }, null, 'DIAMOND'],
    [{ navigable: 'navigable', aggregation: 'composite' }, null, 'ARROW_FILLED_DIAMOND'],
    [{ navigable: 'navigable', aggregation: 'composite' }, { aggregation: 'shared' }, 'DOT_ARROW_DIAMOND'],
    [{ navigable: 'notNavigable' }, {}, 'DOT_CROSS'],
  ]
  for (const [end, owner, style] of rows) {
    // Stays null in the rows without an owner, and the end then has no attribute to take its name
    // from.
    const ownerAttribute = owner && make('UMLAttribute', { name: 'x', isDerived: true, ...owner })
    const tail = node(make('UMLClass', { attributes: owner ? [ownerAttribute] : [] }), 0, 0)
    const head = node(make('UMLClass'), 300, 0)
    const names = { name: 'y', isDerived: true, multiplicity: '0..1' }
    const line = edge(associate(tail.model, head.model, {}, { ...names, ...end, ownerAttribute }), tail, head)
    open(tail, head, line)
    const view = live(line)
    assert.equal(view.tailEndStyle, (EdgeView as any)[`ES_${style}`], style)
    // The mark of a derived name stands after the visibility for an attribute, but before it for
    // the end.
    assert.equal(view.tailRoleNameLabel.text, owner ? '+/x' : '/+y')
    // The multiplicity belongs to the end named y, so it disappears once the attribute x speaks
    // for the end.
    assert.equal(view.tailMultiplicityLabel.visible, !owner)
    assert.equal(view._tailEndSole, !owner)
  }
})

test('a triangle beside the name points to the end that the name leads to', () => {
  // The numbers are the place of the head, while the tail stays at 0, 0. At 9, 300 the line is not
  // quite upright, and the triangle still has to point down and not right.
  const rows: [order: string, x: number, y: number, expected: string | null][] = [
    ['hide', 300, 0, null],
    ['forward', 300, 0, 'right'],
    ['backward', 300, 0, 'left'],
    ['forward', 9, 300, 'down'],
    ['backward', 0, 300, 'up'],
  ]
  for (const [showEndOrder, x, y, expected] of rows) {
    const [tail, head] = [node(make('UMLClass'), 0, 0), node(make('UMLClass'), x, y)]
    const line = edge(associate(tail.model, head.model, { name: 'n' }), tail, head, { showEndOrder })
    open(tail, head, line)
    const { left, top, right, bottom } = live(line).nameLabel
    // The tip stands 15 outside the label, halfway along the side it points away from.
    const tips: Record<string, string> = {
      right: `L${right + 15},${(top + bottom) / 2}`,
      left: `L${left - 15},${(top + bottom) / 2}`,
      down: `L${(left + right) / 2},${bottom + 15}`,
      up: `L${(left + right) / 2},${top - 15}`,
    }
    // The triangle is the only thing filled here, so the number of fills tells whether it is
    // there.
    const fills = painted(live(line)).filter(each => each.startsWith('fill'))
    assert.equal(fills.length, expected ? 1 : 0)
    if (expected) assert.ok(fills[0].includes(tips[expected]), `${fills[0]} points ${expected}`)
  }
})

test('small nodes find their place on the border of a container', () => {
  // Taken from the prototype and called without an object, so it has to work from its two
  // arguments alone.
  const { _junction2 } = type.UMLFloatingNodeView.prototype
  // From the centre 50, 50 both 90, 60 and 150, 75 lie in the same direction. That ray meets the
  // right side at a height of 50 + 50 / 4 = 62.5, given as 63. So a point may lie inside or
  // outside the box, and 10, 10 on the diagonal leads to the corner.
  const rows = [
    [90, 60, 100, 63],
    [150, 75, 100, 63],
    [-0.5, 49.4, 50, 50],
    [10, 10, 0, 0],
    [30, 50, 30, 100],
  ]
  for (const [x, y, ...expected] of rows) {
    const found = _junction2(new Rect(0, 0, 100, 100), new Point(x, y))
    assert.deepEqual([found.x, found.y], expected, `${x}, ${y}`)
  }
})

test("a frame's tab names the kind and the name of what it surrounds", () => {
  // Kinds may share a short form, and one without a short form leaves the tab's first label empty,
  // as for a collaboration.
  const rows = [
    ['UMLStereotype', 'class'],
    ['UMLComponent', 'cmp'],
    ['UMLProfile', 'pkg'],
    ['UMLInteraction', 'sd'],
    ['UMLCollaboration', ''],
  ]
  for (const [kind, expected] of rows) {
    const view = node(make(kind, { name: 'A' }), 0, 0, { kind: 'UMLFrameView', showType: true })
    open(view)
    const { frameTypeLabel, nameLabel, width, height } = live(view)
    assert.equal(frameTypeLabel.text, expected)
    // The kind stands in brackets without its first three letters, so UMLProfile gives '[Profile]
    // A'.
    assert.equal(nameLabel.text, `[${kind.slice(3)}] A`)
    assert.ok(width >= 80 && height === 53, `${width} ${height}`)
  }
})

test('a node grows over the contained views that ask for it', () => {
  // The inner class begins inside the package, but its right side at 190 + 60 = 250 lies beyond
  // the package's 200.
  const inner = node(make('UMLClass', { name: 'In' }), 190, 10, { containerExtending: true, width: 60 })
  const outer = node(make('UMLPackage', { name: 'Out' }), 0, 0, { width: 200, height: 100 })
  outer.addContainedView(inner)
  open(outer, inner)
  // The package ends 5 beyond the inner class, at 250 + 5.
  assert.equal(live(outer).getRight(), 255)
})

test('moving and resizing classes is undone whole, with their texts and lines', () => {
  const [tail, head] = [
    node(make('UMLClass', { name: 'A', attributes: attributes('a') }), 0, 0),
    node(make('UMLClass', { name: 'B' }), 300, 0),
  ]
  const line = edge(associate(tail.model, head.model, { name: 'n' }), tail, head)
  // Moving and resizing need no whole editor, just its diagram and canvas.
  const editor: any = { diagram: open(tail, head, line), canvas }
  const { engine } = project
  // The name, the attribute and the line have to come along with the class, so one step touches
  // more views than the one that is named.
  project.edit(() => engine.moveViews(editor, [live(tail)], 40, 30))
  project.edit(() => engine.resizeNode(editor, live(head), 300, 0, 500, 200))
  // Both ends of the line move together here, unlike in the first step, where one of them stays.
  project.edit(() => engine.moveViews(editor, [live(tail), live(head)], 8, 8))
})
