import type { NativeWindow } from '../platform/window.js'
import {
  type CommandItem,
  flattenMenuItems,
  type Keystrokes,
  type RunCommand,
  type States,
  translateTemplate,
  updateStates,
} from './menu-helpers.js'

/** The context menus of all windows, each under the selector of the page elements that it belongs to. */
export class ContextMenu {
  readonly templatesBySelector = new Map<string, CommandItem[]>()
  readonly itemsBySelector = new Map<string, Map<string, CommandItem>>()

  constructor(readonly run: RunCommand) {}

  setup(templatesBySelector: Record<string, CommandItem[]>, keystrokes: Keystrokes): void {
    for (const [selector, template] of Object.entries(templatesBySelector)) {
      this.templatesBySelector.set(selector, translateTemplate(template, keystrokes, this.run))
      this.itemsBySelector.set(selector, flattenMenuItems(template))
    }
  }

  /** Where the mouse was pressed last. */
  popup(window: NativeWindow, selector: string): void {
    const template = this.templatesBySelector.get(selector)
    if (template) window.popup(template)
  }

  updateStates(visible: States, enabled: States, checked: States): void {
    for (const items of this.itemsBySelector.values()) updateStates(items, visible, enabled, checked)
  }
}
