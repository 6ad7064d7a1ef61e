/*
 * Tests the factory's default functions for creating diagrams, models and views, and for showing
 * existing elements in a diagram. The Studio registers them under a few identifiers, records
 * events, selections and alerts, and offers draw, connect and drop as short ways to call the
 * factory. These go through edits where something is to be made, so that undo names and the
 * project's text can be compared. Calls that should make nothing are compared with the text from
 * before.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { errorsOf } from '../support/console.js'
import { associate, relate } from '../support/elements.js'
import { TestProject } from '../support/project.js'

/** An open project with an empty class diagram, and a factory that knows some elements. */
class Studio extends TestProject {
  readonly announced: unknown[][] = []
  readonly selected: any[] = []
  readonly alerts: string[] = []
  /**
   * Fields are set in this order once super() has returned: the editor below needs the diagram,
   * and the constructor's body needs the editor.
   */
  readonly diagram = this.add('UMLClassDiagram')
  readonly editor = {
    diagram: this.diagram,
    canvas: null as any,
    // Replaces the whole content of the array but keeps the array itself, while the method below
    // appends to it.
    selectView: (view: any) => this.selected.splice(0, Number.POSITIVE_INFINITY, view),
    selectAdditionalView: (view: any) => this.selected.push(view),
  }

  constructor() {
    super()
    const { factory } = this
    factory.diagramManager = { getEditor: () => this.editor }
    app.dialogs = { showAlertDialog: (message: string) => this.alerts.push(message) } as any
    factory.registerDiagramFn('UMLClassDiagram', factory.defaultDiagramFn)
    factory.registerModelFn('UMLClass', factory.defaultModelFn)
    factory.registerModelFn('UMLAttribute', factory.defaultModelFn)
    for (const id of ['UMLClass', 'UMLPackage', 'Hyperlink']) {
      factory.registerModelAndViewFn(id, factory.defaultModelAndViewFn)
    }
    factory.registerModelAndViewFn('UMLDependency', factory.defaultDirectedRelationshipFn)
    factory.registerModelAndViewFn('UMLAssociation', factory.defaultUndirectedRelationshipFn)
    factory.registerModelAndViewFn('Note', factory.defaultViewOnlyFn, { viewType: 'UMLNoteView' })
    factory.registerModelAndViewFn('NoteLink', factory.defaultEdgeViewOnlyFn, { viewType: 'UMLNoteLinkView' })
    factory.registerModelAndViewFn('FreeLine', factory.defaultEdgeViewOnlyFn, {
      viewType: 'FreelineEdgeView',
    })
    factory.registerViewOfFn('UMLClassDiagram', factory.defaultViewOnDiagramFn)
    // Events are recorded with their names in front, in the order in which they come.
    for (const event of ['diagramCreated', 'elementCreated'] as const) {
      factory.on(event, (...elements) => this.announced.push([event, ...elements]))
    }
  }

  /** Draws a new element, as one edit that can be undone. */
  draw(id: string, options: CreationOptions = {}): any {
    // The options come last, so a test can replace the parent or the diagram given here.
    return this.creating(() =>
      this.factory.createModelAndView({ id, parent: this.root, diagram: this.diagram, ...options }),
    )
  }

  connect(id: string, tailView: any, headView: any, options?: CreationOptions): any {
    // An end may be null, to try connections that must be refused; its model is then left
    // undefined.
    const ends = { tailView, headView, tailModel: tailView?.model, headModel: headView?.model }
    return this.draw(id, { ...ends, ...options })
  }

  /**
   * Creates no edit of its own. Wrap it in creating() where a view is expected, and call it
   * directly where the result should be null.
   */
  drop(model: any, options?: CreationOptions): any {
    const { diagram, editor } = this
    return this.factory.createViewOf({ model, diagram, editor, x: 40, y: 60, ...options })
  }

  creating(create: () => any): any {
    let made: any
    // The element is looked up again after the edit, so the caller gets it as the repository holds
    // it then.
    this.edit(() => (made = create()))
    return this.live(made)
  }

  get lastName(): string | undefined {
    return this.repository._undoStack.items.at(-1)?.name
  }
}

test('diagrams and models get the first free name', () => {
  const studio = new Studio()
  const { factory, root, diagram } = studio
  const other = studio.creating(() => factory.createDiagram({ id: 'UMLClassDiagram', parent: root }))
  assert.equal(other.name, 'ClassDiagram1')
  // Taking the event off the list makes the next shift() return that of the following creation.
  assert.deepEqual(studio.announced.shift()?.[0], 'diagramCreated')

  const created = studio.creating(() => factory.createModel({ id: 'UMLClass', parent: root }))
  const [event, model, view] = studio.announced.shift()!
  assert.deepEqual([event, (model as any)._id, view], ['elementCreated', created._id, null])
  // The prefix gives "part1", and the initializer then adds its mark to the finished name. It
  // therefore runs after naming, which "part1!" proves.
  const options = { id: 'UMLAttribute', parent: created, field: 'attributes', 'generate-name': 'part' }
  const modelInitializer = (made: any) => (made.name += '!')
  const attribute = studio.creating(() =>
    factory.createModel({ ...options, 'model-init': { type: 'int' }, modelInitializer }),
  )
  assert.deepEqual([attribute.name, attribute.type, attribute._parent], ['part1!', 'int', created])
  assert.equal(root.ownedElements[0], diagram)
})

