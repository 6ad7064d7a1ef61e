/*
 * Makes the BPMN elements available in the program when init is called: what can be created, which
 * commands exist and when menu items show. Names are written as short words in one string and
 * expanded to full ids, and the lists of events and definitions are shared by models and nodes
 * where both need them. Four kinds of links go through looseLink, which checks their ends before
 * the factory creates them.
 */
import { isA } from 'tessaly/core/core.js'
import {
  invalidLink,
  isAny,
  type ModelAndViewFunction,
  offersDiagrams,
  offersModels,
  registerCommandTable,
  registerCreations,
  registerMenuStates,
  requireModelAsParent,
} from 'tessaly/notation/notation.js'
import { commands } from './commands.js'

/**
 * Exclusive with the suffix Gateway gives BPMNExclusiveGateway. Words must be parted by single
 * blanks, as a double one would yield an id without a name.
 */
const prefixed = (names: string, suffix = '') => names.split(' ').map(name => `BPMN${name}${suffix}`)

const events = prefixed('StartEvent IntermediateThrowEvent IntermediateCatchEvent BoundaryEvent EndEvent')
const definitions = prefixed(
  'Compensate Cancel Error Link Signal Timer Escalation Message Terminate Conditional',
  'EventDefinition',
)

/** Joins anything that stands for an element, other links included. */
const looseLink: ModelAndViewFunction = (_parent, diagram, options) => {
  // The tail takes the place of the given parent, which is ignored. Both ends are checked first,
  // so a link without a head throws before the factory is asked for anything.
  const { tailModel, headModel, modelType } = options
  requireModelAsParent({ parent: tailModel, modelType })
  if (!headModel) throw invalidLink(modelType)
  return app.factory.defaultDirectedRelationshipFn(tailModel, diagram, options)
}

export function init(): void {
  registerCreations({
    diagrams: {
      BPMNDiagram: [
        { for: 'BPMNRootElement' },
        { for: 'BPMNActivity' },
        { for: 'Element', inside: ['BPMNProcess'] },
      ],
    },
    models: [
      ...prefixed(
        'Process Collaboration Choreography GlobalConversation Participant Task SubProcess Gateway',
      ),
      ...events,
      ...definitions,
    ],
    nodes: [
      ...prefixed('Participant Lane CallActivity SubProcess AdHocSubProcess Transaction'),
      ...prefixed('Task SendTask ReceiveTask ServiceTask UserTask ManualTask BusinessRuleTask ScriptTask'),
      ...prefixed('ChoreographyTask SubChoreography DataObject DataStore DataInput DataOutput Message'),
      ...prefixed('Conversation SubConversation CallConversation TextAnnotation Group'),
      ...prefixed('Exclusive Inclusive Complex Parallel EventBased', 'Gateway'),
      ...events,
    ],
    links: { BPMNSequenceFlow: ['BPMNBaseElement'], BPMNMessageFlow: ['BPMNBaseElement'] },
    functions: Object.fromEntries(
      prefixed('Association DataAssociation MessageLink ConversationLink').map(id => [id, looseLink]),
    ),
  })
  // The table is registered under the command names it already holds, so its keys are what menus
  // and tools must use.
  registerCommandTable(commands)
  // Turns task into bpmn.task. For event definitions a suffix follows, so cancel ends as
  // bpmn.cancel-event-definition.
  const items = (names: string) => names.split(' ').map(name => `bpmn.${name}`)
  // Each entry pairs a test on the element with the items it shows. A process is offered only
  // outside BPMN elements, the other items only on elements of the kinds named.
  registerMenuStates({
    visible: [
      [offersDiagrams, ['bpmn.diagram']],
      [element => offersModels(element) && !isA(element, 'BPMNBaseElement'), ['bpmn.process']],
      [
        isAny('BPMNBaseElement'),
        items('collaboration choreography global-conversation task subprocess gateway'),
      ],
      [
        isAny('BPMNProcess', 'BPMNSubProcess'),
        items('start-event intermediate-throw-event intermediate-catch-event end-event'),
      ],
      [
        isAny('BPMNEvent'),
        items('compensate cancel error link signal timer escalation message terminate conditional').map(
          item => `${item}-event-definition`,
        ),
      ],
    ],
  })
}
