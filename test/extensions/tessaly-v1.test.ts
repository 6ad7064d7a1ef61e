/*
 * Writes projects in the older XML format to a temporary file, loads them and compares the
 * resulting elements with what is expected. Most tests build their objects in code or take a ready
 * diagram, pass through openText or open, and read the result back by guid, name or class. The
 * later ones damage the text or its bytes and look at what was left out, which error was told and
 * whether the open project survived. The file and the global app are shared, so each load replaces
 * what the one before it had set up.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import { fileURLToPath } from 'node:url'
import { getLeftOut, loadFile } from '../../app/extensions/default/tessaly-v1/load-file.js'
import { errorsOf } from '../support/console.js'
import { temporaryFolder } from '../support/driver.js'
import { olderDiagrams } from '../support/older-diagrams.js'
import { diagram, edgeView, nodeView, type Old, old, olderFile, to } from '../support/older-file.js'
import { TestProject } from '../support/project.js'

const file = path.join(temporaryFolder(), 'older.uml')
const appFolder = fileURLToPath(new URL('../../app', import.meta.url))

/**
 * The loader is given a path and no project, so app must hold the project before the call. A
 * caller that passes its own project can see afterwards whether a failed load has touched it.
 */
function openText(text: string, project = new TestProject()): TestProject {
  Object.assign(app, { project: project.manager, getAppPath: () => appFolder })
  writeFileSync(file, text)
  loadFile(file)
  return project
}

/** Opens a project that owns the objects, and answers what became of each. */
function open(...OwnedElements: Old[]): (object: Old) => any {
  // The new elements keep the guid of the older objects as their key, which lets a test ask for
  // the successor of an object that it has built itself.
  const { repository } = openText(olderFile(old('UMLProject', { OwnedElements })))
  return ({ guid }) => repository.get(guid)
}

/** The fields that are expected, with names for elements and texts for fonts and points. */
function fieldsOf(element: any, expected: object): object {
  // The order matters: a value that can write itself gives that text, an element gives its name,
  // and the rest stays as it is. An empty name is kept as '', since ?? passes over null and
  // undefined alone.
  const plain = (value: any): unknown =>
    Array.isArray(value) ? value.map(plain) : (value?.__write?.() ?? value?.name ?? value)
  return Object.fromEntries(
    Object.keys(expected).map(name => [name, name === 'is' ? element.getClassName() : plain(element[name])]),
  )
}

const literal = (Name: string, members: Old['members']) => old('UMLAttribute', { Name, ...members })

test('objects become what the older program meant by them', () => {
  const Type = old('UMLClass', { Name: 'Type' })
  const actions = ['UMLUninterpretedAction', 'UMLCallAction'].map((type, i) => old(type, { Name: `do ${i}` }))
  // Each older object stands beside the fields it must end up with. A reference in Type_ wins over
  // TypeExpression, so the attribute that has both gets 'Type' and the one with the text alone
  // keeps 'int'. Values without a counterpart, such as skOther and ckAddOnly, come out as false.
  const cases: [Old, object][] = [
    [old('UMLPrimitive', { Name: 'int' }), { is: 'UMLPrimitiveType' }],
    [old('UMLException'), { is: 'UMLSignal', stereotype: 'exception' }],
    [old('UMLSimpleState', { EntryActions: actions }), { is: 'UMLState', entryActivities: ['do 0', 'do 1'] }],
    [literal('', { Type_: to(Type), TypeExpression: 'int' }), { type: 'Type' }],
    [literal('', { TypeExpression: 'int' }), { type: 'int' }],
    [
      literal('', { OwnerScope: 'skClassifier', Changeability: 'ckFrozen' }),
      { isStatic: true, isReadOnly: true },
    ],
    [
      literal('', { OwnerScope: 'skOther', Changeability: 'ckAddOnly' }),
      { isStatic: false, isReadOnly: false },
    ],
    [old('UMLSequenceDiagram', { MessageSignature: 'mskNameAndType' }), { showSignature: true }],
    [old('UMLSequenceRoleDiagram'), { is: 'UMLSequenceDiagram', showSignature: false }],
    [old('UMLCombinedFragment', { InteractionOperator: 'iokStrict' }), { interactionOperator: 'strict' }],
    [old('UMLPseudostate', { PseudostateKind: 'pkDecision' }), { kind: 'choice' }],
    [old('UMLPseudostate'), { kind: 'initial' }],
  ]
  // All cases are opened in one project together with Type, so that the reference to it can be
  // resolved.
  const find = open(Type, ...cases.map(([object]) => object))
  for (const [object, expected] of cases) assert.deepEqual(fieldsOf(find(object), expected), expected)
})

