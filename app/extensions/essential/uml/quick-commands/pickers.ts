import { Model } from 'tessaly/core/core.js'
import { valueAt } from 'tessaly/core/property-path.js'
import type { Command } from 'tessaly/engine/command-manager.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { insertModel } from 'tessaly/notation/creation-steps.js'
import { UMLAttribute, UMLClass, UMLClassifier, UMLMessage, UMLReception, UMLSignal } from '../elements.js'

/** Dialogs that ask what an element refers to. */
export const pickers: CommandTable = {
  'uml:select-owner-attribute': selectOwnerAttribute,
  'uml:select-signal': selectSignal,
  'uml:select-type': typePicker('Select Type', UMLClassifier),
  'uml:create-type': typeMaker('Enter a type name to create', UMLClass),
}

async function selectOwnerAttribute({ model, 'set-model': path }: any): Promise<void> {
  const end = valueAt(model, path)
  const { attributes } = end.getOppositeEnd().reference
  await pickAmong('Select Owner Attribute', attributes, end, 'ownerAttribute')
}

async function selectSignal({ view: { model } }: any): Promise<void> {
  const field = model instanceof UMLReception ? 'signal' : model instanceof UMLMessage && 'signature'
  if (field) await pick('Select Signal', model, field, UMLSignal)
}

/** A command that asks which element of a class is the type of an attribute, such as a part or a port. */
export function typePicker(title: string, kind: any): Command {
  return async ({ view: { model } }: any) => {
    if (model instanceof UMLAttribute) await pick(title, model, 'type', kind)
  }
}

/** Asks which element another one refers to. */
export async function pick(title: string, element: any, field: string, kind: any): Promise<void> {
  const current = element[field] instanceof Model ? element[field] : null // a type may be a mere text
  const { buttonId, returnValue } = await app.elementPickerDialog.showDialog(title, current, kind)
  if (buttonId === 'ok' && returnValue !== current) app.engine.setProperty(element, field, returnValue)
}

/** The same for one of a few. */
export async function pickAmong(title: string, choices: Model[], element: any, field: string): Promise<void> {
  const current = element[field]
  const { buttonId, returnValue } = await app.elementListPickerDialog.showDialog(title, choices, current)
  if (buttonId === 'ok' && returnValue !== current) app.engine.setProperty(element, field, returnValue)
}

interface NewType {
  /** The name of the edit. */
  edit?: string
  /** Where the new element goes, if not into the owner of the attribute. */
  ownerOf?: (attribute: UMLAttribute) => any
}

/** A command that asks for a name, and gives an attribute a new element of that name as its type. */
export function typeMaker(question: string, Kind: any, options: NewType = {}): Command {
  const { edit = 'assign new class', ownerOf = ({ _parent }) => _parent } = options
  return async ({ view: { model } }: any) => {
    const owner = model instanceof UMLAttribute && ownerOf(model)
    if (owner) await makeFor(model, 'type', owner, { question, Kind, edit })
  }
}

interface Making {
  question: string
  Kind: any
  /** The name of the edit. */
  edit: string
  /** The owner's list that takes the new element. */
  list?: string
}

/** Asks for the name of a new element, and lets a field of another one refer to it. */
export async function makeFor(
  element: any,
  field: string,
  owner: any,
  { question, Kind, edit, list }: Making,
): Promise<void> {
  const { buttonId, returnValue: name } = await app.dialogs.showInputDialog(question)
  if (buttonId !== 'ok' || !name) return
  const created = Object.assign(new Kind(), { name, _parent: owner })
  app.engine.edit(edit, builder => {
    insertModel(builder, created, list)
    builder.fieldAssign(element, field, created)
  })
}
