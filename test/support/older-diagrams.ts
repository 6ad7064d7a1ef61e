/** One older project for each kind of diagram. */
import { readFileSync } from 'node:fs'
import { compartments, diagram, edgeView, nodeView, type Old, old, olderFile, to } from './older-file.js'

/**
 * Wraps the members in the one model of a new project; the name serves as the project's title and
 * as the model's name. Whatever a function refers to with `to` must also be owned somewhere under
 * here, since a reference writes nothing but a guid.
 */
const model = (name: string, members: Old['members']) =>
  old('UMLProject', { Title: name, OwnedElements: [old('UMLModel', { Name: name, ...members })] })

/** Classes in a package within a package. */
const classes = () => readFileSync(new URL('../../samples/orders.uml', import.meta.url), 'utf8')

/**
 * Two objects of one class with a link between them. The class has no view in the diagram; it is
 * there for the objects' Classifier and the slot's Attribute to point at.
 */
function objects(): string {
  const Pump = old('UMLClass', { Name: 'Pump', Attributes: [old('UMLAttribute', { Name: 'power' })] })
  // Taken back out of the class so that the slot refers to the very attribute that the class owns,
  // with the same guid.
  const [power] = Pump.members.Attributes as Old[]
  const one = old('UMLObject', {
    Name: 'main',
    Classifier: to(Pump),
    Slots: [old('UMLAttributeLink', { Name: 'power', Attribute: to(power), ValueExpression: '40' })],
  })
  const two = old('UMLObject', { Name: 'spare', Classifier: to(Pump) })
  const link = old('UMLLink', {
    Name: 'replaces',
    Connections: [two, one].map(each => old('UMLLinkEnd', { Instance: to(each) })),
  })
  // Both boxes are 130 by 60 at top 80, so the line runs at height 110 from 360, the left side of
  // spare, to 210, the right side of main (80 + 130).
  const box = (model: Old, left: number) =>
    nodeView('UMLColObjectView', model, [left, 80, 130, 60], {
      SlotCompartment: old('UMLSlotCompartmentView'),
    })
  const [main, spare] = [box(one, 80), box(two, 360)]
  const views = [main, spare, edgeView('UMLLinkView', link, spare, main, '360,110;210,110')]
  return olderFile(
    model('Objects', {
      OwnedDiagrams: [diagram('UMLClassDiagram', 'Objects', views)],
      OwnedElements: [Pump, one, two, link],
    }),
  )
}

function useCases(): string {
  const named = (type: string, Name: string, members = {}) => old(type, { Name, ...members })
  const Guest = named('UMLActor', 'Guest')
  const Book = named('UMLUseCase', 'Book a room', {
    ExtensionPoints: [old('UMLExtensionPoint', { Name: 'breakfast' })],
  })
  const Pay = named('UMLUseCase', 'Pay')
  const Breakfast = named('UMLUseCase', 'Order breakfast')
  // Both relationships have Book as Base, yet their lines run in opposite ways: the include from
  // book to pay, the extend from breakfast to book.
  const include = old('UMLInclude', { Base: to(Book), Addition: to(Pay) })
  const extend = old('UMLExtend', { Base: to(Book), Extension: to(Breakfast) })
  const uses = old('UMLAssociation', {
    Connections: [Guest, Book].map(each => old('UMLAssociationEnd', { Participant: to(each) })),
  })
  const ellipse = (model: Old, left: number, top: number, height = 48) =>
    nodeView('UMLUseCaseView', model, [left, top, 130, height], compartments(false, false))
  const guest = nodeView('UMLActorView', Guest, [48, 120, 48, 76], compartments(false, false))
  const book = ellipse(Book, 210, 120, 76)
  const [pay, breakfast] = [ellipse(Pay, 440, 72), ellipse(Breakfast, 440, 216)]
  // The boundary has no model, so nodeView gives it neither Model nor NameCompartment. It spans
  // 170 to 610 across and 40 to 300 down, which takes in the three ellipses and leaves the actor
  // outside.
  const views = [
    guest,
    book,
    pay,
    breakfast,
    nodeView('UMLSystemBoundaryView', null, [170, 40, 440, 260], { FillColor: 'clWhite' }),
    edgeView('UMLAssociationView', uses, guest, book, '96,158;210,158'),
    edgeView('UMLIncludeView', include, book, pay, '340,140;440,100'),
    edgeView('UMLExtendView', extend, breakfast, book, '450,226;330,190'),
  ]
  return olderFile(
    model('Hotel', {
      OwnedDiagrams: [diagram('UMLUseCaseDiagram', 'Use Cases', views)],
      OwnedElements: [Guest, Book, Pay, Breakfast, include, extend, uses],
    }),
  )
}

