/*
 * Drives a Studio with the gestures of a user and compares what they leave in the model and on the
 * diagram. Each case starts from its own Studio, so numbered names such as Class1 begin afresh.
 * Tools act through draw or use, and existing elements are shown through drop. A rejected gesture
 * is checked by its message from refusal, or by an entry in alerts when something is dropped. Many
 * tests build on the state that earlier lines left, so the order within a test matters.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { associate, relate } from '../support/elements.js'
import { Studio } from '../support/studio.js'

/** "Model1(ClassDiagram1)": an element with what it owns. */
const outline = (element: any): string => {
  // An element without a list gives undefined and one with an empty list gives an empty string;
  // both are falsy, so a leaf is written without parentheses.
  const inner = element.ownedElements?.map(outline).join(' ')
  return element.name + (inner ? `(${inner})` : '')
}

// Two diagrams are made per case to show where numbering restarts. Without a parent each gets a
// new owner, so both are ClassDiagram1, under Model1 and Model2. In a given package they are
// neighbours and become UseCaseDiagram1 and UseCaseDiagram2.
test('a new diagram gets the owner that it needs', () => {
  const cases: [id: string, parent: string | null, expected: string[]][] = [
    ['UMLClassDiagram', null, ['Model1(ClassDiagram1)', 'Model2(ClassDiagram1)']],
    ['UMLUseCaseDiagram', 'UMLPackage', ['UseCaseDiagram1', 'UseCaseDiagram2']],
    ['UMLProfileDiagram', null, ['Profile1(ProfileDiagram1)', 'Profile2(ProfileDiagram1)']],
    ['UMLProfileDiagram', 'UMLProfile', ['ProfileDiagram1', 'ProfileDiagram2']],
    [
      'UMLCompositeStructureDiagram',
      'UMLClass',
      ['CompositeStructureDiagram1', 'CompositeStructureDiagram2'],
    ],
    [
      'UMLCompositeStructureDiagram',
      'UMLPackage',
      ['Collaboration1(Composite Structures1)', 'Collaboration2(Composite Structures1)'],
    ],
  ]
  for (const [id, parentKind, expected] of cases) {
    const studio = new Studio()
    // A null kind stays null and is handed to createDiagram as it is; only the check below falls
    // back to the root as the place to look.
    const parent = parentKind && studio.add(parentKind)
    const owner = parent ?? studio.root
    // What the owner already holds is counted first, so that the comparison sees the new elements
    // alone.
    const count = owner.ownedElements.length
    const announced: any[] = []
    studio.factory.on('diagramCreated', diagram => announced.push(diagram))
    for (const _ of expected) studio.edit(() => studio.factory.createDiagram({ id, parent }))
    assert.deepEqual(owner.ownedElements.slice(count).map(outline), expected)
    assert.ok(announced.every(diagram => diagram.getClassName() === id))
  }
})

test('links join what they can, and belong to the element at their tail', () => {
  const studio = new Studio()
  // Keyed by tool name, so the rows below can name their ends. An empty string is no key here and
  // yields undefined, which means that the link is let go over nothing.
  const one = Object.fromEntries(
    ['Class', 'Interface', 'Package', 'Use Case', 'Actor', 'Artifact', 'Node', 'Component', 'Note'].map(
      tool => [tool, studio.draw(tool)],
    ),
  )
  one['Node Instance'] = studio.draw('Node Instance')
  one['Artifact Instance'] = studio.draw('Artifact Instance')
  // A fourth entry means that the link must be refused, and is the name in the message. The first
  // row has to stay ahead of the other links that start at the class, because the check after the
  // loop takes the first element that the class owns.
  const cases: [tool: string, tail: string, head: string, refusal?: string][] = [
    ['Composition', 'Class', 'Interface'],
    ['Composition', 'Class', '', 'UMLAssociation'],
    ['Generalization', 'Package', 'Class', 'UMLGeneralization'],
    ['Dependency', 'Package', 'Class'],
    ['Dependency', 'Package', 'Note', 'UMLDependency'],
    ['Include', 'Use Case', 'Actor', 'UMLInclude'],
    ['Deployment', 'Artifact', 'Node'],
    ['Deployment', 'Artifact Instance', 'Node Instance'],
    ['Deployment', 'Artifact Instance', 'Node', 'UMLDeployment'],
    ['Component Realization', 'Class', 'Component'],
    ['Component Realization', 'Component', 'Class', 'UMLComponentRealization'],
    ['Note Link', 'Note', 'Class'],
    ['Note Link', 'Note', '', 'NoteLink'],
  ]
  for (const [tool, tail, head, refused] of cases) {
    if (refused) {
      assert.equal(studio.refusal(tool, one[tail], one[head]), `Invalid connection (${refused})`)
      continue
    }
    const edge = studio.draw(tool, { tail: one[tail], head: one[head] })
    assert.deepEqual([edge.tail, edge.head], [one[tail], one[head]], tool)
    // A note link has a view but no model, so there is no owner to check.
    if (edge.model) assert.equal(edge.model._parent, one[tail].model)
  }
  const [composition] = one.Class.model.ownedElements
  // The drag ran from the class to the interface, and end2 is the end at the head, so the whole is
  // where the drag ends.
  assert.deepEqual([composition.end1.aggregation, composition.end2.aggregation], ['none', 'composite'])
})

