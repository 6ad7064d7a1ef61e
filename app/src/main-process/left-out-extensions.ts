import type { StoreFile } from '../platform/store.js'

const RECORD = '__left_out_extensions'

/**
 * Those that a window was starting when it crashed, or when the user closed it because it didn't answer. They are left out
 * until the program has started without them; the start after that tries them again.
 */
export class LeftOutExtensions {
  readonly #folders: Set<string>
  #hasStarted = false

  constructor(readonly store: StoreFile) {
    this.#folders = new Set(JSON.parse(store.get(RECORD) ?? '[]'))
  }

  has(folder: string): boolean {
    return this.#folders.has(folder)
  }

  add(folder: string): void {
    this.#folders.add(folder)
    this.store.set(RECORD, JSON.stringify([...this.#folders]))
  }

  /** The user sees a window that works. */
  started(): void {
    if (!this.#hasStarted && this.#folders.size > 0) this.store.set(RECORD, null)
    this.#hasStarted = true
  }
}
