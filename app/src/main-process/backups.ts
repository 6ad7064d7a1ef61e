import { existsSync } from 'node:fs'
import path from 'node:path'
import { files } from '../platform/files.js'
import type { StoreFile } from '../platform/store.js'
import type { Window } from './window.js'

const RECORD = '__backup_filename'

/**
 * The one copy of unsaved work, for all windows. While there is a record of it, the window that wrote it has not ended
 * as it should; only that window may take the record away.
 */
export class Backups {
  #writer?: Window

  constructor(
    readonly store: StoreFile,
    readonly folder: string,
  ) {}

  write(window: Window, text: string): string {
    const file = path.join(this.folder, '__backup.mdj')
    files.write(file, text)
    this.store.set(RECORD, file, true)
    this.#writer = window
    return file
  }

  /**
   * Answers the copy that a window left that is gone, or whose page has begun anew. The asking window owns it from now
   * on, so that a second crash loses nothing.
   */
  take(window: Window): string | null {
    const file = this.store.get(RECORD)
    const isOthers = this.#writer && this.#writer !== window && this.#writer.isOpen
    if (!file || !existsSync(file) || isOthers) return null
    this.#writer = window
    return file
  }

  /** The window's page goes as it should. */
  forget(window: Window): void {
    if (this.#writer !== window) return
    this.#writer = undefined
    this.store.set(RECORD, null, true)
  }
}