test('views keep their place, colours, fonts and points', () => {
  const box = (members: Old['members']) => old('RectangleView', members)
  const ends = [box({}), box({})]
  // Colours hold blue first and red last, so $00F0CAA6 turns into #A6CAF0. An unknown name or a
  // number of six digits falls back to a white fill and a black line. In fonts, size 10 becomes
  // 13, and style 5 becomes 1 while 4 becomes 0, as the bit worth 4 is dropped.
  const cases: [Old, object][] = [
    [box({ FillColor: '$00F0CAA6' }), { fillColor: '#A6CAF0' }],
    [box({ FillColor: 'clSkyBlue', LineColor: 'clNone' }), { fillColor: '#A6CAF0', lineColor: '#FFFFFF' }],
    [box({ FillColor: 'clOther', LineColor: '$123456' }), { fillColor: '#ffffff', lineColor: '#000000' }],
    [box({ FontSize: 10, FontStyle: 5 }), { font: 'Arial;13;1' }],
    [box({ FontFace: 'Tahoma', FontStyle: 4 }), { font: 'Tahoma;11;0' }],
    [box({ Left: 12, AutoResize: true, Visible: false }), { left: 12, autoResize: true, visible: false }],
    [
      edgeView('UMLNoteLinkView', null, ends[0], ends[1], '636,376;848,376'),
      { points: '636:376;848:376', lineStyle: 1 },
    ],
  ]
  // The two ends lie on the same diagram as the link that refers to them.
  const find = open(diagram('UMLClassDiagram', 'Main', [...ends, ...cases.map(([object]) => object)]))
  for (const [object, expected] of cases) assert.deepEqual(fieldsOf(find(object), expected), expected)
})

