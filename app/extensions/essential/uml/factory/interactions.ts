/*
 * Puts together the table of what interaction diagrams can create and accept. Each of the four
 * kinds of diagram gets its places, the frame it begins with and its own drop handler. Messages
 * are made differently on three of them, so byDiagram chooses the function by the kind of diagram.
 * Plain nodes reuse ownedBy from the activities, which demands an interaction as parent and names
 * the list that takes them: participants for endpoints and gates, fragments for continuations and
 * interaction uses.
 */
import { beginWithFrame, type Creations, type DiagramPlace } from 'tessaly/notation/creations.js'
import { ownedBy } from './activities.js'
import { communicationMessageFn, dropOnCommunication } from './communication.js'
import { durationConstraintFn, timeConstraintFn } from './interval-constraints.js'
import { dropOnOverview, interactionInOverviewFn, interactionUseInOverviewFn } from './overview.js'
import { byDiagram, lifelineFn } from './participants.js'
import {
  combinedFragmentFn,
  dropOnSequence,
  foundMessageFn,
  lostMessageFn,
  sequenceMessageFn,
  stateInvariantFn,
} from './sequence.js'
import {
  beginWithTimingFrame,
  dropOnTiming,
  timeSegmentFn,
  timeTickFn,
  timingMessageFn,
  timingStateFn,
} from './timing.js'

/** What each place begins with. */
const beginning = (begins: DiagramPlace['begins'], places: DiagramPlace[]) =>
  places.map(place => ({ ...place, begins }))

/**
 * Serves communication and timing diagrams, which begin with different frames. That works because
 * beginning copies each place into a new object and leaves this list as it is. The containers in
 * inside are named from the outermost inwards: a plain element needs a collaboration and an
 * interaction in it, a collaboration only the interaction.
 */
const inCollaboration: DiagramPlace[] = [
  { for: 'UMLInteraction' },
  { for: 'UMLCollaboration', inside: ['UMLInteraction'], countsInside: true },
  { for: 'Element', inside: ['UMLCollaboration', 'UMLInteraction'], countsInside: true },
]

/** What interaction diagrams are made of. Where several kinds of them have a thing, each has its own way to it. */
export const interactionCreations: Creations = {
  diagrams: {
    UMLSequenceDiagram: beginning({ UMLSequenceDiagram: beginWithFrame }, [
      { for: 'UMLInteraction' },
      { for: 'UMLClassifier', inside: ['UMLInteraction'] },
      { for: 'Element', inside: ['UMLCollaboration', 'UMLInteraction'] },
    ]),
    UMLCommunicationDiagram: beginning({ UMLCommunicationDiagram: beginWithFrame }, inCollaboration),
    UMLTimingDiagram: beginning({ UMLTimingDiagram: beginWithTimingFrame }, inCollaboration),
    UMLInteractionOverviewDiagram: beginning({ UMLInteractionOverviewDiagram: beginWithFrame }, [
      { for: 'UMLActivity' },
      { for: 'UMLInteraction', inside: ['UMLActivity'], countsInside: true },
      { for: 'UMLClassifier', inside: ['UMLInteraction', 'UMLActivity'], countsInside: true },
      { for: 'Element', inside: ['UMLCollaboration', 'UMLInteraction', 'UMLActivity'], countsInside: true },
    ]),
  },
  models: ['UMLInteractionOperand'],
  nodes: [
    ...['UMLEndpoint', 'UMLGate'].map(ownedBy('UMLInteraction', 'participants')),
    ...['UMLContinuation', 'UMLInteractionUse'].map(ownedBy('UMLInteraction', 'fragments')),
  ],
  functions: {
    UMLLifeline: lifelineFn,
    UMLMessage: byDiagram('UMLMessage', {
      UMLSequenceDiagram: sequenceMessageFn,
      UMLCommunicationDiagram: communicationMessageFn,
      UMLTimingDiagram: timingMessageFn,
    }),
    UMLFoundMessage: foundMessageFn,
    UMLLostMessage: lostMessageFn,
    UMLStateInvariant: stateInvariantFn,
    UMLCombinedFragment: combinedFragmentFn,
    UMLTimeConstraint: timeConstraintFn,
    UMLDurationConstraint: durationConstraintFn,
    UMLTimingState: timingStateFn,
    UMLTimeSegment: timeSegmentFn,
    UMLTimeTick: timeTickFn,
    UMLInteractionUseInOverview: interactionUseInOverviewFn,
    UMLInteractionInOverview: interactionInOverviewFn,
  },
  drops: {
    UMLSequenceDiagram: dropOnSequence,
    UMLCommunicationDiagram: dropOnCommunication,
    UMLTimingDiagram: dropOnTiming,
    UMLInteractionOverviewDiagram: dropOnOverview,
  },
}
