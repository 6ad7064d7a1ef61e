/** Whether the user is typing: the editing keys and commands are then about the text, not about the model. */
export function isTextFocused(): boolean {
  const focused = document.activeElement
  return focused instanceof HTMLElement && (focused.matches('input, textarea') || focused.isContentEditable)
}
