import { make } from '../dom.js'
import { List, type ListOptions } from './list.js'
import { ROW_HEIGHT } from './virtual-rows.js'

const MOST_ROWS = 10

/** A list that drops down from a text field while the field keeps the focus and the keys. */
export class Suggestions<Item> {
  /** The row that was marked when the list opened. */
  #first = -1
  readonly #list: List<Item>
  readonly #popover = make('div', 'suggestions')

  constructor(
    readonly field: HTMLInputElement,
    readonly options: ListOptions<Item> & {
      /** The typed text is an answer, too: only the arrow keys and the mouse choose an item. */
      keepsText?: boolean
    },
    /** The user chose an item; the list has closed. */
    chosen: (item: Item) => void,
  ) {
    const choose = (item: Item) => {
      this.close()
      chosen(item)
    }
    this.#popover.popover = 'manual'
    field.after(this.#popover) // inside the same dialog: whatever lies outside a modal one is out of reach
    this.#list = new List(this.#popover, { ...options, selected: choose })
    this.#popover.tabIndex = -1
    field.role = 'combobox'
    field.autocomplete = 'off'
    field.ariaExpanded = 'false'
    field.ariaHasPopup = 'listbox'
    field.addEventListener('blur', () => this.close())
    field.addEventListener('keydown', event => this.#onKey(event, choose))
    this.#popover.addEventListener('mousedown', event => event.preventDefault()) // leaves the focus in the field
    this.#popover.addEventListener('click', event => event.preventDefault()) // or its label takes the focus back
  }

  get isOpen(): boolean {
    return this.#popover.matches(':popover-open')
  }

  /** Shows the items, the one at the index marked; no items close the list, unless it has a word for that. */
  show(items: readonly Item[], index = -1): void {
    if (items.length === 0 && !this.#list.options.nothing) {
      this.close()
      return
    }
    this.#popover.style.height = `${Math.max(1, Math.min(MOST_ROWS, items.length)) * ROW_HEIGHT + 2}px`
    if (!this.isOpen) this.#popover.showPopover({ source: this.field })
    this.#list.items = items
    this.#first = Math.min(index, items.length - 1)
    this.#list.select(this.#first)
    this.field.ariaExpanded = 'true'
    this.field.ariaControlsElements = [this.#popover]
    this.#pointOut()
  }

  close(): void {
    if (this.isOpen) this.#popover.hidePopover()
    this.field.ariaExpanded = 'false'
    this.field.ariaActiveDescendantElement = null
  }

  #onKey(event: KeyboardEvent, choose: (item: Item) => void): void {
    if (!this.isOpen) return
    const { selected, selectedIndex } = this.#list
    if (event.key === 'Tab') {
      if (this.options.keepsText && selectedIndex !== this.#first) choose(selected!)
      return // on to the next field
    }
    if (event.key === 'Enter' && selected === undefined) {
      this.close() // what was typed is meant
      return
    }
    if (event.key === 'Escape') this.close()
    else if (event.key === 'Enter') choose(selected!)
    else if (/^(Home|End)$/.test(event.key) || !this.#list.moveBy(event.key)) return
    this.#pointOut()
    event.preventDefault()
    event.stopPropagation()
  }

  /** Tells screen readers which row the arrow keys have reached. */
  #pointOut(): void {
    this.field.ariaActiveDescendantElement = this.isOpen ? this.#list.selectedRow : null
  }
}

/** The place of the item that Enter takes: the first that is called just as typed, or else the first of all. */
export function placeOfMeant<Item>(
  typed: string,
  items: readonly Item[],
  nameOf: (item: Item) => string,
): number {
  const exactly = items.findIndex(item => nameOf(item) === typed)
  if (exactly >= 0) return exactly
  const wanted = typed.toLowerCase()
  return Math.max(
    0,
    items.findIndex(item => nameOf(item)?.toLowerCase() === wanted),
  )
}

export interface SearchOptions<Item> extends ListOptions<Item> {
  /** What the item is called, when its text says more. */
  name?(item: Item): string
  /** The items that match what the user typed; at least one character. */
  find(text: string): readonly Item[]
  chosen(item: Item): void
  keepsText?: boolean
}

/** Lists what matches while the user types in a search field. */
export function suggestWhileTyping<Item>(
  field: HTMLInputElement,
  options: SearchOptions<Item>,
): Suggestions<Item> {
  const suggestions = new Suggestions(field, options, item => {
    field.value = options.text(item)
    options.chosen(item)
  })
  field.ariaAutoComplete = 'list'
  field.addEventListener('input', () => {
    const { value } = field
    if (!value) return suggestions.close()
    const items = options.find(value)
    const { keepsText, name = options.text } = options
    suggestions.show(items, keepsText ? -1 : placeOfMeant(value, items, name))
  })
  return suggestions
}