/**
 * Residents and DeployedComponents hold references: the class, the components and the nodes are
 * all owned by the model, side by side.
 */
function deployment(): string {
  const Parser = old('UMLClass', { Name: 'Parser' })
  const Search = old('UMLComponent', { Name: 'Search', Residents: [to(Parser)] })
  const Store = old('UMLComponent', { Name: 'Store' })
  const Server = old('UMLNode', { Name: 'Server', DeployedComponents: [to(Search)] })
  const Client = old('UMLNode', { Name: 'Client' })
  const Query = old('UMLInterface', { Name: 'Query' })
  const offers = old('UMLRealization', { Client: to(Search), Supplier: to(Query) })
  const needs = old('UMLDependency', { Client: to(Search), Supplier: to(Store) })
  const wire = old('UMLAssociation', {
    Name: 'LAN',
    Connections: [Client, Server].map(each => old('UMLAssociationEnd', { Participant: to(each) })),
  })
  const box = (type: string, model: Old, place: [number, number, number, number], members = {}) =>
    nodeView(type, model, place, { ...compartments(false, false), ...members })
  const search = box('UMLComponentView', Search, [340, 110, 110, 60])
  const store = box('UMLComponentView', Store, [340, 240, 110, 60])
  // The server's view holds the two component views, which are therefore not in `views` below: in
  // both places they would be written twice with the same guid. The edges still reach them by
  // reference.
  const server = box('UMLNodeView', Server, [300, 56, 330, 280], { ContainedViews: [search, store] })
  const client = box('UMLNodeView', Client, [48, 100, 120, 80])
  const query = box('UMLInterfaceView', Query, [560, 130, 20, 20], { StereotypeDisplay: 'sdkIcon' })
  const views = [
    client,
    server,
    query,
    edgeView('UMLAssociationView', wire, client, server, '168,140;300,140'),
    edgeView('UMLRealizationView', offers, search, query, '450,140;560,140'),
    edgeView('UMLDependencyView', needs, search, store, '395,170;395,240'),
  ]
  return olderFile(
    model('Installation', {
      OwnedDiagrams: [diagram('UMLDeploymentDiagram', 'Nodes', views)],
      OwnedElements: [Parser, Search, Store, Server, Client, Query, offers, needs, wire],
    }),
  )
}

/**
 * Builds a call and its reply between two roles, shown once as a sequence and once as a
 * communication diagram. With `ofObjects` the same data gets another container, and the finished
 * text has its names exchanged.
 */
