import type { CommandManager } from '../engine/command-manager.js'
import { find } from './dom.js'
import { buildFragment } from './fragments.js'
import type { KeymapManager } from './keymap-manager.js'
import { placeOfMeant, Suggestions } from './widgets/suggestions.js'

/** A box that drops down at the top of the window, lists what matches the typed text and closes with the pick. */
export abstract class SearchBox<Item> {
  keymapManager: KeymapManager
  commandManager: CommandManager
  #band: HTMLElement
  #input: HTMLInputElement
  #focusedBefore: HTMLElement | null = null

  constructor(
    /** The page fragment that describes the box. */
    readonly fragment: string,
    /** How long the pick waits after the box has closed, in milliseconds. */
    readonly delay: number,
  ) {}

  protected abstract list(match: string): Item[]
  protected abstract textOf(item: Item): string
  /** What the item is called, when its text says more. */
  protected nameOf(item: Item): string {
    return this.textOf(item)
  }
  protected abstract fill(row: HTMLElement, item: Item): void
  protected abstract pick(item: Item): void

  htmlReady(): void {
    this.#band = buildFragment(this.fragment)
    find(document, '#main-view, .main-view').append(this.#band)
    this.setupInput()
  }

  setupInput(): void {
    const input = find<HTMLInputElement>(this.#band, 'input')
    this.#input = input
    const options = {
      nothing: 'Nothing found',
      label: input.title,
      text: (item: Item) => this.textOf(item),
      fill: (row: HTMLElement, item: Item) => this.fill(row, item),
    }
    const suggestions = new Suggestions<Item>(input, options, item => {
      this.close()
      setTimeout(() => this.pick(item), this.delay)
    })
    input.addEventListener('input', () => {
      const items = this.list(input.value)
      if (items.length > 0 || input.value)
        suggestions.show(
          items,
          placeOfMeant(input.value, items, item => this.nameOf(item)),
        )
      else suggestions.close()
    })
    input.addEventListener('blur', () => this.close())
    input.addEventListener('keydown', event => event.key === 'Escape' && this.close())
  }

  showModal(): void {
    if (this.#band.hidden) this.#focusedBefore = document.activeElement as HTMLElement | null
    this.#band.hidden = false
    this.#input.focus()
  }

  /** Gives the focus back, unless the user has put it elsewhere. */
  close(): void {
    if (this.#band.hidden) return
    const hadFocus = document.activeElement === this.#input
    this.#input.value = ''
    this.#band.hidden = true
    if (hadFocus) this.#focusedBefore?.focus({ preventScroll: true })
  }
}
