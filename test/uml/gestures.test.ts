/*
 * Sends the events of the diagram editor to the real handlers and checks how views and models
 * change together. The global app gets small replacements for its managers, then init and the two
 * handlers below are attached once for all tests. Tests share the current project, the diagram
 * that is open and the list of notices. Each opens a diagram before it shows views on it, then
 * emits an event and looks at ends, owners and notices.
 */
import assert from 'node:assert/strict'
import { beforeEach, test } from 'node:test'
import { Canvas } from 'tessaly/core/core.js'
import { EventEmitter } from 'tessaly/core/event-emitter.js'
import { CommandManager } from 'tessaly/engine/command-manager.js'
import { SelectionManager } from 'tessaly/engine/selection-manager.js'
import * as gestures from 'tessaly/notation/gestures.js'
import { guarded } from 'tessaly/utils/guarded.js'
import { init } from '../../app/extensions/essential/uml/main.js'
import { errorsOf } from '../support/console.js'
import { TestProject } from '../support/project.js'
import { RecordingContext } from '../support/recording-context.js'

const canvas = new Canvas(new RecordingContext())
const diagrams = Object.assign(new EventEmitter(), {
  diagram: null as any,
  // The diagram is read at each call, so an editor asked for after openDiagram has the new one.
  getEditor: () => ({ diagram: diagrams.diagram, canvas }),
})
const notices: string[] = []
let project = new TestProject()

// This must be filled before init is called, since init works with the global app.
Object.assign(app, {
  diagrams,
  project: new EventEmitter(),
  toast: { error: (text: string) => notices.push(text) },
  commands: new CommandManager(),
  selections: new SelectionManager(),
  menu: { updateStates() {} },
  on() {},
})
init()
// A guarded handler logs its error instead of passing it to whoever emitted the event; the
// container test relies on that.
diagrams.on('containerViewChanged', guarded(gestures.changeContainer))
diagrams.on('edgeReconnected', guarded(gestures.reconnect))

beforeEach(() => {
  project = new TestProject()
  // Emptied in place, because the toast above keeps writing to this same array.
  notices.length = 0
})

function openDiagram(kind: string, owner?: any): void {
  diagrams.diagram = project.add(kind, owner)
}

/** Shows an element, or nothing, on the diagram. */
function show(viewClass: string, model: any = null, fields: object = {}): any {
  // The fields come last, so a test can override the default size of 50. What is returned is the
  // view as the project holds it, which is the one to compare after an undo.
  const view = Object.assign(new type[viewClass](), { model, width: 50, height: 50 }, fields)
  project.engine.addViews(diagrams.diagram, [view])
  return project.live(view)
}

function connect(viewClass: string, model: any, tail: any, head: any): any {
  const edge = Object.assign(new type[viewClass](), { model, tail, head })
  edge.initialize(null, 0, 0, 0, 0)
  project.engine.addViews(diagrams.diagram, [edge])
  return project.live(edge)
}

/**
 * The points are copied, so the handler gets a path that is separate from the edge's own.
 */
const reconnect = (edge: any, end: any, isTail: boolean) =>
  diagrams.emit('edgeReconnected', edge, edge.points.copy(), end, isTail)

test('the tail of an association goes to another class, in one step of undo', () => {
  openDiagram('UMLClassDiagram')
  const [a, b, c] = ['A', 'B', 'C'].map((name, i) =>
    show('UMLClassView', project.add('UMLClass', undefined, { name }), { left: i * 100 }),
  )
  const association: any = new type.UMLAssociation()
  association.end1.reference = a.model
  association.end2.reference = b.model
  const model = project.engine.addModel(a.model, 'ownedElements', association)
  const edge = connect('UMLAssociationView', model, a, b)
  reconnect(edge, c, true)
  assert.deepEqual([edge.tail, edge.model.end1.reference, edge.model._parent], [c, c.model, c.model])
  // Three things move together: the line's tail, the reference of end1 and the owner, since an
  // association belongs to the element at its tail. One undo brings all of them back.
  project.repository.undo()
  assert.deepEqual([edge.tail, edge.model.end1.reference, edge.model._parent], [a, a.model, a.model])

  reconnect(edge, show('UMLNoteView'), true)
  reconnect(edge, show('UMLPackageView', project.add('UMLPackage')), true)
  // A note has no model and gets the general message; a package has one, so the message names both
  // kinds.
  assert.deepEqual(notices, ['Invalid Connection', 'Association cannot be connected to Package'])
  assert.equal(edge.tail, a)

  const tie = connect('UMLNoteLinkView', null, a, edge)
  const second = connect('UMLNoteLinkView', null, a, tie)
  // The second line hangs on tie, so leading tie to it would close a circle. Both attempts leave
  // the head as it was.
  for (const end of [tie, second]) reconnect(tie, end, false)
  assert.equal(tie.head, edge, 'a line leads neither to itself nor to one that is tied to it')
})

