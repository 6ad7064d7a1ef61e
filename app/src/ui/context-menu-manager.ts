import { host } from '../platform/host.js'
import type { KeymapManager } from './keymap-manager.js'
import { type MenuItem, merge } from './menu-helpers.js'

/** The page areas whose context menus extensions know by a short name. */
const selectors: Record<string, string> = {
  'diagram-canvas': '#diagram-canvas',
  'model-explorer': '#model-explorer [role="tree"]',
  'working-diagrams': '#working-diagrams [role="listbox"]',
}

/** Gathers the context menus; each is named by the selector of the page elements that it belongs to. */
export class ContextMenuManager {
  templatesBySelector: Record<string, MenuItem[]> = {}
  keymapManager: KeymapManager

  add(templatesBySelector: Record<string, MenuItem[]>): void {
    for (const [name, items] of Object.entries(templatesBySelector)) {
      const selector = selectors[name] ?? name
      const template = this.templatesBySelector[selector]
      if (template) for (const item of items) merge(template, item)
      else this.templatesBySelector[selector] = items
    }
  }

  /** Hands the menus to the host and ties them to the elements that are in the page now. */
  setup(): void {
    host.send('setup-context-menu', this.templatesBySelector, this.keymapManager.getKeystrokes())
    for (const selector of Object.keys(this.templatesBySelector))
      for (const element of document.querySelectorAll(selector))
        element.addEventListener('contextmenu', () => this.popup(selector))
  }

  /** Also for menus that no page element carries. */
  popup(name: string): void {
    host.send('popup-context-menu', name)
  }
}
