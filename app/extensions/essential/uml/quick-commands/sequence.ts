import { type Diagram, isA } from 'tessaly/core/core.js'
import { greatest } from 'tessaly/core/extremes.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { addLink, addNode } from 'tessaly/notation/neighbours.js'
import { currentDiagram } from 'tessaly/notation/picks.js'
import { keepOnGround } from 'tessaly/notation/places.js'

/** Few new lifelines are wider. */
const NEW_WIDTH = 210

/** How far from the lifeline a message comes from nowhere, or goes there. */
const BESIDE = 70

export const asReply: CreationOptions = { modelInitializer: message => (message.messageSort = 'reply') }
const asCreation: CreationOptions = {
  modelInitializer: message => (message.messageSort = 'createMessage'),
}

/** What the buttons beside a lifeline of a sequence diagram do. */
export const sequence: CommandTable = {
  'uml:add-message-lifeline': ({ view }) => say(view, addLifeline()),
  'uml:add-create-message-lifeline': ({ view }) => say(view, addLifeline(), 45, asCreation),
  'uml:add-self-message': ({ view }) => say(view, view),
  'uml:add-found-message': ({ view }) => say(addBeside(view, 'UMLEndpoint', true), view),
  'uml:add-lost-message': ({ view }) => say(view, addBeside(view, 'UMLEndpoint')),
  'uml:add-message-from-gate': ({ view }) => say(addBeside(view, 'UMLGate', true), view),
  'uml:add-message-to-gate': ({ view }) => say(view, addBeside(view, 'UMLGate')),
}

const at = (x: number, y: number) => ({ x1: x, y1: y, x2: x, y2: y })

/** A new lifeline goes to the right of all others, and of notes that stand there. */
function newSeqLifelinePosition({ ownedViews }: Diagram) {
  const lifelines = ownedViews.filter(each => isA(each, 'UMLSeqLifelineView')) as any[]
  const last = lifelines.reduce((last, each) => (each.getRight() > last.getRight() ? each : last))
  const { top, linePart } = last
  const notes = ownedViews.filter(each => isA(each, 'UMLNoteView', 'UMLConstraintView')) as any[]
  const beside = notes.filter(note => note.top < linePart.top && note.getBottom() > top)
  let left = last.getRight() + 20
  for (const note of beside.sort((a, b) => a.left - b.left))
    if (note.left < left + NEW_WIDTH && note.getRight() > left - 20) left = note.getRight() + 20
  return at(left, top)
}

/** A new message goes below all others; the first one lies below the head of its sender. */
function newSeqMessagePosition(from: any, to: any, { ownedViews }: Diagram, interval = 35) {
  const messages = ownedViews.filter(each => isA(each, 'UMLSeqMessageView')) as any[]
  const first = isA(from, 'UMLSeqLifelineView') ? from.linePart.top + 20 : from.top
  const y = messages.length > 0 ? greatest(messages.map(each => each.points.points[0].y)) + interval : first
  return { x1: from.left, y1: y, x2: to.left, y2: y }
}

const addLifeline = () => addNode('UMLLifeline', newSeqLifelinePosition(currentDiagram()!))

function say(from: any, to: any, interval?: number, options?: CreationOptions): any {
  const place = newSeqMessagePosition(from, to, currentDiagram()!, interval)
  return addLink('UMLMessage', from, to, { ...place, ...options })
}

function addBeside(lifeline: any, kind: string, isLeft = false): any {
  const { y1 } = newSeqMessagePosition(lifeline, lifeline, currentDiagram()!)
  const place = at(isLeft ? lifeline.left - BESIDE : lifeline.getRight() + BESIDE, y1)
  return addNode(kind, { ...keepOnGround(lifeline, place) })
}

/** An answer leads back to another lifeline, right below the message. */
export function replyInSequence(message: any): any {
  const { head, tail, points } = message
  if (!isA(head, 'UMLLinePartView') || !isA(tail, 'UMLLinePartView')) return
  const y = points.points[0].y + 20
  return addLink('UMLMessage', head, tail, { x1: head.left, y1: y, x2: tail.left, y2: y, ...asReply })
}
