/*
 * Types UML notation into elements through the notation commands and compares what they hold
 * afterwards with a short text made by facts. The big table goes through Model.type, which adds an
 * element, runs the command, undoes and redoes it, and types the element's own notation once more.
 * The other tests call the commands directly, for notices, the lookup of equal names, removed
 * parameters, association ends and failures. Notices end up in one list that the tests share.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { notationCommands } from '../../app/extensions/essential/uml/typed-texts/commands.js'
import { errorsOf } from '../support/console.js'
import { make } from '../support/elements.js'
import { TestProject } from '../support/project.js'

/**
 * Filled by the replaced toast below and never emptied by itself, so a test that counts notices
 * has to clear it first.
 */
const notices: string[] = []
Object.assign(app, { toast: { error: (text: string) => notices.push(text) } })

/**
 * The middle part of the command's name. A kind that is absent here, such as UMLClass or
 * UMLUseCase, falls back to uml:set-name-expression.
 */
const notations: Record<string, string> = {
  UMLAttribute: 'attribute',
  UMLOperation: 'operation',
  UMLTemplateParameter: 'template-parameter',
  UMLObject: 'object',
  UMLSlot: 'slot',
  UMLLifeline: 'lifeline',
  UMLMessage: 'message',
  UMLTransition: 'transition',
}
/**
 * The field of the owner that takes the new element. For other kinds undefined is passed on to
 * add.
 */
const owners: Record<string, string> = {
  UMLAttribute: 'attributes',
  UMLOperation: 'operations',
  UMLTemplateParameter: 'templateParameters',
  UMLTransition: 'ownedElements',
}
/**
 * The order here is the order in the expected texts: visibility comes before type, and guard
 * before effects.
 */
const fields = [
  ...['visibility', 'stereotype', 'direction', 'type', 'parameterType', 'classifier', 'multiplicity'],
  ...['defaultValue', 'value', 'selector', 'assignmentTarget', 'arguments', 'represent'],
  ...['parameters', 'triggers', 'guard', 'effects'],
]
/**
 * Left out of the facts, so that an expected text names a visibility or direction only where it
 * differs from these.
 */
const usual: Record<string, string> = { visibility: 'public', direction: 'in' }

/** The name and what else there is: 'size private type={Integer}', where braces mark an element. */
function facts(element: any): string {
  const parts = fields.flatMap(field => {
    const value = element[field]
    // Null, empty texts and empty lists count as absent, so clearing a field and never setting it
    // look alike.
    if (!value || value.length === 0 || value === usual[field]) return []
    if (field === 'visibility') return value
    if (Array.isArray(value)) return `${field}=(${value.map(facts).join(', ')})`
    // What a lifeline represents is told with its own facts, because typing 'a[1]: Integer' sets
    // the type there and not on the lifeline.
    if (field === 'represent') return `represent=(${facts(value)})`
    // Braces keep a found element apart from mere text: 'size: Integer' gives type={Integer},
    // whereas 'size: int' gives type=int, as the model has nothing named int.
    return `${field}=${typeof value === 'string' ? value : `{${value.name}}`}`
  })
  // An element without a name would start with a blank, hence the trim: ': Integer' becomes
  // 'classifier={Integer}'.
  return [element.name, ...parts].join(' ').trim()
}

/**
 * Holds the few named elements that texts can refer to. The fields are set in the order written,
 * so the profile has to stand before the stereotype that is added to it.
 */
class Model extends TestProject {
  readonly profile = this.add('UMLProfile', this.root, { name: 'Profile' })
  readonly entity = this.add('UMLStereotype', this.profile, { name: 'entity' })
  readonly integer = this.add('UMLDataType', this.root, { name: 'Integer' })
  readonly owner = this.add('UMLClass', this.root, { name: 'Owner' })

