/*
 * Compares the texts and icon names that UML elements produce with fixed expectations, mostly
 * through tables of cases. The elements at the top are built once and shared, and later cases name
 * them as types, signatures or stereotypes. The same element often appears under several options
 * or in several tests, so the tables together show how display strings, textual notations and
 * explorer texts differ. The notation is loaded before anything is made, since `make` needs its
 * classes.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { associate, make, relate } from '../support/elements.js'
import { loadNotation } from '../support/model.js'

await loadNotation('uml')

/**
 * Switches on every part these cases ask for; a case with undefined instead shows what remains by
 * default.
 */
const everything = {
  showVisibility: true,
  stereotypeDisplay: 'label',
  showType: true,
  showMultiplicity: true,
  showProperty: true,
  showOperationSignature: true,
}
const named = (kind: string, ...names: string[]) => names.map(name => make(kind, { name }))
const tag = (name: string, number: number, hidden = false) =>
  make('Tag', { name, kind: 'number', number, hidden })

const int = make('UMLDataType', { name: 'int' })
const order = make('UMLClass', { name: 'Order' })
/**
 * As a type or classifier it adds nothing: the attribute `a` and the object `order1` are shown
 * without a colon.
 */
const nameless = make('UMLClass')
const key = make('UMLStereotype', { name: 'key' })
const count = make('UMLAttribute', {
  name: 'count',
  stereotype: key,
  visibility: 'private',
  isDerived: true,
  type: int,
  multiplicity: '1',
  defaultValue: '0',
})
/**
 * The first return parameter gives the type after the parentheses, and `surplus`, a second one,
 * appears in none of the expected texts. The direction of `x` is left at its default, which
 * display strings omit and the textual notation writes as `in`.
 */
const add = make('UMLOperation', {
  name: 'add',
  isQuery: true,
  parameters: [
    make('UMLParameter', { name: 'x', type: int }),
    make('UMLParameter', { name: 'y', type: 'String', multiplicity: '0..*', direction: 'out' }),
    make('UMLParameter', { type: 'Boolean', direction: 'return' }),
    make('UMLParameter', { name: 'surplus', direction: 'return' }),
  ],
})
/**
 * A reception has its signal's name and lists the signal's attributes as if they were parameters,
 * so Alert reads `Alert(level: int, text)`.
 */
const alert = make('UMLSignal', {
  name: 'Alert',
  attributes: [make('UMLAttribute', { name: 'level', type: int }), make('UMLAttribute', { name: 'text' })],
})
const getTotal = make('UMLOperation', {
  name: 'getTotal',
  parameters: [
    make('UMLParameter', { name: 'cart', type: 'Cart' }),
    make('UMLParameter', { type: int, direction: 'return' }),
  ],
})
/**
 * Carries both kinds of number: its own, 2a, is shown with custom numbering, while automatic
 * numbering goes by its place in the interaction.
 */
const third = make('UMLMessage', {
  guard: 'ready',
  signature: getTotal,
  arguments: 'cart',
  assignmentTarget: 'sum',
  sequenceNumber: '2a',
  iteration: 'i < 3',
})
// Two empty messages stand before `third`, so its automatic number is 3. Messages made outside an
// interaction get no number in the cases below.
make('UMLInteraction', { messages: [make('UMLMessage'), make('UMLMessage'), third] })
const numbered = { showSequenceNumber: true, sequenceNumbering: 'auto', showSignature: true, showType: true }

