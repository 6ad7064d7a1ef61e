import { existsSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs'
import path from 'node:path'
import type { PlainTally } from '../core/files/tally.js'
import type { Keeper } from '../platform/documents.js'
import { atOnce, attempt, inTurn } from '../platform/file-steps.js'
import { mayRun, showLife, thisProgram } from '../platform/signs-of-life.js'
import type { StoreFile } from '../platform/store.js'
import { flush, write } from '../platform/writing.js'
import type { LeftCopy } from '../start-parameters.js'

/** For each copy the store has records: where it lies, what it lacks, which program keeps it, and whether it did harm. */
const records = ['__backup_filename', '__backup_skipped', '__backup_program', '__backup_harmful']
const [FILE, SKIPPED, PROGRAM, HARMFUL] = records

/** The copies of unsaved work: each visible window has one as soon as there is something to keep. */
export class Backups {
  readonly #used = new Set<Backup>()

  constructor(
    readonly store: StoreFile,
    readonly folder: string,
  ) {
    showLife(() => Array.from(this.#used, ({ left }) => left).filter(file => file !== null))
  }

  /** For a new window. */
  open(): Backup {
    return this.#use(new Backup(this))
  }

  /** What windows have left that ended without a farewell: each copy is for a new window of its own. */
  openLeft(): Backup[] {
    const endings = Object.keys(this.store.all())
      .filter(name => name.startsWith(FILE))
      .map(name => name.slice(FILE.length))
    return endings
      .sort()
      .filter(ending => !this.#isUsed(ending))
      .map(ending => new Backup(this, ending))
      .filter(({ isAbandoned }) => isAbandoned)
      .map(each => this.#use(each))
  }

  async close(backup: Backup): Promise<void> {
    await backup.written
    this.#used.delete(backup)
  }

  /** Settles when no copy is being written. */
  async written(): Promise<void> {
    await Promise.all(Array.from(this.#used, ({ written }) => written))
  }

  /** Each copy lies at a place of its own, also one that nobody could read, or that belongs to another machine. */
  findPlace(): string {
    for (let number = 1; ; number++) {
      const ending = number > 1 ? `-${number}` : ''
      const { file, left } = new Backup(this, ending)
      if (!this.#isUsed(ending) && !left && !existsSync(file)) return ending
    }
  }

  #use(backup: Backup): Backup {
    this.#used.add(backup)
    return backup
  }

  #isUsed = (ending: string) => [...this.#used].some(each => each.ending === ending)
}

/**
 * The copy of one window's unsaved work. It ends in two ways only: its work is in a saved file, or the user has given up
 * what he saw. Whatever else becomes of the window, the next start brings the copy back.
 */
export class Backup implements Keeper {
  /** Only a copy that another window has left is there before its work is shown. */
  isShown: boolean
  /** What the next copies will lack. */
  skipped: PlainTally = { counts: [], elements: 0 }
  /** Settles when no copy is being written. */
  written: Promise<unknown> = Promise.resolve()
  /** Counts what happened: a copy that was being written meanwhile is outdated. */
  #turn = 0
  /** A page has opened it and has made no other one yet. */
  isTried = false
  /** The window's copies up to this number are outdated, also those that are still on their way. */
  #outdated = 0

  constructor(
    readonly backups: Backups,
    /** Its place: how the names of its file and its records end. None while there is nothing to keep. */
    public ending?: string,
  ) {
    this.isShown = ending === undefined
  }

  get file(): string {
    return path.join(this.backups.folder, `__backup${this.ending}.mdj`)
  }

  /** Where the work lies, if there is any. While it is being saved, that is its new file. */
  get left(): string | null {
    const file = this.#recorded(FILE)
    return file && existsSync(file) ? file : null
  }

  /** Whether the program that kept it has ended. */
  get isAbandoned(): boolean {
    const program = this.#recorded(PROGRAM)
    return this.left !== null && !(program && mayRun(program, statSync(this.left).mtime))
  }

  /** For the page that begins here, with what an earlier one has left. */
  take(): LeftCopy | null {
    this.#outdated = 0
    const file = this.left
    if (!file) return null
    this.#record(PROGRAM, thisProgram)
    this.isTried = true
    const skipped = this.#recorded(SKIPPED)
    return {
      file,
      skipped: skipped ? JSON.parse(skipped) : this.skipped,
      isHarmful: this.#recorded(HARMFUL) !== null,
    }
  }

  /** The page has crashed, or hangs. When it has just opened the copy, no other one tries that again. */
  pageFailed(): void {
    if (this.isTried && this.left) this.#record(HARMFUL, 'true')
  }

  /** Answers the copy's path, or null when it is no longer needed. */
  write(content: string | Uint8Array, number?: number): Promise<string | null> {
    const writing = this.#write(content, number)
    this.written = writing.catch(() => {}) // whoever has asked for it hears of that
    return writing
  }

  async #write(content: string | Uint8Array, number = Infinity): Promise<string | null> {
    if (!this.isShown || number <= this.#outdated) return null
    if (number < Infinity) this.#outdated = number
    const turn = ++this.#turn
    const isOutdated = () => turn !== this.#turn
    const place = (from: string, to: string) => (isOutdated() ? rmSync(from) : renameSync(from, to))
    this.ending ??= this.backups.findPlace()
    const { file } = this
    await this.#lead(file) // first: nobody would find a copy without a record
    try {
      await inTurn(write(file, content, { mode: 0o600, place }))
    } catch (error) {
      if (!isOutdated()) throw error
    }
    this.isTried = false
    return isOutdated() ? null : file
  }

  /** When that file gets its name, nothing is left under the old one: not even for a moment is there an outdated copy. */
  async leadTo(file = this.file): Promise<void> {
    if (!this.isShown) return
    this.#turn++
    if (!this.left) return
    await inTurn(attempt(flush(path.dirname(file))))
    await this.#lead(file).catch(console.error) // no reason not to save
  }

  /** With a number it is about the window's copies up to that one. */
  end(copies = this.#outdated): void {
    if (!this.isShown || copies < this.#outdated) return
    this.#outdated = copies
    const file = this.ending === undefined ? null : this.file
    this.leave()
    try {
      if (file) rmSync(file, { force: true })
    } catch (error) {
      console.error(error) // without its records it won't come back
    }
  }

  /** Writes it also where the window's next one, which will hold less, doesn't replace it. Answers where. */
  keep(): string {
    const { file } = new Backup(this.backups, this.backups.findPlace())
    atOnce(write(file, readFileSync(this.left!), { mode: 0o600 }))
    return file
  }

  /** The copy stays, but it won't come back: the user has read where it lies. The window's next one lies elsewhere. */
  leave(): void {
    this.#turn++
    for (const name of records) this.#record(name, null)
    this.ending = undefined
    this.isTried = false
  }

  #lead(file: string): Promise<void> {
    this.#record(FILE, file)
    this.#record(SKIPPED, this.skipped.counts.length > 0 ? JSON.stringify(this.skipped) : null)
    this.#record(PROGRAM, thisProgram)
    return this.backups.store.save()
  }

  #recorded = (name: string) =>
    this.ending === undefined ? null : this.backups.store.get(name + this.ending)

  /** Also what is known already: another program may have written the store over it at the same moment. */
  #record(name: string, text: string | null): void {
    if (text ?? this.#recorded(name)) this.backups.store.set(name + this.ending, text)
  }
}
