import type { CommandTable } from 'tessaly/notation/command-table.js'
import { activities } from './activities.js'
import { annotations } from './annotations.js'
import { communication } from './communication.js'
import { compositeStructure } from './composite-structure.js'
import { contents } from './contents.js'
import { messages } from './messages.js'
import { neighbours } from './neighbours.js'
import { pickers } from './pickers.js'
import { sequence } from './sequence.js'
import { states } from './states.js'
import { timing } from './timing.js'

/** What the buttons and keys of quick edits do. */
export const quickCommands: CommandTable = {
  ...annotations,
  ...neighbours,
  ...compositeStructure,
  ...pickers,
  ...contents,
  ...states,
  ...activities,
  ...messages,
  ...sequence,
  ...communication,
  ...timing,
}
