/*
 * Asks elements, diagrams and views what they accept: which elements an owner may contain, which
 * models a diagram shows, which views can be pasted or nested, and where lines may end. Two tests
 * are tables run by one shared check; the others build small structures with make and ask before
 * and after a change. The questions are put to the elements directly, without an operation or an
 * opened diagram.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { make } from '../support/elements.js'
import { loadNotation } from '../support/model.js'

await loadNotation('uml')

type Cases = [kind: string, accepted: string, refused: string][]

/**
 * Names in a list are separated by exactly one blank, and neither list may be empty, since
 * splitting an empty text still yields one empty name. One element serves the whole row, so the
 * question must not change it. Kinds in neither list stay unchecked.
 */
function check(cases: Cases, accepts: (element: any, kind: string) => boolean) {
  for (const [kind, accepted, refused] of cases) {
    const element = make(kind)
    for (const each of accepted.split(' ')) assert.ok(accepts(element, each), `${kind} accepts ${each}`)
    for (const each of refused.split(' ')) assert.ok(!accepts(element, each), `${kind} refuses ${each}`)
  }
}

test('what elements may own', () => {
  const cases: Cases = [
    [
      'UMLPackage',
      'UMLClass UMLPackage UMLDependency Hyperlink UMLUseCaseDiagram',
      'UMLConstraint UMLInteraction UMLSlot',
    ],
    ['UMLModel', 'UMLClassDiagram UMLStateMachine', 'UMLSequenceDiagram UMLStatechartDiagram'],
    ['UMLProfile', 'UMLProfileDiagram UMLStereotype', 'UMLClassDiagram'],
    ['UMLRegion', 'UMLFinalState UMLConnectionPointReference', 'UMLClass UMLRegion UMLAction'],
    ['UMLActivityPartition', 'UMLDecisionNode UMLStructuredActivityNode', 'UMLInputPin UMLActivityPartition'],
    ['UMLExpansionRegion', 'UMLCentralBufferNode', 'UMLClass UMLOutputPin'],
    ['UMLStateMachine', 'UMLConstraint', 'UMLStatechartDiagram'],
  ]
  // Each candidate is made afresh and belongs to nothing yet, so the answer depends on the two
  // kinds alone.
  check(cases, (owner, kind) => owner.canContain(make(kind)))
})

test('what diagrams show', () => {
  const cases: Cases = [
    [
      'UMLClassDiagram',
      'Hyperlink UMLSequenceDiagram UMLPort UMLSlot UMLDeployment',
      'UMLState UMLInformationFlow',
    ],
    ['UMLPackageDiagram', 'UMLSubsystem UMLObject', 'UMLAssociation UMLAttribute'],
    ['UMLCompositeStructureDiagram', 'UMLCollaborationUse UMLConnector', 'UMLObject UMLSlot'],
    ['UMLObjectDiagram', 'UMLSlot UMLLink', 'UMLAssociation UMLPackage'],
    ['UMLComponentDiagram', 'UMLCommunicationPath UMLEnumerationLiteral', 'UMLSlot'],
    ['UMLDeploymentDiagram', 'UMLNodeInstance', 'UMLSlot'],
    ['UMLUseCaseDiagram', 'UMLExtensionPoint UMLUseCaseSubject UMLAttribute', 'UMLPort UMLSlot UMLInclude'],
    ['UMLStatechartDiagram', 'UMLFinalState UMLStateMachine', 'UMLTransition UMLClass'],
    ['UMLActivityDiagram', 'UMLInputPin UMLActivityPartition UMLActivity', 'UMLControlFlow UMLClass'],
    [
      'UMLSequenceDiagram',
      'UMLLifeline UMLCombinedFragment UMLClass',
      'UMLAttribute UMLInteractionOperand UMLState',
    ],
    ['UMLTimingDiagram', 'UMLLifeline UMLClass', 'UMLConstraint UMLMessage'],
    ['UMLInteractionOverviewDiagram', 'UMLInteraction UMLInteractionUse UMLClassDiagram', 'UMLClass'],
    ['UMLInformationFlowDiagram', 'UMLInformationFlow UMLSlot', 'UMLState'],
    ['UMLProfileDiagram', 'UMLStereotype UMLMetaClass UMLInterfaceRealization', 'UMLClass UMLInterface'],
  ]
  check(cases, (diagram, kind) => diagram.canAcceptModel(make(kind)))
})

test('interaction diagrams show roles of their classifier, and everything else once', () => {
  // The role belongs to the collaboration, the diagram to an interaction inside it. The diagram
  // thus has to look beyond its own owner to accept the role.
  const role = make('UMLAttribute')
  const [sender, receiver] = [make('UMLLifeline'), make('UMLLifeline')]
  const message = make('UMLMessage', { source: sender, target: receiver })
  const diagram = make('UMLCommunicationDiagram')
  make('UMLCollaboration', {
    attributes: [role],
    ownedElements: [make('UMLInteraction', { ownedElements: [diagram] })],
  })
  // The view is added straight to the diagram, and the answers that follow depend on which views
  // are there by then.
  const show = (model: unknown) => diagram.addOwnedView(make('UMLCommLifelineView', { model }))
  assert.ok(diagram.canAcceptModel(role))
  show(sender)
  // A lifeline that is shown already is refused a second time.
  assert.equal(diagram.canAcceptModel(sender), false)
  // A message needs views of both its ends. With only the sender shown it is refused, and it is
  // accepted once the receiver has been added.
  assert.equal(diagram.canAcceptModel(message), false)
  show(receiver)
  assert.ok(diagram.canAcceptModel(message))
})

test('which views go into diagrams and containers, and where lines end', () => {
  // The views are made without models, so the answer rests on their kinds.
  const pastes = (kind: string, ...views: string[]) => make(kind).canPasteViews(views.map(view => make(view)))
  assert.ok(pastes('UMLClassDiagram', 'UMLClassView', 'UMLNoteView', 'EllipseView'))
  assert.equal(pastes('UMLClassDiagram', 'UMLNaryAssociationNodeView'), false)
  assert.equal(pastes('UMLStatechartDiagram', 'UMLStateView'), false)

  assert.ok(make('UMLProfileView').canContainViewKind('UMLStereotypeView'))
  assert.equal(make('UMLSwimlaneView').canContainViewKind('UMLStructuredActivityNodeView'), false)

  // The view is a UMLClassView whatever the model, so what decides about a connection below is the
  // kind of the model behind it.
  const viewOf = (kind: string) => make('UMLClassView', { model: make(kind) })
  const deployment = make('UMLDeploymentView', { tail: viewOf('UMLArtifact'), head: viewOf('UMLNode') })
  assert.ok(deployment.canConnectTo(viewOf('UMLNode'), false))
  // The tail is an artifact, which goes with a node but not with an instance of one.
  assert.equal(deployment.canConnectTo(viewOf('UMLNodeInstance'), false), false)
  assert.equal(make('UMLDependencyView').canConnectTo(viewOf('UMLAssociation'), true), false)
})
