import { existsSync, readFileSync, renameSync } from 'node:fs'
import path from 'node:path'
import { atOnce, inTurn, type Steps } from './file-steps.js'
import { files } from './files-node.js'
import { write } from './writing.js'

export const storeFileIn = (userFolder: string) => path.join(userFolder, 'store.json')

const SCHEME = 'shell.colorScheme'

/** The colours of the last window: the next one begins with them, so that nobody is dazzled. */
export const lastScheme = (store: StoreFile) => (store.get(SCHEME) === 'light' ? 'light' : 'dark')

export function rememberScheme(store: StoreFile, scheme: string): void {
  if (store.get(SCHEME) !== scheme) store.set(SCHEME, scheme)
}

/** Texts by name in one file. A run from the command line may use it beside an open program. */
export class StoreFile {
  #texts: Map<string, string>
  /** Texts that aren't in the file yet; null for those to be removed. Only these names are ours to write. */
  readonly #changed = new Map<string, string | null>()
  #timer?: NodeJS.Timeout
  #writing: Promise<void> = Promise.resolve()

  constructor(readonly path: string) {
    this.#texts = this.#read()
  }

  all(): Record<string, string> {
    return Object.fromEntries(this.#texts)
  }

  get(name: string): string | null {
    return this.#texts.get(name) ?? null
  }

  /** Null removes the text. It is on the disk a moment later, or when `save` has ended. */
  set(name: string, text: string | null): void {
    change(this.#texts, name, text)
    this.#changed.set(name, text)
    this.#timer ??= setTimeout(() => this.save().catch(console.error), 100) // a full disk, say; the next change tries again
  }

  save(): Promise<void> {
    this.#writing = this.#writing.catch(() => {}).then(() => inTurn(this.#write()))
    return this.#writing
  }

  /** For the program's end, which waits for nothing. */
  saveAtOnce(): void {
    atOnce(this.#write())
  }

  *#write(): Steps<void> {
    clearTimeout(this.#timer)
    this.#timer = undefined
    if (this.#changed.size === 0) return
    const changed = new Map(this.#changed)
    const texts = this.#read()
    for (const [name, text] of changed) change(texts, name, text)
    files.makeFolder(path.dirname(this.path))
    const text = JSON.stringify(Object.fromEntries(texts), null, 1)
    yield* write(this.path, text, { place: renameSync }) // at once: at the program's end none may still be on its way
    for (const [name, text] of changed) if (this.#changed.get(name) === text) this.#changed.delete(name)
  }

  #read(): Map<string, string> {
    try {
      return new Map(existsSync(this.path) ? Object.entries(JSON.parse(readFileSync(this.path, 'utf8'))) : [])
    } catch (error) {
      console.error(`Cannot read ${this.path}, starting without it: ${error}`)
      return new Map()
    }
  }
}

function change(texts: Map<string, string>, name: string, text: string | null): void {
  if (text === null) texts.delete(name)
  else texts.set(name, text)
}
