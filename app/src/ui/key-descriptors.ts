/** The keys with which people edit texts. While they do, or a dialog is open, no command gets them. */
export const isEditKey = (descriptor: string): boolean =>
  /\b(delete|backspace)$|\bctrl-(.+-)?[acvxyz]$|\bcmd-(.+-)?a$/.test(descriptor)

const macSymbols: Record<string, string> = {
  cmdctrl: '⌘',
  cmd: '⌘',
  ctrl: '⌃',
  shift: '⇧',
  alt: '⌥',
  backspace: '⌫',
  delete: '⌫',
}
const words: Record<string, string> = {
  cmdctrl: 'Ctrl',
  ctrl: 'Ctrl',
  shift: 'Shift',
  alt: 'Alt',
  backspace: 'Backspace',
  delete: 'Delete',
}
const everywhere: Record<string, string> = {
  space: 'Space',
  enter: 'Enter',
  up: '↑',
  down: '↓',
  left: '←',
  right: '→',
}

/** A key descriptor as people know it: Ctrl+Shift+P, on macOS ⌘⇧P. */
export function displayText(descriptor: string, isMac: boolean): string {
  const names = { ...everywhere, ...(isMac ? macSymbols : words) }
  return descriptor
    .split('-')
    .map(term => names[term] ?? (term.length === 1 ? term.toUpperCase() : term))
    .join(isMac ? '' : '+')
}
