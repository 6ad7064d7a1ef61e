/*
 * Hands SysML's creations, commands and menu states to the application; the tables are already
 * built on import.
 */
import { registerCommandTable, registerCreations, registerMenuStates } from 'tessaly/notation/notation.js'
import { commands } from './commands.js'
import { creations } from './creations.js'
import { menuStates } from './menu-states.js'

export function init(): void {
  registerCreations(creations)
  registerCommandTable(commands)
  registerMenuStates(menuStates)
}