test('a model comes with its view, inside a container', () => {
  const studio = new Studio()
  const container = studio.draw('UMLPackage', { x2: 300, y2: 200 })
  // The rectangle is drawn from the lower right to the upper left: from 100 to 20 and from 80 to
  // 50. The view must still get its left top corner at 20, 50 and a size of 80 by 30.
  const view = studio.draw('UMLClass', {
    ...{ x1: 100, y1: 80, x2: 20, y2: 50, containerView: container, parent: container.model },
    ...{ 'model-init': { isAbstract: true }, 'view-init': { fillColor: '#123456' } },
    viewInitializer: (each: any) => (each.zIndex = 3),
  })
  assert.equal(studio.lastName, 'Create Class')
  assert.deepEqual([view.left, view.top, view.width, view.height], [20, 50, 80, 30])
  assert.deepEqual([view.model.name, view.model.isAbstract, view.fillColor], ['Class1', true, '#123456'])
  assert.equal(view.model._parent, container.model)
  assert.equal(view.containerView, container)
  assert.deepEqual(container.containedViews, [view])
  // Being inside a container changes the view's containerView, not its owner, which remains the
  // diagram.
  assert.equal(view._parent, studio.diagram)
  const [, model] = studio.announced.at(-1)!
  assert.equal((model as any)._id, view.model._id)
})

test('relationships join models, and edges their views', () => {
  const studio = new Studio()
  const [a, b] = [studio.draw('UMLClass', { x1: 0 }), studio.draw('UMLClass', { x1: 300 })]
  const dependency = studio.connect('UMLDependency', a, b)
  assert.deepEqual([dependency.tail, dependency.head], [a, b])
  assert.deepEqual([dependency.model.source, dependency.model.target], [a.model, b.model])
  assert.equal(dependency.model.name, '')
  assert.equal(studio.lastName, 'Create Dependency')
  // The values for end1 are merged into the end that exists: it gets its name and keeps its
  // reference to the class.
  const association = studio.connect('UMLAssociation', a, b, { 'model-init': { end1: { name: 'x' } } })
  const { end1, end2 } = association.model
  assert.deepEqual([end1.reference, end2.reference, end1.name], [a.model, b.model, 'x'])

  // The view type given at registration wins over the one in the options.
  const note = studio.draw('Note', { viewType: 'UMLClassView', x2: 100, y2: 50 })
  assert.equal(note.getClassName(), 'UMLNoteView')
  const link = studio.connect('NoteLink', note, a)
  assert.deepEqual([link.tail, link.head, link.model], [note, a, null])
  const line = studio.draw('FreeLine', { x1: 1, y1: 2, x2: 3, y2: 4 })
  assert.equal(line.points.__write(), '1:2;3:4')
})

test('what cannot be created changes nothing', () => {
  const studio = new Studio()
  const { factory, root, diagram } = studio
  const a = studio.draw('UMLClass')
  const before = studio.text()
  const count = studio.announced.length
  // A regular expression is tried on the error's text. Any other reason must be the very value
  // thrown, so the factory throws these messages as plain strings.
  const refused = (create: () => unknown, reason: unknown) =>
    assert.throws(create, error => (reason instanceof RegExp ? reason.test(String(error)) : error === reason))
  const text = 'UMLClass cannot be placed here.'
  // The parent is a view here, and a model can't be placed in one.
  refused(() => factory.createModelAndView({ id: 'UMLClass', diagram, parent: a }), text)
  refused(() => factory.createModel({ id: 'UMLClass', parent: null }), text)
  refused(() => factory.createDiagram({ id: 'UMLClassDiagram' }), 'UMLClassDiagram cannot be placed here.')
  const precondition = ({ parent }: CreationOptions) => factory.assert(parent !== root, 'Not here')
  refused(() => factory.createModelAndView({ id: 'Note', diagram, parent: root, precondition }), 'Not here')
  refused(() => studio.connect('UMLDependency', a, null), 'Invalid connection (UMLDependency)')
  refused(() => studio.connect('NoteLink', null, a), 'Invalid connection (NoteLink)')
  refused(() => studio.draw('UMLClass', { field: 'pets' }), /no list "pets"/)
  refused(() => studio.draw('UMLClass', { viewType: 'Pet' }), /not a constructor/)
  // Unlike the calls above, this one doesn't throw: it returns null and reports the wrong field on
  // the console.
  const errors = errorsOf(() => {
    assert.equal(factory.createModel({ id: 'UMLClass', parent: root, field: 'pets' }), null)
  })
  assert.deepEqual(errors, ['Engine.addModel(): pets is not defined in parent parameter.'])
  // Two of the refused drawings failed inside an edit, and they too must leave no trace in the
  // project.
  assert.equal(studio.text(), before)
  assert.equal(studio.announced.length, count)
})

