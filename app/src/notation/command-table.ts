import type { Command } from '../engine/command-manager.js'

/** Commands by identifier. Those with a name are listed in the command palette. */
export type CommandTable = Record<string, Command | [name: string, command: Command]>

export function registerCommandTable(table: CommandTable): void {
  for (const [id, entry] of Object.entries(table)) {
    const [name, command] = Array.isArray(entry) ? entry : [undefined, entry]
    app.commands.register(id, command, name)
  }
}