test('display strings', () => {
  // Each case gives an element, its options and the full text. Some pairs show which source wins:
  // a slot with a defining feature takes name, type and multiplicity from that feature, so `own`
  // becomes `count: int[1] = 42`, and without one it keeps its own. The arguments of a message
  // replace the parameters of its signature, giving `getTotal(cart)`, and without arguments the
  // signature is written out with types as `getTotal(cart: Cart):int`.
  const cases: [element: any, options: object | undefined, text: string][] = [
    [make('UMLClass', { name: 'Customer', visibility: 'private' }), { showVisibility: true }, '-Customer'],
    [make('UMLClass', { name: 'Customer', visibility: 'package' }), undefined, 'Customer'],

    [count, everything, '«key»-/count: int[1] = 0'],
    [count, undefined, '/count = 0'],
    [count, { stereotypeDisplay: 'icon', showType: true }, '/count: int = 0'],
    [
      make('UMLAttribute', { name: 'a', type: nameless, isID: true, tags: [tag('w', 3)] }),
      everything,
      '+a {id, w=3}',
    ],
    [make('UMLInputPin', { name: 'p', type: int, isOrdered: true }), everything, 'p: int {ordered}'],

    [add, everything, '+add(x: int, out y: String[0..*]): Boolean {query}'],
    [add, { showType: true }, 'add()'],
    [add, { showOperationSignature: true }, 'add(x, out y)'],

    [make('UMLReception', { signal: alert }), everything, '«signal»+Alert(level: int, text)'],
    [make('UMLReception', { name: 'r', stereotype: 's' }), everything, '«s»+r()'],

    [
      make('UMLTemplateParameter', { name: 'T', parameterType: int, defaultValue: '10' }),
      { showType: true },
      'T: int = 10',
    ],
    [
      make('UMLEnumerationLiteral', { name: 'RED', stereotype: 's', tags: [tag('n', 1)] }),
      everything,
      '«s»RED {n=1}',
    ],
    [make('UMLAssociation', { name: 'a', isDerived: true }), { showVisibility: true }, '/+a'],
    [make('UMLAssociation', { name: 'a', isDerived: true }), undefined, 'a'],

    [make('UMLObject', { name: 'order1', classifier: order }), { showType: true }, 'order1: Order'],
    [make('UMLObject', { name: 'order1', classifier: nameless }), { showType: true }, 'order1'],
    [
      make('UMLSlot', { name: 'own', type: 'x', definingFeature: count, value: '42' }),
      { showType: true },
      'count: int[1] = 42',
    ],
    [make('UMLSlot', { name: 'own', type: 'x' }), everything, '+own: x'],
    [
      make('UMLExtensionPoint', { name: 'Pay', location: 'end', stereotype: 'step' }),
      everything,
      '«step»Pay: end',
    ],
    [make('UMLObjectNode', { name: 'o', type: order }), undefined, 'o: Order'],
    [make('UMLControlFlow', { guard: 'ok', weight: '2' }), undefined, ' [ok] {weight=2}'],
    [make('UMLLifeline', { name: 'a', selector: '1', represent: count }), { showType: true }, 'a[1]: int'],

    [third, numbered, '3 [ready] *[i < 3] : sum = getTotal(cart)'],
    [third, { ...numbered, sequenceNumbering: 'custom' }, '2a [ready] *[i < 3] : sum = getTotal(cart)'],
    [make('UMLMessage', { signature: getTotal }), numbered, 'getTotal(cart: Cart):int'],
    [make('UMLMessage', { signature: getTotal, arguments: 'c' }), undefined, 'getTotal()'],
    [make('UMLMessage', { signature: alert, arguments: 'c' }), numbered, 'Alert(c)'],
    [make('UMLMessage', { name: 'm', isConcurrentIteration: true, iteration: 'i' }), undefined, '*||[i] : m'],
  ]
  for (const [element, options, text] of cases) assert.equal(element.getString(options), text)
})

test('transitions tell their course', () => {
  // Two triggers and two effects, because the two texts treat lists differently: the label names
  // both effects, the notation just the first.
  const full = {
    triggers: named('UMLEvent', 'e1', 'e2'),
    guard: 'x > 0',
    effects: named('UMLOpaqueBehavior', 'log', 'beep'),
  }
  // The name of the transition belongs to the label and never to the notation, so a transition
  // with nothing but a name has an empty notation. The guard brings its own leading space, which
  // stays when no trigger stands before it.
  const cases: [fields: Record<string, unknown>, label: string, notation: string][] = [
    [full, 'e1, e2 [x > 0] / log, beep', 'e1, e2 [x > 0] / log'],
    [{ ...full, name: 't1' }, 't1 : e1, e2 [x > 0] / log, beep', 'e1, e2 [x > 0] / log'],
    [{ guard: 'x > 0' }, ' [x > 0]', ' [x > 0]'],
    [{ name: 't1' }, 't1', ''],
  ]
  for (const [fields, label, notation] of cases) {
    const transition = make('UMLTransition', fields)
    assert.deepEqual([transition.getString(), transition.textualNotation], [label, notation])
  }
})

