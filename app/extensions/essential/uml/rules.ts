// What a saved model is checked for. Only the host reads this, in a worker without a page. uml-rules.md lists the same for readers.
import { type Element, isA } from 'tessaly/core/core.js'
import type { Rule } from 'tessaly/core/validator.js'

/**
 * Tests read fields such as `triggers` or `regions` without checking that they exist, so the kind
 * a rule applies to must have the fields its test reads.
 */
type Test = (element: any) => boolean

/** The element satisfies the rule when the test answers true. */
const rule = (id: number, appliesTo: string, message: string, constraint: Test, exceptions = ''): Rule => ({
  id: `UML${String(id).padStart(3, '0')}`,
  message,
  appliesTo: [appliesTo],
  ...(exceptions && { exceptions: exceptions.split(' ') }),
  constraint,
})

/**
 * A Set keeps a repeated value once, so ['a', 'b', 'a'] gives size 2 against length 3 and fails.
 * Elements are compared by identity, and an empty list passes.
 */
const isUnique = (values: unknown[]) => new Set(values).size === values.length

/** How often each text occurs in a list. It is counted once, since lists can be long. */
const counts = new WeakMap<Element[], Map<string, number>>()

/**
 * The counts are stored under the list alone, not under `textOf`. One list must therefore always
 * be counted with the same `textOf`, and must not be changed in place between checks, or the
 * stored counts no longer fit it.
 */
function occursOnce(element: any, list: Element[], textOf: (each: any) => string): boolean {
  let known = counts.get(list)
  if (!known) {
    known = new Map()
    // For the names A, B, A this stores 2 for A and 1 for B, so both elements called A fail and B
    // passes.
    for (const each of list) known.set(textOf(each), (known.get(textOf(each)) ?? 0) + 1)
    counts.set(list, known)
  }
  // A text that isn't in the list gives undefined and so false, which is why callers make sure
  // that the element belongs to the list.
  return known.get(textOf(element)) === 1
}

/**
 * An element passes with a name of its own, as a return parameter, or as a feature that can be
 * recognised by its type.
 */
function isNamed(element: any): boolean {
  if (element.name || (isA(element, 'UMLParameter') && element.direction === 'return')) return true
  // Parameters are excluded here, so one that isn't a return parameter needs a name even when it
  // has a type.
  return isA(element, 'UMLStructuralFeature') && !isA(element, 'UMLParameter') && !!element.type
}

/**
 * Only siblings in the same field of the parent are compared; equal names in two different fields
 * don't clash.
 */
function isNamedAlone(element: any): boolean {
  const siblings = element._parent[element.getParentField()]
  // Nameless elements pass, since rule 1 deals with them. A field that holds a single element
  // instead of an array has no siblings to compare.
  return !element.name || !Array.isArray(siblings) || occursOnce(element, siblings, each => each.name)
}

/**
 * Looks upward from the attribute's owner: the attribute fails when the owner inherits another one
 * of the same name.
 */
function isNewToHeirs(attribute: any): boolean {
  const { name, _parent: owner } = attribute
  // This has to come before the next line, because only classifiers are asked for inherited
  // attributes.
  if (!name || !isA(owner, 'UMLClassifier')) return true
  return !owner.getInheritedAttributes().some((each: any) => each !== attribute && each.name === name)
}

/**
 * Operations are compared by this text and not by name, so two with the same name pass as long as
 * their texts differ. Stereotypes are switched off, so that they don't tell two operations apart.
 */
const signatureOf = (operation: any): string =>
  operation.getString({ stereotypeDisplay: 'none', showType: true, showOperationSignature: true })

/**
 * An operation that its parent doesn't list under `operations` passes. Without that first
 * condition `occursOnce` would find no count for it and report a conflict.
 */
const hasOwnSignature = (operation: any) =>
  !operation._parent.operations?.includes(operation) ||
  occursOnce(operation, operation._parent.operations, signatureOf)

/**
 * Climbs through the parents, starting with the element itself, until a profile is found. Past the
 * topmost parent the element is missing, and the answer is false.
 */
function liesInProfile(element: any): boolean {
  return !!element && (isA(element, 'UMLProfile') || liesInProfile(element._parent))
}

/**
 * Rule 10 reads the names of these ends and rule 19 their references. Ends without a name are left
 * out of the comparison, and ends without a reference pass.
 */
