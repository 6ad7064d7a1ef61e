// What the buttons beside a lifeline or a message do on all diagrams of interactions.
import { isA } from 'tessaly/core/core.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { UMLAttribute, UMLClass, UMLClassifier, UMLOperation, UMLSignal } from '../elements.js'
import { replyInCommunication } from './communication.js'
import { makeFor, pick, pickAmong } from './pickers.js'
import { replyInSequence } from './sequence.js'

/**
 * Names no list, so inserting the class is left to the default of insertModel.
 */
const newType = { question: 'Enter a type name to create', Kind: UMLClass, edit: 'assign new class' }
/**
 * The list matters here: the new operation has to go into the `operations` of the receiver's type.
 */
const newOperation = {
  question: 'Enter an operation name to create',
  Kind: UMLOperation,
  edit: 'assign new operation',
  list: 'operations',
}
const newSignal = {
  question: 'Enter a signal name to create',
  Kind: UMLSignal,
  edit: 'assign new signal',
}

/**
 * The commands for types and operations first resolve a role or a receiver's type. If that fails,
 * the helper has shown its alert and returned null, and the command ends without a change.
 */
export const messages: CommandTable = {
  'uml:select-type-for-lifeline': async ({ view }) => {
    const role = roleOf(view)
    if (role) await pick('Select Type', role, 'type', UMLClassifier)
  },
  'uml:create-type-for-lifeline': async ({ view }) => {
    const role = roleOf(view)
    // Two levels up from the role, so the new class lies beside the role's container and not
    // within it.
    const owner = role?._parent._parent
    if (owner) await makeFor(role, 'type', owner, newType)
  },
  'uml:select-operation': selectOperation,
  'uml:create-operation': async ({ view }) => {
    const type = typeOfTarget(view)
    if (type) await makeFor(view.model, 'signature', type, newOperation)
  },
  'uml:create-signal': async ({ view: { model } }) => {
    // Three levels above the message. If the chain ends after two, there is no owner and nothing
    // is asked.
    const owner = model._parent._parent?._parent
    if (owner) await makeFor(model, 'signature', owner, newSignal)
  },
  'uml:add-reply-message': ({ view }) => {
    // The kind of view decides how the reply is drawn; for other views the command does nothing.
    if (isA(view, 'UMLSeqMessageView')) return replyInSequence(view)
    if (isA(view, 'UMLCommMessageView')) return replyInCommunication(view)
  },
}

/**
 * Returns the attribute that the lifeline stands for, or tells the user what is missing and
 * returns null, which callers must check.
 */
function roleOf({ model }: any): any {
  const role = model.represent
  if (role instanceof UMLAttribute) return role
  const missing =
    "Lifeline should represent a role. (connect 'represent' field to an Attribute of the container Collaboration)"
  app.dialogs.showAlertDialog(missing)
  return null
}

/** Messages call operations of their receiver. */
function typeOfTarget({ model }: any): any {
  // A message may have no target, or one that represents nothing; both end in the same alert as a
  // role whose type is only a text.
  const role = model.target?.represent
  if (role instanceof UMLAttribute && isA(role.type, 'UMLClassifier')) return role.type
  app.dialogs.showAlertDialog('Lifeline should have a type.')
  return null
}

async function selectOperation({ view }: any): Promise<void> {
  const type = typeOfTarget(view)
  if (!type) return
  // Inherited operations come first, then the type's own. The Set drops an operation that is in
  // both lists, so it is offered once and keeps its earlier place.
  const operations = [...new Set([...type.getInheritedOperations(true), ...type.operations])]
  await pickAmong('Select Operation', operations, view.model, 'signature')
}
