/*
 * Decides which menu items appear and which carry a check mark. In `visible`, each row pairs a
 * test of the selected element with the items it governs, and the tests are put together from
 * isAny, isA and the small helpers defined first. In `checked`, an item is paired with the field
 * and value that the selected views are compared with. The ids are written with dots here, while
 * the commands have a colon after their first word.
 */
import { isA } from 'tessaly/core/core.js'
import { isAny, type MenuStates } from 'tessaly/notation/menu-states.js'

/**
 * Spread into the tests below, so a kind added here gains the items of all those rows at once.
 * 'Project' stays apart because the row for collaborations, state machines and activities leaves
 * it out.
 */
const packages = ['UMLPackage', 'UMLSubsystem']
/**
 * Lets a test also pass when nothing is selected. The rows for diagrams are wrapped in it, so a
 * diagram can be created without a selection, while the rows for elements are not. The comparison
 * with null comes first, so `fits` is not called with null; undefined would still reach it.
 */
const orNothing = (fits: (element: any) => boolean) => (element: any) => element === null || fits(element)

/**
 * The kinds that count as a drawing of an interaction. A single one of them is enough to make the
 * test below fail.
 */
const interactionDiagrams = [
  'UMLSequenceDiagram',
  'UMLCommunicationDiagram',
  'UMLTimingDiagram',
  'UMLInteractionOverviewDiagram',
]
/**
 * True for an interaction that directly owns none of these diagrams; deeper levels are not
 * searched. The class is tested first, so ownedElements is read only on interactions. One that
 * owns nothing passes, since `some` is false for an empty list, and one that owns a
 * UMLTimingDiagram fails, even when a sequence diagram is what the user wants to add.
 */
const isUndrawnInteraction = (element: any) =>
  isA(element, 'UMLInteraction') && !element.ownedElements.some(isAny(...interactionDiagrams))

/** Which items of the menus fit the selected element, and what they tell about the selected views. */
export const menuStates: MenuStates = {
  visible: [
    [
      orNothing(isAny('Project', ...packages)),
      [
        'uml.class-diagram',
        'uml.package-diagram',
        'uml.object-diagram',
        'uml.composite-structure-diagram',
        'uml.component-diagram',
        'uml.deployment-diagram',
        'uml.usecase-diagram',
        'uml.profile-diagram',
      ],
    ],
    [orNothing(isAny('Project', ...packages, 'UMLClassifier')), ['uml.information-flow-diagram']],
    [
      orNothing(isAny('Project', ...packages, 'UMLClassifier', 'UMLOperation', 'UMLStateMachine')),
      ['uml.statechart-diagram'],
    ],
    [
      orNothing(isAny('Project', ...packages, 'UMLClassifier', 'UMLOperation', 'UMLActivity')),
      ['uml.activity-diagram'],
    ],
    [
      orNothing(
        element =>
          isA(element, 'Project', ...packages, 'UMLClassifier', 'UMLOperation') ||
          isUndrawnInteraction(element),
      ),
      [
        'uml.sequence-diagram',
        'uml.communication-diagram',
        'uml.timing-diagram',
        'uml.interaction-overview-diagram',
      ],
    ],
    [isAny('Project', ...packages), ['uml.model', 'uml.subsystem', 'uml.package', 'uml.profile']],
    [
      isAny('Project', ...packages, 'UMLClassifier'),
      [
        'uml.class',
        'uml.interface',
        'uml.signal',
        'uml.datatype',
        'uml.primitive-type',
        'uml.enumeration',
        'uml.artifact',
        'uml.component',
        'uml.node',
        'uml.usecase',
        'uml.actor',
        'uml.information-item',
      ],
    ],
    [isAny(...packages, 'UMLClassifier'), ['uml.collaboration', 'uml.state-machine', 'uml.activity']],
    [
      isAny('UMLClassifier'),
      [
        'uml.attribute',
        'uml.port',
        'uml.operation',
        'uml.reception',
        'uml.interaction',
        'uml.opaque-behavior',
      ],
    ],
    [isAny('UMLClassifier', 'UMLOperation'), ['uml.template-parameter']],
    [isAny('UMLTemplateBinding'), ['uml.template-parameter-substitution']],
    [isAny('UMLOperation', 'UMLActivity'), ['uml.parameter']],
    [isAny('UMLEnumeration'), ['uml.enumeration-literal']],
    [isAny('UMLCombinedFragment'), ['uml.interaction-operand']],
    [isAny('UMLRegion'), ['uml.state']],
    [isAny('UMLState'), ['uml.region', 'uml.entry-activity', 'uml.do-activity', 'uml.exit-activity']],
    [isAny('UMLAction', 'UMLTransition'), ['uml.trigger']],
    [isAny('UMLTransition'), ['uml.effect']],
    [isAny('UMLActivity'), ['uml.action']],
    [isAny('UMLUseCase'), ['uml.extension-point']],
    [isAny('UMLInstance'), ['uml.slot']],
    [isAny('UMLProfile'), ['uml.stereotype']],
    [isAny('UMLModelElement'), ['uml.constraint']],
  ],
  checked: {
    'format.stereotype.none': { stereotypeDisplay: 'none' },
    'format.stereotype.label': { stereotypeDisplay: 'label' },
    'format.stereotype.decoration': { stereotypeDisplay: 'decoration' },
    'format.stereotype.decoration-label': { stereotypeDisplay: 'decoration-label' },
    'format.stereotype.icon': { stereotypeDisplay: 'icon' },
    'format.stereotype.icon-label': { stereotypeDisplay: 'icon-label' },
    'format.word-wrap': { wordWrap: true },
    'format.show-visibility': { showVisibility: true },
    'format.show-namespace': { showNamespace: true },
    'format.show-property': { showProperty: true },
    'format.show-type': { showType: true },
    'format.show-multiplicity': { showMultiplicity: true },
    'format.show-operation-signature': { showOperationSignature: true },
    'format.suppress-attributes': { suppressAttributes: true },
    'format.suppress-operations': { suppressOperations: true },
    'format.suppress-receptions': { suppressReceptions: true },
    'format.suppress-literals': { suppressLiterals: true },
  },
}
