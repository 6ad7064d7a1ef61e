// What is being typed isn't the project's yet: panels and quick edits take a text over when its field loses the focus,
// dialogs when they are answered.

const FIELDS = 'input:not([type="checkbox"], [type="radio"]), textarea'

/** Whether the user is typing: the editing keys and commands are then about the text, not about the model. */
export function isTextFocused(): boolean {
  const focused = document.activeElement
  return focused instanceof HTMLElement && (focused.matches(FIELDS) || focused.isContentEditable)
}

/** Ends typing inside an element, which takes the text over. */
export function finishTyping(within: Node = document): void {
  if (isTextFocused() && within.contains(document.activeElement))
    (document.activeElement as HTMLElement).blur()
}

/** The text that is being typed is taken over, wherever that is, and the user goes on typing. */
export function commitTyping(): void {
  if (!isTextFocused()) return
  const field = document.activeElement as HTMLInputElement
  const { selectionStart, selectionEnd } = field
  field.blur()
  field.focus({ preventScroll: true })
  if (typeof selectionStart === 'number') field.setSelectionRange(selectionStart, selectionEnd)
}

/** What people search for, and the addresses where they look, are kept nowhere. */
const TEXTS = 'textarea, input:is([type="text"], [type="number"], :not([type])), [contenteditable="true"]'
const DIALOG = '.dialog:has([data-button-id="cancel"])'

/** Fields whose texts nobody has taken over yet, and dialogs that hold some. */
const untaken = new Set<Element>()

/** A text that is still being typed, and which field of which element it is for. */
export interface TypedText {
  element: { _id: string } | null
  field: string
  text: string
}

const tellers = new WeakMap<Element, () => TypedText[]>()

/** For fields where people write at length: copies of unsaved work hold such a text before the project takes it over. */
export function tellTyped(field: Element, tell: () => TypedText[]): void {
  tellers.set(field, tell)
}

export const typedTexts = (): TypedText[] =>
  [...untaken].filter(each => each.isConnected).flatMap(each => tellers.get(each)?.() ?? [])

/** Whether closing the window now would lose something typed. */
export function holdsTypedText(): boolean {
  for (const each of untaken) if (!each.isConnected) untaken.delete(each)
  return untaken.size > 0
}

/** Says each time when `holdsTypedText` may have another answer. */
export function watchTyping(changed: () => void): void {
  document.addEventListener('input', ({ target }) => {
    const field = target as Element
    if (!field.matches(TEXTS)) return
    untaken.add(field.closest(DIALOG) ?? field)
    changed()
  })
  for (const end of ['change', 'focusout'])
    document.addEventListener(end, ({ target }) => {
      if (!isRefused(target as HTMLInputElement)) untaken.delete(target as Element)
      changed()
    })
  new MutationObserver(changed).observe(document.body, { childList: true }) // a dialog or quick edit has gone
}

/** A quick edit keeps what it couldn't take over. */
const isRefused = (field: HTMLInputElement) =>
  field.matches('.quick-edit *') && field.value !== field.defaultValue
