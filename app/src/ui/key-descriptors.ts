/** What a keyboard event tells of the pressed key. */
export type KeyPress = Pick<KeyboardEvent, 'key' | 'keyCode' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>

const keysByCode: Record<number, string> = {
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  107: '+',
  109: '-',
  110: '.',
  111: '/',
  186: ';',
  187: '=',
  188: ',',
  189: '-',
  190: '.',
  191: '/',
  192: '`',
  219: '[',
  220: '\\',
  221: ']',
  222: "'",
}

/** The name of the pressed key without its modifiers: the digit under "!", the Latin letter on any layout. */
export function keyOf({ key, keyCode }: KeyPress): string {
  if (keyCode >= 96 && keyCode <= 105) return String(keyCode - 96) // numeric keypad
  if ((keyCode >= 48 && keyCode <= 57) || (keyCode >= 65 && keyCode <= 90))
    return String.fromCharCode(keyCode).toLowerCase()
  return keysByCode[keyCode] ?? (key === ' ' ? 'space' : key.toLowerCase())
}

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