test('every kind of diagram comes whole, and a saved project gives it back', () => {
  for (const [name, write] of Object.entries(olderDiagrams)) {
    const text = write()
    const project = openText(text)
    const { manager, repository } = project
    // The loaded project has no file name of its own, and nothing may have been left out.
    assert.deepEqual([manager.getFilename(), getLeftOut().size], [null, 0], name)
    project.checkIndexes()
    // Counts the views in the text itself, by the names of the lists that hold them. A sample
    // needs at least one, as match answers null otherwise.
    const shown = text.match(/<XPD:OBJ name="(Owned|Contained)Views/g)!.length
    const profile = repository.find(each => each.name === 'UMLStandardProfile')
    // The standard profile is in the repository too, but its diagrams are not in the older text
    // and would spoil the count.
    const diagrams = repository.getInstancesOf('Diagram').filter(each => !each.isOneOfTheContainers(profile))
    const views = diagrams.flatMap(each => each.ownedViews)
    assert.equal(views.length, shown, `${name}: all views`)
    for (const view of views) {
      // A part that is missing and a part that was made twice both show up as a difference between
      // these two lengths.
      const fields = view.getMetaAttributes().filter((each: any) => each.embedded)
      assert.equal(
        view.subViews.length,
        fields.length,
        `${name}: one part for each field of ${view.getClassName()}`,
      )
    }
    const saved = project.text()
    manager.loadFromJson(saved)
    assert.equal(project.text(), saved, name)
  }
})

test('nothing hides what lies before it, and imported views can be moved into another container', () => {
  const { root, repository } = openText(olderDiagrams.classes())
  const views = root.ownedElements[0].ownedElements[0].ownedViews
  const order = views.map((each: any) => each.model?.name || each.getClassName())
  assert.deepEqual(order.slice(0, 7), ['Shop', 'Sales', 'Order', 'Item', 'State', 'Customer', 'Company'])
  // The gap passes over Item, the fourth view. Sales stands before Order, which it contains, so
  // the container does not cover it.
  const [, sales, orderView, , state] = views
  assert.deepEqual([orderView.containerView, orderView.containerChangeable], [sales, true])
  assert.deepEqual([state.suppressAttributes, state.suppressLiterals], [true, false])
  const line = repository.find(each => each.getClassName() === 'UMLAssociation' && !each.name)
  assert.deepEqual([line.end1.navigable, line.end2.navigable], ['unspecified', 'unspecified'])

  const boundary = openText(olderDiagrams.useCases()).root.ownedElements[0].ownedElements[0].ownedViews[0]
  assert.equal(boundary.getClassName(), 'RectangleView')

  const [one, other] = [0, 1].map(i =>
    nodeView('UMLClassView', old('UMLClass', { Name: `${i}` }), [0, 0, 9, 9]),
  )
  // The link comes first on the sheet, although its ends lie inside a package view that follows.
  // The expected order is the container, its two classes and then the link.
  const link = edgeView('UMLNoteLinkView', null, one, other, '')
  const around = nodeView('UMLPackageView', old('UMLPackage'), [0, 0, 99, 99], {
    ContainedViews: [one, other],
  })
  const sheet = diagram('UMLClassDiagram', '', [link, around])
  // The models are opened along with the sheet, because a view that shows nothing is left out.
  const models = [around, one, other].map(each => (each.members.Model as { to: Old }).to)
  const find = open(sheet, ...models)
  assert.deepEqual(find(sheet).ownedViews, [around, one, other, link].map(find))
})

test('stereotypes of the standard profile are found by their names, and others stay texts', () => {
  const project = openText(olderDiagrams.classes())
  const find = (name: string) => project.repository.find(each => each.name === name)
  // Compares the elements themselves: the stereotype has to be the very one in the profile, not a
  // text that reads the same. No such element exists for 'partner', so that stays a string.
  assert.equal(find('Order').stereotype, find('entity'))
  assert.equal(find('Order').stereotype.getClassName(), 'UMLStereotype')
  assert.equal(find('Company').stereotype, 'partner')
  assert.equal(project.repository.isModified(), true)
  assert.equal(openText(olderDiagrams.objects()).repository.isModified(), false)
})

test('use cases, roles, states and activities take the forms that they have now', () => {
  const { repository } = openText(olderDiagrams.useCases())
  const [extend] = repository.getInstancesOf('UMLExtend')
  assert.deepEqual([extend.source.name, extend.target.name], ['Order breakfast', 'Book a room'])

  const bank = openText(olderDiagrams.interactions()).repository
  const [call, reply] = bank.getInstancesOf('UMLMessage')
  const expected = { source: 'teller', target: 'account', messageSort: 'synchCall', signature: 'withdraw' }
  assert.deepEqual(fieldsOf(call, expected), expected)
  assert.deepEqual([call.source.getClassName(), reply.messageSort], ['UMLLifeline', 'reply'])
  // Only the keys of the second argument are read by fieldsOf, so the 0 has no effect. The roles
  // have become attributes of the element that holds the interaction.
  assert.deepEqual(
    fieldsOf(
      bank.find(each => each.name === 'Withdrawal'),
      { attributes: 0 },
    ),
    {
      attributes: ['teller', 'account'],
    },
  )

  const on = openText(olderDiagrams.states()).repository.find(each => each.name === 'On')
  const [onView]: any[] = app.repository.getViewsOf(on)
  // The three inner states lie in the view of the region, not in that of the state, whose own
  // containedViews must therefore be empty.
  const [regionView] = onView.decompositionCompartment.subViews
  assert.deepEqual([on.regions[0].vertices.length, regionView.containedViews.length], [3, 3])
  assert.deepEqual([regionView.model, onView.containedViews], [on.regions[0], []])

  const dinner = openText(olderDiagrams.activity()).repository.getInstancesOf('UMLActivity')[0]
  // Cuts off the three letters of the prefix, so UMLForkNode is compared as ForkNode.
  const classes = (elements: any[]) => elements.map(each => each.getClassName().slice(3))
  assert.deepEqual(classes(dinner.nodes), [
    ...[
      'InitialNode',
      'ForkNode',
      'JoinNode',
      'Action',
      'Action',
      'ObjectNode',
      'Action',
      'ActivityFinalNode',
    ],
  ])
  const flows = dinner.edges.filter((each: any) => each.getClassName() === 'UMLObjectFlow')
  assert.deepEqual(
    flows.map((each: any) => [each.source.name, each.target.name]),
    [
      ['Cook', 'Meal'],
      ['Meal', ''],
    ],
  )
})

test('a synchronization joins when more transitions lead to it than away', () => {
  const states = [0, 1, 2].map(() => old('UMLSimpleState'))
  const [join, fork] = [0, 1].map(() => old('UMLPseudostate', { PseudostateKind: 'pkSynchronization' }))
  const go = (Source: Old, Target: Old) => old('UMLTransition', { Source: to(Source), Target: to(Target) })
  // The first has two transitions in and one out, so it joins. The second has one in and one out,
  // and such a tie makes it a fork.
  const find = open(
    old('UMLStateMachine', {
      Top: old('UMLCompositeState', { Subvertices: [...states, join, fork] }),
      Transitions: [go(states[0], join), go(states[1], join), go(join, fork), go(fork, states[2])],
    }),
  )
  assert.deepEqual([find(join).kind, find(fork).kind], ['join', 'fork'])
})

test('files without prefixes, with empty or dangling values and unknown objects open', () => {
  const text = olderDiagrams.classes()
  // The prefixes and line ends change everywhere, while each of the later replacements hits just
  // the first match and so damages a single object.
  const damaged = text
    .replaceAll(/(<\/?)XPD:/g, '$1')
    .replaceAll('\n', '\r\n')
    .replace(/>True</, '><') // an empty boolean
    .replace(/(name="Model">)[^<]+/, '$1nowhere')
    .replace(/(name="Participant">)[^<]+/, '$1')
    .replace('type="UMLEnumeration"', 'type="UMLRobot"')
  const { root, repository } = openText(damaged)
  assert.equal(root.name, 'Orders')
  // The unknown enumeration takes its three literals with it. The package view goes because its
  // model is nowhere, and one association goes because an end has no participant.
  const told = ['UMLRobot', 'UMLEnumerationLiteral', 'UMLPackageView', 'UMLAssociation'] // a view of nothing, too
  assert.deepEqual(
    told.map(each => getLeftOut().get(each)),
    [1, 3, 1, 1],
  )
  // The file has \r\n here, yet the text must come back with \n alone.
  assert.ok(repository.find(each => each.text === 'As agreed\nwith the shop'))
  assert.equal(repository.getInstancesOf('UMLAssociation').length, 1)
})

test('whatever has no place any more is counted', () => {
  const attribute = () => old('UMLAttribute')
  const cases: [Old, object][] = [
    [old('UMLPackage', { Attributes: [attribute(), attribute()] }), { UMLAttribute: 2 }],
    [old('UMLSubactivityState', { Subvertices: [old('UMLActionState')] }), { UMLActionState: 1 }],
    [old('UMLInteractionOperand', { Fragments: [old('UMLCombinedFragment')] }), { UMLCombinedFragment: 1 }],
    [old('UMLStateMachine', { Top: old('UMLCompositeState') }), {}],
    [old('UMLClass', { TaggedValues: [old('TaggedValue', { Name: 'persistent' })] }), {}],
  ]
  for (const [object, expected] of cases) {
    // The counts have to start afresh with each load: the 2 attributes of the first case must not
    // turn up in the second, which expects one UMLActionState and nothing else.
    open(object)
    assert.deepEqual(Object.fromEntries(getLeftOut()), expected, object.type)
  }
})

test('a list that claims to be endless holds what is there, in its order', () => {
  const text = olderFile(
    old('UMLProject', { OwnedElements: [0, 1].map(i => old('UMLClass', { Name: `${i}` })) }),
  )
  // The list now claims far more than its two objects, and the second says that it is number 70.
  // Neither number may decide how long the reader goes on or where an object lands.
  const { root } = openText(
    text.replace('>2<', '>999999999999<').replace('OwnedElements[1]', 'OwnedElements[70]'),
  )
  assert.deepEqual(
    root.ownedElements.map((each: any) => each.name),
    ['0', '1'],
  )
})

test('letters are read in the encoding that the file declares', () => {
  const write = (encoding: string, name: number[]) => {
    const text = olderFile(old('UMLProject', { Title: '?' })).replace('UTF-8', encoding)
    // The question mark holds the place of the title. It is split off with the start of the
    // closing tag, as the XML declaration has a question mark too, and the raw bytes go in
    // between.
    const [before, after] = text.split('?</').map(each => Buffer.from(each))
    writeFileSync(file, Buffer.concat([before, Buffer.from(name), Buffer.from('</'), after]))
    const project = new TestProject()
    // This load goes round openText, which would write the text as UTF-8, so app has to be set
    // here.
    Object.assign(app, { project: project.manager, getAppPath: () => appFolder })
    return { project, open: () => loadFile(file)?.name }
  }
  assert.equal(write('EUC-KR', [0xc7, 0xd1]).open(), '한')
  assert.equal(write('windows-1251', [0xc0]).open(), 'А')
  // Read as declared, these two bytes would be 'Ã©'. They are valid UTF-8, and that wins.
  assert.equal(write('windows-1252', [0xc3, 0xa9]).open(), 'é', 'written as UTF-8 all the same')
  const wide = Buffer.from(
    olderFile(old('UMLProject', { Title: 'Zoë' })).replace('UTF-8', 'UTF-16'),
    'utf16le',
  )
  // With and without a byte order mark, and in both byte orders, this makes four files with one
  // title.
  for (const mark of ['\ufeff', '']) {
    const bytes = Buffer.concat([Buffer.from(mark, 'utf16le'), wide])
    // The swap works in place, so it needs a copy; otherwise both entries would be the same
    // swapped buffer.
    for (const each of [bytes, Buffer.from(bytes).swap16()]) {
      writeFileSync(file, each)
      assert.equal(loadFile(file)?.name, 'Zoë')
    }
  }
  // The first name is no known encoding. In the second case the byte 0xe9 is followed by '<',
  // which is not valid UTF-8.
  for (const encoding of ['x-unknown', 'UTF-8']) {
    const { project, open } = write(encoding, [0xe9])
    const { root } = project
    const [error] = errorsOf(() => assert.equal(open(), undefined))
    assert.match(error, new RegExp(`encoding "${encoding}"`))
    assert.equal(project.root, root)
  }
})

test('what is no older project says so, and the open one stays', () => {
  const project = new TestProject()
  const { root } = project
  const text = olderFile(old('UMLProject'))
  // The same project is used for every broken text, so it has to outlast all six failures with its
  // root unchanged. UMLPackage is a known type, but a file must have a project at its top.
  for (const [broken, problem] of [
    ['{}', /outside/],
    [text.replace('</XPD:BODY>', ''), /tag/],
    [text.replace('DocumentElement', 'Other'), /no project/],
    [text.replace('UMLProject', 'UMLRobot'), /no project/],
    [text.replace('UMLProject', 'UMLPackage'), /no project/],
    [text.replace('\n', '\n<!DOCTYPE x [<!ENTITY y "z">]>'), /refused/],
  ] as const) {
    const [error] = errorsOf(() => openText(broken, project))
    assert.ok(error.startsWith(`[Error] Failed to load the file: ${file} - `))
    assert.match(error, problem)
    assert.equal(project.root, root)
  }
})
