/*
 * Turns the command manager's named commands into rows of name and key, and runs the one picked.
 * Commands, names and keys are read anew on every call of getCommands, so nothing here has to be
 * kept up to date.
 */
import type { Command } from '../engine/command-manager.js'
import { make } from './dom.js'
import { SearchBox } from './search-box.js'

export interface PaletteItem {
  id: string
  name: string
  handler: Command
  /** The display text of its key. */
  key: string
}

/** Runs any command that has a name. */
export class CommandPalette extends SearchBox<PaletteItem> {
  constructor() {
    super('command-palette', 200)
  }

  /**
   * With the default empty match every named command is returned, since each text includes ''.
   */
  getCommands(match = ''): PaletteItem[] {
    const { commands, commandNames } = this.commandManager
    const keystrokes = this.keymapManager.getKeystrokes()
    const wanted = match.toLowerCase()
    // Ignores case on both sides: "DELETE" finds the id "edit:delete", whatever its name.
    const matches = (text: string) => text.toLowerCase().includes(wanted)
    return Object.keys(commands)
      .filter(id => commandNames[id] && (matches(id) || matches(commandNames[id])))
      .map(id => ({
        id,
        name: commandNames[id],
        handler: commands[id],
        key: keystrokes[id] ? this.keymapManager.formatKeyDescriptor(keystrokes[id]) : '',
      }))
  }

  protected list(match: string): PaletteItem[] {
    return this.getCommands(match)
  }

  protected textOf(item: PaletteItem): string {
    return item.name
  }

  protected fill(row: HTMLElement, item: PaletteItem): void {
    row.replaceChildren(make('span', 'row-text', item.name), make('kbd', '', item.key))
  }

  /**
   * Goes by the id; the item's own handler isn't called here.
   */
  protected pick(item: PaletteItem): void {
    this.commandManager.execute(item.id)
  }
}
