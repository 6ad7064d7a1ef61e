/** Where a window begins. */
import { AppContext } from './app-context.js'
import { registerCommands } from './commands/commands.js'
import { start } from './start.js'

globalThis.app = new AppContext()
registerCommands()
start()