test('one gesture draws an association class, and one undo takes it back', () => {
  for (const [member, tool, edge, link] of [
    ['Class', 'Association Class', 'UMLAssociation', 'UMLAssociationClassLink'],
    ['Object', 'Link Object', 'UMLLink', 'UMLLinkObjectLink'],
  ] as const) {
    const studio = new Studio()
    const [a, b] = [
      studio.draw(member, { at: [0, 0, 60, 40] }),
      studio.draw(member, { at: [300, 0, 360, 40] }),
    ]
    // The gesture makes three views and draw returns null for it, so they are read from the
    // diagram instead.
    assert.equal(studio.draw(tool, { tail: a, head: b, at: [50, 20, 310, 20] }), null)
    // The first two views are a and b. The rest come in a fixed order: node, edge, then the link
    // between them.
    const [nodeView, edgeView, linkView] = studio.diagram.ownedViews.slice(2)
    assert.deepEqual([edgeView.tail, edgeView.head], [a, b])
    assert.deepEqual([linkView.tail, linkView.head], [nodeView, edgeView])
    // The node is placed from the drag: 180 is halfway between 50 and 310, and 50 is 30 below the
    // line at 20.
    assert.deepEqual([nodeView.left, nodeView.top], [180, 50])
    const node = nodeView.model
    assert.equal(node.name, `${tool.replace(' ', '')}1`)
    // The node owns both the association and the link to it, unlike a plain association, which
    // belongs to the element at its tail.
    assert.deepEqual(
      node.ownedElements.map((each: any) => each.getClassName()),
      [edge, link],
    )
    assert.equal(studio.steps.at(-1), 'add element')

    // What is there already is only joined, and the line begins at the node.
    const other = studio.draw(member, { at: [100, 200, 160, 240] })
    const joined = studio.draw(tool, { tail: edgeView, head: other })
    // The drag went from the edge to the node, yet the tail is the node. The ends are swapped, and
    // the link is owned by the node's element whichever way it was drawn.
    assert.deepEqual([joined.tail, joined.head, joined.model._parent], [other, edgeView, other.model])
    assert.equal(studio.refusal(tool, edgeView, edgeView), `Invalid connection (${tool.replace(' ', '')})`)
  }
})

test('an association class reaches a node of many associations only from a class', () => {
  const studio = new Studio()
  const [node, part] = [studio.draw('N-ary Association Node'), studio.draw('Class')]
  assert.equal(node.model.name, '')
  // Drawn from the association node to the class, but stored the other way round, with the class
  // at the tail.
  assert.equal(studio.draw('Association Class', { tail: node, head: part }).tail, part)
  const before = studio.text()
  assert.equal(studio.use('Association Class', { tail: node, head: node }), null)
  // Comparing the whole text shows that a gesture without a class leaves nothing half made behind.
  assert.equal(studio.text(), before)
})

test('a port realizes an interface through its type', () => {
  const studio = new Studio()
  const [owner, face] = [studio.draw('Class'), studio.draw('Interface')]
  const port = studio.draw('Port', { head: owner })
  assert.deepEqual([port.model.name, port.model._parent, port.containerView], ['Port1', owner.model, owner])
  const tool = 'Interface Realization'
  // This has to come before the type is set below, since the missing type is what causes this
  // message.
  assert.equal(studio.refusal(tool, port, face), 'Port should have type to create Interface Realization')
  assert.equal(studio.refusal(tool, face, owner), 'Invalid connection (Interface Realization)')
  const Service = studio.add('UMLClass')
  studio.engine.setProperty(port.model, 'type', Service)
  const first = studio.draw(tool, { tail: port, head: face })
  const second = studio.draw(tool, { tail: port, head: face })
  // View and model differ here: the line starts at the port, while the realization has the type as
  // its source and owner.
  assert.deepEqual([first.tail, first.model._parent, first.model.source], [port, Service, Service])
  // The second drawing adds another view of the same realization, so the type still owns one
  // element.
  assert.equal(second.model, first.model)
  assert.equal(Service.ownedElements.length, 1)
})

