import type { Command } from '../command-manager.js'

/** Commands by identifier. Those with a name are listed in the command palette. */
export type CommandTable = Record<string, Command | [name: string, command: Command]>