  /** Types a text over a new element. Answers what it is then, or "refused"; the edit takes one step of undo. */
  type(kind: string, given: Record<string, unknown>, value: string): string {
    const element = this.add(kind, this.owner, make(kind, given), owners[kind])
    const options = { model: element, value, result: true }
    const command: any = notationCommands[`uml:set-${notations[kind] ?? 'name'}-expression`]
    // Taken after the element was added, so that the single undo below has to lead back to the new
    // element and not to the empty owner.
    const before = this.text()
    command(options)
    // The command answers through the options: it sets result to false when it refuses.
    if (!options.result) {
      assert.equal(this.text(), before, 'a refused text changes nothing')
      return 'refused'
    }
    const after = this.text()
    this.checkIndexes()
    this.repository.undo()
    assert.equal(this.text(), before, 'undone')
    this.repository.redo()
    assert.equal(this.text(), after, 'redone')
    // Looked up again, since undo and redo have passed over the element in the meantime.
    const present = this.live(element)
    const found = facts(present)
    // '--count' makes a private element named '-count'. Typed again, that name would lose its
    // dash, which is read as the mark for private, so the round trip is skipped.
    if (present.name.startsWith('-')) return found // shown, it would be a mark
    // The element's own notation has to be accepted in turn and to leave the facts as they were.
    const again = { model: present, value: present.textualNotation, result: true }
    command(again)
    assert.deepEqual([again.result, facts(present)], [true, found], `"${again.value}" means the same`)
    return found
  }
}

const parameter = (name: string, more?: object) => make('UMLParameter', { name, ...more })
/**
 * The result of an operation is a parameter without a name whose direction is return.
 */
const result = (type: unknown) => parameter('', { type, direction: 'return' })