test('parts and ports go into the type of the part that they are drawn on', () => {
  const studio = new Studio()
  const owner = studio.draw('Class', { at: [0, 0, 300, 200] })
  const part = studio.draw('Part', { head: owner, at: [20, 50, 120, 100] })
  assert.deepEqual([part.model.aggregation, part.containerView], ['composite', owner])
  assert.equal(studio.steps.at(-1), 'Create Part')
  // The part has no type yet, so there is no element that could own what is drawn inside it. The
  // two refusals after these have no target at all and get a different message.
  assert.equal(studio.refusal('Part', null, part), 'Type should be assigned to have internal Parts')
  assert.equal(studio.refusal('Port', null, part), 'Type should be assigned to have Ports')
  assert.equal(studio.refusal('Part'), 'UMLAttribute cannot be placed here.')
  assert.equal(studio.refusal('Port'), 'UMLPort cannot be placed here.')
  const Engine = studio.add('UMLClass')
  studio.engine.setProperty(part.model, 'type', Engine)
  const port = studio.draw('Port', { head: part })
  // The port's model goes into the type, but its view sits on the part that it was drawn on.
  assert.deepEqual([port.model._parent, port.containerView], [Engine, part])
  const connector = studio.draw('Connector', { tail: part, head: port })
  assert.deepEqual([connector.model._parent, connector.model.end2.reference], [studio.home, port.model])
  // The owner's own box is not a valid end, although it contains the part.
  assert.equal(studio.refusal('Connector', part, owner), 'Invalid connection (UMLConnector)')
})

test('a containment moves the element into the other one, never around itself', () => {
  const studio = new Studio()
  const [outer, inner, item] = ['Package', 'Package', 'Class'].map(tool => studio.draw(tool))
  const part = studio.draw('Part', { head: item })
  studio.use('Containment', { tail: inner, head: outer })
  assert.equal(inner.model._parent, outer.model)
  // The model is moved before the line is added, which makes two recorded steps.
  assert.deepEqual(studio.steps.slice(-2), ['relocate', 'add views'])
  studio.use('Containment', { tail: item, head: inner })
  // By now outer holds inner and inner holds item, so each of these heads would put outer inside
  // itself, directly or at some depth.
  for (const head of [inner, item, outer]) {
    assert.equal(studio.refusal('Containment', outer, head), 'Invalid connection (Containment)')
  }
  // The part is not in the ownedElements of its class. The line is drawn all the same, but the
  // part keeps its owner.
  studio.draw('Containment', { tail: part, head: outer })
  assert.equal(part.model._parent, item.model, 'what lies in another list stays there')
})

test('annotations have their least size, and tags their numbers', () => {
  const studio = new Studio()
  // Width and height are raised separately: a rectangle drawn 200 by 30 keeps its 200 and grows to
  // 50, while a note drawn as a point gets the full 70 by 40.
  const cases: [tool: string, drawn: number[], size: number[]][] = [
    ['Note', [100, 100, 100, 100], [70, 40]],
    ['Rectangle', [0, 0, 200, 30], [200, 50]],
    ['Image', [0, 0, 0, 0], [100, 100]],
  ]
  for (const [tool, at, size] of cases) {
    const view = studio.draw(tool, { at })
    assert.deepEqual([view.width, view.height], size, tool)
  }
  assert.equal(studio.draw('Free Line', { at: [1, 2, 30, 40] }).points.__write(), '1:2;30:40')
  assert.equal(studio.draw('Hyperlink').model.name, 'Hyperlink1')
  const tag = () => studio.factory.createModel({ id: 'Tag', parent: studio.home, field: 'tags' })
  const [first, second] = [tag(), tag()]
  // Deleting the first tag leaves Tag2 alone. The next takes the free number 1; counting the tags
  // and adding one would give Tag2 again.
  studio.engine.deleteElements([first], [])
  assert.deepEqual([second.name, tag().name], ['Tag2', 'Tag1'])
})

