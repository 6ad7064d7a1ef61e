import { valueAt } from 'tessaly/core/property-path.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { insertModel } from 'tessaly/notation/creation-steps.js'
import { UMLAttribute, UMLClass, UMLClassifier, UMLMessage, UMLReception, UMLSignal } from '../elements.js'

/** Dialogs that ask what an element refers to. */
export const pickers: CommandTable = {
  'uml:select-owner-attribute': selectOwnerAttribute,
  'uml:select-signal': selectSignal,
  'uml:select-type': selectType,
  'uml:create-type': createType,
}

async function selectOwnerAttribute({ model, 'set-model': path }: any): Promise<void> {
  const end = valueAt(model, path)
  const { attributes } = end.getOppositeEnd().reference
  const title = 'Select Owner Attribute'
  const { buttonId, returnValue } = await app.elementListPickerDialog.showDialog(title, attributes)
  if (buttonId === 'ok') app.engine.setProperty(end, 'ownerAttribute', returnValue)
}

async function selectSignal({ view: { model } }: any): Promise<void> {
  const field = model instanceof UMLReception ? 'signal' : model instanceof UMLMessage && 'signature'
  if (field) await pick('Select Signal', model, field, UMLSignal)
}

async function selectType({ view: { model } }: any): Promise<void> {
  if (model instanceof UMLAttribute) await pick('Select Type', model, 'type', UMLClassifier)
}

async function pick(title: string, element: any, field: string, kind: any): Promise<void> {
  const { buttonId, returnValue } = await app.elementPickerDialog.showDialog(title, element[field], kind)
  if (buttonId === 'ok') app.engine.setProperty(element, field, returnValue)
}

async function createType({ view: { model } }: any): Promise<void> {
  const owner = model instanceof UMLAttribute && model._parent
  if (!owner) return
  const { buttonId, returnValue: name } = await app.dialogs.showInputDialog('Enter a type name to create')
  if (buttonId !== 'ok' || !name) return
  const created = Object.assign(new UMLClass(), { name, _parent: owner })
  app.engine.edit('assign new class', builder => {
    insertModel(builder, created)
    builder.fieldAssign(model, 'type', created)
  })
}