test('textual notations', () => {
  // These texts write stereotypes in double angle brackets and leave out visibility and the slash
  // of a derived attribute. A slot keeps its own name and type here even with a defining feature,
  // and a message prefers its own name to that of its signature: `m(c)`, not `getTotal(c)`.
  const cases: [element: any, text: string][] = [
    [make('UMLClass', { name: 'Customer', stereotype: 'entity' }), '<<entity>>Customer'],
    [make('UMLClass', { name: 'Customer', stereotype: make('UMLStereotype') }), 'Customer'],
    [count, '<<key>>count: int[1] = 0'],
    [add, 'add(in x:int, out y:String[0..*]): Boolean'],
    [make('UMLTemplateParameter', { name: 'T', stereotype: 'st', parameterType: 'int' }), '<<st>>T: int'],
    [make('UMLSlot', { name: 'own', type: 'x', definingFeature: count, value: '1' }), 'own: x = 1'],
    [make('UMLObject', { name: 'order1', classifier: order }), 'order1: Order'],
    [make('UMLLifeline', { name: 'a', selector: '1', represent: count }), 'a[1]: int'],
    [make('UMLMessage', { name: 'm', stereotype: key, signature: getTotal, arguments: 'c' }), '<<key>>m(c)'],
    [make('UMLAssociationEnd', { name: 'e', stereotype: 's' }), '<<s>>e'],
  ]
  for (const [element, text] of cases) assert.equal(element.textualNotation, text)
})

test('explorer texts', () => {
  const rule = (fields: Record<string, unknown>) => make('UMLConstraint', fields)
  const [pre, post, plain] = [rule({ name: 'pre', stereotype: key }), rule({}), rule({ stereotype: '' })]
  // Making the operation puts each constraint into a field, and that field decides the suffix:
  // `pre` and `post` are marked with the list that holds them, while one among the plain owned
  // elements has no mark.
  make('UMLOperation', { preconditions: [pre], postconditions: [post], ownedElements: [plain] })
  // The third entry is the text with stereotypes switched off and is given where it differs. An
  // element without a name shows its kind in parentheses, or its two ends if it is a relation, as
  // in `(Order—int)`.
  const cases: [element: any, text: string, withoutStereotype?: string][] = [
    [make('UMLClass', { stereotype: 'entity' }), '«entity»(Class)', '(Class)'],
    [make('UMLClass', { name: 'C', stereotype: make('UMLStereotype') }), '«»C', 'C'],
    [pre, '«key» pre <@preconditions>', 'pre <@preconditions>'],
    [post, '(Constraint) <@postconditions>'],
    [plain, '(Constraint)'],
    [associate(order, int, { stereotype: 's' }), '«s»(Order—int)', '(Order—int)'],
    [Object.assign(relate('UMLDependency', order, int), { stereotype: 's' }), '(Order→int)'],
    [make('UMLReception', { signal: alert }), '(«signal» Alert)'],
    [make('UMLLifeline'), '(Lifeline)'],
    [make('UMLLifeline', { name: 'a', selector: '1', represent: count }), 'a: int'],
    [make('UMLAssociationClassLink', { classSide: order }), '(Order)'],
    [
      make('UMLTemplateParameterSubstitution', {
        formal: named('UMLTemplateParameter', 'T')[0],
        actual: int,
      }),
      'T -> int',
    ],
    [make('UMLTemplateParameterSubstitution', { actual: int }), ''],
    [make('UMLClassDiagram'), '(ClassDiagram)'],
  ]
  // A missing third entry falls back to the second, so such a case also proves that the option
  // changes nothing for that element.
  for (const [element, text, withoutStereotype = text] of cases) {
    assert.equal(element.getNodeText(), text)
    assert.equal(element.getNodeText({ showStereotype: false }), withoutStereotype)
  }
})

