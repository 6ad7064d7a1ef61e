import type { Shell } from '../platform/shell.js'
import {
  type CommandItem,
  flattenMenuItems,
  type Keystrokes,
  type RunCommand,
  type States,
  translateTemplate,
  updateStates,
} from './menu-helpers.js'

/** The menu bar of all windows, as the window that started last has described it. */
export class ApplicationMenu {
  items = new Map<string, CommandItem>()

  constructor(
    readonly shell: Shell,
    readonly run: RunCommand,
  ) {}

  setup(template: CommandItem[], keystrokes: Keystrokes): void {
    this.shell.menu = translateTemplate(template, keystrokes, this.run)
    this.items = flattenMenuItems(template)
  }

  updateStates(visible: States, enabled: States, checked: States): void {
    updateStates(this.items, visible, enabled, checked)
  }
}