const opposite = (classifier: any): any[] => classifier.getAssociationEnds(true)
const actorPartners = ['UMLUseCase', 'UMLComponent', 'UMLClass']
/**
 * Rule 12 fails only when this holds for both ends of an association; one shared or composite end
 * is allowed.
 */
const isShared = ({ aggregation }: any) => aggregation === 'shared' || aggregation === 'composite'

/**
 * An instance that has no classifier yet passes; only a classifier of another kind is reported.
 */
const classifies = (kind: string) => (instance: any) => !instance.classifier || isA(instance.classifier, kind)

const incoming = (vertex: any): any[] => vertex.getIncomingTransitions()
const outgoing = (vertex: any): any[] => vertex.getOutgoingTransitions()
/**
 * A transition is free when it has no triggers and its guard is empty or missing. Rules 22, 39 and
 * 40 share this for initial, fork and join segments.
 */
const isFree = ({ triggers, guard }: any) => triggers.length === 0 && !guard
/**
 * Checks the element's type before its kind, so it can be asked about either end of a transition,
 * whatever that end is.
 */
const isPseudostate = (vertex: any, ...kinds: string[]) =>
  isA(vertex, 'UMLPseudostate') && kinds.includes(vertex.kind)

/** A rule for pseudostates of some kinds. */
const of =
  (kinds: string, test: Test): Test =>
  vertex =>
    !kinds.split(' ').includes(vertex.kind) || test(vertex)

/**
 * Counts the vertices directly in the region, not those in regions nested inside its states. None
 * or one passes, two fail.
 */
const hasAtMostOne =
  (kind: string): Test =>
  region =>
    region.vertices.filter((each: any) => isPseudostate(each, kind)).length <= 1

/**
 * An edge that leaves a node and returns to it is in both lists; the Set keeps it once.
 */
const edgesOf = (node: any): any[] => [...new Set([...node.getIncomingEdges(), ...node.getOutgoingEdges()])]
/**
 * Holds for an empty list too, so a node without edges, or a stereotype without general elements,
 * passes.
 */
const areAll = (edges: any[], kind: string) => edges.every(each => isA(each, kind))
/**
 * Tries each kind on all edges together: two control flows pass, while one control flow with one
 * object flow fails under both kinds.
 */
const isOfOneKind: Test = node =>
  ['UMLControlFlow', 'UMLObjectFlow'].some(kind => areAll(edgesOf(node), kind))
/**
 * Nodes that aren't object nodes pass at once. An object node needs `isControlType` to be exactly
 * true.
 */
const carriesControl = (node: any) => !isA(node, 'UMLObjectNode') || node.isControlType === true
/**
 * Rules 47, 52 and 54 share this message and `isOfOneKind`, so their wording stays alike for
 * merge, fork and join nodes.
 */
const oneKind = (node: string) =>
  `The edges coming into and out of a ${node} node must be either all object flows or all control flows.`

/**
 * Kinds that rule 1 lists as exceptions. The text is split at single spaces, so each piece but the
 * last must end in one; otherwise the names on both sides of the break would fuse into one.
 */
const namelessKinds =
  'UMLDirectedRelationship UMLRelationshipEnd UMLUndirectedRelationship UMLAssociationClassLink UMLRegion ' +
  'UMLPseudostate UMLFinalState UMLControlNode UMLEndpoint UMLGate UMLAction UMLObjectNode UMLImage UMLLifeline ' +
  'UMLInstance UMLConnector'

