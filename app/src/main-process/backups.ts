import { existsSync, renameSync, rmSync } from 'node:fs'
import path from 'node:path'
import type { PlainTally } from '../core/files/tally.js'
import type { Keeper } from '../platform/documents.js'
import { attempt, inTurn } from '../platform/file-steps.js'
import type { StoreFile } from '../platform/store.js'
import { flush, write } from '../platform/writing.js'
import type { LeftCopy } from '../start-parameters.js'

const RECORD = '__backup_filename'
const SKIPPED = '__backup_skipped'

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

  async close(backup: Backup): Promise<void> {
    await backup.written
    this.#used.delete(backup)
  }

  /** Settles when no copy is being written. */
  async written(): Promise<void> {
    await Promise.all(Array.from(this.#used, ({ written }) => written))
  }

  /** Whether another window must be opened to bring back all that was left. */
  get areLeft(): boolean {
    return this.#left() !== undefined
  }

  #left(): Backup | undefined {
    const records = Object.keys(this.store.all()).filter(name => name.startsWith(RECORD))
    return records
      .sort()
      .map(name => this.#at(name.slice(RECORD.length)))
      .find(each => each.left && !this.#isUsed(each))
  }

  /** A copy that nobody could read stays where it is. */
  #free(): Backup {
    for (let number = 1; ; number++) {
      const backup = this.#at(number > 1 ? `-${number}` : '')
      if (!this.#isUsed(backup) && !existsSync(backup.file)) return backup
    }
  }

  #at = (ending: string) => new Backup(this.store, this.folder, ending)

  #isUsed = ({ file }: Backup) => [...this.#used].some(each => each.file === file)
}

/** The copy of one window's unsaved work. It ends when the work is saved or given up. */
export class Backup implements Keeper {
  readonly file: string
  /** What the next copies will lack. */
  skipped: PlainTally = { counts: [], elements: 0 }
  /** Settles when no copy is being written. */
  written: Promise<unknown> = Promise.resolve()
  /** Counts what happened: a copy that was being written meanwhile is outdated. */
  #turn = 0
  /** The window's copies up to this number are outdated, also those that are still on their way. */
  #forgotten = 0

  constructor(
    readonly store: StoreFile,
    folder: string,
    readonly ending: string,
  ) {
    this.file = path.join(folder, `__backup${ending}.mdj`)
  }

  get left(): string | null {
    const file = this.store.get(RECORD + this.ending)
    return file && existsSync(file) ? file : null
  }

  /** For the window that begins here, with what another one has left. */
  take(): LeftCopy | null {
    this.#forgotten = 0
    const file = this.left
    const skipped = this.store.get(SKIPPED + this.ending)
    return file ? { file, skipped: skipped ? JSON.parse(skipped) : this.skipped } : null
  }

  /** Answers the copy's path, or null when it is no longer needed. */
  write(content: string | Uint8Array, number = Infinity): Promise<string | null> {
    const writing = this.#write(content, number)
    this.written = writing.catch(() => {}) // whoever has asked for it hears of that
    return writing
  }

  async #write(content: string | Uint8Array, number: number): Promise<string | null> {
    if (number <= this.#forgotten) return null
    const turn = ++this.#turn
    const isOutdated = () => turn !== this.#turn
    const place = (from: string, to: string) => (isOutdated() ? rmSync(from) : renameSync(from, to))
    await this.#lead(this.file) // first: nobody would find a copy without a record
    await inTurn(write(this.file, content, { mode: 0o600, place }))
    return isOutdated() ? null : this.file
  }

  /** When that file gets its name, nothing is left under the old one: not even for a moment is there an outdated copy. */
  async leadTo(file = this.file): Promise<void> {
    this.#turn++
    if (!this.left) return
    await inTurn(attempt(flush(path.dirname(file))))
    await this.#lead(file).catch(console.error) // no reason not to save
  }

  end(copies = this.#forgotten): void {
    this.#forgotten = copies
    rmSync(this.file, { force: true })
    this.leave()
  }

  /** The copy stays, but it won't come back. */
  leave(): void {
    this.#turn++
    for (const name of [RECORD, SKIPPED]) this.#record(name, null)
  }

  #lead(file: string): Promise<void> {
    this.#record(RECORD, file)
    this.#record(SKIPPED, this.skipped.counts.length > 0 ? JSON.stringify(this.skipped) : null)
    return this.store.save()
  }

  #record(name: string, text: string | null): void {
    if (this.store.get(name + this.ending) !== text) this.store.set(name + this.ending, text)
  }
}
