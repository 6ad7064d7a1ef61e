/** Where a window begins. */
import { AppContext } from './app-context.js'
import { registerCommands } from './commands/commands.js'
import { start } from './start.js'
import { readStartParameters } from './start-parameters.js'
import { startWithoutPanels } from './start-without-panels.js'

globalThis.app = new AppContext()
registerCommands()
// Not from here: whenever the page notes who has asked for a file, it would read this whole module for its lines again.
queueMicrotask(readStartParameters().onlyModel ? startWithoutPanels : start)
