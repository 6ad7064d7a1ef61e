import type { StoreFile } from '../platform/store.js'

const RECORD = '__left_out_extensions'

/**
 * Extensions of the user that may have made a window crash or hang at its start. They are left out until a window works
 * without them; the next start of the program tries them again.
 */
export class LeftOutExtensions {
  /** By the windows that open from now on. */
  readonly #folders: Set<string>
  /** By the next start of the program. */
  readonly #next: Set<string>

  constructor(readonly store: StoreFile) {
    const folders: string[] = JSON.parse(store.get(RECORD) ?? '[]')
    this.#folders = new Set(folders)
    this.#next = new Set(folders)
  }

  has(folder: string): boolean {
    return this.#folders.has(folder)
  }

  /** Suspect is the one that was just starting. When it didn't help to leave that out, or there is none, all are. */
  suspect(begun: Set<string>, starting: string | null): void {
    const suspects = starting && this.#folders.size === 0 ? [starting] : begun
    for (const folder of suspects) {
      this.#folders.add(folder)
      this.#next.add(folder)
    }
    this.#record()
  }

  /** A window works that has begun these, and no others. */
  works(begun: Set<string>): void {
    if (this.#next.size === 0) return
    for (const folder of this.#next) if (!begun.has(folder)) this.#next.delete(folder)
    this.#record()
  }

  #record(): void {
    this.store.set(RECORD, this.#next.size > 0 ? JSON.stringify([...this.#next]) : null)
  }
}