test('a typed line sets what it says', () => {
  const model = new Model()
  // A function, so that every case that calls it gets parameters of its own. The same holds for
  // going.
  const xyz = () => ({ parameters: [...'xyz'].map(name => parameter(name)).concat(result('int')) })
  // Brackets behind an attribute's name without a type are read as a multiplicity only if they
  // repeat the present one. With 0..1 given, 'sizes[0..1] = 2' keeps it, while 'sizes[2]' becomes
  // the whole name and the multiplicity goes.
  const sized = { multiplicity: '0..1' }
  const going = () => ({
    triggers: [make('UMLEvent', { name: 'x' })],
    guard: 'old',
    effects: ['p', 'q'].map(name => make('UMLOpaqueBehavior', { name })),
  })
  // Adds the attribute as soon as the table is built, hence before the first text is typed.
  const role = () => ({ represent: model.add('UMLAttribute', model.owner, { name: 'role' }, 'attributes') })
  // A part that is missing from a text is mostly cleared, with exceptions. A class typed without a
  // mark keeps its visibility. A transition without brackets keeps its guard, but loses triggers
  // and effects that are not typed: an empty text leaves just guard=old. A typed effect takes the
  // place of the first one and the second stays, so '/ act' over p and q gives (act, q). The
  // result of an operation keeps its place in the list, even in front of the other parameters.
  const cases: [kind: string, given: Record<string, unknown>, text: string, expected: string][] = [
    ['UMLClass', {}, '<< entity >> Customer', 'Customer stereotype={entity}'],
    ['UMLClass', {}, '<<entity>>Customer', 'Customer stereotype={entity}'],
    ['UMLClass', {}, '<<fast>> Customer', 'Customer stereotype=fast'],
    ['UMLClass', { stereotype: 'old', visibility: 'private' }, 'A\t', 'A private'],
    ['UMLClass', {}, ' << entity >> Customer', 'refused'],
    ['UMLClass', {}, '-count', 'count private'],
    ['UMLClass', {}, '--count', '-count private'],
    ['UMLClass', {}, '<<a>> ~ b', 'b package stereotype=a'],
    ['UMLClass', {}, 'Foo: Bar', 'refused'],
    ['UMLClass', {}, '«entity» Order Item 😀', '«entity» Order Item 😀'],
    ['UMLClass', {}, '', 'refused'],
    ['UMLClass', {}, '  ', 'refused'],

    ['UMLAttribute', {}, 'size: Integer = 0', 'size type={Integer} defaultValue=0'],
    ['UMLAttribute', {}, '#size :int[*]', 'size protected type=int multiplicity=*'],
    ['UMLAttribute', { type: 'int', defaultValue: '1' }, 'size[0..1]', 'size[0..1]'],
    ['UMLAttribute', sized, 'size: int[]', 'size type=int'],
    ['UMLAttribute', {}, 'size: Integer[0..n]', 'refused'],
    ['UMLAttribute', {}, 'all: List< T >', 'all type=List< T >'],
    ['UMLAttribute', {}, 'all: Map< K, V >', 'refused'],
    ['UMLAttribute', sized, 'sizes[0..1] = 2', 'sizes multiplicity=0..1 defaultValue=2'],
    ['UMLAttribute', sized, 'sizes[2]', 'sizes[2]'],
    ['UMLAttribute', sized, 'sizes[2][0..1]', 'sizes[2] multiplicity=0..1'],

    ['UMLOperation', xyz(), 'op(a: int, b)', 'op parameters=(a type=int, b)'],
    ['UMLOperation', xyz(), 'op', 'op'],
    ['UMLOperation', xyz(), 'op( )', 'op'],
    ['UMLOperation', {}, 'op(): R', 'op parameters=(direction=return type=R)'],
    ['UMLOperation', {}, 'op()[2]', 'op'],
    ['UMLOperation', {}, 'op(): R[2] ', 'refused'],
    [
      'UMLOperation',
      { parameters: [result('int'), parameter('x', sized)] },
      'op(y[0..1], inout z: T[2] = 1, input): R[*]',
      'op parameters=(direction=return type=R multiplicity=*, y multiplicity=0..1, ' +
        'z direction=inout type=T multiplicity=2 defaultValue=1, input)',
    ],
    ['UMLOperation', { parameters: [result(null)] }, 'op', 'op parameters=(direction=return)'],
    ['UMLOperation', {}, 'op(in : T)', 'refused'],
    ['UMLOperation', {}, 'op(a,)', 'refused'],

    ['UMLTemplateParameter', {}, 'T: Integer = Foo', 'T parameterType=Integer defaultValue=Foo'],

    ['UMLObject', { name: 'a' }, ': Integer', 'classifier={Integer}'],
    ['UMLObject', { name: 'a', stereotype: 'b', classifier: 'C' }, ' ', ''],
    ['UMLObject', {}, "ann's : Map[K]", "ann's classifier=Map[K]"],

    ['UMLSlot', {}, 'size: int = 3', 'size type=int value=3'],

    ['UMLLifeline', role(), 'a[1]: Integer', 'a selector=1 represent=(role type={Integer})'],
    ['UMLLifeline', {}, 'a: B', 'a'],

    ['UMLMessage', {}, 'r = get(a, b)', 'get assignmentTarget=r arguments=a, b'],
    ['UMLMessage', { assignmentTarget: 'r', arguments: 'a' }, 'get ', 'get'],
    ['UMLMessage', {}, 'get()', 'refused'],
    ['UMLMessage', {}, 'get(a) ', 'refused'],

    ['UMLTransition', going(), 'e1, e2 [g] / act', 'triggers=(e1, e2) guard=g effects=(act, q)'],
    ['UMLTransition', going(), '[x > 0 ] / a', 'guard=x > 0 effects=(a, q)'],
    ['UMLTransition', going(), '[g] / go', 'guard=g effects=(go, q)'],
    ['UMLTransition', going(), ' [g]', 'guard=g'],
    ['UMLTransition', going(), 'e / p', 'triggers=(e) guard=old effects=(p, q)'],
    ['UMLTransition', {}, ' , e / go', 'triggers=(e) effects=(go)'],
    ['UMLTransition', going(), '', 'guard=old'],
  ]
  // The cases share one model, in which their elements pile up. Comparing whole lists shows every
  // differing row at once, together with its kind and text.
  const shown = cases.map(([kind, given, text]) => [kind, text, model.type(kind, given, text)])
  assert.deepEqual(
    shown,
    cases.map(([kind, _, text, expected]) => [kind, text, expected]),
  )
})