test('property, namespace and binding texts', () => {
  // A function, so that each call makes new tags. The list holds a duplicate and a hidden tag: the
  // hidden one is shown nowhere, and the duplicate appears twice for a package but once for a
  // class.
  const tags = () => [tag('n', 1), tag('n', 1), tag('secret', 2, true)]
  const flags = { isID: true, isOrdered: true, tags: tags() }
  assert.equal(make('UMLPackage', { tags: tags() }).getPropertyString(), '{n=1, n=1}')
  assert.equal(make('UMLClass', { isLeaf: true, tags: tags() }).getPropertyString(), '{leaf, n=1}')
  assert.equal(make('UMLAssociationEnd', flags).getPropertyString(), '{id, ordered, n=1}')
  // The same flags as for the association end, yet a connector end shows its tags alone, without
  // `id` and `ordered`.
  assert.equal(make('UMLConnectorEnd', flags).getPropertyString(), '{n=1, n=1}')
  assert.equal(make('UMLLinkEnd').getPropertyString(), '')

  const inner = make('UMLClass')
  // An element without a parent counts as lying in the root; once the package below has taken it
  // in, the same element names that package.
  assert.equal(inner.getNamespaceString(), '(from Root)')
  make('UMLPackage', { name: 'Shop', ownedElements: [inner] })
  assert.equal(inner.getNamespaceString(), '(from Shop)')
  // The parent of the state is a region, which gives no namespace text at all.
  const [state] = make('UMLRegion', { vertices: [make('UMLState')] }).vertices
  assert.equal(state.getNamespaceString(), '')

  const [t, u] = named('UMLTemplateParameter', 'T', 'U')
  // The middle substitution has neither side and must vanish without leaving a stray comma. The
  // others show that the actual side may be an element or plain text.
  const parameterSubstitutions = [
    make('UMLTemplateParameterSubstitution', { formal: t, actual: int }),
    make('UMLTemplateParameterSubstitution'),
    make('UMLTemplateParameterSubstitution', { formal: u, actual: 'String' }),
  ]
  const binding = make('UMLTemplateBinding', { name: 'b', parameterSubstitutions })
  assert.equal(binding.getBindingInfo(), 'b <T -> int, U -> String>')
  assert.equal(make('UMLInformationFlow', { conveyed: [order, int] }).getConveyedString(), 'Order, int')
})

test('explorer icons', () => {
  // The blank in the name becomes a hyphen in the icon class, giving `My-Entity`.
  const iconic = make('UMLStereotype', { name: 'My Entity' })
  // Without a small icon a stereotype doesn't affect the explorer, which is why the class with
  // `key` keeps the icon of its own kind.
  iconic.icon.smallIcon = '<svg/>'
  // The stereotype's icon replaces that of a class, but a time constraint and an action keep
  // theirs. For pseudostates and actions the icon depends on the kind.
  const cases: [element: any, icon: string][] = [
    [make('UMLClass', { stereotype: key }), 'UMLClass'],
    [make('UMLClass', { stereotype: iconic }), 'My-Entity'],
    [make('UMLTimeConstraint', { stereotype: iconic }), 'UMLConstraint'],
    [make('UMLPseudostate', { kind: 'choice' }), 'UMLChoice'],
    [make('UMLAction', { kind: 'triggerEvent', stereotype: iconic }), 'UMLSendSignal'],
    [make('UMLActivityPartition'), 'UMLSwimlaneVert'],
    [make('UMLExpansionRegion'), 'UMLExpansionRegion'],
  ]
  for (const [element, icon] of cases) assert.equal(element.getNodeIcon(), `tessaly-icon icon-${icon}`)
  for (const kind of ['UMLPseudostate', 'UMLAction']) {
    // Runs over the literals from the metamodel, so a kind added there without an icon fails here.
    // A kind that isn't among them gives an empty text and not a broken class name.
    for (const literal of meta[`${kind}Kind`].literals!)
      assert.match(make(kind, { kind: literal }).getNodeIcon(), /-UML/)
    assert.equal(make(kind, { kind: 'unheard of' }).getNodeIcon(), '')
  }
  // Names that a simple replacement of unusual characters could turn into the same class: two
  // Japanese words, two accented letters, and a blank against a dot. The set keeps equal classes
  // once, so its size must match the number of names.
  const names = ['顧客', '注文', 'é', 'è', 'é b', 'é.b']
  const icons = new Set(names.map(name => make('UMLStereotype', { name }).getIconClass()))
  assert.equal(icons.size, names.length)
})