function interactions(ofObjects = false): string {
  const Account = old('UMLClass', {
    Name: 'Account',
    Operations: [old('UMLOperation', { Name: 'withdraw' })],
  })
  const [withdraw] = Account.members.Operations as Old[]
  const teller = old('UMLClassifierRole', { Name: 'teller' })
  const account = old('UMLClassifierRole', { Name: 'account', Base: to(Account) })
  const line = old('UMLAssociationRole', {
    Connections: [teller, account].map(each => old('UMLAssociationEndRole', { Participant: to(each) })),
  })
  const message = (from: Old, target: Old, Name: string, Action: Old) =>
    old('UMLMessage', {
      Name,
      Sender: to(from),
      Receiver: to(target),
      Action,
      CommunicationConnection: to(line),
    })
  const call = message(teller, account, 'withdraw', old('UMLCallAction', { Operation: to(withdraw) }))
  const reply = message(account, teller, 'done', old('UMLReturnAction'))

  const head = (type: string, model: Old, place: [number, number, number, number], members = {}) =>
    nodeView(type, model, place, members)
  // The lifeline begins where the head ends, 48 + 40 = 88, and is centred below it: for teller at
  // 64 it covers 118 to 120, so messages touch it at 119.
  const lifeline = (model: Old, left: number) =>
    head('UMLSeqClassifierRoleView', model, [left, 48, 110, 40], {
      LifeLine: old('UMLLifeLineView', { Left: left + 54, Top: 88, Width: 2, Height: 200 }),
    })
  const [first, second] = [lifeline(teller, 64), lifeline(account, 300)]
  // Messages hang on the lifelines, not on the heads, so both views must have been made by
  // `lifeline`; the casts rest on that.
  const arrow = (model: Old, tail: Old, head: Old, points: string) => {
    const view = edgeView(
      'UMLSeqMessageView',
      model,
      tail.members.LifeLine as Old,
      head.members.LifeLine as Old,
      points,
    )
    // edgeView takes no further members, so this is added afterwards. The bar covers 348 to 362,
    // centred on account's lifeline at 355, and lasts from 130, where the call arrives, to 170,
    // where the reply leaves.
    view.members.Activation = old('UMLActivationView', { Left: 348, Top: 130, Width: 14, Height: 40 })
    return view
  }
  const sequence = diagram('UMLSequenceRoleDiagram', 'Sequence', [
    first,
    second,
    arrow(call, first, second, '119,130;348,130'),
    arrow(reply, second, first, '348,170;119,170'),
  ])

  const [left, right] = [
    head('UMLColClassifierRoleView', teller, [64, 80, 110, 40]),
    head('UMLColClassifierRoleView', account, [360, 80, 110, 40]),
  ]
  const connector = edgeView('UMLAssociationRoleView', line, left, right, '174,100;360,100')
  const along = (model: Old, Distance: number) => ({
    ...nodeView('UMLColMessageView', model, [230, 80, 12, 12], {
      HostEdge: to(connector),
      EdgePosition: 'epMiddle',
      Alpha: Math.PI / 2,
      Distance,
    }),
  })
  const communication = diagram('UMLCollaborationRoleDiagram', 'Communication', [
    left,
    right,
    connector,
    along(call, 10),
    along(reply, 36),
  ])
  const OwnedDiagrams = [sequence, communication]
  // Renaming alone would not do here, as the containers differ in shape: objects and links are
  // kept in two lists, while the roles and their line share OwnedElements.
  const collaboration = ofObjects
    ? old('UMLCollaborationInstanceSet', {
        Name: 'Withdrawal',
        ParticipatingInstances: [teller, account],
        ParticipatingLinks: [line],
        InteractionInstanceSets: [
          old('UMLInteractionInstanceSet', { OwnedDiagrams, ParticipatingStimuli: [call, reply] }),
        ],
      })
    : old('UMLCollaboration', {
        Name: 'Withdrawal',
        OwnedElements: [teller, account, line],
        Interactions: [old('UMLInteraction', { OwnedDiagrams, Messages: [call, reply] })],
      })
  const text = olderFile(model('Bank', { OwnedElements: [Account], OwnedCollaborations: [collaboration] }))
  // Replaces whole quoted words, in one pass: "UMLMessage" becomes "UMLStimulus", while
  // "UMLSeqMessageView" is looked up as a word of its own. Element content such as Withdrawal has
  // no quotes around it and stays, and words without an entry are put back as they were.
  return ofObjects ? text.replace(/(?<=")\w+(?=")/g, name => namesForObjects[name] ?? name) : text
}

/** Between objects everything had a name of its own. */
const namesForObjects: Record<string, string> = {
  Base: 'Classifier',
  CommunicationConnection: 'CommunicationLink',
  Participant: 'Instance',
  UMLAssociationEndRole: 'UMLLinkEnd',
  UMLAssociationRole: 'UMLLink',
  UMLAssociationRoleView: 'UMLLinkView',
  UMLClassifierRole: 'UMLObject',
  UMLColClassifierRoleView: 'UMLColObjectView',
  UMLColMessageView: 'UMLColStimulusView',
  UMLCollaborationRoleDiagram: 'UMLCollaborationDiagram',
  UMLCollaborationRoleDiagramView: 'UMLCollaborationDiagramView',
  UMLMessage: 'UMLStimulus',
  UMLSeqClassifierRoleView: 'UMLSeqObjectView',
  UMLSeqMessageView: 'UMLSeqStimulusView',
  UMLSequenceRoleDiagram: 'UMLSequenceDiagram',
  UMLSequenceRoleDiagramView: 'UMLSequenceDiagramView',
}

