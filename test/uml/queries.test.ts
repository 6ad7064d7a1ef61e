/*
 * Builds small models in memory and checks what their query methods find through relationships.
 * Each test makes elements, ties them with relate or associate, hands them to openProject, and
 * asks the elements it gets back by name. Results are compared as names joined in order, so order
 * and repeats count unless a test turns them into a set. Several models hold cycles on purpose,
 * and there a query that does not remember its path would never return.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { associate, make, openProject, relate } from '../support/elements.js'
import { loadNotation } from '../support/model.js'

await loadNotation('uml')

const namesOf = (elements: any[]) => elements.map(each => each.name).join(' ')
const operation = (name: string) => make('UMLOperation', { name })
const attribute = (name: string) => make('UMLAttribute', { name })

test('generalizations, through cycles and common parents', () => {
  const [a, b, c, d] = ['A', 'B', 'C', 'D'].map(name =>
    make('UMLClass', { name, attributes: [attribute(name.toLowerCase())] }),
  )
  const i = make('UMLInterface', { name: 'I', operations: [operation('op')] })
  // A has two lines to B, and A, B, C and D form circles: A to B or C, on to D and back to A.
  const find = openProject(
    ...[a, b, c, d, i],
    ...[
      relate('UMLGeneralization', a, b),
      relate('UMLGeneralization', a, c),
      relate('UMLGeneralization', a, b),
    ],
    ...[
      relate('UMLGeneralization', b, d),
      relate('UMLGeneralization', c, d),
      relate('UMLGeneralization', d, a),
    ],
    relate('UMLInterfaceRealization', a, i),
  )
  const A = find('A')
  // The direct query gives one entry for each relationship, so B comes twice; true adds realized
  // interfaces.
  assert.equal(namesOf(A.getGeneralElements()), 'B C B')
  assert.equal(namesOf(A.getGeneralElements(true)), 'B C B I')
  // Ancestors are listed once each, level by level. D leads back to A, so A is its own ancestor
  // here, and its own attribute "a" ends the inherited ones below.
  assert.equal(namesOf(A.getAncestors()), 'B C D A')
  assert.equal(namesOf(find('D').getDescendants()), 'B C A D')
  assert.equal(namesOf(A.getInheritedAttributes()), 'b c d a')
  assert.equal(namesOf(A.getInterfaces()), 'I')
  assert.equal(namesOf(find('I').getImplementingClassifiers()), 'A')
  // An interface counts as an ancestor only when the second argument is true.
  assert.ok(A.isAncestor(find('I'), true) && !A.isAncestor(find('I')))
  assert.ok(find('B').isDescendant(A) && !find('B').isSpecialElement(find('D')))
  assert.equal(namesOf(A.getInheritedOperations()), '')
  assert.equal(namesOf(A.getInheritedOperations(true)), 'op op')
})

test('interfaces that realize each other end the search for operations', () => {
  const [i, j] = ['I', 'J'].map(name =>
    make('UMLInterface', { name, operations: [operation(name.toLowerCase())] }),
  )
  const c = make('UMLClass', { name: 'C' })
  const realize = (from: any, to: any) => relate('UMLInterfaceRealization', from, to)
  const find = openProject(i, j, c, realize(i, j), realize(j, i), realize(c, i))
  assert.deepEqual(new Set(namesOf(find('C').getInheritedOperations(true)).split(' ')), new Set(['i', 'j']))
})

test('dependencies and what derives from them', () => {
  const [a, b] = ['A', 'B'].map(name => make('UMLComponent', { name }))
  const node = make('UMLNode', { name: 'N' })
  const find = openProject(
    ...[a, b, node],
    relate('UMLDependency', a, b),
    relate('UMLComponentRealization', a, b),
    relate('UMLDependency', a, a),
    relate('UMLDeployment', b, node),
    relate('UMLGeneralization', a, b),
  )
  // The component realization counts as a dependency as well, which gives B twice, and the
  // dependency of A on itself gives A. The generalization adds nothing.
  assert.equal(namesOf(find('A').getDependencies()), 'B B A')
  assert.equal(namesOf(find('A').getDependants()), 'A')
  assert.equal(namesOf(find('A').getComponents()), 'B')
  assert.equal(namesOf(find('B').getRealizingClassifiers()), 'A')
  assert.equal(namesOf(find('B').getDeploymentTargets()), 'N')
  assert.equal(namesOf(find('N').getDeployedElements()), 'B')
})

test('associations, use cases and actors', () => {
  const [pay, check, log] = ['Pay', 'Check', 'Log'].map(name => make('UMLUseCase', { name }))
  const clerk = make('UMLActor', { name: 'Clerk' })
  const find = openProject(
    ...[pay, check, log, clerk],
    associate(clerk, pay),
    associate(clerk, clerk),
    associate(pay, check),
    ...[relate('UMLInclude', pay, check), relate('UMLInclude', check, log), relate('UMLInclude', log, pay)],
    relate('UMLExtend', log, pay),
  )
  const Clerk = find('Clerk')
  assert.equal(namesOf(Clerk.getUseCases()), 'Pay')
  assert.equal(namesOf(find('Pay').getActors()), 'Clerk')
  // The includes run in a circle from Pay to Check to Log and back, so Pay is listed among what it
  // includes itself.
  assert.equal(namesOf(find('Pay').getAllIncludedUseCases()), 'Check Log Pay')
  assert.equal(namesOf(find('Pay').getExtendingUseCases()), 'Log')
  const [own, opposite] = [Clerk.getAssociationEnds(), Clerk.getAssociationEnds(true)]
  for (const [index, end] of own.entries()) {
    // Clerk is at both ends of its association with itself, yet each own end found has to be an
    // end1; the opposite ends have to come in the same order.
    assert.equal(end, end._parent.end1)
    assert.equal(opposite[index], end.getOppositeEnd())
  }
})

test('transitions and flows', () => {
  const state = make('UMLState', { name: 'S' })
  const loop = (kind: string) => Object.assign(relate('UMLTransition', state, state), { name: kind, kind })
  state.regions = [make('UMLRegion', { transitions: [loop('internal'), loop('local'), loop('external')] })]
  // The regions are assigned after the state was made, so the link back to the state is set by
  // hand.
  state.regions[0]._parent = state
  const [from, to] = [make('UMLAction', { name: 'from' }), make('UMLFlowFinalNode', { name: 'to' })]
  const find = openProject(state, from, to, relate('UMLControlFlow', from, to))
  assert.equal(namesOf(find('S').getInternalTransitions()), 'internal')
  // All three loops enter S, whatever their kind, while the internal query above picks by kind.
  assert.equal(find('S').getIncomingTransitions().length, 3)
  assert.equal(find('to').getIncomingEdges()[0], find('from').getOutgoingEdges()[0])
  assert.equal(find('to').getOutgoingEdges().length, 0)
})