test('a line that says where something belongs takes that along, or stays', () => {
  openDiagram('UMLClassDiagram')
  const [outer, other] = ['Outer', 'Other'].map(name =>
    show('UMLPackageView', project.add('UMLPackage', undefined, { name })),
  )
  const [a, b, c] = ['A', 'B', 'C'].map(name =>
    show('UMLClassView', project.add('UMLClass', outer.model, { name })),
  )
  // The tail is what is contained and the head is what contains it. This agrees with the model,
  // where a already lies in outer.
  const containment = connect('UMLContainmentView', null, a, outer)
  reconnect(containment, other, false)
  project.repository.undo()
  assert.deepEqual([containment.head, a.model._parent], [outer, outer.model])
  project.repository.redo()
  assert.deepEqual([containment.head, a.model._parent], [other, other.model])
  reconnect(containment, outer, true)
  // With a new tail, it is outer that now goes into other, the element at the head.
  assert.equal(outer.model._parent, other.model)
  reconnect(containment, a, false)
  assert.deepEqual([a.model._parent, outer.model._parent], [other.model, a.model])
  // The head is a, which lies in other, so other would end up inside its own content.
  reconnect(containment, other, true)
  // splice also empties the list, so the check at the end sees just the later notice.
  assert.deepEqual(notices.splice(0), ['Invalid Connection'], 'nothing goes into what it holds')

  const ends = { end1: { reference: a.model }, end2: { reference: b.model } }
  const association = connect('UMLAssociationView', project.add('UMLAssociation', c.model), a, b)
  for (const [end, { reference }] of Object.entries(ends)) association.model[end].reference = reference
  const sides = { classSide: c.model, associationSide: association.model }
  const link = project.add('UMLAssociationClassLink', c.model, sides)
  const dots = connect('UMLAssociationClassLinkView', link, c, association)
  const d = show('UMLClassView', project.add('UMLClass', undefined, { name: 'D' }))
  reconnect(dots, d, true)
  // Moving the class side takes the link and the association along: D becomes the owner of both.
  assert.deepEqual([link.classSide, link._parent, association.model._parent], [d.model, d.model, d.model])
  reconnect(dots, d, false)
  assert.deepEqual(notices, ['AssociationClassLink cannot be connected to Class'])
  assert.equal(link.associationSide, association.model)
})

test('messages of a communication follow the lifeline at the moved end of their connector', () => {
  const interaction = project.add('UMLInteraction')
  openDiagram('UMLCommunicationDiagram', interaction)
  const [a, b, c] = ['a', 'b', 'c'].map(name => {
    const represent = project.add('UMLAttribute', undefined, { name })
    return show(
      'UMLCommLifelineView',
      project.add('UMLLifeline', interaction, { name, represent }, 'participants'),
    )
  })
  const connector: any = new type.UMLConnector()
  // The ends refer to the attributes that the lifelines represent, while messages refer to the
  // lifelines themselves.
  connector.end1.reference = a.model.represent
  connector.end2.reference = b.model.represent
  const edge = connect(
    'UMLConnectorView',
    project.engine.addModel(interaction, 'ownedElements', connector),
    a,
    b,
  )
  const messages = [
    [a, b],
    [b, a],
    [c, c],
  ].map(([source, target]) => {
    const ends = { source: source.model, target: target.model }
    const message = project.add('UMLMessage', interaction, ends, 'messages')
    show('UMLCommMessageView', message, { hostEdge: edge })
    return message
  })
  reconnect(edge, c, true)
  assert.equal(edge.model.end1.reference.name, 'c')
  // Wherever a message had a, it now has c, as source or as target. The one from c to itself did
  // not touch the moved end and stays.
  assert.deepEqual(
    messages.map(({ source, target }) => source.name + target.name),
    ['cb', 'bc', 'cc'],
  )
})

