/** Whether the user is typing: the editing keys and commands are then about the text, not about the model. */
export function isTextFocused(): boolean {
  const focused = document.activeElement
  return focused instanceof HTMLElement && (focused.matches('input, textarea') || focused.isContentEditable)
}

/** Ends typing inside an element: a panel takes over a text when its field loses the focus. */
export function finishTyping(within: Node = document): void {
  if (isTextFocused() && within.contains(document.activeElement))
    (document.activeElement as HTMLElement).blur()
}

/** Panels take over the text that is being typed, and the user goes on typing. */
export function commitTyping(): void {
  if (!isTextFocused()) return
  const field = document.activeElement as HTMLInputElement
  const { selectionStart, selectionEnd } = field
  field.blur()
  field.focus({ preventScroll: true })
  if (typeof selectionStart === 'number') field.setSelectionRange(selectionStart, selectionEnd)
}