/** A class with a port and two parts. */
function structure(): string {
  // The types are given as plain text, so no class Engine or Wheel is needed.
  const Engine = old('UMLAttribute', { Name: 'engine', TypeExpression: 'Engine' })
  const Wheels = old('UMLAttribute', { Name: 'wheels', TypeExpression: 'Wheel', Multiplicity: '4' })
  const Fuel = old('UMLPort', { Name: 'fuel' })
  const Car = old('UMLClass', { Name: 'Car', Attributes: [Engine, Wheels], OwnedPorts: [Fuel] })
  const axle = old('UMLConnector', {
    Name: 'axle',
    Ends: [Engine, Wheels].map(each => old('UMLConnectorEnd', { Role: to(each) })),
  })
  const part = (model: Old, left: number) => nodeView('UMLPartView', model, [left, 140, 120, 50])
  const [engine, wheels] = [part(Engine, 120), part(Wheels, 360)]
  // The port sits on the left border of the car: 14 wide from 58, it covers 58 to 72, and the
  // border is at 64. Alpha is three quarters of pi.
  const fuel = nodeView('UMLPortView', Fuel, [58, 160, 14, 14], {
    NameLabel: old('NodeLabelView', { Alpha: 2.35619449019234, Distance: 20 }),
  })
  const car = nodeView('UMLClassView', Car, [64, 64, 460, 190], {
    ...compartments(false, false),
    ContainedViews: [fuel, engine, wheels],
  })
  // The port and the parts are written inside the car's view, so the diagram itself lists just the
  // car and the connector, which runs from 120 + 120 = 240 to 360.
  const views = [car, edgeView('UMLConnectorView', axle, engine, wheels, '240,165;360,165')]
  return olderFile(
    model('Cars', {
      OwnedDiagrams: [diagram('UMLCompositeStructureDiagram', 'Inside', views)],
      OwnedElements: [Car, axle],
    }),
  )
}

function states(): string {
  const state = (Name: string, type = 'UMLSimpleState', members = {}) => old(type, { Name, ...members })
  const start = old('UMLPseudostate', { PseudostateKind: 'pkInitial' })
  const end = old('UMLFinalState')
  const Red = state('Red')
  const Green = state('Green', 'UMLSimpleState', {
    EntryActions: [old('UMLCallAction', { Name: 'count cars' })],
  })
  const On = state('On', 'UMLCompositeState', { Subvertices: [Red, Green, start] })
  const Off = state('Off')
  const go = (from: Old, target: Old, members = {}) =>
    old('UMLTransition', { Source: to(from), Target: to(target), ...members })
  // Transition, tail view, head view and points. The list is read twice, for the edges of the
  // diagram and for the machine's Transitions, so that neither can miss one.
  const lines: [Old, Old, Old, string][] = []
  const box = (type: string, model: Old, place: [number, number, number, number], members = {}) =>
    nodeView(type, model, place, members)
  const [startView, redView, greenView] = [
    box('UMLPseudostateView', start, [90, 140, 20, 20]),
    box('UMLStateView', Red, [160, 126, 90, 48]),
    box('UMLStateView', Green, [320, 126, 120, 60]),
  ]
  const onView = box('UMLStateView', On, [60, 64, 420, 180], {
    ContainedViews: [startView, redView, greenView],
  })
  const offView = box('UMLStateView', Off, [580, 120, 90, 48])
  const endView = box('UMLFinalStateView', end, [616, 220, 20, 20])
  // The third line starts at the border of On, 60 + 420 = 480, and so belongs to the composite
  // state as a whole and not to an inner one.
  lines.push(
    [go(start, Red), startView, redView, '110,150;160,150'],
    [
      go(Red, Green, { Triggers: [old('UMLTimeEvent', { Name: 'a minute', When: '60 s' })] }),
      redView,
      greenView,
      '250,150;320,150',
    ],
    [go(On, Off, { GuardCondition: 'night' }), onView, offView, '480,144;580,144'],
    [go(Off, end), offView, endView, '626,168;626,220'],
  )
  const views = [
    onView,
    offView,
    endView,
    ...lines.map(([transition, tail, head, points]) =>
      edgeView('UMLTransitionView', transition, tail, head, points),
    ),
  ]
  // The machine owns the diagram as well as the states. TOP has no view; it holds the outermost
  // states, and the inner ones are reached through On.
  const machine = old('UMLStateMachine', {
    Name: 'Traffic light',
    OwnedDiagrams: [diagram('UMLStatechartDiagram', 'States', views)],
    Top: old('UMLCompositeState', { Name: 'TOP', Subvertices: [On, Off, end] }),
    Transitions: lines.map(([transition]) => transition),
  })
  return olderFile(model('Traffic', { Behaviors: [machine] }))
}

