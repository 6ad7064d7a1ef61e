import { registerCommandTable } from '../notation/command-table.js'
import { compartmentItems } from '../notation/compartment-items.js'
import { applicationCommands, helpCommands } from './application.js'
import { cliCommands } from './cli.js'
import { editCommands } from './edit.js'
import { fileCommands } from './file.js'
import { formatCommands } from './format.js'
import { keepMenuStates } from './menu-states.js'
import { creationCommands, modelCommands } from './model.js'
import { toolCommands, viewCommands } from './view.js'

/** Everything that the program itself can do for the user, in the order in which the command palette lists it. */
const tables = [
  applicationCommands,
  fileCommands,
  editCommands,
  formatCommands,
  toolCommands,
  viewCommands,
  modelCommands,
  helpCommands,
  cliCommands,
  creationCommands,
  compartmentItems,
]

/** Called once, when the window's managers are there. */
export function registerCommands(): void {
  tables.forEach(registerCommandTable)
  keepMenuStates()
}
