/*
 * Builds the models and views of a wide sequence diagram in memory. Each message record keeps its
 * model together with the two lifeline views it joins, so that the arrows can be made in a later
 * pass. Lifelines come before arrows in the result.
 */
import type { View } from 'tessaly/core/core.js'
import { edge, make, node } from './sheet.js'

/** The views of many messages between the lifelines of one interaction, each to one of the next ones. */
export function makeLargeConversation(messages = 2000, lifelines = 100): View[] {
  const attributes = Array.from({ length: lifelines }, (_, i) => make('UMLAttribute', { name: `Role${i}` }))
  const participants = attributes.map((represent, i) => make('UMLLifeline', { name: `part${i}`, represent }))
  const heads = participants.map((model, i) => {
    const head = node(model, 20 + 140 * i, 40, { kind: 'UMLSeqLifelineView', width: 100, height: 200 })
    head.linePart.model = model
    return head
  })
  const sorts = ['synchCall', 'reply', 'asynchCall', 'asynchSignal']
  const said = Array.from({ length: messages }, (_, i) => {
    // Senders advance by seven and receivers lie one to three places further on, wrapping at the
    // end: of 100 lifelines, message 5 joins 35 to 38, and message 14 joins 98 to 1.
    const [from, to] = [(i * 7) % lifelines, (i * 7 + 1 + (i % 3)) % lifelines]
    const ends = { source: participants[from], target: participants[to] }
    const fields = { name: `message${i}`, messageSort: sorts[i % 4], arguments: 'value' }
    return { model: make('UMLMessage', { ...ends, ...fields }), tail: heads[from], head: heads[to] }
  })
  const interaction = make('UMLInteraction', { participants, messages: said.map(({ model }) => model) })
  make('UMLCollaboration', { attributes, ownedElements: [interaction] })
  const arrows = said.map(({ model, tail, head }, i) => {
    const arrow = edge(model, tail.linePart, head.linePart, { kind: 'UMLSeqMessageView' })
    // Arrows are 24 apart: message 2 lies at 112 + 48 = 160.
    arrow.initialize(null, 0, 112 + 24 * i, 0, 0)
    return arrow
  })
  return [...heads, ...arrows]
}