test('whoever is refused learns why', () => {
  const model = new Model()
  for (const text of ['Log in / sign up', '']) {
    notices.length = 0
    assert.equal(model.type('UMLUseCase', {}, text), 'refused')
    assert.equal(notices.length, 1)
    // The part of the text that could not be read is quoted from the slash on; an empty text has
    // nothing to quote.
    assert.ok(notices[0].startsWith(text ? '"/ sign up" is not understood' : 'Something is missing'))
  }
})

test('a type or stereotype stays as long as its name is there', () => {
  const model = new Model()
  const home = model.add('UMLPackage')
  // Hides the imported make inside this test: here the elements go straight into the package.
  const make = (kind: string) => model.add(kind, home, { name: 'Same' })
  // Rivals with the same name at the root, so that a lookup by name has more than one candidate.
  for (const kind of ['UMLClass', 'UMLStereotype']) model.add(kind, model.root, { name: 'Same' })
  const [type, stereotype] = [make('UMLClass'), make('UMLStereotype')]
  const attribute = model.add('UMLAttribute', model.owner, { type, stereotype }, 'attributes')
  const template = model.add(
    'UMLTemplateParameter',
    model.owner,
    { parameterType: type },
    'templateParameters',
  )
  const say = (name: string, element: any, value: string) =>
    (notationCommands[`uml:set-${name}-expression`] as any)({ model: element, value })

  // The name in the text equals that of the linked elements, so the links are kept without a new
  // search.
  say('attribute', attribute, '<<Same>>renamed : Same')
  assert.deepEqual([attribute.name, attribute.type, attribute.stereotype], ['renamed', type, stereotype])
  say('attribute', attribute, '<<Same>>renamed : Other')
  // The type Other has broken the link, so Same is now searched for, and the search does not end
  // at the class in the package.
  say('attribute', attribute, '<<Same>>renamed : Same')
  assert.notEqual(attribute.type, type, 'looked for from the attribute outward')
  // This link was never broken, so the class in the package is kept although a search could find
  // another.
  say('template-parameter', template, 'T: Same')
  assert.equal(template.parameterType, type)
})

test('what an operation no longer has vanishes from everywhere', () => {
  const model = new Model()
  const operation = model.add('UMLOperation', model.owner, {}, 'operations')
  const [x, y] = ['x', 'y'].map(name => model.add('UMLParameter', operation, { name }, 'parameters'))
  const node = model.add('UMLActivityParameterNode', model.owner, { parameter: y })
  // The dependency joins two parameters that are about to go, and the node above refers to one of
  // them; the first has to vanish, the second merely to lose its reference.
  model.add('UMLDependency', model.owner, { source: x, target: y })
  const setOperation: any = notationCommands['uml:set-operation-expression']
  // A text without parentheses stands for an operation without parameters, so x and y are both
  // removed.
  model.edit(() => setOperation({ model: operation, value: 'op' }))
  assert.equal(model.live(node).parameter, null)
  assert.deepEqual(model.live(model.owner).ownedElements, [node].map(model.live, model))
})

test("the end of a relationship keeps its stereotype's name", () => {
  const model = new Model()
  const association = model.add('UMLAssociation', model.owner)
  const setName: any = notationCommands['uml:set-name-expression']
  // With set-model the text goes to the element in that field, here the second end, and the
  // association keeps its empty name.
  const options = { model: association, 'set-model': 'end2', value: '<<entity>> id', result: true }
  model.edit(() => setName(options))
  const { end2, name } = model.live(association)
  // The end holds the stereotype as plain text, although the model has an element of that name,
  // which a class would be linked to.
  assert.deepEqual([end2.name, end2.stereotype, name], ['id', 'entity', ''])
  assert.equal(end2.textualNotation, '<<entity>>id')
})

test('a failure is refused too, and reported', () => {
  const setName: any = notationCommands['uml:set-name-expression']
  // Without an element the command fails inside. The failure must not reach the caller, but shows
  // as one reported error and a refusal.
  const options = { model: null, value: 'A', result: true }
  assert.equal(errorsOf(() => setName(options)).length, 1)
  assert.equal(options.result, false)
})
