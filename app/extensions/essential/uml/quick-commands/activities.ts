/*
 * Builds the table of commands that extend an activity diagram from a selected view: flows to new
 * actions and objects, initial and final nodes, branches, and pins. Simple neighbours are
 * described as data for neighbourCommands, while signs with two further steps go through
 * addBranch. The control flows are made first and then wrapped, so that an object node is marked
 * before its flow is added.
 */
import { isA } from 'tessaly/core/core.js'
import { sidePoint } from 'tessaly/notation/border.js'
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { addNode, neighbourCommands } from 'tessaly/notation/neighbours.js'
import { pointWithin } from 'tessaly/notation/points-within.js'
import { sizeOfSign } from '../views/flow-symbols.js'
import { addBranch, type Branch } from './branches.js'

/**
 * Without `meets` the height counts down from the bottom of the sign, so 40 puts the steps below
 * it. With `meets` it counts from the top: for a sign whose top is at 200, -80 gives steps at 120,
 * above it.
 */
const branch = (sign: string, offsets: Branch['offsets'], meets = false) =>
  addBranch({ sign, size: sizeOfSign(sign), step: 'UMLAction', edge: 'UMLControlFlow', offsets, meets })

/**
 * Kept apart from the other neighbours because each of these is wrapped by `controlling` before it
 * enters the table, under the same id.
 */
const controlFlows = neighbourCommands({
  'uml:add-outgoing-control-flow': { node: 'UMLAction', side: 'below', edge: 'UMLControlFlow' },
  'uml:add-incoming-control-flow': {
    node: 'UMLAction',
    side: 'above',
    edge: 'UMLControlFlow',
    incoming: true,
  },
})

/** An object that control flows through says so. */
function controlling(id: string) {
  // Marks the object first, and only if it is not marked yet, so further flows from the same
  // object leave the property alone. Other models go straight on to the plain command.
  return (options: any): unknown => {
    const { model } = options.view
    if (isA(model, 'UMLObjectNode') && !model.isControlType)
      app.engine.setProperty(model, 'isControlType', true)
    return (controlFlows[id] as (options: any) => unknown)(options)
  }
}

/** On the border already, it stays where it has room. */
function addPin(view: any, kind: string): any {
  // Both corners are the same point: the pin gets a position here but no size.
  const { x, y } = sidePoint(view.getBoundingBox(), pointWithin(view))
  return addNode(kind, { parent: view.model, containerView: view, x1: x, y1: y, x2: x, y2: y })
}

/** What the buttons beside an action and an object do. */
export const activities: CommandTable = {
  ...Object.fromEntries(Object.keys(controlFlows).map(id => [id, controlling(id)])),
  ...neighbourCommands({
    'uml:add-outgoing-object-flow': { node: 'UMLObjectNode', side: 'below', edge: 'UMLObjectFlow' },
    'uml:add-incoming-object-flow': {
      node: 'UMLObjectNode',
      side: 'above',
      edge: 'UMLObjectFlow',
      incoming: true,
    },
    'uml:add-initial-node': {
      node: 'UMLInitialNode',
      side: 'above',
      edge: 'UMLControlFlow',
      incoming: true,
      size: sizeOfSign('UMLInitialNode'),
    },
    'uml:add-final-node': {
      node: 'UMLActivityFinalNode',
      side: 'below',
      edge: 'UMLControlFlow',
      size: sizeOfSign('UMLActivityFinalNode'),
    },
  }),
  'uml:add-decision': branch('UMLDecisionNode', [-60, 0, 40]),
  'uml:add-activity-fork': branch('UMLForkNode', [-50, 0, 40]),
  'uml:add-merge': branch('UMLMergeNode', [-60, 0, -80], true),
  'uml:add-activity-join': branch('UMLJoinNode', [-50, 0, -80], true),
  'uml:add-input-pin': ({ view }) => addPin(view, 'UMLInputPin'),
  'uml:add-output-pin': ({ view }) => addPin(view, 'UMLOutputPin'),
}
