/*
 * Ties command ids to changes in how the selected views look. An entry is either a bare function
 * or a menu title with its function. The stereotype commands each write a fixed form through
 * showStereotypes, while the rest pass the name of a field to `toggle`. The same field names
 * appear in the checked states of the menus, so renaming a field means changing both tables.
 */
import { toggle } from 'tessaly/commands/format.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { selectedViews } from 'tessaly/notation/picks.js'

/** How the selected views show their elements. */
export const displayCommands: CommandTable = {
  'format:stereotype': showStereotypes,
  'format:stereotype-none': ['UML: Stereotype Display > None', () => showStereotypes('none')],
  'format:stereotype-label': ['UML: Stereotype Display > Label', () => showStereotypes('label')],
  'format:stereotype-decoration': [
    'UML: Stereotype Display > Decoration',
    () => showStereotypes('decoration'),
  ],
  'format:stereotype-decoration-label': [
    'UML: Stereotype Display > Decoration with Label',
    () => showStereotypes('decoration-label'),
  ],
  'format:stereotype-icon': ['UML: Stereotype Display > Icon', () => showStereotypes('icon')],
  'format:stereotype-icon-label': [
    'UML: Stereotype Display > Icon with Label',
    () => showStereotypes('icon-label'),
  ],
  'format:word-wrap': ['Word Wrap', () => toggle('wordWrap')],
  'format:show-visibility': ['UML: Show Visibility', () => toggle('showVisibility')],
  'format:show-namespace': ['UML: Show Namespace', () => toggle('showNamespace')],
  'format:show-property': ['UML: Show Property', () => toggle('showProperty')],
  'format:show-type': ['UML: Show Type', () => toggle('showType')],
  'format:show-multiplicity': ['UML: Show Multiplicity', () => toggle('showMultiplicity')],
  'format:show-operation-signature': [
    'UML: Show Operation Signature',
    () => toggle('showOperationSignature'),
  ],
  'format:suppress-attributes': ['UML: Suppress Attributes', () => toggle('suppressAttributes')],
  'format:suppress-operations': ['UML: Suppress Operations', () => toggle('suppressOperations')],
  'format:suppress-receptions': ['UML: Suppress Receptions', () => toggle('suppressReceptions')],
  'format:suppress-literals': ['UML: Suppress Literals', () => toggle('suppressLiterals')],
}

/**
 * Writes one form to all the selected views in a single engine call. The bare command
 * 'format:stereotype' leaves the form to its caller; the titled ones fix it.
 * 'format:stereotype-icon', for example, stores 'icon', the value for which the menu item
 * 'format.stereotype.icon' is checked.
 */
function showStereotypes(form: string): void {
  app.engine.setElemsProperty(selectedViews(), 'stereotypeDisplay', form)
}
