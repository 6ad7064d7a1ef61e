import { isTyped } from '../../platform/keys.js'

/** The row that an arrow or page key leads to from another; undefined for any other key. */
export function rowAfterKey(key: string, index: number, count: number, page: number): number | undefined {
  const wanted = {
    ArrowDown: index + 1,
    ArrowUp: index < 0 ? count - 1 : index - 1,
    PageDown: index + page,
    PageUp: index - page,
    Home: 0,
    End: count - 1,
  }[key]
  return wanted === undefined ? undefined : Math.max(0, Math.min(wanted, count - 1))
}

const PAUSE = 700

/** Finds rows by the first letters that the user types without a pause. */
export class TypedLetters {
  #letters = ''
  #last = 0

  /** The next row whose text begins with the letters typed so far, -1 when none does or the key is no letter. */
  find(event: KeyboardEvent, index: number, count: number, textOf: (index: number) => string): number {
    if (event.key.length !== 1 || !isTyped(event)) return -1
    const fresh = event.timeStamp - this.#last > PAUSE
    if (fresh && event.key === ' ') return -1
    this.#letters = (fresh ? '' : this.#letters) + event.key.toLowerCase()
    this.#last = event.timeStamp
    const start = Math.max(0, index) + (this.#letters.length > 1 || index < 0 ? 0 : 1)
    for (let step = 0; step < count; step++) {
      const candidate = (start + step) % count
      if (textOf(candidate).toLowerCase().startsWith(this.#letters)) return candidate
    }
    return -1
  }
}
