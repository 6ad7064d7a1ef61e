/*
 * Says for which selected element each SysML menu item is visible, and which format items carry a
 * check mark. Each visibility rule pairs a test with the items it governs. A test may also return
 * undefined, as the one for blocks does, to leave UML's items as they are instead of hiding them.
 */
import { isA } from 'tessaly/core/core.js'
import { isAny, type MenuStates } from 'tessaly/notation/notation.js'

const packages = ['Project', 'UMLPackage', 'UMLSubsystem']

/** What a block lists is offered by SysML's items; UML's stay as they are for everything else. */
const notForBlocks = (element: unknown) => (isA(element, 'SysMLBlock') ? false : undefined)

/**
 * Turns items('sysml', 'port part') into ['sysml.port', 'sysml.part'].
 */
const items = (prefix: string, names: string) => names.split(' ').map(name => `${prefix}.${name}`)

/**
 * With nothing selected the element is null, and the requirement and block definition diagrams are
 * still offered. The fields under checked are the ones that the format commands toggle, so their
 * names must agree.
 */
export const menuStates: MenuStates = {
  visible: [
    [
      element => element === null || isA(element, ...packages),
      items('sysml', 'requirement-diagram block-definition-diagram'),
    ],
    [isAny('SysMLBlock'), ['sysml.internal-block-diagram']],
    [isAny('SysMLConstraintBlock'), ['sysml.parametric-diagram', 'sysml.parameter']],
    [
      isAny(...packages, 'UMLClassifier'),
      items('sysml', 'requirement block value-type interface-block constraint-block'),
    ],
    [isAny('SysMLBlock'), items('sysml', 'port constraint part reference value property flow-property')],
    [
      notForBlocks,
      [
        ...items('uml', 'attribute port class interface signal datatype primitive-type enumeration'),
        ...items('uml', 'artifact component node usecase actor information-item'),
      ],
    ],
  ],
  checked: {
    'format.suppress-property-values': { suppressPropertyValues: true },
    'format.suppress-constraints': { suppressConstraints: true },
    'format.suppress-parts': { suppressParts: true },
    'format.suppress-ports': { suppressPorts: true },
    'format.suppress-references': { suppressReferences: true },
    'format.suppress-values': { suppressValues: true },
    'format.suppress-properties': { suppressProperties: true },
    'format.suppress-flow-properties': { suppressFlowProperties: true },
  },
}