test('a dropped element brings its relationships to those already shown', () => {
  const studio = new Studio()
  const { diagram } = studio
  const home = studio.add('UMLPackage')
  const [a, b, c] = ['a', 'b', 'c'].map(name => studio.add('UMLClass', home, { name }))
  const relate = (source: any, target: any) => studio.add('UMLDependency', home, { source, target })
  const [toB, fromB, self] = [relate(a, b), relate(b, a), relate(a, a)]
  // c is not shown in the diagram, so this relationship gets no edge when a is dropped.
  relate(a, c)
  const constraint = studio.add('UMLConstraint', a)

  const viewB = studio.creating(() => studio.drop(b))
  assert.equal(viewB.showNamespace, true)
  assert.deepEqual([viewB.left, viewB.top], [40, 60])
  const ends = (edges: any[]) => edges.map(each => [each.model, each.tail, each.head])
  const viewA = studio.creating(() => studio.drop(a))
  assert.equal(studio.lastName, 'add view with relations')
  // The first two views are those of b and a; the edges follow them.
  const edges = diagram.ownedViews.slice(2)
  assert.deepEqual(ends(edges), [
    [toB, viewA, viewB],
    [fromB, viewB, viewA],
    [self, viewA, viewA],
  ])
  const again = studio.creating(() => studio.drop(a))
  // With a second view of a, its relationship to itself appears twice more: from the new view to
  // the old one, and from the new view to itself.
  assert.deepEqual(ends(studio.repository.getEdgeViewsOf(again).filter((each: any) => each.model === self)), [
    [self, again, viewA],
    [self, again, again],
  ])
  const note = studio.creating(() => studio.drop(constraint))
  // The constraint is linked to both views of the class that it belongs to.
  const links = studio.repository.getEdgeViewsOf(note)
  assert.deepEqual(
    links.map((each: any) => [each.getClassName(), each.head]),
    [
      ['UMLConstraintLinkView', viewA],
      ['UMLConstraintLinkView', again],
    ],
  )
})

test('a dropped relationship shows its ends one by one, then itself', () => {
  // The same steps must work for relationships with source and target and for those with two ends.
  for (const make of [relate.bind(null, 'UMLDependency'), associate]) {
    const studio = new Studio()
    const { diagram } = studio
    const [from, to] = [studio.add('UMLClass'), studio.add('UMLClass')]
    const relationship = studio.engine.addModel(studio.root, 'ownedElements', make(from, to))

    // The first drop shows only the head, at the place of the drop. The second adds the tail 100
    // lower, at 160, and with it the edge, as both ends are there now.
    const head = studio.creating(() => studio.drop(relationship))
    assert.deepEqual([head.model, head.top], [to, 60])
    const tail = studio.creating(() => studio.drop(relationship))
    assert.deepEqual([tail.model, tail.top], [from, 160])
    const edge = diagram.ownedViews[2]
    assert.deepEqual([edge.model, edge.tail, edge.head], [relationship, tail, head])

    const before = studio.text()
    // With everything shown, a third drop creates nothing: it selects the edge and both ends, and
    // tells the user.
    assert.equal(studio.drop(relationship), null)
    assert.deepEqual(studio.selected, [edge, tail, head])
    assert.deepEqual(studio.alerts, ['Relationship View is already existed in this Diagram.'])
    assert.equal(studio.text(), before)

    // Only the edge is deleted. As both ends are still shown, a single drop brings it back between
    // them and selects it alone.
    studio.engine.deleteElements([], [edge])
    const shown = studio.creating(() => studio.drop(relationship))
    assert.deepEqual([shown.model, shown.tail, shown.head], [relationship, tail, head])
    assert.deepEqual(
      studio.selected.map(each => each._id),
      [shown._id],
    )
  }
})

test('a relationship that has lost an end shows nothing', () => {
  const studio = new Studio()
  studio.draw('Note') // a view without a model is no view of the missing end
  // Neither source nor target is given, so there is no end that could be shown.
  const loose = studio.add('UMLDependency')
  const before = studio.text()
  assert.equal(studio.drop(loose), null)
  assert.equal(studio.text(), before)
})

test('a dropped diagram becomes a link, and on itself a frame', () => {
  const studio = new Studio()
  const frame = studio.creating(() => studio.drop(studio.diagram))
  assert.deepEqual([frame.getClassName(), frame.model], ['UMLFrameView', studio.diagram])
  // The frame starts where it was dropped and measures 700 by 600.
  assert.deepEqual([frame.left, frame.top, frame.right, frame.bottom], [40, 60, 740, 660])
  const other = studio.add('UMLClassDiagram')
  const link = studio.creating(() => studio.drop(other))
  assert.deepEqual([link.model.name, link.model.reference], ['Hyperlink1', other])
  // The drop names no parent; the link's model lands in the root, which also owns the diagram.
  assert.equal(link.model._parent, studio.root)
})
