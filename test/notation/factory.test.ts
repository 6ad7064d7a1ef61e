/*
 * Runs a factory's registration tables and creation calls without a user interface. The placement
 * tests lay out views with known coordinates, pass a plain options object to `createModelAndView`,
 * and look at what the factory wrote into that object or handed to the registered function. The
 * rest covers reported mistakes, the merging of initial values, and refusals, which are thrown as
 * plain strings rather than errors.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { Canvas, Point } from 'tessaly/core/core.js'
import { assignInitObject } from 'tessaly/notation/creation-options.js'
import { Factory } from 'tessaly/notation/factory.js'
import { errorsOf } from '../support/console.js'
import { TestProject } from '../support/project.js'
import { RecordingContext } from '../support/recording-context.js'

test('an unknown identifier is reported, and the first registration stays', () => {
  const factory = new Factory()
  // Two distinct functions that both return null: only their identity can tell at the end which
  // registration survived.
  const [first, second] = [() => null, () => null]
  const diagram: any = new type.UMLClassDiagram()
  const errors = errorsOf(() => {
    factory.registerDiagramFn('A', first)
    factory.registerDiagramFn('A', second)
    // `constructor` and `toString` are inherited by every ordinary object. The first registration
    // under such a name must therefore pass silently, and looking one up that was not registered
    // must find nothing.
    factory.registerModelFn('constructor', first)
    factory.registerModelFn('constructor', second)
    factory.registerModelAndViewFn('A', first, { viewType: 'X' })
    factory.registerModelAndViewFn('A', second, { viewType: 'Y' })
    factory.registerViewOfFn('UMLObjectDiagram', first)
    factory.registerViewOfFn('UMLObjectDiagram', second)
    assert.equal(factory.createDiagram({ id: 'toString' }), null)
    // `A` is known for diagrams and for model with view, but not for models, so this fails only if
    // each kind has its own table.
    assert.equal(factory.createModel({ id: 'A' }), null)
    assert.equal(factory.createModelAndView({ id: 'B' }), null)
    assert.equal(factory.createViewOf({ diagram }), null)
  })
  // The whole list is compared, so a first registration that logged anything, or a failed creation
  // that logged twice, would break it too.
  assert.deepEqual(errors, [
    'Factory.registerDiagramFn(): Already registered id: A',
    'Factory.registerModelFn(): Already registered id: constructor',
    'Factory.registerModelAndViewFn(): Already registered id: A',
    'Factory.registerViewOfFn(): Already registered diagram type: UMLObjectDiagram',
    'Factory.createDiagram(): No such function of options.id: toString',
    'Factory.createModel(): No such function of options.id: A',
    'Factory.createModelAndView(): No such function of id: B',
    'Factory.createViewOf(): No function is registered for diagram type: UMLClassDiagram',
  ])
  assert.equal(factory.modelAndViewFn.A, first)
  assert.deepEqual(factory.modelAndViewOptions.A, { viewType: 'X' })
})

test('toolbox options decide about container, ends and the least size', () => {
  const { factory } = new TestProject()
  factory.registerModelAndViewFn('UMLClass', () => null)
  const packageView = Object.assign(new type.UMLPackageView(), { model: new type.UMLPackage() })
  const classView = Object.assign(new type.UMLClassView(), { model: new type.UMLClass() })
  // The package covers 0 to 200 both ways, the class 300 to 350 across and 0 to 50 down. The
  // coordinates in the cases below are chosen against these two boxes.
  Object.assign(packageView, { left: 0, top: 0, width: 200, height: 200 })
  Object.assign(classView, { left: 300, top: 0, width: 50, height: 50 })
  const diagram = new type.UMLClassDiagram()
  for (const view of [packageView, classView]) diagram.addOwnedView(view)
  // Stands for a pointer that ended on `headView`. The marker `'given'` shows whether the factory
  // replaced the parent or left it alone.
  const over = (headView: any) => ({ headView, headModel: headView.model, parent: 'given' })

  // Each case checks only the options it expects. In the fifth, the point 310, 10 lies in the
  // class and becomes the head, while the package given as tail is cleared because it is not
  // connectable. A box from 0, 100 to 200, 200 still fits the package, but one starting at -80
  // does not. For the least size, 100 to 100 becomes 160 and a height of 300 stays; a drag back
  // from 100 to 20 also ends at 160, counted from `x1`.
  const cases: [given: object, expected: object][] = [
    [{}, { modelType: 'UMLClass', viewType: 'UMLClassView' }],
    [
      { ...over(classView), parasitic: true },
      { containerView: classView, parent: classView.model },
    ],
    [
      { ...over(packageView), 'container-views': ['Unknown', 'UMLPackageView'] },
      { containerView: packageView, parent: packageView.model },
    ],
    [
      { ...over(classView), 'container-views': ['UMLPackageView'] },
      { containerView: undefined, parent: 'given' },
    ],
    [
      { x1: 100, y1: 100, x2: 310, y2: 10, tailView: packageView, 'connectable-views': ['UMLClassView'] },
      { tailView: null, tailModel: null, headView: classView, headModel: classView.model },
    ],
    [
      { x1: 0, y1: 100, x2: 200, y2: 200, 'container-views': ['UMLPackageView'] }, // the pointer ended at 203, 203
      { containerView: packageView, parent: packageView.model },
    ],
    [
      { x1: -80, y1: 100, x2: 0, y2: 200, 'container-views': ['UMLPackageView'] },
      { containerView: undefined },
    ],
    [
      { ...over(classView), 'self-connection': true },
      { tailView: classView, tailModel: classView.model },
    ],
    [
      { x1: 100, x2: 100, 'min-width': 60, y1: 0, y2: 300, 'min-height': 60 },
      { x2: 160, y2: 300 },
    ],
    [{ x1: 100, x2: 20, 'min-width': 60 }, { x2: 160 }],
  ]
  for (const [given, expected] of cases) {
    // A fresh object for each case, because the factory changes it in place. `given` is spread
    // last so that a case can override the defaults.
    const options: any = { id: 'UMLClass', diagram, editor: { canvas: null }, ...given }
    factory.createModelAndView(options)
    // The comparison is strict, so views and models must be the very same objects. An expected
    // `undefined` is also met by an option that was never set.
    for (const [name, value] of Object.entries(expected)) assert.equal(options[name], value, name)
  }
})

test('a tool that refuses a line goes on to the box beneath it, or to the one just beside', () => {
  const { factory } = new TestProject()
  const diagram: any = new type.UMLClassDiagram()
  const add = (view: any, model: any, place: object) =>
    diagram.addOwnedView(Object.assign(view, { model }, place))
  const box = { left: 0, top: 0, width: 100, height: 50 }
  add(new type.UMLPackageView(), new type.UMLPackage(), box)
  add(new type.UMLAssociationView(), new type.UMLAssociation(), {})
  // The order of `ownedViews` follows the adding: the box first, then the line, which so lies
  // above it.
  const [home, line] = diagram.ownedViews
  // A level line at y 25 from x -100 to 200. It crosses the box, which ends at x 100, and runs on
  // beyond it.
  line.points.__read('-100:25;200:25')

  const canvas = new Canvas(new RecordingContext())
  // Registers a tool that throws when an end is absent or is an instance of `refused`, then uses
  // it at `x` with the line as both ends. The answer holds the ends and the container that the
  // tool was finally called with.
  const ends = (refused: any, x: number, ...classes: string[]) => {
    // The identifier contains all arguments because a second registration under the same one would
    // be ignored, and the earlier function would run.
    const id = `tool ${classes} ${refused} ${x}`
    factory.registerModelAndViewFn(id, (_parent, _diagram, { tailView, headView, containerView }) => {
      if (!tailView || !headView || tailView instanceof refused || headView instanceof refused)
        throw 'refused'
      return [tailView, headView, containerView] as any
    })
    const [from, to] = [new Point(x, 24), new Point(x, 26)]
    const views = { tailView: line, headView: line, 'container-views': classes }
    return factory.createModelAndView({ id, diagram, editor: { canvas, diagram }, from, to, ...views })
  }
  // No view is a `Point`, so this tool refuses nothing and keeps the line it was given.
  assert.deepEqual(ends(Point, 20), [line, line, undefined], 'takes anything')
  assert.deepEqual(ends(type.UMLAssociationView, 20), [home, home, undefined], 'joins boxes only')
  // x 107 is 7 beyond the box's right edge and still reaches it. At 120, which is 20 beyond,
  // nothing is found and the refusal comes out to the caller.
  assert.deepEqual(ends(type.UMLAssociationView, 107), [home, home, undefined], 'has just missed it')
  assert.deepEqual(ends(Point, 20, 'UMLPackageView'), [line, line, home], 'no line contains anything')
  assert.throws(
    () => ends(type.UMLAssociationView, 120),
    reason => reason === 'refused',
  )
})

test('initial values are merged into objects and lists, and set elsewhere', () => {
  const other = new type.UMLClass()
  const elem = { name: 'A', font: { size: 13, style: 0 }, points: [1, 2, 3], reference: new type.UMLClass() }
  // Objects and lists are merged by key: `size` changes while `style` stays, and `[9]` replaces
  // only index 0 of `[1, 2, 3]`. A model element is exchanged as a whole, an empty string still
  // overwrites, and an absent field is added.
  assignInitObject(elem, { name: '', font: { size: 20 }, points: [9], reference: other, added: { a: 1 } })
  assert.deepEqual(elem, {
    name: '',
    font: { size: 20, style: 0 },
    points: [9, 2, 3],
    reference: other,
    added: { a: 1 },
  })
})

test('a creation is refused with a text for the user', () => {
  const { factory } = new TestProject()
  assert.throws(
    () => factory.assert(false),
    error => error === 'Assertion failed',
  )
  // Any falsy value refuses, not just `false`; the given text then takes the place of the default
  // one.
  assert.throws(
    () => factory.assert(0, 'No'),
    error => error === 'No',
  )
})
