import type { NativeItem } from '../platform/menu.js'
import type { NativeWindow } from '../platform/window.js'

/** An item as the windows describe it; a translated one also has what the shell needs. */
export interface CommandItem extends NativeItem {
  command?: string
  'command-arg'?: unknown
  submenu?: CommandItem[]
}

/** Key descriptors by command: { "edit:undo": "ctrl-z" }. */
export type Keystrokes = Record<string, string>

export type States = Record<string, boolean> | null

/** Runs a chosen item's command, for the window in which it was chosen. */
export type RunCommand = (window: NativeWindow, command: string, ...values: unknown[]) => void

/** Gives every item its key and what it does when it is chosen. */
export function translateTemplate(
  template: CommandItem[],
  keystrokes: Keystrokes,
  run: RunCommand,
): CommandItem[] {
  for (const item of template) {
    const { command, 'command-arg': value, submenu } = item
    if (command) {
      item.accelerator = acceleratorForCommand(command, keystrokes)
      item.click = window => run(window, command, ...(value ? [value] : []))
    }
    if (submenu) translateTemplate(submenu, keystrokes, run)
  }
  return template
}

const modifiers: Record<string, string> =
  process.platform === 'darwin'
    ? { cmdctrl: 'Cmd', cmd: 'Cmd', ctrl: 'Ctrl', shift: 'Shift', alt: 'Alt' }
    : { cmdctrl: 'Ctrl', ctrl: 'Ctrl', shift: 'Shift', alt: 'Alt' }

/** "ctrl-shift-s" becomes "Ctrl+Shift+S". Null for a command without a key. */
export function acceleratorForCommand(command: string, keystrokes: Keystrokes): string | null {
  if (!Object.hasOwn(keystrokes, command)) return null
  const terms = keystrokes[command].split(/-(?=.)/)
  const key = terms.pop()!.toUpperCase().replace('+', 'Plus').replace('MINUS', '-')
  return [...terms.map(term => modifiers[term.toLowerCase()] ?? term), key].join('+')
}

/** By identifier. What lies below an item without one has no states. */
export function flattenMenuItems(items: CommandItem[], found = new Map<string, CommandItem>()) {
  for (const item of items) {
    if (!item.id) continue
    found.set(item.id, item)
    flattenMenuItems(item.submenu ?? [], found)
  }
  return found
}

export function updateStates(
  items: Map<string, CommandItem>,
  visible: States,
  enabled: States,
  checked: States,
): void {
  for (const [kind, states] of Object.entries({ visible, enabled, checked }))
    for (const [id, state] of Object.entries(states ?? {})) {
      const item = items.get(id)
      if (item) Object.assign(item, { [kind]: state })
    }
}