test('a message that is dropped on a lifeline ends at its line', () => {
  const interaction = project.add('UMLInteraction')
  openDiagram('UMLSequenceDiagram', interaction)
  const [a, b] = ['a', 'b'].map(name => {
    const lifeline = show(
      'UMLSeqLifelineView',
      project.add('UMLLifeline', interaction, { name }, 'participants'),
    )
    // The line part needs the lifeline's model, because messages are attached to that part and
    // take their source and target from it.
    lifeline.linePart.model = lifeline.model
    return lifeline
  })
  const ends = { source: a.model, target: a.model }
  const message = project.add('UMLMessage', interaction, ends, 'messages')
  const edge = connect('UMLSeqMessageView', message, a.linePart, a.linePart)
  // The message is dropped on the lifeline as a whole, and the handler has to find its line part.
  reconnect(edge, b, false)
  assert.deepEqual([edge.head, message.target], [b.linePart, b.model])
})

test('what leaves its container belongs to the owner of the diagram, or to the first region', () => {
  const drop = (view: any, container: any = null) =>
    diagrams.emit('containerViewChanged', [view], 0, 0, container)
  const folder = project.add('UMLPackage')
  openDiagram('UMLClassDiagram')
  const inside = show('UMLClassView', project.add('UMLClass', folder))
  drop(inside)
  assert.equal(inside.model._parent, project.root)
  drop(inside, show('UMLPackageView', folder))
  assert.equal(inside.model._parent, folder)

  const machine = project.add('UMLStateMachine')
  openDiagram('UMLStatechartDiagram', machine)
  // The state lies two levels down, in a region of another state, while the machine that owns the
  // diagram has no region yet.
  const outer = project.add('UMLRegion', project.add('UMLState', machine), {}, 'regions')
  const state = show('UMLStateView', project.add('UMLState', outer, {}, 'vertices'))
  drop(state)
  assert.equal(state.model._parent, outer, 'there is no region yet')
  const region = project.add('UMLRegion', machine, {}, 'regions')
  drop(state)
  // The same drop now works, as the machine's first region can take the state.
  assert.equal(state.model._parent, region)
  // Without a diagram the handler fails, which gives the one logged error that is expected here.
  diagrams.diagram = null
  assert.equal(errorsOf(() => drop(state)).length, 1, 'a failure is logged, and goes no further')
})

test('a double click on an interaction that stands for another one leads there', () => {
  const went: any[] = []
  Object.assign(app, { modelExplorer: { select: (element: any) => went.push(element.name) } })
  Object.assign(diagrams, { setCurrentDiagram: (diagram: any) => went.push(`open ${diagram.name}`) })
  openDiagram('UMLInteractionOverviewDiagram')
  const sequence = project.add('UMLSequenceDiagram', undefined, { name: 'Main' })
  const refersTo = project.add('UMLInteraction', undefined, { name: 'Login' })
  // An interaction use is one step away from its goal, so an action that targets it has to be
  // followed twice to reach Login.
  const use = project.add('UMLInteractionUse', undefined, { refersTo })
  for (const view of [
    show('UMLInteractionInlineView', project.add('UMLAction', undefined, { target: sequence })),
    show('UMLInteractionUseView', project.add('UMLAction', undefined, { target: use })),
    show('UMLInteractionUseView', use),
    show('UMLInteractionUseView', project.add('UMLAction')),
    show('UMLNoteView'),
    null,
  ]) {
    diagrams.emit('viewDoubleClicked', view, 0, 0)
  }
  // The first view opens its diagram and then selects it, which makes two entries. The action
  // without a target, the note and the click on nothing add none.
  assert.deepEqual(went, ['open Main', 'Main', 'Login', 'Login'])
})
