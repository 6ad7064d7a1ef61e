/**
 * How a pressed key is read: which one it is, and whether it is a command or belongs to a text.
 * The host also sends the text of these functions into its pages, where they see nothing but one another.
 */

/**
 * The key's name in key maps and menus: the Latin letter on any layout, the digit under "!", "up", "f4". Where a layout has
 * other signs in the row of digits, browsers number some of these keys like signs or like other digits.
 */
export function keyName({ key, keyCode, code }: Pick<KeyboardEvent, 'key' | 'keyCode' | 'code'>): string {
  const names: Record<number, string> = {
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
  const [, digit] = /^Digit(.)$/.exec(code) ?? []
  if (digit && !/^([a-z\d]|Process)$/i.test(key)) return digit
  if (keyCode >= 96 && keyCode <= 105) return String(keyCode - 96) // numeric keypad
  if ((keyCode >= 48 && keyCode <= 57) || (keyCode >= 65 && keyCode <= 90))
    return String.fromCharCode(keyCode).toLowerCase()
  return names[keyCode] ?? (key === ' ' ? 'space' : key.toLowerCase())
}

/**
 * All names by which a menu may know the key, the first as above. Signs that a layout lacks lie where an American
 * keyboard has them, unless the key types a Latin letter.
 */
export function menuNames(event: Pick<KeyboardEvent, 'key' | 'keyCode' | 'code'>): string[] {
  const { key, code } = event
  const signs: Record<string, string> = {
    Backquote: '`',
    Backslash: '\\',
    BracketLeft: '[',
    BracketRight: ']',
    Comma: ',',
    Equal: '=',
    Minus: '-',
    Period: '.',
    Quote: "'",
    Semicolon: ';',
    Slash: '/',
  }
  const names = [keyName(event), key.toLowerCase()]
  if (/^[+=]$/.test(key)) names.push('plus')
  if (signs[code] && !/^[a-z]$/i.test(key)) names.push(signs[code])
  return names
}

export function isMac(): boolean {
  return navigator.platform.startsWith('Mac')
}

/** Whether a modifier makes a command of the key. AltGr never does, nor does Option on a Mac: they are for texts. */
export function isCommand(event: KeyboardEvent): boolean {
  if (event.getModifierState('AltGraph')) return false
  const typesCode = event.code.startsWith('Numpad') && event.key.length === 1 // Windows: Alt+0171 is «
  return event.ctrlKey || event.metaKey || (event.altKey && !typesCode && !isMac())
}

/** Whether the key types a sign, or begins one that an input method or the next key completes. */
export function isTyped(event: KeyboardEvent): boolean {
  return !isCommand(event) && /^(.|Process|Dead)$/u.test(event.key)
}
