/** Where a window begins. */
import { AppContext } from './app-context.js'
import { registerCommands } from './commands/commands.js'
import { start } from './start.js'
import { readStartParameters } from './start-parameters.js'
import { startWithoutPanels } from './start-without-panels.js'

globalThis.app = new AppContext()
registerCommands()
if (readStartParameters().onlyModel) void startWithoutPanels()
else start()
