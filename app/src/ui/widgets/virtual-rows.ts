import { make } from '../dom.js'

/** The height of one row of every tree and list, in pixels. */
export const ROW_HEIGHT = 24

export interface RowSource {
  count(): number
  /** An empty row; it is filled again and again while the user scrolls. */
  make(): HTMLElement
  fill(row: HTMLElement, index: number): void
}

/**
 * Draws only the rows in sight, so that a hundred thousand cost no more than forty.
 * Changes that follow each other in one turn are drawn together at its end.
 */
export class VirtualRows {
  // The layer sticks to the top of the scrolled area: a fast scroll shows the last rows instead of nothing.
  readonly #layer = make('div', 'virtual-layer')
  readonly #space = make('div', 'virtual-space', this.#layer)
  #changed = false
  #count = -1
  /** The index of the topmost row that is drawn. */
  #first = 0

  constructor(
    readonly scroller: HTMLElement,
    readonly source: RowSource,
    readonly height = ROW_HEIGHT,
  ) {
    scroller.classList.add('virtual-rows')
    scroller.style.setProperty('--row-height', `${height}px`)
    scroller.append(this.#space)
    scroller.addEventListener('scroll', () => this.draw())
    new ResizeObserver(() => this.draw()).observe(scroller)
  }

  /** How many rows fit in the visible area. */
  get page(): number {
    return Math.max(1, Math.floor(this.scroller.clientHeight / this.height))
  }

  /** Says that rows were added, removed or changed. */
  changed(): void {
    if (this.#changed) return
    this.#changed = true
    queueMicrotask(() => this.#changed && this.draw())
  }

  draw(): void {
    this.#changed = false
    const count = this.#makeRoom()
    const top = this.scroller.scrollTop
    const first = Math.floor(top / this.height)
    this.#first = first
    const last = Math.min(count, Math.ceil((top + this.scroller.clientHeight) / this.height))
    const layer = this.#layer
    while (layer.childElementCount > Math.max(0, last - first)) layer.lastElementChild!.remove()
    while (layer.childElementCount < last - first) layer.append(this.source.make())
    for (let index = first; index < last; index++) {
      this.source.fill(layer.children[index - first] as HTMLElement, index)
    }
    layer.style.translate = `0 ${first * this.height - top}px`
  }

  /** Gives the scrolled area the height of all rows, and answers how many they are. */
  #makeRoom(): number {
    const count = this.source.count()
    if (count !== this.#count) {
      this.#count = count
      this.#space.style.height = `${count * this.height}px`
      this.scroller.dispatchEvent(new Event('contentChanged', { bubbles: true })) // for the scroll shadows
    }
    return count
  }

  /** The row in the page, when it is in sight. */
  rowAt(index: number): HTMLElement | null {
    if (this.#changed) this.draw()
    return (this.#layer.children[index - this.#first] as HTMLElement) ?? null
  }

  /** The index of the row that an event came from, -1 for none. */
  indexOf(event: Event): number {
    const row = [...this.#layer.children].findIndex(each => each.contains(event.target as Node))
    return row < 0 ? -1 : this.#first + row
  }

  /** Scrolls as little as needed to show a row whole. Rows are drawn afterwards, so that they are drawn once. */
  reveal(index: number): void {
    this.#makeRoom()
    const { scroller, height } = this
    const { scrollTop, clientHeight } = scroller
    const highest = index * height
    const lowest = highest + height - clientHeight
    const top = Math.max(lowest, Math.min(highest, scrollTop))
    if (top === scrollTop) return
    scroller.scrollTop = top
    this.changed()
  }
}
