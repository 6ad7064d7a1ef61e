/** Files that strangers made, or that were damaged, and what a project has of them. */
import assert from 'node:assert/strict'
import test from 'node:test'
import { errorsOf } from '../support/console.js'
import { TestProject } from '../support/project.js'

/**
 * The form in which a file points to another element by its identifier.
 */
const ref = (identifier: string) => ({ $ref: identifier })

/**
 * The identifier doubles as the name, so a numeric one also gives a numeric name. `fields` comes
 * last and can replace any of these, even the owner.
 */
const make = (_type: string, _id: unknown, fields: object = {}) => ({
  _type,
  _id,
  _parent: ref('P'),
  name: _id,
  ...fields,
})

/**
 * An intact part: its label field points to the label that it holds itself.
 */
const compartment = make('UMLNameCompartmentView', 'C', {
  nameLabel: ref('L'),
  subViews: [make('LabelView', 'L')],
})

/**
 * Intact as it stands; a case overrides just the field it wants damaged. Every view made here
 * shares the compartment's identifiers C and L, so two views in one file also repeat those.
 */
const view = (fields: object = {}) =>
  make('UMLClassView', 'V', {
    model: ref('A'),
    nameCompartment: ref('C'),
    subViews: [compartment],
    ...fields,
  })

const drawn = (...ownedViews: object[]) => [
  make('UMLClass', 'A'),
  make('UMLClassDiagram', 'D', { ownedViews }),
]

/**
 * Follows the fields without any check, so a compartment that was not restored makes the case fail
 * with an exception.
 */
const labelsOf = ({ ownedViews }: any) => ownedViews.map((each: any) => each.nameCompartment.nameLabel)
const diagram = () => app.repository.get('D')

/**
 * `found` runs after loading and gets the project's root; what it answers is compared with
 * `expected`.
 */
const cases: [fault: string, ownedElements: object[], found: (project: any) => unknown, expected: unknown][] =
  [
    [
      'owners in a circle',
      [
        make('UMLPackage', 'A', { _parent: ref('A') }),
        make('UMLPackage', 'B', {
          _parent: ref('C'),
          ownedElements: [make('UMLClass', 'C', { _parent: ref('B') })],
        }),
      ],
      () => ['A', 'B', 'C', 'P'].map(each => app.repository.get(each).getPathname()),
      ['A', 'B', 'B::C', 'P'],
    ],
    [
      'an element that names no owner',
      [make('UMLClass', 'A', { _parent: undefined })],
      ({ ownedElements }) => {
        // The list is copied because deleting takes elements out of the original. The element can
        // only leave that list if loading has given it an owner.
        app.engine.deleteElements([...ownedElements], [])
        return ownedElements.length
      },
      0,
    ],
    [
      'a line without an end, a message that lies on it, and a note about that',
      drawn(
        make('UMLDependencyView', 'E', { model: ref('A'), tail: ref('N') }),
        make('UMLCommMessageView', 'M', { model: ref('A'), hostEdge: ref('E') }),
        make('UMLNoteLinkView', 'K', { tail: ref('N'), head: ref('M') }),
        make('UMLNoteView', 'N'),
      ),
      () => diagram().ownedViews.map(({ _id }: any) => _id),
      ['N'],
    ],
    [
      'a number for a name',
      [make('UMLClass', 2027)],
      () => app.repository.search('202').map(({ name }: any) => name),
      ['2027'],
    ],
    [
      'a view whose place is no number',
      drawn(view({ left: null, top: '40', width: 'wide' })),
      () => [diagram().ownedViews[0]].map(({ left, top, width }: any) => [left, top, width]),
      [[0, 40, 0]],
    ],
    [
      'no identifiers',
      [make('UMLClass', null), make('UMLClass', null)],
      ({ ownedElements }) =>
        new Set(ownedElements.map(({ _id }: any) => typeof _id === 'string' && _id)).size,
      2,
    ],
    [
      'an element among the views',
      drawn(make('UMLClass', 'B'), view()),
      () => [diagram().ownedViews.length, app.repository.get('B')],
      [1, undefined],
    ],
    [
      'parts of a view that are lost, or something else',
      drawn(
        view({ _id: 'V1', nameCompartment: ref('nobody') }),
        view({ _id: 'V2', nameCompartment: ref('A') }),
      ),
      () => labelsOf(diagram()).map((label: any) => label.getDiagram() === diagram()),
      [true, true],
    ],
    [
      'the same part of a view twice',
      drawn(view({ subViews: [compartment, compartment] })),
      () => labelsOf(diagram()).map((label: any) => label.getDiagram() === diagram()),
      [true],
    ],
    [
      'the same view twice',
      drawn(view(), view()),
      () => labelsOf(diagram()).map((label: any) => diagram().ownedViews.indexOf(label._parent._parent)),
      [0, 1],
    ],
  ]

for (const [fault, ownedElements, found, expected] of cases) {
  test(`a file with ${fault}`, () => {
    // The cases use the same identifiers P, A and D, so each needs a project of its own.
    const project = new TestProject()
    // The project itself names A as its owner, so every case also loads a root that claims to lie
    // inside something.
    const data = { _type: 'Project', _id: 'P', _parent: ref('A'), name: 'P', ownedElements }
    errorsOf(() => project.manager.loadFromJson(data))
    assert.deepEqual(found(project.root), expected)
    // Comes after `found`, which may have changed the project, as the deletion above does.
    project.checkIndexes()
    const text = project.text()
    // What was mended has to be stable: written, loaded and written again, it gives the same text,
    // so a second load has nothing left to change.
    project.manager.loadFromJson(text)
    assert.equal(project.text(), text)
  })
}
