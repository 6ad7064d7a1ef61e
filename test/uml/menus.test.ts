/*
 * Compares the menu definitions with the rules for their states, and runs the commands behind
 * them. A Studio stands in for the application: a test selects elements, reads the menu states
 * that follow from the selection, and runs a command. Answers to dialogs have to be provided
 * before the command that asks for them, and the dialogs that were shown can be read afterwards.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { menuStates } from '../../app/extensions/essential/uml/commands/menu-states.js'
import { itemsOf, Studio } from '../support/studio.js'

test('every item that depends on the selection has its rule', () => {
  const stated = [...menuStates.visible!.flatMap(([, items]) => items), ...Object.keys(menuStates.checked!)]
  const inMenu = ['format', 'format.stereotype', 'model.add', 'model.add-diagram'].flatMap(itemsOf)
  // Entries without an id and those that open a submenu need no rule, and the one for tags is left
  // out by name.
  const dependent = inMenu.flatMap(({ id, submenu }) => (id && !submenu && id !== 'common.tag' ? [id] : []))
  // Lists are compared rather than sets, so an item that is stated twice fails as well as one that
  // is missing.
  assert.deepEqual(stated.sort(), dependent.sort())
})

test('the menus offer what the selected element can hold', () => {
  const studio = new Studio()
  const { root } = studio
  const classifiers =
    'Class, Interface, Signal, DataType, PrimitiveType, Enumeration, Artifact, Component, Node, UseCase, Actor'
  const inPackage = `Model, Subsystem, Package, Profile, ${classifiers}`
  const inClassifier = 'Attribute, Port, Operation, Reception'
  // The labels are expected in the order of the menu, followed by the number of diagrams on offer.
  // With nothing selected there is nothing to add, but still 15 diagrams.
  const cases: [element: any, add: string, diagrams: number][] = [
    [null, '', 15],
    [root, `${inPackage}, Information Item`, 15],
    [
      studio.add('UMLPackage'),
      `${inPackage}, Information Item, Collaboration, State Machine, Activity, Constraint`,
      15,
    ],
    [
      studio.add('UMLProfile'),
      `${inPackage}, Stereotype, Information Item, Collaboration, State Machine, Activity, Constraint`,
      15,
    ],
    [
      studio.add('UMLSubsystem'),
      `Template Parameter, ${inClassifier}, ${inPackage}, Information Item, Collaboration, Interaction, State Machine, Activity, Opaque Behavior, Constraint`,
      15,
    ],
    [
      studio.add('UMLUseCase'),
      `Template Parameter, ${inClassifier}, Extension Point, ${classifiers}, Information Item, Collaboration, Interaction, State Machine, Activity, Opaque Behavior, Constraint`,
      7,
    ],
    [studio.add('UMLOperation'), 'Template Parameter, Parameter, Constraint', 6],
    [studio.add('UMLObject'), 'Slot, Constraint', 0],
    [studio.add('UMLClassDiagram'), '', 0],
  ]
  for (const [element, add, diagrams] of cases) {
    const name = element?.getClassName()
    const offered = studio.offers('model.add', element).filter(label => label !== 'Tag') // of all notations
    assert.equal(offered.join(', '), add, name)
    assert.equal(studio.offers('model.add-diagram', element).length, diagrams, name)
  }
})

test('what is offered can be added, to elements of every class', async () => {
  const studio = new Studio()
  const additions = [...itemsOf('model.add'), ...itemsOf('model.add-diagram')]
  // The prototype test finds the classes derived from the model element, without that class
  // itself.
  const kinds = Object.values(type).filter(each => each.prototype instanceof type.UMLModelElement)
  for (const owner of [studio.root, ...kinds.map(kind => studio.add(kind.name))]) {
    studio.selections.select([owner])
    // The states depend on the selection, so the items are filtered after the owner has been
    // selected.
    for (const item of additions.filter(({ id }) => studio.menu[2][id!])) {
      const count = studio.repository.getIdMap().size
      // Items with these words in their label are answered with the class of a behavior, the
      // others with the field that takes the new element.
      const isBehavior = /Activity|Effect/.test(item.label!)
      // Overwrites the first answer instead of adding one, so an answer that no dialog has used
      // cannot pile up and reach a later item.
      studio.answers[0] = { buttonId: 'ok', returnValue: isBehavior ? 'UMLActivity' : 'ownedElements' }
      await studio.choose(item)
      // More elements than before prove the addition; the number may grow by more than one.
      assert.ok(studio.repository.getIdMap().size > count, `${item.label} in ${owner.getClassName()}`)
    }
  }
})

test('a constraint of an operation or a behavior can have a special meaning', async () => {
  const studio = new Studio()
  // Runs the command on a new owner and returns the question with the names of the constraints in
  // the chosen field. Without an answer the dialog is cancelled, and the document must stay as it
  // was.
  const add = async (kind: string, answer?: string) => {
    const owner = studio.add(kind)
    studio.selections.selectModel(owner)
    studio.answers.push(answer ? { buttonId: 'ok', returnValue: answer } : { buttonId: 'cancel' })
    const before = studio.text()
    await studio.run('uml:create-model.constraint')
    if (!answer) assert.equal(studio.text(), before)
    // Emptying the list lets each call see its own dialog first.
    const [[dialog, message, choices]] = studio.shown.splice(0) as any
    assert.equal(dialog, 'showSelectRadioDialog')
    assert.deepEqual(choices[0], { text: 'Typical Constraint', value: 'ownedElements', checked: true })
    return [message, answer && owner[answer].map((each: any) => each.name).join()]
  }
  const question = (kind: string) => `Select kind of Constraint of ${kind}`
  assert.deepEqual(await add('UMLOperation', 'bodyConditions'), [question('Operation'), 'Constraint1'])
  // The question names the general kind: an opaque behavior is asked about as "Behavior".
  assert.deepEqual(await add('UMLOpaqueBehavior', 'preconditions'), [question('Behavior'), 'Constraint1'])
  assert.deepEqual(await add('UMLAction', 'localPostconditions'), [question('Action'), 'Constraint1'])
  assert.deepEqual(await add('UMLOperation'), [question('Operation'), undefined])
})

test('a frame shows the element that the user picks, or none', async () => {
  const studio = new Studio()
  const home = studio.add('UMLPackage')
  studio.editor.diagram = studio.add('UMLClassDiagram', home)
  const { diagram } = studio.editor
  // Returns what stands on the diagram after the command, so the results add up from call to call.
  const draw = async (answer: object) => {
    studio.answers.push(answer)
    await studio.run('uml:create-model-and-view.frame', { id: 'UMLFrame', x1: 10, y1: 20, x2: 300, y2: 200 })
    return diagram.ownedViews.map((each: any) => [each.getClassName(), each.left, each.model])
  }
  const cancelled = await draw({ buttonId: 'cancel' })
  assert.deepEqual(cancelled, [])
  await draw({ buttonId: 'ok', returnValue: home })
  // Confirming with null draws a frame without an element, unlike cancelling, which draws nothing.
  const frames = await draw({ buttonId: 'ok', returnValue: null })
  assert.deepEqual(frames, [
    ['UMLFrameView', 10, home],
    ['UMLFrameView', 10, null],
  ])
})

test('display options change all selected views that have them', () => {
  const studio = new Studio()
  const diagram = studio.add('UMLClassDiagram')
  studio.editor.diagram = diagram
  const draw = (id: string, fields = {}) => {
    // Sets the fields while the view is being made, so the classes start with different options.
    const viewInitializer = (view: any) => Object.assign(view, fields)
    return studio.factory.createModelAndView({ id, diagram, parent: studio.root, viewInitializer })
  }
  const classes = [true, true, false].map(showVisibility => draw('UMLClass', { showVisibility }))
  const note = draw('Note')
  const [enabled, checked] = studio.menu
  const values = (field: string) => classes.map(each => studio.live(each)[field as keyof object])

  // The classes start with true, true and false, and the note has no such option. One view that
  // has it is enough to enable the item, but mixed values leave it unchecked.
  studio.select(...classes, note)
  assert.deepEqual([enabled['format.show-visibility'], checked['format.show-visibility']], [true, false])
  assert.equal(checked['format.show-type'], true)
  // From a mixed state the first run turns the option on everywhere; as the item is then checked,
  // the second turns it off everywhere.
  studio.edit(() => studio.run('format:show-visibility'))
  assert.deepEqual([...values('showVisibility'), checked['format.show-visibility']], [true, true, true, true])
  studio.run('format:show-visibility')
  assert.deepEqual(values('showVisibility'), [false, false, false])
  studio.run('format:stereotype-icon')
  assert.deepEqual(values('stereotypeDisplay'), ['icon', 'icon', 'icon'])
  // The display kinds exclude one another: choosing the icon takes the mark from the label.
  assert.deepEqual([checked['format.stereotype.icon'], checked['format.stereotype.label']], [true, false])

  // With the note alone the command finds no view to change and must leave the document untouched.
  studio.select(note)
  const before = studio.text()
  studio.run('format:show-visibility')
  assert.equal(studio.text(), before)
  studio.selections.deselectAll()
  assert.equal(enabled['format.word-wrap'], false)
})

test('the templates hold the standard profile as it is now', async () => {
  // The tool gives the texts it would write, so they can be compared without writing files.
  const { files } = await import(new URL('../../tools/make-uml-templates.mjs', import.meta.url).href)
  for (const { 'command-arg': file } of itemsOf('file.new-from-template')) {
    // This path starts at the working directory, so the tests have to run from the root of the
    // project.
    const text = readFileSync(`app/extensions/essential/uml/${file}`, 'utf8')
    // The texts are stored under the bare file name, so the folder is cut off the menu argument
    // first.
    assert.ok(text === files[String(file).slice('templates/'.length)], 'run tools/make-uml-templates.mjs')
  }
})
