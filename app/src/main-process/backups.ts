import { existsSync, renameSync, rmSync } from 'node:fs'
import path from 'node:path'
import type { Keeper } from '../platform/documents.js'
import { attempt, inTurn } from '../platform/file-steps.js'
import type { StoreFile } from '../platform/store.js'
import { flush, write } from '../platform/writing.js'

const RECORD = '__backup_filename'

/** The copies of unsaved work: each visible window has a place for one. A record in the store leads to each copy. */
export class Backups {
  readonly #used = new Set<Backup>()

  constructor(
    readonly store: StoreFile,
    readonly folder: string,
  ) {}

  /** Answers the place for a new window's copy: where a window has left one that ended without a farewell, if there is any. */
  open(): Backup {
    const backup = this.#left() ?? this.#free()
    this.#used.add(backup)
    return backup
  }

  close(backup: Backup): void {
    this.#used.delete(backup)
  }

  /** Whether another window must be opened to bring back all that was left. */
  get areLeft(): boolean {
    return this.#left() !== undefined
  }

  #left(): Backup | undefined {
    const records = Object.keys(this.store.all()).filter(name => name.startsWith(RECORD))
    return records
      .map(name => this.#at(name.slice(RECORD.length)))
      .find(each => each.left && !this.#isUsed(each))
  }

  #free(): Backup {
    for (let number = 1; ; number++) {
      const backup = this.#at(number > 1 ? `-${number}` : '')
      if (!this.#isUsed(backup)) return backup
    }
  }

  #at = (ending: string) =>
    new Backup(this.store, RECORD + ending, path.join(this.folder, `__backup${ending}.mdj`))

  #isUsed = ({ file }: Backup) => [...this.#used].some(each => each.file === file)
}

/** The copy of one window's unsaved work. It ends when the work is saved or given up. */
export class Backup implements Keeper {
  /** Counts what happened: a copy that was being written meanwhile is outdated. */
  #turn = 0

  constructor(
    readonly store: StoreFile,
    readonly record: string,
    readonly file: string,
  ) {}

  get left(): string | null {
    const file = this.store.get(this.record)
    return file && existsSync(file) ? file : null
  }

  /** Answers the copy's path, or null when it is no longer needed. */
  async write(content: string | Uint8Array): Promise<string | null> {
    const turn = ++this.#turn
    const isOutdated = () => turn !== this.#turn
    const place = (from: string, to: string) => (isOutdated() ? rmSync(from) : renameSync(from, to))
    await inTurn(write(this.file, content, { mode: 0o600, place }))
    if (isOutdated()) return null
    await this.#lead(this.file)
    return this.file
  }

  /** When that file gets its name, nothing is left under the old one: not even for a moment is there an outdated copy. */
  async leadTo(file = this.file): Promise<void> {
    this.#turn++
    if (!this.left) return
    await inTurn(attempt(flush(path.dirname(file))))
    await this.#lead(file).catch(console.error) // no reason not to save
  }

  end(removesFile = true): void {
    this.#turn++
    if (removesFile) rmSync(this.file, { force: true })
    if (this.store.get(this.record)) this.store.set(this.record, null)
  }

  #lead(file: string): Promise<void> {
    this.store.set(this.record, file)
    return this.store.save()
  }
}
