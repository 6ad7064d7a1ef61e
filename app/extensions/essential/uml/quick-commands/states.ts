/*
 * Maps command ids to handlers that add states, pseudostates, activities, transitions and effects
 * to the selected view. The table is built while the module loads, so `branch` has to be defined
 * above it, whereas the function declarations below it can already be used. Neighbouring nodes and
 * branches are configured through shared helpers. Lines inside a state go through `addLine`, and
 * behaviours are created only after `askForBehavior` has answered with a kind.
 */
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { compartmentItems } from 'tessaly/notation/compartment-items.js'
import { addInside, neighbourCommands } from 'tessaly/notation/neighbours.js'
import { addRegion } from '../factory/states.js'
import { sizeOfSign } from '../views/flow-symbols.js'
import { addBranch, type Branch } from './branches.js'

/**
 * The three kinds differ in their sign's size, the offsets and `meets`; the neighbouring states
 * and transitions are the same for each. Only the join passes true for `meets`.
 */
const branch = (pseudostateKind: string, offsets: Branch['offsets'], meets = false) =>
  addBranch({
    sign: 'UMLPseudostate',
    size: sizeOfSign(pseudostateKind),
    signOptions: { pseudostateKind },
    step: 'UMLState',
    edge: 'UMLTransition',
    offsets,
    meets,
  })

/** What the buttons beside a state and a transition do. */
export const states: CommandTable = {
  ...neighbourCommands({
    'uml:add-outgoing-transition': { node: 'UMLState', side: 'below', edge: 'UMLTransition' },
    'uml:add-incoming-transition': { node: 'UMLState', side: 'above', edge: 'UMLTransition', incoming: true },
    'uml:add-initial-state': {
      node: 'UMLPseudostate',
      side: 'above',
      edge: 'UMLTransition',
      incoming: true,
      size: sizeOfSign('initial'),
      nodeOptions: { pseudostateKind: 'initial' },
    },
    'uml:add-final-state': {
      node: 'UMLFinalState',
      side: 'below',
      edge: 'UMLTransition',
      size: sizeOfSign('UMLFinalState'),
    },
  }),
  'uml:add-choice': branch('choice', [-70, 35, 50]),
  'uml:add-fork': branch('fork', [-40, 50, 40]),
  'uml:add-join': branch('join', [-40, 50, -80], true),
  'uml:add-connection-point-reference': ({ view }) => addInside(view, 'UMLConnectionPointReference'),
  'uml:add-entry-activity': activityOf('entry'),
  'uml:add-do-activity': activityOf('do'),
  'uml:add-exit-activity': activityOf('exit'),
  'uml:add-internal-transition': addInternalTransition,
  'uml:add-effect': addEffect,
}

/** Asks which kind of behaviour it is to be; nothing when the user cancels. */
export async function askForBehavior(what: string): Promise<string | undefined> {
  // The dialog shows these names bare, while the answer carries the prefix: 'Activity' is shown
  // and 'UMLActivity' returned. The first entry is preselected, so the order matters.
  const kinds = ['OpaqueBehavior', 'Activity', 'StateMachine', 'Interaction']
  const { buttonId, returnValue } = await app.dialogs.showSelectRadioDialog(
    `Select one to create as ${what}`,
    kinds.map((text, index) => ({ text, value: `UML${text}`, checked: index === 0 })),
  )
  return buttonId === 'ok' ? returnValue : undefined
}

/** The new activity is a line of the state, and edited there at once. */
function activityOf(moment: 'entry' | 'do' | 'exit') {
  // The outer call runs once per table entry and only fixes `moment`; this inner function is the
  // handler.
  return async (options: any): Promise<void> => {
    const kind = await askForBehavior(`${moment === 'do' ? 'a' : 'an'} ${moment} Activity`)
    if (!kind) return
    // The spread comes first so that the keys below win over the caller's. For 'entry' they give
    // the field 'entryActivities' and the prefix 'EntryActivity'.
    addLine({
      ...options,
      type: kind,
      'parent-model': 'model',
      field: `${moment}Activities`,
      compartment: 'internalActivityCompartment',
      'name-prefix': `${moment[0].toUpperCase()}${moment.slice(1)}Activity`,
      // A state machine gets a region as it is created; the other kinds are left as they are.
      // `void` discards the result of the expression.
      initializer: (behavior: any) => void (kind === 'UMLStateMachine' && addRegion(behavior)),
    })
  }
}

function addInternalTransition(options: any): void {
  const { model } = options
  // The transition is stored in the first region, so a state without regions has no place for it
  // and the user gets a message instead.
  if (model.regions.length === 0) {
    app.toast.info('Simple State cannot have Internal Transitions.')
    return
  }
  addLine({
    ...options,
    type: 'UMLTransition',
    'parent-model': 'model.regions[0]',
    field: 'transitions',
    compartment: 'internalTransitionCompartment',
    'name-prefix': 'InternalTransition',
    // Both ends are the state itself, which together with the kind makes the transition internal.
    initializer: (transition: any) =>
      Object.assign(transition, { source: model, target: model, kind: 'internal' }),
  })
}

/**
 * The default stands before the spread, so a caller can still replace 'parent-view'.
 */
const addLine = (options: any) =>
  (compartmentItems['uml:add-compartment-item'] as (options: any) => void)({
    'parent-view': 'view',
    ...options,
  })

/**
 * Unlike the activities, an effect is created directly in the model's `effects`, without a
 * compartment line.
 */
async function addEffect({ view }: any): Promise<void> {
  const id = await askForBehavior('an effect Behavior')
  if (id) app.factory.createModel({ id, parent: view.model, field: 'effects' })
}