test('a port or a part is shown only where it belongs', () => {
  const studio = new Studio()
  const [owner, other] = [studio.draw('Class'), studio.draw('Class')]
  const port = studio.add('UMLPort', owner.model, {}, 'attributes')
  const part = studio.add('UMLAttribute', owner.model, {}, 'attributes')
  const typed = studio.draw('Part', { head: other })
  // This part lies in the other class but has the owner as its type. That makes it a place for the
  // owner's port, though not for the owner's part.
  studio.engine.setProperty(typed.model, 'type', owner.model)
  const before = studio.text()
  for (const home of [null, other])
    for (const each of [port, part]) assert.equal(studio.drop(each, home), null)
  assert.equal(studio.drop(part, typed), null)
  // Five drops were refused, and the set reduces their messages to the two different ones.
  assert.deepEqual(
    [...new Set(studio.alerts)],
    [
      "Port should be dropped on it's parent Classifier or Part",
      "Part (Attribute) should be dropped on it's parent Classifier",
    ],
  )
  assert.equal(studio.text(), before)
  for (const [element, home, kind] of [
    [port, owner, 'UMLPortView'],
    [port, typed, 'UMLPortView'],
    [part, owner, 'UMLPartView'],
  ]) {
    const view = studio.drop(element, home)
    assert.deepEqual([view.getClassName(), view.containerView], [kind, home])
  }
})

test('a dropped relationship brings its missing ends, and is shown once', () => {
  // Each entry is a function because its elements must be added to the Studio of its own case. The
  // third one adds a single class and fills both ends with it, which gives a relationship of an
  // element with itself.
  const relationships: [name: string, make: (studio: Studio) => any][] = [
    ['Relationship', studio => relate('UMLDependency', studio.add('UMLClass'), studio.add('UMLClass'))],
    ['Relationship', studio => associate(studio.add('UMLClass'), studio.add('UMLClass'))],
    [
      'Relationship',
      studio => relate('UMLDependency', ...(Array(2).fill(studio.add('UMLClass')) as [any, any])),
    ],
    [
      'Connector',
      studio => {
        const port = studio.add('UMLPort', studio.add('UMLClass'), {}, 'attributes')
        const part = studio.add('UMLAttribute', studio.add('UMLClass'), {}, 'attributes')
        const connector = new type.UMLConnector()
        Object.assign(connector.end1!, { reference: port })
        Object.assign(connector.end2!, { reference: part })
        return connector
      },
    ],
  ]
  for (const [name, make] of relationships) {
    const studio = new Studio()
    const { diagram } = studio
    const relationship = studio.engine.addModel<any>(studio.root, 'ownedElements', make(studio))
    studio.drop(relationship)
    const edge = diagram.getViewOf(relationship)
    // Associations and connectors keep their elements in end1 and end2, the directed relationships
    // in source and target.
    const ends = relationship.end1
      ? [relationship.end1.reference, relationship.end2.reference]
      : [relationship.source, relationship.target]
    assert.deepEqual([edge.tail.model, edge.head.model], ends)

    studio.drop(relationship)
    // The second drop adds no view; it selects the one that is there together with both its ends,
    // and says so.
    assert.deepEqual(studio.selected, [edge, edge.tail, edge.head])
    assert.deepEqual(studio.alerts, [`${name} View is already existed in this Diagram.`])

    // Only the view is deleted, so the model can be dropped again. The ends are still shown then
    // and are used instead of new ones.
    studio.engine.deleteElements([], [edge])
    const again = studio.drop(relationship)
    assert.deepEqual([again.tail, again.head, studio.selected[0]], [edge.tail, edge.head, again])
  }
})

test('a dropped association class is joined to its association', () => {
  const studio = new Studio()
  const [a, b] = [studio.draw('Class'), studio.draw('Class', { at: [300, 0] })]
  studio.draw('Association Class', { tail: a, head: b })
  const [view, association, link] = studio.diagram.ownedViews.slice(2)
  studio.drop(view.model)
  // The link is listed first, then the class and the association that it joins.
  assert.deepEqual(studio.selected, [link, view, association])
  assert.deepEqual(studio.alerts, ['AssociationClass View is already existed in this Diagram.'])
  studio.engine.deleteElements([], [view])
  const joined = studio.drop(view.model)
  // The drop returns the link's view, not the node's. Both models outlived the deletion, and the
  // association's view was still there to be joined.
  assert.deepEqual([joined.model, joined.tail.model, joined.head], [link.model, view.model, association])
})

test('a package that is drawn around classes goes right beneath them', () => {
  const studio = new Studio()
  const at = [
    [500, 500, 600, 560],
    [100, 100, 160, 140],
    [200, 100, 260, 140],
  ]
  const [outside, a, b] = at.map(place => studio.draw('Class', { at: place }))
  const edge = studio.draw('Dependency', { tail: a, head: b })
  const home = studio.draw('Package', { at: [80, 80, 400, 300] })
  // The package is inserted just before a, the lowest view that it surrounds. The class at 500,500
  // lies outside its box and keeps its place at the bottom.
  assert.deepEqual(studio.diagram.ownedViews, [outside, home, a, b, edge])
  assert.equal(studio.draw('Class', { at: [80, 80, 400, 300] }), studio.diagram.ownedViews.at(-1))
})
