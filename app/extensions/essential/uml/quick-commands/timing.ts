/*
 * Adds states and time segments inside a lifeline or state view, through one helper that starts
 * each of them at the view's centre.
 */
import type { CommandTable } from 'tessaly/notation/command-table.js'
import { addNode } from 'tessaly/notation/neighbours.js'
import { editor } from 'tessaly/notation/picks.js'

/** What the buttons beside a lifeline and a state of a timing diagram do. */
export const timing: CommandTable = {
  'uml:create-state-condition-for-lifeline': ({ view }) => addWithin(view, 'UMLTimingState'),
  'uml:create-time-segment': ({ view }) => addWithin(view, 'UMLTimeSegment'),
}

function addWithin(view: any, id: string): any {
  // The centre is rounded to whole units: left 10 and width 25 give 22.5, hence 23.
  const [x, y] = [Math.round(view.left + view.width / 2), Math.round(view.top + view.height / 2)]
  // The clicked view serves as both ends and as the container.
  const ends = { tailView: view, headView: view, tailModel: view.model, headModel: view.model }
  return addNode(id, { x1: x, y1: y, x2: x, y2: y, ...ends, containerView: view, editor: editor() })
}
