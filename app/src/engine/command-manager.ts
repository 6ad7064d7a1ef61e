import { EventEmitter } from '../core/event-emitter.js'

export type Command = (...values: any[]) => unknown

/**
 * The commands of a window by identifier ("project:save"). Menus, keys, the palette, panels and the command
 * line all come through here. The first registration of an identifier stays; nothing is ever taken out.
 */
export class CommandManager extends EventEmitter {
  /** In the order of registration. */
  readonly commands: Record<string, Command> = Object.create(null)
  /** Only the commands that people may pick by name. */
  readonly commandNames: Record<string, string> = Object.create(null)

  register(id: string, command: Command, name?: string): void {
    if (this.commands[id]) {
      console.log(`Attempting to register an already-registered command: ${id}`)
      return
    }
    if (!id || !command) {
      console.error('Attempting to register a command with a missing id, or command function.')
      return
    }
    this.commands[id] = command
    if (name) this.commandNames[id] = name
    this.emit('commandRegistered', id)
  }

  /** Answers what the command answers, or false when there is none. What the command throws reaches the caller. */
  execute(id: string, ...values: unknown[]): unknown {
    const command = this.commands[id]
    if (!command) return false
    this.announce('beforeExecuteCommand', id)
    return command(...values)
  }
}