// The number becomes the rule's id, so 6 turns into UML006; the list goes from 4 straight to 6.
// Rules 26 and 27 take theirs from the position in the array, so swapping 'junction' and 'choice'
// would swap their ids. Tests written as "not this case, or the condition" pass elements outside
// the case: rule 39 accepts a guarded transition unless its source is a fork. Counts can be exact
// or a range: under rule 45 a decision node with one or two incoming edges and an outgoing one
// passes, and with none or three incoming it fails.
rules.push(
  rule(1, 'UMLModelElement', 'Name expected.', isNamed, namelessKinds),
  rule(
    2,
    'UMLModelElement',
    'Name is already defined.',
    isNamedAlone,
    'UMLOperation UMLActivityEdgeConnector',
  ),
  rule(3, 'UMLAttribute', 'Conflict with inherited attributes.', isNewToHeirs),
  rule(4, 'UMLOperation', 'Signature conflict.', hasOwnSignature),
  rule(
    6,
    'UMLClassifier',
    'Final and leaf element must not have child.',
    each => !(each.isFinalSpecialization || each.isLeaf) || each.getSpecialElements().length === 0,
  ),
  rule(7, 'UMLClassifier', 'Duplicated generalizations.', each => isUnique(each.getGeneralElements())),
  rule(8, 'UMLClassifier', 'Circular generalizations.', each => !each.getAncestors().includes(each)),
  rule(9, 'UMLClassifier', 'Duplicated realizations.', each => isUnique(each.getInterfaces())),
  rule(10, 'UMLClassifier', 'Duplicated role names of associated classifiers.', each =>
    isUnique(opposite(each).flatMap(({ name }) => name || [])),
  ),
  rule(11, 'UMLInterface', 'All attributes and operations of interface must be public.', each =>
    [...each.attributes, ...each.operations].every(({ visibility }) => visibility === 'public'),
  ),
  rule(
    12,
    'UMLAssociation',
    'Aggregation must be one in an association.',
    ({ end1, end2 }) => !isShared(end1) || !isShared(end2),
  ),
  rule(
    13,
    'UMLArtifactInstance',
    'Type of an artifact instance must be an artifact.',
    classifies('UMLArtifact'),
  ),
  rule(
    14,
    'UMLComponentInstance',
    'Type of a component instance must be a component.',
    classifies('UMLComponent'),
  ),
  rule(15, 'UMLNodeInstance', 'Type of a node instance must be a node.', classifies('UMLNode')),
  rule(16, 'UMLMetaClass', 'A metaclass must have name defined in metamodel.', each =>
    Object.hasOwn(meta, each.name),
  ),
  rule(17, 'UMLStereotype', 'A stereotype must inherits from stereotype.', each =>
    areAll(each.getGeneralElements(), 'UMLStereotype'),
  ),
  rule(18, 'UMLStereotype', 'A stereotype must contained by a profile.', liesInProfile),
  rule(19, 'UMLActor', 'An actor only can associate with use cases, components, and classes.', each =>
    opposite(each).every(({ reference }) => !reference || isA(reference, ...actorPartners)),
  ),
  rule(
    20,
    'UMLUseCase',
    'A use case cannot include use cases that directly or indirectly include it.',
    each => !each.getAllIncludedUseCases().includes(each),
  ),

  rule(
    21,
    'UMLPseudostate',
    'An initial vertex can have at most one outgoing transition.',
    of('initial', each => outgoing(each).length <= 1),
  ),
  rule(
    22,
    'UMLPseudostate',
    'The outgoing transition from an initial vertex must not have a trigger or guard.',
    of('initial', each => outgoing(each).every(isFree)),
  ),
  rule(
    23,
    'UMLPseudostate',
    'History vertices can have at most one outgoing transition.',
    of('deepHistory shallowHistory', each => outgoing(each).length <= 1),
  ),
  rule(
    24,
    'UMLPseudostate',
    'A join vertex must have at least two incoming transitions and exactly one outgoing transition.',
    of('join', each => incoming(each).length >= 2 && outgoing(each).length === 1),
  ),
  rule(
    25,
    'UMLPseudostate',
    'A fork vertex must have at least two outgoing transitions and exactly one incoming transition.',
    of('fork', each => outgoing(each).length >= 2 && incoming(each).length === 1),
  ),
  ...['junction', 'choice'].map((kind, i) =>
    rule(
      26 + i,
      'UMLPseudostate',
      `A ${kind} vertex must have at least one incoming and one outgoing transition.`,
      of(kind, each => incoming(each).length > 0 && outgoing(each).length > 0),
    ),
  ),
  rule(
    28,
    'UMLState',
    'Only submachine states can have connection point references.',
    each => each.connections.length === 0 || isA(each.submachine, 'UMLStateMachine'),
  ),
  rule(
    29,
    'UMLState',
    'A state is not allowed to have both a submachine and regions.',
    each => each.regions.length === 0 || !isA(each.submachine, 'UMLStateMachine'),
  ),
  rule(30, 'UMLRegion', 'A region can have at most one initial vertex.', hasAtMostOne('initial')),
  rule(31, 'UMLRegion', 'A region can have at most one deep history vertex.', hasAtMostOne('deepHistory')),
  rule(
    32,
    'UMLRegion',
    'A region can have at most one shallow history vertex.',
    hasAtMostOne('shallowHistory'),
  ),
  rule(
    33,
    'UMLFinalState',
    'A final state cannot have any outgoing transitions.',
    each => outgoing(each).length === 0,
  ),
  rule(34, 'UMLFinalState', 'A final state cannot have regions.', each => each.regions.length === 0),
  rule(35, 'UMLFinalState', 'A final state cannot reference a submachine.', each => !each.submachine),
  rule(
    36,
    'UMLFinalState',
    'A final state has no entry behavior.',
    each => each.entryActivities.length === 0,
  ),
  rule(37, 'UMLFinalState', 'A final state has no exit behavior.', each => each.exitActivities.length === 0),
  rule(
    38,
    'UMLFinalState',
    'A final state has no state (doActivity) behavior.',
    each => each.doActivities.length === 0,
  ),
  rule(
    39,
    'UMLTransition',
    'A fork segment must not have guards or triggers.',
    each => !isPseudostate(each.source, 'fork') || isFree(each),
  ),
  rule(
    40,
    'UMLTransition',
    'A join segment must not have guards or triggers.',
    each => !isPseudostate(each.target, 'join') || isFree(each),
  ),
  rule(
    41,
    'UMLTransition',
    'A fork segment must always target a state.',
    each => !isPseudostate(each.source, 'fork') || isA(each.target, 'UMLState'),
  ),
  rule(
    42,
    'UMLTransition',
    'A join segment must always originate from a state.',
    each => !isPseudostate(each.target, 'join') || isA(each.source, 'UMLState'),
  ),
  rule(
    43,
    'UMLTransition',
    'Transitions outgoing pseudostates may not have a trigger (except for those coming out of the initial pseudostate).',
    ({ source, triggers }) =>
      !isA(source, 'UMLPseudostate') || source.kind === 'initial' || triggers.length === 0,
  ),
  rule(
    44,
    'UMLStateMachine',
    'The classifier context of a state machine cannot be an interface.',
    each => !isA(each._parent, 'UMLInterface'),
  ),

  rule(
    45,
    'UMLDecisionNode',
    'A decision node has one or two incoming edges and at least one outgoing edge.',
    each => [1, 2].includes(each.getIncomingEdges().length) && each.getOutgoingEdges().length > 0,
  ),
  rule(
    46,
    'UMLMergeNode',
    'A merge node has one outgoing edge.',
    each => each.getOutgoingEdges().length === 1,
  ),
  rule(47, 'UMLMergeNode', oneKind('merge'), isOfOneKind),
  rule(
    48,
    'UMLInitialNode',
    'An initial node has no incoming edges.',
    each => each.getIncomingEdges().length === 0,
  ),
  rule(49, 'UMLInitialNode', 'Only control edges can have initial nodes as source.', each =>
    areAll(each.getOutgoingEdges(), 'UMLControlFlow'),
  ),
  rule(
    50,
    'UMLFinalNode',
    'A final node has no outgoing edges.',
    each => each.getOutgoingEdges().length === 0,
  ),
  rule(51, 'UMLForkNode', 'A fork node has one incoming edge.', each => each.getIncomingEdges().length === 1),
  rule(52, 'UMLForkNode', oneKind('fork'), isOfOneKind),
  rule(53, 'UMLJoinNode', 'A join node has one outgoing edge.', each => each.getOutgoingEdges().length === 1),
  rule(54, 'UMLJoinNode', oneKind('join'), isOfOneKind),
  rule(
    55,
    'UMLObjectNode',
    "All edges coming into or going out of object nodes must be object flow edges or object node's 'isControlType' property should be true.",
    each => each.isControlType || areAll(edgesOf(each), 'UMLObjectFlow'),
  ),
  rule(
    56,
    'UMLControlFlow',
    'Control flows may not have object nodes at either end, except for object nodes with control type.',
    ({ source, target }) => carriesControl(source) && carriesControl(target),
  ),
  rule(
    57,
    'UMLObjectFlow',
    'Object flows may not have actions at either end.',
    ({ source, target }) => !isA(source, 'UMLAction') && !isA(target, 'UMLAction'),
  ),
)
