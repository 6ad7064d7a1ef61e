import { make } from '../dom.js'
import { rowAfterKey, TypedLetters } from './row-keys.js'
import { ROW_HEIGHT, VirtualRows } from './virtual-rows.js'

export interface ListOptions<Item> {
  /** What a screen reader calls the list. */
  label: string
  text(item: Item): string
  /** Draws an item into its row, which may still hold another. Without it the row shows the text. */
  fill?(row: HTMLElement, item: Item): void
  /** The user chose an item. */
  selected?(item: Item): void
  /** A double click. */
  activated?(item: Item): void
  /** What the list says when it has no items. */
  nothing?: string
  rowHeight?: number
}

/** A list with one row selected at most. It draws only the rows in sight. */
export class List<Item> {
  #items: readonly Item[] = []
  #index = -1
  readonly #rows: VirtualRows
  readonly #letters = new TypedLetters()

  /** The list fills the element, which scrolls. */
  constructor(
    readonly element: HTMLElement,
    readonly options: ListOptions<Item>,
  ) {
    element.classList.add('list')
    element.tabIndex = 0
    element.role = 'listbox'
    element.ariaLabel = options.label
    const source = {
      count: () => this.#items.length,
      make: makeRow,
      fill: (row: HTMLElement, index: number) => this.#fillRow(row, index),
    }
    this.#rows = new VirtualRows(element, source, options.rowHeight ?? ROW_HEIGHT)
    element.addEventListener('click', event => this.#choose(this.#rows.indexOf(event)))
    element.addEventListener('dblclick', event => {
      const item = this.#items[this.#rows.indexOf(event)]
      if (item !== undefined) options.activated?.(item)
    })
    element.addEventListener('keydown', event => this.#onKey(event))
    this.items = []
  }

  get items(): readonly Item[] {
    return this.#items
  }

  /** Shows other items, from the top and with none selected. */
  set items(items: readonly Item[]) {
    this.#items = items
    this.#index = -1
    this.element.scrollTop = 0
    this.element.dataset.nothing = items.length === 0 ? (this.options.nothing ?? '') : ''
    this.#rows.changed()
  }

  get selected(): Item | undefined {
    return this.#items[this.#index]
  }

  get selectedIndex(): number {
    return this.#index
  }

  /** The selected row in the page, when it is in sight. */
  get selectedRow(): HTMLElement | null {
    return this.#index < 0 ? null : this.#rows.rowAt(this.#index)
  }

  /** Selects a row, -1 for none, and shows it; announces nothing. */
  select(index: number): void {
    this.#index = index
    if (index >= 0) this.#rows.reveal(index)
    this.#rows.changed()
  }

  /** Draws again after something about the items changed. */
  refresh(): void {
    this.#rows.changed()
  }

  /** Moves the selection by an arrow or page key, without a word to anybody; answers whether it was one. */
  moveBy(key: string): boolean {
    const next = rowAfterKey(key, this.#index, this.#items.length, this.#rows.page)
    if (next !== undefined && next >= 0) this.select(next)
    return next !== undefined
  }

  #choose(index: number): void {
    const item = this.#items[index]
    if (item === undefined) return
    if (index !== this.#index) this.select(index) // the row that a double click is on stays as it is
    this.options.selected?.(item)
  }

  #onKey(event: KeyboardEvent): void {
    const { length } = this.#items
    let next = rowAfterKey(event.key, this.#index, length, this.#rows.page)
    next ??= this.#letters.find(event, this.#index, length, index => this.options.text(this.#items[index]!))
    if (next < 0) return
    event.preventDefault()
    if (next !== this.#index) this.#choose(next)
  }

  #fillRow(row: HTMLElement, index: number): void {
    const item = this.#items[index]!
    const { fill, text } = this.options
    const isSelected = index === this.#index
    row.ariaSelected = String(isSelected)
    row.ariaPosInSet = String(index + 1)
    row.ariaSetSize = String(this.#items.length)
    if (fill) fill(row, item)
    else row.textContent = text(item)
    if (isSelected) this.element.ariaActiveDescendantElement = row
    else if (this.element.ariaActiveDescendantElement === row) this.element.ariaActiveDescendantElement = null
  }
}

function makeRow(): HTMLElement {
  const row = make('div', 'list-row')
  row.role = 'option'
  return row
}

/** Fills a row with an icon, a text and, smaller and greyer, what tells it from others of that text. */
export function showElement(row: HTMLElement, icon: string, text: string, detail = ''): void {
  row.replaceChildren(make('i', icon), make('span', 'row-text', text))
  if (detail) row.append(make('span', 'row-detail', detail))
}