function activity(): string {
  const node = (type: string, Name = '', members = {}) => old(type, { Name, ...members })
  const start = node('UMLPseudostate', '', { PseudostateKind: 'pkInitial' })
  // Split and join are the same kind of pseudostate; what tells them apart is the transitions, one
  // in and two out for the first, two in and one out for the second.
  const split = node('UMLPseudostate', '', { PseudostateKind: 'pkSynchronization' })
  const join = node('UMLPseudostate', '', { PseudostateKind: 'pkSynchronization' })
  const Cook = node('UMLActionState', 'Cook')
  const Lay = node('UMLActionState', 'Lay the table')
  const Meal = node('UMLObjectFlowState', 'Meal')
  const Serve = node('UMLActionState', 'Serve')
  const end = node('UMLFinalState')
  const lanes = ['Kitchen', 'Dining room'].map(name => node('UMLPartition', name))
  const box = (type: string, model: Old, place: [number, number, number, number], members = {}) =>
    nodeView(type, model, place, members)
  const action = (model: Old, left: number, top: number) =>
    box('UMLActionStateView', model, [left, top, 110, 40])
  const startView = box('UMLPseudostateView', start, [130, 80, 20, 20])
  // The bar reaches from 90 to 430, across the border of the lanes at 260, so it goes into the
  // diagram itself and into no lane. The join below does the same.
  const splitView = box('UMLPseudostateView', split, [90, 130, 340, 6])
  const cook = action(Cook, 85, 170)
  const meal = box('UMLObjectFlowStateView', Meal, [95, 250, 90, 40])
  const lay = action(Lay, 325, 170)
  const joinView = box('UMLPseudostateView', join, [90, 330, 340, 6])
  const serve = action(Serve, 325, 370)
  const endView = box('UMLFinalStateView', end, [370, 450, 20, 20])
  // The null keeps nodeView from adding a NameCompartment; the lane has a plain NameLabel instead
  // and therefore sets its Model itself.
  const lane = (model: Old, left: number, contents: Old[]) =>
    nodeView('UMLSwimlaneView', null, [left, 40, 240, 460], {
      Model: to(model),
      FillColor: 'clWhite',
      Direction: 'slkVertical',
      NameLabel: old('LabelView'),
      ContainedViews: contents,
    })
  const flows: [Old, Old, Old, Old, string][] = [
    [start, split, startView, splitView, '140,100;140,130'],
    [split, Cook, splitView, cook, '140,136;140,170'],
    [split, Lay, splitView, lay, '380,136;380,170'],
    [Cook, Meal, cook, meal, '140,210;140,250'],
    [Meal, join, meal, joinView, '140,290;140,330'],
    [Lay, join, lay, joinView, '380,210;380,330'],
    [join, Serve, joinView, serve, '380,336;380,370'],
    [Serve, end, serve, endView, '380,410;380,450'],
  ]
  // Keeps the order of `flows`, since the edges below pick their transition by index.
  const transitions = flows.map(([Source, Target]) =>
    old('UMLTransition', { Source: to(Source), Target: to(Target) }),
  )
  const views = [
    lane(lanes[0], 20, [startView, cook, meal]),
    lane(lanes[1], 260, [lay, serve, endView]),
    splitView,
    joinView,
    ...flows.map(([, , tail, head, points], i) =>
      edgeView('UMLTransitionView', transitions[i], tail, head, points),
    ),
  ]
  // The partitions hold no states: which lane a state is in shows only from the lanes'
  // ContainedViews.
  const graph = old('UMLActivityGraph', {
    Name: 'Dinner',
    OwnedDiagrams: [diagram('UMLActivityDiagram', 'Dinner', views)],
    Top: old('UMLCompositeState', {
      Name: 'TOP',
      Subvertices: [start, split, join, Cook, Lay, Meal, Serve, end],
    }),
    Transitions: transitions,
    Partitions: lanes,
  })
  return olderFile(model('House', { Behaviors: [graph] }))
}

export const olderDiagrams = {
  classes,
  objects,
  useCases,
  deployment,
  structure,
  // The wrappers fix the flag, so that something a caller happens to pass along cannot set it.
  interactions: () => interactions(),
  interactionsOfObjects: () => interactions(true),
  states,
  activity,
}
