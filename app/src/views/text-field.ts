import type { TextField } from '../ui/dom.js'

/** What a field shows where several elements differ, or have nothing. */
export const NOTHING = '—'

/**
 * Shows what the project has; null for nothing in common. What the user is typing stays as long as that is the same as
 * before.
 */
export function showText(field: TextField, text: string | null): void {
  field.placeholder = text === null ? NOTHING : ''
  if (field.defaultValue === (text ?? '')) return
  field.defaultValue = text ?? ''
  field.value = field.defaultValue
}

/** What was typed has been taken: the field shows what has become of it, and its own undo ends here. */
export function showTaken(field: TextField): void {
  const { value, defaultValue } = field
  field.value = `${value}${defaultValue}.` // only another text ends it
  field.value = defaultValue
}
