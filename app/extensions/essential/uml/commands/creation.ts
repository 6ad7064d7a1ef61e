import { isA, Model } from 'tessaly/core/core.js'
import type { CreationOptions } from 'tessaly/notation/creation-options.js'
import { currentDiagram, selectedModel } from 'tessaly/notation/picks.js'
import { askForBehavior } from '../quick-commands/states.js'

/** Lists that take constraints of a special meaning, by the class of the constrained element. */
const conditions: Record<string, Record<string, string>> = {
  UMLOperation: {
    Precondition: 'preconditions',
    BodyCondition: 'bodyConditions',
    Postcondition: 'postconditions',
  },
  UMLBehavior: { Precondition: 'preconditions', Postcondition: 'postconditions' },
  UMLAction: { LocalPrecondition: 'localPreconditions', LocalPostcondition: 'localPostconditions' },
}

/** Adds a constraint to the selected element, and asks first when it can mean different things there. */
export async function createConstraint(): Promise<void> {
  const parent = selectedModel()
  const kind = Object.keys(conditions).find(each => isA(parent, each))
  const field = kind ? await askForCondition(kind) : 'ownedElements'
  if (field) app.factory.createModel({ id: 'UMLConstraint', parent, field })
}

async function askForCondition(kind: string): Promise<string | undefined> {
  const lists = Object.entries({ 'Typical Constraint': 'ownedElements', ...conditions[kind] })
  const { buttonId, returnValue } = await app.dialogs.showSelectRadioDialog(
    `Select kind of Constraint of ${kind.slice('UML'.length)}`,
    lists.map(([text, value], index) => ({ text, value, checked: index === 0 })),
  )
  return buttonId === 'ok' ? returnValue : undefined
}

/** Draws a frame for an element that the user picks, or for none. */
export async function createFrame(options: CreationOptions = {}): Promise<void> {
  const diagram = options.diagram ?? currentDiagram()
  if (!diagram) return
  const title = 'Select an element to be represented as Frame'
  const { buttonId, returnValue } = await app.elementPickerDialog.showDialog(title, null, Model)
  if (buttonId !== 'ok') return
  const viewInitializer = (frame: any) => (frame.model = returnValue ?? null)
  app.factory.createModelAndView({
    ...options,
    id: 'UMLFrame',
    diagram,
    parent: diagram._parent,
    viewInitializer,
  })
}

/** Adds a behaviour of a chosen kind to a list of the selected element. */
export async function createBehavior(what: string, field: string): Promise<void> {
  const id = await askForBehavior(what)
  if (id) app.factory.createModel({ id, parent: selectedModel(), field })
}
